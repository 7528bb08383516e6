/*
 * Checks the property form and the list of properties against a real set of rows: defaults and
 * proposed references, the address taken from a development, the dates of an option, limits on
 * accounts and developments, and the buttons. Tests type into the form, leave fields to set off
 * their rules, and post, then compare the fields, the stored row or the refusal. Other stations
 * and offices are played by writing to the tables directly. Questions of the form are answered
 * from a queue that also records them.
 */
#include "nImpressao.h"
#include "nLinkCampo.h"
#include "nUmImovelAberto.h"
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

class Imovel : public UmImovelAberto {
protected:
    QString Novo(TnValores valores) const
    {
        valores.insert(valores.end(), {{"CODIGOTPIMOVEL", 1}, {"CODIGOENDERECO", 1}, {"NRENDERECO", "5"}, {"NEGOCIACAO", 0}});
        return Incluir(*imoveis, valores);
    }
};

}

TEST_F(Imovel, ANewOneHasItsDefaultsItsCodeAsReferenceAndTheAddressOfItsDevelopment)
{
    CriarEmpreendimento(1);
    imoveis->nClientDataSet.Append();
    Sair(*imoveis, "CODIGOIMOVEL");
    ASSERT_EQ(Alterar(*imoveis, {{"CODIGOEMPREEND", 1}, {"CODIGOTPIMOVEL", 1}, {"NRENDERECO", "5"}, {"NEGOCIACAO", 1}}), "");
    // The row reads as REF 3 (the code after 1 and 2), ORIGEMIMOVEL 6, BAIXADO 0, OPCAO 0 and
    // CODIGOENDERECO 1, which comes from the development, as no address is typed.
    EXPECT_EQ(Valor("select REF || ORIGEMIMOVEL || BAIXADO || OPCAO || CODIGOENDERECO from IMOVEL "
                    "where CODIGOIMOVEL = 3 and DTANGARIACAO = current_date and DATAHORAALTER is not null"),
              Variant("36001"));
    Digitar(*imoveis, {{"REF", "CASA"}});
    Sair(*imoveis, "CODIGOIMOVEL");
    EXPECT_EQ(imoveis->Campo("REF").AsString(), "CASA") << "a stored row keeps its reference";
}

TEST_F(Imovel, AnotherDevelopmentBringsItsAddress)
{
    for (const int endereco : {2, 3})
        Executar("insert into ENDERECO (CODIGOENDERECO, CODIGOMUNICIPIO, CODIGOBAIRRO, CODIGOTIPOLOGRADORO, CODIGOLOGRADORO) "
                 "select ?, CODIGOMUNICIPIO, CODIGOBAIRRO, CODIGOTIPOLOGRADORO, CODIGOLOGRADORO from ENDERECO where CODIGOENDERECO = 1",
                 {endereco});
    CriarEmpreendimento(1);
    CriarEmpreendimento(2);
    Executar("update EMPREENDIMENTO set CODIGOENDERECO = 2 where CODIGOEMPREEND = 2");
    imoveis->nClientDataSet.Append();
    // The steps build on each other in one new row. The address follows the development and goes
    // when that is cleared (null reads as 0). Once 3 is entered as the address itself, development
    // 1 no longer replaces it.
    for (const auto &[campo, valor, endereco] : {std::tuple<const char *, Variant, int>{"CODIGOEMPREEND", 1, 1},
                                                 {"CODIGOEMPREEND", 2, 2},
                                                 {"CODIGOEMPREEND", {}, 0},
                                                 {"CODIGOEMPREEND", 2, 2},
                                                 {"CODIGOENDERECO", 3, 3},
                                                 {"CODIGOEMPREEND", 1, 3}}) {
        imoveis->Campo(campo) = valor;
        EXPECT_EQ(imoveis->Campo("CODIGOENDERECO").AsInteger(), endereco);
    }
    imoveis->nClientDataSet.Cancel();

    // In a stored row the address isn't replaced without asking. Clearing the development there
    // keeps address 2 and asks nothing, so the count of questions stays at one.
    ASSERT_EQ(Novo({{"CODIGOEMPREEND", 1}}), "");
    TnRespostas respostas{"Sim"};
    ASSERT_EQ(Alterar(*imoveis, {{"CODIGOEMPREEND", 2}}), "");
    EXPECT_TRUE(respostas.Perguntas.value(0).endsWith("Calcular de novo \"Endereço\"?")) << respostas.Perguntas.join('|').toStdString();
    EXPECT_EQ(imoveis->Campo("CODIGOENDERECO").AsInteger(), 2);
    ASSERT_EQ(Alterar(*imoveis, {{"CODIGOEMPREEND", {}}}), "");
    EXPECT_EQ(imoveis->Campo("CODIGOENDERECO").AsInteger(), 2) << "it stands where it stood";
    EXPECT_EQ(respostas.Perguntas.size(), 1);
}

