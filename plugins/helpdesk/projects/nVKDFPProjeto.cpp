#include "nDialogos.h"
#include "nFormSemSelecao.h"
#include "nFrmMenu.h"
#include "nFrmOferecido.h"
#include "nVKDDPProjeto_U.h"
#include "nVKDSFuncoes_U.h"
#include <QApplication>
#include <QCloseEvent>
#include <QLabel>
#include <QMenu>
#include <QPointer>
#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QToolBar>
#include <QVBoxLayout>

namespace nVKDDPProjeto_U {
namespace {

/// Texts of the central are never taken for markup.
QString Dica(const QString &texto) { return texto.isEmpty() ? texto : "<p>" + texto.toHtmlEscaped() + "</p>"; }

QLabel *CriarRotulo(const QString &texto = {})
{
    auto *rotulo = new QLabel(texto);
    rotulo->setTextFormat(Qt::PlainText);
    return rotulo;
}

/// The row of one item.
class TnFraProjetoItem : public QWidget {
public:
    using TnExecutor = std::function<void(const std::function<void()> &)>;

    TnFraProjetoItem(TnVKDDPProjeto &projeto, TnItemProjeto &dado, const TnExecutor &executar) : DM(projeto), Item(dado)
    {
        setObjectName(QString("item%1").arg(Item.CODIGOITEMPROJETO));
        auto *linha = new QHBoxLayout(this);
        linha->setContentsMargins(8 + 8 * int(Item.CLASSIFPROJETO.count('.')), 0, 0, 0);
        linha->setSpacing(4);
        QFont fonte = rotulo->font();
        fonte.setBold(!Item.Analitico);
        rotulo->setFont(fonte);
        rotulo->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
        linha->addWidget(rotulo, 1);
        painel->setObjectName("situacao");
        painel->setFixedSize(16, 16);
        painel->setAutoFillBackground(true);
        painel->setToolTip("Amarelo = Pendente, Vermelho = Executando, Verde = Concluido, Azul = Não é de sua responsabilidade.");
        linha->addWidget(painel);

        auto *menu = new QMenu(this);
        observacao = menu->addAction("Observação", this, [=, this] { executar([this] { DM.Obs(Item); }); });
        menu->addAction("Criar novo subitem", this, [=, this] { executar([this] { DM.Novo(Item); }); });
        ini = CriarBotao("Ini", "Iniciar", [=, this] { executar([this] { Mudar('I'); }); });
        con = CriarBotao("Con", "Concluir", [=, this] { executar([this] { Mudar('C'); }); });
        mais = CriarBotao("Mais", "Mais opções", [=, this] { menu->popup(mais->mapToGlobal(mais->rect().bottomLeft())); });
        if (!Item.Analitico)
            for (QWidget *parte : std::initializer_list<QWidget *>{painel, ini, con})
                parte->hide();
    }

    void Configurar(bool filtrado)
    {
        const char situacao = Item.SITUACAOPROJETO;
        const bool meu = DM.DoMeuLado(Item);
        Ligar(*ini, meu && situacao != 'I' && situacao != 'C' && situacao != 'O');
        Ligar(*con, meu && situacao == 'I');
        observacao->setEnabled(!Item.Analitico || con->isEnabled());
        rotulo->setToolTip(Dica(Item.Observacao.isEmpty() ? QString() : "Obs: " + Item.Observacao));
        painel->setPalette(QColor(situacao == 'C'       ? Qt::green
                                      : !meu            ? Qt::blue
                                      : situacao == 'I' ? Qt::red
                                      : situacao == 'O' ? Qt::black
                                                        : Qt::yellow));
        painel->setFrameStyle(int(QFrame::Panel) | (Item.SetandoSituacao > 0 ? QFrame::Sunken : QFrame::Raised));
        setHidden(filtrado && Item.Analitico && (situacao == 'C' || !meu));
    }
    /// False when there is nothing to start or conclude here.
    bool Focar()
    {
        QPushButton *botao = ini->isEnabled() ? ini : con;
        const bool pode = Item.Analitico && botao->isEnabled() && !isHidden();
        if (pode)
            botao->setFocus();
        return pode;
    }
    QList<QWidget *> Botoes() const { return {ini, con, mais}; }

