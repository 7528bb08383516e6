#pragma once

class TnDM;

/// From now on the form of this registry deletes without asking: its rules ask in their own words.
void NaoConfirmarExclusao(const TnDM &cadastro);
bool ConfirmaExclusao(const TnDM &cadastro);
