#pragma once
#include <QAbstractNativeEventFilter>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QPointer>
#include <QWidget>
#include <QWindow>
#include <deque>
#include <memory>
#include <vector>

class QAbstractButton;

/// A window that opens without being asked for, such as a question: a key that was pressed before it was there can't be meant for it.
struct INaoPedida {
    virtual ~INaoPedida() = default;
};

/// A question that is answered by letters. One among others is a text, typed by somebody who hasn't seen the question yet.
struct IPergunta : INaoPedida {
    /// The one that this key presses.
    virtual QAbstractButton *Botao(const QKeyEvent &tecla) const = 0;
    /// Otherwise it only tells something.
    virtual bool TemEscolha() const = 0;
};

/// A window that only says that the program is at work: the keys wait for what comes after it.
struct IAguarde {
    virtual ~IAguarde() = default;
};

/// How many milliseconds ago somebody has last pressed a key or clicked.
qint64 SemNinguem();

/// Puts a key behind those that the desktop has brought already.
void EnfileirarTecla(QWindow &janela, QEvent::Type tipo, QKeyCombination tecla, const QString &texto, bool repetida = false,
                     ulong hora = 0);

/// The keys on their way to the windows. A practised person is ahead of the program, so the keys wait in a line: each is typed only
/// when all that the one before has caused has happened, and into the window that it has led to.
/// - While a dialog closes, nothing is typed before its caller has had the answer.
/// - What was pressed before a dialog was there is typed into it, or lost if nobody has asked for that.
/// - A letter answers a question when no other one follows it at once.
class TnTeclado final : public QObject, QAbstractNativeEventFilter {
public:
    TnTeclado();

    /// Sees each event before it is delivered. True when it isn't to be delivered any more.
    bool Tomar(QObject &receptor, QEvent &evento);

protected:
    void timerEvent(QTimerEvent *evento) override;
    bool nativeEventFilter(const QByteArray &tipo, void *mensagem, qintptr *) override;

private:
    struct TnTecla {
        std::shared_ptr<QKeyEvent> Evento;
        QPointer<QWindow> Janela; ///< the one that had the keys when it was pressed, unless nobody can have seen it by then
        bool Segurada;            ///< it comes again because it is held down
    };
    struct TnModal {
        const QWidget *Janela;
        int Nivel; ///< of the event loop in which it was opened
        bool Fechada = false;
    };
    struct TnClique {
        QPointer<QWindow> Janela;
        QPoint Onde;
        ulong Hora = 0;
    };
    enum TnDestino { Seguir, Desviar, Esperar, Perder };

    bool Retendo() const;
    void Reenviar();
    void Abriu(const QWidget &janela);
    void Fechou(const QWidget &janela);
    bool Fechando();
    bool Composta(const QObject &receptor, const QInputMethodEvent &letra);
    bool Chegou(QWindow &janela, const QKeyEvent &tecla);
    TnDestino Destino(const TnTecla &tecla);
    TnDestino Responder(const IPergunta &pergunta, const QKeyEvent &tecla, TnDestino destino);
    bool EmDia(QWindow &clicada);
    bool Clicou(QWindow &janela, const QMouseEvent &evento);
    bool SoAbriu(const QMouseEvent &solto) const;
    void Passar();
    void Digitar(const QKeyEvent &tecla, QWindow *janela);
    bool Propria(const QKeyEvent &tecla);
    void Acordar(int demora = 0);
    QWidget *DeAgora() const;

    std::vector<TnModal> modais;
    std::deque<TnTecla> fila;
    QPointer<QWidget> anterior;               ///< the window behind the dialog that was closed last
    QKeyCombination ultima = Qt::Key_unknown; ///< the key that the program is busy with
    std::vector<QByteArray> retidas;          ///< as the desktop has sent them
    int reenviadas = 0;                       ///< … that haven't come back yet
    const QKeyEvent *digitada = nullptr;      ///< the key that is on its way to its window
    ulong pressionada = 0;                    ///< when the last key was pressed
    ulong solta = 0;                          ///< … and released: one that is held down is pressed again at the same time
    ulong texto = 0;                          ///< when somebody last typed a text into a question
    QPointer<QWidget> comTexto;               ///< the question that it was typed into
    int voltas = 0;                           ///< for which a letter has waited for the next one
    int relogio = 0;
    TnClique clique;            ///< the last one
    QElapsedTimer fechou;       ///< when a window has closed last
    QElapsedTimer recebeu;      ///< when one has opened, or got the keys
    quint32 pedidoDeFechar = 0; ///< what the desktop calls it
    bool fechar = false;        ///< the person has asked the desktop to close a window
    QString acento;             ///< of a letter that is put together on the screen
    QChar acentoSolto;          ///< one that nobody has put together with its letter
    bool mostraAcentos = false; ///< the input method does so; it hands over its keys at once
    int nivel = -1;             ///< of the event loop in which a key is being typed
    bool vez = false;           ///< the next key's turn has come
};
