#pragma once
#include "nClasses.h"
#include "nDialogos.h"
#include "nExcecoes.h"

/// The plug-ins of all programs that have menus, in an order in which they can be opened.
inline QStringList PacotesComMenus()
{
    return {"realtydict", "realtycore", "helpdesk",   "realtydesk",  "realtyparties", "realtyaddress", "gemtools",
            "rentaldesk", "orgdesk",    "gemdesk",    "paydesk",     "currencies",    "orgagenda",     "builddesk",
            "salesdesk",  "ledgerhist", "ledgerdesk", "ledgermatch", "fiscaldesk",    "assetdesk"};
}

/// Closes the plug-ins that were opened in its lifetime, and none that was in use before.
class TnPacotesEmprestados {
public:
    TnPacotesEmprestados() = default;
    TnPacotesEmprestados(const TnPacotesEmprestados &) = delete;
    ~TnPacotesEmprestados()
    {
        for (QStringList pacotes = PacotesAbertos(); !pacotes.isEmpty(); pacotes.removeLast())
            if (!emUso.contains(pacotes.last()))
                FecharPacote(pacotes.last());
    }

    /// One that can't be opened is shown as an error, and the others still come.
    void AbrirOsQueTemMenus() const
    {
        for (const QString &pacote : PacotesComMenus())
            try {
                if (PacoteExiste(pacote))
                    AbrirPacote(pacote);
            } catch (const Exception &erro) {
                nShowException(erro);
            }
    }

private:
    const QStringList emUso = PacotesAbertos();
};
