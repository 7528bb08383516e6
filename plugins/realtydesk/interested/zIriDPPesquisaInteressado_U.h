#pragma once
#include "nDMPowerParamGrid.h"

namespace zIriDPPesquisaInteressado_U {

struct TMapperImovel;

/// Lists the open interests that a property fits: in every criterion or, approximately, in at least one. Then those come first
/// that it fits best, which have the fewest points. PesquisarInteressado opens it.
class TnMobDPPesquisaInteressado : public TnDMPowerParamGrid {
public:
    TnClientDataSet &nCds = nClientDataSet;

    void DepoisConfigurar(TnFormulario &form) override;
    void ValidarDado() override;
    void Executar() override;
    void AbrirInteressado() const;

private:
    QString MontarSQLInteressados(const TMapperImovel &imovel) const;

    bool FPesquisaAproximada = false;
    int64_t FCodigoEscrit = 0, FCodigoImovel = 0;
};

}
