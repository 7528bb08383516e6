/*
 * Draws the days of a TnAgenda as a month grid or as columns of hours, and turns keys, mouse and
 * menu choices into calls on that agenda. The agenda holds the cursor, the selection, the days in
 * sight and the appointments; the widget itself remembers just what it last showed and the state
 * of a drag. Positions are worked out afresh from the agenda, the font and the scroll bar, and
 * painting and hit testing both take their rectangles from Blocos, so a click finds what is drawn.
 * The blocks point into the agenda's list, so they must not be kept past a change to it. After the
 * agenda changes, Atualizar has to run to set the scroll range and bring the cursor into view.
 */
#include "nFraAgenda.h"
#include "nCores.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nEditorCompromisso.h"
#include "nEstilo.h"
#include <QApplication>
#include <QContextMenuEvent>
#include <QMenu>
#include <QPainter>
#include <QScrollBar>

namespace {

constexpr int Regua = 52, MaisFaixas = 4, InicioExpediente = 8, FimExpediente = 18;
// Times are shifted in whole parts of a day, so repeated steps of minutes do not gather rounding
// errors.
constexpr int64_t PartesPorMinuto = TDateTime::PartesPorDia / (24 * 60);

TDateTime MaisMinutos(TDateTime momento, int64_t minutos) { return TDateTime::DePartes(momento.Partes() + minutos * PartesPorMinuto); }
// Needs dia at midnight. An appointment from 22:00 to 00:00 belongs to the first day alone,
// because its Finish is not after the next midnight. The test on Start keeps one that begins and
// ends at 00:00, which would otherwise fall on no day.
bool NoDia(const TnCompromisso &c, TDateTime dia) { return c.Start < dia + 1 && (c.Finish > dia || c.Start >= dia); }
/// It stands above the hours.
bool Longo(const TnCompromisso &c) { return c.AllDay || c.Finish > c.Start.Data() + 1; }

QColor Cor(int cor) { return cor == TnCompromisso::CorPadrao ? Estilo::LinhaAtual : CorDoNumero(cor); }

QString Texto(const TnCompromisso &c)
{
    return (c.AllDay ? "" : FormatDateTime("hh:nn ", c.Start)) + c.Caption + (c.Location.isEmpty() ? "" : " (" + c.Location + ")")
        + (c.EhOcorrencia() ? " ↻" : "");
}

}

TnFraAgenda::TnFraAgenda(TnAgenda &agenda, QWidget *pai) : QAbstractScrollArea(pai), agenda(agenda)
{
    setFocusPolicy(Qt::StrongFocus);
    // The columns divide the width of the viewport among them, so there is never anything to
    // scroll sideways.
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
}

// ---- where things are

void TnFraAgenda::Atualizar()
{
    viewport()->update();
    QScrollBar *barra = verticalScrollBar();
    const int altura = viewport()->height() - Topo();
    // The range is what does not fit: with steps of 30 minutes and lines of 20 pixels the day is
    // 48 lines or 960 pixels, less the visible height. A month fits whole, so its range is 0.
    barra->setRange(0, EhMes() ? 0 : std::max(0, 24 * 60 / agenda.EscalaTempo() * Linha() - altura));
    barra->setPageStep(altura);
    barra->setSingleStep(Linha());
    // The person may scroll away from the cursor; it comes back when it moves, or with another layout.
    const bool refeito = std::exchange(alturaMostrada, barra->maximum()) != barra->maximum();
    // The exchange stands first in the condition, so the cursor is remembered even when a new
    // layout alone would lead on to the scrolling below.
    if (std::exchange(cursorMostrado, agenda.Cursor()) == agenda.Cursor() && !refeito)
        return;
    // A new layout opens at the start of working hours, 16 lines down with steps of 30 minutes.
    // While the mouse holds an appointment the hours must not jump away beneath it.
    if (refeito && !pegoEm)
        barra->setValue(InicioExpediente * 60 / agenda.EscalaTempo() * Linha());
    // Celula depends on the scroll position, so it is asked only after the jump above. A cell
    // hidden above gives a negative correction and one hidden below a positive one; a cell in full
    // view gives 0 for both.
    const QRect celula = Celula(agenda.Cursor());
    barra->setValue(barra->value() + std::min(0, celula.top() - Topo()) + std::max(0, celula.bottom() - viewport()->height()));
}

