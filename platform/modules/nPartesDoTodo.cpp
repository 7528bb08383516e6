/*
 * Adds up a share column in the database over rows with the same leading key fields, and refuses a
 * share that takes the whole above 100. Somar builds the condition from the primary key, whose
 * last field tells the rows apart: "<> ?" sums the others, "= ?" reads the stored share of the
 * current row.
 */
#include "nPartesDoTodo.h"
#include "nDMClientDataSet.h"
#include "nUtil.h"
#include "nUtilDB.h"

/// Over the stored rows beside the current one, or as that one itself is stored.
static double Somar(const TnDMClientDataSet &cadastro, const QString &campo, const QString &condicao, bool outras)
{
    const TnClientDataSet &dados = cadastro.nClientDataSet;
    const QStringList chave = SepararNomes(cadastro.ChavePrimaria());
    QString onde;
    VariantList valores;
    for (const QString &nome : chave) {
        const TField &parte = cadastro.Campo(nome);
        const bool propria = nome == chave.last();
        // Outside an edit there is no row to exclude, so all stored rows under the leading key
        // count as others.
        if (propria && dados.State() != dsEdit) { // it isn't stored yet
            if (outras)
                continue;
            return 0;
        }
        Add(onde, nome + (propria && outras ? " <> ?" : " = ?"), " and ");
        // The row is still stored under its old key, even if that field has just been changed.
        valores.push_back(propria ? parte.OldValue() : parte.AsVariant());
    }
    const QString tabela = dados.TableName.isEmpty() ? cadastro.Campo(campo).Tabela : dados.TableName;
    return PegarValorCampo(tabela, "sum(" + campo + ")", onde + TemDados(" and (", condicao, ")"), valores).AsFloat();
}

double SomaDasOutrasPartes(const TnDMClientDataSet &cadastro, const QString &campo, const QString &condicao)
{
    return Somar(cadastro, campo, condicao, true);
}

void ExigirPartesDoTodo(const TnDMClientDataSet &cadastro, const QString &campo, const QString &condicao)
{
    const TField &parte = cadastro.Campo(campo);
    // Shares from earlier keep nothing else from being corrected, nor one of them from being reduced.
    if (RoundValor(parte.AsFloat() - Somar(cadastro, campo, condicao, false), 4) <= 0)
        return;
    // With 70 in the others and 20 stored, raising the share to 40 is refused, since that makes
    // 110. Lowering 20 to 15 never gets here.
    const double outras = SomaDasOutrasPartes(cadastro, campo, condicao);
    if (RoundValor(outras + parte.AsFloat(), 4) > 100)
        throw EnField(parte,
                      QString("%1: os outros já têm %2 %, e com estes %3 % seriam mais de 100 %.")
                          .arg(parte.Caption(), FormatFloat("#,##0.##", outras), FormatFloat("#,##0.##", parte.AsFloat())));
}
