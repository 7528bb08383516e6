/*
 * Takes write-offs back through the generator and has everything that depends on them made again
 * from the date of the operation. One form works on a stored asset through Movimentar, the other
 * on an asset already in memory.
 */
#include "nPatServicosBaixa.h"
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nPatServicos.h"

using namespace nPatFactoryGerador;
using namespace nPatRepositorios;
using namespace nPatServicos;

namespace nPatServicosBaixa::TnPatServicosBaixa {

void CancelarBaixa(int64_t codigoBem, int64_t codigoControleOperacao)
{
    const IControleOperacao controle = TControleOperacaoFactory::ControleOperacaoByID(codigoControleOperacao);
    TnPatServicos::Movimentar(codigoBem, controle->DataOperacao,
                              [&](const IBem &bem) { TnPatFactoryGerador::GeradorBaixa()->CancelarBaixa(bem, controle); });
}

void CancelarBaixa(const IBem &bem, const IControleOperacao &controle)
{
    TnPatFactoryGerador::GeradorBaixa()->CancelarBaixa(bem, controle);
    // Has to follow the cancellation, because the charges are made from the allocations as it
    // leaves them.
    TnPatServicos::RegerarEncargos(bem, controle->DataOperacao);
}

}
