/*
 * Checks the sales functions: totals of instalments and transfers, currency conversion,
 * cancelling, checks before integration, printing, renegotiation and the totals on forms. Its
 * fixture adds one sale, and two helpers add instalment groups and the instalments inside them; a
 * group and its instalments are matched by type and sequence. Most tests build a few rows, ask,
 * change one thing and ask again, so the statements depend on their order. Amounts were chosen so
 * that a row wrongly counted or left out changes the result.
 */
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nSelecao.h"
#include "nUmImovel.h"
#include "nVenSFuncoes_U.h"
#include "zIriSFuncoes_U.h"

using namespace nVenSFuncoes_U;
using namespace nVenTipos;
using namespace nFprTipos;

namespace {

// The SQL texts in this file write this code out as 5, so both have to change together.
constexpr int Venda = 5;

TDateTime Dia(int mes, int dia) { return EncodeDate(2024, mes, dia); }

struct UmaVenda : UmImovel {
    void SetUp() override
    {
        UmImovel::SetUp();
        // The recalculated total starts at 0, which makes the plain total of 1000 the one that
        // counts.
        Executar(
            "insert into VENDA (CODIGOESCRIT, CODIGOVENDA, DATAVENDA, VALORTOTALVENDA, VALORTOTALVENDARECALCULADO) values (1, 5, :D, 1000, 0)",
            {Dia(1, 10)});
    }
    // Adds an instalment group. A null negociacao means that the group still stands; a number
    // means that it was replaced by that renegotiation.
    static void Grupo(TnTipoProcessoParcela tipo, int seq, const char *valor, const Variant &negociacao = {}, int documento = 1,
                      int boleto = 0)
    {
        Executar(
            "insert into VENDAPARCELARECEBERCABGERAR (CODIGOESCRIT, CODIGOVENDA, TIPOPARCELA, SEQPARCELA, VALORPARCELAR, SEQNEGOCIACAO, TIPODOCUMENTO, CODIGOEMPRESACFGBOLETO) "
            "values (1, 5, :T, :S, :V, :N, :D, :B)",
            {tipo, seq, valor, negociacao, documento, boleto});
    }
    static void Parcela(int codigo, TnTipoProcessoParcela tipo, int seq, const char *valor, TDateTime vencimento,
                        TSituacaoDoc situacao = sdAberto, const char *pago = nullptr)
    {
        Executar(
            "insert into VENDAPARCELARECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, TIPOPROCESSO, SEQPARCELA, VALOR, DATAVENCIMENTO, SITUACAO) "
            "values (1, 5, :C, :T, :S, :V, :D, :X)",
            {codigo, tipo, seq, valor, vencimento, situacao});
        // Without pago no receipt row is written, so the instalment has received nothing whatever
        // its situation says.
        if (pago)
            Executar(
                "insert into VENDAPARCELARECEBERBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA, VALORBAIXA) values (1, 5, :C, 1, :V)",
                {codigo, pago});
    }
    // The final true asks for bare keys of type and sequence, such as "1_1"; with false the
    // function returns captions with those keys.
    static QString PodeNegociar(TDateTime data = {}, const QString &escolha = {})
    {
        return PegarTipoESeqParcelaVendaPodeNegociar(Escrit, Venda, escolha, data, true);
    }
};

}

