#include "nExcecoes.h"
#include "nFisSfuncoesPortal_U.h"
#include <QStringList>
#include <QXmlStreamReader>
#include <gtest/gtest.h>

namespace {

/// A page from lines of texts: "label|value" is a cell with both; markup stays as it is.
QString Pagina(const QString &textos)
{
    QStringList linhas;
    for (QString linha : textos.split('\n'))
        linhas << (linha.startsWith('<') ? linha : "<TD><LABEL>" + linha.replace("|", "</LABEL> <SPAN class=x>") + "</SPAN></TD>");
    return linhas.join("\r\n");
}

const QString Inicio = "<SPAN id=VersaoNFe>2.00</SPAN>\nData de emissão|01/02/2014\nData/Hora|02/02/2014 08:30:00\n";

QString Produto(const QString &numero, const QString &descricao = "Cabo")
{
    return "<TABLE>\n<TD style=\"WIDTH: 3%\">" + numero + "</TD>\n<TD>" + descricao
        + "</TD>\n<TD></TD>\n<TD>2</TD>\n<TD>M</TD>\n<TD>1.234,56</TD></TR></TABLE>\nCFOP|0000\n";
}

QString Tabela(const QString &titulo, const QStringList &linhas)
{
    QString tabela = titulo + "\n" + QString("cabeçalho\n").repeated(7);
    for (QString linha : linhas)
        tabela += "<TD>" + linha.replace("|", "</TD>\n<TD>") + "</TD></TR>\n<TR>\n";
    return tabela + "</TBODY></TABLE>\n</DIV>\n";
}

/// The document, which must be well-formed.
QString Converter(const QString &textos)
{
    const QString xml = nFisSfuncoes_U::TranformarHtmlParaXml(Pagina(textos));
    QXmlStreamReader leitor(xml.trimmed());
    while (!leitor.atEnd())
        leitor.readNext();
    EXPECT_FALSE(leitor.hasError()) << xml.toStdString();
    return xml;
}

/// What stands between the first tag of the name and the last that closes one.
std::string Grupo(const QString &textos, const QString &tag)
{
    const QString xml = Converter(Inicio + textos);
    const qsizetype inicio = xml.indexOf("<" + tag + ">") + tag.size() + 2;
    return xml.contains("<" + tag + ">") ? xml.mid(inicio, xml.lastIndexOf("</" + tag + ">") - inicio).toStdString() : "none";
}

}

