#include "nPartesDoTodo.h"
#include "nDMClientDataSet.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QRegularExpression>

double SomaDasOutrasPartes(const TnDMClientDataSet &cadastro, const QString &campo, const QString &condicao)
{
    const TnClientDataSet &dados = cadastro.nClientDataSet;
    const QStringList chave = SepararNomes(cadastro.ChavePrimaria());
    QString onde;
    VariantList valores;
    for (const QString &nome : chave) {
        const TField &parte = cadastro.Campo(nome);
        const bool propria = nome == chave.last();
        if (propria && dados.State() != dsEdit)
            continue; // it isn't stored yet
        Add(onde, nome + (propria ? " <> ?" : " = ?"), " and ");
        valores.push_back(propria ? parte.OldValue() : parte.AsVariant());
    }
    const QString tabela = dados.TableName.isEmpty() ? cadastro.Campo(campo).Tabela : dados.TableName;
    return PegarValorCampo(tabela, "sum(" + campo + ")", onde + TemDados(" and (", condicao, ")"), valores).AsFloat();
}

void ExigirPartesDoTodo(const TnDMClientDataSet &cadastro, const QString &campo, const QString &condicao)
{
    const TField &parte = cadastro.Campo(campo);
    // Shares that are stored already don't keep anything else from being corrected. What the condition names counts like them.
    const auto mudou = [&cadastro](const QString &nome) {
        const TField *coluna = cadastro.nClientDataSet.FindField(nome);
        return coluna && !(coluna->OldValue() == coluna->AsVariant());
    };
    static const QRegularExpression palavra("\\W+");
    if (cadastro.nClientDataSet.State() == dsEdit && !mudou(campo) && std::ranges::none_of(condicao.split(palavra), mudou))
        return;
    const double outras = SomaDasOutrasPartes(cadastro, campo, condicao);
    if (parte.AsFloat() != 0 && RoundValor(outras + parte.AsFloat(), 4) > 100)
        throw EnField(parte,
                      QString("%1: os outros já têm %2 %, e com estes %3 % seriam mais de 100 %.")
                          .arg(parte.Caption(), FormatFloat("#,##0.##", outras), FormatFloat("#,##0.##", parte.AsFloat())));
}