    TnVKDDPProjeto &DM;
    TnItemProjeto &Item;

private:
    QPushButton *CriarBotao(const QString &caption, const QString &hint, std::function<void()> acao)
    {
        auto *botao = new QPushButton(caption);
        botao->setObjectName(caption);
        botao->setToolTip(hint);
        botao->setAutoDefault(true); // Enter presses it too
        botao->setStyleSheet("QPushButton { padding: 1px 8px; min-width: 0; min-height: 0 }");
        connect(botao, &QPushButton::clicked, this, std::move(acao));
        layout()->addWidget(botao);
        return botao;
    }
    void Ligar(QPushButton &botao, bool sim)
    {
        if (!sim && window()->focusWidget() == &botao)
            mais->setFocus(); // else the keys would go on to the next row
        botao.setEnabled(sim);
    }
    void Mudar(char situacao)
    {
        DM.BitBtnSituacaoClick(Item, situacao);
        Focar();
    }

    QLabel *rotulo = CriarRotulo(Item.Descricao);
    QFrame *painel = new QFrame;
    QPushButton *ini, *con, *mais;
    QAction *observacao;
};

class TnListaDeItens : public QScrollArea {
    void wheelEvent(QWheelEvent *roda) override
    {
        constexpr int PassosPorDente = 5;
        QScrollBar &barra = *verticalScrollBar();
        barra.setValue(barra.value() - roda->angleDelta().y() * PassosPorDente * barra.singleStep() / QWheelEvent::DefaultDeltasPerStep);
        roda->accept();
    }
};

class TnVKDFPProjeto : public TnFrmVisual, public IFormSemSelecao {
public:
    explicit TnVKDFPProjeto(TnDM &modulo) : TnFrmVisual(modulo), projeto(static_cast<TnVKDDPProjeto &>(modulo))
    {
        CriarBotoesDoModulo();
        CriarBotoes();
        auto *conteudo = new QWidget;
        lista = new QVBoxLayout(conteudo);
        lista->setSpacing(2);
        lista->addStretch();
        rolagem->setWidgetResizable(true);
        rolagem->setWidget(conteudo);
        rolagem->setFocusPolicy(Qt::ClickFocus);
        Corpo()->addWidget(rolagem, 1);
        projeto.AoListar = [this] { Listar(); };
        projeto.AoMudar = [this] { Atualizar(); };
        projeto.AoContarUsuarios = [this](const QString &texto) {
            treinados->setText(texto);
            treinados->repaint();
        };
        Listar();
    }
    ~TnVKDFPProjeto() override
    {
        projeto.AoListar = projeto.AoMudar = nullptr;
        projeto.AoContarUsuarios = nullptr;
        delete situacao;
    }

    void Iniciar() override
    {
        rolagem->setFocus();
        Executar([this] { projeto.ExecutarPeloUsuario(); });
    }

    bool PodeFechar() override
    {
        enum { Fechar, Ocultar };
        if (projeto.Executando())
            return false;
        const int resposta = !projeto.Sessao.CodigoProjeto
            ? Fechar
            : nMessageDlg("Deseja Fechar Definitivamente o Projeto?", mtConfirmation, {"Sim Fechar", "Não Apenas Ocultar", "Cancelar"}, 1);
        const bool fechar = resposta == Fechar && SemItemIniciado();
        if ((fechar || resposta == Ocultar) && isWindow()) {
            hide();
            if (MainForm()) {
                MainForm()->showMaximized();
                MainForm()->activateWindow();
            }
        }
        return fechar;
    }

private:
    // ---- the window

