/*
 * Checks how invoice items become stock movements with average costs, shares for building units
 * and work phases, and how the reports read them back. Comecar resets the one shared entry list,
 * Item adds to it and Gravar calculates and stores, so they have to run in that order. Tests of
 * the calculation alone stop at GerarLancamentos and look at the items. The later tests store
 * movements first and then compare the statement, the stock positions, the trial balance and the
 * budget with them.
 */
#include "nDialogos.h"
#include "nIncEntidadeBalanceteCustos.h"
#include "nIncEntidadeEstoqueMovimentar.h"
#include "nIncEntidadeLctoEstoque.h"
#include "nIncEntidadeMovimento.h"
#include "nIncEntidadeObraCusto.h"
#include "nObrasDeTeste.h"

using namespace nIncEntidadeLctoEstoque;
using namespace nIncTipos;

namespace {

class Estoque : public Obras {
protected:
    void SetUp() override
    {
        Obras::SetUp();
        AbrirModulos();
        Cadastros();
        Estrutura();
    }
    // There is one list per process. Comecar doesn't itself set TipoEditarRateio or
    // CancelarParcela, so a test that depends on them sets them.
    static TnIncListaLctoEstoque &L() { return TnIncListaLctoEstoque::GetInstance(); }
    static void Comecar(int nota, TDateTime dia = Em(10, 1), bool entrada = true)
    {
        // An invoice that exists keeps its status and entry date; only the movement gets the new
        // day. That lets a test edit, cancel or draw from an invoice already stored.
        if (!PegarTemRegistro("NOTAENTRADA", "CODIGONOTAENT = ?", {nota}))
            Nota(nota, dia);
        L().Clear();
        L().CodigoEscrit = 1;
        L().CodigoNotaEnt = nota;
        L().DataLcto = dia;
        L().ValorTotalItens = L().ValorFreteNota = 0;
        L().EhEntradaNota = entrada;
    }
    static TnIncLancamentoEstoque &Item(double quantidade, double valor, int estrutura = 0, int insumo = Cimento)
    {
        // Tests keep the returned reference while adding further items, so ListaEstoque needs a
        // container whose emplace_back leaves existing elements in place.
        TnIncLancamentoEstoque &l = L().ListaEstoque.emplace_back();
        l.CodigoEscrit = l.CodigoEstoque = l.CodigoEmpreend = 1;
        // Taken after the insertion, so item codes start at 1 and restart with each Comecar.
        l.CodigoNotaEntItem = int64_t(L().ListaEstoque.size());
        l.CodigoInsumo = insumo;
        l.TipoInsumo = insumo == Pintura ? suServico : suMaterial;
        l.Quantidade = l.QuantidadeTotalItem = quantidade;
        // Assigns the item's value first and then adds it to the invoice total, the basis on which
        // freight is divided.
        L().ValorTotalItens += l.ValorTotalItem = valor;
        l.EstruturaLcto.Codigo = estrutura;
        // Firebird matches by primary key here, so composing the same invoice again reuses its
        // item rows.
        Executar("update or insert into NOTAENTRADAITEM (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTITEM, CODIGOINSUMO) values (1, ?, ?, ?)",
                 {L().CodigoNotaEnt, l.CodigoNotaEntItem, insumo});
        return l;
    }
    // The calculation has to come first, as storing relies on the shares and costs it leaves in
    // the list.
    static void Gravar() { L().GerarLancamentos(), L().GravarLancamentos(); }
    /// Of item 1, which cost 10 a unit.
    static void Mover(int nota, TnTipoMvtoEstoque tipo, double quantidade, TDateTime dia, int estrutura = 11)
    {
        // The emptied list gives the single item code 1, which ties the movement to item 1 of that
        // invoice.
        Comecar(nota, dia, false);
        Item(quantidade, quantidade * 10, estrutura).TipoMvtoEstoque = tipo;
        Gravar();
    }
    static std::string Partes(const TnIncLancamentoEstoque &l)
    {
        return Lista(l.ListaRateio, [](auto &p) { return VariantList{p.CodigoEstrutura, p.Quantidade, p.Valor}; });
    }
    // In order of recording, not of date: an entry recorded late for an earlier day comes last.
    static std::string Medias() { return Linhas("select VALORCUSTOMEDIOUNIT from ESTOQUEMOVIMENTO order by CODIGOMVTOESTOQUE"); }
    static std::string Contagem()
    {
        // Gives one group of figures per invoice, though the counts cover whole tables, so it
        // suits tests with a single invoice.
        return Linhas(
            "select STATUSNOTA, (select count(*) from ESTOQUEMOVIMENTO), (select count(*) from RATEIO), (select count(*) from OBRAFASERATEIO), "
            "(select count(*) from NOTAENTRADAPARCELA), (select count(*) from NOTAENTRADACTB) from NOTAENTRADA");
    }
};

TEST_F(Estoque, AnItemOnABlockIsSharedByItsUnits)
{
    // Coefficients that add up to 0.9999 are used as they are, 3 * 0.3333 = 0.9999. Those adding
    // up to 0.5001 are scaled to the whole, 3 * 0.1667 / 0.5001 = 1. In both cases the last unit
    // takes the odd cent of 100.
    const std::pair<double, const char *> casos[] = {{0.3333, "11 0.9999 33.33|12 0.9999 33.33|13 0.9999 33.34"},
                                                     {0.1667, "11 1 33.33|12 1 33.33|13 1 33.34"}};
    for (const auto &[coeficiente, partes] : casos) {
        Executar("update EMPREENDIMENTOESTRUTURA set COEFICIENTEMQUADRADO = ?", {coeficiente});
        Comecar(1);
        // An item on a unit goes to that unit whole; one without a place gets no shares.
        const auto &item = Item(3, 100, 10), &direto = Item(2, 7, 22), &solto = Item(1, 5);
        L().GerarLancamentos();
        EXPECT_EQ(Partes(item), partes);
        EXPECT_EQ(Partes(direto), "22 2 7");
        EXPECT_EQ(Partes(solto), "");
    }
    // Block 1.10 isn't in block 1.1.
    Executar(
        "update EMPREENDIMENTOESTRUTURA set CLASSIFESTRUTURA = '1.10' || substring(CLASSIFESTRUTURA from 4) where CODIGOESTRUTURA >= 20");
    Comecar(1);
    const auto &item = Item(3, 100, 10);
    L().GerarLancamentos();
    // The units of block 20 are now 1.10.1 to 1.10.3. Matching by the bare prefix "1.1" would take
    // them in as well.
    EXPECT_EQ(item.ListaRateio.size(), 3u);
    // With no area there is nothing to divide by, so the calculation has to stop and name the
    // units.
    Executar("update EMPREENDIMENTOESTRUTURA set COEFICIENTEMQUADRADO = 0");
    Comecar(1);
    Item(3, 100, 10);
    EXPECT_EQ(Recusa([] { L().GerarLancamentos(); }),
              "Nenhuma destas unidades tem coeficiente de área para ratear o custo: 1.1.1, 1.1.2, 1.1.3.");
}

TEST_F(Estoque, TheLastShareTakesCentsOfTheInvoiceButNoRealDifference)
{
    // Freight of 10 over three equal items gives 3.33 each and leaves a cent. Without a surcharge
    // the last item's shares add up to 13.34: 4.44 + 4.44 + 4.46. With 1.50 the gap to the invoice
    // total is no longer a matter of cents, so the shares stay with the item's own 14.83: 4.94 +
    // 4.94 + 4.95.
    for (const auto &[ipi, ultima] : {std::pair{0.0, 4.46}, {1.5, 4.95}}) {
        Comecar(1);
        L().ValorFreteNota = 10;
        Item(1, 10);
        Item(1, 10);
        auto &item = Item(3, 10, 10);
        item.ValorTotalAcresItem = ipi;
        L().GerarLancamentos();
        EXPECT_EQ(item.ValorFreteNota, 3.33);
        EXPECT_EQ(item.ListaRateio.back().Valor, ultima);
    }
    // An item without quantity or without value is refused.
    for (const auto &[quantidade, valor] : {std::pair{0, 10}, {1, 0}}) {
        Comecar(1);
        Item(quantidade, valor);
        EXPECT_THROW(L().GerarLancamentos(), Exception);
    }
}

TEST_F(Estoque, MaterialForPhasesWithoutPercentagesDoesntVanish)
{
    // Null percentages would give both phases a share of nothing and lose the 10 units, so an
    // error is expected.
    Executar("update OBRAFASE set PERCENTPARTICIPACAO = null where CODIGOFASE in (3, 4)");
    Comecar(1);
    Item(10, 20, 11).CfgRateioObraFase = {{{1, 2, nvGrupo, "1.1"}, 10}};
    EXPECT_EQ(Recusa([] { L().GerarLancamentos(); }),
              "Nenhuma destas fases tem percentual de participação para ratear o material: 1.1.1, 1.1.2.");
}

TEST_F(Estoque, PhasesShareTheWholeQuantityAndItsValue)
{
    // From the root, phases 3 and 4 get 10 * 0.3 * 0.5 = 1.5 and phase 5 gets 7, at 2 per unit.
    // Starting at group 1.1 its own 30 % no longer counts, hence 5 each. Work 9 has no phases: its
    // root takes everything itself, any lower group gives no share.
    const std::pair<TnIncObraFase, const char *> casos[] = {{{1, 1, nvGrupo, "1"}, "3 1.5 3|4 1.5 3|5 7 14"},
                                                            {{1, 2, nvGrupo, "1.1"}, "3 5 10|4 5 10"},
                                                            {{1, 5, nvLancamento, "1.2"}, "5 10 20"},
                                                            {{9, 1, nvGrupo, "1"}, "1 10 20"},
                                                            {{9, 2, nvGrupo, "1.1"}, ""}};
    for (const auto &[fase, partes] : casos) {
        Comecar(1);
        auto &item = Item(10, 20, 11);
        item.CfgRateioObraFase = {{fase, 10}};
        L().GerarLancamentos();
        EXPECT_EQ(
            Lista(item.CfgRateioObraFase[0].ListaRateioObraFase, [](auto &p) { return VariantList{p.CodigoFase, p.Quantidade, p.Valor}; }),
            partes);
    }
    // 2 is a group of 30 % with 3 (a group in it, with 4) and 7; 5 has 50 %, 6 has 20 % and comes last.
    Executar("delete from OBRAFASE");
    for (const VariantList &f : std::vector<VariantList>{{1, 1, 100, "1"},
                                                         {2, 1, 30, "1.1"},
                                                         {3, 1, 40, "1.1.1"},
                                                         {4, 2, 100, "1.1.1.1"},
                                                         {7, 2, 60, "1.1.2"},
                                                         {5, 2, 50, "1.2"},
                                                         {6, 2, 20, "1.20"}})
        Executar("insert into OBRAFASE values (1, 1, ?, ?, ?, ?, 'Fase', null, null)", f);
    // Percentages multiply down the tree: phase 4 gets 10 * 0.3 * 0.4 = 1.2 and phase 7 gets 1.8.
    // Shares come in order of classification, 1.20 isn't part of 1.2, and the values must add up
    // to 10.01 after rounding.
    Comecar(1);
    auto &item = Item(10, 10.01, 11);
    item.CfgRateioObraFase = {{{1, 1, nvGrupo, "1"}, 10}};
    L().GerarLancamentos();
    EXPECT_EQ(
        Lista(item.CfgRateioObraFase[0].ListaRateioObraFase, [](auto &p) { return VariantList{p.CodigoFase, p.Quantidade, p.Valor}; }),
        "4 1.2 1.2|7 1.8 1.8|5 5 5.01|6 2 2");
}

TEST_F(Estoque, AveragesFollowEntriesWhateverTheirOrder)
{
    Comecar(1, Em(10, 1));
    const auto &primeiro = Item(5, 60), &segundo = Item(5, 40);
    // Only entries up to the item itself count: 60 / 5 = 12, then 100 / 10 = 10, although both are
    // already in the list.
    EXPECT_EQ(primeiro.ValorCustoMedio(), 12);
    EXPECT_EQ(segundo.ValorCustoMedio(), 10);
    Gravar();
    Comecar(2, Em(10, 1) + 1);
    // The stored stock is included: (100 + 120) / 20 = 11.
    EXPECT_EQ(Item(10, 120).ValorCustoMedio(), 11) << "not that of the last invoice's item 1";
    Gravar();
    EXPECT_EQ(Medias(), "12|10|11");

    Comecar(2, Em(20, 1), false);
    // The withdrawal is stored with average 0 and gets one only when the averages are worked out
    // again.
    Item(24, 264).TipoMvtoEstoque = meBaixaUso;
    Gravar();
    EXPECT_EQ(Medias(), "12|10|11|0");
    // An entry dated before the others changes each later average: 140 / 9 = 15.56, 180 / 14 =
    // 12.86, 300 / 24 = 12.5. The withdrawal of 24 then empties the stock.
    Comecar(3, Em(5, 1));
    Item(4, 80);
    Gravar();
    EXPECT_EQ(Medias(), "15.56|12.86|12.5|12.5|20") << "an empty stock keeps its average";

    // Zeroing shows which averages the cancellation recalculates. The entry of 5 January precedes
    // the cancelled ones and stays 0; the next two become 200 / 14 = 14.29 and (200 - 264) / (14 -
    // 24) = 6.4.
    Executar("update ESTOQUEMOVIMENTO set VALORCUSTOMEDIOUNIT = 0");
    Comecar(1);
    L().CancelarLancamentos();
    EXPECT_EQ(Medias(), "14.29|6.4|0") << "also with no entries in the list";
}

TEST_F(Estoque, AnInvoiceIsRecordedEditedAndCancelled)
{
    const auto montar = [](TnIncObraFase fase) {
        Comecar(1);
        L().ValorFreteNota = 10;
        Item(3, 60, 10).CfgRateioObraFase = {{fase, 3}};
        Item(1, 30, 21, Pintura).CfgRateioObraFase = {{fase, 1}};
    };
    montar({1, 2, nvGrupo, "1.1"});
    Executar("insert into NOTAENTRADAPARCELA (CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTPARCELA) values (1, 1, 1)");
    Gravar();
    // The service creates no movement and no phase shares: one movement, 3 + 1 unit shares, and
    // the two phases of group 1.1. Freight is divided by value, 60 to 30, which makes 6.67 and
    // 3.33.
    EXPECT_EQ(Contagem(), "1 1 4 2 1 1");
    EXPECT_EQ(Linhas("select VALORFRETENOTA, VALORCUSTOOPERACIONAL from NOTAENTRADAITEM order by CODIGONOTAENTITEM"),
              "6.67 66.67|3.33 33.33");
    EXPECT_EQ(Linhas("select CODIGOMVTOESTOQUE, VALORRATEIO from RATEIO where CODIGOESTRUTURA > 12 order by CODIGOESTRUTURA"),
              "1 22.23|- 33.33");
    EXPECT_EQ(Recusa([] { L().GravarLancamentos(); }), "A nota de entrada já foi lançada no estoque.");

    montar({1, 5, nvLancamento});
    // The rebuilt list doesn't know what is stored, so the test supplies the movement's code. Only
    // the phase shares are replaced, two by one.
    L().ListaEstoque[0].CodigoMvtoEstoque = 1;
    L().TipoEditarRateio = atSomenteObraFase;
    Gravar();
    EXPECT_EQ(Contagem(), "1 1 4 1 1 1");

    L().TipoEditarRateio = atTotal;
    // Phase 77 doesn't exist. The rewrite fails midway, and the counts must show that the earlier
    // state is back.
    montar({1, 77, nvLancamento});
    EXPECT_THROW(Gravar(), EDatabaseError);
    EXPECT_EQ(Contagem(), "1 1 4 1 1 1");
    montar({1, 1, nvGrupo});
    Gravar();
    EXPECT_EQ(Contagem(), "1 1 4 3 1 1");

    // A payment blocks the cancellation only when the instalments are to go too. Without them the
    // stock is undone, the instalment stays and the status becomes 2; once the payment is gone, a
    // full cancellation brings it back to 0.
    Executar("insert into NOTAENTRADAPARCELABAIXA values (1, 1, 1, 1, null, 1, 0, 0, 0)");
    L().CancelarParcela = true;
    EXPECT_EQ(Recusa([] { L().CancelarLancamentos(); }), "Cancele os pagamentos da nota de entrada para prosseguir.");
    L().CancelarParcela = false;
    L().CancelarLancamentos();
    EXPECT_EQ(Contagem(), "2 0 0 0 1 0");
    Executar("delete from NOTAENTRADAPARCELABAIXA");
    L().CancelarParcela = true;
    L().CancelarLancamentos();
    EXPECT_EQ(Contagem(), "0 0 0 0 0 0");
    EXPECT_EQ(Valor("select sum(VALORCUSTOOPERACIONAL + VALORFRETENOTA) from NOTAENTRADAITEM"), 0);
}

TEST_F(Estoque, EntriesStandWhenTheirAccountingDoesNot)
{
    TnRespostas pessoa;
    // Without this row the accounting fails after the entry is stored. The user is told, and the
    // movement must remain.
    Executar("delete from PESSOAGRUPO");
    Comecar(1);
    Item(1, 100);
    Gravar();
    EXPECT_TRUE(pessoa.Perguntas.join("").contains("não foi contabilizada"));
    // Makes the accounting step throw instead of merely fail; the stored movement has to survive
    // that as well.
    nUnRegisterClass("TnFprDMFPRLCTOCTB");
    L().TipoEditarRateio = atTotal;
    EXPECT_THROW(Gravar(), Exception);
    EXPECT_EQ(Contagem(), "1 1 0 0 0 0");
}

TEST_F(Estoque, StatementPositionsAndBalanceTellOfTheSameMovements)
{
    // A second work in the same development must not double the positions below, which name Torre
    // once.
    Executar("insert into OBRA (CODIGOESCRIT, CODIGOOBRA, CODIGOEMPREEND, DESCROBRA) values (1, 2, 1, 'Anexo')");
    Comecar(1);
    Item(10, 100, 11);
    Item(3, 30, 20, Pintura);
    Gravar();
    Mover(1, meBaixaUso, 4, Em(5, 2));
    Mover(1, meEntradaEstornoUso, 1, Em(6, 2));
    Mover(1, meBaixaPerda, 2, Em(7, 2));
    Mover(1, meEntradaEstornoPerda, 2, Em(8, 3));
    Comecar(2, Em(1, 3));
    Item(1, 9, 0, Areia).CodigoEstoque = 2;
    Gravar();

    nIncEntidadeMovimento::TnMovimentacaoEstoqueConsulta extrato{1, Em(1, 2), Em(28, 2)};
    const auto fevereiro = extrato.Gerar();
    // Only cement appears: the service never enters stock, and the sand arrives in March.
    ASSERT_EQ(fevereiro.size(), 1u);
    const auto &cimento = fevereiro[0].MovimentacaoInsumoArray.at(0);
    EXPECT_EQ(std::pair(cimento.SaldoAnteriorQtde, cimento.SaldoAnteriorValor), std::pair(10.0, 100.0));
    EXPECT_EQ(Lista(cimento.MovimentosArray, [](auto &m) { return VariantList{m.NumeroNota, m.Nome, m.Entrada, m.Saida}; }),
              "501 Ana 0 4|501 Ana 1 0|501 Ana 0 2");
    Executar("update NOTAENTRADA set CODIGOPESSOAFIN = null where CODIGONOTAENT = 2"); // and no item has a unit
    const auto marco = [](const nIncEntidadeMovimento::TnMovimentacaoEstoqueConsulta &consulta) {
        return Lista(consulta.Gerar(),
                     [](auto &e) { return VariantList{e.CodigoEstoque, e.MovimentacaoInsumoArray[0].SaldoAnteriorQtde}; });
    };
    // The opening stock for March is 10 - 4 + 1 - 2 = 5; the return of 8 March comes too late for
    // it.
    EXPECT_EQ(marco({1, Em(1, 3), Em(31, 3)}), "1 5|2 0");
    EXPECT_EQ(marco({1, Em(1, 3), Em(31, 3), "", "3"}), "2 0");
    // With this filter only the loss of 2 counts towards the opening stock, which may therefore be
    // negative.
    EXPECT_EQ(marco({1, Em(1, 3), Em(31, 3), "", "", "0", "-2;3"}), "1 -2");

    nIncEntidadeEstoqueMovimentar::TnIncDadosEstoqueMovimentar dados(1, Em(28, 2));
    const auto posicoes = [&] {
        dados.CarregarLancamentosEstoque();
        return Lista(dados.ListaPosicaoEstoque, [](auto &p) {
            return VariantList{p.DescrEstrutura, p.DescrObra, p.TipoMvtoEstoque, p.QuantidadeEstoque, p.ValorTotalEstoque};
        });
    };
    // The 7 is 10 - 4 + 1 - 2 + 2, so the return of 8 March counts although the date given is 28
    // February.
    EXPECT_EQ(posicoes(), "1.1.1 Lugar Torre 0 7 70|1.2 Lugar Torre 0 3 30");
    // Lists what can still be returned: 4 used less 1 already back. The loss was returned in full
    // and has no line.
    dados.OperacaoRotinaMvtoEstoque = opEstorno;
    EXPECT_EQ(posicoes(), "1.1.1 Lugar Torre 2 3 30");
    dados.CodigoEstoque = "2";
    EXPECT_EQ(posicoes(), "");

    nIncEntidadeBalanceteCustos::TnBalanceteCustos balancete;
    balancete.CodigoEscrit = 1;
    balancete.DataInicial = Em(6, 2);
    balancete.DataFinal = Em(28, 2);
    balancete.CarregarBalancete();
    // Unit 11 opens with the entry of 100 plus 40 used on 5 February; the period adds a loss of 20
    // and takes off a return of 10. Groups add up their units, so the root opens with 140 + 30.
    EXPECT_EQ(Linhas(balancete.CdsBalancete, "CodigoEstrutura;SaldoAnterior;Movimento;Saldo"),
              "1 170 10 180|10 140 10 150|11 140 10 150|12 0 0 0|13 0 0 0|20 30 0 30|21 10 0 10|22 10 0 10|23 10 0 10");
    // Leaves the entry itself out, so unit 11 shows 40 - 10 + 20 = 50.
    balancete.TipoMvtoEstoque = TipoMvtoEstoqueListaBaixaParaCustos();
    for (const auto &[modelo, texto] : {std::pair{"1", "1 - Cimento"}, {"2", "Custos/Despesas Período"}}) {
        balancete.Modelo = modelo;
        balancete.CarregarBalanceteDetInsumos();
        EXPECT_EQ(Linhas(balancete.CdsBalanceteDetInsumos, "CodigoEstrutura;Total"), "1 50|10 50|11 50|11 50|20 0");
        // Records count from 1; the fourth is the detail line under unit 11, whose indented text
        // depends on the model.
        balancete.CdsBalanceteDetInsumos.SetRecNo(4);
        EXPECT_EQ(balancete.CdsBalanceteDetInsumos["Insumo"].AsString(), QString("      ") + texto);
    }
}

TEST_F(Estoque, WhatIsUsedUpHasNoPositionUntilSomeOfItComesBack)
{
    Comecar(1);
    Item(10, 100, 11);
    Gravar();
    const auto posicoes = [] {
        nIncEntidadeEstoqueMovimentar::TnIncDadosEstoqueMovimentar dados(1, Em(28, 2));
        dados.CarregarLancamentosEstoque();
        return Lista(dados.ListaPosicaoEstoque, [](auto &p) { return VariantList{p.QuantidadeEstoque}; });
    };
    // The steps build on each other: 10 - 10 = 0, then 4, then 0 again, then 1. A position of zero
    // isn't listed.
    for (const auto &[tipo, quantidade, resto] :
         {std::tuple{meBaixaUso, 10, ""}, {meEntradaEstornoUso, 4, "4"}, {meBaixaPerda, 4, ""}, {meEntradaEstornoPerda, 1, "1"}}) {
        Mover(1, tipo, quantidade, Em(5, 2));
        EXPECT_EQ(posicoes(), resto);
    }
    Mover(1, meBaixaUso, 1, Em(5, 2));
    // Raising the entry to 12 leaves 12 - 10 + 4 - 4 + 1 - 1 = 2.
    Executar("update ESTOQUEMOVIMENTO set QUANTIDADEMVTO = 12 where TIPOMVTOESTOQUE = 0");
    EXPECT_EQ(posicoes(), "2");
    Executar("delete from ESTOQUEMOVIMENTO where TIPOMVTOESTOQUE <> 0");
    EXPECT_EQ(posicoes(), "12");
}

TEST_F(Estoque, TheBudgetIsComparedWithWhatWasApplied)
{
    using namespace nIncEntidadeObraCusto;
    Comecar(1);
    Item(12, 1200, 11).CfgRateioObraFase = {{{1, 5, nvLancamento}, 12}};
    Gravar();
    const auto custos = [](
                            TnIncCustoOcadoAplicado c, const std::function<void(TnIncCustoOcadoAplicado &)> &ajuste = [](auto &) {}) {
        // c is a copy, so filters set for one comparison don't reach the next; they have to be set
        // before the costs are calculated.
        ajuste(c);
        c.GerarCustos();
        const TnCustoObra &o = c.CustoObra.at(0);
        const auto linha = [](const TnCusto &l) {
            return VariantList{l.DescricaoCusto, l.ValorAplicar, l.PercentAplicado, l.PercentAplicar};
        };
        return Lista(o.CustoInsumo, linha) + Lista(o.CustoFase, linha) + Lista(c.CustoObra, [](auto &t) {
                   return VariantList{" =", t.PercentTotalOrcado, t.PercentTotalAplicado, t.ValorTotalAplicar};
               });
    };
    EXPECT_EQ(custos({1, grAnalitico, acInsumo}), "Cimento -1200 0 0 = 0 0 0") << "no budget yet";
    Executar("insert into OBRAORCAMENTO values (1, 1, '2024-01-01', 0, null)");
    Executar("insert into OBRAORCAMENTO values (1, 1, '2025-01-01', 2000, null)");
    for (const VariantList &linha : std::vector<VariantList>{{Em(1, 1, 2024), 1, 0, 0, 5, Cimento},
                                                             {Em(1, 1), 1, 600, 30, 5, Cimento},
                                                             {Em(1, 1), 2, 400, 20, 5, Cimento},
                                                             {Em(1, 1), 3, 1000, 50, 3, Areia}})
        Executar("insert into OBRAORCAMENTOINSUMO values (1, 1, ?, ?, ?, ?, ?, ?)", linha);
    // Cement has a budget of 600 + 400 and 1200 applied, so it is 200 over, at 120 % with 0 % to
    // go. That excess isn't set off against the sand: the total to apply is 1000, while 1200 of
    // 2000 makes 60 %.
    EXPECT_EQ(custos({1, grAnalitico, acInsumo}), "Cimento -200 120 0|Areia 1000 0 100 = 100 60 1000");
    EXPECT_EQ(custos({1, grAnalitico, acFase}), "1.1.1 Fase 1000 0 100|1.2 Fase -200 120 0 = 100 60 1000");
    // Grouped under the root phase, excess and remainder fall on one line and do offset: 2000 -
    // 1200 = 800.
    EXPECT_EQ(custos({1, grSintetico, acFase}), "1 Fase 800 60 40 = 100 60 800");
    EXPECT_EQ(custos({1, grSintetico, acInsumoComFase}), "1 Básicos 1000 0 100|1 Básicos -200 120 0 = 100 60 1000");
    // The entry of 10 January lies before the start date, so nothing counts as applied; phase 5
    // holds 1000 of the 2000 budgeted, 50 %.
    EXPECT_EQ(custos({1, grAnalitico, acInsumo}, [](auto &c) { c.CodigoFase = "5", c.DataInicial = Em(11, 1); }),
              "Cimento 1000 0 100 = 50 0 1000");
    // The budget of 2024 is worth 0, and the percentages must come out as 0 rather than fail on
    // the division.
    EXPECT_EQ(custos({1, grAnalitico, acInsumo}, [](auto &c) { c.DataOrcamento = Em(1, 1, 2024); }), "Cimento -1200 0 0 = 0 0 0");
}

}
