/*
 * Runs a federal debit generator against the test database and compares the stored rows as text. A
 * small subclass hands GerarDebito over to a function that the test sets, so a test decides what a
 * run inserts, while period checks, replacement of older rows, credits and transactions stay with
 * the base class. The fixture registers and creates that subclass, and its Gerar sets the period
 * and the function before calling Executar. Runs within a test build on the rows, parameters and
 * flags that earlier runs left, so their order matters.
 */
#include "nCalcAutoFolha.h"
#include "nDireitoUsuario.h"
#include "nFolhaDeTeste.h"
#include "nFpaDPGerarDebitoFed_U.h"
#include "nPrograma.h"
#include "nUsuarioLimitado.h"

using namespace nFpaDPGerarDebitoFed_U;

namespace {

class TnGerador : public TnFpaDPGerarDebitoFed {
public:
    QString Tabela = "IRRFFOLHA";
    // Has to be set before Executar, because GerarDebito calls it unchecked and an empty
    // std::function throws.
    std::function<void()> Gerar;
    int Contabilizadas = 0;

protected:
    QString GetChaveOrigemCtr() const override { return "FPA-IRRF(MENSAL E FERIAS)-1"; }
    QString GetNomeTabelaValidar() const override { return Tabela; }
    void GerarDebito() override { Gerar(); }
    // Counts only the calls made with no transaction open, so posting before the commit would
    // leave the count at 0 and fail the test.
    void Contabilizar() override { Contabilizadas += !nDMConexao.InTransaction(); }
};

}

class Debitos : public FolhaDeTeste {
protected:
    void SetUp() override
    {
        FolhaDeTeste::SetUp();
        nDMConexao.CodigoUsuario = int(Valor("select min(CODIGOUSUARIO) from USUARIO").AsInteger());
        // The class has to be registered with its declaration before CriarDM can find it by name.
        nRegisterClass({"TnGerador",
                        TnDeclaracao::Ler("TnGerador",
                                          "TipoObjeto = 3\n[Fields.pCodigoEmpresa]\n[Fields.pCodigoEstab]\n[Fields.pDataInicial]\n"
                                          "[Fields.pDataFinal]\n[Fields.pCodigoImposto]\n[Fields.pVariacaoImposto]\n"),
                        FabricarDM<TnGerador>});
        g = CriarDM<TnGerador>("TnGerador");
        g->Param("pCodigoEmpresa") = 1;
        // The run is asked for establishment 2, yet the debits are expected in establishment 1, as
        // the first test reads from CODIGOESTAB.
        g->Param("pCodigoEstab") = 2;
        g->Param("pCodigoImposto") = 561;
        g->Param("pVariacaoImposto") = 7;
        // The least amount to collect is 10 from 2020 on, which is why 9.99 waits and 10 doesn't
        // in the test of small debits.
        Incluir("TABELAIRRF (DATAINICIAL, VALORMINRECOL)", {"'2020-01-01', 10"});
    }
    // The automatic calculation flag, the user and the rights are global, so they are put back
    // here even if a test ended early.
    void TearDown() override
    {
        SetCalcAutoFolha(false);
        nDMConexao.CodigoUsuario = 0;
        DireitoUsuario().Atualizar();
        DestruirTodosDM();
        nUnRegisterClass("TnGerador");
        FolhaDeTeste::TearDown();
    }
    /// A run for a month of 2024, with one amount on a base ten times as large.
    void Gerar(int mes, double valor, int forma = nfdNormal, int dia = 1, int64_t chave = 0)
    {
        const TDateTime inicio = EncodeDate(2024, mes, 1);
        g->Param("pDataInicial") = inicio;
        g->Param("pDataFinal") = EndOfTheMonth(inicio).Data();
        // The amounts are copied, but the establishment and the payment dates are read from g when
        // the function runs, after Executar has had its chance to change them.
        g->Gerar = [=, this] {
            g->InserirDebito(1, g->CodigoEstab, 561, 7, g->DataPgtoInicial + (dia - 1), g->DataPgtoFinal, valor, "PIS Folha BC: ?", forma,
                             1, valor * 10, 0, chave);
        };
        g->Executar();
    }
    // Gives the message of the refusal, or an empty string if the run went through.
    QString Recusa(int mes, double valor)
    {
        try {
            Gerar(mes, valor);
        } catch (const Exception &erro) {
            return erro.Message();
        }
        return {};
    }
    // Columns are parted by a bar and rows by a semicolon, with null as nothing. Ordering by date
    // and then key keeps the expected text stable.
    static std::string Debito(const QString &colunas)
    {
        return Linhas("select " + colunas + " from DEBITOFEDERAL order by DATALCTOCTR, CHAVEDEBITOFED");
    }
    static std::string Creditos()
    {
        return Linhas("select VALORCREDITO, CHAVEDEBITOFED from CREDITOINDEVFEDERAL order by CHAVECREDINDEVFED");
    }
    QString Dito() const { return g->Mensagens.Texto().trimmed(); }

