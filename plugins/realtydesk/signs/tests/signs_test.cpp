/*
 * Tests the movements of sign boards and the query of where they are, from typed rows to stored
 * balances. Movimento runs the grid for a kind and a day, Salvar enters one row and saves it, and
 * Saldos reads the current and total balance of sign 1 in office 1. Running the grid under a
 * second station name gives a second set of rows, which shows what happens when two people work on
 * the same stock.
 */
#include "nNoProcesso.h"
#include "zIriTipos.h"

using namespace zIriTipos;

namespace {

const QString Sucesso = "Movimentos registrados com sucesso!", Erro = "Erro ao tentar salvar movimento de placas. Erro: ";

/// Signs 1 and 2, still without boards, and properties 1 to 3. Office 2 has bought 50 of its own sign 1, and has a sign 3.
class Placas : public NoProcesso {
protected:
    void SetUp() override
    {
        NoProcesso::SetUp();
        for (const auto &[escritorio, imovel] : {std::pair{1, 1}, {1, 2}, {1, 3}, {2, 4}})
            CriarImovel(escritorio, imovel);
        CriarPessoa(7, "Gráfica Azul");
        Executar("insert into TIPOPLACA values (1, 'Aluga-se')");
        // S fills both balances. Office 2 also has a sign 1, so a rule that ignored the office
        // would find 50 boards too many.
        for (const auto &[escritorio, placa, saldo] : {std::tuple{1, 1, 0}, {1, 2, 0}, {2, 1, 50}, {2, 3, 0}})
            Executar("insert into PLACA values (:E, :P, 'Lona', null, 1, 50, 70, :S, :S)", {escritorio, placa, saldo});
        Executar("insert into PLACAMOVIMENTO values (2, 1, 0, '2024-01-01', 1, 0, 50, 0, 0, null)");
    }
    static TnDMPowerParamTab &Movimento(TnTipoMovimento tipo, int dia, const QString &estacao = {})
    {
        return Rodar("TnMobDPPlacaMovimento", {{"pTipoMovimento", tipo}, {"pDataMovimento", Dia(dia)}}, estacao);
    }
    static TnValores Saida(int quantidade, int imovel = 1)
    {
        return {{"CodigoPlaca", 1}, {"CodigoImovel", imovel}, {"QuantidadeSaida", quantidade}};
    }
    // Gives the refusal of the row or, if the row was accepted, the message of saving. A return
    // alters a row that the run has loaded, since the grid takes no new rows for that kind.
    static QString Salvar(TnTipoMovimento tipo, int dia, const TnValores &linha)
    {
        TnDMPowerParamTab &movimento = Movimento(tipo, dia);
        const QString recusa = Lancar(movimento.nClientDataSet, linha, tipo != mvRetorno);
        return recusa.isEmpty() ? Gravar(movimento) : recusa;
    }
    static void Comprar(int quantidade, int dia, int placa = 1)
    {
        EXPECT_EQ(Salvar(mvAquisicao, dia, {{"CodigoPlaca", placa}, {"QuantidadeEntrada", quantidade}}), Sucesso);
    }
    static QString Saldos() { return Ler("select SALDOATUAL, SALDOTOTAL from PLACA where CODIGOESCRIT = 1 and CODIGOPLACA = 1"); }
    static QString Excede(int saldo, int saida)
    {
        return QString("O total dos lançamentos excedem o saldo da placa. Saldo diponível: %1, Saída: %2").arg(saldo).arg(saida);
    }
};

}

// Five boards are shared: a row of 3 leaves 2, so a second 3 is refused. Altering the first row
// does not hold its own 3 against it, and deleting it frees them for a row of 4.
TEST_F(Placas, TheRowsOfAGridShareTheStock)
{
    Comprar(5, 1);
    TnDMPowerParamTab &saida = Movimento(mvSaida, 10);
    TnClientDataSet &linhas = saida.nClientDataSet;
    EXPECT_EQ(Lancar(linhas, Saida(3)), "");
    EXPECT_EQ(Lancar(linhas, Saida(3)), Excede(2, 3));
    EXPECT_EQ(Lancar(linhas, {{"Observacao", "No portão"}}, false), "");
    pessoa->Fila = {"Sim"};
    linhas.Delete();
    EXPECT_EQ(Lancar(linhas, Saida(4)), "");
    EXPECT_EQ(Gravar(saida), Sucesso);
    EXPECT_EQ(Saldos(), "1|5");
    EXPECT_EQ(Lancar(linhas, Saida(2)), Excede(1, 2)) << "what was saved still counts";
}

