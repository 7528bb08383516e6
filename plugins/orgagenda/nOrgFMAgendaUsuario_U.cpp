/*
 * Puts the calendar, the month navigator and the list of users side by side and keeps them in step
 * with the agenda, which belongs to the module and outlives the window. Actions change the agenda;
 * its AoMudar then calls Mostrar, which brings the widgets up to date. The search bar is created
 * when it is asked for and deleted when it is closed.
 */
#include "nDMConexao.h"
#include "nFraAgenda.h"
#include "nFrmOferecido.h"
#include "nIconesAcao.h"
#include "nNavegadorMeses.h"
#include "nOrgFraLocalizar_U.h"
#include "nSelecao.h"
#include <QActionGroup>
#include <QBoxLayout>
#include <QLabel>
#include <QListWidget>
#include <QToolBar>

using namespace nOrgAgenda_U;
using namespace nOrgDMAgendaUsuario_U;
using namespace nOrgFraLocalizar_U;

namespace nOrgFMAgendaUsuario_U {

/// The window of the users' agenda: the calendar, and beside it the months and the users of the chosen appointment.
class TnOrgFMAgendaUsuario final : public TnFrmVisual {
public:
    // The module must be a TnOrgDMAgendaUsuario whose form is already configured, since Agenda()
    // has nothing to refer to before that.
    explicit TnOrgFMAgendaUsuario(TnDM &modulo)
        : TnFrmVisual(modulo), agenda(static_cast<TnOrgDMAgendaUsuario &>(modulo).Agenda()), calendario(new TnFraAgenda(agenda)),
          navegador(new TnNavegadorMeses(agenda)), dono(new QLabel), nListBox(new QListWidget), visoes(new QActionGroup(this))
    {
        CriarBotoesDoModulo();
        CriarVisoes();
        Barra()->addSeparator();
        ActLocalizar = CriarAcao("Localizar", "Localizar", "F11", [this] { ActLocalizarExecute(); });
        ActLocalizar->setIcon(IconeAcao("buscar"));
        ActLocalizar->setCheckable(true);

        dono->setTextFormat(Qt::PlainText);
        nListBox->setToolTip("Usuários referentes ao compromisso selecionado");
        nListBox->setFocusPolicy(Qt::NoFocus);
        // The width of the names is ignored, so that a long one doesn't widen the column at the
        // calendar's expense.
        nListBox->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Expanding);
        auto *lado = new QVBoxLayout;
        for (QWidget *parte : std::initializer_list<QWidget *>{dono, navegador, nListBox})
            lado->addWidget(parte);
        auto *linha = new QHBoxLayout;
        linha->addWidget(calendario, 1);
        linha->addLayout(lado);
        Corpo()->addLayout(linha, 1);
        // Set once the widgets that Mostrar uses exist, and before the loading, so that a change
        // it reports finds the window listening.
        agenda.AoMudar = [this] { Mostrar(); };
        agenda.Modulo.FormActivate(); // other screens may have made the form long before it is shown
    }
    ~TnOrgFMAgendaUsuario() override
    {
        // Comes first, so that the agenda can't call Mostrar while the widgets are being deleted.
        agenda.AoMudar = nullptr;
        for (QWidget *parte : std::initializer_list<QWidget *>{FFrame, calendario, navegador})
            delete parte; // the calendar that they show ends before the window's other parts
    }

    void Iniciar() override { calendario->setFocus(); }
    QSize sizeHint() const override { return {1000, 620}; }

private:
    void CriarVisoes()
    {
        Barra()->addSeparator();
        // Mostrar uses the view's number as an index into these actions, so the names must follow
        // the order of TnVisaoAgenda from 0. "&Mês" is the third and gets Alt+3.
        for (int tag = nvDia; const QString nome : {"&Dia", "&Semana", "&Mês", "Semana de &Trabalho"}) {
            const QString caption = "Calendário de " + nome;
            QAction *visao = CriarAcao(caption, QString(caption).remove('&'), QString("Alt+%1").arg(tag + 1),
                                       [this, tag] { agenda.SetVisao(TnVisaoAgenda(tag)); });
            visao->setIconText(QString(nome).remove('&'));
            visao->setCheckable(true);
            visoes->addAction(visao);
            ++tag;
        }
    }

    void Mostrar()
    {
        visoes->actions()[agenda.Visao()]->setChecked(true);
        // The reverse of the test in CfgParamSQL; the two must agree, or the title would not fit
        // the rows.
        const bool enviados = UsuarioVisto() != nDMConexao.CodigoUsuario && ExternalVar(gListarCompromisso) != "1";
        dono->setText((enviados ? "Enviados a " : "Agenda de ") + GetNomeUsuario(UsuarioVisto()));
        calendario->Atualizar();
        navegador->Atualizar();
        nListBox->clear();
        if (const auto escolhido = agenda.Selecionado())
            nListBox->addItems(TnOrgAgenda::Usuarios(*escolhido));
    }

    void ActLocalizarExecute()
    {
        // The bar's existence decides, not the button's own state: it is checked when there is no
        // bar yet and one is about to open.
        ActLocalizar->setChecked(!FFrame);
        if (FFrame) {
            // The calendar takes the focus before the bar that may hold it is deleted.
            Iniciar();
            delete std::exchange(FFrame, nullptr);
            return;
        }
        Corpo()->insertWidget(0, FFrame = new TnOrgFraLocalizar(agenda));
        FFrame->AoEscolher = [this] { Iniciar(); };
        FFrame->show();
        FFrame->Iniciar();
    }

    TnOrgAgenda &agenda;
    TnFraAgenda *calendario;
    TnNavegadorMeses *navegador;
    QLabel *dono;
    QListWidget *nListBox;
    QActionGroup *visoes;
    QAction *ActLocalizar;
    TnOrgFraLocalizar *FFrame = nullptr;
};

const TnFrmOferecido<TnOrgFMAgendaUsuario> oferta("TnOrgFMAgendaUsuario");

}
