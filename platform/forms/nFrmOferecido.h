#pragma once
#include "nFrmVisual.h"

/// Enters a plug-in's own form under its class name for as long as the plug-in is loaded:
///     const TnFrmOferecido<TnMobFPAlbumFotos> oferta("TnMobFPAlbumFotos");
template <class T> class TnFrmOferecido {
public:
    explicit TnFrmOferecido(const char *classe) : classe(classe) { RegistrarFrm(this->classe, FabricaFrm<T>()); }
    ~TnFrmOferecido() { RegistrarFrm(classe, nullptr); }
    TnFrmOferecido(const TnFrmOferecido &) = delete;

private:
    const QString classe;
};
