/*
 * Keeps contracts and clauses to the active businesses: the filter hides the rows of others, and a
 * new row gets its business by itself when only one is active. The model of a contract adds its
 * clauses as a detail.
 */
#include "realtymenuDMDOCCONTR_U.h"
#include "nPrograma.h"
#include "nUtil.h"

namespace realtymenuDMDOCCONTR_U {

namespace {

/// As the tables count them: 53 rentals, 54 sales.
QStringList Modulos()
{
    QStringList codigos;
    for (const TnPerModulo modulo : {npmnLoc, npmnVen})
        if (ModuloAtivo(modulo))
            codigos << QString::number(modulo + 1);
    return codigos;
}

}

void TnDMDoModulo::DoMontarFiltro(QString &condicao) const
{
    // The brackets keep an "or" in the earlier condition from bypassing the module's filter.
    condicao = TemDados("(", condicao, ") and ") + QString("t_t.CODIGOMODULO in (%1)").arg(Modulos().join(", "));
}

void TnDMDoModulo::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    if (const QStringList modulos = Modulos(); modulos.size() == 1) // else the person says it
        Campo("CODIGOMODULO") = modulos[0];
}

void TnMobDMDOCCONTR::DepoisConfigurar(TnFormulario &form)
{
    TnDMDoModulo::DepoisConfigurar(form);
    CriarDetalhe("TnMobDMDOCCONTRESTRUTURA", ChavePrimaria(), "Estrutura");
}

N_CLASSE(TnMobDMDOCCONTR);
// These two need nothing beyond the filter and default of TnDMDoModulo.
N_CLASSE_COMO(TnMobDCDOCCONTR, TnDMDoModulo);
N_CLASSE_COMO(TnMobDCDOCCONTRCLAUSULA, TnDMDoModulo);

}
