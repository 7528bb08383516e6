#pragma once
#include "nDialogos.h"
#include "nTipos.h"
#include <QIcon>

/// The round signs that tell the kind of a message at a glance, in dialogs and in lists of messages.
QIcon IconeMensagem(TnTipoMensagem tipo);
QIcon IconeDialogo(TnTipoDialogo tipo);
