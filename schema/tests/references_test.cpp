/*
 * Runs inserts and deletes against the fixture's database and checks what its references do:
 * refuse a delete, take the dependent rows along, or let go of a row that stays. Masters are
 * inserted before the rows that name them. RecusadoPor turns a refusal into the name of the
 * constraint and Quantos counts what is left, so the deletes build on each other and their order
 * matters. The last test turns to a unique index instead.
 */
#include "nCadastrosDeTeste.h"
#include "nExcecoes.h"

namespace {

class Referencias : public BancoDeTeste {
protected:
    // The text is pasted after "from", so it may carry a condition too, as in "LOGPARAM where
    // IDLOG = 2".
    static int64_t Quantos(const QString &tabela) { return Valor("select count(*) from " + tabela).AsInteger(); }

    /// Name of the reference that refuses the statement; empty when it runs.
    static QString RecusadoPor(const QString &sql)
    {
        try {
            Executar(sql);
            return {};
        } catch (const EDatabaseError &erro) {
            // A database error of another kind, such as one for a misspelt column, fails the test
            // here instead of passing for a refusal. CONTABANCUSADA is let through by its name,
            // whatever kind of error carries it.
            EXPECT_TRUE(erro.Erro == EDatabaseError::ChaveEstrangeira || erro.Objeto == "CONTABANCUSADA") << erro.what();
            return erro.Objeto;
        }
    }
};

TEST_F(Referencias, APersonTakesItsDetailsButStaysWhileAContractNamesIt)
{
    Executar("insert into ESCRITORIO (CODIGOESCRIT) values (1)");
    // Both persons get the same contact and group, so the contract on person 2 is what sets the
    // two deletes apart.
    for (const int pessoa : {1, 2}) {
        Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (?, 'Ana', 1)", {pessoa});
        Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (?, 1, 7, 'ana@x.com')",
                 {pessoa});
        Executar("insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA, CODIGOCONTA) values (?, 2, 0)", {pessoa});
    }
    Executar("insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOPESSOAFIN) values (1, 1, 2)");

    EXPECT_EQ(RecusadoPor("delete from PESSOAFINANCEIRO where CODIGOPESSOAFIN = 1"), "");
    EXPECT_EQ(RecusadoPor("delete from PESSOAFINANCEIRO where CODIGOPESSOAFIN = 2"), "FKCONTRATOPESSOAFINANCEIRO");
    // Two rows went in and one is left: the contact of person 1 fell with it, while the refused
    // delete of person 2 took nothing.
    EXPECT_EQ(Quantos("PESSOACONTATO"), 1);
    EXPECT_EQ(Quantos("PESSOAGRUPO"), 1);
}

