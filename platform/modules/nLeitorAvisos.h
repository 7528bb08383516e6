#pragma once
#include <functional>

/// What the module TnVKDDPLerAviso is to a notices button, which finds it by its name.
class ILeitorAvisos {
public:
    virtual ~ILeitorAvisos() = default;
    /// How many notices the user hasn't read.
    virtual int NaoLidos() const = 0;
    /// The next showing of its form lists only unread notices, at most so many; 1 stands for all.
    virtual void ListarNaoLidos(int limiteRegistros) = 0;
    /// Called with false at each poll, with true after a listing and after a notice was read.
    virtual void SetEventoAtualizarBotao(std::function<void(bool)> proc) = 0;
};
