#pragma once

class TnDMClientDataSet;

/// Stores the row to which new ones of a detail will belong; false when the person has to see to it first.
bool GravarMestre(const TnDMClientDataSet &detalhe);