TEST_F(Imovel, TheProposedReferenceIsAFreeOneFollowsTheCodeAndYieldsToATypedOne)
{
    const TnValores dados{{"CODIGOTPIMOVEL", 1}, {"CODIGOENDERECO", 1}, {"NRENDERECO", "5"}, {"NEGOCIACAO", 0}};
    // Opens a new row and returns the reference that stands after the code field was left. The row
    // stays unposted, so the caller has to post or cancel it.
    const auto novo = [&](const Variant &digitada) {
        imoveis->nClientDataSet.Append();
        if (!digitada.IsNull())
            Digitar(*imoveis, {{"REF", digitada}});
        Sair(*imoveis, "CODIGOIMOVEL");
        return imoveis->Campo("REF").AsString();
    };
    EXPECT_EQ(novo("AP-101"), "AP-101");
    imoveis->nClientDataSet.Cancel();
    EXPECT_EQ(novo({}), "3");
    // Code 3 is taken while the form still shows it. On posting, the row moves to code 4, and the
    // proposed reference has to move along.
    CriarImovel(1, 3); // by another station
    ASSERT_EQ(Alterar(*imoveis, dados), "");
    EXPECT_EQ(Valor("select REF from IMOVEL where CODIGOIMOVEL = 4"), Variant("4"));
    // The next code here is 5, but property 9 of office 2 already has that as its reference, so
    // none is proposed and the row is stored without one.
    CriarImovel(2, 9);
    Executar("update IMOVEL set REF = '5' where CODIGOIMOVEL = 9");
    EXPECT_EQ(novo({}), "") << "another office has it";
    ASSERT_EQ(Alterar(*imoveis, dados), "");
    EXPECT_EQ(novo({}), "6");
    // A proposal that is lost before posting is dropped to null rather than refused, as nobody
    // typed it.
    Executar("update IMOVEL set REF = '6' where CODIGOIMOVEL = 9");
    ASSERT_EQ(Alterar(*imoveis, dados), "") << "taken in the meantime";
    EXPECT_EQ(Valor("select count(*) from IMOVEL where CODIGOIMOVEL = 6 and REF is null"), Variant(1));
}

TEST_F(Imovel, AReferenceBelongsToOnePropertyOfAllOffices)
{
    CriarImovel(2, 7);
    // Puts the duplicate into the table directly, past the check of the form. The apostrophe also
    // shows that the search copes with quotes in the value.
    Executar("update IMOVEL set REF = 'D''OURO' where CODIGOIMOVEL in (1, 7)");
    imoveis->Refresh();
    EXPECT_EQ(Alterar(*imoveis, {{"COMPLEMENTO", "fundos"}}), "") << "it was not changed";
    EXPECT_EQ(Alterar(*imoveis, {{"REF", "A"}}), "");
    EXPECT_EQ(Novo({{"REF", "D'OURO"}}),
              "REF Valor informado para a referência é inválido, já está sendo utilizado pelo Imóvel 7 empresa 2. Verifique!");
    EXPECT_EQ(Novo({}), "") << "others have no reference either";
}

TEST_F(Imovel, ItsAccountTakesPostingsAndIsNotThatOfAnotherOffice)
{
    CriarEscritorio(2);
    const QString invalida = "CODIGOCONTA Conta inválida!\n\rA conta informada ";
    // Type of the account, its office and the refusal expected. The accounts get the codes 1 to 5
    // in this order: type 2 passes without an office or with office 1 and fails with office 2,
    // while type 1 or no type fails even in the property's own office.
    const std::tuple<Variant, Variant, QString> casos[] = {{2, {}, ""},
                                                           {2, 1, ""},
                                                           {2, 2, invalida + "não pertence ao escritório selecionado!"},
                                                           {1, 1, invalida + "deve ser do tipo analítica!"},
                                                           {{}, 1, invalida + "deve ser do tipo analítica!"}};
    int conta = 0;
    for (const auto &[tipo, escritorio, recusa] : casos) {
        Executar("insert into FPRCONTA (CODIGOCONTA, TIPOCONTA, CODIGOESCRITORIO) values (?, ?, ?)", {++conta, tipo, escritorio});
        EXPECT_EQ(Alterar(*imoveis, {{"CODIGOCONTA", conta}}), recusa) << conta;
    }
}

