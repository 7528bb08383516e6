#include "nTeclado.h"
#include "nEscolhaAberta.h"
#include <QAction>
#include <QApplication>
#include <QMenuBar>
#include <QMessageBox>
#include <QPushButton>
#include <QShortcut>
#include <QThread>
#include <QTimer>
#include <xcb/xcb.h>

// Qt has it for what brings the desktop's events, without a header for programs. A change of theirs shows when this is built.
class QWindowSystemInterface {
public:
    static bool handleExtendedKeyEvent(QWindow *, ulong timestamp, QEvent::Type, int key, Qt::KeyboardModifiers, quint32 nativeScanCode,
                                       quint32 nativeVirtualKey, quint32 nativeModifiers, const QString &text, bool autorep, ushort count,
                                       bool tryShortcutOverride);
    static void setSynchronousWindowSystemEvents(bool enable);
    static bool flushWindowSystemEvents(QEventLoop::ProcessEventsFlags = QEventLoop::AllEvents);
};

static QElapsedTimer ultimoGesto;

qint64 SemNinguem() { return ultimoGesto.isValid() ? ultimoGesto.elapsed() : std::numeric_limits<qint64>::max(); }

void EnfileirarTecla(QWindow &janela, QEvent::Type tipo, QKeyCombination tecla, const QString &texto, bool repetida, ulong hora)
{
    QWindowSystemInterface::handleExtendedKeyEvent(&janela, hora, tipo, tecla.key(), tecla.keyboardModifiers(), 0, 0, 0, texto, repetida, 1,
                                                   true);
}

