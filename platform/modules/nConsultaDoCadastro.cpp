/*
 * Gives the columns of a consultation the display and link properties of the registry's fields of
 * the same name, finding the columns by a scan of the statement's text.
 */
#include "nConsultaDoCadastro.h"
#include "nLeitorSQL.h"
#include <QSet>

namespace {

/// How a column is shown, and what it refers to.
const QSet<QString> DeMostrar = {"Dicionario",
                                 "DisplayLabel",
                                 "DisplayWidth",
                                 "DisplayFormat",
                                 "Visible",
                                 "NomesValores",
                                 "TipoControle",
                                 "EditMask",
                                 "Styles",
                                 "LinkKeyFields",
                                 "LinkLookupCadastro",
                                 "LinkLookupDataSetNome",
                                 "LinkLookupKeyFields",
                                 "LinkLookupResultField"};

/// The names that a select gives to its columns, in capitals.
QSet<QString> Colunas(const QString &sql)
{
    QSet<QString> nomes;
    QStringView ultima;
    int nivel = 0;
    for (const TnTokenSQL &token : SepararSQL(sql)) {
        // Commas and FROM inside parentheses don't count. "SELECT NOME, COALESCE(X, 0) AS TOTAL
        // FROM T" gives NOME and TOTAL, the last token before each separator.
        nivel += token.Eh(u"(") - token.Eh(u")");
        if (nivel == 0 && (token.Eh(u",") || token.Eh(u"FROM")))
            nomes << ultima.toString().toUpper();
        if (nivel == 0 && token.Eh(u"FROM"))
            break;
        ultima = token.Texto;
    }
    return nomes;
}

}

void CompletarConsulta(TnDeclaracao &consulta, const TnDeclaracao &cadastro)
{
    QSet<QString> colunas = Colunas(consulta.CommandText);
    // A field that the consultation declares itself is left as it is, even where the registry's
    // has more properties.
    for (const auto &declarado : consulta.Fields)
        colunas.remove(declarado.Nome.toUpper());
    // Taken by value, so that removing properties below leaves the registry's own declaration
    // whole.
    for (auto campo : cadastro.Fields)
        if (colunas.contains(campo.Nome.toUpper())) {
            std::erase_if(campo.Propriedades, [](const TnPropriedade &propriedade) { return !DeMostrar.contains(propriedade.Nome); });
            consulta.Fields.push_back(std::move(campo));
        }
}
