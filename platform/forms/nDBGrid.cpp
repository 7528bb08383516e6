/*
 * Shows the rows of a TnClientDataSet as a table in which cells are typed, rows chosen, columns
 * arranged and the result copied or printed. Notices of the dataset set the model's row count and
 * bring the current index to its record; keys and clicks go the other way and move the dataset
 * through IrPara. The model keeps only a count, so values are read from the dataset while a cell
 * is painted. An open cell is stored by the delegate first and closed by closeEditor afterwards,
 * and the flags gravando, recusado and acompanhando tell the latter what to make of the call.
 */
#include "nDBGrid.h"
#include "nCampoNaTela.h"
#include "nCores.h"
#include "nDialogos.h"
#include "nEstilo.h"
#include "nPrograma.h"
#include "nFrmConsulta.h"
#include "npqUtil.h"
#include <QApplication>
#include <QClipboard>
#include <QContextMenuEvent>
#include <QElapsedTimer>
#include <QHeaderView>
#include <QMenu>
#include <QPainter>
#include <QPainterPath>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QStackedWidget>
#include <QStyledItemDelegate>
#include <QTabWidget>

namespace {

constexpr int Folga = 6; ///< between a cell's border and its text, as in the headers
// The strip of a tick box is 14 + 2 * 6 = 26 pixels wide, and NaCaixa takes a click anywhere on it
// as a click on the box.
constexpr int Caixa = 14, LarguraCaixa = Caixa + 2 * Folga;
constexpr int MaiorLargura = 360, MenorLargura = 40;

// The one test of what becomes a column: both switches must be on, and a blob is left out whatever
// they say.
bool EhVisivel(const TField &campo) { return campo.Visible && campo.Definicao.Visible && campo.DataType != ftBlob; }

/// Shown as a check mark.
bool EhSimNao(const TField &campo)
{
    const auto &valores = campo.Definicao.NomesValores;
    // Besides booleans, a field with two named values counts when they are "Sim" for 1 and "Não"
    // for 0, in either order. "Sim" for another value, or a third name, makes it an ordinary text.
    return campo.DataType == ftBoolean
        || (valores.size() == 2 && std::ranges::all_of(valores, [](const auto &v) {
                return v.second == (v.first == "Sim" ? u"1" : u"0") && (v.first == "Sim" || v.first == "Não");
            }));
}

Qt::Alignment Alinhamento(const TField &campo)
{
    if (EhSimNao(campo))
        return Qt::AlignCenter;
    // The range relies on the order of the field types. A number with named values shows their
    // names, so it stands to the left like a text.
    const bool numero = campo.DataType >= ftSmallint && campo.DataType <= ftFloat && campo.Definicao.NomesValores.empty();
    return Qt::AlignVCenter | (numero || campo.Definicao.Styles == "direita" ? Qt::AlignRight : Qt::AlignLeft);
}

bool VariasLinhas(const QWidget &editor)
{
    // A compound editor hands the focus to an inner control, and that one tells whether Enter
    // belongs to the text.
    const QWidget *dentro = editor.focusProxy() ? editor.focusProxy() : &editor;
    return qobject_cast<const QTextEdit *>(dentro) || qobject_cast<const QPlainTextEdit *>(dentro);
}

void DesenharVisto(QPainter &pintor, const QRectF &onde, const QColor &cor)
{
    // The points are fractions of the rectangle: in a box of 14 pixels at the origin the stroke
    // goes from (2.8, 7.28) over (5.88, 10.36) to (11.48, 3.78).
    QPainterPath visto(onde.topLeft() + QPointF(onde.width() * 0.2, onde.height() * 0.52));
    visto.lineTo(onde.topLeft() + QPointF(onde.width() * 0.42, onde.height() * 0.74));
    visto.lineTo(onde.topLeft() + QPointF(onde.width() * 0.82, onde.height() * 0.27));
    // The painter goes on to other cells, which must not inherit the smoothing.
    pintor.save();
    pintor.setRenderHint(QPainter::Antialiasing);
    pintor.strokePath(visto, QPen(cor, 1.8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    pintor.restore();
}

}

// ---- what the view asks for

class TnDBGrid::TnModelo : public QAbstractTableModel {
public:
    explicit TnModelo(TnDBGrid &grid) : QAbstractTableModel(&grid), grid(grid) {}

    int rowCount(const QModelIndex &pai = {}) const override { return pai.isValid() ? 0 : linhas; }
    int columnCount(const QModelIndex &pai = {}) const override { return pai.isValid() ? 0 : int(grid.colunas.Campos.size()); }

    QVariant data(const QModelIndex &celula, int papel) const override
    {
        if (papel != Qt::DisplayRole)
            return {};
        QString texto;
        // The field has the text of this row only while NaLinha runs the callback, so it is copied
        // out in there. TnDesenho paints without coming here.
        grid.NaLinha(celula.row(), [&] { texto = grid.colunas[celula.column()].Text(); });
        return texto;
    }
    QVariant headerData(int posicao, Qt::Orientation sentido, int papel) const override
    {
        if (sentido == Qt::Vertical || posicao >= columnCount())
            return {};
        const TField &campo = grid.colunas[posicao];
        // The arrow is part of the text: the style would draw its own over it.
        const QString ordem = &campo != grid.ordenado ? QString() : grid.decrescente ? " ▾" : " ▴";
        return papel == Qt::DisplayRole      ? QVariant(campo.Caption() + ordem)
            : papel == Qt::ToolTipRole       ? QVariant(campo.Definicao.Hint)
            : papel == Qt::TextAlignmentRole ? QVariant(Alinhamento(campo))
                                             : QVariant();
    }
    Qt::ItemFlags flags(const QModelIndex &celula) const override
    {
        const Qt::ItemFlags sempre = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
        // The view refuses to open a cell without ItemIsEditable. AbrirCelula relies on that, as
        // it calls edit() without asking PodeAlterar itself.
        return celula.isValid() && grid.PodeAlterar(grid.colunas[celula.column()]) ? sempre | Qt::ItemIsEditable : sempre;
    }

    /// Only the count matters: the view remembers nothing else of a row.
    void SetLinhas(int total)
    {
        // Rows come and go at the end, wherever the dataset has changed: from 10 to 7, rows 7 to 9
        // are removed. An equal count signals nothing, so the caller has to repaint.
        if (total > linhas) {
            beginInsertRows({}, linhas, total - 1);
            linhas = total;
            endInsertRows();
        } else if (total < linhas) {
            beginRemoveRows({}, total, linhas - 1);
            linhas = total;
            endRemoveRows();
        }
    }
    void Refazer(std::vector<TField *> campos)
    {
        beginResetModel();
        // Campos must change between the two calls, because columnCount reads it directly. The
        // reset also loses the current index, which AcompanharRegistro sets again afterwards.
        grid.colunas.Campos = std::move(campos);
        endResetModel();
    }

private:
    TnDBGrid &grid;
    int linhas = 0;
};

class TnDBGrid::TnDesenho : public QStyledItemDelegate {
public:
    explicit TnDesenho(TnDBGrid &grid) : QStyledItemDelegate(&grid), grid(grid) {}

    void paint(QPainter *pintor, const QStyleOptionViewItem &opcao, const QModelIndex &celula) const override
    {
        const TnAspecto aspecto = AspectoDe(celula);
        const QWidget *foco = QApplication::focusWidget(); // a search box beside the grid works on its rows too
        const bool comFoco = foco && grid.parentWidget() && grid.parentWidget()->isAncestorOf(foco);
        // Without the keys a current row is marked only where MarcarSemTeclas asks for it, and
        // then in the weaker colours.
        const bool atual = celula.row() == grid.currentIndex().row() && (comFoco || grid.MarcarSemTeclas),
                   primeira = grid.colunas.Vizinha(celula.column(), -1) < 0;
        QRect onde = opcao.rect;
        // The background goes first, as the bar, the box, the value and the frame are drawn over
        // it.
        pintor->fillRect(onde, Fundo(celula.row(), aspecto.Celula, atual, comFoco));
        if (atual && primeira)
            pintor->fillRect(QRect(onde.topLeft(), QSize(3, onde.height())), comFoco ? Estilo::Destaque : Estilo::TextoFraco);
        if (primeira && grid.caixas)
            onde.setLeft(DesenharCaixa(*pintor, onde, grid.Escolhida(celula.row())));
        DesenharValor(*pintor, onde, grid.colunas[celula.column()], aspecto);
        // Where nothing is typed, the first column gets no frame: there the mark of the row is
        // enough.
        if (atual && comFoco && celula.column() == grid.currentIndex().column() && (grid.Editores.PodeAlterar || !primeira)) {
            pintor->setPen(Estilo::Destaque);
            pintor->drawRect(opcao.rect.adjusted(0, 0, -1, -1));
        }
    }

    QWidget *createEditor(QWidget *pai, const QStyleOptionViewItem &, const QModelIndex &celula) const override
    {
        QWidget *editor = nullptr;
        // When Criar throws, Tentar reports it and editor stays null, so that no cell opens.
        grid.Tentar([&] { editor = grid.Editores.Criar(grid.colunas[celula.column()], pai); });
        // The view filters the editor itself, but the keys of a compound one arrive at its inner
        // control. closeEditor takes this filter off again.
        if (editor && editor->focusProxy())
            editor->focusProxy()->installEventFilter(const_cast<TnDesenho *>(this));
        return editor;
    }
    // The base class would ask the model for Qt::EditRole, get nothing, and could blank what Criar
    // has put into the editor.
    void setEditorData(QWidget *, const QModelIndex &) const override {}
    void setModelData(QWidget *editor, QAbstractItemModel *, const QModelIndex &celula) const override
    {
        if (grid.gravando)
            return; // the message of a refusal takes the focus away, and that would store again
        grid.gravando = true;
        // A refusal can't stop the closing that follows, so it is only remembered here;
        // closeEditor reads and clears it, and leaves the cell open.
        grid.recusado = !grid.Tentar([&] { grid.Editores.Gravar(grid.colunas[celula.column()], *editor); });
        grid.gravando = false;
    }
    void updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &opcao, const QModelIndex &) const override
    {
        editor->setGeometry(opcao.rect);
    }
    // The first taker wins: Tecla, then Desistir for Esc, then Enter, and Qt's own handling last.
    // The object is first traced up to the child of the viewport, since that is the widget that
    // the view knows as the editor.
    bool eventFilter(QObject *objeto, QEvent *evento) override
    {
        // Enter, Tab and Esc reach the inner control of a compound editor.
        while (objeto->parent() && objeto->parent() != grid.viewport())
            objeto = objeto->parent();
        if (static_cast<QWidget *>(objeto)->isHidden()) // it is being taken away
            return false;
        if ((evento->type() == QEvent::KeyPress || evento->type() == QEvent::KeyRelease) && grid.Editores.Tecla
            && grid.Editores.Tecla(*static_cast<QKeyEvent *>(evento)))
            return true;
        if (evento->type() == QEvent::KeyPress && static_cast<QKeyEvent *>(evento)->key() == Qt::Key_Escape && grid.Editores.Desistir
            && grid.Editores.Desistir(*static_cast<QWidget *>(objeto)))
            return true;
        // As with Tab, and not later, as Qt would: the next key may be for the next cell.
        if (evento->type() == QEvent::KeyPress && !VariasLinhas(*static_cast<QWidget *>(objeto)))
            if (const int tecla = static_cast<QKeyEvent *>(evento)->key(); tecla == Qt::Key_Return || tecla == Qt::Key_Enter) {
                // Storing comes before closing, because setModelData sets recusado and closeEditor
                // depends on it. The hint SubmitModelCache then leads to the next column. An
                // editor of several lines keeps Enter for its text.
                Q_EMIT commitData(static_cast<QWidget *>(objeto));
                Q_EMIT closeEditor(static_cast<QWidget *>(objeto), SubmitModelCache);
                return true;
            }
        // A window that the editor has opened, such as a search, comes back to it, and so does the menu bar.
        if (evento->type() == QEvent::FocusOut) {
            const QWidget *janela = QApplication::activeModalWidget();
            // On lost focus the base class would store and close; returning false passes the event
            // on and leaves the cell open. A modal window that holds the grid itself is no reason
            // for that.
            if ((janela && !janela->isAncestorOf(&grid)) || static_cast<QFocusEvent *>(evento)->reason() == Qt::MenuBarFocusReason)
                return false;
        }
        return QStyledItemDelegate::eventFilter(objeto, evento);
    }

private:
    /// How a cell looks on its row.
    struct TnAspecto {
        TnEstiloCelula Celula;
        QString Texto;
        bool Inativa = false, Marcada = false;
    };

    TnAspecto AspectoDe(const QModelIndex &celula) const
    {
        const TField &campo = grid.colunas[celula.column()];
        TnAspecto aspecto;
        // Whatever depends on the row is gathered in this one visit, so that the painting
        // afterwards doesn't need the dataset to stand there.
        grid.NaLinha(celula.row(), [&] {
            if (const TField *data = grid.dados->FindField(grid.Inativo.Campo))
                aspecto.Inativa = grid.Inativo(*data);
            // The handler sees the dataset on the row that is painted, and fills in the style
            // through the reference.
            if (grid.OnDrawColumnCell)
                grid.OnDrawColumnCell(campo, aspecto.Celula);
            if (EhSimNao(campo))
                aspecto.Marcada = campo.AsBoolean();
            else
                aspecto.Texto = campo.Text();
        });
        return aspecto;
    }

    QColor Fundo(int linha, const TnEstiloCelula &estilo, bool atual, bool comFoco) const
    {
        // The first match wins: the current row hides the choice, the choice hides the colour from
        // OnDrawColumnCell, and that one hides the stripes. A negative Fundo means that no colour
        // was given.
        return atual && comFoco              ? Estilo::LinhaAtual
            : atual || grid.Escolhida(linha) ? Estilo::LinhaEscolhida
            : estilo.Fundo >= 0              ? CorDoNumero(estilo.Fundo)
            : linha % 2                      ? Estilo::Faixa
                                             : Estilo::Papel;
    }

    /// The box that ticks a row. Answers where it ends.
    static int DesenharCaixa(QPainter &pintor, const QRect &onde, bool escolhida)
    {
        const QRect caixa(onde.left() + Folga, onde.center().y() - Caixa / 2, Caixa, Caixa);
        pintor.fillRect(caixa, escolhida ? Estilo::Destaque : Estilo::Papel);
        pintor.setPen(escolhida ? Estilo::Destaque : Estilo::TextoFraco);
        // With a thin pen drawRect covers one pixel more to the right and below than its
        // rectangle, so the frame is drawn one smaller.
        pintor.drawRect(caixa.adjusted(0, 0, -1, -1));
        if (escolhida)
            DesenharVisto(pintor, caixa, Estilo::Papel);
        // In a cell that begins at 0 the box covers 6 to 19, and 19 is the answer; DesenharValor
        // adds its own Folga, so the text begins at 25.
        return caixa.right();
    }

    void DesenharValor(QPainter &pintor, const QRect &onde, const TField &campo, const TnAspecto &aspecto) const
    {
        // The colour of an inactive row wins over the one from OnDrawColumnCell, where a negative
        // number means none.
        const QColor cor = aspecto.Inativa ? Estilo::Erro : aspecto.Celula.Texto >= 0 ? CorDoNumero(aspecto.Celula.Texto) : Estilo::Texto;
        if (EhSimNao(campo)) {
            const QRect caixa(onde.center().x() - Caixa / 2, onde.center().y() - Caixa / 2, Caixa, Caixa);
            if (grid.Editores.PodeAlterar && !campo.ReadOnly && campo.Definicao.Enabled) { // or nothing would show that it can be marked
                pintor.setPen(Estilo::TextoFraco);
                pintor.drawRect(caixa.adjusted(0, 0, -1, -1));
            }
            if (aspecto.Marcada)
                DesenharVisto(pintor, caixa, cor);
            return;
        }
        if (aspecto.Texto.isEmpty())
            return;
        QString texto = aspecto.Texto;
        // A row has room for one line only: "Rua A\nCasa 2" is shown as "Rua A…".
        if (const qsizetype quebra = texto.indexOf(u'\n'); quebra >= 0)
            texto = texto.left(quebra).trimmed() + u'…';
        QFont letra = grid.font();
        letra.setBold(aspecto.Celula.Negrito);
        // The font must be set before the text is cut, as the painter's metrics follow it and bold
        // letters are wider.
        pintor.setFont(letra);
        pintor.setPen(cor);
        const QRect dentro = onde.adjusted(Folga, 0, -Folga, 0);
        pintor.drawText(dentro, int(Alinhamento(campo)) | Qt::TextSingleLine,
                        pintor.fontMetrics().elidedText(texto, Qt::ElideRight, dentro.width()));
    }

    TnDBGrid &grid;
};

// ---- creation

TnDBGrid::TnDBGrid(QWidget *pai) : QTableView(pai), modelo(new TnModelo(*this)), colunas(*this)
{
    setModel(modelo);
    setItemDelegate(new TnDesenho(*this));
    // Chosen rows are kept as bookmarks in escolhidas, not by the view, whose selection goes by
    // row number and would miss its rows after a sort.
    setSelectionMode(NoSelection);
    // Editar passes this trigger along with a typed key, and edit() refuses a trigger that isn't
    // enabled here.
    setEditTriggers(AnyKeyPressed);
    setTabKeyNavigation(false);
    setShowGrid(false);
    setWordWrap(false);
    setCornerButtonEnabled(false);
    setHorizontalScrollMode(ScrollPerPixel);
    verticalHeader()->hide();
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    verticalHeader()->setMinimumSectionSize(1);
    verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 10);
    QHeaderView *titulos = horizontalHeader();
    titulos->setSectionsMovable(true);
    titulos->setSectionsClickable(true);
    titulos->setHighlightSections(false);
    titulos->setMinimumSectionSize(MenorLargura);
    for (const auto sinal : {&QHeaderView::sectionPressed, &QHeaderView::sectionEntered}) // the view would go to the column's first row
        disconnect(titulos, sinal, this, nullptr);
    connect(titulos, &QHeaderView::sectionClicked, this, [this](int coluna) {
        // It must be read before FecharCelula ends the editing. Ordenar then keeps the cursor on
        // the row that was being corrected.
        const bool corrige = state() == EditingState; // it isn't only looked at
        if (!FecharCelula())
            return;
        TField &campo = colunas[coluna];
        if (!PodeOrdenar || !(QGuiApplication::keyboardModifiers() & Qt::ControlModifier) || dados->IndexFieldNames().isEmpty())
            return Ordenar(campo, corrige);
        // With Ctrl the column orders the rows that the present order leaves equal.
        Tentar([&] {
            // With "CIDADE CI" in force, Ctrl and a click on the text field NOME give "CIDADE
            // CI;NOME CI".
            dados->SetIndexFieldNames(dados->IndexFieldNames() + ';' + campo.FieldName + (campo.DataType == ftString ? " CI" : ""));
        });
    });
    colunas.AoMover = [this] {
        if (OnColumnMoved)
            OnColumnMoved();
    };
    // The timer has an interval of 0, so it fires whenever the event loop has nothing else to do,
    // until CarregarMais stops it.
    connect(&carga, &QTimer::timeout, this, [this] { CarregarMais(); });
}

