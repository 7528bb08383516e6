#pragma once
#include <QApplication>
#include <QTest>

/// A list of choices takes letters for one word while they follow each other quickly. Those of this word belong together however
/// late a busy machine brings them.
class TnPalavra {
public:
    TnPalavra() = default;
    TnPalavra(const TnPalavra &) = delete;
    TnPalavra &operator=(const TnPalavra &) = delete;
    ~TnPalavra() { QApplication::setKeyboardInputInterval(intervalo); }
    void Letra(QWidget *foco, QChar letra)
    {
        QTest::sendKeyEvent(QTest::Click, foco, Qt::Key_unknown, QString(letra), Qt::NoModifier);
        QApplication::setKeyboardInputInterval(60'000);
    }

private:
    const int intervalo = QApplication::keyboardInputInterval();
};