TEST_F(Imovel, DaysAndEndOfAnOptionFollowFromEachOther)
{
    EXPECT_FALSE(imoveis->EdEnabledField("DTOPCAODIAS"));
    EXPECT_EQ(Alterar(*imoveis, {{"OPCAO", "1"}, {"DTOPCAODIAS", 10}}),
              "DTOPCAOINICIO Informe a data de inicio do período de exclusividade.");
    EXPECT_EQ(Alterar(*imoveis, {{"OPCAO", "1"}}).section(' ', 0, 0), "DTOPCAOINICIO");
    // Calendar days after the start: 1 March + 10 = 11 March. An end typed as 21 March gives 20
    // days back, and a start moved to 2 March keeps those 20 and shifts the end to 22 March.
    Digitar(*imoveis, {{"OPCAO", "1"}, {"DTOPCAOINICIO", EncodeDate(2025, 3, 1)}, {"DTOPCAODIAS", 10}});
    EXPECT_EQ(imoveis->Campo("DTOPCAOFIM").AsString(), "11/03/2025");
    Digitar(*imoveis, {{"DTOPCAOFIM", EncodeDate(2025, 3, 21)}});
    EXPECT_EQ(imoveis->Campo("DTOPCAODIAS").AsInteger(), 20);
    ASSERT_EQ(Alterar(*imoveis, {{"DTOPCAOINICIO", EncodeDate(2025, 3, 2)}}), "");
    EXPECT_EQ(imoveis->Campo("DTOPCAOFIM").AsString(), "22/03/2025");
    EXPECT_EQ(Alterar(*imoveis, {{"DTOPCAOFIM", EncodeDate(2025, 2, 1)}}),
              "DTOPCAOFIM A data final do período de exclusividade não pode ser anterior à data inicial.");
    ASSERT_EQ(Alterar(*imoveis, {{"OPCAO", "0"}}), "");
    EXPECT_EQ(Valor("select count(DTOPCAOINICIO) + count(DTOPCAODIAS) + count(DTOPCAOFIM) from IMOVEL"), Variant(0));
}

TEST_F(Imovel, InBusinessDaysWhatWasTypedStays)
{
    // With DIASOPCAO 0 the period counts business days, and the start is day 1. From Monday 3
    // March, 30 days are six full weeks and end on Friday 11 April.
    Executar("insert into EMPRESACONFIGURACAO (CODIGOESCRIT, DIASOPCAO) values (1, '0')");
    Digitar(*imoveis, {{"OPCAO", "1"}, {"DTOPCAOINICIO", EncodeDate(2025, 3, 3)}, {"DTOPCAODIAS", 30}});
    EXPECT_EQ(imoveis->Campo("DTOPCAOFIM").AsString(), "11/04/2025");
    EXPECT_EQ(imoveis->Campo("DTOPCAODIAS").AsInteger(), 30);
    Executar("insert into FERIADO (DATAFERIADO, NOMEFERIADO) values ('2025-03-04', 'Terça')");
    // The holiday on a Saturday must not be taken off twice. With Tuesday the 4th free, 5 days are
    // the 3rd, 5th, 6th, 7th and 10th, and 30 days slip from Friday 11 to Monday 14 April.
    Executar("insert into FERIADO (DATAFERIADO, NOMEFERIADO) values ('2025-03-08', 'Sábado')");
    for (const auto &[dias, fim] : {std::pair{30, "14/04/2025"}, {3, "06/03/2025"}, {5, "10/03/2025"}, {6, "11/03/2025"}}) {
        Digitar(*imoveis, {{"DTOPCAODIAS", dias}});
        EXPECT_EQ(imoveis->Campo("DTOPCAOFIM").AsString(), fim) << dias;
    }
    for (const auto &[dia, dias] : {std::pair{7, 4}, {12, 7}, {14, 9}}) {
        Digitar(*imoveis, {{"DTOPCAOFIM", EncodeDate(2025, 3, dia)}});
        EXPECT_EQ(imoveis->Campo("DTOPCAODIAS").AsInteger(), dias) << dia;
    }
}

