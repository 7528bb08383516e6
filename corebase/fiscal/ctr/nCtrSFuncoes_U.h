#pragma once
#include "nVariant.h"

class TField;
class TnClientDataSet;

// What debits, settlements and their posting share. Origins are the letters of nCtrSConsts::TiposDebito.
namespace nCtrSFuncoes_U {

// ---- the keys by which accounting entries name their debit or settlement
/// What such a key begins with; empty for an unknown origin.
QString PegarChaveOrigem(const QString &origem);
/// "DF0000000123" for a debit, "CF000000012300001" for a settlement.
QString PegarChaveOrigem(const QString &origem, int64_t chaveDebito, int64_t seq);
QString PegarOrigemLctoCtr(const QString &chaveOrigem);
/// Of a debit that another module has made, in today's words.
QString PegarDescricaoChaveOrigem(const QString &origem);

// ---- options
bool ChecarContabilidade(int64_t empresa, int64_t estab);
bool ChecarConfiguracaoEmpresaCtr(int64_t empresa);
bool ChecarConfiguracaoEstabCtr(int64_t empresa, int64_t estab);
// Publish each option of the active company or establishment as the context values "gCOLUMN" and "pCOLUMN_Pad".
void AtualizarConfiguracaoEmpresaCtr();
void AtualizarConfiguracaoEstabCtr();

// ---- the accounting of a debit or settlement
bool PossuiContabilizacao(int64_t empresa, int64_t estab, const QString &chaveOrigem);
/// Why the user may not touch the entries under this key, by their own dates; empty when he or she may.
QString LimiteDosLctos(int64_t empresa, int64_t estab, const QString &chaveOrigem);
/// Refuses a user who is kept from their dates, or from the new one.
void ExigirLctosLivres(int64_t empresa, int64_t estab, const QString &chaveOrigem, TDateTime data = {});
/// Whether to post again: where there are entries, the person is asked, and a user who is kept from their dates or the new one
/// is refused. It deletes nothing. The posting does, in the transaction that writes the new entries.
bool RefazerContabilizacao(int64_t empresa, int64_t estab, TDateTime data, const QString &chaveOrigem);
/// Raises unless the company keeps accounts, and the date lies in its fiscal year and is open to the user.
void ValidarDataContabilizacao(int64_t empresa, int64_t estab, TDateTime data, const QString &origem);
/// Before the current row is deleted: whether its entries go with it, or only lose their link. The person may give up.
bool ChecarExclusaoLctoContabil(const TnClientDataSet &dados, const QString &origem);
// Both answer whether there was anything. With "like" the key is a pattern.
bool ExcluirCreditoContabilizado(int64_t empresa, int64_t estab, const QString &chaveOrigem, bool like = false);
bool ExcluirCreditoContabilizadoTmp(int64_t empresa, const QString &chaveOrigem, bool like = false);
/// Before the debits of this condition are deleted, which may get their keys again: deletes their entries, and answers whether there
/// were any. Raises when the user may not touch them.
bool ExcluirCtbDosDebitos(const QString &tabela, const QString &condicao, const VariantList &valores);
void LimparChaveOrigemContabil(int64_t empresa, const QString &chaveOrigem);
/// Empties the two keying modules of the posting.
void LimparLctoTemporario();

// ---- the rest
/// The digits and points of each code, the last code first: "1.01;2.a02" → "2.02;1.01;".
QString FiltrarIntervalo(const QString &lista);
/// The condition that the column begins with one of these codes; empty without any.
QString MontarLikeInclusion(const QString &coluna, const QString &lista, bool comAnd);
/// For OnSetText: a code, or a part of a posting table's description.
void CODIGOTABCTBCTRSetText(TField &campo, const QString &texto);
/// The first day of the chosen period; none while there is no such choice.
TDateTime InicioPeriodoSelecionado();
/// Offers to begin the period with the date's month. False when the person stays in the old one.
bool PassarAoMes(TDateTime data);
/// Warns of a date before it.
bool VerificarPeriodoSelecionado(TDateTime data);
bool VerificarGrupo110(int64_t imposto, int64_t variacao);
/// By the table in force in the date's month.
double PegarValorMinimoRecolhimentoTabelaIRRF(TDateTime data);

}
