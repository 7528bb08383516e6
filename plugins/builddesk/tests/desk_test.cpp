/*
 * Drives the registers and processes of building works the way a person does, with keys,
 * parameters and grid cells, and checks messages, grids and database rows. The fixture wraps the
 * recurring steps: run a process, mark a row, change it, store it and read what was said. The
 * tests follow invoices into stock, on to phases and units, through payment and back, and then the
 * structure, the monthly tax computation and the floor plan. Many expected figures come from one
 * chain: an invoice's cost is split over its quantity, and that over the units by their
 * coefficients.
 */
#include "../../../realtybase/development/tests/nObrasDeTeste.h"
#include "nUtilDB.h"
#include "nDateUtil.h"
#include "nIncSFuncoes_U.h"
#include "nPessoaNoBalcao.h"
#include "nTransacao.h"
#include <QBuffer>
#include <QLabel>
#include <QListWidget>
#include <QTimer>

namespace {

class Canteiro : public PessoaNoBalcao<Obras> {
protected:
    void SetUp() override
    {
        PessoaNoBalcao::SetUp();
        AbrirPacotes({"realtydict", "realtycore", "realtydesk", "realtyparties", "realtyaddress", "paydesk", "builddesk"});
        Executar("insert into FPRCFGFINANCEIRO (CODIGOESCRIT) values (1)");
    }
    /// Runs a process that only shows, and answers columns of its grid.
    std::string Ver(const QString &classe, const TnValores &parametros, const QString &colunas)
    {
        auto &processo = Mostrar<TnDMPowerParamGrid>(classe);
        for (const auto &[nome, valor] : parametros)
            processo.Param(nome) = valor;
        Tecla(Qt::Key_F9);
        // Columns come back separated by a space and rows by a bar, so two stocks read "Canteiro
        // 17|Depósito 7".
        return Linhas(processo.nClientDataSet, colunas);
    }
    /// Marks the first row, changes its cells and stores; answers what was said.
    std::string Gravar(TnDMPowerParamTab &processo, const TnValores &celulas = {})
    {
        // The space marks the current row and F4 stores. The cells are changed in between and
        // posted, so that F4 finds them in the dataset.
        Teclar(" ");
        processo.nClientDataSet.Edit();
        for (const auto &[coluna, valor] : celulas)
            processo.nClientDataSet[coluna] = valor;
        processo.nClientDataSet.Post();
        Tecla(Qt::Key_F4);
        return Dito();
    }
    /// Puts an invoice of so many bags at 10 each into stock 1; the grid may still be changed.
    TnDMPowerParamTab &Comprar(int quantidade, TnValores lugar = {}, int insumo = Cimento)
    {
        // The invoice total and the item total are both quantity * 10, as the posting compares
        // them: 30 bags make 300 on either side. The keys are fixed at 1, so a test calls this
        // once.
        Nota(1);
        Executar("update NOTAENTRADA set VALORTOTALNOTA = ?", {quantidade * 10});
        InsertRegistro("NOTAENTRADAITEM",
                       "CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTITEM, CODIGOINSUMO, QUANTIDADE, VALORUNITARIO, VALORTOTALITEM",
                       {1, 1, 1, insumo, quantidade, 10, quantidade * 10});
        // Invoice and stock go in front of the caller's places. Choosing a stock of another
        // development empties structure, work and phase, so the places have to be set after it.
        lugar.insert(lugar.begin(), {{"pCodigoNotaEnt", 1}, {"pCodigoEstoque", 1}});
        return Rodar("TnIncDPLancarEstoque", lugar);
    }
    // Operation 1 transfers, 2 writes off for use and -3 takes such a write-off back. The
    // destination is the other one of stocks 1 and 2: 3 - 1 = 2 and 3 - 2 = 1.
    TnDMPowerParamTab &Mover(int operacao, int estoque = 1)
    {
        return Rodar("TnIncDPMovimentarEstoque",
                     {{"pOperacao", operacao}, {"pData", Em(15, 1)}, {"pCodigoEstoque", estoque}, {"pCodigoEstoqueDestino", 3 - estoque}});
    }
    static std::string Fases()
    {
        // Phases whose shares add up to zero are left out, so a write-off that was wholly reversed
        // leaves an empty text.
        return Linhas("select CODIGOFASE, sum(VALORRATEIO) from OBRAFASERATEIO group by 1 having sum(VALORRATEIO) <> 0");
    }
    std::string Aplicado() { return Ver("TnIncDPExibirCustoObraGeral", {}, "DESCRICAO;ORCADO;PERCENTORCADO;APLICADO"); }
};

// Follows one invoice through its whole life, so the order matters: each block starts from the
// rows and balances the one before has left. The undoing runs backwards, payments first and the
// posting after them.
TEST_F(Canteiro, MaterialIsBoughtUsedAndPaidAndEachStepIsUndone)
{
    Mostrar("TnIncDMUnidadeMedida");
    Teclar("Saco\nSC\n");
    Executar("update OPCAOSISTEMA set MASCINSUMOGRUPO = '9.99'");
    Mostrar("TnIncDMInsumoGrupo");
    // The mask 9.99 puts the point in: 101 is typed and 1.01 is stored.
    Teclar("101\nBasicos\n");
    EXPECT_EQ(Linhas("select CLASSIFGRUPO from INSUMOGRUPO"), "1.01");
    Incluir(Mostrar("TnIncDMInsumo"), {{"DESCRINSUMO", "Cimento"}, {"CODIGOINSUMOGRUPO", 1}, {"CODIGOUNIDADEMEDIDA", 1}});
    // The order gives the codes that are used further down: Canteiro becomes stock 1 and Depósito
    // stock 2.
    for (const char *nome : {"Canteiro", "Depósito"})
        Incluir(Mostrar("TnIncDMEstoque"), {{"DESCRESTOQUE", nome}, {"CODIGOEMPREEND", 1}});
    auto &obra = Mostrar("TnIncDMObra");
    Incluir(obra, {{"DESCROBRA", "Torre"}, {"CODIGOEMPREEND", 1}});
    Incluir(*obra.GetDetalhes(0), {{"CLASSIFICACAO", "1"}, {"DESCRFASE", "Torre"}, {"TIPO", 1}});
    Incluir(*obra.GetDetalhes(0), {{"CLASSIFICACAO", "1.1"}, {"DESCRFASE", "Fundação"}, {"PERCENTPARTICIPACAO", 100}});
    // Phase 1.1 already holds 100 percent of its parent, so even 1 percent more is refused. The
    // rejected row stays pending and has to be cancelled before the dataset can go on.
    EXPECT_THROW(Incluir(*obra.GetDetalhes(0), {{"CLASSIFICACAO", "1.2"}, {"DESCRFASE", "Telhado"}, {"PERCENTPARTICIPACAO", 1}}), EnField);
    obra.GetDetalhes(0)->nClientDataSet.Cancel();
    auto &orcamento = Mostrar("TnIncDMObraOrcamento");
    Incluir(orcamento, {{"CODIGOOBRA", 1}, {"DATAORCAMENTO", Em(1, 1)}});
    for (const int valor : {600, 50})
        Incluir(*orcamento.GetDetalhes(0), {{"CODIGOFASE", 2}, {"CODIGOINSUMO", 1}, {"VALORTOTAL", valor}});
    // Deletes the current row, the 50 that was added last. The budget that the later figures are
    // measured against is therefore 600, not 650.
    orcamento.GetDetalhes(0)->nClientDataSet.Delete();
    const auto gerar = ExigirDMNovo<TnDMPowerParam>("TnIncDPGerarEstrutEmpreendimento");
    gerar->Param("pCodigoEmpreend") = 1;
    Venda(1, {{2, 1000}});
    // Property 3 gets a status of its own before the structure is generated, and property 2 is in
    // a sale. Afterwards 6 still stands for the former, 3 for the latter, and the other four have
    // 0.
    Executar("insert into IMOVELSTATUS values (1, 3, 1, current_timestamp, 6)");
    gerar->Executar();
    EXPECT_EQ(Linhas("select STATUSESTRUTURA from IMOVELSTATUS order by CODIGOIMOVEL"), "0|3|6|0|0|0");
    // Six units of 50 make 300, and 50 / 300 is rounded to 0.1667. The sixth gets what is left, 1
    // - 5 * 0.1667 = 0.1665, so that the coefficients add up to exactly 1.
    EXPECT_EQ(
        Linhas(
            "select CLASSIFESTRUTURA, TOTALMQUADRADO, COEFICIENTEMQUADRADO from EMPREENDIMENTOESTRUTURA where CODIGOESTRUTURA in (1, 4, 7) order by 1"),
        "1 300 -|1.003 50 0.1667|1.006 50 0.1665");
    auto &estrutura = Mostrar("TnIncDMEmpreendimentoEstrutura");
    ASSERT_TRUE(estrutura.BuscarRegistro({1, 1, 4}));
    estrutura.nClientDataSet.Edit();
    // SetText goes through the field's mask as typing does, so 1033 becomes 1.033. Posting the
    // unit also renews the description of property 3, which stands there.
    estrutura.Campo("CLASSIFESTRUTURA").SetText("1033");
    estrutura.nClientDataSet.Post();
    EXPECT_TRUE(Linhas("select DESCRESTRUTURA from IMOVEL where CODIGOIMOVEL = 3").starts_with("1.033 "));

    auto &nota = Mostrar("TnIncDMNotaEntrada");
    // The total is 30 * 10 for the item plus 20 of freight, 320. The two instalments of 160 below
    // have to add up to the same.
    Incluir(nota,
            {{"CODIGOPESSOAFIN", 7},
             {"NUMERONOTA", 501},
             {"DATAEMISSAONOTA", Em(9, 1)},
             {"DATAENTRADANOTA", Em(10, 1)},
             {"CODIGOCONTA", Obra},
             {"VALORFRETE", 20},
             {"VALORTOTALNOTA", 320}});
    Incluir(*nota.GetDetalhes(0), {{"CODIGOINSUMO", 1}, {"QUANTIDADE", 30}, {"VALORUNITARIO", 10}});
    // Nobody typed the unit of measure: it came along with the material.
    EXPECT_FALSE(nota.GetDetalhes(0)->Campo("CODIGOUNIDADEMEDIDA").IsNull());
    for (const int mes : {2, 3})
        Incluir(*nota.GetDetalhes(1), {{"DATAVENCIMENTOPARC", Em(10, mes)}, {"VALORPARC", 160}});
    // The number and supplier are those of the first invoice, but that one has no series and this
    // one has "1". It may be another invoice, so a question is asked, and "Não" turns it into a
    // refusal.
    respostas->Fila = {"Não"};
    EXPECT_EQ(Recusa([&] {
                  Incluir(nota,
                          {{"CODIGOPESSOAFIN", 7},
                           {"NUMERONOTA", 501},
                           {"DATAEMISSAONOTA", Em(9, 1)},
                           {"DATAENTRADANOTA", Em(10, 1)},
                           {"CODIGOCONTA", Obra},
                           {"SERIENOTA", "1"},
                           {"VALORTOTALNOTA", 320}});
              }),
              "Esta nota do fornecedor já foi lançada, com o código 1.");
    nota.nClientDataSet.Cancel();
    Dito();
    // Spoils one side of a sum at a time. First the total is 5000 against items of 320; then both
    // instalments are 5 and make 10. The total is put back at the end of a round, as otherwise the
    // second round would stop at the first check again.
    for (const auto &[mudanca, recusa] :
         {std::pair{"NOTAENTRADA set VALORTOTALNOTA = 5000", "Os itens, com frete, impostos e descontos, somam 320,00"},
          {"NOTAENTRADAPARCELA set VALORPARC = 5", "As parcelas somam 10,00"}}) {
        Executar(QString("update ") + mudanca);
        Rodar("TnIncDPLancarEstoque", {{"pCodigoNotaEnt", 1}, {"pCodigoEstoque", 1}});
        EXPECT_TRUE(Dito().starts_with(recusa)) << recusa;
        Executar("update NOTAENTRADA set VALORTOTALNOTA = 320");
    }
    Executar("update NOTAENTRADAPARCELA set VALORPARC = 160");
    auto &lancar = Mostrar<TnDMPowerParamTab>("TnIncDPLancarEstoque");
    Teclar("1\n1\n");
    Tecla(Qt::Key_F9);
    // The cost is 320 and not 300, because the item bears the freight.
    EXPECT_EQ(Grade(lancar, "QUANTIDADE CUSTO CODIGOESTOQUE"), "30 320 1") << Dito();
    // Changing the stock parameter after a row was edited raises a question, and "Não" leaves the
    // row on stock 1. The second round empties the phase again, so the posting below goes to no
    // phase.
    for (const Variant &fase : {Variant(1), Variant()}) {
        TnEdicao edicao(lancar.nClientDataSet);
        lancar.nClientDataSet["CODIGOFASE"] = fase;
        edicao.Post();
        respostas->Fila = {"Não"};
        lancar.Param("pCodigoEstoque") = 2;
        EXPECT_EQ(Grade(lancar, "CODIGOESTOQUE CODIGOFASE"), "1 " + std::to_string(fase.AsInteger()))
            << "what was typed stays with its stock";
    }
    Dito();
    // A second connection stands for a colleague who changes the item between listing and storing.
    // Once the quantity is 30 again, F4 works with the same grid: what counts is whether the
    // values still match those listed, not whether somebody wrote.
    TnDMConexao colega;
    colega.Conectar(nDMConexao.Config());
    colega.ExecutarSQLDireto("update NOTAENTRADAITEM set QUANTIDADE = 29");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "A nota foi alterada por outra pessoa. Execute de novo.");
    colega.ExecutarSQLDireto("update NOTAENTRADAITEM set QUANTIDADE = 30");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Itens lançados: 1.");
    // The 320 lie in six rows, one for each unit, and still add up exactly in spite of the rounded
    // coefficients.
    EXPECT_EQ(Linhas("select sum(VALORRATEIO), count(*), (select count(*) from NOTAENTRADACTB) from RATEIO"), "320 6 1");

