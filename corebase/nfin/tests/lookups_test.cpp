/*
 * Checks the lookups and the SQL builders of the financial module against a small database. The
 * builders return query text or a filter fragment, which the tests run through Linhas to compare
 * rows joined by "|", with "-" for null. An empty text from a builder means there is nothing to
 * query or to filter. The rows inserted by each test include near misses, such as another office,
 * a date just outside the period or a closed title, so that a dropped condition shows up as an
 * extra row or a wrong sum.
 */
#include "nDialogos.h"
#include "nFinSFuncoes_U.h"
#include "nFinanceiroDeTeste.h"
#include "nFprFuncoes_U.h"
#include "nSelecao.h"

using namespace nFprFuncoes_U;
using namespace nFprTipos;

using Consultas = Financeiro;

TEST_F(Consultas, AnAccountIsFoundByClassificationOrAliasElseChosen)
{
    AbrirModulos();
    CriarEmpresa();
    // Two masks are in force: 9.99.9 when ProcurarConta gets company 0, and 9.9.9 for company 1.
    // Accounts 33 and 41 are reclassified to fit one mask each.
    Executar("insert into FPRCFGCONTA (MASCGRUPO3) values ('9.99.9')");
    Executar("insert into CFGPLANOESPEC (CODIGOEMPRESA, MASCGRUPO4) values (1, '9.9.9')");
    Executar("update FPRCONTA set CLASSIFCONTA = '3.03.1' where CODIGOCONTA = 33");
    Executar("update FPRCONTA set CLASSIFCONTA = '4.1.2' where CODIGOCONTA = 41");
    // Three accounts share the alias, but 3 is a group and 32 is moved to office 2 on the next
    // line, which leaves 31 as the match for office 1.
    Executar("update FPRCONTA set APELIDOCONTA = 'Aluguéis' where CODIGOCONTA in (3, 31, 32)");
    Executar("update FPRCONTA set CODIGOESCRITORIO = 2 where CODIGOCONTA = 32");
    Selecao().SetParam("CodigoEscrit", 1);
    // Two answers for the two searches at the end that find nothing and have to ask: the first
    // picks "Banco", the second gives up.
    TnRespostas respostas{"Banco", ""};
    EXPECT_EQ(ProcurarConta(0, "1,01"), "11");
    EXPECT_EQ(ProcurarConta(0, "3.031"), "33");
    EXPECT_EQ(ProcurarConta(1, "4.12"), "41");
    // The leading space, the small letter and the missing accent must not prevent a match with
    // "Aluguéis".
    EXPECT_EQ(ProcurarConta(0, " alugueis"), "31");
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    // The apostrophe must not break the SQL text; no alias matches, so the answer "Banco" decides
    // and gives 12.
    EXPECT_EQ(ProcurarConta(0, "d'água"), "12");
    // The same text found account 41 for company 1. Under the mask of company 0 it stays 4.12,
    // which no account has, and the empty answer returns an empty code.
    EXPECT_EQ(ProcurarConta(0, "4.12"), "");
    // The selection is shared, so the office set above would otherwise remain for later code.
    Selecao().LimparSelecao();
}

TEST_F(Consultas, AListedGroupStandsForAllBelowIt)
{
    // TIPOCONTA = 2 keeps group accounts out of the result, so a listed group shows up through the
    // accounts below it.
    const auto contas = [](const char *lista) {
        return Linhas("select C.CODIGOCONTA from FPRCONTA C where C.TIPOCONTA = 2 and " + MontarFiltroContasPorTipo(lista, "C")
                      + " order by 1");
    };
    // Group 3 expands to 31, 32 and 33, while 12 stands for itself. The next line gives a range
    // with both ends included.
    EXPECT_EQ(contas("3;12"), "12|31|32|33");
    EXPECT_EQ(contas("31..32"), "31|32");
    // An unknown code must give a filter that matches nothing. An empty list differs from it: it
    // gives no filter at all.
    EXPECT_EQ(contas("99"), "");
    EXPECT_EQ(MontarFiltroContasPorTipo("", "C"), "");
    // Centre 9 has classification 2, which is above the 2.01 of centre 2. The query has no
    // condition on the type, so the group itself is listed too.
    Executar("insert into FPRCENTROCUSTO values (9, '2', 1, 'Litoral')");
    EXPECT_EQ(Linhas("select CODIGOCENTROCUSTO from FPRCENTROCUSTO U where " + MontarFiltroCentrosCustoPorTipo("9", "U") + " order by 1"),
              "2|9");
}

