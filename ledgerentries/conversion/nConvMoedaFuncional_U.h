#pragma once

class TnDMConvBase;

/// Brings a database of an earlier version to the accounting model with a functional currency and book kinds. After a
/// failure it can be run again.
namespace nConvMoedaFuncional_U {

/// All steps, in the order below.
void Projeto_Contabil(TnDMConvBase &conv);

void Jqx_915090(TnDMConvBase &conv); ///< currencies' symbols and central-bank codes
void Jqx_915944(TnDMConvBase &conv); ///< the functional currency of establishments
void Jqx_915357(TnDMConvBase &conv); ///< selling rates
void Jqx_917662(TnDMConvBase &conv); ///< splits in the functional currency
void Jqx_928823(TnDMConvBase &conv); ///< accounts' kinds of rates
void Jqx_932515(TnDMConvBase &conv); ///< zeroing tables
void Jqx_917187(TnDMConvBase &conv); ///< balance tables, their procedures and triggers, and the balances themselves

}
