#pragma once
#include <memory>

template <auto Liberar> struct TnLiberar {
    void operator()(auto *objeto) const { Liberar(objeto); }
};
/// Owns an object of a C library: TnDono<xmlDoc, xmlFreeDoc>.
template <class T, auto Liberar> using TnDono = std::unique_ptr<T, TnLiberar<Liberar>>;
