#pragma once
#include "nPatConfiguracao.h"

namespace nPatInterfaces {

/// An amount of depreciation on one account.
struct TEncargo {
    int64_t IDEncargo = 0; ///< 0 while it is new
    int64_t CodigoBem = 0, CodigoEmpresa = 0, CodigoEstab = 0, TipoDepreciacao = 0, TipoConfiguracao = 0;
    int64_t CodigoAlocacao = 0, CodigoCentroCusto = 0, CodigoLocalFisico = 0;
    double Valor = 0;
    TDateTime DataInicial, DataFinal;
    int64_t TipoEncargo = 0;
    TnStatus Status = ntsNaoModificado;
    bool Ajustado = false; ///< its row has another value, even if it is removed afterwards
    static constexpr int64_t CodigoEncargo = 0;

    /// Adds to its value.
    void AjustarEncargo(double valor);
    IEncargo DuplicarParaValor(double valor, int64_t tipoEncargo) const;
};

/// The kinds that lower a book's total. A return is not among them.
constexpr bool EncargoDeSaida(int64_t tipoEncargo) { return tipoEncargo >= ntePerda && tipoEncargo <= nteTransfSaida; }

/// Totals are those of the configuration's book, rounded, without removed charges.
class TEncargoList : public IList<TEncargo> {
public:
    /// One of value 0 is not taken in.
    void Add(IEncargo encargo);
    void Add(const TEncargoList &outros);
    void SetItem(int posicao, IEncargo encargo) { itens[Posicao(posicao)] = std::move(encargo); }

    /// What has accumulated up to a date, or without one in all.
    double ValorTotal(const TConfiguracao &configuracao, TDateTime ate = {}) const;
    double ValorTotal(const TConfiguracao &configuracao, int64_t codigoAlocacao, TDateTime ate) const;
    double ValorTotalEncargos(const TConfiguracao &configuracao, int64_t tipoEncargo) const;
    /// Removes those that start on the date or later; the ones that lower the total only with `movimentos`.
    void LimparEncargosApartir(TDateTime data, const TConfiguracao &configuracao, bool movimentos);
    template <class Condicao> void RemoverSe(Condicao condicao)
    {
        for (const IEncargo &encargo : itens)
            if (condicao(*encargo))
                encargo->Status = ntsBaixado;
    }
};
using IEncargoList = TEncargoList;

}
