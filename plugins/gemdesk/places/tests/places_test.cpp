/*
 * Tests the forms of states, municipalities and holiday tables against a database. Abrir opens a
 * form, Preencher types into it, Incluir and Gravar post the row and return the refusal or an
 * empty text, and Texto and Linhas read fields and stored rows back. Within a test the steps build
 * on one another, so a row refused in one step is often completed in the next and the order
 * matters.
 */
#include "nEscritorioContabil.h"

using Lugares = EscritorioContabil;

TEST_F(Lugares, WhatAStateNeedsDependsOnWhereItIs)
{
    Executar("insert into PAIS (CODIGOPAIS, NOMEPAIS) values (639, 'Argentina')");
    Abrir("TnZovDMEstado");
    // A foreign state needs its country. The refused row stays under edition, and the next line
    // completes it.
    EXPECT_TRUE(Incluir({{"SIGLAESTADO", "AR"}, {"NOMEESTADO", "Argentina"}, {"ESTADOBRASIL", "0"}}).startsWith("CODIGOPAIS"));
    EXPECT_EQ(Gravar({{"CODIGOPAIS", 639}}), "");
    // The fields are joined so that one comparison covers them: 3 is the fiscal region, 6 the
    // geographic one, and a mask or rate that was filled in would lengthen the text.
    EXPECT_EQ(Texto("REGIAOFISCAL") + Texto("REGIAOGEOGR") + Texto("MASCINSCRESTAD") + Texto("MASCATIVESTAD") + Texto("ALIQICMSINTERNA"),
              "36");
    EXPECT_EQ(Incluir({{"SIGLAESTADO", "ZF"}, {"NOMEESTADO", "Zona Franca"}}), "");
    // Just the fiscal region is filled in; masks, SINIEF code and external rate stay empty and are
    // accepted so.
    EXPECT_EQ(Texto("REGIAOFISCAL") + Texto("MASCINSCRESTAD") + Texto("MASCATIVESTAD") + Texto("CODIGOSINIEF") + Texto("ALIQICMSEXTERNA"),
              "3");

    // The statement changes the country alone and no form takes part, so the flag read next has to
    // follow in the database.
    Executar("update ESTADO set CODIGOPAIS = 639 where SIGLAESTADO = 'ZF'");
    EXPECT_EQ(Linhas("select ESTADOBRASIL from ESTADO where SIGLAESTADO = 'ZF'"), "0") << "its country was corrected";

    // Each case pairs the values typed with the field that the refusal must name. The last one
    // expects none, because an empty mask is allowed.
    const std::pair<Valores, const char *> recusas[] = {
        {{{"SIGLAESTADO", "G "}}, "SIGLAESTADO"},
        {{{"REGIAOGEOGR", 6}}, "REGIAOGEOGR"},
        {{{"MASCINSCRESTAD", "9x9"}}, "MASCINSCRESTAD"},
        {{{"MASCATIVESTAD", "--"}}, "MASCATIVESTAD"},
        {{{"CODIGOSINIEF", -1}}, "CODIGOSINIEF"},
        {{{"SIMPLESFEDERAL", "1"}, {"ALIQSIMPLESFEDERAL", 0}}, "ALIQSIMPLESFEDERAL"},
        {{{"MASCINSCRESTAD", ""}}, ""},
    };
    for (auto [valores, campo] : recusas) {
        // The common values go in front, so that a case's own "G " is typed after "GB" and
        // replaces it.
        valores.insert(valores.begin(), {{"SIGLAESTADO", "GB"}, {"NOMEESTADO", "Guanabara"}});
        // A refusal reads as field, colon and reason. The part before the colon is the field, and
        // it is empty when the row was accepted.
        EXPECT_EQ(Incluir(valores).section(u':', 0, 0), campo);
    }
    // The row of the last case is still the current one: its empty mask has become 25 times "c",
    // which formats nothing.
    EXPECT_EQ(Texto("MASCINSCRESTAD"), QString(25, u'c'));
}