TEST_F(UmaVenda, CountsWhatIsNeitherRenegotiatedNorCancelled)
{
    EXPECT_EQ(CalcularTotalParcelaReceber(Escrit, Venda), 0);
    EXPECT_FALSE(TemParcelaReceberGerada(Escrit, Venda));
    Grupo(ppEntrada, 1, "300", 1);
    Grupo(ppParcela, 1, "700");
    Parcela(1, ppEntrada, 1, "300.10", Dia(2, 1));
    EXPECT_FALSE(TemParcelaReceberGerada(Escrit, Venda)) << "its group was replaced";
    Parcela(2, ppParcela, 1, "400.20", Dia(3, 1));
    Parcela(3, ppParcela, 1, "50", Dia(4, 1), sdNegociado);
    Parcela(4, ppParcela, 1, "60", Dia(5, 1), sdCancelado);
    EXPECT_TRUE(TemParcelaReceberGerada(Escrit, Venda));
    EXPECT_TRUE(TemParcelaReceberGeradaPorTipo(Escrit, Venda, ppParcela, 1));
    EXPECT_FALSE(TemParcelaReceberGeradaPorTipo(Escrit, Venda, ppParcela, 2));
    // 300.10 + 400.20, leaving out the renegotiated 50 and the cancelled 60. The instalment of the
    // replaced group counts here, although it did not count as generated above.
    EXPECT_DOUBLE_EQ(CalcularTotalParcelaReceber(Escrit, Venda), 700.30);
    // Only the replaced group, which holds the single instalment of 300.10.
    EXPECT_DOUBLE_EQ(TotalParceladoAntesNegociacao(Escrit, Venda), 300.10);

    EXPECT_EQ(PegarValorTotalVenda(Escrit, Venda), 1000);
    // A recalculated total other than 0 takes the place of the original one.
    Executar("update VENDA set VALORTOTALVENDARECALCULADO = 1200");
    EXPECT_EQ(PegarValorTotalVenda(Escrit, Venda), 1200);

    CriarPessoa(3, "Ana", 1);
    // Two transfers of 90, one open and one cancelled, so the amount to pay is 90 and not 180.
    for (const int parcela : {1, 2})
        Executar(
            "insert into VENDAPARCELAREPASSE (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, VALORREPASSE, SITUACAODOC) values (1, 5, :P, 3, 90, :S)",
            {parcela, parcela == 1 ? sdAberto : sdCancelado});
    EXPECT_TRUE(TemRepasseGerado(Escrit, Venda));
    EXPECT_EQ(CalcularTotalRepassePagar(Escrit, Venda), 90);
    // This payment belongs to the cancelled transfer and so does not count as paid until the
    // situation of that transfer is changed below.
    Executar(
        "insert into VENDAPARCELAREPASSEBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOPESSOAFIN, CODIGOBAIXA) values (1, 5, 2, 3, 1)");
    EXPECT_FALSE(TemRepassePago(Escrit, Venda));
    Executar("update VENDAPARCELAREPASSE set SITUACAODOC = 3");
    EXPECT_TRUE(TemRepassePago(Escrit, Venda));
    Executar("delete from VENDAPARCELAREPASSEBAIXA");
    // Returns how many transfers were removed.
    EXPECT_EQ(ExcluirRepasse(Escrit, Venda), 2);

    Executar("drop table VENDAFINANCIAMENTO");
    EXPECT_THROW(PegarValorFinanciamento(Escrit, Venda), EDatabaseError) << "what can't be read is not 0";

    TnpqPowerParam processo;
    // Without the two sale parameters the answer is an empty date and not an exception.
    EXPECT_EQ(PegarDataVenda(processo), TDateTime());
    processo.AddParam("pCodigoEscrit") = Escrit;
    processo.AddParam("pCodigoVenda") = Venda;
    EXPECT_EQ(PegarDataVenda(processo), Dia(1, 10));
}

TEST_F(UmaVenda, CurrenciesAndIndicesConvertInTheirOwnWays)
{
    // An index is a percentage, so 0.5 on 1000 gives 5. A currency divides: 1000 / 2 is 500, and
    // 1000 / 3 is rounded to four places. That is why a quotation of 0 has to throw.
    EXPECT_EQ(CalcularConversaoMoeda(tmINPC, 0.5, 1000), 5);
    EXPECT_EQ(CalcularConversaoMoeda(tmGeral, 2, 1000), 500);
    EXPECT_EQ(CalcularConversaoMoeda(tmCUB, 3, 1000), 333.3333);
    EXPECT_THROW(CalcularConversaoMoeda(tmCUB, 0, 1000), Exception);

    Executar("insert into FPRMOEDA (CODIGOMOEDA, NOMEMOEDA, TIPOMOEDA, TIPOCOTACAO) values (4, 'IGPM', 10, 2)");
    Executar("insert into FPRCOTACAO (CODIGOMOEDA, DATACOTACAO, VALORCOTACAO) values (4, :D, 0.75)", {Dia(3, 1)});
    EXPECT_TRUE(MoedaEhPercentual(4));
    EXPECT_FALSE(MoedaEhPercentual(0));
    // The date is passed by reference and comes back changed: March 17 becomes March 1, the day of
    // the quotation that was found.
    TDateTime data = Dia(3, 17);
    EXPECT_EQ(PegarValorCotacaoMoeda(4, data), 0.75);
    EXPECT_EQ(data, Dia(3, 1));
    // May has no quotation and this function does not look back to earlier months, so it gives 0.
    data = Dia(5, 20);
    EXPECT_EQ(PegarValorCotacaoMoeda(4, data), 0);
    // This one does look back: the valid date is the start of the month asked for, while the
    // quotation and its own date come from March. Before the first quotation, as in February, the
    // date stays empty.
    const TnCotacaoMoeda ultima = PegarValorUltimaCotacaoMoeda(4, Dia(5, 20));
    EXPECT_EQ(ultima.DataValida, Dia(5, 1));
    EXPECT_EQ(ultima.DataCotacao, Dia(3, 1));
    EXPECT_EQ(ultima.ValorCotacao, 0.75);
    EXPECT_TRUE(ultima.EhPercentual);
    EXPECT_EQ(PegarValorUltimaCotacaoMoeda(4, Dia(2, 1)).DataCotacao, TDateTime());
    // Label and code both follow the currency's own number, so the list goes from 2 to 8.
    EXPECT_TRUE(NomesValoresTipoMoedaImobiliario().startsWith("01 - Geral=1\r\n02 - Selic=2\r\n08 - TR=8"));
}

