/*
 * Helpers that share no state. The two date limits go through the same test, so for the same
 * arguments they switch to the entry's month together; the others build a piece of SQL, turn codes
 * into names or reopen a module's screen.
 */
#include "nArqSFuncoes_U.h"
#include "nDM.h"
#include "nDateUtil.h"
#include "nDicionario.h"
#include "nSQLTexto.h"
#include "nUtil.h"

namespace nArqSFuncoes_U {

TDateTime PegarDataInicialLimiteUsuario(TDateTime limite, TDateTime dataLcto, bool primeiraOpcao, bool segundaOpcao, int tipo)
{
    // An entry of 15 March gives 1 March here and 31 March in the function below.
    return DeveUsarDataDeLcto(primeiraOpcao, segundaOpcao, tipo, dataLcto) ? StartOfTheMonth(dataLcto) : limite;
}

TDateTime PegarDataFinalLimiteUsuario(TDateTime limite, TDateTime dataLcto, bool primeiraOpcao, bool segundaOpcao, int tipo)
{
    return DeveUsarDataDeLcto(primeiraOpcao, segundaOpcao, tipo, dataLcto) ? EndOfTheMonth(dataLcto).Data() : limite;
}

QString GetFiltroIndProcRef(const QString &coluna)
{
    constexpr char SEFAZ[] = "0", JUSTICAESTADUAL[] = "2";
    // The text begins with "and", so a condition must stand before it. The column is put in as it
    // comes.
    return QString(" and %1 not in (%2, %3) ").arg(coluna, ValorParaSQL(SEFAZ), ValorParaSQL(JUSTICAESTADUAL));
}

QString getDescricaoPerfilTolvena(const QString &codigos)
{
    QStringList nomes;
    for (const QString &codigo : StrToStrArray(codigos, ";"))
        nomes << Dicionario().PegarNomeValores("DICPERFILTOLVENA", codigo);
    return nomes.join(", ");
}

QString RetornaNomeEscrituracao(const QString &tipo)
{
    static const QHash<QString, QString> nomes{{"G", "LIVRO DIÁRIO GERAL"},
                                               {"R", "LIVRO DIÁRIO RESUMIDO"},
                                               {"A", "LIVRO DIÁRIO AUXILIAR"},
                                               {"B", "LIVRO BALANCETE DIÁRIO"},
                                               {"Z", "LIVRO RAZÃO AUXILIAR"}};
    return nomes.value(tipo);
}

void ReabrirTela(const QString &classe)
{
    const QString nome = classe; // it may be the module's own text
    // The old module must be gone before the next line asks for one, so that a new one is made.
    DestruirDM(nome);
    TnDM &modulo = ExigirDM(nome);
    // Set before the form is shown.
    modulo.CriarForm().Maximizado = true;
    ShowForm(modulo);
}

}
