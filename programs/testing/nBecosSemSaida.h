#pragma once
#include <QStringList>

/// Goes from the entries of the running menu through their details, look-ups and paired modules, and answers the visible
/// fields that point to a consultation which this program doesn't have: "TnZovDMMunicipio.CODIGOCFGNFSE > nZovDCCfgNfse". Also the
/// buttons that take F7, by which a person chooses the company in any window.
QStringList BecosSemSaida();
