#pragma once
#include "nDateTime.h"

/// What the rest of the suite needs of the protocol, in which the office records the documents that it delivers and receives.
namespace nProSfuncoes_U {

// ---- an establishment's configuration

bool ChecarConfiguracaoPro(int64_t empresa, int64_t estab);
/// Offers to make one that is missing; raises when there is still none.
bool ChecarConfigurarEmpPro(int64_t empresa, int64_t estab);
/// Publishes that of the active establishment as context values: "gFORMAENTREGA" and "pFORMAENTREGA_Pad".
void AtualizarConfiguracaoPro();
/// "2" unless it says otherwise.
QString PegarFormaEntrega(int64_t empresa, int64_t estab);

// ---- the key of a document: "DG0012000345" is debit 345 of company 12, of kind 5.
// Kinds, from 1: DF federal, DE state, DM municipal, DS union, DG GPS, FP, RE, RF, DT FGTS, FD payroll.

QString MontarChaveOrigem(int tipo, int64_t empresa, int64_t documento);
/// Answers the two letters. A company that is no number raises; such a document is 0.
QString DesmontarChaveOrigem(const QString &chave, int64_t &empresa, int64_t &documento);
/// 0 for unknown letters.
int PegarTipo(const QString &chave);
/// Takes a debit out of its protocol; false for the key of anything but a debit.
bool LimparProDeb(const QString &chave);

// ---- the write-off

inline constexpr int BaixaRecebimento = 2; ///< the office receives; with any other kind it delivers

/// Asks when a document changed hands, and between which user and which person of the client. The names are remembered for the
/// establishment, the last one first. With -1 as company or establishment, neither is shown.
bool PegarDadosBaixa(int tipo, QString &responsavel, int64_t &usuario, TDateTime &dataEntrega, int64_t empresa, int64_t estab);

}
