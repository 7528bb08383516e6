#pragma once
#include "nDMClientDataSet.h"

namespace nPatDMObjetoCabecalho_U {

/// The headers of the old assets that were shown so far. It shows one of them at a time, or none.
class TnCabecalhosObjeto : public TnClientDataSet {
public:
    TnCabecalhosObjeto();

    /// Reads it unless it is here; a code of 0 shows none.
    void Mostrar(int64_t empresa, int64_t item);
    void Esquecer(int64_t empresa, int64_t item);
    /// Puts it above a form.
    void ColocarEm(TnFormulario &form, const QString &titulo = {});
};

/// Base of the registries whose rows belong to one old asset (CODIGOEMPRESA, CODIGOPATRIMONIOOBJCTB), which they show above their
/// own fields.
class TnPatDMObjetoCabecalho : public TnDMClientDataSet {
public:
    /// Off: it was opened for the asset below, which new rows get.
    bool AcessoMenu = true;
    int64_t CodigoEmpresa = 0, CodigoPatrimonioObjCtb = 0;
    TDateTime DataLctoPat;

    TnCabecalhosObjeto cdsDadosObj;

    /// That of the current row.
    void CarregarCabecalho();
    void LimparCabecalho();
    /// The asset that it was opened for has changed.
    void AtualizarCabecalho();

    virtual void DoCodigoPatrimonioObjCtbChange();
    virtual void FiltrarDados() {}

    void Refresh() override;
    void LimparChaveConfig() override;
    void ConfigurarCampo(TField *campo) override;
    void AntesConfigurar(TnFormulario &form) override;
    void DepoisConfigurar(TnFormulario &form) override;
    void DoFormDestroy() override;

protected:
    void nClientDataSetAfterInsert() override;

private:
    std::optional<std::pair<int64_t, int64_t>> carregado;
};

}