    // Unlike the fixture's Mover it leaves the stock open and takes the destination as an option,
    // since write-offs and reversals have none.
    const auto mover = [&](int operacao, const TnValores &celulas, const Variant &destino = {}) {
        return Gravar(
            Rodar("TnIncDPMovimentarEstoque", {{"pOperacao", operacao}, {"pData", Em(15, 1)}, {"pCodigoEstoqueDestino", destino}}),
            celulas);
    };
    EXPECT_EQ(mover(2, {{"QUANTIDADE", 31}}), "Item 1 da nota 1: a quantidade deve ser maior que zero e caber no saldo.");
    EXPECT_EQ(mover(2, {{"QUANTIDADE", 10}, {"CODIGOFASE", 2}}), "Posições movimentadas: 1.");
    // A bag costs 320 / 30 = 10.6667 with its freight, so 10 bags bring 106.67 to the phase. The
    // reversal of 4 below leaves 6 bags, which is 64.
    EXPECT_EQ(Aplicado(), "Cimento 600 100 106.67|Total 600 100 106.67");
    mover(-3, {{"QUANTIDADE", 4}});
    EXPECT_EQ(Aplicado(), "Cimento 600 100 64|Total 600 100 64");
    mover(1, {{"QUANTIDADE", 7}}, 2);
    // 30 came in, 10 were used, 4 came back and 7 were moved: 17 remain in the first stock and 7
    // are in the second.
    EXPECT_EQ(Ver("TnIncDPPosicaoEstoque", {{"pData", Em(31, 1)}}, "DESCRESTOQUE;SALDO"), "Canteiro 17|Depósito 7");
    const TnValores janeiro{{"pDataInicial", Em(11, 1)}, {"pDataFinal", Em(31, 1)}};
    // The period begins the day after the entry, so the first stock opens with 30 and goes on to
    // 20, 24 and 17. The second opens with 0 and ends with 7.
    EXPECT_EQ(Ver("TnIncDPMovimentacaoEstoque", janeiro, "SALDO"), "30|20|24|17|0|7");
    // Unit 1 bears 320 * 0.1667 = 53.34 of the cost, and by the same coefficient 600 * 0.1667 =
    // 100.02 of the budget.
    EXPECT_TRUE(Ver("TnIncDPBalanceteCustos", janeiro, "CLASSIFICACAO;SALDO").starts_with("1 Aurora 320|1.001 Imóvel 1 53.34"));
    EXPECT_TRUE(Ver("TnIncDPCustoOrcadoObraPorImovel", {}, "CODIGO;ORCADO").starts_with("1 100.02|2"));