TEST_F(Consultas, OpenTitlesAndReceiptsAreListedOnce)
{
    CriarPessoa(8, "Bia");
    for (
        const char *sql : {
            "insert into EVENTO (CODIGOEVENTO, DSEVENTO) values (1, 'Aluguel')",
            "insert into TITULOS values (1, 1, 7, '2024-03-05', null, 1, 0, 900)",
            "insert into TITULOS values (1, 2, 7, '2024-03-05', null, 1, 1, 1)",
            "insert into TITULOS values (1, 3, 8, '2024-03-31', null, -1, 2, 500)",
            "insert into TITULOS values (1, 4, 8, '2024-04-01', null, -1, 0, 1)",
            "insert into TITULOS values (2, 5, 1, '2024-03-05', null, 1, 0, 2)",
            "insert into TITULOSBAIXA (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, VLRNOMINAL) values (1, 3, 1, 200)",
            "insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, DTVENCIMENTO, DTREPASSE, VLRALUGUEL) values (1, 1, '2024-03-05', '2024-03-10', 900)",
            "insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, DTVENCIMENTO, DTREPASSE, VLRALUGUEL) values (1, 2, '2024-03-30', '2024-04-04', 700)",
            "insert into RECIBOTITULOS values (1, 1, 1, null, 7, 2)",
            "insert into FPRCONTARECEBERCAB (CODIGOESCRIT, CODIGORECEBERCAB) values (1, 1)",
            "insert into FPRCONTAPAGARCAB (CODIGOESCRIT, CODIGOPAGARCAB) values (1, 1)",
        })
        Executar(sql);
    // The amounts carry their sign in OPERACAO: person 8 has 900 - 90 = 810 on receipt 1, and
    // person 7 has 600 + 100 = 700 on receipt 2.
    for (const VariantList &linha : std::vector<VariantList>{{1, 1, 1, 7, 2, 1, 900},
                                                             {1, 1, 2, 8, 1, 1, 900},
                                                             {1, 1, 3, 8, 1, -1, 90},
                                                             {1, 2, 1, 7, 2, 1, 600},
                                                             {1, 2, 2, 7, 2, 1, 100},
                                                             {1, 2, 3, 8, 1, 1, 700}})
        InsertRegistro("RECIBOEVENTO", "CODIGOESCRIT, CODIGORECIBO, SEQ, CODIGOPESSOAFIN, TIPOPESSOA, OPERACAO, VLRLANC", linha);
    // One receivable and one payable for each of three situations; those in situation 2 are the
    // ones expected as open.
    for (const int situacao : {2, 3, 4}) {
        InsertRegistro("FPRCONTARECEBER",
                       "CODIGOESCRIT, CODIGORECEBERCAB, CODIGORECEBER, SITUACAOREC, CODIGOPESSOAFIN, DATAVENCIMENTOREC, SALDOREC",
                       {1, 1, situacao, situacao, 7, Dia, 40});
        InsertRegistro("FPRCONTAPAGAR",
                       "CODIGOESCRIT, CODIGOPAGARCAB, CODIGOPAGAR, SITUACAOPAG, CODIGOPESSOAFIN, DATAVENCIMENTOPAG, SALDOPAG",
                       {1, 1, situacao, situacao, 8, Dia, 50});
    }
    const auto titulos = [](const std::vector<int64_t> &origens, int64_t escritorio, bool abertos = true,
                            const char *coluna = "DTREPASSE") {
        return SelectTitulos(origens, escritorio, EncodeDate(2024, 3, 1), EncodeDate(2024, 3, 31), abertos, coluna);
    };
    // Title 3 shows 500 - 200 = 300 after its partial write-off. Receipt 1 is linked to title 1,
    // so Ana's 900 appears once, as the title. Bia's 700 of receipt 2 is missing because its
    // DTREPASSE, 4 April, is past the period.
    EXPECT_EQ(Linhas(titulos({1, 3}, 1)),
              "0 1 8 Bia 3 31/03/2024 300 -1 1|1 1 7 Ana 1 05/03/2024 900 1 1|1 1 8 Bia - 10/03/2024 810 -1 1|"
              "2 1 7 Ana - 30/03/2024 700 1 1");
    EXPECT_EQ(Linhas(titulos({2}, 1)), "0 1 7 Ana 2 05/03/2024 40 1 2|0 1 8 Bia 2 05/03/2024 50 -1 2");
    // Office 0 stands for every office: the four rows of origin 1, the two of origin 2, and title
    // 5 of office 2 make 7.
    EXPECT_EQ(ExecutarSQL(titulos({1, 2}, 0))->RecordCount(), 7);
    EXPECT_EQ(titulos({3, 4}, 1), "");
    EXPECT_EQ(titulos({1, 2}, 1, false), "");
    // The column name becomes part of the SQL text, so anything that is not an accepted column
    // must raise an exception.
    EXPECT_THROW(titulos({1}, 1, true, "1; drop"), Exception);
}

