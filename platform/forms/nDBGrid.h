#pragma once
#include "nColunasDoGrid.h"
#include "nFormulario.h"
#include "nComandosDoGrid.h"
#include <QTimer>
#include <unordered_set>

/// How the cells of a grid are edited. Whoever has the editors sets this; the grid opens and closes them.
struct TnEditoresGrid {
    std::function<bool(const TField &)> PodeAlterar;
    /// An editor for the field at the dataset's current row.
    std::function<QWidget *(TField &, QWidget *pai)> Criar;
    /// Stores what was typed; raises to refuse it.
    std::function<void(TField &, QWidget &)> Gravar;
    /// Takes back what is being typed; false when nothing is, and the editor may go.
    std::function<bool(QWidget &)> Desistir;
    /// A key is pressed or let go in the editor, before that sees it; true when it was handled.
    std::function<bool(QKeyEvent &)> Tecla;
};

/// Shows the rows of a dataset and moves on them, by mouse and keys. Rows that are still in the database arrive while one
/// works. The columns are the visible fields; a person orders, moves, sizes and hides them, and finds them so the next time.
class TnDBGrid : public QTableView, private TnObservadorDados {
public:
    explicit TnDBGrid(QWidget *pai = nullptr);
    ~TnDBGrid() override;

    /// The dataset must outlive the grid, or be taken away with nullptr. The person's columns are kept under the name.
    void SetDataSet(TnClientDataSet *dataSet, const QString &nome = {});
    TnClientDataSet *DataSet() const { return dados; }

    TnInativo Inativo;
    QString TextoVazio; ///< in the place of the rows, while there are none
    bool PodeOrdenar = true;
    bool MarcarSemTeclas = true; ///< the current row stands out while the keys are elsewhere, too
    /// The first click changes a tick wherever in its cell, also in another row: leaving a row here stores nothing. Else it takes the box.
    bool UmClique = false;
    TnEditoresGrid Editores;

    // ---- columns
    /// Makes the columns from the fields; by itself when the visible fields change.
    void ConfigurarGridFields();
    /// The columns as they were before the person changed them.
    void VoltarInicial();
    /// Columns of text share the room that is left, until the person sizes one.
    void SetAutoSize(bool sim);
    /// This column takes all of it.
    void SetAutoSizeField(const QString &campo);
    /// The field of the column that the cursor is in.
    TField *SelectedField() const;
    void SetSelectedField(const TField &campo);
    /// No cell before the current one can be typed in its row.
    bool NoInicio() const;
    /// Opens the current cell; a tick is changed as it stands.
    void AbrirCelula();
    /// Takes a cell's editor away without storing or moving on.
    void FecharEditor(QWidget &editor);
    /// Orders the rows by a column, and the other way round when they are ordered by it already.
    void Ordenar(TField &campo, bool corrige = false);

    // ---- chosen rows
    /// Each row gets a box that Space and clicks tick; the ticks stay while one moves and filters.
    void SetMultiSelecao(bool sim);
    bool MultiSelecao() const { return caixas; }
    /// The chosen rows in the order shown, and those that a filter hides; without any, the current one.
    std::vector<TnClientDataSet::TBookmark> Selecionados() const;
    void SelecionarTodos();
    /// The chosen rows as lines, their columns parted by tabs.
    QString Texto() const;
    /// Shows all rows as a report, with the columns as the person has arranged them.
    void Imprimir();

