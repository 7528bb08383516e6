/*
 * Checks data rules against a test database: the sending status of a row, the company filter of
 * web lists, the queue of reports to send, the lookup of accounting tables and the typed reading
 * of query columns. Each test fills its own tables or an in-memory data set, calls the class and
 * compares what comes back. Portal and Maps are two names for one fixture, which just splits the
 * tests into two suites.
 */
#include "nArqControleTabelaImpCtbCtr_U.h"
#include "nArqMaps_U.h"
#include "nBancoDeTeste.h"
#include "nDMClientDataSetBasePesqVykWeb_U.h"
#include "nFisSincronizaVykServicoDecorrente_U.h"
#include "nPrograma.h"
#include "nZovRegrasStatusSincVyk_U.h"

using Portal = BancoDeTeste;

TEST_F(Portal, ARowThatItHasIsSentAgainWhenAWatchedColumnChanges)
{
    TnClientDataSet dados;
    TField &nome = dados.AddField("NOME", ftString), &nota = dados.AddField("NOTA", ftString),
           &status = dados.AddField("STATUS", ftSmallint);
    dados.CreateDataSet();
    for (const int inicial : {0, 1, 2, 7})
        dados.AppendRecord({{}, {}, inicial});
    dados.MergeChangeLog();
    // Set before the rules are attached, and it changes NOME while the post is under way. The
    // rules must keep this handler and still notice the change it makes.
    dados.BeforePost = [&](TnClientDataSet &) {
        if (nota.AsString() == "renomear")
            nome = "Ana";
    };
    const auto regras = nZovRegrasStatusSincVyk_U::TnZovRegrasStatusSincVyk::New();
    regras->SetDataSet(dados).SetCamposAVerificar({&nome}).SetCampoStatusSincVyk(status);
    // One digit per row, from the starting states 0, 1, 2 and 7. Changing NOTA alone leaves
    // "0127"; once NOME changes, 1 becomes 2, 7 becomes 0, and 0 and 2 stay.
    for (const auto &[texto, esperados] : {std::pair{"outra coluna", "0127"}, {"renomear", "0220"}}) {
        QString todos;
        dados.ForEach([&] {
            dados.Edit();
            nota = texto;
            dados.Post();
            todos += status.AsString();
        });
        EXPECT_EQ(todos, esperados);
    }
}

TEST_F(Portal, OnTheWebAListKnowsTheCompaniesOfItsRows)
{
    AbrirPacotes({});
    // The value 'select' is put in as data, so the filter below contains that word and it must not
    // be taken for the start of a query.
    for (const int codigo : {1, 2, 3})
        Executar("insert into ORGAOEMISSOR values (?, 'SSP', 'select')", {codigo});
    for (const int empresa : {1, 2}) {
        CriarEmpresa(empresa);
        Executar("insert into ORGAOEMISSOREMPRESA values (?, 2)", {empresa});
    }
    TnPacote pacote("teste");
    const char *declaracao = "ChavePrimaria = 'CODIGOORGAOEMISSOR'\nCommandText = 'Select t_t.CODIGOORGAOEMISSOR from ORGAOEMISSOR t_t'";
    pacote.Registrar({"TnZovDCProva", TnDeclaracao::Ler("TnZovDCProva", declaracao),
                      FabricarDM<nDMClientDataSetBasePesqVykWeb_U::TnDMClientDataSetBasePesqVykWeb>});
    const auto lista = ExigirDMNovo<TnDMClientDataSet>("TnZovDCProva");
    lista->nClientDataSetOpen();
    EXPECT_EQ(lista->nClientDataSet.CommandText, lista->Declaracao().CommandText);
    Programa().Http = true;
    lista->Filtrar = "TZ.CODIGOEMPRESA > 0 and t_t.DESCRORGAOEMISSOR = 'select'";
    lista->Refresh();
    // Only issuer 2 is tied to a company, and it is tied to both. It must be listed once, not once
    // per company. The filter uses the alias TZ, which the declared query doesn't have, so the web
    // mode has to supply it.
    EXPECT_EQ(lista->nClientDataSet.RecordCount(), 1);
}

TEST_F(Portal, AFailedSendEmptiesTheListAndTheStatusIsReadAgain)
{
    CriarEmpresa();
    Executar("update ESTAB set STATUSSINCVYK = 2");
    nFisSincronizaVykServicoDecorrente_U::TnFisSincronizaVykServicoDecorrente envios;
    // Of four, two are kept: "b" names establishment 9, which doesn't exist, and "A" repeats "a"
    // in another case.
    for (const auto &[relatorio, estab] : {std::pair{"a", 1}, {"b", 9}, {"A", 1}, {"c", 1}})
        envios.Add({relatorio, 1, estab});
    EXPECT_EQ(envios.Count(), 2);
    int recusados = 0; // nobody has brought a client
    envios.Sincronizar(
        [&](int64_t, int64_t, const QJsonObject &, const QString &, bool sucesso, const QJsonArray &) { recusados += !sucesso; });
    EXPECT_EQ(recusados, 2);
    Executar("update ESTAB set STATUSSINCVYK = 0");
    // Were the earlier status 2 still remembered, this would be allowed. The false result shows
    // that the status is read anew after the list was emptied.
    envios.Add({"a", 1, 1});
    EXPECT_FALSE(envios.PodeSincronizar());
}

using Maps = BancoDeTeste;

TEST_F(Maps, ATaxWithoutAnAccountingTableLeavesTheLastOne)
{
    Executar("insert into TABELAIMPOSTOCTBCTR values (1, 8109, 1, 7)");
    Executar("insert into TABELAIMPOSTOCTBCTR values (1, 8109, 2, 0)");
    nArqControleTabelaImpCtbCtr_U::TnArqControleTabelaImpCtbCtr tabelas;
    // Added after the object was made, so variation 3 isn't found: the rows are read at
    // construction.
    Executar("insert into TABELAIMPOSTOCTBCTR values (1, 8109, 3, 9)");
    EXPECT_TRUE(tabelas.EncontrouCodigoTabela(1, 8109, 1));
    for (const auto &[empresa, variacao] : {std::pair{1, 2}, {1, 3}, {2, 1}})
        EXPECT_FALSE(tabelas.EncontrouCodigoTabela(empresa, 8109, variacao));
    // Variation 2 is stored with table 0, which counts as not found. None of the failed lookups
    // clears the 7 from the first one, so the result of the call must be checked before this value
    // is used.
    EXPECT_EQ(tabelas.GetTabelaContabil(), 7);
}

TEST_F(Maps, AWriterReadsTheColumnsOfItsMap)
{
    // RDB$DATABASE holds a single row, so the query yields one record without needing a table. The
    // map reaches VALOR by name, though MES comes first.
    const auto linha = nDMConexao.ExecuteQuery("select 3 MES, 1.5 VALOR from RDB$DATABASE");
    EXPECT_EQ(linha->PegarMapper<nArqMaps_U::TnMapFieldRTPPAcum>().VALOR.AsFloat(), 1.5);
}
