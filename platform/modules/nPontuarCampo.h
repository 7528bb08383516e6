#pragma once
#include "nDMCampos.h"

class TnDMClientDataSet;

/// Puts the points of a classification in while a person types it. The mask is asked for at each key; it may be empty.
void PontuarAoDigitar(TnDMCampos &modulo, const QString &campo, std::function<QString()> mascara);
/// … and lays out what was typed or pasted when the field takes it, which refuses what the mask has no room for.
void PontuarClassificacao(TnDMCampos &modulo, const QString &campo, std::function<QString()> mascara);
/// Gives a classification that was typed without points those of its group's mask, which reports add up by. A group that was begun
/// without them goes on so.
void PontuarComoOGrupo(TnDMClientDataSet &cadastro, const QString &campo, const QString &tabela,
                       std::function<QString(const QString &grupo)> mascara);
/// Lets a registration be "ISENTO" beside its mask.
void AceitarIsento(TField &inscricao);