TEST_F(UmaVenda, IsCancelledNotBeforeTheFinancialModuleBegan)
{
    Executar("insert into FPRCFGFINANCEIRO (CODIGOESCRIT, DATAINICIOUTILFPR) values (1, :D)", {Dia(2, 1)});
    // An office without financial settings has no start date.
    EXPECT_EQ(zIriSFuncoes_U::DataInicioFpr(2), TDateTime());
    // One answer per call: giving up, a day before the start on February 1, the start day itself
    // with another type, and an empty date.
    TnRespostas pessoa{"Cancelar", "pDataCancelar=31/01/2024", "pTipoCancelar=2\npDataCancelar=01/02/2024", "pDataCancelar="};
    int tipo = 1;
    TDateTime data = Dia(6, 1);
    EXPECT_FALSE(SolicitarParamCancelamento(Escrit, tipo, data));
    EXPECT_THROW(SolicitarParamCancelamento(Escrit, tipo, data), Exception);
    // The refused date did not reach the caller's variable.
    EXPECT_EQ(data, Dia(6, 1));
    EXPECT_TRUE(SolicitarParamCancelamento(Escrit, tipo, data));
    EXPECT_EQ(tipo, 2);
    EXPECT_EQ(data, Dia(2, 1));
    // An empty date is accepted and clears the variable, while the type, not mentioned in the
    // answer, keeps its value 2.
    EXPECT_TRUE(SolicitarParamCancelamento(Escrit, tipo, data));
    EXPECT_EQ(tipo, 2);
    EXPECT_EQ(data, TDateTime());
}

TEST_F(UmaVenda, ChecksSayWhatIsMissing)
{
    // The check takes its office from the shared selection, which is why the selection is cleared
    // at the end of this part.
    Selecao().SetParam("CODIGOESCRIT", Escrit);
    // The sales settings are checked before the financial ones, so the message changes once the
    // first row exists.
    EXPECT_TRUE(Recusa(ValidarPodeIntegrarFinanceiro).contains("módulo de Vendas"));
    Executar("insert into FPRCFGVENDA (CODIGOESCRIT, CONTAPGTODEB) values (1, 77)");
    EXPECT_TRUE(Recusa(ValidarPodeIntegrarFinanceiro).contains("Contas a Receber e a Pagar"));
    Executar("insert into FPRCFGFINANCEIRO (CODIGOESCRIT) values (1)");
    ValidarPodeIntegrarFinanceiro();
    EXPECT_EQ(PegarContaPgtoDeb(Escrit), 77);
    Selecao().LimparSelecao();

    CriarPessoa(3, "Ana", 1);
    // Having an address is not enough; it has to be the one marked for correspondence.
    Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, CORRESPODENCIA) values (3, 1, 7, '0')");
    EXPECT_THROW(ValidarEnderecoPessoa(3), Exception);
    Executar("update PESSOAENDERECO set CORRESPODENCIA = '1'");
    ValidarEnderecoPessoa(3);

    Executar("insert into EMPREENDIMENTO (CODIGOESCRIT, CODIGOEMPREEND) values (1, 8)");
    Executar("update IMOVEL set CODIGOEMPREEND = 8");
    Executar("insert into VENDAIMOVEL (CODIGOESCRIT, CODIGOVENDA, CODIGOIMOVEL) values (1, 5, 10)");
    // Property 10 now belongs to development 8 and to the sale, and that alone blocks no editing.
    ValidarPodeEditarImovelEfdContribuicoes(Escrit, Casa);
    ValidarPodeEditarEmpreendEfdContribuicoes(Escrit, 8);
    // This row names the property and not the development, yet it blocks both, because 8 is
    // reached through its property. Development 9 has no property and stays editable.
    Executar("insert into VENDAEFDF200 (CODIGOEFDF200, CODIGOESCRIT, CODIGOIMOVEL, CODIGOVENDA) values (1, 1, 10, 5)");
    EXPECT_THROW(ValidarPodeEditarImovelEfdContribuicoes(Escrit, Casa), Exception);
    EXPECT_THROW(ValidarPodeEditarEmpreendEfdContribuicoes(Escrit, 8), Exception);
    ValidarPodeEditarEmpreendEfdContribuicoes(Escrit, 9);
}