// The next record with its code would get the money, or post the documents.
TEST_F(Referencias, WhatMoneyDocumentsOrPostingTablesNameStays)
{
    CriarEmpresa();
    // Master table, condition for the row in use, condition for the row nothing names, and the
    // constraint expected to refuse the first.
    const struct {
        const char *Mestre, *Usado, *Livre, *Restricao;
    } casos[] = {
        {"ESTAB", "CODIGOESTAB = 2", "CODIGOESTAB = 3", "FKLCTOFISENTESTAB"},
        {"ESCRITORIO", "CODIGOESCRIT = 2", "CODIGOESCRIT = 3", "FKTITULOSESCRITORIO"},
        {"IMOVEL", "CODIGOIMOVEL = 1", "CODIGOIMOVEL = 2", "FKLCTOFIXOIMOVEL"},
        {"FPRCONTA", "CODIGOCONTA = 1", "CODIGOCONTA = 2", "FKEVENTOCONTAINQ"},
        {"PESSOACONTABANC", "CODIGOCONTABANC = 1", "CODIGOCONTABANC = 2", "CONTABANCUSADA"},
        {"TABELACTBFIS", "CODIGOTABCTBFIS = 1", "CODIGOTABCTBFIS = 2", "FKCFOPTABCTBFISICMS"},
        {"TABELACTBCTR", "CODIGOTABCTBCTR = 1", "CODIGOTABCTBCTR = 2", "FKDEBITOFEDERALTABELACTBCTR"},
        {"PLANOESPEC", "CONTACTB = 1", "CONTACTB = 2", "FKTABELACTBFISLCTOCTBPLANOESPEC"},
    };
    // Establishments and offices get n + 1, that is 2 and 3, as the conditions above expect;
    // establishment 1 already comes with CriarEmpresa.
    for (const int n : {1, 2}) {
        CriarEstabelecimento(1, n + 1);
        CriarPessoa(n);
        CriarEscritorio(n + 1);
        CriarImovel(1, n);
        Executar("insert into FPRCONTA (CODIGOCONTA) values (?)", {n});
        Executar("insert into PESSOACONTABANC (CODIGOPESSOAFIN, CODIGOCONTABANC) values (1, ?)", {n});
        Executar("insert into TABELACTBFIS (CODIGOEMPRESA, CODIGOTABCTBFIS) values (1, ?)", {n});
        Executar("insert into TABELACTBCTR (CODIGOEMPRESA, CODIGOTABCTBCTR, DESCRTABCTBCTR) values (1, ?, 'ISS')", {n});
        Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (1, ?, '1')", {n});
    }
    // From here on only the first of the two rows tested for a master is named, which leaves the
    // second free to go.
    Executar("insert into LCTOFISENT (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOESTAB) values (1, 1, 2)");
    Executar("insert into TITULOS (CODIGOESCRIT, CODIGOTITULO) values (2, 1)");
    Executar("insert into LCTOFIXO (CODIGOESCRIT, CODIGOIMOVEL, SEQ) values (1, 1, 1)");
    Executar("insert into EVENTO (CODIGOEVENTO, CODIGOCONTAINQ) values (1, 1)");
    Executar("insert into EMPRESACFGBOLETO (CODIGOESCRIT, CODIGOEMPRESACFGBOLETO, CODIGOCONTABANC) values (1, 1, 1)");
    Executar("insert into CFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, CODIGOTABCTBFISICMS) values (1, 1, 1102, 1)");
    Executar("insert into DEBITOFEDERAL (CODIGOEMPRESA, CHAVEDEBITOFED, CODIGOTABCTBCTR) values (1, 1, 1)");
    Executar("insert into TABELACTBFISLCTOCTB (CODIGOEMPRESA, CODIGOTABCTBFIS, SEQ, CONTACTB) values (1, 1, 1, 1)");
    // Deleting the free row as well shows that the refusal comes from the reference and not from
    // the table as such. That check expects an empty string, so it adds the table name to tell the
    // cases apart.
    for (const auto &caso : casos) {
        EXPECT_EQ(RecusadoPor(QString("delete from %1 where %2").arg(caso.Mestre, caso.Usado)), caso.Restricao);
        EXPECT_EQ(RecusadoPor(QString("delete from %1 where %2").arg(caso.Mestre, caso.Livre)), "") << caso.Mestre;
    }
}

TEST_F(Referencias, AMunicipalityStaysWhileAnAddressNamesIt)
{
    Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNICIPIO, NOMEMUNIC) values ('SC', 1, 'Blumenau')");
    // Without a column list the values follow the order of the columns in the table, so a new or
    // moved column breaks these inserts.
    Executar("insert into BAIRRO values (1, 'Centro')");
    Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
    Executar("insert into LOGRADORO values (1, 'XV de Novembro')");
    Executar(
        "insert into ENDERECO (CODIGOENDERECO, CODIGOMUNICIPIO, CODIGOBAIRRO, CODIGOTIPOLOGRADORO, CODIGOLOGRADORO) values (1, 1, 1, 1, 1)");
    EXPECT_THROW(Executar("delete from MUNICIPIO"), EDatabaseError);
    // An address with 0 counts as one without a town, so nothing holds Blumenau any more and the
    // same delete now runs.
    Executar("update ENDERECO set CODIGOMUNICIPIO = 0");
    Executar("delete from MUNICIPIO");
    EXPECT_EQ(Quantos("MUNICIPIO"), 0);
}

