/*
 * Checks the group rights at the level of the data modules, without forms: saving, setting by
 * name, export, the listing and the membership of users. Each test starts with group 1 in the
 * database, the groups module open on it and two program modules in play, npmnZov and npmnFpa.
 * Rights are set through the groups module and then read back from it, from the tables or from the
 * listing, which shows whether the layers agree.
 */
#include "nBancoDeTeste.h"
#include "nCRC32.h"
#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include "nZovDMGrupoUsuario_U.h"

using namespace nZovDMGrupoUsuario_U;

namespace {

class Direitos : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        Programa() = {.Produto = 0, .Modulo = npmnZov, .OutrosModulos = {npmnFpa}};
        AbrirPacotes({"realtydict", "gemtools", "gemdesk"});
        // Inserted before the module opens its data, so that the tests find this group as its
        // first record.
        Executar("insert into GRUPOUSUARIO values (1, 'Equipe')");
        grupos = ExigirDMNovo<TnZovDMGrupoUsuario>("TnZovDMGrupoUsuario");
        grupos->nClientDataSetOpen();
    }
    void TearDown() override
    {
        // The module is let go while the database of the base class is still there.
        grupos.reset();
        BancoDeTeste::TearDown();
    }

    const TnAction empresas{.Name = "actTnZovDMEmpresa"}, avisos{.Name = "actTnZovDMAviso"};
    TnDMPtr<TnZovDMGrupoUsuario> grupos;
    TnRespostas respostas;
};

}

TEST_F(Direitos, AGroupIsSavedWithTheRightsOfAllModulesOrNotAtAll)
{
    // Makes the save fail halfway: rows of module 2 are refused while the group itself would be
    // accepted.
    Executar("alter table GRUPOUSUARIODIREITO add constraint SEMFOLHA check (CODIGOMODULO <> 2)");
    TnClientDataSet &dados = grupos->nClientDataSet;
    dados.Append();
    dados["DESCRGRUPOUSUARIO"] = "Novos";
    grupos->SetDireito(avisos, ndLer);
    EXPECT_THROW(dados.Post(), EDatabaseError);
    // Groups and rights are added up: 1 is the group of SetUp alone, so neither the new group nor
    // a part of its rights stayed behind.
    EXPECT_EQ(Valor("select count(*) + (select count(*) from GRUPOUSUARIODIREITO) from GRUPOUSUARIO"), Variant(1));
    nDMConexao.EsquecerComandos();
    Executar("alter table GRUPOUSUARIODIREITO drop constraint SEMFOLHA");
    // The same record is posted again without being typed anew, so a failed Post has to keep both
    // the record and its pending rights. One right was set, yet 2 rows are expected, one for each
    // program module.
    dados.Post();
    EXPECT_EQ(Valor("select count(*) from GRUPOUSUARIODIREITO where CODIGOGRUPOUSUARIO = 2"), Variant(2));

    // Cancel must drop the pending ndTotal and bring back the saved ndLer, and moving to another
    // group must show that group's rights.
    grupos->SetDireito(avisos, ndTotal);
    dados.Cancel();
    EXPECT_EQ(grupos->Direitos().Direito(avisos), ndLer);
    dados.First();
    EXPECT_EQ(grupos->Direitos().Direito(avisos), ndNaoInformado);
}

TEST_F(Direitos, RightsAreSetByNameAndThoseOfOtherProgramsStay)
{
    // Code 77 belongs to none of the actions used here and stands for a right that another program
    // stored.
    TnDMDireitoUsuario::Gravar(1, npmnZov, {{77, ndNenhum}, {avisos.CodigoObjeto(), ndLer}});
    // There is no group 9; the call has to pass without an exception and without touching group 1.
    grupos->SetarDireitos(9, {{empresas.Name, ndNenhum}});
    // Three cases in one call: 24 is stored, ndNaoInformado removes the row of avisos, and a name
    // that no action bears is ignored.
    grupos->SetarDireitos(1, {{empresas.Name, 24}, {avisos.Name, ndNaoInformado}, {"actTnZovDMNada", ndLer}});
    EXPECT_EQ(TnDMDireitoUsuario::Ler(1, npmnZov), (TnDMDireitoUsuario::TnDireitos{{77, ndNenhum}, {empresas.CodigoObjeto(), 24}}));

    grupos->ExportarDireitos();
    // The value is aligned to the right in eleven places, hence nine blanks before the two digits
    // of 24.
    EXPECT_TRUE(
        LerArquivo(PegarDirTemp() + "dirDireito.txt").contains(QRegularExpression(R"(npmnZov_actTnZovDMEmpresa +\|.{50}\| {9}24\n)")));
    // The well-known check value of the common CRC-32 for these nine digits; a different
    // polynomial, start value or final inversion would give another.
    EXPECT_EQ(CRC32("123456789"), 0xCBF43926);
}

