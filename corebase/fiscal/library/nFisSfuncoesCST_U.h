#pragma once
#include "nDateTime.h"
#include <span>

namespace nFisSfuncoes_U {

/// Lets the person choose a CST of ICMS (1, 13), ISS (2), IPI (10), PIS (15) or COFINS (16), and answers its code; empty when
/// none is chosen. The caption is for the last two. Without a date ICMS has today's list.
QString SelecionarCstImposto(int64_t tipoImposto, const QString &caption = {}, TDateTime data = {});
/// The line of a list of nFisSConstsCST.h; empty when it has none.
QString GetDescrCST(int64_t cst, std::span<const char *const> lista);

// Kinds of debit and credit of PIS and COFINS are written "4.3.07.13": the table of the SPED layout, and the code in it.
namespace TnFisFuncoes {

// From the kinds of the former DACON.
QString GetTipoCreditoPorDacon(int64_t tipo, bool lucroReal);
QString GetTipoDebitoPorDacon(int64_t tipo, bool lucroReal, bool lucroPresumido);

QString GetCodigoTipoDebitoTipoCredito(const QString &tipo);     ///< "13"
QString GetTabelaTipoDebitoTipoCredito(const QString &tipo);     ///< "07"
QString GetTabelaSPEDTipoDebitoTipoCredito(const QString &tipo); ///< "4.3.07"
/// The code; but debits of tax substitution give "31" or "32".
QString GetCodigoTipoDebitoConversao(const QString &tipo);

}

}