    TnGerador *g = nullptr;
};

TEST_F(Debitos, ARunReplacesItsOwnOpenDebitsOrNothing)
{
    Incluir("IMPOSTO (CODIGOIMPOSTO, VARIACAOIMPOSTO)", {"561, 7"});
    Incluir("IMPOSTOVENCIMENTO (CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPURACAOINICIAL, PERIODOAPURACAOFINAL, VENCIMENTOQUOTA1)",
            {"561, 7, '2024-03-01', '2024-03-31', '2024-04-19'"});
    // This row has no CHAVEORIGEM, so the runs must leave it alone. It also holds key 1, which
    // pushes the generated debit to key 2.
    Incluir("DEBITOFEDERAL (CODIGOEMPRESA, CHAVEDEBITOFED, CODIGOESTAB, DATALCTOCTR, SITUACAODEBITO, VALORDEBITO)",
            {"1, 1, 1, '2024-03-01', 1, 5"});
    Gerar(3, 100);
    Gerar(3, 120, nfdNormal, 1, 1); // its key is taken
    EXPECT_EQ(Debito("CHAVEDEBITOFED, CODIGOESTAB, VALORDEBITO, DATAVENCIMENTO, ORIGEMDADO"), "1|1|5||;2|1|120|19/04/2024|1");
    EXPECT_EQ(Dito(), "Débitos gerados, período: 01/03/2024 - 31/03/2024");
    EXPECT_EQ(g->FiltrosOcorrenciaKofa.back().first.DataVencimento, Dia("19/04/2024"));

    const int usuario = nDMConexao.CodigoUsuario;
    g->Gerar = [&] {
        // The user changes inside the run, so the insert itself fails. The 120 of the run before
        // must survive, and no transaction may stay open.
        nDMConexao.CodigoUsuario = 4711; // whom the database refuses
        g->InserirDebito(1, 1, 561, 7, g->DataInicial, g->DataFinal, 50);
    };
    EXPECT_THROW(g->Executar(), EDatabaseError);
    nDMConexao.CodigoUsuario = usuario;
    EXPECT_EQ(Debito("VALORDEBITO"), "5;120");
    EXPECT_FALSE(nDMConexao.InTransaction());
}

TEST_F(Debitos, WhatWasPaidRefusesTheRunOrIsTakenOff)
{
    Gerar(3, 100);
    Executar("update DEBITOFEDERAL set SITUACAODEBITO = 3");
    EXPECT_EQ(Recusa(3, 130),
              "Geração cancelada! Existem créditos vinculados no período 01/03/2024 a 31/03/2024 no módulo Controle de Tributos");
    // Now the paid part is taken off instead: 230.1 - 100 leaves 130.1, and the base 2301 - 1000
    // leaves 1301, which also replaces the question mark in the text.
    g->ControlarPagoDebito = true;
    Gerar(3, 230.1);
    EXPECT_EQ(Debito("VALORREAL, VALORDEBITO, BASECALCULO, OBSERVDEBITO"),
              "100|100|1000|PIS Folha BC: ?;130.1|130.1|1301|PIS Folha BC: 1.301,00");
    // The list grows from run to run, so it is emptied to show that the next one adds nothing: 100
    // less the 100 paid is 0, and the open 130.1 goes away.
    g->FiltrosOcorrenciaKofa.clear();
    Gerar(3, 100);
    EXPECT_EQ(Debito("VALORDEBITO"), "100");
    EXPECT_EQ(Dito(), "Nenhum Débito/Crédito Indevido gerados, período: 01/03/2024 - 31/03/2024");
    EXPECT_TRUE(g->FiltrosOcorrenciaKofa.empty());
    g->ControlarPagoDebito = false;
    Gerar(4, 100);
    EXPECT_EQ(Debito("VALORDEBITO"), "100;100") << "what March had paid is forgotten";
}