TnDBGrid::~TnDBGrid()
{
    // Besides ending the observation, this stores the column arrangement, as Refazer calls
    // Guardar.
    SetDataSet(nullptr);
    delete itemDelegate(); // an open editor goes later, and would still tell it
}

void TnDBGrid::SetDataSet(TnClientDataSet *dataSet, const QString &nome)
{
    if (dados) {
        dados->DeixarDeObservar(this);
        carga.stop();
        modelo->SetLinhas(0);
        // The columns go while colunas.Nome is still that of the old dataset, or its arrangement
        // would be stored under the new name.
        colunas.Refazer([this] { modelo->Refazer({}); });
        escolhidas.clear();
    }
    dados = dataSet;
    colunas.Nome = nome;
    if (!dados)
        return;
    dados->Observar(this);
    // The far end of a date means that there is none, also on paper and in what is copied.
    if (TField *data = Inativo.Tipo == 1 ? dados->FindField(Inativo.Campo) : nullptr; data && !data->OnGetText)
        data->OnGetText = [](TField &campo, QString &texto, bool display) {
            if (display && campo.AsDateTime() == DataFinalAberta())
                texto.clear();
        };
    ConfigurarGridFields();
    // Rows that were there before the observation began have sent this grid no notice. The call
    // also starts the fetching of the others.
    DadosMudaram(*dados);
}