namespace {

constexpr Qt::Key Aviso = Qt::Key_unknown; ///< no key at all: it says that the next one's turn has come
constexpr int Desktop = 250;               ///< by then it has given the keys of a window that has closed to another one

QWidget *WidgetDe(const QWindow *janela)
{
    for (QWidget *widget : QApplication::topLevelWidgets())
        if (janela && widget->windowHandle() == janela && widget->isVisible())
            return widget;
    return nullptr;
}

bool AtrasDoModal(const QWidget &janela)
{
    const QWidget *modal = QApplication::activeModalWidget();
    for (const QWidget *parte = &janela; modal && parte; parte = parte->parentWidget())
        if (parte == modal)
            return false;
    return modal;
}

/// The window whose shortcut this is.
const QWidget *DonoDoAtalho(const QObject &receptor)
{
    if (receptor.isWidgetType())
        return static_cast<const QWidget *>(&receptor);
    if (const auto *acao = qobject_cast<const QAction *>(&receptor))
        for (const QObject *dono : acao->associatedObjects())
            if (dono->isWidgetType() && static_cast<const QWidget *>(dono)->isVisible())
                return static_cast<const QWidget *>(dono);
    return qobject_cast<const QWidget *>(receptor.parent());
}

bool NaoPedida(const QWidget *modal) { return dynamic_cast<const INaoPedida *>(modal) || qobject_cast<const QMessageBox *>(modal); }

/// Whoever closes it is told nothing any more.
bool SoAvisa(const QWidget *modal)
{
    const auto *pergunta = dynamic_cast<const IPergunta *>(modal);
    return NaoPedida(modal) && !(pergunta && pergunta->TemEscolha());
}

using TnResposta = std::unique_ptr<void, decltype(&free)>;

/// Before the dialog in front of it is taken away: a key that comes while no window has them would be lost. The desktop is asked who has
/// them: after long work Qt doesn't know yet that the person has gone to another program.
void DarTeclas(const QWindow &janela)
{
    const auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    if (!x11 || !x11->connection())
        return;
    xcb_connection_t *tela = x11->connection();
    const TnResposta resposta(xcb_get_input_focus_reply(tela, xcb_get_input_focus(tela), nullptr), free);
    const auto *comTeclas = static_cast<const xcb_get_input_focus_reply_t *>(resposta.get());
    if (comTeclas && std::ranges::any_of(QGuiApplication::allWindows(), [&](const QWindow *uma) {
            return uma->handle() && uma->winId() == comTeclas->focus && uma->isModal() && uma->transientParent() == &janela;
        }))
        xcb_set_input_focus(tela, XCB_INPUT_FOCUS_PARENT, xcb_window_t(janela.winId()), XCB_CURRENT_TIME);
}

/// Whether the desktop gives the keys to no window, or to one that is gone.
bool TeclasPerdidas()
{
    const auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    if (!x11 || !x11->connection() || QGuiApplication::focusWindow())
        return false;
    xcb_connection_t *tela = x11->connection();
    constexpr std::string_view Nome = "_NET_ACTIVE_WINDOW";
    const TnResposta nome(xcb_intern_atom_reply(tela, xcb_intern_atom(tela, true, Nome.size(), Nome.data()), nullptr), free);
    if (!nome)
        return false;
    const auto pedido = xcb_get_property(tela, false, xcb_setup_roots_iterator(xcb_get_setup(tela)).data->root,
                                         static_cast<xcb_intern_atom_reply_t *>(nome.get())->atom, XCB_ATOM_WINDOW, 0, 1);
    const TnResposta ativa(xcb_get_property_reply(tela, pedido, nullptr), free);
    const auto *resposta = static_cast<xcb_get_property_reply_t *>(ativa.get());
    if (!resposta || xcb_get_property_value_length(resposta) < int(sizeof(xcb_window_t)))
        return false;
    const auto janela = *static_cast<const xcb_window_t *>(xcb_get_property_value(resposta));
    return !TnResposta(xcb_get_window_attributes_reply(tela, xcb_get_window_attributes(tela, janela), nullptr), free);
}

constexpr int Olhada = 200;           ///< milliseconds that a person needs at least to see a window, and to press a key for it
constexpr ulong Passo = 420;          ///< milliseconds from one letter of a text to the next, also of a slow typist
constexpr ulong Pausa = 1000;         ///< … in which nobody who is typing a text presses nothing
constexpr int Volta = 5;              ///< … until the line is looked at again
constexpr int Voltas = Passo / Volta; ///< counted, since a program that stands still doesn't hear the next letter

/// Shift, an accent and the like only say how the next key is meant.
bool SoMudaOutra(const QKeyEvent &tecla)
{
    const auto entre = [&](Qt::Key primeira, Qt::Key ultima) { return tecla.key() >= primeira && tecla.key() <= ultima; };
    return entre(Qt::Key_Shift, Qt::Key_ScrollLock) || entre(Qt::Key_Dead_Grave, Qt::Key_Dead_Longsolidusoverlay)
        || tecla.key() == Qt::Key_AltGr;
}

/// Where there is no text, nobody puts an accent and its letter together, but both may be on their way to one.
std::shared_ptr<QKeyEvent> ComAcento(const QKeyEvent &tecla, QChar &acento)
{
    static const QString acentos = "\u0300\u0301\u0302\u0303\u0304\u0306\u0307\u0308";
    std::shared_ptr<QKeyEvent> comoVeio(tecla.clone());
    if (tecla.type() != QEvent::KeyPress)
        return comoVeio;
    if (SoMudaOutra(tecla)) {
        if (const int qual = tecla.key() - Qt::Key_Dead_Grave; qual >= 0 && qual < acentos.size())
            acento = acentos[qual];
        return comoVeio;
    }
    const QChar antes = std::exchange(acento, {});
    const QString texto = (tecla.text() + (tecla.key() == Qt::Key_C ? QChar(0x327) : antes)).normalized(QString::NormalizationForm_C);
    if (antes.isNull() || tecla.text().size() != 1 || texto.size() != 1) // they don't belong together
        return comoVeio;
    const auto composta =
        std::make_shared<QKeyEvent>(tecla.type(), tecla.key(), tecla.modifiers(), tecla.nativeScanCode(), tecla.nativeVirtualKey(),
                                    tecla.nativeModifiers(), texto, tecla.isAutoRepeat(), ushort(tecla.count()));
    composta->setTimestamp(tecla.timestamp());
    return composta;
}

/// It does something, other than text and the keys that move through a form.
bool EhComando(const QKeyEvent &tecla)
{
    return tecla.modifiers() & (Qt::ControlModifier | Qt::AltModifier) || (tecla.key() >= Qt::Key_F1 && tecla.key() <= Qt::Key_F35);
}

bool EhTexto(const QKeyEvent &tecla)
{
    return !EhComando(tecla) && !tecla.text().isEmpty() && tecla.text()[0].isPrint() && tecla.key() != Qt::Key_Space;
}

/// "s" and "a" may begin a name, and so may "C" and a blank. "s" and "3", "s" and "C" with Shift, or "s" and "s" are an answer and what
/// comes after it.
bool SegueNaPalavra(const QKeyEvent &letra, const QKeyEvent &outra)
{
    const bool maiuscula = letra.text()[0].isLetter() && outra.modifiers() & Qt::ShiftModifier && !(letra.modifiers() & Qt::ShiftModifier);
    return outra.key() == Qt::Key_Space || (EhTexto(outra) && outra.key() != letra.key() && !outra.text()[0].isDigit() && !maiuscula);
}

}

