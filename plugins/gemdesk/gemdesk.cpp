/*
 * Registers the dictionaries, rule functions, import logs and reports of the plug-in, and lends
 * the reminders a function until it leaves.
 */
#include "nClasses.h"
#include "nDM.h"
#include "nLembretes.h"
#include "nPrograma.h"
#include "nUtilAviso.h"
#include "nZovAdministracao.h"
#include "nZovFieldExpressions_U.h"

/// What companies and persons are to the authorities.
N_PACOTE(gemdesk)
{
    if (PegarProduto() == 0)
        pacote.Dicionario("empresarial.toml");
    nZovFieldExpressions_U::TnZovFieldExpressions::Registrar(pacote);
    pacote.Incluir("corebase_nfpa");
    pacote.Dicionario("administracao.toml");
    pacote.Dicionario("pelvo.toml");
    RegistrarLogImportacoes(pacote);
    RegistrarRelatorios(pacote);
    pacote.Declaracoes();
    TnLembretes::DoModulo = [](const TnDM &modulo) { return UtilAviso().Lembretes(modulo.ClassName()); };
    // DoModulo outlives this block, so it must be emptied, or it would keep a function of a
    // plug-in that has gone.
    pacote.AoSair([] { TnLembretes::DoModulo = nullptr; });
}
