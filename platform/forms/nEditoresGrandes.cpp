/*
 * Supplies the field editors that need room: plain text, page source, formatted text and pictures,
 * handed out by the four functions at the end. An editor puts its widgets into the layout of the
 * TnFraControle it serves and keeps bare pointers to them, as Qt's parents own them. Mostrar
 * carries the value from the field to the widget, and in the text editors does so with signals
 * blocked, so that showing isn't taken for typing. What is typed is announced through Digitar and
 * reaches the field in Gravar. A picture is never typed: loading, pasting and clearing give it to
 * Escolher at once, so its Gravar has nothing to do.
 */
#include "nEditoresGrandes.h"
#include "nArquivoInteiro.h"
#include "nDialogos.h"
#include "nEstilo.h"
#include "nExcecoes.h"
#include "nImagem.h"
#include "nTextoQueCola.h"
#include "nUtilArquivo.h"
#include <QApplication>
#include <QBuffer>
#include <QClipboard>
#include <QFile>
#include <QFontDatabase>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QMimeData>
#include <QPainter>
#include <QPlainTextEdit>
#include <QTextList>
#include <QToolButton>
#include <QToolTip>
#include <QVBoxLayout>

namespace {

// Follows the control's own font: with a line spacing of 15, four lines ask for 15 * 4 + 16 = 76
// pixels. The font must be set before the height is asked for.
int AlturaDeLinhas(const QWidget &controle, int linhas) { return controle.fontMetrics().lineSpacing() * linhas + 16; }

// Between typing and Gravar the widget is ahead of the field, so Texto reads the widget here and
// not the field as the base does.
class TnEditorMemo : public TnEditor {
public:
    // Inside the constructor "dono" is the parameter, which the lambda doesn't capture; hence
    // this->dono there.
    explicit TnEditorMemo(TnFraControle &dono) : TnEditor(dono), edit(new TnTextoQueCola<QPlainTextEdit>(&dono))
    {
        dono.layout()->addWidget(edit);
        // Tab leads on to the next field, so no tab character can be typed here.
        edit->setTabChangesFocus(true);
        // Also fires when SetTexto or InserirTexto changes the text, which therefore counts as
        // typed; Mostrar alone keeps it quiet.
        QObject::connect(edit, &QPlainTextEdit::textChanged, edit, [this] { this->dono.Digitar(); });
    }

    QWidget *Foco() const override { return edit; }
    void Mostrar() override
    {
        // Setting the same text again would throw the cursor back to the start and lose the undo
        // history.
        const QString texto = campo.Text(false);
        if (edit->toPlainText() == texto)
            return;
        const QSignalBlocker calado(edit);
        edit->setPlainText(texto);
    }
    void Gravar() override { campo.SetText(edit->toPlainText()); }
    QString Texto() const override { return edit->toPlainText(); }
    void SetTexto(const QString &texto) override { edit->setPlainText(texto); }
    void InserirTexto(const QString &texto) override { edit->insertPlainText(texto); }
    void Travar(bool sim) override { edit->setReadOnly(sim); }
    /// One key must not replace a long text: it goes on where it was left, or at its end.
    void SelecionarConteudo() override
    {
        // A cursor at position 0 is taken as not yet placed and goes to the end; at any other
        // position it stays.
        if (edit->textCursor().atStart())
            edit->moveCursor(QTextCursor::End);
    }
    void Abrir() override
    {
        // Without a handler nothing is confirmed either. With one, Confirmar comes first, and the
        // handler isn't called when that returns false.
        if (campo.Definicao.OnButtonClick && dono.Confirmar())
            campo.Definicao.OnButtonClick(campo);
    }
    bool VariasLinhas() const override { return true; }
    TnFraControle::TnMedida Medida() const override { return {700, AlturaDeLinhas(*edit, 4), true}; }

protected:
    QPlainTextEdit *edit;
};

/// The source of a page or style sheet, which more often comes from a file than from the keys.
class TnEditorHtml final : public TnEditorMemo {
public:
    // The base has already made the text and put it in the layout, so the button lands to its
    // right.
    explicit TnEditorHtml(TnFraControle &dono) : TnEditorMemo(dono), carregar(new QToolButton(&dono))
    {
        QFont fonte = QFontDatabase::systemFont(QFontDatabase::FixedFont);
        fonte.setPixelSize(13);
        edit->setFont(fonte);
        // A line of source stays on one row, however long, and is scrolled sideways.
        edit->setLineWrapMode(QPlainTextEdit::NoWrap);
        carregar->setText("Carregar… (F4)");
        carregar->setFocusPolicy(Qt::NoFocus);
        // The cast is needed for the stretch and the alignment, which QLayout::addWidget doesn't
        // take. It relies on the layout of dono being a QHBoxLayout.
        static_cast<QHBoxLayout *>(dono.layout())->addWidget(carregar, 0, Qt::AlignTop);
        QObject::connect(carregar, &QToolButton::clicked, edit, [this] { this->dono.Executar([this] { Abrir(); }); });
    }

