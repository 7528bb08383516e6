#pragma once
#include "nDMControleEstab_U.h"
#include "nDMLctoGer_U.h"
#include "nNumerosLctoCtb.h"

namespace nDMLctoCtb_U {

struct TMapLctoCtb : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(ChaveOrigem);
    N_CAMPO(Seq);
    N_CAMPO(CodigoEstab);
    N_CAMPO(DataLctoCtb);
    N_CAMPO(CodigoOrigLctoCtb);
    N_CAMPO(ContaCtbDeb);
    N_CAMPO(ContaCtbDebFixo);
    N_CAMPO(ContaCtbCred);
    N_CAMPO(ContaCtbCredFixo);
    N_CAMPO(CodigoHistCtb);
    N_CAMPO(CodigoHistCtbFixo);
    N_CAMPO(ComplHist);
    N_CAMPO(ValorLctoCtb);
    N_CAMPO(ValorLctoCtbFixo);
    N_CAMPO(OrigemDado);
    N_CAMPO(Informar);
    N_CAMPO(NumeroDcto);
    N_CAMPO(TransCtb);
    N_CAMPO(CodigoEstabOri);
    N_CAMPO(CodigoTabelaCtb);
    N_CAMPO(SeqTabelaCtb);

    TField &Conta(int lado) const { return (lado == nRegistrosLcto::ldDebito ? ContaCtbDeb : ContaCtbCred).Field(); }
    TField &ContaFixa(int lado) const { return (lado == nRegistrosLcto::ldDebito ? ContaCtbDebFixo : ContaCtbCredFixo).Field(); }
    /// By which its splits name it.
    nDMLctoGer_U::TnGerenciais::TnChave Chave() const { return {CodigoEmpresa.AsInteger(), ChaveOrigem.AsString(), Seq.AsInteger()}; }
};

/// The entries of a posting run, and the form in which a person completes what the posting table left open. Its totals are
/// VALORLCTO, VALORLCTODEB, VALORLCTOCRED and DIFEDEBCRED.
///
/// A module registers a descendant. For splits by cost centre that one overrides GetControleEstabProp and GetCadastroGerencial.
class TnDMLctoCtb : public nDMDigitacaoCtb::TnDMDigitacaoCtb {
public:
    TMapLctoCtb Lcto;

    // What new rows get.
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    QString ChaveOrigem, CodigoOrigLctoCtb;
    TDateTime DataLctoCtb;

    double ValorLcto = 0;              ///< of the whole origin, which both sides have to reach; 0: they only have to balance
    bool ForcarValidacaoConta = false; ///< rows are checked also without a form
    bool LancaGerencialGeral = false;  ///< splits come from CarregarRateioGeral alone
    bool EhLctoDiferenca = false;      ///< the row that is being added is for what the sides still lack
    /// The accounts that are usually posted as double entries: CONTACTB. PegarConfigPlano fills it.
    TnClientDataSet cdsContasDupla;

    /// Adds a row as it is, on request with its automatic splits, and stands on it.
    void Inserir(const nRegistrosLcto::TnRecLctoCtb &lancamento, bool gerenciais);
    /// New rows get the company, origin, establishment and date of the current one.
    void AssumirContexto();
    /// Shows the form and answers whether the person left it with the entries confirmed.
    bool Completar();
    /// Of all rows, whatever the filter.
    std::pair<double, double> GetValorLctoDebCred() const;
    /// A row that is being keyed is given up.
    void CalcularTotais();
    double Diferenca() const { return Total("DIFEDEBCRED"); }
    /// Raises to keep the form open.
    void ValidaDadosOnCloseQuery();

    // ---- for descendants
    /// Whether a row that lacks this field is incomplete.
    virtual bool ValidarField(const QString &) { return true; }
    virtual nDMControleEstab_U::TnDMControleEstab *GetControleEstabProp() { return controleEstab; }
    nDMControleEstab_U::TnDMControleEstab *ControleEstabProp() { return GetControleEstabProp(); }
    void SetControleEstabProp(nDMControleEstab_U::TnDMControleEstab *controle) { controleEstab = controle; }
    /// The class of the run's TnDMLctoGer.
    virtual QString GetCadastroGerencial() { return {}; }
    /// CodigoCentroCusto and Percentual, for an entry whose account has no apportionment of its own.
    virtual std::unique_ptr<TnClientDataSet> CarregarRateioGeral(const QString & /*chaveOrigem*/, int64_t /*tabela*/, int64_t /*seq*/)
    {
        return {};
    }
    virtual void ExibirGerencialGeral(const QString & /*chaveOrigem*/, int64_t /*tabela*/, int64_t /*seq*/) {}
    virtual void ConfigurarFormOrigem() {}
    // A row that the person adds begins as the last one that he or she has keyed.
    virtual void CopiarDados(TnClientDataSet &dados);
    virtual void SetarDados(TnClientDataSet &dados);

