#pragma once
#include "nDMPowerParamGrid.h"
#include "zIriCondicoesPesquisa_U.h"

namespace zIriDPPesquisaImoveis_U {

/// Finds properties and shows each as a card, from which one goes on to its visit, key, registry, data, interested parties or
/// map. An approximate search has the best cards first: those of the fewest points.
class TnMobDPPesquisaImoveis : public TnDMPowerParamTab, public zIriCondicoesPesquisa_U::TnCondicoesPesquisa {
public:
    TnClientDataSet &nCds = nClientDataSet;

    void DataModuleCreate() override;
    void AntesConfigurar(TnFormulario &form) override;
    void DepoisConfigurar(TnFormulario &form) override;
    void npqPowerParamParamExit(TnpqParamItem param) override;
    void ValidarDado() override;
    void Executar() override;

    /// The form says which of its pages is in front: the buttons work on a card in sight.
    void SetNosCartoes(bool sim);

private:
    class TnCartoes;

    void LerCriterios();
    void ConfigurarColunas();
    void CriarBotoes(TnFormulario &form);
    /// The office and code of the current card.
    std::pair<int64_t, int64_t> Cartao() const { return {nCds["CodigoEscrit"].AsInteger(), nCds["CodigoImovel"].AsInteger()}; }
    void AbrirCadastro(int64_t escritorio, int64_t imovel) const;

    TnAba *abaImoveis = nullptr;
    TnAcaoForm *FToolButtonGoogleMaps = nullptr;
    bool nosCartoes = false;
};

}
