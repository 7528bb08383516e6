#pragma once
#include "nPatAlocacao.h"

namespace nPatServicosDACON {

using namespace nPatInterfaces;

enum TTipoCst { tcstPIS, tcstCOFINS, tcstAmbos };

/// The request to replace a tax situation code in stored instalments.
struct TRecAtualizacaoCST {
    TTipoCst Tipo = tcstPIS;
    int64_t CodigoEmpresa = 0;
    TDateTime PeriodoInicial, PeriodoFinal;
    int64_t ValorAtual = 0, ValorNovo = 0;
    QString InclusionBem; ///< "1;3..5"; empty: all assets
};

/// PIS/COFINS credits on an asset. Kinds 6 and 7 follow its stored fiscal charges; the others spread a base over instalments, which
/// the establishments share by days. Each call that writes does all or nothing.
namespace TnPatServicosDACON {

using TnCreditos = std::vector<IDACONCredito>;

/// Stores and answers the instalments from the month of the date on; without one, all. It deletes nothing first.
TnCreditos GerarCreditosDaconBem(int64_t codigoBem, TDateTime dataInicial = {});
/// Replaces them, up to the month of the write-off that leaves nothing. The tax situations stored for a month stay.
TnCreditos RegerarCreditosDaconBem(int64_t codigoBem, TDateTime dataInicial = {});
void LimparCreditosDaconBem(int64_t codigoBem, TDateTime dataInicial = {});
/// Answers how many rows had the code, for each tax.
int64_t AtualizarCSTPisCofins(const TRecAtualizacaoCST &pedido);

int GetNumerMesesDacon(const TDacon &dacon);
// Fractions.
double GetPercentualPis(const TDacon &dacon);
double GetPercentualCofins(const TDacon &dacon);
// Per cent, for a statement with PATBEM as PB and PATCFGDACON as CF.
QString SqlAliqPis();
QString SqlAliqCofins();

// The instalments of one month, one for each establishment; nothing is stored.
TnCreditos CreditoDaconDoPeriodo(const IDACON &dacon, int64_t contaCtb, TDateTime periodo, const TEncargoList &encargos,
                                 const TAlocaoList &alocacoes);
TnCreditos CreditoDaconDepreciacaoPeriodoDACON(const IDACON &dacon, int64_t contaCtb, TDateTime periodo, const TEncargoList &encargos);
TnCreditos CreditoDaconNormalPeriodo(const IDACON &dacon, int64_t contaCtb, TDateTime periodo, const TAlocaoList &alocacoes);

}

}
