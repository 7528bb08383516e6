/*
 * Rounds, splits, formats and reads numbers, and cleans, cuts, wraps and fills texts. The
 * roundings share Ajustar, which scales the absolute value and lets ContarUnidades decide on the
 * last unit. FormatFloat breaks its mask into sections, picks one by the sign of the rounded value
 * and has Preencher lay out the digits. Nothing is kept between calls but constant tables; Add,
 * PegarProximoToken and RecortarEntre change the text they are given.
 */
#include "nUtil.h"
#include "nExcecoes.h"
#include <QRegularExpression>
#include <algorithm>
#include <cmath>

namespace {

constexpr int MaxCasas = 15;
constexpr double Escala[MaxCasas + 1] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};

/// Below this, a double holds more decimals than are asked for, so what parts it from a decimal number in its last two
/// to four binary digits is noise. Numbers of up to 15 digits lie further apart than that.
constexpr double LimiteDoRuido = 1e14;
constexpr double Ruido = 0x1p-51;
/// From here on a double has nothing left to round.
constexpr double LimiteDasUnidades = 0x1p52;

/// The whole units of the last decimal, and one more when the rest reaches (or has to exceed) the limit.
double ContarUnidades(double modulo, double escala, double limite, bool exceder = false)
{
    const double total = modulo * escala;
    // The conversion can't overflow, because Ajustar lets only totals below 2^52 through.
    double inteiras = double(int64_t(total));
    if (total < LimiteDoRuido) {
        // 1.005 * 100 comes out just below 100.5. The rest misses 0.5 by less than the noise, so
        // it counts as a half and two decimals give 1.01.
        const double ruido = total * Ruido;
        return inteiras + (total - inteiras >= (exceder ? limite + ruido : limite - ruido));
    }
    // The next decimal number is only a few binary steps away: the value is the one that reads as this very double.
    if (inteiras / escala > modulo)
        inteiras -= 1;
    // Dividing back shows whether the value already is this decimal number; then there is no rest
    // to judge.
    if (inteiras / escala == modulo)
        return inteiras;
    // Compares the value with the limit as a decimal number of its own, since the product has
    // already been rounded.
    const double alvo = (inteiras + limite) / escala;
    return inteiras + (exceder ? alvo < modulo : alvo <= modulo);
}

template <class Contar> double Ajustar(double valor, int casas, Contar contar)
{
    if (casas > MaxCasas)
        return valor;
    const double escala = Escala[std::max(casas, 0)];
    const double modulo = std::fabs(valor);
    // Negated so that it holds for NaN too: NaN, infinity and numbers too large to round come back
    // unchanged.
    if (!(modulo * escala < LimiteDasUnidades))
        return valor;
    const double ajustado = contar(modulo, escala) / escala;
    // Subtracting from 0 avoids a negative zero when -0.001 is rounded to two decimals.
    return valor < 0 ? 0 - ajustado : ajustado;
}

}

double RoundValor(double valor, int casas)
{
    return Ajustar(valor, casas, [](double modulo, double escala) { return ContarUnidades(modulo, escala, 0.5); });
}

double TruncateValor(double valor, int casas)
{
    // With a limit of 1, only a rest that lacks no more than noise adds a unit. 0.29 * 100 falls
    // just short of 29 and still gives 0.29, while 0.299 is cut to 0.29.
    return Ajustar(valor, casas, [](double modulo, double escala) { return ContarUnidades(modulo, escala, 1); });
}

double RoundTo(double valor, int expoente)
{
    // Halves go to the even neighbour. 2.5 first counts to 3, which is odd, so the second count
    // asks for more than a half and gives 2; 3.5 counts to 4 and stays. An exponent of -2 means
    // two decimals.
    return Ajustar(valor, -expoente, [](double modulo, double escala) {
        const double acima = ContarUnidades(modulo, escala, 0.5);
        return std::fmod(acima, 2) == 0 ? acima : ContarUnidades(modulo, escala, 0.5, true);
    });
}

