#pragma once
#include "nPatConfiguracao.h"
#include "nUtil.h"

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

/// The kinds that lower a book's total.
constexpr bool EncargoDeSaida(int64_t tipoEncargo)
{
    return (tipoEncargo >= ntePerda && tipoEncargo <= nteTransfSaida) || tipoEncargo == nteDevolucao;
}

/// Charges of this version or of an earlier one. Totals are those of the configuration's book, rounded, without removed charges.
template <class Encargo, class Configuracao> class TListaDeEncargos : public IList<Encargo> {
public:
    void SetItem(int posicao, std::shared_ptr<Encargo> encargo) { this->itens[this->Posicao(posicao)] = std::move(encargo); }

    /// What has accumulated up to a date, or without one in all.
    double ValorTotal(const Configuracao &configuracao, TDateTime ate = {}) const
    {
        return Somar(configuracao, [&](const Encargo &encargo) { return AcumuladoAte(encargo, ate); });
    }
    double ValorTotal(const Configuracao &configuracao, int64_t codigoAlocacao, TDateTime ate) const
    {
        return Somar(configuracao,
                     [&](const Encargo &encargo) { return encargo.CodigoAlocacao == codigoAlocacao ? AcumuladoAte(encargo, ate) : 0; });
    }
    double ValorTotalEncargos(const Configuracao &configuracao, int64_t tipoEncargo) const
    {
        return Somar(configuracao, [&](const Encargo &encargo) { return encargo.TipoEncargo == tipoEncargo ? encargo.Valor : 0; });
    }
    /// Removes those that start on the date or later; the ones that lower the total only with `movimentos`.
    void LimparEncargosApartir(TDateTime data, const Configuracao &configuracao, bool movimentos)
    {
        RemoverSe([&](const Encargo &encargo) {
            return encargo.DataInicial >= data && MesmoLivro(encargo, configuracao) && (movimentos || !EncargoDeSaida(encargo.TipoEncargo));
        });
    }
    template <class Condicao> void RemoverSe(Condicao condicao)
    {
        for (const auto &encargo : this->itens)
            if (condicao(*encargo))
                encargo->Status = ntsBaixado;
    }

private:
    static double AcumuladoAte(const Encargo &encargo, TDateTime ate)
    {
        if (ate && encargo.DataFinal > ate)
            return 0;
        return EncargoDeSaida(encargo.TipoEncargo) ? -encargo.Valor : encargo.Valor;
    }
    template <class Parcela> double Somar(const Configuracao &configuracao, Parcela parcela) const
    {
        double total = 0;
        for (const auto &encargo : this->itens)
            if (Vigente(encargo) && MesmoLivro(*encargo, configuracao))
                total += parcela(*encargo);
        return RoundValor(total);
    }
};

class TEncargoList : public TListaDeEncargos<TEncargo, TConfiguracao> {
public:
    /// One of value 0 is not taken in.
    void Add(IEncargo encargo);
    void Add(const TEncargoList &outros);
};
using IEncargoList = TEncargoList;

}
