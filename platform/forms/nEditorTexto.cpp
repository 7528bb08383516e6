#include "nEditorTexto.h"
#include "nDMPowerParam.h"
#include "nArquivoInteiro.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nIconesAcao.h"
#include "nLimites.h"
#include "nUtilArquivo.h"
#include "nUtilMascara.h"
#include <QAction>
#include <QApplication>
#include <QClipboard>
#include <QFile>
#include <QFileInfo>
#include <QHBoxLayout>
#include <QMenu>
#include <QMouseEvent>
#include <QScopeGuard>
#include <QToolButton>
#include <QValidator>

namespace {

/// Gives the text its letter case and mask while it is being typed, and keeps out characters that it can't have.
class TnForma final : public QValidator {
public:
    TnForma(const TField &campo, QObject *pai) : QValidator(pai), campo(campo) {}

    State validate(QString &texto, int &cursor) const override
    {
        const TnFieldDefinicao &definicao = campo.Definicao;
        if (std::ranges::any_of(texto, [](QChar c) { return c < u' '; })) { // pasted from several lines or cells
            texto = texto.simplified();
            cursor = std::min(cursor, int(texto.size()));
        }
        if (!definicao.ValidChars.isEmpty() && std::ranges::any_of(texto, [&](QChar c) { return !definicao.ValidChars.contains(c); }))
            return Invalid;
        if (definicao.CharCase != ecNormal)
            texto = definicao.CharCase == ecUpperCase ? texto.toUpper() : texto.toLower();
        // Signs are put in at the end only: in the middle they would jump away under the cursor.
        if (!definicao.EditMask.isEmpty() && cursor == texto.size() && !texto.isEmpty()) {
            texto = FormatarConteudoMascara(texto, definicao.EditMask);
            cursor = int(texto.size());
        }
        return Acceptable;
    }

private:
    const TField &campo;
};

}

bool TnLinhaDeTexto::PorInteiro() const
{
    const TField &campo = dono.Campo();
    const TnFieldDefinicao &definicao = campo.Definicao;
    // What is read in a way of its own is a code, such as a classification. In a password nobody sees where to correct it.
    return campo.DataType != ftString || campo.OnSetText || !definicao.EditMask.isEmpty() || !definicao.LinkLookupDataSetNome.isEmpty()
        || !definicao.PasswordChar.isEmpty();
}

void TnLinhaDeTexto::Recusar()
{
    if (!PorInteiro())
        return;
    selectAll();
    porRecusa = true;
}

/// Behind a menu that is given up one types on: what was selected stays so, as behind another program.
void TnLinhaDeTexto::focusOutEvent(QFocusEvent *evento)
{
    QFocusEvent saida(evento->type(), evento->reason() == Qt::MenuBarFocusReason ? Qt::ActiveWindowFocusReason : evento->reason());
    QLineEdit::focusOutEvent(&saida);
}

void TnLinhaDeTexto::keyPressEvent(QKeyEvent *evento)
{
    // Of a number or date the last character may be one too many. A name goes as it is shown: all of it.
    if (std::exchange(porRecusa, false) && evento->key() == Qt::Key_Backspace && !evento->modifiers() && selectedText() == text()
        && !text().isEmpty() && !text()[0].isLetter())
        end(false);
    QLineEdit::keyPressEvent(evento);
}

void TnLinhaDeTexto::focusInEvent(QFocusEvent *evento)
{
    const Qt::FocusReason motivo = evento->reason();
    if (isUndoAvailable() && !dono.Digitando() && motivo != Qt::PopupFocusReason && motivo != Qt::ActiveWindowFocusReason
        && motivo != Qt::MenuBarFocusReason)
        setText(text()); // Ctrl+Z takes back what is typed now, not what stood here before
    QLineEdit::focusInEvent(evento);
    if (dono.Recusado() && motivo == Qt::OtherFocusReason)
        Recusar(); // the keys come back from where a click has led
    const bool abriuCelula = dono.NaCelula() && evento->reason() == Qt::OtherFocusReason && QGuiApplication::mouseButtons();
    Clicada = abriuCelula || (Clicada && evento->reason() == Qt::PopupFocusReason);
    TerminarInterrompido();
}

void TnLinhaDeTexto::mousePressEvent(QMouseEvent *evento)
{
    QLineEdit::mousePressEvent(evento);
    Pressionar(*evento);
}

