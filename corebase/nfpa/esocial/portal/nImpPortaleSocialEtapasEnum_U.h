#pragma once
#include "nFpaEtapas.h"

namespace nImpPortaleSocialEtapasEnum_U {

/// The steps of an import from eSocial's portal: one for each event, between those that every run has.
enum TnImpPortaleSocialEtapas {
    // clang-format off
    esesNenhum = 0, esesValidacoesIniciais, esesCarregarSite,
    eseS1000, eseS1005, eseS1010, eseS1020, eseS1030, eseS1035, eseS1040, eseS1050, eseS1060, eseS1070, eseS1080,
    eseS1200, eseS1202, eseS1207, eseS1210, eseS1250, eseS1260, eseS1270, eseS1280, eseS1295, eseS1298, eseS1299, eseS1300,
    eseS2190, eseS2200, eseS2205, eseS2206, eseS2210, eseS2220, eseS2230, eseS2240, eseS2241, eseS2250, eseS2260, eseS2298, eseS2299,
    eseS2300, eseS2306, eseS2399, eseS2400, eseS3000,
    esesValidacoesFinais,
    // clang-format on
};
using TnImpPortaleSocialEtapasEnum = nFpaEtapas::TnEnumEtapas<TnImpPortaleSocialEtapas>;

/// tTodos is for filters; no step has it.
enum TnStatusEtapaImpPortaleSocial { tNaoProcessado = 0, tProcessando, tAdvertencia, tErro, tSucesso, tTodos };
using TnStatusEtapaImpPortaleSocialEnum = nFpaEtapas::TnEnumEtapas<TnStatusEtapaImpPortaleSocial>;

}

template <> auto TnEnumTipo<nImpPortaleSocialEtapasEnum_U::TnImpPortaleSocialEtapas>::Itens() -> const std::vector<TnItem> &;
template <> auto TnEnumTipo<nImpPortaleSocialEtapasEnum_U::TnStatusEtapaImpPortaleSocial>::Itens() -> const std::vector<TnItem> &;