    const TnValores pagamento{{"pData", Em(10, 2)}, {"pCodigoConta", Caixa}};
    // The instalment has 160 open, so 161 is more than can be paid.
    EXPECT_EQ(Gravar(Rodar("TnIncDPPagarParcelas", pagamento), {{"VALORBAIXA", 161}}),
              "Confira o valor e o desconto da parcela 1 da nota 501.");
    auto &pagar = Rodar("TnIncDPPagarParcelas", pagamento);
    // The grid was filled before this change. Storing compares the row with the database again and
    // refuses, both when the open balance differs and when the invoice has moved to another
    // account.
    Executar("update NOTAENTRADAPARCELA set SALDOPAGAR = 1");
    EXPECT_EQ(Gravar(pagar), "A nota 501 foi alterada depois de listada. Execute de novo.");
    Executar("update NOTAENTRADAPARCELA set SALDOPAGAR = 160");
    Executar("update NOTAENTRADA set CODIGOCONTA = 11 where CODIGOCONTA = 41");
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "A nota 501 foi alterada depois de listada. Execute de novo.") << "it would be booked on the former account";
    Executar("update NOTAENTRADA set CODIGOCONTA = 41 where CODIGOCONTA = 11");
    // F6 brings in the second instalment too, where until now only the first was marked. Two
    // entries of 160 then stand against a single one of -320 in the cash account.
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Integração com o financeiro gerada com sucesso. Transação Nº 1");
    EXPECT_EQ(Caixas(), "1 41 160|1 41 160|1 11 -320");
    auto &lancada = Mostrar("TnIncDMNotaEntrada");
    auto &parcelas = lancada.GetDetalhes(1)->nClientDataSet;
    EXPECT_EQ(Recusa([&] { lancada.GetDetalhes(0)->nClientDataSet.Delete(); }), "Cancele o lançamento da nota para alterar os seus itens.");
    // After the posting the items are locked, but an instalment's due date may still change. That
    // edit must not open the paid balance again, so the sum stays 0.
    parcelas.Edit();
    parcelas["DATAVENCIMENTOPARC"] = Em(11, 2);
    parcelas.Post();
    EXPECT_EQ(Valor("select sum(SALDOPAGAR) from NOTAENTRADAPARCELA"), 0);

    // Running the process merely lists the posting, so leaving at that point asks nothing. F4 is
    // what cancels it.
    const auto cancelarNota = [&] {
        auto &cancelamento = Rodar("TnIncDPCancelarEstoque", {{"pCodigoNotaEnt", 1}});
        EXPECT_EQ(cancelamento.PerguntaAoSair(), "") << "looking isn't cancelling";
        Tecla(Qt::Key_F4);
        return Dito();
    };
    EXPECT_EQ(cancelarNota(), "Cancele os pagamentos da nota de entrada para prosseguir.");
    // Gravar marks the first row, so a round cancels one payment: after the first, 160 against
    // -160 is left, and after the second nothing.
    for (const char *resto : {"1 41 160|1 11 -160", ""}) {
        Gravar(Rodar("TnIncDPCancelarPagamentos", {{"pDataInicial", Em(1, 2)}}));
        EXPECT_EQ(Caixas(), resto);
    }
    EXPECT_EQ(cancelarNota(), "Lançamento da nota cancelado.");
    for (const char *tabela : {"ESTOQUEMOVIMENTO", "RATEIO", "OBRAFASERATEIO", "NOTAENTRADAPARCELA", "FPRLCTOCTB"})
        EXPECT_EQ(PegarQtdRegistro(tabela), 0) << tabela;

    // The same invoice can be posted anew. This time it goes straight to structure 3 and to a
    // phase, so that structure alone bears the 320, and writing the material off to a phase later
    // would count it twice.
    Rodar("TnIncDPLancarEstoque",
          {{"pCodigoNotaEnt", 1}, {"pCodigoEstoque", 1}, {"pCodigoEstrutura", 3}, {"pCodigoObra", 1}, {"pCodigoFase", 1}});
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Itens lançados: 1.");
    EXPECT_EQ(Linhas("select CODIGOESTRUTURA, VALORRATEIO from RATEIO"), "3 320");
    EXPECT_EQ(mover(2, {{"CODIGOFASE", 2}}), "Item 1 da nota 1: já foi aplicado a uma fase na entrada, e contaria duas vezes.");
    EXPECT_EQ(Aplicado(), "Cimento 600 100 320|Total 600 100 320");
}

// Reversals have to follow the shares that were booked at the time of use, not those the phases
// and units have when the reversal is made.
TEST_F(Canteiro, AReversalGivesEachPhaseBackWhatWentToIt)
{
    Cadastros();
    Estrutura();
    Comprar(30);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Itens lançados: 1.");
    // An empty initializer gives phase 0, which is handed over as an empty cell: 2 bags are used
    // without a phase.
    for (const auto &[quantidade, fase] : {std::pair{10, 2}, {5, 5}, {2, {}}})
        Gravar(Mover(2), {{"QUANTIDADE", quantidade}, {"CODIGOFASE", fase > 0 ? Variant(fase) : Variant()}});
    // Phase 2 passes its 10 * 10 = 100 on to phases 3 and 4 in halves, while phase 5 keeps its own
    // 5 * 10 = 50.
    EXPECT_EQ(Fases(), "3 50|4 50|5 50");
    // The 17 are what can come back, 10 + 5 + 2. The grid proposes the 5 of phase 5 first, later
    // the 10 of phase 2 and last the 2 without a phase.
    EXPECT_EQ(Grade(Mover(-3), "SALDO QUANTIDADE CODIGOFASE"), "17 5 5");
    // Four ways to ask for too much: 6 where phase 5 got 5, 11 where phase 2 got 10, 1 from phase
    // 3, which had its share through phase 2 and no write-off of its own, and 3 where 2 went to no
    // phase.
    for (const auto &[quantidade, fase] : {std::pair{6, 5}, {11, 2}, {1, 3}, {3, 0}})
        EXPECT_TRUE(Gravar(Mover(-3), {{"QUANTIDADE", quantidade}, {"CODIGOFASE", fase}})
                        .starts_with("Item 1 da nota 1: o estorno deve caber no que foi baixado para a fase (10 na fase 2"))
            << fase;
    // Changes the shares between use and reversal. With the new 30 and 70 percent, taking 100 back
    // would leave 20 in phase 3 and -20 in phase 4 instead of nothing.
    Executar("update OBRAFASE set PERCENTPARTICIPACAO = iif(CODIGOFASE = 3, 30, 70) where CODIGOFASE in (3, 4)");
    Executar("update EMPREENDIMENTOESTRUTURA set COEFICIENTEMQUADRADO = iif(CODIGOESTRUTURA = 11, 0.5, 0.1) where TIPOESTRUTURA = 2");
    EXPECT_EQ(Gravar(Mover(-3)), "Posições movimentadas: 1.");
    EXPECT_EQ(Fases(), "3 50|4 50");
    EXPECT_EQ(Gravar(Mover(-3)), "Posições movimentadas: 1.");
    EXPECT_EQ(Fases(), "");
    EXPECT_EQ(Grade(Mover(-3), "QUANTIDADE CODIGOFASE"), "2 0");
    EXPECT_EQ(Gravar(Mover(-3)), "Posições movimentadas: 1.");
    // The sign of the movement type lets a use and its reversal cancel each other within a unit.
    // The margin of 0.1 allows for cents lost when shares are rounded.
    EXPECT_EQ(Linhas("select CODIGOESTRUTURA, sum(sign(TIPOMVTOESTOQUE) * VALORRATEIO) from RATEIO group by 1 "
                     "having abs(sum(sign(TIPOMVTOESTOQUE) * VALORRATEIO)) > 0.1"),
              "")
        << "but for cents, each unit has back what it bore, whatever its area is now";
}

// A service can be written off, but not to a phase: the same movement is refused with phase 2 and
// accepted without one.
TEST_F(Canteiro, AServiceGoesToNoPhase)
{
    Cadastros();
    Estrutura();
    Comprar(3, {}, Pintura);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Itens lançados: 1.");
    EXPECT_TRUE(Gravar(Mover(2), {{"CODIGOFASE", 2}}).starts_with("Item 1: só materiais"));
    EXPECT_EQ(Gravar(Mover(2)), "Posições movimentadas: 1.");
}

TEST_F(Canteiro, WhatIsKeptOfAnItemGoesToAPhaseLaterAndStaysWithItsTower)
{
    Cadastros();
    Estrutura(0.1667);
    auto &lancar = Comprar(30, {{"pCodigoEstrutura", 10}, {"pCodigoObra", 1}, {"pCodigoFase", 3}});
    lancar.nClientDataSet.Edit();
    // The row is lowered to 10 of 30, and F7 puts the remaining 20 into a row of their own. That
    // row goes to stock 2 without a phase, so one item is posted in two parts with different
    // fates.
    lancar.nClientDataSet["QUANTIDADE"] = 10;
    lancar.nClientDataSet.Post();
    Tecla(Qt::Key_F7);
    lancar.nClientDataSet.Edit();
    lancar.nClientDataSet["CODIGOESTOQUE"] = 2;
    lancar.nClientDataSet["CODIGOFASE"].Clear();
    lancar.nClientDataSet.Post();
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Itens lançados: 2.");
    // The part in stock 1 was given to phase 3 on entry and can't go to a phase again. The part in
    // stock 2 still can, and 5 * 10 = 50 reach phase 5.
    EXPECT_EQ(Gravar(Mover(2, 1), {{"QUANTIDADE", 1}, {"CODIGOFASE", 5}}),
              "Item 1 da nota 1: já foi aplicado a uma fase na entrada, e contaria duas vezes.");
    EXPECT_EQ(Gravar(Mover(2, 2), {{"QUANTIDADE", 5}, {"CODIGOFASE", 5}}), "Posições movimentadas: 1.");
    EXPECT_EQ(Fases(), "3 100|5 50");

    // Sums what each unit bears from movement types -1 to 1, with the positive type counted as
    // leaving. Uses and their reversals stay out, so just entries and transfers can change the
    // result.
    const auto torres = [] {
        return Linhas("select CODIGOESTRUTURA, sum(iif(TIPOMVTOESTOQUE > 0, -VALORRATEIO, VALORRATEIO)) from RATEIO "
                      "where TIPOMVTOESTOQUE between -1 and 1 group by 1");
    };
    const std::string antes = torres();
    // Stock 2 has 20 - 5 = 15 left, enough for the 9 that go to stock 1 and come back. Both stocks
    // belong to one development, so the cost has to stay with the units of the tower.
    for (const int estoque : {2, 1}) {
        EXPECT_EQ(Gravar(Mover(1, estoque), {{"QUANTIDADE", 9}}), "Posições movimentadas: 1.");
        EXPECT_EQ(torres(), antes);
    }

    // To another development, by mistake, and back.
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (1, 2)");
    Executar("insert into ESTOQUE values (1, 3, 'Outro', 2)");
    for (const auto &[de, para] : {std::pair{2, 3}, {3, 2}}) {
        // Before the first transfer the shares are as they were; before the second they must
        // differ, since 6 bags now lie with development 2. The check after the loop proves that
        // the way back restores them.
        EXPECT_EQ(torres() == antes, de == 2);
        // Mover can't be used here, as its destination is 3 - estoque and stock 3 would give 0.
        auto &mover = Rodar("TnIncDPMovimentarEstoque",
                            {{"pOperacao", 1}, {"pData", Em(15, 1)}, {"pCodigoEstoque", de}, {"pCodigoEstoqueDestino", para}});
        EXPECT_EQ(Gravar(mover, {{"QUANTIDADE", 6}}), "Posições movimentadas: 1.");
    }
    EXPECT_EQ(torres(), antes);
}