TnTeclado::TnTeclado()
{
    qApp->installNativeEventFilter(this);
    if (const auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>(); x11 && x11->connection()) {
        constexpr std::string_view Nome = "WM_DELETE_WINDOW";
        const auto pedido = xcb_intern_atom(x11->connection(), false, Nome.size(), Nome.data());
        if (const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&free)> nome{xcb_intern_atom_reply(x11->connection(), pedido, nullptr),
                                                                                 free})
            pedidoDeFechar = nome->atom;
    }
}

bool TnTeclado::Tomar(QObject &receptor, QEvent &evento)
{
    // By address: the browser's objects don't say what they are.
    const auto deFora = [&] {
        return evento.spontaneous()
            && std::ranges::any_of(QGuiApplication::allWindows(), [&](const QObject *janela) { return janela == &receptor; });
    };
    switch (evento.type()) {
    case QEvent::Show:
    case QEvent::Hide:
        if (receptor.isWidgetType() && !evento.spontaneous())
            if (const auto &janela = static_cast<const QWidget &>(receptor); janela.isWindow())
                evento.type() == QEvent::Show ? Abriu(janela) : Fechou(janela);
        return false;
    case QEvent::WindowUnblocked:
        if (receptor.isWindowType())
            DarTeclas(static_cast<const QWindow &>(receptor));
        return false;
    case QEvent::FocusIn:
        if (deFora()) {
            recebeu.start();
            Reenviar();
        }
        return false;
    case QEvent::Shortcut: {
        digitada = nullptr;
        const QWidget *dono = DonoDoAtalho(receptor);
        return dono && AtrasDoModal(*dono);
    }
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        return deFora() && !Clicou(static_cast<QWindow &>(receptor), static_cast<const QMouseEvent &>(evento));
    case QEvent::MouseButtonRelease: return deFora() && SoAbriu(static_cast<const QMouseEvent &>(evento));
    case QEvent::MouseMove:
        if (deFora())
            AcompanharPonteiro(static_cast<const QMouseEvent &>(evento));
        return false;
    case QEvent::Wheel: return deFora() && !EmDia(static_cast<QWindow &>(receptor));
    case QEvent::Close: // Alt+F4 is one more click, but a window that the program itself closes isn't
        return std::exchange(fechar, false) && deFora() && !EmDia(static_cast<QWindow &>(receptor));
    case QEvent::ShortcutOverride:
        if (!deFora() || Propria(static_cast<const QKeyEvent &>(evento)))
            return false;
        evento.accept(); // it is looked for among the shortcuts when its turn comes
        return true;
    case QEvent::KeyPress:
    case QEvent::KeyRelease: {
        const auto &tecla = static_cast<const QKeyEvent &>(evento);
        return deFora() && !Propria(tecla) && Chegou(static_cast<QWindow &>(receptor), tecla);
    }
    case QEvent::InputMethod: return Composta(receptor, static_cast<const QInputMethodEvent &>(evento));
    default: return false;
    }
}

// ---- modal windows

void TnTeclado::Abriu(const QWidget &janela)
{
    Fechando(); // forgets the ones that have ended: this window may get an event loop in their place
    if (janela.isModal()) {
        modais.push_back({&janela, thread()->loopLevel()});
        recebeu.start();
    }
    if (!fila.empty())
        Acordar();
}

void TnTeclado::Fechou(const QWidget &janela)
{
    for (TnModal &modal : modais)
        modal.Fechada |= modal.Janela == &janela;
    fechou.start();
    if (!fila.empty() || !retidas.empty())
        Acordar();
    if (!janela.isModal())
        return;
    if (janela.parentWidget()) // a second question opens before the desktop has given the keys back, and belongs to no window
        anterior = janela.parentWidget()->window();
    else if (anterior == &janela)
        anterior = nullptr;
    QTimer::singleShot(Desktop, this, [this] { // two dialogs may have closed at once
        if (QWidget *agora = DeAgora(); agora && TeclasPerdidas())
            agora->activateWindow();
    });
}

