#include "nFraControle.h"
#include "nCampoNaTela.h"
#include "nCorControle.h"
#include "nCores.h"
#include "nDialogos.h"
#include "nEditorTexto.h"
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nPeriodoDoCampo.h"
#include "nUtil.h"
#include <QApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QPointer>
#include <QScrollArea>
#include <QStyle>
#include <QTimer>

namespace {

const TField *CampoDoControleComFoco()
{
    for (const QWidget *parte = QApplication::focusWidget(); parte; parte = parte->parentWidget())
        if (const auto *controle = dynamic_cast<const TnFraControle *>(parte))
            return &controle->Campo();
    return nullptr;
}

}

/// The reason of a refusal. A click on it leads to its field and puts it away; none of several quick ones is for what it covers.
class TnAvisoDoCampo final : public QLabel {
public:
    TnAvisoDoCampo(QWidget *pai, TnFraControle &dono, std::function<void()> aoSair) : QLabel(pai)
    {
        setObjectName("aviso");
        setTextFormat(Qt::PlainText);
        setWordWrap(true);
        setFocusPolicy(Qt::ClickFocus);
        setFocusProxy(&dono);
        saida.setSingleShot(true);
        connect(&saida, &QTimer::timeout, this, std::move(aoSair));
    }
    void Dizer(const QString &texto)
    {
        saida.stop();
        setText(texto);
    }
    /// A quick typist looks up only in the next field, and a click may be for the one beneath.
    void Despedir() { saida.start(QGuiApplication::mouseButtons() ? 0 : 3000); }

protected:
    void mousePressEvent(QMouseEvent *) override { saida.start(QApplication::doubleClickInterval()); }

private:
    QTimer saida;
};

static void Colorir(TField &campo, int cor)
{
    for (QWidget *widget : QApplication::allWidgets())
        if (auto *controle = dynamic_cast<TnFraControle *>(widget); controle && &controle->Campo() == &campo)
            controle->setStyleSheet("QLineEdit, QComboBox, QTextEdit, QPlainTextEdit { background: " + CorDoNumero(cor).name() + " }");
}
[[maybe_unused]] static const bool colore = (FOnColorirControle = Colorir, true);

TnFraControle::TnFraControle(TnDMCampos &modulo, TField &campo, QWidget *pai, bool naCelula)
    : QWidget(pai), modulo(modulo), campo(campo), naCelula(naCelula)
{
    ProcurarCampoComFoco = CampoDoControleComFoco;
    auto *lado = new QHBoxLayout(this);
    lado->setContentsMargins(0, 0, 0, 0);
    lado->setSpacing(6);
    editor = CriarEditor(*this);
    QWidget *foco = editor->Foco();
    setFocusProxy(foco);
    foco->installEventFilter(this);
    if (!campo.Definicao.Hint.isEmpty())
        foco->setToolTip(campo.Definicao.Hint);
    Atualizar();
    campo.DataSet().Observar(this);
}

TnFraControle::~TnFraControle()
{
    editor->Foco()->removeEventFilter(this); // it loses the keys with the message, and would send that away once more
    campo.DataSet().DeixarDeObservar(this);
    if (aviso)
        delete aviso;
}

TnFraControle::TnMedida TnFraControle::Medida() const { return editor->Medida(); }
QString TnFraControle::GetAsString() const { return editor->Texto(); }
void TnFraControle::SetAsString(const QString &texto) { editor->SetTexto(texto); }
void TnFraControle::InserirTexto(const QString &texto) { editor->InserirTexto(texto); }
void TnFraControle::SelecionarConteudo() { editor->SelecionarConteudo(); }

// ---- typing

bool TnFraControle::Comecar()
{
    if (digitando)
        return true;
    if (!editavel)
        return false;
    digitando = true; // before the row is told: its answer must not overwrite what is being typed
    try {
        campo.DataSet().Edit();
    } catch (const std::exception &erro) {
        digitando = false;
        Atualizar();
        nShowException(erro);
        return false;
    }
    EsquecerErro();
    return true;
}

bool TnFraControle::Confirmar()
{
    if (!digitando || gravando)
        return true;
    gravando = true;
    try {
        campo.DataSet().Edit(); // a rule may have ended the edition in the meantime
        const Variant antes = campo.AsVariant();
        const TnPeriodoDigitado periodo(PeriodoDe(modulo, campo));
        editor->Gravar();
        Mudou(antes);
    } catch (const EAbort &) {
        gravando = false;
        Desistir();
        return false;
    } catch (const std::exception &erro) {
        gravando = false;
        MostrarErro(MensagemDe(erro));
        if (auto *linha = dynamic_cast<TnLinhaDeTexto *>(editor->Foco()))
            linha->Recusar();
        return false;
    }
    gravando = digitando = false;
    EsquecerErro();
    Atualizar();
    return true;
}