TEST_F(Direitos, TheListingShowsEachRightAndLeavesThePluginsAsTheyWere)
{
    grupos->SetarDireitos(1, {{empresas.Name, 24}, {avisos.Name, ndLer}, {"actTnZovDPLimparLog", ndNenhum}, {"dirnReport", ndTotal}});
    Executar("insert into GRUPOUSUARIO values (2, 'Outro')");
    const QStringList abertos = PacotesAbertos();
    const auto listagem = ExigirDMNovo<TnDMPowerParamTab>("TnZovDPGerarDireitoUsuario");
    listagem->Param("pCodigoGrupoUsuario") = "1";
    listagem->Param("pCODIGOMODULOINT") = "0";
    listagem->Executar();
    EXPECT_EQ(PacotesAbertos(), abertos);

    TnClientDataSet &linhas = listagem->nClientDataSet;
    // The highest group is 1 and the highest module 0, so the sum of 1 shows that group 2 and the
    // other module were filtered out.
    EXPECT_EQ(linhas.Agregar("MAX(CodigoGrupo)").AsInteger() + linhas.Agregar("MAX(CodigoModulo)").AsInteger(), 1);
    // Leaves the cursor on the line it found and joins its seven columns, so 24 reads as
    // "0,,,1,1,,": informed, with inclusion and change marked.
    const auto marcas = [&](const QString &legenda) {
        EXPECT_TRUE(linhas.Locate("Legenda", legenda));
        QStringList valores;
        for (const char *coluna : {"NaoInformado", "Nenhum", "Leitura", "Inclusao", "Atualizacao", "Exclusao", "Total"})
            valores << linhas[coluna].AsString();
        return valores.join(',');
    };
    EXPECT_EQ(marcas(ProcurarClasse("TnZovDMEmpresa")->Declaracao.Menus.front().Caption), "0,,,1,1,,");
    EXPECT_EQ(marcas("Avisos/Lembrete do Sistema"), "0,,1,,,,");
    EXPECT_EQ(marcas("Gerador de Relatórios"), "0,,,,,,1");
    EXPECT_EQ(marcas("Migrar Log"), "1,,,,,,");
    EXPECT_EQ(marcas("Limpar Log"), "0,1,,,,,");
    // Reads the line on which the last call of marcas left the cursor, that of "Limpar Log".
    EXPECT_EQ(linhas["Categoria"].AsString(), "Utilitários \\ Logs \\ ");
}

TEST_F(Direitos, UsersJoinTheChosenGroupOnly)
{
    const auto membros = ExigirDMNovo<TnZovDMUsuarioGrupoUsu>("TnZovDMUsuarioGrupoUsu");
    TnClientDataSet &dados = membros->nClientDataSet;
    membros->nClientDataSetOpen();
    // Without a chosen group there is nothing the new row could belong to.
    EXPECT_THROW(dados.Append(), EnField);
    membros->Seletor.Param("pCodigoGrupoUsuario") = 1;
    dados.Append();
    dados["CODIGOUSUARIO"] = 0;
    dados.Post();
    // The test filled in the user alone; the group code came from the selector.
    EXPECT_EQ(Valor("select CODIGOGRUPOUSUARIO from USUARIOGRUPOUSU"), Variant(1));
    membros->Seletor.Param("pCodigoGrupoUsuario") = Variant();
    EXPECT_TRUE(dados.IsEmpty());
}
