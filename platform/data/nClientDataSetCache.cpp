/*
 * Reads a table into memory at the first search and answers later ones by narrowing a range over
 * the columns of the filter. SetFilter has to come before that first Execute, because the index
 * fields are set only when the dataset is opened. The overloads with values merely fill Params and
 * end in the plain Execute.
 */
#include "nClientDataSetCache.h"
#include "nUtil.h"
#include <QRegularExpression>

void TnClientDataSetCache::SetFilter(const QString &filtro)
{
    static const QRegularExpression igualdade(R"((\w+)\s*=\s*:(\w+))");
    chave.clear();
    Params = {};
    for (const QRegularExpressionMatch &parte : igualdade.globalMatch(filtro)) {
        chave << parte.captured(1);
        Params.CreateParam(ftUnknown, parte.captured(2));
    }
}

bool TnClientDataSetCache::Execute()
{
    if (!linhas.Active()) {
        linhas.CommandText = sql + TemDados(" order by ", ordem);
        linhas.Open();
        linhas.SetIndexFieldNames(chave.join(u';'));
    }
    VariantList valores;
    for (int i = 0; i < Params.Count(); ++i)
        valores.push_back(Params[i].Value);
    linhas.SetRange(valores);
    linhas.First();
    return !linhas.IsEmpty();
}

bool TnClientDataSetCache::Execute(const Variant &valores)
{
    const VariantList lista = valores.AsList();
    // Parameters beyond the end of a short list get an empty Variant, so nothing stays from the
    // previous search.
    for (int i = 0; i < Params.Count(); ++i)
        Params[i].Value = size_t(i) < lista.size() ? lista[size_t(i)] : Variant();
    return Execute();
}

bool TnClientDataSetCache::Execute(const QStringList &nomes, const Variant &valores)
{
    const VariantList lista = valores.AsList();
    for (size_t i = 0; i < size_t(nomes.size()); ++i)
        Params.ParamByName(nomes[qsizetype(i)]).Value = i < lista.size() ? lista[i] : Variant();
    return Execute();
}
