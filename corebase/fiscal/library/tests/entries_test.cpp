/*
 * Runs the fiscal helpers that read, check and delete rows against a test database. The fixture
 * gives every test company 1, two persons and the fiscal year 2024, with establishment 2 set to
 * post to the accounts; small helpers then add posted entries, provisional entries and invoices.
 * TnRespostas stands for the person at the screen: it hands out its answers in order and keeps the
 * questions, so a test can also prove that nothing was asked. Session settings such as Interativo
 * and CodigoUsuario are shared beyond a single call, so their order within a test matters.
 */
#include "nBlockCommand.h"
#include "nCadastrosDeTeste.h"
#include "nDialogos.h"
#include "nFisDMControleContabil_U.h"
#include "nFisSfuncoesChaveAcesso_U.h"
#include "nFisSfuncoesCodigos_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nFisSfuncoesDuplicatas_U.h"
#include "nFisSfuncoesNotaFiscal_U.h"
#include "nFisSfuncoesRegistros_U.h"
#include "nFisSfuncoesTabelas_U.h"
#include "nDireitoUsuario.h"
#include "nPrograma.h"
#include "nUsuarioLimitado.h"
#include "nUtilitarios.h"
#include <gmock/gmock.h>

using namespace nFisSfuncoes_U;

namespace {

// Lies within the fiscal year 2024 of the fixture, in a month that no test blocks.
const TDateTime Dia = EncodeDate(2024, 3, 10);

// The rows that posting depends on. Establishment 1 gets no row in CFGESTABFIS and so counts as
// one that doesn't post.
class FiscalEntries : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa();
        CriarEstabelecimento(1, 2);
        // Both persons have the same federal registration, so only CODIGOPESSOA tells their rows
        // apart.
        for (const int pessoa : {123, 124})
            Executar("insert into PESSOA (CODIGOPESSOA, INSCRFEDERAL) values (?, '11.444.777/0001-61')", {pessoa});
        Executar("insert into CFGEMPRESACTB (CODIGOEMPRESA, DATAINICIALEXERC, DATAFINALEXERC) values (1, '2024-01-01', '2024-12-31')");
        Executar("insert into CFGESTABFIS (CODIGOEMPRESA, CODIGOESTAB, CONTABILIZA) values (1, 2, 1)");
    }
    // Adds a posted entry. CHAVEORIGEM is what ties it to its fiscal document, and the helpers
    // under test find it by that key or its beginning.
    void Contabilizar(const QString &chave)
    {
        InsertRegistro("LCTOCTB", "CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOCTB, VALORLCTOCTB, DATALCTOCTB, DATAHORALCTOCTB, CHAVEORIGEM",
                       {1, 2, ++ultimo, 10, Dia, Dia, chave});
    }
    // The same key in the provisional table, which counts as posted work in its own right when a
    // document is redone.
    static void Provisorio(const QString &chave) { InsertRegistro("LCTOTMPCTB", "CODIGOEMPRESA, CHAVEORIGEM, SEQ", {1, chave, 1}); }
    // lado is "ENT" or "SAI" and completes the names of the table and its key column. Invoices
    // differ only in side, key, number and series; person 123, the total of 100.50 and the issue
    // date two days before the entry are the same for all.
    static void Nota(const QString &lado, int chave, int numero, const Variant &serie = {})
    {
        InsertRegistro("LCTOFIS" + lado,
                       "CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOFIS" + lado
                           + ", NUMERONF, ESPECIENF, SERIENF, CODIGOPESSOA, DATALCTOFIS, DATAEMISSAO, VALORCONTABIL, CDMODELO",
                       {1, 2, chave, numero, "NF", serie, 123, Dia, Dia - 2, 100.5, "55"});
    }
    /// A user whose group withholds the right to post, in a company that has opened no period for such users.
    static void LimitarUsuario() { EntrarSemDireitos({"DireitoLctoCtb"}); }
    // Gives the text of the refusal, or an empty text when the action goes through, so one
    // comparison covers both outcomes. Only Exception is caught; anything else still fails the
    // test.
    static std::string Recusa(const std::function<void()> &acao)
    {
        try {
            acao();
        } catch (const Exception &erro) {
            return erro.what();
        }
        return {};
    }
    // Last key given to a posted entry. GoogleTest builds a new fixture for each test, so it
    // starts from 0 again.
    int ultimo = 0;
};

}

