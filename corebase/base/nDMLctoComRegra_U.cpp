/*
 * Connects the rule column of a posting table to the formula editor and to the formula check,
 * leaving the choice of formula family to descendants through Montar and Conferir.
 */
#include "nDMLctoComRegra_U.h"
#include "nExcecoes.h"

namespace nDMLctoComRegra_U {

constexpr auto Coluna = "REGRAVALORLCTOCTB";

void TnDMLctoComRegra::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    PegarDefinicao(Coluna).OnButtonClick = [this](TField &campo) {
        TnRegra regra;
        const QString atual = campo.AsString(), nova = Montar(regra, atual, campo.Size);
        // Giving up in the editor returns the same text, so the row isn't put in edition for
        // nothing.
        if (nova == atual)
            return;
        campo.DataSet().Edit();
        campo = nova;
    };
}

void TnDMLctoComRegra::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    const TField &campo = Campo(Coluna);
    // An untouched rule isn't checked again, so other columns of its row can still be saved.
    if (campo.AsString().isEmpty() || campo.OldValue() == campo.NewValue())
        return;
    try {
        TnRegra regra;
        Conferir(regra, campo.AsString());
    } catch (const EnParserError &erro) {
        throw EnField(campo, erro.Message());
    }
}

}