TEST_F(Referencias, AnAccountingEntryTakesAllThatHangsOnIt)
{
    CriarEmpresa();
    Executar("insert into PLANOESPEC (CODIGOEMPRESA, CONTACTB, CLASSIFCONTA) values (1, 10, '1')");
    Executar("insert into CENTROCUSTO (CODIGOEMPRESA, CODIGOCENTROCUSTO) values (1, 1)");
    Executar("insert into ATIVDIFERENC (CODIGOEMPRESA, CODIGOATIVDIF) values (1, 1)");
    // Entry 1 is the one to go; entry 2 stays and fills the other end of the rows that link two
    // entries.
    for (const int chave : {1, 2})
        Executar(
            "insert into LCTOCTB (CODIGOEMPRESA, CHAVELCTOCTB, CODIGOESTAB, DATALCTOCTB, CONTACTBDEB, VALORLCTOCTB, DATAHORALCTOCTB, ORIGEMDADO) "
            "values (1, ?, 1, '2024-05-10', 10, 5, current_timestamp, 1)",
            {chave});
    // Table and the rest of its insert. The last two rows name entry 1 in their second key
    // (CHAVELCTOCTBSOC, CHAVELCTOCTBDET) and entry 2 in the first, so they fall only if the delete
    // follows that second reference too.
    const char *dependentes[][2] = {
        {"LCTOGER",
         "(CODIGOEMPRESA, CHAVELCTOCTB, NATURLCTOCTB, CODIGOCENTROCUSTO, CONTACTB, DATALCTOCTB, VALORLCTOGER, ORIGEMDADO) "
         "values (1, 1, 1, 1, 10, '2024-05-10', 5, 1)"},
        {"LCTOATIVDIFERENC",
         "(CODIGOEMPRESA, CHAVELCTOCTB, CONTACTB, CODIGOATIVDIF, NATURLCTOCTB, DATALCTOCTB, VALORLCTOATIV, ORIGEMDADO) "
         "values (1, 1, 10, 1, 1, '2024-05-10', 5, 1)"},
        {"LCTOCTBPARTICIPANTE", "(CODIGOEMPRESA, CHAVELCTOCTB) values (1, 1)"},
        {"LCTOCTBEXTEMP", "(CODIGOEMPRESA, CHAVELCTOCTB, DATAEXTEMP) values (1, 1, '2024-04-01')"},
        {"LCTOCTBQ100",
         "(CODIGOEMPRESA, CHAVELCTOCTB, CODIGOIMOVEL, ORIGEMRECURSO, TIPODOCUMENTO, TIPOLANCAMENTO, CODIGOPESSOA) values (1, 1, 1, '000', 1, 1, 1)"},
        {"RELACLCTOCTBIFRS", "(CODIGOEMPRESA, CHAVELCTOCTBFIS, CHAVELCTOCTBSOC) values (1, 2, 1)"},
        {"LCTOCTBRELACLCDPR", "(CODIGOEMPRESA, CHAVELCTOCTB, CODIGOEMPRESADET, CHAVELCTOCTBDET) values (1, 2, 1, 1)"},
    };
    for (const auto &[tabela, linha] : dependentes)
        Executar(QString("insert into %1 %2").arg(tabela, linha));
    // The bank line starts as reconciled, with flag '1' and entry 1. It is kept out of dependentes
    // because it must outlive the entry.
    Executar("insert into CONCBANCLCTO (CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATALCTOBANC, SEQLCTOBANC, CONCILLCTOCTB, CHAVELCTOCTB) "
             "values (1, 1, 10, '2024-05-10', 1, '1', 1)");

    Executar("delete from LCTOCTB where CHAVELCTOCTB = 1");
    for (const auto &[tabela, linha] : dependentes)
        EXPECT_EQ(Quantos(tabela), 0) << tabela;
    // The line must survive with its flag back at 0 and its key null: '0' followed by ' open'
    // gives "0 open". A flag left alone would give "1 open", and without coalesce the null would
    // make the whole text null.
    EXPECT_EQ(Valor("select CONCILLCTOCTB || coalesce(CHAVELCTOCTB, ' open') from CONCBANCLCTO").AsString(), "0 open");
}

TEST_F(Referencias, ALogEntryTakesItsOwnParameters)
{
    for (const int log : {1, 2}) {
        Executar("insert into LOGGERAL (IDLOG, DATAHORAINICIO) values (?, current_timestamp)", {log});
        Executar("insert into LOGPARAMVALOR (CODIGOPARAM) values (?)", {log});
        Executar("insert into LOGPARAM (IDLOG, CODIGOPARAM) values (?, ?)", {log, log});
    }
    Executar("delete from LOGGERAL where IDLOG = 1");
    // The total alone could not tell which row was left; the two counts together prove that it is
    // the one of log 2.
    EXPECT_EQ(Quantos("LOGPARAM where IDLOG = 2"), 1);
    EXPECT_EQ(Quantos("LOGPARAM"), 1);
}