TEST_F(FiscalEntries, WhatIsPostedIsRedoneOnlyWhenThePersonAgrees)
{
    Contabilizar("ME0000000010");
    Provisorio("ME0000000011");
    // The answers go to the three calls that ask. The first two calls below ask nothing:
    // establishment 1 doesn't post, and key 12 has no entries.
    TnRespostas pessoa{"Não", "Sim", "Não"};
    EXPECT_TRUE(RefazerContabilizacao(1, 1, Dia, "ME0000000010")) << "establishment 1 doesn't post";
    EXPECT_TRUE(RefazerContabilizacao(1, 2, Dia, "ME0000000012"));
    EXPECT_FALSE(RefazerContabilizacao(1, 2, Dia, "ME0000000010"));
    EXPECT_TRUE(RefazerContabilizacao(1, 2, Dia, "ME0000000010"));
    // Key 11 has only a provisional entry, and that is enough to ask.
    EXPECT_FALSE(RefazerContabilizacao(1, 2, Dia, "ME0000000011"));
    // With the setting at 2 the provisional entry no longer raises a question. LiberarUtilitarios
    // comes between the change and the call that relies on it.
    Executar("update CFGESTABFIS set CONTABILIZA = 2");
    LiberarUtilitarios();
    EXPECT_TRUE(RefazerContabilizacao(1, 2, Dia, "ME0000000011"));
    // Without a person at the screen even a posted key is redone unasked. The flag is set back
    // afterwards, and the count of three proves that the last two calls put no question.
    nDMConexao.Interativo = false;
    EXPECT_TRUE(RefazerContabilizacao(1, 2, Dia, "ME0000000010"));
    nDMConexao.Interativo = true;
    EXPECT_EQ(pessoa.Perguntas.size(), 3);
}

TEST_F(FiscalEntries, ALimitedUserTouchesNoAccounts)
{
    using testing::HasSubstr;
    Contabilizar("ME0000000010");
    // Gives the refusal for a day, or an empty text. The cases go from the widest condition to the
    // narrowest: does the establishment post, is the day in the fiscal year, is the period
    // blocked, may the user post.
    const auto validar = [](int estab, TDateTime dia) {
        return Recusa([=] { ValidaContabilizacaoUsuarioPeriodoBloqueado(1, estab, dia); });
    };
    EXPECT_THAT(validar(1, Dia), HasSubstr("não utiliza"));
    EXPECT_THAT(validar(2, EncodeDate(2023, 12, 31)), HasSubstr("exercício social"));
    EXPECT_THAT(validar(2, EncodeDate(2025, 1, 1)), HasSubstr("exercício social"));
    // The time of day doesn't push the last day out of the year: 9:00 on 31 December still counts.
    EXPECT_EQ(validar(2, EncodeDateTime(2024, 12, 31, 9, 0, 0)), "");
    // The same last day that has just passed is now refused, so the refusal can come only from
    // this row.
    Executar("insert into PERIODOBLOQAPURACAO values (1, 2, 104, '2024-12-01', '2024-12-31')");
    EXPECT_THAT(validar(2, EncodeDate(2024, 12, 31)), HasSubstr("Contabilização Bloqueada no Período de 01/12/2024"));
    // Dia is in March, outside the blocked December, so from here on the user's limit is the
    // reason.
    LimitarUsuario();
    EXPECT_THAT(validar(2, Dia), HasSubstr("período válido para lançamentos contábeis.\r\nO período liberado"));
    EXPECT_THAT(Recusa([] { RefazerContabilizacao(1, 2, Dia, "ME0000000010"); }), HasSubstr("limitado no módulo da contabilidade.\r\n"));
    EXPECT_THAT(Recusa([] { ValidarExclusaoDuplicParcPgto(1, 2, Dia, "ME", true); }), HasSubstr("limitado no módulo Contabilidade.\r\n"));
    // The limited user belongs to the session, not to the fixture, so the test takes it back
    // itself.
    nDMConexao.CodigoUsuario = 0;
}

