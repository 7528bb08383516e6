/*
 * Drives the two settings modules and compares the text of their refusals, where an empty text
 * means that the change was accepted. DoEscritorio inserts a valid office row and DoSistema alters
 * the options row, so the tests start from values that pass. A refusal tied to a field starts with
 * the name of that field, which several checks rely on.
 */
#include "nNoCadastro.h"
#include <QRegularExpression>

namespace {

class Configuracoes : public NoCadastro {
protected:
    // Also checks that an office without a row offers insertion. Fields left out here, such as
    // LOCALIQPIS, are read back in the first test.
    static TnDMClientDataSet &DoEscritorio()
    {
        TnDMClientDataSet &empresa = Abrir("TnMobDMEMPRESACONFIGURACAO");
        EXPECT_TRUE(empresa.ActionFormLigada(nActFInserir));
        EXPECT_EQ(Incluir(empresa,
                          {{"COBRANCATAXAADM", 0},
                           {"COBRANCATAXAADMPROG", 0},
                           {"DIASOPCAO", "1"},
                           {"DATAVCTOIMOVEL", 1},
                           {"CALCULOJUROMULTALOC", 0},
                           {"TAXAMULTAPADRAO", 2},
                           {"TAXAJUROPADRAO", 1},
                           {"TARIFABANCARIAPADRAO", 0},
                           {"CFGINFRENDIMENTOS", 2}}),
                  "");
        return empresa;
    }
    // Alters instead of inserting, because the options row exists already and a second one is
    // refused.
    static TnDMClientDataSet &DoSistema()
    {
        TnDMClientDataSet &opcoes = Abrir("TnMobDMOPCAOSISTEMA");
        EXPECT_EQ(Alterar(opcoes,
                          {{"TOKENMOVIDESK", QString(100, 't')},
                           {"LOGSENHA", "s3gredo"},
                           {"MASCEVENTO", "9.99"},
                           {"SUGESTAOVALORESPAGAMENTO", 1},
                           {"VENPARCELATAXAMULTA", 0},
                           {"VENPARCELATAXAJURO", 0}}),
                  "");
        return opcoes;
    }
};

}

// With its row in place the office can neither insert nor delete; office 2, which has no row,
// turns insertion on again. LOCALIQISS opens once EMITIRNOTALOCACAO is 1.
TEST_F(Configuracoes, AnOfficeHasOneRowAndRatesOnlyWithInvoices)
{
    TnDMClientDataSet &empresa = DoEscritorio();
    EXPECT_FALSE(empresa.ActionFormLigada(nActFInserir) || empresa.ActionFormLigada(nActFExcluir));
    EXPECT_EQ(Linhas(empresa, "CFGINFRENDIMENTOS;LOCALIQPIS;LOCALIQISSRETIDO"), "Somente Repasse|0,00|Não");
    EXPECT_FALSE(empresa.EdEnabledField("LOCALIQISS"));
    EXPECT_EQ(Alterar(empresa, {{"EMITIRNOTALOCACAO", "1"}}), "");
    EXPECT_TRUE(empresa.EdEnabledField("LOCALIQISS"));
    Selecao().SetParam("CODIGOESCRIT", 2);
    empresa.AtualizarParametro("CODIGOESCRIT");
    EXPECT_TRUE(empresa.ActionFormLigada(nActFInserir));
}

TEST_F(Configuracoes, TheUsualFeeIsNotBelowTheLeast)
{
    TnDMClientDataSet &empresa = DoEscritorio();
    // The refusal must come on leaving either field. Each pass starts again from 5 and 5, which is
    // allowed, before the minimum rises to 5.000001.
    for (const char *campo : {"PORCPADRTXADMIN", "CODIGOEVENTOPROP"}) {
        Digitar(empresa, {{"PORCPADRTXADMIN", 5}, {"PORCMINTXADMIN", 5}});
        EXPECT_EQ(Recusa([&] { Sair(empresa, campo); }), "");
        Digitar(empresa, {{"PORCMINTXADMIN", 5.000001}});
        EXPECT_EQ(Recusa([&] { Sair(empresa, campo); }), "PORCPADRTXADMIN O porcentagem padrão está menor que o minimo.");
    }
}

