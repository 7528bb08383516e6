/*
 * Runs imports and reconciliations against a real test database and checks the messages and the
 * rows that they leave. The fixture Bank sets up one company, its ledger accounts and one bank
 * account; its helpers compose statements in OFX and in fixed width. Most cases import such a text
 * through the same module that users run, then ask the tables by SQL. Others open the windows and
 * press keys, or call LerExtrato directly where only the reading matters. The automatic options
 * are off at the start, so a case turns on what it needs.
 */
#include "nCripto.h"
#include "nCtbDPConciliacaoBancaria_U.h"
#include "nCtbDPImportExtratoConciliacao_U.h"
#include "nCtbServicoNexxera_U.h"
#include "nDBGrid.h"
#include "nDateUtil.h"
#include "nLivrosNaTela.h"
#include "nPrograma.h"
#include "nProgresso.h"
#include "nServidorDeTeste.h"
#include "nUsuarioLimitado.h"
#include "nUtilArquivo.h"
#include "npqUtil.h"
#include <QLineEdit>
#include <QScopeGuard>
#include <gmock/gmock.h>

using namespace nCtbDPImportExtratoConciliacao_U;
using nCtbDPConciliacaoBancaria_U::TnCtbDPConciliacaoBancaria;

// Writes the whole text to the listener before it answers, so that a failure shows what the
// program really said.
MATCHER_P(Diz, parte, "") { return *result_listener << arg.toStdString(), arg.contains(parte); }

