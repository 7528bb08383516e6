#pragma once
#include "nAgenda.h"
#include <QWidget>

/// The small months beside a calendar. A click or the arrows choose a day, Page Up and Page Down another month.
class TnNavegadorMeses : public QWidget {
public:
    explicit TnNavegadorMeses(TnAgenda &agenda, QWidget *pai = nullptr);
    void Atualizar();

protected:
    void paintEvent(QPaintEvent *) override;
    void mousePressEvent(QMouseEvent *evento) override;
    void keyPressEvent(QKeyEvent *evento) override;
    void contextMenuEvent(QContextMenuEvent *evento) override;

private:
    int Meses() const { return agenda.LinhaMeses() * agenda.ColunaMeses(); }
    /// Line 0 has the month's name, line 1 the days of the week.
    QRect Celula(int mes, int linha, int coluna) const;
    void ParaCadaDia(const std::function<void(TDateTime dia, const QRect &celula, bool doMes)> &acao) const;

    TnAgenda &agenda;
};
