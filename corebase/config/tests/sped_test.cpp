/*
 * Checks three helpers of the electronic invoice and SPED registers against the test database: the
 * tax situation codes configured for an establishment, the texts queued for registers 0450 and
 * 0460, and the history of changes to a participant. Each test inserts its rows, drives the shared
 * object or the data set events, and then reads back the answers or the stored rows. The tests on
 * texts also cover failed writes and rollbacks, where the queue in memory and the table could
 * drift apart.
 */
#include "nDMClientDataSet.h"
#include "nEmpresaDeTeste.h"
#include "nExcecoes.h"
#include "nUtilCFGNFESPED_U.h"
#include "nUtilDB.h"
#include "nUtilSPEDFIS0175_U.h"
#include "nUtilSPEDFisReg0_U.h"

using namespace nUtilCFGNFESPED_U;
using namespace nUtilSPEDFisReg0_U;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// Lifts the fixed clock after every test, so that the day set by one test doesn't reach the next.
class Sped : public EmpresaDeTeste {
protected:
    void TearDown() override
    {
        FixarRelogio({});
        EmpresaDeTeste::TearDown();
    }
};

}

TEST_F(Sped, InvoicesTakeTheCodesOfTheirTaxSituation)
{
    auto &cfg = UtilCFGNFESPED();
    // Company and establishment are required before loading. With both set but no row, the load
    // only returns false and the product group reads -1.
    EXPECT_THAT([&] { cfg.CarregarDados(); }, ThrowsMessage<Exception>(HasSubstr("precisam ser Informados")));
    cfg.CodigoEmpresa = cfg.CodigoEstab = 1;
    EXPECT_FALSE(cfg.CarregarDados());
    EXPECT_EQ(cfg.CodigoGrupoProduto(), -1);

    // A row of another configuration type with code 99; the 10 expected below shows that it is not
    // the one read.
    Executar("insert into CFGNFE (CODIGOEMPRESA, CODIGOESTAB, TIPOCONFIGURACAO, CSTICMS00NACIONAL) values (1, 1, 2, 99)");
    Executar(
        "insert into CFGNFE (CODIGOEMPRESA, CODIGOESTAB, TIPOCONFIGURACAO, CODIGOAPURACAO, IMPCFOP_5929_6929, CSTICMS00NACIONAL, CSTICMS00ESTRIMPTDIR, "
        "CSTICMS00ESTRMERCINT, CSTICMS60NACIONAL, CSTICMS60IMPGERA, CSTICMS60OPEREST, CSTIPI05ENTRADAS) values (1, 1, 1, 7, 1, 10, 11, 12, 60, 1, 30000000001, 5)");
    EXPECT_TRUE(cfg.CarregarDados());
    // The first of three digits is the origin and picks the column: 000 gives 10, 100 gives 11 and
    // 200 gives 12, while 300 uses the national one. Shorter codes count as origin 0, so "60"
    // equals "060". A situation that is not configured gives 2.
    const struct {
        const char *cst;
        int codigo;
    } casos[] = {{"000", 10}, {"100", 11}, {"200", 12}, {"300", 10}, {"60", 60}, {"060", 60}, {"0", 10}, {"99", 2}, {"199", 2}};
    for (const auto &caso : casos)
        EXPECT_EQ(cfg.CSTICMSSAIDA(caso.cst), caso.codigo) << caso.cst;
    EXPECT_THROW(cfg.CSTICMSSAIDA("X00"), EConvertError);
    EXPECT_EQ(cfg.CSTIPIENTRADA("5"), 5);
    EXPECT_TRUE(cfg.CSTICMSIMPGERA("60"));
    EXPECT_FALSE(cfg.CSTICMSIMPGERA("00"));
    // Needs more than 32 bits, so a narrower type on the way would show.
    EXPECT_EQ(cfg.CSTICMSOPEREST("60"), 30000000001);
    EXPECT_EQ(cfg.CodigoApuracao(), 7);
    EXPECT_TRUE(cfg.IMPCFOP_5929_6929());
    // Changing the establishment is enough to drop the loaded row, with no new CarregarDados.
    cfg.CodigoEstab = 2;
    EXPECT_EQ(cfg.CodigoApuracao(), 0);
}

