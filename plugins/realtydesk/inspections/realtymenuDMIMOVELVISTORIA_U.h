#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMIMOVELVISTORIA_U {

/// The state of a property when a tenant comes or goes, or for the office itself. An addendum complements an earlier one.
class TnMobDMIMOVELVISTORIA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ValidarDado() override;

    void ConfigurarCamposParaTipoVistoria();
    /// Keeps a search to the inspected property, once there is one.
    void DepoisCriarFiltroImovel(QString &condicao) const;

protected:
    void nClientDataSetBeforePost() override;
    void nClientDataSetAfterPost() override;

private:
    void ValidarDatas(const TField &mudada) const;
    void ValidarContrato() const;
    void AbrirAlbum();
    void Imprimir();

    bool FImprimirVistoria = false; ///< the row that is being saved is a new one
};

}