void TnLinhaDeTexto::Pressionar(const QMouseEvent &evento)
{
    const bool escolhe = evento.button() == Qt::LeftButton;
    if (escolhe && !QGuiApplication::mouseButtons() && !QApplication::activeWindow())
        QApplication::setActiveWindow(window()); // the desktop says so only in a moment, and the next click would be a first one again
    clicando = escolhe && hasFocus();            // what was left may have called the keys back
    TerminarInterrompido();
}

bool TnLinhaDeTexto::eventFilter(QObject *, QEvent *evento)
{
    if (evento->type() == QEvent::MouseButtonPress && !QGuiApplication::mouseButtons())
        Pressionar(static_cast<const QMouseEvent &>(*evento));
    return false;
}

/// Whether what is pasted by the mouse takes the place of all that stands there: only whoever is typing means a place in it.
bool TnLinhaDeTexto::EscolhePorInteiro() const { return PorInteiro() && (!dono.Digitando() || dono.Recusado()); }

bool TnLinhaDeTexto::event(QEvent *evento)
{
    if (evento->type() == QEvent::ContextMenu && !hasSelectedText() && EscolhePorInteiro())
        selectAll();
    return QLineEdit::event(evento);
}

void TnLinhaDeTexto::mouseReleaseEvent(QMouseEvent *evento)
{
    if (evento->button() == Qt::MiddleButton && !isReadOnly() && EscolhePorInteiro()) {
        if (const QString marcado = QGuiApplication::clipboard()->text(QClipboard::Selection); !marcado.isEmpty()) {
            selectAll();
            insert(marcado);
        }
        return;
    }
    QLineEdit::mouseReleaseEvent(evento);
    if (evento->button() == Qt::LeftButton && window()->focusWidget() == this) // else what was left has called the keys back
        TerminarClique();
}

/// A message that opens at a click, say as what was left is stored, gets its release.
void TnLinhaDeTexto::TerminarInterrompido()
{
    if (clicando && !(QGuiApplication::mouseButtons() & Qt::LeftButton))
        TerminarClique();
}

void TnLinhaDeTexto::TerminarClique()
{
    clicando = false;
    // A refused text is done with, too.
    const bool primeiro = dono.Recusado() ? std::exchange(recusado, text()) != text() : !std::exchange(Clicada, true) && !dono.Digitando();
    if (primeiro && !hasSelectedText() && PorInteiro())
        selectAll();
}

void TnLinhaDeTexto::mouseDoubleClickEvent(QMouseEvent *evento)
{
    QLineEdit::mouseDoubleClickEvent(evento);
    if (PorInteiro())
        selectAll(); // its points and bars don't part it into words
}

TnEditorTexto::TnEditorTexto(TnFraControle &dono) : TnEditor(dono), edit(new TnLinhaDeTexto(dono))
{
    dono.layout()->addWidget(edit);
    if (dono.NaCelula())
        edit->setFrame(false);
    if (!campo.Definicao.PasswordChar.isEmpty())
        edit->setEchoMode(QLineEdit::Password);
    if (campo.DataType == ftFMTBcd || campo.DataType == ftFloat)
        edit->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    if (campo.DataType == ftString) {
        if (campo.Definicao.EditMask.isEmpty() && campo.Definicao.LinkLookupDataSetNome.isEmpty() && !Conteudo() && !campo.OnSetText
            && Caracteres() > 0)
            edit->setMaxLength(Caracteres());
        edit->setValidator(new TnForma(campo, edit));
        QObject::connect(edit, &QLineEdit::inputRejected, edit, [this] {
            // Measured now, before line breaks are taken out; said afterwards, since typing clears what was said.
            if (edit->text().size() >= edit->maxLength())
                QMetaObject::invokeMethod(
                    edit,
                    [this] { this->dono.MostrarErro(QString("Cabem %1 caracteres; o resto ficou de fora.").arg(edit->maxLength()), true); },
                    Qt::QueuedConnection);
        });
    }
    QObject::connect(edit, &QLineEdit::textEdited, edit, [this] { this->dono.Digitar(); });

    if (campo.Definicao.OnMenu) {
        edit->setContextMenuPolicy(Qt::CustomContextMenu);
        QObject::connect(edit, &QWidget::customContextMenuRequested, edit, [this](const QPoint &onde) { MostrarMenu(onde); });
    }

    const TnTipoControle tipo = campo.Definicao.TipoControle;
    if (TemBotaoProprio())
        CriarBotao("buscar", campo.Definicao.Hint + " (F4)", [this] { Abrir(); });
    else if (tipo == ntcActBlob)
        CriarBotao("arquivo", "Carregar arquivo (F4)", [this] { Abrir(); });
    else if (tipo == ntcActHomePage)
        CriarBotao("abrir", "Abrir a página (F4)", [this] { Abrir(); });
    if (Conteudo())
        CriarBotao("abrir", "Abrir ou salvar o documento (Shift+F4)", [this] { AbrirCadastro(); });
}

