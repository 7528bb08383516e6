#include "nXmlUtils_U.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <cmath>

namespace nXmlUtils_U {

bool TnXmlUtils::TrySelectNode(const IXMLNode &raiz, const QString &xpath, QString &valor)
{
    const IXMLNode no = raiz.SelectNode(xpath);
    if (no)
        valor = Trim(no.Text());
    return bool(no);
}

QString TnXmlUtils::GetText(const IXMLNode &raiz, const QString &xpath, const QString &padrao)
{
    const IXMLNode no = raiz.SelectNode(xpath);
    return no ? no.Text() : padrao;
}

QString TnXmlUtils::GetTextTag(const QString &xml, const QString &xpath, const QString &padrao)
{
    return TnXmlDocumentHelpers::GetText(IXMLDocument(xml), xpath, padrao);
}

void TnXmlUtils::ForEach(const IXMLNode &raiz, const QString &xpath, const std::function<void(const IXMLNode &)> &acao)
{
    std::ranges::for_each(raiz.SelectNodes(xpath), acao);
}

IXMLNode TnXmlUtils::Child(const IXMLNode &no, const QString &tags)
{
    IXMLNode atual = no;
    for (const QString &tag : StrToStrArray(tags, "/"))
        atual = atual.ChildNodes()[tag];
    return atual;
}

QString TnXmlUtils::X(const QString &nome, bool ehAtributo) { return ehAtributo ? '@' + nome : "*[local-name()=\"" + nome + "\"]"; }

QString TnXmlUtils::X(const QStringList &nomes, bool ehAtributo)
{
    QString caminho = ".";
    for (qsizetype i = 0; i < nomes.size(); ++i)
        caminho += "//" + X(nomes[i], ehAtributo && i == nomes.size() - 1);
    return caminho;
}

QString TnXmlUtils::SetarPrefixo(QString xml, const QString &prefixo, const QString &nomeTag)
{
    for (const QString padrao : {"<%1 ", "<%1>", "</%1>", "<%1/>"})
        xml.replace(padrao.arg(nomeTag), padrao.arg(prefixo + ':' + nomeTag));
    return xml;
}

QString TnXmlUtils::SetarPrefixos(QString xml, const QString &prefixo, const QStringList &nomesTags)
{
    for (const QString &nome : nomesTags)
        xml = SetarPrefixo(std::move(xml), prefixo, nome);
    return xml;
}

QString TnXmlUtils::ParseEscapedOrCDataXml(const QString &xml, const QString &nomeTagParent)
{
    const IXMLNode pai = selectSingleNode(IXMLDocument(xml), X({nomeTagParent})), conteudo = pai.ChildNodes()[0];
    if (!conteudo)
        throw EXMLDocError(QString("O elemento \"%1\" não existe no XML ou está vazio.").arg(nomeTagParent));
    // The parser has undone escapes and CDATA alike; a document with "]]>" in it comes in several sections.
    return Trim(conteudo.IsElement() ? conteudo.XML() : pai.Text());
}

QString TnXmlUtils::RemoverBOMUTF16(const QString &xml)
{
    const qsizetype inicio = xml.indexOf('<');
    return inicio < 0 ? QString() : Trim(xml.mid(inicio));
}

QString TnXmlUtils::LimparXmlNodeVazioText(const QString &xml)
{
    const IXMLDocument documento(xml);
    LimparNoVazio(documento.DocumentElement());
    return Trim(documento.XML());
}

void TnXmlUtils::MoverConteudoParaNovoElementoRaiz(QString &xml, const QString &nomeRaiz)
{
    const qsizetype fimDaDeclaracao = xml.indexOf("?>");
    xml.insert(fimDaDeclaracao < 0 ? 0 : fimDaDeclaracao + 2, '<' + nomeRaiz + '>');
    xml += "</" + nomeRaiz + '>';
}

QString TnUtils::ExtractNumbers(QString texto, const QStringList &excecoes)
{
    return texto.removeIf([&](QChar c) { return !c.isDigit() && !excecoes.contains(QString(c)); });
}

double TnUtils::Round(double valor, int casas)
{
    const double unidade = std::pow(10, -casas);
    return casas >= 0 ? RoundValor(valor, casas) : RoundValor(valor / unidade, 0) * unidade;
}

double TnUtils::StrToFloatComSep(const QString &texto, QChar separador)
{
    bool lido = false;
    const double numero = QString(texto).replace(separador, '.').toDouble(&lido);
    if (!lido || !std::isfinite(numero) || (separador != '.' && texto.contains('.')))
        throw EConvertError(QString("\"%1\" não é um número válido.").arg(texto));
    return numero;
}

QStringList TnUtils::Linhas(const QString &texto)
{
    QStringList linhas = QString(texto).replace("\r\n", "\n").replace('\r', '\n').split('\n');
    if (linhas.last().isEmpty())
        linhas.removeLast();
    return linhas;
}

void TnUtils::GravarArquivoUTF8(const QString &conteudo, const QString &arquivo)
{
    QString texto;
    for (const QString &linha : Linhas(conteudo))
        texto += linha + "\r\n";
    GravarBytesNoArquivo(texto.toUtf8(), arquivo);
}

}