TEST_F(Placas, RowsAreChecked)
{
    Comprar(5, 1);
    // Sign 3 and property 4 belong to office 2, sign 2 has no stock and person 9 does not exist,
    // so each of these lookups fails for one known reason.
    const std::tuple<TnTipoMovimento, TnValores, const char *> casos[] = {
        {mvAquisicao, {{"QuantidadeEntrada", 1}}, "Preencha o campo do código da placa antes de informar a quantidade!"},
        {mvAquisicao, {}, "Código da placa deve ser preenchido!"},
        {mvAquisicao, {{"CodigoPlaca", 3}}, "Placa não localizada!"},
        {mvAquisicao, {{"CodigoPlaca", 1}, {"CodigoPessoaFIN", 9}}, "Fornecedor não localizado!"},
        {mvAquisicao, {{"CodigoPlaca", 1}}, "A quantidade deve ser maior que zero!"},
        {mvSaida, {{"CodigoPlaca", 2}}, "Não existe saldo disponível para a placa selecionada!"},
        {mvSaida, {{"CodigoPlaca", 1}, {"QuantidadeSaida", 1}}, "O Imóvel deve ser obrigatorioamente informado"},
        {mvSaida, Saida(1, 4), "Imóvel não localizado!"},
        {mvBaixa, {{"CodigoPlaca", 1}}, "A quantidade de saída deve ser maior que zero!"},
    };
    for (const auto &[tipo, linha, recusa] : casos)
        EXPECT_EQ(Salvar(tipo, 10, linha), recusa);
}

TEST_F(Placas, AMovementOfAnEarlierDayKeepsTheLaterOnes)
{
    Comprar(5, 1);
    EXPECT_EQ(Salvar(mvSaida, 10, Saida(3)), Sucesso);
    Comprar(1, 5);
    EXPECT_EQ(Saldos(), "3|6");
    // Day 6 has 6 boards, but 3 of them leave on day 10, so no more than 3 can go.
    EXPECT_EQ(Salvar(mvSaida, 6, Saida(4)), Excede(3, 4)) << "today's balance";
    Comprar(10, 20);
    // The 10 bought on day 20 raise the current balance to 13 but are of no use on day 15, when 3
    // are left.
    EXPECT_EQ(Salvar(mvSaida, 15, Saida(4)), Excede(3, 4)) << "that of its day";
    EXPECT_EQ(Salvar(mvSaida, 17, Saida(3)) + Salvar(mvRetorno, 18, {{"QuantidadeEntrada", 5}}), Sucesso + Sucesso);
    // The balance is 0 on day 17, so nothing more can leave on day 6, whatever later days hold.
    EXPECT_EQ(Salvar(mvSaida, 6, Saida(1)), "Não existe saldo disponível para a placa selecionada!") << "that of a day between";
    EXPECT_EQ(Salvar(mvSaida, 19, Saida(5)), Sucesso);
    // The property holds 6 on day 17, 1 on day 18 and 6 again on day 19; the lowest, 1, is what
    // can come back on day 17.
    EXPECT_EQ(Linhas(Movimento(mvRetorno, 17).nClientDataSet, "QuantidadeSaida"), "1") << "five of the six came back on the next day";
}

TEST_F(Placas, WhatAnotherStationTookIsSeenWhenSaving)
{
    Comprar(5, 1);
    TnDMPowerParamTab &outra = Movimento(mvSaida, 10, "outra");
    // Both rows fit the 5 boards this station saw. After 2 are written off elsewhere, the row of 1
    // is still saved and leaves 2, so the row of 3 fails and stays in the grid.
    for (const int quantidade : {1, 3})
        Lancar(outra.nClientDataSet, Saida(quantidade));
    EXPECT_EQ(Salvar(mvBaixa, 10, {{"CodigoPlaca", 1}, {"QuantidadeSaida", 2}}), Sucesso);
    EXPECT_EQ(Gravar(outra), Erro + Excede(2, 3));
    EXPECT_EQ(Saldos(), "2|3");
    EXPECT_EQ(Linhas(outra.nClientDataSet, "QuantidadeSaida"), "3");
    EXPECT_TRUE(outra.TemAlteracao());
}

