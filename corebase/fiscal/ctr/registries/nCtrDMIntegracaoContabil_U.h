#pragma once
#include "nCtrDMJanelaBase_U.h"

namespace nCtrDMIntegracaoContabil_U {

/// The accounting entries of a debit or settlement, each with its cost centres; the person may delete them or have them made
/// again. A descendant names its origin and declares CodigoEmpresa and CodigoEstab, then for a debit its key and DataVencimento,
/// for a settlement ChaveDebito, Seq and DataPagamento, and whatever else is to be seen.
class TnCtrDMIntegracaoContabil : public nCtrDMJanelaBase_U::TnCtrDMJanelaBase {
public:
    QString TipoMovimento; ///< "C" for a settlement, else TnTipoDebito::Movimento
    TnClientDataSet nClientDataSetLcto;

    virtual QString GetOrigem() const { return {}; }
    QString GetChaveOrigem() const;
    virtual void CarregarLctoCtb();
    virtual void actExcluirLctoCtb();
    virtual void actRefazerContabilizacao();
    void LimparDados();

    TnClientDataSet &Lista() override { return nClientDataSetLcto; }
    QString ChavePrimaria() const override
    {
        return nClientDataSet.FindField("Seq") ? "CodigoEmpresa;CodigoEstab;Seq" : "CodigoEmpresa;CodigoEstab";
    }
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    QString TituloDoRegistro() const override { return EhCredito() ? "Lançamentos de Crédito" : "Lançamentos de Débito"; }
    void nClientDataSetAfterPost() override;

private:
    bool EhCredito() const { return TipoMovimento == "C" || TipoMovimento.isEmpty(); }
    int64_t Empresa() const { return Campo("CodigoEmpresa").AsInteger(); }
    int64_t Estab() const { return Campo("CodigoEstab").AsInteger(); }
    int64_t ChaveDebito() const;
    int64_t Seq() const { return EhCredito() ? Campo("Seq").AsInteger() : 0; }
    void CarregarGerenciais(const TnClientDataSet &lancamento);
};

}