TEST_F(Sped, ATextIsKeptOnceForEachCompany)
{
    Executar("insert into SPEDFIS0460 (CODIGOEMPRESA, CODIGOOBS, DESCROBS) values (1, 'OBS1', 'Antiga')");
    auto &textos = ControleSpedFisReg0();
    textos.CodigoEmpresa = 1;
    // The table already has this code for company 1, so nothing is queued and the old text stays.
    textos.InserirSpedFis0460("OBS1", "Nova");
    EXPECT_EQ(textos.TotalRegGravar("0460"), 0);
    textos.InserirSpedFis0450("000001A", "Primeiro");
    // Codes are cut to six characters, so this one is 000001 again and the first text wins. With
    // 000002 and the 000001 of company 2 the queue holds three.
    textos.InserirSpedFis0450("000001B", "Os mesmos seis caracteres");
    textos.InserirSpedFis0450("000002", "Segundo");
    textos.CodigoEmpresa = 2;
    textos.InserirSpedFis0450("000001", "De outra empresa");
    textos.InserirSpedFis0460("OBS1", "Dela");
    EXPECT_EQ(textos.TotalRegGravar("0450"), 3);

    // The second text is refused at first; another station writes the first one before the next attempt.
    Executar(
        "create trigger TRECUSA for SPEDFIS0450 before insert as begin if (new.CODIGOINFCOMPL = '000002') then new.CODIGOEMPRESA = null; end");
    // The failed write must take back the first text too and keep all three queued for another
    // try.
    EXPECT_THROW(textos.GravarDadosDB("0450"), EDatabaseError);
    EXPECT_EQ(Valor("select count(*) from SPEDFIS0450").AsInteger(), 0);
    EXPECT_EQ(textos.TotalRegGravar("0450"), 3);
    Executar("drop trigger TRECUSA");
    // Another row now holds a key that is still queued. The next write must leave it as it is and
    // go on with the others.
    Executar("insert into SPEDFIS0450 (CODIGOEMPRESA, CODIGOINFCOMPL, DESCRINFCOMPL) values (1, '000001', 'De outra estação')");
    textos.GravarDadosDB("0450");
    EXPECT_EQ(
        Valor(
            "select list(CODIGOEMPRESA || ' ' || DESCRINFCOMPL, ';') from (select * from SPEDFIS0450 order by CODIGOEMPRESA, CODIGOINFCOMPL)")
            .AsString(),
        "1 De outra estação;1 Segundo;2 De outra empresa");
    EXPECT_EQ(textos.TotalRegGravar("0450"), 0);
    // The code is remembered after writing, so it is not queued again.
    textos.InserirSpedFis0450("000001", "De novo");
    EXPECT_EQ(textos.TotalRegGravar("0450"), 0);
    EXPECT_EQ(textos.TotalRegGravar("0460"), 1) << "the other register waits for its own writing";
}

