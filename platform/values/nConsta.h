#pragma once
#include <QString>
#include <algorithm>

/// Whether a list has the value. Unlike in InStrArray, upper and lower case differ.
template <class Lista, class Valor> bool Consta(const Lista &lista, const Valor &valor)
{
    return std::find(std::begin(lista), std::end(lista), valor) != std::end(lista);
}
/// The same for texts that are written in place: UmDe(modelo, {"55", "65"}).
inline bool UmDe(const QString &texto, std::initializer_list<const char *> textos) { return Consta(textos, texto); }
