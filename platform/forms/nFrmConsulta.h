#pragma once
#include "nDMClientDataSet.h"
#include "nFrmVisual.h"
#include <optional>

class QAbstractItemView;
class QCheckBox;
class QComboBox;
class QHBoxLayout;
class QLabel;
class QLineEdit;
class TnDBGrid;

/// The box in which a person types what a field of the searched rows has.
class TnFraBusca : public QWidget {
public:
    TnFraBusca(TField &campo, QWidget *pai);

    TField &Campo;
    QLineEdit *Edit;
    QString GetAsString() const;
};

/// Base of the consultations. A person orders and searches the rows, opens them in their registry or, when the form is
/// modal, chooses one: then the module's dataset stands on it, and Consulta().Escolhidas has all that were chosen.
///
/// Above the rows there is a box for each search field. Its text filters the rows while it is typed, whatever the case and
/// accents, or goes to the first row that has it. Heirs decide how rows are shown, searched and ordered.
class TnFrmConsulta : public TnFrmVisual, protected TnObservadorDados {
public:
    ~TnFrmConsulta() override;
    void Iniciar() override;
    QSize sizeHint() const override;
    /// What the person has restricted the rows to.
    QStringList Restricoes() const;

    TnDMClientDataSet &Consulta() const { return static_cast<TnDMClientDataSet &>(Modulo()); }
    TnClientDataSet &DataSet() const { return Consulta().nClientDataSet; }

    /// Shows only the rows that satisfy a condition of the statement; an empty one shows all.
    void SetarFiltroPadrao(const QString &condicao);
    const QString &FiltroPadrao() const { return Consulta().Filtrar; }
    /// Empties the search boxes and goes back to the first order.
    void RetornarAoPadrao();
    /// Types a text into the search box that suits it.
    void Pesquisar(const QString &texto);
    /// In the order shown.
    const std::vector<TnFraBusca *> &Buscas() const { return buscas; }

protected:
    /// Opens the module's dataset before anything is made for it.
    explicit TnFrmConsulta(TnDM &modulo, QWidget *pai = nullptr);
    /// Puts the heir's view of the rows into the form and makes all that stands around it.
    void Montar(QAbstractItemView *linhas);
    /// The chosen rows.
    virtual std::vector<TnClientDataSet::TBookmark> Selecionados() const { return {DataSet().GetBookmark()}; }

    /// Makes the search boxes of the picked order.
    virtual void CriarCampos();
    /// The columns of the picked order; none for the order in which the rows came.
    QStringList CamposDaOrdem() const;
    void CriarCampos(const QStringList &campos);
    /// Runs the filter over all rows again.
    virtual void AtualizarFiltro(bool filtrar);
    virtual void SetarEventosClientDataSet();
    virtual void DoClientDataSetFilterRecord(TnClientDataSet &dataSet, bool &accept);
    /// The rows went, and are about to be read again.
    virtual void DoBeforeRefresh(TnClientDataSet &) {}
    virtual void nFraCtrlNDComboBoxIndicenComboBoxClick();
    /// Something was typed in a search box.
    void FindOnChange();
    /// Whether the row has what is typed in the boxes.
    bool Procurado(TnClientDataSet &dataSet);
    /// Makes a field of another cursor over the rows show its values as this one does.
    static void CopiarAparencia(const TField &de, TField &para);
    /// Whether the row is out of use, and such rows are hidden.
    bool Oculto(TnClientDataSet &dataSet) const;

    /// The orders on offer: the statement's own, and those that the module declares.
    std::vector<TnClientDataSet::TnIndex> IndexDefs() const;
    /// Searched without another choice: the code, the statement's order and the first name.
    QStringList CamposPesquisaPadrao() const;
    TnFraBusca *BuscaAtual = nullptr; ///< the one that refused the row that was looked at last
    std::function<bool(TnClientDataSet &)> FilterRecordAnterior;
    bool Localizando = false; ///< the boxes are compared although they don't filter

    const QString OrdemDasLinhas; ///< in which code has put its own rows; empty for those of a statement
    QLabel *RotuloIndice;
    QComboBox *nFraCtrlNDComboBoxIndice;
    QComboBox *ModoBusca;   ///< "Começa com", "Contém"
    QComboBox *OpcaoFiltro; ///< "Filtrar", "Localizar"

    void DadosMudaram(TnClientDataSet &) override;
    void LinhasPerdidas(TnClientDataSet &dataSet) override { DoBeforeRefresh(dataSet); }
    void RegistroMudou(TnClientDataSet &) override { MostrarSituacao(); }
    bool eventFilter(QObject *objeto, QEvent *evento) override;
    void Escolher();

private:
    void CriarBotoes();
    void ConfigurarBotoes();
    void AbrirCadastro(bool novo);
    /// All of a row that has no registry, such as one of the audit log: its texts may be longer than their columns.
    void MostrarLinha();
    void Localizar();
    /// The box for the longest text.
    TnFraBusca *BuscaDoNome() const;
    /// What was typed for a code and isn't one goes on where it belongs: letters to the name, the digits of a CPF or CEP to the masked
    /// number.
    void SepararTextos();
    /// What no row has where it was typed may be another of its texts: a nickname, a classification, the reference of a property.
    void ProcurarNosOutros();
    /// … once all rows have come.
    void ProcurarAteOFim();
    bool MudarDeCaixa(TnFraBusca &de, TnFraBusca &para, const QString &texto);
    /// The list that began with the rows of a typed text shows all.
    void MostrarTodas();
    /// Goes to the row that has exactly what is looked for: "1" is code 1, and not 21. False when there is none.
    bool IrAoIgual(int ate = INT_MAX);
    /// Enter may come before all rows have.
    void TerminarProcura();
    void MostrarSituacao();

    std::vector<TnFraBusca *> buscas;
    QAbstractItemView *linhas = nullptr;
    QHBoxLayout *painelFiltro; ///< of the search boxes
    QCheckBox *inativos;
    QLabel *situacao, *vazio;
    QAction *novo = nullptr, *abrir = nullptr, *escolher = nullptr;
    bool filtroLigado = false, eraFiltrado = false;
    bool preenchendo = false; ///< several boxes change at once
    /// Where the search has left the cursor, until the person moves it.
    std::optional<TnClientDataSet::TBookmark> achada;
    bool soAchadas = false; ///< only the rows of the text with which it was opened are here
};

/// Why a form doesn't show all rows, for those who read them on paper.
QStringList RestricoesDe(const TnFrmVisual &form);

/// A consultation as a grid.
class TnFrmConGrid : public TnFrmConsulta {
public:
    explicit TnFrmConGrid(TnDM &modulo, QWidget *pai = nullptr);
    TnDBGrid &Grid() const { return *grid; }

protected:
    std::vector<TnClientDataSet::TBookmark> Selecionados() const override;

private:
    TnDBGrid *grid;
};