TEST_F(UmaVenda, PrintsTheDocumentsOfItsInstalments)
{
    // Document 3 stands for a promissory note. A group of document 1 brings a payment slip only if
    // it has a slip configuration, so the second group, with 0, adds nothing to print.
    Grupo(ppEntrada, 1, "100", {}, 3);
    Grupo(ppParcela, 1, "100", {}, 1, 0);
    Grupo(ppChave, 1, "100", {}, 1, 42); // has no instalments
    Parcela(1, ppEntrada, 1, "100", Dia(2, 1));
    Parcela(2, ppParcela, 1, "100", Dia(2, 1));
    // Groups without instalments are ignored, so configuration 42 has no say yet. Once its group
    // gets an instalment, both kinds are to be printed and neither "only" question is true.
    EXPECT_TRUE(PegarConfigImprimirParcelaVenda(Escrit, Venda).SohImprimePromissoria());
    Parcela(3, ppChave, 1, "100", Dia(2, 1));
    TnCfgImprimirParcelaVenda configuracao = PegarConfigImprimirParcelaVenda(Escrit, Venda);
    EXPECT_FALSE(configuracao.SohImprimePromissoria() || configuracao.SohImprimeBoleto());
    Executar("delete from VENDAPARCELARECEBER where CODIGOPARCELA = 1");
    // Loads the same object again after the rows changed. The list is replaced and not extended:
    // 42 appears once.
    configuracao.CarregarConfiguracao();
    EXPECT_TRUE(configuracao.SohImprimeBoleto());
    EXPECT_EQ(configuracao.ListaConfigBoleto, std::vector<int>{42});
    // Sale 6 does not exist, so there is nothing to print.
    EXPECT_FALSE(PegarConfigImprimirParcelaVenda(Escrit, 6).TemCfgImpressao());
}

TEST_F(UmaVenda, GroupsThatCanBeRenegotiated)
{
    // Each group is weighed by comparing its amount with what was received. A key is the type
    // number and the sequence: 0 is ppEntrada, 1 is ppReforco and 2 is ppParcela.
    Grupo(ppEntrada, 1, "1000.10"); // settled to the cent, one half before and one after March
    Parcela(1, ppEntrada, 1, "600.06", Dia(2, 1), sdQuitado, "600.06");
    Parcela(2, ppEntrada, 1, "400.04", Dia(4, 1), sdQuitado, "400.04");
    Grupo(ppReforco, 1, "500"); // due before March, nothing received
    Parcela(3, ppReforco, 1, "500", Dia(2, 1));
    Grupo(ppParcela, 1, "200"); // cancelled
    Parcela(4, ppParcela, 1, "200", Dia(2, 1), sdCancelado, "200");
    Grupo(ppParcela, 2, "300", 1); // renegotiated
    Grupo(ppParcela, 3, "300");    // due later, received in part
    Parcela(5, ppParcela, 3, "300", Dia(5, 1), sdParcial, "299.99");
    Grupo(ppParcela, 4, "1000"); // settled with its interest
    Parcela(6, ppParcela, 4, "1015.03", Dia(5, 1), sdQuitado, "1015.03");
    // 0_1 got 600.06 + 400.04 = 1000.10 and is settled. 2_1 stays because the receipt of a
    // cancelled instalment does not count, and 2_3 still lacks one cent. 2_2 was replaced, and 2_4
    // received more than its 1000.
    EXPECT_EQ(PodeNegociar(), "1_1;2_1;2_3");
    // With a date, what fell due before it is used up even if unpaid: the 500 of 1_1 were due on
    // February 1, so the group drops out. For 0_1, 600.06 lies before March and the 400.04 after
    // it was received, which again makes up the whole.
    EXPECT_EQ(PodeNegociar(Dia(3, 1)), "2_1;2_3");
    EXPECT_EQ(PodeNegociar(Dia(2, 1)), "1_1;2_1;2_3") << "what is due on the day itself is still to come";
    EXPECT_EQ(PodeNegociar(Dia(4, 1)), "2_1;2_3") << "and what was paid of it counts";
    // A choice narrows the result but can't bring a settled group such as 0_1 back in.
    EXPECT_EQ(PodeNegociar({}, "1_1;2_3;0_1"), "1_1;2_3");
    EXPECT_EQ(PodeNegociar(Dia(3, 1), "1_1;2_3"), "2_3");
    EXPECT_EQ(PegarTipoESeqParcelaVendaPodeNegociar(Escrit, Venda, "1_1", {}, false), "Reforço (Seq. 1)=1_1");
    // The choice has to consist of such keys; other text throws.
    EXPECT_THROW(PodeNegociar({}, "1_1) or (1=1"), Exception);
    QString tipos, sequencias;
    // Splits the keys into two lists in which the same position belongs to the same key: 2 goes
    // with 3, and 0 with 1.
    SepararTipoParcelaSeqParcelaSelecionado("2_3;0_1", tipos, sequencias);
    EXPECT_EQ(tipos + '|' + sequencias, "2;0|3;1");
}