TEST_F(Canteiro, AnInvoiceIsKnownAgainByItsSeriesAndKeptWhileItIsPosted)
{
    Cadastros();
    auto &notas = Mostrar("TnIncDMNotaEntrada");
    // Tries to add an invoice of supplier 7 and returns the refusal, or an empty text if it was
    // stored. The cancel clears a rejected row, so the next attempt starts afresh.
    const auto lancar = [&](int numero, const Variant &serie, const Variant &especie) {
        const std::string recusa = Recusa([&] {
            Incluir(notas,
                    {{"CODIGOPESSOAFIN", 7},
                     {"NUMERONOTA", numero},
                     {"SERIENOTA", serie},
                     {"ESPECIENOTA", especie},
                     {"DATAEMISSAONOTA", Em(9, 1)},
                     {"DATAENTRADANOTA", Em(10, 1)},
                     {"CODIGOCONTA", Obra},
                     {"VALORTOTALNOTA", 10}});
        });
        notas.nClientDataSet.Cancel();
        return recusa;
    };
    const std::string recusa = "Esta nota do fornecedor já foi lançada, com o código 1.";
    EXPECT_EQ(lancar(12, "1", {}), "");
    EXPECT_EQ(lancar(12, "1", {}), recusa);
    // "001" and "1" count as the same series, so this is refused outright, without a question.
    EXPECT_EQ(lancar(12, "001", {}), recusa);
    EXPECT_EQ(Dito(), "") << "it is the same one";
    // Without a series it can't be told whether the invoice is the same, so the person decides:
    // the first attempt is refused, the second stored as invoice 2.
    respostas->Fila = {"Não", "Sim"};
    EXPECT_EQ(lancar(12, {}, "NFS-e"), recusa);
    EXPECT_EQ(lancar(12, {}, "NFS-e"), "");
    Dito();
    notas.nClientDataSet.Edit();
    notas.Campo("VALORTOTALNOTA") = 11;
    notas.nClientDataSet.Post();
    EXPECT_EQ(Dito(), "") << "who has said so isn't asked again";
    // This one differs from invoice 1 in its series and from invoice 2 in its kind, and is stored
    // as the third.
    EXPECT_EQ(lancar(12, "2", "NF-e"), "");

    Executar("update NOTAENTRADA set STATUSNOTA = 1 where CODIGONOTAENT = 1"); // a service leaves nothing in stock
    ASSERT_TRUE(notas.BuscarRegistro({1, 1}));
    EXPECT_EQ(Recusa([&] { notas.nClientDataSet.Delete(); }), "Cancele o lançamento da nota para excluí-la.");
    notas.nClientDataSet.Edit();
    notas.Campo("VALORTOTALNOTA") = 9;
    EXPECT_EQ(Recusa([&] { notas.nClientDataSet.Post(); }), "Cancele o lançamento da nota para alterar os seus valores.");
    // The refused post leaves the record in edit mode. Putting 10 back in the same edit makes the
    // values equal to the stored ones again, and the access key may then change although the
    // invoice is posted.
    notas.Campo("VALORTOTALNOTA") = 10;
    notas.Campo("CHAVEACESSO") = "1";
    EXPECT_EQ(Recusa([&] { notas.nClientDataSet.Post(); }), "");

    auto &lote = Mostrar<TnDMPowerParamTab>("TnIncDPGerarNotas");
    const auto emLote = [&](int numero, const Variant &serie, bool substituir) {
        lote.Param("pDataEntrada") = Em(10, 1);
        lote.Param("pCodigoConta") = Obra;
        lote.Param("pSubstituir") = substituir;
        // Empties the grid, so that a row refused in the round before isn't stored along with the
        // next one.
        lote.actCancelarExecute();
        lote.nClientDataSet.Append();
        for (const auto &[coluna, valor] : TnValores{{"CODIGOPESSOAFIN", 7},
                                                     {"NUMERONOTA", numero},
                                                     {"SERIENOTA", serie},
                                                     {"DATAEMISSAONOTA", Em(9, 1)},
                                                     {"CODIGOINSUMO", Cimento},
                                                     {"QUANTIDADE", 1},
                                                     {"VALORUNITARIO", 10},
                                                     {"DATAVENCIMENTOPARC", Em(10, 2)}})
            lote.nClientDataSet[coluna] = valor;
        lote.nClientDataSet.Post();
        Tecla(Qt::Key_S, Qt::ControlModifier); // in the date F4 opens the calendar
        return Dito();
    };
    // Replacing would mean deleting the old invoice, and number 12 with series 1 is marked as
    // posted.
    EXPECT_EQ(emLote(12, "1", true), "Cancele o lançamento da nota 12 para substituí-la.");
    EXPECT_EQ(emLote(13, "1", false), "Notas gravadas: 1. Lance-as agora no estoque.");
    respostas->Fila = {"Não", "Sim"};
    // The code is 4 because three invoices came from the register before. The question about the
    // missing series is part of what was said, so the text is compared at its end.
    EXPECT_TRUE(emLote(13, {}, false).ends_with("|A nota 13 do fornecedor 7 já foi lançada, com o código 4."));
    EXPECT_TRUE(emLote(13, {}, false).ends_with("Notas gravadas: 1. Lance-as agora no estoque."));
}

// The movement types fall into two groups, and checking one of a group disables the other group in
// the list.
TEST_F(Canteiro, WriteOffsAndEntriesAreNeverCheckedTogether)
{
    auto &balancete = Mostrar<TnDMPowerParam>("TnIncDPBalanceteCustos");
    QListWidget &tipos = *form->findChildren<QListWidget *>().back();
    // One digit for each item, 1 if it can be checked: "1100100" leaves items 0, 1 and 4 open.
    const auto ligados = [&] {
        std::string texto;
        for (int i = 0; i < tipos.count(); ++i)
            texto += tipos.item(i)->flags() & Qt::ItemIsEnabled ? '1' : '0';
        return texto;
    };
    EXPECT_EQ(ligados(), "1100100");
    // With nothing checked no group is chosen yet, and every item is open. Checking item 5 then
    // gives "0011011", the exact opposite of the first state.
    balancete.Param("pTipoMvtoEstoqueCL") = Variant();
    EXPECT_EQ(ligados(), "1111111");
    tipos.setFocus();
    tipos.setCurrentRow(5);
    Tecla(Qt::Key_Space);
    EXPECT_EQ(tipos.item(5)->text().toStdString(), "Baixa Uso (+)");
    EXPECT_EQ(ligados(), "0011011");
    // The rule also holds for a value set by code: 2 doesn't go with 0 and 1 and is dropped from
    // the list.
    balancete.Param("pTipoMvtoEstoqueCL") = "0;2;1";
    EXPECT_EQ(balancete.Param("pTipoMvtoEstoqueCL").AsString().toStdString(), "0;1");
}

TEST_F(Canteiro, ABudgetOpensItsReports)
{
    Cadastros();
    Estrutura(0.1);
    // With 2 the costs go by the useful area, which is why the report has to carry the label of
    // that area.
    Executar("update EMPREENDIMENTO set FORMARATEIO = 2");
    Executar("insert into OBRAORCAMENTO values (1, 1, '2025-01-01', 486, null)");
    Executar("insert into OBRAORCAMENTOINSUMO values (1, 1, '2025-01-01', 1, 486, 100, 5, 1)");
    // Takes the place of the person at modal windows: it runs the report that would be shown and
    // notes a piece of its result. Creating it is enough, as nothing hands it over explicitly.
    struct Leitor : TnRespostas {
        bool ShowModal(TnDM &modulo) override
        {
            auto &processo = dynamic_cast<TnDMPowerParamGrid &>(modulo);
            processo.Executar();
            const TField *area = processo.Dados().FindField("pMetragemTotal");
            // A report with an area parameter adds its label and the cost per area, another one
            // the first four characters of the budget, which is "48.6" or "486|".
            Visto += (area ? area->DisplayLabel.toStdString() + Linhas(processo.nClientDataSet, "PORAREA")
                           : Linhas(processo.nClientDataSet, "ORCADO").substr(0, 4))
                + ' ';
            return true;
        }
        std::string Visto;
    } leitor;
    nIncSFuncoes_U::ExibirCustoOrcadoPorImovel(1, 0, Em(1, 1));
    Mostrar("TnIncDMObraOrcamento");
    Tecla(Qt::Key_F6);
    Tecla(Qt::Key_F6, Qt::ControlModifier);
    Tecla(Qt::Key_F8);
    // 486 over six units of 40.5 useful m², 243 in all, is 2 per m². A unit with the coefficient
    // 0.1 has 48.6 of the budget.
    EXPECT_EQ(leitor.Visto, "Total M² Útil2|2 48.6 486| ");
}