    // ---- transactions, of companies that keep digital books
    struct TnTransacaoAberta {
        int64_t TransacaoAtual = 0;
        TDateTime OldTransDate;
        QString OldChaveOrigem;
    } Aberta;
    bool CtrlTransacaoManual = false;                       ///< a row from code starts no transaction by its date or origin
    std::unique_ptr<TnControleTransacao> ControleTransacao; ///< numbers long runs faster

    /// For the company and month that new rows get.
    bool PossuiSPED();
    void SetPossuiSPED(bool sim);
    void ConfigureSPED();
    void GetNextTransacao();
    /// False when the person wants a transaction with a difference to stay open.
    bool CloseTransacao(bool checarDiferenca);
    void nClientDataSetDataLctoCtbDefIntExit();

    // ---- splits of the current row; a side is a TnLado
    /// Whether an account of this classification is split.
    bool ChecarGerencial(const QString &classificacao);
    void InserirGerencialAuto();
    /// A row from code is to be informed unless the side comes out complete.
    void GerarGerencialAuto(int lado);
    void ExibirGerencial();
    void ExibirGerencialAuto(int lado);
    /// The company has no apportionments, and the origin has splits in the work table.
    bool ChecarGerencialTmp();
    std::unique_ptr<TnClientDataSet> GetLctosGerTmp() const;
    /// The account's apportionment, or else the general one.
    std::unique_ptr<TnClientDataSet> CarregarCentroCustoGer(int64_t conta);
    nDMLctoGer_U::TnDMLctoGer &GetDMCadastroGerencial();

    // ---- buttons and fields
    void actLiberarFiltroExecute();
    void actLiberarFiltroUpdate();
    void actLiberarDigitacaoExecute();
    void actLctoGerDebExecute() { PedirGerencial(nRegistrosLcto::ldDebito); }
    void actLctoGerCredExecute() { PedirGerencial(nRegistrosLcto::ldCredito); }
    void actCadastrarPessoa();
    void nClientDataSetContaCtbDebSetText(const QString &texto) { DigitarConta(Lcto.ContaCtbDeb.Field(), texto); }
    void nClientDataSetContaCtbCredSetText(const QString &texto) { DigitarConta(Lcto.ContaCtbCred.Field(), texto); }
    void nClientDataSetValorLctoCtbDefIntEnter();
    void nClientDataSetValorLctoCtbDefIntExit();
    QString GetHistorico();
    void DoGetHistorico(QString &texto);
    /// The account's code; empty when there is none.
    QString ProcurarApelido(const QString &apelido);
    Variant PegarCodigoEmpresa() const;
    void PegarConfigPlano();

    void ValidarDado() override;
    void ConfigurarCampo(TField *campo) override;
    void DepoisConfigurar(TnFormulario &form) override;
    void DoFormDestroy() override;
    void LimparChaveConfig() override;
    void Refresh() override;

protected:
    void Iniciar() override;
    void nClientDataSetAfterInsert() override;
    void nClientDataSetAfterPost() override;
    void nClientDataSetBeforeDelete() override;
    void nClientDataSetAfterDelete() override;
    void nClientDataSetAfterCancel() override;

private:
    void ValidarLancamento();
    void PrepararLctoDiferenca();
    int64_t MaiorSeq() const;
    void SeguirDigitacao();
    TField *LadoAberto(int preferido) const;
    bool Fixo(const TField &campo) const;
    bool FaltaCampo();
    bool TemIncompleto();
    bool CobreValor() const;
    bool Fechou() const { return Diferenca() == 0 && CobreValor(); }
    void FecharSozinho();

    void MostrarTransacao();
    void NumerarTransacao();
    void AnotarTransacao();

    bool UsaGerencial();
    bool PrecisaGerencial(int lado);
    bool Ratear(int lado);
    void RetirarGerenciaisAntigos();
    bool LinhaCompleta();
    void ExibirLados(const std::vector<int> &lados);
    void MarcarInformar(int informar);
    void PedirGerencial(int lado);

    void LigarCampos();
    void CriarBotoes(TnFormulario &form);
    void DigitarConta(TField &campo, const QString &texto);

    nDMControleEstab_U::TnDMControleEstab *controleEstab = nullptr;
    VariantList dadosUlt;
    TnClientDataSet::TBookmark validada = 0; ///< the row that is being posted
    int64_t seqAnterior = 0;
    bool closeFormAuto = false, confirmado = false;
    // Of the last row that was checked for splits; a row for the difference gets them.
    int64_t codigoHistorico = 0;
    QString complHist;

    using TnChaveSPED = std::pair<int64_t, TDateTime>;
    std::optional<TnChaveSPED> chaveConfigSPED;
    bool possuiSPED = false, spedVencido = false;
    std::pair<int64_t, int64_t> reservada; ///< company and transaction that the count is known to have passed

    Variant chaveConfigPlano, mascGrupos;
    std::map<int64_t, QString> historicos; ///< for as long as the form paints them
};

}
