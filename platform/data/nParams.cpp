/*
 * Finds parameters by name, in any letter case, and hands their values to a prepared statement in
 * the order of its own list.
 */
#include "nParams.h"
#include "nDMConexao.h"
#include "nExcecoes.h"

TParam *TParams::FindParam(const QString &nome)
{
    for (TParam &item : itens)
        if (item.Name.compare(nome, Qt::CaseInsensitive) == 0)
            return &item;
    return nullptr;
}

TParam &TParams::ParamByName(const QString &nome)
{
    if (TParam *achado = FindParam(nome))
        return *achado;
    throw Exception(QString("O parâmetro \"%1\" não foi encontrado.").arg(nome));
}

TnSQLPreparado &TParams::Aplicar(TnSQLPreparado &comando)
{
    VariantList valores;
    // A name listed twice gives its value twice; an unknown one raises before Params() is called.
    for (const QString &nome : comando.Parametros())
        valores.push_back(ParamByName(nome).Value);
    return comando.Params(valores);
}
