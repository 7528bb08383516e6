/*
 * Paints one or more small months in a grid and passes the day or month a person picks to the
 * shared TnAgenda. Celula alone fixes the geometry: the size of the widget, the painting and the
 * hit tests all follow from it. ParaCadaDia walks the days that are drawn, for the painting and
 * the clicks alike. The widget keeps no selection of its own, so Atualizar must run after the
 * number of months or the chosen day changes.
 */
#include "nNavegadorMeses.h"
#include "nDateUtil.h"
#include "nEstilo.h"
#include <QContextMenuEvent>
#include <QMenu>
#include <QPainter>

TnNavegadorMeses::TnNavegadorMeses(TnAgenda &agenda, QWidget *pai) : QWidget(pai), agenda(agenda)
{
    // Reached by Tab but not by a click, so picking a day with the mouse leaves the focus where it
    // was.
    setFocusPolicy(Qt::TabFocus);
    Atualizar();
}

void TnNavegadorMeses::Atualizar()
{
    // The last cell of the last month is the lower right corner of the whole. QRect::right() and
    // bottom() lie inside the rectangle, hence the 1 added to each.
    const QRect ultima = Celula(Meses() - 1, 7, 6);
    setFixedSize(ultima.right() + 1, ultima.bottom() + 1);
    update();
}

QRect TnNavegadorMeses::Celula(int mes, int linha, int coluna) const
{
    const int altura = fontMetrics().height() + 6, largura = altura + 6;
    // A month takes 7 columns and 8 lines: its name, the weekdays and six weeks. With 2 months
    // side by side, month 3 stands in the second column of the second row.
    return {mes % agenda.ColunaMeses() * (7 * largura + Estilo::Espaco) + coluna * largura,
            mes / agenda.ColunaMeses() * (8 * altura + Estilo::Espaco) + linha * altura, largura, altura};
}

void TnNavegadorMeses::ParaCadaDia(const std::function<void(TDateTime, const QRect &, bool)> &acao) const
{
    for (int mes = 0; mes < Meses(); ++mes) {
        const TDateTime primeiro = IncMonth(agenda.PrimeiroMes(), mes);
        // Six weeks are walked for each month, but days of neighbouring months appear just before
        // the first month and after the last. From January to March, December days stand in month
        // 0 and April days in month 2, while 31 January is left out of February's grid.
        for (int i = 0; i < 42; ++i) {
            const TDateTime dia = GradeDoMes(primeiro).Primeiro + i;
            const bool doMes = StartOfTheMonth(dia) == primeiro;
            if (doMes || mes == (dia < primeiro ? 0 : Meses() - 1)) // no day stands there twice
                acao(dia, Celula(mes, 2 + i / 7, i % 7), doMes);
        }
    }
}

void TnNavegadorMeses::paintEvent(QPaintEvent *)
{
    QPainter pintor(this);
    pintor.fillRect(rect(), Estilo::Papel);
    for (int mes = 0; mes < Meses(); ++mes) {
        const QRect titulo = Celula(mes, 0, 0).united(Celula(mes, 0, 6));
        pintor.fillRect(titulo, hasFocus() ? Estilo::LinhaAtual : Estilo::Faixa);
        pintor.setPen(Estilo::Texto);
        pintor.drawText(titulo, Qt::AlignCenter, FormatDateTime("mmmm yyyy", IncMonth(agenda.PrimeiroMes(), mes)));
        // The arrows fill the outer cells of the title, the same two that mousePressEvent tests.
        pintor.drawText(Celula(mes, 0, 0), Qt::AlignCenter, "‹");
        pintor.drawText(Celula(mes, 0, 6), Qt::AlignCenter, "›");
        pintor.setPen(Estilo::TextoFraco);
        // The letters begin with Sunday, so the grid from GradeDoMes has to begin there too.
        for (int dia = 0; dia < 7; ++dia)
            pintor.drawText(Celula(mes, 1, dia), Qt::AlignCenter, QChar("DSTQQSS"[dia]));
    }
    const TnDias visiveis = agenda.DiasVisiveis();
    ParaCadaDia([&](TDateTime dia, const QRect &celula, bool doMes) {
        const bool escolhido = dia == agenda.Dia();
        if (dia >= visiveis.Primeiro && dia <= visiveis.Ultimo)
            pintor.fillRect(celula, escolhido ? Estilo::Destaque : Estilo::LinhaEscolhida);
        pintor.setPen(escolhido ? Estilo::Papel : doMes ? Estilo::Texto : Estilo::TextoFraco);
        pintor.drawText(celula, Qt::AlignCenter, QString::number(DayOf(dia)));
        if (dia == Date()) {
            pintor.setPen(Estilo::Erro);
            pintor.drawRect(celula.adjusted(0, 0, -1, -1));
        }
    });
}

void TnNavegadorMeses::mousePressEvent(QMouseEvent *evento)
{
    if (evento->button() != Qt::LeftButton)
        return;
    for (int mes = 0; mes < Meses(); ++mes)
        for (const int coluna : {0, 6})
            if (Celula(mes, 0, coluna).contains(evento->pos()))
                return agenda.AvancarMeses(coluna ? 1 : -1);
    // Stays empty when the click hits a title, a weekday or a gap. The day is passed on only after
    // the walk, because SelecionarDia may change the months that ParaCadaDia is going through.
    TDateTime escolhido;
    ParaCadaDia([&](TDateTime dia, const QRect &celula, bool) {
        if (celula.contains(evento->pos()))
            escolhido = dia;
    });
    if (escolhido)
        agenda.SelecionarDia(escolhido);
}

void TnNavegadorMeses::keyPressEvent(QKeyEvent *evento)
{
    switch (evento->key()) {
    case Qt::Key_Left: return agenda.SelecionarDia(agenda.Dia() - 1);
    case Qt::Key_Right: return agenda.SelecionarDia(agenda.Dia() + 1);
    case Qt::Key_Up: return agenda.SelecionarDia(agenda.Dia() - 7);
    case Qt::Key_Down: return agenda.SelecionarDia(agenda.Dia() + 7);
    case Qt::Key_PageUp: return agenda.AvancarMeses(-1);
    case Qt::Key_PageDown: return agenda.AvancarMeses(1);
    case Qt::Key_Home: return agenda.SelecionarDia(Date());
    default: QWidget::keyPressEvent(evento);
    }
}

void TnNavegadorMeses::contextMenuEvent(QContextMenuEvent *evento)
{
    auto *menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    // The width is the number of months side by side and the height the number of rows, while
    // SetMeses takes the rows first: QSize(2, 3) is 6 months in 3 rows of 2.
    for (const QSize meses : {QSize(1, 1), QSize(1, 2), QSize(1, 3), QSize(2, 2), QSize(2, 3)}) {
        const int quantos = meses.width() * meses.height();
        QAction *item = menu->addAction(QString(quantos == 1 ? "%1 mês" : "%1 meses").arg(quantos), this,
                                        [this, meses] { agenda.SetMeses(meses.height(), meses.width()); });
        item->setCheckable(true);
        item->setChecked(meses == QSize(agenda.ColunaMeses(), agenda.LinhaMeses()));
    }
    menu->popup(evento->globalPos());
}
