#pragma once
#include "nClasses.h"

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

private:
    const QStringList emUso = PacotesAbertos();
};