// In the usual rounding mode halves go to the even number, so 2.5 gives 2 here but 3 in
// RoundValor.
int64_t Round(double valor) { return std::llrint(valor); }

std::vector<double> DivisaoMonetaria(double valor, int partes, int casas)
{
    if (partes <= 0)
        return {};
    const double escala = Escala[std::clamp(casas, 0, MaxCasas)];
    // Shares out whole units so that the parts add up to the rounded value. 100 in 3 parts with
    // two decimals is 10000 units, 3333 each and 1 left over: 33.34, 33.33, 33.33.
    const int64_t total = std::llround(RoundValor(valor, casas) * escala);
    const int64_t sobra = std::abs(total % partes);
    std::vector<double> resultado(partes);
    // The first parts take one leftover unit each. Division and remainder follow the sign of the
    // total, so a negative total needs -1.
    for (int i = 0; i < partes; ++i)
        resultado[i] = double(total / partes + (i < sobra ? (total < 0 ? -1 : 1) : 0)) / escala;
    return resultado;
}

namespace {

struct Simbolo {
    // A literal is copied as it is; the others are the places and signs that steer the layout.
    QChar caractere;
    bool literal;
};
using Secao = std::vector<Simbolo>;

bool EhCasa(const Simbolo &s) { return !s.literal && (s.caractere == u'0' || s.caractere == u'#'); }
bool EhZero(const Simbolo &s) { return !s.literal && s.caractere == u'0'; }

// Always returns at least one section, perhaps an empty one, so FormatFloat may read the first
// unasked. Quotes disappear and make all between them literal, even a semicolon or a 0; one left
// open reaches to the end.
std::vector<Secao> LerSecoes(const QString &mascara)
{
    std::vector<Secao> secoes(1);
    QChar aspas;
    for (const QChar c : mascara) {
        if (!aspas.isNull()) {
            if (c == aspas)
                aspas = {};
            else
                secoes.back().push_back({c, true});
        } else if (c == u'\'' || c == u'"') {
            aspas = c;
        } else if (c == u';') {
            secoes.emplace_back();
        } else {
            secoes.back().push_back({c, QStringView(u"0#.,").indexOf(c) < 0});
        }
    }
    return secoes;
}

// Expects a value without sign; the caller adds the minus. "#,##0.00" with 1234.5 gives the digits
// 1234 and 50, and the text "1.234,50": the mask is written with a decimal point, the result with
// a decimal comma.
QString Preencher(const Secao &secao, double modulo)
{
    const auto ponto = std::find_if(secao.begin(), secao.end(), [](const Simbolo &s) { return !s.literal && s.caractere == u'.'; });
    const bool milhares = std::any_of(secao.begin(), secao.end(), [](const Simbolo &s) { return !s.literal && s.caractere == u','; });
    const int casas = int(std::count_if(ponto, secao.end(), EhCasa));

    QByteArray decimais = QByteArray::number(RoundValor(modulo, casas), 'f', casas);
    QByteArray inteiros = decimais.left(casas ? decimais.size() - casas - 1 : decimais.size());
    decimais = decimais.right(casas);
    // A lone zero is shown only if the mask asks for it: "#.##" turns 0.5 into ",5".
    if (inteiros == "0")
        inteiros.clear();

    // Whole digits are laid out from the right; the first place takes all that are left over.
    const auto primeira = std::find_if(secao.begin(), ponto, EhCasa);
    const auto primeiroZero = std::find_if(secao.begin(), ponto, EhZero);
    // Every place from the first 0 to the point must be filled, so "0##" makes 7 into 007.
    inteiros = inteiros.rightJustified(int(std::count_if(primeiroZero, ponto, EhCasa)), '0');
    QString texto;
    int colocados = 0;
    const auto colocar = [&] {
        // The text grows from right to left, so the separator goes in before the fourth digit, the
        // seventh and so on.
        if (milhares && colocados && colocados % 3 == 0)
            texto.prepend(u'.');
        texto.prepend(QLatin1Char(inteiros.at(inteiros.size() - ++colocados)));
    };
    for (auto s = ponto; s != secao.begin();) {
        --s;
        if (s->literal)
            texto.prepend(s->caractere);
        else if (EhCasa(*s) && colocados < inteiros.size())
            colocar();
        // Digits left over are placed before the loop reaches the literals further left, which
        // keeps a prefix such as "R$ " in front.
        while (s == primeira && colocados < inteiros.size())
            colocar();
    }
    if (primeira == ponto) // no place before the point
        while (colocados < inteiros.size())
            colocar();

    // The last 0 behind the point sets how many decimals must stay: one for "0.0#", two for
    // "0.#0". Zeros beyond that are cut, so 2.5 gives "2,5" with the first.
    int obrigatorias = 0, vistas = 0;
    for (auto s = ponto; s != secao.end(); ++s)
        if (EhCasa(*s) && (++vistas, EhZero(*s)))
            obrigatorias = vistas;
    while (decimais.size() > obrigatorias && decimais.endsWith('0'))
        decimais.chop(1);
    if (!decimais.isEmpty())
        texto += u',';
    int proxima = 0;
    for (auto s = ponto; s != secao.end(); ++s) {
        if (s->literal)
            texto += s->caractere;
        else if (EhCasa(*s) && proxima < decimais.size())
            texto += QLatin1Char(decimais.at(proxima++));
    }
    return texto;
}

}

