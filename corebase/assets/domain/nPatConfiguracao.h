#pragma once
#include "nPatInterfaces.h"
#include <optional>

namespace nPatInterfaces {

/// What was produced in one month.
struct TUnidadeProduzida {
    int64_t CodigoBem = 0;
    TDateTime DataCfg; ///< the first day of the month
    double UnidadesProduzidas = 0;
    bool operator==(const TUnidadeProduzida &) const = default;
};
using IUnidadeProduzida = const TUnidadeProduzida *;

/// The one list from which entries really go.
struct TUnidadeProduzidaList : std::vector<TUnidadeProduzida> {
    using vector::vector;
    void Remove(const TUnidadeProduzida &unidade) { std::erase(*this, TUnidadeProduzida(unidade)); }
    /// Nothing when the month has none.
    IUnidadeProduzida UnidadesNaData(TDateTime data) const;
};
using IUnidadeProduzidaList = TUnidadeProduzidaList;

/// The cent that rounding loses comes back every so many months.
struct TAjuste {
    double ValorAjuste = 0;
    int IntervaloAjuste = 1; ///< never 0; below 0 with a step below 0
};
using IAjuste = std::optional<TAjuste>;

/// A row of PATCFGBEM. Each method reads what concerns it.
struct TDadosConfiguracao {
    int64_t CodigoCfgBem = 0, CodigoBem = 0;
    int64_t TipoConfiguracao = 0;
    TDateTime DataInicial;
    TDateTime DataFinalGravada; ///< none: the method computes it
    TDateTime DataAquisicao;
    double PercentualEncargo = 0; ///< a year
    double VidaUtil = 0;          ///< months
    double ProducaoTotal = 0, ProducaoMensal = 0;
    TUnidadeProduzidaList UnidadesProduzidas;
    double Valor = 0, ValorResidual = 0;
    double EncargoAcumulado = 0; ///< before it starts
    int64_t ContaCtbEncargo = 0;
};

struct IReavaliacao;

/// How one book of an asset depreciates over a range of dates.
class TConfiguracao : public TDadosConfiguracao {
public:
    virtual ~TConfiguracao() = default;

    const TnTipoDepreciacao TipoDepreciacao;
    TnStatus Status = ntsNaoModificado;

    // What the asset's other rows make of this one: see TBem::LerConfiguracoes.
    TDateTime Avaliada;       ///< only charges since this day count against its value; none: all of its book
    double ParteAvaliada = 1; ///< its value is for this share of the asset as it was bought
    bool CobraTudo = false;   ///< while something is left, the end that was computed is none

    TDateTime DataFinal() const { return DataFinalGravada ? DataFinalGravada : CalcularDataFinal(); }
    /// For the whole month of the date; the allocation takes its days of it.
    virtual double CalcularValorEncargo(const TAlocacao &alocacao, TDateTime data) const = 0;
    virtual bool EhConfiguracaoSemEncargos() const { return VidaUtil == 0; }
    /// Its months go on until nothing is left. Where each has an amount of its own, the last one takes the rest instead.
    virtual bool SegueAteOFim() const { return CobraTudo; }
    double Parte(const TAlocacao &alocacao) const;
    /// What the book has of an allocation: the allocation's share of its own value.
    virtual double ValorDe(const TAlocacao &alocacao) const;
    /// The same without the residual value.
    double ADepreciar(const TAlocacao &alocacao) const;
    /// Only the methods whose months are all alike have one.
    virtual IAjuste GetAjuste(const TAlocacao &) const { return {}; }

    /// Always empty: a revaluation is a new allocation.
    std::shared_ptr<IReavaliacao> Reavaliacao() const { return {}; }

    /// For a charge or another configuration.
    bool MesmoLivro(const auto &outro) const { return nPatInterfaces::MesmoLivro(*this, outro); }

protected:
    TConfiguracao(TnTipoDepreciacao metodo, TDadosConfiguracao dados) : TDadosConfiguracao(std::move(dados)), TipoDepreciacao(metodo) {}
    virtual TDateTime CalcularDataFinal() const;
    /// What is left to depreciate when it starts.
    double Base(const TAlocacao &alocacao) const;
};

/// A yearly rate of the allocation's value. It is always of the accounting books, and has no values of its own.
class TConfiguracaoFiscal : public TConfiguracao {
public:
    explicit TConfiguracaoFiscal(TDadosConfiguracao dados);
    double CalcularValorEncargo(const TAlocacao &alocacao, TDateTime data) const override;
    double ValorDe(const TAlocacao &alocacao) const override;
    bool EhConfiguracaoSemEncargos() const override { return PercentualEncargo == 0; }
    IAjuste GetAjuste(const TAlocacao &alocacao) const override;
    /// In which the rate takes the whole value. Raises for a rate of 0.
    int Meses() const;

private:
    TDateTime CalcularDataFinal() const override;
    double Mensal(const TAlocacao &alocacao) const;
};

/// Equal parts of the configuration's own value.
class TConfiguracaoLinhaReta : public TConfiguracao {
public:
    explicit TConfiguracaoLinhaReta(TDadosConfiguracao dados) : TConfiguracao(ntdLinhaReta, std::move(dados)) {}
    double CalcularValorEncargo(const TAlocacao &alocacao, TDateTime data) const override;
    IAjuste GetAjuste(const TAlocacao &alocacao) const override;

private:
    double Mensal(const TAlocacao &alocacao) const;
};

/// By the sum of the digits of the useful life, which began with the asset if some of it was depreciated before.
class TConfiguracaoPorDigitos : public TConfiguracao {
public:
    bool SegueAteOFim() const override { return false; }

protected:
    using TConfiguracao::TConfiguracao;
    /// Months of the useful life that were over when it starts.
    int MesesAnteriores() const;
    /// The base's share for a month of this weight, where the weights of all its months add up to a sum.
    double PeloPeso(const TAlocacao &alocacao, int64_t peso, int64_t soma) const;
    TDateTime CalcularDataFinal() const override;
    int64_t Meses() const;
};

class TConfiguracaoSaldoDecrescente : public TConfiguracaoPorDigitos {
public:
    explicit TConfiguracaoSaldoDecrescente(TDadosConfiguracao dados) : TConfiguracaoPorDigitos(ntdSaldoDecrescente, std::move(dados)) {}
    double CalcularValorEncargo(const TAlocacao &alocacao, TDateTime data) const override;
};

class TConfiguracaoSaldoCrescente : public TConfiguracaoPorDigitos {
public:
    explicit TConfiguracaoSaldoCrescente(TDadosConfiguracao dados) : TConfiguracaoPorDigitos(ntdSaldoCrescente, std::move(dados)) {}
    double CalcularValorEncargo(const TAlocacao &alocacao, TDateTime data) const override;
};

class TConfiguracaoUnidadeProduzida : public TConfiguracao {
public:
    explicit TConfiguracaoUnidadeProduzida(TDadosConfiguracao dados) : TConfiguracao(ntdUnidadeProduzida, std::move(dados)) {}
    double CalcularValorEncargo(const TAlocacao &alocacao, TDateTime data) const override;
    bool EhConfiguracaoSemEncargos() const override { return ProducaoTotal == 0; }

private:
    TDateTime CalcularDataFinal() const override { return EncodeDate(2100, 1, 1); }
};

using TConfiguracaoList = IList<TConfiguracao>;
using IConfiguracaoList = TConfiguracaoList;

}
