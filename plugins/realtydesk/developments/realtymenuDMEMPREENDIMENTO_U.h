/*
 * Declares the data module for one development: overrides that hook into configuring, validating
 * and saving, and private handlers for its buttons.
 */
#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMEMPREENDIMENTO_U {

/// Buildings, condominiums and allotments, whose units are properties: their cost structure and how they are taxed.
class TnMobDMEMPREENDIMENTO : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

protected:
    void nClientDataSetBeforePost() override;
    void nClientDataSetAfterPost() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    // Both keys are read from the current record at each call, so they follow the cursor; a null
    // reads as 0.
    int64_t Escritorio() const { return Campo("CODIGOESCRIT").AsInteger(); }
    int64_t Empreendimento() const { return Campo("CODIGOEMPREEND").AsInteger(); }
    void ConfigurarImpostos();
    void ConfigurarBotaoEstrutura();
    void ValidarInscricao() const;

    void AbrirAlbum();
    void GerarEstrutura();
    void VisualizarSituacao();
};

}
