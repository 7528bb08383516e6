#pragma once
#include "nPatEncargo.h"

namespace nPatInterfaces {

/// A slice of an asset on one account (or cost centre, or place) over a range of dates. A movement closes it and opens another.
struct TAlocacao {
    int64_t IDAlocacao = 0;   ///< 0 while it is new
    int64_t CodigoOrigem = 0; ///< the allocation that it came from
    int64_t CodigoEmpresa = 0, CodigoEstab = 0, Codigobem = 0;
    int64_t CodigoAlocacao = 0; ///< the account
    int64_t CodigoCentroCusto = 0, CodigoLocalFisico = 0;
    double Valor = 0, ValorSocietario = 0;
    TDateTime DataInicial;
    TDateTime DataFinal; ///< none: open
    int64_t Quantidade = 0;
    IBaixa Baixa;
    ITransferencia Transferencia;
    TnStatus Status = ntsNaoModificado;
    double Parte = 1; ///< of the asset as it was bought, for books that have a value of their own

    /// A new charge on this allocation, in the configuration's book.
    IEncargo NovoEncargo(const TConfiguracao &configuracao, int64_t tipoEncargo, double valor, TDateTime de, TDateTime ate) const;
    double ValorEncargoMensal(const TConfiguracao &configuracao, TDateTime data) const
    {
        return configuracao.CalcularValorEncargo(*this, data);
    }
    /// The charge for the days of the date's month on which both it and the configuration hold; of value 0 where there are none.
    IEncargo EncargoPeriodo(const TConfiguracao &configuracao, TDateTime data) const;
    /// All its months. The configuration's last one takes what is left of the value.
    TEncargoList Encargos(const TConfiguracao &configuracao) const;

    // These leave it as it is.
    IAlocacao AlterarDataFinal(TDateTime data) const;
    /// A new allocation that comes from this one and holds part of its value, with as many whole units.
    IAlocacao DuplicarParaValor(double valor) const;
    /// The same, open from a date on.
    IAlocacao DuplicarParaValor(double valor, TDateTime inicio) const;
    /// The same with all that this one holds.
    IAlocacao Sucessora(TDateTime inicio) const;
};

class TAlocaoList : public IList<TAlocacao> {
public:
    explicit TAlocaoList(TDateTime inicioUtilizacao = {}) : DataInicialUtilizacao(inicioUtilizacao) {}

    /// From when on the company keeps its assets here; earlier months add up to an opening balance.
    TDateTime DataInicialUtilizacao;

    /// Works out the share of each from those that begin first.
    void DefinirPartes();
    /// Of the asset as it was bought, what is there on a day; all of it before the first.
    double ParteEm(TDateTime dia, int64_t conta = 0) const;
    /// What a book has charged of an allocation and of those before it, up to a date or in all. Only where the asset began on several
    /// accounts does each have its own charges.
    double TotalEncargos(const TEncargoList &encargos, const TConfiguracao &configuracao, const TAlocacao &alocacao, TDateTime ate) const;
    /// Of those, what counts against the configuration's value, as if the write-offs that are being made had their charges already.
    double Acumulado(const TEncargoList &encargos, const TConfiguracao &configuracao, const TAlocacao &alocacao) const;
    /// What was before a book's first month is worked out again with it. Once months are stored it stays.
    bool RefazSaldoInicial(const TConfiguracao &configuracao, const TEncargoList &encargos, TDateTime mes) const;
    /// Of all allocations, closed and removed ones too.
    double ValorTotal() const;
    /// Both are none while the last allocation is open.
    TDateTime DataInicial() const;
    TDateTime DataFinal() const;

    TEncargoList EncargosPeriodo(const TConfiguracao &configuracao, TDateTime data) const;
    /// The new charges from a month on, until they reach, with the existing ones, what may be depreciated.
    TEncargoList Encargos(const TConfiguracao &configuracao, const TEncargoList &existentes, TDateTime data) const;

private:
    /// Those with which the asset was bought.
    std::vector<IAlocacao> Primeiras() const;
    int64_t ContaPropria(const TAlocacao &alocacao) const { return Primeiras().size() > 1 ? alocacao.CodigoAlocacao : 0; }
    std::optional<double> Herdado(const TAlocacao &alocacao, const std::map<int64_t, double> &aoFim) const;
    TDateTime InicioDeUso(const TConfiguracao &configuracao, const TEncargoList &encargos) const;
    IEncargo EncargoSaldoInicial(const TAlocacao &alocacao, const TConfiguracao &configuracao, const TEncargoList &existentes) const;
};
using IAlocacaoList = TAlocaoList;

}
