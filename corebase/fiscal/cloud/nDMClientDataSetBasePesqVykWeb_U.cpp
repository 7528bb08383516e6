/*
 * Rewrites the list's statement for the web, after the base class has built it, to join the
 * company links as TZ on each primary key column.
 */
#include "nDMClientDataSetBasePesqVykWeb_U.h"
#include "nLeitorSQL.h"
#include "nPrograma.h"
#include "nUtil.h"

namespace nDMClientDataSetBasePesqVykWeb_U {

void TnDMClientDataSetBasePesqVykWeb::PrepararSQL()
{
    TnDMClientDataSet::PrepararSQL();
    if (!EhWebOrWebExe())
        return;
    const QString sql = nClientDataSet.CommandText;
    QStringList iguais;
    for (const QString &chave : SepararNomes(ChavePrimaria()))
        iguais << QString("TZ.%1 = %2").arg(chave, PegarSqlCampoNomeCompl(chave, sql));

    // Word by word: a condition may hold a text that somebody looked for.
    const std::vector<TnTokenSQL> palavras = SepararSQL(sql);
    // Without a word after the first "from", tabela stays empty.
    const auto from = std::ranges::find_if(palavras, [](const TnTokenSQL &palavra) { return palavra.Eh(u"from"); });
    const QStringView tabela = palavras.end() - from > 1 ? from[1].Texto : QStringView();
    // Runs backwards because the word positions belong to the unchanged text. "select A from X
    // t_t" first gets its join after t_t, then "distinct" after select, since several links would
    // repeat a row.
    for (size_t i = palavras.size(); i-- > 1;) {
        const TnTokenSQL &antes = palavras[i - 1], &palavra = palavras[i];
        if (antes.Eh(tabela) && palavra.Eh(u"t_t"))
            nClientDataSet.CommandText.insert(
                palavra.Fim,
                QString(" left join %1 TZ ON %2").arg(MontarNomeTabelaVinculadaComEmpresa(tabela.toString()), iguais.join(" AND ")));
        else if (antes.Eh(u"select") && !palavra.Eh(u"distinct"))
            nClientDataSet.CommandText.insert(antes.Fim, " distinct");
    }
}

}