TEST(Portal, AWholePageBecomesItsDocument)
{
    const QString xml = Converter(Inicio + R"(<SCRIPT>
Número|999
</SCRIPT>
Chave de Acesso|4214 0211222333000181 55 001 000000123 1 87654321 9
Número|123|Dados da NF-e
Natureza da Operação|Venda à vista
Tipo da Operação|1 – Saída
Valor Total da Nota Fiscal|2.469,12
<TD class="never closed
Dados do Emitente
Nome / Razão Social|Ação &amp; Cia
CNPJ|11.222.333/0001-81
Endereço|Rua A,&nbsp;123&nbsp;Sala 2
Município|4202404 – São Bento
País|1058 - Brasil
CEP|89010-000
Município da Ocorrência do Fato Gerador do ICMS |4202404 - São Bento
Dados de Nota Fiscal Avulsa
Inscrição Estadual|999
Destinatário
CNPJ/CPF|123.456.789-09
Logradouro|Rua B&nbsp; &nbsp;Fundos
País|Brasil
Local de Entrega
CPF|123.456.789-09
Bairro |Centro
Dados dos Produtos e Serviços
)" + Produto("1") + R"(Código do Produto|A-1
Indicador de Composição do Valor Total da NF-e |1 - Sim
)" + Produto("2", "Caixa para medicamentos")
                                  + R"(Totais
Valor Total dos Produtos |2.469,12&nbsp;
Situação Atual: Autorizada
Finalidade|1 - Normal
Informações Adicionais
Formato de Impressão|1 - Retrato)");
    const auto item = [](const char *numero, const char *inicio) {
        return QString(
                   R"(<det nItem="%1"><prod>%2<uCom>M</uCom><vProd>1234.56</vProd><indTot>1</indTot></prod><imposto><ICMS></ICMS></imposto></det>)")
            .arg(numero, inicio);
    };
    const QString esperado =
        R"(  <?xml version="1.0" encoding="UTF-8" ?><NFe xmlns="http://www.portalfiscal.inf.br/nfe">)"
        R"(<infNFe Id="NFe42140211222333000181550010000001231876543219" versao="2.00">)"
        "<ide><cUF>42</cUF><cNF>87654321</cNF><natOp>VENDA A VISTA</natOp><indPag></indPag><mod>55</mod><serie>1</serie><nNF>123</nNF>"
        "<dEmi>2014-02-01</dEmi><dSaiEnt>2014-02-02</dSaiEnt><hSaiEnt>08:30:00</hSaiEnt><tpNF>1</tpNF><cMunFG>4202404</cMunFG>"
        "<tpImp>1</tpImp><cDV>9</cDV><finNFe>1</finNFe></ide>"
        "<emit><CNPJ>11222333000181</CNPJ><xNome>ACAO  CIA</xNome><enderEmit><xLgr>RUA A</xLgr><nro>123</nro><xCpl>SALA 2</xCpl>"
        "<cMun>4202404</cMun><xMun>Sao Bento</xMun><CEP>89010000</CEP><cPais>1058</cPais><xPais>Brasil</xPais></enderEmit><CRT></CRT></emit>"
        "<dest><CPF>12345678909</CPF><enderDest><xLgr>RUA B</xLgr><xCpl>FUNDOS</xCpl><xPais>Brasil</xPais></enderDest></dest>"
        "<entrega><CPF>12345678909</CPF><xBairro>CENTRO</xBairro></entrega>"
        + item("1", "<cProd>A-1</cProd><xProd>CABO</xProd>") + item("2", "<xProd>CAIXA PARA MEDICAMENTOS</xProd>")
        + "<total><ICMSTot><vProd>2469.12</vProd><vNF>2469.12</vNF></ICMSTot></total><transp><transporta></transporta></transp>"
          "<infAdic></infAdic></infNFe></NFe>";
    EXPECT_EQ(xml.toStdString(), esperado.toStdString());
}

