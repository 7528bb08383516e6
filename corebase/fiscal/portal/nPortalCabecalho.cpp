/*
 * Writes the head of the NF-e's XML, from the identification to the places of pickup and delivery,
 * out of the page's sections. The public methods take their sections from the TnPagina, look up
 * values by the labels on the page and return their part as text, keeping no state. MontarIde also
 * opens the document's outer elements, so its text must come first and the caller must close them.
 * The address helpers are shared by the issuer, the addressee and both places.
 */
#include "nPortalGrupos.h"
#include "nPortalValores.h"
#include "nUtil.h"

namespace nPortal {
namespace {

QString MontarNFref(const TnPagina &pagina)
{
    const QString adicionais = pagina.Texto(Adicionais);
    if (!Tem(adicionais, "NOTA FISCAL REFERENCIADA"))
        return {};
    QString xml;
    const QStringList linhas = pagina.Linhas(Adicionais);
    // The key stands on the line after its title, so it is found by line and not by label; only
    // the first such title counts.
    const auto titulo = std::ranges::find(linhas, "Chave de Acesso", Trim);
    if (Tem(adicionais, "(NF-e)") && titulo != linhas.end())
        xml = ManterTagPreenchida("refNFe", LimparStrToAlphaNumeric(Linha(linhas, titulo - linhas.begin() + 1)));
    xml += Grupo("refNF",
                 MontarTagValor(adicionais,
                                {{"cUF", Texto, {"Código da UF"}},
                                 {"AAMM", Texto, {"Ano / Mês"}},
                                 {"CNPJ", ComLetras, {"CNPJ"}},
                                 {"mod", Texto, {"Modelo"}},
                                 {"serie", Texto, {"Série"}},
                                 {"nNF", Texto, {"Número"}}}));
    return Grupo("NFref", xml);
}

/// Street, number and complement.
QString MontarEndereco(const TnPagina &pagina, TnSecao secao)
{
    // The pieces go to the tags in order: "Rua X,", "100" and "Sala 2" become the street "Rua X",
    // the number and the complement. A fourth piece is ignored.
    QStringList partes = DividirTexto(PegarValorRotulo(pagina.TextoOriginal(secao), {"Endereço", "Logradouro"}), "&nbsp;");
    QString xml;
    for (const char *tag : {"xLgr", "nro", "xCpl"}) {
        const QString parte = partes.isEmpty() ? QString() : Trim(partes.takeFirst());
        xml += ManterTagPreenchida(tag, parte.endsWith(',') ? parte.chopped(1) : parte);
    }
    return xml;
}

/// From "4202404 - Blumenau", and the state.
QString MontarMunicipio(const QString &tokens)
{
    const QString municipio = ValorOriginal(tokens, "Município");
    // The code takes places 0 to 6 and the name is cut from 9, past the blank and the dash; Trim
    // removes the blank that is left.
    return ManterTagPreenchida("cMun", municipio.left(7)) + ManterTagPreenchida("xMun", LimparAcentuacao(Trim(municipio.mid(9))))
        + MontarTagValor(tokens, {{"UF", Texto, {"UF"}}});
}

QString MontarEnderecoCompleto(const TnPagina &pagina, TnSecao secao, const char *rotuloBairro)
{
    const QString tokens = pagina.Texto(secao), pais = ValorOriginal(tokens, "País");
    // In "1058 - BRASIL" the dash is at 5, which gives "1058" and "BRASIL". Without a dash this is
    // -1: max then makes the code empty, where left(-1) would return the whole text, and the name
    // starts at 0.
    const qsizetype traco = pais.indexOf('-');
    return MontarEndereco(pagina, secao) + MontarTagValor(tokens, {{"xBairro", Texto, {rotuloBairro}}}) + MontarMunicipio(tokens)
        + MontarTagValor(tokens, {{"CEP", Digitos, {"CEP"}}}) + ManterTagPreenchida("cPais", Trim(pais.left(std::max<qsizetype>(traco, 0))))
        + ManterTagPreenchida("xPais", Trim(pais.mid(traco + 1))) + MontarTagValor(tokens, {{"fone", Digitos, {"Fone/Fax", "Fone / Fax"}}});
}

QString MontarInscricao(const QString &tokens)
{
    // A section without the CNPJ label is read as one with a CPF.
    const char *tipo = Tem(tokens, "<CNPJ>") ? "CNPJ" : "CPF";
    return MontarTagValor(tokens, {{tipo, ComLetras, {tipo}}});
}

}

QString MontarIde(const TnPagina &pagina)
{
    const QString dados = pagina.Texto(DadosNFe), adicionais = pagina.Texto(Adicionais);
    const QString chave = PegarValorRotulo(dados, {"Chave de Acesso"}, ComLetras);
    // A date that already has dashes is copied as it is; others go through the Data format.
    const bool emissaoPronta = PegarValorRotulo(dados, {"Data de emissão"}).contains('-');

    // The access key has 44 places. Counting from 0, the state is in the first two, the series
    // starts at 22, the numeric code at 35, and the check digit is the last.
    QString ide = Grupo("cUF", chave.left(2)) + Grupo("cNF", chave.mid(35, 8));
    // The NF-e's layout fixes the order of the tags, which is why the page's sections are read in
    // turns.
    ide += MontarTagValor(dados, {{"natOp", Texto, {"Natureza da Operação"}}, {"indPag", Primeiro, {"Forma de Pagamento"}, true}});
    // The series loses its leading zeros, "001" being 1, and is 1 if it isn't a number.
    ide += Grupo("mod", "55") + Grupo("serie", QString::number(VarToIntDef(chave.mid(22, 3), 1)));
    ide += MontarTagValor(
        dados, {{"nNF", Texto, {"Número"}}, {"dEmi", emissaoPronta ? Texto : Data, {"Data de emissão"}}, {"dSaiEnt", Data, {"Data/Hora"}}});
    // The time follows ten characters of date and one separator.
    ide += ManterTagPreenchida("hSaiEnt", ValorOriginal(dados, "Data/Hora").mid(11, 8));
    ide += MontarTagValor(dados, {{"tpNF", Primeiro, {"Tipo da Operação"}}});
    ide += ManterTagPreenchida("cMunFG", ValorOriginal(pagina.Texto(Emitente), "Município da Ocorrência do Fato Gerador do ICMS ").left(7));
    ide += MontarNFref(pagina) + MontarTagValor(adicionais, {{"tpImp", Digitos, {"Formato de Impressão"}}});
    ide += MontarTagValor(dados, {{"tpEmis", Primeiro, {"Tipo de Emissão"}}}) + Grupo("cDV", chave.right(1));
    ide += MontarTagValor(adicionais, {{"tpAmb", Digitos, {"Identificação do Ambiente"}}});
    ide += MontarTagValor(
        dados, {{"finNFe", Primeiro, {"Finalidade"}}, {"procEmi", Primeiro, {"Processo"}}, {"verProc", Texto, {"Versão do Processo"}}});
    return R"(<NFe xmlns="http://www.portalfiscal.inf.br/nfe"><infNFe)" + Atributo("Id", "NFe" + chave)
        + Atributo("versao", pagina.Versao()) + ">" + Grupo("ide", ide);
}

QString MontarEmit(const TnPagina &pagina)
{
    const QString tokens = pagina.Texto(Emitente);
    QString xml = MontarTagValor(tokens, {{"CNPJ", ComLetras, {"CNPJ"}}});
    // CNPJ comes first, then CPF; with neither, fourteen zeros keep the tag in place.
    if (xml.isEmpty())
        xml = MontarTagValor(tokens, {{"CPF", Digitos, {"CPF"}}});
    if (xml.isEmpty())
        xml = Grupo("CNPJ", QString(14, '0'));
    xml += MontarTagValor(tokens, {{"xNome", Texto, {"Nome / Razão Social", "Nome/Razão Social"}}, {"xFant", Texto, {"Nome Fantasia"}}});
    xml += Grupo("enderEmit", MontarEnderecoCompleto(pagina, Emitente, "Bairro/Distrito"));
    xml += MontarTagValor(tokens,
                          {{"IE", Texto, {"Inscrição Estadual"}},
                           {"IEST", Texto, {"Inscrição Estadual do Substituto Tributário "}},
                           {"IM", Texto, {"Inscrição Municipal"}},
                           {"CNAE", Texto, {"CNAE Fiscal"}},
                           {"CRT", Primeiro, {"Código de Regime Tributário"}, true}});
    return Grupo("emit", xml);
}

QString MontarDest(const TnPagina &pagina)
{
    const QString tokens = pagina.Texto(Destinatario), inscricao = PegarValorRotulo(tokens, {"CNPJ/CPF"}, ComLetras);
    // The joint label doesn't tell the kind, so the length does: 11 characters are a CPF, anything
    // else a CNPJ.
    QString xml = Tem(tokens, "<CNPJ/CPF>") ? Grupo(inscricao.size() == 11 ? "CPF" : "CNPJ", inscricao) : MontarInscricao(tokens);
    xml += MontarTagValor(tokens, {{"xNome", Texto, {"Nome / Razão social", "Nome/Razão Social"}}});
    xml += Grupo("enderDest", MontarEnderecoCompleto(pagina, Destinatario, "Bairro / Distrito"));
    xml += MontarTagValor(tokens, {{"IE", Texto, {"Inscrição estadual", "Inscrição Estadual"}}});
    return Grupo("dest", xml);
}

QString MontarLocal(const TnPagina &pagina, TnSecao secao)
{
    const QString tokens = pagina.Texto(secao);
    // A page without this section gets no group at all, not an empty one.
    if (tokens.isEmpty())
        return {};
    return Grupo(secao == Retirada ? "retirada" : "entrega",
                 MontarInscricao(tokens) + MontarEndereco(pagina, secao) + MontarTagValor(tokens, {{"xBairro", Texto, {"Bairro"}}})
                     + MontarMunicipio(tokens));
}

}