TEST_F(Sped, ChangesOfAParticipantKeepWhatWasThereBefore)
{
    Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, NOMEMUNIC, CODIGORAIS) values ('SC', 1, 'Joinville', 4209102)");
    Executar(
        "insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, TIPOINSCR, INSCRFEDERAL, SIGLAESTADO, CODIGOMUNIC, LOGRADPESSOA, ENDERECOPESSOA, EMAIL) "
        "values (5, 'Ana', 1, '111.444.777-35', 'SC', 1, 'Rua', 'XV', 'ana@exemplo.br')");
    const auto pessoa = ExecutarSQL("select * from PESSOA");
    int gravados = 0;
    const TnDMClientDataSet *cadastro = nullptr;
    // Runs once for each record applied and adds up the history rows written. cadastro is captured
    // by reference, so the module assigned further down is seen here.
    pessoa->AfterUpdateRecord = [&](TnDelta &linha) { gravados += nUtilSPEDFIS0175_U::Atualizar(linha, cadastro); };
    // Makes one change on a fixed day and returns how many history rows it wrote. The count is
    // filled during ApplyUpdates, so it must be reset before and read after it.
    const auto mudar = [&](const char *dia, std::initializer_list<std::pair<const char *, Variant>> valores) {
        FixarRelogio(Dia(dia));
        gravados = 0;
        pessoa->Edit();
        for (const auto &[coluna, valor] : valores)
            (*pessoa)[coluna] = valor;
        pessoa->Post();
        EXPECT_EQ(pessoa->ApplyUpdates(), 0) << pessoa->UltimoErro.toStdString();
        return gravados;
    };
    // Seven columns give five rows: street and address are kept together as "Rua XV", and the
    // e-mail has no history.
    EXPECT_EQ(mudar("10/05/2024",
                    {{"NOMEPESSOA", "Ana Maria"},
                     {"INSCRFEDERAL", "123.456.789-09"},
                     {"SIGLAESTADO", "EX"},
                     {"CODIGOMUNIC", Variant()},
                     {"LOGRADPESSOA", "Av."},
                     {"ENDERECOPESSOA", "Beira-Mar"},
                     {"EMAIL", "outro@exemplo.br"}}),
              5);
    // One old value is kept per field and day, so a second change on the same day adds nothing.
    EXPECT_EQ(mudar("10/05/2024", {{"NOMEPESSOA", "Ana M."}}), 0) << "the day began with the first name";
    EXPECT_EQ(mudar("11/05/2024", {{"NOMEPESSOA", "Ana"}, {"SIGLAESTADO", "PR"}, {"TIPOINSCR", 2}, {"INSCRFEDERAL", "11.222.333/0001-81"}}),
              3);
    // The inner query sorts first, because list joins the rows in the order they arrive.
    EXPECT_EQ(
        Valor(
            "select list(extract(day from DATAALTER) || ' ' || NUMCAMPO || ' ' || VLRANTERIOR, ';') from (select * from SPEDFIS0175 order by DATAALTER, NUMCAMPO)")
            .AsString(),
        "10 3 Ana;10 4 1058;10 6 111.444.777-35;10 8 4209102;10 10 Rua XV;11 3 Ana M.;11 4 ;11 5 123.456.789-09");

    nRegisterClass({"TnZovDMPESSOA", TnDeclaracao::Ler("TnZovDMPESSOA", R"(
        ChavePrimaria = "CODIGOPESSOA"
        CommandText   = "select t_t.* from PESSOA t_t")"),
                    [] { return std::unique_ptr<TnDM>(std::make_unique<TnDMClientDataSet>()); }});
    auto *modulo = CriarDM<TnDMClientDataSet>("TnZovDMPESSOA");
    modulo->nClientDataSetOpen();
    modulo->EdEnabledField("NOMEPESSOA", false);
    cadastro = modulo;
    EXPECT_EQ(mudar("12/05/2024", {{"NOMEPESSOA", "Bia"}, {"SUFRAMA", "1"}}), 1) << "the registry fills the name itself";
    // cadastro points to a destroyed module from here on, so no further change may be applied. The
    // module also has to go before its class is unregistered.
    DestruirTodosDM();
    nUnRegisterClass("TnZovDMPESSOA");
}

TEST_F(Sped, ATextThatTheCallersRollbackTookBackIsWrittenAgain)
{
    auto &textos = ControleSpedFisReg0();
    textos.CodigoEmpresa = 1;
    nDMConexao.StartTransaction();
    textos.InserirSpedFis0450("000009", "Desfeito");
    textos.GravarDadosDB("0450");
    // The text was written and would count as known, as in the test above. The rollback has to
    // undo that too, or the second text would be dropped without notice.
    nDMConexao.RollBack();
    textos.InserirSpedFis0450("000009", "De novo");
    textos.GravarDadosDB("0450");
    EXPECT_EQ(Valor("select list(DESCRINFCOMPL) from SPEDFIS0450").AsString(), "De novo");
}