/// Below the names of the days and, in columns of hours, the long appointments.
int TnFraAgenda::Topo() const
{
    int faixas = 0;
    // The busiest day decides the height for all columns. In a month the loop ends at once and
    // just the line of day names is left.
    for (TDateTime dia = agenda.DiasVisiveis().Primeiro; !EhMes() && dia <= agenda.DiasVisiveis().Ultimo; dia += 1)
        faixas = std::max(faixas, int(std::ranges::count_if(agenda.Eventos(), [&](const auto &c) { return Longo(c) && NoDia(c, dia); })));
    // With 7 long appointments on one day the result is 5 lines: the names and 4 lanes, the last
    // of which Empilhar uses to count the rest.
    return (1 + std::min(faixas, MaisFaixas)) * Linha();
}

/// From the top of the hours.
int TnFraAgenda::Y(TDateTime hora) const
{
    // Multiplies before dividing, so times between two steps keep their place: 09:15 is 555
    // minutes, and 555 * 20 / 30 gives 370 pixels. Callers add Topo() to get a position in the
    // viewport.
    return int(hora.Partes() / PartesPorMinuto * Linha() / agenda.EscalaTempo()) - verticalScrollBar()->value();
}

// Both edges come from the whole width, so the pixels left over by the division are spread out and
// neighbours meet without a gap. Seven columns in 100 pixels begin at 0, 14, 28 and so on, and the
// last one ends at 99.
QRect TnFraAgenda::Coluna(int dia) const
{
    const int dias = EhMes() ? 7 : agenda.DiasVisiveis().Quantos(), margem = EhMes() ? 0 : Regua, largura = viewport()->width() - margem;
    return {QPoint(margem + dia * largura / dias, 0), QPoint(margem + (dia + 1) * largura / dias - 1, viewport()->height() - 1)};
}

QRect TnFraAgenda::Celula(TDateTime momento) const
{
    const int dia = int(momento.Trunc() - agenda.DiasVisiveis().Primeiro.Trunc());
    if (!EhMes())
        return {Coluna(dia).left(), Topo() + Y(momento.Hora()), Coluna(dia).width(), Linha()};
    // The grid has six weeks whatever the month. Day 16 after the first one in sight stands in row
    // 2, column 2, both counted from 0.
    const int altura = viewport()->height() - Linha(), semana = dia / 7;
    return {QPoint(Coluna(dia % 7).left(), Linha() + semana * altura / 6),
            QPoint(Coluna(dia % 7).right(), Linha() + (semana + 1) * altura / 6 - 1)};
}

// The reverse of Celula. Points beyond an edge are drawn to the nearest day or step, so a drag
// that leaves the widget still has a moment.
TDateTime TnFraAgenda::MomentoEm(const QPoint &ponto) const
{
    const TnDias dias = agenda.DiasVisiveis();
    int dia = 0;
    while (dia + 1 < (EhMes() ? 7 : dias.Quantos()) && ponto.x() > Coluna(dia).right())
        ++dia;
    const int y = ponto.y() - Topo();
    if (EhMes())
        dia += 7 * std::clamp(y * 6 / std::max(1, viewport()->height() - Linha()), 0, 5);
    // Neither a month nor the strip above the hours says anything about the time, so the cursor's
    // own is kept.
    if (EhMes() || y < 0)
        return TDateTime::DePartes((dias.Primeiro + dia).Partes() + agenda.Cursor().Hora().Partes());
    // Below the last line the last step counts: with 30 minutes that is step 47, or 23:30.
    const int passo = std::min((y + verticalScrollBar()->value()) / Linha(), 24 * 60 / agenda.EscalaTempo() - 1);
    return MaisMinutos(dias.Primeiro + dia, passo * agenda.EscalaTempo());
}

std::vector<TnFraAgenda::TnBloco> TnFraAgenda::Blocos() const
{
    std::vector<TnBloco> blocos;
    const TnDias dias = agenda.DiasVisiveis();
    const int topo = Topo();
    for (int i = 0; i < dias.Quantos(); ++i) {
        const TDateTime dia = dias.Primeiro + i;
        if (EhMes()) {
            // Leaves the top of the cell free for the number of the day.
            Empilhar(dia, Celula(dia).adjusted(0, Linha() - 2, 0, 0), blocos);
            continue;
        }
        Empilhar(dia, {Coluna(i).left(), Linha(), Coluna(i).width(), topo - Linha()}, blocos);
        // The column is shifted so that its top is the top of the hours, which is what Y measures
        // from.
        RepartirHoras(dia, Coluna(i).translated(0, topo), blocos);
    }
    return blocos;
}

