/*
 * Checks the registry of notices, the process that copies them and the reminders shown when a menu
 * is opened. Rows are mostly inserted directly, so that notices of other modules, companies and
 * days lie beside the ones expected. Copies are judged by what the AVISO table holds afterwards,
 * through Duplicar and Copias. Tests that change the program's module or its menu reset them at
 * the end, as both are global.
 */
#include "nAdministracao.h"
#include "nLembretes.h"
#include "nSelecao.h"
#include "nUsuarioLimitado.h"

namespace {

class Avisos : public Administracao {
protected:
    // A permanent notice: kind '5' with day zero, 1899-12-30, as both dates.
    static void Gravado(int modulo, int objeto, int primeiro, int segundo)
    {
        Executar("insert into AVISO (CODIGOMODULO, CODIGOOBJETO, QUANDOAVISAR, CODIGO1, CODIGO2, DATAINICIAL, DATAFINAL, MENSAGENS) "
                 "values (?, ?, '5', ?, ?, '1899-12-30', '1899-12-30', 'Conferir')",
                 {modulo, objeto, primeiro, segundo});
    }
    QString Duplicar(const char *empresas, const char *segundos, const char *objetos = "", int segundoDaOrigem = 1)
    {
        // Removes the copies of the previous call and keeps the sources at 1,1, so each result
        // stands alone.
        Executar("delete from AVISO where CODIGO1 <> 1 or CODIGO2 <> 1");
        Rodar("TnZovDPDuplicarAviso",
              {{"pCodigoEmpOrig", 1},
               {"pCodigoEstabOrig", segundoDaOrigem},
               {"pCodigoObjeto", objetos},
               {"pCodigoEmpDest", empresas},
               {"pCodigoEstabDest", segundos}});
        return Copias();
    }
    static QString Copias()
    {
        // Leaves out only rows at 1,1. A source stored under other codes is listed along with its
        // copies.
        return Linhas("select CODIGO1, CODIGO2, CODIGOOBJETO from AVISO where CODIGO1 <> 1 or CODIGO2 <> 1 order by 1, 2, 3");
    }
};

}

TEST_F(Avisos, OneForAlwaysHasDayZeroAndCanBeChangedAndDeleted)
{
    Gravado(2, 9, 1, 1);
    EXPECT_TRUE(Abrir("TnZovDMAviso").IsEmpty()) << "another module's";
    EXPECT_EQ(Incluir({{"CODIGOOBJETO", 7}, {"QUANDOAVISAR", "1"}, {"DATAINICIAL", Date()}, {"DATAFINAL", Date() - 1}, {"MENSAGENS", "a"}}),
              "DATAINICIAL: Data inicial não pode ser maior que a final.");
    // The refused record is still being edited. Kind 5 ends the complaint about the dates, so the
    // next one is about company 8, which does not exist.
    EXPECT_EQ(Gravar({{"QUANDOAVISAR", "5"}, {"CODIGO1", 8}}).section(':', 0, 0), "CODIGO1");
    ASSERT_EQ(Gravar({{"CODIGO1", 1}}), "");
    Abrir("TnZovDMAviso");
    ASSERT_EQ(Gravar({{"MENSAGENS", "b"}}), "");
    EXPECT_EQ(Linhas("select CODIGO2, cast(DATAFINAL as char(10)), MENSAGENS from AVISO where CODIGOMODULO = 1"), "0,1899-12-30,b");
    dm->nClientDataSet.Delete();
    EXPECT_EQ(Linhas("select CODIGOMODULO from AVISO"), "2");
}

TEST_F(Avisos, AUserHasThoseOfTheCompaniesThatAreOpenToHim)
{
    CriarEmpresa(2);
    for (const int empresa : {0, 1, 2})
        Gravado(1, 9, empresa, 0);
    EntrarSemDireitos({});
    Executar("update USUARIO set FILTROEMPRESA = 'CodigoEmpresa = 1'");
    // Company 0 means a notice for every company, so it stays visible beside that of company 1.
    for (const char *classe : {"TnZovDCAviso", "TnZovDMAviso"})
        EXPECT_EQ(Mostrado(Abrir(classe), {"CODIGO1"}), "0; 1") << classe;
    EXPECT_THAT(Incluir({{"CODIGOOBJETO", 7}, {"QUANDOAVISAR", "5"}, {"CODIGO1", 2}, {"MENSAGENS", "a"}}).toStdString(),
                testing::HasSubstr("não está liberada"));
}

TEST_F(Avisos, TheObjectIsPickedFromTheMenu)
{
    CriarActions(MenuActions(), {}, {npmnZov});
    Abrir("TnZovDMAviso").Append();
    respostas.Fila = {"Configurações\\Opções Gerais"};
    dm->PegarDefinicao("CODIGOOBJETO").OnButtonClick(dm->Campo("CODIGOOBJETO"));
    EXPECT_EQ(dm->Form()->Nota("CODIGOOBJETO").Texto, "Configurações\\Opções Gerais - [TnZovDMOpcaoSistema]");
    Preencher({{"CODIGOOBJETO", 3}});
    EXPECT_EQ(dm->Form()->Nota("CODIGOOBJETO").Texto, " *** não encontrado ***");
    // The menu is shared by the whole program and would otherwise still be filled in later tests.
    MenuActions().Clear();
}

