/*
 * Moves an asset to another establishment or account, or takes such a move back. The calls by code
 * make their checks and changes inside TnPatServicos::Movimentar, on the asset that it hands them;
 * a new transfer asks for its invoice before that, if one is wanted. The calls with a loaded asset
 * change it in memory and make its charges again themselves. Both kinds leave the actual work to
 * GeradorTransferencia.
 */
#include "nPatServicosTransferencia.h"
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nPatServicos.h"
#include "nPatServicosDocumentoFiscal.h"
#include "nPrograma.h"

using namespace nPatFactoryGerador;
using namespace nPatRepositorios;
using namespace nPatServicos;
using namespace nPatServicosDocumentoFiscal;
using namespace nPatServicosDocumentoFiscal::TnPatServicosDocumentoFiscal;

namespace nPatServicosTransferencia::TnPatServicosTransferencia {

// The order decides which reason is given: for an asset sold on 10 May, a transfer on the 9th is
// refused for the later movement, one in June for the write-off.
void ValidarTranferencia(const IBem &bem, const ITransferenciaInfo &info)
{
    UltimaAlocacao(bem);
    if (TnPatServicos::PossuiMovimentoAposData(bem->GetCodigoBem(), info->Data))
        throw Exception("O bem possuiu movimentação em data posterior a data da transferência!");
    if (TotalmenteBaixado(*bem))
        throw Exception("Não é possível transferir o bem pois o mesmo já está baixado!");
    if (TnPatServicos::BemAglutinado(bem->GetCodigoBem()))
        throw Exception(
            "Não é possível transferir o bem pois o mesmo foi aglutinado! É necessário cancelar a aglutinação do mesmo antes de proseguir!");
    if (info->Data < bem->DATAAQUISICAO)
        throw Exception("Não é possível transferir um bem em uma data anterior a data de aquisição!");
    if (ContabilizadoDesde(bem, info->Data, {info->CodigoEstab}))
        throw Exception("Não é possível transferir o bem pois existem contabilizações após a data de transferência!");
    VerificaiTransferenciaMesmaData(bem->ContasContabeis, info);
}

void VerificaiTransferenciaMesmaData(const TAlocaoList &alocacoes, const ITransferenciaInfo &info)
{
    // The test for later movements lets one on the same day pass, so a second transfer on that day
    // is caught here.
    for (const IAlocacao &alocacao : alocacoes)
        if (Vigente(alocacao->Transferencia) && alocacao->Transferencia->Data == info->Data)
            throw Exception(" Não são permitidas duas transferências para o mesmo bem na mesma data!");
}

void EFetuarTranferencia(int64_t codigoBem, const ITransferenciaInfo &info)
{
    const IBem antes = TnPatRepositorioBem::BemPeloCodigo(codigoBem);
    ValidarTranferencia(antes, info);
    // From establishment 1 to 2 the invoice is asked for; within 1 it isn't, even if the request
    // relates one.
    const bool pedir = !EhCloud() && info->RelacionarDoc && UltimaAlocacao(antes).CodigoEstab != info->CodigoEstab;
    MovimentarComDocumento(antes, pedir, [&](const TDocumentoFiscal &documento) {
        TnPatServicos::Movimentar(codigoBem, info->ControleOperacao->DataOperacao, [&](const IBem &bem) {
            ValidarTranferencia(bem, info); // others went on working while the person typed
            TnPatFactoryGerador::GeradorTransferencia()->EFetuarTranferencia(bem, info);
            if (documento.CODIGODOCUMENTOFISCAL != 0)
                AtualizarRelacaoBemDocumento(bem, documento, info->ControleOperacao->CodigoControleOperacao, ntdoTransferencia);
        });
    });
}

void EFetuarTranferencia(const IBem &bem, const ITransferenciaInfo &info)
{
    TnPatFactoryGerador::GeradorTransferencia()->EFetuarTranferencia(bem, info);
    TnPatServicos::RegerarEncargos(bem, info->ControleOperacao->DataOperacao);
}

void CancelarTransferencia(int64_t codigoBem, int64_t codigoControleOperacao)
{
    const IControleOperacao controle = MovimentoGravado(codigoControleOperacao);
    TnPatServicos::Movimentar(codigoBem, controle->DataOperacao, [&](const IBem &bem) {
        // The transfer's date is the last day in the old establishment, so months posted there
        // block the cancellation as much as those in the new one.
        if (ContabilizadoOndeEsteve(bem, controle->DataOperacao))
            throw Exception("Não é possível cancelar a transferência pois existem contabilizações após a data da mesma!");
        TnPatFactoryGerador::GeradorTransferencia()->CancelarTransferencia(bem, controle);
    });
}

void CancelarTransferencia(const IBem &bem, const IControleOperacao &controle)
{
    TnPatFactoryGerador::GeradorTransferencia()->CancelarTransferencia(bem, controle);
    TnPatServicos::RegerarEncargos(bem, controle->DataOperacao);
}

}