QString FormatFloat(const QString &mascara, double valor)
{
    if (!std::isfinite(valor))
        return NumeroParaTexto(valor); // raises its error
    const std::vector<Secao> secoes = LerSecoes(mascara);
    const auto temSecao = [&](size_t n) { return secoes.size() > n && !secoes[n].empty(); };
    if (!temSecao(0) && !temSecao(1))
        return NumeroParaTexto(valor).replace(u'.', u',');

    const auto ponto = std::find_if(secoes[0].begin(), secoes[0].end(), [](const Simbolo &s) { return !s.literal && s.caractere == u'.'; });
    // The section follows the value as shown, not as stored. With "0.00", -0.001 rounds to 0 and
    // appears as "0,00" without a minus, or in the third section if there is one.
    const double mostrado = RoundValor(valor, int(std::count_if(ponto, secoes[0].end(), EhCasa)));
    if (mostrado == 0 && temSecao(2))
        return Preencher(secoes[2], 0);
    if (mostrado < 0)
        return temSecao(1) ? Preencher(secoes[1], -valor) : u'-' + Preencher(secoes[0], -valor);
    return Preencher(secoes[0], std::fabs(valor));
}

double StrToFloat(const QString &texto)
{
    // Points must part groups of three digits: "1.234,5" passes, "12.34" doesn't. Otherwise
    // removing the points would turn 12.34 into 1234.
    static const QRegularExpression numero("^[+-]?(\\d+|\\d{1,3}(\\.\\d{3})+)?(,\\d*)?$");
    QString t = Trim(texto);
    double valor = 0;
    if (!numero.match(t).hasMatch() || !TryStrToFloat(t.remove(u'.'), valor))
        throw EConvertError(QString("\"%1\" não é um número válido.").arg(texto));
    return valor;
}

double StrToFloatDef(const QString &texto, double padrao)
{
    try {
        // Only a text that is no number gives the default; other exceptions pass through.
        return StrToFloat(texto);
    } catch (const EConvertError &) {
        return padrao;
    }
}

