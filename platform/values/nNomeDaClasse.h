#pragma once
#include <QString>
#include <cxxabi.h>
#include <memory>
#include <typeinfo>

/// Without its namespace, for messages and file names: NomeDaClasse(typeid(*this)).
inline QString NomeDaClasse(const std::type_info &tipo)
{
    const std::unique_ptr<char, void (*)(void *)> nome(abi::__cxa_demangle(tipo.name(), nullptr, nullptr, nullptr), std::free);
    return QString::fromUtf8(nome.get()).section("::", -1);
}
