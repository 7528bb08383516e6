#pragma once
#include <functional>
#include <memory>

class TField;

/// Hangs a control's routines on fields. The fields may outlive the control: once this member of it has gone, they call it no more.
class TnEventosDoControle {
public:
    /// The field's button, while a person may change the field.
    void AoClicar(TField &campo, std::function<void()> acao) const;
    /// Before what the field did so far when it was left.
    void AoSair(TField &campo, std::function<void()> acao) const;
    /// For other handlers: it expires with the control.
    std::weak_ptr<bool> Vivo() const { return vivo; }

private:
    std::shared_ptr<bool> vivo = std::make_shared<bool>();
};
