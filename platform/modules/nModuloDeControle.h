#pragma once
#include "nDM.h"
#include "nUtilitarios.h"

/// A control module of which the process has one, and which is also found by its class name, so that AtualizarDM reaches it.
/// It has an action outside the menus, needs no plug-in, and goes with the caches.
///     static TnModuloDeControle<TnFisDMControleRegra> controle("TnFisDMControleRegra", "Controle da Contabilização no Fiscal");
///     TnFisDMControleRegra &ControleRegra() { return controle.Modulo(); }
template <class T> class TnModuloDeControle final : TnUtilitarioBase {
public:
    /// With modules, it has its action once for each of them that is active.
    TnModuloDeControle(const char *classe, const char *caption, std::vector<TnPerModulo> modulos = {})
        : classe(classe), caption(caption), modulos(std::move(modulos))
    {
        unico = this;
    }

    /// Enters the class unless it is there.
    void Registrar() const
    {
        if (!ProcurarClasse(classe))
            nRegisterClass({classe, {}, FabricarDM<TnInstancia>, GerarPrincAction});
    }
    T &Modulo()
    {
        if (!modulo) {
            Registrar();
            modulo = &dynamic_cast<T &>(ExigirDM(classe));
            RegistrarUtilitarios(*this);
        }
        return *modulo;
    }

private:
    struct TnInstancia final : T {
        ~TnInstancia() override
        {
            if (unico->modulo == this)
                unico->modulo = nullptr;
        }
    };
    static void GerarPrincAction(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &ativos)
    {
        const auto vezes =
            unico->modulos.empty() ? 1 : std::ranges::count_if(unico->modulos, [&](TnPerModulo modulo) { return ativos.Tem(modulo); });
        for (int i = 0; i < vezes; ++i)
            acoes.Add({.Category = "Processos",
                       .Caption = unico->caption,
                       .Name = "act" + classe.Nome,
                       .Classe = classe.Nome,
                       .OnExecute = handler,
                       .CriarMenu = false,
                       .ControlaDireito = false});
    }
    void Liberar() override
    {
        if (T *atual = std::exchange(modulo, nullptr))
            DestruirDM(atual);
    }

    inline static TnModuloDeControle *unico = nullptr;
    const char *classe, *caption;
    const std::vector<TnPerModulo> modulos;
    T *modulo = nullptr;
};
