#pragma once
#include <QString>

/// Messages as the pages of portals hand them over: a JSON array of {"text", "icon", "state"}.
struct TnTreeViewSerializer {
    static QString GetIconName(int imageIndex) { return QString("icone-%1").arg(imageIndex); }
};