// Runs something that may throw, and answers whether it went through, so that callers can stop
// where it didn't. Only a std::exception is caught and reported, to AoFalhar if there is one.
bool TnDBGrid::Tentar(const std::function<void()> &acao)
{
    try {
        acao();
        return true;
    } catch (const std::exception &erro) {
        if (AoFalhar)
            AoFalhar(erro);
        else
            nShowException(erro);
    }
    return false;
}

// ---- rows

int TnDBGrid::Linhas() const { return modelo->rowCount(); }

/// A new row stands below the others until it is posted.
bool TnDBGrid::Inserindo(int linha) const { return dados->State() == dsInsert && linha == dados->RecordCount(); }

void TnDBGrid::NaLinha(int linha, const std::function<void()> &leitura) const
{
    // The dataset already stands on the new row, which has no position among the records yet, so
    // its fields are read as they are. With five records it is row 5.
    if (Inserindo(linha))
        leitura();
    else
        dados->NaPosicao(linha, leitura);
}

TnClientDataSet::TBookmark TnDBGrid::Marca(int linha) const
{
    // A bookmark stays with its record when sorting or posting changes the row numbers. Nenhuma is
    // the answer if the callback isn't run.
    TnClientDataSet::TBookmark marca = TnTabelaMem::Nenhuma;
    dados->NaPosicao(linha, [&] { marca = dados->GetBookmark(); });
    return marca;
}

// RecNo counts from 1 and rows from 0: record 3 is row 2, and a RecNo of 0 gives -1, no row at
// all.
int TnDBGrid::LinhaAtual() const { return dados->State() == dsInsert ? dados->RecordCount() : dados->RecNo() - 1; }

bool TnDBGrid::IrPara(int linha)
{
    // An open cell blocks the move, so callers close it with FecharCelula first. Staying on the
    // current row counts as success.
    if (!dados || !dados->Active() || dados->ControlsDisabled() || state() == EditingState || linha < 0 || linha >= Linhas())
        return false;
    // Posting the row that is left may move rows: the target is the row that the person saw.
    return linha == LinhaAtual() || Tentar([&] { dados->GotoBookmark(Marca(linha)); });
}

void TnDBGrid::DadosMudaram(TnClientDataSet &)
{
    // The columns come first, as the steps below look up fields by column.
    if (CamposVisiveis() != colunas.Campos)
        ConfigurarGridFields();
    // An open cell goes with its row. The keys stay with the rows, not with what comes after them in the form.
    const bool comFoco = isAncestorOf(QApplication::focusWidget());
    // While a row is being inserted it counts as one more: five records make six rows.
    modelo->SetLinhas(dados->RecordCount() + (dados->State() == dsInsert));
    if (comFoco && !isAncestorOf(QApplication::focusWidget()))
        setFocus();
    if (semConteudo && Linhas() > 0)
        AjustarLarguras(); // the first rows tell how wide the columns have to be
    AlargarValores();
    AcompanharRegistro();
    MostrarOrdem();
    // When the count is the same the model signals nothing, and changed values would stay unseen
    // without this.
    viewport()->update();
    // After a failure the fetching isn't started again by the next notice, or the same message
    // would come up over and over. LinhasPerdidas allows it again.
    if (dados->Active() && !carga.isActive() && !cargaFalhou)
        carga.start(0);
}

void TnDBGrid::LinhasPerdidas(TnClientDataSet &)
{
    // The bookmarks belonged to the rows that are gone, so neither the choice nor the anchor can
    // outlive them.
    escolhidas.clear();
    ancora = TnTabelaMem::Nenhuma;
    cargaFalhou = false;
    // AlargarValores will then measure a sample of the new rows, not just the current one.
    lidasDeNovo = true;
}

void TnDBGrid::RegistroMudou(TnClientDataSet &) { AcompanharRegistro(); }

// Beginning or leaving an insertion changes the number of rows, so a change of state is treated
// like a change of data.
void TnDBGrid::EstadoMudou(TnClientDataSet &dataSet) { DadosMudaram(dataSet); }