/// Whether the topmost dialog has been closed and its caller doesn't know it yet: its event loop still handles what is there.
bool TnTeclado::Fechando()
{
    while (!modais.empty() && modais.back().Fechada && thread()->loopLevel() <= modais.back().Nivel)
        modais.pop_back();
    return !modais.empty() && modais.back().Fechada;
}

/// The window that has the keys now, also where the desktop will say so only in a moment.
QWidget *TnTeclado::DeAgora() const
{
    if (QWidget *modal = QApplication::activeModalWidget())
        return modal;
    return QApplication::activeWindow() ? QApplication::activeWindow() : anterior.data();
}

// ---- keys on their way from the desktop

/// A key for a window that is blocked, or gone, would be lost before anybody sees it: it waits until the new window has the keys, and
/// is sent again.
bool TnTeclado::nativeEventFilter(const QByteArray &tipo, void *mensagem, qintptr *)
{
    if (tipo != "xcb_generic_event_t")
        return false;
    auto *evento = static_cast<xcb_key_press_event_t *>(mensagem);
    constexpr int Reenviada = 0x80;
    const int qual = evento->response_type & ~Reenviada;
    if (qual == XCB_CLIENT_MESSAGE)
        fechar |=
            static_cast<xcb_client_message_event_t *>(mensagem)->data.data32[0] == pedidoDeFechar && !QApplication::activeModalWidget();
    if (qual != XCB_KEY_PRESS && qual != XCB_KEY_RELEASE)
        return false;
    const QWindowList janelas = QGuiApplication::allWindows();
    if (std::ranges::none_of(janelas, [&](const QWindow *uma) { return uma->handle() && uma->winId() == evento->event; }))
        if (const QWidget *agora = DeAgora(); agora && agora->windowHandle())
            evento->event = xcb_window_t(agora->windowHandle()->winId());
    if (evento->response_type & Reenviada && reenviadas > 0) {
        --reenviadas;
        return false;
    }
    if (!reenviadas && retidas.empty() && !Retendo()) // none overtakes those that wait
        return false;
    retidas.emplace_back(static_cast<const char *>(mensagem), qsizetype(sizeof *evento));
    QTimer::singleShot(Desktop, this, &TnTeclado::Reenviar); // also where no window gets them
    Reenviar();
    return true;
}

/// Whether the desktop still gives the keys to a window that a new one has blocked, or to none: an input method would lose them.
bool TnTeclado::Retendo() const
{
    if (!QGuiApplication::focusWindow())
        return fechou.isValid() && fechou.elapsed() < Desktop;
    const QWidget *comTeclas = WidgetDe(QGuiApplication::focusWindow());
    return comTeclas && AtrasDoModal(*comTeclas) && !NaoPedida(QApplication::activeModalWidget()) && !QApplication::activePopupWidget();
}

void TnTeclado::Reenviar()
{
    const auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    const QWidget *agora = DeAgora();
    if (retidas.empty() || !x11 || Retendo() || !agora || !agora->windowHandle())
        return;
    const auto janela = xcb_window_t(agora->windowHandle()->winId());
    for (QByteArray &tecla : std::exchange(retidas, {})) {
        reinterpret_cast<xcb_key_press_event_t *>(tecla.data())->event = janela;
        xcb_send_event(x11->connection(), false, janela, 0, tecla.data());
        ++reenviadas;
    }
    xcb_flush(x11->connection());
}