TEST_F(Placas, BoardsComeBackFromWhereTheyAre)
{
    Comprar(9, 1);
    Salvar(mvSaida, 2, Saida(5, 1));
    Salvar(mvSaida, 2, Saida(1, 3));
    TnDMPowerParamTab &outra = Movimento(mvRetorno, 10, "outra");
    Lancar(outra.nClientDataSet, {{"QuantidadeEntrada", 4}}, false);
    EXPECT_EQ(Salvar(mvRetorno, 10, {{"QuantidadeEntrada", 6}}), "Quantidade de Retorno não pode ser maior que a Saída.");
    EXPECT_EQ(Salvar(mvRetorno, 10, {{"QuantidadeEntrada", 2}}), Sucesso);
    TnDMPowerParamTab &retorno = Preparar("TnMobDPPlacaMovimento", {});
    // Of the 5 at property 1, 2 came back, so its row stays with 3 and an empty return. The 4
    // typed at the other station are now too many.
    EXPECT_EQ(Linhas(retorno.nClientDataSet, "CodigoImovel;QuantidadeSaida;QuantidadeEntrada"), "1|3|; 3|1|");
    EXPECT_EQ(Gravar(outra), Erro + "Quantidade de Retorno não pode ser maior que a Saída. Verifique!");
    EXPECT_EQ(Saldos(), "5|9");
    // Deleting a return row clears its quantity and aborts, so both rows remain.
    EXPECT_THROW(outra.nClientDataSet.Delete(), EAbort);
    EXPECT_EQ(Linhas(outra.nClientDataSet, "QuantidadeEntrada"), "; ");

    EXPECT_EQ(Linhas(Rodar("TnMobDPPlacaMovimento", {{"pCodigoImovel", "2..3"}}).nClientDataSet, "CodigoImovel"), "3");
    // Nothing is out on day 1; day 5 shows 5 and 1; day 10 shows 3 and 1 after the return of 2.
    for (const auto &[dia, linhas] : {std::pair{1, ""}, {5, "1|Aluga-se|1|5; 1|Aluga-se|3|1"}, {10, "1|Aluga-se|1|3; 1|Aluga-se|3|1"}})
        EXPECT_EQ(Linhas(Rodar<TnDMPowerParamGrid>("TnMobDPConsultaPlacaImovel", {{"pDataBase", Dia(dia)}}).nClientDataSet,
                         "CodigoPlaca;DescrTipoPlaca;CodigoImovel;Saldo"),
                  linhas);
}

TEST_F(Placas, TheRowThatIsStillBeingTypedIsSaved)
{
    TnDMPowerParamTab &movimento = Movimento(mvAquisicao, 1);
    movimento.nClientDataSet.Append();
    movimento.nClientDataSet["CodigoPlaca"] = 1;
    movimento.nClientDataSet["QuantidadeEntrada"] = 5;
    // Nothing has posted the row yet, so saving has to do it.
    EXPECT_EQ(Gravar(movimento), Sucesso);
    EXPECT_EQ(Saldos(), "5|5");
}

TEST_F(Placas, APurchaseIsKeyedAndUndoneWhileNothingElseHappenedToIt)
{
    // A second movement on sign 2 must keep its purchase off the list for undoing further down.
    Comprar(5, 1, 2);
    Salvar(mvBaixa, 2, {{"CodigoPlaca", 2}, {"QuantidadeSaida", 1}});
    TnDMPowerParamTab &movimento = Preparar("TnMobDPPlacaMovimento", {{"pTipoMovimento", mvAquisicao}});
    Mostrar(movimento);
    Tecla(Qt::Key_F9);
    Teclar("1\n7\n12,50\n4\nNota 88\n");
    pessoa->Fila = {""};
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Saldos(), "0|0") << "in the cell of a code it searches";
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Saldos(), "4|4");

    movimento.Param("pTipoMovimento") = mvExclusao;
    Tecla(Qt::Key_F9);
    EXPECT_EQ(Linhas(movimento.nClientDataSet, "CodigoPlaca;CodigoPessoaFIN;ValorUnitario;QuantidadeEntrada"), "1|7|12.5|4");
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    EXPECT_EQ(pessoa->Perguntas.back(), "Antes de marcar o registro, preencha o campo Motivo Exclusão");
    // Posting the reason marks the row by itself, so the next Ctrl+Enter unmarks it and the one
    // after that marks it again.
    Teclar("Engano\n");
    Tecla(Qt::Key_Escape);
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    EXPECT_THROW(Gravar(movimento), Exception) << "it was unmarked again";
    EXPECT_EQ(Saldos(), "4|4");
    Tecla(Qt::Key_Return, Qt::ControlModifier);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Saldos(), "0|0");
    // The undoing is itself a second movement of sign 1, so neither sign is offered any more.
    EXPECT_TRUE(Movimento(mvExclusao, 20).nClientDataSet.IsEmpty());
}
