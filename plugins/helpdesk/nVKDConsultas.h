#pragma once
#include "nDMClientDataSet.h"

namespace nVKDConsultas {

/// The projects of the support. An office sees its own, at the central, where one is set.
class TnVKDDCProjeto : public TnDMClientDataSet {
public:
    void nClientDataSetOpen() override;
    void DoMontarFiltro(QString &condicao) const override;
    /// Nothing where there is no central to ask.
    static void GerarPrincAction(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos);
};

/// The items of projects, as a chart.
class TnVKDDCProjetoItem : public TnVKDDCProjeto {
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
