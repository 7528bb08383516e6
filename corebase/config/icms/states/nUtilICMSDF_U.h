#pragma once
#include "nUtilICMS_U.h"

namespace nUtilICMSDF_U {

/// The ICMS options of the Federal District.
class TnUtilICMSDF : public nUtilICMS_U::TnUtilICMSAteSaida {
public:
    TnUtilICMSDF() : TnUtilICMSAteSaida("DF") {}
    bool EhOptanteICMSDF() { return EhOptante(); }

    N_GETTER(int64_t, RegimeApuracao, .Padrao = 1);
    N_GETTER(bool, RegimeEspecial);
    N_GETTER(int64_t, PorteEmpresa, .Padrao = 3);
    N_GETTER(int64_t, TipoEstabelecimento, .Padrao = 1);
    N_GETTER(int64_t, PeriodoApuICMSDF, .Padrao = 3);
    N_IMPOSTO(ICMS);
    N_IMPOSTO(DIFA);
    N_IMPOSTO(SubTribut);
    N_IMPOSTO(STFrete);
    N_GETTER(bool, LEI5005);
    N_GETTER(int64_t, EstornoCredito);
    N_GETTER(bool, CalculaICMSParcelas);
    N_GETTER(QString, ContribuinteICMS);
    N_GETTER(QString, ObservOpcaoICMSDF);

    /// The legal wording of the operations of bars and restaurants; empty for any other.
    static QString GetDescricaoNormaOpeFis(int64_t codigoOperacaoFis);
};

TnUtilICMSDF &ControleICMSDF();
void ControleICMSDFDestroy();

}
