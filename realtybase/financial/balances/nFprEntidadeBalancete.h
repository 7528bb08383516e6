#pragma once
#include "Plano.h"
#include "nDateTime.h"
#include "nFprTipos.h"
#include "nLocShare.h"

/// The trial balance of the cash book, by cost centres and accounts.
///
/// Balances before the period are credits less debits. The debits of accounts are below 0, those of cost centres above.
namespace nFprEntidadeBalancete {

/// An account under its cost centre, or the other way round.
struct TnItensAnalitico {
    int64_t CodigoPai = 0, Codigo = 0;
    QString Descricao, Classificacao;
    double SaldoAnterior = 0, Credito = 0, Debito = 0, SaldoAtual = 0;
};

/// A cost centre with a chart of accounts of its own.
struct TnItensFilial {
    int64_t CodigoEscrit = 0, CodigoFilial = 0;
    QString DescrFilial;
    std::shared_ptr<Plano::IPlano> PlanoConta;

    std::vector<std::shared_ptr<Plano::IPlano>> PlanosConta() const { return {PlanoConta}; }
};

class TnBalancete : public nLocShare::TIObject {
public:
    int64_t CodigoEscrit = 0; ///< 0: all
    nFprTipos::TnTipoBalancete TipoBalancete = nFprTipos::tbNenhum;
    TDateTime DataInicial, DataFinal;
    QString CodigoConta, CodigoCentroCusto; ///< inclusion lists; a group stands for all below it
    QString OrigemDados;                    ///< origins of entries that are left out
    bool ImprimirContaSaldoZero = false;
    bool ListaContaSemRateio = false; ///< accounts by cost centre only: they count all their entries, with any cost centre or none
    bool ListarZeramentoGer = true;

    void ProcessarDados();

    // Cost centres by account: PlanoCusto and ListaAnalitica. Accounts by cost centre: PlanoConta and ListaAnalitica.
    // A chart for each cost centre: ListaFiliais. The items of the trees are those of nPlanoSaldo.
    std::shared_ptr<Plano::IPlano> PlanoConta, PlanoCusto;
    std::vector<TnItensAnalitico> ListaAnalitica;
    std::vector<TnItensFilial> ListaFiliais;
    int Contador = 0; ///< lines and items that were made

    std::vector<std::shared_ptr<Plano::IPlano>> PlanosConta() const { return {PlanoConta}; }
    std::vector<std::shared_ptr<Plano::IPlano>> PlanosCusto() const { return {PlanoCusto}; }
    std::vector<TnItensAnalitico> RetornaListaAnalitica(int64_t codigoPai) const;
};

}
