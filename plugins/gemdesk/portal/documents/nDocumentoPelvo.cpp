/*
 * Turns the portal's answers into documents and JSON values back into text. An answer is parsed as
 * it came and, failing that, once more after its quoting has been repaired. Field values pass
 * through one function, for main documents and linked records alike, which upper-cases the names
 * and undoes double encoding.
 */
#include "nDocumentoPelvo.h"
#include "nUtilArquivo.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <QStringDecoder>

namespace nDocumentoPelvo {
namespace {

QString Texto(const QJsonValue &valor)
{
    // A missing value gives an empty text and a boolean "true" or "false", so Ler recognises an
    // edit sent either way.
    return valor.isArray() || valor.isObject() ? QString::fromLatin1(EscreverJson(valor)) : valor.toVariant().toString();
}

/// The portal encodes some values twice: "ç" comes as "Ã§". A text whose characters are no UTF-8 bytes is right as it is.
QString Decodificar(const QString &texto)
{
    // "Ã§" becomes the bytes C3 A7, which read as UTF-8 are "ç". A correct "ç" is the single byte
    // E7, no valid UTF-8, so that text is returned unchanged.
    QByteArray bytes;
    for (const QChar letra : texto)
        if (letra.unicode() < 256)
            bytes += letra.toLatin1();
        else if (const QByteArray byte = CodificarWin1252(letra); byte != "?")
            bytes += byte;
        else
            return texto;
    QStringDecoder utf8(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    const QString decodificado = utf8(bytes);
    return utf8.hasError() ? texto : decodificado;
}

QJsonObject LerValores(const QJsonObject &recebidos)
{
    QJsonObject valores;
    for (auto item = recebidos.begin(); item != recebidos.end(); ++item)
        valores[item.key().toUpper()] =
            item.value().isString() ? QJsonValue(Decodificar(item.value().toString())) : QJsonValue(item.value());
    // An "_ATTR" entry replaces the plain field, so the names must be in upper case by now. keys()
    // is a copy, which allows assigning during the loop.
    for (const QString &campo : valores.keys())
        if (const QJsonValue atributo = valores.value(campo + "_ATTR"); !atributo.isUndefined())
            valores[campo] = atributo;
    return valores;
}

std::optional<TnDocumentos> Ler(const QString &texto)
{
    const QJsonDocument lista = QJsonDocument::fromJson(texto.toUtf8());
    if (!lista.isArray())
        return {};
    TnDocumentos documentos;
    for (const QJsonValue item : lista.array()) {
        const QJsonObject lido = item.isString() ? QJsonDocument::fromJson(item.toString().toUtf8()).object() : item.toObject();
        // One unreadable element voids the whole answer, so that LerDocumentos tries the repair
        // instead of losing a document.
        if (lido.isEmpty())
            return {};
        documentos.push_back({Texto(lido["docId"]), Texto(lido["categoryId"]), Texto(lido["categoryDescription"]), Texto(lido["dm"]),
                              Texto(lido["ehEdicao"]) == "true", Texto(lido["ultimosCamposVisiveis"]).trimmed().toUpper(),
                              LerValores(lido["valores"].toObject())});
    }
    return documentos;
}

/// For answers whose inner texts are not properly quoted.
QString Reparar(QString texto)
{
    // Traced on ["{\"docId\":\"7\"}"]: the outer quotes go first, then the backslashes, leaving
    // [{"docId":"7"}].
    for (const auto &[de, para] : {std::pair{"[\"", "["}, {"\"]", "]"}})
        if (const qsizetype posicao = texto.indexOf(de); posicao >= 0)
            texto.replace(posicao, 2, para);
    return texto.replace("\\\"", "\"").replace("\"{", "{").replace("}\"", "}");
}

}

QString TnDocumentoPelvo::Valor(const QString &campo) const { return Texto(Valores[campo.toUpper()]); }

std::optional<TnDocumentos> LerDocumentos(const QString &resposta)
{
    // The unrepaired text has precedence, because the repair could alter values in a well-formed
    // answer.
    const auto documentos = Ler(resposta);
    return documentos ? documentos : Ler(Reparar(resposta));
}

TnDocumentos AjustarJsonChildrens(const QString &childrens)
{
    TnDocumentos documentos;
    // All records of an entry share its position, and a skipped entry uses none up: two records, a
    // skipped entry and one more record get 0, 0 and 1.
    for (int posicao = 0; const QJsonValue entrada : QJsonDocument::fromJson(childrens.toUtf8()).array()) {
        const QString cadastro = entrada["name_regForm"].toString();
        if (cadastro == "TnFpaDMeSocialQualif")
            continue;
        for (const QJsonValue registro : entrada["records"].toArray())
            documentos.push_back(
                {"ID_VINCULADO", QString::number(posicao), cadastro, cadastro, false, {}, LerValores(registro.toObject())});
        ++posicao;
    }
    return documentos;
}

QByteArray EscreverJson(const QJsonValue &valor)
{
    const QJsonDocument documento = valor.isArray() ? QJsonDocument(valor.toArray()) : QJsonDocument(valor.toObject());
    QByteArray ascii;
    for (const QChar letra : QString::fromUtf8(documento.toJson(QJsonDocument::Compact)))
        ascii += letra.unicode() < 128 ? QByteArray(1, letra.toLatin1())
                                       : "\\u" + QByteArray::number(letra.unicode(), 16).rightJustified(4, '0');
    return ascii;
}

}
