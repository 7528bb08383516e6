#pragma once
#include "nAction.h"

// Which chat the menu entry opens: that of Movidesk, that of Lumo, or the program's own.
namespace nVKDCanalChat {

struct TFakeObjetc {
    TnAcaoHandler FOnExecute; ///< opens the program's own
    void OnExecute(TnAction &acao) const;
};

// Whether that channel has taken the pick.
bool AbrirChatMovidesk();
bool VerificarChatLumo();

enum TnStatusLumo { Indeterminado = 0, Ativo = 1, Inativo = 2 };
TnStatusLumo PegarStatusChatLumo();

}
