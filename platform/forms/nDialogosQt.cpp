/*
 * Shows the program's messages, questions, parameter forms, file choices and progress in Qt
 * windows. InstalarDialogos hands over one interlocutor object, a report viewer and a progress
 * factory, through which the windows are reached. A question builds its window over JanelaAtiva(),
 * runs it with exec() and turns the outcome into an index, a bool or a text, so its caller waits.
 * A parameter form works directly on the caller's parameter object. Progress goes another way: the
 * work goes on in the same thread and calls Atualizar, which creates the window late, redraws it
 * seldom and lets events through.
 */
#include "nDialogosQt.h"
#include "nDMPowerParam.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nEstilo.h"
#include "nFrmDlg.h"
#include "nFrmDlgScrollBox.h"
#include "nFrmVisual.h"
#include "nIcones.h"
#include "nJanelaTexto.h"
#include "nPainelCampos.h"
#include "nProgresso.h"
#include "nTeclado.h"
#include "nFrmReport.h"
#include "nImpressao.h"
#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QDesktopServices>
#include <QElapsedTimer>
#include <QFileDialog>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QRegularExpression>
#include <QScreen>
#include <QScrollArea>
#include <QUrl>
#include <QVBoxLayout>

namespace {

// ---- messages

/// A message with its buttons: arrows move between them, a letter presses the one that it underlines. A warning that begins at a later
/// button may come while somebody is typing: there the letters of the others take Alt.
class TnJanelaMensagem : public QDialog, public IPergunta {
public:
    // A warning with the buttons "Sim" and "Não" and padrao 1 gets semAlt 1, so that a plain
    // letter presses only "Não". With padrao 0, or for another kind of message, semAlt is -1 and
    // the letter of either button works.
    TnJanelaMensagem(const QString &texto, TnTipoDialogo tipo, const QStringList &captions, int padrao)
        : QDialog(JanelaAtiva()), texto(texto), semAlt(tipo == mtWarning && padrao > 0 ? padrao : -1)
    {
        // Indexed by the value of tipo, so the titles must stand in the same order as the kinds of
        // TnTipoDialogo.
        static constexpr const char *titulos[] = {"Atenção", "Erro", "Informação", "Confirmação"};
        setWindowTitle(QString::fromUtf8(titulos[tipo]));
        auto *tudo = new QVBoxLayout(this);
        // The layout holds the window at the size of its content, so it grows and shrinks by
        // itself when the details are shown or hidden.
        tudo->setSizeConstraint(QLayout::SetFixedSize);
        tudo->setContentsMargins(Estilo::Margem * 2, Estilo::Margem * 2, Estilo::Margem * 2, Estilo::Margem);
        tudo->setSpacing(Estilo::Margem * 2);
        auto *linha = new QHBoxLayout;
        linha->setSpacing(Estilo::Margem);
        auto *icone = new QLabel;
        icone->setPixmap(IconeDialogo(tipo).pixmap(QSize(32, 32), devicePixelRatioF()));
        linha->addWidget(icone, 0, Qt::AlignTop);
        linha->addWidget(CriarTexto(), 1, Qt::AlignVCenter);
        tudo->addLayout(linha);
        if (const QString detalhes = texto.section(MarcaDeDetalhes, 1); !detalhes.isEmpty())
            CriarDetalhes(*tudo, detalhes);

        auto *barra = new QHBoxLayout;
        barra->setSpacing(Estilo::Espaco);
        barra->addStretch();
        // One caption alone doesn't go through ComLetra: letras stays empty, so no letter can
        // press that button. Its "&" is doubled because Qt would otherwise take it for the mark of
        // a shortcut.
        for (const QString &caption : captions) {
            auto *botao = new QPushButton(captions.size() > 1 ? ComLetra(caption, letras) : QString(caption).replace(u'&', "&&"));
            botao->setMinimumWidth(84);
            const int posicao = int(botoes.size());
            // The result of the dialog is the button's position, not Accepted or Rejected: the
            // first button gives 0, which is also the value of QDialog::Rejected.
            connect(botao, &QPushButton::clicked, this, [this, posicao] { done(posicao); });
            barra->addWidget(botao);
            botoes.push_back(botao);
        }
        tudo->addLayout(barra);
        if (!botoes.empty()) {
            // A default out of range is brought to the nearest button: with two buttons, 5 becomes
            // 1 and -1 becomes 0.
            QPushButton *escolhido = botoes[size_t(qBound(0, padrao, int(botoes.size()) - 1))];
            escolhido->setDefault(true);
            // Who is typing on must see a message that only tells something: neither a letter nor a blank closes it.
            if (botoes.size() == 1)
                escolhido->setFocusPolicy(Qt::NoFocus);
            (botoes.size() == 1 ? static_cast<QWidget *>(this) : escolhido)->setFocus();
        }
    }

