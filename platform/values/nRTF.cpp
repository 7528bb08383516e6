/*
 * Reduces an RTF document to its plain characters in a single pass. RTFToTXT hands a text that
 * starts with the RTF signature to a reader, which moves one index over it. A stack of groups
 * keeps what an opening brace inherits and a closing brace restores: whether text is hidden, and
 * how many substitutes follow a Unicode escape. What is to be shown goes through Escrever, which
 * drops it while substitutes are being skipped or the group is hidden.
 */
#include "nRTF.h"
#include <algorithm>
#include <vector>

namespace {

/// Characters 80 to 9F of Windows-1252; the others are those of Latin-1.
constexpr char16_t Windows1252[] = u"\u20AC\u0081\u201A\u0192\u201E\u2026\u2020\u2021\u02C6\u2030\u0160\u2039\u0152\u008D\u017D\u008F"
                                   u"\u0090\u2018\u2019\u201C\u201D\u2022\u2013\u2014\u02DC\u2122\u0161\u203A\u0153\u009D\u017E\u0178";
QChar DoWindows(int codigo) { return codigo >= 0x80 && codigo <= 0x9F ? QChar(Windows1252[codigo - 0x80]) : QChar(char16_t(codigo)); }

struct TnSinal {
    QStringView Palavra;
    char16_t Texto;
};
constexpr TnSinal Sinais[] = {
    {u"par", u'\n'},           {u"line", u'\n'},          {u"tab", u'\t'},        {u"lquote", u'\u2018'}, {u"rquote", u'\u2019'},
    {u"ldblquote", u'\u201C'}, {u"rdblquote", u'\u201D'}, {u"bullet", u'\u2022'}, {u"endash", u'\u2013'}, {u"emdash", u'\u2014'},
};
/// Groups that hold no text of the document.
constexpr QStringView SemTexto[] = {u"fonttbl", u"colortbl", u"stylesheet", u"info", u"pict", u"header", u"footer"};

bool EhLetra(QChar c) { return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z'); }

struct TnGrupo {
    bool Oculto = false;
    int Substitutos = 1; ///< characters after \u for readers that don't know it
};

/// The text of a document, without its looks.
class TnLeitorRTF {
public:
    explicit TnLeitorRTF(const QString &texto) : texto(texto) {}

    QString Ler()
    {
        while (i < texto.size()) {
            const QChar c = texto[i++];
            // The copy gives a nested group its parent's settings. A surplus closing brace is
            // dropped, because the bottom entry must stay for every grupos.back(). Raw line breaks
            // are dropped too, as those of the text come from words such as \par.
            if (c == u'{')
                grupos.push_back(grupos.back());
            else if (c == u'}' && grupos.size() > 1)
                grupos.pop_back();
            else if (c == u'\\' && i < texto.size())
                EhLetra(texto[i]) ? Palavra() : Simbolo();
            else if (c != u'}' && c != u'\r' && c != u'\n')
                Escrever(c);
        }
        return simples;
    }

private:
    void Escrever(QChar c)
    {
        // Counts down before looking at the group, so a substitute is used up in a hidden group as
        // well.
        if (pular > 0)
            --pular;
        else if (!grupos.back().Oculto)
            simples += c;
    }

    /// "\'e9", "\~", "\*" and escaped signs.
    void Simbolo()
    {
        const QChar c = texto[i++];
        if (c == u'\'') {
            // "\'e9" reads as 0xE9, outside the table, and gives é; "\'80" takes entry 0, the euro
            // sign.
            Escrever(DoWindows(texto.mid(i, 2).toInt(nullptr, 16)));
            i += 2;
        } else if (c == u'*') {
            grupos.back().Oculto = true;
        } else {
            Escrever(c == u'~' ? QChar(QChar::Nbsp) : c);
        }
    }

    /// "\par", "\u225 ", "\uc1": one blank belongs to the word.
    void Palavra()
    {
        const QStringView palavra = Enquanto(EhLetra);
        const qsizetype numero = i;
        const int valor = Enquanto([&](QChar c) { return c.isDigit() || (i == numero && c == u'-'); }).toInt();
        if (i < texto.size() && texto[i] == u' ')
            ++i;
        if (palavra == u"u") {
            pular = 0;
            Escrever(QChar(char16_t(valor)));
            pular = grupos.back().Substitutos;
        } else if (palavra == u"uc") {
            grupos.back().Substitutos = valor;
        } else if (std::ranges::find(SemTexto, palavra) != std::end(SemTexto)) {
            grupos.back().Oculto = true;
        } else if (const auto sinal = std::ranges::find(Sinais, palavra, &TnSinal::Palavra); sinal != std::end(Sinais)) {
            Escrever(sinal->Texto);
        }
    }

    template <class Condicao> QStringView Enquanto(Condicao condicao)
    {
        const qsizetype inicio = i;
        while (i < texto.size() && condicao(texto[i]))
            ++i;
        return QStringView(texto).mid(inicio, i - inicio);
    }

    // Only a reference, and Enquanto returns views into it, so the string must outlive the reader.
    const QString &texto;
    qsizetype i = 0;
    std::vector<TnGrupo> grupos = std::vector<TnGrupo>(1);
    QString simples;
    int pular = 0;
};

}

QString RTFToTXT(const QString &texto) { return texto.startsWith(u"{\\rtf") ? TnLeitorRTF(texto).Ler() : texto; }