void TnDBGrid::AcompanharRegistro()
{
    const int linha = LinhaAtual();
    if (linha == currentIndex().row())
        return;
    // The cursor keeps its column when the row changes. Without a current cell it begins in the
    // first column in sight.
    const int coluna = currentIndex().isValid() ? currentIndex().column() : colunas.Vizinha(-1, 1);
    // Changing the current index makes the view close an open cell; the flag tells closeEditor not
    // to advance from there. The earlier value is put back, so that nested calls don't clear it
    // too soon.
    const bool antes = std::exchange(acompanhando, true);
    // Row -1 makes an invalid index, so an empty dataset has no current cell.
    selectionModel()->setCurrentIndex(modelo->index(linha, std::max(coluna, 0)), QItemSelectionModel::NoUpdate);
    acompanhando = antes;
    viewport()->update();
}

void TnDBGrid::CarregarMais()
{
    // A few milliseconds at a time: keys and clicks come in between.
    if (dados->ControlsDisabled())
        return;
    QElapsedTimer tempo;
    tempo.start();
    bool restam = true;
    std::exception_ptr falha;
    dados->DisableControls(); // one notice for all packets
    try {
        while (restam && tempo.elapsed() < 8)
            restam = dados->GetNextPacket();
    } catch (...) {
        // The exception waits until EnableControls has run, because the dataset would otherwise
        // stay silent. Only then is it thrown again inside Tentar, which reports it.
        falha = std::current_exception();
    }
    dados->EnableControls();
    cargaFalhou = falha != nullptr;
    // Stopping comes after EnableControls: its notice leads to DadosMudaram, which would start a
    // timer at rest again, and the fetching would never end.
    if (falha || !restam)
        carga.stop();
    if (falha)
        Tentar([&] { std::rethrow_exception(falha); });
}

// ---- columns

std::vector<TField *> TnDBGrid::CamposVisiveis() const
{
    // A describing field is sorted by the index of its code. With the code at 2 and the
    // description at 7 both have the key 2, and the stable sort keeps them in that order, before
    // the field at 3.
    std::vector<TField *> visiveis;
    for (int i = 0; i < dados->FieldCount(); ++i)
        if (TField &campo = dados->Fields(i); EhVisivel(campo))
            visiveis.push_back(&campo);
    // A description stands behind its code, or in its place.
    std::ranges::stable_sort(visiveis, {}, [](const TField *campo) { return (campo->Descreve ? campo->Descreve : campo)->Index(); });
    return visiveis;
}

void TnDBGrid::CampoConfigurado(TnClientDataSet &, TField &campo)
{
    // The columns are built again only when the field enters or leaves them, since that costs the
    // current index and a new measuring.
    if (EhVisivel(campo) != (colunas.Posicao(&campo) >= 0))
        ConfigurarGridFields();
    else
        horizontalHeader()->viewport()->update(); // it may have another caption
}

void TnDBGrid::ConfigurarGridFields()
{
    // Refazer empties the natural widths and resets the model, so the widths, the current cell and
    // the arrow of the order have to be set again, in this sequence.
    colunas.Refazer([this] { modelo->Refazer(CamposVisiveis()); });
    AjustarLarguras();
    AcompanharRegistro();
    MostrarOrdem();
}

QFontMetrics TnDBGrid::Letra() const
{
    QFont letra = font();
    letra.setBold(OnDrawColumnCell != nullptr); // it may make any row bold
    return QFontMetrics(letra);
}

int TnDBGrid::LarguraNatural(const TField &campo) const
{
    const QFontMetrics medida = Letra();
    // Room for the arrow is reserved from the start, so that ordering by the column doesn't cut
    // its caption.
    int largura = horizontalHeader()->fontMetrics().horizontalAdvance(campo.Caption() + " ▾");
    if (EhSimNao(campo))
        return largura + 2 * Folga;
    // Without rows the field's size has to do: 100 characters count as 40, and an unknown size
    // counts as 10.
    if (Linhas() == 0)
        largura = std::max(largura, medida.averageCharWidth() * (campo.Size > 0 ? std::min(campo.Size, 40) : 10));
    if (campo.DataType == ftDate && campo.Definicao.TipoData.isEmpty()) // the first row may have none yet
        largura = std::max(largura, medida.horizontalAdvance("00/00/0000"));
    if (Editores.PodeAlterar) { // what can be typed or chosen needs room too
        constexpr int Botao = 24;
        largura = std::max(largura, medida.averageCharWidth() * std::max(campo.Definicao.DisplayWidth, 10));
        for (const auto &opcao : campo.Definicao.NomesValores)
            largura = std::max(largura, medida.horizontalAdvance(opcao.first) + Botao);
        if (campo.DataType == ftDate && PodeAlterar(campo))
            largura = std::max(largura, medida.horizontalAdvance("00/00/0000") + Botao + 6);
    }
    // Only the first 60 rows and the last one are measured. A longer text in between is cut with
    // an ellipsis when it is painted.
    constexpr int Amostra = 60;
    const int linhas = Linhas();
    const auto medir = [&](int linha) { NaLinha(linha, [&] { largura = std::max(largura, medida.horizontalAdvance(campo.Text())); }); };
    for (int linha = 0; linha < std::min(linhas, Amostra); ++linha)
        medir(linha);
    if (linhas > Amostra)
        medir(linhas - 1); // totals stand there
    // A text of 90 pixels gives 90 + 12 + 2 = 104; one of 500 is held at 360, and a very short one
    // gets 40.
    return std::clamp(largura + 2 * Folga + 2, MenorLargura, MaiorLargura);
}

void TnDBGrid::AjustarLarguras()
{
    if (colunas.Campos.empty())
        return;
    // Widths found without rows are provisional: DadosMudaram measures again when the first ones
    // arrive.
    semConteudo = Linhas() == 0;
    colunas.Naturais.clear();
    for (const TField *campo : colunas.Campos)
        colunas.Naturais.push_back(LarguraNatural(*campo));
    // The box ends 20 pixels into the cell, one Folga plus its own 14; the Folga between it and
    // the text is in the natural width already.
    if (caixas)
        colunas.Naturais[size_t(colunas.Vizinha(-1, 1))] += LarguraCaixa - Folga;
    colunas.Repartir();
}

/// An amount that is cut short can't be read: its column grows with the rows that are read anew, then with the current one.
void TnDBGrid::AlargarValores()
{
    // The sizes differ while the columns have been exchanged but not measured yet.
    if (!dados->Active() || colunas.Naturais.size() != colunas.Campos.size())
        return;
    // Without rows the flag isn't touched, so the full measuring waits until there is something to
    // measure.
    const bool todas = Linhas() > 0 && std::exchange(lidasDeNovo, false);
    bool cresceu = false;
    for (int i = 0; i < int(colunas.Campos.size()); ++i)
        if (const TField &campo = colunas[i]; campo.DataType <= ftFloat)
            if (const int largura = todas ? LarguraNatural(campo) : Letra().horizontalAdvance(campo.Text()) + 2 * Folga + 2;
                largura > colunas.Naturais[size_t(i)]) {
                // Widths only grow here, so the columns don't jump back and forth as the cursor
                // moves through the rows.
                colunas.Naturais[size_t(i)] = largura;
                cresceu = true;
            }
    if (cresceu)
        colunas.Repartir();
}

void TnDBGrid::SetAutoSize(bool sim)
{
    colunas.AutoSize = sim;
    colunas.Repartir();
}

void TnDBGrid::SetAutoSizeField(const QString &campo)
{
    colunas.Elastica = campo;
    colunas.Repartir();
}

void TnDBGrid::VoltarInicial()
{
    colunas.Esquecer();
    ConfigurarGridFields();
}

TField *TnDBGrid::SelectedField() const
{
    const int coluna = currentIndex().column();
    return coluna < 0 ? nullptr : &colunas[coluna];
}

// A field that isn't shown has position -1, and IrParaColuna leaves the cursor where it is.
void TnDBGrid::SetSelectedField(const TField &campo) { IrParaColuna(colunas.Posicao(&campo)); }

// OnColExit refuses by throwing: Tentar reports that, and the false answer keeps the cursor in the
// column.
bool TnDBGrid::SairDaColuna()
{
    TField *campo = SelectedField();
    return !campo || !OnColExit || Tentar([&] { OnColExit(*campo); });
}

