/*
 * Drives the two account grids, by direct calls and by simulated keys, and compares what they show
 * and say with what PESSOAGRUPO holds afterwards. The data of SetUp underlies each expected text:
 * in group 1 Zélia has no account and Bia has 12 and 500, while Caio is in group 2 with 13. In
 * those texts a bar separates columns and a semicolon separates rows.
 */
#include "nNoProcesso.h"

namespace {

/// Owners Zélia (2) and Bia (3); Caio (4) is a tenant. The chart has a title "Caio", one account "ZELIA" and two "Bia".
class Contas : public NoProcesso {
protected:
    void SetUp() override
    {
        NoProcesso::SetUp();
        AbrirPacotes({"paydesk"});
        for (const auto &[codigo, nome] : {std::pair{2, "Zélia"}, {3, "Bia"}, {4, "Caio"}})
            CriarPessoa(codigo, nome);
        for (const VariantList &conta :
             {VariantList{10, 1, "Caio", "1"}, {11, 2, "ZELIA", "1.01"}, {12, 2, "Bia", "1.02"}, {13, 2, "BIA", "1.03"}})
            Executar("insert into FPRCONTA (CODIGOCONTA, TIPOCONTA, DESCRCONTA, CLASSIFCONTA) values (?, ?, ?, ?)", conta);
        // No columns are named, so the values depend on the column order of the table; the last
        // two are CODIGOCONTA and CONTACTB.
        Sql({"insert into PESSOAGRUPO values (2, 1, '1', 0, null)", "insert into PESSOAGRUPO values (3, 1, '1', 12, 500)",
             "insert into PESSOAGRUPO values (4, 2, '1', 13, null)"});
    }
    static QString Gravadas()
    {
        return Ler("select CODIGOPESSOAFIN, CODIGOCONTA, CONTACTB from PESSOAGRUPO where TIPOGRUPOPESSOA = 1 order by 1");
    }
    // Makes the database itself refuse one accounting account, a failure that the checks in the
    // grids can't foresee.
    static void RecusarConta(int conta)
    {
        nDMConexao.EsquecerComandos();
        Executar(QString("alter table PESSOAGRUPO add constraint CKCONTA check (CONTACTB <> %1)").arg(conta));
    }
};

}

// Ordered by name, Bia comes first, so the rows typed into are hers until Next moves on to Zélia.
TEST_F(Contas, AGroupsAccountsAreSavedTogetherAndCanBeChangedBack)
{
    TnDMPowerParamTab &grupo = Rodar("TnFprDPConfigurarGrupoPessoa", {{"pTipoGrupoPessoa", 1}, {"pOrdem", 1}});
    TnClientDataSet &linhas = grupo.nClientDataSet;
    EXPECT_EQ(Linhas(linhas, "Nome;CodigoConta;ContaCtb"), "Bia|12|500; Zélia||");
    EXPECT_EQ(Lancar(linhas, {{"CodigoConta", 10}}, false), "Conta selecionada é do tipo sintética. Verifique!");
    EXPECT_EQ(Lancar(linhas, {{"CodigoConta", 999}}, false), "Conta não localizada!");
    // Nothing is saved here: 13 differs from the stored 12 and raises the flag, and 12 lowers it
    // again.
    for (const int conta : {13, 12}) {
        Lancar(linhas, {{"CodigoConta", conta}}, false);
        EXPECT_EQ(grupo.TemAlteracao(), conta == 13);
    }
    // The second save passes only if the first one moved the stored column on to 13, because the
    // update compares it with the database.
    for (const int conta : {13, 12}) {
        Lancar(linhas, {{"CodigoConta", conta}}, false);
        Gravar(grupo);
        EXPECT_EQ(Gravadas(), QString("2|0|; 3|%1|500").arg(conta));
    }

    // Bia's 501 is acceptable and Zélia's 666 is not. Neither may remain in the database, and both
    // rows must keep their marks.
    RecusarConta(666);
    Lancar(linhas, {{"ContaCtb", 501}}, false);
    linhas.Next();
    Lancar(linhas, {{"ContaCtb", 666}}, false);
    EXPECT_THROW(Gravar(grupo), EDatabaseError);
    EXPECT_EQ(Gravadas() + " " + Linhas(linhas, "Atualizar"), "2|0|; 3|12|500 1; 1");
    grupo.CancelarPeloUsuario();
    EXPECT_EQ(Linhas(linhas, "ContaCtb;Atualizar"), "500|0; |0");
}

