#pragma once
#include "nDateTime.h"
#include "nFprTipos.h"
#include <vector>

/// Look-ups and statements of the financial module. Lists of codes are inclusion lists, "1;3..5"; an empty one, like an office
/// of 0, lets everything through. The two dialogs come with a plug-in that includes "corebase_nfin", such as paydesk.
namespace nFprFuncoes_U {

/// The code of the posting account that a person means by a classification (a text with a point or comma) or an alias; when
/// that is not plain, the person chooses. Empty when none was chosen. The group masks of this company's accounting chart serve
/// where the financial chart has none.
QString ProcurarConta(int64_t codigoEmpresa, const QString &texto);

/// Lets a person key the cheques of a line of the shared transaction: DestinoCurrent, or the last line of the list named. A
/// credit is paid with the office's own cheques, a debit received in those of others. "informacao" is shown above them:
/// "Parcela;3;Valor Total R$;100,00". The person may leave without any; where nobody can be asked, nothing happens.
void AbrirCheques(nFprTipos::TTipoChamada chamada, TDateTime dataEmissao, TDateTime dataPrevisao, int natureza, int64_t codigoPessoaFin,
                  nFprTipos::TnOperacaoFecharCheque operacao, const QString &informacao);

// A condition in brackets on FPRCONTA or FPRCENTROCUSTO under this alias: the listed ones, and all below a listed group.
QString MontarFiltroContasPorTipo(const QString &contas, const QString &alias);
QString MontarFiltroCentrosCustoPorTipo(const QString &centros, const QString &alias);

/// Puts the values, parted by "|", in the place of the template's "[tokens]", from left to right; a token without one goes.
QString MontarHistoricoCaixa(const QString &modelo, const QString &valores);

/// A select of the person's e-mail addresses as one text, in the dialect of the connection.
QString SelectFunctionEmailsPessoaFinanceiro(const QString &expressaoPessoa);

/// What is still to be received (OPERACAO 1) or paid (-1) in the period, for the origins rentals and financial: CODIGORECIBO,
/// CODIGOESCRIT, CODIGOPESSOAFIN, NOME, CODIGOTITULO, DTVENCIMENTO, VALOR, OPERACAO, ORIGEM. A receipt counts until it has its
/// title; the owners' part of it falls due on its column "colunaRepasse". VALOR is the open part, except for rental titles to
/// receive, whose payments the caller takes off. Empty for other origins, and when open titles aren't wanted.
QString SelectTitulos(const std::vector<int64_t> &origens, int64_t codigoEscrit, TDateTime dataInicial, TDateTime dataFinal, bool emAberto,
                      const QString &colunaRepasse);

// The cash items on accounts that hold money. "tipoOperacao" lists purposes of settlements (TFinalidadeAcerto).

/// DATACAIXA, TIPOMOVCAIXA, SOMA: one row for each day and side.
QString SelectRecebimentosEPagamentos(const QString &origemLcto, int64_t codigoEscrit, const QString &codigoConta,
                                      const QString &tipoOperacao, TDateTime dataInicial, TDateTime dataFinal);
/// DATACAIXA, CODIGOPESSOAFIN, NOME, VALORCAIXA, TIPOMOVCAIXA, DESCRHISTCTB, COMPLHIST, CODIGOACERTO: one row for each item.
QString SelectDetRecebimentosEPagamentos(const QString &origemLcto, int64_t codigoEscrit, const QString &codigoConta,
                                         const QString &tipoOperacao, TDateTime dataInicial, TDateTime dataFinal);

}
