/*
 * Checks how rows tied to a master record are found, deleted or given a new code, whether a
 * foreign key or only a column name ties them. TnGrafoTabelas answers which tables depend on
 * which, and TnCopiarTabelas does the work through Rodar. The tests build rows for companies,
 * establishments, accounts and people, run one operation, and compare what is left as sorted
 * lists. Tables beginning with T_ are made here, most of them without a foreign key to the master,
 * so that column names must carry the link.
 */
#include "nCadastrosDeTeste.h"
#include "nCopiarTabelas.h"
#include "nEstruturaSQL.h"
#include "nUtilDB.h"

namespace {

class Dependencies : public BancoDeTeste {
protected:
    /// A posted entry in each of two establishments, and a tax option that no foreign key ties to them.
    static void CriarContabilidade(int empresa)
    {
        CriarEmpresa(empresa);
        CriarEstabelecimento(empresa, 2);
        for (const int n : {1, 2})
            Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (?, ?, '1')", {empresa, n});
        Executar("insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO) values (?, 5)", {empresa});
        for (const int n : {1, 2}) {
            // :N is used twice but bound once, so three values serve four places. The origin 3 - n
            // is the other establishment: entry 1 has origin 2 and entry 2 has origin 1.
            Executar(
                "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, CODIGOESTABORI, DATALCTOCTB, TIPOLANCAMENTO, CONTACTBDEB, "
                "CONTACTBCRED, VALORLCTOCTB, DATAHORALCTOCTB, CODIGOUSUARIO) "
                "values (:E, :N, :N, :ORI, '2024-03-01', 'LN', 1, 2, 10, current_timestamp, 0)",
                {empresa, n, 3 - n});
            Executar("insert into CFGESTABFIS (CODIGOEMPRESA, CODIGOESTAB) values (?, ?)", {empresa, n});
            Executar("insert into T_NOTA values (?, ?)", {empresa, n});
        }
    }
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        // No constraint is declared, so only the two column names lead from a note to its company
        // and entry.
        Executar("create table T_NOTA (CODIGOEMPRESA integer, CHAVELCTOCTB bigint)");
    }
    static void Rodar(const QString &tabela, const std::vector<std::tuple<QString, int, int>> &filtros, bool soExcluir)
    {
        TnCopiarTabelas tabelas;
        tabelas.AddEntityByTable(tabela);
        // A filter has a column, the code it has now and the code it is to get; deletions pass the
        // same code twice.
        for (const auto &[coluna, origem, destino] : filtros)
            tabelas.SetarValorFiltro(coluna, origem, destino);
        tabelas.Executar(soExcluir);
    }
    static QString Lista(const QString &valor, const QString &tabela)
    {
        // list() joins values in the order they arrive, so the sorting is done in the inner
        // select. As both arguments go in as plain text, valor may start with "distinct" and
        // tabela may end with a where clause.
        return Valor(QString("select list(V) from (select %1 V from %2 order by 1)").arg(valor, tabela)).AsString();
    }
};

}

TEST_F(Dependencies, NamesReachWhatForeignKeysDoNot)
{
    const TnGrafoTabelas grafo;
    EXPECT_EQ(grafo.ConferirLista().join('\n'), "");
    const QStringList daEmpresa = grafo.Dependentes("Empresa");
    // Every table with a CODIGOEMPRESA column, except EMPRESA itself, must be among its
    // dependents. The names are trimmed because Firebird pads them with blanks.
    const auto comCodigo = ExecutarSQL(QString("select trim(C.TAB_KEY) from (%1) C join (%2) T on T.TAB_KEY = C.TAB_KEY "
                                               "where FLD = 'CODIGOEMPRESA' and C.TAB_KEY <> 'EMPRESA'")
                                           .arg(PegarEstruturaSQL(neColunas, FireBird), PegarEstruturaSQL(neTabelas, FireBird)));
    // With few or no rows the loop below would pass without proving anything.
    ASSERT_GT(comCodigo->RecordCount(), 400);
    comCodigo->ForEach(
        [&] { EXPECT_TRUE(daEmpresa.contains(comCodigo->Fields(0).AsString())) << comCodigo->Fields(0).AsString().toStdString(); });
    // A master comes before its details in the list: entries name accounts, so the accounts stand
    // first.
    EXPECT_LT(daEmpresa.indexOf("PLANOESPEC"), daEmpresa.indexOf("LCTOCTB"));

    const struct {
        const char *mestre, *tabela;
        bool depende;
    } casos[] = {{"EMPRESA", "PATBEMGRUPODETALHE", true}, // through its asset
                 {"EMPRESA", "IMOVEL", false},            // the office only has a link to the company
                 {"ESTAB", "LCTOFISENTSPEDC113", true},   // through its document
                 {"ESTAB", "PLANOESPEC", false},
                 {"PESSOA", "LCTOINVPROPRIEDADE", true}, // under another name
                 {"PESSOA", "CFOP", false},              // it has the key of a table that names a person
                 {"CLIENTE", "ESTATISTICA", false},
                 {"LCTOFISSAI", "AUDITORLCTOFISSAIPRODUTO", true},
                 {"LCTOFISSAI", "LCTOFISSAI", false}};
    for (const auto &caso : casos)
        EXPECT_EQ(grafo.Dependentes(caso.mestre).contains(caso.tabela), caso.depende) << caso.mestre << ' ' << caso.tabela;
    // A known table without dependents gives an empty list, while an unknown name throws.
    EXPECT_TRUE(grafo.Dependentes("T_NOTA").isEmpty());
    EXPECT_THROW(grafo.Dependentes("NENHUMA"), Exception);
}

