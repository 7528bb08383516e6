/*
 * Checks the system options: which values are refused, what is enciphered, and what a new eSocial
 * layout changes along with them. The fixture itself takes the place of the eSocial utility and
 * service, noting the calls it receives and failing on request. A refused save leaves the record
 * in editing, so several tests call Gravar again without values to save the same change.
 */
#include "nAdministracao.h"
#include "nCripto.h"
#include "nServicoESocial.h"
#include "nUtilAviso.h"
#include "neSocialUtil.h"

using testing::HasSubstr;

namespace {

class Opcoes : public Administracao, TneSocialUtil, TServicoESocial {
protected:
    void SetUp() override
    {
        Administracao::SetUp();
        SeteSocialUtil(this);
        SetServicoESocial(this);
    }
    void TearDown() override
    {
        // Both globals point at this object, so they must be cleared before it is destroyed.
        SeteSocialUtil(nullptr);
        SetServicoESocial(nullptr);
        Administracao::TearDown();
    }
    QString VerificarMudancaLeiaute(int64_t, int64_t, int64_t para) override { return para == 2 ? "Leiaute encerrado." : ""; }
    void GerarEventoEMPAntecipFerias(int64_t) override
    {
        // Throws before noting the call, so a failed attempt leaves no trace in chamadas.
        if (falhar)
            throw Exception("Sem eventos.");
        chamadas << "evento";
    }
    void Recarregar(int tipo, int64_t, int64_t ate) override { chamadas << QString("%1..%2").arg(tipo).arg(ate); }

    QStringList chamadas;
    bool falhar = false;
};

}

TEST_F(Opcoes, UnsoundValuesAreRefusedAtTheirField)
{
    // Numbers lie just beside their limits, such as 5 accepted and 4 refused. A space inside the
    // backup path is refused, while spaces around it are not. Layout 2 is turned down by the
    // fixture's own VerificarMudancaLeiaute.
    const std::tuple<const char *, Variant, bool> casos[] = {{"TEMPOATUALIZAAGENDA", {}, false}, {"TEMPOATUALIZAAGENDA", 5, true},
                                                             {"TEMPOATUALIZAAVISO", 4, false},   {"DESTINOBACKUP", "/a b", false},
                                                             {"DESTINOBACKUP", " /ab ", true},   {"TAMANHOMAXIMOLOTEESOCIAL", 8001, false},
                                                             {"VENCIMENTOIRRF", 4, false},       {"VERSAOLEIAUTEESOCIAL", 2, false},
                                                             {"MASCCLASSIFTAREFA", {}, false},   {"VERSAOLEIAUTEESOCIAL", 6, true}};
    for (const auto &[campo, valor, aceito] : casos) {
        // Opened anew for each case, so that a refused value does not stay behind and fail the
        // next one.
        Abrir("TnZovDMOpcaoSistema");
        EXPECT_EQ(Gravar({{campo, valor}}).section(':', 0, 0), aceito ? "" : campo);
    }
    FixarRelogio(EncodeDate(2019, 11, 10));
    // No field is changed; with the clock moved to November 2019, the record accepted just before
    // is refused.
    EXPECT_THAT(Gravar().toStdString(), HasSubstr("NT 15/2019"));
    EXPECT_EQ(Incluir({{"TEMPOATUALIZAAVISO", 5}, {"TAMANHOMAXIMOLOTEESOCIAL", 80}, {"OPCAOGRAVARXMLEM", 1}}),
              "Não é permitido mais de um registro nesta tabela!");
}

TEST_F(Opcoes, SecretsAreEncipheredOnceAndTheHelpDeskTokenMayGo)
{
    Abrir("TnZovDMOpcaoSistema");
    ASSERT_EQ(Gravar({{"TOKENMOVIDESK", "token"}, {"SENHAGERALFAP", "fap"}, {"TOKENAPIKARDO", "kardo"}}), "");
    Abrir("TnZovDMOpcaoSistema");
    // Saves another field of a reopened record. The secrets now come from the table already
    // enciphered, and a second pass would no longer equal Cripto("token").
    ASSERT_EQ(Gravar({{"USAAVISOS", "1"}}), "");
    EXPECT_EQ(Linhas("select TOKENMOVIDESK, SENHAGERALFAP, TOKENAPIKARDO from OPCAOSISTEMA"),
              Cripto("token") + ',' + Cripto("fap") + ',' + Cripto("kardo"));
    EXPECT_TRUE(UtilAviso().Ligado());
    EXPECT_EQ(Gravar({{"TOKENMOVIDESK", {}}}), "");
}

