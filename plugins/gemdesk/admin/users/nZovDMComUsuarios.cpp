/*
 * Adds columns of USUARIO to a declared query for the modules that need them. Acrescentar collects
 * the names that exist in the database, rebuilds the fields from the extended query and then
 * applies their declarations. PrepararSQL puts the same columns in again, because the base class
 * prepares the text anew.
 */
#include "nZovDMComUsuarios.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include <QRegularExpression>

bool TnZovDMComUsuarios::NoSuporte() { return PegarModuloAtual() == npmnVKD || PegarModuloAtual() == npmnCat; }

bool TnZovDMComUsuarios::TemRevendas() { return TabelaCampoExiste("USUARIO", "CODIGOREVENDA"); }

TnDeclaracao::TnCampoDeclarado TnZovDMComUsuarios::Codigo(const char *coluna, const char *chave)
{
    const char *link = chave ? chave : coluna;
    return {coluna, {{"Dicionario", coluna}, {"MaxLength", 9}, {"LinkKeyFields", link}, {"LinkLookupKeyFields", link}}};
}

void TnZovDMComUsuarios::Acrescentar(const std::vector<TnDeclaracao::TnCampoDeclarado> &campos)
{
    for (const auto &campo : campos)
        if (TabelaCampoExiste("USUARIO", campo.Nome))
            acrescentadas += ", t_t." + campo.Nome;
    nClientDataSet.CommandText = ComAcrescentadas(Declaracao().CommandText);
    nClientDataSet.PrepararCampos();
    for (const auto &campo : campos)
        if (nClientDataSet.FindField(campo.Nome))
            CriarCampo(nClientDataSet, campo);
}

void TnZovDMComUsuarios::PrepararSQL()
{
    TnDMClientDataSet::PrepararSQL();
    nClientDataSet.CommandText = ComAcrescentadas(nClientDataSet.CommandText);
}

QString TnZovDMComUsuarios::ComAcrescentadas(QString sql) const
{
    // Goes in before the "from", so "select t_t.A from USUARIO t_t" becomes "select t_t.A,
    // t_t.CODIGOREVENDA from USUARIO t_t".
    return sql.insert(sql.indexOf(QRegularExpression(R"(\s+from\s+USUARIO\b)")), acrescentadas);
}