    // Esc and the closing of the window end here. The -1 keeps them apart from the first button,
    // whose result is 0.
    void reject() override { done(-1); }
    // Finds the button that a key would press, or null. Shift is let through, since a capital
    // letter means the same button; with Ctrl, Alt or another modifier the key isn't one for a
    // button here.
    QAbstractButton *Botao(const QKeyEvent &tecla) const override
    {
        if (tecla.modifiers() & ~Qt::ShiftModifier || tecla.text().isEmpty())
            return nullptr;
        if (tecla.key() == Qt::Key_Space)
            return qobject_cast<QAbstractButton *>(focusWidget());
        // The position of a letter in letras is that of its button in botoes, so both lists must
        // grow together.
        const auto posicao = letras.indexOf(tecla.text()[0].toUpper());
        return posicao >= 0 && (semAlt < 0 || posicao == semAlt) ? botoes[size_t(posicao)] : nullptr;
    }
    bool TemEscolha() const override { return botoes.size() > 1; }

protected:
    void keyPressEvent(QKeyEvent *evento) override
    {
        if (evento->matches(QKeySequence::Copy)) {
            // Copies the whole message, with the details even while they are hidden.
            QApplication::clipboard()->setText(texto);
            return;
        }
        // A blank is left to Qt, which presses the focused button by itself; a click from here
        // would come on top of that.
        if (QAbstractButton *botao = Botao(*evento); botao && evento->key() != Qt::Key_Space)
            botao->click();
        else
            QDialog::keyPressEvent(evento);
    }

private:
    void CriarDetalhes(QVBoxLayout &tudo, const QString &detalhes)
    {
        auto *mostrar = new QCheckBox("&Detalhes");
        auto *letreiro = new QLabel(detalhes);
        letreiro->setTextFormat(Qt::PlainText);
        letreiro->setWordWrap(true);
        letreiro->hide();
        tudo.addWidget(mostrar);
        tudo.addWidget(letreiro);
        connect(mostrar, &QCheckBox::toggled, letreiro, &QWidget::setVisible);
    }
    QWidget *CriarTexto() const
    {
        const QString texto = this->texto.section(MarcaDeDetalhes, 0, 0);
        auto *letreiro = new QLabel(texto);
        letreiro->setTextFormat(Qt::PlainText);
        letreiro->setTextInteractionFlags(Qt::TextSelectableByMouse);
        letreiro->setWordWrap(true);
        const int largura = letreiro->fontMetrics().averageCharWidth() * 80;
        // The width follows the longest line, between 220 pixels and about 80 characters. With
        // characters of 7 pixels the limit is 560: a line of 300 gives 304, and one of 900 gives
        // 560 and wraps.
        letreiro->setFixedWidth(qBound(220, letreiro->fontMetrics().size(0, texto).width() + 4, largura));
        // The height can be asked for only now, as it depends on the fixed width. Above 60% of the
        // screen's free height, say 600 of 1000 pixels, the label goes into a scroll area instead.
        const int altura = letreiro->heightForWidth(letreiro->width()), maximo = screen()->availableSize().height() * 6 / 10;
        letreiro->setFixedHeight(altura);
        if (altura <= maximo)
            return letreiro;
        auto *rolagem = new QScrollArea;
        rolagem->setFrameShape(QFrame::NoFrame);
        rolagem->setWidget(letreiro);
        // The 24 pixels leave room for the vertical scroll bar, so that it doesn't cover the text.
        rolagem->setFixedSize(letreiro->width() + 24, maximo);
        return rolagem;
    }

