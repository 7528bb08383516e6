#pragma once
#include <cstdint>

class TnClientDataSet;

namespace nPatServicosDesmembramento::TnPatServicosDesmembramento {

/// Replaces an asset by one for each line, all or nothing. A line has Quantidade, ContaContabil, CentroCusto and LocalFisico (0 for
/// those of the asset) and Descrisao. They share all amounts by their quantities, whatever these add up to; the last one takes what
/// the others leave. Each gets NovoCodigo, and in
/// DataUltimoEnc the end of the posted months, after which the caller may make its charges again.
///
/// An asset with movements is refused.
void DesmembrarBemsAutomaticamente(int64_t codigoBem, TnClientDataSet &linhas);

}
