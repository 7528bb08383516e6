/*
 * Reads and writes the JSON of the services: LerLista builds on LerObjeto, and Texto makes texts,
 * numbers and truth values comparable for Falhou.
 */
#include "nServicoJSON.h"
#include "nPrograma.h"
#include "nVariant.h"
#include <QJsonDocument>

namespace nServicoJSON {

QJsonObject LerObjeto(const QString &resposta)
{
    // Broken JSON gives a null document, so it fails the same test as a bare array.
    const QJsonDocument documento = QJsonDocument::fromJson(resposta.toUtf8());
    if (!documento.isObject())
        throw Exception(OutraForma);
    return documento.object();
}

QJsonArray LerLista(const QString &resposta, const QString &nome)
{
    const QJsonObject objeto = LerObjeto(resposta);
    // Checked before the list, so that a refusal isn't told as a wrong form.
    if (Falhou(objeto["success"]))
        throw Exception("O serviço recusou o pedido.");
    if (!objeto[nome].isArray())
        throw Exception(OutraForma);
    return objeto[nome].toArray();
}

QString Escrever(const QJsonObject &objeto) { return QString::fromUtf8(QJsonDocument(objeto).toJson(QJsonDocument::Compact)); }
QString Escrever(const QJsonArray &lista) { return QString::fromUtf8(QJsonDocument(lista).toJson(QJsonDocument::Compact)); }

QString Texto(const QJsonValue &valor)
{
    if (valor.isBool())
        return valor.toBool() ? "True" : "False";
    // toInteger gives 0 for 2.5, which then goes to NumeroParaTexto; 10.0 becomes "10".
    if (valor.isDouble())
        return valor.toInteger() != 0 ? QString::number(valor.toInteger()) : NumeroParaTexto(valor.toDouble());
    return valor.toString();
}

// "TRUE" passes; null and 1 count as failures.
bool Falhou(const QJsonValue &sucesso) { return !sucesso.isUndefined() && Texto(sucesso).compare("true", Qt::CaseInsensitive) != 0; }

QString ExigirEndereco(const QString &nome)
{
    const QString endereco = EnderecoServico(nome);
    if (endereco.isEmpty())
        throw Exception(QString("O endereço do serviço %1 não está configurado.").arg(nome));
    return endereco;
}

}