TEST_F(Dependencies, ACompanyGoesWithAllItsRowsAndLeavesTheOfficeThatNamedIt)
{
    CriarContabilidade(1);
    CriarContabilidade(2);
    CriarEscritorio(7);
    // The office outlives the company, so its link has to be emptied rather than its row deleted.
    Executar("update ESCRITORIO set CODIGOEMPRESA = 1, CODIGOESTAB = 1");
    Rodar("EMPRESA", {{"CodigoEmpresa", 1, 1}}, true);
    // The answer "2" proves two things at once: company 1 has no row left, and company 2 still has
    // some.
    for (const char *tabela : {"EMPRESA", "ESTAB", "LCTOCTB", "SALDOCTB", "SALDOCTBMENSAL", "CFGESTABFIS", "T_NOTA"})
        EXPECT_EQ(Lista("distinct CODIGOEMPRESA", tabela), "2") << tabela;
    EXPECT_EQ(Lista("CODIGOESCRIT", "ESCRITORIO where CODIGOEMPRESA is null and CODIGOESTAB is null"), "7");
}

TEST_F(Dependencies, AnEstablishmentTakesTheDetailsOfItsOwnRowsOnly)
{
    CriarContabilidade(1);
    CriarContabilidade(2);
    EXPECT_THROW(Rodar("ESTAB", {{"CodigoEstab", 2, 2}}, true), Exception) << "half a key would reach every company";
    Rodar("ESTAB", {{"CodigoEmpresa", 1, 1}, {"CodigoEstab", 2, 2}}, true);
    // T_NOTA has no establishment column, so note 1/2 can only be reached through the entry it
    // belongs to. The notes of company 2 have the same entry numbers and must stay.
    EXPECT_EQ(Lista("CODIGOEMPRESA || '/' || CHAVELCTOCTB", "T_NOTA"), "1/1,2/1,2/2");
    // Entry 1/1 belongs to establishment 1 and stays, but its origin was the deleted establishment
    // 2, so that column becomes null and is listed as 0.
    EXPECT_EQ(Lista("CODIGOEMPRESA || '/' || CHAVELCTOCTB || '/' || coalesce(CODIGOESTABORI, 0)", "LCTOCTB"), "1/1/0,2/1/2,2/2/1");
}

TEST_F(Dependencies, WhatIsStillReferredToStaysWhole)
{
    CriarContabilidade(1);
    // No entry uses account 3; only the row in T_REGRA names it, through CONTACTBDEB and without a
    // foreign key.
    Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (1, 3, '1')");
    Executar("create table T_REGRA (CODIGOEMPRESA integer, CONTACTBDEB bigint)");
    Executar("insert into T_REGRA values (1, 3)");
    for (const int conta : {1, 3}) // by a foreign key, and by a listed name
        EXPECT_THROW(Rodar("PLANOESPEC", {{"CodigoEmpresa", 1, 1}, {"ContaCtb", conta, conta}}, true), Exception) << conta;
    EXPECT_EQ(Lista("CONTACTB", "PLANOESPEC"), "1,2,3");
    // The balances of accounts 1 and 2 must still be there too, so a refused deletion leaves no
    // details removed.
    EXPECT_EQ(Lista("distinct CONTACTB", "SALDOCTB"), "1,2");
}

TEST_F(Dependencies, ANewCodeIsFollowedInKeysAndInOtherColumns)
{
    CriarPessoa(1, "Ana");
    CriarPessoa(2, "Rui");
    CriarEscritorio(7);
    Executar("update ESCRITORIO set CODIGOPESSOAFIN = 2, CODIGOPESSOACONTADOR = 1");
    // CODIGOPESSOAFIN is tied to the person by name only, TITULAR by a foreign key, and both have
    // to follow the new code.
    Executar("create table T_CONTA (CODIGOPESSOAFIN integer not null, SEQ integer not null, TITULAR integer references PESSOAFINANCEIRO, "
             "primary key (CODIGOPESSOAFIN, SEQ))");
    // Cheques hang on the two-column key of T_CONTA with a cascade, so deleting an old account row
    // before its cheques have moved would take them along.
    Executar("create table T_CHEQUE (DONO integer, SEQ integer, foreign key (DONO, SEQ) references T_CONTA on delete cascade)");
    for (const VariantList &conta : {VariantList{1, 1, 1}, {1, 2, 2}, {2, 1, 1}})
        Executar("insert into T_CONTA values (?, ?, ?)", conta);
    Executar("insert into T_CHEQUE select CODIGOPESSOAFIN, SEQ from T_CONTA");

    EXPECT_THROW(Rodar("PESSOAFINANCEIRO", {{"CodigoPessoaFin", 1, 2}}, false), EDatabaseError) << "the code is taken";
    Rodar("PESSOAFINANCEIRO", {{"CodigoPessoaFin", 1, 9}}, false);
    EXPECT_EQ(Lista("CODIGOPESSOAFIN || NOME", "PESSOAFINANCEIRO"), "2Rui,9Ana");
    // With 1 turned into 9, the rows (1,1,1), (1,2,2) and (2,1,1) become (9,1,9), (9,2,2) and
    // (2,1,9).
    EXPECT_EQ(Lista("CODIGOPESSOAFIN || SEQ || TITULAR", "T_CONTA"), "219,919,922");
    EXPECT_EQ(Lista("DONO || SEQ", "T_CHEQUE"), "21,91,92");
    // Person 2 keeps the first column, and the accountant, who was 1, is now 9.
    EXPECT_EQ(Lista("CODIGOPESSOAFIN || CODIGOPESSOACONTADOR", "ESCRITORIO"), "29");
}