void TnDBGrid::IrParaColuna(int coluna)
{
    if (coluna < 0 || coluna == currentIndex().column() || !SairDaColuna())
        return;
    // The dataset knows nothing of columns, so here the current index is set directly, while a
    // change of row goes through the dataset first.
    selectionModel()->setCurrentIndex(modelo->index(currentIndex().row(), coluna), QItemSelectionModel::NoUpdate);
    viewport()->update();
}

void TnDBGrid::MoverColuna(int passo)
{
    QHeaderView *titulos = horizontalHeader();
    // The neighbour is the next column in sight, so hidden ones are jumped over: with A, a hidden
    // B and C, moving A to the right gives B, C, A. The header's signal marks the arrangement as
    // changed.
    if (const int vizinha = colunas.Vizinha(currentIndex().column(), passo); vizinha >= 0)
        titulos->moveSection(titulos->visualIndex(currentIndex().column()), titulos->visualIndex(vizinha));
    scrollTo(currentIndex());
}

void TnDBGrid::MostrarColuna(int coluna, bool sim)
{
    // The cursor goes to the right when its column is hidden, and to the left only from the last
    // one in sight.
    const int vizinha = colunas.Vizinha(coluna, 1) >= 0 ? colunas.Vizinha(coluna, 1) : colunas.Vizinha(coluna, -1);
    if (!sim && vizinha < 0)
        return; // the last one stays
    // The cursor leaves while the column is still shown, since keys would otherwise act on a cell
    // that nobody sees.
    if (!sim && coluna == currentIndex().column())
        IrParaColuna(vizinha);
    colunas.Mostrar(coluna, sim);
}

void TnDBGrid::Ordenar(TField &campo, bool corrige)
{
    if (!PodeOrdenar || !dados->Active())
        return;
    const QString crescente = campo.FieldName + (campo.DataType == ftString ? " CI" : QString());
    const bool noTopo = !corrige && !dados->Editando() && LinhaAtual() <= 0; // there the cursor stays; else it stays on its row
    Tentar([&] {
        // On the text field NOME the first click gives "NOME CI", the second "NOME CI DESC", and
        // the third "NOME CI" again. Coming from another field it begins ascending.
        dados->SetIndexFieldNames(dados->IndexFieldNames() == crescente ? crescente + " DESC" : crescente);
        if (noTopo)
            dados->First();
    });
}

void TnDBGrid::MostrarOrdem()
{
    // Only the first field of the order gets the arrow: "NOME CI DESC;CIDADE" marks NOME as
    // descending. Spaces separate the name from its options.
    const QStringList primeira = dados->IndexFieldNames().section(u';', 0, 0).split(u' ', Qt::SkipEmptyParts);
    const TField *campo = dados->FindField(primeira.value(0));
    const bool desce = primeira.contains(u"DESC", Qt::CaseInsensitive);
    // This runs with the dataset's notices, and most of the time the order is the same as before.
    if (campo == ordenado && desce == decrescente)
        return;
    ordenado = campo;
    decrescente = desce;
    horizontalHeader()->viewport()->update();
}

// ---- chosen rows

void TnDBGrid::SetMultiSelecao(bool sim)
{
    caixas = sim;
    escolhidas.clear();
    // The first column needs more room with boxes than without them, so the widths are measured
    // anew.
    AjustarLarguras();
}

// The test for an empty set comes first because painting asks this for its cells, and each
// bookmark means a visit to the dataset.
bool TnDBGrid::Escolhida(int linha) const { return !escolhidas.empty() && escolhidas.contains(Marca(linha)); }

void TnDBGrid::Alternar(int linha)
{
    const auto marca = Marca(linha);
    // erase answers how many it took out; 0 means that the row wasn't chosen, and so it is now.
    if (!escolhidas.erase(marca))
        escolhidas.insert(marca);
    // A later click with Shift extends from the row that was toggled last.
    ancora = marca;
    viewport()->update();
}

/// Chooses the rows from the anchor to this one.
void TnDBGrid::Estender(int linha)
{
    // If the anchor is no longer among the rows, the range shrinks to this row alone.
    int de = linha;
    for (int i = 0; i < Linhas(); ++i)
        if (Marca(i) == ancora)
            de = i;
    // Without boxes the new range replaces the old one: from anchor 2 to row 5 and back to 4
    // leaves 2 to 4. With boxes it is added to the ticked rows.
    if (!caixas)
        escolhidas.clear();
    for (int i = std::min(de, linha); i <= std::max(de, linha); ++i)
        escolhidas.insert(Marca(i));
    viewport()->update();
}

void TnDBGrid::SelecionarTodos()
{
    // If the fetching fails it is reported, and the rows that did arrive are chosen all the same.
    Tentar([&] { dados->FetchAll(); });
    // RecordCount leaves out a new row that isn't posted, which has no record to mark yet.
    for (int i = 0; i < dados->RecordCount(); ++i)
        escolhidas.insert(Marca(i));
    viewport()->update();
}

std::vector<TnClientDataSet::TBookmark> TnDBGrid::Selecionados() const
{
    std::vector<TnClientDataSet::TBookmark> marcas;
    // Without a choice the current record is meant. An empty dataset gives an empty list, so
    // callers must be ready for one.
    if (escolhidas.empty()) {
        if (dados->RecNo() > 0)
            marcas.push_back(dados->GetBookmark());
        return marcas;
    }
    // Marks are taken out of this copy as their rows are met, which gives them the order of the
    // rows. What is left matches no present row, and is added at the end only where there are
    // boxes.
    auto restam = escolhidas;
    for (int i = 0; i < dados->RecordCount(); ++i)
        if (const auto marca = Marca(i); restam.erase(marca))
            marcas.push_back(marca);
    if (caixas)
        marcas.insert(marcas.end(), restam.begin(), restam.end());
    return marcas;
}

QString TnDBGrid::Texto() const
{
    QStringList linhas;
    for (int i = 0; i < dados->RecordCount(); ++i) {
        // Without a choice only the current row is copied, otherwise the chosen ones in the order
        // of the rows.
        if (escolhidas.empty() ? i != LinhaAtual() : !Escolhida(i))
            continue;
        QStringList celulas;
        NaLinha(i, [&] {
            // The columns are taken as they stand on the screen, without the hidden ones.
            // simplified() turns tabs and line breaks within a value into spaces, which would
            // otherwise split cells and rows where the text is pasted.
            for (int coluna = colunas.Vizinha(-1, 1); coluna >= 0; coluna = colunas.Vizinha(coluna, 1))
                celulas << colunas[coluna].Text().simplified();
        });
        linhas << celulas.join(u'\t');
    }
    return linhas.join(u'\n');
}

// ---- editing

bool TnDBGrid::PodeAlterar(const TField &campo) const { return Editores.PodeAlterar && Editores.PodeAlterar(campo); }

// Opens the cell, or turns a tick over on the spot, which needs no editor. The key that began it
// is handed to the view, which passes it on to the editor, so that the first character typed isn't
// lost.
void TnDBGrid::Editar(const QModelIndex &celula, QEvent *tecla)
{
    if (!celula.isValid() || state() == EditingState || !PodeAlterar(colunas[celula.column()]))
        return;
    TField &campo = colunas[celula.column()];
    if (EhSimNao(campo)) {
        if (!tecla) // a letter that slips into a list of ticks must not choose a row
            Tentar([&] {
                // The dataset must be in edit state before the field takes a value; a refusal by
                // either is reported by Tentar.
                dados->Edit();
                campo = campo.AsBoolean() ? "0" : "1";
            });
    } else
        edit(celula, tecla ? AnyKeyPressed : AllEditTriggers, tecla);
}

void TnDBGrid::AbrirCelula()
{
    if (SelectedField() && !EhSimNao(*SelectedField()))
        edit(currentIndex());
}

// Closes the cell without storing it. The hint RevertModelCache also gets past the check in
// closeEditor that keeps a refused cell open.
void TnDBGrid::FecharEditor(QWidget &editor)
{
    if (state() != EditingState || editor.isHidden())
        return;
    // This must be asked before the closing, which takes the focus away from the editor.
    const bool comFoco = editor.isAncestorOf(window()->focusWidget());
    closeEditor(&editor, QAbstractItemDelegate::RevertModelCache);
    if (comFoco)
        setFocus();
}