TEST_F(Opcoes, ANewLayoutChangesThePayrollEventsOnlyWithTheOptions)
{
    Executar("insert into EVENTO (CODIGOEVENTO, INCIDESOCIALIRRF) values (1, 0)");
    Abrir("TnZovDMOpcaoSistema");
    falhar = true;
    EXPECT_EQ(Gravar({{"VERSAOLEIAUTEESOCIAL", 7}, {"GERARCAMPOFACULTATIVOESOCIAL", "0"}}), "Sem eventos.");
    // The service failed, so neither the event nor the options may have changed: the two are saved
    // together or not at all.
    EXPECT_EQ(Linhas("select INCIDESOCIALIRRF, VERSAOLEIAUTEESOCIAL from EVENTO, OPCAOSISTEMA"), "0,1");
    falhar = false;
    EXPECT_EQ(Gravar(), "");
    EXPECT_EQ(Linhas("select INCIDESOCIALIRRF, GERARCAMPOFACULTATIVOESOCIAL from EVENTO, OPCAOSISTEMA"), "9,0");
    // One "evento" only, from the second attempt, and it comes before both reloads.
    EXPECT_EQ(chamadas.join(' '), "evento 1..9999 2..9999");
    Preencher({{"VERSAOLEIAUTEESOCIAL", 5}});
    // Layout 5 sets the option back to 1 and locks it at once, before anything is saved.
    EXPECT_EQ(Texto("GERARCAMPOFACULTATIVOESOCIAL"), "1");
    EXPECT_FALSE(dm->EdEnabledField("GERARCAMPOFACULTATIVOESOCIAL"));
}

TEST_F(Opcoes, AnotherBaseOfINSSIsConfirmedAndAMaskInUseStays)
{
    Executar("insert into TAREFA (CODIGOTAREFA) values (1)");
    Abrir("TnZovDMOpcaoSistema");
    // A single task is enough to lock its mask; the mask of the other registry stays open.
    EXPECT_FALSE(dm->EdEnabledField("MASCCLASSIFTAREFA"));
    EXPECT_TRUE(dm->EdEnabledField("MASCCLASSIFEMPCLI"));
    EXPECT_EQ(Gravar({{"FORMAGERARBASEINSSSEFIP", 1}}, {"Não"}), EAbort().Message());
    // The "Não" cancelled the save but kept the change, so the question is asked again here.
    EXPECT_EQ(Gravar({}, {"Sim"}), "");
    EXPECT_TRUE(respostas.Perguntas.last().startsWith("IN RFB 925/09"));
}

TEST_F(Opcoes, FileNamesAreBuiltOfTheirOwnPlaceholders)
{
    EXPECT_EQ(Mostrado(Abrir("TnZovDCDicNomeArquivoSimples"), {"DICIONARIO"}), "[CodigoEmpresa]; [NomeEmpresa]; [Compet]; [InscrFederal]");
    Abrir("TnZovDMOpcaoSistemaArq");
    Preencher({{"NOMEARQDACON", "D_"}});
    respostas.Fila = {"[AnoMes]"};
    // The chosen placeholder is added to the "D_" already typed.
    dm->PegarDefinicao("NOMEARQDACON").OnButtonClick(dm->Campo("NOMEARQDACON"));
    EXPECT_EQ(Gravar({{"NOMEARQDIME", "a.txt"}, {"NOMEARQSINTEGRA", "b.txt"}}), "");
    // Two names carry an extension, yet the remark appears once, and it does not keep them from
    // being stored as typed.
    EXPECT_EQ(respostas.Perguntas, QStringList{"Não é necessário informar a extensão do arquivo."});
    EXPECT_EQ(Linhas("select NOMEARQDACON, NOMEARQDIME from OPCAOSISTEMA"), "D_[AnoMes],a.txt");

    Abrir("TnZovDMOpcaoSistemaICMSRS");
    EXPECT_THAT(Gravar({{"ICMSRSCODIGOMOEDA", 0}}).toStdString(), HasSubstr("diferente de 0"));
}