TEST_F(FiscalEntries, APostedPeriodIsKnownByItsKeys)
{
    Contabilizar("ME0000000010");
    // An empty prefix accepts any key, while "ME" and "MS" must match its beginning. Establishment
    // and days narrow the search as well.
    EXPECT_TRUE(TnFisValidacaoContabil(1, 2, Dia, Dia).TemLctoFisContabilizado(""));
    EXPECT_TRUE(TnFisValidacaoContabil(1, 2, Dia, Dia).TemLctoFisContabilizado("ME"));
    EXPECT_FALSE(TnFisValidacaoContabil(1, 2, Dia, Dia).TemLctoFisContabilizado("MS"));
    EXPECT_FALSE(TnFisValidacaoContabil(1, 1, Dia, Dia).TemLctoFisContabilizado(""));
    EXPECT_FALSE(TnFisValidacaoContabil(1, 2, Dia + 1, Dia + 9).TemLctoFisContabilizado(""));
    // With either flag off the call gives false. The first false lets || go on to the second call,
    // so both are really made.
    EXPECT_FALSE(ExcluirLctosContabilizados(1, "ME%", true, false) || ExcluirLctosContabilizados(1, "ME%", false, true));
    EXPECT_TRUE(ExcluirLctosContabilizados(1, "ME%", true, true));
}

TEST_F(FiscalEntries, ADuplicateTakesTheEntriesOfAllItsInstalmentsAndNoOthers)
{
    // A DP key holds the person in 8 places, the duplicate in 10, the instalment in 2 and the
    // sequence: person 123, duplicate 55, "01", 1. A DR key has the establishment in 4 places
    // instead of the person. So duplicate 56 and person 124 are the neighbours that must survive,
    // and the instalment "A " shows that it need not be a number.
    for (const char *chave : {"DP000001230000000055011", "DP000001230000000055A 2", "DP000001230000000056011", "DP000001240000000055011",
                              "DR00020000000055011", "DR00020000000055021", "DR00020000000056011"}) {
        Contabilizar(chave);
        Provisorio(chave);
    }
    TnClientDataSet duplicatas;
    duplicatas.FieldDefs = {{"CHAVEDUPLICATAENT", ftInteger}, {"CHAVEDUPLICATASAI", ftInteger}, {"CODIGOPESSOA", ftInteger}};
    duplicatas.CreateDataSet();
    duplicatas.AppendRecord({55, 55, 123});
    // Joins the keys left in a table, sorted in the inner query so that two tables can be compared
    // as text.
    const auto restam = [](const QString &tabela) {
        return Valor("select list(CHAVEORIGEM) from (select CHAVEORIGEM from " + tabela + " order by 1)");
    };

    EXPECT_FALSE(ExcluirLctosContabilizadosDup(nullptr, 1, 2, true, true));
    EXPECT_TRUE(ExcluirLctosContabilizadosDup(&duplicatas, 1, 2, true, true));
    EXPECT_TRUE(ExcluirLctosContabilizadosDup(&duplicatas, 1, 2, true, false)) << "although the dataset has the customer";
    EXPECT_EQ(restam("LCTOCTB"), "DP000001230000000056011,DP000001240000000055011,DR00020000000056011");

    // The helpers only put their deletions into the block. All 7 provisional rows are therefore
    // still there until ExecutarComTransacao runs both sides in one transaction, after which the
    // same three keys remain as among the posted entries.
    TBlockCommand bloco;
    ExcluirLctosContabilizadosDupLctoTmpCtbEntradas(&duplicatas, 1, 2, bloco);
    ExcluirLctosContabilizadosDupLctoTmpCtbSaidas(&duplicatas, 1, 2, bloco);
    EXPECT_EQ(PegarQtdRegistro("LCTOTMPCTB"), 7);
    bloco.ExecutarComTransacao();
    EXPECT_EQ(restam("LCTOTMPCTB"), restam("LCTOCTB"));
}