/// One line each. Where they are too many, the chosen one is among those that are shown.
void TnFraAgenda::Empilhar(TDateTime dia, const QRect &area, std::vector<TnBloco> &blocos) const
{
    std::vector<const TnCompromisso *> doDia;
    for (const TnCompromisso &compromisso : agenda.Eventos())
        if (NoDia(compromisso, dia) && (EhMes() || Longo(compromisso)))
            doDia.push_back(&compromisso);
    const int altura = EhMes() ? Linha() - 4 : Linha(), todos = int(doDia.size()), cabem = std::max(1, area.height() / altura);
    // When not all fit, the last line is given up to the count: of 6 appointments in 4 lines, 3
    // are shown and the fourth line says 3 more. If there is room for just one line, an
    // appointment takes it and no count appears.
    const int mostrados = todos <= cabem ? todos : std::max(1, cabem - 1);
    int primeiro = 0;
    // Slides the window until the chosen one is its last line. With 3 shown and the chosen one at
    // index 4, primeiro becomes 2 and the lines hold 2, 3 and 4.
    if (const auto escolhido = todos > mostrados ? agenda.Selecionado() : std::nullopt)
        for (int i = mostrados; i < todos; ++i)
            if (doDia[size_t(i)]->MesmoQue(*escolhido))
                primeiro = i - mostrados + 1;
    const auto linha = [&](int i) { return QRect(area.left() + 2, area.top() + i * altura, area.width() - 4, altura - 1); };
    for (int i = 0; i < mostrados; ++i)
        blocos.push_back({linha(i), doDia[size_t(primeiro + i)]});
    if (todos > mostrados && mostrados < cabem)
        blocos.push_back({linha(mostrados), nullptr, todos - mostrados});
}

/// Those that overlap share the column's width.
void TnFraAgenda::RepartirHoras(TDateTime dia, const QRect &coluna, std::vector<TnBloco> &blocos) const
{
    // Walks the appointments once and puts each into the first lane that is free at its start.
    // This needs the agenda's list in order of start; otherwise a group would be closed too early.
    std::vector<int> fundos;                    // how far down each lane is taken
    std::vector<std::pair<size_t, int>> juntos; // blocks with their lanes
    // The width is known only when a group is complete, since each further lane narrows the
    // earlier ones. setLeft keeps the right edge, so setWidth has to follow it.
    const auto repartir = [&] {
        const int largura = (coluna.width() - Estilo::Margem) / std::max(1, int(fundos.size()));
        for (const auto &[bloco, raia] : juntos) {
            blocos[bloco].Area.setLeft(coluna.left() + 2 + raia * largura);
            blocos[bloco].Area.setWidth(std::max(2, largura - 2));
        }
        fundos.clear();
        juntos.clear();
    };
    for (const TnCompromisso &compromisso : agenda.Eventos()) {
        if (Longo(compromisso) || compromisso.Start.Data() != dia)
            continue;
        // A short appointment still gets a full line, and lanes are judged by this drawn height
        // rather than by the times. The end is measured from the start of the day, because the
        // hour of a Finish at midnight would be 0 instead of 24.
        const int de = Y(compromisso.Start.Hora()),
                  ate = std::max(de + Linha(), Y(TDateTime::DePartes(compromisso.Finish.Partes() - dia.Partes())));
        const auto livre = [de](int fundo) { return fundo <= de; };
        // Nothing in the group reaches down to this one, so the group is finished and the next may
        // use the whole width again.
        if (std::ranges::all_of(fundos, livre))
            repartir();
        // Without a free lane the index equals the size, and the resize opens a new one. For
        // 09:00-11:00, 09:30-10:00 and 10:00-10:30 in steps of 30 minutes the lanes are 0, 1 and
        // 1, so each gets half the column.
        const auto raia = size_t(std::ranges::find_if(fundos, livre) - fundos.begin());
        fundos.resize(std::max(fundos.size(), raia + 1));
        fundos[raia] = ate;
        // Kept as an index, since the vector may move its blocks as it grows. The left edge and
        // width in the block are placeholders until repartir sets them.
        juntos.emplace_back(blocos.size(), int(raia));
        blocos.push_back({QRect(0, coluna.top() + de + 1, 1, ate - de - 1), &compromisso, 0, true});
    }
    // The last group has no successor to close it.
    repartir();
}

