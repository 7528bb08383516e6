#pragma once
#include <QString>
#include <functional>
#include <optional>

// Colours are numbers of blue, green and red (255 is red). Tables hold them as texts: "clWhite", "$00C0DCC0".

QString ColorToString(int cor);
/// -1 for a text that is no colour.
int StringToColor(const QString &texto);
/// Lets the person choose one, beginning at the given one. Tests answer in its place.
extern std::function<std::optional<int>(int cor)> EscolherCor;
