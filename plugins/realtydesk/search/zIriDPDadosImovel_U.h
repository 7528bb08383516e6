#pragma once
#include "nDMPowerParamGrid.h"
#include "zIriMiniaturas_U.h"

namespace zIriDPDadosImovel_U {

/// All that a broker needs of one property, on one page: a row of nCds, and the small photos of the property and its
/// development. AbrirDadosImovel opens it.
class TnMobDPDadosImovel : public TnDMPowerParamGrid {
public:
    TnClientDataSet &nCds = nClientDataSet;
    std::vector<zIriMiniaturas_U::TnMiniatura> Fotos;
    int CorChave = 0; ///< in which "Chave" is written: blue, green, red

    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;
    /// The photo of this number; 0 is the first one.
    void AmpliarFoto(int64_t seq) const;

private:
    void CarregarImovel();
    void CarregarChaves();
    void CarregarComodos();
    void CarregarEmpreendimento();
    void CarregarInfraEstrutura(const QString &titulo, const QString &tabela, const QString &coluna, int64_t codigo);
    void AgendarVisita() const;

    int64_t FCodigoEscrit = 0, FCodigoImovel = 0, FCodigoEmpreend = 0;
    TnAcaoForm *FBtnAmpliarFoto = nullptr;
};

}