TEST_F(Debitos, AnUndueCreditServesTheNextMonthOnce)
{
    // A negative amount becomes a credit, and the second run replaces it as it would an open
    // debit, leaving 40 and not 70.
    Gerar(3, -30, nfdNormal, 11);
    Gerar(3, -40, nfdNormal, 11);
    EXPECT_EQ(Creditos(), "40|");
    // The stored origin lacks the "-1" that ends GetChaveOrigemCtr.
    EXPECT_EQ(Valor("select CHAVEORIGEM from CREDITOINDEVFEDERAL"), "FPA-IRRF(MENSAL E FERIAS)");
    EXPECT_TRUE(Dito().startsWith("Créditos Indevidos gerados"));
    Gerar(4, 100, nfdNormal, 11);
    // The rerun has to free the credit before using it again: 110 - 40 = 70, tied to debit 1.
    Gerar(4, 110, nfdNormal, 11);
    EXPECT_EQ(Debito("VALORREAL, VALORINDEVIDO, VALORDEBITO"), "110|40|70");
    EXPECT_EQ(Creditos(), "40|1");
    Executar("update DEBITOFEDERAL set SITUACAODEBITO = 3");
    // The 40 is already used by a paid debit and stays, so only the missing 5 is added.
    Gerar(3, -45, nfdNormal, 11);
    EXPECT_EQ(Creditos(), "40|1;5|");

    // It shrinks after it was used: the difference is asked for once.
    Gerar(3, -10, nfdNormal, 11);
    EXPECT_EQ(Creditos(), "40|1;-30|");
    g->ControlarPagoDebito = true;
    // April's 110 is covered by the 70 paid and the 40 credited. What remains is the 30 that March
    // asks back, and that credit is then tied to debit 2.
    Gerar(4, 110, nfdNormal, 11);
    EXPECT_EQ(Debito("VALORDEBITO"), "70;30");
    EXPECT_EQ(Creditos(), "40|1;-30|2");
    Executar("update DEBITOFEDERAL set SITUACAODEBITO = 3");
    Gerar(4, 110, nfdNormal, 11);
    EXPECT_EQ(Debito("VALORDEBITO"), "70;30");
    // March now owes 25 and has a net credit of 40 - 30 = 10 in use, so its debit is 35. The
    // second round replaces it with the same amount.
    for (int vez = 0; vez < 2; ++vez) {
        Gerar(3, 25, nfdNormal, 11);
        EXPECT_EQ(Debito("VALORDEBITO"), "35;70;30");
    }
}

TEST_F(Debitos, TheEntriesOfAReplacedDebitGoWithIt)
{
    // An entry points to its debit by "DF" and the key in ten digits. The one for key 2 belongs to
    // no debit of this run and has to stay.
    const auto lancar = [](const char *data) {
        for (const char *origem : {"DF0000000001", "DF0000000002"})
            InsertRegistro(
                "LCTOCTB",
                "CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOCTB, CHAVEORIGEM, VALORLCTOCTB, DATALCTOCTB, TIPOLANCAMENTO, DATAHORALCTOCTB",
                {1, 1, PegarProximoCodigo("LCTOCTB", "CHAVELCTOCTB"), origem, 100, Dia(data), "LN", Now()});
    };
    Gerar(3, 100);
    lancar("31/03/2024");
    Gerar(3, 120);
    EXPECT_EQ(Linhas("select CHAVEORIGEM from LCTOCTB"), "DF0000000002");
    EXPECT_TRUE(Dito().contains("Contabilize os novos débitos"));
    // The entry of debit 1 went with the previous run, so there is nothing left to post again and
    // no reminder.
    Gerar(3, 130);
    EXPECT_FALSE(Dito().contains("Contabilize os novos débitos"));
}

