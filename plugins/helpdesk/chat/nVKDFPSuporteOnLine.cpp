/*
 * Shows the support chat as a window with parameters, history, a box for typing and a status line.
 * The module does the work: the window hands it the typed text through pMensagem and gets lines,
 * clearing and status back through callbacks set in CriarCaixas and CriarSituacao. Those callbacks
 * hold the window's pointer, so the destructor takes them away. Links in the history carry a
 * number into a list of texts, and a click passes the text to ReceberArquivo.
 */
#include "nCores.h"
#include "nDMConexao.h"
#include "nFormSemSelecao.h"
#include "nFrmOferecido.h"
#include "nPainelCampos.h"
#include "nPrograma.h"
#include "nTextoQueCola.h"
#include "nUtilArquivo.h"
#include "nVKDDPSuporteOnLine_U.h"
#include <QApplication>
#include <QFontDialog>
#include <QLabel>
#include <QMenu>
#include <QRegularExpression>
#include <QScrollBar>
#include <QStatusBar>
#include <QTextBrowser>
#include <QToolBar>
#include <QVBoxLayout>

using namespace nVKDDPSuporteOnLine_U;

namespace {

/// A font that each user chooses and finds again. Colours are numbers of blue, green and red.
struct TnFonte {
    const char *Chave, *Caption;
    int Tamanho, Cor;
    QFont Fonte = {};

    QString Arquivo() const
    {
        return PegarDirInis() + NomeArquivoSeguro(QString("%1.VKDFont.%2.%3.nfont").arg(Programa().Nome, nDMConexao.NomeUsuario, Chave));
    }
    void CarregarFonte(const QFont &daJanela)
    try {
        // The defaults go in first, so they stand when reading throws. Font and colour are taken
        // together or not at all: fromString works on lida, and a failed parse leaves Fonte and
        // Cor alone.
        Fonte = daJanela;
        Fonte.setPointSize(Tamanho);
        const QStringList linhas = LerArquivo(Arquivo()).split('\n');
        if (QFont lida; StringToColor(linhas.value(1)) >= 0 && lida.fromString(linhas[0])) {
            Fonte = lida;
            Cor = StringToColor(linhas[1]);
        }
    } catch (const Exception &) {
        // Nobody has chosen one.
    }
    void GravarFonte() const { GravarArquivo(Fonte.toString() + '\n' + ColorToString(Cor), Arquivo()); }

    QColor Tinta() const { return CorDoNumero(Cor); }
    QTextCharFormat Formato() const
    {
        QTextCharFormat formato;
        formato.setFont(Fonte);
        formato.setForeground(Tinta());
        return formato;
    }
};

class TnVKDFPSuporteOnLine : public TnFrmVisual, public IFormSemSelecao {
public:
    explicit TnVKDFPSuporteOnLine(TnDM &modulo) : TnFrmVisual(modulo), chat(static_cast<TnVKDDPSuporteOnLine &>(modulo))
    {
        for (TnFonte &fonte : FFont)
            fonte.CarregarFonte(font());
        CriarBotoesDoModulo();
        CriarMenus();
        CriarCaixas();
        CriarSituacao();
    }
    ~TnVKDFPSuporteOnLine() override
    {
        chat.AoAdicionar = nullptr;
        chat.AoLimpar = chat.AoMudarSituacao = nullptr;
        chat.Campo("pMensagem").OnChange = nullptr;
        delete parametros; // it still speaks to the module's form
    }

    void Iniciar() override { parametros->FocarPrimeiro(); }
    bool ConfirmarDigitacao() override { return parametros->Confirmar(); }
    bool PodeFechar() override
    {
        // Stays false, and the window open, if DoCloseQuery ends without an answer.
        bool pode = false;
        Executar([&] { pode = chat.DoCloseQuery(); });
        return pode;
    }

private:
    void Focar(TField &campo) override
    {
        // pMensagem isn't on the parameter panel but has its own box, so the panel can't focus it.
        if (&campo != &chat.Campo("pMensagem"))
            parametros->Focar(campo);
        else if (isVisible())
            mensagem->setFocus();
    }
    bool event(QEvent *evento) override
    {
        const QEvent::Type tipo = evento->type();
        // Losing activation or being hidden ends in SetAtivo(false); a window activated while not
        // visible counts as inactive too.
        if (tipo == QEvent::WindowActivate || tipo == QEvent::WindowDeactivate || tipo == QEvent::Show || tipo == QEvent::Hide)
            chat.SetAtivo(isVisible() && (tipo == QEvent::WindowActivate || tipo == QEvent::Show));
        return TnFrmVisual::event(evento);
    }

