#pragma once
#include "nClientDataSet.h"
#include "nPatContabilizacao.h"

namespace nPatRepositorioContabilizacao {

/// What a working row has beside the variables of the formulas (TnDMRegraBaseCalculo::VariaveisPat), which go by their names.
struct TnMapperInfoContabil : TnMapa {
    N_CAMPO(Data);
    N_CAMPO(CentroCusto);
    N_CAMPO(CodigoLocalFisico);
    N_CAMPO(ContaCtb);
    N_CAMPO(CodigoBem);
    N_CAMPO(CodigoEstab);
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(DescrisaoBem);
    N_CAMPO(DescrisaoConta);
    N_CAMPO(NumeroBem);
    N_CAMPO(Adicao);
    N_CAMPO(TIPOLANCAMENTOCONTABIL);
    N_CAMPO(SUMARIA); ///< of a write-off
    N_CAMPO(CONTACTBENCARGO);
    N_CAMPO(CONTACTBENCARGOSOC);
    N_CAMPO(CONTACTBENCARGOJUS);
};

namespace TnPatRespositorioContabilizacao {

/// What happened on one asset account in the month of the date: a row for each asset, cost centre, place (on request), establishment
/// and day, in that order.
///
/// The first load reads the month's charges of all accounts, and later ones answer from those whatever they ask for: every run
/// ends with DestruirSQLS.
std::unique_ptr<TnClientDataSet> CarregarDadosPeriodo(int64_t empresa, int64_t estab, int64_t conta, TDateTime periodo,
                                                      bool agruparLocalFisico);
void DestruirSQLS();

/// What no table posts of the month's charges, as "account: variables (amount)". Of an asset's books one is enough.
QStringList EncargosSemRegra(int64_t empresa, const QString &estabs, TDateTime periodo);

/// Stores one company's entries with their splits and assets, all or none, and gives each its key and transaction. The single-sided
/// entries of a date share a transaction.
void GravarGrupoLancamentos(nContabilizacao::TGrupoLancamento &grupo);

}

}
