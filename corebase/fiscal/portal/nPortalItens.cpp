/*
 * Builds the det groups of an NF-e, each with its product data and taxes. MontarDet cuts the
 * products section into one piece of text per item and hands it to the helpers, which look values
 * up by label; the tax, medicine and fuel helpers answer nothing where the heading or code that
 * calls for them is absent. Import declarations take another way: ColetarDI reads them beforehand
 * by position from the section's lines, and MontarDet joins them to the items by number. Nothing
 * is kept between calls. An item number or IPI code that can't be read raises and ends MontarDet.
 */
#include "nExcecoes.h"
#include "nPortalGrupos.h"
#include "nPortalValores.h"
#include "nUtil.h"
#include <map>

namespace nPortal {
namespace {

/// The code with which a value begins: "101 - Tributada …".
std::optional<int64_t> Codigo(const QString &item, const QStringList &rotulos, int digitos)
{
    // The cut comes before the conversion, since the words behind the code would make it fail:
    // with 3 digits, "101 - Tributada" becomes "101" and then 101. Where no number results, the
    // ICMS builders take nullopt to mean that the item has no such group.
    int64_t codigo;
    return TryStrToInt(Trim(PegarValorRotulo(item, rotulos).left(digitos)), codigo) ? std::optional(codigo) : std::nullopt;
}

// The strict form of Codigo, for values the XML can't be built without. The message shows the
// whole value, not only the digits that were tried.
int64_t ExigirCodigo(const QString &item, const QString &rotulo, int digitos)
{
    if (const auto codigo = Codigo(item, {rotulo}, digitos))
        return *codigo;
    throw EConvertError(QString("\"%1\" não é um número válido para \"%2\".").arg(PegarValorRotulo(item, {rotulo}), rotulo));
}

// Brings a code back to its fixed width, since leading zeros are lost in the conversion: CST 00 is
// held as 0.
QString ComZeros(int64_t codigo, int digitos) { return PreencherEsquerda(QString::number(codigo), digitos); }

/// The first import declaration of each item, by its number as the page writes it.
std::map<QString, QString> ColetarDI(const QStringList &linhas)
{
    std::map<QString, QString> declaracoes;
    QString numero;
    for (qsizetype i = 0; i < linhas.size(); ++i) {
        // The number stays in force until the next "<Num.>" token, so a declaration goes to the
        // item whose number was read last before it.
        if (linhas[i].startsWith("<Num.>"))
            numero = PegarValorRotulo(linhas[i], {"Num."});
        if (linhas[i] != "DECLARAÇÃO DE IMPORTAÇÃO ")
            continue;
        QString xml;
        // With the title at index 10, the headings are at 11 to 16 and the values at 17 to 22, in
        // the order of the tags below. Linha raises if the page ends among them.
        qsizetype valor = i + 7; // behind the six headings
        for (const char *tag : {"nDI", "dDI", "xLocDesemb", "dDesemb", "UFDesemb", "cExportador"})
            xml += ManterTagPreenchida(tag, Linha(linhas, valor++));
        // try_emplace leaves an existing entry alone, so a second declaration under the same
        // number is read but not kept.
        declaracoes.try_emplace(numero, Grupo("DI", xml));
    }
    return declaracoes;
}

QString MontarMed(const QString &item)
{
    const QString titulo = "MEDICAMENTOS";
    const qsizetype inicio = item.indexOf(titulo, 0, Qt::CaseInsensitive);
    if (inicio < 0)
        return {};
    const std::vector<TnElemento> elementos = {{"nLote", Texto, {"Nro. do Lote "}},
                                               {"qLote", Numero, {"Quant. produto no lote "}},
                                               {"dFab", Data, {"Data de fabricação "}},
                                               {"dVal", Data, {"Data de validade "}},
                                               {"vPMC", Numero, {"Preço Máximo Consumidor "}}};
    QString xml;
    // The text is taken from behind the title because the split ignores letter case: the title
    // contains the separator too, and its last S would begin a piece of its own.
    for (const QString &lote : DividirTexto(item.mid(inicio + titulo.size()), "Medicamento"))
        // The word may also stand in the description of anything else.
        if (std::ranges::any_of(elementos, [&](const TnElemento &elemento) { return !PegarValorRotulo(lote, elemento.Rotulos).isEmpty(); }))
            xml += Grupo("med", MontarTagValor(lote, elementos));
    return xml;
}

QString MontarComb(const QString &item)
{
    if (!Tem(item, "ESPECÍFICO DE COMBUSTÍVEL"))
        return {};
    return Grupo(
        "comb",
        MontarTagValor(item, {{"cProdANP", Texto, {"Código do Produto da ANP "}}, {"qTemp", Numero, {"Quant. Combustível Faturada "}}}));
}

// "Descrição", "Unidade Comercial" and "Valor(R$)" are also labels that TnPagina::AdicionarProduto
// gives to table cells that have none on the page, so a change to them must be made in both
// places.
QString MontarProduto(const QString &item)
{
    return MontarTagValor(item,
                          {{"cProd", Texto, {"Código do Produto "}},
                           {"cEAN", Texto, {"Código EAN Comercial"}},
                           {"xProd", Texto, {"Descrição"}},
                           {"NCM", Texto, {"Código NCM"}},
                           {"EXTIPI", Texto, {"Código EX da TIPI "}},
                           {"genero", Texto, {"Gênero"}},
                           {"CFOP", Texto, {"CFOP"}},
                           {"uCom", Texto, {"Unidade Comercial"}},
                           {"qCom", Numero, {"Quantidade Comercial"}},
                           {"vUnCom", Numero, {"Valor unitário de comercialização"}},
                           {"vProd", Numero, {"Valor(R$)"}},
                           {"cEANTrib", Texto, {"Código EAN Tributável"}},
                           {"uTrib", Texto, {"Unidade Tributável"}},
                           {"qTrib", Numero, {"Quantidade Tributável"}},
                           {"vUnTrib", Numero, {"Valor unitário de tributação"}},
                           {"vFrete", Numero, {"Valor Total do Frete "}},
                           {"vDesc", Numero, {"Valor do Desconto"}}});
}

QString MontarOrigem(const QString &item)
{
    // An item without an origin counts as origin 0, so both ICMS builders pass on a filled value.
    const QString origem = PegarValorRotulo(item, {"Origem da Mercadoria"}, Primeiro);
    return ManterTagPreenchida("orig", origem.isEmpty() ? "0" : origem);
}

QString MontarICMSSimples(const QString &item)
{
    // TnPagina has already turned "–" into "-", so the first label also serves pages that write
    // the long dash.
    const auto csosn = Codigo(item,
                              {"Código de Situação da Operação - Simples Nacional", "Código de Situação da Operação ? Simples Nacional",
                               "Código de Situação da Operação"},
                              3);
    if (!csosn)
        return {};
    // Several codes share one group but keep their own CSOSN inside it: 202 is written as CSOSN
    // 202 within ICMSSN201. A code not listed here, such as 101, names its own group.
    const int64_t grupo = InIntArray(*csosn, {102, 103, 300, 400}) ? 102
        : InIntArray(*csosn, {201, 202, 203})                      ? 201
        : *csosn == 90                                             ? 900
                                                                   : *csosn;
    QString xml = MontarOrigem(item) + Grupo("CSOSN", ComZeros(*csosn, 3));
    // The group of 102 holds only the origin and the code; the others may also carry substitution
    // and credit values.
    if (grupo != 102)
        xml += MontarTagValor(item,
                              {{"modBCST", Primeiro, {"Modalidade de determinação da BC do ICMS ST"}},
                               {"pMVAST", Numero, {"Percentual da margem de valor Adicionado do ICMS ST "}},
                               {"vBCST", Numero, {"Valor da BC do ICMS ST"}},
                               {"pICMSST", Numero, {"Alíquota do imposto do ICMS ST "}},
                               {"vICMSST", Numero, {"Valor do ICMS ST "}},
                               {"pCredSN", Numero, {"Alíquota aplicável de cálculo do crédito "}},
                               {"vCredICMSSN", Numero, {"Valor de crédito do ICMS", "Valor crédito do ICMS "}}});
    return Grupo("ICMSSN" + ComZeros(grupo, 3), xml);
}

QString MontarModBC(const QString &item)
{
    const QString modalidade = PegarValorRotulo(
        item, {"Modalidade Definição da BC ICMS NOR", "Modalidade Definição da BC do ICMS ", "Modalidade Definição da BC ICMS NORMAL"});
    // The position of a word is the value written to modBC, so the order must not change: "Pauta"
    // gives 1. The first word found in this order wins.
    constexpr const char *Palavras[] = {"agregado", "pauta", "tabelado", "operacao"};
    const auto achada = std::ranges::find_if(Palavras, [&](const char *palavra) { return Tem(modalidade, palavra); });
    return Grupo("modBC", achada == std::end(Palavras) ? QString() : QString::number(achada - Palavras));
}

QString MontarICMSNormal(const QString &item)
{
    const auto cst = Codigo(item, {"Tributação do ICMS"}, 2);
    if (!cst)
        return {};
    // The lists say which codes carry which fields, and a code may be in several. 10 is in
    // proprio, substituto and comST but not in reduzido, so it gets vBC and vBCST but no pRedBC.
    // 41 is in none and keeps only its origin and CST.
    const std::vector<int64_t> proprio = {0, 10, 20, 51, 70, 90}, reduzido = {20, 51, 70, 90}, substituto = {10, 30, 70, 90},
                               substituido = {60}, comST = {10, 30, 60, 70, 90};
    const struct {
        // Refers to one of the lists above rather than copying it, so those must be declared
        // before the table and live as long.
        const std::vector<int64_t> &Codigos;
        TnElemento Elemento;
    } elementos[] = {
        {reduzido, {"pRedBC", Numero, {"Percentual Redução de BC do ICMS Normal "}}},
        {proprio, {"vBC", Numero, {"Base de Cálculo do ICMS Normal", "Base de Cálculo"}}},
        {proprio, {"pICMS", Numero, {"Alíquota do ICMS Normal ", "Alíquota ICMS Normal ", "Alíquota"}, true}},
        {proprio, {"vICMS", Numero, {"Valor do ICMS Normal", "Valor"}}},
        {substituto, {"modBCST", Primeiro, {"Modalidade de Determinação da BC do ICMS ST", "Modalidade Definição da BC ICMS ST "}}},
        {substituto, {"pMVAST", Numero, {"Percentual da Margen de Valor Adicionado do ICMS ST", "Percentual do MVA do ICMS ST"}}},
        {substituto, {"pRedBCST", Numero, {"Percentual da Redução de BC do ICMS ST", "Percentual Redução de BC do ICMS ST "}}},
        {comST, {"vBCST", Numero, {"Valor da BC do ICMS ST", "Base de Cálculo do ICMS ST"}}},
        {substituido, {"vBCSTRet", Numero, {"Valor da BC do ICMS ST retido"}}},
        {substituido, {"vICMSSTRet", Numero, {"Valor do ICMS ST retido"}}},
        {substituto, {"pICMSST", Numero, {"Alíquota do Imposto do ICMS ST", "Alíquota do ICMS ST"}}},
        {comST, {"vICMSST", Numero, {"Valor do ICMS ST"}}},
    };
    QString xml = MontarOrigem(item) + Grupo("CST", ComZeros(*cst, 2));
    if (InIntArray(*cst, proprio))
        xml += MontarModBC(item);
    // Each row is built by a call of its own, so the tags follow the order of the rows, whatever
    // the code.
    for (const auto &linha : elementos)
        if (InIntArray(*cst, linha.Codigos))
            xml += MontarTagValor(item, {linha.Elemento});
    // 41 and 50 are written within ICMS40, though the CST inside still says 41 or 50. Code 0
    // becomes ICMS00.
    return Grupo("ICMS" + ComZeros(InIntArray(*cst, {41, 50}) ? 40 : *cst, 2), xml);
}

QString MontarIPI(const QString &item)
{
    const QString titulo = "IMPOSTO SOBRE PRODUTOS INDUSTRIALIZADOS";
    if (!Tem(item, titulo))
        return {};
    const QString ipi = item.mid(item.indexOf(titulo, 0, Qt::CaseInsensitive)); // ICMS has labels of the same names
    const QString enquadramento = MontarTagValor(ipi,
                                                 {{"clEnq", Texto, {"Classe de Enquadramento"}},
                                                  {"CNPJProd", ComLetras, {"CNPJ do Produtor "}},
                                                  {"cSelo", Texto, {"Código do Selo"}},
                                                  {"qSelo", Numero, {"Qtd. Selo"}},
                                                  {"cEnq", Texto, {"Código de Enquadramento"}}});
    // Once the IPI title is there the code is required, because it decides between IPITrib and
    // IPINT; without it this raises instead of leaving the group out.
    const int64_t cst = ExigirCodigo(ipi, "CST", 2);
    QString xml = Grupo("CST", ComZeros(cst, 2));
    // Only these four codes carry amounts. Any other, such as 53, gets an IPINT with nothing but
    // its CST.
    if (!InIntArray(cst, {0, 49, 50, 99}))
        return Grupo("IPI", enquadramento + Grupo("IPINT", xml));
    // The tax is reckoned either by unit or on a base. A filled quantity selects the first, and
    // vBC is then not even looked up; the rate and the amount are asked for in both cases.
    if (const QString unidades = MontarTagValor(ipi, {{"qUnid", Numero, {"Qtd Total Unidade Padrão"}}}); !unidades.isEmpty())
        xml += unidades + MontarTagValor(ipi, {{"vUnid", Numero, {"Valor por Unidade"}}});
    else
        xml += MontarTagValor(ipi, {{"vBC", Numero, {"Base de Cálculo "}}});
    xml += MontarTagValor(ipi, {{"pIPI", Numero, {"Alíquota"}}, {"vIPI", Numero, {"Valor", "Valor IPI"}}});
    return Grupo("IPI", enquadramento + Grupo("IPITrib", xml));
}

// Both ICMS builders are run on every item. Each answers an empty string when its own code can't
// be read, so the regime needn't be known beforehand.
QString MontarImposto(const QString &item)
{
    QString xml = Grupo("ICMS", MontarICMSSimples(item) + MontarICMSNormal(item)) + MontarIPI(item);
    if (Tem(item, "IMPOSTO DE IMPORTAÇÃO"))
        xml += Grupo("II",
                     MontarTagValor(item,
                                    {{"vBC", Numero, {"Base de Cálculo"}},
                                     {"vDespAdu", Numero, {"Despesas Aduaneiras"}},
                                     {"vII", Numero, {"Imposto de Importação"}},
                                     {"vIOF", Numero, {"IOF"}}}));
    if (Tem(item, "ISSQN"))
        xml += Grupo(
            "ISSQN",
            MontarTagValor(item, {{"vISSQN", Numero, {"Valor do ISSQN"}}, {"cSitTrib", Primeiro, {"Código de Tributação do ISSQN"}}}));
    return Grupo("imposto", xml);
}

}

QString MontarDet(const TnPagina &pagina)
{
    const QString todos = pagina.Texto(Produtos);
    // Read once from the whole section, so every item gets the same indicator.
    const QString indTot = MontarTagValor(todos, {{"indTot", Primeiro, {"Indicador de Composição do Valor Total da NF-e "}}});
    // ColetarDI needs the lines, as it finds values by counting them; DividirTexto removes the
    // line breaks from the pieces used below.
    std::map<QString, QString> declaracoes = ColetarDI(pagina.Linhas(Produtos));
    QString xml;
    for (const QString &item : DividirTexto(todos, MarcaProduto)) {
        const QString numero = PegarValorRotulo(item, {"Num."});
        // The mark is also the section's heading, so a piece may hold no product at all; those
        // have no number and are passed over.
        if (numero.isEmpty())
            continue;
        // The size of the text is given as the number of digits, so the whole of it must be
        // numeric. For an item without a declaration, operator[] adds and answers an empty string,
        // which is why the map isn't const.
        const QString declaracao = declaracoes[QString::number(ExigirCodigo(item, "Num.", int(numero.size())))];
        xml += "<det" + Atributo("nItem", numero) + ">"
            + Grupo("prod", MontarProduto(item) + indTot + declaracao + MontarMed(item) + MontarComb(item)) + MontarImposto(item)
            + "</det>";
    }
    return xml;
}

}