    // The button follows the lock, but Abrir asks Editavel as well, since it can be called without
    // the button.
    void Travar(bool sim) override
    {
        TnEditorMemo::Travar(sim);
        carregar->setEnabled(!sim);
    }
    // Replaces the base's version altogether: OnButtonClick isn't consulted for this kind of
    // field.
    void Abrir() override
    {
        if (!dono.Editavel())
            return;
        // An empty name leaves the field as it was; otherwise the file replaces the whole text.
        const QString nome = SelecionarArquivo("Carregar arquivo", "Leiautes e páginas (*.xsl *.xslt *.xml *.htm *.html);;Todos (*)");
        if (!nome.isEmpty())
            dono.Escolher(LerArquivo(nome));
    }
    TnFraControle::TnMedida Medida() const override { return {700, AlturaDeLinhas(*edit, 8), true}; }

private:
    QToolButton *carregar;
};

// Keeps in mostrado the string last shown or written. Together with the document's modified flag
// it tells Mostrar whether the widget still matches the field.
class TnEditorRico final : public TnEditor {
public:
    explicit TnEditorRico(TnFraControle &dono) : TnEditor(dono), edit(new TnTextoQueCola<QTextEdit>(&dono)), botoes(new QWidget(&dono))
    {
        auto *coluna = new QVBoxLayout;
        coluna->setSpacing(2);
        // Becomes the layout of botoes, through which CriarBotao adds its buttons; it must exist
        // before the first of them. The order of the calls below is the order on screen.
        auto *linha = new QHBoxLayout(botoes);
        linha->setContentsMargins(0, 0, 0, 0);
        linha->setSpacing(2);
        coluna->addWidget(botoes);
        coluna->addWidget(edit, 1);
        static_cast<QHBoxLayout *>(dono.layout())->addLayout(coluna);
        edit->setTabChangesFocus(true);
        QObject::connect(edit, &QTextEdit::textChanged, edit, [this] { this->dono.Digitar(); });

        // Anything heavier than Normal counts as bold: 600 or 700 goes back to 400, and 400 goes
        // to 700. CriarBotao returns the button so that its letter can be drawn in the style it
        // gives.
        CriarBotao("N", "Negrito", Qt::CTRL | Qt::Key_B, [this] {
            edit->setFontWeight(edit->fontWeight() > QFont::Normal ? QFont::Normal : QFont::Bold);
        })->setFont(Fonte([](QFont &f) { f.setBold(true); }));
        CriarBotao("I", "Itálico", Qt::CTRL | Qt::Key_I, [this] {
            edit->setFontItalic(!edit->fontItalic());
        })->setFont(Fonte([](QFont &f) { f.setItalic(true); }));
        CriarBotao("S", "Sublinhado", Qt::CTRL | Qt::Key_U, [this] {
            edit->setFontUnderline(!edit->fontUnderline());
        })->setFont(Fonte([](QFont &f) { f.setUnderline(true); }));
        linha->addSpacing(8);
        CriarBotao("Esquerda", "Alinhar à esquerda", Qt::CTRL | Qt::SHIFT | Qt::Key_L, [this] { edit->setAlignment(Qt::AlignLeft); });
        CriarBotao("Centro", "Centralizar", Qt::CTRL | Qt::SHIFT | Qt::Key_E, [this] { edit->setAlignment(Qt::AlignHCenter); });
        CriarBotao("Justificado", "Justificar", Qt::CTRL | Qt::SHIFT | Qt::Key_J, [this] { edit->setAlignment(Qt::AlignJustify); });
        linha->addSpacing(8);
        CriarBotao("A+", "Letra maior", Qt::CTRL | Qt::Key_Plus, [this] { Aumentar(1); });
        CriarBotao("A−", "Letra menor", Qt::CTRL | Qt::Key_Minus, [this] { Aumentar(-1); });
        // Inside a list this takes out just the paragraph with the cursor; the other items stay.
        // Elsewhere it starts a new list.
        CriarBotao("• Lista", "Lista", Qt::CTRL | Qt::SHIFT | Qt::Key_8, [this] {
            if (QTextList *lista = edit->textCursor().currentList())
                lista->remove(edit->textCursor().block());
            else
                edit->textCursor().createList(QTextListFormat::ListDisc);
        });
        linha->addStretch(1);
    }

