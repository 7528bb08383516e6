#pragma once
#include <QTextDocument>

/// The text of a tooltip as it stands: names that somebody registered may look like markup, which tooltips would follow.
inline QString Dica(const QString &texto) { return Qt::mightBeRichText(texto) ? Qt::convertFromPlainText(texto) : texto; }
