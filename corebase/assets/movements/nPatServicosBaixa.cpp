/*
 * Writes assets off and takes such write-offs back. The overloads that take a code start from
 * stored data: they check, then change the asset in a callback of TnPatServicos::Movimentar, which
 * gets the date of the operation. The overloads that take an IBem work on the object they are
 * given and have its charges made again themselves. Both ways end in the same GeradorBaixa, which
 * does the write-off or its cancellation proper.
 */
#include "nPatServicosBaixa.h"
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nPatServicos.h"
#include "nPatServicosDocumentoFiscal.h"
#include "nPrograma.h"
#include "nUtil.h"

using namespace nPatFactoryGerador;
using namespace nPatRepositorios;
using namespace nPatServicos;
using namespace nPatServicosDocumentoFiscal;
using namespace nPatServicosDocumentoFiscal::TnPatServicosDocumentoFiscal;

namespace nPatServicosBaixa::TnPatServicosBaixa {

void ValidarBaixa(const IBem &bem, const IBaixaInfo &info)
{
    const TAlocacao &alocacao = UltimaAlocacao(bem);
    if (TotalmenteBaixado(*bem))
        throw Exception("O bem já está baixado completamente!");
    if (info->Data < bem->DATAAQUISICAO)
        throw Exception("Não é possível baixar um bem com data inferior a data de aquisição do mesmo!");
    if (TnPatServicos::BemAglutinado(bem->GetCodigoBem()))
        throw Exception(
            "Não é possível baixar o bem pois o mesmo foi aglutinado! É necessário cancelar a aglutinação do mesmo antes de proseguir!");
    if (TnPatServicos::PossuiMovimentoAposData(bem->GetCodigoBem(), info->Data))
        throw Exception("Não é possível baixar o bem pois o mesmo possúi movimentação após a data da mesma!");
    if (ContabilizadoDesde(bem, info->Data))
        throw Exception("Não é possível baixar o bem pois existem períodos contabilizados após a data da baixa!");
    // More than is there would take out more depreciation than was ever charged.
    if (info->Baixa != 1 && (info->Valor < 0 || RoundValor(info->Valor) > RoundValor(alocacao.Valor)))
        throw Exception(QString("O valor de uma baixa parcial deve estar entre 0 e R$ %1!").arg(Dinheiro(alocacao.Valor)));
    // Baixa 1 is a full write-off, for which neither value nor quantity is compared. With 10
    // pieces in the last allocation, a partial write-off of 10 passes and one of 11 is refused.
    if (info->Baixa != 1 && info->Quantidade > alocacao.Quantidade)
        throw Exception(QString("A quantidade de uma baixa parcial não pode passar de %1!").arg(alocacao.Quantidade));
}

void EfetuarBaixa(int64_t codigoBem, const IBaixaInfo &info, int64_t chaveLctoFisSai)
{
    const TnTipoDocumento tipo = info->TipoBaixa == ntePerda ? ntdoPerda : info->TipoBaixa == nteDevolucao ? ntdoDevolucao : ntdoVenda;
    // In the cloud the key becomes SemDocumento, so neither the question to the person nor the
    // registration by key below takes place.
    const int64_t chave = EhCloud() ? SemDocumento : chaveLctoFisSai;
    const IBem antes = TnPatRepositorioBem::BemPeloCodigo(codigoBem);
    // Checked before MovimentarComDocumento, so that nobody is asked for the invoice of a
    // write-off that would be refused anyway.
    ValidarBaixa(antes, info);
    MovimentarComDocumento(antes, chave == PedirDocumento, [&](TDocumentoFiscal documento) {
        TnPatServicos::Movimentar(codigoBem, info->ControleOperacao->DataOperacao, [&](const IBem &bem) {
            ValidarBaixa(bem, info); // others went on working while the person typed
            TnPatFactoryGerador::GeradorBaixa()->EfetuarBaixa(bem, info);
            // A real key registers its document here, and the result replaces the callback's own
            // copy, which the next test looks at. With PedirDocumento the document handed in stays
            // as it is.
            if (chave != SemDocumento && chave != PedirDocumento)
                documento = CadastrarDocumentoBaixaPelaChaveLctoFisSai(bem->CODIGOEMPRESA, codigoBem, chave, tipo);
            if (documento.CODIGODOCUMENTOFISCAL != 0)
                AtualizarRelacaoBemDocumento(bem, documento, info->ControleOperacao->CodigoControleOperacao, tipo);
        });
    });
}

void EfetuarBaixa(const IBem &bem, const IBaixaInfo &info)
{
    TnPatFactoryGerador::GeradorBaixa()->EfetuarBaixa(bem, info);
    // Comes after the write-off, or the charges would be made from the asset as it was before.
    TnPatServicos::RegerarEncargos(bem, info->ControleOperacao->DataOperacao);
}

void CancelarBaixa(int64_t codigoBem, int64_t codigoControleOperacao)
{
    const IControleOperacao controle = MovimentoGravado(codigoControleOperacao);
    TnPatServicos::Movimentar(codigoBem, controle->DataOperacao, [&](const IBem &bem) {
        // Tested on the asset that Movimentar hands over, before the generator changes it.
        if (ContabilizadoOndeEsteve(bem, controle->DataOperacao))
            throw Exception("Não é possível cancelar a baixa pois existem períodos contabilizados após a data da mesma!");
        TnPatFactoryGerador::GeradorBaixa()->CancelarBaixa(bem, controle);
    });
}

void CancelarBaixa(const IBem &bem, const IControleOperacao &controle)
{
    TnPatFactoryGerador::GeradorBaixa()->CancelarBaixa(bem, controle);
    TnPatServicos::RegerarEncargos(bem, controle->DataOperacao);
}

}
