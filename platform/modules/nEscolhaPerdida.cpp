/*
 * Closes the forms of other modules whose selection check names the lost choice, in any letter
 * case, and only then forgets it.
 */
#include "nEscolhaPerdida.h"
#include "nDM.h"
#include "nFormulario.h"
#include "nSelecao.h"
#include "nUtil.h"

void PerderEscolha(const QString &nome, const TnDM &processo)
{
    ParaCadaDM([&](TnDM &modulo) {
        if (&modulo != &processo && modulo.Form() && SepararNomes(modulo.PegarVerificaSelecao()).contains(nome, Qt::CaseInsensitive))
            modulo.Form()->Fechar();
    });
    Selecao().Remover(nome);
}
