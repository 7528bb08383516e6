/*
 * Checks that the older module's cash book and payables arrive in the newer financial tables as
 * settlements, titles and write-offs. The tests fill the old tables directly, run a migration and
 * compare query results as text, rows parted by "|" and columns by a blank. LivroCaixa covers
 * movements in CAIXA, ContasAPagar the titles in CONTAPAGAR with their payments in CONTAPAGA.
 * Several tests run a migration twice on the same data, because a second run must add only what is
 * new and a failed one must leave nothing behind.
 */
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nFinMigracaoContasPagar.h"
#include "nFinMigracaoFpr.h"
#include "nLegadoDeTeste.h"

using nFinMigracaoContasPagar::TnFinMigracaoContasPagar;

namespace {

class LivroCaixa : public Legado {
protected:
    /// Above 0 money comes in.
    void Lcto(const Variant &chave, double valor, int conta = Aluguel, int caixa = 1)
    {
        // The sign moves into DESPESARECEITA and the amount is stored without it: -20 becomes -1
        // and 20. A test that needs a negative VALORCAIXA has to update the row afterwards.
        InsertRegistro("CAIXA",
                       "CODIGOESCRIT, SEQLCTO, CODIGOCAIXACONTA, DATALCTO, CODIGOCAIXAPLANO, DESPESARECEITA, VALORCAIXA, CHAVERELAC",
                       {1, ++seq, caixa, Em(10, 1), conta, valor > 0 ? 1 : -1, std::abs(valor), chave});
    }
    // The key has fixed columns: the document is padded to 15 places, so "10" gives 6 + 15 + 4 =
    // 25 characters. Without the padding the closing number would move.
    static QString CR(const QString &documento) { return "CR0001" + documento.leftJustified(15) + "0001"; }
    void Migrar() { nFinMigracaoFpr::TnFinMigracaoFpr(progresso).MigrarDadosCaixa(); }

