/*
 * Builds the name tables of the two enums, each once, on the first call of its Itens(). Numerar
 * gets bare names, so their order must follow the enums' values: S-1000 is the fourth name and
 * eseS1000 is 3.
 */
#include "nImpPortaleSocialEtapasEnum_U.h"

using namespace nImpPortaleSocialEtapasEnum_U;

template <> auto TnEnumTipo<TnImpPortaleSocialEtapas>::Itens() -> const std::vector<TnItem> &
{
    static const auto itens = [] {
        QStringList nomes{"nenhum", "Validações Iniciais", "Carregar Site"};
        for (const int evento :
             {1000, 1005, 1010, 1020, 1030, 1035, 1040, 1050, 1060, 1070, 1080, 1200, 1202, 1207, 1210, 1250, 1260, 1270, 1280, 1295, 1298,
              1299, 1300, 2190, 2200, 2205, 2206, 2210, 2220, 2230, 2240, 2241, 2250, 2260, 2298, 2299, 2300, 2306, 2399, 2400, 3000})
            nomes << QString("S-%1").arg(evento);
        // This last name gets 44, since the three fixed steps and the 41 events take 0 to 43.
        return TnImpPortaleSocialEtapasEnum::Numerar(nomes << "Validações Finais");
    }();
    return itens;
}

template <> auto TnEnumTipo<TnStatusEtapaImpPortaleSocial>::Itens() -> const std::vector<TnItem> &
{
    static const auto itens = TnStatusEtapaImpPortaleSocialEnum::Numerar(
        {"Na Fila de Importação", "Importando", "Importado com Advertência", "Importado com Erro", "Importado com Sucesso", "Todos"});
    return itens;
}