TEST_F(Contas, AColleaguesAccountStays)
{
    TnDMPowerParamTab &grupo = Rodar("TnFprDPConfigurarGrupoPessoa", {{"pTipoGrupoPessoa", 1}, {"pOrdem", 1}});
    const auto mudar = [&](const char *conta, int valor) {
        Lancar(grupo.nClientDataSet, {{conta, valor}}, false);
        return Recusa([&] { Gravar(grupo); });
    };
    // Changed behind the grid, which still has 500 as the stored value.
    Executar("update PESSOAGRUPO set CONTACTB = 777 where CODIGOPESSOAFIN = 3");
    // Only CODIGOCONTA is written and compared, so the colleague's 777 survives; the next change
    // touches CONTACTB and is refused.
    EXPECT_EQ(mudar("CodigoConta", 13), "");
    EXPECT_EQ(Gravadas(), "2|0|; 3|13|777");
    EXPECT_EQ(mudar("ContaCtb", 501), "A configuração de Bia foi alterada por outra pessoa. Execute de novo.");
    EXPECT_EQ(Gravadas(), "2|0|; 3|13|777");
    // A member who has gone makes the update hit no row, which gives the same message.
    Executar("delete from PESSOAGRUPO where CODIGOPESSOAFIN = 3");
    EXPECT_EQ(mudar("CodigoConta", 12), "A configuração de Bia foi alterada por outra pessoa. Execute de novo.");
}

TEST_F(Contas, OnlyTheAccountThatWasTypedIsWritten)
{
    TnDMPowerParamTab &contas =
        Rodar("TnMobDPConfigurarContaContabil", {{"pTipoGrupoPessoa", 1}, {"pCodigoPessoaFin", "3"}, {"pUsarMesmaConta", "0"}});
    Executar("update PESSOAGRUPO set CONTACTB = 777 where CODIGOPESSOAFIN = 3");
    EXPECT_EQ(Lancar(contas.nClientDataSet, {{"CodigoConta", 13}}, false), "");
    EXPECT_TRUE(contas.TemAlteracao()) << "it needs no mark";
    EXPECT_EQ(Gravar(contas), "Processo Finalizado com Sucesso.");
    EXPECT_EQ(Gravadas(), "2|0|; 3|13|777");

    // The saved row has left the grid, so it is loaded again, now with 13 and 777.
    contas.Executar();
    // The grid has 13 as the stored value and the database now has 12, so typing 11 must fail.
    // This grid reports the failure as a message with the person's name.
    Executar("update PESSOAGRUPO set CODIGOCONTA = 12 where CODIGOPESSOAFIN = 3");
    Lancar(contas.nClientDataSet, {{"CodigoConta", 11}}, false);
    EXPECT_EQ(Gravar(contas), "Pessoa 3 - Bia: a configuração foi alterada por outra pessoa. Execute de novo.");
    EXPECT_EQ(Gravadas(), "2|0|; 3|12|777");
}

TEST_F(Contas, AllButThoseWithAGroupsAccountAreMarked)
{
    // Account 10 is a title, so Bia's row can't pass the check. Caio and Zélia have no account in
    // this group, and an empty one is accepted when all rows are marked together.
    Executar("update PESSOAGRUPO set CODIGOCONTA = 10 where CODIGOPESSOAFIN = 3");
    TnDMPowerParamTab &contas = Preparar("TnMobDPConfigurarContaContabil", {{"pTipoGrupoPessoa", 1}, {"pCodigoPessoaFin", "2..4"}});
    Mostrar(contas);
    Tecla(Qt::Key_F9);
    Tecla(Qt::Key_Insert, Qt::ControlModifier);
    EXPECT_TRUE(pessoa->Perguntas.back().startsWith("Estas pessoas não foram marcadas:\n3 - Bia: Conta inválida!"));
    EXPECT_EQ(Linhas(contas.nClientDataSet, "NomePessoa;Selecionar"), "Caio|1; Zélia|1; Bia|0");
}

