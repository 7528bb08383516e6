#pragma once
#include <QString>

class TField;

/// Lets a person change a mask and try it on a text. Empty when the person gave up.
QString TestarMascaraDlg(const QString &mascara);
/// The same for a field that holds a mask, as its button:
///     PegarDefinicao("MASCINSCRESTAD").OnButtonClick = EditarMascara;
void EditarMascara(TField &campo);
