#pragma once
#include "nPatBem.h"
#include <functional>

class TnDMClientDataSet;

/// Ties assets to the invoices of their purchase, write-off or transfer. An invoice is stored once, however many assets it has.
/// A document with the code 0 is none.
namespace nPatServicosDocumentoFiscal {

using namespace nPatInterfaces;

/// TIPODOCUMENTO
enum TnTipoDocumento { ntdoCompra, ntdoVenda, ntdoPerda, ntdoTransferencia, ntdoDevolucao };

namespace TnPatServicosDocumentoFiscal {

// By the key of a fiscal entry or exit, all or nothing. A key without a row is refused.
void CadastrarDocumentoFiscalPelaChave(int64_t codigoEmpresa, int64_t codigoBem, int64_t chaveLctoFisEnt);
/// Takes the purchase's link off again, for an asset that was bought by another invoice.
void DesvincularDocumentoFiscalPelaChave(int64_t codigoEmpresa, int64_t codigoBem, int64_t chaveLctoFisEnt);
/// Its person is the issuing establishment, not the buyer.
TDocumentoFiscal CadastrarDocumentoBaixaPelaChaveLctoFisSai(int64_t codigoEmpresa, int64_t codigoBem, int64_t chaveLctoFisSai,
                                                            int64_t tipoDocumento);

TDocumentoFiscal EncontrarDocumento(int64_t codigoPessoa, int64_t numeroNF, const QString &especieNF, const QString &serieNF,
                                    const QString &subSerieNF);
QString PegarFiltroParaSerieSubSerie(const QString &serie, const QString &subSerie);
/// Inserts it and answers its code, which is a new one where it had none or one that is taken.
int64_t SalvarDocumentoFiscal(TDocumentoFiscal &documento);
void AtualizarDocumentoFiscal(const TDocumentoFiscal &documento);
/// The one with the establishment's registration; 0 when there is none.
int64_t EncontrarPessoaEstabelecimento(int64_t codigoEmpresa, int64_t codigoEstab);

/// The link that a cancelled movement has left is used again.
void InserirRelacaoBemDocumentoFiscal(int64_t codigoBem, int64_t codigoDocumento, int64_t tipoDocumento);
void AtualizarRelacaoBemDocumento(const IBem &bem, const TDocumentoFiscal &documento, int64_t codigoControleOperacao,
                                  int64_t tipoDocumento);

/// Lets the person type an invoice of the asset's establishment, which is stored and linked at once; none when they give up.
/// No transaction may be open.
TDocumentoFiscal RequisitarDocumentoFiscalParaBem(const IBem &bem);
/// The registry descends from TnPatDMPatBemDetalhe.
void PrepararCadastroDocumento(TnDMClientDataSet &cadastro, const IBem &bem);
/// Asks for the invoice where `pedir` says so, and then runs the movement. When that fails, the asset loses the link again.
void MovimentarComDocumento(const IBem &bem, bool pedir, const std::function<void(TDocumentoFiscal digitado)> &movimento);

}

/// Where the asset stands now. Raises for an asset that doesn't exist or has no allocation.
const TAlocacao &UltimaAlocacao(const IBem &bem);
inline bool TotalmenteBaixado(const TBem &bem)
{
    return bem.SITUACAO == nsbPerda || bem.SITUACAO == nsbVenda || bem.SITUACAO == nsbDevolucao;
}
/// The month of the date, or a later one, was posted for the establishment where the asset stands, or for another that is asked about.
bool ContabilizadoDesde(const IBem &bem, TDateTime data, std::set<int64_t> estabs = {});
/// … for any in which it has stood since.
bool ContabilizadoOndeEsteve(const IBem &bem, TDateTime data);
/// Raises for one that is gone.
IControleOperacao MovimentoGravado(int64_t codigo);

}
