#pragma once
#include "nDMPowerParam.h"
#include "zIriMiniaturas_U.h"

namespace zIriDPAlbumFotos_U {

/// The small photos that a statement of the caller selects. AbrirAlbumFotos opens it.
class TnMobDPAlbumFotos : public TnDMPowerParam {
public:
    std::vector<zIriMiniaturas_U::TnMiniatura> Fotos;

    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;
    /// The photo of this number; 0 is the first one.
    void AmpliarFoto(int64_t seq) const;

private:
    TnAcaoForm *FBtnAmpliarFoto = nullptr;
};

}