namespace {

/// Account 12345-6 at bank 237 is ledger account 11; 41 holds the fees.
struct Bank : LivrosNaTela {
    void SetUp() override
    {
        // The base has to come first: the rows below go into the books that it prepares.
        LivrosNaTela::SetUp();
        AbrirPacotes({"realtydict", "gemdesk", "ledgerhist", "ledgerdesk", "ledgermatch"});
        Programa().Produto = 0;
        Linha("CFGEMPRESACTB", "DATAINICIALEXERC, DATAFINALEXERC", {EncodeDate(2024, 1, 1), EncodeDate(2024, 12, 31)});
        Linha("CFGPLANOESPEC", "NATURGRUPO1, NATURGRUPO4, TIPOGRUPO1, TIPOGRUPO4", {1, 1, 1, 4});
        // Accounts 1 and 4 are the groups above 11 and 41 and get type 1; the two below get type
        // 2.
        for (const auto &[conta, classif] : {std::pair(1, "1"), {11, "1.1"}, {4, "4"}, {41, "4.1"}})
            Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA", {conta, classif, "Conta", conta < 10 ? 1 : 2});
        Executar("update or insert into BANCO (CODIGOBANCO, NOMEBANCO) values (237, 'Banco Azul')");
        // Bank account 5 is number 12345 with digit 6 at agency 77. The next row ties it to ledger
        // account 11 of establishment 1.
        Executar("insert into CONTABANCARIA values (5, 237, 77, 12345, '6')");
        Linha("BANCOCONTA", "CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {1, 11, 5});
        // Booking, matching and the balance check start switched off.
        Linha("CFGCONCILIACAOBANCARIA", "GERARLCTOAUTO, CONCBANCAUTO, VALIDARSALDO", {"0", "0", "0"});
    }
    static void Configurar(const QString &opcoes) { Executar("update CFGCONCILIACAOBANCARIA set " + opcoes); }
    // Enters a movement of March 2024 in the ledger. The sign chooses the sides: -80 debits 41 and
    // credits the bank's 11, 80 does the opposite, and the stored value is positive in both.
    static void Lancar(int chave, int dia, double valor, const char *texto = "Pago")
    {
        Linha("LCTOCTB", "CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, DATAHORALCTOCTB, CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB, COMPLHIST",
              {chave, 1, EncodeDate(2024, 3, dia), Dia, valor < 0 ? 41 : 11, valor < 0 ? 11 : 41, std::abs(valor), texto});
    }
    // The day is month and day, as in "0305". The lines have the same 81-character identification
    // and document 0012 unless a case replaces them, so two equal calls give lines that differ in
    // nothing. The tags of the values stay open, as many banks leave them. Each movement takes six
    // lines of the file.
    static QString Mov(const char *dia, const char *valor, const char *texto = "PAGTO")
    {
        return QString("<STMTTRN><DTPOSTED>2024%1\n<TRNAMT>%2\n<FITID>%3\n<CHECKNUM>0012\n<MEMO>%4\n</STMTTRN>\n")
            .arg(dia, valor, QString(81, '7'), texto);
    }
    // A statement for the whole of March 2024. The available balance of 9 is there in every file:
    // with an empty booked balance it is the one that gets read, and it comes without a day.
    static QString Ofx(const QString &linhas, const char *saldo = "")
    {
        return QString("OFXHEADER:100\n<OFX>\n<BANKACCTFROM><BANKID>0237\n<ACCTID>12345-6\n<DTSTART>20240301\n<DTEND>20240331\n%1"
                       "<LEDGERBAL><BALAMT>%2\n<DTASOF>20240331</LEDGERBAL><AVAILBAL><BALAMT>9\n</OFX>")
            .arg(linhas, saldo);
    }
    /// Answers the messages.
    QString Importar(const QString &texto, const QString &nome = "extrato.OFX") const
    {
        // The import takes a path, so the text goes through a real file in the temporary folder.
        // The name's extension is part of the case.
        GravarArquivo(texto, arquivos.filePath(nome));
        const auto manual = ExigirDMNovo<TnDMPowerParam>("TnCtbDPConciliacaoBancariaManual");
        manual->Param("pArquivo") = arquivos.filePath(nome);
        manual->Executar();
        return manual->Mensagens.Texto();
    }
    // The instance named "Con" is the one that an import fills, so its grids can be read straight
    // after Importar.
    static TnCtbDPConciliacaoBancaria &Conferencia()
    {
        return dynamic_cast<TnCtbDPConciliacaoBancaria &>(ExigirDM("TnCtbDPConciliacaoBancaria", "Con"));
    }
    // Joins one column over the rows of the grid, in the order in which they are shown: "850 900".
    static QString Coluna(TnClientDataSet &grid, const char *campo)
    {
        QStringList valores;
        grid.ForEach([&] { valores << NumeroParaTexto(grid[campo].AsFloat()); });
        return valores.join(' ');
    }
    /// A record of a fixed-width file, from texts at their positions.
    static QString Registro(int tamanho, std::initializer_list<std::pair<int, const char *>> campos)
    {
        // Overwrites blanks in place, so the record keeps its length as long as each text ends
        // within it. Positions count from 1, as in the layouts.
        QString linha(tamanho, ' ');
        for (const auto &[posicao, texto] : campos)
            linha.replace(posicao - 1, QString(texto).size(), texto);
        return linha + "\r\n";
    }
    // Without other arguments the lot leads from 500.00 on 1 March to 400.00 on 5 March. The
    // details have to sum to -100.00, or the reader refuses the lot. The trailer has no record
    // count that could vouch for it instead.
    static QString Lote(const QString &detalhes, const char *fim = "05032024000000000000040000C", const char *conta = "",
                        const char *inicio = "01032024000000000000050000C")
    {
        return Registro(240, {{1, "23700011"}, {14, "0"}, {59, conta}, {143, inicio}}) + detalhes
            + Registro(240, {{1, "23700015"}, {143, fim}});
    }
    // The header has "0" at position 8 and the last record "9" there. It names the company, agency
    // 77 and account 12345-6, which serve lots that leave their own account blank.
    static QString Arquivo240(const QString &lotes, const char *banco = "237")
    {
        return Registro(240, {{1, banco}, {4, "00000"}, {19, "11222333000181"}, {53, "00077"}, {59, "0000000123456"}}) + lotes
            + Registro(240, {{1, banco}, {4, "99999"}});
    }
    // One movement of -100.00, with category 105, document 42 and a description in two places. The
    // "<" and "&" in it have to survive the XML in between.
    static QString Cnab240()
    {
        return Arquivo240(
            Lote(Registro(240, {{8, "3"}, {14, "E"}, {143, "05032024000000000000010000D1050001A<B&C"}, {202, "0000042"}, {209, "FIM"}})));
    }

    QTemporaryDir arquivos;
    TnRespostas respostas;
};

}

// Equal lines are counted and not merged: a file that has one line twice needs two stored rows,
// and one stored row answers for only one of them.
TEST_F(Bank, EachStoredLineAnswersForOneOfTheFile)
{
    // The first line lies before the period of the statement and is imported all the same. Its
    // amount is written with a comma, and its text has both a bare "&" and an escaped one.
    const QString antes = Mov("0220", "1.200,50", "A & B &amp; Ç"), par = Mov("0305", "-10.00");
    EXPECT_THAT(Importar(Ofx(antes + par)), Diz("importados: 2"));
    // Of the two equal lines one is known and one is new. "abc" is a problem, but the line without
    // an amount that is called "SALDO DIA" is no movement and isn't counted as one.
    const QString ditas = Importar(Ofx(antes + par + par + Mov("0306", "abc") + Mov("0307", ".", "SALDO DIA")));
    for (const char *parte : {"importados: 1", "existentes: 2", "com problemas: 1"})
        EXPECT_THAT(ditas, Diz(parte));
    // The twins of 5 March differ only in their sequence number.
    EXPECT_EQ(
        Linhas(
            "select SEQLCTOBANC, cast(NATURLCTO * VALORLCTO * 100 as integer), NUMERODCTO, DESCRBANCO from CONCBANCLCTO order by DATALCTOBANC, 1"),
        "1,120050,12,A & B & C; 1,-1000,12,PAGTO; 2,-1000,12,PAGTO");
    // Without a closing root the file counts as cut, even though its one movement is whole.
    EXPECT_THAT(Importar("<OFX><BANKID>237<ACCTID>12345<STMTTRN><TRNAMT>1"), Diz("incompleto"));
    EXPECT_THAT(Importar(QString(239, '0'), "a.txt"), Diz("não é suportado ou é inválido"));
    // Moved to December 2023 the statement falls outside the accounting year, and the message
    // names the place where that is configured.
    EXPECT_THAT(Importar(Ofx(par).replace("202403", "202312")), testing::AllOf(Diz("fora do exercício"), Diz("Configuração Contábil")));
}

// With the year beginning on 1 March, the line of 28 February is stored but neither booked nor
// matched. The later one goes all the way.
TEST_F(Bank, AStatementOfTheTurnOfTheYearBringsTheNewYearsLines)
{
    const QString texto = Ofx(Mov("0228", "-10", "TARIFA") + Mov("0305", "-20", "TARIFA")).replace("20240301", "20240225");
    // The options add up: Configurar changes only what it is given, so the second round has
    // booking and matching on together.
    for (const char *automatica : {"GERARLCTOAUTO = '1'", "CONCBANCAUTO = '1'"}) {
        Executar("delete from CONCBANCLCTOBANC");
        Executar("delete from CONCBANCLCTO");
        Executar("delete from LCTOCTB");
        Executar("update CFGEMPRESACTB set DATAINICIALEXERC = '2024-03-01'");
        Configurar(automatica);
        const QString ditas = Importar(texto);
        // One message tells how many lines stayed out, and it must not read like a failure.
        EXPECT_THAT(ditas,
                    testing::AllOf(Diz("importados: 2"), Diz("gerados: 1"),
                                   Diz("anteriores ao exercício, que ficam sem lançar nem conciliar: 1. Para abrir")));
        EXPECT_THAT(ditas, testing::Not(Diz("Falha")));
        EXPECT_EQ(Linhas("select DATALCTOCTB, cast(VALORLCTOCTB as integer) from LCTOCTB"), "05/03/2024,20");
        EXPECT_THAT(Importar(texto), Diz("existentes: 2"));
    }
}

// Two imports of one purchase, same day, amount and text, that differ only in their numbers. On a
// card's bill another number is another purchase; on an account it may be the same line numbered
// anew.
TEST_F(Bank, OnlyOnACardsBillDoesANumberOfItsOwnMakeAnotherLine)
{
    const auto importar = [&](const char *linhas, bool cartao) {
        QString texto;
        for (const QString &numeros : QString(linhas).split(' ')) { // "identification/document"
            const QString documento = numeros.section('/', 1);
            // Every token becomes the same movement with its own identification and document;
            // either may be empty.
            texto += Mov("0305", "-35.90", "ANUIDADE").replace(QString(81, '7'), numeros.section('/', 0, 0)).replace("0012", documento);
        }
        texto = Ofx(texto);
        // Only the account's tag changes, which is what EhDeCartao looks for.
        if (cartao)
            texto.replace("BANKACCTFROM><BANKID>0237", "CCACCTFROM>");
        const auto janela = ExigirDMNovo<TnDMPowerParamGrid>("TnCtbDPImportExtratoConciliacao");
        for (const auto &[campo, valor] :
             {std::pair("pCodigoEstab", Variant(1)), {"pContaCtb", 41}, {"pTipoArquivo", 2}, {"pConteudoArquivo", texto}})
            janela->Param(campo) = valor;
        janela->Executar();
        // Counts what both imports have left together, as the caller empties the table only before
        // the first.
        return Valor("select count(*) from CONCBANCLCTO").AsInteger();
    };
    // The two numbers are the rows expected after both files. For "77/88 78/89" followed by "78/89
    // 79/90", the card finds 78 again and adds 79, which makes three. The account takes both as
    // known and stays at two.
    struct {
        const char *Antes, *Depois;
        int NoCartao, NaConta;
    } const casos[] = {{"59fd6bba/", "5a01758c/", 2, 1}, // another card
                       {"59fd6bba/", "59fd6bba/", 1, 1}, // the same file
                       {"1001/0", "1002/0", 2, 1},
                       {"TAR/7", "TAR/1", 2, 1},
                       {"20240305002/20240305002", "20240305001/20240305001", 1, 1}, // counted by day in each file
                       {"77/88 78/89", "78/89 79/90", 3, 2},
                       {"N1002C:35.9:445/445", "N10066:35.9:445/445 N100C0:35.9:446/446", 3, 2}, // the place in the file first
                       {"/", "59fd6bba/", 1, 1}};                                                // without a number it may be any
    // Runs each pair once as a card and once as an account, from an empty table each time.
    for (const auto &[antes, depois, noCartao, naConta] : casos)
        for (const bool cartao : {true, false}) {
            Executar("delete from CONCBANCLCTO");
            importar(antes, cartao);
            EXPECT_EQ(importar(depois, cartao), cartao ? noCartao : naConta) << antes << " | " << depois;
        }
}

// Some banks give new identifications at each download. What counts then is how many lines with
// the same day, amount and text there are.
TEST_F(Bank, ABankThatNumbersItsLinesAnewBringsNoneTwice)
{
    // With other numbers each time.
    const auto linhas = [](const char *valores, QChar numero) {
        // Gives all lines of one file the same made-up identification, and another one to the next
        // file.
        QString texto;
        for (const QString &valor : QString(valores).split(' '))
            texto += Mov("0305", qPrintable(valor)).replace(QString(81, '7'), QString(8, numero));
        return Ofx(texto);
    };
    EXPECT_THAT(Importar(linhas("-1 -2 -3", 'a')), Diz("importados: 3"));
    // The second file has -3 twice where one is stored. That second -3 and the -4 are new; the
    // other three are known.
    EXPECT_THAT(Importar(linhas("-1 -2 -3 -3 -4", 'b')), testing::AllOf(Diz("importados: 2"), Diz("existentes: 3")));

    // By the lines of the file.
    const auto itau = [](const char *dias) {
        // Here the identification is the number of the line in the file, counted from 3 because
        // two header records stand before. The same fee of 10.00 falls on each day that is asked
        // for.
        QString texto = Registro(200, {{1, "0"}, {77, "341"}}) + Registro(200, {{87, "000000000000050000C"}});
        for (int linha = 3; const QString &dia : QString(dias).split(' '))
            texto += Registro(200,
                              {{42, "1"},
                               {50, "TARIFA"},
                               {87, "000000000000001000D"},
                               {182, qPrintable(dia + "032024")},
                               {195, qPrintable(QString("%1").arg(linha++, 6, 10, QChar('0')))}});
        const auto janela = ExigirDMNovo<TnDMPowerParamGrid>("TnCtbDPImportExtratoConciliacao");
        for (const auto &[campo, valor] : {std::pair("pCodigoEstab", Variant(1)),
                                           {"pContaCtb", 41},
                                           {"pTipoArquivo", 8},
                                           {"pConteudoArquivo", texto + Registro(200, {{1, "9"}})}})
            janela->Param(campo) = valor;
        janela->Executar();
        return Valor("select count(*) from CONCBANCLCTO where CONTACTB = 41").AsInteger();
    };
    EXPECT_EQ(itau("11 12"), 2);
    // In the second file the fee of the 12th has number 3, which belonged to the 11th before. It
    // is still recognised by its day, and only the 13th is added.
    EXPECT_EQ(itau("12 13"), 3);
}

// Two downloads that overlap on the 12th, once with the documents as they are and once numbered
// from 1 in each file. In both ways the shared days must neither lose a line nor bring one twice.
TEST_F(Bank, OfAStatementThatSharesDaysWithTheLastOneOnlyTheNewLinesAreStored)
{
    const auto comoEscritas = [](const QString &linhas) { return linhas; };
    const auto numeradas = [](QString linhas) { // from 1 on in each file
        // The offset of 10 skips the tag, and the four characters of 0012 give way to the line's
        // number.
        for (qsizetype i = 0, linha = 1; (i = linhas.indexOf("<CHECKNUM>0012", i)) >= 0; ++i, ++linha)
            linhas.replace(i + 10, 4, QString::number(linha));
        return linhas;
    };
    const QString comeco = Mov("0305", "1000"), saque = Mov("0312", "-300"), tarifa = Mov("0312", "-10", "TARIFA"),
                  resto = Mov("0320", "-50");
    Configurar("VALIDARSALDO = '1'");
    // The first file ends at 690: 1000 in, 300 and 10 out. The second begins on the 12th with the
    // same withdrawal and fee, has one more fee of 10 and another 50 out, and ends at 630.
    for (const auto &escrever : {std::function<QString(QString)>(comoEscritas), {numeradas}}) {
        Executar("delete from CONCBANCLCTO");
        Executar("delete from BANCOCONTASALDO");
        // The second fee of the 12th came after the first file was fetched, whose period is the whole month.
        const QString primeiro = Ofx(escrever(comeco + saque + tarifa), "690").replace("<DTASOF>20240331", "<DTASOF>20240312"),
                      segundo = Ofx(escrever(saque + tarifa + tarifa + resto), "630");
        EXPECT_THAT(Importar(primeiro), Diz("importados: 3"));
        EXPECT_THAT(Importar(segundo), testing::AllOf(Diz("importados: 2"), Diz("existentes: 2")));
        EXPECT_THAT(Importar(segundo), Diz("existentes: 4"));
        // Importing the older file again brings nothing, although the table now holds more lines
        // of the 12th than that file has.
        EXPECT_THAT(Importar(primeiro), Diz("existentes: 3"));
        EXPECT_EQ(Valor("select sum(NATURLCTO * VALORLCTO) from CONCBANCLCTO").AsFloat(), 630);
        // The opening balance is 690 less the 690 of the lines, so the account began with nothing.
        EXPECT_EQ(Valor("select VALOR from BANCOCONTASALDO").AsFloat(), 0);
        // The later file first.
        Executar("delete from CONCBANCLCTO");
        Executar("delete from BANCOCONTASALDO");
        // Now the later file comes first, with a period that starts on the 12th, and stores an
        // opening balance of 1000 for that day.
        EXPECT_THAT(Importar(QString(segundo).replace("<DTSTART>20240301", "<DTSTART>20240312")), Diz("importados: 4"));
        EXPECT_THAT(Importar(primeiro), testing::AllOf(Diz("importados: 1"), Diz("existentes: 2")));
        // The earlier file moves the stored balance back to 1 March and 0. The missing 1000 came
        // in with it, so both files still agree.
        EXPECT_EQ(Linhas("select DATASALDO, cast(VALOR as integer) from BANCOCONTASALDO"), "01/03/2024,0");
    }
    // Of two bank accounts behind one ledger account, each has its own fee.
    Configurar("VALIDARSALDO = '0'");
    // A fee of the same day, amount and text at another bank account is a line of its own, even
    // though both accounts share ledger account 11.
    Executar("insert into CONTABANCARIA values (6, 237, 77, 65432, '1')");
    Linha("BANCOCONTA", "CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {1, 11, 6});
    EXPECT_THAT(Importar(Ofx(tarifa).replace("12345-6", "65432-1")), Diz("importados: 1"));
}

// Six of these nine lines only tell a balance. Counted as money, they would spoil the sum and the
// opening balance that is worked out from it.
TEST_F(Bank, TheBanksBalanceLinesAreNoMoney)
{
    Configurar("VALIDARSALDO = '1'");
    const QString ditas =
        Importar(Ofx(Mov("0229", "1000", "SALDO ANTERIOR") + Mov("0305", "-150") + Mov("0305", "850", "Saldo do dia 05/03")
                         + Mov("0306", "50", "PIX RECEBIDO SALDO ANTERIOR ACERTO") + Mov("0306", "900", "SALDO TOTAL DISPONÍVEL DIA")
                         + Mov("0307", "-5", "SALDO DO ALUGUEL") + Mov("0307", "895", "S A L D O") + Mov("0307", "895", "* SDO ANT.")
                         + Mov("0307", "895", "SALDO FINAL DO PERÍODO"),
                     "895"));
    // What remains is -150, the 50 whose text merely contains the words for a balance, and the
    // rent of -5. They sum to -105.
    EXPECT_THAT(ditas, testing::AllOf(Diz("importados: 3"), testing::Not(Diz("problemas"))));
    // 895 at the end plus 105 that went out gives the 1000 that the account opened with.
    EXPECT_EQ(
        Linhas("select DATASALDO, cast(VALOR as integer), (select sum(NATURLCTO * VALORLCTO) from CONCBANCLCTO) from BANCOCONTASALDO"),
        "01/03/2024,1000,-105");
}

// The file states the day of its export as its period, while its line is a month older. Its
// balance is then not the one behind that line and must not be taken for it.
TEST_F(Bank, AFileOfAnEarlierMonthMayCarryTheBalanceOfTheDayOfItsExport)
{
    Configurar("VALIDARSALDO = '1'");
    // Start and end are the same day, and the balance comes as LEDGER, which has no date of its
    // own.
    const auto exportado = [](const char *dia, const QString &linhas, const char *saldo) {
        return QString("<OFC><BANKID>0237<ACCTID>12345-6\n<DTSTART>2024%1\n<DTEND>2024%1\n<LEDGER>%3\n%2</OFC>").arg(dia, linhas, saldo);
    };
    EXPECT_THAT(Importar(exportado("0404", Mov("0305", "300"), "999"), "marco.ofc"), Diz("importados: 1"));
    EXPECT_THAT(Importar(exportado("0430", Mov("0402", "-50") + Mov("0430", "-1"), "949"), "abril.ofc"), Diz("importados: 2"));
    // April closes at 949 after 51 went out, so it opened with 1000. Less the 300 of March that
    // leaves 700 on 5 March. Taking the first file's 999 at its word would have given 699.
    EXPECT_EQ(Linhas("select DATASALDO, cast(VALOR as integer) from BANCOCONTASALDO"), "05/03/2024,700");
}

// Cuts both kinds of file behind every line in turn. Each shorter text has to be refused, since a
// statement that is stored in part looks complete afterwards.
TEST_F(Bank, AFileThatIsCutShortOrHasAHoleIsRefusedAndLeavesNoTrace)
{
    // Two movements of -40.00 and -60.00, which together lead from 500.00 to 400.00.
    const QString duas = Registro(240, {{8, "3"}, {14, "E"}, {143, "05032024000000000000004000D"}})
        + Registro(240, {{8, "3"}, {14, "E"}, {143, "05032024000000000000006000D"}});
    const QString ofx = Ofx("<BANKTRANLIST>\n" + Mov("0305", "1") + Mov("0306", "2") + "</BANKTRANLIST>\n"),
                  cnab = Arquivo240(Lote(duas) + Lote(duas, "05032024000000000000040000C", "0000000777771"));
    for (const auto &[nome, texto] : {std::pair<const char *, QString>("a.ofx", ofx), {"a.ret", cnab}}) {
        const QStringList linhas = nCtbExtrato::Linhas(texto);
        // The comparison counts as 1 where the text ends with a line break. The empty last line is
        // then no line, and leaving it out would be no cut.
        const qsizetype ultima = linhas.size() - linhas.endsWith("");
        for (qsizetype corte = 1; corte < ultima; ++corte)
            EXPECT_THAT(Importar(linhas.mid(0, corte).join("\r\n"), nome), Diz("Falha ao importar")) << nome << corte;
    }
    QStringList furado = nCtbExtrato::Linhas(Arquivo240(Lote(duas)));
    // Takes out the movement of -40.00. The file still has its beginning and end, so only the
    // balance tells: 440.00 instead of 400.00.
    furado.removeAt(2);
    EXPECT_THAT(Importar(furado.join('\n'), "a.ret"), Diz("não levam do saldo inicial ao final"));
    // Nothing closes the list of movements here and no balance follows it. The closing root alone
    // doesn't prove that the list was whole.
    EXPECT_THAT(
        Importar(Ofx("<BANKTRANLIST>\n" + Mov("0305", "1")).remove(QRegularExpression("<LEDGERBAL>[^/]*</LEDGERBAL><AVAILBAL>")), "a.ofx"),
        Diz("incompleto"));
    // The file is well formed, but no bank with this number is registered.
    EXPECT_THAT(Importar(Arquivo240(Lote(duas), "001"), "a.ret"), Diz("Banco número 001"));
    // Only the account of the fixture exists: none of the refusals has left an account, an agency
    // or a line behind.
    EXPECT_EQ(Linhas("select (select count(*) from CONTABANCARIA), (select count(*) from AGENCIA), count(*) from CONCBANCLCTO"), "1,0,0");
    // The uncut file goes in at the end, which shows that the cuts were the reason for the
    // refusals.
    EXPECT_THAT(Importar(ofx), Diz("importados: 2"));
}

// Gives texts to a kind of file that they don't belong to. The message has to say which kind was
// expected, or which one it really is.
TEST_F(Bank, WhatIsNoStatementOfItsKindIsToldSo)
{
    // A short file of bank 341 with an opening balance of -500.00 and no movement.
    const QString curto = Registro(200, {{1, "0"}, {77, "341"}}) + Registro(200, {{87, "000000000000050000D"}}) + Registro(200, {{1, "9"}});
    // Among the cases: a letter and a web page, which have no records; files whose header names
    // another bank; a lot with "C" at position 9; an OFX text with nothing but a balance; and a
    // list that ends without having begun.
    const std::tuple<int, QString, const char *> casos[] = {
        {5, "Prezado cliente,\nsegue o extrato.\n", "não é um extrato do tipo \"237"},
        {7, "Prezado cliente,\nsegue o extrato.\n", "não é um extrato do tipo \"237"},
        {5, "<html><body>\n<p>Sessão expirada</p>\n</body></html>", "não é um extrato do tipo"},
        {11, Ofx(Mov("0305", "1")), "não é um extrato do tipo \"373"},
        {2, "<html><body>\n<p>Sessão expirada</p>\n</body></html>", "não é um extrato no formato OFX"},
        {2, Cnab240(), "não é um extrato no formato OFX"},
        {9, Cnab240(), "é do tipo \"237 Bradesco - CNAB 240\", e não"},
        {7, curto, "é do tipo \"341 Itaú - CNAB 200\", e não"},
        {5, Cnab240().replace("23700011 ", "23700011C"), "não é um extrato"},
        {5, "", "não é um extrato"},
        {2, "<OFX><LEDGERBAL><BALAMT>9</LEDGERBAL></OFX>", "não tem lançamentos nem período"},
        {2, "<OFX><ACCTID>1" + Mov("0305", "1") + "</BANKTRANLIST></OFX>", "falta o começo"}};
    for (const auto &[tipo, texto, recusa] : casos)
        EXPECT_THAT(Recusa([&] { nCtbExtrato::LerExtrato(tipo, texto); }), Diz(recusa)) << tipo;
    // Read as its own kind, the short file is accepted without any movement, since it states an
    // opening balance.
    EXPECT_TRUE(nCtbExtrato::LerExtrato(8, curto).Transacoes.empty());
}

// Programs that open and save a statement may add attributes to its tags or double its line ends.
// Neither may change what is imported.
TEST_F(Bank, AFileThatOtherProgramsHaveRewrittenSaysTheSame)
{
    // One attribute stands in double quotes and the other in single ones, with a blank before the
    // bracket.
    const QString xml = Ofx(Mov("0305", "1")).replace("<OFX>", "<OFX xmlns=\"a:b\">").replace("<STMTTRN>", "<STMTTRN id='1' >");
    EXPECT_THAT(Importar(xml), Diz("importados: 1"));
    // "\r\r\n" reads as two line ends, so an empty line follows each record. Those are neither
    // records nor the end of the lot.
    EXPECT_THAT(Importar(Cnab240().replace("\r\n", "\r\r\n"), "a.ret"), Diz("importados: 1")) << "each line end doubled";
}

TEST_F(Bank, EachUnreadableLineIsNamedWithItsReason)
{
    const QString ditas = Importar(Ofx(Mov("0305", "1") + Mov("0306", "abc", "TARIFA") + Mov("0307", "3").replace("20240307", "00010101")
                                       + Mov("0308", "4").replace("20240308", "99991231")));
    // The years 1 and 9999 can be written as dates but lie outside the range that DataPossivel
    // accepts, as some banks use such days for none.
    for (const char *parte : {"importados: 1", "com problemas: 3", "Linha 13 do arquivo (TARIFA): o valor não é um número.",
                              "Linha 19 do arquivo (PAGTO): a data não é válida.", "Linha 25 do arquivo"})
        EXPECT_THAT(ditas, Diz(parte));
    EXPECT_THAT(Importar(Ofx(Mov("0310", "5", "PIX ANA \u2665 &#8805; 5 \U0001F382"))), Diz("importados: 1"));
    // Characters that the database can't hold become "?", whether they came as they are or as a
    // numeric escape. The last picture takes two units of UTF-16 and leaves two.
    EXPECT_EQ(Linhas("select DESCRBANCO from CONCBANCLCTO where VALORLCTO = 5"), "PIX ANA ? ? 5 ??");
    EXPECT_THAT(
        Importar(Arquivo240(Lote(Registro(240, {{8, "3"}, {14, "E"}, {143, "31022024000000000000010000D"}, {177, "PAGTO"}}))), "a.ret"),
        Diz("Linha 3 do arquivo (PAGTO): a data não é válida."));
}

// A repeated import must compare with the balance before the statement, without the lines that an
// earlier run has stored, or it would differ by its own movement.
TEST_F(Bank, TheBalanceBeforeAStatementIsThatWithoutItsOwnLines)
{
    Configurar("VALIDARSALDO = '1'");
    // 300 in and 100 out up to 1000 means an opening balance of 800.
    const QString marco = Ofx(Mov("0301", "300") + Mov("0306", "-100"), "1000");
    // Moves a whole statement to April. Its last day becomes the 31st in the process, which is why
    // the callers correct it to the 30th.
    const auto deAbril = [](QString texto) { return texto.replace("202403", "202404"); };
    const auto de = [&](const char *mes, QString texto) { return texto.replace("202403", mes); };
    EXPECT_THAT(Importar(marco), Diz("importados: 2"));
    EXPECT_THAT(Importar(marco), Diz("existentes: 2"));
    // April opens with 950 plus 50, which is the 1000 that March has led to.
    EXPECT_THAT(Importar(deAbril(Ofx(Mov("0302", "-50"), "950")).replace("20240431", "20240430")), Diz("importados: 1"));
    // The same month again with one more line of 5: 1005 less 205 is still 800, so the stored
    // balance holds.
    EXPECT_THAT(Importar(Ofx(Mov("0301", "300") + Mov("0306", "-100") + Mov("0307", "5"), "1005")), Diz("importados: 1"));
    // None, an unknown one and one of another day are no balance of 0.00, and leave the stored one alone.
    for (const QString &sem : {Ofx(Mov("0310", "7")), Ofx(Mov("0311", "7"), "9999").replace("<DTASOF>20240331", "<DTASOF>20240405")})
        EXPECT_THAT(Importar(de("202402", sem)), Diz("importados: 1"));
    // Neither February file has changed the row: it still has March's day and value.
    EXPECT_EQ(Linhas("select DATASALDO, cast(VALOR as integer) from BANCOCONTASALDO"), "01/03/2024,800");
    // A true balance of 0.00 is one.
    EXPECT_THAT(Importar(Ofx(Mov("0312", "-1"), "0,00")), Diz("bancário(1,00) diferente do sistema(1.005,00)"));

    Executar("delete from BANCOCONTASALDO");
    Executar("delete from CONCBANCLCTO");
    // Starts again from a statement that gives no usable balance, so the account has an unknown
    // one from 1 March.
    Importar(Ofx(Mov("0305", "10")));
    EXPECT_THAT(Importar(deAbril(Ofx(Mov("0302", "-50"), "950")).replace("20240431", "20240430")), Diz("importados: 1"));
    // April opens with 1000, and March moved 10, so the unknown balance is filled in as 990 on its
    // own day.
    EXPECT_EQ(Linhas("select DATASALDO, cast(VALOR as integer) from BANCOCONTASALDO"), "01/03/2024,990");
}

// The stored 1000 is the balance at the start of 1 March and already contains the 200 of February.
TEST_F(Bank, LinesBeforeTheDayOfTheStoredBalanceAreInItAlready)
{
    Importar(Ofx(Mov("0220", "200") + Mov("0305", "-150")));
    Executar("insert into BANCOCONTASALDO values (5, '2024-03-01', 1000)");
    // Seen from February the line of the 20th shows 1000 as the balance behind it, and not 1200.
    // The 850 of March is the same from either start.
    for (const auto &[inicio, saldos] : {std::pair(Inicio, "850"), {EncodeDate(2024, 2, 1), "1000 850"}}) {
        Conferencia().Param("pDataInicial") = inicio;
        Conferencia().Executar();
        EXPECT_EQ(Coluna(Conferencia().CdsExtratoBancario, "SALDO"), saldos);
    }
}

// A file may mix lots of several accounts, and one account may have more than one lot in it.
TEST_F(Bank, EachAccountOfAFileGetsItsOwnLines)
{
    Executar("update ESTAB set INSCRFEDERAL = '11.222.333/0001-81' where CODIGOESTAB = 1");
    // The second account belongs to establishment 2, so its line has to end up there and not with
    // that of the first.
    Executar("insert into CONTABANCARIA values (2, 237, 77, 77777, '1')");
    Linha("BANCOCONTA", "CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {2, 11, 2});
    const auto linha = [](const char *texto) {
        return Registro(240, {{8, "3"}, {14, "E"}, {143, "05032024000000000000010000D"}, {177, texto}});
    };
    // The first and the third lot leave their account blank and fall to the one of the file
    // header. The second names its own. The third goes on from the 400.00 where the first ended.
    const QString cnab = Arquivo240(Lote(linha("UM")) + Lote(linha("DOIS"), "05032024000000000000040000C", "0000000777771")
                                    + Lote(linha("TRES"), "06032024000000000000030000C", "", "05032024000000000000040000C"));
    EXPECT_THAT(Importar(cnab, "a.ret"), Diz("entre 01/03/2024 a 06/03/2024: 2"));
    const auto primeira = nCtbExtrato::LerExtrato(5, nCtbExtrato::SepararContas(cnab)[0].Texto);
    // Put together, the two lots of the first account open with 500.00 and close with 300.00; the
    // lot between them is no part of it.
    EXPECT_EQ(primeira.SaldoInicial, 500);
    EXPECT_EQ(primeira.SaldoFinal, 300);
    EXPECT_EQ(Linhas("select CODIGOESTAB, DESCRBANCO from CONCBANCLCTO order by 1, SEQLCTOBANC"), "1,UM; 1,TRES; 2,DOIS");

    // One window, one account: the chosen one's, or the only one that nobody else has.
    const QString cartao = Ofx(Mov("0306", "1", "CONTA"))
        + Ofx(Mov("0306", "2", "CARTAO")).replace("BANKACCTFROM><BANKID>0237", "CCACCTFROM>").replace("12345-6", "9999-8888");
    // Runs the window for one ledger account and returns the text of the refusal, or an empty one.
    const auto importar = [&](int conta, const QString &texto) {
        const auto um = ExigirDMNovo<TnDMPowerParamGrid>("TnCtbDPImportExtratoConciliacao");
        um->Param("pCodigoEstab") = 1;
        um->Param("pContaCtb") = conta;
        um->Param("pTipoArquivo") = 2;
        um->Param("pConteudoArquivo") = texto;
        return Recusa([&] { um->Executar(); });
    };
    EXPECT_EQ(importar(11, cartao), "");
    // Ledger account 41 has no bank account of its own. Of the two in the file one is known to
    // belong to 11, so the card is the only one left for it.
    EXPECT_EQ(importar(41, cartao), "");
    EXPECT_EQ(Linhas("select CONTACTB, DESCRBANCO from CONCBANCLCTO where DATALCTOBANC = date '2024-03-06' order by 1"),
              "11,CONTA; 41,CARTAO");
    // Now neither account in the file is registered, and the window can't choose. The message
    // lists both.
    EXPECT_THAT(importar(41, QString(cartao).replace("12345-6", "999-1")), Diz("extratos de várias contas (0237 - 9991, cartão 99998888)"));
    // Without movement the chosen account gets nothing, and certainly not what another one has.
    const QString vazia = Ofx("", "0") + Ofx(Mov("0309", "9", "OUTRA"), "9").replace("12345-6", "999-1");
    // Account 11 is in the file without movements: it gets nothing, not even on a second run. For
    // 41 the other account remains.
    for (const int conta : {11, 11, 41})
        EXPECT_EQ(importar(conta, vazia), "");
    EXPECT_EQ(Linhas("select CONTACTB from CONCBANCLCTO where DESCRBANCO = 'OUTRA'"), "41");
    // Without a window the account's line is known already, and the card's part is named as what
    // it is.
    EXPECT_THAT(Importar(cartao), testing::AllOf(Diz("existentes: 1"), Diz("é de um cartão")));
}

// The number of the account can be written in several ways. Without a bank or a readable number,
// the message has to say so.
TEST_F(Bank, AStatementOfNoAccountIsToldSoAndLeadsToTheOtherImport)
{
    for (const QString &conta :
         {"<BANKID>0237\n<ACCTID>12345-6", "<ACCTID>12345-6", "<BANKID>0237\n<ACCTID>", "<BANKID>0237\n<ACCTID>XXXX"}) {
        // The 5 occurs in the account's number but not in the bank's, so this is true for the
        // first text only.
        const bool completa = conta.contains("<BANKID>") && conta.contains('5');
        EXPECT_THAT(Importar(Ofx(Mov("0305", "1")).replace("<BANKID>0237\n<ACCTID>12345-6", conta)),
                    completa ? Diz("importados: 1") : Diz("não diz de que conta bancária é"));
    }
    // The agency may stand before the account in one field, divided by a slash or a blank. The
    // line is then the one already stored.
    for (const char *junta : {"0077/12345-6", "77 12345-6"})
        EXPECT_THAT(Importar(Ofx(Mov("0305", "1")).replace("12345-6", junta)), Diz("existentes: 1"));
    Executar("update or insert into BANCO (CODIGOBANCO, NOMEBANCO) values (748, 'Banco Verde')");
    Executar("insert into CONTABANCARIA values (8, 748, 77, 54321, '0')");
    Linha("BANCOCONTA", "CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {1, 41, 8});
    // "07754321" is agency 77 and account 54321 run together without its check digit. The bank may
    // have a leading zero.
    for (const auto &[banco, dia] : {std::pair("748", "0305"), {"0748", "0306"}}) // the agency stands in front
        EXPECT_THAT(Importar(Ofx(Mov(dia, "1")).replace("0237", banco).replace("12345-6", "07754321")), Diz("importados: 1")) << banco;
    Executar("update or insert into BANCO (CODIGOBANCO, NOMEBANCO) values (341, 'Banco Laranja')");
    Executar("insert into CONTABANCARIA values (9, 341, 8484, 7924, '2')");
    Linha("BANCOCONTA", "CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {2, 41, 9});
    // Here all three parts are run together: agency 8484, account 07924 and digit 2.
    EXPECT_THAT(Importar(Ofx(Mov("0307", "1")).replace("0237", "0341").replace("12345-6", "8484079242")), Diz("importados: 1"));
    EXPECT_THAT(Importar("<html><body>Sessão expirada</body></html>"), Diz("não é um extrato"));
}

// The file gives only its closing balance, so the opening one is worked out from it and then
// compared with the system's.
TEST_F(Bank, TheOpeningBalanceFollowsFromTheBookedOneAndIsChecked)
{
    Configurar("VALIDARSALDO = '1'");
    // An empty savings account in the same file has no say in it.
    const QString corrente = Ofx(Mov("0305", "300") + Mov("0306", "-100"), "1000,00"),
                  poupanca = Ofx("", "49000").replace("12345-6", "999-1");
    const auto janela = ExigirDMNovo<TnDMPowerParam>("TnCtbDPImportExtratoConciliacao");
    for (const auto &[campo, valor] : {std::pair("pCodigoEstab", Variant(1)),
                                       {"pContaCtb", 11},
                                       {"pCodigoContaBancaria", 5},
                                       {"pTipoArquivo", 2},
                                       {"pConteudoArquivo", corrente + poupanca}})
        janela->Param(campo) = valor;
    // The window is told the bank account directly and has to take that account's balance, not the
    // 49000 of the other one.
    janela->Executar();
    // 1000 less 300 plus 100 leaves the 800 that is stored.
    EXPECT_EQ(Linhas("select count(*), cast((select VALOR from BANCOCONTASALDO) as integer) from CONCBANCLCTO"), "2,800");
    EXPECT_THAT(Importar(corrente + poupanca), Diz("existentes: 2"));
    // 1000 behind a line of 5 would mean an opening of 995, but the lines stored so far lead to
    // 1000. The import is refused, and its line isn't stored.
    EXPECT_THAT(Importar(Ofx(Mov("0307", "5"), "1000")), Diz("bancário(995,00) diferente do sistema(1.000,00)"));
    EXPECT_EQ(Valor("select count(*) from CONCBANCLCTO").AsInteger(), 2);
    Conferencia().Param("pDataInicial") = Inicio - 1;
    // Before the day of the stored balance there is nothing to start from, so a period that begins
    // one day earlier is refused.
    EXPECT_EQ(Recusa([] { Conferencia().Executar(); }), "Período informado deve ser maior que 01/03/2024");

    // A month without lines is no problem, only an import of none.
    EXPECT_THAT(Importar(Ofx("").replace("202403", "202401")), testing::AllOf(Diz("31/01/2024: 0"), testing::Not(Diz("problema"))));
    // An earlier statement without a balance is reconciled too: its lines lead back from the stored one.
    EXPECT_THAT(Importar(Ofx(Mov("0210", "7") + Mov("0229", "-20")).replace("202403", "202402")),
                testing::AllOf(Diz("importados: 2"), testing::Not(Diz("problema"))));
    // Reckoned backwards from the 800 of 1 March: that is the balance behind the -20, and 820 the
    // one before it.
    EXPECT_EQ(Coluna(Conferencia().CdsExtratoBancario, "SALDO"), "820 800");
    Conferencia().Param("pDataInicial") = Inicio;
    Conferencia().Param("pDataFinal") = Fim;
    Conferencia().Executar();
    // Forwards from the same balance: 800 plus 300, then less 100.
    EXPECT_EQ(Coluna(Conferencia().CdsExtratoBancario, "SALDO"), "1100 1000");
}

// The check of balances may be switched on after statements were imported without it. The
// reconciliation then needs an opening balance that the account doesn't have.
TEST_F(Bank, AStatementImportedWithoutTheBalanceCheckCanBeReconciled)
{
    // No configuration at all has to work like one with its options off.
    Executar("delete from CFGCONCILIACAOBANCARIA");
    EXPECT_THAT(Importar(Ofx(Mov("0305", "300"))), testing::Not(Diz("problema")));
    EXPECT_EQ(Conferencia().CdsExtratoBancario.RecordCount(), 1);
    Linha("CFGCONCILIACAOBANCARIA", "VALIDARSALDO", {"1"});
    // The same lines that could be opened a moment ago are now refused, with the reason.
    EXPECT_EQ(Recusa([] { Conferencia().Executar(); }), "A conta ainda não tem saldo inicial.");
    Executar("delete from CONCBANCLCTO");
    // Without any lines the message is about the missing import and no longer about the balance.
    EXPECT_THAT(Recusa([] { Conferencia().Executar(); }), Diz("Ainda não foram importados"));
}

// Two accounts have the same number and digit, at agencies 77 and 99. The file header names 77, so
// the line goes to establishment 1.
TEST_F(Bank, FixedWidthFilesReachTheAccountOfTheirAgency)
{
    Executar("insert into CONTABANCARIA values (2, 237, 99, 12345, '6')");
    Linha("BANCOCONTA", "CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {2, 11, 2});
    EXPECT_THAT(Importar(Cnab240(), "a.ret"), Diz("entre 01/03/2024 a 05/03/2024: 1"));
    // The row shows the way of each field: the sign from "D", document 0000042 as 42, the
    // description with its complement behind it, and the category from the three digits behind the
    // sign.
    EXPECT_EQ(Linhas("select CODIGOESTAB, NATURLCTO, NUMERODCTO, DESCRBANCO, CODIGOCATLAN from CONCBANCLCTO"), "1,-1,42,A<B&C FIM,105");

    // Short records have the company's number where long ones tell their kind.
    EXPECT_EQ(
        nCtbExtrato::SepararContas(Registro(200, {{4, "11221333000181"}, {53, "UM"}}) + Registro(200, {{4, "11221333000181"}})).size(), 1u);
    // The first line is blank, so the file has no header and needs no last record either.
    const auto curto = nCtbExtrato::LerExtrato(8,
                                               Registro(200, {}) + Registro(200, {{87, "000000000000050000D"}})
                                                   + Registro(200, {{42, "1"}, {87, "000000000000001050C"}, {182, "09032024"}})
                                                   + Registro(200, {{42, "1"}, {87, "000000000000000000C"}, {182, "02032024"}}));
    EXPECT_EQ(curto.SaldoInicial, -500);
    // The line with an amount of zero is no movement, but its day still widens the period to 2
    // March.
    EXPECT_EQ(curto.DataInicial, EncodeDate(2024, 3, 2));
    ASSERT_EQ(curto.Transacoes.size(), 1u);
    EXPECT_EQ(curto.Transacoes[0].Valor, 10.5);
}

// A relation says which ledger account belongs to a text of the bank. Booking uses it, and each
// line is booked once however often it is imported.
TEST_F(Bank, LinesAreBookedOnceByTheLearnedRelation)
{
    Configurar("GERARLCTOAUTO = '1'");
    // With the value 2 a part of the description is enough, in whatever case: "Tarifa pacote" is
    // found in "TARIFA PACOTE SERVICOS 04/2024".
    Linha("RELACAOEXTRATOLCTO", "CONTACTB, DESCRICAOBANCARIA, AVALIARDESCR, CONTACTBCPART", {11, "Tarifa pacote", 2, 41});
    const QString extrato = Ofx(Mov("0305", "-35.90", "TARIFA PACOTE SERVICOS 04/2024") + Mov("0306", "7", "TED"));
    // Both lines are booked. The TED has no relation, so its entry has only the side of the bank
    // and is counted as such.
    EXPECT_THAT(Importar(extrato), testing::AllOf(Diz("gerados: 2"), Diz("sem a outra conta: 1")));
    EXPECT_THAT(Importar(extrato), Diz("gerados: 0"));
    // Booking again from the window adds nothing either, as the two rows below show. The fee takes
    // the relation's text for its history, the other line its own.
    Conferencia().actGerarLctoContabilExecute();
    EXPECT_EQ(
        Linhas(
            "select CONTACTBDEB, CONTACTBCRED, cast(VALORLCTOCTB * 100 as integer), COMPLHIST, LCTOCONCILCRED from LCTOCTB order by DATALCTOCTB"),
        "41,11,3590,Tarifa pacote,0; 11,,700,TED,0");
    Executar("delete from LCTOCTB where CONTACTBDEB = 11");
    // An entry that was deleted may be booked again; the one that still stands is left alone.
    EXPECT_THAT(Importar(extrato), Diz("gerados: 1"));

    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA", {42, "4.2", "Conta", 2});
    for (const auto &[texto, conta] : {std::pair("Pix Ana", 41), {"PIX ANA", 42}}) // as the bank writes it, before any other way
        Linha("RELACAOEXTRATOLCTO", "CONTACTB, DESCRICAOBANCARIA, AVALIARDESCR, CONTACTBCPART", {11, texto, 1, conta});
    // Two relations differ only in case. The one written exactly as in the statement wins, which
    // gives 42 instead of 41.
    EXPECT_THAT(Importar(Ofx(Mov("0308", "9", "PIX ANA"))), Diz("gerados: 1"));
    EXPECT_EQ(Linhas("select CONTACTBCRED from LCTOCTB where VALORLCTOCTB = 9"), "42");

    // One line lies in 2025, outside the accounting year. The import fails as a whole, and the
    // good line isn't booked either: there are still three entries.
    EXPECT_THAT(Importar(Ofx(Mov("0310", "1") + Mov("0311", "2").replace("20240311", "20250311"))), Diz("Falha ao importar"));
    EXPECT_EQ(Valor("select count(*) from LCTOCTB").AsInteger(), 3);
}

// Watches the texts and counts that the progress window would show while lines are booked and
// matched.
TEST_F(Bank, BookingShowsItsStepsAndCountsTheLines)
{
    // Static, because the local class can't reach the other variables of this function.
    static QStringList vistos;
    struct TnAtento : TnFraProgresso {
        void Atualizar() override
        {
            // Other steps of the import report their progress too; only those of the booking are
            // kept.
            if (TextoTotal.startsWith("Gerando lan"))
                vistos << QString("%1/%2 %3 %4/%5").arg(Posicao).arg(Total).arg(TextoParcial).arg(PosicaoParcial).arg(TotalParcial);
        }
    };
    SetFabricaProgresso([]() -> std::unique_ptr<TnFraProgresso> { return std::make_unique<TnAtento>(); });
    // Takes the factory back however the case ends, so that the next one doesn't get this class.
    const auto repor = qScopeGuard([] { SetFabricaProgresso(nullptr); });
    Configurar("GERARLCTOAUTO = '1', CONCBANCAUTO = '1'");
    Importar(Ofx(Mov("0305", "-35.90") + Mov("0306", "7")));
    // No step of the two is finished yet, while both lines are prepared already. After that the
    // matching begins with one step done.
    EXPECT_THAT(vistos.join("; "), Diz("0/2 Preparando lançamentos contábeis... 2/2"));
    EXPECT_THAT(vistos.join("; "), Diz("1/2 Conciliando lançamentos contábeis x bancários..."));
}

// Three equal lines meet five entries, of which two fit. Each entry may serve only one line, so
// the third line has to stay open.
TEST_F(Bank, AutomaticMatchingGivesEachEntryToOneLine)
{
    Configurar("CONCBANCAUTO = '1', DESCRICAOBANCARIA = 1");
    // The first two fit by day, amount and words, in spite of accents, case and what follows. The
    // others fail by their day, their text or their amount.
    Lancar(1, 10, 150, "Ted recébida de cliente");
    Lancar(2, 10, 150, "Ted recebida");
    Lancar(3, 11, 150, "Ted recebida");
    Lancar(4, 10, 150, "Outro");
    Lancar(5, 10, 151, "Ted recebida");
    const QString extrato = Ofx(Mov("0310", "150", "TED RECEBIDA").repeated(3));
    EXPECT_THAT(Importar(extrato), Diz("não conciliados: 1"));
    EXPECT_EQ(Linhas("select CHAVELCTOCTB from LCTOCTB where LCTOCONCILDEB = '2' order by 1"), "1; 2");
    // The match also teaches a relation: this text of the bank belongs to ledger account 41.
    EXPECT_EQ(Linhas("select DESCRICAOBANCARIA, CONTACTBCPART from RELACAOEXTRATOLCTO"), "TED RECEBIDA,41");
    Configurar("GERARLCTOAUTO = '1'");
    // With booking switched on, the line that was left gets an entry of its own. All three lines
    // then have their pair.
    EXPECT_THAT(Importar(extrato), testing::AllOf(Diz("gerados: 1"), Diz("Todos lançamentos")));
    EXPECT_EQ(Valor("select count(*) from CONCBANCLCTOBANC").AsInteger(), 3);
}

// An entry of the same day and amount doesn't fit if the money went the other way.
TEST_F(Bank, MoneyOutMeetsOnlyMoneyOutAndTheLongestFragmentCounts)
{
    Configurar("CONCBANCAUTO = '1', GERARLCTOAUTO = '1'");
    Lancar(1, 10, 80, "Recebido");
    Lancar(2, 10, -80, "Pago");
    // Both texts occur in "TARIFA PIX 03/24". The longer one says more and decides.
    for (const auto &[trecho, conta] : {std::pair("TARIFA", 4), {"TARIFA PIX", 41}})
        Linha("RELACAOEXTRATOLCTO", "CONTACTB, DESCRICAOBANCARIA, AVALIARDESCR, CONTACTBCPART", {11, trecho, 2, conta});
    Importar(Ofx(Mov("0310", "-80", "PAGTO") + Mov("0311", "-3", "TARIFA PIX 03/24")));
    // The money received stays open. The payment of 80 is matched, and the fee is booked to 41
    // instead of 4 and matched at once.
    EXPECT_EQ(Linhas("select CONTACTBDEB, LCTOCONCILDEB, LCTOCONCILCRED from LCTOCTB order by CHAVELCTOCTB"), "11,0,0; 41,0,2; 41,0,2");
}

// A history can name the things in which its entries have to agree with the line, in place of the
// usual ones.
TEST_F(Bank, AHistorySaysWhatItsEntriesHaveToAgreeWith)
{
    Configurar("CONCBANCAUTO = '1'");
    for (const auto &[historico, campos] : {std::pair(5, "2"), {6, "1;3"}}) {
        Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (?, 'Cheque')", {historico});
        Executar("insert into CONCBANCDEF values (?, ?)", {historico, campos});
    }
    const auto lancar = [](int chave, int dia, int historico, const char *texto, const char *documento) {
        Lancar(chave, dia, -80, texto);
        Executar("update LCTOCTB set CODIGOHISTCTB = ?, NUMERODCTO = ? where CHAVELCTOCTB = ?", {historico, documento, chave});
    };
    // The first entry fails by its number. The second fits, since 012 and 12 are the same number
    // and its history doesn't ask for the day. The third has day and number right, but its history
    // asks for more than that.
    lancar(1, 8, 5, "Cheque", "13");
    lancar(2, 8, 5, "Cheque", "012"); // cashed two days later
    lancar(3, 10, 6, "Outro", "12");
    Importar(Ofx(Mov("0310", "-80", "CHEQUE COMPENSADO").repeated(2)));
    // There are two equal lines for it, and still just one entry is matched.
    EXPECT_EQ(Linhas("select CHAVELCTOCTB from LCTOCTB where LCTOCONCILCRED = '2'"), "2");
}

// Two people have the same month open. What one of them does must not be done again, or undone,
// from the old picture of the other.
TEST_F(Bank, TwoWindowsBookALineOnceAndNeitherReconcilesWhatTheOtherHas)
{
    Importar(Ofx(Mov("0305", "-150") + Mov("0306", "50")));
    // The name makes each window an instance of its own, with its own grids, over the same
    // database.
    const auto janela = [](const char *nome) -> TnCtbDPConciliacaoBancaria & {
        auto &aberta = dynamic_cast<TnCtbDPConciliacaoBancaria &>(ExigirDM("TnCtbDPConciliacaoBancaria", nome));
        for (const auto &[param, valor] : {std::pair<const char *, Variant>("pCodigoEmpresa", 1),
                                           {"pCodigoContaBancaria", 5},
                                           {"pDataInicial", Inicio},
                                           {"pDataFinal", Fim}})
            aberta.Param(param) = valor;
        aberta.Executar();
        return aberta;
    };
    auto &minha = janela("Minha"), &outra = janela("Outra");
    minha.actGerarLctoContabilExecute();
    // The second window still shows both lines as open. Its booking finds them done, adds no entry
    // and says so.
    outra.actGerarLctoContabilExecute();
    EXPECT_EQ(PegarQtdRegistro("LCTOCTB"), 2);
    EXPECT_THAT(respostas.Perguntas.join(' '), Diz("2 linha(s) do extrato já tinham sido lançadas"));
    // After the message the window has read the lines anew and shows them as reconciled.
    EXPECT_EQ(Coluna(outra.CdsExtratoBancario, "CONCILIADO"), "1 1");
    Executar("delete from LCTOCTB");
    outra.actGerarLctoContabilExecute();
    // The other way round: the entries were deleted outside, so lines that the window still shows
    // as done are booked again.
    EXPECT_EQ(PegarQtdRegistro("LCTOCTB"), 2) << "the window still showed them as reconciled";

    Executar("delete from LCTOCTB");
    Lancar(7, 5, -140);
    // Reads the month afresh and ticks the first row on both sides: the line of -150 and the one
    // entry.
    const auto marcar = [](TnCtbDPConciliacaoBancaria &janela) {
        janela.Executar();
        for (TnClientDataSet *grid : {&janela.CdsExtratoBancario, &janela.CdsLctosContabeis}) {
            grid->First();
            grid->Edit();
            (*grid)["SELECIONADO"] = 1;
            grid->Post();
        }
    };
    marcar(minha);
    marcar(outra);
    // 140.00 against 150.00 is refused at first.
    EXPECT_THAT(Recusa([&] { minha.actConciliarExecute(); }), Diz("(140,00) difere"));
    Executar("update LCTOCTB set VALORLCTOCTB = 150"); // corrected meanwhile
    // The amount was corrected in the table while the window stayed open. It has to compare what
    // is stored now and not what its grid shows.
    EXPECT_EQ(Recusa([&] { minha.actConciliarExecute(); }), "");
    // The other window still has the same pair ticked, but the line isn't open any more. A second
    // pair would have been the result.
    EXPECT_THAT(Recusa([&] { outra.actConciliarExecute(); }), Diz("mudou desde que a conferência foi aberta"));
    EXPECT_EQ(PegarQtdRegistro("CONCBANCLCTOBANC"), 1);
}

// Between opening the window and undoing, a colleague pairs the same lines and entries the other
// way round. The number of pairs stays the same, so only a comparison of the pairs themselves can
// notice.
TEST_F(Bank, APairThatAColleagueHasMadeAnewIsNotTakenApartByAnOldWindow)
{
    Importar(Ofx(Mov("0305", "-80", "UM") + Mov("0306", "-80", "DOIS")));
    Executar("update CONCBANCLCTO set CONCILLCTOCTB = '1'");
    // Works over a connection of its own, like another computer, and replaces both pairs.
    const auto parear = [](int doDia5, int doDia6) {
        TnDMConexao colega;
        colega.Conectar(nDMConexao.Config());
        colega.ExecutarSQLDireto("delete from CONCBANCLCTOBANC");
        for (const auto &[dia, chave] : {std::pair(5, doDia5), {6, doDia6}})
            colega.ExecutarSQLDireto("insert into CONCBANCLCTOBANC (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATALCTOBANC, SEQLCTOBANC, "
                                     "CHAVELCTOCTB) values (1, 1, 11, :DIA, 1, :CHAVE)",
                                     {EncodeDate(2024, 3, dia), chave});
    };
    for (const int chave : {1, 2})
        Lancar(chave, 7, -80);
    Executar("update LCTOCTB set LCTOCONCILCRED = '2'");
    // The line of the 5th goes with entry 1 and that of the 6th with entry 2. This is what the
    // window reads.
    parear(1, 2);
    auto &janela = Conferencia();
    for (const auto &[param, valor] : {std::pair<const char *, Variant>("pCodigoEmpresa", 1),
                                       {"pCodigoContaBancaria", 5},
                                       {"pDataInicial", Inicio},
                                       {"pDataFinal", Fim}})
        janela.Param(param) = valor;
    janela.Executar();
    // Now each line has the other entry.
    parear(2, 1);
    // Ticks the first line and undoes its match, returning the refusal if there is one.
    const auto desfazer = [&] {
        TnClientDataSet &extrato = janela.CdsExtratoBancario;
        extrato.First();
        extrato.Edit();
        extrato["SELECIONADO"] = 1;
        extrato.Post();
        return Recusa([&] { janela.actDesconciliarExecute(); });
    };
    EXPECT_THAT(desfazer(), Diz("mudou desde que a conferência foi aberta"));
    const QString estado = "select (select count(*) from CONCBANCLCTOBANC), (select count(*) from LCTOCTB where LCTOCONCILCRED = '2'), "
                           "(select count(*) from CONCBANCLCTO where CONCILLCTOCTB = '1') from RDB$DATABASE";
    // The refusal has touched nothing: two pairs, two entries and two lines are still marked.
    EXPECT_EQ(Linhas(estado), "2,2,2");
    janela.Executar();
    // Once the window has read the new pairs the same action works, and takes away one of each.
    EXPECT_EQ(desfazer(), "");
    EXPECT_EQ(Linhas(estado), "1,1,1");
}

// A transfer is one entry with a bank on both sides. Each side is matched with the statement of
// its own bank and has its own mark.
TEST_F(Bank, ATransferIsReconciledAtEachOfItsBanks)
{
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA", {12, "1.2", "Outro banco", 2});
    Executar("insert into CONTABANCARIA values (6, 237, 77, 888, '1')");
    Linha("BANCOCONTA", "CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {1, 12, 6});
    Configurar("CONCBANCAUTO = '1', GERARLCTOAUTO = '1'");
    Lancar(1, 5, -500, "Transferência");
    // The other side of the payment becomes the second bank, ledger account 12.
    Executar("update LCTOCTB set CONTACTBDEB = 12");
    Importar(Ofx(Mov("0305", "-500")));
    Importar(Ofx(Mov("0305", "500")).replace("12345-6", "888-1"));
    // Booking is on as well, but there is still a single entry: the second statement found the one
    // that was there.
    EXPECT_EQ(Linhas("select LCTOCONCILDEB, LCTOCONCILCRED from LCTOCTB"), "2,2");
    Conferencia().Param("pCodigoEmpresa") = 1;
    Conferencia().Param("pCodigoContaBancaria") = 5;
    Conferencia().Param("pDataInicial") = Inicio;
    Conferencia().Param("pDataFinal") = Fim;
    Conferencia().Executar();
    EXPECT_EQ(Coluna(Conferencia().CdsLctosContabeis, "CONCILIADO"), "1");
    TnClientDataSet &extrato = Conferencia().CdsExtratoBancario;
    extrato.Edit();
    extrato["SELECIONADO"] = 1;
    extrato.Post();
    Conferencia().actDesconciliarExecute();
    // Undoing at the first bank takes away the mark of the credit side only. The pair at the other
    // bank stays as it is.
    EXPECT_EQ(Linhas("select LCTOCONCILDEB, LCTOCONCILCRED from LCTOCTB"), "2,0");
    EXPECT_EQ(Linhas("select CONTACTB from CONCBANCLCTOBANC"), "12");
}

// Two entries of 90 and 60 make up one line of 150. Changing an entry undoes the match only if it
// concerns the bank's side.
TEST_F(Bank, AnEntryThatMovesToAnotherBankLeavesTheLineThatItWasReconciledWith)
{
    Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA", {12, "1.2", "Outro banco", 2});
    Importar(Ofx(Mov("0305", "-150")));
    for (const auto &[chave, valor] : {std::pair(1, -90), {2, -60}}) {
        Lancar(chave, 5, valor);
        Linha("CONCBANCLCTOBANC", "CODIGOESTAB, CHAVELCTOCTB, CONTACTB, DATALCTOBANC, SEQLCTOBANC",
              {1, chave, 11, EncodeDate(2024, 3, 5), 1});
    }
    Executar("update LCTOCTB set LCTOCONCILCRED = '2'");
    Executar("update CONCBANCLCTO set CONCILLCTOCTB = '1'");
    Selecao().SetParam("DataLctoCtb_MAIORIGUAL", Inicio);
    Selecao().SetParam("DataLctoCtb_MENORIGUAL", Fim);
    const auto cadastro = ExigirDMNovo<TnDMClientDataSet>("TnCtbDMLctoCtb");
    cadastro->nClientDataSetOpen();
    TnClientDataSet &lcto = cadastro->nClientDataSet;
    const QString estado = "select CONCILLCTOCTB, (select count(*) from CONCBANCLCTOBANC), (select list(LCTOCONCILCRED) from LCTOCTB) "
                           "from CONCBANCLCTO";
    // The debit account has nothing to do with this bank, so all stays reconciled. When the credit
    // side leaves ledger account 11, the line loses its match, and the second entry goes with it,
    // as 60 alone doesn't make 150.
    for (const auto &[campo, valor, esperado] : {std::tuple("CONTACTBDEB", 12, "1,2,2,2"), {"CONTACTBCRED", 41, "0,0,0,0"}}) {
        ASSERT_TRUE(lcto.Locate("CHAVELCTOCTB", 1));
        lcto.Edit();
        lcto[campo] = valor;
        lcto.Post();
        EXPECT_EQ(Linhas(estado), esperado) << campo;
    }
}

// One of the two entries matched with the line is dated in February, outside the month on the
// screen. Undoing has to free it too.
TEST_F(Bank, UndoingReachesWhatLiesBeyondTheMonth)
{
    Importar(Ofx(Mov("0305", "-150")));
    Lancar(1, 5, -90);
    Lancar(2, 1, -60);
    Executar("update LCTOCTB set DATALCTOCTB = '2024-02-28' where CHAVELCTOCTB = 2");
    for (const int chave : {1, 2})
        Linha("CONCBANCLCTOBANC", "CODIGOESTAB, CHAVELCTOCTB, CONTACTB, DATALCTOBANC, SEQLCTOBANC",
              {1, chave, 11, EncodeDate(2024, 3, 5), 1});
    Executar("update LCTOCTB set LCTOCONCILCRED = '2'");
    Executar("update CONCBANCLCTO set CONCILLCTOCTB = '1'");
    auto &conferencia = Conferencia();
    conferencia.Param("pDataInicial") = EncodeDate(2024, 2, 1);
    conferencia.Param("pDataFinal") = Inicio - 1;
    // Opens February first and March after it, so that the window has gone through another period
    // before the undoing.
    for (const TDateTime &fim : {Inicio - 1, Fim}) {
        conferencia.Param("pDataFinal") = fim;
        conferencia.Param("pDataInicial") = fim == Fim ? Inicio : EncodeDate(2024, 2, 1);
        conferencia.Executar();
    }
    TnClientDataSet &extrato = conferencia.CdsExtratoBancario;
    extrato.Edit();
    extrato["SELECIONADO"] = 1;
    extrato.Post();
    conferencia.actDesconciliarExecute();
    EXPECT_THAT(Recusa([&] { conferencia.actDesconciliarExecute(); }), Diz("Nenhuma linha selecionada")) << "nothing is marked any more";
    // Both entries are open again, including the one that the grid of March doesn't show.
    EXPECT_EQ(Linhas("select LCTOCONCILCRED from LCTOCTB"), "0; 0");
    EXPECT_EQ(Linhas("select CONCILLCTOCTB, (select count(*) from CONCBANCLCTOBANC) from CONCBANCLCTO"), "0,0");
}

// The entry that the import booked for a line may go while the line has another partner that
// covers it. The deletions are plain SQL, with no window involved that could tidy up afterwards.
TEST_F(Bank, ALineStaysReconciledWhenOnlyADuplicateGoes)
{
    Importar(Ofx(Mov("0305", "-100")));
    for (const auto &[chave, valor] : {std::pair(1, -100), {2, -100}, {3, -60}, {4, -40}})
        Lancar(chave, 5, valor);
    // Puts the line into a known state: matched with these entries, and with the given one noted
    // as booked for it.
    const auto parear = [](std::initializer_list<int> chaves, const Variant &lancado) {
        Executar("delete from CONCBANCLCTOBANC");
        Executar("update CONCBANCLCTO set CONCILLCTOCTB = '1', CHAVELCTOCTB = ?", {lancado});
        for (const int chave : chaves) {
            Linha("CONCBANCLCTOBANC", "CODIGOESTAB, CHAVELCTOCTB, CONTACTB, DATALCTOBANC, SEQLCTOBANC",
                  {1, chave, 11, EncodeDate(2024, 3, 5), 1});
            Executar("update LCTOCTB set LCTOCONCILCRED = '2' where CHAVELCTOCTB = ?", {chave});
        }
    };
    const QString estado = "select CONCILLCTOCTB, CHAVELCTOCTB, (select count(*) from CONCBANCLCTOBANC), (select count(*) from LCTOCTB "
                           "where LCTOCONCILCRED = '2') from CONCBANCLCTO";
    parear({1}, 2); // 2 was booked by the import, and is a duplicate
    Executar("delete from LCTOCTB where CHAVELCTOCTB = 2");
    // Only the note of the booked entry is cleared. The match with entry 1 covers the whole 100
    // and stands.
    EXPECT_EQ(Linhas(estado), "1,,1,1");
    // With its last partner gone the line is open again.
    Executar("delete from LCTOCTB where CHAVELCTOCTB = 1");
    EXPECT_EQ(Linhas(estado), "0,,0,0");
    parear({3, 4}, {});
    // 60 is left of 100, which is no match any more. The line opens, and entry 3 loses its mark
    // too.
    Executar("delete from LCTOCTB where CHAVELCTOCTB = 4");
    EXPECT_EQ(Linhas(estado), "0,,0,0");
    Lancar(4, 5, -40);
    parear({3, 4}, {});
    // Deletes both partners in one statement, which has to end in the same state.
    Executar("delete from LCTOCTB");
    EXPECT_EQ(Linhas(estado), "0,,0,0");
}

// A whole month's work without the mouse: import the file, see the balances, match, book and undo.
TEST_F(Bank, AMonthIsReconciledByKeysAlone)
{
    Executar("insert into BANCOCONTASALDO values (5, '2024-01-01', 1000)");
    Importar(Ofx(Mov("0220", "200")));
    Lancar(1, 5, -100);
    Lancar(2, 5, -50);
    GravarArquivo(Ofx(Mov("0305", "-150") + Mov("0306", "50", "TED RECEBIDA")), arquivos.filePath("marco.ofx"));
    std::unique_ptr<TnFrmVisual> form;
    // Catches the window that the import opens by itself, so that the keys that follow reach it.
    SetMostrador([&](TnDM &modulo) { form = Mostrar<TnFrmVisual>(modulo); });
    const auto manual = Mostrar<TnFrmVisual>(ExigirDM("TnCtbDPConciliacaoBancariaManual"));
    Digitar("");
    Letras(qPrintable(arquivos.filePath("marco.ofx")));
    Tecla(Qt::Key_F9);
    SetMostrador(nullptr);
    ASSERT_TRUE(form);
    TnClientDataSet &extrato = Conferencia().CdsExtratoBancario, &lctos = Conferencia().CdsLctosContabeis;
    // 1000 at the start of the year and 200 in February make 1200. The lines of March lead from
    // there to 1050 and 1100.
    EXPECT_EQ(Coluna(extrato, "SALDO"), "1050 1100");
    // The ledger knows only the two payments of March, which add up to -150.
    EXPECT_EQ(Coluna(lctos, "SALDO"), "-100 -150");
    QStringList saldos;
    for (const QLineEdit *campo : form->findChildren<QLineEdit *>())
        saldos << campo->text();
    // Opening balance, money in, money out and closing balance, as the fields show them.
    EXPECT_THAT(saldos.join(' '), Diz("1.200,00 50,00 150,00 1.100,00"));

    // Ticks the second line and then the first. Of the statement one line is chosen at a time, so
    // the second loses its tick. F6 changes to the entries, where the first is ticked.
    for (const Qt::Key tecla : {Qt::Key_Down, Qt::Key_Space, Qt::Key_Up, Qt::Key_Space, Qt::Key_F6, Qt::Key_Space})
        Tecla(tecla);
    EXPECT_EQ(Coluna(extrato, "SELECIONADO"), "1 0");
    Tecla(Qt::Key_K, Qt::ControlModifier);
    // 100 against 150 is refused with a message. Ticking the second entry as well makes up the
    // difference.
    EXPECT_EQ(respostas.Perguntas, QStringList{"Valor dos Lançamentos Contábeis: (100,00) difere do valor do Extrato Bancário: (150,00)!"});
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_Space);
    Tecla(Qt::Key_K, Qt::ControlModifier);
    const QString estado = "select (select count(*) from CONCBANCLCTOBANC), (select count(*) from LCTOCTB where LCTOCONCILCRED = '2'), "
                           "(select count(*) from RELACAOEXTRATOLCTO), count(*) from CONCBANCLCTO where CONCILLCTOCTB = '1'";
    // Two pairs and two entries for one line. No relation was learned from this group of two
    // entries.
    EXPECT_EQ(Linhas(estado), "2,2,0,1");
    Tecla(Qt::Key_G, Qt::ControlModifier);
    // Booking takes the line that was left. Its entry is marked on the debit side, so the count of
    // the credit side doesn't move.
    EXPECT_EQ(Linhas(estado), "3,2,0,2");

    // A tick on a reconciled row takes its group along, from either side.
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_Space);
    // The third entry has only its own line and comes alone.
    EXPECT_EQ(Coluna(lctos, "SELECIONADO"), "0 0 1");
    for (const Qt::Key tecla : {Qt::Key_F6, Qt::Key_Up, Qt::Key_Space})
        Tecla(tecla);
    // The line of 150 brings both of its entries, and the earlier choice is dropped.
    EXPECT_EQ(Coluna(extrato, "SELECIONADO") + " | " + Coluna(lctos, "SELECIONADO"), "1 0 | 1 1 0");
    Tecla(Qt::Key_D, Qt::ControlModifier);
    // Undoing opens the whole group, while the booked line keeps its match.
    EXPECT_EQ(Linhas(estado), "1,0,0,1");
    EXPECT_EQ(respostas.Perguntas.size(), 1);
}

// The column of the ticks reacts to the mouse; the other columns only move to the row.
TEST_F(Bank, AClickTicksARowOnEitherSide)
{
    Importar(Ofx(Mov("0305", "-150") + Mov("0306", "50")));
    Lancar(1, 5, -150);
    Lancar(2, 6, 50);
    TnCtbDPConciliacaoBancaria &processo = Conferencia();
    const auto form = Mostrar<TnFrmVisual>(processo);
    processo.Executar();
    QCoreApplication::processEvents();
    for (TnClientDataSet *dados : {&processo.CdsExtratoBancario, &processo.CdsLctosContabeis}) {
        const auto grids = form->findChildren<QTableView *>();
        const auto achado = std::ranges::find_if(grids, [&](QTableView *tabela) {
            const auto *grid = dynamic_cast<TnDBGrid *>(tabela);
            return grid && grid->DataSet() == dados;
        });
        ASSERT_NE(achado, grids.end());
        auto &grid = static_cast<TnDBGrid &>(**achado);
        // Makes the column current, clicks in the middle of the cell of the given row, and returns
        // the ticks of all rows.
        const auto clicar = [&](const char *campo, int linha, auto clique) {
            grid.SetSelectedField((*dados)[campo]);
            const QPoint onde = grid.visualRect(grid.currentIndex().siblingAtRow(linha)).center();
            clique(grid.viewport(), Qt::LeftButton, Qt::KeyboardModifiers(), onde);
            return Coluna(*dados, "SELECIONADO");
        };
        const auto um = [](auto... onde) { QTest::mouseClick(onde...); };
        EXPECT_EQ(clicar("SELECIONADO", 1, um), "0 1");
        EXPECT_EQ(clicar("SALDO", 0, um), "0 1") << "it only chooses the row";
        // Qt reports a quick second click as a double click. It has to leave the row ticked, as a
        // single click would.
        const auto dois = [](auto... onde) { QTest::mouseClick(onde...), QTest::mouseDClick(onde...); };
        // The statement keeps one tick, so the one on the first row replaces that on the second.
        // Among the entries both remain. The last click brings the two grids to the same state,
        // with only the second row ticked.
        const bool umaSo = dados == &processo.CdsExtratoBancario; // of the statement, one line at a time
        EXPECT_EQ(clicar("SELECIONADO", 0, dois), umaSo ? "1 0" : "1 1");
        EXPECT_EQ(clicar("SELECIONADO", umaSo ? 1 : 0, um), "0 1");
    }
    processo.actConciliarExecute();
    // The second rows, both of 50, are matched with each other. The first line is untouched.
    EXPECT_EQ(Linhas("select CONCILLCTOCTB from CONCBANCLCTO order by DATALCTOBANC"), "0; 1");
}

// The window was opened by an import for company 1 and then another company is chosen. It has to
// follow, without showing anything of the first.
TEST_F(Bank, WhatAnImportHasOpenedGoesOnWithTheNextCompanyThatIsChosen)
{
    CriarEmpresa(2);
    Importar(Ofx(Mov("0305", "-10.00")));
    TnCtbDPConciliacaoBancaria &processo = Conferencia();
    ASSERT_EQ(processo.CdsExtratoBancario.RecordCount(), 1);
    const auto janela = Mostrar<TnFrmVisual>(processo);
    Selecao().SetParam("CodigoEmpresa", 2);
    processo.AtualizarParametro("CodigoEmpresa");
    janela->SelecaoMudou();
    EXPECT_EQ(processo.Param("pCodigoEmpresa").AsInteger(), 2);
    // The bank account must be emptied as well, and with it goes the grid: a leftover number would
    // open another company's lines.
    EXPECT_TRUE(processo.Param("pCodigoContaBancaria").Campo.IsNull()) << "it is the first one's";
    EXPECT_TRUE(processo.CdsExtratoBancario.IsEmpty());
}

// Fetches files from the service, here a small server with prepared answers. A file whose download
// fails must not be imported from an older copy on the disk.
TEST_F(Bank, TheServicesFilesAreStoredAndImportedUnlessTheirDownloadFails)
{
    TnServidorDeTeste servidor;
    CriarINIProduto().Gravar("Enderecos", "Nexxera", servidor.Endereco());
    Executar("update ESTAB set INSCRFEDERAL = '11.222.333/0001-81' where CODIGOESTAB = 1");
    InsertRegistro("CONFIGURACAOVAN", "TOKEN", {Cripto("segredo")});
    // The name tells company, bank, agency and account, then the day. It ends in the first digit
    // of the day, which "1032024" completes to 01032024.
    const QByteArray nome = "11222333000181_237_77_12345_0", url = R"({"url": ")" + servidor.Endereco().toUtf8() + R"(/f"})";
    // This copy is left over from an earlier run. The download of the same file fails below, and
    // the total of one import shows that the copy wasn't used.
    GravarArquivo(Cnab240(), nCtbServicoNexxera_U::ArquivoBaixado(nome + "2032024"));
    const auto item = [](const QByteArray &arquivo) -> QByteArray { return R"({"in_mailbox": true, "filename": ")" + arquivo + "\"},"; };
    // The first answer is an error, and the list comes with the next request. Each file then needs
    // two answers, one with its address and one with its content. One name in the list can't be
    // taken apart, and the last item isn't in the mailbox.
    servidor.Respostas = {
        {500, ""},
        {200, R"({"result": [)" + item(nome + "1032024.txt") + item(nome + "2032024") + item("a_b") + R"({"filename": "lido"}]})"},
        {200, url},
        {200, Cnab240().toUtf8()},
        {200, url},
        {404, ""}};
    const auto manual = ExigirDMNovo<TnDMPowerParam>("TnCtbDPConciliacaoBancariaManual");
    manual->Param("pTipoLocal") = 3;
    manual->Executar();
    // The good file is imported in spite of the failed one and the name without information, and
    // each of these is mentioned.
    for (const char *parte : {"Total de 1 arquivos", "importados: 1", "Falha ao baixar arquivo", "informações: a_b"})
        EXPECT_THAT(manual->Mensagens.Texto(), Diz(parte));
    EXPECT_EQ(Linhas("select IMPORTADO from EXTRATOBANCARIOARQUIVO"), "1");
    ASSERT_EQ(servidor.Pedidos.size(), 9u);
    // The token goes to the service itself but not to the address where a file is fetched.
    EXPECT_TRUE(servidor.Pedidos[1].contains("segredo") && !servidor.Pedidos[3].contains("segredo"));

    servidor.Respostas = {{401, ""}};
    manual->Executar();
    EXPECT_THAT(manual->Mensagens.Texto(), Diz("Acesso negado"));
    // A refused login isn't tried again: there is just one more request than before.
    EXPECT_EQ(servidor.Pedidos.size(), 10u);

    servidor.Respostas = {{200, "ok"}};
    GravarArquivo("linhas do extrato", arquivos.filePath("a.txt"));
    nCtbServicoNexxera_U::TnCtbApiRestNexxera("").UploadFile(servidor.Endereco(), arquivos.filePath("a.txt"));
    // The upload sends the bare name of the file, without its folder, and then its content.
    EXPECT_TRUE(servidor.Pedidos.back().contains("filename=\"a.txt\"\r\n\r\nlinhas do extrato"));
    // The address stays in the settings otherwise, and later cases would look for this server.
    CriarINIProduto().Apagar("Enderecos", "Nexxera");
}

// Opens each registry, begins a record, types its fields in order and saves. One row more in the
// table shows that the keys alone are enough.
TEST_F(Bank, TheRegistriesAreFilledInByKeys)
{
    // The configuration of the fixture has to go, so that its own registry can add one.
    Executar("delete from CFGCONCILIACAOBANCARIA");
    Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (5, 'Tarifa')");
    // Window, table and the texts to type. An empty text passes over a field and leaves what it
    // proposes.
    const std::tuple<const char *, const char *, QStringList> cadastros[] = {
        {"TnZovDMContaBancaria", "CONTABANCARIA", {"237", "1", "2"}},
        {"TnZovDMAgencia", "AGENCIA", {"237", "1"}},
        {"TnCtbDMBancoConta", "BANCOCONTA", {"1", "6", "41"}},
        {"TnCtbDMBancoContaSaldo", "BANCOCONTASALDO", {"5", "01012024", "10"}},
        {"TnCtbDMRelacaoExtratoLcto", "RELACAOEXTRATOLCTO", {"11", "TARIFA", "", "41"}},
        {"TnCtbDMConfiguracaoVan", "CONFIGURACAOVAN", {"segredo"}},
        {"TnCtbDMCfgConciliacaoBancaria", "CFGCONCILIACAOBANCARIA", {""}},
        {"TnCtbDMConcBancDef", "CONCBANCDEF", {"5"}},
        {"TnCtbDMGrupoHistCtb", "GRUPOHISTCTB", {"Bancos"}},
        {"TnCtbDMHistoricoCtb", "HISTORICOCTB", {"Tarifa de [DICDATA]"}}};
    for (const auto &[classe, tabela, textos] : cadastros) {
        const int64_t antes = PegarQtdRegistro(tabela);
        const auto form = Mostrar<TnFrmVisual>(ExigirDM(classe));
        Tecla(Qt::Key_N, Qt::ControlModifier);
        for (const QString &texto : textos)
            Digitar(qPrintable(texto));
        Tecla(Qt::Key_S, Qt::ControlModifier);
        // A failure names the registry and the notice that its window shows.
        EXPECT_EQ(PegarQtdRegistro(tabela), antes + 1) << classe << qPrintable(Aviso(*form));
    }
    // The token is not stored as it was typed.
    EXPECT_NE(Valor("select TOKEN from CONFIGURACAOVAN"), "segredo");

    auto &cfg = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnCtbDMCfgConciliacaoBancaria")).nClientDataSet;
    cfg.Edit();
    cfg["DATA"] = cfg["VALOR"] = "0";
    // A match has to look at the day or the amount at least; both switched off is refused when the
    // record is saved.
    EXPECT_THAT(Recusa([&] { cfg.Post(); }), Diz("Data ou Valor"));
    cfg.Cancel();
}

// The unreadable file comes first in the folder. It is reported, and the next one is still
// imported.
TEST_F(Bank, AFolderGoesOnAfterABadFileAndEachAccountGetsItsOwnLines)
{
    Executar("insert into CONTABANCARIA values (2, 237, 77, 888, '1')");
    Linha("BANCOCONTA", "CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {2, 11, 2});
    GravarArquivo("outra coisa", arquivos.filePath("a.txt"));
    // Two whole statements one after the other in one file, for accounts of different
    // establishments.
    GravarArquivo(Ofx(Mov("0305", "1", "UM")) + Ofx(Mov("0305", "2", "DOIS")).replace("12345-6", "888-1"), arquivos.filePath("b.ofx"));
    const auto manual = ExigirDMNovo<TnDMPowerParam>("TnCtbDPConciliacaoBancariaManual");
    manual->Param("pTipoLocal") = 2;
    manual->Param("pDiretorio") = arquivos.path();
    manual->Executar();
    EXPECT_THAT(manual->Mensagens.Texto(), Diz("Falha ao importar: Tipo de arquivo"));
    // Each line is at the establishment that its own account belongs to.
    EXPECT_EQ(Linhas("select CODIGOESTAB, DESCRBANCO from CONCBANCLCTO order by 1"), "1,UM; 2,DOIS");
}

// The right to an establishment counts for the import of files too, where nobody has chosen the
// establishment on a screen.
TEST_F(Bank, AFileOfAnotherPlaceIsRefusedToAUserWhoIsLimitedToOne)
{
    EntrarSemDireitos({});
    // The account in the file belongs to establishment 1. A user who is limited to 2 is refused
    // and nothing is stored; with the filter on 1 the same file goes in.
    for (const auto &[filtro, linhas] : {std::pair{"CodigoEstab = 2", "0"}, {"CodigoEstab = 1", "1"}}) {
        Executar("update USUARIO set FILTROEMPRESA = ?", {filtro});
        EXPECT_EQ(Importar(Ofx(Mov("0305", "1"))).contains("não está liberada"), linhas == QString("0")) << filtro;
        EXPECT_EQ(Linhas("select count(*) from CONCBANCLCTO"), linhas) << filtro;
    }
    // Goes back to the user without limits, since the connection is shared with the other cases.
    nDMConexao.CodigoUsuario = 0;
}

// With this product the definitions belong to its own histories and its own table, though the same
// window is used.
TEST_F(Bank, TheFinancialProductKeepsItsOwnHistories)
{
    Programa().Produto = 2;
    Executar("insert into HISTORICOCTB (CODIGOHISTCTB, DESCRHISTCTB) values (905, 'Tarifa')");
    Executar("insert into FPRHISTORICO values (907, 'Tarifa', 905)");
    const auto cadastro = ExigirDMNovo<TnDMClientDataSet>("TnCtbDMConcBancDef");
    cadastro->nClientDataSetOpen();
    cadastro->nClientDataSet.AppendRecord({907, "1"});
    // The row has 907, the product's own history, and not the 905 of the ledger that this one
    // points to.
    EXPECT_EQ(Linhas("select CODIGOHISTCTB from FPRCBDEFINICAO"), "907");
}

// The same records are read as every fixed-width kind. Each text has its own letters or digits, so
// a layout that is off by one position shows at once.
TEST_F(Bank, EachBankHasItsTextsInItsOwnPositions)
{
    // From 177 on in the long record, and at three places of the short one.
    const QString longo = Lote(Registro(240,
                                        {{8, "3"},
                                         {14, "E"},
                                         {109, "DPV"},
                                         {143, "05032024000000000001234567C2010002"},
                                         {177, "0123DESCRICAO DO BANCO 25DOC4567abcdefghijklmNOPQRSTUVWXYZ987654"}})
                                   + Registro(240, {{8, "3"}, {14, "E"}, {143, "31022024000000000000000100C"}}),
                               "05032024")
                              .replace("237000", "000000");
    // The short record has a date at 165 and one at 182, for the two layouts that look there. The
    // "X" at 106 belongs to the complement of one kind and stands just before the document of the
    // other.
    const QString curto = Registro(200, {}) + Registro(200, {{87, "000000000000000000C"}})
        + Registro(200,
                   {{42, "1"},
                    {50, "CHEQUE"},
                    {87, "000000000001234567C"},
                    {106, "X7654321 RESTO"},
                    {151, "0000099"},
                    {165, "05032024"},
                    {182, "05032024"},
                    {195, "000003"}});
    const QString inteira = "0123DESCRICAO DO BANCO 25", resto = "abcdefghijklmNOPQRSTUVWXYZ987654";
    // Kind, description and document. The text of 25 characters fills 177 to 201, "DOC4567"
    // follows up to 208, and the rest reaches the end at 240. Kind 10 begins at 181 and so loses
    // "0123".
    const std::tuple<int, QString, QString> casos[] = {{3, inteira, "DOC4567" + resto},
                                                       {4, inteira, "DOC4567abcdefghijklm"},
                                                       {5, inteira + ' ' + resto, "DOC4567"},
                                                       {6, inteira + ' ' + resto, "DOC4567"},
                                                       {7, "CHEQUE X7654321 RESTO", "0000099"},
                                                       {8, "CHEQUE", "7654321"},
                                                       {9, inteira, "987654"},
                                                       {10, "DESCRICAO DO BANCO 25", "DOC4567"},
                                                       {11, inteira, "DOC4567" + resto}};
    for (const auto &[tipo, descricao, documento] : casos) {
        SCOPED_TRACE(tipo);
        const bool de200 = tipo == 7 || tipo == 8;
        const auto lidas = nCtbExtrato::LerExtrato(tipo, de200 ? curto : longo).Transacoes;
        // The second long record has an impossible date but is still returned. Only kind 9 leaves
        // it out, as it lacks the "DPV" that marks a movement there.
        ASSERT_EQ(lidas.size(), de200 ? 1u : tipo == 9 ? 1u : 2u);
        EXPECT_EQ(lidas[0].Data, EncodeDate(2024, 3, 5));
        EXPECT_EQ(lidas[0].Valor, 12345.67);
        EXPECT_EQ(lidas[0].Descricao, descricao);
        EXPECT_EQ(lidas[0].Documento, documento);
        // Long records have the identification at 170 to 176, and its first three digits are also
        // the category. Short ones have six digits at their end and no category.
        EXPECT_EQ(lidas[0].Identificador, de200 ? "000003" : "2010002");
        EXPECT_EQ(lidas[0].Categoria, de200 ? 0 : 201);
    }
}

// An account that isn't registered yet is created from the file, provided that its company is
// known by its number.
TEST_F(Bank, ANewAccountIsRegisteredForTheCompanyThatTheFileNames)
{
    const QString extrato = Cnab240().replace("0000000123456", "0000000777771");
    // No establishment has this company's number, so nothing can be registered and the message
    // names it.
    EXPECT_THAT(Importar(QString(extrato).replace("11222333", "99888777"), "a.ret"), Diz("com o CNPJ 99.888.777/0001-81"));
    EXPECT_EQ(PegarQtdRegistro("AGENCIA"), 0);
    Executar("update ESTAB set INSCRFEDERAL = '11.222.333/0001-81' where CODIGOESTAB = 1");
    // The bank account exists now, but which ledger account it belongs to is for the user to say.
    // The lines wait for that.
    EXPECT_THAT(Importar(extrato, "a.ret"), Diz("Falta a conta contábil da conta bancária"));
    // The last digit of 777771 has become the check digit, and the account is tied to company 1.
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, NUMEROAGENCIA, NUMEROCONTA, DIGITOCONTA from CONTABANCARIA natural join CONTABANCARIAEMPRESA"),
              "1,77,77777,1");
    // The agency was missing as well. It is created with the name of its bank.
    EXPECT_EQ(Linhas("select NUMEROAGENCIA, NOMEAGENCIA from AGENCIA"), "77,Banco Azul");
}

// Both companies have an account 12345-6 at the same bank, at different agencies.
TEST_F(Bank, OfTwoCompaniesWithOneNumberTheChosenOneGetsTheLines)
{
    CriarEmpresa(2);
    InsertRegistro("PLANOESPEC", "CODIGOEMPRESA, CONTACTB, CLASSIFCONTA, DESCRCONTA, TIPOCONTA", {2, 11, "1.1", "Conta", 2});
    Executar("insert into CONTABANCARIA values (2, 237, 99, 12345, '6')");
    InsertRegistro("BANCOCONTA", "CODIGOEMPRESA, CODIGOESTAB, CONTACTB, CODIGOCONTABANCARIA", {2, 1, 11, 2});
    // This file names no agency, so both would fit, and the company that the user works in
    // decides.
    Importar(Ofx(Mov("0305", "1", "ESCOLHIDA")));
    // With agency 99 in the file only the account of company 2 fits. The "-1" behind it is a check
    // digit and doesn't disturb.
    Importar(Ofx(Mov("0305", "1", "AGENCIA")).replace("<ACCTID>", "<BRANCHID>0099-1\n<ACCTID>"));
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, DESCRBANCO from CONCBANCLCTO order by 1"), "1,ESCOLHIDA; 2,AGENCIA");
}

// The window for a single account, filled in by keys. The kind of file is chosen with the arrow,
// and the path is typed after it.
TEST_F(Bank, AFileIsImportedInItsWindowAndItsGridIsTheReport)
{
    GravarArquivo(Ofx(Mov("0305", "-150") + Mov("0306", "50", "TED RECEBIDA")), arquivos.filePath("marco.ofx"));
    auto &processo = dynamic_cast<TnDMPowerParamGrid &>(ExigirDM("TnCtbDPImportExtratoConciliacao"));
    const auto form = Mostrar<TnFrmVisual>(processo);
    for (const char *texto : {"1", "1", "11"})
        Digitar(texto);
    Tecla(Qt::Key_Down);
    Tecla(Qt::Key_Return);
    Letras(qPrintable(arquivos.filePath("marco.ofx")));
    Tecla(Qt::Key_F9);
    EXPECT_THAT(processo.Mensagens.Texto(), Diz("importados: 2")) << qPrintable(Aviso(*form));
    Tecla(Qt::Key_F9);
    // The same window may run again without new input; the lines are known by then.
    EXPECT_THAT(processo.Mensagens.Texto(), Diz("existentes: 2"));
    // The grid keeps both lines although none was new, and the report is made from it.
    EXPECT_EQ(RelatorioDoModulo(processo).Tabelas.at(0).Linhas.size(), 2u);
}

// Opens the reconciliation from its own registry window rather than through an import, and follows
// it from the first match to corrections of an entry.
TEST_F(Bank, AMonthOpenedFromTheMenuLearnsFromAPairAndBooksWithTransactionNumbers)
{
    Executar("insert into BANCOCONTASALDO values (5, '2024-01-01', 1000)");
    // This option makes new entries carry a transaction number.
    Linha("OPCAOSPEDCTB", "DATAOPCAO, TIPOESCRITURACAO", {EncodeDate(2024, 1, 1), 1});
    Importar(Ofx(Mov("0220", "200", "ANTES") + Mov("0305", "50", "TED") + Mov("0307", "-30", "TED")));
    Lancar(1, 5, 50);
    auto &processo = dynamic_cast<TnCtbDPConciliacaoBancaria &>(ExigirDM("TnCtbDPConciliacaoBancaria"));
    const auto form = Mostrar<TnFrmVisual>(processo);
    for (const char *texto : {"5", "01032024", "31032024"})
        Digitar(texto);
    Tecla(Qt::Key_F9);
    // The year began with 1000, and 200 came in February. March thus starts at 1200 and goes to
    // 1250 and 1220.
    EXPECT_EQ(Coluna(processo.CdsExtratoBancario, "SALDO"), "1250 1220");
    for (const Qt::Key tecla : {Qt::Key_Space, Qt::Key_F6, Qt::Key_Space})
        Tecla(tecla);
    // Matching one line with one entry teaches that "TED" belongs to ledger account 41. The
    // booking right behind it uses that for the other line.
    Tecla(Qt::Key_K, Qt::ControlModifier);
    Tecla(Qt::Key_G, Qt::ControlModifier);
    // Only the booked entry has a number; the one entered by hand has none. It debits 41 and
    // credits the bank, as money went out.
    EXPECT_EQ(Linhas("select CONTACTBDEB, CONTACTBCRED from LCTOCTB where TRANSCTB > 0"), "41,11");

    QString aberto;
    // Stands in for the screen and notes the amount of each entry that gets opened.
    SetMostrador([&](TnDM &modulo) {
        const auto lcto = Mostrar<TnFrmVisual>(modulo);
        aberto = Coluna(dynamic_cast<TnDMClientDataSet &>(modulo).nClientDataSet, "VALORLCTOCTB");
    });
    for (const Qt::Key tecla : {Qt::Key_F6, Qt::Key_Down, Qt::Key_Return})
        Tecla(tecla);
    EXPECT_EQ(aberto, "30");
    // The period chosen elsewhere is now April, yet the entry of March still has to open from its
    // row.
    Selecao().SetParam("DataLctoCtb_MAIORIGUAL", Fim + 1);
    Selecao().SetParam("DataLctoCtb_MENORIGUAL", Fim + 30);
    processo.CdsLctosContabeis.First();
    processo.ActAbrirLctoContabil();
    EXPECT_EQ(aberto, "50");
    TnClientDataSet &lcto = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnCtbDMLctoCtb", "Con")).nClientDataSet;
    // Ticks a line that must keep its tick while the entries are read again.
    processo.CdsExtratoBancario.Last();
    processo.CdsExtratoBancario.Edit();
    processo.CdsExtratoBancario["SELECIONADO"] = 1;
    processo.CdsExtratoBancario.Post();
    lcto.Edit();
    lcto["COMPLHIST"] = "Corrigido";
    EXPECT_EQ(Recusa([&] { lcto.Post(); }), "");
    processo.Reler(); // as its window does when it is shown again
    EXPECT_TRUE(processo.CdsLctosContabeis.Locate("HISTORICO", "Corrigido"));
    // Two columns joined without a blank between them: the ticks "0 1" and the amounts "50 -30".
    EXPECT_EQ(Coluna(processo.CdsExtratoBancario, "SELECIONADO") + Coluna(processo.CdsExtratoBancario, "VALOR"), "0 150 -30");
    lcto.Append();
    lcto["DATALCTOCTB"].SetText("10");
    // A day alone is completed with month and year of the period being reconciled, and not with
    // April.
    EXPECT_EQ(lcto["DATALCTOCTB"].AsString(), "10/03/2024") << "of the period that was reconciled";
    lcto.Cancel();
    const auto janela = Mostrar<TnFrmVisual>(ExigirDM("TnCtbDMLctoCtb", "Con"));
    janela->SelecaoMudou(); // as when another period is chosen
    lcto.Append();
    lcto["DATALCTOCTB"].SetText("10");
    // Once a period is chosen in the window itself, that one counts for new entries.
    EXPECT_EQ(lcto["DATALCTOCTB"].AsString(), "10/04/2024");
    lcto.Cancel();
    SetMostrador(nullptr);
    // Nothing in all of this has asked the user a question.
    EXPECT_EQ(respostas.Perguntas, QStringList());
}

// In the cloud and as a job there is no window to answer. The import reads a folder, and the
// balances are offered as values for cards.
TEST_F(Bank, WithoutADesktopTheBalancesAreCardsAndJobsReadFolders)
{
    // Keeps the whole settings of the program, which the other cases share, and puts them back
    // once the work is done.
    const auto antes = Programa();
    Programa().Cloud = Programa().ExecutorJobs = true;
    GravarArquivo(Ofx(Mov("0305", "-150")), arquivos.filePath("a.ofx"));
    const auto manual = ExigirDMNovo<TnDMPowerParam>("TnCtbDPConciliacaoBancariaManual");
    manual->Param("pDiretorio") = arquivos.path();
    manual->Executar();
    Conferencia().Param("pCodigoContaBancaria") = 5;
    Conferencia().Executar();
    Programa() = antes;
    // Money out leaves a negative balance, which is written in brackets. No balance was stored, so
    // it starts from nothing.
    EXPECT_EQ(Conferencia().Saldos.Value["ExtratoBancarioSaldoFinal"], "(150,00)");
}

// A history may contain placeholders that are chosen from a list while its text is typed.
TEST_F(Bank, APlaceholderIsChosenIntoAHistory)
{
    auto &historico = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnCtbDMHistoricoCtb"));
    const auto form = Mostrar<TnFrmVisual>(historico);
    struct TnEscolheData : TnRespostas {
        // Answers the list in the user's place by moving to the entry that is wanted.
        bool Escolher(TnDMClientDataSet &lista) override { return lista.nClientDataSet.Locate("DICIONARIO", "[DICDATA]"); }
    } pessoa;
    Tecla(Qt::Key_N, Qt::ControlModifier);
    // F4 ends the typing here and opens the list. The chosen placeholder is added behind the text
    // that is already there.
    Digitar("Pago em ", Qt::Key_F4);
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(historico.Campo("DESCRHISTCTB").AsString(), "Pago em [DICDATA]");
}