TEST_F(Referencias, AFiscalEntryFallsWithItsLinesUnlessAnotherDocumentRefersToIt)
{
    CriarEmpresa();
    for (const int chave : {1, 2}) {
        Executar("insert into LCTOFISENT (CODIGOEMPRESA, CHAVELCTOFISENT) values (1, ?)", {chave});
        Executar(
            "insert into LCTOFISENTCFOP (CODIGOEMPRESA, CHAVELCTOFISENT, CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO) values (1, ?, 1102, 1, 17)",
            {chave});
    }
    Executar("insert into LCTOFISENTSPEDC113 (CODIGOEMPRESA, CHAVELCTOFISENT, SEQENTSPEDC113, CHAVELCTOFISENTREF) values (1, 1, 1, 2)");
    EXPECT_EQ(RecusadoPor("delete from LCTOFISENT where CHAVELCTOFISENT = 2"), "FKLCTOFISENTC113LCTOENTREF");
    // The SPEDC113 row belongs to entry 1 and refers to entry 2. It falls with entry 1 here, so
    // the delete refused just before can run right after.
    EXPECT_EQ(RecusadoPor("delete from LCTOFISENT where CHAVELCTOFISENT = 1"), "");
    EXPECT_EQ(RecusadoPor("delete from LCTOFISENT where CHAVELCTOFISENT = 2"), "");
    EXPECT_EQ(Quantos("LCTOFISENTCFOP"), 0);
}

// A cancelled payment of a commission takes its link to the settlement; one of an invoice or title leaves it.
TEST_F(Referencias, LinksOfASettlement)
{
    Executar("insert into ESCRITORIO (CODIGOESCRIT) values (1)");
    Executar("insert into FPRACERTO (CODIGOESCRIT, CODIGOACERTO) values (1, 1)");
    Executar("insert into VENDA (CODIGOESCRIT, CODIGOVENDA) values (1, 1)");
    Executar("insert into VENDACOMISSAORECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC) values (1, 1, 1)");
    Executar("insert into VENDACOMISSAORECEBERBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOCOMISSAOREC, CODIGOBAIXA) values (1, 1, 1, 1)");
    Executar("insert into FPRACERTOCXVCR (CODIGOESCRIT, CODIGOACERTO, CODIGOVENDA, CODIGOCOMISSAOREC, CODIGOBAIXA) values (1, 1, 1, 1, 1)");
    Executar("insert into TITULOS (CODIGOESCRIT, CODIGOTITULO) values (1, 1)");
    Executar("insert into TITULOSBAIXA (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA) values (1, 1, 1)");
    Executar("insert into FPRACERTOCXTT (CODIGOESCRIT, CODIGOTITULO, CODIGOTITULOBAIXA, CODIGOACERTO, CODIGOCAIXA) values (1, 1, 1, 1, 1)");

    Executar("delete from VENDACOMISSAORECEBERBAIXA");
    Executar("delete from TITULOSBAIXA");
    EXPECT_EQ(Quantos("FPRACERTOCXVCR"), 0);
    EXPECT_EQ(Quantos("FPRACERTOCXTT"), 1);
    // The link left over from the title hangs on the settlement too and falls with it.
    Executar("delete from FPRACERTO");
    EXPECT_EQ(Quantos("FPRACERTOCXTT"), 0);
}

TEST_F(Referencias, AReferenceOfAProductIsUniqueOnlyWhenThereIsOne)
{
    CriarEmpresa();
    const QString produto = "insert into PRODUTO (CODIGOEMPRESA, CODIGOPRODUTO, REFERENPRODUTO) values (1, ?, ?)";
    // Variant() passes null. Two products without a reference must both go in, since nulls don't
    // count as duplicates in the unique index.
    Executar(produto, {1, Variant()});
    Executar(produto, {2, Variant()});
    Executar(produto, {3, "A-1"});
    // RecusadoPor doesn't fit here: its check would report an error of kind IndiceUnico as a test
    // failure.
    try {
        Executar(produto, {4, "A-1"});
        FAIL() << "a second A-1 was accepted";
    } catch (const EDatabaseError &erro) {
        EXPECT_EQ(erro.Erro, EDatabaseError::IndiceUnico);
        EXPECT_EQ(erro.Objeto, "IXREFERENPRODUTO");
    }
}

}