TEST(Portal, EachTaxOfAnItemHasItsGroup)
{
    const QString valores = "Origem da Mercadoria|2 - Estrangeira\nBase de Cálculo|100,00\nValor|17,00\nValor da BC do ICMS ST|140,00\n"
                            "Valor do ICMS ST retido|6,80\nPercentual Redução de BC do ICMS Normal |10\nValor crédito do ICMS |1,25\n";
    const QString ipi = "IMPOSTO SOBRE PRODUTOS INDUSTRIALIZADOS\nCódigo de Enquadramento|999\nAlíquota|5,00\nValor IPI|5,50\n";
    const struct {
        QString Textos;
        const char *Tag, *Esperado;
    } casos[] = {
        {"Código de Situação da Operação – Simples Nacional|101 - Com crédito", "ICMS",
         "<ICMSSN101><orig>2</orig><CSOSN>101</CSOSN><vBCST>140.00</vBCST><vCredICMSSN>1.25</vCredICMSSN></ICMSSN101>"},
        {"Código de Situação da Operação|400", "ICMS", "<ICMSSN102><orig>2</orig><CSOSN>400</CSOSN></ICMSSN102>"},
        {"Código de Situação da Operação|90 - Outros", "ICMSSN900",
         "<orig>2</orig><CSOSN>090</CSOSN><vBCST>140.00</vBCST><vCredICMSSN>1.25</vCredICMSSN>"},
        {"Tributação do ICMS|00 - Integral\nModalidade Definição da BC ICMS NORMAL|3 - Valor da Operação", "ICMS00",
         "<orig>2</orig><CST>00</CST><modBC>3</modBC><vBC>100.00</vBC><pICMS></pICMS><vICMS>17.00</vICMS>"},
        {"Tributação do ICMS|70\nAlíquota|17", "ICMS70",
         "<orig>2</orig><CST>70</CST><modBC></modBC><pRedBC>10</pRedBC><vBC>100.00</vBC><pICMS>17</pICMS><vICMS>17.00</vICMS><vBCST>140.00</vBCST>"},
        {"Tributação do ICMS|41", "ICMS40", "<orig>2</orig><CST>41</CST>"},
        {"Tributação do ICMS|60", "ICMS60", "<orig>2</orig><CST>60</CST><vBCST>140.00</vBCST><vICMSSTRet>6.80</vICMSSTRet>"},
        {ipi + "CST|50 - Tributada\nBase de Cálculo|110,00", "IPI",
         "<cEnq>999</cEnq><IPITrib><CST>50</CST><vBC>110.00</vBC><pIPI>5.00</pIPI><vIPI>5.50</vIPI></IPITrib>"},
        {ipi.left(40).toLower() + "CST|99\nQtd Total Unidade Padrão|3\nValor por Unidade|0,50", "IPITrib",
         "<CST>99</CST><qUnid>3</qUnid><vUnid>0.50</vUnid>"},
        {ipi + "CST|53", "IPI", "<cEnq>999</cEnq><IPINT><CST>53</CST></IPINT>"},
        {"IMPOSTO DE IMPORTAÇÃO\nIOF|1,00", "II", "<vBC>100.00</vBC><vIOF>1.00</vIOF>"},
        {"Valor do ISSQN|2,00\nCódigo de Tributação do ISSQN|Normal", "ISSQN", "<vISSQN>2.00</vISSQN><cSitTrib>N</cSitTrib>"},
        {"DETALHAMENTO ESPECÍFICO DE COMBUSTÍVEL\nCódigo do Produto da ANP |320", "comb", "<cProdANP>320</cProdANP>"},
        {"MEDICAMENTOS \nMedicamento 1\nData de fabricação |01/01/2014\nData de validade |01/01/2016\nMedicamento 2\nNro. do Lote |b\n"
         "Data de fabricação |02/01/2014\nData de validade |02/01/2016",
         "med", "<dFab>2014-01-01</dFab><dVal>2016-01-01</dVal></med><med><nLote>B</nLote><dFab>2014-01-02</dFab><dVal>2016-01-02</dVal>"},
        {"DECLARAÇÃO DE IMPORTAÇÃO \n" + QString("título\n").repeated(6) + "14/1\n05/01/2014\nItajaí\n06/01/2014\nSC\nX9\n" + Produto("2"),
         "DI",
         "<nDI>14/1</nDI><dDI>05/01/2014</dDI><xLocDesemb>Itajaí</xLocDesemb><dDesemb>06/01/2014</dDesemb><UFDesemb>SC</UFDesemb>"
         "<cExportador>X9</cExportador>"},
    };
    for (const auto &caso : casos)
        EXPECT_EQ(Grupo(Produto("1") + valores + caso.Textos, caso.Tag), caso.Esperado);
}

