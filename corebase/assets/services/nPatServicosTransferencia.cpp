/*
 * Undoes a transfer through the transfer generator, by codes within Movimentar or on an asset the
 * caller already holds, from the date of the operation being cancelled.
 */
#include "nPatServicosTransferencia.h"
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nPatServicos.h"

using namespace nPatFactoryGerador;
using namespace nPatRepositorios;
using namespace nPatServicos;

namespace nPatServicosTransferencia::TnPatServicosTransferencia {

void CancelarTransferencia(int64_t codigoBem, int64_t codigoControleOperacao)
{
    const IControleOperacao controle = TControleOperacaoFactory::ControleOperacaoByID(codigoControleOperacao);
    TnPatServicos::Movimentar(codigoBem, controle->DataOperacao,
                              [&](const IBem &bem) { TnPatFactoryGerador::GeradorTransferencia()->CancelarTransferencia(bem, controle); });
}

void CancelarTransferencia(const IBem &bem, const IControleOperacao &controle)
{
    // The generator goes first: RegerarEncargos makes the charges for the asset as the cancelled
    // transfer leaves it.
    TnPatFactoryGerador::GeradorTransferencia()->CancelarTransferencia(bem, controle);
    TnPatServicos::RegerarEncargos(bem, controle->DataOperacao);
}

}