namespace {

bool EhDigito(QChar c) { return c >= u'0' && c <= u'9'; }
bool EhLetra(QChar c) { return (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z'); }

QChar SemAcento(QChar c)
{
    // U+00C0 to U+00FF
    static constexpr QStringView Latinas = u"AAAAAAACEEEEIIIIDNOOOOO×OUUUUYTsaaaaaaaceeeeiiiidnooooo÷ouuuuyty";
    if (c.unicode() < 0xC0)
        return c;
    // The table needs one character for each of the 64 codes, in their order: É, U+00C9, takes
    // entry 9, an E. One character replaces one, so the length stays and Æ becomes A.
    if (c.unicode() <= 0xFF)
        return Latinas[c.unicode() - 0xC0];
    // Takes the base and goes on until no accent is left: ế gives ê, and that gives e.
    return c.decompositionTag() == QChar::Canonical ? SemAcento(c.decomposition().at(0)) : c;
}

template <class Aceita> QString Filtrar(const QString &texto, const QString &vazio, Aceita aceita)
{
    QString resultado;
    resultado.reserve(texto.size());
    for (const QChar c : texto)
        if (aceita(c))
            resultado += c;
    return resultado.isEmpty() ? vazio : resultado;
}

}

// Cuts everything up to the code of the blank, control characters included. Unlike trimmed() of
// Qt, it leaves a non-breaking space.
QString Trim(const QString &texto)
{
    qsizetype inicio = 0, fim = texto.size();
    while (inicio < fim && texto[inicio] <= u' ')
        ++inicio;
    while (fim > inicio && texto[fim - 1] <= u' ')
        --fim;
    return texto.mid(inicio, fim - inicio);
}

QString LimparAcentuacao(const QString &texto)
{
    QString resultado = texto;
    for (QChar &c : resultado)
        c = SemAcento(c);
    return resultado;
}

QString LimparString(const QString &texto)
{
    QString resultado;
    resultado.reserve(texto.size());
    // Trimmed first, so the single blank that replaces each run of blanks, tabs or line breaks
    // never stands at an end.
    for (const QChar c : Trim(texto)) {
        if (c > u' ')
            resultado += c;
        else if (!resultado.endsWith(u' '))
            resultado += u' ';
    }
    return resultado;
}

QString LimparStrToInteger(const QString &texto, const QString &vazio) { return Filtrar(texto, vazio, EhDigito); }

QString LimparStrToAlphaNumeric(const QString &texto, const QString &vazio, const QString &manter)
{
    // Accents go first; otherwise é would be dropped instead of kept as e. The characters in
    // manter are therefore compared with the text without accents.
    return Filtrar(LimparAcentuacao(texto), vazio, [&](QChar c) { return EhDigito(c) || EhLetra(c) || manter.contains(c); });
}

QString LimparStrToNumber(const QString &texto)
{
    const QString numero = Filtrar(texto, {}, [](QChar c) { return EhDigito(c) || c == u',' || c == u'.'; });
    // A minus anywhere makes the number negative, so "1.234,50-" gives "-1.234,50". Without digits
    // or separators the result is empty, not a lone minus.
    return texto.contains(u'-') && !numero.isEmpty() ? u'-' + numero : numero;
}

QString RemoverZerosAEsquerda(const QString &texto)
{
    qsizetype zeros = 0;
    // A zero goes only if a digit follows: "007" gives "7", "000" gives "0", and "0,5" stays.
    while (zeros + 1 < texto.size() && texto[zeros] == u'0' && EhDigito(texto[zeros + 1]))
        ++zeros;
    return texto.mid(zeros);
}

QString PegarValidIdent(const QString &texto)
{
    const QString nome = LimparStrToAlphaNumeric(texto, {}, "_");
    // A name can't begin with a digit or be empty: "2 via" gives "_2via", and a text without
    // usable characters "_".
    return nome.isEmpty() || EhDigito(nome[0]) ? u'_' + nome : nome;
}

void Add(QString &texto, const QString &parte, const QString &separador)
{
    if (parte.isEmpty())
        return;
    if (!texto.isEmpty())
        texto += separador;
    texto += parte;
}

QString TemDados(const QString &antes, const QString &texto, const QString &depois)
{
    return texto.isEmpty() ? texto : antes + texto + depois;
}

QStringList StrToStrArray(const QString &texto, const QString &separador)
{
    // Splitting an empty text would give one empty entry, which StrToIntArray would then try to
    // read as a number.
    return texto.isEmpty() ? QStringList() : texto.split(separador);
}

QStringList SepararNomes(const QString &lista)
{
    QStringList nomes;
    for (const QString &nome : lista.split(u';', Qt::SkipEmptyParts))
        nomes << nome.trimmed();
    return nomes;
}

std::vector<int64_t> StrToIntArray(const QString &texto, const QString &separador)
{
    std::vector<int64_t> numeros;
    for (const QString &parte : StrToStrArray(texto, separador))
        numeros.push_back(Variant(parte).AsInteger());
    return numeros;
}

QString PegarProximoToken(QString &texto, const QString &separador)
{
    // Without a separator the position is -1, for which left() returns the whole text, and the
    // rest becomes empty. "a;b;c" returns "a" and leaves "b;c".
    const qsizetype fim = texto.indexOf(separador);
    const QString parte = texto.left(fim);
    texto = fim < 0 ? QString() : texto.mid(fim + separador.size());
    return parte;
}

QString PegarAnteriorToken(const QString &texto, const QString &separador) { return texto.left(texto.indexOf(separador)); }

bool InStrArray(const QString &texto, const QStringList &lista) { return lista.contains(texto, Qt::CaseInsensitive); }

bool InIntArray(int64_t numero, const std::vector<int64_t> &lista) { return std::find(lista.begin(), lista.end(), numero) != lista.end(); }

QString PegarTextoEntre(const QString &texto, const QString &inicio, const QString &fim)
{
    QString copia = texto;
    return RecortarEntre(copia, inicio, fim);
}

QString RecortarEntre(QString &texto, const QString &inicio, const QString &fim)
{
    const qsizetype de = texto.indexOf(inicio);
    // The search for the end begins behind the start mark, so both marks may be the same. The
    // piece includes both; if either is missing, the text stays as it was.
    const qsizetype ate = de < 0 ? -1 : texto.indexOf(fim, de + inicio.size());
    if (ate < 0)
        return {};
    const QString parte = texto.mid(de, ate + fim.size() - de);
    texto.remove(de, parte.size());
    return parte;
}

// The character at ate is not included. The test matters because mid() takes a length of -1 as all
// the rest.
QString CopiarEntre(const QString &texto, int de, int ate) { return ate > de ? texto.mid(de, ate - de) : QString(); }

QString WordWrapString(const QString &texto, int largura)
{
    QStringList linhas;
    // Without the carriage returns both kinds of line break split alike. An empty paragraph stays
    // as an empty line.
    for (const QString &paragrafo : QString(texto).remove(u'\r').split(u'\n')) {
        QString linha;
        for (QString palavra : LimparString(paragrafo).split(u' ')) {
            if (!linha.isEmpty() && linha.size() + 1 + palavra.size() > largura) {
                linhas << linha;
                linha.clear();
            }
            // A word this long has already pushed out a line begun before it, so its pieces stay
            // in order. With a width of 5, "abcdefgh" gives "abcde", and "fgh" opens the next
            // line. A width of 0 or less must not get in, as the word would never shrink.
            for (; palavra.size() > largura && largura > 0; palavra = palavra.mid(largura))
                linhas << palavra.left(largura);
            Add(linha, palavra, " ");
        }
        linhas << linha;
    }
    return linhas.join("\r\n");
}

QString CapitalizeCaption(const QString &texto)
{
    QString resultado = texto;
    bool inicio = true;
    for (QChar &c : resultado) {
        if (inicio)
            c = c.toUpper();
        // Only raises letters and never lowers any; Capitalize lowers the whole name beforehand.
        inicio = c <= u' ' || QStringView(u"-/(.|").contains(c);
    }
    return resultado;
}

QString Capitalize(const QString &nome)
{
    static const QStringList Ligacoes{"da", "das", "de", "di", "do", "dos", "e"};
    QStringList palavras = nome.toLower().split(u' ');
    // The first word is raised even if it is a connective: "RIO DE JANEIRO" gives "Rio de
    // Janeiro", "DO RIO" gives "Do Rio".
    for (qsizetype i = 0; i < palavras.size(); ++i)
        if (i == 0 || !Ligacoes.contains(palavras[i]))
            palavras[i] = CapitalizeCaption(palavras[i]);
    return palavras.join(u' ');
}

QString CodiFonPT_BR(const QString &texto)
{
    static constexpr struct {
        QStringView de, para;
    } Sons[] = {{u"Y", u"I"},    {u"W", u"V"},    {u"PH", u"F"},   {u"SCE", u"SE"}, {u"SCI", u"SI"}, {u"XCE", u"SE"}, {u"XCI", u"SI"},
                {u"CH", u"X"},   {u"SH", u"X"},   {u"LH", u"LI"},  {u"NH", u"NI"},  {u"H", u""},     {u"CE", u"SE"},  {u"CI", u"SI"},
                {u"C", u"K"},    {u"QUE", u"KE"}, {u"QUI", u"KI"}, {u"Q", u"K"},    {u"GE", u"JE"},  {u"GI", u"JI"},  {u"GUE", u"GE"},
                {u"GUI", u"GI"}, {u"Z", u"S"},    {u"MP", u"NP"},  {u"MB", u"NB"},  {u"M ", u"N "}};

    // Ç must become S before the accents go, or it would turn into C and then K. The added blank
    // lets the rule for a final M reach the last word too.
    QString codigo = LimparAcentuacao(texto.toUpper().replace(u'Ç', u'S')) + u' ';
    for (QChar &c : codigo)
        if (!EhLetra(c) && !EhDigito(c))
            c = u' ';
    // The order of the table decides: CH comes before H and C, QUE before Q, and GE before GUE,
    // whose result must not turn into JE. "Guerra" becomes GERRA here and GERA below.
    for (const auto &som : Sons)
        codigo.replace(som.de.toString(), som.para.toString());
    // A doubled letter sounds like a single one; digits are numbers and stay.
    codigo.resize(std::unique(codigo.begin(), codigo.end(), [](QChar a, QChar b) { return a == b && !EhDigito(a); }) - codigo.begin());
    return Trim(codigo);
}

QString Format(const QString &modelo, const VariantList &valores)
{
    QString texto;
    qsizetype proximo = 0;
    for (qsizetype i = 0; i < modelo.size(); ++i) {
        if (modelo[i] != u'%') {
            texto += modelo[i];
            continue;
        }
        qsizetype fim = i + 1;
        while (fim < modelo.size() && EhDigito(modelo[fim]))
            ++fim;
        // Digits and a colon choose a value, counted from 0, and later ones go on from there:
        // "%1:s %0:s" with a and b gives "b a". Digits without a colon choose nothing.
        if (fim > i + 1 && fim < modelo.size() && modelo[fim] == u':')
            proximo = modelo.mid(i + 1, fim++ - i - 1).toInt();
        else
            fim = i + 1;
        const QChar tipo = fim < modelo.size() ? modelo[fim].toLower() : QChar();
        if (tipo == u'%') {
            texto += u'%';
        } else if (QStringView(u"sdxf").contains(tipo) && !tipo.isNull()) {
            // Too few values raise an Exception, while surplus ones are ignored.
            if (size_t(proximo) >= valores.size())
                throw Exception(QString("Falta o valor %1 do texto \"%2\".").arg(proximo + 1).arg(modelo));
            const Variant &valor = valores[proximo++];
            texto += tipo == u's' ? valor.AsString()
                : tipo == u'd'    ? QString::number(valor.AsInteger())
                : tipo == u'x'    ? QString::number(valor.AsInteger(), 16).toUpper()
                                  : FormatFloat("0.00", valor.AsFloat());
        } else {
            // An unknown sign leaves the percent as text and reading goes on right behind it, so
            // "%05d" comes out unchanged.
            texto += u'%';
            continue;
        }
        i = fim;
    }
    return texto;
}