TEST_F(Debitos, SmallDebitsWaitUntilALaterOneTakesThemOver)
{
    Gerar(2, 9.99, nfdAcumulador);
    Gerar(3, 10, nfdAcumulador);
    // CHAVEACUM has a bar of its own: "1|2" is company 1, debit 2, the one that took the small
    // debit over.
    EXPECT_EQ(Debito("FORMADEBITO, CHAVEACUM"), "1|1|2;2|");
    Incluir("INFORMERENDIMENTOOUTREND (CODIGOEMPRESA, CHAVEDEBITOFED)", {"1, 1", "1, 2"});
    // A run without an amount removes debit 2, so the February debit is released and the income
    // report row that named debit 2 gets a null.
    Gerar(3, 0);
    EXPECT_EQ(Debito("FORMADEBITO, CHAVEACUM"), "1|");
    EXPECT_EQ(Linhas("select CHAVEDEBITOFED from INFORMERENDIMENTOOUTREND order by 1"), ";1");
}

TEST_F(Debitos, PaymentsBoundThePeriod)
{
    Incluir("IRRFFOLHA (CODIGOEMPRESA, COMPET, DATAPGTO)", {"1, '2024-03-01', '2024-04-05'", "1, '2024-02-01', '2024-03-05'"});
    Gerar(4, 100, nfdNormal, 20);
    // The second round checks that asking again gives the same answers.
    for (int vez = 0; vez < 2; ++vez) {
        EXPECT_NO_THROW(g->ValidarPerido(1, 1, 1, Dia("01/03/2024"), Dia("31/03/2024")));
        EXPECT_THROW(g->ValidarPerido(1, 1, 2, Dia("01/03/2024"), Dia("31/03/2024")), Exception);
    }

    g->Tabela = "PERIODOCALCULO";
    CriarPeriodo(1, "01/03/2024");
    Executar("update PERIODOCALCULO set DATAPGTO = '2024-04-05'");
    // The March period is paid on 5 April, so its debit is dated in April and the 100 made there
    // before is gone.
    Gerar(3, 70);
    EXPECT_EQ(Debito("DATALCTOCTR, VALORDEBITO"), "01/04/2024|70");
    Gerar(4, 0); // it has no payments
    Executar("update DEBITOFEDERAL set SITUACAODEBITO = 3");
    // The refusal names April, where March's payment falls. It also shows that April's empty run
    // left the 70 in place.
    EXPECT_TRUE(Recusa(3, 70).contains("01/04/2024 a 30/04/2024"));

    // The end date is only filled in by the call. In 2006 and 2007 a day gives its third of the
    // month, as the 15th gives 11 to 20; in 2008 it gives the whole month.
    for (const auto &[dia, de, ate] : {std::array{"15/12/2006", "11/12/2006", "20/12/2006"},
                                       {"25/12/2007", "21/12/2007", "31/12/2007"},
                                       {"15/12/2008", "01/12/2008", "31/12/2008"}}) {
        TDateTime inicio = Dia(dia), fim;
        g->AjustarDatas(inicio, fim);
        EXPECT_EQ(std::pair(inicio, fim), std::pair(Dia(de), Dia(ate))) << dia;
    }
}