    const QString texto;
    const int semAlt; ///< the only button that a letter alone presses; -1 for any
    // One letter for each button, in the order of botoes; empty when there is a single button.
    QString letras;
    std::vector<QPushButton *> botoes;
};

// ---- questions

struct TnPergunta : TnFrmDlg {
    TnPergunta(const QString &titulo, const QString &pergunta) : TnFrmDlg(titulo, JanelaAtiva())
    {
        setMinimumWidth(380);
        if (pergunta.isEmpty())
            return;
        auto *texto = new QLabel(pergunta);
        texto->setTextFormat(Qt::PlainText);
        corpo->addWidget(texto);
    }
    // The window becomes the owner of the answer's widget through its layout, so the caller can
    // still read it after exec(), as long as the window itself exists.
    void Pergunta(QWidget *resposta)
    {
        corpo->addWidget(resposta);
        resposta->setFocus();
    }
};

/// The parameters as any fields; they have passed their checks when it closes with "Ok".
struct TnPedido : TnFrmDlg {
    // CriarForm has to come first: the size and the callbacks below are set on the form that it
    // returns. The callbacks hold this window, and the destructor gives up the form together with
    // it.
    TnPedido(TnpqPowerParam &params, const QString &titulo) : TnFrmDlg(titulo, JanelaAtiva()), params(params)
    {
        TnFormulario &form = params.CriarForm();
        if (const auto *dialogo = dynamic_cast<TnFrmDlgScrollBox *>(&params))
            Configurar(*dialogo);
        painel = new TnPainelCampos(params);
        painel->AoTerminar = [this] { nBtnOk->setFocus(); };
        corpo->addWidget(painel);
        form.AoFocar = [this](TField &campo) { painel->Focar(campo); };
        form.AoInserirTexto = [this](TField &campo, const QString &texto) {
            if (TnFraControle *controle = painel->PegarFraControl(campo))
                controle->InserirTexto(texto);
        };
        // A size without width or height counts as empty. The height of 0 is only a start, since
        // showEvent measures what the fields need.
        resize(form.Tamanho.isEmpty() ? QSize(680, 0) : form.Tamanho);
        Confirmar = [this] { Verificar(); };
    }
    ~TnPedido() override
    {
        // The panel was built on params, so it goes before their form does. Left to the base
        // class, it would be deleted only after DestruirForm.
        delete painel;
        params.DestruirForm();
    }

