/*
 * Formats and checks Brazilian registration numbers, and lays out postal codes, address lines and
 * telephone numbers. The checks share one path: Somar multiplies digits by a string of weights, a
 * remainder rule such as Modulo11 turns the sum into a check digit, and Confere compares it with
 * the one in the text. State registrations take weights and rule from the table Digitos, while
 * Amapá, Bahia and part of Minas Gerais have functions of their own. These helpers index without
 * testing bounds, so callers settle length and characters first.
 */
#include "nUtilInscr.h"
#include "nUtil.h"
#include "nUtilMascara.h"
#include <algorithm>

namespace {

int Tamanho(TnTipoInscrFederal tipo) { return tipo == nifCPF ? 11 : tipo == nifCEI ? 12 : 14; }

/// Weights are written as characters: "A" is 10, "B" 11.
int Somar(const QString &digitos, QStringView pesos)
{
    // The text needs at least as many characters as there are weights. A letter counts by its
    // distance from "0", so "A" is worth 17, which is how a CNPJ with letters gets its sum.
    int soma = 0;
    for (qsizetype i = 0; i < pesos.size(); ++i) {
        const int peso = pesos[i] >= u'A' ? pesos[i].unicode() - u'A' + 10 : pesos[i].unicode() - u'0';
        soma += peso * (digitos[i].unicode() - u'0');
    }
    return soma;
}

int Modulo11(int soma)
{
    // Remainders 0 and 1 would give 11 and 10, which are no single digit, so both become 0. A sum
    // of 162 leaves 8 and gives 3.
    const int resto = soma % 11;
    return resto < 2 ? 0 : 11 - resto;
}

bool Confere(const QString &digitos, qsizetype posicao, int digito) { return digitos[posicao].unicode() - u'0' == digito; }

/// Lays digits out when they are as many as the mask has places.
QString SeCouber(const QString &texto, const char *mascara, int tamanho)
{
    const QString digitos = LimparStrToInteger(texto);
    return digitos.size() == tamanho ? FormatarConteudoMascara(digitos, QString::fromLatin1(mascara)) : texto;
}

}

QString FormatarInscrFederal(TnTipoInscrFederal tipo, const QString &texto, bool semMascara)
{
    // A CNPJ may have letters among its first twelve characters.
    QString digitos = tipo == nifCNPJ ? LimparStrToAlphaNumeric(texto).toUpper() : LimparStrToInteger(texto);
    if (digitos.isEmpty())
        return texto;
    // Numbers filled up with zeros to a longer field shrink back to their own length; other
    // surplus digits make the text come back untouched below.
    while (digitos.size() > Tamanho(tipo) && digitos.startsWith(u'0'))
        digitos.remove(0, 1);
    if (digitos.size() > Tamanho(tipo))
        return texto;
    digitos = PreencherEsquerda(digitos, Tamanho(tipo));
    // "9" takes digits alone, so a CNPJ with letters would come back without its mask; "c" takes
    // both.
    return semMascara ? digitos : FormatarConteudoMascara(digitos, MascaraEspeciais(tipo).replace(u'9', u'c'));
}

bool ValidarInscrFederal(TnTipoInscrFederal tipo, const QString &texto)
{
    const QString d = RetornarCnpjLimpo(Trim(texto)).toUpper();
    // The last two characters of a CNPJ have to be digits even when letters stand before them; the
    // other kinds are digits from the start.
    const qsizetype soDigitos = tipo == nifCNPJ ? 12 : 0; // from here on
    // Eleven equal digits have right check digits, but nobody has such a number.
    if (d.size() != Tamanho(tipo) || LimparStrToAlphaNumeric(d) != d || LimparStrToInteger(d.mid(soDigitos)) != d.mid(soDigitos)
        || d.count(d[0]) == d.size())
        return false;
    switch (tipo) {
    case nifCPF: return Confere(d, 9, Modulo11(Somar(d, u"A98765432"))) && Confere(d, 10, Modulo11(Somar(d, u"BA98765432")));
    case nifCNPJ: return Confere(d, 12, Modulo11(Somar(d, u"543298765432"))) && Confere(d, 13, Modulo11(Somar(d, u"6543298765432")));
    case nifCEI: {
        // The units and tens of the sum are added and completed to the next ten: 163 gives 3 + 6 =
        // 9 and so 1, 137 gives 10 and so 0.
        const int soma = Somar(d, u"74185216374");
        return Confere(d, 11, (10 - (soma % 10 + soma / 10 % 10) % 10) % 10);
    }
    case nifCAEPF: { // the digits of a CNPJ, moved on by 12
        const int primeiro = Modulo11(Somar(d, u"543298765432"));
        // The second digit builds on the computed first one, since the one in the text is already
        // moved. With 9 and 5, 95 + 12 = 107, and the number ends in "07".
        const int segundo = Modulo11(Somar(d.left(12) + QString::number(primeiro), u"6543298765432"));
        return d.right(2).toInt() == (primeiro * 10 + segundo + 12) % 100;
    }
    }
    return false;
}

