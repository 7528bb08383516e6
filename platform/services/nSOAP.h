#pragma once
#include <QString>
#include <vector>

/// An element of a call: its text, or the elements in it.
struct TnElementoSOAP {
    QString Nome, Texto;
    std::vector<TnElementoSOAP> Elementos;
};

/// A service that speaks SOAP 1.1.
struct TnSOAP {
    QString Endereco;
    QString EspacoNomes; ///< of its operations, as its description names it

    /// Calls an operation with its arguments in order and answers the element of the response that has this name, as XML
    /// text. Raises when there is none; when the service says why it refused, with its words.
    QString Chamar(const QString &operacao, const std::vector<TnElementoSOAP> &argumentos, const QString &resultado) const;
};
