#pragma once
#include "nTeclado.h"
#include <QApplication>
#include <QElapsedTimer>
#include <QRegularExpression>
#include <QTimer>

/// "{Ctrl+N}ana{Return}" in single keys.
inline QStringList TeclasDe(const QString &texto)
{
    static const QRegularExpression uma(R"(\{[^}]+\}|.)");
    QStringList teclas;
    for (auto achadas = uma.globalMatch(texto); achadas.hasNext();)
        teclas << achadas.next().captured();
    return teclas;
}

/// Into the window that has the keys now, as the desktop brings it. With the time in milliseconds at which it was pressed.
inline void PressionarAs(ulong hora, const QString &tecla)
{
    const QWidget *aberta = QApplication::activePopupWidget() ? QApplication::activePopupWidget() : QApplication::activeModalWidget();
    if (!aberta)
        aberta = QApplication::activeWindow();
    for (const QWidget *outra : QApplication::topLevelWidgets()) // no desktop hands them back here when a dialog closes
        if (!aberta && outra->isVisible())
            aberta = outra;
    QWindow *janela = aberta->windowHandle();
    const QString nome = tecla.size() > 1 ? tecla.mid(1).chopped(1) : QString();
    const QString texto = nome.isEmpty() ? tecla
        : nome == "Return"               ? "\r"
        : nome == "Tab"                  ? "\t"
        : nome.startsWith("Alt+")        ? nome.mid(4).toLower()
                                         : QString();
    const QKeyCombination codigo = nome.isEmpty()
        ? QKeyCombination(tecla[0].isUpper() ? Qt::ShiftModifier : Qt::NoModifier, Qt::Key(tecla[0].toUpper().unicode()))
        : QKeySequence(nome)[0];
    for (const QEvent::Type tipo : {QEvent::KeyPress, QEvent::KeyRelease})
        EnfileirarTecla(*janela, tipo, codigo, texto, false, hora);
}
inline void Pressionar(const QString &tecla) { PressionarAs(0, tecla); }

/// Until also a busy machine has typed them all.
inline void EsperarTeclas(qsizetype quantas)
{
    QElapsedTimer tempo;
    tempo.start();
    for (qsizetype i = 0; i <= 4 * quantas || tempo.elapsed() < 50; ++i)
        QCoreApplication::processEvents();
}

/// A quick person while the program is busy: all these keys have been pressed before the first one is handled.
inline void Adiantar(const QString &texto)
{
    const QStringList teclas = TeclasDe(texto);
    std::ranges::for_each(teclas, Pressionar);
    EsperarTeclas(teclas.size());
}

/// The same keys, each after what the one before has caused.
inline void TeclarDevagar(const QString &texto)
{
    QStringList teclas = TeclasDe(texto);
    const qsizetype quantas = teclas.size();
    QTimer relogio;
    QElapsedTimer tempo;
    int voltas = 0; // a busy machine may need longer than the pause to bring a key to its window
    tempo.start();
    QObject::connect(&relogio, &QTimer::timeout, [&] {
        if (++voltas < 10 || tempo.elapsed() < 30)
            return;
        voltas = 0;
        teclas.isEmpty() ? relogio.stop() : Pressionar(teclas.takeFirst());
        tempo.restart();
    });
    relogio.start(0);
    while (relogio.isActive())
        QCoreApplication::processEvents();
    EsperarTeclas(quantas);
}