std::optional<TnCompromisso> TnFraAgenda::CompromissoEm(const QPoint &ponto) const
{
    // Blocks scrolled up behind the header are still in the list, so a point is compared just with
    // the blocks of its own zone. A count of further ones is no hit, and the click then goes to
    // the day.
    const bool nasHoras = !EhMes() && ponto.y() >= Topo();
    for (const TnBloco &bloco : Blocos())
        if (bloco.Compromisso && bloco.NasHoras == nasHoras && bloco.Area.contains(ponto))
            return *bloco.Compromisso;
    return {};
}

// ---- painting

void TnFraAgenda::paintEvent(QPaintEvent *)
{
    const std::vector<TnBloco> blocos = Blocos();
    QPainter pintor(viewport());
    pintor.fillRect(viewport()->rect(), Estilo::Papel);
    EhMes() ? PintarMes(pintor) : PintarHoras(pintor);
    // The order matters: blocks in the hours may reach above Topo() when scrolled, and the header
    // painted next covers that part. The long ones, or those of a month, lie on top of the rest.
    PintarBlocos(pintor, blocos, true);
    PintarCabecalho(pintor);
    PintarBlocos(pintor, blocos, false);
    if (soltoEm) {
        pintor.setPen(QPen(Estilo::Destaque, 2, Qt::DashLine));
        pintor.drawRect(Celula(soltoEm));
    }
}

void TnFraAgenda::PintarMes(QPainter &pintor) const
{
    for (TDateTime dia = agenda.DiasVisiveis().Primeiro; dia <= agenda.DiasVisiveis().Ultimo; dia += 1) {
        const QRect celula = Celula(dia);
        if (dia == agenda.Dia())
            pintor.fillRect(celula, Estilo::LinhaEscolhida);
        else if (MonthOf(dia) != MonthOf(agenda.Dia()))
            pintor.fillRect(celula, Estilo::Fundo);
        pintor.setPen(Estilo::Linha);
        pintor.drawRect(celula);
        pintor.setPen(dia == Date() ? Estilo::Erro : Estilo::TextoFraco);
        // The first of a month also carries the month's name, which marks where the grid passes
        // from one month to the next.
        pintor.drawText(celula.adjusted(0, 2, -6, 0), Qt::AlignRight, FormatDateTime(DayOf(dia) == 1 ? "d mmm" : "d", dia));
    }
}

void TnFraAgenda::PintarHoras(QPainter &pintor) const
{
    const int topo = Topo();
    for (int minuto = 0; minuto < 24 * 60; minuto += agenda.EscalaTempo()) {
        const QRect linha(0, topo + Y(MaisMinutos({}, minuto)), viewport()->width(), Linha());
        if (minuto < InicioExpediente * 60 || minuto >= FimExpediente * 60)
            pintor.fillRect(linha, Estilo::Fundo);
        pintor.setPen(minuto % 60 ? Estilo::Faixa : Estilo::Linha);
        // Full hours get a line across the ruler as well; the steps between them begin to the
        // right of it.
        pintor.drawLine(minuto % 60 ? Regua : 0, linha.top(), linha.right(), linha.top());
        pintor.setPen(Estilo::TextoFraco);
        if (minuto % 60 == 0)
            pintor.drawText(QRect(0, linha.top(), Regua, Linha()), Qt::AlignCenter, FormatDateTime("hh:nn", MaisMinutos({}, minuto)));
    }
    // Painted over the shading but before the blocks, so an appointment covers the cursor.
    pintor.fillRect(Celula(agenda.Cursor()), hasFocus() ? Estilo::Destaque : Estilo::LinhaEscolhida);
    pintor.setPen(Estilo::Linha);
    for (int dia = 0; dia < agenda.DiasVisiveis().Quantos(); ++dia)
        pintor.drawLine(Coluna(dia).topLeft(), Coluna(dia).bottomLeft());
}

void TnFraAgenda::PintarCabecalho(QPainter &pintor) const
{
    pintor.fillRect(0, 0, viewport()->width(), Topo(), Estilo::Faixa);
    const TnDias dias = agenda.DiasVisiveis();
    const char *mascara = EhMes() ? "dddd" : dias.Quantos() == 1 ? "dddd, d 'de' mmmm 'de' yyyy" : "ddd dd/mm";
    // In a month seven names serve all the weeks, and as they stand for weekdays rather than
    // dates, today is not marked among them.
    for (int i = 0; i < std::min(7, dias.Quantos()); ++i) {
        pintor.setPen(!EhMes() && dias.Primeiro + i == Date() ? Estilo::Erro : Estilo::Texto);
        pintor.drawText(QRect(Coluna(i).topLeft(), QSize(Coluna(i).width(), Linha())), Qt::AlignCenter,
                        FormatDateTime(mascara, dias.Primeiro + i));
    }
}

