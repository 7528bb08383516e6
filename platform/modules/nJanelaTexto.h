#pragma once
#include <QSize>
#include <QString>

/// A text to be read, in a window of its own.
struct TnJanelaTexto {
    QString Titulo, Texto;
    QSize Tamanho;
    bool Negrito = false;
};
/// Waits until the person closes it. An interlocutor without windows gets it as a message.
void MostrarTexto(const TnJanelaTexto &janela);

/// What an interlocutor with windows is besides.
class TnMostradorTexto {
public:
    virtual void MostrarTexto(const TnJanelaTexto &janela) = 0;

protected:
    ~TnMostradorTexto() = default;
};