    bool SemItemIniciado()
    {
        bool pode = false;
        Executar([&] { pode = projeto.DoCloseQuery(); });
        return pode;
    }
    void closeEvent(QCloseEvent *evento) override
    {
        evento->setAccepted(PodeFechar());
        if (evento->isAccepted())
            QMetaObject::invokeMethod(qApp, [classe = projeto.ClassName()] { DestruirDM(classe); }, Qt::QueuedConnection);
    }
    /// Of the main window, which takes the workspace with it.
    bool eventFilter(QObject *, QEvent *evento) override
    {
        if (evento->type() != QEvent::Close)
            return false;
        evento->setAccepted(SemItemIniciado());
        if (evento->isAccepted() && isWindow())
            hide(); // in sight, it would ask once more
        return !evento->isAccepted();
    }
    void keyPressEvent(QKeyEvent *tecla) override
    {
        if (isWindow() && (tecla->key() == Qt::Key_Escape || tecla->keyCombination() == (Qt::CTRL | Qt::Key_W)))
            close();
        else
            TnFrmVisual::keyPressEvent(tecla);
    }
    bool event(QEvent *evento) override
    {
        if (evento->type() == QEvent::WindowActivate && isWindow() && isVisible() && MainForm())
            DoActivate(*MainForm());
        return TnFrmVisual::event(evento);
    }
    void DoActivate(QWidget &principal)
    {
        const QRect area = principal.screen()->availableGeometry();
        const int divisa = area.width() * 2 / 3 - 50;
        if (std::exchange(arrumado, true) && !principal.isMaximized() && principal.frameGeometry().right() <= frameGeometry().left())
            return;
        const auto ocupar = [](QWidget &janela, const QRect &lugar) {
            janela.resize(lugar.size() - (janela.frameSize() - janela.size()));
            janela.move(lugar.topLeft());
        };
        principal.showNormal();
        ocupar(principal, {area.left(), area.top(), divisa, area.height()});
        ocupar(*this, area.adjusted(divisa, 0, 0, 0));
    }

    // ---- the toolbar

    /// The window is narrow: a button shows a word of its caption.
    QAction *CriarBotao(const QString &caption, const QString &palavra, const QString &tecla, void (TnVKDDPProjeto::*acao)())
    {
        QAction *botao = CriarAcao(caption, caption, tecla, [this, acao] { (projeto.*acao)(); });
        botao->setIconText(palavra);
        doProjeto << botao;
        return botao;
    }
    void CriarBotoes()
    {
        filtro = CriarAcao("Filtar", "Filtar", "Ctrl+F", [this] { Atualizar(); });
        filtro->setCheckable(true);
        CriarAcao("Reconetar", "Tentar reconectar a Mirvane Sistemas.", {}, nVKDSFuncoes_U::nSQLConnectionNewReconectar);
        CriarBotao("Abrir Item da Ordem de Serviço", "Item OS", "Ctrl+M", &TnVKDDPProjeto::AbrirItemOS);
        responsavel = CriarBotao("Selecionar Responsável", "Responsável", "Ctrl+R", &TnVKDDPProjeto::SelecionarResponsavel);
        CriarBotao("Selecionar Usuários", "Usuários", "Ctrl+U", &TnVKDDPProjeto::SelecionarUsuarios);
        treinados->setObjectName("treinados");
        treinados->setFrameStyle(int(QFrame::Panel) | QFrame::Sunken);
        treinados->setAlignment(Qt::AlignCenter);
        treinados->setMinimumWidth(26);
        Barra()->addWidget(treinados);
        avaliar = CriarBotao("Avaliar Implantação/Treinamento", "Avaliar", "Ctrl+A", &TnVKDDPProjeto::Avaliar);
        concluir = CriarBotao("Concluir Projeto", "Concluir", "Ctrl+L", &TnVKDDPProjeto::ConcluirProjeto);
        CriarImpressao();
    }
    /// Offers the reports that are installed; without any there is no button.
    void CriarImpressao()
    {
        auto *menu = new QMenu(this);
        for (const auto &[relatorio, caption, nome, acao] :
             {std::tuple{RelatorioProjeto, "Imprimir Projeto", "ItemProjeto", &TnVKDDPProjeto::ImprimirProjeto},
              {RelatorioOS, "Imprimir Ordem Serviço", "ItemOS", &TnVKDDPProjeto::ImprimirOS}})
            if (ProcurarClasse(relatorio))
                menu->addAction(caption, this, [this, acao] { Executar([&] { (projeto.*acao)(); }); })->setObjectName(nome);
        if (menu->isEmpty())
            return;
        doProjeto << CriarAcao("Imprimir Projeto", "Imprimir Projeto", "Ctrl+Shift+P",
                               [this, menu] { menu->popup(Barra()->mapToGlobal(Barra()->actionGeometry(doProjeto.last()).bottomLeft())); });
        doProjeto.last()->setIconText("Imprimir");
    }

    // ---- what it shows

