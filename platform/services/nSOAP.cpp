/*
 * Sends one operation to a SOAP service and returns the wanted element of the reply as XML text.
 * Chamar writes the envelope, posts it and hands the reply to LerResposta, which walks down level
 * by level with Entrar and copies the find with CopiarElemento. Both helpers share one reader and
 * depend on where it stands, so their calls can't be reordered.
 */
#include "nSOAP.h"
#include "nExcecoes.h"
#include "nHTTP.h"
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

namespace {

constexpr QStringView EspacoEnvelope = u"http://schemas.xmlsoap.org/soap/envelope/";

/// Names are compared without their prefix, which each service chooses.
bool Entrar(QXmlStreamReader &xml, QStringView nome)
{
    while (xml.readNextStartElement()) {
        // Without a colon indexOf gives -1, so mid starts at 0 and keeps the whole name;
        // "soap:Body" starts at 5 and gives "Body".
        if (xml.qualifiedName().mid(xml.qualifiedName().indexOf(u':') + 1) == nome)
            return true;
        // Skipping keeps the search to direct children, so a deeper element of the same name is
        // not taken.
        xml.skipCurrentElement();
    }
    return false;
}

QString CopiarElemento(QXmlStreamReader &xml)
{
    QString texto;
    QXmlStreamWriter copia(&texto);
    int nivel = 0;
    // Starts on the element already entered, so its own tag is copied. Broken XML stops the loop
    // with nivel above 0, and the partial copy is dropped.
    do {
        if (xml.isStartElement()) {
            copia.writeStartElement(xml.qualifiedName().toString());
            for (const QXmlStreamAttribute &atributo : xml.attributes())
                copia.writeAttribute(atributo.qualifiedName().toString(), atributo.value().toString());
            ++nivel;
        } else if (xml.isEndElement()) {
            copia.writeEndElement();
            --nivel;
        } else if (xml.isCharacters()) {
            copia.writeCharacters(xml.text().toString());
        }
    } while (nivel > 0 && xml.readNext() != QXmlStreamReader::Invalid);
    return nivel == 0 ? texto : QString();
}

void Escrever(QXmlStreamWriter &xml, const std::vector<TnElementoSOAP> &elementos)
{
    for (const TnElementoSOAP &elemento : elementos) {
        xml.writeStartElement(elemento.Nome);
        xml.writeCharacters(elemento.Texto);
        Escrever(xml, elemento.Elementos);
        xml.writeEndElement();
    }
}

/// The element of the response, or empty. Raises when the body is a refusal.
QString LerResposta(const QByteArray &resposta, const QString &resultado)
{
    QXmlStreamReader xml(resposta);
    xml.setNamespaceProcessing(false); // declarations stay where they stand
    if (!Entrar(xml, u"Envelope") || !Entrar(xml, u"Body") || !xml.readNextStartElement())
        return {};
    if (xml.qualifiedName().endsWith(u"Fault")) {
        const bool diz = Entrar(xml, u"faultstring");
        throw Exception(
            QString("O serviço recusou o pedido: %1").arg(diz ? xml.readElementText(QXmlStreamReader::SkipChildElements) : QString()));
    }
    // The reader is now inside the operation's response element, whose own name is not checked.
    return Entrar(xml, resultado) ? CopiarElemento(xml) : QString();
}

}

QString TnSOAP::Chamar(const QString &operacao, const std::vector<TnElementoSOAP> &argumentos, const QString &resultado) const
{
    QByteArray pedido;
    QXmlStreamWriter xml(&pedido);
    xml.writeStartDocument();
    xml.writeNamespace(EspacoEnvelope.toString(), "soap");
    xml.writeStartElement(EspacoEnvelope.toString(), "Envelope");
    xml.writeStartElement(EspacoEnvelope.toString(), "Body");
    xml.writeStartElement(operacao);
    // Must follow writeStartElement: the declaration then lands on the operation, and the
    // unprefixed arguments inherit it.
    xml.writeDefaultNamespace(EspacoNomes);
    Escrever(xml, argumentos);
    xml.writeEndDocument();

    TnHTTP http("text/xml; charset=utf-8");
    http.AddToHeader("SOAPAction", '"' + (EspacoNomes + operacao).toUtf8() + '"');
    try {
        http.PostHttps(Endereco, pedido);
    } catch (const Exception &) {
        // The result is dropped, since only the exception for a Fault matters here.
        LerResposta(http.ReplyText(), resultado); // a refusal comes with status 500 and says why
        throw;
    }
    const QString elemento = LerResposta(http.ReplyText(), resultado);
    if (elemento.isEmpty())
        throw Exception("A resposta do serviço não pôde ser lida.");
    return elemento;
}