TEST_F(FiscalEntries, DeletingAsksOnlyAboutWhatIsPosted)
{
    Contabilizar("DP000001230000000055011");
    Contabilizar("DP0000012300000000551011");
    // Duplicate 55 has posted payments for instalments 01 and 101, sequence 1 each. "00" stands
    // for all instalments, so it asks for person 123 but not for 124. With Like the sequence isn't
    // compared; without it, sequence 2 of instalment 01 finds nothing.
    const struct {
        const char *Parcela;
        int Seq, Pessoa;
        bool Like, Pergunta;
    } casos[] = {{"00", 0, 123, true, true},  {"00", 0, 124, true, false},  {"1", 0, 123, true, true},    {"02", 0, 123, true, false},
                 {"01", 1, 123, false, true}, {"01", 2, 123, false, false}, {"102", 0, 123, true, false}, {"101", 0, 123, true, true}};
    for (const auto &caso : casos) {
        TnRespostas pessoa{"Cancelar"};
        // The answer is always to cancel, so the result is false exactly when a question was put,
        // and true when there was nothing to ask. Hence the two must differ.
        EXPECT_NE(ValidarExclusaoDuplicParcPgto(1, 2, Dia, "E", 55, caso.Parcela, caso.Seq, caso.Pessoa, caso.Like), caso.Pergunta)
            << caso.Parcela;
    }
}

TEST_F(FiscalEntries, AnEmptyAmountHidesNoPaymentAndNoWithheldTax)
{
    for (const bool entrada : {true, false}) {
        // The duplicates of entries have the person in their key, those of exits don't.
        const QString lado = entrada ? "ENT" : "SAI",
                      chave = "CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATA" + lado + (entrada ? ", CODIGOPESSOA" : "");
        // Puts the key in front of the other values in the order of the columns in chave. The
        // person goes in first and company, establishment and duplicate then before it, giving 1,
        // 2, duplicate, 123 for entries.
        const auto valores = [&](int duplicata, VariantList outros) {
            if (entrada)
                outros.insert(outros.begin(), 123);
            outros.insert(outros.begin(), {1, 2, duplicata});
            return outros;
        };
        // Invoice 10 has a payment of 50, invoice 11 one of 0, and both have a null discount. In
        // SQL a sum with null is null, so adding the two columns as they are would lose the 50.
        for (const int numero : {10, 11}) {
            Nota(lado, numero, numero);
            InsertRegistro("DUPLICATA" + lado, chave + ", CHAVELCTOFIS" + lado, valores(numero, {numero}));
            InsertRegistro("DUPLICATA" + lado + "PARCELA", chave + ", NUMEROPARCELA", valores(numero, {"01"}));
            InsertRegistro("DUPLICATA" + lado + "PGTO", chave + ", NUMEROPARCELA, SEQ, VALORPAGO, VALORDESCONTO",
                           valores(numero, {"01", 1, numero == 10 ? 50 : 0, {}}));
        }
        EXPECT_TRUE(VerificarPgtosDuplicLcto(1, 10, entrada));
        EXPECT_FALSE(VerificarPgtosDuplicLcto(1, 11, entrada));
        // Counts the deleted duplicates: invoice 11 has one, and its payment of 0 doesn't hold it
        // back.
        EXPECT_EQ(ExcluirDuplicatasLcto(1, 11, entrada), 1);

        // The last value, 2, fills the row's own key for entries and the establishment for exits.
        // INSS is left null, and the sum must still be 1.50 + 0.65 = 2.15.
        InsertRegistro("LCTOFIS" + lado + "RETIDO",
                       "CODIGOEMPRESA, CHAVELCTOFIS" + lado + ", VALORIRRF, VALORPIS, VALORINSS"
                           + (entrada ? ", CHAVELCTOFISENTRETIDO" : ", CODIGOESTAB"),
                       {1, 10, 1.5, 0.65, {}, 2});
        EXPECT_DOUBLE_EQ(GetValorRetidoDeducaoDuplicata(1, 10, entrada), 2.15);
        // With the last flag the IRRF is left out and 0.65 remains.
        EXPECT_DOUBLE_EQ(GetValorRetidoDeducaoDuplicata(1, 10, entrada, true), 0.65);
        EXPECT_EQ(GetValorRetidoDeducaoDuplicata(1, 11, entrada), 0);
    }
    // These rows carry no key of an invoice, only its number, kind, date and person. Both have
    // number 11, but the invoice is of person 123, so the result is 3 and not 6.
    for (const int pessoa : {123, 124})
        InsertRegistro("LCTOFISENTRETIDO",
                       "CODIGOEMPRESA, CHAVELCTOFISENTRETIDO, NUMERONF, ESPECIENF, DATALCTOFIS, CODIGOPESSOA, VALORCSLL",
                       {1, pessoa, 11, "NF", Dia, pessoa, 3});
    EXPECT_EQ(GetValorRetidoDeducaoDuplicata(1, 11, true), 3) << "found by its invoice";
}