/// A letter with its accent comes past the keys that wait: "São" would become "ãSo".
bool TnTeclado::Composta(const QObject &receptor, const QInputMethodEvent &letra)
{
    const QString antes = std::exchange(acento, letra.preeditString());
    mostraAcentos |= !acento.isEmpty();
    if (!acento.isEmpty() || letra.commitString().isEmpty() || letra.replacementLength() || !receptor.isWidgetType()
        || receptor.inherits("QQuickWidget"))
        return acento.size() == 1; // shown already, it would be in the way of the keys that wait
    // An accent alone: somebody leaves the field. Where a key that waited does that, the letter itself is still to come.
    if (const bool segue = nivel == thread()->loopLevel(); antes == letra.commitString() && (segue || fila.empty()))
        return segue;
    QWindow *janela = static_cast<const QWidget &>(receptor).window()->windowHandle();
    for (const QEvent::Type tipo : {QEvent::KeyPress, QEvent::KeyRelease})
        if (mostraAcentos) {
            fila.push_back({std::make_shared<QKeyEvent>(tipo, Qt::Key_unknown, Qt::NoModifier, letra.commitString()), janela, false});
            fila.back().Evento->setTimestamp(pressionada);
        } else if (janela)
            EnfileirarTecla(*janela, tipo, Qt::Key_unknown, letra.commitString(), false, pressionada);
    if (!fila.empty())
        Acordar();
    return true;
}

// ---- keys

bool TnTeclado::Chegou(QWindow &janela, const QKeyEvent &tecla)
{
    if (tecla.key() == Aviso && tecla.text().isEmpty() && !tecla.nativeScanCode()) {
        if (std::exchange(vez, false)) {
            QWindowSystemInterface::flushWindowSystemEvents(); // a dialog that this key opens would keep out those that have come already
            Passar();
        }
        return true;
    }
    ultimoGesto.start();
    // Quick strokes, as of a scanner or over a slow network, come together and only look like a key that is held down.
    const bool segurada = tecla.isAutoRepeat() && tecla.timestamp() - pressionada > 8;
    if (tecla.type() == QEvent::KeyPress) {
        pressionada = tecla.timestamp();
        voltas = 0;
    }
    // Held down, it doesn't run ahead of the program; a letter or digit is never left out.
    const auto espera = [&](const TnTecla &outra) { return outra.Evento->type() == tecla.type() && outra.Evento->key() == tecla.key(); };
    if (!segurada || (!tecla.text().isEmpty() && tecla.text()[0].isPrint()) || std::ranges::none_of(fila, espera)) {
        // Work can be given up at any time, also by whoever has typed on meanwhile.
        const bool desiste =
            tecla.type() == QEvent::KeyPress && tecla.key() == Qt::Key_Escape && dynamic_cast<const IAguarde *>(WidgetDe(&janela));
        const QWidget *dela = WidgetDe(&janela);
        const bool fecha = tecla.key() == Qt::Key_Return || tecla.key() == Qt::Key_Enter || tecla.key() == Qt::Key_Escape;
        const bool repetida = fecha && solta && tecla.timestamp() == solta; // Qt doesn't always say so
        const bool cedo = SoAvisa(dela) && (repetida || recebeu.elapsed() < Olhada);
        fila.insert(desiste ? fila.begin() : fila.end(), {ComAcento(tecla, acentoSolto), cedo ? nullptr : &janela, segurada});
        Acordar();
    }
    if (tecla.type() == QEvent::KeyRelease)
        solta = tecla.timestamp();
    return true;
}

/// The next key comes when the event loop has been round: all that the last one has left for later is done by then.
void TnTeclado::Acordar(int demora)
{
    if (!relogio)
        relogio = startTimer(demora);
}

void TnTeclado::timerEvent(QTimerEvent *)
{
    killTimer(std::exchange(relogio, 0));
    Reenviar();
    if (fila.empty())
        return;
    // By way of the desktop's own events: while the program waits for an answer from outside, those of the keyboard are kept out.
    const QWidget *agora = DeAgora();
    QWindow *janela = agora ? agora->windowHandle() : nullptr;
    if (!janela)
        janela = fila.front().Janela;
    vez = janela;
    if (janela)
        EnfileirarTecla(*janela, QEvent::KeyRelease, Aviso, {});
    else
        fila.clear(); // no window is left
}

/// What was typed before a click comes before it. False when the click has nowhere to go any more.
bool TnTeclado::EmDia(QWindow &clicada)
{
    const QPointer<QWindow> viva(&clicada);
    voltas = Voltas; // who clicks isn't typing a text
    while (!fila.empty() && Destino(fila.front()) != Esperar)
        Passar();
    return viva && !Fechando();
}