TEST_F(Imovel, AStructureNeitherTakesNorLetsGoAUnit)
{
    // Property 2 is in the structure of development 9, and property 1 is current. So 1 can't enter
    // 9, and 2 can't leave it: its field is locked, and has to be free again for the next new row.
    PorNaEstrutura(2);
    EXPECT_TRUE(imoveis->EdEnabledField("CODIGOEMPREEND"));
    EXPECT_EQ(Alterar(*imoveis, {{"CODIGOEMPREEND", 9}}),
              "CODIGOEMPREEND Não é possível associar um imóvel a um empreendimento que já tenha estrutura gerada.");
    imoveis->nClientDataSet.Next();
    EXPECT_FALSE(imoveis->EdEnabledField("CODIGOEMPREEND"));
    imoveis->nClientDataSet.Append();
    EXPECT_TRUE(imoveis->EdEnabledField("CODIGOEMPREEND"));
}

TEST_F(Imovel, AnotherDevelopmentAfterTheTaxesWereAssessedNeedsConsent)
{
    CriarEmpreendimento(1);
    Executar("insert into VENDA (CODIGOESCRIT, CODIGOVENDA) values (1, 1)");
    Executar("insert into VENDAIMOVEL (CODIGOESCRIT, CODIGOVENDA, CODIGOIMOVEL) values (1, 1, 1)");
    Executar("insert into VENDAPARCELARECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA) values (1, 1, 1)");
    // The instalment is received in March 2025. An assessment of March 2024 asks nothing, so both
    // answers are left for the two changes made after the one of March 2025 is added: the first is
    // given up with EAbort, the second goes through.
    Executar("insert into VENDAPARCELARECEBERBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA, DATABAIXA) "
             "values (1, 1, 1, 1, '2025-03-20')");
    Executar("insert into VENDAAPURACAO values (1, '2024-03-01', '0')");
    TnRespostas respostas{"Não", "Sim"};
    EXPECT_EQ(Alterar(*imoveis, {{"CODIGOEMPREEND", 1}}), "") << "another year";
    Executar("insert into VENDAAPURACAO values (1, '2025-03-01', '0')");
    EXPECT_EQ(Alterar(*imoveis, {{"CODIGOEMPREEND", {}}}), EAbort().Message());
    EXPECT_EQ(Alterar(*imoveis, {{"CODIGOEMPREEND", {}}}), "");
    EXPECT_EQ(respostas.Perguntas.size(), 2);
}

TEST_F(Imovel, ItsFormTellsItsStateAndHasItsTabsAndButtons)
{
    EXPECT_EQ(imoveis->Form()->Detalhes.size(), 14u);
    EXPECT_EQ(imoveis->Form()->Nota("CODIGOIMOVEL").Texto, "Ativo");
    Executar("update IMOVEL set BAIXADO = '1' where CODIGOIMOVEL = 1");
    imoveis->Refresh();
    EXPECT_EQ(imoveis->Form()->Nota("CODIGOIMOVEL").Texto, "Baixado");

    // Each property gets a write-off, so the report of property 1 also has to leave out that of
    // property 2. Its rows from both tables are expected in order of date.
    Executar(
        "insert into IMOVELBAIXA (CODIGOESCRIT, CODIGOIMOVEL, SEQ, TIPOMOTIVO, DATABAIXA) select 1, CODIGOIMOVEL, 1, 3, '2025-01-10' from IMOVEL");
    Executar(
        "insert into IMOVELREATIVACAO (CODIGOESCRIT, CODIGOIMOVEL, SEQ, TIPOMOTIVO, DATAREATIVACAO) values (1, 1, 1, 1, '2025-02-10')");
    const TnRelatoriosMostrados relatorios;
    ASSERT_EQ(Clicar(*imoveis, "Visualizar Baixas / Reativações"), "");
    EXPECT_THAT(relatorios.Linhas(), ElementsAre("10/01/2025|Baixa: Vendido|||", "10/02/2025|Reativação: Renegociação|||"));

    const QString mapa = "Mostrar localização do imóvel no Google Maps";
    TnRespostas respostas;
    EXPECT_EQ(Clicar(*imoveis, mapa), "");
    EXPECT_TRUE(respostas.Perguntas.value(0).contains("XV+de+Novembro"));
    respostas.Fila = {"Não"};
    EXPECT_EQ(Clicar(*imoveis, "Buscar Interessados"), "");
    EXPECT_EQ(respostas.Perguntas.value(1), "Pesquisa Aproximada?");
    // A new row has no address yet, so the map is refused at that field.
    imoveis->nClientDataSet.Append();
    EXPECT_EQ(Clicar(*imoveis, mapa).section(' ', 0, 1), "CODIGOENDERECO Para");
}

