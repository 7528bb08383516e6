#pragma once
#include "nDMPowerParam.h"

namespace nOrgDPConsultaGeralEmpresa_U {

/// "(49) 3333-4444 R.12"
QString MontarTelefone(const QString &ddd, const QString &numero, const QString &ramal = {});

/// Everything that is registered of one company, for reading. The sets of parameters hold what its pages show of the company
/// and of the current establishment and partner, each column under its name with a "t" in front.
class TnOrgDPConsultaGeralEmpresa : public TnDMPowerParam {
public:
    TnClientDataSet nClientDataSetEstab, nClientDataSetSocio, nClientDataSetContato, nClientDataSetSituacao;
    TnpqPowerParam npqPowerParamEmpresa, npqPowerParamEstab, npqPowerParamSocio;

    void DataModuleCreate() override;
    void Executar() override;

private:
    void MostrarEmpresa(int64_t empresa);
    void MostrarSocio();
    void SetarEnabledCamposPorTipoInscr();
    void CalarRepeticoes();
};

}
