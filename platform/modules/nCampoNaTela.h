#pragma once

class TField;
class TnDMCampos;

// For routines that are handed a field, and know nothing of where it is shown.

/// The registry, process or dialog whose row has the field; nothing for a column of any other dataset.
TnDMCampos *ModuloDoCampo(const TField &campo);
/// The field whose control has the focus, if any. While a control is being left, it is the next one already.
const TField *CampoComFoco();
/// The windows install it.
extern const TField *(*ProcurarCampoComFoco)();

/// Whether the field holds a code that the row got automatically, or will. It is rarely typed, and easily taken for the name: the cursor
/// begins behind it.
bool CodigoDado(const TField &campo);

/// Whether F4 opens something for the field: its list, calendar or search.
bool TemOQueAbrir(const TField &campo);

/// Puts a field's control directly behind that of another, with a sign in the place of its label: "1708 / 1".
/// Call it before the controls are made.
void JuntarControles(TField &primeiro, const char *sinal, TField &segundo);