TEST_F(UmaVenda, OnlyListedRenegotiationsAreOffered)
{
    TnRespostas pessoa{"pSeqNegociacao=3", "Cancelar"};
    const TnSelecionarRenegociacao selecao(Escrit, Venda, "2;3");
    EXPECT_EQ(selecao.SelecionarNegociacaoVenda(), 3);
    EXPECT_EQ(selecao.SelecionarNegociacaoVenda(), 0);

    for (const int negociacao : {1, 2, 3})
        Grupo(ppParcela, negociacao, "1", negociacao);
    TnClientDataSet dados;
    // Counts the groups left once the filter has been added to a starting condition that alone
    // would let three through. The dataset merely supplies a field for the call; it is created the
    // first time and used again after that.
    const auto oferecidas = [&](const QString &lista) {
        QString filtro = "t_t.SEQNEGOCIACAO > 0";
        TnSelecionarRenegociacao(Escrit, Venda, lista)
            .DOFiltrar(dados.FieldCount() ? dados.Fields(0) : dados.AddField("X", ftInteger), filtro);
        return Valor("select count(*) from VENDAPARCELARECEBERCABGERAR t_t where " + filtro).AsInteger();
    };
    EXPECT_EQ(oferecidas("2;3"), 2);
    // An empty list offers nothing, not everything.
    EXPECT_EQ(oferecidas(""), 0);
}

TEST_F(UmaVenda, FormsShowTotalsAndAddUpTheirDetails)
{
    struct TnDetalheVenda : TnDMClientDataSet, IDMVendaDetalhe {
        void SomarDetalhe() override { ++somas; }
        int somas = 0;
    } detalhe;
    TnDMClientDataSet outro;
    TnFormulario form(detalhe), outroForm(outro);
    // Only a form whose module implements the detail interface is summed. Another module or a null
    // form is passed over without an error, so the count is 1.
    ChamarSomarDetalheVenda(&form);
    ChamarSomarDetalheVenda(&outroForm);
    ChamarSomarDetalheVenda(nullptr);
    EXPECT_EQ(detalhe.somas, 1);
    EXPECT_EQ(PegarIDMVenda(&outro), nullptr);

    CriarPanelTotalizador(form, "Total");
    // The returned name is what later finds this panel again when its value is set.
    const QString saldo = CriarPanelTotalizador(form, "Saldo");
    SetarValorTotalizador(&form, 1234.5, saldo, "#,##0.00");
    // An unknown name and a null form are both ignored, so the "Total" panel stays empty.
    SetarValorTotalizador(&form, 1, "EditOutro", "0");
    SetarValorTotalizador(nullptr, 1, saldo, "0");
    EXPECT_EQ(form.Totais()[0].Texto, "");
    // The format string is written with a comma for thousands and a point for decimals, but the
    // text comes out in the Brazilian way.
    EXPECT_EQ(form.Totais()[1].Texto, "1.234,50");
}
