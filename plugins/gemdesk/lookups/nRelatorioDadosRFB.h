#pragma once
#include "nDMPowerParamWebChrome.h"
#include "nDadosPessoaRFB.h"

/// The page that shows what a service knows of a company. It is filled before a browser sees it, and whatever goes in is
/// escaped: nothing that a service says becomes a script or an element.
class TnRelatorioDadosRFB {
public:
    TnRelatorioDadosRFB();

    /// An element that the page doesn't have is passed over.
    void SetTexto(const QString &id, const QString &texto);
    /// One block with a line for each.
    void AddAtividadesSecundarias(const QStringList &atividades);
    /// In the place of the bold "EPP".
    void SetPorte(const QString &porte);
    void SetEmissao();

    /// A failure of the step rises as "Erro ao atribuir … no HTML: " with its cause.
    static void Atribuir(const char *oQue, const std::function<void()> &passo);

    const QString &Html() const { return html; }

private:
    void SetHtml(const QString &id, const QString &conteudo);
    QString html, secundarias;
};

/// Base of the processes that ask a service for the company of "pInscricaoFederal", show the answer on that page and keep it
/// for their caller. A failure is a message of the run, which ends as usual.
class TnZovDPDadosRFB : public TnDMPowerParamWebChrome, public InDadosPessoaRFBHolder {
public:
    explicit TnZovDPDadosRFB(const char *titulo) : titulo(titulo) { MsgTreeExibir = true; }
    void Executar() override;
    TnDadosPessoaRFB GetDados() const override { return dados; }

protected:
    virtual TnDadosPessoaRFB Consultar(const QString &cnpj, TnRelatorioDadosRFB &pagina) = 0;

private:
    const char *titulo;
    TnDadosPessoaRFB dados;
};