/// The same choice may be picked again.
void TnFraControle::Mudou(const Variant &antes)
{
    if (antes == campo.AsVariant())
        return;
    mudou = true;
    saiu = false;
    if (campo.Definicao.OnChange)
        campo.Definicao.OnChange(campo);
}

void TnFraControle::Desistir()
{
    const bool apagado = std::exchange(digitando, false);
    EsquecerErro();
    Atualizar();
    if (apagado && campo.Definicao.OnDigitar)
        campo.Definicao.OnDigitar(campo, GetAsString());
}

bool TnFraControle::DesistirDoDigitado()
{
    if (!digitando)
        return false;
    Desistir();
    SelecionarConteudo();
    return true;
}

void TnFraControle::Digitar()
{
    if (Comecar() && campo.Definicao.OnDigitar)
        campo.Definicao.OnDigitar(campo, GetAsString());
}

void TnFraControle::Escolher(const Variant &valor)
{
    // Who only looks at the choices and takes the same one again changes nothing.
    const bool igual = !digitando && !campo.DataSet().Editando() && campo.AsVariant() == valor;
    if (igual || !Comecar()) {
        Atualizar();
        return;
    }
    try {
        const Variant antes = campo.AsVariant();
        campo.SetValue(valor);
        Mudou(antes);
        EsquecerErro();
    } catch (const EAbort &) {
    } catch (const std::exception &erro) {
        MostrarErro(MensagemDe(erro));
    }
    digitando = false;
    Atualizar();
}