    QWidget *Foco() const override { return edit; }
    void Mostrar() override
    {
        // Compared with mostrado and not with toHtml, which writes a whole page of its own: a
        // field holding "<b>a</b>" would never match it, and the text would be reset, cursor
        // included, at each call.
        const QString texto = campo.AsString();
        if (texto == mostrado && !edit->document()->isModified())
            return;
        const QSignalBlocker calado(edit);
        mostrado = texto;
        // Text without tags goes in as plain, since HTML would run its lines together: "a", a line
        // break and "b" stay two lines.
        Qt::mightBeRichText(texto) ? edit->setHtml(texto) : edit->setPlainText(texto);
        // From here on, modified means changed since it was shown.
        edit->document()->setModified(false);
    }
    void Gravar() override
    {
        // An emptied document still yields a page of tags from toHtml, so emptiness is asked of
        // the document and stored as an empty Variant. mostrado gets just what the field gets, and
        // gets it first: a Mostrar that follows finds nothing to do and leaves the cursor alone.
        mostrado = edit->document()->isEmpty() ? QString() : edit->toHtml();
        edit->document()->setModified(false);
        campo.SetValue(mostrado.isEmpty() ? Variant() : Variant(mostrado));
    }
    // The bare words without their formats, unlike what Gravar stores.
    QString Texto() const override { return edit->toPlainText(); }
    void SetTexto(const QString &texto) override { edit->setPlainText(texto); }
    void InserirTexto(const QString &texto) override { edit->insertPlainText(texto); }
    void Travar(bool sim) override
    {
        edit->setReadOnly(sim);
        // In a cell the buttons stay hidden even when the text can be edited. Their shortcuts work
        // all the same, because the actions belong to the text and not to the buttons.
        botoes->setVisible(!sim && !dono.NaCelula());
    }
    void SelecionarConteudo() override {}
    bool VariasLinhas() const override { return true; }
    TnFraControle::TnMedida Medida() const override { return {700, AlturaDeLinhas(*edit, 12), true}; }

private:
    template <class Mudanca> QFont Fonte(Mudanca mudar) const
    {
        QFont fonte = botoes->font();
        mudar(fonte);
        return fonte;
    }
    // Button and shortcut share one QAction, so both pass the same check before the text is
    // touched.
    QToolButton *CriarBotao(const char *texto, const char *hint, QKeyCombination tecla, std::function<void()> acao)
    {
        auto *botao = new QToolButton(botoes);
        botao->setText(QString::fromUtf8(texto));
        botao->setAutoRaise(true);
        botao->setFocusPolicy(Qt::NoFocus); // the text keeps its selection
        auto *comando = new QAction(edit);
        const QKeySequence teclas(tecla);
        comando->setShortcut(teclas);
        // The keys count just while this text has the focus, so several editors in one window can
        // use the same ones.
        comando->setShortcutContext(Qt::WidgetShortcut);
        edit->addAction(comando);
        botao->setToolTip(QString("%1 (%2)").arg(QString::fromUtf8(hint), teclas.toString(QKeySequence::NativeText)));
        // Read-only stops the user's keys but not calls such as setFontWeight. Comecar has to
        // agree first, or a locked text could still be formatted.
        QObject::connect(comando, &QAction::triggered, edit, [this, acao = std::move(acao)] {
            if (dono.Comecar())
                acao();
        });
        QObject::connect(botao, &QToolButton::clicked, comando, &QAction::trigger);
        botoes->layout()->addWidget(botao);
        return botao;
    }
    void Aumentar(int pontos)
    {
        // fontPointSize is 0 where the text has no size of its own, and then the widget's font is
        // the start: from 9 points, A+ gives 10. The result stays within 6 and 72.
        const qreal atual = edit->fontPointSize() > 0 ? edit->fontPointSize() : edit->font().pointSizeF();
        edit->setFontPointSize(qBound(6.0, atual + pontos, 72.0));
    }

