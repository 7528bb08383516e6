#pragma once
#include "nControleImposto_U.h"
#include "nCtrDMMovimentoBase_U.h"
#include "nSugestoes.h"

namespace nCtrDMDebitoBase_U {

/// Base of the registries of tax debits. A descendant names its origin, table and key, says whether a debit has settlements,
/// and may add tax groups to ControleImposto. Its statement has CODIGOEMPRESA, CODIGOESTAB, the key, DATALCTOCTR,
/// DATAVENCIMENTO, VALORDEBITO, SITUACAODEBITO, CHAVEORIGEM, CODIGOUSUARIO, DATAHORADEBITO and ORIGEMDADO, and but for the
/// payroll the tax and DATAFINAL. With CODIGOTABCTBCTR its debits are posted.
class TnCtrDMDebitoBase : public nCtrDMMovimentoBase_U::TnCtrDMMovimentoBase {
public:
    TnCtrDMDebitoBase() : TnCtrDMMovimentoBase("DATAHORADEBITO") {}

    bool DividirDebito = false; ///< the debit is being split: it may change though another module has made it

    virtual QString GetOrigemDebito() const { return {}; }
    virtual bool PossuiCredito() = 0;
    /// Whether period and due date are compared with the tax's calendar, and with which of its columns and quotas.
    virtual bool GetPodeValidarPeriodo() const { return ControleImposto != nullptr; }
    virtual QString GetFieldDataVencimento() const { return "VENCIMENTOQUOTA1"; }
    virtual int PegarNumeroQuota() const { return 1; }
    /// Whether a debit needs a value above zero.
    virtual bool ValidarDebitoZerado() const { return true; }
    virtual void CriarButtonsProcesso(TnFormulario &) {}
    virtual void EdVisibleFields() { OcultarAuditoria(); }

    QString TextoChaveOrigem() const;
    QString TextoProtocolo() const;
    int64_t GetTabelaFeriado();
    /// The debit was typed, or nothing but its note has changed.
    bool ValidarAlteracao() const { return Campo("CHAVEORIGEM").AsString().isEmpty() || SoMudou({"OBSERVDEBITO"}); }
    bool ValidarAlteracaoVencimento() const { return SoMudou({"DATAVENCIMENTO", "OBSERVDEBITO"}); }

    void PrepararValorRegra() override;
    /// Only in the mode that posts at once.
    void ContabilizarDebito(int modo);
    /// The debit with its settlements, and with its entries.
    void ExibirDMIntegracao(const QString &classe) { Exibir(classe, "integração do débito"); }
    void ExibirDMIntegracaoDoDebito(const QString &classe) { Exibir(classe, "integração contábil do crédito", Tipo().Movimento); }

    void DataModuleCreate() override;
    void AntesConfigurar(TnFormulario &form) override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;
    void LimparChaveConfig() override;
    /// Debits of earlier periods stay in sight until they are settled.
    void PrepararSQL() override;

protected:
    std::unique_ptr<nControleImposto_U::TnControleImposto> ControleImposto; ///< none for the payroll

    QString Origem() const override { return GetOrigemDebito(); }
    QString CampoDataContabil() const override { return Tipo().CampoDataFinal(); }
    void ContabilizarNoModo(int modo) override { ContabilizarDebito(modo); }
    QString TextoRodape() const override;

    void nClientDataSetBeforeDelete() override;
    void nClientDataSetAfterPost() override;

private:
    bool SoMudou(const QStringList &livres) const;
    void ValidarOrigem() const;
    void ValidarCalendario();
    void ValidarCreditos();
    void EsquecerPrevisao();
    void ConferirRepetido() const;

    TnSugestoes sugestoes{*this};
    nCtrDMMovimentoBase_U::TnResumoDebito resumo;
    int64_t tabelaFeriado = 0;
};

}
