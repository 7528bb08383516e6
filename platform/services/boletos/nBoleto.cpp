/*
 * Works out the numbers of a payment slip: the barcode of 44 digits, the line a person types and
 * the "nosso número" as printed. Gerar finds the bank in a table and calls its layout function,
 * which returns 25 digits and also fills NumeroBancario and DigitoNossoNumero in the slip. It then
 * adds the due factor, the amount and a check digit over the whole. Every field passes through
 * Digitos, which raises rather than cut a number, because the parts are later found by position
 * alone.
 */
#include "nBoleto.h"
#include "nExcecoes.h"
#include "nUtil.h"
#include <map>

namespace nBoleto {

namespace {

/// Filled with zeros. A number that would have to be cut, or has other characters, would send the money elsewhere.
QString Digitos(const QString &texto, int tamanho, const char *nome)
{
    // Dots are dropped and zeros on the left don't count against the size: "0012.3" with size 4
    // gives "0123".
    const QString numero = Trim(texto).remove(u'.');
    const QString significativos = RemoverZerosAEsquerda(numero);
    if (numero.isEmpty() || LimparStrToInteger(numero) != numero || significativos.size() > tamanho)
        throw Exception(QString("%1 \"%2\": o banco pede um número de até %3 dígitos.").arg(nome, texto).arg(tamanho));
    return PreencherEsquerda(significativos, tamanho);
}

// Weights 2 and 1 alternate from the right, and the digits of each product are added, so 14 counts
// as 5. For 001900000 the sum is 9 × 1 + 1 × 2 = 11 and the digit 9. The outer remainder turns a
// 10 into 0.
QString Modulo10(const QString &numero)
{
    int soma = 0, peso = 2;
    for (auto digito = numero.rbegin(); digito != numero.rend(); ++digito, peso = 3 - peso) {
        const int produto = digito->digitValue() * peso;
        soma += produto / 10 + produto % 10;
    }
    return QString::number((10 - soma % 10) % 10);
}

/// The remainder, with weights that rise from 2 on the right and begin again after the highest.
int Resto11(const QString &numero, int maiorPeso = 9)
{
    int soma = 0, peso = 2;
    for (auto digito = numero.rbegin(); digito != numero.rend(); ++digito, peso = peso == maiorPeso ? 2 : peso + 1)
        soma += digito->digitValue() * peso;
    return soma % 11;
}

// For 001 the remainder is 2 and the digit 9. Remainder 0 gives 11, which becomes 0. Remainder 1
// gives 10, which has no single digit, so the caller says what letter stands for it.
QString Modulo11(const QString &numero, int maiorPeso, const char *paraDez)
{
    const int digito = (11 - Resto11(numero, maiorPeso)) % 11;
    return digito == 10 ? paraDez : QString::number(digito);
}

/// Days since 07/10/1997; after 9999 they begin again at 1000, first on 22/02/2025.
QString FatorVencimento(TDateTime vencimento)
{
    const int64_t dias = vencimento.Trunc() - EncodeDate(1997, 10, 7).Trunc();
    // The factor has four digits and doesn't begin with zero. This also keeps the remainder below
    // from being taken of a negative number.
    if (dias < 1000)
        throw Exception("O boleto não tem um vencimento válido.");
    // 9999 days give 8999 + 1000 = 9999; 10000 days give 0 + 1000 = 1000.
    return QString::number((dias - 1000) % 9000 + 1000);
}

QString Agencia(const TBoleto &b) { return Digitos(b.Cedente.ContaBancaria.Agencia, 4, "Agência"); }
QString Conta(const TBoleto &b, int tamanho) { return Digitos(b.Cedente.ContaBancaria.Conta, tamanho, "Conta"); }
// A portfolio that wasn't filled in becomes an empty text, which Digitos refuses, instead of
// passing as zeros.
QString Carteira(const TBoleto &b, int tamanho) { return Digitos(b.Carteira > 0 ? QString::number(b.Carteira) : "", tamanho, "Carteira"); }
QString NossoNumero(const TBoleto &b, int tamanho) { return Digitos(b.NossoNumero, tamanho, "Nosso número"); }

// The 25 digits that each bank lays out in its own way. They also set how it prints the "nosso número".

QString CampoLivre001(TBoleto &b)
{
    // Zeros on the left count here: "0500" is an agreement of 4 digits. The length decides the
    // whole layout.
    const int tamanho = int(Trim(b.Convenio).remove(u'.').size());
    if (tamanho != 4 && tamanho != 6 && tamanho != 7)
        throw Exception("O convênio deve ter 4, 6 ou 7 dígitos.");
    // The agreement and the number share 11 digits, 4 + 7 or 6 + 5. With 7 digits they have 17,
    // and there is no check digit.
    const QString numero = Digitos(b.Convenio, tamanho, "Convênio") + NossoNumero(b, tamanho == 7 ? 10 : 11 - tamanho);
    b.DigitoNossoNumero = tamanho == 7 ? QString() : Modulo11(numero, 9, "X");
    b.NumeroBancario = numero + TemDados("-", b.DigitoNossoNumero);
    // Both ways come to 25: 6 + 17 + 2, or 11 + 4 + 8 + 2.
    return (tamanho == 7 ? "000000" + numero : numero + Agencia(b) + Conta(b, 8)) + Carteira(b, 2);
}

QString CampoLivre237(TBoleto &b)
{
    const QString carteira = Carteira(b, 2), numero = NossoNumero(b, 11);
    // The digit covers the portfolio too, with weights from 2 to 7 and P for ten. The result is 4
    // + 2 + 11 + 7 + 1 = 25 digits.
    b.DigitoNossoNumero = Modulo11(carteira + numero, 7, "P");
    b.NumeroBancario = QString("0%1/%2-%3").arg(carteira, numero, b.DigitoNossoNumero);
    return Agencia(b) + carteira + numero + Conta(b, 7) + u'0';
}

QString CampoLivre341(TBoleto &b)
{
    // These have another layout, or another rule for the digit.
    if (InIntArray(b.Carteira, {104, 107, 112, 115, 122, 126, 131, 142, 143, 145, 146, 147, 150, 168, 188, 196, 198}))
        throw Exception(QString("Não são gerados boletos da carteira %1.").arg(b.Carteira));
    // Here conta is branch and account together, 9 digits, since both check digits are taken over
    // the pair. The result is 3 + 8 + 1 + 9 + 1 + 3 = 25 digits.
    const QString carteira = Carteira(b, 3), numero = NossoNumero(b, 8), conta = Agencia(b) + Conta(b, 5);
    const QString digito = Trim(b.Cedente.ContaBancaria.DigitoConta);
    b.DigitoNossoNumero = Modulo10(conta + carteira + numero);
    b.NumeroBancario = QString("%1/%2-%3").arg(carteira, numero, b.DigitoNossoNumero);
    return carteira + numero + b.DigitoNossoNumero + conta + (digito.isEmpty() ? Modulo10(conta) : Digitos(digito, 1, "Dígito da conta"))
        + "000";
}

struct TnBanco {
    const char *Nome;
    QString (*CampoLivre)(TBoleto &);
    // The numbers are the bank's own: DS is 12 for the first two banks and 8 for the third.
    std::map<int, const char *> Especies;
};

const TnBanco *ProcurarBanco(const QString &codigo)
{
    // A new bank needs an entry here and a function that returns exactly 25 digits, because Gerar
    // cuts them at fixed places. The map is static, so the pointers handed out stay valid.
    static const std::map<QString, TnBanco> bancos{
        {"001", {"Banco do Brasil", CampoLivre001, {{1, "DM"}, {2, "NP"}, {5, "RC"}, {12, "DS"}}}},
        {"237", {"Bradesco", CampoLivre237, {{1, "DM"}, {2, "NP"}, {5, "RC"}, {12, "DS"}}}},
        {"341", {"Itaú", CampoLivre341, {{1, "DM"}, {2, "NP"}, {5, "RC"}, {8, "DS"}}}},
    };
    const auto banco = bancos.find(codigo);
    return banco == bancos.end() ? nullptr : &banco->second;
}

// 001900000 becomes 00190.00009: a dot after the fifth digit and the check digit at the end.
QString Bloco(const QString &digitos) { return digitos.left(5) + u'.' + digitos.mid(5) + Modulo10(digitos); }

}

// The results may be read only after a call that didn't raise, since the layout function writes
// some of them before later fields are checked.
void TBoleto::Gerar()
{
    const TContaBancaria &conta = Cedente.ContaBancaria;
    const TnBanco *banco = ProcurarBanco(conta.CodigoBanco);
    if (!banco)
        throw Exception(QString("Não são gerados boletos do banco %1.").arg(conta.CodigoBanco));

    const QString inicio = conta.CodigoBanco + u'9', livre = banco->CampoLivre(*this); // 9 is the national currency
    // The amount goes in as cents: 1232.78 gives 0000123278. A minus sign or an eleventh digit
    // makes Digitos raise.
    const QString prazoEValor =
        FatorVencimento(DataVencimento) + Digitos(QString::number(Round(RoundValor(ValorDocumento) * 100)), 10, "Valor em centavos");
    // Taken over the other 43 digits. Remainders 0 and 1 would give 11 and 10, so 1 is used for
    // both, and the digit is never 0.
    const int resto = Resto11(inicio + prazoEValor + livre);
    const QString digito = QString::number(resto < 2 ? 1 : 11 - resto);

    CodigoBarra = inicio + digito + prazoEValor + livre;
    // The typed line has another order than the barcode: the 25 digits go into the blocks as 5, 10
    // and 10, and the factor and amount come last, without a check digit of their own.
    LinhaDigitavel =
        QStringList{Bloco(inicio + livre.left(5)), Bloco(livre.mid(5, 10)), Bloco(livre.mid(15)), digito, prazoEValor}.join(u' ');
    NomeBanco = banco->Nome;
    CodigoBancoComDigito = conta.CodigoBanco + u'-' + Modulo11(conta.CodigoBanco, 9, "X");
    const bool temCedente = !Trim(Cedente.CodigoCedente).isEmpty();
    // Without a beneficiary code the account number takes its place, and the digit after it
    // changes along with it.
    AgenciaCodigoCedente = conta.Agencia + TemDados("-", conta.DigitoAgencia) + u'/' + (temCedente ? Cedente.CodigoCedente : conta.Conta)
        + TemDados("-", temCedente ? Cedente.DigitoCodigoCedente : conta.DigitoConta);
}

QString TFactoryBoleto::Especie(const QString &codigoBanco, int especie)
{
    const TnBanco *banco = ProcurarBanco(codigoBanco);
    return banco && banco->Especies.contains(especie) ? banco->Especies.at(especie) : "";
}

}
