/*
 * Collects the account numbers named in formulas and builds one SQL condition from them.
 * GerarFiltro splits them into analytic and synthetic accounts with the help of Sinteticas, which
 * a descendant supplies.
 */
#include "nGeradorFiltroRegraCtb_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QRegularExpression>

namespace nGeradorFiltroRegraCtb_U {

QString TGeradorFiltroRegraCtb::GerarFiltro(const QStringList &linhas, const QString &alias)
{
    // Only digits right behind an opening parenthesis count: "saldo(1101)" gives 1101, but in
    // "(1101, 1102)" the second number is not seen.
    static const QRegularExpression conta(R"(\(([0-9]+))");
    for (const QString &linha : linhas)
        for (const QRegularExpressionMatch &achada : conta.globalMatch(linha))
            if (const int64_t codigo = achada.captured(1).toLongLong(); !InIntArray(codigo, codigos))
                codigos.push_back(codigo);

    const QString tabela = TemDados("", alias, ".");
    QString analiticas, sinteticas;
    for (const int64_t codigo : codigos) {
        // An override of EhContaSintetica may say yes only for accounts in Sinteticas, since at()
        // throws for others.
        if (EhContaSintetica(codigo))
            Add(sinteticas, FiltroDoGrupo(tabela + "CLASSIFCONTA", Sinteticas().at(codigo)), " OR ");
        else
            Add(analiticas, QString::number(codigo), ", ");
    }
    sinteticas = TemDados("(", sinteticas, ")");
    if (analiticas.isEmpty())
        return sinteticas;
    analiticas = "(" + QuebrarFiltro(tabela + "CONTACTB IN (" + analiticas + ")") + ")";
    return sinteticas.isEmpty() ? analiticas : "(" + analiticas + "\r\n OR \r\n" + sinteticas + ")";
}

const TnContasSinteticas &TGeradorFiltroRegraCtbBanco::Sinteticas()
{
    // The chart is read once, at the first need; later changes to it are not noticed by this
    // generator.
    if (!sinteticas) {
        const auto contas =
            ExecutarSQL("SELECT CONTACTB, CLASSIFCONTA FROM PLANOESPEC WHERE CODIGOEMPRESA = :CODIGOEMPRESA AND TIPOCONTA = 1 ", {empresa});
        sinteticas.emplace();
        for (; !contas->Eof(); contas->Next())
            sinteticas->emplace((*contas)["CONTACTB"].AsInteger(), (*contas)["CLASSIFCONTA"].AsString());
    }
    return *sinteticas;
}

}