void TnDBGrid::closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint motivo)
{
    // A message during the storing can ask for the closing once more. The call that began the
    // storing will do it.
    if (gravando)
        return;
    if (std::exchange(recusado, false) && motivo != QAbstractItemDelegate::RevertModelCache) {
        if (isVisible()) // behind another tab it would take the keys that are meant for that one
            editor->setFocus();
        return;
    }
    // The next click on this cell chooses it again, and only the one after that opens it.
    clicada = {};
    if (QWidget *dentro = editor->focusProxy()) // or leaving it would store once more
        dentro->removeEventFilter(itemDelegate());
    const bool comFoco = editor->isAncestorOf(window()->focusWidget());
    // The base class gets no hint, or it would move to a neighbouring cell by its own rules;
    // Avancar does the moving below.
    QTableView::closeEditor(editor, QAbstractItemDelegate::NoHint);
    if (comFoco) // the view asks the window that is active, which may be a message that is closing
        setFocus();
    // A cell that closes while the grid is out of sight can't take the focus back, so showEvent
    // does it later.
    deixada = !isVisible();
    if (acompanhando) // the view closes a cell whose row is left as if Enter had been pressed in it
        return;
    // Enter and Tab both go forward, Shift+Tab goes back. Without one of these hints, as from
    // FecharCelula, the cursor stays.
    if (motivo == QAbstractItemDelegate::EditNextItem || motivo == QAbstractItemDelegate::SubmitModelCache)
        Avancar(1, true);
    else if (motivo == QAbstractItemDelegate::EditPreviousItem)
        Avancar(-1, true);
}

/// To the next column; after the last one, to the next row.
void TnDBGrid::Avancar(int passo, bool editando, bool paraDigitar)
{
    // Ticks can be changed but not typed, so someone who types from cell to cell passes over them.
    const auto digitavel = [&](const TField *campo) { return EhVisivel(*campo) && PodeAlterar(*campo) && !EhSimNao(*campo); };
    // If no column can be typed in, the wish to stop only at such ones is dropped, and the cursor
    // visits the others too.
    paraDigitar = editando || (paraDigitar && std::ranges::any_of(colunas.Campos, digitavel));
    const auto proxima = [&](int coluna) {
        do
            coluna = colunas.Vizinha(coluna, passo);
        while (coluna >= 0 && (colunas[coluna].Descreve || (paraDigitar && !digitavel(&colunas[coluna]))));
        return coluna;
    };
    int coluna = proxima(currentIndex().column());
    if (coluna >= 0) {
        IrParaColuna(coluna);
    } else {
        // On the way to another row the column is left too, and OnColExit may refuse that as well.
        if (!SairDaColuna())
            return;
        const int linha = LinhaAtual() + passo;
        // One step beyond the last row is offered to AoPassarDoFim if there is one. Otherwise
        // IrPara refuses rows outside the grid, and the cursor stays.
        if (linha == Linhas() && AoPassarDoFim) {
            if (!Tentar(AoPassarDoFim))
                return;
        } else if (!IrPara(linha)) {
            return;
        }
        // From -1 the search begins at the edge: on the left when going forward, on the right when
        // going back.
        coluna = proxima(-1);
        // In a new row a column for which CodigoDado answers true is passed over. If proxima finds
        // no other and gives -1, std::max keeps the column.
        if (dados->State() == dsInsert && coluna >= 0 && CodigoDado(colunas[coluna]))
            coluna = std::max(coluna, proxima(coluna));
        if (coluna >= 0)
            selectionModel()->setCurrentIndex(modelo->index(currentIndex().row(), coluna), QItemSelectionModel::NoUpdate);
    }
    if (editando)
        Editar(currentIndex());
}

// ---- keys and mouse

namespace {

/// What can be done with the column that the cursor is in, and with the rows.
enum TnComando { coOrdenar, coOcultar, coEsquerda, coDireita, coEstreitar, coAlargar, coCopiar, coImprimir };
// One table for keys and menu: keyPressEvent looks a key up in it, Menu lists its entries in this
// order, and both end in Executar. The %1 is filled with the caption of the current column.
constexpr struct {
    TnComando Comando;
    const char *Caption;
    QKeyCombination Tecla;
} Comandos[] = {
    {coImprimir, "Imprimir", Qt::CTRL | Qt::Key_P},
    {coCopiar, "Copiar", Qt::CTRL | Qt::Key_C},
    {coOrdenar, "Ordenar por %1", Qt::CTRL | Qt::Key_O},
    {coEsquerda, "Mover para a esquerda", Qt::CTRL | Qt::SHIFT | Qt::Key_Left},
    {coDireita, "Mover para a direita", Qt::CTRL | Qt::SHIFT | Qt::Key_Right},
    {coEstreitar, "Estreitar", Qt::CTRL | Qt::Key_Left},
    {coAlargar, "Alargar", Qt::CTRL | Qt::Key_Right},
    {coOcultar, "Ocultar %1", Qt::CTRL | Qt::Key_Minus},
};

}

void TnDBGrid::Imprimir()
{
    // The form is looked for upwards through the parents. Without one, the report has just the
    // dataset's caption as its heading.
    TnFrmVisual *form = nullptr;
    for (QWidget *pai = parentWidget(); pai && !form; pai = pai->parentWidget())
        form = dynamic_cast<TnFrmVisual *>(pai);
    TnRelatorio relatorio = form ? CabecalhoDoModulo(form->Modulo()) : TnRelatorio(dados->Caption);
    if (form) {
        relatorio.Parametros << RestricoesDe(*form);
        for (const TnFormulario::TnTotal &total : form->Formulario().Totais())
            relatorio.Parametros << total.Caption + ": " + total.Texto;
    }
    // The report gets the columns that are in sight, in the order in which the person has put
    // them.
    std::vector<TField *> mostradas;
    for (int coluna = colunas.Vizinha(-1, 1); coluna >= 0; coluna = colunas.Vizinha(coluna, 1))
        mostradas.push_back(&colunas[coluna]);
    TnTabelaRelatorio &tabela = relatorio.AddTabela(*dados, mostradas);
    for (int linha = 0; OnDrawColumnCell && !mostradas.empty() && linha < int(tabela.Linhas.size()); ++linha)
        dados->NaPosicao(linha, [&] {
            // The style of the first column decides for the whole row. The same index is used for
            // the dataset and the table's rows, so both must be in the same order.
            TnEstiloCelula estilo;
            OnDrawColumnCell(*mostradas.front(), estilo);
            if (estilo.Negrito)
                tabela.EmNegrito.insert(size_t(linha));
        });
    EmitirRelatorio(relatorio);
}

void TnDBGrid::Executar(int comando)
{
    const int coluna = currentIndex().column();
    if (coluna < 0)
        return;
    switch (comando) {
    case coCopiar: // where one types, the framed cell is meant, and goes into another one
        QApplication::clipboard()->setText(Editores.PodeAlterar && escolhidas.empty() ? colunas[coluna].Text() : Texto());
        break;
    case coImprimir: Tentar([this] { Imprimir(); }); break;
    case coOrdenar: Ordenar(colunas[coluna]); break;
    case coOcultar: MostrarColuna(coluna, false); break;
    case coEsquerda: MoverColuna(-1); break;
    case coDireita: MoverColuna(1); break;
    // The width isn't set under ajustando, so it is kept as the person's own, as if the border had
    // been dragged. It stops at 40 pixels.
    case coEstreitar: setColumnWidth(coluna, std::max(columnWidth(coluna) - 16, MenorLargura)); break;
    case coAlargar: setColumnWidth(coluna, columnWidth(coluna) + 16); break;
    }
}

