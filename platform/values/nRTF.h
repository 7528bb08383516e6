#pragma once
#include <QString>

/// The plain text of a rich text (RTF), as older installations stored notes and layouts. Any other text stays as it is.
QString RTFToTXT(const QString &texto);
