/*
 * Shows the appointments that are due and lets the user open, conclude or put them off.
 * CriarListEventos loads them into listados and makes one row for each in the same order, so that
 * a row's index finds its appointment. These actions run through ParaCada, which refreshes the
 * agenda, looks each listed appointment up there again, acts on what it found and builds the list
 * anew. The buttons only trigger the actions of the list's menu, and MostrarSelecao enables or
 * disables both together with the choice of time.
 */
#include "nOrgFrmLembrete_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFrmDlg.h"
#include "nIconesAcao.h"
#include "nProgresso.h"
#include "nUtilDB.h"
#include <QAction>
#include <QBoxLayout>
#include <QComboBox>
#include <QKeyEvent>
#include <QLabel>
#include <QPushButton>
#include <QTreeWidget>

using namespace nOrgDMAgendaUsuario_U;

namespace nOrgFrmLembrete_U {
namespace {

// Indexed by DayOfWeek - 1, which counts from Sunday as 1.
constexpr const char *DiasDaSemana[] = {"Domingo", "Segunda-Feira", "Terça-Feira", "Quarta-Feira", "Quinta-Feira", "Sexta-Feira", "Sábado"};
constexpr const char *Meses[] = {"Janeiro", "Fervereiro", "Março",    "Abril",    "Maio",     "Junho",
                                 "Julho",   "Agosto",     "Setembro", "Outrubro", "Novembro", "Dezembro"};
/// A text without any of them means the first.
constexpr struct TnUnidade {
    const char *Nome;
    int Minutos;
} Unidades[] = {{"minuto", 1}, {"hora", 60}, {"dia", 24 * 60}, {"semana", 7 * 24 * 60}};

}

TnOrgFrmLembrete::TnOrgFrmLembrete(nOrgAgenda_U::TnOrgAgenda &agenda)
    : QDialog(JanelaAtiva()), agenda(agenda), lista(new QTreeWidget), LblTitulo(new QLabel), LblInfo(new QLabel), Image1(new QLabel),
      cxComboBox(new QComboBox)
{
    setObjectName("frmLembrete");
    setWindowTitle("Lembrete");
    const Variant forma = PegarValorCampo("USUARIO", "FORMAAVISOAGENDA", "CODIGOUSUARIO = :CODIGO", {nDMConexao.CodigoUsuario});
    setWindowFlag(Qt::WindowStaysOnTopHint, forma.AsString() == "1");
    resize(600, 380);
    QFont negrito = font();
    negrito.setBold(true);
    LblTitulo->setFont(negrito);
    // A caption is free text; without this, QLabel would interpret one that looks like markup.
    LblTitulo->setTextFormat(Qt::PlainText);
    lista->setHeaderLabels({"Assunto", "Conclusão prevista para"});
    lista->setColumnWidth(0, 350);
    lista->setRootIsDecorated(false);
    lista->setSelectionMode(QAbstractItemView::ExtendedSelection);
    cxComboBox->setEditable(true);
    // Else Enter would add what was typed to the list of choices.
    cxComboBox->setInsertPolicy(QComboBox::NoInsert);
    cxComboBox->setCompleter(nullptr); // "1" is a minute, not the beginning of "10 minutos"
    cxComboBox->addItems({"5 minutos", "10 minutos", "15 minutos", "20 minutos", "25 minutos", "30 minutos", "1 hora", "2 horas", "3 horas",
                          "4 horas", "1 dia", "2 dias", "3 dias", "4 dias", "1 semana", "2 semanas"});
    // Creates the actions that the buttons and connections below use, and needs the list to exist.
    CriarMenu();

    auto *tudo = new QVBoxLayout(this);
    auto *titulo = new QHBoxLayout;
    Image1->setPixmap(IconeAcao("calendario").pixmap(fontMetrics().height()));
    titulo->addWidget(Image1);
    titulo->addWidget(LblTitulo, 1);
    tudo->addLayout(titulo);
    tudo->addWidget(LblInfo);
    tudo->addWidget(lista);
    auto *botoes = new QHBoxLayout;
    tudo->addLayout(botoes);
    for (QAction *acao : {concluirTudo, abrir, concluir, remarcar}) {
        if (acao == remarcar)
            botoes->addWidget(cxComboBox, 1);
        auto *botao = new QPushButton(acao == abrir ? "Abrir &Item" : acao == remarcar ? "&Remarcar" : acao->text());
        botao->setAutoDefault(false);
        botao->setFocusPolicy(Qt::NoFocus); // it comes unasked: Tab and a blank of what is being typed press nothing
        connect(botao, &QPushButton::clicked, acao, &QAction::trigger);
        connect(acao, &QAction::enabledChanged, botao, &QWidget::setEnabled);
        botoes->addWidget(botao);
    }
    // enabledChanged tells of changes only. Actions and widgets alike begin enabled, so they agree
    // from the start.
    connect(remarcar, &QAction::enabledChanged, cxComboBox, &QWidget::setEnabled);
    connect(lista, &QTreeWidget::itemSelectionChanged, this, [this] { MostrarSelecao(); });
    // Queued, because opening an item rebuilds the list and deletes the clicked row, which must
    // not happen while the list still handles the click.
    connect(lista, &QTreeWidget::itemDoubleClicked, abrir, &QAction::trigger, Qt::QueuedConnection);
}

// The action belongs to the list and so appears in its context menu. What acao throws is shown
// here, as an exception must not pass through Qt's event loop.
QAction *TnOrgFrmLembrete::CriarAcao(const QString &caption, std::function<void()> acao)
{
    QAction *item = lista->addAction(caption);
    connect(item, &QAction::triggered, this, [acao] {
        try {
            acao();
        } catch (const std::exception &erro) {
            nShowException(erro);
        }
    });
    return item;
}

void TnOrgFrmLembrete::CriarMenu()
{
    lista->setContextMenuPolicy(Qt::ActionsContextMenu);
    CriarAcao("&Selecionar Todos", [this] {
        // The selection signal has MostrarSelecao write its texts first; the lines below replace
        // them, so that even a single row is told as a count.
        lista->selectAll();
        LblTitulo->clear();
        Image1->hide();
        LblInfo->setText(QString("%1 compromisso(s) selecionado(s).").arg(listados.size()));
    });
    CriarAcao("&Retirar Seleção", [this] { lista->clearSelection(); });
    lista->addAction(QString())->setSeparator(true);
    abrir = CriarAcao("&Abrir Item", [this] { AbrirItem(); });
    concluir = CriarAcao("&Concluir", [this] { Concluir(); });
    concluirTudo = CriarAcao("Concluir &Tudo", [this] { ConcluirTudo(); });
    lista->addAction(QString())->setSeparator(true);
    remarcar = CriarAcao("Re&marcar", [this] { Remarcar(); });
}

void TnOrgFrmLembrete::keyPressEvent(QKeyEvent *evento)
{
    const bool enter = evento->key() == Qt::Key_Return || evento->key() == Qt::Key_Enter;
    // Ctrl+Enter opens an item only from the list. A plain Enter goes to QDialog, which finds no
    // default button to press.
    if (enter && evento->modifiers() & Qt::ControlModifier && lista->hasFocus())
        abrir->trigger();
    else
        QDialog::keyPressEvent(evento);
}

// ---- the list

bool TnOrgFrmLembrete::CriarListEventos()
{
    lista->clear();
    listados = CompromissosVencidos();
    for (const TnCompromisso &compromisso : listados)
        new QTreeWidgetItem(lista, {compromisso.Caption, FormatDateTime("dd/mm/yyyy hh:nn", compromisso.Finish)});
    MostrarSelecao();
    // Replaces the count of 0 that MostrarSelecao has just written.
    LblInfo->setText("Selecione um compromisso...");
    return !listados.empty();
}

/// The cursor stays where it was.
void TnOrgFrmLembrete::UpdateEventFromReminder()
{
    // It is the position that is kept, not the appointment: when row 1 of rows 0 to 2 goes, the
    // former row 2 becomes current. Past the end topLevelItem returns null, and no row is current.
    const int posicao = lista->indexOfTopLevelItem(lista->currentItem());
    CriarListEventos();
    lista->setCurrentItem(lista->topLevelItem(posicao));
    lista->setFocus();
    // Needed when no row became current: then no selection signal replaces the text that
    // CriarListEventos left.
    MostrarSelecao();
}

// Returns copies, which outlast the refilling of listados at the end of ParaCada.
std::vector<TnCompromisso> TnOrgFrmLembrete::Escolhidos() const
{
    std::vector<TnCompromisso> escolhidos;
    for (int i = 0; i < lista->topLevelItemCount(); ++i)
        if (lista->topLevelItem(i)->isSelected())
            escolhidos.push_back(listados[size_t(i)]);
    return escolhidos;
}

void TnOrgFrmLembrete::MostrarSelecao()
{
    const std::vector<TnCompromisso> escolhidos = Escolhidos();
    for (QAction *acao : {abrir, concluir, concluirTudo, remarcar})
        acao->setEnabled(!escolhidos.empty());
    Image1->setVisible(escolhidos.size() == 1);
    LblTitulo->setText(escolhidos.size() == 1 ? escolhidos[0].Caption : QString());
    if (escolhidos.size() != 1)
        return LblInfo->setText(escolhidos.empty() ? "0 compromisso(s) selecionado(s)."
                                                   : QString("%1 compromissos selecionados").arg(escolhidos.size()));
    const TDateTime inicio = escolhidos[0].Start;
    // For Tuesday, 19 March 2024, DayOfWeek is 3 and MonthOf is 3, so both tables are read at
    // index 2.
    LblInfo->setText(QString("Horário Início: %1, %2 de %3 de %4 %5")
                         .arg(DiasDaSemana[DayOfWeek(inicio) - 1], QString::number(DayOf(inicio)), Meses[MonthOf(inicio) - 1],
                              QString::number(YearOf(inicio)), FormatDateTime("hh:nn", inicio)));
}

std::optional<TnCompromisso> TnOrgFrmLembrete::AtualizarAgenda(const TnCompromisso &listado)
{
    agenda.IrPara(listado);
    // Hands on the agenda's own appointment rather than the listed copy, which may be out of date.
    const auto achado = agenda.Selecionado();
    return achado && achado->Start == listado.Start ? achado : std::nullopt;
}

/// The list is made anew afterwards, also when one of them fails.
void TnOrgFrmLembrete::ParaCada(const std::vector<TnCompromisso> &escolhidos, const std::function<void(const TnCompromisso &)> &acao)
{
    try {
        agenda.Modulo.Refresh();
        const auto progresso = escolhidos.size() > 1 ? CriarProgresso() : std::make_unique<TnFraProgresso>();
        progresso->ConfigurarProgressoTotal(0, int(escolhidos.size()));
        for (const TnCompromisso &listado : escolhidos) {
            if (const auto achado = AtualizarAgenda(listado))
                acao(*achado);
            // Those no longer found are counted too, so that the progress reaches its total.
            progresso->IncProgressoTotal();
        }
    } catch (const std::exception &) {
        // Appointments before the failing one are changed already, so the list has to show that
        // before CriarAcao reports the error.
        UpdateEventFromReminder();
        throw;
    }
    UpdateEventFromReminder();
}

// ---- what a person does

void TnOrgFrmLembrete::AbrirItem()
{
    // Goes by the current row, not the selection: of several selected rows it opens the one with
    // the cursor.
    if (const int posicao = lista->indexOfTopLevelItem(lista->currentItem()); posicao >= 0)
        ParaCada({listados[size_t(posicao)]}, [this](const TnCompromisso &achado) { agenda.EditEventUsingDialog(achado); });
}

void TnOrgFrmLembrete::Concluir()
{
    const std::vector<TnCompromisso> escolhidos = Escolhidos();
    ParaCada(escolhidos, [&](const TnCompromisso &achado) {
        // The number chosen decides, not the number found again. For a single one of a series,
        // ConcluirCompromisso asks how much of the series is meant.
        escolhidos.size() == 1 ? agenda.ConcluirCompromisso(achado) : agenda.ConcluirEvento(achado, true);
    });
}

void TnOrgFrmLembrete::ConcluirTudo()
{
    // A copy, as ParaCada takes its list by reference and refills listados. If one fails, accept
    // isn't reached and the window stays open.
    ParaCada(std::vector(listados), [this](const TnCompromisso &achado) { agenda.ConcluirEvento(achado, true); });
    accept();
}

void TnOrgFrmLembrete::Remarcar()
{
    constexpr int64_t Maior = 100'000; // of any unit, and still a date
    const QString prazo = cxComboBox->currentText().trimmed(), numero = prazo.section(' ', 0, 0);
    if (prazo.isEmpty())
        return;
    int64_t quantos = 0;
    // Other negative numbers bring an appointment forward; -1 is refused like a text that is no
    // number.
    if (!TryStrToInt(numero, quantos) || quantos == -1 || quantos > Maior || quantos < -Maior)
        return nShowMessage("Valor '" + numero + "' é inválido para remarcar compromisso(s).");
    ParaCada(Escolhidos(), [&](const TnCompromisso &achado) { RemarcarEvento(achado, quantos, prazo); });
}

void TnOrgFrmLembrete::RemarcarEvento(TnCompromisso compromisso, int64_t quantos, const QString &prazo)
{
    // The name may stand anywhere in the text: "2 horas" contains "hora", while "45" contains none
    // and means 45 minutes.
    const auto dita = std::ranges::find_if(Unidades, [&](const TnUnidade &uma) { return prazo.contains(uma.Nome, Qt::CaseInsensitive); });
    const TnUnidade &unidade = dita == std::end(Unidades) ? Unidades[0] : *dita;
    // An all-day appointment moves by whole days only, so minutes and hours are refused, and the
    // others chosen still get their turn.
    if (compromisso.AllDay && unidade.Minutos < 24 * 60)
        return nShowMessage(QString("Compromisso de dia inteiro não pode ser remarcado em %1s.").arg(unidade.Nome));
    // Counts from the appointment's own start, not from now: "1 semana" adds 1 * 10080 minutes.
    // Whole Partes are used instead of fractions of a day.
    compromisso.MoverPara(TDateTime::DePartes(compromisso.Start.Partes() + quantos * unidade.Minutos * EncodeTime(0, 1, 0).Partes()));
    agenda.Gravar(compromisso);
}

}
