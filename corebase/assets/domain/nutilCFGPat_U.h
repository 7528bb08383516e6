#pragma once
#include "nAoGravarTabela.h"
#include "nPatTipos.h"

class TnClientDataSet;

namespace nutilCFGPat_U {

/// One company's row of CFGEMPRESAPAT: set the company, then read. Without a row everything is 0, the company too.
class TnUtilCFGPat : public nPatTipos::TCfgEmpresaPAT {
public:
    /// Reads the row unless it is here.
    void SetCodigoEmpresa(int64_t empresa);
    void CarregarInformacoesEmpresa();
    void Refresh() { CarregarInformacoesEmpresa(); }
    void SetarValoresPadrao() { TCfgEmpresaPAT::operator=({}); }
    void SetarValoresPeloDataSet(const TnClientDataSet &linha);
    TCfgEmpresaPAT PegarRecordCFGEmpresaPat() const { return *this; }

private:
    bool emDia = false;
    TnAoGravarTabela aoGravar{{"CFGEMPRESAPAT"}, [this] { emDia = false; }};
};
TnUtilCFGPat &ControlePat();

}
