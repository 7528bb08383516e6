/*
 * An interlocutor that isn't a TnMostradorTexto gets the bare text, without title, size or bold.
 */
#include "nJanelaTexto.h"
#include "nDialogos.h"

void MostrarTexto(const TnJanelaTexto &janela)
{
    if (auto *janelas = dynamic_cast<TnMostradorTexto *>(&Interlocutor()))
        janelas->MostrarTexto(janela);
    else
        nShowMessage(janela.Texto);
}
