/*
 * Lays out one company's registration as parameter fields above five pages, each with a grid, a
 * panel of fields or both. The keys turn the pages in a circle and scroll the panel without
 * leaving the grid. After a run the process calls back, and the focus goes into the page that is
 * open.
 */
#include "nDBGrid.h"
#include "nEstilo.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nOrgDPConsultaGeralEmpresa_U.h"
#include "nPainelCampos.h"
#include <QScrollBar>
#include <QSplitter>
#include <QTabWidget>

using namespace nOrgDPConsultaGeralEmpresa_U;

namespace {

/// The company's code, and below it the pages of what is known of it.
class TnOrgFPConsultaGeralEmpresa final : public TnFrmPowerParam {
public:
    explicit TnOrgFPConsultaGeralEmpresa(TnDM &modulo) : TnFrmPowerParam(modulo), nPageControlConsulta(new QTabWidget)
    {
        auto &empresa = static_cast<TnOrgDPConsultaGeralEmpresa &>(modulo);
        CriarPagina("Empresa", nullptr, &empresa.npqPowerParamEmpresa);
        CriarPagina("Matriz/Filiais", &empresa.nClientDataSetEstab, &empresa.npqPowerParamEstab);
        CriarPagina("Sócios", &empresa.nClientDataSetSocio, &empresa.npqPowerParamSocio);
        CriarPagina("Contatos", &empresa.nClientDataSetContato, nullptr);
        CriarPagina("Situação", &empresa.nClientDataSetSituacao, nullptr);
        // Relies on the base form keeping its parameters in a splitter; the pages become its
        // second part, index 1, which takes the extra height.
        auto *partes = static_cast<QSplitter *>(Parametros().parentWidget());
        partes->addWidget(nPageControlConsulta);
        partes->setStretchFactor(1, 1);
        partes->setSizes({Parametros().sizeHint().height(), 2000});

        CriarTecla("actNextPage", "Ctrl+Right", [this] { Virar(1); });
        CriarTecla("actPrevPage", "Ctrl+Left", [this] { Virar(-1); });
        CriarTecla("actRolarAbaixo", "Ctrl+Down", [this] { Rolar(QScrollBar::SliderSingleStepAdd); });
        CriarTecla("actRolarAcima", "Ctrl+Up", [this] { Rolar(QScrollBar::SliderSingleStepSub); });
        empresa.DepoisExecutar = [this] { Virar(0); };
    }
    ~TnOrgFPConsultaGeralEmpresa() override { Processo().DepoisExecutar = nullptr; }

    void SelecaoMudou() override
    {
        TnFrmPowerParam::SelecaoMudou();
        auto &empresa = static_cast<TnOrgDPConsultaGeralEmpresa &>(Modulo());
        // These values are held as parameters and not as rows, so they are emptied one by one;
        // otherwise the former company's would stay on the pages.
        for (TnpqPowerParam *itens : {&empresa.npqPowerParamEmpresa, &empresa.npqPowerParamEstab, &empresa.npqPowerParamSocio})
            for (int i = 0; i < itens->GetCount(); ++i)
                itens->GetParams(i) = Variant();
    }

private:
    void CriarPagina(const QString &caption, TnClientDataSet *linhas, TnpqPowerParam *itens)
    {
        auto *pagina = new QSplitter(Qt::Vertical);
        if (linhas) {
            auto *grid = new TnDBGrid(pagina);
            grid->PodeOrdenar = itens != nullptr; // the rows of the others hang together
            grid->SetAutoSize(!itens);
            // The page isn't added yet, so count() is its future index: 1 for "Matriz/Filiais", 4
            // for "Situação". It tells the grids of this form apart, and a change in the order of
            // the pages changes the names.
            grid->SetDataSet(linhas, Modulo().ClassName() + QString::number(nPageControlConsulta->count()));
        }
        if (itens) {
            itens->CriarForm();
            pagina->setContentsMargins(Estilo::Margem, Estilo::Margem, 0, 0);
            pagina->setAutoFillBackground(true);
            new TnPainelCampos(*itens, pagina);
        }
        pagina->setSizes({400, 1000});
        nPageControlConsulta->addTab(pagina, caption);
    }

    void CriarTecla(const char *nome, const char *tecla, std::function<void()> acao)
    {
        QAction *item = addAction({}, QKeySequence(tecla), this, acao);
        item->setObjectName(nome);
        // The key works while the focus is anywhere inside this form, and not from a neighbouring
        // one.
        item->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    }

    void Virar(int passo)
    {
        const int paginas = nPageControlConsulta->count();
        // Adding the count keeps the dividend from going negative: from page 0 a step of -1 gives
        // (0 - 1 + 5) % 5 = 4, and from page 4 a step of 1 gives 0. A step of 0 keeps the page and
        // just moves the focus.
        nPageControlConsulta->setCurrentIndex((nPageControlConsulta->currentIndex() + passo + paginas) % paginas);
        // "Empresa" has no grid, so there the focus goes to the page control.
        QWidget *grid = nPageControlConsulta->currentWidget()->findChild<QTableView *>();
        (grid ? grid : nPageControlConsulta)->setFocus();
    }

    void Rolar(QScrollBar::SliderAction passo) const
    {
        // "Contatos" and "Situação" have no panel of fields, so there the key does nothing.
        if (const auto *painel = nPageControlConsulta->currentWidget()->findChild<QScrollArea *>())
            painel->verticalScrollBar()->triggerAction(passo);
    }

    QTabWidget *nPageControlConsulta;
};

const TnFrmOferecido<TnOrgFPConsultaGeralEmpresa> oferta("TnOrgFPConsultaGeralEmpresa");

}