    QTextEdit *edit;
    QWidget *botoes;
    QString mostrado;
};

/// Shows a picture as large as its room allows.
class TnQuadro final : public QWidget {
public:
    explicit TnQuadro(QWidget *pai) : QWidget(pai) {}
    std::function<void()> AoDigitar; ///< leads to the field that what is typed is for
    void Mostrar(const QByteArray &bytes)
    {
        // Kept apart from the picture itself, so that painting can tell a field without bytes from
        // bytes that can't be read as an image.
        vazio = bytes.isEmpty();
        imagem = QPixmap::fromImage(LerImagem(bytes));
        // Without this, a new picture of the same size would go on showing the scaled copy of the
        // old one.
        mostrada = {};
        update();
    }

protected:
    void keyPressEvent(QKeyEvent *tecla) override
    {
        const QString texto = tecla->text();
        // Passes on what would begin a text, such as "a", "A" or a 5 from the keypad. Space, Enter
        // and keys with Ctrl or Alt take the usual way.
        if (texto.isEmpty() || !texto[0].isPrint() || texto[0].isSpace() || tecla->modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier))
            return QWidget::keyPressEvent(tecla);
        // Has to be set before the first key arrives, as calling an empty std::function throws. It
        // is expected to move the focus; the same key then goes to the new field, so the first
        // letter isn't lost. Sent back to this widget, it would come round here without end.
        AoDigitar();
        if (QWidget *foco = QApplication::focusWidget(); foco && foco != this)
            QApplication::sendEvent(foco, tecla);
        else // it would go unnoticed
            QToolTip::showText(mapToGlobal(rect().center()), "Aqui vai uma imagem: F4 carrega o arquivo, Tab segue adiante.", this);
    }
    void paintEvent(QPaintEvent *) override
    {
        QPainter pintor(this);
        pintor.fillRect(rect(), Estilo::Papel);
        pintor.setPen(hasFocus() ? Estilo::Destaque : Estilo::Linha);
        // The outline is drawn one pixel beyond the rectangle's size, so without the -1 its right
        // and bottom edges would be cut off.
        pintor.drawRect(rect().adjusted(0, 0, -1, -1));
        if (imagem.isNull()) {
            pintor.setPen(Estilo::TextoFraco);
            pintor.drawText(rect(), Qt::AlignCenter | Qt::TextWordWrap, vazio ? "Sem imagem" : "O arquivo não é uma imagem");
            return;
        }
        QSize tamanho = imagem.size();
        // Shrinks but never enlarges, leaving 2 pixels on each side. In a widget of 204 x 104, a
        // picture of 400 x 300 becomes 133 x 100, and one of 100 x 80 stays as it is.
        if (tamanho.width() > width() - 4 || tamanho.height() > height() - 4)
            tamanho.scale(size() - QSize(4, 4), Qt::KeepAspectRatio);
        QRect lugar(QPoint(), tamanho);
        lugar.moveCenter(rect().center());
        // The smooth copy is kept between paints and made again when the size to draw changes or
        // Mostrar has emptied it.
        if (mostrada.size() != tamanho) // with the thin lines of a drawing
            mostrada = imagem.scaled(tamanho, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        pintor.drawPixmap(lugar, mostrada);
    }

private:
    QPixmap imagem, mostrada;
    bool vazio = true;
};

class TnEditorImagem final : public TnEditor {
public:
    explicit TnEditorImagem(TnFraControle &dono) : TnEditor(dono), quadro(new TnQuadro(&dono))
    {
        quadro->setFocusPolicy(Qt::StrongFocus);
        quadro->setMinimumSize(120, 90);
        quadro->AoDigitar = [this] { this->dono.Modulo().SelecionarProximoControl(); };
        // 0 means that no width was given, and the frame then takes the room there is.
        if (const int largura = Largura())
            quadro->setFixedWidth(largura);
        auto *lado = static_cast<QHBoxLayout *>(dono.layout());
        lado->addWidget(quadro, 1);
        // In a cell the picture stands alone. The shortcuts are made along with the buttons, so
        // paste, copy and delete don't exist there either, and salvar stays null.
        if (dono.NaCelula())
            return;
        auto *coluna = new QVBoxLayout;
        coluna->setSpacing(4);
        lado->addLayout(coluna);
        // F4 is just the tooltip here: the empty sequence gives the action no shortcut.
        CriarBotao(coluna, "Carregar…", "F4", QKeySequence(), true, [this] { Abrir(); });
        CriarBotao(coluna, "Colar", nullptr, QKeySequence::Paste, true, [this] { Colar(); });
        // Saving leaves the field as it is, so Travar doesn't touch this button; Mostrar enables
        // it when there are bytes.
        salvar = CriarBotao(coluna, "Salvar como…", nullptr, QKeySequence::Copy, false, [this] { Salvar(); });
        CriarBotao(coluna, "Limpar", nullptr, QKeySequence::Delete, true, [this] { this->dono.Escolher({}); });
        coluna->addStretch(1);
    }

