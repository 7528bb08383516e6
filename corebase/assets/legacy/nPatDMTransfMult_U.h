#pragma once
#include "nPatDMObjetoCabecalho_U.h"

namespace nPatDMTransfMult_U {

/// The dialog in which a person spreads all of an old asset over places or cost centres. It writes nothing: set the asset, call
/// ShowModal, and when that answers true take the rows of nClientDataSet.
class TnPatDMTransfMult : public TnDMClientDataSet {
public:
    enum TnTipoLocal { Nenhum, LocalFisico, CentroCusto };

    int64_t CodigoEmpresa = 0, CodigoPatrimonioObjCtb = 0;
    int64_t Quantidade = 0;
    double ValorPatrimonio = 0;
    TnTipoLocal TipoLocal = Nenhum;
    /// Only shown: CodigoLocalFisico, CodigoCentroCusto, Descricao, Quantidade, ValorPatrimonio.
    TnClientDataSet cdsHistorico;

    bool ShowModal();
    bool Confirmado() const { return confirmado; }

    // What is left after the posted rows.
    int64_t SomarQuantidade();
    double SomarPatrimonio() { return double(CentavosRestantes()) / 100; }
    TnClientDataSet cdsResumo;
    nPatDMObjetoCabecalho_U::TnCabecalhosObjeto cdsDadosObj;
    void CarregarCabecalho() { cdsDadosObj.Mostrar(CodigoEmpresa, CodigoPatrimonioObjCtb); }

    /// Raises what keeps the rows from being confirmed, standing on the row in question.
    void ValidaDadosOnCloseQuery();
    void actClicarOK();
    void actClicarCancel();
    void actDeletar();

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Refresh() override { AtualizarResumo(); }

protected:
    void nClientDataSetAfterOpen() override;
    void nClientDataSetBeforeInsert() override { AtualizarResumo(); }
    void nClientDataSetBeforeEdit() override { AtualizarResumo(); }
    void nClientDataSetAfterInsert() override { Campo("CodigoEmpresa") = CodigoEmpresa; }
    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterDelete() override;

private:
    int64_t Somar(const QString &campo, int escala);
    int64_t CentavosRestantes();
    void AtualizarResumo();
    void Propor(TField &campo, double resto);
    void ValidarLinha();
    void Confirmar();

    bool confirmado = false;
};

}
