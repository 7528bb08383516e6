#pragma once
#include "nExcecoes.h"
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeinfo>

/// Base of the interfaces that the container hands out.
struct InDependencia {
    virtual ~InDependencia() = default;
};

/// Finds the implementation of an interface that another library brings. A plug-in removes what it registered before it goes.
///     Container().Registrar<InServico, TnServico>();
///     Container().Resolve<InServico>()->Enviar();
class TContainerDependencia {
public:
    using TnFabrica = std::function<std::shared_ptr<InDependencia>()>;

    template <class Interface> void Registrar(TnFabrica fabrica) { fabricas[typeid(Interface).name()] = std::move(fabrica); }
    template <class Interface, class Classe> void Registrar()
    {
        Registrar<Interface>([] { return std::make_shared<Classe>(); });
    }
    template <class Interface> void Remover() { fabricas.erase(typeid(Interface).name()); }

    /// A new object each time.
    template <class Interface> std::shared_ptr<Interface> Resolve() const
    {
        auto objeto = std::dynamic_pointer_cast<Interface>(Criar(typeid(Interface).name()));
        if (!objeto)
            throw Exception("TContainerDependencia: Interface não suportada");
        return objeto;
    }

private:
    std::shared_ptr<InDependencia> Criar(const std::string &interface) const;
    std::map<std::string, TnFabrica> fabricas;
};

TContainerDependencia &Container();