TEST_F(Lugares, ANewMaskLaysOutWhatTheStateHasTogetherWithItsRow)
{
    CriarEstabelecimento(1, 2, "PR");
    // Both establishments get the same numbers. The one in PR must keep them when the masks of SC
    // change.
    Executar("update ESTAB set INSCRESTAD = '251040852', CODIGOATIVESTAD = '1234'");
    for (const char *estado : {"SC", "PR"})
        Executar("insert into ATIVESTADUAL values (?, '1234', 'Comércio')", {estado});
    CriarPessoa(5);
    CriarEndereco();
    Executar("insert into PESSOAFINCLIENTE (CODIGOPESSOAFIN, INSCRESTAD) values (5, '251040852')");
    // The person's state is found through the address marked as the default one, so without PADRAO
    // = '1' the registration would not be reached.
    Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, TIPOENDERECO, PADRAO) values (5, 1, 1, 0, '1')");
    const auto guardado = [] {
        // In descending order SC comes before PR, as it does in the expected text below.
        return Linhas("select INSCRESTAD, CODIGOATIVESTAD from ESTAB order by CODIGOESTAB") + " | "
            + Linhas("select CODIGOATIVESTAD from ATIVESTADUAL order by SIGLAESTADO desc") + " | "
            + Linhas("select INSCRESTAD from PESSOAFINCLIENTE");
    };
    const Valores mascaras{{"MASCINSCRESTAD", "999.999.999"}, {"MASCATIVESTAD", "99-99"}};
    Abrir("TnZovDMEstado");
    ASSERT_TRUE(dm->BuscarRegistro({"SC"}));

    // Under the mask "99-99" the code 1234 of SC becomes 12-34, which this row already occupies.
    Executar("insert into ATIVESTADUAL values ('SC', '12-34', 'No caminho')");
    const QString antes = guardado();
    EXPECT_EQ(Gravar(mascaras, {"Sim", "Sim"}), "Não foi possível aplicar a nova máscara às atividades estaduais.");
    // The failure in the activities must also undo the registrations, since both belong to the
    // transaction of the row.
    EXPECT_EQ(guardado(), antes);
    Executar("delete from ATIVESTADUAL where DESCRATIVESTAD = 'No caminho'");

    EXPECT_EQ(Gravar(mascaras, {"Sim", "Sim"}), "");
    // In each pair the first value is of SC and laid out anew, the second of PR and untouched. The
    // last part is the person with an address in SC.
    const QString depois = "251.040.852,12-34; 251040852,1234 | 12-34; 1234 | 251.040.852";
    EXPECT_EQ(guardado(), depois);
    // The new masks are saved, but after two refusals the stored numbers keep the old layout.
    EXPECT_EQ(Gravar({{"MASCINSCRESTAD", "999999999"}, {"MASCATIVESTAD", "9999"}}, {"Não", "Não"}), "");
    EXPECT_EQ(guardado(), depois);
    EXPECT_EQ(Texto("CODIGOPAIS"), "1058") << "the real-estate product knows a Brazilian address by it";
}

TEST_F(Lugares, AMunicipalityIsNumberedInItsStateAndAmongAll)
{
    Abrir("TnZovDMMunicipio").Append();
    Preencher({{"SIGLAESTADO", "SC"}, {"NOMEMUNIC", "Curitiba"}, {"CEPMUNIC", "80.000-000"}, {"VALORMINISSRETIDO", 0}});
    // The code counts within the state, and SC already has one municipality.
    EXPECT_EQ(Texto("CODIGOMUNIC"), "2");
    CriarMunicipio(2, "Santos", "SP"); // at another station
    EXPECT_TRUE(
        Gravar({{"SIGLAESTADO", "PR"}, {"SIMPLESFEDERAL", "1"}, {"ALIQSIMPLESFEDERAL", 0}}).startsWith("ALIQSIMPLESFEDERAL: Valor"));
    EXPECT_EQ(Gravar({{"SIMPLESFEDERAL", "0"}}), "");
    // The move to PR started the code again at 1. The number among all became 3, because Santos
    // was added while this row was being typed.
    EXPECT_EQ(Linhas("select CODIGOMUNIC, CODIGOMUNICIPIO from MUNICIPIO where SIGLAESTADO = 'PR'"), "1,3");

    // CODIGORAIS is typed before the state, so that the foreign state has a value to put back to
    // 0.
    EXPECT_EQ(
        Incluir({{"CODIGORAIS", 7}, {"SIGLAESTADO", "EX"}, {"NOMEMUNIC", "Lisboa"}, {"CEPMUNIC", "00.000-000"}, {"VALORMINISSRETIDO", 0}}),
        "");
    EXPECT_EQ(Texto("CODIGORAIS") + Texto("SIMPLESFEDERAL"), "0");
    EXPECT_FALSE(dm->EdEnabledField("MASCINSCRMUNIC"));

    // Another country that was chosen by mistake takes nothing along.
    dm->Dados().Append();
    Preencher({{"SIGLAESTADO", "SC"}, {"CODIGOFEDERAL", 8047}, {"CODIGORAIS", 420240}, {"SIMPLESFEDERAL", "1"}, {"ALIQSIMPLESFEDERAL", 2}});
    const auto codigos = [&] { return Texto("CODIGOFEDERAL") + ' ' + Texto("CODIGORAIS") + ' ' + Texto("ALIQSIMPLESFEDERAL"); };
    // The second "EX" shows that values given back once are set aside anew, and "PR" that any
    // Brazilian state brings them back, not just the one chosen before.
    for (const auto &[estado, ficam] : {std::pair{"EX", "0 0 "}, {"SC", "8047 420240 2"}, {"EX", "0 0 "}, {"PR", "8047 420240 2"}}) {
        Preencher({{"SIGLAESTADO", estado}});
        EXPECT_EQ(codigos(), ficam) << estado;
    }
    dm->Dados().Cancel();
    dm->Dados().Append();
    Preencher({{"SIGLAESTADO", "SC"}});
    EXPECT_EQ(Texto("CODIGORAIS"), "0") << "the next row has nothing of the last one";
}