TEST_F(Debitos, TheyArePostedWhereTheEstablishmentAsksForIt)
{
    TnListaMensagem lista;
    TnTreeNode &todas = lista.Add(ntMsgInformacao, "Empresas");
    g->EmpItem = &todas.Add(ntMsgInformacao, "Aurora");
    SetCalcAutoFolha(true);
    Gerar(3, 100);
    EXPECT_EQ(g->EmpItem->Itens.size(), 1) << "the company doesn't ask for debits";
    SetCalcAutoFolha(false);
    Gerar(3, 100);
    EXPECT_EQ(g->EmpItem->Itens.back()->Texto, "Filial não está configurada no Controle de Tributos. (Empresa: 1 - Filial: 1).");
    // An error under the company also marks the node above it.
    EXPECT_TRUE(lista.TemErro() && todas.ImageIndex == ntMsgErro);

    // The end of the run's period is what counts: April starts before this date but ends on it and
    // is posted, while March is not.
    Incluir("CFGESTABCTR (CODIGOEMPRESA, CODIGOESTAB, CONTABILIZA, DATAINICIALCONTABILIZA)", {"1, 1, 2, '2024-04-30'"});
    Gerar(3, 100);
    EXPECT_EQ(g->Contabilizadas, 0);
    Gerar(4, 100);
    EXPECT_EQ(g->Contabilizadas, 1);
}

TEST_F(Debitos, ADebitThatWasTakenOverGivesItsCreditBack)
{
    Gerar(2, -40);
    Gerar(3, 45);
    Gerar(4, 100, nfdAcumulador);
    Incluir("INFORMERENDIMENTOOUTREND (CODIGOEMPRESA, CHAVEDEBITOFED)", {"1, 1"});
    EXPECT_EQ(Debito("VALORDEBITO, CHAVEACUM"), "5|1|2;100|");
    // Replacing the 5 that debit 2 had taken over gives 46 - 40 = 6 under key 3, and the credit
    // has to follow to that key.
    Gerar(3, 46);
    EXPECT_EQ(Debito("VALORDEBITO"), "6;100");
    EXPECT_EQ(Creditos(), "40|3");
    EXPECT_TRUE(Valor("select CHAVEDEBITOFED from INFORMERENDIMENTOOUTREND").IsNull());
}

TEST_F(Debitos, KeysThatAnotherStationTookAreSkippedTenTimes)
{
    TnDMConexao outra;
    outra.Conectar(nDMConexao.Config());
    int tomadas = 0;
    const auto gerar = [&](int quantas, int64_t chave) {
        // Holds references to the parameters of the outer lambda, so only the Executar below may
        // run it.
        g->Gerar = [&] {
            g->InserirDebito(1, 1, 561, 7, g->DataInicial, g->DataFinal, 50, {}, nfdNormal, 0, 0, 0, chave);
            // The other station takes keys 100 to 110 after InserirDebito was called, so the row
            // is still unwritten then. The counter lives outside, and the second call takes no
            // more.
            while (tomadas < quantas)
                outra.ExecutarSQLDireto("insert into DEBITOFEDERAL (CODIGOEMPRESA, CHAVEDEBITOFED) values (1, ?)", {100 + tomadas++});
        };
        g->Executar();
    };
    const auto nossos = [] { return Linhas("select CHAVEDEBITOFED, VALORDEBITO from DEBITOFEDERAL where CHAVEORIGEM is not null"); };
    Gerar(3, 20);
    // From 100, ten steps end at 110, which is taken too, so the run fails and the old debit
    // stays. From 101 they reach 111, which is free.
    EXPECT_THROW(gerar(11, 100), EDatabaseError);
    EXPECT_EQ(nossos(), "1|20");
    gerar(11, 101);
    EXPECT_EQ(nossos(), "111|50");
    outra.Desconectar();
}

TEST_F(Debitos, AUserKeepsToTheOpenPeriod)
{
    Gerar(3, 100);
    Incluir("CFGEMPRESACTR (CODIGOEMPRESA, DATAINICIALLCTOUSU, DATAFINALLCTOUSU)", {"1, '2024-04-01', '2024-04-30'"});
    EntrarSemDireitos({"DireitoLctoCtr"});
    EXPECT_EQ(Recusa(3, 70), "Este usuário só pode fazer lançamentos de tributos de 01/04/2024 a 30/04/2024.");
    Gerar(4, 50);
    EXPECT_EQ(Debito("VALORDEBITO"), "100;50");
    // Taking off what was paid doesn't open a closed period either.
    g->ControlarPagoDebito = true;
    EXPECT_NE(Recusa(3, 70), "");
    EXPECT_EQ(Debito("VALORDEBITO"), "100;50");
}
