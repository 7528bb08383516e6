#pragma once
#include "nDMClientDataSet.h"

namespace nVKDConsultas {

/// The items of projects, as a chart.
class TnVKDDCProjetoItem : public TnDMClientDataSet {
public:
    void ConfigurarTabela() override;
    void AntesConfigurar(TnFormulario &form) override { form.Plano = {"CLASSIFPROJETO", "TIPOPROJETO", "CODIGOPROJETO"}; }
};

/// What the support attends to, as a tree.
class TnVKDDCServicoModulo : public TnDMClientDataSet {
public:
    void AntesConfigurar(TnFormulario &form) override
    {
        form.Arvore = {"CODIGOSERVICOMODULO", "CODIGOSERVICOMODULOPAI", "TIPOSERVICOMODULO", "DESCRSERVICOMODULO"};
    }
};

}
