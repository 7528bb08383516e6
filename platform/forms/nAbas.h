#pragma once
#include <QTabWidget>
#include <functional>

/// To a hidden page the wheel, Ctrl+Tab and its letter would still lead, unless it is off as well.
inline void MostrarAba(QTabWidget &abas, int aba, bool sim)
{
    abas.setTabVisible(aba, sim);
    abas.setTabEnabled(aba, sim);
}

/// What is refused must be seen: brings the pages on which it stands into sight. What it answers takes them back, unless another one has
/// come since.
inline std::function<void()> MostrarPaginas(QWidget &parte)
{
    std::function<void()> voltar = [] {};
    for (QWidget *pagina = &parte; !pagina->isWindow(); pagina = pagina->parentWidget())
        if (auto *abas = qobject_cast<QTabWidget *>(pagina->parentWidget()->parentWidget());
            abas && abas->indexOf(pagina) >= 0 && abas->currentWidget() != pagina) {
            voltar = [antes = abas->currentWidget(), abas, pagina, voltar] {
                if (abas->currentWidget() == pagina)
                    abas->setCurrentWidget(antes);
                voltar();
            };
            abas->setCurrentWidget(pagina);
        }
    return voltar;
}
