/*
 * Puts the integration process on two tabs, the summary and the documents beside an embedded
 * registry form, and turns the process's buttons into actions of the second tab's tool bar. The
 * process decides which page is current: a click on a tab is taken back, asked of the process
 * through IrPara, and shown when AoMudarPagina calls Mostrar. Mostrar embeds the registry form if
 * there is none yet; the form's AoDestruir drops the pointer, so the next opened row gets a new
 * one.
 */
#include "nDBGrid.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nZovDPIntegrarCadastrosPelvo_U.h"
#include <QMenu>
#include <QSplitter>
#include <QTabWidget>
#include <QToolBar>
#include <QVBoxLayout>

using namespace nZovDPIntegrarCadastrosPelvo_U;

namespace {

/// The summary below the parameters, and a page with the documents beside the form of their registry.
class TnZovFrmIntegrarCadastrosPelvo final : public TnFrmPowerParam {
public:
    explicit TnZovFrmIntegrarCadastrosPelvo(TnDM &modulo)
        : TnFrmPowerParam(modulo), processo(static_cast<TnZovDPIntegrarCadastrosPelvo &>(modulo)), resumo(CriarGrid(processo.nDBGrid)),
          documentos(CriarGrid(processo.Documentos))
    {
        InserirResultado(resumo);
        auto *pagina = new QWidget;
        auto *coluna = new QVBoxLayout(pagina);
        coluna->setContentsMargins(0, 0, 0, 0);
        coluna->addWidget(botoes);
        coluna->addWidget(lados, 1);
        lados->setChildrenCollapsible(false);
        lados->addWidget(documentos);
        for (const auto &botao : processo.Botoes())
            CriarBotao(botao);
        Abas()->setTabText(0, "Resumo");
        Abas()->addTab(pagina, "Integração");
        connect(Abas(), &QTabWidget::currentChanged, this, [this](int pedida) {
            // Setting the index back below, and in Mostrar, fires this signal again. By then the
            // tab asked for is the process's own page, and this check ends the round.
            if (pedida == processo.Pagina())
                return;
            Abas()->setCurrentIndex(processo.Pagina()); // the process has the last word
            Executar([&] { processo.IrPara(TnZovDPIntegrarCadastrosPelvo::TnPagina(pedida)); });
        });
        processo.AoMudarPagina = [this] { Mostrar(); };
        Mostrar();
    }
    ~TnZovFrmIntegrarCadastrosPelvo() override
    {
        // The tab widget is destroyed later, by the base class, and may still emit currentChanged
        // then; neither it nor the process may call into a window that is half gone.
        processo.AoMudarPagina = nullptr;
        disconnect(Abas(), nullptr, this, nullptr);
    }

    void Iniciar() override { resumo->DataSet()->IsEmpty() ? TnFrmPowerParam::Iniciar() : resumo->setFocus(); }

private:
    void CriarBotao(const TnZovDPIntegrarCadastrosPelvo::TnBotao &botao)
    {
        // The action is captured by copy, because the list from Botoes() is gone once the
        // constructor's loop ends.
        const auto seguro = [this](std::function<void()> acao) {
            return [this, acao] {
                if (!processo.Executando() && ConfirmarDigitacao())
                    Executar(acao);
            };
        };
        auto *menu = new QMenu(this);
        for (const auto &[caption, acao] : botao.Itens)
            connect(menu->addAction(caption), &QAction::triggered, this, seguro(acao));
        // The position is read before the action is added, so it is the index that this button is
        // about to get: 2 for the third one. The action itself doesn't exist yet at this point.
        const auto abrir = [this, menu, posicao = botoes->actions().size()] {
            const QWidget *lugar = botoes->widgetForAction(botoes->actions()[posicao]);
            menu->popup(lugar->mapToGlobal(lugar->rect().bottomLeft()));
            menu->setActiveAction(menu->actions().first());
        };
        QAction *acao = CriarAcao(botao.Caption, botao.Hint, botao.ShortCut, seguro(botao.Acao ? botao.Acao : abrir));
        Barra()->removeAction(acao);
        botoes->addAction(acao);
    }

    void Mostrar()
    {
        const bool integrando = processo.Pagina() == TnZovDPIntegrarCadastrosPelvo::Integracao;
        // A disabled action ignores its shortcut too, so on the summary these keys do nothing.
        for (QAction *acao : botoes->actions())
            acao->setEnabled(integrando);
        if (integrando && !cadastro)
            Embutir(*processo.Cadastro());
        Abas()->setCurrentIndex(processo.Pagina());
        (integrando ? documentos : resumo)->setFocus();
    }

    void Embutir(TnDM &modulo)
    {
        cadastro = CriarFrm(modulo);
        cadastro->Formulario().AoDestruir = [this] { cadastro.reset(); };
        lados->addWidget(cadastro.get());
        lados->setSizes({1000, 1000});
        // A key that both forms have would work in neither; saving means the whole integration here.
        for (QAction *dele : cadastro->findChildren<QAction *>())
            if (std::ranges::any_of(actions(), [&](const QAction *minha) { return minha->shortcuts().contains(dele->shortcut()); }))
                dele->setShortcuts(QList<QKeySequence>());
    }

    TnZovDPIntegrarCadastrosPelvo &processo;
    TnDBGrid *resumo, *documentos;
    QToolBar *botoes = new QToolBar;
    QSplitter *lados = new QSplitter;
    std::unique_ptr<TnFrmVisual> cadastro;
};

const TnFrmOferecido<TnZovFrmIntegrarCadastrosPelvo> oferta("TnZovFrmIntegrarCadastrosPelvo");

}