    void CriarMenu(QMenu *menu, const QString &caption, const QString &tecla, std::function<bool()> pode)
    {
        menu->setTitle(caption);
        // Taken before CriarAcao adds the button, the count is the index of the new one: after 5
        // actions it is 5. An action inserted in front later would shift it.
        const qsizetype posicao = Barra()->actions().size();
        CriarAcao(caption, caption, tecla, [=, this] {
            const QRect botao = Barra()->actionGeometry(Barra()->actions()[posicao]);
            if (pode())
                menu->popup(Barra()->mapToGlobal(botao.bottomLeft()));
        });
    }
    void CriarMenus()
    {
        auto *fontes = new QMenu(this);
        for (TnFonte &fonte : FFont)
            fontes->addAction(fonte.Caption, this, [&] { Executar([&] { ConfigFontClick(fonte); }); });
        CriarMenu(fontes, "Configurar Fontes", "Ctrl+L", [] { return true; });
        if (chat.MenuVNC.empty())
            return;
        auto *atendentes = new QMenu(this);
        // QMenu takes a single & for a shortcut mark, so it is doubled. The action holds its own
        // copy of the attendant and doesn't depend on MenuVNC afterwards.
        for (const auto &atendente : chat.MenuVNC)
            atendentes->addAction(QString(atendente.Nome).replace('&', "&&"), this,
                                  [this, atendente] { Executar([&] { chat.ConectarVNC(atendente); }); });
        CriarMenu(atendentes, "VNC (Suporte Remoto)", "Ctrl+E", [this] { return chat.PodeUsarVNC(); });
    }

    void CriarCaixas()
    {
        parametros = new TnPainelCampos(chat, this, {"pCODIGOSERVICOMODULO", "pEmailUsuario"});
        parametros->setFixedHeight(parametros->sizeHint().height());
        parametros->AoTerminar = [this] { mensagem->setFocus(); };
        Corpo()->addWidget(parametros);
        // The weights share out the spare height, 4 parts for the history and 1 for the message.
        // Tab moves to the next widget instead of being typed.
        const auto incluir = [this](QTextEdit *caixa, const TField &campo, int peso) {
            caixa->setObjectName(campo.FieldName);
            caixa->setToolTip(campo.Definicao.Hint);
            caixa->setTabChangesFocus(true);
            Corpo()->addWidget(new QLabel(campo.Caption()));
            Corpo()->addWidget(caixa, peso);
        };
        incluir(historico, chat.Campo("pHistorico"), 4);
        // Otherwise the browser would try to follow the anchor itself, whose href is just a number
        // into links.
        historico->setOpenLinks(false);
        connect(historico, &QTextBrowser::anchorClicked, this,
                [this](const QUrl &link) { Executar([&] { chat.ReceberArquivo(links.value(link.fragment().toInt())); }); });
        chat.AoLimpar = [this] { historico->clear(); };
        chat.AoAdicionar = [this](const QString &linha, int estilo) { Adicionar(linha, estilo); };

        incluir(mensagem, chat.Campo("pMensagem"), 1);
        mensagem->setAcceptRichText(false);
        UsarFonteDaMensagem();
        connect(mensagem, &QTextEdit::textChanged, this, [this] { chat.Param("pMensagem") = Digitado(); });
        // The comparison breaks the circle of textChanged, parameter and OnChange. Without it,
        // setPlainText could run while somebody types and put the cursor back at the start.
        chat.Campo("pMensagem").OnChange = [this](TField &campo) {
            if (campo.AsString() != Digitado())
                mensagem->setPlainText(campo.AsString());
        };
    }
    /// As it was typed: toPlainText() would turn no-break spaces into blanks.
    QString Digitado() const
    {
        // Enter and Shift+Enter leave different separators in the document; both become CR LF, so
        // a break counts as two characters.
        return mensagem->document()->toRawText().replace(QChar::ParagraphSeparator, "\r\n").replace(QChar::LineSeparator, "\r\n");
    }

