#pragma once

class TField;

/// Where people know a row by a number of its own, as they do an invoice, the field shows that in the place of the key.
void MostrarNumeroProprio(TField &codigo);