void TnEditorTexto::CriarBotao(const QString &icone, const QString &hint, std::function<void()> acao)
{
    QAction *botao = edit->addAction(IconeAcao(icone), QLineEdit::TrailingPosition);
    botao->setToolTip(hint.trimmed());
    for (QToolButton *desenhado : edit->findChildren<QToolButton *>())
        desenhado->installEventFilter(edit);
    QObject::connect(botao, &QAction::triggered, edit, [this, acao = std::move(acao)] {
        edit->setFocus(Qt::MouseFocusReason);
        dono.Executar(acao);
    });
    ++botoes;
}

int TnEditorTexto::Caracteres() const { return campo.Definicao.MaxLength > 0 ? campo.Definicao.MaxLength : campo.Size; }

void TnEditorTexto::Mostrar()
{
    edit->Clicada = false;
    // Amounts keep the points between their thousands, unless the shown form would lose decimals or add signs.
    const bool valor = campo.DataType == ftFMTBcd && !campo.OnGetText && !campo.DisplayFormat.contains(QRegularExpression("[^#0,.]"));
    const QString texto =
        campo.Text(valor && campo.DisplayFormat.section('.', 1).size() >= (campo.DisplayFormat.isEmpty() ? 0 : campo.DecimalCount));
    // The next record may have the same value. A new one that has just been stored is no other, but its numbers are done with.
    const auto antes = std::exchange(linha, campo.DataSet().GetBookmark());
    const bool continua = antes == linha || antes == TnTabelaMem::Nenhuma, digitado = edit->isModified() && edit->PorInteiro();
    if (edit->text() == texto && continua && !digitado)
        return;
    edit->setText(texto);
    edit->setCursorPosition(0);                // the beginning of a long text says more than its end
    if (edit->window()->focusWidget() == edit) // also while a search that has just closed still is the active window
        edit->selectAll();                     // of another row: what is typed now must not mix with it
}

void TnEditorTexto::SetTexto(const QString &texto)
{
    if (!dono.Comecar())
        return;
    edit->setText(texto);
    dono.Confirmar();
}

void TnEditorTexto::InserirTexto(const QString &texto)
{
    if (dono.Comecar())
        edit->insert(texto);
}

void TnEditorTexto::Abrir()
{
    if (TemBotaoProprio()) {
        if (dono.Confirmar())
            campo.Definicao.OnButtonClick(campo);
    } else if (campo.Definicao.TipoControle == ntcActBlob) {
        CarregarArquivos();
    } else if (campo.Definicao.TipoControle == ntcActHomePage && !edit->text().trimmed().isEmpty()) {
        const QString pagina = edit->text().trimmed();
        AbrirPagina(pagina.contains(u"://") ? pagina : "https://" + pagina);
    }
}

void TnEditorTexto::MostrarMenu(const QPoint &onde)
{
    QMenu *menu = edit->createStandardContextMenu();
    menu->setAttribute(Qt::WA_DeleteOnClose);
    QAction *primeira = menu->actions().value(0);
    if (dono.Editavel())
        for (auto &[caption, acao] : campo.Definicao.OnMenu()) {
            auto *item = new QAction(QString(caption).replace(u'&', "&&"), menu);
            QObject::connect(item, &QAction::triggered, edit, [this, acao = std::move(acao)] {
                if (dono.Confirmar())
                    dono.Executar([&] { acao(campo); });
            });
            menu->insertAction(primeira, item);
        }
    menu->insertSeparator(primeira);
    menu->popup(edit->mapToGlobal(onde));
}

/// A document's content lies in the column behind the one of its name.
TField *TnEditorTexto::Conteudo() const
{
    TnClientDataSet &dados = campo.DataSet();
    TField *seguinte = campo.Index() + 1 < dados.FieldCount() ? &dados.Fields(campo.Index() + 1) : nullptr;
    return campo.Definicao.TipoControle == ntcActBlob && seguinte && seguinte->DataType >= ftMemo ? seguinte : nullptr;
}

