#pragma once
#include "nFprIntegracaoTitulos.h"
#include "nVenEntidadeTitulo.h"

namespace nVenEntidadeIntegracao {

/// Turns settled titles of sales into financial transactions, and follows when their settlements are cancelled. One object serves
/// one run:
///
///     lista.BaixarTitulos();
///     TnIntegracaoVenFpr integracao;
///     integracao.CodigoEscrit = 1; integracao.ListaTitulos = &lista; integracao.CodigoContaContraP = {caixa};
///     if (integracao.GerarIntegracao() == 0) … integracao.ListaMensagens …
///
/// Titles of one day that follow each other make one transaction, on the account and person of the first: hand over those of one
/// person at a time.
class TnIntegracaoVenFpr : public nFprIntegracaoTitulos::TnIntegracaoTitulos {
public:
    const nVenEntidadeTitulo::TnVenListaTitulos *ListaTitulos = nullptr;
    bool EhExtornoTransacao = false; ///< a mirror transaction: all sides inverted, and tied to no settlement

private:
    class TnMontagemVenda;

    const nFprEntidadeTitulo::TnListaTitulos *Lista() const override { return ListaTitulos; }
    bool ValidarTitulos() override;
    std::unique_ptr<nFprIntegracaoTitulos::TnMontagem> CriarMontagem() override;
    bool AntesDeReverter() override;
    bool TemBaixas(int64_t transacao) const override;
    void ComRestantes(const nFprEntidadeTransacao::TTransacao &antiga, const std::function<void(TnIntegracaoTitulos &)> &refazer) override;

    int64_t pessoaDaOrigem = 0; ///< of a rebuilt transaction
};

}