void TnFraAgenda::PintarBlocos(QPainter &pintor, const std::vector<TnBloco> &blocos, bool nasHoras) const
{
    const auto escolhido = agenda.Selecionado();
    for (const TnBloco &bloco : blocos) {
        if (bloco.NasHoras != nasHoras)
            continue;
        const QRect texto = bloco.Area.adjusted(4, nasHoras ? 2 : 0, -2, 0);
        if (!bloco.Compromisso) {
            pintor.setPen(Estilo::TextoFraco);
            pintor.drawText(texto, QString("mais %1").arg(bloco.Outros));
            continue;
        }
        const QColor cor = Cor(bloco.Compromisso->LabelColor);
        pintor.fillRect(bloco.Area, cor);
        pintor.setPen(escolhido && escolhido->MesmoQue(*bloco.Compromisso) ? QPen(Estilo::Texto, 2) : QPen(cor.darker(130)));
        pintor.drawRect(bloco.Area.adjusted(0, 0, -1, -1));
        // Dark labels get light text and light labels dark text.
        pintor.setPen(qGray(cor.rgb()) < 128 ? Estilo::Papel : Estilo::Texto);
        pintor.drawText(texto, bloco.Area.height() > Linha() ? Qt::TextWordWrap : Qt::TextSingleLine, Texto(*bloco.Compromisso));
    }
}

// ---- what a person does