TEST_F(Canteiro, AMonthIsComputedAgainInThePlaceOfItsOldRows)
{
    EnderecoDoEscritorio();
    Venda(1, {{1, 1000}});
    Receber(1, Em(10, 1), 50);
    Receber(1, Em(10, 2), 100);
    // February is computed twice on purpose. If the second run added rows instead of replacing
    // them, the last query of this test would find 100 twice.
    for (const int mes : {1, 2, 2})
        EXPECT_EQ(Ver("TnIncDPApurarEFDContribuicoes", {{"pCompetencia", Em(1, mes)}}, "REG;RECEBIDO"), mes == 1 ? "F200 50" : "F200 100");
    // Without the address the run fails, and the rows of the month it was going to replace must
    // still be there afterwards.
    Executar("delete from PESSOAENDERECO");
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(Dito().ends_with("|Empresa 1 não tem endereço padrão."));
    EXPECT_EQ(Linhas("select VALORRECEBIDOCOMPETENCIA from VENDAEFDF200 order by 1"), "50|100");
}

// Rates are sought for receipts (debit) and for costs (credit), so the test provides one of each:
// a receipt of 50 and a cost of 100 on a development that takes credits.
TEST_F(Canteiro, RatesThatAMonthLacksAreNamed)
{
    Cadastros();
    EnderecoDoEscritorio();
    Estrutura();
    Executar("update EMPREENDIMENTO set APROPRIACREDITOEFD = 1");
    Executar("insert into RATEIO values (1, 1, 11, 1, ?, 100, 0, 11, null, 1, 2, 10, ?)", {Em(9, 1), Cimento});
    Venda(1, {{1, 1000}});
    Receber(1, Em(10, 1), 50);
    constexpr int Debito = 0, Credito = 1;
    // The cases build on one another. Nothing has a credit rate until the fifth, and the debit
    // rate of the fourth stays valid for the last two. A rate counts as missing if it starts on
    // day 2, after the month has begun, or if one of its two parts is 0, except under code 6,
    // where zero is right.
    static const struct {
        int Tipo, Dia, Cst;
        double Pis, Cofins;
        const char *Faltam;
    } Casos[] = {{Debito, 1, 1, 0.65, 0, "débito crédito"}, {Debito, 1, 6, 0, 0, "crédito"}, // the rate is zero
                 {Debito, 2, 1, 0.65, 3, "débito crédito"}, {Debito, 1, 1, 0.65, 3, "crédito"},
                 {Credito, 1, 50, 1.65, 0, "crédito"},      {Credito, 1, 50, 1.65, 7.6, ""}};
    for (const auto &caso : Casos) {
        // Deletes the rows of the case's own type alone, so the credit cases keep the debit rate
        // that was found complete.
        Executar("delete from IMOVELPISCOFINS where TIPOCTSPISCOFINS = ?", {caso.Tipo});
        Executar("insert into IMOVELPISCOFINS values (1, 1, ?, ?, ?, ?, ?)", {caso.Tipo, Em(caso.Dia, 1), caso.Cst, caso.Pis, caso.Cofins});
        Ver("TnIncDPApurarEFDContribuicoes", {{"pCompetencia", Em(1, 1)}}, "REG");
        const QString dito = QString::fromStdString(Dito());
        QStringList faltam;
        for (const char *operacao : {"débito", "crédito"})
            if (dito.contains(QString("faltam as alíquotas de %1 em vigor em 01/01/2025, no cadastro, dos imóveis 1.").arg(operacao)))
                faltam << operacao;
        EXPECT_EQ(faltam.join(' ').toStdString(), caso.Faltam) << dito.toStdString();
    }
}

TEST_F(Canteiro, ADevelopmentUnderRetWithoutARateIsNamed)
{
    EnderecoDoEscritorio();
    Executar("update EMPREENDIMENTO set ADESAORET = '1', DATAADESAO = '2025-01-01'");
    Executar("update or insert into CONFIGRET (CHAVE, CODIGORECEITARET, ALIQRET) values ('1', '4095', null)");
    Venda(1, {{1, 1000}});
    Receber(1, Em(10, 1), 250);
    // The receipt itself has no rate now, so whether one is found depends on CONFIGRET, which the
    // loop sets to 0 and then to 4.
    Executar("update VENDAPARCELARECEBERBAIXA set ALIQRET = 0");
    for (const auto &[aliquota, nomeado] : {std::pair{0, true}, {4, false}}) {
        Executar("update CONFIGRET set ALIQRET = ?", {aliquota});
        // The receipt of 250 is in the result both times. A rate of zero doesn't drop the row, it
        // is merely named in a message.
        EXPECT_EQ(Ver("TnIncDPApurarEFDContribuicoes", {{"pCompetencia", Em(1, 1)}}, "REG;RECEBIDO"), "1800 250");
        EXPECT_EQ(Dito().find("O RET ficou zerado") != std::string::npos, nomeado);
    }
}

TEST_F(Canteiro, AUnitPassesItsPlaceAndItsAreasOnToItsProperty)
{
    Estrutura();
    // Sets up three cases: property 2 is free but has areas, 7 is free and has none, and 8 belongs
    // to development 2. Property 1 keeps its place in the structure.
    Executar("update EMPREENDIMENTOESTRUTURA set CODIGOIMOVEL = null where CODIGOIMOVEL = 2");
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (1, 2)");
    CriarImovel(1, 7, 0);
    CriarImovel(1, 8, 0);
    Executar("update IMOVEL set CODIGOEMPREEND = iif(CODIGOIMOVEL = 8, 2, null) where CODIGOIMOVEL in (2, 7, 8)");
    const auto imovel = [](int codigo) {
        return Linhas(QString("select I.CODIGOEMPREEND, I.DESCRESTRUTURA, A.TOTALMQUADRADO, A.TOTALMUTIL from IMOVEL I "
                              "left join IMOVELAREA A on A.CODIGOIMOVEL = I.CODIGOIMOVEL where I.CODIGOIMOVEL = %1")
                          .arg(codigo));
    };
    auto &estrutura = Mostrar("TnIncDMEmpreendimentoEstrutura");
    const auto unidade = [&](int codigo, TnValores outros = {}) {
        // The fixed cells go before the caller's. Choosing the property fills in its areas, so an
        // area that is to count as typed has to come after CODIGOIMOVEL.
        outros.insert(outros.begin(),
                      {{"CODIGOEMPREEND", 1},
                       {"CLASSIFESTRUTURA", QString("1.3.%1").arg(codigo)},
                       {"DESCRESTRUTURA", "Apto"},
                       {"TIPOESTRUTURA", 2},
                       {"CODIGOIMOVEL", codigo}});
        const std::string recusa = Recusa([&] { Incluir(estrutura, outros); });
        estrutura.nClientDataSet.Cancel();
        return recusa;
    };
    EXPECT_EQ(unidade(2), "");
    EXPECT_EQ(imovel(2), "1 1.3.2 Apto 50 40.5") << "what is known of it stays";
    EXPECT_EQ(unidade(7, {{"TOTALMQUADRADO", 80}}), "");
    // The dash is an empty useful area: the total of 80 was passed on, and nothing was made up for
    // the other. The edit below supplies it, and 70 arrives at the property too.
    EXPECT_EQ(imovel(7), "1 1.3.7 Apto 80 -");
    estrutura.nClientDataSet.Edit();
    estrutura.Campo("TOTALMQUADRADOUTIL") = 70;
    estrutura.nClientDataSet.Post();
    EXPECT_EQ(imovel(7), "1 1.3.7 Apto 80 70");
    EXPECT_EQ(unidade(8), "O imóvel 8 faz parte do empreendimento 2.");
    EXPECT_EQ(unidade(1), "O imóvel 1 já está na estrutura.");
}

