#include "nAreaDeTrabalho.h"
#include "nExcecoes.h"
#include "nUtilitarios.h"
#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QImage>
#include <QSocketNotifier>
#include <cstring>
#include <optional>
#include <poll.h>
// Last: its macros would spoil the other headers.
#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/XTest.h>
#include <X11/keysym.h>

namespace {

KeySym SimboloDe(const QString &nome)
{
    static const std::pair<const char *, KeySym> nomes[] = {{"TAB", XK_Tab},      {"ENTER", XK_Return},       {"ESC", XK_Escape},
                                                            {"SPACE", XK_space},  {"HOME", XK_Home},          {"END", XK_End},
                                                            {"UP", XK_Up},        {"DOWN", XK_Down},          {"LEFT", XK_Left},
                                                            {"RIGHT", XK_Right},  {"PGUP", XK_Prior},         {"PGDN", XK_Next},
                                                            {"INS", XK_Insert},   {"DEL", XK_Delete},         {"DELETE", XK_Delete},
                                                            {"BS", XK_BackSpace}, {"BACKSPACE", XK_BackSpace}};
    if (nome.size() == 1)
        return nome[0].unicode() < 0x100 ? KeySym(nome[0].unicode()) : KeySym(0x01000000) + nome[0].unicode();
    for (const auto &[texto, simbolo] : nomes)
        if (!nome.compare(texto, Qt::CaseInsensitive))
            return simbolo;
    if (const int funcao = nome.mid(1).toInt(); nome.startsWith(u'F', Qt::CaseInsensitive) && funcao >= 1 && funcao <= 12)
        return KeySym(XK_F1 + funcao - 1);
    throw EConvertError(QString("A tecla {%1} não existe.").arg(nome));
}

class TnAreaX11 : public TnAreaDeTrabalho {
public:
    TnAreaX11();
    ~TnAreaX11() override;

    std::vector<TnJanela> Janelas() override;
    void AppActivate(uint64_t janela) override;
    void Fechar(uint64_t janela) override { Mensagem(janela, janela, "WM_PROTOCOLS", long(Atomo("WM_DELETE_WINDOW")), NoEventMask); }
    void SendKey(const QString &teclas, int pausa) override;
    QString LerClipboard() override;
    void GravarClipboard(const QString &texto) override;
    void Capturar(const QString &arquivo) override;
    void Dormir(int milissegundos) override;

private:
    Atom Atomo(const char *nome) const { return XInternAtom(tela, nome, False); }
    Window Raiz() const { return DefaultRootWindow(tela); }
    std::optional<QByteArray> Propriedade(Window janela, Atom nome) const;
    std::vector<Window> Filhas(Window janela) const;
    Window DoPrograma(Window moldura) const;
    bool Guardada(Window janela) const;
    void Mensagem(Window para, Window sobre, const char *tipo, long dado, long mascara);
    void Pressionar(const TnTecla &tecla);
    void Atender();
    void Entregar(const XSelectionRequestEvent &pedido);