TEST_F(Lugares, AMunicipalityKeepsItsMasksAndVersionsToItself)
{
    CriarMunicipio(2, "Gaspar");
    Executar("update MUNICIPIO set CEPMUNIC = '89.000-000'");
    Executar("update ESTAB set INSCRMUNIC = '1-234', CODIGOATIVMUNIC = '107'");
    for (const char *tabela : {"CAMPOVALORESISS", "CAMPOVERSAOISS", "VERSAOISS", "SISTEMAISS"})
        Executar(QString("delete from ") + tabela);
    // System 1 gets version 9 and system 2 version 10, so the list of versions shows which system
    // it follows.
    for (const int codigo : {1, 2}) {
        Executar("insert into ATIVMUNIC values ('SC', ?, '107', 'Suporte', 2)", {codigo});
        Executar("insert into SISTEMAISS values (?, 'Sistema')", {codigo});
        Executar("insert into VERSAOISS values (?, ?, ?, 'Versão')", {codigo, codigo, 8 + codigo});
    }
    Abrir("TnZovDMMunicipio");
    // Both systems and "Nenhum".
    EXPECT_EQ(dm->PegarDefinicao("SISTEMAISS").NomesValores.size(), 3u);
    // No system is chosen yet, so there are no versions to offer.
    EXPECT_FALSE(dm->EdEnabledField("VERSAOISS"));
    Preencher({{"SISTEMAISS", 1}, {"VERSAOISS", 9}});
    EXPECT_TRUE(dm->EdEnabledField("URLWSDLSISTEMAISS"));
    Preencher({{"SISTEMAISS", 2}});
    EXPECT_THAT(dm->PegarDefinicao("VERSAOISS").NomesValores, testing::ElementsAre(testing::Pair("Versão", "10")));
    EXPECT_FALSE(dm->EdEnabledField("URLWSDLSISTEMAISS"));

    EXPECT_EQ(Gravar({{"MASCINSCRMUNIC", "99.99"}, {"MASCATIVMUNIC", "9.99"}}, {"Sim", "Sim"}), "");
    // The old separator does not count: "1-234" becomes "12.34", and "107" becomes "1.07".
    EXPECT_EQ(Linhas("select INSCRMUNIC, CODIGOATIVMUNIC from ESTAB"), "12.34,1.07");
    // The second municipality has the same activity code and must keep it as it was.
    EXPECT_EQ(Linhas("select CODIGOATIVMUNIC, PERCALIQISS from ATIVMUNIC order by CODIGOMUNIC"), "1.07,2; 107,2");

    // The module has to be set before the form opens, because the definitions are changed on
    // opening.
    Programa().Modulo = npmnVKD;
    Abrir("TnZovDCMunicipio");
    EXPECT_EQ(Texto("NOMEMUNIC") + Texto("CODIGORAIS"), "Blumenau0") << "rows that were never enciphered";
}

TEST_F(Lugares, ATableGetsAYearsHolidaysWithoutLosingItsOwn)
{
    Executar("delete from FERIADO");
    Executar("insert into FERIADO values (1, '2025-12-25', 'Natal na vila')");
    Abrir("TnZovDMTabelaFeriado");
    ASSERT_TRUE(dm->BuscarRegistro({1}));
    // The first answer is refused for its two digits, the second adds the holidays, and the third
    // must add nothing more.
    for (const char *ano : {"25", "2025", "2025"}) {
        respostas.Fila = {ano};
        try {
            dm->Form()->FindAction("actCriarFeriados")->Execute();
        } catch (const Exception &erro) {
            EXPECT_EQ(erro.Message(), "Informe o ano com quatro algarismos.");
        }
    }
    // The count includes the town's own Christmas, which takes the place of the national one on
    // that day.
    EXPECT_EQ(Valor("select count(*) from FERIADO"), 13);
    // The third of the three dates is Christmas, and its name must still be the town's.
    EXPECT_EQ(Linhas("select NOMEFERIADO from FERIADO where DATAFERIADO in ('2025-04-18', '2025-09-07', '2025-12-25') order by DATAFERIADO")
                  .section(';', 2)
                  .trimmed(),
              "Natal na vila");
}