TEST_F(Consultas, TheCashFlowShowsWhatReachedAccountsThatHoldMoney)
{
    nFprEntidadeTransacao::TTransacao t;
    // The defaults describe a plain entry of office 1 on Dia; the later calls vary one or two of
    // them to fall outside a filter.
    const auto salvar = [&](double valor, int origem = olFinanceiro, int64_t escritorio = 1, int dias = 0) {
        Montar(t, Aluguel, valor);
        t.CodigoEscrit = escritorio;
        t.CodigoPessoaFin = 7;
        t.DataTransacao += dias;
        t.Destino[0].OrigemLcto = origem;
        t.Salvar();
    };
    salvar(100);
    salvar(20, olLocacao);
    salvar(-3);
    salvar(1000, olFinanceiro, 2);
    salvar(5000, olFinanceiro, 1, 1);
    // Entries are summed by day and direction: 100 + 20 = 120 in and 3 out. Office 2 and the next
    // day stay out. The rent side of the same transactions is not counted.
    EXPECT_EQ(Linhas(SelectRecebimentosEPagamentos("1;2", 1, "", "", Dia, Dia)), "05/03/2024 -1 3|05/03/2024 1 120");
    // Origin 2 drops the 20, office 0 adds the 1000 of office 2, and the last filter leaves out
    // the payment of 3, so 100 + 1000 = 1100.
    EXPECT_EQ(Linhas(SelectRecebimentosEPagamentos("2", 0, "12", "1", Dia, Dia)), "05/03/2024 1 1100");
    EXPECT_EQ(Linhas(SelectRecebimentosEPagamentos("", 1, "11", "", Dia, Dia)), "");
    EXPECT_EQ(Linhas(SelectDetRecebimentosEPagamentos("1", 1, "", "", Dia, Dia)), "05/03/2024 7 Ana 20 1 -  2");
}

TEST_F(Consultas, TextsOfTheModule)
{
    // Values are split at "|" and fill the brackets in order, whatever the names inside them. A
    // bracket without a value disappears, and brackets that come in with a value are left as text.
    EXPECT_EQ(MontarHistoricoCaixa("Pago [doc] de [nome][resto].", "12 [a]|Ana"), "Pago 12 [a] de Ana.");
    EXPECT_EQ(MontarHistoricoCaixa("Sem [ fim", "x"), "Sem [ fim");
    EXPECT_EQ(TFprListDescricao::DescricaoTipoAcerto(taIntegracaoIncorporacao), "Integração Incorporação");
    // Situations without a description here give an empty text instead of an error.
    EXPECT_EQ(TFprListDescricao::PegarSituacaoDoc(sdAbertaLoc) + TFprListDescricao::PegarSituacaoDoc(6), "");
    EXPECT_TRUE(nFinSFuncoes_U::ArquivoIntegracaoFinFpr().endsWith("/ConversaoFinanceirobanco.fdb.txt"));
    Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (7, 1, 7, 'ana@x.com')");
    EXPECT_EQ(Linhas(SelectFunctionEmailsPessoaFinanceiro("7")), "ana@x.com");
}