void TnFraControle::Executar(const std::function<void()> &acao)
{
    try {
        acao();
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
}

// ---- the reason of a refusal, under the control

void TnFraControle::MostrarErro(const QString &texto, bool podeSeguir)
{
    QWidget *fundo = parentWidget() ? parentWidget() : this;
    if (!aviso)
        aviso = new TnAvisoDoCampo(fundo, *this, [this] { EsquecerErro(); });
    aviso->Dizer(texto);
    aviso->setAttribute(Qt::WA_TransparentForMouseEvents, podeSeguir);
    linhaDoErro = campo.DataSet().GetBookmark();
    aviso->ensurePolished();
    const auto medir = [&](int maior) {
        const int largura = qMin(aviso->fontMetrics().size(0, texto).width() + 20, maior);
        aviso->resize(largura, aviso->heightForWidth(largura));
    };
    medir(420);
    // A long form scrolls in what is around it.
    const QWidget *janela = fundo->isWindow() ? fundo : fundo->parentWidget();
    const QRect visivel = fundo->rect() & QRect(fundo->mapFrom(janela, QPoint()), janela->size());
    const int topo = visivel.top(), base = topo + visivel.height();
    QPoint lugar = mapTo(fundo, QPoint(0, height() + 2));
    if (const int sobra = lugar.y() + aviso->height() - base; sobra > 0) {
        const int acima = mapTo(fundo, QPoint(0, -aviso->height() - 2)).y();
        const int aoLado = editor->Foco()->mapTo(fundo, QPoint(editor->Foco()->width() + 6, 0)).x();
        lugar.setY(acima >= topo ? acima : qMax(topo, lugar.y() - sobra));
        if (acima < topo && fundo->width() - aoLado > 120) { // a panel of two rows has no room above either
            medir(qMin(fundo->width() - aoLado, 420));
            lugar = {aoLado, qBound(topo, mapTo(fundo, QPoint()).y(), qMax(topo, base - aviso->height()))};
        }
    }
    lugar.setX(qBound(0, lugar.x(), qMax(0, fundo->width() - aviso->width())));
    aviso->move(lugar);
    aviso->raise();
    aviso->show();
    Configurar();
}

void TnFraControle::RepetirErro()
{
    if (Recusado())
        MostrarErro(aviso->text());
}

void TnFraControle::EsquecerErro()
{
    if (aviso && !aviso->isHidden()) {
        aviso->hide();
        Configurar();
    }
}

// ---- following the field

void TnFraControle::Configurar()
{
    const TnClientDataSet &dados = campo.DataSet();
    const bool pode = dados.Active() && modulo.PodeAlterarEnabled(campo);
    if (pode != editavel || estilo.isNull()) {
        editavel = pode;
        if (!pode && naCelula && editor->Foco()->hasFocus())
            parentWidget()->setFocus(); // the cell of a key that has been written closes; the grid keeps the focus
        editor->Travar(!pode);
    }
    // A control that only shows can be reached with the mouse, to copy from it, and is no stop on the way of the keys.
    editor->Foco()->setFocusPolicy(editavel && campo.Definicao.TabStop ? Qt::StrongFocus : Qt::ClickFocus);
    const bool falta = campo.Required && editavel && !digitando && dados.Editando() && campo.IsNull();
    const QString novo = aviso && !aviso->isHidden() ? "erro" : !editavel ? "leitura" : falta ? "falta" : "normal";
    if (novo == estilo)
        return;
    estilo = novo;
    QWidget *foco = editor->Foco();
    foco->setProperty("estado", estilo);
    foco->style()->unpolish(foco);
    foco->style()->polish(foco);
}

void TnFraControle::Atualizar()
{
    if (aviso && !aviso->isHidden() && !digitando) { // it goes with its record; a new one that has just been stored is no other
        const auto antes = std::exchange(linhaDoErro, campo.DataSet().GetBookmark());
        if (antes != linhaDoErro && antes != TnTabelaMem::Nenhuma)
            EsquecerErro();
    }
    if (!digitando && !gravando)
        editor->Mostrar();
    Configurar();
}

void TnFraControle::Reaparecer()
{
    if (!digitando && !gravando)
        editor->Reaparecer();
}

void TnFraControle::showEvent(QShowEvent *evento)
{
    QWidget::showEvent(evento);
    Reaparecer();
}

void TnFraControle::DadosMudaram(TnClientDataSet &)
{
    editor->Esquecer();
    Atualizar();
}

void TnFraControle::RegistroMudou(TnClientDataSet &)
{
    digitando = mudou = saiu = false;
    EsquecerErro();
    Atualizar();
}

void TnFraControle::CampoMudou(TnClientDataSet &, TField &mudado)
{
    // A link shows a row that other fields of its key choose too.
    if (&mudado == &campo || campo.Definicao.LinkKeyFields.contains(mudado.FieldName, Qt::CaseInsensitive))
        Atualizar();
}

void TnFraControle::CampoConfigurado(TnClientDataSet &, TField &configurado)
{
    if (&configurado == &campo)
        Atualizar();
}

// ---- focus and keys

bool TnFraControle::ConfirmarComTecla()
{
    if (!Confirmar())
        return false;
    // After a search or question the window is active again only in a moment. The focus moves on now, and controls must see it.
    if (!isActiveWindow())
        QApplication::setActiveWindow(window());
    return true;
}

bool TnFraControle::Tecla(QKeyEvent &tecla)
{
    const auto modificadores = tecla.modifiers() & ~Qt::KeypadModifier;
    switch (tecla.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (naCelula) // the grid has seen it, and must not see it again from here
            return true;
        if (editor->VariasLinhas() || (modificadores & ~Qt::ShiftModifier) || !AoAvancar)
            return false;
        if (ConfirmarComTecla())
            AoAvancar(modificadores & Qt::ShiftModifier);
        return true;
    case Qt::Key_Tab:
    case Qt::Key_Backtab: return !(modificadores & Qt::ControlModifier) && !ConfirmarComTecla();
    case Qt::Key_Escape: return DesistirDoDigitado();
    case Qt::Key_F4:
    case Qt::Key_Down:
        if (tecla.key() == Qt::Key_F4 ? modificadores & ~Qt::ShiftModifier : modificadores != Qt::AltModifier)
            return false;
        Executar([this, cadastro = bool(modificadores & Qt::ShiftModifier)] {
            const QPointer<TnFraControle> resta(this); // its cell may close while the other window is open
            cadastro ? editor->AbrirCadastro() : editor->Abrir();
            if (resta && AoAbrir)
                AoAbrir();
        });
        return true;
    case Qt::Key_Period:
        // The point of the number pad stands where the comma should.
        if (!(tecla.modifiers() & Qt::KeypadModifier) || (campo.DataType != ftFMTBcd && campo.DataType != ftFloat))
            return false;
        editor->InserirTexto(",");
        return true;
    default: return false;
    }
}

bool TnFraControle::eventFilter(QObject *objeto, QEvent *evento)
{
    switch (evento->type()) {
    case QEvent::ShortcutOverride:
        // Esc takes the typed text back, and F4 opens what the field has, before they mean anything to the form.
        if (const int tecla = static_cast<QKeyEvent *>(evento)->key();
            (digitando && tecla == Qt::Key_Escape) || (tecla == Qt::Key_F4 && TemOQueAbrir(campo))) {
            evento->accept();
            return true;
        }
        break;
    case QEvent::KeyPress:
        if (Tecla(*static_cast<QKeyEvent *>(evento)))
            return true;
        if (const auto *tecla = static_cast<QKeyEvent *>(evento);
            tecla->modifiers() & Qt::ControlModifier && (tecla->key() == Qt::Key_Tab || tecla->key() == Qt::Key_Backtab)) {
            evento->ignore(); // it leads to another tab; a list would look for a choice that begins with it
            return true;
        }
        break;
    case QEvent::MouseButtonPress:
        // Behind a message the keys may have gone back to what was refused: a list would open over it, and take what is typed there.
        if (!QGuiApplication::mouseButtons() && window()->focusWidget() != editor->Foco())
            return true;
        break;
    case QEvent::Wheel:
        // The wheel scrolls the form; it must not change a choice on its way.
        if (!editor->VariasLinhas()) {
            evento->ignore();
            return true;
        }
        break;
    case QEvent::FocusIn: {
        const Qt::FocusReason motivo = static_cast<QFocusEvent *>(evento)->reason();
        if (motivo == Qt::PopupFocusReason || motivo == Qt::ActiveWindowFocusReason || motivo == Qt::MenuBarFocusReason)
            break;
        if (campo.Definicao.OnEnter)
            Executar([this] { campo.Definicao.OnEnter(campo); });
        if (motivo != Qt::MouseFocusReason) {
            // Whoever comes from another part of the window must see where the keys go.
            for (QWidget *parte = parentWidget(); parte; parte = parte->parentWidget())
                if (auto *rolagem = qobject_cast<QScrollArea *>(parte))
                    rolagem->ensureWidgetVisible(this);
            if (!digitando)
                QTimer::singleShot(0, this, [this] {
                    if (!digitando && editor->Foco()->hasFocus())
                        SelecionarConteudo();
                });
        }
        break;
    }
    case QEvent::FocusOut: {
        const Qt::FocusReason motivo = static_cast<QFocusEvent *>(evento)->reason();
        if (motivo != Qt::PopupFocusReason && motivo != Qt::ActiveWindowFocusReason && motivo != Qt::MenuBarFocusReason)
            Saindo();
        break;
    }
    default: break;
    }
    return QWidget::eventFilter(objeto, evento);
}

bool TnFraControle::ConfirmarESair()
{
    if (!Confirmar())
        return false;
    if (!std::exchange(mudou, false))
        return true;
    saiu = true; // also where it moves the cursor itself, or sends it to another field
    const TnSaida saida = ReagirASaida();
    if (saida == FicaAqui) {
        saiu = false;
        mudou = true;
        SelecionarConteudo(); // to be typed anew
    }
    return saida == Livre;
}

TnFraControle::TnSaida TnFraControle::ReagirASaida()
{
    if (!campo.Definicao.OnExit)
        return Livre;
    try {
        campo.Definicao.OnExit(campo);
    } catch (const EAbort &) {
    } catch (const std::exception &erro) {
        // What is wrong with another field can only be mended there.
        if (const auto *outro = dynamic_cast<const EnField *>(&erro); outro && outro->Campo != campo.FieldName) {
            QTimer::singleShot(0, this, [this, recusa = *outro] {
                nShowException(recusa);
                modulo.EdFocusedField(recusa.Campo);
            });
            return VaiAoOutro;
        }
        MostrarErro(MensagemDe(erro));
        return FicaAqui;
    }
    return Livre;
}

void TnFraControle::Saindo()
{
    const bool ativa = isActiveWindow();
    const bool fica = !Confirmar() || (!std::exchange(saiu, false) && ReagirASaida() == FicaAqui);
    mudou &= fica;
    if (ativa && !QApplication::activeWindow()) // behind a question, as above: the next field must see that it gets the keys
        QApplication::setActiveWindow(window());
    if (!fica && aviso)
        aviso->Despedir();
    if (fica)
        QTimer::singleShot(0, this, [this] {
            if (!isVisible()) // the person may have gone to another form
                return;
            // What is refused elsewhere would take them back, and so on for ever.
            for (const QWidget *parte = QApplication::focusWidget(); parte; parte = parte->parentWidget())
                if (const auto *outro = dynamic_cast<const TnFraControle *>(parte); outro && outro != this && outro->Recusado())
                    return;
            if (QWidget *lista = QApplication::activePopupWidget()) // the clicked one would take what is typed here
                lista->close();
            setFocus(Qt::OtherFocusReason);
        });
}