    // ---- handlers
    std::function<void()> AoEscolher;                     ///< Enter or a double click on a row
    std::function<void(const QString &texto)> AoDigitar;  ///< a letter typed where nothing is edited
    std::function<void()> AoPassarDoFim;                  ///< down or Enter on the last row of a grid that is edited
    std::function<void(const std::exception &)> AoFalhar; ///< by default the message is shown
    std::function<bool(QKeyEvent &)> OnKeyDown;           ///< before the grid; true when it handled the key
    std::vector<TnItemPopup> PopupMenu;                   ///< above the grid's own entries
    std::function<void(TField &)> OnColExit;
    std::function<void()> OnColumnMoved;
    std::function<void(const TField &coluna, TnEstiloCelula &estilo)> OnDrawColumnCell; ///< the fields stand on the cell's row

protected:
    bool focusNextPrevChild(bool adiante) override;
    void keyPressEvent(QKeyEvent *evento) override;
    /// A letter with an accent comes as a key. The view would open the cell at the accent, without giving it the keys.
    void inputMethodEvent(QInputMethodEvent *) override {}
    void mousePressEvent(QMouseEvent *evento) override;
    void mouseMoveEvent(QMouseEvent *) override {}
    void mouseReleaseEvent(QMouseEvent *) override {}
    void mouseDoubleClickEvent(QMouseEvent *evento) override;
    void contextMenuEvent(QContextMenuEvent *evento) override;
    void resizeEvent(QResizeEvent *evento) override;
    void showEvent(QShowEvent *evento) override;
    void paintEvent(QPaintEvent *evento) override;
    void closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint motivo) override;

private:
    class TnModelo;
    class TnDesenho;

    void DadosMudaram(TnClientDataSet &) override;
    void LinhasPerdidas(TnClientDataSet &) override;
    void RegistroMudou(TnClientDataSet &) override;
    void CampoMudou(TnClientDataSet &, TField &) override { viewport()->update(); }
    void CampoConfigurado(TnClientDataSet &, TField &) override;
    void EstadoMudou(TnClientDataSet &) override;

    bool Tentar(const std::function<void()> &acao);
    int Linhas() const;
    bool Inserindo(int linha) const;
    void NaLinha(int linha, const std::function<void()> &leitura) const;
    TnClientDataSet::TBookmark Marca(int linha) const;
    int LinhaAtual() const;
    bool IrPara(int linha);
    void AcompanharRegistro();
    void CarregarMais();

    std::vector<TField *> CamposVisiveis() const;
    QFontMetrics Letra() const;
    int LarguraNatural(const TField &campo) const;
    void AjustarLarguras();
    void AlargarValores();
    void MostrarOrdem();
    bool SairDaColuna();
    void IrParaColuna(int coluna);
    bool Navegar(int tecla, Qt::KeyboardModifiers com);
    void Mover(int passo, bool estendendo);
    void MoverColuna(int passo);
    void MostrarColuna(int coluna, bool sim);

    void Estender(int linha);
    void Alternar(int linha);
    bool Escolhida(int linha) const;
    bool NaCaixa(const QPoint &ponto) const;
    bool TicaAoClicar(const QModelIndex &celula, const QPoint &ponto) const;

    bool PodeAlterar(const TField &campo) const;
    void Editar(const QModelIndex &celula, QEvent *tecla = nullptr);
    bool FecharCelula();
    void Avancar(int passo, bool editando, bool paraDigitar = false);
    void Executar(int comando);
    void Menu(const QPoint &onde);

    TnClientDataSet *dados = nullptr;
    TnModelo *modelo;
    TnColunasDoGrid colunas;
    const TField *ordenado = nullptr; ///< by which the rows are ordered first
    bool decrescente = false;
    bool semConteudo = true, lidasDeNovo = false;

    std::unordered_set<TnClientDataSet::TBookmark> escolhidas;
    TnClientDataSet::TBookmark ancora = TnTabelaMem::Nenhuma; ///< where a choice with Shift began
    bool caixas = false;

    QTimer carga;
    bool cargaFalhou = false; ///< it was told, and isn't tried again before the rows are read anew
    bool gravando = false, recusado = false;
    ulong clique = 0;          ///< when a press came last
    QModelIndex clicada;       ///< the cell that it has chosen, until that is opened
    bool deixada = false;      ///< with an open cell, when another window came to the front
    bool acompanhando = false; ///< the dataset has moved, and the current cell follows
};
