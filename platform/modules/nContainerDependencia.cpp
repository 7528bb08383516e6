/*
 * Keeps one container for the whole program and makes objects by the type name that an interface
 * was registered under.
 */
#include "nContainerDependencia.h"
#include <cxxabi.h>

TContainerDependencia &Container()
{
    static TContainerDependencia container;
    return container;
}

std::shared_ptr<InDependencia> TContainerDependencia::Criar(const std::string &interface) const
{
    if (const auto fabrica = fabricas.find(interface); fabrica != fabricas.end())
        return fabrica->second();
    // The demangled name is allocated with malloc, hence free; null means that demangling failed,
    // and the raw name is shown.
    const std::unique_ptr<char, decltype(&free)> nome(abi::__cxa_demangle(interface.c_str(), nullptr, nullptr, nullptr), free);
    throw Exception(QString("TContainerDependencia: Erro ao buscar Classe \"%1 não está registrada\". "
                            "Verifique se a unit da classe está sendo inicializada")
                        .arg(nome ? nome.get() : interface.c_str()));
}