TEST(Portal, TheOtherSectionsHaveTheirGroups)
{
    const struct {
        QString Textos;
        const char *Tag, *Esperado;
    } casos[] = {
        {"Emitente", "emit", "<CNPJ>00000000000000</CNPJ><enderEmit></enderEmit><CRT></CRT>"},
        {"Dados do Remetente\nCNPJ/CPF|1234567890123", "dest", "<CNPJ>1234567890123</CNPJ><enderDest></enderDest>"},
        {"Local de Retirada\nCNPJ|1.2\nCPF|3", "retirada", "<CNPJ>12</CNPJ>"},
        {"Totais\nISSQN\nValor Total do ISS|3,00", "total", "<ICMSTot></ICMSTot><ISSQNtot><vISS>3.00</vISS></ISSQNtot>"},
        {"Dados do Transporte\nModalidade do Frete|9 - Sem frete", "transp", "<modFrete>9</modFrete><transporta></transporta><vol></vol>"},
        {"Dados do Transporte\nUF|SC\nRETENÇÃO DO ICMS\nValor ICMS|1,20\nVEÍCULO\nPlaca|abc1234\nUF|PR\n"
             + Tabela("REBOQUE ", {"AAA1|RS|77", "BBB2|SP|"})
             + "VOLUMES\nQuantidade |1.000\nNúmero dos Lacres 1 |x\nNúmero dos Lacres 2 |y\nVOLUMES\nNúmero dos Lacres 2 |z\nPeso Bruto |2,5",
         "transp",
         "<transporta><UF>SC</UF></transporta><retTransp><vICMSRet>1.20</vICMSRet></retTransp><veicTransp><placa>ABC1234</placa><UF>PR</UF>"
         "</veicTransp><reboque><placa>AAA1</placa><UF>RS</UF><RNTC>77</RNTC></reboque><reboque><placa>BBB2</placa><UF>SP</UF></reboque>"
         "<vol><qVol>1000</qVol><lacres><nLacre>X</nLacre></lacres><lacres><nLacre>Y</nLacre></lacres></vol><vol><pesoB>2.5</pesoB></vol>"},
        {"Dados de Cobrança\nNúmero|F1\nValor Líquido|30,00\n" + Tabela("DUPLICATAS", {"1|03/03/2014|10,00", "2|à vista|20,00", "3||5"}),
         "cobr",
         "<fat><nFat>F1</nFat><vLiq>30.00</vLiq></fat><dup><nDup>1</nDup><dVenc>2014-03-03</dVenc><vDup>10.00</vDup></dup>"
         "<dup><nDup>2</nDup><vDup>20.00</vDup></dup><dup><nDup>3</nDup><vDup>5</vDup></dup>"},
        {"Informações Adicionais\nDE INTERESSE DO FISCO\nDescrição |Nº 1 &lt;isenção&gt;\nDE INTERESSE DO CONTRIBUINTE\nDescrição|Obrigado\n"
         "OBSERVAÇÕES\nCampo \nTexto\nO \"pedido\"\nPEÇA 7\nAutor\nx|y\nINFORMAÇÕES DO FISCO\nCampo \nTexto\nNota\nChave de Acesso|12\nsobra",
         "infAdic",
         R"(<infAdFisco>NO 1 ISENCAO</infAdFisco><infCpl>OBRIGADO</infCpl><obsCont xCampo="O 'pedido'"><xTexto>PECA 7</xTexto></obsCont>)"
         R"(<obsCont xCampo="Autor"><xTexto>xy/x</xTexto></obsCont><obsFisco xCampo="Nota"><xTexto>12</xTexto></obsFisco>)"},
        {"Informações Adicionais\nNota Fiscal Referenciada (NF-e)\nChave de Acesso\n42 14\nModelo|01", "NFref",
         "<refNFe>4214</refNFe><refNF><mod>01</mod></refNF>"},
    };
    for (const auto &caso : casos)
        EXPECT_EQ(Grupo(caso.Textos, caso.Tag), caso.Esperado);
}

TEST(Portal, AnIndentedLineCountsLikeAnother)
{
    const QString pagina = Pagina(Inicio + "Emitente\nCNPJ|11.222.333/0001-81\n" + Produto("1"));
    EXPECT_EQ(nFisSfuncoes_U::TranformarHtmlParaXml(QString(pagina).replace("\r\n", "\r\n\t  ")).toStdString(),
              nFisSfuncoes_U::TranformarHtmlParaXml(pagina).toStdString());
}

TEST(Portal, APageMayLackItsVersionKeyAndTime)
{
    const QString xml = Converter("Data de emissão|2014-02-01\nData/Hora|02/02/2014\n" + Produto("1"));
    EXPECT_TRUE(xml.contains("<ide><cUF></cUF><cNF></cNF><indPag></indPag><mod>55</mod><serie>1</serie><dEmi>2014-02-01</dEmi>"
                             "<dSaiEnt>2014-02-02</dSaiEnt><cDV></cDV></ide>"))
        << xml.toStdString();
    EXPECT_FALSE(xml.contains("<det"));
}

TEST(Portal, WhatIsNoWholePageIsRefused)
{
    const QStringList restos = {"<SCRIPT>",
                                "<TD style='WIDTH: 3%'>1</TD>",
                                "DUPLICATAS",
                                Produto("um"),
                                Produto("1") + "IMPOSTO SOBRE PRODUTOS INDUSTRIALIZADOS",
                                Produto("1") + "MEDICAMENTOS\nNro. do Lote |1",
                                Produto("1") + "DECLARAÇÃO DE IMPORTAÇÃO \n1",
                                "Dados do Transporte\nVEÍCULO\nPlaca|A",
                                "Informações Adicionais\nINTERESSE DO FISCO",
                                "Informações Adicionais\nNOTA FISCAL REFERENCIADA (NF-e)\nChave de Acesso"};
    for (const QString &resto : restos)
        EXPECT_THROW(Converter(Inicio + resto), Exception) << resto.toStdString();
    EXPECT_THROW(Converter("Bem-vindo"), EConvertError);
}