TEST_F(Canteiro, AUnitHasTheAreasOfThePropertyThatStandsThere)
{
    Estrutura();
    // An area of 0 means that no area row is created, so property 15 stands for one whose areas
    // aren't known.
    for (const auto &[imovel, area] : {std::pair{13, 300}, {14, 50}, {15, 0}}) {
        CriarImovel(1, imovel, 0);
        if (area > 0)
            Executar("insert into IMOVELAREA values (1, ?, 0, 0, ?, null)", {imovel, area});
    }
    auto &estrutura = Mostrar("TnIncDMEmpreendimentoEstrutura");
    const TnValores unidade{{"CODIGOEMPREEND", 1}, {"CLASSIFESTRUTURA", "1.1.9"}, {"DESCRESTRUTURA", "Apto"}, {"TIPOESTRUTURA", 2}};
    estrutura.nClientDataSet.Append();
    for (const auto &[campo, valor] : unidade)
        estrutura.Campo(campo) = valor;
    // The property is changed several times within one unsaved row, and the area has to follow
    // each time: back to 0 for property 15, and to 300 again for 13.
    for (const auto &[imovel, area] : {std::pair{13, 300}, {14, 50}, {15, 0}, {13, 300}}) {
        estrutura.Campo("CODIGOIMOVEL") = imovel;
        EXPECT_EQ(estrutura.Campo("TOTALMQUADRADO").AsFloat(), area);
    }
    estrutura.nClientDataSet.Post();

    // Changes the saved unit and returns the areas of the properties, a slash, and the property
    // and area of the unit, so one text shows whether both sides agree.
    const auto corrigir = [&](const TnValores &valores) {
        estrutura.nClientDataSet.Edit();
        for (const auto &[campo, valor] : valores)
            estrutura.Campo(campo) = valor;
        estrutura.nClientDataSet.Post();
        return Linhas("select CODIGOIMOVEL, TOTALMQUADRADO from IMOVELAREA where CODIGOIMOVEL > 12 order by 1") + " / "
            + Linhas("select CODIGOIMOVEL, TOTALMQUADRADO from EMPREENDIMENTOESTRUTURA where CLASSIFESTRUTURA = '1.1.9'");
    };
    Dito();
    // Taking property 14 brings its own 50 into the unit. The 300 of property 13 must not be
    // overwritten with it, nor the other way round.
    EXPECT_EQ(corrigir({{"CODIGOIMOVEL", 14}}), "13 300|14 50 / 14 50");
    // Here an area is typed together with the change of property. The typed 310 wins over the
    // known 300 and is written to property 13.
    EXPECT_EQ(corrigir({{"CODIGOIMOVEL", 13}, {"TOTALMQUADRADO", 310}}), "13 310|14 50 / 13 310") << "typed with the other one";
    EXPECT_EQ(Dito(), "");
    respostas->Fila = {"Não"};
    // Property 15 has no areas, so it is asked whether those of 13 should stay. After "Não" they
    // are empty in the unit and in the property.
    EXPECT_EQ(corrigir({{"CODIGOIMOVEL", 15}}), "13 310|14 50|15 - / 15 -");
    EXPECT_EQ(Dito(), "O imóvel 15 não tem áreas cadastradas. Ficar com as desta linha, que eram do imóvel 13?");
}

TEST_F(Canteiro, AnotherDevelopmentsStockLeavesThePlacesOfTheFirst)
{
    Cadastros();
    Estrutura();
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (1, 2)");
    Executar("insert into ESTOQUE values (1, 3, 'Outro', 2)");
    auto &lancar = Mostrar<TnDMPowerParamTab>("TnIncDPLancarEstoque");
    for (const auto &[nome, valor] : TnValores{{"pCodigoEstoque", 1}, {"pCodigoEstrutura", 11}, {"pCodigoObra", 1}, {"pCodigoFase", 5}})
        lancar.Param(nome) = valor;
    TField &obra = lancar.Campo("pCodigoObra");
    // Work 2 empties the phase, which belongs to work 1; going back to work 1 shows phase 5 again.
    for (const auto &[codigo, fase] : {std::pair{2, 0}, {1, 5}}) { // as a person does at the control
        obra = codigo;
        obra.Definicao.OnChange(obra);
        EXPECT_EQ(lancar.Param("pCodigoFase").AsInteger(), fase) << codigo;
    }
    // Stock 2 is in the same development and keeps structure, work and phase. Stock 3 belongs to
    // development 2, where none of the three exists, so they are emptied.
    for (const auto &[estoque, lugares] : {std::pair{2, "11 1 5"}, {3, "0 0 0"}}) {
        lancar.Param("pCodigoEstoque") = estoque;
        EXPECT_EQ(QString("%1 %2 %3")
                      .arg(lancar.Param("pCodigoEstrutura").AsInteger())
                      .arg(lancar.Param("pCodigoObra").AsInteger())
                      .arg(lancar.Param("pCodigoFase").AsInteger()),
                  lugares);
    }
}

TEST_F(Canteiro, AnotherWorkInTheGridLeavesThePhaseOfTheOneBefore)
{
    Cadastros();
    Estrutura();
    const auto conferir = [](TnDMPowerParamTab &processo) {
        // The steps run on one row, each from the state the one before has left. Phase 5 typed
        // without a work survives when its own work 1 is entered, is emptied by work 2, and phase
        // 7 of work 2 is emptied by work 1 in turn.
        for (const auto &[coluna, valor, fase] : {std::tuple{"CODIGOOBRA", 0, 0},
                                                  {"CODIGOFASE", 5, 5}, // typed first
                                                  {"CODIGOOBRA", 1, 5},
                                                  {"CODIGOOBRA", 2, 0},
                                                  {"CODIGOFASE", 7, 7},
                                                  {"CODIGOOBRA", 1, 0}}) {
            processo.nClientDataSet.Edit();
            processo.nClientDataSet[coluna] = valor > 0 ? Variant(valor) : Variant();
            processo.nClientDataSet.Post();
            EXPECT_EQ(processo.nClientDataSet["CODIGOFASE"].AsInteger(), fase) << coluna << ' ' << valor;
        }
    };
    conferir(Comprar(30));
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Itens lançados: 1.");
    // The grid of the movements has to follow the same rule as that of the entries, so the same
    // steps are run on both.
    conferir(Mover(2));
}

TEST_F(Canteiro, AStockAndAWorkKeepTheDevelopmentThatBearsTheirCosts)
{
    Cadastros();
    Estrutura();
    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (1, 2)");
    const auto mudar = [&](const char *classe, int empreendimento) {
        TnDMClientDataSet &cadastro = Mostrar(classe);
        EXPECT_TRUE(cadastro.BuscarRegistro({1, 1}));
        cadastro.nClientDataSet.Edit();
        cadastro.Campo("CODIGOEMPREEND") = empreendimento;
        const std::string recusa = Recusa([&] { cadastro.nClientDataSet.Post(); });
        cadastro.nClientDataSet.Cancel();
        return recusa;
    };
    // Without costs the development may change freely. The second value brings both registers back
    // to 1, which the purchase below needs.
    for (const char *classe : {"TnIncDMEstoque", "TnIncDMObra"})
        for (const int empreendimento : {2, 1})
            EXPECT_EQ(mudar(classe, empreendimento), "");
    Comprar(30, {{"pCodigoObra", 1}, {"pCodigoFase", 5}});
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Itens lançados: 1.");
    // The posting has booked costs on the stock and on the work, so now both refuse to move to
    // development 2.
    for (const char *classe : {"TnIncDMEstoque", "TnIncDMObra"})
        EXPECT_TRUE(mudar(classe, 2).starts_with("Já há custos no empreendimento 1. Crie outr")) << classe;
}

// The invoice is posted while there are no units to bear its cost. Generating the structure
// afterwards must say how many such invoices there are.
TEST_F(Canteiro, InvoicesThatWerePostedBeforeTheStructureAreNamed)
{
    Cadastros();
    Comprar(30);
    Tecla(Qt::Key_F4);
    Dito();
    const auto gerar = ExigirDMNovo<TnDMPowerParam>("TnIncDPGerarEstrutEmpreendimento");
    gerar->Param("pCodigoEmpreend") = 1;
    gerar->Executar();
    EXPECT_TRUE(gerar->Mensagens.Texto().contains("Notas lançadas antes da estrutura: 1."));
}

TEST_F(Canteiro, CoefficientsFollowTheAreasUntilSomebodyTypesThem)
{
    Estrutura();
    auto &estrutura = Mostrar("TnIncDMEmpreendimentoEstrutura");
    // Reads the coefficients from the open dataset and compares them with the database on the way,
    // so a recomputation that reaches just one of them is noticed.
    const auto coeficientes = [&] {
        QStringList vistos;
        estrutura.nClientDataSet.EmTodas([&] {
            if (estrutura.Campo("TIPOESTRUTURA").AsInteger() == 2)
                vistos << NumeroParaTexto(estrutura.Campo("COEFICIENTEMQUADRADO").AsFloat());
        });
        EXPECT_EQ(Linhas("select COEFICIENTEMQUADRADO from EMPREENDIMENTOESTRUTURA where TIPOESTRUTURA = 2 order by CODIGOESTRUTURA"),
                  vistos.join('|').toStdString());
        return vistos.join(' ');
    };
    const auto mudar = [&](int unidade, const char *campo, double valor) {
        ASSERT_TRUE(estrutura.nClientDataSet.Locate("CODIGOESTRUTURA", unidade));
        estrutura.nClientDataSet.Edit();
        estrutura.Campo(campo) = valor;
        estrutura.nClientDataSet.Post();
        // Recomputing touches the other rows as well, and the cursor has to be back on the unit
        // that was edited.
        EXPECT_EQ(estrutura.Campo("CODIGOESTRUTURA").AsInteger(), unidade);
    };
    // The total becomes 150 + 5 * 50 = 400, so this unit has 150 / 400 = 0.375 and the others 50 /
    // 400 = 0.125. With a unit of 100 more it is 500: 0.3, 0.1 and 0.2.
    mudar(11, "TOTALMQUADRADO", 150);
    EXPECT_EQ(coeficientes(), "0.375 0.125 0.125 0.125 0.125 0.125");
    CriarImovel(1, 7, 0);
    Incluir(estrutura,
            {{"CODIGOEMPREEND", 1},
             {"CLASSIFESTRUTURA", "1.2.4"},
             {"DESCRESTRUTURA", "Apto"},
             {"TIPOESTRUTURA", 2},
             {"CODIGOIMOVEL", 7},
             {"TOTALMQUADRADO", 100}});
    EXPECT_EQ(coeficientes(), "0.3 0.1 0.1 0.1 0.1 0.1 0.2");
    estrutura.nClientDataSet.Delete();
    EXPECT_EQ(coeficientes(), "0.375 0.125 0.125 0.125 0.125 0.125");
    // From here on one coefficient is typed, so the coefficients no longer follow: even an area of
    // 500 for the next unit changes none of them.
    mudar(12, "COEFICIENTEMQUADRADO", 0.2);
    mudar(13, "TOTALMQUADRADO", 500);
    EXPECT_EQ(coeficientes(), "0.375 0.2 0.125 0.125 0.125 0.125");
    // Equal areas would give about 0.1667 throughout. The 0.1672 and 0.1662 differ by just 0.0005,
    // yet have to be taken as typed and left alone, not as rounding.
    Executar(
        "update EMPREENDIMENTOESTRUTURA set TOTALMQUADRADO = 50, COEFICIENTEMQUADRADO = decode(CODIGOESTRUTURA, 11, 0.1672, 12, 0.1662, 0.1667)");
    estrutura.Refresh();
    mudar(13, "TOTALMQUADRADO", 51);
    EXPECT_EQ(coeficientes(), "0.1672 0.1662 0.1667 0.1667 0.1667 0.1667") << "small differences were typed too";
}

