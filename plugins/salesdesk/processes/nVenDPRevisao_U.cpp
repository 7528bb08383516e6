/*
 * Holds what the processes on a sale's titles share: refreshing the data modules that show them,
 * locking the sale's row and refusing outdated lists.
 */
#include "nVenDPRevisao_U.h"
#include "nUtilDB.h"

namespace nVenDPRevisao_U {

void AtualizarTitulos()
{
    for (const char *classe : {"TnVenDMVendaParcelaReceberCabGerar", "TnVenDMVendaComissaoPagar", "TnVenDCVendaParcelaReceber",
                               "TnVenDCVendaComissaoReceber", "TnVenDCVendaParcelaRepasse"})
        AtualizarDM(classe);
}

void TnVenDPRevisao::TravarVenda(int64_t venda, bool podeEstarCancelada) const
{
    // The row lock lasts as long as the transaction, so the caller must have opened one first.
    const auto linha = ExecutarSQL("select DATACANCELAMENTO from VENDA where CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA with lock",
                                   {Escritorio(), venda});
    if (!podeEstarCancelada && !linha->Fields(0).IsNull())
        throw Exception(QString("A venda %1 está cancelada.").arg(venda));
}

// Raising leaves the caller before its commit.
void TnVenDPRevisao::Alterada(int64_t venda)
{
    throw Exception(QString("A venda %1 foi alterada depois de listada. Execute de novo.").arg(venda));
}

}
