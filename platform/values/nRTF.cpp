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

}

QString RTFToTXT(const QString &texto)
{
    if (!texto.startsWith(u"{\\rtf"))
        return texto;
    struct TnGrupo {
        bool Oculto = false;
        int Substitutos = 1; ///< characters after \u for readers that don't know it
    };
    std::vector<TnGrupo> grupos(1);
    QString simples;
    int pular = 0;
    const auto escrever = [&](QChar c) {
        if (pular > 0)
            --pular;
        else if (!grupos.back().Oculto)
            simples += c;
    };
    for (qsizetype i = 0; i < texto.size(); ++i) {
        const QChar c = texto[i];
        if (c == u'{') {
            grupos.push_back(grupos.back());
        } else if (c == u'}') {
            if (grupos.size() > 1)
                grupos.pop_back();
        } else if (c == u'\r' || c == u'\n') {
            continue;
        } else if (c != u'\\' || i + 1 == texto.size()) {
            escrever(c);
        } else if (!EhLetra(texto[++i])) {
            if (texto[i] == u'\'') {
                escrever(DoWindows(texto.mid(i + 1, 2).toInt(nullptr, 16)));
                i += 2;
            } else if (texto[i] == u'*') {
                grupos.back().Oculto = true;
            } else {
                escrever(texto[i] == u'~' ? QChar(QChar::Nbsp) : texto[i]);
            }
        } else {
            qsizetype fim = i;
            while (fim < texto.size() && EhLetra(texto[fim]))
                ++fim;
            const QStringView palavra = QStringView(texto).mid(i, fim - i);
            const qsizetype numero = fim;
            while (fim < texto.size() && (texto[fim].isDigit() || (fim == numero && texto[fim] == u'-')))
                ++fim;
            const int valor = QStringView(texto).mid(numero, fim - numero).toInt();
            i = fim < texto.size() && texto[fim] == u' ' ? fim : fim - 1; // one blank belongs to the word
            if (palavra == u"u") {
                pular = 0;
                escrever(QChar(char16_t(valor)));
                pular = grupos.back().Substitutos;
            } else if (palavra == u"uc") {
                grupos.back().Substitutos = valor;
            } else if (std::ranges::find(SemTexto, palavra) != std::end(SemTexto)) {
                grupos.back().Oculto = true;
            } else if (const auto sinal = std::ranges::find(Sinais, palavra, &TnSinal::Palavra); sinal != std::end(Sinais)) {
                escrever(sinal->Texto);
            }
        }
    }
    return simples;
}