void TnDBGrid::Menu(const QPoint &onde)
{
    const TField *campo = SelectedField();
    if (!campo)
        return;
    QMenu menu(this);
    // The items are captured by reference, which holds because exec() below returns only when the
    // menu is closed; PopupMenu mustn't change meanwhile.
    for (const TnItemPopup &item : PopupMenu)
        menu.addAction(item.Caption + u'\t' + item.Tecla, this, [this, &item] { Tentar(item.Executar); });
    menu.addSeparator();
    for (const auto &comando : Comandos) {
        // An item of PopupMenu with the same key, such as "Ctrl+P", takes the place of the
        // built-in command.
        if ((comando.Comando == coOrdenar && !PodeOrdenar)
            || std::ranges::count(PopupMenu, QKeySequence(comando.Tecla).toString(), &TnItemPopup::Tecla))
            continue;
        QString caption = QString::fromUtf8(comando.Caption);
        if (caption.contains(u'%'))
            caption = caption.arg(campo->Caption());
        menu.addAction(caption + u'\t' + QKeySequence(comando.Tecla).toString(QKeySequence::NativeText), this,
                       [this, &comando] { Executar(comando.Comando); });
        if (comando.Comando == coCopiar)
            menu.addSeparator();
    }
    menu.addSeparator();
    QMenu *todas = menu.addMenu("Colunas");
    for (int i = 0; i < int(colunas.Campos.size()); ++i) {
        // The list follows the order on the screen, but the actions keep the logical column, which
        // stays the same when columns are moved.
        const int coluna = horizontalHeader()->logicalIndex(i);
        QAction *acao =
            todas->addAction(colunas[coluna].Caption(), this, [this, coluna] { MostrarColuna(coluna, isColumnHidden(coluna)); });
        acao->setCheckable(true);
        acao->setChecked(!isColumnHidden(coluna));
    }
    menu.addAction("Colunas originais", this, [this] { VoltarInicial(); });
    menu.exec(onde);
}

void TnDBGrid::contextMenuEvent(QContextMenuEvent *evento)
{
    // Called by the keyboard, the menu opens below the current cell, wherever the mouse happens to
    // be.
    const bool tecla = evento->reason() == QContextMenuEvent::Keyboard;
    Menu(tecla ? viewport()->mapToGlobal(visualRect(currentIndex()).bottomLeft()) : evento->globalPos());
}

/// The keys that move through rows and columns. Answers whether it was one of them.
bool TnDBGrid::Navegar(int tecla, Qt::KeyboardModifiers com)
{
    const bool edita = Editores.PodeAlterar != nullptr, shift = com & Qt::ShiftModifier;
    // With 300 pixels and rows of 25 a page is 12 - 1 = 11 rows, so one row of the last page stays
    // in sight. Without rows the height is 0, and the inner max prevents a division by it.
    const int pagina = std::max(viewport()->height() / std::max(rowHeight(0), 1) - 1, 1);
    switch (tecla) {
    case Qt::Key_Up: Mover(-1, shift); break;
    case Qt::Key_Down: Mover(1, shift); break;
    case Qt::Key_PageUp: Mover(-pagina, shift); break;
    case Qt::Key_PageDown: Mover(pagina, shift); break;
    case Qt::Key_Left: IrParaColuna(colunas.Vizinha(currentIndex().column(), -1)); break;
    case Qt::Key_Right: IrParaColuna(colunas.Vizinha(currentIndex().column(), 1)); break;
    case Qt::Key_Home:
    case Qt::Key_End: {
        const bool inicio = tecla == Qt::Key_Home;
        // Where cells are typed, Home and End go to the first and last column, and need Ctrl to go
        // to the first and last row.
        if (edita && !(com & Qt::ControlModifier)) {
            IrParaColuna(colunas.Vizinha(-1, inicio ? 1 : -1));
            break;
        }
        // Rows may still be on their way; without fetching them the cursor would stop at the last
        // one that has arrived.
        if (!inicio)
            Tentar([&] { dados->FetchAll(); });
        // A step as large as the number of rows is always enough, as Mover cuts it off at either
        // end.
        Mover(inicio ? -Linhas() : Linhas(), shift);
        break;
    }
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        if (!edita)
            return false;
        Avancar(tecla == Qt::Key_Tab ? 1 : -1, false, true);
        break;
    default: return false;
    }
    return true;
}

/// What stands in the open cell belongs to its row. False when it is refused.
bool TnDBGrid::FecharCelula()
{
    QWidget *aberta = state() == EditingState ? indexWidget(currentIndex()) : nullptr;
    if (!aberta)
        return true;
    // Storing comes first, then closing, as with Enter. After a refusal closeEditor leaves the
    // cell open, and the state below still says so.
    commitData(aberta);
    closeEditor(aberta, QAbstractItemDelegate::NoHint);
    if (state() == EditingState)
        return false;
    setFocus();
    return true;
}

void TnDBGrid::Mover(int passo, bool estendendo)
{
    // This comes before the row numbers are read, since storing the cell may change them, and
    // IrPara refuses to leave while one is open.
    if (!FecharCelula())
        return;
    const int antes = LinhaAtual(), ultima = Linhas() - 1;
    // The step down from the last row is a wish for something beyond it. Page Down and a choice
    // with Shift stop at the last row.
    if (passo == 1 && antes == ultima && AoPassarDoFim && !estendendo) {
        Tentar(AoPassarDoFim);
        return;
    }
    // Without boxes the anchor is set once, when the choice begins, and the range grows and
    // shrinks around it. With boxes each step simply ticks the row it leaves and the one it
    // reaches.
    if (estendendo && (escolhidas.empty() || caixas))
        ancora = Marca(antes);
    // From row 3 of 10 a step of 20 ends at row 9. Without rows the target is 0, which IrPara
    // refuses.
    if (!IrPara(std::clamp(antes + passo, 0, std::max(ultima, 0))))
        return;
    if (estendendo)
        Estender(LinhaAtual());
    else if (!caixas)
        escolhidas.clear();
    viewport()->update();
}

bool TnDBGrid::NoInicio() const
{
    int antes = currentIndex().column();
    // Columns that can't be changed don't count, so Shift+Tab leaves the grid from the first cell
    // that can be.
    do
        antes = colunas.Vizinha(antes, -1);
    while (antes >= 0 && !PodeAlterar(colunas[antes]));
    return antes < 0 || !currentIndex().isValid();
}

/// Where cells are typed, Tab leads to the next one, open or not: what follows it is meant for this row.
bool TnDBGrid::focusNextPrevChild(bool adiante)
{
    // Forward, Tab stays as long as there is a current cell; backward, it leaves when no cell
    // before this one can be changed.
    const bool fica = Editores.PodeAlterar && (adiante ? currentIndex().isValid() : !NoInicio());
    if (!fica)
        return QTableView::focusNextPrevChild(adiante);
    if (hasFocus())
        return false; // the key goes on to the cells
    setFocus();       // from a cell that goes away with its row
    return true;
}

