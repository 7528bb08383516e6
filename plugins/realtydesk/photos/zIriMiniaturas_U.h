#pragma once
#include <QString>
#include <vector>

namespace zIriMiniaturas_U {

/// A small photo.
struct TnMiniatura {
    int64_t Seq = 0; ///< by which its large one is found
    QByteArray Foto;
    QString Comentario;
    QString Grupo; ///< the heading that it stands under; empty: none
};

/// The rows of a statement with FOTOPEQUENA, SEQ and COMENTARIO. With a second heading, the photos of a development, which
/// are numbered from 20000, stand under that one.
std::vector<TnMiniatura> LerMiniaturas(const QString &sql, const QString &grupo, const QString &grupoEmpreendimento = {});

}