    void CriarSituacao()
    {
        auto *barra = new QStatusBar;
        barra->setSizeGripEnabled(false);
        auto *numero = new QLabel, *situacao = new QLabel, *etapa = new QLabel;
        numero->setMinimumWidth(110);
        situacao->setMinimumWidth(80);
        etapa->setMinimumWidth(100);
        etapa->setObjectName("etapa");
        for (QLabel *painel : {numero, situacao, etapa})
            barra->addWidget(painel);
        layout()->addWidget(barra);
        chat.AoMudarSituacao = [=, this] {
            numero->setText(QString("Atendimento: %1").arg(chat.FNUMEROATENDIMENTO));
            situacao->setText(chat.FFECHADO ? " CONCLUÍDO" : "");
            etapa->setText(chat.Etapa);
        };
        chat.AoMudarSituacao();
    }

    void Adicionar(const QString &linha, int estilo)
    {
        // A path may have blanks: it goes to the end of its line.
        static const QRegularExpression link(R"(file://\d+|file://[^\r\n]+|https?://[^\s<>"]*[^\s<>".,;:!?)])");
        // Styles 0 to 2 pick a history font; a value outside, the message's 3 included, falls back
        // to 0.
        const QTextCharFormat formato = FFont[estilo >= 0 && estilo < DaMensagem ? estilo : 0].Formato();
        QTextCursor fim(historico->document());
        fim.movePosition(QTextCursor::End);
        // An empty document already has one block; a new one would leave a blank line above the
        // first text.
        if (!fim.atStart())
            fim.insertBlock();
        qsizetype escrito = 0;
        // escrito marks how far linha is written. With a match from 5 to 14, mid(0, 5) goes in
        // plain, the match as an anchor, and the rest starts at 14.
        for (const QRegularExpressionMatch &achado : link.globalMatch(linha)) {
            fim.insertText(linha.mid(escrito, achado.capturedStart() - escrito), formato);
            QTextCharFormat ancora = formato;
            ancora.setAnchor(true);
            // The size before the append is the index the text gets: with 2 links stored, the new
            // one is #2.
            ancora.setAnchorHref(QString("#%1").arg(links.size())); // its text, not what a QUrl would make of it
            ancora.setFontUnderline(true);
            links << achado.captured();
            fim.insertText(achado.captured(), ancora);
            escrito = achado.capturedEnd();
        }
        fim.insertText(linha.mid(escrito), formato);
        historico->verticalScrollBar()->setValue(historico->verticalScrollBar()->maximum());
        // An embedded window that is hidden comes forward for a new line, but not while a modal
        // window is open.
        if (parentWidget() && isHidden() && !QApplication::activeModalWidget()) // behind another tab
            ShowForm(chat);
    }

    void UsarFonteDaMensagem()
    {
        mensagem->setStyleSheet("color: " + FFont[DaMensagem].Tinta().name());
        mensagem->setFont(FFont[DaMensagem].Fonte);
    }
    void ConfigFontClick(TnFonte &fonte)
    {
        bool escolhida = false;
        const QFont nova = QFontDialog::getFont(&escolhida, fonte.Fonte, this, fonte.Caption);
        if (!escolhida)
            return;
        // Without a new colour the old one stays, and the font is still saved. Lines already in
        // the history keep their format; Adicionar uses the new one from the next line on.
        fonte.Fonte = nova;
        fonte.Cor = EscolherCor(fonte.Cor).value_or(fonte.Cor);
        fonte.GravarFonte();
        &fonte == &FFont[DaMensagem] ? UsarFonteDaMensagem() : historico->setFont(nova);
    }

    // With blue in the high byte, 0xFF0000 is pure blue, not red. DaMensagem is the index of the
    // message font and also the upper bound for history styles.
    static constexpr int DaMensagem = 3, Verde = 0x008000, Azul = 0xFF0000;
    TnFonte FFont[4] = {{"0", "Histórico Sistema", 9, 0},
                        {"1", "Histórico Cliente", 11, Verde},
                        {"2", "Histórico Suporte", 11, Azul},
                        {"Mensagem", "Mensagem", 11, Verde}};
    TnVKDDPSuporteOnLine &chat;
    TnPainelCampos *parametros = nullptr;
    QTextBrowser *historico = new QTextBrowser;
    QTextEdit *mensagem = new TnTextoQueCola<QTextEdit>;
    // Grows with the history and isn't emptied by AoLimpar, so a number never comes to mean
    // another text.
    QStringList links;
};
const TnFrmOferecido<TnVKDFPSuporteOnLine> oferta("TnVKDFPSuporteOnLine");

}