TEST_F(Canteiro, CostsGoByTheUsefulAreaWhereTheDevelopmentSaysSo)
{
    Estrutura();
    const auto coeficientes = [] {
        return Linhas("select COEFICIENTEMQUADRADO from EMPREENDIMENTOESTRUTURA where TIPOESTRUTURA = 2 order by CODIGOESTRUTURA");
    };
    // The useful areas are 50 and five times 10, 100 in all, which gives 0.5 and 0.1, while the
    // total areas are left as they were.
    Executar("update EMPREENDIMENTOESTRUTURA set TOTALMQUADRADOUTIL = iif(CODIGOESTRUTURA = 11, 50, 10) where TIPOESTRUTURA = 2");
    auto &empreendimento = Mostrar("TnMobDMEMPREENDIMENTO");
    ASSERT_TRUE(empreendimento.BuscarRegistro({1, 1}));
    const std::string peloTotal = coeficientes();
    for (const auto &[forma, esperados] : {std::pair{2, std::string("0.5|0.1|0.1|0.1|0.1|0.1")}, {1, peloTotal}}) {
        empreendimento.nClientDataSet.Edit();
        empreendimento.Campo("FORMARATEIO") = forma;
        empreendimento.nClientDataSet.Post();
        // Twenty characters cover the first five units of "0.5|0.1|0.1|0.1|0.1|". The last unit,
        // which takes up the rounding, is left out of the comparison.
        EXPECT_EQ(coeficientes().substr(0, 20), esperados.substr(0, 20));
    }

    // While a useful area is missing the total one counts, also for a new unit.
    Executar("update EMPREENDIMENTO set FORMARATEIO = 2");
    // These are the coefficients that the useful areas give, so they pass for computed ones and
    // will follow the areas, which typed ones wouldn't.
    Executar("update EMPREENDIMENTOESTRUTURA set COEFICIENTEMQUADRADO = iif(CODIGOESTRUTURA = 11, 0.5, 0.1) where TIPOESTRUTURA = 2");
    CriarImovel(1, 7, 0);
    auto &estrutura = Mostrar("TnIncDMEmpreendimentoEstrutura");
    Incluir(estrutura,
            {{"CODIGOEMPREEND", 1},
             {"CLASSIFESTRUTURA", "1.2.4"},
             {"DESCRESTRUTURA", "Apto"},
             {"TIPOESTRUTURA", 2},
             {"CODIGOIMOVEL", 7},
             {"TOTALMQUADRADO", 200}});
    // With 100 the useful areas make 50 + 5 * 10 + 100 = 200, hence 0.25, 0.05 and 0.5. When it is
    // emptied again the total areas count for everybody: 6 * 50 + 200 = 500, hence 0.1 and 0.4.
    for (const auto &[util, esperados] :
         {std::pair{Variant(100), "0.25|0.05|0.05|0.05|0.05|0.05|0.5"}, {{}, "0.1|0.1|0.1|0.1|0.1|0.1|0.4"}}) {
        estrutura.nClientDataSet.Edit();
        estrutura.Campo("TOTALMQUADRADOUTIL") = util;
        estrutura.nClientDataSet.Post();
        EXPECT_EQ(coeficientes(), esperados);
    }
}

TEST_F(Canteiro, TheStructureKeepsItsGroupsAndTheAreasOfItsUnits)
{
    Cadastros();
    Estrutura();
    Executar("delete from IMOVELAREA where CODIGOIMOVEL = 1");
    const auto areas = ExigirDMNovo<TnDMClientDataSet>("TnMobDMIMOVELAREA");
    areas->nClientDataSetOpen();
    EXPECT_TRUE(Recusa([&] { Incluir(*areas, {{"CODIGOIMOVEL", 1}, {"TOTALMQUADRADO", 100}}); }).starts_with("Os campos \"Total m²\""));
    // The refused record is still being inserted, so it is completed and posted here rather than
    // added again.
    areas->Campo("TOTALMQUADRADO") = 50;
    areas->Campo("TOTALMUTIL") = 40;
    areas->nClientDataSet.Post();

    auto &estrutura = Mostrar("TnIncDMEmpreendimentoEstrutura");
    ASSERT_TRUE(estrutura.BuscarRegistro({1, 1, 11}));
    // Changed after the record was read, so the dataset still holds the older area. If posting
    // passed the areas on without looking whether they were edited, the 77 would be lost.
    Executar("update IMOVELAREA set TOTALMQUADRADO = 77 where CODIGOIMOVEL = 1");
    estrutura.nClientDataSet.Edit();
    estrutura.Campo("DESCRESTRUTURA") = "Apto 101";
    estrutura.nClientDataSet.Post();
    EXPECT_EQ(Valor("select TOTALMQUADRADO from IMOVELAREA where CODIGOIMOVEL = 1"), 77) << "only the description has changed";
    estrutura.nClientDataSet.Edit();
    estrutura.Campo("CLASSIFESTRUTURA") = "1.1.2";
    EXPECT_EQ(Recusa([&] { estrutura.nClientDataSet.Post(); }), "A classificação 1.1.2 já está na estrutura.");
    estrutura.nClientDataSet.Cancel();
    // Structure 10 is the group 1.1, with units below it. Deleting it or renaming it to 1.9 would
    // leave them without a parent, so both are refused.
    ASSERT_TRUE(estrutura.BuscarRegistro({1, 1, 10}));
    EXPECT_EQ(Recusa([&] { estrutura.nClientDataSet.Delete(); }), "Exclua ou mude antes o que está abaixo de 1.1 na estrutura.");
    estrutura.nClientDataSet.Edit();
    estrutura.Campo("CLASSIFESTRUTURA") = "1.9";
    EXPECT_EQ(Recusa([&] { estrutura.nClientDataSet.Post(); }), "Exclua ou mude antes o que está abaixo de 1.1 na estrutura.");
    estrutura.nClientDataSet.Cancel();

    auto &obras = Mostrar("TnIncDMObra");
    ASSERT_TRUE(obras.BuscarRegistro({1, 1}));
    // The phases of a work follow the same two rules: a classification occurs once, and one with
    // others below it can't be deleted.
    auto &fases = *obras.GetDetalhes(0);
    EXPECT_EQ(Recusa([&] { Incluir(fases, {{"CLASSIFICACAO", "1.2"}, {"DESCRFASE", "Outra"}}); }), "A classificação 1.2 já está na obra.");
    fases.nClientDataSet.Cancel();
    ASSERT_TRUE(fases.nClientDataSet.Locate("CLASSIFICACAO", "1.1"));
    EXPECT_EQ(Recusa([&] { fases.nClientDataSet.Delete(); }), "Exclua ou mude antes o que está abaixo de 1.1 na obra.");
}

