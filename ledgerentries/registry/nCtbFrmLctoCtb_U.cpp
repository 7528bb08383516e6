// The window of the entry registry: the standard form, a line about the entry, and the lists below it.
#include "nCtbDMLctoCtb_U.h"
#include "nCtbRotinas.h"
#include "nFisFraMsgInfo_U.h"
#include "nFraControle.h"
#include "nFraValorSaldoDebCred_U.h"
#include "nFrmCadastro.h"
#include "nMontarHist.h"
#include "nPrograma.h"
#include "nUtil.h"
#include <QApplication>
#include <QBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QSplitter>
#include <QTimer>

using namespace nCtbDMLctoCtb_U;
using namespace nFraValorSaldoDebCred_U;

namespace {

// The window keeps no accounting data of its own: it reads it from the data module and redraws
// when the module calls one of the functions in Janela. Mostrar() follows the entry in hand,
// MostrarListas() follows the company and the selected period.
class TnCtbFrmLctoCtb final : public TnFrmCadScrollBox {
public:
    // The cast isn't checked, so this window can only be built on a TnCtbDMLctoCtb.
    explicit TnCtbFrmLctoCtb(TnDM &modulo) : TnFrmCadScrollBox(modulo), cadastro(static_cast<TnCtbDMLctoCtb &>(modulo))
    {
        auto *divisao = new QSplitter(Qt::Vertical);
        divisao->setChildrenCollapsible(false);
        divisao->addWidget(AreaDeTeclas());
        divisao->addWidget(FraDifSaldo);
        divisao->setStretchFactor(1, 1);
        auto *rodape = new QHBoxLayout;
        rodape->addWidget(historico, 1);
        rodape->addWidget(situacao);
        Corpo()->addWidget(aviso);
        Corpo()->addWidget(divisao, 1);
        Corpo()->addLayout(rodape);
        for (QLabel *texto : {historico, situacao})
            texto->setTextFormat(Qt::PlainText);
        // With an ignored width a long history is cut off at the edge; otherwise its text would
        // set the minimum width of the window.
        historico->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
        addActions(AreaDeTeclas()->actions()); // the form's keys work in the lists too

        // The frame gets the addresses of datasets that live in the data module, so it has to be
        // gone before the module is.
        FraDifSaldo->nDatasource = &cadastro.Diferencas.Periodo;
        FraDifSaldo->nDatasourceTrans = &cadastro.Diferencas.Transacoes;
        FraDifSaldo->nDatasourceList = &cadastro.nClientDataSetUlt;
        FraDifSaldo->nDatasourceLctoProg = &cadastro.Programados;
        FraDifSaldo->cdsLctoCtb = &Dados();
        FraDifSaldo->ModoFetch = nmfDemanda;
        FraDifSaldo->OnDoubleClickGridLcto = [this] {
            if (!LargarLinha())
                return;
            // Only reached when the row in hand could be left. Refusing that keeps the form on its
            // entry, whatever was double-clicked.
            Executar([this] { cadastro.IrParaLancamento(FraDifSaldo->ChaveLctoCtb()); });
            FocarInicio();
        };
        // Continuar waits for the event loop through a timer of 0 ms, so the new row isn't
        // appended inside the module's own call. With the window as its context, the timer is
        // dropped if the window goes first.
        cadastro.Janela = {.Mostrar = [this] { Mostrar(); },
                           .MostrarListas = [this] { MostrarListas(); },
                           .Ultimos = [this] { FraDifSaldo->PageUltimosLancamentosSelect(); },
                           .Pesquisar = [this] { FraDifSaldo->AlternarPesquisa(); },
                           .Continuar = [this] { QTimer::singleShot(0, this, [this] { Continuar(); }); }};
        Mostrar();
        MostrarListas();
        // When the focus comes back into the form, the list marks the form's entry again, since
        // the person may have moved through other rows meanwhile.
        connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *, const QWidget *agora) {
            if (AreaDeTeclas()->isAncestorOf(agora))
                FraDifSaldo->MarcarLancamento();
        });
    }
    ~TnCtbFrmLctoCtb() override
    {
        disconnect(qApp, nullptr, this, nullptr); // the focus still moves while the lists go
        // The module outlives the window; left in place, these functions would be called on a
        // destroyed object.
        cadastro.Janela = {};
        delete FraDifSaldo;
    }
    void SelecaoMudou() override
    {
        Executar([this] { cadastro.SeguirPeriodoEscolhido(); });
        TnFrmCadScrollBox::SelecaoMudou();
    }