void TnEditorTexto::CarregarConteudo(const QString &nome)
{
    QFile arquivo(nome);
    if (!arquivo.open(QIODevice::ReadOnly))
        throw Exception(QString("O arquivo \"%1\" não pôde ser lido: %2").arg(nome, arquivo.errorString()));
    campo.DataSet().Edit();
    const QByteArray bytes = arquivo.readAll();
    Conteudo()->SetValue(Conteudo()->DataType == ftMemo ? Variant(DecodificarTexto(bytes)) : Variant(bytes));
}

void TnEditorTexto::Gravar()
{
    // For a document a path brings the file, and a bare name renames the one that is there.
    const QString texto = edit->text().trimmed();
    if (!Conteudo() || texto.isEmpty() || (!texto.contains('/') && !Conteudo()->IsNull())) {
        // A registry looks at the whole row when that is stored. In a process's grid, 0 empties an amount.
        const auto regra = campo.OnValidate;
        const auto voltar = qScopeGuard([&] { campo.OnValidate = regra; });
        if (dono.NaCelula() && dynamic_cast<TnDMPowerParam *>(&dono.Modulo()))
            campo.OnValidate = [&regra](TField &digitado) {
                if (regra)
                    regra(digitado);
                if (digitado.DataType >= ftString || digitado.AsFloat() != 0)
                    ConferirLimites(digitado);
            };
        campo.SetText(edit->text());
        return;
    }
    CarregarConteudo(texto.startsWith("~/") ? QDir::homePath() + texto.mid(1) : texto);
    campo.SetText(QFileInfo(texto).fileName());
}

void TnEditorTexto::CarregarArquivos()
{
    if (!dono.Editavel() || !Conteudo())
        return;
    const QStringList arquivos = SelecionarArquivoMultiplo("Carregar arquivo", "Todos (*)");
    for (qsizetype i = 0; i < arquivos.size(); ++i) {
        if (i > 0) { // each further file gets a row of its own
            campo.DataSet().Post();
            campo.DataSet().Append();
        }
        CarregarConteudo(arquivos[i]);
        dono.Escolher(QFileInfo(arquivos[i]).fileName());
    }
}

void TnEditorTexto::AbrirCadastro()
{
    if (!Conteudo() || !dono.Confirmar() || Conteudo()->IsNull())
        return;
    const QString base = QFileInfo(campo.AsString().replace('\\', '/')).fileName(), nome = base.isEmpty() ? "documento" : base;
    const int resposta = nMessageDlg(nome, mtConfirmation, {"Abrir", "Salvar como", "Cancelar"});
    static const QTemporaryDir abertos; // the program that shows a document may read it for as long as this one runs
    const QString destino = resposta == 0 ? abertos.filePath(nome)
        : resposta == 1                   ? SelecionarArquivo("Salvar o documento", "Todos (*)", true, nome)
                                          : QString();
    if (destino.isEmpty())
        return;
    QSaveFile arquivo(destino);
    if (!GravarInteiro(arquivo, Conteudo()->AsBytes()))
        throw Exception(QString("O arquivo \"%1\" não pôde ser gravado: %2").arg(destino, arquivo.errorString()));
    if (resposta == 0)
        AbrirArquivo(destino);
}

TnFraControle::TnMedida TnEditorTexto::Medida() const
{
    int caracteres = 10;
    switch (campo.DataType) {
    case ftSmallint: caracteres = 6; break;
    case ftLargeint: caracteres = 14; break;
    case ftFMTBcd:
    case ftFloat: caracteres = 15; break;
    case ftDate: caracteres = campo.Definicao.TipoData == "ntdMesAno" ? 7 : 10; break;
    case ftTime: caracteres = 6; break;
    case ftTimeStamp: caracteres = 16; break;
    case ftString:
        caracteres = int(campo.Definicao.EditMask.section(u';', 0, 0).size());
        if (caracteres == 0)
            caracteres = Caracteres() > 0 ? std::max(Caracteres(), 3) : 12;
        break;
    default: break;
    }
    if (campo.Definicao.DisplayWidth > 0)
        caracteres = campo.Definicao.DisplayWidth;
    // Long texts are seldom as wide as their limit.
    const int largura = (caracteres > 20 ? 20 + (caracteres - 20) * 8 / 10 : caracteres) * edit->fontMetrics().horizontalAdvance(u'0');
    return {largura + 20 + botoes * 22, edit->sizeHint().height()};
}