TEST_F(Avisos, AReminderIsShownOnItsDaysForItsCompany)
{
    const int64_t objeto = TnAction{.Name = "actTnZovDMPais"}.CodigoObjeto();
    const auto incluir = [](int modulo, int64_t menu, int empresa, TDateTime de, TDateTime ate, const char *texto) {
        Executar("insert into AVISO (CODIGOMODULO, CODIGOOBJETO, QUANDOAVISAR, CODIGO1, CODIGO2, DATAINICIAL, DATAFINAL, MENSAGENS) "
                 "values (?, ?, '1', ?, 0, ?, ?, ?)",
                 {modulo, menu, empresa, de, ate, texto});
    };
    // The last day is inclusive: this one ends today and is shown, the next ended yesterday and is
    // not.
    incluir(1, objeto, 0, Date() - 1, Date(), "Conferir");
    incluir(1, objeto, 0, Date() - 2, Date() - 1, "Passou");
    incluir(1, objeto, 2, Date(), Date(), "Da empresa 2");
    incluir(1, objeto + 1, 0, Date(), Date(), "De outro menu");
    incluir(2, objeto, 0, Date(), Date(), "De outro programa");
    incluir(1, objeto, 0, Date() - 9, Date() - 8, "Sempre");
    // "Sempre" was inserted with a period that is over, so only kind 5 with day zero can make it
    // appear.
    Executar("update AVISO set QUANDOAVISAR = '5', DATAINICIAL = '1899-12-30', DATAFINAL = '1899-12-30' where MENSAGENS = 'Sempre'");
    const auto pais = ExigirDMNovo("TnZovDMPais");
    const auto mostrados = [&] { return TnLembretes::DoModulo(*pais).join(','); };
    EXPECT_EQ(mostrados(), "") << "switched off";
    Executar("update OPCAOSISTEMA set USAAVISOS = '1'");
    EXPECT_EQ(mostrados(), "Conferir,Sempre");
    Selecao().SetParam("CODIGOEMPRESA", 2);
    EXPECT_EQ(mostrados(), "Conferir,Da empresa 2,Sempre");
}

TEST_F(Avisos, CopiesGoToOtherEstablishmentsOnce)
{
    CriarEmpresa(2);
    CriarEmpresa(3);
    CriarEstabelecimento(1, 2);
    Gravado(1, 7, 1, 1);
    Gravado(1, 8, 1, 1);
    Gravado(2, 9, 1, 1);
    // Of the four combinations, 1,1 is the source and 2,2 does not exist, which leaves two
    // destinations. Object 8 is not asked for.
    EXPECT_EQ(Duplicar("1..2", "1..2", "7"), "1,2,7; 2,1,7");
    // An empty object list takes both objects of the module, but not object 9 of module 2. A
    // second code of 0 leads to establishment 1 of company 2 and leaves 1,2 out.
    EXPECT_EQ(Duplicar("1..2", "0"), "2,1,7; 2,1,8");
    // A second run finds the copies, updates them and counts them as two, without adding rows.
    processo->Executar();
    EXPECT_EQ(Copias(), "2,1,7; 2,1,8");
    EXPECT_EQ(processo->Mensagens.Texto().simplified(), "0002 - Aurora Avisos atualizados: 2 Operação concluída!");
    // The only destination is the source itself, which is reported as an error.
    EXPECT_EQ(Duplicar("1", "1"), "");
    EXPECT_TRUE(processo->Mensagens.TemErro());

    // Object 8 can no longer be stored for company 2. Object 7 is then missing there too, so a
    // destination is copied whole or not at all, and company 3 still gets both.
    Executar("alter table AVISO add constraint SEMDOIS check (CODIGO1 <> 2 or CODIGOOBJETO <> 8)");
    EXPECT_EQ(Duplicar("2;3", "1"), "3,1,7; 3,1,8") << "a destination fails alone";
}

TEST_F(Avisos, PayrollCopiesToPeriodsAndRealEstateToOffices)
{
    CriarEmpresa(2);
    for (const int periodo : {4, 5})
        Executar("insert into PERIODOCALCULO (CODIGOEMPRESA, CODIGOPERCALCULO) values (2, ?)", {periodo});
    // In payroll the second code is a calculation period, and 0 is stored as it stands.
    Programa().Modulo = npmnFpa;
    Gravado(3, 7, 1, 1);
    EXPECT_EQ(Duplicar("2", "5"), "2,5,7");
    EXPECT_EQ(Duplicar("2", "0"), "2,0,7");

    Programa() = {};
    Executar("delete from AVISO");
    CriarEscritorio(1, "Centro");
    CriarEscritorio(2, "Praia");
    Gravado(51, 7, 1, 0);
    Rodar("TnZovDPDuplicarAviso", {{"pCodigoEmpOrig", 1}, {"pCodigoEmpDest", "1..2"}});
    // The row 1,0,7 is the source, which Copias lists because its second code is not 1; 2,0,7 is
    // the copy.
    EXPECT_EQ(Copias(), "1,0,7; 2,0,7");
}
