#pragma once
#include <QStringList>

class TField;
class TnpqPowerParam;

/// What the person has asked for, as it is read: "Data Inicial: 01/03/2024". Blank parameters, passwords and what another choice
/// rules out are left out.
QStringList DescreverParametros(const TnpqPowerParam &parametros, const TField *semEste = nullptr);