TEST_F(Imovel, TheListShowsTheOwnerTheTenantAndTheLastSale)
{
    Executar("insert into IMOVELDOC (CODIGOESCRIT, CODIGOIMOVEL, REGMATRICULA) values (1, 1, 'M1')");
    Executar("insert into IMOVELVALORES (CODIGOESCRIT, CODIGOIMOVEL, VLRLOCACAO, VLRVENDA) values (1, 1, 1500, 200000)");
    // Person 4 alone is expected as owner: 2 has the other TIPOVINCULO and 3 is written off.
    for (const auto &[pessoa, vinculo, baixa] : {std::tuple{2, 0, "0"}, {3, 1, "1"}, {4, 1, "0"}})
        Executar(
            "insert into IMOVELPESSOA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, PORCENTAGEM, BAIXA) values (1, 1, ?, ?, 0, ?)",
            {pessoa, vinculo, baixa});
    // Contract and sale carry the number of their person. Contract 2 is closed, and tenant 3 is
    // expected; sale 4 is cancelled, which leaves 3 as the last one that counts.
    for (const int pessoa : {2, 3, 4}) {
        Executar("insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN, BAIXADO) values (1, :P, 1, :P, :B)",
                 {pessoa, pessoa == 2 ? "1" : "0"});
        Executar("insert into VENDA (CODIGOESCRIT, CODIGOVENDA, TIPOVENDA, DATACANCELAMENTO) values (1, ?, 0, ?)",
                 {pessoa, pessoa == 4 ? Variant(Date()) : Variant()});
        Executar("insert into VENDAIMOVEL (CODIGOESCRIT, CODIGOVENDA, CODIGOIMOVEL) values (1, ?, 1)", {pessoa});
        Executar("insert into VENDACOMPRADOR (CODIGOESCRIT, CODIGOVENDA, CODIGOPESSOAFIN) values (1, :P, :P)", {pessoa});
    }
    Executar("insert into VENDAVENDEDOR (CODIGOESCRIT, CODIGOVENDA, CODIGOPESSOAFIN, RESPONSAVEL) values (1, 3, 2, '0')");
    Executar("insert into VENDAVENDEDOR (CODIGOESCRIT, CODIGOVENDA, CODIGOPESSOAFIN, RESPONSAVEL) values (1, 3, 4, '1')");
    TnDMClientDataSet &lista = Abrir("TnMobDCIMOVEL");
    EXPECT_EQ(Linhas(lista, "CODIGOPESSOAFIN;REGMATRICULA;CODIGOINQUILINO;VLRLOCACAO;CODIGOCOMPRADOR;CODIGOVENDEDOR;VLRVENDA"),
              "4|M1|3|1.500,00|3|4|200.000,00; ||||||");
    // The list stays open during the change and isn't refreshed here, yet has to show the new
    // reference.
    ASSERT_EQ(Alterar(*imoveis, {{"REF", "NOVA"}}), "");
    const TField &dono = CampoLegivel(lista.Campo("CODIGOPESSOAFIN"));
    EXPECT_EQ(dono.Caption(), "Nome Proprietário");
    EXPECT_EQ(Linhas(lista, "REF;" + dono.FieldName), "NOVA|Dora; |");
}

TEST_F(Imovel, ItsCodeIsDescribedByKindAndAddress)
{
    TnDMClientDataSet &anuncios = Abrir("TnMobDMANUNCIO");
    // A typed code is enough for the description; the row isn't posted.
    Digitar(anuncios, {{"CODIGOIMOVEL", 2}});
    EXPECT_EQ(TnLinkCampo(anuncios.Campo("CODIGOIMOVEL")).Texto(), "Casa - Rua XV de Novembro, 10 - Centro - Blumenau");
}