// The first taker wins: OnKeyDown, the commands, the movements, ticking, opening a cell, and at
// last plain text. A key that nobody uses is ignored, so that it goes on to the parent.
void TnDBGrid::keyPressEvent(QKeyEvent *evento)
{
    if (evento->modifiers() & Qt::ControlModifier && (evento->key() == Qt::Key_Tab || evento->key() == Qt::Key_Backtab))
        return evento->ignore(); // it leads to another tab
    if (!dados || !dados->Active() || (OnKeyDown && OnKeyDown(*evento)))
        return;
    const int tecla = evento->key();
    // Arrows and Enter on the number pad carry this modifier and would otherwise match none of the
    // comparisons.
    const Qt::KeyboardModifiers com = evento->modifiers() & ~Qt::KeypadModifier;
    const bool edita = Editores.PodeAlterar != nullptr, ctrl = com & Qt::ControlModifier;
    // The commands come before Navegar, which doesn't look at Ctrl with the arrows and would take
    // Ctrl+Left for a plain move.
    for (const auto &comando : Comandos)
        if (comando.Tecla == QKeyCombination(com, Qt::Key(tecla)))
            return Executar(comando.Comando);
    if (Navegar(tecla, com))
        return;

    if (tecla == Qt::Key_A && com == Qt::ControlModifier)
        return SelecionarTodos();
    if (tecla == Qt::Key_Space && (caixas || ctrl)) {
        // With boxes the cursor goes down after ticking, so holding the key down ticks row after
        // row. Without them Ctrl+Space only turns the choice over.
        Alternar(LinhaAtual());
        if (caixas)
            Mover(1, com & Qt::ShiftModifier);
        return;
    }
    if (tecla == Qt::Key_Space && edita) {
        // It marks the row from wherever no text begins with it. In a registry it would store a change that nobody sees.
        const auto marca =
            std::ranges::find_if(colunas.Campos, [&](const TField *campo) { return EhSimNao(*campo) && PodeAlterar(*campo); });
        // A tick, a text or a field with named values has its own use for the space. From other
        // cells, such as a number, it goes to the first tick in the order of Campos that can be
        // changed.
        const auto serveAqui = [&](const TField &campo) {
            return PodeAlterar(campo) && (EhSimNao(campo) || campo.DataType >= ftString || !campo.Definicao.NomesValores.empty());
        };
        const bool deLonge = SelectedField() && !serveAqui(*SelectedField()) && !dados->OnGravar && marca != colunas.Campos.end();
        return Editar(deLonge ? currentIndex().siblingAtColumn(int(marca - colunas.Campos.begin())) : currentIndex());
    }
    if (tecla == Qt::Key_F2 && edita && SelectedField() && !EhSimNao(*SelectedField()))
        return Editar(currentIndex());
    // Where F4 stores, it does so from a cell that isn't open, and doesn't come here. An open one has had its keys, and hands on what it
    // has no use for.
    if (tecla == Qt::Key_F4 && !(com & ~Qt::ShiftModifier) && state() != EditingState && edita && SelectedField()
        && TemOQueAbrir(*SelectedField()) && !EhSimNao(*SelectedField())) {
        // The cell is opened first and then gets the key itself, so that one press does both. That
        // happens only when the focus is inside it, or the event would come back here.
        Editar(currentIndex());
        if (QWidget *celula = indexWidget(currentIndex()); celula && celula->isAncestorOf(QApplication::focusWidget()))
            QApplication::sendEvent(QApplication::focusWidget(), evento);
        return;
    }
    // The event goes along, so that the cell which opens does the pasting itself.
    if (edita && evento->matches(QKeySequence::Paste) && SelectedField() && !EhSimNao(*SelectedField()))
        return Editar(currentIndex(), evento);
    if (tecla == Qt::Key_F10 && com & Qt::ShiftModifier)
        return Menu(viewport()->mapToGlobal(visualRect(currentIndex()).bottomLeft()));
    if ((tecla == Qt::Key_Return || tecla == Qt::Key_Enter) && !com) {
        // Where cells are typed Enter goes on to the next column; in a list it chooses the row, if
        // there is one.
        if (edita)
            return Avancar(1, false);
        if (AoEscolher && !dados->IsEmpty())
            return AoEscolher();
    }

    const QString texto = evento->text();
    // Only Shift may be held: with Ctrl or Alt the key is meant as a shortcut, not as text.
    if (!texto.isEmpty() && texto[0].isPrint() && !(com & ~Qt::ShiftModifier)) {
        if (edita)
            return Editar(currentIndex(), texto == " " ? nullptr : evento);
        if (AoDigitar && !texto[0].isSpace())
            return AoDigitar(texto);
    }
    evento->ignore();
}

bool TnDBGrid::NaCaixa(const QPoint &ponto) const
{
    const int coluna = colunas.Vizinha(-1, 1);
    // With the first column at 0, the points from 0 to 25 belong to the box, over the whole height
    // of the row.
    return caixas && coluna >= 0 && ponto.x() < columnViewportPosition(coluna) + LarguraCaixa
        && ponto.x() >= columnViewportPosition(coluna);
}

bool TnDBGrid::TicaAoClicar(const QModelIndex &celula, const QPoint &ponto) const
{
    // That is 7 + 6 = 13 pixels from the middle of the cell in each direction, a little more than
    // the mark itself. UmClique makes the whole cell count.
    constexpr int Perto = Caixa / 2 + Folga;
    const QPoint doMeio = ponto - visualRect(celula).center();
    return celula.isValid() && EhSimNao(colunas[celula.column()])
        && (UmClique || (std::abs(doMeio.x()) <= Perto && std::abs(doMeio.y()) <= Perto));
}

void TnDBGrid::mousePressEvent(QMouseEvent *evento)
{
    const QPoint ponto = evento->position().toPoint();
    // The old cell is noted before the move, so that a second click on the same one can be told
    // from a first.
    const QModelIndex celula = indexAt(ponto), antes = currentIndex();
    const bool tica = TicaAoClicar(celula, ponto); // before the cell is scrolled into view
    clique = evento->timestamp();
    // When the open cell is refused, or the dataset won't leave its row, the click does nothing
    // more.
    if (!celula.isValid() || !FecharCelula() || !IrPara(celula.row()))
        return;
    IrParaColuna(celula.column());
    // The other buttons move the cursor too, so that the menu belongs to the cell under the mouse,
    // but they leave the choice alone.
    if (evento->button() != Qt::LeftButton)
        return;
    // With Ctrl a click anywhere on the row does the same as one on its box, also where there are
    // no boxes.
    if (NaCaixa(ponto) || evento->modifiers() & Qt::ControlModifier)
        return Alternar(LinhaAtual());
    if (evento->modifiers() & Qt::ShiftModifier)
        return Estender(LinhaAtual());
    if (!caixas)
        escolhidas.clear();
    ancora = dados->GetBookmark();
    viewport()->update();
    // The first click chooses a cell, also where the cursor stands already: so the second always opens it, with all of its value chosen.
    if ((celula == antes && celula == clicada) || tica)
        Editar(currentIndex());
    else
        clicada = celula;
}

void TnDBGrid::mouseDoubleClickEvent(QMouseEvent *evento)
{
    const QPoint ponto = evento->position().toPoint();
    if (evento->button() != Qt::LeftButton || !indexAt(ponto).isValid())
        return;
    const auto intervalo = ulong(QApplication::doubleClickInterval());
    // clique has the time of the last press that arrived here. If it is older than the interval,
    // the first press of this pair never came, and this one has to stand in for it.
    if (indexAt(ponto) != currentIndex() && evento->timestamp() - clique > intervalo) {
        // The first press has only closed an open list or calendar.
        mousePressEvent(evento);
        if (NaCaixa(ponto) || indexAt(ponto) != currentIndex())
            return;
    }
    // Qt sends the second press as a double click, so it is counted here: two quick clicks on a
    // box leave it as it was.
    if (NaCaixa(ponto))
        Alternar(LinhaAtual());
    else if (SelectedField() && PodeAlterar(*SelectedField())) {
        // A tick was already turned over by the first press, and doing it again would undo that.
        if (!TicaAoClicar(currentIndex(), ponto)) // the first click has done it
            Editar(currentIndex());
    } else if (AoEscolher) {
        if (caixas && !escolhidas.empty())
            escolhidas.insert(dados->GetBookmark()); // it is wanted with the ticked ones
        AoEscolher();
    }
}

// ---- window

void TnDBGrid::resizeEvent(QResizeEvent *evento)
{
    QTableView::resizeEvent(evento);
    // The room that is left depends on the width of the viewport, so it is shared out anew.
    colunas.Repartir();
}

void TnDBGrid::showEvent(QShowEvent *evento)
{
    QTableView::showEvent(evento);
    if (currentIndex().isValid())
        scrollTo(currentIndex());
    // Nothing remembers that the cell had the focus. But a page may also come into sight because another one has gone, while somebody types
    // in the form around them.
    const QWidget *comum = window()->focusWidget();
    // This climbs from the widget with the focus to the first one that holds the grid as well. If
    // that is a stack or a tab widget, the focus was on another page; if it is a plain form,
    // somebody is typing beside the grid and keeps the focus.
    while (comum && !comum->isAncestorOf(this))
        comum = comum->parentWidget();
    if (std::exchange(deixada, false) && (!comum || qobject_cast<const QStackedWidget *>(comum) || qobject_cast<const QTabWidget *>(comum)))
        QTimer::singleShot(0, this, [this] {
            // The focus is set once the change of page is over, and by then the grid may be out of
            // sight again.
            if (isVisible())
                setFocus();
        });
}

void TnDBGrid::paintEvent(QPaintEvent *evento)
{
    // While code changes the dataset and lets the window breathe, its fields may be others than the columns'.
    if (!dados || !dados->ControlsDisabled() || CamposVisiveis() == colunas.Campos)
        QTableView::paintEvent(evento);
    // A new row counts in Linhas before it is posted, so the text disappears as soon as one is
    // begun.
    if (TextoVazio.isEmpty() || Linhas() > 0)
        return;
    QPainter pintor(viewport());
    pintor.setPen(Estilo::TextoFraco);
    pintor.drawText(viewport()->rect().adjusted(Folga, Folga, -Folga, -Folga), Qt::AlignCenter | Qt::TextWordWrap, TextoVazio);
}
