#pragma once
#include "nDMPowerParamGrid.h"
#include "nNavegador.h"

/// A process that works on a page of the web, which a person uses on its form: Executar opens it, the page answers later.
/// The person may go on to other pages; each one that is complete calls DocumentComplete.
class TnDMPowerParamWebChrome : public TnDMPowerParamTab {
public:
    TnDMPowerParamWebChrome() { NaoCriarTrans = true; } // the page answers long after the run

    TnNavegador Navegador;
    /// The form closes as soon as a page has given what the process was after; its parameters hold it then.
    bool FecharAoReceber = false;

    void DepoisConfigurar(TnFormulario &form) override;

protected:
    void AbrirBowser(const QString &endereco) { Navegador.Abrir(endereco); }
    virtual void DocumentComplete(const QString &endereco);
    virtual void DepoisAbrirPagina(const QString &) {}
    /// What a page says with external.Notificar, split at "|". An error in a script of ours has "ERRO" in front.
    virtual void Notificar(const QStringList &) {}
    /// Where a download goes; nobody is asked.
    virtual QString DoBeforeDownload(const QString &nome);
    virtual void doDownloadUpdated(const QString &) {}
    /// Overrides call it when they have read the page: it tells their messages, and the form closes if it should.
    void Recebido();
};
