/*
 * Turns calls to the client central into SOAP operations and picks plain values out of the XML
 * that comes back. The methods reach TnSOAP::Chamar directly or through the local Chamar, which
 * fills a TnRetorno; Textos and Texto search the returned element by name.
 */
#include "nWebServicesCentral.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include <QXmlStreamReader>

namespace {

/// Of all elements of this name.
QStringList Textos(const QString &resposta, QStringView elemento)
{
    // Finds matches at any depth, in document order. Malformed text ends the loop without raising,
    // and what was found until then is returned.
    QStringList textos;
    for (QXmlStreamReader xml(resposta); !xml.atEnd();)
        if (xml.readNext() == QXmlStreamReader::StartElement && xml.name() == elemento)
            textos << xml.readElementText(QXmlStreamReader::SkipChildElements);
    return textos;
}

QString Texto(const QString &resposta, QStringView elemento)
{
    const QStringList textos = Textos(resposta, elemento);
    if (textos.isEmpty())
        throw Exception("A resposta da central de clientes não pôde ser lida.");
    return textos.first();
}

TnWebServicesCentral::TnRetorno Chamar(const TnSOAP &servico, const QString &operacao, const std::vector<TnElementoSOAP> &argumentos)
{
    const QString resposta = servico.Chamar(operacao, argumentos, operacao + "Result");
    // A missing Codigo becomes 0 and a missing Sucesso false, because value(0) of an empty list is
    // an empty text. Only a missing Mensagem raises.
    return {Textos(resposta, u"Codigo").value(0).toLongLong(), Textos(resposta, u"Sucesso").value(0) == "true",
            Texto(resposta, u"Mensagem")};
}

}

TnWebServicesCentral GetWebServicesCentral()
{
    return {{EnderecoServico("Hulmo"), CriarINIProduto().Ler("Hulmo", "EspacoNomes", "http://tempuri.org/")}};
}

QString TnWebServicesCentral::GerarToken(int64_t cliente, int validade) const
{
    // The copied element is itself the root of the text, so the same name first asks for it and
    // then finds the token in it.
    return Texto(Servico.Chamar("GerarToken", {{"codigoCliente", QString::number(cliente)}, {"validade", QString::number(validade)}},
                                "GerarTokenResult"),
                 u"GerarTokenResult");
}

QStringList TnWebServicesCentral::ListarPermissoes() const
{
    return Textos(Servico.Chamar("ListarPermissoes", {}, "ListarPermissoesResult"), u"string");
}

auto TnWebServicesCentral::AutenticarUsuario(const QString &token, const QString &email) const -> TnRetorno
{
    return Chamar(Servico, "AutenticarUsuario", {{"token", token}, {"email", email}});
}

auto TnWebServicesCentral::BuscarUsuario(const QString &token, const QString &email) const -> TnRetorno
{
    return Chamar(Servico, "BuscarUsuario", {{"token", token}, {"email", email}});
}

auto TnWebServicesCentral::CriarUsuario(const QString &token, const QString &nome, const QString &email) const -> TnRetorno
{
    return Chamar(Servico, "CriarUsuario", {{"token", token}, {"nome", nome}, {"email", email}});
}

auto TnWebServicesCentral::GravarPermissoes(const QString &token, const QString &email, const QStringList &permissoes) const -> TnRetorno
{
    TnElementoSOAP lista{"permissoes"};
    // value(i) past the end is empty: three permissions give three filled entries and 47 empty
    // ones. Those after the fiftieth are not sent.
    for (int i = 0; i < MaximoPermissoes; ++i)
        lista.Elementos.push_back({"string", permissoes.value(i)});
    return Chamar(Servico, "GravarPermissoes", {{"token", token}, {"email", email}, lista});
}
