#pragma once
#include <QColor>
#include <functional>
#include <optional>

// Colours are numbers of blue, green and red (255 is red). Tables hold them as texts: "clWhite", "$00C0DCC0".

inline QColor CorDoNumero(int cor) { return {cor & 255, cor >> 8 & 255, cor >> 16 & 255}; }
QString ColorToString(int cor);
/// -1 for a text that is no colour.
int StringToColor(const QString &texto);
/// Lets the person choose one, beginning at the given one. Tests answer in its place.
extern std::function<std::optional<int>(int cor)> EscolherCor;
