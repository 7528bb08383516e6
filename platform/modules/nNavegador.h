#pragma once
#include "nExcecoes.h"
#include "nVariant.h"
#include <functional>
#include <map>

/// What a script of a page has thrown.
class EScript : public Exception {
public:
    EScript(const QString &mensagem, const QString &origem) : Exception(mensagem), Origem(origem) {}
    QString Origem; ///< its kind: "TypeError"
};

/// The literal of a value for a script. No text can break out of it; a date is a text.
QString ValorParaJS(const Variant &valor);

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
        /// The value that the script ends with; missing where it has none.
        virtual Variant Avaliar(const QString &) { return {}; }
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

    /// A form shows it.
    bool Visivel() const { return visao != nullptr; }
    /// Runs a script and waits for the value that it ends with: a number, a text, yes or no, or a list of them. Meanwhile
    /// windows take no input. What it throws is raised as EScript.
    Variant Avaliar(const QString &script) const;
    /// Tells of an event ("click") of the element that a script finds, until its page goes. Answers a number for DeixarDeOuvir.
    int Ouvir(const QString &elemento, const QString &evento, std::function<void()> acao);
    void DeixarDeOuvir(int numero) { ouvintes.erase(numero); }

    const QString &Endereco() const { return endereco; } ///< that was asked for last; empty for a text
    const QString &Pagina() const { return pagina; }

    std::function<void(const QString &endereco)> AoCarregar; ///< a page is complete; redirections change its address
    std::function<void(const QString &texto)> AoNotificar;   ///< a page called external.Notificar(text)
    std::function<QString(const QString &nome)> AntesBaixar; ///< the file for a download; empty refuses it
    std::function<void(const QString &arquivo)> AoBaixar;    ///< it is complete

    // For what shows it.
    void SetVisao(TnVisao *nova);
    void Notificado(const QString &texto) const;

private:
    TnVisao *visao = nullptr;
    QString endereco, pagina;
    std::map<int, std::function<void()>> ouvintes;
    int ultimoOuvinte = 0;
};
