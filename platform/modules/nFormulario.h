#pragma once
#include "nAction.h"
#include <QString>
#include <functional>
#include <memory>
#include <vector>

class TField;
class TnDM;
class TnDMClientDataSet;

/// The standard buttons of a registry or consultation; the numbers are those that callers pass.
enum TnActBtnForm {
    nActFInserir = 0,
    nActFExcluir = 1,
    nActFConsultar = 2,
    nActFAtualizar = 3,
    nActFAlterar = 4,
    nActFGravar = 5,
    nActFCancelar = 6,
    nActFPrimeiro = 9,
    nActFAnterior = 10,
    nActFProximo = 11,
    nActFUltimo = 12,
};

/// A button of a form's toolbar.
class TnAcaoForm {
public:
    QString Name, Caption, Hint, ShortCut, Image;
    std::function<void()> OnExecute;
    bool Separador = false; ///< a gap goes before it

    bool Enabled() const { return enabled; }
    bool Visible() const { return visible; }
    void SetEnabled(bool sim) { enabled = sim; Avisar(); }
    void SetVisible(bool sim) { visible = sim; Avisar(); }
    void SetCaption(const QString &texto) { Caption = texto; Avisar(); }
    /// Does what a click does; nothing while it is disabled.
    void Execute();

    std::function<void()> AoMudar; ///< for the window

private:
    void Avisar() { if (AoMudar) AoMudar(); }
    bool enabled = true, visible = true;
};

/// A detail of a registry's form, on a tab of its own.
struct TnDetalhe {
    TnDMClientDataSet *Modulo;
    QString Caption;
    QString CamposLink;
    bool Visible = true;
};

/// How a grid recognises rows that are no longer in use; it shows them in red, and hides them unless they are asked for.
struct TnInativo {
    int Tipo = 0;  ///< 0 none, 1 a date that has passed, 2 a text
    QString Campo;
    QString Valor; ///< of a text; empty: any
    bool operator()(const TField &campo) const;
};

/// What a module puts on its form and says of it. Windows show it; rules and tests need none.
/// AntesConfigurar gets it before and DepoisConfigurar after the fields' controls are there.
class TnFormulario {
public:
    explicit TnFormulario(TnDM &modulo) : Modulo(modulo) {}

    TnDM &Modulo;
    QString Caption;
    QString FormClass; ///< a registered form of its own; empty for the kind that the module declares
    TnInativo Inativo;
    bool Modal = false;
    bool FecharAfterPost = false;
    bool FormInsercao = false; ///< it was opened to insert one row

    /// Adds a tool button. The action is named "act" and the caption's letters.
    TnAcaoForm &CriarToolButton(const QString &caption, const QString &hint, const QString &shortCut, std::function<void()> onExecute, const QString &image = {});
    TnAcaoForm *FindAction(const QString &nome) const;
    const std::vector<std::unique_ptr<TnAcaoForm>> &Botoes() const { return botoes; }

    std::vector<TnDetalhe> Detalhes;

    void Focar(TField &campo) { if (AoFocar) AoFocar(campo); }
    void Fechar() { if (AoFechar) AoFechar(); }
    void Atualizar() { if (AoMudar) AoMudar(); }

    // For the window that shows it.
    std::function<void(TField &)> AoFocar;
    std::function<void()> AoFechar, AoMudar;
    std::function<void()> AoDestruir; ///< the module ends while it is shown

private:
    std::vector<std::unique_ptr<TnAcaoForm>> botoes;
};