/// False when the click isn't to be delivered, or has been already.
bool TnTeclado::Clicou(QWindow &janela, const QMouseEvent &evento)
{
    ultimoGesto.start();
    // The second of two quick clicks is still meant for what has closed at the first one, and not for what lies beneath.
    const QPoint onde = evento.globalPosition().toPoint();
    if (clique.Hora && evento.timestamp() - clique.Hora < ulong(QApplication::doubleClickInterval())
        && (onde - clique.Onde).manhattanLength() < QApplication::startDragDistance() && (!clique.Janela || !clique.Janela->isVisible())) {
        clique.Hora = evento.timestamp(); // nor is a third one
        return false;
    }
    const QPointer<QWidget> aberta = QApplication::activePopupWidget(); // the keys before the click may close it
    const bool atrasado = !aberta && !janela.isVisible();
    clique = {};
    if (!EmDia(janela))
        return false;
    // A menu that was given up leaves the keys in the menu bar. A click elsewhere gives them back, and is one from the field that had them.
    if (auto *menus = qobject_cast<QMenuBar *>(QApplication::focusWidget());
        menus && !aberta && !menus->rect().contains(menus->mapFromGlobal(onde))) {
        QKeyEvent esc(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
        QCoreApplication::sendEvent(menus, &esc);
    }
    const QWidget *atras = DeAgora();
    // With a submenu open, the first menu gets the clicks on both.
    const bool noAberta = aberta && aberta->isVisible() && aberta->geometry().contains(onde);
    const QPointer<QWindow> daqui = noAberta ? aberta->windowHandle() : &janela, dali = atras ? atras->windowHandle() : nullptr;
    const bool repetido =
        SairDaEscolha(aberta, evento) || (atrasado && !QApplication::activePopupWidget() && PassarAdiante(janela, evento));
    if (repetido || noAberta || janela.geometry().contains(onde))
        clique = {repetido ? dali : daqui, onde, evento.timestamp()};
    return !repetido;
}

/// A slow desktop says where the pointer is by now, not where the button was let go: the click that has opened a list would choose what
/// is passed over on the way to an entry. Nobody has seen the list and gone to one so soon.
bool TnTeclado::SoAbriu(const QMouseEvent &solto) const
{
    const QWidget *aberta = QApplication::activePopupWidget();
    return aberta && clique.Hora && solto.timestamp() - clique.Hora < ulong(Olhada) && !aberta->geometry().contains(clique.Onde)
        && aberta->geometry().contains(solto.globalPosition().toPoint());
}

void TnTeclado::Passar()
{
    while (!fila.empty()) {
        const TnTecla tecla = fila.front();
        const TnDestino destino = Destino(tecla);
        if (destino == Esperar)
            return Acordar(Volta);
        if (destino != Perder && ConcluirEscolha(*tecla.Evento))
            return Acordar(); // the key comes when all that the choice has caused has happened
        fila.pop_front();
        if (destino == Perder)
            continue;
        if (!fila.empty())
            Acordar(); // this key may open a window or a menu that is to have the next
        if (tecla.Evento->type() == QEvent::KeyPress)
            ultima = tecla.Evento->keyCombination();
        const QWidget *agora = DeAgora();
        // An open list has the keys: by way of the window behind it, Enter would choose and then go on to the next field.
        const QWidget *lista = QApplication::activePopupWidget();
        Digitar(*tecla.Evento,
                lista                   ? lista->windowHandle()
                    : destino == Seguir ? tecla.Janela.data()
                    : agora             ? agora->windowHandle()
                                        : nullptr);
        if (relogio) { // behind what this key has put off
            killTimer(std::exchange(relogio, 0));
            Acordar();
        }
        return;
    }
}

TnTeclado::TnDestino TnTeclado::Destino(const TnTecla &tecla)
{
    if (Fechando())
        return tecla.Segurada ? Perder : Esperar; // a key that is held down stops with the window
    const QWidget *propria = WidgetDe(tecla.Janela), *modal = QApplication::activeModalWidget();
    const bool dela = propria && !AtrasDoModal(*propria);
    if (dynamic_cast<const IAguarde *>(modal)) {
        if (dela && tecla.Evento->key() == Qt::Key_Escape)
            return Seguir;
        const bool impaciente = tecla.Segurada || (EhComando(*tecla.Evento) && tecla.Evento->keyCombination() == ultima);
        return impaciente ? Perder : Esperar;
    }
    if (!NaoPedida(modal))
        return dela ? Seguir : Desviar;
    const TnDestino destino = dela ? Seguir : Perder;
    const auto *pergunta = dynamic_cast<const IPergunta *>(modal);
    return pergunta && tecla.Evento->type() == QEvent::KeyPress ? Responder(*pergunta, *tecla.Evento, destino) : destino;
}

/// A letter waits until it is clear that it stands alone. A text answers nothing, nor does what follows it without a pause; Esc does.
TnTeclado::TnDestino TnTeclado::Responder(const IPergunta &pergunta, const QKeyEvent &tecla, TnDestino destino)
{
    if (SoMudaOutra(tecla) || tecla.key() == Qt::Key_Escape)
        return destino;
    const auto depois = std::find_if(fila.begin() + 1, fila.end(), [](const TnTecla &outra) {
        return outra.Evento->type() == QEvent::KeyPress && !SoMudaOutra(*outra.Evento);
    });
    QAbstractButton *botao = pergunta.Botao(tecla);
    QWidget *janela = QApplication::activeModalWidget();
    // Where a text was typed, a letter and the next key may still be the next fields', also behind a look at the paper.
    const bool palavra = !botao
        ? EhTexto(tecla)
        : depois != fila.end() && (SegueNaPalavra(tecla, *depois->Evento) || (janela == comTexto && EhTexto(tecla)));
    const ulong desdeTexto = texto ? tecla.timestamp() - texto : Pausa;
    if (palavra || desdeTexto < Pausa) {
        if (palavra) {
            comTexto = janela;
            texto = qMax(texto, tecla.timestamp());                                   // a composed letter has an earlier one
            if (auto *marcado = qobject_cast<QPushButton *>(janela->focusWidget())) { // a later Enter may not have seen it either
                marcado->setDefault(false);
                janela->setFocus();
            }
        }
        if (botao)
            botao->setDown(false);
        return Perder;
    }
    if (!botao || destino == Perder || depois != fila.end() || ++voltas > Voltas)
        return destino;
    botao->setDown(true);
    return Esperar;
}

/// As the desktop would bring it now, so that all that belongs to a key is looked at, such as what else it means on this keyboard.
void TnTeclado::Digitar(const QKeyEvent &tecla, QWindow *janela)
{
    if (!janela)
        return;
    if (QWidget *alvo = WidgetDe(janela); alvo && alvo->windowType() != Qt::Popup)
        QApplication::setActiveWindow(alvo);                                               // the desktop says so only in a moment
    const Qt::KeyboardModifiers com = static_cast<const QInputEvent &>(tecla).modifiers(); // a key event leaves out its own key
    quint32 codigo = tecla.nativeScanCode();
    if (EhComando(tecla)) { // Qt looks for a shortcut by what its key means now: with AltGr, held for a later one, another sign
        Qt::KeyboardModifiers agora = QGuiApplication::queryKeyboardModifiers();
        if (!fila.empty()) // one that was sent again leaves Qt with its own
            agora |= static_cast<const QInputEvent &>(*fila.back().Evento).modifiers();
        if (agora & ~com)
            codigo = 0;
    }
    const QKeyEvent *antes = std::exchange(digitada, &tecla);
    const int nivelAntes = std::exchange(nivel, thread()->loopLevel());
    QWindowSystemInterface::setSynchronousWindowSystemEvents(true);
    QWindowSystemInterface::handleExtendedKeyEvent(janela, tecla.timestamp(), tecla.type(), tecla.key(), com, codigo,
                                                   tecla.nativeVirtualKey(), tecla.nativeModifiers(), tecla.text(), tecla.isAutoRepeat(),
                                                   ushort(tecla.count()), true);
    QWindowSystemInterface::setSynchronousWindowSystemEvents(false);
    digitada = antes;
    nivel = nivelAntes;
}

/// Whether this is the key that is being typed. What comes while it is at work waits again.
bool TnTeclado::Propria(const QKeyEvent &tecla)
{
    if (!digitada || tecla.key() != digitada->key() || tecla.timestamp() != digitada->timestamp())
        return false;
    QWindowSystemInterface::setSynchronousWindowSystemEvents(false);
    if (tecla.type() != QEvent::ShortcutOverride)
        digitada = nullptr;
    return true;
}
