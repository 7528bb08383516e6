/*
 * Finds, creates and opens a module for use by code.
 */
#include "nPrepararDM.h"
#include "nDireitoModulo.h"

TnDMClientDataSet *PrepararDM(const QString &nome, const QString &instancia)
{
    const TnClasse *classe = ProcurarClasse(nome);
    // The right to read is checked before CriarDM, so a refusal creates no module.
    if (!classe || !UsuarioPode(*classe, ndLer))
        return nullptr;
    auto *modulo = CriarDM<TnDMClientDataSet>(nome, instancia);
    if (!modulo)
        return nullptr;
    if (!modulo->nClientDataSet.Active())
        modulo->nClientDataSetOpen();
    else if (modulo->PegarTipoObjeto() == 2) // a registry may hold rows that are still being typed
        modulo->Refresh();
    return modulo;
}
