#include "realtymenuDMDOCCONTR_U.h"
#include "nPrograma.h"
#include "nUtil.h"

namespace realtymenuDMDOCCONTR_U {

namespace {

int CodigoDoModulo() { return PegarModuloAtual() + 1; }

}

void TnDMDoModulo::DoMontarFiltro(QString &condicao) const
{
    condicao = TemDados("(", condicao, ") and ") + QString("t_t.CODIGOMODULO = %1").arg(CodigoDoModulo());
}

void TnDMDoModulo::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    Campo("CODIGOMODULO") = CodigoDoModulo();
}

void TnMobDMDOCCONTR::DepoisConfigurar(TnFormulario &form)
{
    TnDMDoModulo::DepoisConfigurar(form);
    CriarDetalhe("TnMobDMDOCCONTRESTRUTURA", ChavePrimaria(), "Estrutura");
}

N_CLASSE(TnMobDMDOCCONTR);
N_CLASSE_COMO(TnMobDCDOCCONTR, TnDMDoModulo);
N_CLASSE_COMO(TnMobDCDOCCONTRCLAUSULA, TnDMDoModulo);

}
