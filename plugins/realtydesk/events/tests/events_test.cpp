/*
 * Checks the chart of events through its edit module and an open list: the mask, the order of
 * groups and members, the accounts of the parties and the fields that depend on the office. The
 * mask 9.99.99 is set in the database before the module opens, but the module reads it only when
 * first needed. Settings and accounts are written by SQL, events go through the module.
 */
#include "nNoCadastro.h"

namespace {

class Eventos : public NoCadastro {
protected:
    void SetUp() override
    {
        NoCadastro::SetUp();
        AbrirPacotes({"paydesk"});
        Executar("update OPCAOSISTEMA set MASCEVENTO = '9.99.99'");
        eventos = &Abrir("TnMobDMEVENTO");
    }
    QString Novo(const char *classificacao, bool sintetico) const
    {
        // Type 1 is synthetic and 0 analytic.
        return Incluir(*eventos, {{"TIPOCLASSIFICACAO", sintetico ? 1 : 0}, {"CLASSIFICACAO", classificacao}, {"DSEVENTO", "Aluguel"}});
    }
    TnDMClientDataSet *eventos;
};

}

TEST_F(Eventos, NeedTheirMaskAndAreLaidOutByIt)
{
    // Works only because nothing has asked for the mask yet; once read, it would be kept. The
    // empty result isn't, so the next lines can go on with the same module.
    Executar("update OPCAOSISTEMA set MASCEVENTO = null");
    EXPECT_EQ(Novo("1", true), "CLASSIFICACAO Favor configurar a máscara padrão em Configurações / Opções Gerais");
    Executar("update OPCAOSISTEMA set MASCEVENTO = '9.99.99'");
    eventos->nClientDataSet.Append();
    eventos->Campo("CLASSIFICACAO").SetText("10203");
    EXPECT_EQ(eventos->Campo("CLASSIFICACAO").AsString(), "1.02.03");
    // In turn: a letter, a letter within a level, a fourth level, an empty level, and seven digits
    // where the mask holds five.
    for (const char *errada : {"D", "1.0D", "1.02.03.04", "1..2", "1020304"})
        EXPECT_EQ(Recusa([&] { eventos->Campo("CLASSIFICACAO").SetText(errada); }),
                  QString("CLASSIFICACAO \"%1\" não cabe na máscara 9.99.99.").arg(errada));
    // Refused text leaves the earlier value in place.
    EXPECT_EQ(eventos->Campo("CLASSIFICACAO").AsString(), "1.02.03");
}

TEST_F(Eventos, FormAChartThatAnOpenListFollows)
{
    // A member can't come before its group; it is accepted below, once "1" exists.
    EXPECT_EQ(Novo("1.01", false), "CLASSIFICACAO Falta conta título!");
    ASSERT_EQ(Novo("1", true), "");
    // Opened between the inserts: it reads "1" itself, while 1.01 and 2 have to reach it through
    // SincroCopiarDados. That is why the spacing of the two synthetic rows differs below.
    TnDMClientDataSet &lista = Abrir("TnMobDCEVENTO");
    ASSERT_EQ(Novo("1.01", false), "");
    ASSERT_EQ(Novo("2", true), "");
    EXPECT_EQ(Novo("2", true), "CLASSIFICACAO Conta existente!");
    EXPECT_EQ(Linhas(lista, "TIPOCLASSIFICACAO;DSEVENTO"), "S|1  Aluguel;  |1.01  .  Aluguel; S|2     Aluguel");
    // The first row is "1", which has 1.01 under it.
    eventos->nClientDataSet.First();
    EXPECT_EQ(Recusa([&] { eventos->nClientDataSet.Delete(); }), "CLASSIFICACAO Conta com subordinadas no plano!");
}

TEST_F(Eventos, HaveAnAnalyticAccountWhereTheyCountForAParty)
{
    // Account 1 has the wrong type, 2 is analytic, and 3, used below, doesn't exist.
    Executar("insert into FPRCONTA (CODIGOCONTA, TIPOCONTA) values (1, 1)");
    Executar("insert into FPRCONTA (CODIGOCONTA, TIPOCONTA) values (2, 2)");
    ASSERT_EQ(Novo("1", false), "");
    for (const auto &[parte, conta] : {std::pair{"INQUILINO", "CODIGOCONTAINQ"}, {"PROPRIETARIO", "CODIGOCONTAPRO"}}) {
        EXPECT_FALSE(eventos->EdEnabledField(conta));
        for (const int errada : {1, 3})
            EXPECT_EQ(Alterar(*eventos, {{parte, -1}, {conta, errada}}),
                      conta + QString(" Conta inválida!\n\rA conta informada deve ser do tipo analítica!"));
        // 0 stands for no account and is saved as null, even though the party's total changes.
        EXPECT_EQ(Alterar(*eventos, {{parte, -1}, {conta, 0}}), "");
        EXPECT_EQ(Alterar(*eventos, {{conta, 2}}), "");
        EXPECT_TRUE(eventos->EdEnabledField(conta));
    }
    // Clears the tenant's account through its handler and leaves the owner's, hence "|2".
    ASSERT_EQ(Alterar(*eventos, {{"INQUILINO", 0}, {"VLRIRRF", 1}}), "");
    EXPECT_EQ(Linhas(*eventos, "CODIGOCONTAINQ;CODIGOCONTAPRO"), "|2");
    // The type alone is changed; the accumulators and the owner's account follow. The rate isn't
    // an accumulator and keeps its 0,00.
    ASSERT_EQ(Alterar(*eventos, {{"TIPOCLASSIFICACAO", 1}}), "");
    EXPECT_EQ(Linhas(*eventos, "PROPRIETARIO;VLRIRRF;CODIGOCONTAPRO;TAXAJUROEVENTO"), "Nenhum|Nenhum||0,00");
    EXPECT_FALSE(eventos->EdEnabledField("PIS"));
}

TEST_F(Eventos, HaveServiceAndRatesWhereTheOfficeUsesThem)
{
    ASSERT_EQ(Novo("1", false), "");
    const auto abertos = [&] {
        return std::pair(eventos->EdEnabledField("CODIGOSERVICONOTA"), eventos->EdEnabledField("TAXAMULTAEVENTO"));
    };
    // The office has no configuration row yet, so both are closed even for an analytic event.
    EXPECT_EQ(abertos(), std::pair(false, false));
    Executar("insert into EMPRESACONFIGURACAO (CODIGOESCRIT, EMITIRNOTALOCACAO, CALCULOJUROMULTALOC) values (1, '1', 1)");
    // The settings are read while fields are configured, so the open module needs a refresh to
    // notice the new row.
    eventos->Refresh();
    EXPECT_EQ(abertos(), std::pair(true, true));
    Digitar(*eventos, {{"TIPOCLASSIFICACAO", 1}});
    // A synthetic event loses the service, but the rates follow the office alone and stay open.
    EXPECT_EQ(abertos(), std::pair(false, true));
}
