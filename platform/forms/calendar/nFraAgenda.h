#pragma once
#include "nAgenda.h"
#include <QAbstractScrollArea>

/// Draws the days in sight with their appointments: in columns of hours, or as a month.
///
/// The arrows move the cursor, Page Up and Page Down turn the page, Home goes to today and Tab to the next appointment. Enter
/// opens the chosen one or makes a new one, Del deletes it, and Ctrl with an arrow moves it, as dragging does.
class TnFraAgenda : public QAbstractScrollArea {
public:
    explicit TnFraAgenda(TnAgenda &agenda, QWidget *pai = nullptr);
    /// The calendar has changed.
    void Atualizar();
    /// Where a moment is drawn.
    QRect Celula(TDateTime momento) const;

protected:
    void paintEvent(QPaintEvent *) override;
    void resizeEvent(QResizeEvent *) override { Atualizar(); }
    void scrollContentsBy(int, int) override { viewport()->update(); }
    void keyPressEvent(QKeyEvent *evento) override;
    bool focusNextPrevChild(bool adiante) override;
    void mousePressEvent(QMouseEvent *evento) override;
    void mouseMoveEvent(QMouseEvent *evento) override;
    void mouseReleaseEvent(QMouseEvent *evento) override;
    void mouseDoubleClickEvent(QMouseEvent *evento) override;
    void contextMenuEvent(QContextMenuEvent *evento) override;

private:
    struct TnBloco {
        QRect Area;
        const TnCompromisso *Compromisso; ///< none: it says how many more there are
        int Outros = 0;
        bool NasHoras = false;
    };
    bool EhMes() const { return agenda.Visao() == nvMes; }
    int Linha() const { return fontMetrics().height() + 6; }
    int Topo() const;
    int Y(TDateTime hora) const;
    QRect Coluna(int dia) const;
    TDateTime MomentoEm(const QPoint &ponto) const;
    std::vector<TnBloco> Blocos() const;
    void Empilhar(TDateTime dia, const QRect &area, std::vector<TnBloco> &blocos) const;
    void RepartirHoras(TDateTime dia, const QRect &coluna, std::vector<TnBloco> &blocos) const;
    std::optional<TnCompromisso> CompromissoEm(const QPoint &ponto) const;

    void PintarMes(QPainter &pintor) const;
    void PintarHoras(QPainter &pintor) const;
    void PintarCabecalho(QPainter &pintor) const;
    void PintarBlocos(QPainter &pintor, const std::vector<TnBloco> &blocos, bool nasHoras) const;

    void Executar(const std::function<void()> &acao);
    bool Tecla(int tecla, bool comCtrl);
    TDateTime Vizinho(TDateTime momento, int tecla, bool soDias) const;
    void Apontar(TDateTime momento);
    void Escolher(const QPoint &ponto);
    void Mover(TnCompromisso compromisso, TDateTime inicio);
    void Abrir();
    void PreencherMenu(QMenu &menu);

    TnAgenda &agenda;
    TDateTime cursorMostrado;
    int alturaMostrada = 0;
    TDateTime pegoEm, soltoEm; ///< while an appointment is dragged
    QPoint pontoPego;
};
