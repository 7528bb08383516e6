#pragma once
#include <cstdint>

class TnClientDataSet;

namespace nPatServicosDesmembramento::TnPatServicosDesmembramento {

/// Replaces an asset by one for each line, all or nothing. A line has Quantidade, ContaContabil, CentroCusto and LocalFisico (0 for
/// none) and Descrisao; the last one takes what the others leave, whatever the quantities add up to. Each gets NovoCodigo, and in
/// DataUltimoEnc the end of the posted months, after which the caller may make its charges again.
///
/// Of a configuration only start, method, rate and accumulated charge are handed on. An asset with movements is refused.
void DesmembrarBemsAutomaticamente(int64_t codigoBem, TnClientDataSet &linhas);

}