TEST_F(Canteiro, InvoicesComeInBulkAndAnItemGoesToSeveralPlaces)
{
    Cadastros();
    Estrutura(0.3333);
    auto &notas = Mostrar<TnDMPowerParamTab>("TnIncDPGerarNotas");
    const auto lancar = [&](std::initializer_list<std::tuple<int, int, int>> itens) {
        notas.Param("pDataEntrada") = Em(10, 1);
        notas.Param("pCodigoConta") = Obra;
        for (const auto &[numero, insumo, quantidade] : itens) {
            notas.nClientDataSet.Append();
            for (const auto &[coluna, valor] : TnValores{{"CODIGOPESSOAFIN", 7},
                                                         {"NUMERONOTA", numero},
                                                         {"DATAEMISSAONOTA", Em(9, 1)},
                                                         {"CODIGOINSUMO", insumo},
                                                         {"QUANTIDADE", quantidade},
                                                         {"VALORUNITARIO", 10},
                                                         {"DATAVENCIMENTOPARC", Em(10, 2)}})
                notas.nClientDataSet[coluna] = valor;
            notas.nClientDataSet.Post();
        }
        Tecla(Qt::Key_S, Qt::ControlModifier); // in the date F4 opens the calendar
        return Dito();
    };
    // Rows are gathered by invoice number even when they aren't next to each other: the first and
    // third make invoice 5 with 300 + 20 = 320, the second makes invoice 6 with 10.
    EXPECT_EQ(lancar({{5, Cimento, 30}, {6, Areia, 1}, {5, Areia, 2}}), "Notas gravadas: 2. Lance-as agora no estoque.");
    EXPECT_EQ(Linhas("select NUMERONOTA, VALORTOTALNOTA, VALORPARC, SALDOPAGAR from NOTAENTRADA join NOTAENTRADAPARCELA using "
                     "(CODIGOESCRIT, CODIGONOTAENT) order by 1"),
              "5 320 320 320|6 10 10 10");
    EXPECT_EQ(lancar({{6, Areia, 3}}), "A nota 6 do fornecedor 7 já foi lançada, com o código 2.");
    // The refused row is still in the grid, so allowing the replacement and storing again is
    // enough. The new invoice 6 has 3 * 10 = 30 and keeps code 2, which is the one open in the
    // other window.
    notas.Param("pSubstituir") = 1;
    const auto aberta = ExigirDMNovo<TnDMClientDataSet>("TnIncDMNotaEntrada");
    ASSERT_TRUE(aberta->BuscarRegistro({1, 2}));
    notas.actGravarExecute();
    EXPECT_EQ(Linhas("select NUMERONOTA, VALORTOTALNOTA from NOTAENTRADA order by 1"), "5 320|6 30") << Dito();
    EXPECT_EQ(aberta->Campo("VALORTOTALNOTA").AsFloat(), 30) << "its window shows the new one";
    Dito();

    auto &estoque = Rodar("TnIncDPLancarEstoque", {{"pCodigoNotaEnt", 1}, {"pCodigoEstoque", 1}, {"pCodigoEstrutura", 11}});
    const auto mudar = [&](const TnValores &celulas) {
        estoque.nClientDataSet.Edit();
        for (const auto &[coluna, valor] : celulas)
            estoque.nClientDataSet[coluna] = valor;
        estoque.nClientDataSet.Post();
    };
    // Lowering the quantity without a second row leaves 10 bags without a place, and storing
    // refuses. F7 then creates a row for just those 10.
    mudar({{"QUANTIDADE", 20}});
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Item 1: as suas partes somam 20, e a nota tem 30.");
    Tecla(Qt::Key_F7);
    mudar({{"CODIGOESTOQUE", 2}, {"CODIGOESTRUTURA", 12}});
    EXPECT_EQ(Grade(estoque, "CODIGONOTAENTITEM QUANTIDADE CUSTO CODIGOESTOQUE"), "1 20 200 1|2 2 20 1|1 10 100 2");
    // The parts already make up the 30 of the item, so there is nothing left to split off.
    Tecla(Qt::Key_F7);
    EXPECT_TRUE(Dito().starts_with("Diminua primeiro"));
    Tecla(Qt::Key_F4);
    EXPECT_EQ(Dito(), "Itens lançados: 3.");
    // Structure 11 bears 20 bags and the sand, 200 + 20, and structure 12 the other 10 bags.
    EXPECT_EQ(Linhas("select CODIGOESTRUTURA, sum(VALORRATEIO) from RATEIO group by 1"), "11 220|12 100");
    EXPECT_EQ(Ver("TnIncDPPosicaoEstoque", {{"pData", Em(31, 1)}}, "CODIGONOTAENTITEM;SALDO"), "1 20|2 2|1 10");

    // The row of the last cell is stored too, and isn't lost when the window is closed.
    Mostrar<TnDMPowerParamTab>("TnIncDPGerarNotas");
    notas.nClientDataSet.Append();
    EXPECT_TRUE(form->PodeFechar()) << "nothing stands there yet";
    for (const auto &[coluna, valor] : TnValores{{"CODIGOPESSOAFIN", 7},
                                                 {"NUMERONOTA", 7},
                                                 {"DATAEMISSAONOTA", Em(9, 1)},
                                                 {"CODIGOINSUMO", Areia},
                                                 {"QUANTIDADE", 1},
                                                 {"VALORUNITARIO", 10},
                                                 {"DATAVENCIMENTOPARC", Em(10, 2)}})
        notas.nClientDataSet[coluna] = valor;
    // The filled row hasn't been posted, yet closing asks about it, and "Cancelar" keeps the
    // window open. Ctrl+S then stores that row without a Post by the test.
    respostas->Fila = {"Cancelar"};
    EXPECT_FALSE(form->PodeFechar());
    Dito();
    Tecla(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Dito(), "Notas gravadas: 1. Lance-as agora no estoque.");
}

// The stock position is asked for a single day, today, and the two others for the days from the
// first of the month until today.
TEST_F(Canteiro, ConsultationsProposeTheMonthUpToToday)
{
    const TDateTime hoje = PegarDataServidor(true);
    EXPECT_EQ(Mostrar<TnDMPowerParamGrid>("TnIncDPPosicaoEstoque").Param("pData").AsDate(), hoje);
    for (const char *consulta : {"TnIncDPMovimentacaoEstoque", "TnIncDPBalanceteCustos"}) {
        const auto &processo = Mostrar<TnDMPowerParamGrid>(consulta);
        EXPECT_EQ(processo.Param("pDataInicial").AsDate(), StartOfTheMonth(hoje)) << consulta;
        EXPECT_EQ(processo.Param("pDataFinal").AsDate(), hoje) << consulta;
    }
}

TEST_F(Canteiro, UnitsAreMarkedOnThePlan)
{
    Executar("insert into EMPREENDIMENTOPLANTA values (1, 1, 1, ?, null, 'Térreo')", {QByteArray("png")});
    // Answers the status window as a person would: it adds status 3 for property 2, which the grid
    // then shows as "Vendido".
    struct Corretor : TnRespostas {
        bool ShowModal(TnDM &status) override
        {
            Incluir(dynamic_cast<TnDMClientDataSet &>(status), {{"CODIGOIMOVEL", 2}, {"DATASTATUS", Em(1, 1)}, {"STATUSESTRUTURA", 3}});
            return true;
        }
    } corretor;
    auto &situacao = Rodar("TnIncDPSituacaoImoveisEmpreend", {{"pCodigoEmpreend", 1}});
    EXPECT_TRUE(situacao.Mensagens.Texto().contains("tem um status")) << situacao.Mensagens.Texto().toStdString();
    Tecla(Qt::Key_F8);
    EXPECT_EQ(Linhas(situacao.nClientDataSet, "CODIGOIMOVEL;SITUACAO"), "2 Vendido");
    // Fills in plan 1 and the position 30, 40 by keyboard. The shortcut goes to the widget that
    // has the focus, in which the last value was typed.
    Teclar("1\n30\n40\n");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(Linhas("select CODIGOIMOVEL, VALORX, VALORY from EMPREENDIMENTOPLANTAMARCACAO"), "2 30 40")
        << corretor.Perguntas.join(u'|').toStdString();

    // The grid still holds 30 as the stored value, so saving finds the difference and refuses. The
    // 99 must survive, and it is where the mark is looked for on the picture below.
    Executar("update EMPREENDIMENTOPLANTAMARCACAO set VALORX = 99"); // a colleague's
    situacao.nClientDataSet.Edit();
    situacao.nClientDataSet["VALORX"] = 31;
    situacao.nClientDataSet.Post();
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(corretor.Perguntas.takeLast(), "Outra pessoa mudou as marcações deste empreendimento. Execute de novo.");
    EXPECT_EQ(Linhas("select VALORX from EMPREENDIMENTOPLANTAMARCACAO"), "99");

    QImage desenho(200, 100, QImage::Format_RGB32);
    desenho.fill(Qt::white);
    QBuffer png;
    desenho.save(&png, "PNG");
    // The bytes stored at first were no real picture; from here on there is one that can be drawn
    // and clicked.
    Executar("update EMPREENDIMENTOPLANTA set FOTOGRANDE = ?", {png.data()});
    auto &plantas = Rodar("TnIncDPSituacaoImoveisEmpreend", {{"pCodigoEmpreend", 1}});
    // Queued before F6, because that key opens a modal dialog and returns after it has closed. The
    // function runs in the dialog's own event loop.
    QTimer::singleShot(0, [] {
        auto *planta = QApplication::activeModalWidget()->findChild<QLabel *>();
        // This is the centre of the mark at 99, 40. There the fill colour shows, not the white or
        // black outline.
        EXPECT_EQ(planta->grab().toImage().pixelColor(99, 40), QColor(Qt::blue)) << "sold";
        QTest::mouseClick(planta, Qt::LeftButton, {}, {120, 60});
    });
    Tecla(Qt::Key_F6);
    // The click closed the dialog and moved the mark in the grid to 120, 60. It reaches the table
    // with this call.
    plantas.GravarPeloUsuario();
    EXPECT_EQ(Linhas("select CODIGOIMOVEL, VALORX, VALORY from EMPREENDIMENTOPLANTAMARCACAO"), "2 120 60");
}

}
