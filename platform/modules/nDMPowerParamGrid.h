#pragma once
#include "nDMPowerParam.h"

class TnNavegador;
struct TnEstiloCelula;

/// A grid on a process's form: what it shows and what a person may do in it.
struct TnGrade {
    TnClientDataSet *DataSet = nullptr; ///< rows of the process itself, or those of a registry
    QString Nome;                       ///< under which the person's columns are kept; empty: the only grid
    bool ReadOnly = true, Ordenar = true, ConfirmaExclusao = true, Pesquisa = true, MultiSelecao = false;
    bool Incluir = false;  ///< the person adds rows: by typing into an empty grid, going past the last row, or Ctrl+N
    bool Foco = true;      ///< it takes the focus after a run
    QString AutoSizeField; ///< the column that takes the room that is left

    // The fields stand on the row in question.
    std::function<void(const TField &coluna, TnEstiloCelula &estilo)> OnDrawColumnCell;
    std::function<void()> OnDblClick;
    std::function<bool(const QString &tecla)> OnKeyDown; ///< "Ctrl+Enter"; true when it did something with it
    std::function<void(TField &)> OnColExit;
    std::function<void(TField &)> OnEditButtonClick; ///< after the search behind the field's link
};

/// A process whose result is a grid. Its columns are declared like parameters, as [Grid.CODIGOBCB], and are the fields of
/// nClientDataSet, which is open from the beginning.
class TnDMPowerParamGrid : public TnDMPowerParam {
public:
    TnDMPowerParamGrid() { nDBGrid.DataSet = &nClientDataSet; }

    TnClientDataSet nClientDataSet;
    TnGrade nDBGrid;
    /// The grid is about to make its columns: the time to set widths and labels.
    virtual void ConfigurarDBGrid() {}

protected:
    void Iniciar() override;
    bool PodeComecar() override;
};

/// A page beside that of the parameters. It holds the process's grid unless it is given something else.
struct TnAba {
    QString Caption;
    TnGrade *Grade = nullptr;
    TnDM *Modulo = nullptr;           ///< a registry or process whose form it holds
    TnNavegador *Navegador = nullptr; ///< a page of the web
    bool Visible = true;
    std::function<void()> AoEntrar;
};

/// A process that works on pages: its parameters, then what a run has brought, often to be edited and saved. The form has
/// the buttons "Gravar" (F4) and "Cancelar" where they are switched on, enabled while TemAlteracao, and asks before it closes
/// over changes. They call GravarPeloUsuario and CancelarPeloUsuario.
class TnDMPowerParamTab : public TnDMPowerParamGrid {
public:
    /// The reference holds until the form goes.
    TnAba &CriarTab(const QString &caption);
    const std::vector<std::unique_ptr<TnAba>> &Abas() const { return abas; }

    bool ActionGravar = false, ActionCancelar = false;
    QString MostrarParams; ///< these parameters stay in sight above the pages, joined by ";"
    void SetTemAlteracao(bool sim);
    bool TemAlteracao() const { return temAlteracao; }

    virtual void actGravarExecute() {}
    virtual void actCancelarExecute() {}
    /// What the form asks before it closes; nothing when nothing would be lost.
    virtual QString PerguntaAoSair() const;
    void GravarPeloUsuario();
    void CancelarPeloUsuario();

    void DoFormDestroy() override;

protected:
    /// The same before a run, for a process whose run makes its rows anew.
    virtual QString PerguntaAoListar() const { return {}; }
    /// A parameter that changes takes the rows away, so that they have to be listed again.
    virtual bool ListaSegueParametros() const { return false; }
    bool PodeComecar() override;

private:
    std::vector<std::unique_ptr<TnAba>> abas;
    bool temAlteracao = false;
};