TEST_F(FiscalEntries, AnInvoiceIsFoundByEachOfItsFilters)
{
    // Two entries and an exit share number 500, so a search must rely on series, side and the
    // other filters to tell them apart.
    Nota("ENT", 10, 500, "1");
    Nota("ENT", 11, 500);
    Nota("SAI", 20, 500);
    Executar("update LCTOFISENT set SUBSERIENF = 'AB' where CHAVELCTOFISENT = 10");
    using TnBusca = TnProcurarNotaFiscalDB;
    // Fills the filters common to all cases and lets ajuste override them last. After a hit the
    // object holds the date, person and key of the invoice found, even if another person was asked
    // for; after a miss ChaveLcto is -1.
    const auto procurar = [](TnBusca &&busca, const std::function<void(TnBusca &)> &ajuste) {
        busca.Movimento = "A";
        busca.CodigoEmpresa = 1;
        busca.CodigoEstab = 2;
        busca.NumeroNF = 500;
        busca.EspecieNF = "NF";
        busca.CodigoPessoa = 123;
        ajuste(busca);
        const bool achou = busca.EncontrouNotaFiscalLcto();
        EXPECT_EQ(achou, busca.DataLcto == Dia && busca.CodigoPessoa == 123 && busca.ChaveLcto > 0);
        return busca.ChaveLcto;
    };
    // Turns on total, issue date and period together; the total is typed with a decimal comma.
    // DataLcto of 15 February finds the entry of 10 March, whereas Dia itself, tried in the last
    // case, doesn't.
    const auto tudo = [](TnBusca &b) {
        b.IncluirValorContabil = b.IncluirDataEmissao = b.FiltroPeriodo = true;
        b.ValorContabil = "100,50";
        b.DataEmissao = Dia - 2;
        b.DataLcto = EncodeDate(2024, 2, 15);
    };
    // Without a series only invoice 11 fits, which has none. The stored sub-series "AB" is found
    // by "ABCD". For exits the person is ignored until FiltroCliente is set. With IncluirData an
    // entry one day before the given date is still found, one a day after it isn't.
    const std::pair<int64_t, std::function<void(TnBusca &)>> casos[] = {
        {11, [](TnBusca &) {}},
        {10, [](TnBusca &b) { b.SerieNF = "1", b.SubSerieNF = "ABCD"; }},
        {-1, [](TnBusca &b) { b.CodigoPessoa = 124; }},
        {-1, [](TnBusca &b) { b.CodigoEstab = 1; }},
        {20, [](TnBusca &b) { b.Movimento = "B", b.CodigoPessoa = 124; }},
        {-1, [](TnBusca &b) { b.Movimento = "B", b.CodigoPessoa = 124, b.FiltroCliente = true; }},
        {11, [](TnBusca &b) { b.IncluirData = true, b.DataLcto = Dia + 1, b.CodigoModelo = "55"; }},
        {-1, [](TnBusca &b) { b.IncluirData = true, b.DataLcto = Dia - 1; }},
        {-1, [](TnBusca &b) { b.IncluirData = true, b.DataLcto = Dia, b.CodigoDocSintegra = 3; }},
        {-1, [](TnBusca &b) { b.IncluirData = b.IncluirDataCFe = true, b.DataLcto = Dia, b.DataLctoCFe = Dia + 1; }},
        {11, tudo},
        {-1, [&](TnBusca &b) { tudo(b), b.ValorContabil = "100,51"; }},
        {-1, [&](TnBusca &b) { tudo(b), b.DataLcto = Dia; }},
    };
    for (const auto &caso : casos)
        EXPECT_EQ(procurar(TnBusca(), caso.second), caso.first) << "case " << &caso - casos;
    // Cases 4 and 1 are used again by position, so a case put before them changes what is tested
    // here. This class compares the customer of an exit even without FiltroCliente.
    EXPECT_EQ(procurar(TnProcurarNotaFiscalDBIntegraFinanceiro(), casos[4].second), -1) << "another customer";
    EXPECT_EQ(procurar(TnProcurarNotaFiscalDBIntegraFinanceiro(), casos[1].second), -1) << "three letters of the sub-series";

    Executar("update LCTOFISENT set CHAVENFEENT = '4224' where CHAVELCTOFISENT = 10");
    // No invoice has number 9, so only the access key can find number 10, and it is consulted only
    // while the setting is on.
    for (const bool verifica : {true, false}) {
        CriarINIProduto().Gravar("Config", "VerificarChaveImportacaoNfe", verifica ? "1" : "0");
        EXPECT_EQ(procurar(TnBusca(), [](TnBusca &b) { b.NumeroNF = 9, b.Chave = "4224"; }), verifica ? 10 : -1);
    }
}

