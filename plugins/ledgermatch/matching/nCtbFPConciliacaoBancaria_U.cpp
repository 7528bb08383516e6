/*
 * Shows the statement and the ledger entries side by side, each as a grid above its four balances,
 * and turns keys and clicks into calls on the process. The window enters itself as
 * processo.Janela, and the process answers through IFPConciliacaoBancaria: a load sends the
 * balances first and ends with InformarExisteCategoria, which sets up the columns. Ticks are not
 * kept here; a toggle goes to the row in the process's dataset, whose handlers may change rows on
 * both sides, so both grids are repainted. Each time the window is shown, it asks the process to
 * reread stale rows.
 */
#include "nCtbConciliacaoBancariaCdsMaps_U.h"
#include "nCtbDPConciliacaoBancaria_U.h"
#include "nDBGrid.h"
#include "nFraSaldoConciliacaoLcto_U.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nPainelCampos.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPointer>
#include <QSplitter>

using namespace nCtbConciliacaoBancariaInterfaces_U;
using nCtbConciliacaoBancariaCdsMaps_U::TnLinhaMap;
using nCtbDPConciliacaoBancaria_U::TnCtbDPConciliacaoBancaria;
using nFraSaldoConciliacaoLcto_U::TnFraSaldoConciliacaoLcto;

namespace {

/// A click in the column of the ticks does what Space does.
class TnGridDeMarcar final : public TnDBGrid {
public:
    std::function<void()> Marcar;

protected:
    // The cell is taken before the base class handles the press and compared with the current one
    // afterwards, so a tick is toggled only if the click really landed on that cell. Clicks with a
    // modifier key are left to the grid.
    void mousePressEvent(QMouseEvent *evento) override
    {
        const QModelIndex celula = indexAt(evento->position().toPoint()); // it may be scrolled away from there
        TnDBGrid::mousePressEvent(evento);
        if (evento->button() == Qt::LeftButton && !evento->modifiers() && celula.isValid() && celula == currentIndex() && NoTique())
            Marcar();
    }
    // Qt delivers the second press of a double click here and not to mousePressEvent, so a double
    // click on a tick toggles it once. Outside the column of the ticks it goes on to the grid.
    void mouseDoubleClickEvent(QMouseEvent *evento) override
    {
        if (!NoTique() || columnAt(evento->position().toPoint().x()) != currentIndex().column()) // the first click has done it
            TnDBGrid::mouseDoubleClickEvent(evento);
    }

private:
    bool NoTique() const { return SelectedField() && SelectedField()->FieldName == "SELECIONADO"; }
};

/// The statement on the left, the entries on the right. Space ticks a row, F6 changes sides, Enter opens an entry.
class TnCtbFPConciliacaoBancaria : public TnFrmPowerParam, public IFPConciliacaoBancaria {
public:
    explicit TnCtbFPConciliacaoBancaria(TnDM &modulo)
        : TnFrmPowerParam(modulo), processo(dynamic_cast<TnCtbDPConciliacaoBancaria &>(modulo))
    {
        // The parameters keep the height they need, and the splitter below takes the rest.
        Parametros().parentWidget()->setFixedHeight(Parametros().sizeHint().height());
        Corpo()->setStretchFactor(Parametros().parentWidget(), 0);
        auto *lados = new QSplitter;
        lados->setChildrenCollapsible(false);
        Corpo()->addWidget(lados, 1);
        extrato = CriarLado(*lados, processo.CdsExtratoBancario, "Extrato Bancário");
        lctos = CriarLado(*lados, processo.CdsLctosContabeis, "Lançamentos Contábeis");
        // QSplitter scales these to the room it has, so equal numbers mean equal halves.
        lados->setSizes({1000, 1000});
        // Must follow CriarLado, which gives both grids the toggle as their choice. In the entries
        // this replaces it, while Space and the click still tick.
        lctos.Grid->AoEscolher = [this] { Executar([this] { processo.ActAbrirLctoContabil(); }); };
        // From anywhere but the statement's grid, F6 leads to the statement.
        CriarAcao("Outro Lado", "Passar do extrato aos lançamentos e de volta", "F6",
                  [this] { (extrato.Grid->hasFocus() ? lctos : extrato).Grid->setFocus(); });
        // Comes last, because the calls of the process use the grids and balances of both sides.
        processo.Janela = this;
    }
    // The process can outlive its window and tests this pointer before each use.
    ~TnCtbFPConciliacaoBancaria() override { processo.Janela = nullptr; }

    void SelecaoMudou() override
    {
        TnFrmPowerParam::SelecaoMudou();
        const TnpqParamItem conta = processo.Param("pCodigoContaBancaria");
        if (!PegarTemRegistro("BANCOCONTA", "CODIGOEMPRESA = ? and CODIGOCONTABANCARIA = ?",
                              {processo.Param("pCodigoEmpresa").AsInteger(), conta.AsInteger()}))
            conta = Variant(); // it is another company's
        // The balances and the period belong to the previous choice, so they are emptied until a
        // run fills them again.
        for (const TnLado &lado : {extrato, lctos}) {
            lado.Saldos->nLabelPeriodo->clear();
            for (QLineEdit *saldo :
                 {lado.Saldos->nEditSaldoAnt, lado.Saldos->nEditDebitos, lado.Saldos->nEditCreditos, lado.Saldos->nEditSaldoAtual})
                saldo->clear();
        }
    }

