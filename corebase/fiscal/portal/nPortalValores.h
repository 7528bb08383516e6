#pragma once
#include <QStringList>
#include <vector>

// From the tokens of a page to elements. Labels are given without "<" and ">", and are found with or without a blank at their end.
namespace nPortal {

enum TnConversao {
    Texto,     ///< trimmed, without accents, in upper case
    Numero,    ///< 1.234,56 → 1234.56
    Digitos,   ///< its digits alone
    ComLetras, ///< … and letters, as a CNPJ and an access key may have them
    Primeiro,  ///< its first character: the code of "1 - Saída"
    Data,      ///< dd/mm/yyyy → yyyy-mm-dd; raises EConvertError, for a missing one too
};

/// As the page has it.
QString ValorOriginal(const QString &tokens, const QString &rotulo);
/// Of the first label that has a value.
QString PegarValorRotulo(const QString &tokens, const QStringList &rotulos, TnConversao conversao = Texto);

/// An element and where its value comes from.
struct TnElemento {
    const char *Tag;
    TnConversao Conversao;
    QStringList Rotulos;
    bool Sempre = false; ///< it is written without a value too
};
QString MontarTagValor(const QString &tokens, const std::vector<TnElemento> &elementos);

/// An element around others, also around none.
QString Grupo(const QString &tag, const QString &conteudo);
/// An element with a text of the page, which can't bring markup into it; nothing for a blank one.
QString ManterTagPreenchida(const QString &tag, const QString &valor);
/// ` name="value"`
QString Atributo(const char *nome, const QString &valor);

}
