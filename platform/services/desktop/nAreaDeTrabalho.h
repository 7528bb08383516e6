#pragma once
#include <QString>
#include <memory>
#include <vector>

/// A top-level window of any program.
struct TnJanela {
    uint64_t Handle = 0;
    QString Titulo;
    bool Visivel = true;
    bool TemDono = false; ///< it belongs to another window, as dialogs do
    bool Redimensionavel = true;
};

/// A key with the modifiers that are held around it.
struct TnTecla {
    QString Nome; ///< one character, or a name such as "TAB"
    bool Shift = false, Ctrl = false, Alt = false;
    bool operator==(const TnTecla &) const = default;
};
/// Characters stand for themselves; "+", "^" and "%" hold Shift, Ctrl and Alt for the next key; "{TAB}" is a key by its name and
/// "{+}" the sign itself.
std::vector<TnTecla> LerTeclas(const QString &teclas);

/// The person's desktop, for robots that work on it in their place. Commands to a window that is gone do nothing.
class TnAreaDeTrabalho {
public:
    virtual ~TnAreaDeTrabalho() = default;

    /// From the front to the back.
    virtual std::vector<TnJanela> Janelas() = 0;
    virtual void AppActivate(uint64_t janela) = 0;
    /// Asks it to close, as its close button does.
    virtual void Fechar(uint64_t janela) = 0;
    /// To whatever has the focus, with a pause of so many milliseconds after each key.
    virtual void SendKey(const QString &teclas, int pausa) = 0;
    /// Raises when its owner doesn't answer.
    virtual QString LerClipboard() = 0;
    virtual void GravarClipboard(const QString &texto) = 0;
    /// A JPEG file of the whole screen.
    virtual void Capturar(const QString &arquivo) = 0;
    /// Meanwhile our windows are painted and other programs get the clipboard's text.
    virtual void Dormir(int milissegundos) = 0;
};

/// That of the X11 display; raises a readable exception without one.
TnAreaDeTrabalho &AreaDeTrabalho();
/// Puts another one in its place; nullptr goes back to the display, which is opened anew.
void SetAreaDeTrabalho(TnAreaDeTrabalho *outra);

/// Ends this user's other processes of an executable, given by its name or its whole path in any letter case. Whether there
/// was one.
bool EncerrarProcessos(const QString &executavel);
