#include "nFisSfuncoesTextos_U.h"
#include "nUtil.h"
#include <QRegularExpression>

namespace nFisSfuncoes_U {

QString AjustarStringParaRegex(const QString &texto)
{
    static const QRegularExpression outros("[^A-Za-z0-9]");
    return QString(texto).replace(outros, ";");
}

QString MontarExpressaoRegular(const QString &texto)
{
    const QStringList palavras = AjustarStringParaRegex(LimparString(texto)).split(';');
    QString expressao;
    for (int minimo = 4; minimo >= 2 && expressao.isEmpty(); --minimo)
        for (const QString &palavra : palavras)
            if (palavra.size() >= minimo || palavras.size() == 1)
                Add(expressao, palavra, "|");
    return expressao;
}

QString RemoverQuebraLinha(const QString &texto) { return QString(texto).replace('\r', ' ').replace('\n', ' '); }

QString TirarZerosAEsquerda(const QString &texto)
{
    if (texto == "0")
        return {};
    qsizetype zeros = 0;
    while (zeros < texto.size() - 1 && texto[zeros] == '0')
        ++zeros;
    return texto.mid(zeros);
}

QStringList AgruparListasString(const QStringList &primeira, const QStringList &segunda, const QString &chave)
{
    QStringList lista = primeira;
    for (const QString &item : segunda)
        if (!InStrArray(item, lista))
            lista << item;
    const auto achada = std::ranges::find_if(lista, [&](const QString &item) { return !item.compare(chave, Qt::CaseInsensitive); });
    if (achada != lista.end())
        std::iter_swap(lista.begin(), achada);
    return lista;
}

QString TnFisFuncoes::PegarSomenteNumeros(const QString &texto) { return LimparStrToInteger(texto); }

QStringList TnUtils::StrToStringList(const QString &texto, QChar separador)
{
    QStringList itens;
    qsizetype i = 0;
    const auto tem = [&](QChar c) { return i < texto.size() && texto[i] == c; };
    const auto pularBrancos = [&] {
        while (i < texto.size() && texto[i] <= ' ' && texto[i] != separador)
            ++i;
    };
    for (pularBrancos(); i < texto.size();) {
        QString &item = itens.emplace_back();
        if (tem('"')) {
            for (++i; i < texto.size(); item += texto[i++])
                if (tem('"') && (++i, !tem('"'))) // two quotes stand for one
                    break;
        } else {
            while (i < texto.size() && texto[i] > ' ' && texto[i] != separador)
                item += texto[i++];
        }
        pularBrancos();
        if (tem(separador)) {
            if (++i == texto.size())
                itens.emplace_back();
            pularBrancos();
        }
    }
    return itens;
}

}
