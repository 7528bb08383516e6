#pragma once
#include "nAoGravarTabela.h"
#include "nCtrDMMovimentoBase_U.h"
#include "nDMPowerParam.h"
#include "nSugestoes.h"
#include <array>

namespace nCtrDMCreditoBase_U {

/// The debit that is being settled.
struct TRecDebito {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0, Situacao = 0;
    double ValorDebito = 0;
    TDateTime DataLctoCtr, DataFinal, DataVencimento;
    int64_t CodigoImposto = 0, VariacaoImposto = 0;
    int64_t TipoDebito = 0; ///< TIPODEBITO of a union debit, TIPOGPS of a GPS
    double PrevValorMulta = 0, PrevValorJuros = 0;
    double PrevValorDebito = 0; ///< the open amount that this forecast is for; 0 for the whole debit
    TDateTime DataPrev;         ///< the day of payment that it is for
};

/// Whoever saves a settlement by code hands in the accounts that its posting would ask the person for.
class IValorAdicional {
public:
    virtual ~IValorAdicional() = default;
    /// "CONTACTBDEB" or "CONTACTBCRED", for the next save.
    virtual void ProcessarValorAdicional(const QString &nome, const Variant &valor) = 0;
};

/// Base of the registries of settlements. A descendant chooses its kind before the inherited DataModuleCreate. Its statement
/// has CODIGOEMPRESA, CODIGOESTAB, the debit's key, SEQ, DATAPAGAMENTO, VALORCREDITO, OBSERVCREDITO, DATALCTOCTR, CODIGOUSUARIO,
/// DATAHORACREDITO and ORIGEMDADO, and but for the payroll VALORJUROS and VALORMULTA. With CODIGOTABCTBCTR its rows are posted.
class TnCtrDMCreditoBase : public nCtrDMMovimentoBase_U::TnCtrDMMovimentoBase, public IValorAdicional {
public:
    TnCtrDMCreditoBase();

    // ---- the kind
    nCtrSConsts::TTipoCreditoInterno TipoCredito = nCtrSConsts::tciNenhum;
    void SetCreditoFederal(bool sim) { Escolher(nCtrSConsts::tciFederal, sim); }
    void SetCreditoEstadual(bool sim) { Escolher(nCtrSConsts::tciEstadual, sim); }
    void SetCreditoMunicipal(bool sim) { Escolher(nCtrSConsts::tciMunicipal, sim); }
    void SetCreditoSindical(bool sim) { Escolher(nCtrSConsts::tciSindical, sim); }
    void SetCreditoGPS(bool sim) { Escolher(nCtrSConsts::tciGPS, sim); }
    void SetCreditoFGTS(bool sim) { Escolher(nCtrSConsts::tciFGTS, sim); }
    void SetCreditoFolha(bool sim) { Escolher(nCtrSConsts::tciFolhaPagamento, sim); }

    // These four raise while there is none.
    QString GetNomeTabelaDebito() const override { return Opcao("GetNomeTabelaDebito").TabelaDebito(); }
    QString GetNomeCampoChaveDebito() const override { return Opcao("GetNomeCampoChaveDebito").CampoChave; }
    QString GetNomeTabelaCredito() const { return Opcao("GetNomeTabelaCredito").TabelaCredito(); }
    QString GetClassNameDMDebito();
    QString GetOrigemCredito() const { return TipoCredito ? nCtrSConsts::TipoDebito(TipoCredito).OrigemCredito : "FC"; }
    int GetTipoIntTabela() const { return TipoCredito ? TipoCredito : nCtrSConsts::tciFolhaPagamento; }