// Checks the limits through Alterar instead of a field exit: 5 against a minimum of 8 is refused,
// 8 against 8 passes.
TEST_F(Configuracoes, RatesAreSoundWhateverFieldWasLeftLast)
{
    TnDMClientDataSet &empresa = DoEscritorio();
    EXPECT_EQ(Alterar(empresa, {{"PORCPADRTXADMIN", 5}, {"PORCMINTXADMIN", 8}}),
              "PORCPADRTXADMIN O porcentagem padrão está menor que o minimo.");
    for (const auto &[campo, valor] :
         {std::pair{"TAXAMULTAPADRAO", -2}, {"TAXAJUROPADRAO", 101}, {"PORCPADRTXADMIN", -1}, {"TARIFABANCARIAPADRAO", -1}})
        EXPECT_TRUE(Alterar(empresa, {{campo, valor}}).startsWith(campo)) << campo;
    EXPECT_EQ(Alterar(empresa, {{"TAXAMULTAPADRAO", 10}, {"PORCPADRTXADMIN", 8}, {"PORCMINTXADMIN", 8}}), "");
}

TEST_F(Configuracoes, AUsualEventCountsForItsParty)
{
    Executar("insert into EVENTO (CODIGOEVENTO, PROPRIETARIO) values (1, -1)");
    Executar("insert into EVENTO (CODIGOEVENTO, INQUILINO) values (2, 1)");
    TnDMClientDataSet &empresa = DoEscritorio();
    // certo is the event that suits the field and 3 - certo the other one: 3 - 1 = 2, 3 - 2 = 1.
    // Code 0 is accepted although no such event was inserted.
    for (const auto &[campo, certo] : {std::pair{"CODIGOEVENTOPROP", 1},
                                       {"CODIGOEVENTOADMIN", 1},
                                       {"CODIGOEVENTOINQUI", 2},
                                       {"CODIGOEVENTOBONIF", 2},
                                       {"CODIGOEVENTOMULTALOC", 2},
                                       {"CODIGOEVENTORESCCONT", 2}}) {
        EXPECT_EQ(Alterar(empresa, {{campo, 3 - certo}}),
                  campo + QString(" Evento sem incidência p/ ") + (certo == 1 ? "proprietario" : "inquilino"));
        EXPECT_EQ(Alterar(empresa, {{campo, certo}}), "");
        EXPECT_EQ(Alterar(empresa, {{campo, 0}}), "");
    }
}

TEST_F(Configuracoes, TheOptionsAreOneRowWithSoundValuesAndNoSecretInTheClear)
{
    TnDMClientDataSet &opcoes = DoSistema();
    EXPECT_FALSE(Valor("select TOKENMOVIDESK || LOGSENHA from OPCAOSISTEMA").AsString().contains(QRegularExpression("ttttt|s3gredo")));
    EXPECT_EQ(Incluir(opcoes, {}), "Não é permitido mais de um registro nesta tabela!");
    // The last member says whether the value passes. An empty SUGESTAOVALORESPAGAMENTO fails here
    // because the module is not yet npmnVen.
    const std::tuple<const char *, Variant, bool> casos[] = {
        {"DESTINOBACKUP", " /copias ", true},   {"DESTINOBACKUP", "/minhas copias", false}, {"TEMPOATUALIZAAGENDA", 5, true},
        {"TEMPOATUALIZAAGENDA", 4, false},      {"TEMPOATUALIZAAGENDA", {}, false},         {"VENPARCELATAXAMULTA", -0.01, false},
        {"SUGESTAOVALORESPAGAMENTO", {}, false}};
    // The first word of the answer is the field name on a refusal and empty on success.
    for (const auto &[campo, valor, passa] : casos)
        EXPECT_EQ(Alterar(opcoes, {{campo, valor}}).section(' ', 0, 0), passa ? "" : campo);
    EXPECT_EQ(Alterar(opcoes, {{"VENPARCELATAXAJURO", -1}}),
              "VENPARCELATAXAJURO Valor inválido para % Juros, não aceita valor negativo, verifique!");
    Programa().Modulo = npmnVen;
    EXPECT_EQ(Alterar(opcoes, {{"SUGESTAOVALORESPAGAMENTO", {}}, {"NOMEARQEFD", "EFD"}}), "");
    // Answers the marker dialog; the marker goes behind the "EFD" saved just before.
    const TnRespostas respostas{"[Compet]"};
    opcoes.PegarDefinicao("NOMEARQEFD").OnButtonClick(opcoes.Campo("NOMEARQEFD"));
    EXPECT_EQ(opcoes.Campo("NOMEARQEFD").AsString(), "EFD[Compet]");
}
