/*
 * Builds the groups that follow the items: totals, transport, billing and additional information.
 * Each public function takes its section from the page and returns one finished group; MontarTotal
 * also needs DadosNFe. Values with labels are looked up in the section's joined text, while
 * vehicles, volumes and free fields depend on the order of its lines. Trailers and duplicates rely
 * on the marks that TnPagina sets around table rows, so marks and labels must agree with the ones
 * given there.
 */
#include "nDateUtil.h"
#include "nPortalGrupos.h"
#include "nPortalValores.h"
#include "nUtil.h"

namespace nPortal {
namespace {

/// A group for each row of the table that has the mark, but for rows without any value.
QString MontarLinhas(const QString &tokens, const QString &marca, const char *tag, QString (*montar)(const QString &linha))
{
    QString xml;
    const qsizetype inicio = tokens.indexOf(marca), fim = tokens.indexOf(marca + "FIM");
    // Only a table that was read has the end mark; the heading alone yields no rows. The heading
    // also equals the mark, but the empty pieces this gives are dropped by the split. Two rows
    // between the first mark and the end mark thus give two groups.
    if (fim >= 0)
        for (const QString &linha : DividirTexto(tokens.mid(inicio, fim - inicio), marca))
            if (const QString valores = montar(linha); !valores.isEmpty())
                xml += Grupo(tag, valores);
    return xml;
}

QString MontarVeiculo(const QStringList &linhas)
{
    // The title is compared trimmed, as tokens keep their blanks.
    const qsizetype titulo = std::ranges::find(linhas, QString("VEÍCULO"), Trim) - linhas.begin();
    if (titulo == linhas.size())
        return {};
    // The plate is expected on the first line behind the title and the state on the second.
    // Reading just those lines keeps out the carrier's own "UF" and those of the trailers, which
    // stand in the same section. Linha raises if the section ends before them.
    return Grupo("veicTransp",
                 MontarTagValor(Linha(linhas, titulo + 1), {{"placa", Texto, {"Placa"}}})
                     + MontarTagValor(Linha(linhas, titulo + 2), {{"UF", Texto, {"UF"}}}));
}

QString MontarReboque(const QString &linha)
{
    return MontarTagValor(linha, {{"placa", Texto, {"Placa"}}, {"UF", Texto, {"UF"}}, {"RNTC", Texto, {"RNTC"}}});
}

/// The lines of each volume. The section's last line always belongs to one.
QStringList DividirVolumes(const QStringList &linhas)
{
    // The lines "VOLUMES", a, b, "VOLUMES", c give the two volumes "ab" and "c". A title closes
    // the volume before it, and the section's last line closes the one still open.
    QStringList volumes;
    QString volume;
    bool dentro = false;
    for (qsizetype i = 0; i < linhas.size(); ++i) {
        if (Trim(linhas[i]) == "VOLUMES") {
            if (!volume.isEmpty())
                volumes << std::exchange(volume, {});
            dentro = true;
        } else if (i == linhas.size() - 1) {
            // Reached for the last line even when no title was seen, so a section without volumes
            // also yields this one entry.
            volumes << volume + linhas[i];
        } else if (dentro) {
            volume += linhas[i];
        }
    }
    // When all that was gathered is blank, there are no volumes, and no empty vol is built for
    // them.
    return Trim(volumes.join("")).isEmpty() ? QStringList() : volumes;
}

QString MontarVolume(const QString &volume)
{
    QString xml = MontarTagValor(volume,
                                 {{"qVol", Numero, {"Quantidade "}},
                                  {"esp", Texto, {"Espécie "}},
                                  {"marca", Texto, {"Marca dos Volumes "}},
                                  {"nVol", Numero, {"Numeração "}},
                                  {"pesoL", Numero, {"Peso Líquido "}},
                                  {"pesoB", Numero, {"Peso Bruto "}}});
    const QString lacre = "Número dos Lacres %1";
    // The seals are numbered from 1, and the first number that is missing ends the loop: labels 1
    // and 2 give two lacres groups.
    for (int n = 1; Tem(volume, lacre.arg(n)); ++n)
        xml += Grupo("lacres", MontarTagValor(volume, {{"nLacre", Texto, {lacre.arg(n) + " "}}}));
    return Grupo("vol", xml);
}

QString MontarDuplicata(const QString &linha)
{
    const TDateTime vencimento = StrToDateDef(PegarValorRotulo(linha, {"Vencimento"})); // none for "à vista"
    // The parts are joined by hand so that the date, rewritten as year, month and day, stands
    // between number and value. Without a date, dVenc is left out altogether.
    return MontarTagValor(linha, {{"nDup", Texto, {"Número"}}})
        + (vencimento ? Grupo("dVenc", FormatDateTime("yyyy-mm-dd", vencimento)) : QString())
        + MontarTagValor(linha, {{"vDup", Numero, {"Valor"}}});
}

/// The table of free fields whose first heading is on this line: a name and its text, line after line.
QString MontarObservacoes(const QStringList &linhas, qsizetype titulo)
{
    // The line before the heading tells whose fields these are. value() answers an empty string
    // for an index outside the list, so a heading on the first line gives obsCont.
    const QString tag = Tem(linhas.value(titulo - 1), "FISCO") ? "obsFisco" : "obsCont";
    QString xml;
    // Behind the two headings, names and texts alternate: with the first heading at 4, the names
    // are at 6, 8 and so on, the texts at 7 and 9. The check of i + 1 leaves out a last name that
    // has no text.
    for (qsizetype i = titulo + 2; i + 1 < linhas.size(); i += 2) {
        // Nothing marks the end of this table, so it is told by words from the headings that may
        // follow it.
        if (Tem(linhas[i], "Dados") || Tem(linhas[i], "INFORMAÇÕES") || Tem(linhas[i], "REFERENCIADA"))
            break;
        // A line with two texts was made into a labelled token by TnPagina. Taking off the tags of
        // the access key's label leaves its bare value, which would otherwise carry them into
        // xTexto.
        const QString texto = QString(linhas[i + 1]).replace("Ç", "C").remove("<Chave de Acesso>").remove("</Chave de Acesso>");
        xml += "<" + tag + Atributo("xCampo", linhas[i]) + ">" + ManterTagPreenchida("xTexto", texto) + "</" + tag + ">";
    }
    return xml;
}

}

QString MontarTotal(const TnPagina &pagina)
{
    const QString totais = pagina.Texto(Totais);
    QString xml = MontarTagValor(totais,
                                 {{"vBC", Numero, {"Base de Cálculo ICMS"}},
                                  {"vICMS", Numero, {"Valor do ICMS"}},
                                  {"vBCST", Numero, {"Base de Cálculo ICMS ST "}},
                                  {"vST", Numero, {"Valor ICMS Substituição"}},
                                  {"vProd", Numero, {"Valor dos Produtos ", "Valor Total dos Produtos "}},
                                  {"vFrete", Numero, {"Valor do Frete"}},
                                  {"vSeg", Numero, {"Valor do Seguro"}},
                                  {"vDesc", Numero, {"Valor dos Descontos ", "Valor Total dos Descontos "}},
                                  {"vII", Numero, {"Valor do II", "Valor Total do II"}},
                                  {"vIPI", Numero, {"Valor do IPI", "Valor Total do IPI"}},
                                  {"vPIS", Numero, {"Valor do PIS"}},
                                  {"vCOFINS", Numero, {"Valor da COFINS"}},
                                  {"vOutro", Numero, {"Outras Despesas Acessórias"}}});
    // The total of the note itself isn't taken from the totals section but from DadosNFe, and is
    // put behind the other values of ICMSTot.
    xml = Grupo("ICMSTot",
                xml + MontarTagValor(pagina.Texto(DadosNFe), {{"vNF", Numero, {"Valor Total da NFe", "Valor Total da Nota Fiscal"}}}));
    if (Tem(totais, "ISSQN"))
        xml += Grupo("ISSQNtot",
                     MontarTagValor(totais,
                                    {{"vServ", Numero, {"Valor Total Serv. Não Tributados p/ ICMS "}},
                                     {"vBC", Numero, {"Base de Cálculo do ISS "}},
                                     {"vISS", Numero, {"Valor Total do ISS"}},
                                     {"vPIS", Numero, {"Valor do PIS sobre Serviços"}},
                                     {"vCOFINS", Numero, {"Valor da COFINS sobre Serviços "}}}));
    return Grupo("total", xml);
}

QString MontarTransp(const TnPagina &pagina)
{
    // The same section in two forms: lines for what is found by position, joined text for what is
    // found by label or mark.
    const QStringList linhas = pagina.Linhas(Transporte);
    const QString tokens = pagina.Texto(Transporte);
    QString xml = MontarTagValor(tokens, {{"modFrete", Primeiro, {"Modalidade do Frete"}}});
    xml += Grupo("transporta",
                 MontarTagValor(tokens,
                                {{"CNPJ", ComLetras, {"CNPJ"}},
                                 {"CPF", Digitos, {"CPF"}},
                                 {"xNome", Texto, {"Razão Social / Nome"}},
                                 {"IE", Texto, {"Inscrição Estadual"}},
                                 {"xEnder", Texto, {"Endereço Completo"}},
                                 {"xMun", Texto, {"Município"}},
                                 {"UF", Texto, {"UF"}}}));
    if (Tem(tokens, "RETENÇÃO DO ICMS"))
        xml += Grupo("retTransp",
                     MontarTagValor(tokens,
                                    {{"vServ", Numero, {"Valor do Serviço"}},
                                     {"vBCRet", Numero, {"Base de Cálculo"}},
                                     {"pICMSRet", Numero, {"Alíquota"}},
                                     {"vICMSRet", Numero, {"Valor ICMS"}},
                                     {"CFOP", Texto, {"CFOP"}},
                                     {"cMunFG", Texto, {"Município Ocor. Fato Gerador"}}}));
    xml += MontarVeiculo(linhas) + MontarLinhas(tokens, "REBOQUE", "reboque", MontarReboque);
    for (const QString &volume : DividirVolumes(linhas))
        xml += MontarVolume(volume);
    return Grupo("transp", xml);
}

QString MontarCobr(const TnPagina &pagina)
{
    const QString tokens = pagina.Texto(Cobranca);
    // A page without billing data has no tokens in this section, not even a heading, and gets no
    // cobr group.
    if (tokens.isEmpty())
        return {};
    const QString fatura =
        MontarTagValor(tokens, {{"nFat", Texto, {"Número"}}, {"vOrig", Numero, {"Valor Original"}}, {"vLiq", Numero, {"Valor Líquido"}}});
    return Grupo("cobr", Grupo("fat", fatura) + MontarLinhas(tokens, "DUPLICATAS", "dup", MontarDuplicata));
}

QString MontarInfAdic(const TnPagina &pagina)
{
    // Done for the whole section at once, so names, texts and descriptions all have the plain
    // letter.
    const QStringList linhas = pagina.Linhas(Adicionais).replaceInStrings("º", "o");
    QString xml;
    for (qsizetype i = 0; i < linhas.size(); ++i) {
        const bool doFisco = Tem(linhas[i], "INTERESSE DO FISCO");
        // The description is on the line behind the heading, and Linha raises if there is none.
        if (doFisco || Tem(linhas[i], "INTERESSE DO CONTRIBUINTE"))
            xml += MontarTagValor(Linha(linhas, i + 1), {{doFisco ? "infAdFisco" : "infCpl", Texto, {"Descrição "}}});
        else if (linhas[i] == "Campo ")
            xml += MontarObservacoes(linhas, i);
    }
    return Grupo("infAdic", xml);
}

}