    void reject() override
    {
        // Where cancelling isn't allowed, Esc must not close the window either. isHidden() tells
        // whether the button was hidden on purpose, whereas isVisible() would also be false before
        // the window is shown.
        if (!nBtnCancel->isHidden())
            TnFrmDlg::reject();
    }

private:
    void Configurar(const TnFrmDlgScrollBox &dialogo)
    {
        grava = dialogo.Grava;
        if (grava)
            nBtnOk->setToolTip("Gravar (Ctrl+S)");
        if (!dialogo.PodeCancelar) {
            nBtnCancel->hide();
            setWindowFlag(Qt::WindowCloseButtonHint, false);
        }
        if (dialogo.Texto.isEmpty())
            return;
        auto *texto = new QLabel(dialogo.Texto);
        texto->setTextFormat(Qt::PlainText);
        texto->setWordWrap(true);
        corpo->addWidget(texto);
    }
    void keyPressEvent(QKeyEvent *evento) override
    {
        if (grava && evento->keyCombination() == (Qt::CTRL | Qt::Key_S))
            nBtnOk->click();
        else
            TnFrmDlg::keyPressEvent(evento);
    }
    void showEvent(QShowEvent *evento) override
    {
        TnFrmDlg::showEvent(evento);
        // Only once the window is shown are the real heights known. A window of 300 whose panel
        // shows 100 of 500 pixels lacks 400 and becomes 700; a greater height asked for by the
        // form wins, and 80% of the screen's free height limits both.
        const int falta = painel->widget()->height() - painel->viewport()->height();
        const int pedida = params.Form()->Tamanho.height(); // room for parameters that rules show later
        resize(width(), qMin(qMax(height() + falta, pedida), screen()->availableSize().height() * 8 / 10));
        painel->FocarPrimeiro();
    }
    void Verificar()
    {
        // What is still being typed has to reach its field before ValidarDado looks at the
        // parameters.
        if (!painel->Confirmar())
            Abort();
        try {
            params.ValidarDado();
        } catch (const EnField &erro) {
            // The error names its field, so the focus goes there before the error travels on. A
            // name that isn't among the parameters leaves the focus where it is.
            if (const TField *campo = params.Dados().FindField(erro.Campo))
                painel->Focar(*campo);
            throw;
        }
    }
    // Belongs to the caller and has to outlive this window, whose destructor still uses it.
    TnpqPowerParam &params;
    TnPainelCampos *painel;
    bool grava = false;
};

/// "Texto (*.txt *.csv)" gives "txt".
QString Extensao(const QString &filtro)
{
    static const QRegularExpression padrao(R"(\*\.(\w+))");
    return padrao.match(filtro).captured(1);
}

class TnFrmTexto : public TnFrmDlg, public INaoPedida {
public:
    explicit TnFrmTexto(const TnJanelaTexto &janela) : TnFrmDlg(janela.Titulo, JanelaAtiva())
    {
        auto *texto = new QPlainTextEdit(janela.Texto);
        texto->setReadOnly(true);
        QFont fonte = texto->font();
        fonte.setBold(janela.Negrito);
        texto->setFont(fonte);
        corpo->addWidget(texto);
        texto->setFocus();
        nBtnOk->setText("Fechar");
        nBtnCancel->hide();
        resize(janela.Tamanho);
    }
};

class TnDialogosQt : public TnInterlocutor, public TnMostradorTexto {
public:
    int MessageDlg(const QString &texto, TnTipoDialogo tipo, const QStringList &botoes, int padrao) override
    {
        return TnJanelaMensagem(texto, tipo, botoes, padrao).exec();
    }

    bool InputQuery(const QString &titulo, const QString &pergunta, QString &resposta) override
    {
        TnPergunta janela(titulo, pergunta);
        auto *linha = new QLineEdit(resposta);
        linha->selectAll();
        janela.Pergunta(linha);
        // Until the window is accepted the caller's text stays untouched, so a cancelled question
        // leaves the old answer in place.
        if (janela.exec() != QDialog::Accepted)
            return false;
        resposta = linha->text();
        return true;
    }

    int InputQueryListBox(const QString &titulo, const QStringList &itens, int escolhido) override
    {
        TnPergunta janela(titulo, {});
        auto *lista = new QListWidget;
        lista->addItems(itens);
        lista->setCurrentRow(escolhido);
        // As wide as the longest item plus 56 pixels for the surroundings, but at least 380 and at
        // most 90% of the screen: an item of 500 gives 556.
        janela.setMinimumWidth(qBound(380, lista->sizeHintForColumn(0) + 56, janela.screen()->availableSize().width() * 9 / 10));
        QObject::connect(lista, &QListWidget::itemDoubleClicked, &janela, &QDialog::accept);
        janela.Pergunta(lista);
        // The -1 stands for a cancelled window and also for "Ok" without a chosen row.
        return janela.exec() == QDialog::Accepted ? lista->currentRow() : -1;
    }

