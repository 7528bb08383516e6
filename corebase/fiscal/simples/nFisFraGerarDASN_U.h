#pragma once
#include "nDBGrid.h"
#include <QLineEdit>

class QGroupBox;
class QScrollArea;
class QTabWidget;

namespace nFisFraGerarDASN_U {

/// Shows a field of a dataset's current row. The dataset must outlive it, or be taken away with nullptr.
class TnDBEdit : public QLineEdit, private TnObservadorDados {
public:
    TnDBEdit() { setReadOnly(true); }
    ~TnDBEdit() override { SetDataField(nullptr); }
    void SetDataField(TnClientDataSet *dataSet, const QString &nome = {});

private:
    void DadosMudaram(TnClientDataSet &) override { Mostrar(); }
    void RegistroMudou(TnClientDataSet &) override { Mostrar(); }
    void CampoMudou(TnClientDataSet &, TField &) override { Mostrar(); }
    void Mostrar();

    TnClientDataSet *dados = nullptr;
    QString campo;
};

/// The annual declaration of the Simples Nacional, to be read before it is generated. Whoever generates it gives the edits and
/// grids their datasets, and calls Configurar. Ctrl+Right and Ctrl+Left turn the pages.
class TnFisFraGerarDASN : public QWidget {
public:
    explicit TnFisFraGerarDASN(QWidget *pai = nullptr);
    void Configurar();
    void ConfigurarGrids();
    void ResizeQuadros();

    QTabWidget *nPageControl;
    TnDBEdit *DBEditCNPJMatriz, *DBEditNomeEmpresarial, *DBEditDataAbertura, *DBEditPeriodoOpcao;
    TnDBGrid *nDBGridQ02, *nDBGridQ021;
    TnDBGrid *nDBGridQ022; ///< a row with NomeSoc is the heading of a partner, with CPFSoc
    TnDBGrid *nDBGridEstabs, *nDBGridQ03, *nDBGridQ0301, *nDBGridQ0302, *nDBGridQ0303, *nDBGridQ0304, *nDBGridQ0305, *nDBGridQ0306,
        *nDBGridQ04;
    TnDBGrid *nDBGridQ0401; ///< a row with NomeMunic is the heading of a municipality, with SiglaEstado
    QGroupBox *nJvgGroupBoxQ02, *nJvgGroupBoxQ021, *nJvgGroupBoxQ022, *nJvgGroupBoxQ03; ///< unticked they are collapsed
    QWidget *nPanelQ0301, *nPanelQ0302, *nPanelQ0303;

protected:
    void resizeEvent(QResizeEvent *) override { ResizeQuadros(); }

private:
    QWidget *CriarIdentificacao();
    QWidget *CriarPessoaJuridica();
    QWidget *CriarEstabelecimentos();
    QWidget *CriarResumo();
    QGroupBox *Quadro(const QString &titulo, TnDBGrid *grid);
    void ResizeQ02();
    void ResizeQ03();

    QScrollArea *nScrollBoxQ02, *nScrollBoxQ03;
};

}
