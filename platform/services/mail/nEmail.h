#pragma once
#include <QString>
#include <functional>

/// A message, and the account that sends it. Addresses are "ana@example.org" or "Ana <ana@example.org>"; several recipients are
/// joined by ";" or ",".
struct TnEmail {
    QString Servidor; ///< "host" or "host:port"
    QString Usuario, Senha;
    QString De, Para, Copia, CopiaOculta, ResponderPara;
    QString Assunto, Texto;
    QString TipoConteudo = "text/plain";
};

/// Sends it while the program goes on, always over TLS and to a server that proves who it is: from the start on port 465, else
/// after STARTTLS. A message without server, sender or recipient raises at once. Any later failure is shown to the person, or
/// given to the handler, on the program's own thread.
void EnviarEmailDiretoEmSegundoPlano(const TnEmail &email, std::function<void(const QString &erro)> aoFalhar = {});
/// Waits until all have gone or have been reported. A program that ends sends the rest by itself.
void AguardarEmails();
