#pragma once
#include <QTabWidget>

/// To a hidden page the wheel, Ctrl+Tab and its letter would still lead, unless it is off as well.
inline void MostrarAba(QTabWidget &abas, int aba, bool sim)
{
    abas.setTabVisible(aba, sim);
    abas.setTabEnabled(aba, sim);
}