TEST_F(Contas, WhatIsTypedInTheLastCellIsStoredAndNotLost)
{
    Mostrar(Preparar("TnMobDPConfigurarContaContabil", {{"pTipoGrupoPessoa", 1}, {"pCodigoPessoaFin", "3"}, {"pUsarMesmaConta", "0"}}));
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(janela->PodeFechar());
    // Typed but not yet posted: closing the window must already count it as a change.
    Teclar("13");
    pessoa->Fila = {"Cancelar"};
    EXPECT_FALSE(janela->PodeFechar());
    pessoa->Fila = {"Cancelar"};
    Tecla(Qt::Key_F9);
    // The answer was used up, so running again also asked before it would discard the typed
    // account.
    EXPECT_TRUE(pessoa->Fila.empty());
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Gravadas(), "2|0|; 3|13|500");
    EXPECT_TRUE(janela->PodeFechar());
}

TEST_F(Contas, AGroupsAccountsAreKeyed)
{
    // Without an order by name Zélia comes first. Her two accounts are typed, the cursor goes on
    // to Bia, and Del empties both of hers, which are then stored as null.
    Mostrar(Preparar("TnFprDPConfigurarGrupoPessoa", {{"pTipoGrupoPessoa", 1}}));
    Tecla(Qt::Key_F9);
    Teclar("11\n77\n");
    Tecla(Qt::Key_Escape);
    Tecla(Qt::Key_Delete);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Gravadas(), "2|11|77; 3||");
}

TEST_F(Contas, OnlyANameOfExactlyOneAnalyticAccountIsProposed)
{
    const TnValores params = {{"pTipoGrupoPessoa", 1}, {"pCodigoPessoaFin", "2..4"}, {"pUsarMesmaConta", "0"}};
    // Caio's namesake is a title and isn't proposed. Zélia matches ZELIA despite accent and case.
    // Bia has two namesakes, but what she already has is shown.
    EXPECT_EQ(Linhas(Rodar("TnMobDPConfigurarContaContabil", params).nClientDataSet, "NomePessoa;CodigoConta;ContaCtb"),
              "Caio||; Zélia||11; Bia|12|500");
    TnDMPowerParamTab &contas = Preparar("TnMobDPConfigurarContaContabil", {{"pUsarMesmaConta", "1"}});
    TnClientDataSet &linhas = contas.nClientDataSet;
    Mostrar(contas);
    Tecla(Qt::Key_F9);
    // Marking a single row demands an account, unlike marking all of them.
    EXPECT_EQ(Clicar(contas, "Selecionar"), "Conta não localizada!");
    EXPECT_EQ(Lancar(linhas, {{"CodigoConta", 10}}, false), "Conta inválida!\n\rA conta informada deve ser do tipo analítica!");
    // 1,03 finds account 13 by its classification 1.03, and 666 is the accounting account that the
    // constraint will refuse.
    Teclar("1,03\n666\n");
    Tecla(Qt::Key_Escape);
    Tecla(Qt::Key_Insert, Qt::ControlModifier);
    EXPECT_EQ(Linhas(linhas, "CodigoConta;Selecionar"), "13|1; 11|1; 12|1");

    RecusarConta(666);
    const QString dito = Gravar(contas);
    // Caio's failure doesn't hold back the others: Zélia and Bia are saved and leave the grid, and
    // he stays marked until 7 replaces 666.
    EXPECT_TRUE(dito.startsWith("Pessoa 4 - Caio: ") && dito.contains("CKCONTA") && !dito.contains("Sucesso")) << dito.toStdString();
    EXPECT_EQ(Gravadas(), "2|11|11; 3|12|500");
    EXPECT_EQ(Linhas(linhas, "NomePessoa;Selecionar"), "Caio|1");
    Lancar(linhas, {{"ContaCtb", 7}}, false);
    EXPECT_EQ(Gravar(contas), "Processo Finalizado com Sucesso.");
    EXPECT_FALSE(contas.TemAlteracao());
}