protected:
    // True when the list has no chosen row, or when the form ends up on the key of that row.
    // Escolher() runs first, so the keys are compared after it.
    bool TrazerEscolhido() override
    {
        return !FraDifSaldo->Escolher() || Dados()["CHAVELCTOCTB"].AsInteger() == FraDifSaldo->ChaveLctoCtb();
    }
    // Only a plain F2 during editing, with a row chosen in the list, is handled here. The entry is
    // opened for editing only if the form really stands on that row; otherwise the key does
    // nothing.
    void keyPressEvent(QKeyEvent *evento) override
    {
        // "Alterar" has this key, but not while an entry is open: that one is left first.
        if (evento->key() != Qt::Key_F2 || evento->modifiers() || !Dados().Editando() || !FraDifSaldo->Escolher())
            TnFrmCadScrollBox::keyPressEvent(evento);
        else if (Dados()["CHAVELCTOCTB"].AsInteger() == FraDifSaldo->ChaveLctoCtb())
            Executar([this] {
                Dados().Edit();
                FocarInicio();
            });
    }

private:
    /// A transaction that doesn't balance yet, or a standard entry, goes on with its next row.
    void Continuar()
    {
        if (!Dados().Editando())
            Executar([this] {
                Dados().Append();
                // Values are repeated only within a transaction; an entry that belongs to a
                // standard one gets a bare new row.
                if (cadastro.Lcto.CODIGOLCTOPROG.IsNull() && !cadastro.Lcto.TRANSCTB.IsNull())
                    cadastro.RepetirValores();
            });
        FocarInicio();
    }

    // A field without a control, or whose control has no line edit, is passed over. Only the text
    // colour changes, the rest of the palette stays.
    void Pintar(const TField &campo, const QColor &cor) const
    {
        if (const TnFraControle *controle = PegarFraControl(campo))
            if (auto *edit = controle->findChild<QLineEdit *>()) {
                QPalette tinta = edit->palette();
                tinta.setColor(QPalette::Text, cor);
                edit->setPalette(tinta);
            }
    }

    void Mostrar()
    {
        // A code outside these tables gives the default: an empty text for the origin, the normal
        // text colour for the reconciliation.
        static const QHash<int64_t, QString> origens = {{1, "Automático"}, {2, "Digitado"}, {3, "Importado"}, {5, "Analítico"}};
        static const QHash<QString, QColor> conciliadas = {{"1", Qt::darkGreen}, {"2", Qt::blue}};
        const TMapLctoCtb &lcto = cadastro.Lcto;
        historico->setText(TemDados("Histórico: ", MontarHist(cadastro.GetHistorico(), lcto.COMPLHIST.AsString())));
        QString texto = cadastro.TextoChaveOrigem();
        if (Dados().State() != dsInsert)
            Add(texto, nCtbRotinas::FormatarNomeDataCadastro(lcto.CODIGOUSUARIO.AsVariant(), lcto.DATAHORALCTOCTB.AsDateTime()), "  ·  ");
        Add(texto, origens.value(lcto.ORIGEMDADO.AsInteger()), "  ·  ");
        situacao->setText(texto);
        // Each side has its own state: "1" on the debit turns that account green, while a credit
        // without a state is set back to the normal colour. Without that reset the colour of the
        // previous entry would stay.
        Pintar(lcto.CONTACTBDEB.Field(), conciliadas.value(lcto.LCTOCONCILDEB.AsString(), palette().text().color()));
        Pintar(lcto.CONTACTBCRED.Field(), conciliadas.value(lcto.LCTOCONCILCRED.AsString(), palette().text().color()));
        Pintar(lcto.TRANSCTB.Field(), Qt::darkRed);
        FraDifSaldo->MarcarLancamento();
    }

    void MostrarListas()
    {
        aviso->SetTextoInfo(cadastro.MsgInformacao());
        aviso->setVisible(!aviso->TextoInfo().isEmpty());
        // Everything the frame needs is set before its Mostrar(), which draws the lists from these
        // values.
        FraDifSaldo->CodigoEmpresa = cadastro.PegarCodigoEmpresa();
        FraDifSaldo->DataIniSelecao = cadastro.DataInicialSelecao();
        FraDifSaldo->DataFimSelecao = cadastro.DataFinalSelecao();
        FraDifSaldo->OptanteSPED = cadastro.UsaTransacao();
        FraDifSaldo->ExibirDiferencas = !EhHttp() && cadastro.ControlarDiferenca;
        FraDifSaldo->ExibirUltimosLancamentos = !EhHttp() && cadastro.ExibirUltimosLancamentos();
        FraDifSaldo->LctoProg = !EhHttp() && cadastro.UsaProgramados();
        FraDifSaldo->Mostrar();
        if (!Dados().Editando() && FraDifSaldo->isAncestorOf(window()->focusWidget()))
            FocarInicio(); // read anew, the list stands on a row that nobody has chosen
    }

    TnCtbDMLctoCtb &cadastro;
    TnFraValorSaldoDebCred *const FraDifSaldo = new TnFraValorSaldoDebCred;
    nFisFraMsgInfo_U::TnFisFraMsgInfo *const aviso = new nFisFraMsgInfo_U::TnFisFraMsgInfo;
    QLabel *const historico = new QLabel, *const situacao = new QLabel;
};

// The comma expression only gives the registration a value to initialise a constant with, so that
// it runs at program start.
[[maybe_unused]] const bool registrado = (RegistrarFrm("TnCtbFrmLctoCtb", FabricaFrm<TnCtbFrmLctoCtb>()), true);

}