    QWidget *Foco() const override { return quadro; }
    void Mostrar() override
    {
        const QByteArray bytes = campo.AsBytes();
        quadro->Mostrar(bytes);
        if (salvar)
            salvar->setEnabled(!bytes.isEmpty());
    }
    void Gravar() override {}
    void Travar(bool sim) override
    {
        for (QToolButton *botao : mudam)
            botao->setEnabled(!sim);
    }
    void Abrir() override
    {
        // A handler takes the place of the file dialog, and is called before Editavel is asked.
        if (campo.Definicao.OnButtonClick) {
            campo.Definicao.OnButtonClick(campo);
            return;
        }
        if (!dono.Editavel())
            return;
        const QString nome = SelecionarArquivo("Carregar imagem", "Imagens (*.jpg *.jpeg *.png *.bmp *.gif);;Todos (*)");
        if (nome.isEmpty())
            return;
        QFile arquivo(nome);
        if (!arquivo.open(QIODevice::ReadOnly))
            throw Exception(QString("O arquivo \"%1\" não pôde ser lido: %2").arg(nome, arquivo.errorString()));
        const QByteArray bytes = arquivo.readAll();
        // Decoded just as a test: the field gets the bytes of the file unchanged, not a new
        // encoding of them.
        if (QImage::fromData(bytes).isNull())
            throw Exception(QString("O arquivo \"%1\" não é uma imagem.").arg(nome));
        dono.Escolher(bytes);
    }
    // "largura=200" asks for 200 + 120 = 320; without a width, 300 takes its place and gives 420.
    TnFraControle::TnMedida Medida() const override { return {(Largura() ? Largura() : 300) + 120, 160}; }

private:
    // Takes all that follows "largura=" as one number, so it must come last in Styles. Where it is
    // missing, or other text follows the digits, the result is 0.
    int Largura() const { return campo.Definicao.Styles.section("largura=", 1).toInt(); }
    // With muda the action alters the field: its button is listed for Travar, and the action
    // itself asks Editavel, because a shortcut doesn't pass through the button.
    QToolButton *CriarBotao(QVBoxLayout *coluna, const char *texto, const char *tecla, const QKeySequence &atalho, bool muda,
                            std::function<void()> acao)
    {
        auto *botao = new QToolButton(&dono);
        botao->setText(QString::fromUtf8(texto));
        botao->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        botao->setToolTip(tecla ? QString::fromLatin1(tecla) : atalho.toString(QKeySequence::NativeText));
        botao->setFocusPolicy(Qt::NoFocus);
        coluna->addWidget(botao);
        if (muda)
            mudam.push_back(botao);
        auto *comando = new QAction(quadro);
        comando->setShortcut(atalho);
        comando->setShortcutContext(Qt::WidgetShortcut);
        quadro->addAction(comando);
        QObject::connect(comando, &QAction::triggered, quadro, [this, muda, acao = std::move(acao)] {
            if (!muda || dono.Editavel())
                dono.Executar(acao);
        });
        QObject::connect(botao, &QToolButton::clicked, comando, [this, comando] {
            // What is typed elsewhere goes into its field first: a photo may store the row.
            for (QWidget *parte = quadro->window()->focusWidget(); parte; parte = parte->parentWidget())
                if (auto *aberto = dynamic_cast<TnFraControle *>(parte); aberto && !aberto->Confirmar())
                    return;
            quadro->setFocus(Qt::MouseFocusReason);
            comando->trigger();
        });
        return botao;
    }
    void Colar()
    {
        const QImage imagem = QApplication::clipboard()->image();
        if (imagem.isNull())
            throw Exception("Não há uma imagem na área de transferência.");
        QImage papel(imagem.size(), QImage::Format_RGB32); // photos are stored as JPEG, which has no see-through parts
        // A new QImage holds arbitrary memory, and see-through parts let it show; on white they
        // come out white.
        papel.fill(Qt::white);
        // This painter lives for one statement, so it has let go of the image before save reads
        // it.
        QPainter(&papel).drawImage(0, 0, imagem);
        QByteArray bytes;
        QBuffer saida(&bytes);
        papel.save(&saida, "JPEG", 92);
        dono.Escolher(bytes);
    }
    void Salvar() const
    {
        // The copy keys lead here even while the button is disabled, so an empty field has to be
        // caught again.
        const QByteArray bytes = campo.AsBytes();
        if (bytes.isEmpty())
            return;
        const QString nome = SelecionarArquivo("Salvar imagem", "Imagens (*.jpg);;Todos (*)", true, "imagem.jpg");
        // QSaveFile touches nothing on disk until it is opened, so making it with an empty name
        // does no harm.
        QSaveFile arquivo(nome);
        if (!nome.isEmpty() && !GravarInteiro(arquivo, bytes))
            throw Exception(QString("O arquivo \"%1\" não pôde ser gravado: %2").arg(nome, arquivo.errorString()));
    }

    TnQuadro *quadro;
    QToolButton *salvar = nullptr;
    // The buttons that alter the field, which Travar switches on and off; empty in a cell.
    std::vector<QToolButton *> mudam;
};

}

std::unique_ptr<TnEditor> CriarEditorMemo(TnFraControle &dono) { return std::make_unique<TnEditorMemo>(dono); }
std::unique_ptr<TnEditor> CriarEditorHtml(TnFraControle &dono) { return std::make_unique<TnEditorHtml>(dono); }
std::unique_ptr<TnEditor> CriarEditorRico(TnFraControle &dono) { return std::make_unique<TnEditorRico>(dono); }
std::unique_ptr<TnEditor> CriarEditorImagem(TnFraControle &dono) { return std::make_unique<TnEditorImagem>(dono); }
