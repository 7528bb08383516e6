#pragma once
#include "nDMClientDataSet.h"

/// The registry or consultation of a class with its dataset open, for code that reads or writes its rows. It is the module
/// that CriarDM gives, and DestruirDM releases it. A consultation that was open already is read again.
/// Nothing when the class isn't there or the user may not see it.
TnDMClientDataSet *PrepararDM(const QString &classe, const QString &instancia = {});
template <class T> T *PrepararDM(const QString &classe, const QString &instancia = {})
{
    return dynamic_cast<T *>(PrepararDM(classe, instancia));
}
