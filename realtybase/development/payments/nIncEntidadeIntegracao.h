#pragma once
#include "nFprIntegracaoTitulos.h"
#include "nIncEntidadeTitulo.h"

namespace nIncEntidadeIntegracao {

/// Pays instalments of incoming invoices: each financial transaction is stored together with the write-offs of its own titles, so
/// the caller doesn't call BaixarTitulos. To undo payments, call CancelarTitulos and then ReverterIntegracao.
class TnIntegracaoIncFpr : public nFprIntegracaoTitulos::TnIntegracaoTitulos {
public:
    nIncEntidadeTitulo::TnIncListaTitulos *ListaTitulos = nullptr;
    bool GerarParcela = false; ///< the titles are recorded as new instalments first

private:
    const nFprEntidadeTitulo::TnListaTitulos *Lista() const override { return ListaTitulos; }
    std::unique_ptr<nFprIntegracaoTitulos::TnMontagem> CriarMontagem() override;
    void AntesDeSalvar(nFprEntidadeTransacao::TTransacao &transacao, nFprIntegracaoTitulos::TnTitulos titulos) override;
    bool DizACausa() const override { return true; }
    bool AntesDeReverter() override;
    bool TemBaixas(int64_t transacao) const override;
    void ComRestantes(const nFprEntidadeTransacao::TTransacao &antiga, const std::function<void(TnIntegracaoTitulos &)> &refazer) override;
};

}
