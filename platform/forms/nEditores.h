#pragma once
#include "nFraControle.h"

/// The part of a TnFraControle that differs between kinds of fields.
class TnEditor {
public:
    explicit TnEditor(TnFraControle &dono) : dono(dono), campo(dono.Campo()) {}
    virtual ~TnEditor() = default;

    /// Takes the focus and the keys.
    virtual QWidget *Foco() const = 0;
    virtual void Mostrar() = 0;
    /// Rows were read again: nothing that was looked up for them holds.
    virtual void Esquecer() {}
    /// The form is in sight again, or something was registered from it: what was missing may be there.
    virtual void Reaparecer() {}
    /// What was typed becomes the value. Raises when it can't.
    virtual void Gravar() = 0;
    virtual QString Texto() const { return campo.Text(false); }
    virtual void SetTexto(const QString &texto) { dono.Escolher(texto); }
    virtual void InserirTexto(const QString &texto) { SetTexto(texto); }
    virtual void Travar(bool sim) = 0;
    virtual void SelecionarConteudo() {}
    virtual void Abrir() {}
    /// The registry behind a code.
    virtual void AbrirCadastro() {}
    /// Enter is part of the text.
    virtual bool VariasLinhas() const { return false; }
    virtual TnFraControle::TnMedida Medida() const = 0;

protected:
    TnFraControle &dono;
    TField &campo;
};

std::unique_ptr<TnEditor> CriarEditor(TnFraControle &dono);