    TnFraProgresso progresso;
    // Counts on through the whole test, so rows added after a first run get numbers of their own.
    int seq = 0;
};

// Eight rows give five settlements. Rows with the same key belong together: the receipt of 100 and
// its discount of 4 make one of 96, and the two sides of TRANSF1 make one of 70 from account 11 to
// 12. The CP row gives none. Numbers follow the kind of movement, not the order of entry: plain
// entries first, then the receipt, the invoice and the transfer.
TEST_F(LivroCaixa, EachMovementBecomesOneSettlement)
{
    Receber("10", 100);
    Executar("update CONTARECEBIDA set DESCONTORCTOCR = 4");
    Executar("insert into SERVICONOTA (CODIGOESCRIT, SERIENS, NUMERONS) values (1, 'A', 5)");
    Lcto("TRANSF1", 70, Taxa, 2);
    Lcto(CR("10"), 100);
    Lcto({}, 50);
    Lcto("NF0001A             5000000001", 30);
    Lcto({}, -20, Obra);
    Lcto(CR("10"), -4, Taxa);
    Lcto("TRANSF1", -70);
    Lcto("CP0001", -999);
    Migrar();
    for (int acerto = 1;
         const char *partidas : {"31 -50|11 50", "41 20|11 -20", "31 -100|32 4|11 100|11 -4", "31 -30|11 30", "11 -70|12 70", ""})
        EXPECT_EQ(Partidas(acerto++), partidas);
    EXPECT_EQ(Linhas("select TIPOACERTO, FINALIDADEACERTO, VALORACERTO from FPRACERTO order by CODIGOACERTO"),
              "1 3 50|1 3 20|7 1 96|7 3 30|1 3 70");
    EXPECT_EQ(Linhas("select C.COMPLHIST from FPRACERTOCXFINCR L join FPRCAIXA C on C.CODIGOCAIXA = L.CODIGOCAIXA where C.CODIGOCONTA > 30 "
                     "order by C.CODIGOCAIXA"),
              "Recebido Doc. 10 de Ana Ltda|Pago Doc. 10 de Ana Ltda");
    // Both lines of the settlement are linked to the invoice, not just the income.
    EXPECT_EQ(Linhas("select count(*) from FPRACERTOCXFINSERVICONOTA where CODIGOACERTO = 4"), "2");

    // Only what is new, and each office's own.
    CriarEscritorio(2, "Imobiliária Lua");
    Lcto("TRANSF2", -5);
    Lcto("TRANSF2", 5, Taxa, 2);
    // The copy leaves out CODIGOCAIXAPLANO, which a transfer can do without.
    Executar(
        "insert into CAIXA (CODIGOESCRIT, SEQLCTO, CODIGOCAIXACONTA, DATALCTO, DESPESARECEITA, VALORCAIXA, CHAVERELAC) "
        "select 2, SEQLCTO, CODIGOCAIXACONTA, DATALCTO, DESPESARECEITA, VALORCAIXA, CHAVERELAC from CAIXA where CHAVERELAC = 'TRANSF2'");
    Migrar();
    // Settlements are numbered within each office, hence 6 in office 1 but 1 in office 2. The
    // limit of 20 hides the first run, whose smallest amount is 20; the total of 7 shows that
    // nothing was booked twice.
    EXPECT_EQ(Linhas("select CODIGOESCRIT, CODIGOACERTO, VALORACERTO from FPRACERTO where VALORACERTO < 20"), "1 6 5|2 1 5");
    EXPECT_EQ(Linhas("select count(*) from FPRACERTO"), "7");
}

// Logging is off by default in this fixture. The 50 has account 11 on both sides and is saved all
// the same, with a remark. The 100 names document 10, which has no receipt, so it is left out and
// reported. The 7 is saved without a remark.
TEST_F(LivroCaixa, TheReportSaysWhatWasLeftOutAndWhatLooksWrong)
{
    nFinIntegracaoFpr::TnFinIntegracaoFprUtil::Logar = true;
    Receber("11", 100);
    Lcto({}, 50, Caixa);
    Lcto(CR("10"), 100);
    Lcto(CR("11"), 7);
    Migrar();
    EXPECT_EQ(Linhas("select VALORACERTO from FPRACERTO order by CODIGOACERTO"), "50|7");
    EXPECT_EQ(Relatorio(),
              "Transação 1 com mesma conta de origem/destino. Conta: 11 Valor: 50,00 - Revisar a transação pois poderá gerar diferença nos "
              "saldos do razão e balancetes.\r\nMovimento de 10/01/2025 da empresa 1, no valor de 100,00, não foi convertido: falta o "
              "recebimento 1 do documento 10.");
}

// Income of -30 is booked as an expense of 30: account 31 is debited and cash credited. In the
// second half, a plain entry without an account stops the run, and the end of the error names the
// row to look for.
TEST_F(LivroCaixa, AnAmountBelowZeroIsOneOfTheOtherSideAndAMissingAccountIsToldWhere)
{
    Lcto({}, 30);
    Executar("update CAIXA set VALORCAIXA = -30");
    Migrar();
    EXPECT_EQ(Partidas(1), "31 30|11 -30");
    Lcto({}, 70);
    Executar("update CAIXA set CODIGOCAIXAPLANO = null where SEQLCTO = 2");
    EXPECT_TRUE(Recusa([&] { Migrar(); }).ends_with("\nLançamento 2 de 10/01/2025, da empresa 1."));
}

// The run is all or nothing. Account 999 makes the last receipt fail, and the plain entry and the
// first receipt, which were fine by themselves, aren't there afterwards either. The error text is
// the key of the failing receipt.
TEST_F(LivroCaixa, AFailureAtTheLastReceiptLeavesNoSettlement)
{
    Receber("10", 100);
    Receber("11", 100);
    Lcto({}, 50);
    Lcto(CR("10"), 100);
    Lcto(CR("11"), 100, 999);
    EXPECT_EQ(Recusa([&] { Migrar(); }), CR("11").toStdString());
    EXPECT_EQ(Linhas("select count(*) from FPRACERTO"), "0");
}

class ContasAPagar : public Legado {
protected:
    void SetUp() override
    {
        Legado::SetUp();
        CriarMunicipio();
        Fornecedor(50, "Obras SA");
    }
    // The suppliers share one tax number and an unevenly spelt street. The code doubles as house
    // number, so a query on addresses shows whose address it found.
    static void Fornecedor(int codigo, const QString &nome, const Variant &bairro = "Velha", const Variant &municipio = 1)
    {
        InsertRegistro(
            "PESSOA",
            "CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, CODIGOMUNIC, LOGRADPESSOA, ENDERECOPESSOA, "
            "BAIRROENDERPESSOA, CEPENDERPESSOA, NUMENDERPESSOA, SEQUENCIA",
            {codigo, nome, 2, "11.222.333/0001-81", "SC", municipio, "RUA", "xv de  novémbro", bairro, "89.000-000", codigo, codigo});
    }
    static void Pagar(const QString &documento, double valor, const Variant &conta = Obra, int fornecedor = 50)
    {
        // The note contains the "|" that parts the columns of the adjustments file and is 603
        // characters long.
        InsertRegistro("CONTAPAGAR",
                       "CODIGOESCRIT, CODIGOPESSOA, NUMERODCTOCP, DATAEMISSAOCP, DATAVCTOCP, VALORCP, CODIGOCAIXAPLANO, OBSERVCP",
                       {1, fornecedor, documento, Em(2, 1), Em(10, 1), valor, conta, "a|b" + QString(600, u'c')});
    }
    // Pays titles of supplier 50 only. An empty caixa stands for a payment whose cash account
    // isn't known.
    static void Pago(const QString &documento, int seq, double valor, double multa = 0, const Variant &caixa = 2)
    {
        InsertRegistro("CONTAPAGA",
                       "CODIGOESCRIT, CODIGOPESSOA, NUMERODCTOCP, SEQCP, DATAPGTOCP, VALORPGTOCP, MULTAPGTOCP, CODIGOCAIXACONTA",
                       {1, 50, documento, seq, Em(10, 1), valor, multa, caixa});
    }
    // Document, account, situation and open balance of each title. In these tests situation 1 goes
    // with the full balance, 2 with a part of it and 3 with none.
    static std::string Contas()
    {
        return Linhas("select C.DESCRTIPODOCCAB, P.CODIGOCONTA, P.SITUACAOPAG, P.SALDOPAG from FPRCONTAPAGAR P "
                      "join FPRCONTAPAGARCAB C on C.CODIGOPAGARCAB = P.CODIGOPAGARCAB order by P.CODIGOPAGARCAB");
    }