TEST_F(FiscalEntries, AnAccessKeyNamesItsIssuer)
{
    // The state supplies the first two digits of the key: PR gives 41.
    Executar("update PESSOA set SIGLAESTADO = 'PR' where CODIGOPESSOA = 123");
    EXPECT_EQ(GerarChaveAcessoEntrada(123, Dia, "55", "1", "7"), "4124031144477700016155001000000007");
    // Person 9 doesn't exist, so state and registration are filled with zeros and the key keeps
    // its length.
    EXPECT_EQ(GerarChaveAcessoEntrada(9, Dia, "55", "1", "7"), "0024030000000000000055001000000007");
    EXPECT_TRUE(ValidarChaveAcessoSaida(1, 2, Dia, "55", "1", "7", "42240311222333000262550010000000071999999990"));
    // Only the establishment differs from the call before: the key holds the registration of
    // establishment 2, so it can't belong to 1.
    EXPECT_FALSE(ValidarChaveAcessoSaida(1, 1, Dia, "55", "1", "7", "42240311222333000262550010000000071999999990"));
}

TEST_F(FiscalEntries, AProductHadTheNameThatItsNextChangeReplaced)
{
    Executar("insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO) values (1, 5)");
    // Each row keeps the value that was replaced on its date. The rows are inserted out of order,
    // and the one for field 3 lies nearest to Dia, so a search must heed both date and field.
    for (const VariantList &mudanca : {VariantList{2, Dia + 20, "Segundo"}, {2, Dia + 10, "Primeiro"}, {3, Dia + 5, "Outro campo"}})
        Executar("insert into SPEDFIS0205 (CODIGOEMPRESA, CODIGOPRODUTO, NUMCAMPO, DATAALTER, VLRANTERIOR) values (1, 5, ?, ?, ?)",
                 mudanca);
    // On day 0 the next change is that of day 10, which replaced "Primeiro". On day 10 that change
    // already holds, so the one of day 20 tells the name; after it there is none and the current
    // name applies.
    for (const auto &[dias, nome] : {std::pair{0, "Primeiro"}, {10, "Segundo"}, {20, "Atual"}})
        EXPECT_EQ(VerificarHistoricoAlteracao0205GetValorItem("5", "Atual", 1, Dia + dias), nome);
}

