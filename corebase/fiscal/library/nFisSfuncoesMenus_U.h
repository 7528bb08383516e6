#pragma once
#include "nDateTime.h"
#include <QStringList>

struct TnAction;
class TnActionList;

// Fit the fiscal menu to the options of the chosen company; call them when the choice or an option changes. Actions are known
// by name, by category, or by their DadoAdicional: "ICMS/SC", "ICMS/OUTROS", "SIMPLESFED", "CODIGORAIS=4209102".
// Without a list nothing happens.
namespace nFisSfuncoes_U {

/// The registries of SPED records, whose actions have a prefix before "act". The book is "A" entries, "B" exits; the file "SFI"
/// SPED fiscal, "SPC" PIS and COFINS; empty means both.
void EnabledActionsSPED(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal, const TnActionList *acoes,
                        const QString &prefixo, bool ocultar, const QString &livro = {}, const QString &arquivo = {});
/// Those of EFD-Contribuições, and the menus of Lucro Real and Presumido.
void EnabledActionsEFD(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal, const TnActionList *acoes);
void EnabledActionsSSimplesNacional(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal, const TnActionList *acoes);
void EnabledActionsMunicipal(int64_t empresa, int64_t estab, const TnActionList *acoes);
/// What is in production can't be started anew.
void EnableActionEFDReinf(int64_t empresa, const TnActionList *acoes);

/// A company or establishment of -1, and an empty date, are those that are chosen.
void VerifOcultarActionsICMS(int64_t empresa, int64_t estab, TDateTime data, const TnActionList *acoes);
/// The state is "OUTROS" where it has no options of its own.
void OcultarActionsICMS(const TnActionList &acoes, const QString &estado, bool optanteOutros);
/// The former federal Simples ended with June 2007.
void VerifOcultarActionsSimplesFederal(TDateTime dataInicial, TDateTime dataFinal);
void OcultarActionsSimplesFederal(const TnActionList &acoes, bool visivel);

/// The level of the menu that holds the action, by its captions; empty when it is in none.
QStringList GetMenuItemAction(const TnAction &acao);
/// One that has a visible entry stays in sight.
void OcultarMenu(const QStringList &nivel, bool visivel);

int64_t GetEmpresaDMSelecao();
int64_t GetEstabDMSelecao();
TDateTime GetDataFinalDMSelecao();

}
