/*
 * Checks and masks a branch's telephone in two places: when the person leaves the field during an
 * edit, and in ValidarDado, which passes over imports and numbers that haven't changed.
 */
#include "realtymenuDMAGENCIABANC_U.h"
#include "nExcecoes.h"
#include "zIriUtils.h"

namespace realtymenuDMAGENCIABANC_U {

void TnMobDMAGENCIABANC::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PegarDefinicao("TELEFONE").OnExit = [this](TField &) {
        // FormatarTelefone assigns to the field, so leaving it while only browsing must not call
        // it.
        if (nClientDataSet.Editando())
            FormatarTelefone();
    };
}

void TnMobDMAGENCIABANC::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    // A row can be saved while its number is being typed. What it held before stays.
    if (const TField &telefone = Campo("TELEFONE"); !Importacao() && !(telefone.OldValue() == telefone.AsVariant()))
        FormatarTelefone();
}

void TnMobDMAGENCIABANC::FormatarTelefone()
{
    TField &telefone = Campo("TELEFONE");
    if (!zIriUtils::ValidaTelefone(telefone.AsString()))
        throw EnField(telefone, "Número inválido, favor re-digitar.");
    telefone = zIriUtils::SetMascaraTelefone(zIriTipos::ttNumeroFone, telefone.AsString());
}

N_CLASSE(TnMobDMAGENCIABANC);

}
