/*
 * Sets the key of the shared SPED options, decides from which date they apply and builds the class
 * names of the record registries.
 */
#include "nUtilSPEDFiscal_U.h"

namespace nUtilSPEDFiscal_U {

N_CONTROLE(TnUtilSPEDFiscal, ControleSPEDFis)

TnUtilSPEDFiscal &ControleSPEDFis(int64_t empresa, int64_t estab, TDateTime dataInicial)
{
    TnUtilSPEDFiscal &sped = ControleSPEDFis();
    sped.CodigoEmpresa = empresa;
    sped.CodigoEstab = estab;
    sped.DataInicial = dataInicial;
    return sped;
}

bool TnUtilSPEDFiscal::Posicionar()
{
    CarregarDados(false);
    return !cfg.IsEmpty() && cfg["DATAINICIAL"].AsDateTime() <= DataInicial;
}

QStringList TnUtilSPEDFiscal::Cadastros(const char *lado, QStringList registros)
{
    // "Ent" with "C112" becomes TnFisDMLctoFisEntSpedC112.
    for (QString &registro : registros)
        registro = QString("TnFisDMLctoFis%1Sped%2").arg(lado, registro);
    return registros;
}

}