    void InformarExisteCategoria(bool existe) override
    {
        // Visibility is set before ConfigurarGridFields, which takes the columns from the fields.
        // The period is that of the loaded rows.
        processo.CdsExtratoBancario["CATEGORIA"].Visible = existe;
        const QString periodo = processo.Periodo();
        for (const TnLado &lado : {extrato, lctos}) {
            lado.Grid->ConfigurarGridFields();
            lado.Saldos->nLabelPeriodo->setText(periodo);
        }
        extrato.Grid->setFocus();
    }
    void SetExtratoBancarioSaldoInicial(double valor) override { Mostrar(extrato.Saldos->nEditSaldoAnt, valor); }
    void SetExtratoBancarioDebito(double valor) override { Mostrar(extrato.Saldos->nEditDebitos, valor); }
    void SetExtratoBancarioCredito(double valor) override { Mostrar(extrato.Saldos->nEditCreditos, valor); }
    void SetExtratoBancarioSaldoFinal(double valor) override { Mostrar(extrato.Saldos->nEditSaldoAtual, valor); }
    void SetLctoContabilSaldoInicial(double valor) override { Mostrar(lctos.Saldos->nEditSaldoAnt, valor); }
    void SetLctoContabilDebito(double valor) override { Mostrar(lctos.Saldos->nEditDebitos, valor); }
    void SetLctoContabilCredito(double valor) override { Mostrar(lctos.Saldos->nEditCreditos, valor); }
    void SetLctoContabilSaldoFinal(double valor) override { Mostrar(lctos.Saldos->nEditSaldoAtual, valor); }
    // Called after a refused tick, to bring the keyboard back from the message to the grid it came
    // from.
    void NotificarSelecaoLctosContabeis() override { lctos.Grid->setFocus(); }
    void NotificarSelecaoExtratoBancario() override { extrato.Grid->setFocus(); }

protected:
    void showEvent(QShowEvent *evento) override
    {
        TnFrmPowerParam::showEvent(evento);
        // Queued, so the reload starts once the show event is done. With the window as context, Qt
        // drops the call if the window is destroyed first.
        QMetaObject::invokeMethod(
            this,
            [this] {
                // A reload ends in InformarExisteCategoria, which moves the focus to the
                // statement, so the old focus is kept and given back. The QPointer turns null if
                // that widget is gone by then.
                const QPointer<QWidget> foco = focusWidget();
                Executar([this] { processo.Reler(); });
                if (foco)
                    foco->setFocus();
            },
            Qt::QueuedConnection);
    }

private:
    struct TnLado {
        TnDBGrid *Grid = nullptr;
        TnFraSaldoConciliacaoLcto *Saldos = nullptr;
    };

    // The second half of the format is for negatives, so -1234.5 appears in parentheses, as
    // (1,234.50) with those separators.
    static void Mostrar(QLineEdit *campo, double valor) { campo->setText(FormatFloat(FormatoValor, valor)); }

    TnLado CriarLado(QSplitter &lados, TnClientDataSet &dados, const QString &titulo)
    {
        auto *grid = new TnGridDeMarcar;
        const TnLado lado{grid, new TnFraSaldoConciliacaoLcto};
        // A child made with the splitter as parent becomes its next pane, so the order of the
        // CriarLado calls decides which side is left. The layout hands the grid and the balances
        // over to this panel.
        auto *painel = new QWidget(&lados);
        auto *coluna = new QVBoxLayout(painel);
        coluna->setContentsMargins(0, 0, 0, 0);
        coluna->addWidget(lado.Grid, 1);
        coluna->addWidget(lado.Saldos);
        lado.Saldos->nLabelContaCtb->setText(titulo);

        // The field belongs to the process and may keep this function after the window closes,
        // which is why it captures nothing.
        dados["SELECIONADO"].OnGetText = [](TField &campo, QString &texto, bool) { texto = campo.AsInteger() == 1 ? "✓" : ""; };
        const auto marcar = [this, &dados] {
            // Toggles the current row, and does nothing in an empty grid.
            if (auto &linha = dados.PegarMapper<TnLinhaMap>(); !dados.IsEmpty())
                Executar([&] { linha.Selecionar(!linha.Selecionada()); });
            // A tick on one side can change rows on the other, so both are repainted.
            extrato.Grid->viewport()->update();
            lctos.Grid->viewport()->update();
        };
        lado.Grid->AoEscolher = grid->Marcar = marcar;
        // Answers true only for Space, to mark the key as handled; other keys stay with the grid.
        lado.Grid->OnKeyDown = [marcar](QKeyEvent &tecla) { return tecla.key() == Qt::Key_Space && (marcar(), true); };
        lado.Grid->OnDrawColumnCell = [&dados](const TField &, TnEstiloCelula &estilo) {
            // The blue part of these numbers is in the high byte, so 0xFF0000 is pure blue. Text
            // and background are set independently: a reconciled row that is ticked shows both.
            constexpr int Azul = 0xFF0000, AzulClaro = 0xEED0B2;
            const auto &linha = dados.PegarMapper<TnLinhaMap>();
            estilo.Texto = linha.Conciliada() ? Azul : -1;
            estilo.Fundo = linha.Selecionada() ? AzulClaro : -1;
        };
        // The title makes the name differ between the two grids of the same process, so a new
        // title also means a new name.
        lado.Grid->SetDataSet(&dados, processo.ClassName() + PegarValidIdent(titulo));
        return lado;
    }

    TnCtbDPConciliacaoBancaria &processo;
    TnLado extrato, lctos;
};

const TnFrmOferecido<TnCtbFPConciliacaoBancaria> oferta("TnCtbFPConciliacaoBancaria");

}