TnTipoInscrFederal TipoInscrFederal(const QString &texto)
{
    const QString digitos = LimparStrToInteger(texto);
    // Goes first and takes the text itself, because the digits alone would lose the letters of a
    // CNPJ.
    if (ValidarCNPJ(texto))
        return nifCNPJ;
    // Up to eleven digits count as a CPF without a check, an empty text too. Behind "000" the
    // check digits have to be right, as a CNPJ may also begin with zeros.
    if (digitos.size() <= 11 || (digitos.startsWith(u"000") && ValidarCPF(digitos.mid(3))))
        return nifCPF;
    return digitos.size() == 12 ? nifCEI : ValidarInscrFederal(nifCAEPF, digitos) ? nifCAEPF : nifCNPJ;
}

QString RetornarCnpjLimpo(const QString &texto) { return QString(texto).remove(u'-').remove(u'/').remove(u'.'); }

QString FormatarCep(const QString &texto) { return SeCouber(texto, "99.999-999", 8); }
QString FormatarMascaraCepStr(const QString &texto) { return SeCouber(texto, "99999-999", 8); }

bool ValidarCEP(const QString &texto)
{
    const QString digitos = RetornarCnpjLimpo(Trim(texto));
    return digitos.size() == 8 && LimparStrToInteger(digitos) == digitos && digitos != "00000000";
}

TnEnder FmtEnder(const QString &linha)
{
    const qsizetype virgula = linha.lastIndexOf(u','); // there may be one in the street: "ROD SC 401, KM 5, 0"
    const QString rua = linha.left(virgula).simplified();
    // Without a comma, left(-1) above has kept the whole line as the street, and the number is 0.
    // A number that is no figure, such as "S/N", also becomes 0.
    return {rua.section(u' ', 0, 0), rua.section(u' ', 1), virgula < 0 ? 0 : linha.mid(virgula + 1).trimmed().section(u' ', 0, 0).toInt()};
}

QString FormatarDddFone(const QString &ddd, const QString &fone)
{
    QString numero = LimparStrToInteger(fone);
    // The hyphen goes before the last four digits; with four or fewer, the text stays as typed.
    numero = numero.size() > 4 ? numero.chopped(4) + u'-' + numero.right(4) : Trim(fone);
    return numero.isEmpty() ? numero : TemDados("(", RemoverZerosAEsquerda(LimparStrToInteger(ddd)), ") ") + numero;
}

namespace {

enum TnRegra { Padrao, DezAMenos, UltimoAlgarismo, Modulo9 };

/// A check digit of the registrations of one length: it stands behind the digits that have a weight.
constexpr struct {
    QStringView uf;
    int tamanho;
    // Their count is also the position of the check digit. A weight of 0 leaves its digit out of
    // the sum.
    QStringView pesos;
    TnRegra regra = Padrao;
} Digitos[] = {
    {u"AC", 13, u"43298765432"},
    {u"AC", 13, u"543298765432"},
    {u"AL", 9, u"98765432"},
    {u"AM", 9, u"98765432"},
    {u"CE", 9, u"98765432"},
    {u"DF", 13, u"43298765432"},
    {u"DF", 13, u"543298765432"},
    {u"ES", 9, u"98765432"},
    {u"GO", 9, u"98765432"},
    {u"MA", 9, u"98765432"},
    {u"MG", 13, u"32BA98765432"},
    {u"MS", 9, u"98765432"},
    {u"MT", 11, u"3298765432"},
    {u"PA", 9, u"98765432"},
    {u"PB", 9, u"98765432"},
    {u"PE", 9, u"8765432"},
    {u"PE", 9, u"98765432"},
    {u"PE", 14, u"5432198765432", DezAMenos},
    {u"PI", 9, u"98765432"},
    {u"PR", 10, u"32765432"},
    {u"PR", 10, u"432765432"},
    {u"RJ", 8, u"2765432"},
    {u"RN", 9, u"98765432"},
    {u"RN", 10, u"A98765432"},
    {u"RO", 9, u"00065432", DezAMenos},
    {u"RO", 14, u"6543298765432", DezAMenos},
    {u"RR", 9, u"12345678", Modulo9},
    {u"RS", 10, u"298765432"},
    {u"SC", 9, u"98765432"},
    {u"SE", 9, u"98765432"},
    {u"SP", 12, u"1345678A", UltimoAlgarismo},
    {u"SP", 12, u"32A98765432", UltimoAlgarismo},
    {u"TO", 9, u"98765432"},
    {u"TO", 11, u"9800765432"},
};

/// One number, and a series of its own where the remainder is 1, were issued with either check digit.
bool AceitaZeroOuUmEmGoias(const QString &d)
{
    const int base = d.left(8).toInt();
    // Callers pass nine digits. Within the range, remainder 1 is what Modulo11 turns into 0, and
    // there 1 is accepted as well.
    return base == 11094402 || (base >= 10103105 && base <= 10119997 && Somar(d, u"98765432") % 11 == 1);
}

int Calcular(const QString &d, QStringView pesos, TnRegra regra)
{
    const int soma = Somar(d, pesos);
    switch (regra) {
    case Padrao: break;
    // Differs from Modulo11 at remainder 0, which gives 1 here; remainder 1 gives 0 in both.
    case DezAMenos: return (11 - soma % 11) % 10;
    // The remainder is the digit itself, and 10 becomes 0.
    case UltimoAlgarismo: return soma % 11 % 10;
    case Modulo9: return soma % 9;
    }
    return Modulo11(soma);
}

bool ValidarAmapa(const QString &d)
{
    if (d.size() != 9)
        return false;
    const int numero = d.left(8).toInt();
    const bool antiga = numero <= 3017000, intermediaria = !antiga && numero <= 3019022;
    // The range of the number decides what is added to the sum. For 03012345 the sum is 74, plus 5
    // is 79, remainder 2, digit 9.
    const int digito = 11 - (Somar(d, u"98765432") + (antiga ? 5 : intermediaria ? 9 : 0)) % 11;
    return Confere(d, 8, digito == 10 ? 0 : digito == 11 ? int(intermediaria) : digito);
}

/// The last digit is worked out first, and counts for the one before it.
bool ValidarBahia(const QString &d)
{
    if (d.size() != 8 && d.size() != 9)
        return false;
    const qsizetype base = d.size() - 2;
    // The first of eight digits, or the second of nine, chooses between modulo 11 and modulo 10.
    const bool modulo11 = QStringView(u"679").contains(d[base - 6]);
    const auto digito = [&](const QString &digitos, QStringView pesos) {
        const int soma = Somar(digitos, pesos);
        return modulo11 ? Modulo11(soma) : (10 - soma % 10) % 10;
    };
    const QStringView pesos = u"98765432";
    // Cutting the weights from the right keeps 2 under the last digit used. In 12345663, 123456
    // sums to 77 and gives the last digit 3; 1234563 sums to 104 and gives the 6 before it.
    return Confere(d, base + 1, digito(d, pesos.right(base)))
        && Confere(d, base, digito(d.left(base) + d[base + 1], pesos.right(base + 1)));
}

/// The first digit of Minas Gerais completes the sum of the figures to the next ten.
bool ValidarMinas(const QString &d)
{
    int soma = 0;
    // A zero goes in behind the first three digits, which shifts the places that are doubled. A
    // product of two figures counts as their sum: 18 adds 9.
    const QString base = d.left(3) + u'0' + d.mid(3, 8);
    for (qsizetype i = 0; i < base.size(); ++i) {
        const int produto = (base[i].unicode() - u'0') * (i % 2 ? 2 : 1);
        soma += produto / 10 + produto % 10;
    }
    return Confere(d, 11, (10 - soma % 10) % 10);
}

}

