/*
 * Checks the slip numbers against complete codes written out by hand, for each supported bank.
 * Boleto builds a valid slip, a test changes what it is about, and Gerar either fills in the
 * results or must raise.
 */
#include "nBoleto.h"
#include "nExcecoes.h"
#include <gtest/gtest.h>

using namespace nBoleto;

namespace {

// The agreement has 7 digits and matters only to bank 001; the other layouts don't read it.
TBoleto Boleto(const char *banco, const char *conta, int carteira, int numero, TDateTime vencimento, double valor)
{
    TBoleto boleto;
    boleto.Cedente.ContaBancaria = {.CodigoBanco = banco, .Agencia = "1234", .Conta = conta, .DigitoConta = "0"};
    boleto.Convenio = "1234567";
    boleto.Carteira = carteira;
    boleto.NossoNumero = QString::number(numero);
    boleto.DataVencimento = vencimento;
    boleto.ValorDocumento = valor;
    return boleto;
}

TEST(Boletos, EachBankLaysOutItsOwnCode)
{
    // The two slips of bank 237 differ in their check digit: one gets the letter P, the other 0.
    const struct {
        TBoleto Dados;
        const char *Banco, *Numero, *Barras, *Linha;
    } casos[] = {
        {Boleto("001", "123456", 17, 1, EncodeDate(2016, 8, 17), 1232.78), "001-9", "12345670000000001",
         "00194688900001232780000001234567000000000117", "00190.00009 01234.567004 00000.001172 4 68890000123278"},
        {Boleto("237", "123456", 9, 453, EncodeDate(2016, 9, 1), 141.5), "237-2", "009/00000000453-P",
         "23791690400000141501234090000000045301234560", "23791.23405 90000.000043 53012.345608 1 69040000014150"},
        {Boleto("237", "123456", 9, 444, EncodeDate(2016, 9, 2), 297.21), "237-2", "009/00000000444-0",
         "23793690500000297211234090000000044401234560", "23791.23405 90000.000043 44012.345607 3 69050000029721"},
        {Boleto("341", "56789", 109, 223352, EncodeDate(2017, 6, 19), 800.08), "341-7", "109/00223352-8",
         "34192719500000800081090022335281234567890000", "34191.09008 22335.281238 45678.900007 2 71950000080008"},
    };
    // Each slip is copied out of the constant table, because Gerar writes its results into it.
    for (auto [boleto, banco, numero, barras, linha] : casos) {
        boleto.Gerar();
        EXPECT_EQ(boleto.CodigoBancoComDigito.toStdString(), banco);
        EXPECT_EQ(boleto.NumeroBancario.toStdString(), numero);
        EXPECT_EQ(boleto.CodigoBarra.toStdString(), barras);
        EXPECT_EQ(boleto.LinhaDigitavel.toStdString(), linha);
    }
}

TEST(Boletos, AShortAgreementBringsBranchAndAccountIntoTheCode)
{
    // With an agreement of 4 digits the free part is 0500, 9401448, 1606, 06809350 and 31. The
    // account gets a zero on the left to make 8 digits.
    TBoleto boleto = Boleto("001", "6809350", 31, 9401448, EncodeDate(2007, 12, 31), 1);
    boleto.Cedente.ContaBancaria.Agencia = "1606";
    boleto.Convenio = "0500";
    boleto.Gerar();
    EXPECT_EQ(boleto.CodigoBarra.toStdString(), "00193373700000001000500940144816060680935031");
    EXPECT_EQ(boleto.NumeroBancario.toStdString(), "05009401448-1");
}

TEST(Boletos, TheDueFactorBeginsAgain)
{
    for (const auto &[dia, fator] : {std::pair{21, "9999"}, {22, "1000"}, {23, "1001"}}) {
        TBoleto boleto = Boleto("237", "1", 9, 1, EncodeDate(2025, 2, dia), 1);
        boleto.Gerar();
        // The factor follows the bank's three digits, the currency and the check digit.
        EXPECT_EQ(boleto.CodigoBarra.mid(5, 4).toStdString(), fator);
    }
}

TEST(Boletos, WhatWouldGiveAWrongCodeIsRefused)
{
    const TDateTime dia = EncodeDate(2025, 3, 1);
    // Each slip has one fault: an unknown bank, an account too long, a refused portfolio, an
    // account with a hyphen, an empty one, no portfolio, no due date, a negative amount, and one
    // of 11 digits in cents.
    for (TBoleto boleto : {Boleto("104", "1", 9, 1, dia, 1), Boleto("341", "123456", 109, 1, dia, 1), Boleto("341", "1", 198, 1, dia, 1),
                           Boleto("237", "12-3", 9, 1, dia, 1), Boleto("237", "", 9, 1, dia, 1), Boleto("237", "1", 0, 1, dia, 1),
                           Boleto("237", "1", 9, 1, {}, 1), Boleto("237", "1", 9, 1, dia, -1), Boleto("237", "1", 9, 1, dia, 1e8)})
        EXPECT_THROW(boleto.Gerar(), Exception);
}

}
