#pragma once
#include <QString>
#include <functional>

/// A page of the web on a process's form. What it was last asked to show appears as soon as the form is there.
class TnNavegador {
public:
    /// What shows it; it belongs to the form.
    class TnVisao {
    public:
        virtual ~TnVisao() = default;
        virtual void Abrir(const QString &endereco) = 0;
        virtual void Mostrar(const QString &pagina) = 0;
        virtual void ChamaJavaScript(const QString &script) = 0;
        virtual void Imprimir() = 0;
        virtual void SetFocus() = 0;
    };

    /// Opens an address. Only http and https are followed.
    void Abrir(const QString &pedido);
    /// Shows a text in HTML; "" leaves an empty page.
    void Mostrar(const QString &texto);

    // Without a form these do nothing.
    /// Runs in the page. An error in it arrives as "ERRO|" and its message.
    void ChamaJavaScript(const QString &script) const;
    /// Asks for the printer first.
    void Imprimir() const;
    void SetFocus() const;

    const QString &Endereco() const { return endereco; } ///< that was asked for last; empty for a text
    const QString &Pagina() const { return pagina; }

    std::function<void(const QString &endereco)> AoCarregar; ///< a page is complete; redirections change its address
    std::function<void(const QString &texto)> AoNotificar;   ///< a page called external.Notificar(text)
    std::function<QString(const QString &nome)> AntesBaixar; ///< the file for a download; empty refuses it
    std::function<void(const QString &arquivo)> AoBaixar;    ///< it is complete

    void SetVisao(TnVisao *nova);

private:
    TnVisao *visao = nullptr;
    QString endereco, pagina;
};