    /// Makes the rows of new items and takes away those of items that went.
    void Listar()
    {
        std::vector<TnFraProjetoItem *> antigas = std::exchange(linhas, {});
        QWidget *anterior = rolagem;
        for (TnItemProjeto &item : projeto.Itens) {
            const auto pronta = std::ranges::find_if(antigas, [&](const auto *linha) { return linha && &linha->Item == &item; });
            TnFraProjetoItem *linha = pronta != antigas.end()
                ? std::exchange(*pronta, nullptr)
                : new TnFraProjetoItem(projeto, item, [this](const auto &acao) { Executar(acao); });
            lista->removeWidget(linha);
            lista->insertWidget(int(linhas.size()), linha);
            linhas.push_back(linha);
            for (QWidget *botao : linha->Botoes())
                setTabOrder(std::exchange(anterior, botao), botao);
        }
        const bool outroProjeto = std::ranges::count(antigas, nullptr) == 0;
        qDeleteAll(antigas);
        if (outroProjeto)
            filtro->setChecked(false);
        Atualizar();
        if (outroProjeto && std::ranges::none_of(linhas, &TnFraProjetoItem::Focar))
            rolagem->setFocus();
    }
    void Atualizar()
    {
        const TnVKDDPProjeto::TnSessao &sessao = projeto.Sessao;
        for (TnFraProjetoItem *linha : linhas)
            linha->Configurar(filtro->isChecked());
        for (QAction *botao : doProjeto)
            botao->setEnabled(sessao.CodigoProjeto);
        if (!sessao.CodigoProjeto)
            return;
        avaliar->setEnabled(sessao.TipoUsuario == 'C');
        concluir->setEnabled(sessao.TipoUsuario == 'N');
        avaliar->setToolTip(Dica(sessao.Comentario.isEmpty() ? avaliar->text() : sessao.Comentario));
        responsavel->setToolTip(Dica("Usuário Responsável: " + sessao.Responsavel));
        if (!situacao && MainForm())
            CreateStatusBar(*MainForm());
        if (situacao) {
            Escrever(*tempoItem, projeto.TextoItem);
            tempoTotal->setText(projeto.TextoTotal);
        }
    }
    static void Escrever(QLabel &painel, const QString &texto)
    {
        painel.setText(texto);
        painel.setStyleSheet(texto.startsWith('P') || texto.startsWith('I') ? "color: green" : texto.startsWith('M') ? "color: red" : "");
    }
    /// A line of its own above the main window's, where it stays in sight while the workspace is hidden.
    void CreateStatusBar(QMainWindow &principal)
    {
        situacao = new QToolBar;
        situacao->setObjectName("SituacaoProjeto");
        situacao->setMovable(false);
        QLabel *modo = CriarRotulo();
        Escrever(*modo, "Modo Projeto");
        for (QLabel *painel : {modo, tempoItem = CriarRotulo(), tempoTotal = CriarRotulo()}) {
            painel->setContentsMargins(1, 0, 9, 0);
            situacao->addWidget(painel);
        }
        principal.addToolBar(Qt::BottomToolBarArea, situacao);
        principal.installEventFilter(this);
    }

    TnVKDDPProjeto &projeto;
    QScrollArea *rolagem = new TnListaDeItens;
    QVBoxLayout *lista;
    std::vector<TnFraProjetoItem *> linhas;
    QAction *filtro, *responsavel, *avaliar, *concluir;
    QList<QAction *> doProjeto; ///< they need an open one
    QLabel *treinados = new QLabel, *tempoItem = nullptr, *tempoTotal = nullptr;
    QPointer<QToolBar> situacao;
    bool arrumado = false;
};
const TnFrmOferecido<TnVKDFPProjeto> oferta("TnVKDFPProjeto");

}

void MostrarProjeto(TnVKDDPProjeto &projeto)
{
    static QPointer<TnFrmVisual> janela;
    const bool nova = !janela;
    if (nova) {
        janela = CriarFrm(projeto).release();
        janela->setParent(MainForm(), Qt::Window);
        janela->resize(640, 600);
        janela->AoFechar = [] { janela->close(); };
        janela->Formulario().AoDestruir = [] { delete janela; };
    }
    janela->show();
    janela->raise();
    janela->activateWindow();
    if (nova)
        janela->Iniciar();
}

}
