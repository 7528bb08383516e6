#pragma once
#include "nVariant.h"
#include <QJsonObject>
#include <optional>

namespace nDocumentoPelvo {

/// A record that a client has filled in on the portal.
struct TnDocumentoPelvo {
    QString Id, Categoria, Descricao;
    QString Dm; ///< the registry that is to get it
    bool EhEdicao = false;
    QString CamposEditar; ///< of an edit, joined by "|"
    QJsonObject Valores;  ///< by field name in upper case

    /// As a text; lists and objects as JSON.
    QString Valor(const QString &campo) const;
    int64_t Empresa() const { return VarToIntDef(Valor("CODIGOEMPRESA")); }
};
using TnDocumentos = std::vector<TnDocumentoPelvo>;

/// The portal's answer: an array of texts, each a document in JSON. Nothing when it is no such array.
std::optional<TnDocumentos> LerDocumentos(const QString &resposta);
/// The records that hang on a document ("childrens"), as documents of their own.
TnDocumentos AjustarJsonChildrens(const QString &childrens);
/// Compact, and in ASCII.
QByteArray EscreverJson(const QJsonValue &listaOuObjeto);

}