    Display *tela;
    Window propria = None; ///< owns and receives the clipboard
    QByteArray copiado;
    std::optional<Atom> recebido;
    std::unique_ptr<QSocketNotifier> aviso;
};

TnAreaX11::TnAreaX11() : tela(XOpenDisplay(nullptr))
{
    int nada;
    if (!tela || !XTestQueryExtension(tela, &nada, &nada, &nada, &nada)) {
        if (tela)
            XCloseDisplay(tela);
        throw Exception("A automatização precisa de uma sessão gráfica X11 com a extensão XTest.");
    }
    XSetErrorHandler([](Display *, XErrorEvent *) { return 0; }); // windows come and go while they are looked at
    propria = XCreateSimpleWindow(tela, Raiz(), 0, 0, 1, 1, 0, 0, 0);
    if (QCoreApplication::instance()) { // the person may paste after the robot has ended
        aviso = std::make_unique<QSocketNotifier>(ConnectionNumber(tela), QSocketNotifier::Read);
        QObject::connect(aviso.get(), &QSocketNotifier::activated, aviso.get(), [this] { Atender(); });
    }
}

TnAreaX11::~TnAreaX11()
{
    aviso.reset();
    XCloseDisplay(tela);
}

// ---- windows

std::optional<QByteArray> TnAreaX11::Propriedade(Window janela, Atom nome) const
{
    Atom tipo = None;
    int formato;
    unsigned long itens, resto;
    unsigned char *dados = nullptr;
    if (XGetWindowProperty(tela, janela, nome, 0, 1 << 22, False, AnyPropertyType, &tipo, &formato, &itens, &resto, &dados) != Success
        || !tipo)
        return {};
    const size_t largura = formato == 32 ? sizeof(long) : size_t(formato) / 8; // as the library hands them over
    const QByteArray valor(reinterpret_cast<char *>(dados), qsizetype(itens * largura));
    XFree(dados);
    return tipo == XA_STRING ? QString::fromLatin1(valor).toUtf8() : valor;
}

std::vector<Window> TnAreaX11::Filhas(Window janela) const
{
    Window raiz, mae, *filhas = nullptr;
    unsigned quantas = 0;
    if (!XQueryTree(tela, janela, &raiz, &mae, &filhas, &quantas))
        return {};
    std::vector<Window> daFrente(std::reverse_iterator(filhas + quantas), std::reverse_iterator(filhas));
    XFree(filhas);
    return daFrente;
}

/// A window manager puts a program's window into a frame of its own.
Window TnAreaX11::DoPrograma(Window moldura) const
{
    if (Propriedade(moldura, Atomo("WM_STATE")))
        return moldura;
    for (const Window filha : Filhas(moldura))
        if (const Window achada = DoPrograma(filha))
            return achada;
    return None;
}

/// Minimised, or on another workspace: the program still shows it.
bool TnAreaX11::Guardada(Window janela) const
{
    const QByteArray estado = Propriedade(janela, Atomo("WM_STATE")).value_or("");
    long valor = WithdrawnState;
    if (estado.size() >= qsizetype(sizeof valor))
        memcpy(&valor, estado.data(), sizeof valor);
    return valor == IconicState;
}

std::vector<TnJanela> TnAreaX11::Janelas()
{
    std::vector<TnJanela> janelas;
    for (const Window moldura : Filhas(Raiz())) {
        const Window dentro = DoPrograma(moldura), janela = dentro ? dentro : moldura;
        XWindowAttributes atributos;
        if (janela == propria || !XGetWindowAttributes(tela, janela, &atributos))
            continue;
        XSizeHints tamanhos{};
        long dados;
        XGetWMNormalHints(tela, janela, &tamanhos, &dados);
        const bool fixa = (tamanhos.flags & PMinSize) && (tamanhos.flags & PMaxSize) && tamanhos.min_width == tamanhos.max_width
            && tamanhos.min_height == tamanhos.max_height;
        Window dona = None;
        const auto titulo = Propriedade(janela, Atomo("_NET_WM_NAME"));
        janelas.push_back({janela, QString::fromUtf8(titulo ? *titulo : Propriedade(janela, XA_WM_NAME).value_or("")),
                           atributos.map_state == IsViewable || Guardada(janela), XGetTransientForHint(tela, janela, &dona) && dona,
                           !fixa && !atributos.override_redirect});
    }
    return janelas;
}

void TnAreaX11::Mensagem(Window para, Window sobre, const char *tipo, long dado, long mascara)
{
    XEvent evento{};
    evento.xclient = {.type = ClientMessage, .window = sobre, .message_type = Atomo(tipo), .format = 32};
    evento.xclient.data.l[0] = dado;
    XSendEvent(tela, para, False, mascara, &evento);
    XSync(tela, False);
}

void TnAreaX11::AppActivate(uint64_t janela)
{
    if (!janela)
        return;
    XRaiseWindow(tela, janela);
    XSetInputFocus(tela, janela, RevertToPointerRoot, CurrentTime);
    constexpr long DaPessoa = 2; // a window manager doesn't refuse it
    Mensagem(Raiz(), janela, "_NET_ACTIVE_WINDOW", DaPessoa, SubstructureRedirectMask | SubstructureNotifyMask);
}

void TnAreaX11::Capturar(const QString &arquivo)
{
    XWindowAttributes raiz;
    XGetWindowAttributes(tela, Raiz(), &raiz);
    XImage *foto = XGetImage(tela, Raiz(), 0, 0, unsigned(raiz.width), unsigned(raiz.height), AllPlanes, ZPixmap);
    const bool gravada = foto && foto->bits_per_pixel == 32
        && QImage(reinterpret_cast<uchar *>(foto->data), foto->width, foto->height, foto->bytes_per_line, QImage::Format_RGB32)
               .save(arquivo, "JPEG");
    if (foto)
        XDestroyImage(foto);
    if (!gravada)
        throw Exception(QString("A imagem da tela não pôde ser gravada em \"%1\".").arg(arquivo));
}

// ---- keys

void TnAreaX11::Pressionar(const TnTecla &tecla)
{
    const KeySym simbolo = SimboloDe(tecla.Nome);
    int primeiro, ultimo, niveis;
    XDisplayKeycodes(tela, &primeiro, &ultimo);
    KeySym *mapa = XGetKeyboardMapping(tela, KeyCode(primeiro), ultimo - primeiro + 1, &niveis);
    int codigo = 0, livre = 0;
    bool shift = tecla.Shift;
    for (int i = primeiro; i <= ultimo && !codigo; ++i) {
        const KeySym *simbolos = mapa + (i - primeiro) * niveis;
        if (simbolos[0] == simbolo || simbolos[1] == simbolo) {
            codigo = i;
            shift |= simbolos[0] != simbolo;
        } else if (simbolos[0] == NoSymbol && simbolos[1] == NoSymbol) {
            livre = i;
        }
    }
    XFree(mapa);
    // A letter that the keyboard doesn't have borrows a key without a meaning, for as long as the program needs to see it.
    const auto emprestar = [&](KeySym novo) {
        KeySym simbolos[] = {novo, novo};
        XChangeKeyboardMapping(tela, livre, 2, simbolos, 1);
        XSync(tela, False);
        Dormir(100);
    };
    if (!codigo && !livre)
        throw Exception(QString("O teclado não tem a tecla \"%1\".").arg(tecla.Nome));
    if (!codigo)
        emprestar(simbolo);
    std::vector<unsigned> apertadas;
    for (const auto &[segurada, modificador] : {std::pair{tecla.Ctrl, XK_Control_L}, {tecla.Alt, XK_Alt_L}, {shift, XK_Shift_L}})
        if (segurada)
            apertadas.push_back(XKeysymToKeycode(tela, KeySym(modificador)));
    apertadas.push_back(unsigned(codigo ? codigo : livre));
    for (const unsigned apertada : apertadas)
        XTestFakeKeyEvent(tela, apertada, True, CurrentTime);
    for (; !apertadas.empty(); apertadas.pop_back())
        XTestFakeKeyEvent(tela, apertadas.back(), False, CurrentTime);
    XSync(tela, False);
    if (!codigo) {
        Dormir(100);
        emprestar(NoSymbol);
    }
}

void TnAreaX11::SendKey(const QString &teclas, int pausa)
{
    for (const TnTecla &tecla : LerTeclas(teclas)) {
        Pressionar(tecla);
        Dormir(pausa);
    }
}

// ---- the clipboard: its text stays with its owner, who is asked for it

void TnAreaX11::Entregar(const XSelectionRequestEvent &pedido)
{
    const Atom formatos[] = {Atomo("TARGETS"), Atomo("UTF8_STRING"), XA_STRING};
    Atom onde = pedido.property ? pedido.property : pedido.target;
    const QByteArray texto = pedido.target == XA_STRING ? QString::fromUtf8(copiado).toLatin1() : copiado;
    if (pedido.target == formatos[0])
        XChangeProperty(tela, pedido.requestor, onde, XA_ATOM, 32, PropModeReplace, reinterpret_cast<const uchar *>(formatos), 3);
    else if (std::ranges::count(formatos, pedido.target))
        XChangeProperty(tela, pedido.requestor, onde, pedido.target, 8, PropModeReplace, reinterpret_cast<const uchar *>(texto.data()),
                        int(texto.size()));
    else
        onde = None;
    XEvent resposta{};
    resposta.xselection = {.type = SelectionNotify,
                           .requestor = pedido.requestor,
                           .selection = pedido.selection,
                           .target = pedido.target,
                           .property = onde,
                           .time = pedido.time};
    XSendEvent(tela, pedido.requestor, False, NoEventMask, &resposta);
}

void TnAreaX11::Atender()
{
    while (XPending(tela)) {
        XEvent evento;
        XNextEvent(tela, &evento);
        if (evento.type == SelectionRequest)
            Entregar(evento.xselectionrequest);
        else if (evento.type == SelectionNotify)
            recebido = evento.xselection.property;
    }
}

void TnAreaX11::GravarClipboard(const QString &texto)
{
    copiado = texto.toUtf8();
    XSetSelectionOwner(tela, Atomo("CLIPBOARD"), propria, CurrentTime);
    XSync(tela, False);
}

QString TnAreaX11::LerClipboard()
{
    recebido.reset();
    XConvertSelection(tela, Atomo("CLIPBOARD"), Atomo("UTF8_STRING"), Atomo("TEXTO_COPIADO"), propria, CurrentTime);
    for (const QDeadlineTimer prazo(1000); !recebido; Dormir(5))
        if (prazo.hasExpired())
            throw Exception("A área de transferência não respondeu.");
    return *recebido ? QString::fromUtf8(Propriedade(propria, *recebido).value_or("")) : QString();
}

void TnAreaX11::Dormir(int milissegundos)
{
    const QDeadlineTimer prazo(std::max(milissegundos, 0));
    do {
        Atender();
        pollfd ligacao{ConnectionNumber(tela), POLLIN, 0};
        poll(&ligacao, 1, int(std::min<qint64>(prazo.remainingTime(), 20)));
        if (QCoreApplication::instance())
            QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    } while (!prazo.hasExpired());
    Atender();
}

TnAreaDeTrabalho *substituta = nullptr;

}

TnAreaDeTrabalho &AreaDeTrabalho() { return substituta ? *substituta : TnSingleton<TnAreaX11>::GetInstance(); }

void SetAreaDeTrabalho(TnAreaDeTrabalho *outra)
{
    substituta = outra;
    TnSingleton<TnAreaX11>::ReleaseInstance();
}