    TnFraProgresso progresso;
    // Has to stay below progresso, which its constructor takes: members are built in the order of
    // their declaration.
    TnFinMigracaoContasPagar migracao{progresso};
};

TEST_F(ContasAPagar, PaymentsBecomeSettlementsOrBareWriteOffs)
{
    Pagar("aberta", 100);
    Pagar("cheque", 100, {});
    Pago("cheque", 1, 90);
    // Has no where clause, so it must run while the cheque's payment is the only one.
    Executar("update CONTAPAGA set DESCONTOPGTOCP = 10, CODIGOCAIXAPLANOCPDCTO = 33, CODIGOCAIXAPLANOCP = 32, NUMEROCHEQUEEMITIDO = '5'");
    Executar(
        "insert into FPRCHEQUE (CODIGOESCRIT, CODIGOCHEQUE, CODIGOCONTABANC, NUMEROCHEQUE, DATAEMISSAO) values (1, 9, 2, '5', '2025-01-09')");
    Pagar("demais", 100);
    Pago("demais", 1, 100);
    Pago("demais", 2, 5);
    Pagar("sem conta", 100);
    Pago("sem conta", 1, 30, 2);
    Pago("sem conta", 2, 20, 0, {});
    migracao.Migrar();
    migracao.GerarPagamentosTitulosSemContasOrigem();

    // The cheque title has no account and takes 32 from its payment; 90 paid and 10 discount clear
    // its 100. The 5 paid beyond the next title moves money in settlement 3, but its write-off
    // carries no settlement number. The last title is written off by 30 and 20 without a
    // settlement, as the first payment lacks an account for the fine and the second a cash
    // account, which leaves 50.
    EXPECT_EQ(Contas(), "aberta 41 1 100|cheque 32 3 0|demais 41 3 0|sem conta 41 2 50");
    EXPECT_EQ(Partidas(1) + "/" + Partidas(3) + "/" + Partidas(4), "32 100|33 -10|12 -90/41 5|12 -5/");
    EXPECT_EQ(Linhas("select CODIGOPAGARCAB, CODIGOPAGBAIXA, VALORBAIXA, CODIGOACERTO from FPRCONTAPAGARBAIXA order by 1, 2"),
              "2 1 100 1|3 1 100 2|3 2 5 -|4 1 30 -|4 2 20 -");
    EXPECT_EQ(Linhas("select CODIGOACERTO, CODIGOCHEQUE, HISTORICO from FPRACERTOCH"), "1 9 Cheque Emitido na data 09/01/2025");
    const QString relatorio = QString::fromStdString(Relatorio());
    EXPECT_EQ(relatorio.count("\r\n"), 1) << "one line for each of the two";
    EXPECT_TRUE(
        relatorio.startsWith("O documento sem conta da empresa 1 foi baixado pelo pagamento de 10/01/2025, de 30,00, mas o dinheiro "
                             "não saiu do caixa: falta a conta da multa."));
}

// Supplier 50 takes over person 20, which has the same name and tax number; 51 has them too but
// gets a new person. Both share address 2, since the house number is kept with the person. A
// missing district is filled with a marker to correct, and without a city there is no address at
// all.
TEST_F(ContasAPagar, EachSupplierGetsAPersonOfItsOwn)
{
    CriarEndereco();
    CriarPessoa(20, "Obras SA", 2, "11.222.333/0001-81");
    Fornecedor(51, "Obras SA");
    Fornecedor(52, "Sem bairro", {});
    Fornecedor(53, "Sem cidade", "Velha", {});
    for (const int fornecedor : {50, 51, 52, 53})
        Pagar("1", 10, Obra, fornecedor);
    Pagar("2", 10);
    migracao.Migrar();
    // 1 and 2 are offices.
    EXPECT_EQ(Linhas("select C.CODIGOPESSOAFIN, E.NRENDERECO, V.CODIGOENDERECO, V.ENDERECO1, V.NOMEBAIRRO from FPRCONTAPAGARCAB C "
                     "left join PESSOAENDERECO E on E.CODIGOPESSOAFIN = C.CODIGOPESSOAFIN "
                     "left join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO order by C.CODIGOPAGARCAB"),
              "20 50 2 Rua XV de Novembro Velha|20 50 2 Rua XV de Novembro Velha|3 51 2 Rua XV de Novembro Velha|"
              "4 52 3 Rua XV de Novembro *** Corrigir ***|5 - -  -");
}

// Each round uses a new migration object, so the second can recognise the suppliers only by what
// the first one saved. Two equal names without a tax number still stay two persons, told apart by
// supplier code.
TEST_F(ContasAPagar, ASupplierWithoutATaxNumberStaysOnePerson)
{
    Fornecedor(51, "Obras SA");
    Executar("update PESSOA set INSCRFEDERAL = null");
    for (const char *documento : {"1", "2"}) {
        Pagar(documento, 10);
        Pagar(documento, 10, Obra, 51);
        TnFinMigracaoContasPagar(progresso).Migrar();
    }
    EXPECT_EQ(Linhas("select CODIGOPESSOA from PESSOAFINANCEIRO where NOME = 'Obras SA' order by 1"), "50|51");
}

// The failed run leaves neither title nor person, and the same object can run again once the
// account is corrected.
TEST_F(ContasAPagar, ARunThatStopsLeavesNothing)
{
    Pagar("1", 100);
    Pago("1", 1, 100);
    Executar("update CONTAPAGA set CODIGOCAIXAPLANOCP = 999");
    EXPECT_THROW(migracao.Migrar(), Exception);
    EXPECT_EQ(Contas() + Linhas("select NOME from PESSOAFINANCEIRO where CODIGOPESSOA = 50"), "");
    Executar("update CONTAPAGA set CODIGOCAIXAPLANOCP = null");
    migracao.Migrar();
    EXPECT_EQ(Contas(), "1 41 3 0");
}

TEST_F(ContasAPagar, TheDefaultAccountIsAskedForOnce)
{
    AbrirPacotes({"realtydict", "realtydesk"});
    Pagar("1", 100, {});
    Pagar("2", 100, {});
    {
        TnRespostas desiste{"Cancelar", "Cancelar"};
        EXPECT_THROW(migracao.Migrar(), EAbort);
    }
    // Account 3 isn't accepted: the question comes back after the message, and 41 then serves both
    // titles. That makes three questions in all.
    TnRespostas respostas{"pCodigoConta=3", "Ok", "pCodigoConta=41"};
    migracao.Migrar();
    EXPECT_EQ(respostas.Perguntas.size(), 3);
    EXPECT_EQ(Contas(), "1 41 1 100|2 41 1 100");
}

TEST_F(ContasAPagar, TheSecondModeBringsOnlyWhatIsMissing)
{
    Pagar("1", 100);
    Pago("1", 1, 100);
    migracao.Migrar();
    Pagar("2", 50);
    Pago("2", 1, 20);
    Executar("insert into CONTAPAGARBACKUP select * from CONTAPAGAR");
    // Doubles title 1 in the backup, which the adjustments file must list as identical rows. Title
    // 1 isn't migrated again; only title 2 is added, with 50 - 20 = 30 open.
    Executar("insert into CONTAPAGARBACKUP select * from CONTAPAGAR where NUMERODCTOCP = '1'");
    Executar("insert into CONTAPAGABACKUP select * from CONTAPAGA");
    migracao.MigrarSomenteRestantes = true;
    migracao.Migrar();
    EXPECT_EQ(Contas(), "1 41 3 0|2 41 2 30");
    const QString ajustes = LerArquivo(TnFinMigracaoContasPagar::ArquivoAjustes());
    EXPECT_TRUE(ajustes.contains("Qtde Registros Idênticos\r\n1|1|02/01/2025|10/01/2025|"));
    EXPECT_EQ(
        ajustes.section("\r\n\r\n\r\n\r\n", 1).toStdString(),
        "CONTAPAGARBACKUP (CODIGOESCRIT: 1; NUMERODCTOCP: 2; CODIGOPESSOA: 50) gerou FPRCONTAPAGARCAB (CODIGOESCRIT: 1; CODIGOPAGARCAB: 2) e "
        "FPRCONTAPAGAR (CODIGOESCRIT: 1; CODIGOPAGARCAB: 2; CODIGOPAGAR: 1) \r\n"
        "CONTAPAGABACKUP (CODIGOESCRIT: 1; NUMERODCTOCP: 2; CODIGOPESSOA: 50; SEQ: 1)\r\n");
}

}