void TnFraAgenda::Executar(const std::function<void()> &acao)
{
    // Qt does not support exceptions that pass through its event loop, so an error from the agenda
    // is shown here instead of leaving the event handler.
    try {
        acao();
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
}

void TnFraAgenda::Abrir()
{
    if (const auto escolhido = agenda.Selecionado())
        agenda.EditEventUsingDialog(*escolhido);
    else
        agenda.CreateEventUsingDialog();
}

void TnFraAgenda::Mover(TnCompromisso compromisso, TDateTime inicio)
{
    // A move that leads nowhere, such as an arrow at the edge of the day, saves nothing.
    if (inicio == compromisso.Start)
        return;
    compromisso.MoverPara(inicio);
    // The change is made on a copy, and the cursor follows only if Gravar accepted it.
    if (agenda.Gravar(compromisso))
        compromisso.AllDay ? agenda.SelecionarDia(inicio) : agenda.SetCursor(inicio);
}

/// Moves the cursor, and chooses the appointment under it.
void TnFraAgenda::Apontar(TDateTime momento)
{
    agenda.SetCursor(momento);
    const TDateTime de = agenda.Cursor(), ate = MaisMinutos(de, agenda.EscalaTempo());
    const auto &eventos = agenda.Eventos();
    const auto achado = std::ranges::find_if(eventos, [&](const TnCompromisso &c) {
        // With the cursor at 10:00 and steps of 30 minutes, 09:15-10:15 is found but 09:00-10:00
        // is not. In a month the first appointment of the day is taken; if there is none, the
        // selection is cleared.
        return EhMes() ? NoDia(c, de.Data()) : !Longo(c) && c.Start < ate && (c.Finish > de || c.Start >= de);
    });
    agenda.Selecionar(achado == eventos.end() ? std::nullopt : std::optional(*achado));
}

TDateTime TnFraAgenda::Vizinho(TDateTime momento, int tecla, bool soDias) const
{
    const int sinal = tecla == Qt::Key_Left || tecla == Qt::Key_Up ? -1 : 1;
    if (tecla == Qt::Key_Up || tecla == Qt::Key_Down) {
        const TDateTime outro = MaisMinutos(momento, sinal * agenda.EscalaTempo());
        // Up and Down go a week in a month and one step in the hours. A step that would cross
        // midnight, or any step for an all-day appointment, gives back the same moment.
        return EhMes() ? momento + 7 * sinal : soDias || outro.Data() != momento.Data() ? momento : outro;
    }
    // Moves at least once and then on past Sunday (1) and Saturday (7) in the working week, so
    // Right on a Friday leads to Monday.
    do
        momento += sinal;
    while (agenda.Visao() == nvSemanaTrabalho && (DayOfWeek(momento) == 1 || DayOfWeek(momento) == 7));
    return momento;
}

bool TnFraAgenda::Tecla(int tecla, bool comCtrl)
{
    const auto escolhido = agenda.Selecionado();
    // Qt numbers Left, Up, Right and Down in a row. Ctrl with an arrow counts as handled even when
    // nothing is chosen.
    if (tecla >= Qt::Key_Left && tecla <= Qt::Key_Down) {
        if (!comCtrl)
            Apontar(Vizinho(agenda.Cursor(), tecla, false));
        else if (escolhido)
            Mover(*escolhido, Vizinho(escolhido->Start, tecla, escolhido->AllDay));
    } else if (tecla == Qt::Key_PageUp || tecla == Qt::Key_PageDown) {
        const int sinal = tecla == Qt::Key_PageUp ? -1 : 1;
        Apontar(EhMes() ? IncMonth(agenda.Cursor(), sinal) : agenda.Cursor() + sinal * (agenda.Visao() == nvDia ? 1 : 7));
    } else if (tecla == Qt::Key_Home) {
        Apontar(Now());
    } else if (tecla == Qt::Key_Return || tecla == Qt::Key_Enter) {
        Abrir();
    } else if (tecla == Qt::Key_Delete && escolhido) {
        agenda.Excluir(*escolhido);
    } else {
        // Also reached by Del without a selection, so the key passes on to the parent.
        return false;
    }
    return true;
}

void TnFraAgenda::keyPressEvent(QKeyEvent *evento)
{
    if (evento->key() == Qt::Key_F10 && evento->modifiers() == Qt::ShiftModifier) {
        // The points stay empty because contextMenuEvent places a menu asked for by keyboard at
        // the cursor's cell.
        QContextMenuEvent pedido(QContextMenuEvent::Keyboard, {}, {});
        return contextMenuEvent(&pedido);
    }
    // Starts as true so that a key whose action throws counts as handled and is not offered to the
    // parent too.
    bool tratada = true;
    Executar([&] { tratada = Tecla(evento->key(), evento->modifiers() & Qt::ControlModifier); });
    evento->setAccepted(tratada);
}

bool TnFraAgenda::focusNextPrevChild(bool adiante)
{
    const auto &eventos = agenda.Eventos();
    const auto escolhido = agenda.Selecionado();
    const TDateTime desde = agenda.Dia();
    const auto atual = std::ranges::find_if(eventos, [&](const auto &c) { return escolhido ? c.MesmoQue(*escolhido) : c.Finish >= desde; });
    // With nothing chosen, atual is the first that ends on or after the current day: Tab takes
    // that one itself, Shift+Tab the one before. Past either end of the list the focus leaves the
    // widget as usual.
    const auto proximo = atual - eventos.begin() + (!adiante ? -1 : escolhido ? 1 : 0);
    if (!hasFocus() || proximo < 0 || proximo >= std::ssize(eventos))
        return QAbstractScrollArea::focusNextPrevChild(adiante);
    // A copy, because moving the cursor below may change the list that eventos refers to.
    const TnCompromisso outro = eventos[size_t(proximo)];
    // The page stays: the days around a month belong to other ones.
    const bool naPagina = EhMes() ? StartOfTheMonth(outro.Start) == StartOfTheMonth(desde) : outro.Start >= agenda.DiasVisiveis().Primeiro;
    if (naPagina)
        outro.AllDay ? agenda.SelecionarDia(outro.Start) : agenda.SetCursor(outro.Start);
    // Comes after the cursor has moved, so this choice is the one that stands.
    agenda.Selecionar(outro);
    return true;
}

void TnFraAgenda::Escolher(const QPoint &ponto)
{
    const auto achado = CompromissoEm(ponto);
    // Only an empty place moves the cursor, and there the selection is cleared as well.
    if (!achado)
        agenda.SetCursor(MomentoEm(ponto));
    agenda.Selecionar(achado);
}

void TnFraAgenda::mousePressEvent(QMouseEvent *evento)
{
    Executar([&] {
        Escolher(pontoPego = evento->pos());
        // Read after Escolher, which settles what is chosen. An empty pegoEm means that no drag
        // can begin.
        pegoEm = evento->button() == Qt::LeftButton && agenda.Selecionado() ? MomentoEm(evento->pos()) : TDateTime();
    });
}

void TnFraAgenda::mouseMoveEvent(QMouseEvent *evento)
{
    // A small tremble during a click is not a drag. Once one has begun, short distances count too,
    // so the appointment can be brought back to where it was.
    if (!pegoEm || (!soltoEm && (evento->pos() - pontoPego).manhattanLength() < QApplication::startDragDistance()))
        return;
    soltoEm = MomentoEm(evento->pos());
    viewport()->update();
}

void TnFraAgenda::mouseReleaseEvent(QMouseEvent *evento)
{
    // Both are cleared before anything can fail, so the drag is over whatever Mover does.
    const TDateTime de = std::exchange(pegoEm, {}), para = std::exchange(soltoEm, {});
    viewport()->update();
    Executar([&] {
        const auto escolhido = agenda.Selecionado();
        if (!de || !para || !escolhido || !viewport()->rect().contains(evento->pos()))
            return;
        // Long appointments, and those dropped above the hours, change the day and keep their
        // time, as that strip has no time to give.
        const bool soDias = Longo(*escolhido) || evento->pos().y() < Topo();
        // Shifts by the distance dragged, not to the drop point: 09:00-11:00 picked up at 10:00
        // and dropped at 14:00 starts at 13:00.
        Mover(*escolhido,
              soDias ? escolhido->Start + int(para.Trunc() - de.Trunc())
                     : TDateTime::DePartes(escolhido->Start.Partes() + para.Partes() - de.Partes()));
    });
}

void TnFraAgenda::mouseDoubleClickEvent(QMouseEvent *evento)
{
    if (evento->button() == Qt::LeftButton)
        Executar([this] { Abrir(); });
}

void TnFraAgenda::contextMenuEvent(QContextMenuEvent *evento)
{
    Executar([&] {
        if (agenda.AntesDeAbrir)
            agenda.AntesDeAbrir();
        auto *menu = new QMenu(this);
        // popup returns at once, so the menu lives on the heap and deletes itself when it closes.
        menu->setAttribute(Qt::WA_DeleteOnClose);
        PreencherMenu(*menu);
        menu->popup(evento->reason() == QContextMenuEvent::Mouse ? evento->globalPos()
                                                                 : viewport()->mapToGlobal(Celula(agenda.Cursor()).center()));
    });
}

void TnFraAgenda::PreencherMenu(QMenu &menu)
{
    // The action is captured by value, since it runs long after this method has returned, and
    // inside Executar, so its errors are shown.
    const auto item = [this](QMenu &onde, const QString &caption, std::function<void()> acao) {
        return onde.addAction(caption, this, [this, acao] { Executar(acao); });
    };
    const auto marcar = [](QAction *acao, bool sim) {
        acao->setCheckable(true);
        acao->setChecked(sim);
    };
    const auto escolhido = agenda.Selecionado();
    if (!escolhido) {
        item(menu, "&Novo Compromisso", [this] { Abrir(); });
        item(menu, "&Hoje\tHome", [this] { Apontar(Now()); });
        QMenu *escalas = menu.addMenu("&Escala");
        for (const int minutos : TnAgenda::Escalas)
            marcar(item(*escalas, QString("%1 minutos").arg(minutos), [this, minutos] { agenda.SetEscalaTempo(minutos); }),
                   minutos == agenda.EscalaTempo());
        return;
    }
    item(menu, "&Abrir\tEnter", [this] { Abrir(); })->setObjectName("Abrir");
    QMenu *rotulos = menu.addMenu("&Rótulo");
    rotulos->menuAction()->setObjectName("Rotulo");
    auto cores = RotulosCompromisso();
    cores.insert(cores.begin(), {"Nenhum", TnCompromisso::CorPadrao});
    for (const auto &[nome, cor] : cores) {
        // Each entry holds its own copy with the label already changed; nothing is saved until one
        // is picked.
        TnCompromisso rotulado = *escolhido;
        rotulado.LabelColor = cor;
        marcar(item(*rotulos, nome, [this, rotulado] { agenda.Gravar(rotulado); }), cor == escolhido->LabelColor);
    }
    item(menu, "&Excluir\tDel", [this, escolhido] { agenda.Excluir(*escolhido); })->setObjectName("Excluir");
    // Called last, so the handler finds the finished menu and can reach the entries by their
    // object names.
    if (agenda.OnEventPopupMenu)
        agenda.OnEventPopupMenu(menu, *escolhido);
}