    void MostrarTexto(const TnJanelaTexto &janela) override { TnFrmTexto(janela).exec(); }

    QString SelecionarArquivo(const QString &titulo, const QString &filtro, bool gravar, const QString &sugestao) override
    {
        // For a bare file name QFileInfo gives "." as its path. An empty folder is passed on
        // instead, so that Qt chooses where to begin.
        const QString pasta = QFileInfo(sugestao).path();
        QFileDialog janela(JanelaAtiva(), titulo, pasta == "." ? QString() : pasta, filtro);
        janela.setAcceptMode(gravar ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
        janela.setFileMode(gravar ? QFileDialog::AnyFile : QFileDialog::ExistingFile);
        if (!sugestao.isEmpty())
            janela.selectFile(QFileInfo(sugestao).fileName());
        if (gravar) {
            // A name typed without a suffix gets that of the chosen filter, so the suffix has to
            // change along with the filter below.
            janela.setDefaultSuffix(Extensao(janela.selectedNameFilter()));
            QObject::connect(&janela, &QFileDialog::filterSelected, &janela,
                             [&](const QString &novo) { janela.setDefaultSuffix(Extensao(novo)); });
        }
        return janela.exec() == QDialog::Accepted ? janela.selectedFiles().value(0) : QString();
    }

    QStringList SelecionarArquivoMultiplo(const QString &titulo, const QString &filtro) override
    {
        return QFileDialog::getOpenFileNames(JanelaAtiva(), titulo, {}, filtro);
    }
    QString SelecionarDiretorio(const QString &titulo, const QString &sugestao) override
    {
        return QFileDialog::getExistingDirectory(JanelaAtiva(), titulo, sugestao);
    }
    void AbrirPagina(const QUrl &endereco) override { QDesktopServices::openUrl(endereco); }
    // fromLocalFile also encodes characters such as "#" or "%", which would have a meaning of
    // their own in an address.
    void AbrirArquivo(const QString &arquivo) override { QDesktopServices::openUrl(QUrl::fromLocalFile(arquivo)); }
    bool ShowModal(TnDM &modulo) override { return MostrarModal(modulo, JanelaAtiva()); }
    bool SolicitarParametros(TnpqPowerParam &params, const QString &titulo) override
    {
        return TnPedido(params, titulo).exec() == QDialog::Accepted;
    }
    void ChamarAtencao() override
    {
        // Above the other programs, but without taking the keys from the one in which the person is typing.
        for (QWidget *janela : QApplication::topLevelWidgets())
            if (janela->isVisible() && !janela->parentWidget() && janela->windowType() == Qt::Window) {
                // Takes away only the minimized state, so a maximized window comes back maximized.
                janela->setWindowState(janela->windowState() & ~Qt::WindowMinimized);
                janela->raise();
            }
        QApplication::alert(nullptr);
    }
    bool Escolher(TnDMClientDataSet &consulta) override { return MostrarModal(consulta, JanelaAtiva()); }
};

// ---- progress

/// Short work ends before anything would be seen: the window comes after a moment, and then keeps everything else waiting.
class TnProgressoQt : public TnFraProgresso {
public:
    TnProgressoQt() { inicio.start(); }

protected:
    // Called again and again by the work itself. With calls at 100, 310, 330 and 355 milliseconds,
    // the first shows nothing, the second creates the window, the third is skipped because only 20
    // have passed since the last drawing, and the fourth draws again.
    void Atualizar() override
    {
        constexpr int Demora = 300, Intervalo = 40; // milliseconds
        if (!visivel) {
            janela.reset();
            // An invalid timer marks the pause between two pieces of work; the next visible call
            // starts it anew, and the wait of 300 milliseconds applies again.
            inicio.invalidate();
            return;
        }
        if (!inicio.isValid()) // the next piece of work may be a short one too
            inicio.start();
        if (inicio.elapsed() < Demora || (janela && desenho.elapsed() < Intervalo))
            return;
        if (!janela)
            janela = std::make_unique<TnJanela>(*this);
        janela->Mostrar(*this);
        desenho.start();
        // The work holds the thread, so without this the window would neither be painted nor
        // notice a click on the cancel button.
        QApplication::processEvents();
    }

private:
    struct TnJanela : QDialog, IAguarde {
        explicit TnJanela(TnProgressoQt &progresso)
            : QDialog(JanelaAtiva(), Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint), progresso(progresso)
        {
            setWindowTitle("Aguarde");
            // Shown by show() and not by exec(), since the work has to go on; the modality alone
            // keeps input away from the other windows.
            setWindowModality(Qt::ApplicationModal);
            setFixedWidth(440);
            auto *tudo = new QVBoxLayout(this);
            tudo->setContentsMargins(Estilo::Margem * 2, Estilo::Margem * 2, Estilo::Margem * 2, Estilo::Margem * 2);
            tudo->setSpacing(Estilo::Espaco);
            // The layout makes these members children of the window. They are destroyed before its
            // QDialog part and leave their parent then, so Qt doesn't delete them a second time.
            for (QWidget *parte : std::initializer_list<QWidget *>{&textoTotal, &total, &textoParcial, &parcial})
                tudo->addWidget(parte);
            tudo->addWidget(&cancelar, 0, Qt::AlignRight);
            for (QLabel *texto : {&textoTotal, &textoParcial}) {
                texto->setTextFormat(Qt::PlainText);
                texto->setWordWrap(true);
            }
            total.setTextVisible(false);
            parcial.setTextVisible(false);
            cancelar.setText("Cancelar (Esc)"); // the other keys are for what comes after it
            connect(&cancelar, &QPushButton::clicked, this, &TnJanela::reject);
        }
        void Mostrar(const TnProgressoQt &p)
        {
            textoTotal.setText(p.TextoTotal);
            // A range from 0 to 0 makes Qt draw a bar that moves without an end, as wanted for
            // circular. A total of 0 therefore becomes 1, which shows an ordinary empty bar.
            total.setRange(0, p.circular ? 0 : qMax(p.Total, 1));
            // Qt ignores a value beyond the range, so position 12 of 10 is shown as 10 instead of
            // leaving the bar where it was.
            total.setValue(qMin(p.Posicao, total.maximum()));
            textoParcial.setText(p.TextoParcial);
            parcial.setRange(0, qMax(p.TotalParcial, 1));
            parcial.setValue(qMin(p.PosicaoParcial, parcial.maximum()));
            textoParcial.setVisible(p.multiplo && !p.TextoParcial.isEmpty());
            parcial.setVisible(p.multiplo);
            cancelar.setVisible(p.podeCancelar);
            if (!isVisible())
                show();
        }
        // Passes the wish to stop on but doesn't close the window: that happens when Atualizar
        // finds the progress no longer visible. Esc comes here as well, hence the check of
        // podeCancelar.
        void reject() override
        {
            if (!progresso.podeCancelar)
                return;
            progresso.Cancelar();
            cancelar.setEnabled(false);
        }

        TnProgressoQt &progresso;
        QLabel textoTotal, textoParcial;
        QProgressBar total, parcial;
        QPushButton cancelar;
    };

    std::unique_ptr<TnJanela> janela;
    // desenho is read only while the window exists, and it is started right after the window's
    // first drawing.
    QElapsedTimer inicio, desenho;
};

}

void InstalarDialogos()
{
    // Static because only its address is handed over, which has to stay valid after this function
    // returns.
    static TnDialogosQt dialogos;
    SetInterlocutor(&dialogos);
    SetVisualizador([](TnRelatorio &relatorio) { TnFrmReport(relatorio, JanelaAtiva()).exec(); });
    SetFabricaProgresso([]() -> std::unique_ptr<TnFraProgresso> { return std::make_unique<TnProgressoQt>(); });
}
