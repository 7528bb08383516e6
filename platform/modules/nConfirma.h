#pragma once
#include "nDialogos.h"
#include "nPrograma.h"

/// Whether the person answers "Sim", which is also what Enter says. Closing the window is a "Não".
inline bool Confirma(const QString &pergunta) { return nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}) == 0; }

/// The same for what can't be taken back: Enter says "Não", and the question tells how much it is about. A job was decided on when
/// it was ordered.
inline bool ConfirmaSemVolta(const QString &pergunta)
{
    return EhExecutorJobs() || nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}, 1) == 0;
}

enum class TnAoSair { Gravar, Descartar, Ficar };
/// What becomes of changes when their form is left. Enter and Esc stay in it: nothing is stored or lost by habit.
inline TnAoSair PerguntarAoSair(const QString &pergunta)
{
    const int resposta = nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não", "Cancelar"}, 2);
    return resposta == 0 ? TnAoSair::Gravar : resposta == 1 ? TnAoSair::Descartar : TnAoSair::Ficar;
}
