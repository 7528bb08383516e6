#pragma once
#include "nFisProporcaoCreditoModelo_U.h"
#include "nUtilOpcaoEFD_U.h"

namespace nFisProporcaoCreditoRepositorio_U {

/// Reads revenue and stored shares into cursors that the caller keeps; another statement opens them anew.
struct TnFisPropCreditoRepositorio {
    using TnCursor = std::unique_ptr<TnClientDataSet>;
    using TnParans = nFisProporcaoCreditoModelo_U::TnFisPropCreditoParans;
    using TnReceitas = nUtilOpcaoEFD_U::TReceitaEnqExclusaoBC;

    /// Amounts and shares summed by CDSITUATRIBUT; LINHAS says of how many rows.
    static void CarregarProporcaoCredito(TnCursor &dados, const TnParans &parans);
    /// CDMODELO ("98" for what is no fiscal exit), CDSITUATRIBUT, TIPODEBITO, ALIQPIS, ALIQCOFINS, RECEITAPISCOFINS.
    static void CarregarReceitaModelo(TnCursor &dados, const TnParans &parans, TnReceitas receitas);
    /// The same; the values are the company and the two dates.
    static void CarregarProporcaoReceita(TnCursor &dados, const VariantList &valores, const QString &estabs, TnReceitas receitas);
};

// The debits of SPED table 4.3.5 in each regime, and the tables of revenue that bears none.
inline const QStringList DebitosNaoCumulativos = {"4.3.05.01", "4.3.05.02", "4.3.05.03", "4.3.05.04"};
inline const QStringList DebitosCumulativos = {"4.3.05.51", "4.3.05.52", "4.3.05.53", "4.3.05.54"};
inline const QStringList GruposNaoTributados = {"4.3.10", "4.3.11", "4.3.13", "4.3.14", "4.3.15", "4.3.16"};

}