    // ---- the debit of the current row; it is read again after whatever this program writes to debits or settlements
    const TRecDebito &GetDadosDebito();
    const TRecDebito &RetornaDadosDebito() { return GetDadosDebito(); }
    void SetDadosDebito(const TRecDebito &dados) { dadosDebito = dados; }
    virtual void CarregarDadosDebito(int64_t empresa, int64_t estab, int64_t chave);
    TDateTime DataVencimento() const { return dadosDebito.DataVencimento; }
    double ValorDebito() const { return dadosDebito.ValorDebito; }
    double ValorMulta() const { return dadosDebito.PrevValorMulta; }
    double ValorJuros() const { return dadosDebito.PrevValorJuros; }
    /// Of its stored settlements.
    double GetTotalCredito();
    void AtualizarSomaCredito();
    void AtualizarSituacaoDebito(int64_t empresa, int64_t estab, int64_t chave);

    /// What stands above the form: CodigoImposto, VariacaoImposto, DataVencimento, ValorDebito, Saldo, TipoDebito,
    /// PrevValorMulta and PrevValorJuros.
    TnClientDataSet cdsCabecalho;
    void CarregarCabecalho();
    void LimparCabecalho() { cdsCabecalho.EmptyDataSet(); }
    void DoChaveDebitoChange() { CarregarCabecalho(); }

    // ---- suggestions, for an empty field that the person enters
    void DoDataPagamentoEnter(TField &campo) { Sugerir(campo); }
    void DoValorCreditoEnter(TField &campo) { Sugerir(campo); }
    void DoValorJuroEnter(TField &campo) { Sugerir(campo); }
    void DoValorMultaEnter(TField &campo) { Sugerir(campo); }
    /// Makes that of the field with the focus anew.
    void actRecalcularCampo();

    // ---- posting
    void PrepararValorRegra() override;
    void ContabilizarCredito(int modo);
    void ProcessarValorAdicional(const QString &nome, const Variant &valor) override;
    void LimparVarContaCtb() { contaCtbDeb = contaCtbCred = {}; }
    void ExibirDMIntegracao(const QString &classe) { Exibir(classe, "integração contábil do crédito", "C"); }

    void DataModuleCreate() override;
    void AntesConfigurar(TnFormulario &form) override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ValidarDado() override;
    void LimparChaveConfig() override;

protected:
    QString Origem() const override { return GetOrigemCredito(); }
    QString CampoDataContabil() const override { return "DATAPAGAMENTO"; }
    void ContabilizarNoModo(int modo) override { ContabilizarCredito(modo); }

    void nClientDataSetAfterPost() override;
    void nClientDataSetBeforeDelete() override;
    void nClientDataSetAfterDelete() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    void Escolher(nCtrSConsts::TTipoCreditoInterno tipo, bool sim);
    const nCtrSConsts::TnTipoDebito &Opcao(const char *operacao) const;
    QString ChaveDaLinha() const;
    /// The condition on the debit's table or that of its settlements.
    std::pair<QString, VariantList> DoDebito(int64_t empresa, int64_t estab, int64_t chave) const;
    /// 1 the company, 2 an employee, 3 a third party.
    int64_t Devedor();
    /// What the debit's other settlements leave open.
    double SaldoSemEste();
    void Sugerir(TField &campo);
    static const char *CampoDoAcrescimo(bool multa) { return multa ? "VALORMULTA" : "VALORJUROS"; }
    struct TnAcrescimo {
        double Valor = 0;
        QString Nota;  ///< beside the field
        QString Falta; ///< why a late payment goes without it
    };
    /// The fine or the interest that this settlement bears.
    TnAcrescimo Acrescimo(bool multa);
    void AnotarAcrescimos();
    void AvisarFaltas();
    void ValidarSaldo();
    void DepoisDeGravar();

    TRecDebito dadosDebito;
    nCtrDMMovimentoBase_U::TnResumoDebito resumo;
    double totalCredito = 0;
    TnSugestoes sugestoes{*this};
    std::array<TnAcrescimo, 2> sugeridos; ///< interest and fine
    QString chaveSoma, contaCtbDeb, contaCtbCred;
    TnDMPtr<TnDMPowerParam> situacao;
    TnAoGravarTabela aoGravar{{"DEBITO", "CREDITO"}, [this] { LimparChaveConfig(); }};
};

}
