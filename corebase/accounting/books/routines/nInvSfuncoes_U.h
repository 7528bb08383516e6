#pragma once
#include "nDateTime.h"

/// Routines of the inventory book.
namespace nInvSfuncoes_U {

inline constexpr const char *nInvSEmpresaNaoSelecionada = "Nenhuma empresa foi selecionada!";

/// Publishes the active company's configuration as context values: "g" + column and "p" + column + "_Pad".
void AtualizarConfiguracaoInv();
bool ChecarConfiguracaoInv(int empresa);
/// A classification that is typed in part has at least four characters, and no digit behind its first gap.
bool ValidarProdutoInvClassifFiscal(const QString &texto);
/// The display mask of quantities.
QString ConstruirMascaraInv();
/// The analytic groups of an inclusion list, and those below its synthetic ones, joined by ";".
QString PegarGruposAnaliticos(int empresa, const QString &grupos);
int CountLevels(const QString &classificacao);
/// Warns of a date before the chosen inventory month.
bool VerificarPeriodoSelecionado(TDateTime data);
/// Whether the company takes stock in that month; if not, the message says why.
bool ValidarPeriodoSelecionado(int empresa, TDateTime data, QString &mensagem);

}