bool ValidarInscrEstSINTEGRA(const QString &inscricao, const QString &siglaEstado)
{
    const QString uf = Trim(siglaEstado).toUpper();
    QString d = RetornarCnpjLimpo(LimparString(inscricao)).remove(u' ').toUpper();
    if (d.isEmpty() || d == "ISENTO" || d == "ISENTA")
        return true;
    if (uf == "SP" && d.startsWith(u'P')) { // rural producers: one check digit, three digits behind it
        d.remove(0, 1);
        return d.size() == 12 && d.startsWith('0') && LimparStrToInteger(d) == d
            && Confere(d, 8, Calcular(d, u"1345678A", UltimoAlgarismo));
    }
    // From here on there are digits alone, as the sums and toInt() below need.
    if (LimparStrToInteger(d) != d || d.count(u'0') == d.size())
        return false;
    // Shorter numbers of Mato Grosso get back the zeros on the left that the eleven-digit row of
    // the table expects.
    if (uf == "MT" && d.size() >= 9)
        d = d.rightJustified(11, '0');
    if (uf == "GO" && d.size() == 9 && AceitaZeroOuUmEmGoias(d))
        return d[8] == '0' || d[8] == '1';
    // Amapá and Bahia have no rows in the table, so they must return before it, or they would pass
    // as unknown states.
    if (uf == "AP")
        return ValidarAmapa(d);
    if (uf == "BA")
        return ValidarBahia(d);
    bool conhecida = false, estado = false;
    for (const auto &digito : Digitos) {
        if (digito.uf != uf)
            continue;
        estado = true;
        if (digito.tamanho != d.size())
            continue;
        conhecida = true;
        // Rows of the same state and length must hold together, as with both digits of "AC"; rows
        // of another length are alternatives.
        if (!Confere(d, digito.pesos.size(), Calcular(d, digito.pesos, digito.regra)))
            return false;
    }
    // A state without rows accepts the number, a known state with a length it lacks does not.
    // ValidarMinas runs last, when thirteen digits are certain.
    return !estado || (conhecida && (uf != "MG" || ValidarMinas(d)));
}

QString FormatarInscricaoEstadual(const QString &texto)
{
    const QString digitos = RetornarCnpjLimpo(Trim(texto));
    if (LimparStrToInteger(digitos) != digitos)
        return texto;
    QString resultado;
    for (qsizetype i = 0; i < digitos.size(); i += 3)
        Add(resultado, digitos.mid(i, 3), ".");
    return resultado;
}