TEST_F(FiscalEntries, ATableKnowsTheTaxesAndVariablesOfItsRules)
{
    // The values are table, sequence, variable and establishment. Table 1 comes twice, hence
    // "update or insert" for its head.
    for (const VariantList &linha : {VariantList{1, 1, "vlrICMS", 0}, {1, 2, "vlrIPI", 2}, {2, 1, "VLRCONTABIL", 0}}) {
        Executar("update or insert into TABELACTBFIS (CODIGOEMPRESA, CODIGOTABCTBFIS) values (1, ?)", {linha[0]});
        Executar(
            "insert into TABELACTBFISLCTOCTB (CODIGOEMPRESA, CODIGOTABCTBFIS, SEQ, REGRAVALORLCTOCTB, CODIGOESTAB) values (1, ?, ?, ?, ?)",
            linha);
    }
    auto &tabelas = nFisDMControleContabil_U::ControleContabil();
    EXPECT_FALSE(tabelas.ChecarImposto(1, 1, 1)) << "not loaded yet";
    // Table 1 has a rule with an establishment of its own, table 2 has none. These two calls also
    // load the tables; the check before them finds nothing.
    EXPECT_TRUE(tabelas.ChecarTabelaCtbEstabDist(1, 1));
    EXPECT_FALSE(tabelas.ChecarTabelaCtbEstabDist(1, 2));
    EXPECT_TRUE(tabelas.ChecarImposto(1, 1, 1) && tabelas.ChecarImposto(1, 1, 10) && tabelas.ChecarImposto(1, 2, 96));
    EXPECT_FALSE(tabelas.ChecarImposto(1, 1, 96) || tabelas.ChecarImposto(1, 1, 2) || tabelas.ChecarImposto(1, 2, 1));
    // Drops table 1 alone from what is loaded; table 2 still answers.
    tabelas.AtualizarTabelaCtb(1, 1);
    EXPECT_FALSE(tabelas.ChecarImposto(1, 1, 10));
    EXPECT_TRUE(tabelas.ChecarImposto(1, 2, 96));

    TnRespostas pessoa;
    // No message comes from this call: the rule has the variable as "VLRCONTABIL", and letter case
    // is ignored.
    VerificarTabelaCtbVariavel(1, 2, "vlrContabil");
    VerificarTabelaCtbVariavel(1, 1, "vlrICMS");
    EXPECT_EQ(pessoa.Perguntas,
              QStringList{"A contabilização deste valor é realizada através da variável \"vlrICMS\", que não foi "
                          "encontrada na tabela contábil 1."});
}

TEST_F(FiscalEntries, EntriesListTheTablesThatHangOnThem)
{
    const QStringList &entradas = GetListaTabelasDependentesEntrada();
    EXPECT_TRUE(entradas.contains("LCTOFISENTCFOP"));
    // The table itself isn't among its dependents, nor are tables of the other side.
    EXPECT_FALSE(entradas.contains("LCTOFISENT") || entradas.contains("LCTOFISSAICFOP"));
    EXPECT_TRUE(GetListaTabelasDependentesSaida().contains("LCTOFISSAICFOP"));
    EXPECT_EQ(GetListaTabelasDependentes("SPEDFIS0205"), QStringList());
}

TEST_F(FiscalEntries, PersonsAndCurrenciesAreAskedInTheirOwnTables)
{
    Executar("update PESSOA set PRODUTRURAL = '1' where CODIGOPESSOA = 123");
    EXPECT_TRUE(EhProdutorRural(123));
    EXPECT_FALSE(EhProdutorRural(124) || EhProdutorRural(9));
    // Establishment 9 doesn't exist and adds an empty text.
    EXPECT_EQ(GetInscrFederalEstab(1, 2) + GetInscrFederalEstab(1, 9), "11.222.333/0002-62");

    // Currency 90 is in both tables with different values, so the answer shows which was read:
    // MOEDA for product 0, FPRMOEDA for product 2.
    Executar("insert into MOEDA (CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO, NUMERODECIMAL) values (90, 'UFIR', 2, 4)");
    Executar("insert into FPRMOEDA (CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO, NUMERODECIMAL) values (90, 'CUB', 1, 3)");
    for (const auto &[produto, esperado] : {std::pair{0, std::pair{2, 4}}, {2, {1, 3}}}) {
        Programa().Produto = produto;
        EXPECT_EQ(std::pair(GetTipoCotacaoMoeda(90), GetCasasDecimaisMoeda(90)), esperado);
    }
    EXPECT_EQ(GetCasasDecimaisMoeda(91), 0);
}
