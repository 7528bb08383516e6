/*
 * Exercises the tabs of the property form against a database, through a fixture that holds the
 * open properties in imoveis. A test picks a tab, changes rows with helpers that return the
 * refusal's text or an empty string, and compares fields or listed rows. Moving imoveis to the
 * next property switches the rows of the tab as well. Some tests write by SQL, to set up a state
 * without passing through the form's rules.
 */
#include "nUmImovelAberto.h"
#include <QImage>

using Detalhes = UmImovelAberto;

TEST_F(Detalhes, PercentageAndAmountOfACommissionFollowEachOtherAndThePrice)
{
    TnDMClientDataSet &valores = Aba("TnMobDMIMOVELVALORES");
    for (const QString negocio : {"VENDA", "LOCACAO"}) {
        valores.nClientDataSet.Edit();
        TField &preco = valores.Campo("VLR" + negocio), &porcentagem = valores.Campo("PERCOM" + negocio),
               &valor = valores.Campo("VLRCOM" + negocio);
        preco = 200000;
        porcentagem = 6;
        // Leaving the field is what triggers the calculation; the assignment alone does not.
        Sair(valores, porcentagem.FieldName);
        EXPECT_EQ(valor.AsFloat(), 12000);
        valor = 10000;
        Sair(valores, valor.FieldName);
        EXPECT_EQ(porcentagem.AsFloat(), 5);
        // The price needs no leaving. It applies the 5 % at once, 0.505 rounded to 0.51, and 0.51
        // of 10.10 is then 5.0495 %.
        preco = 10.10;
        EXPECT_EQ(valor.AsFloat(), 0.51);
        EXPECT_EQ(porcentagem.AsFloat(), 5.0495);
        preco = 0;
        EXPECT_EQ(valor.AsFloat(), 0.51) << "the next price needs them";

        // Without a percentage the next price has to keep the amount and derive the percentage:
        // 15000 of 300000 is 5 %.
        porcentagem = valor = Variant();
        valor = 15000; // before the price
        Sair(valores, valor.FieldName);
        preco = 300000;
        EXPECT_EQ(valor.AsFloat(), 15000);
        EXPECT_EQ(porcentagem.AsFloat(), 5);
        // This is 5.0000033 %, which rounds to 5. Were the amount calculated again on leaving, it
        // would fall back to 15000.
        valor = 15000.01;
        for (const TField *campo : {&valor, &porcentagem, &valor}) // the person only passes through them
            Sair(valores, campo->FieldName);
        EXPECT_EQ(valor.AsFloat(), 15000.01);
    }
}

TEST_F(Detalhes, ValuesAreOpenAsThePropertyIsOffered)
{
    TnDMClientDataSet &valores = Aba("TnMobDMIMOVELVALORES");
    // One field stands for those of renting, the other for those of selling.
    const auto abertos = [&] { return std::pair(valores.EdEnabledField("PERCOMLOCACAO"), valores.EdEnabledField("VLRAQUISICAO")); };
    EXPECT_EQ(abertos(), std::pair(true, true));
    // The second property is offered for sale only.
    imoveis->nClientDataSet.Next();
    EXPECT_EQ(abertos(), std::pair(false, true));
    Digitar(*imoveis, {{"NEGOCIACAO", 1}});
    EXPECT_EQ(abertos(), std::pair(true, false));
    // An offer of 0 would open both groups, as for the first property. Once written off, the
    // fields keep their state in spite of the change.
    Executar("update IMOVEL set BAIXADO = '1'");
    Digitar(*imoveis, {{"NEGOCIACAO", 0}});
    EXPECT_EQ(abertos(), std::pair(true, false));
}

TEST_F(Detalhes, AUnitOfAStructureKeepsItsTotalAreas)
{
    TnDMClientDataSet &areas = Aba("TnMobDMIMOVELAREA");
    // Outside a structure the total can be set and changed freely.
    ASSERT_EQ(Alterar(areas, {{"TOTALMQUADRADO", 80.5}}), "");
    ASSERT_EQ(Alterar(areas, {{"TOTALMQUADRADO", 90.123456}}), "");
    EXPECT_TRUE(areas.Campo("COEFICIENTEMQUADRADO").IsNull());
    PorNaEstrutura(1);
    // The coefficient comes from the database, so the row has to be read again.
    areas.Refresh();
    EXPECT_EQ(areas.Campo("COEFICIENTEMQUADRADO").AsFloat(), 0.25);
    EXPECT_EQ(Alterar(areas, {{"TOTALMCONSTRUIDO", 70}}), "");
    // A new total, an emptied one and the useful area are all refused, while the built area above
    // was accepted.
    for (const auto &mudanca : TnValores{{"TOTALMQUADRADO", 91}, {"TOTALMQUADRADO", {}}, {"TOTALMUTIL", 60}})
        EXPECT_TRUE(Alterar(areas, {mudanca}).startsWith("Os campos \"Total m²\"")) << mudanca.first;

    TnDMClientDataSet &lados = Aba("TnMobDMIMOVELMETRAGEM");
    EXPECT_EQ(Incluir(lados, {{"CODIGOTIPOAREA", 3}}), "");
    EXPECT_EQ(Incluir(lados, {{"CODIGOTIPOAREA", 4}}), "Tipo Área informado inválido. Verifique!");
}

TEST_F(Detalhes, RoomsAreCountedByKind)
{
    TnDMClientDataSet &tipos = Abrir("TnMobDMCOMODOS");
    // The second and third entry share kind 3, so their rooms have to be added up.
    for (const auto &[tipo, nome] : {std::pair{1, "Copa"}, {3, "Quarto"}, {3, "Quarto de visitas"}})
        ASSERT_EQ(Incluir(tipos, {{"TIPOSCOMODOS", tipo}, {"DSCOMODOS", nome}}), "");
    TnDMClientDataSet &comodos = Aba("TnMobDMIMOVELCOMODOS");
    for (const int comodo : {2, 2, 1, 3})
        ASSERT_EQ(Incluir(comodos, {{"CODIGOCOMODOS", comodo}}), "");
    // Rooms 2, 2 and 3 make three of kind 3. Room 1 is named "Copa" but counts as "Cozinha",
    // because the text follows the kind and not the name.
    EXPECT_EQ(comodos.Form()->MensagemTotais(), " 1 Cozinha(s) +  3 Quarto(s).");
    // The current row is the one inserted last, a room of kind 3.
    comodos.nClientDataSet.Delete();
    EXPECT_EQ(comodos.Form()->MensagemTotais(), " 1 Cozinha(s) +  2 Quarto(s).");
    imoveis->nClientDataSet.Next();
    EXPECT_EQ(comodos.Form()->MensagemTotais(), "");
}

TEST_F(Detalhes, UnderRetAUnitGetsNoRatesOfItsOwn)
{
    CriarEmpreendimento(1, true);
    TnDMClientDataSet &impostos = Aba("TnMobDMIMOVELPISCOFINS");
    const TnValores aliquotas = {{"TIPOCTSPISCOFINS", 0}, {"DATAINIPISCOFINS", Date()}, {"ALIQPIS", 0.65}, {"ALIQCOFINS", 3}};
    // Accepted while the property belongs to no development under RET.
    ASSERT_EQ(Incluir(impostos, aliquotas), "");
    EXPECT_EQ(Linhas(impostos, "CSTPISCOFINS;DESCRICAOCST"), "01|Operação Tributável com Alíquota Básica");
    Executar("update IMOVEL set CODIGOEMPREEND = 1");
    const TnRespostas respostas;
    // The refusal itself carries only the message of an abort; the reason was shown in the dialog
    // that is checked next.
    EXPECT_EQ(Incluir(impostos, aliquotas), EAbort().Message());
    EXPECT_EQ(respostas.Perguntas, QStringList{"Empreendimento configurado para aderir ao RET"});
    // The rule applies to new rows only, so the one stored before can still be changed.
    EXPECT_EQ(Alterar(impostos, {{"CSTPISCOFINS", 49}}), "");
}

TEST_F(Detalhes, WriteOffsAreWrittenByCodeAndOnlyReadInTheirForm)
{
    // A module without a form may write, whereas the one opened with its form below refuses every
    // change.
    const auto processo = ExigirDMNovo<TnDMClientDataSet>("TnMobDMIMOVELBAIXA");
    processo->nClientDataSetOpen();
    for (const int imovel : {1, 2, 1})
        ASSERT_EQ(Incluir(*processo, {{"CODIGOIMOVEL", imovel}, {"TIPOMOTIVO", 0}}), "");
    TnDMClientDataSet &baixas = Abrir("TnMobDMIMOVELBAIXA");
    // SEQ counts within each property: the third row belongs to property 1 again and gets 2.
    EXPECT_EQ(Linhas(baixas, "CODIGOIMOVEL;SEQ"), "1|1; 1|2; 2|1");
    const QString recusa = "As baixas de imóveis só podem ser consultadas.";
    EXPECT_EQ(Incluir(baixas, {}), recusa);
    EXPECT_EQ(Alterar(baixas, {}), recusa);
    EXPECT_EQ(Recusa([&] { baixas.nClientDataSet.Delete(); }), recusa);
}

TEST_F(Detalhes, RegistryOfficeAndInsurerJoinTheirGroups)
{
    // Person 3 is in the group already, but with LCTOSYS '0'. Saving must set the mark on that row
    // instead of adding a second one.
    Executar("insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA, LCTOSYS) values (3, 11, '0')");
    ASSERT_EQ(Alterar(Aba("TnMobDMIMOVELDOC"), {{"REGNOMECARTORIO", 2}, {"CODIGOSEGURADORA", 3}, {"CODIGOTITULARAGUA", 4}}), "");
    // Person 4, entered as CODIGOTITULARAGUA, joins no group.
    EXPECT_EQ(Linhas(Abrir("TnMobDCPESSOAGRUPO"), "CODIGOPESSOAFIN;TIPOGRUPOPESSOA;LCTOSYS"), "2|Cartorio|Sim; 3|Seguradora|Sim");
}

TEST_F(Detalhes, EachPhotoGetsItsPlaceAndASmallCopy)
{
    const QTemporaryDir pasta;
    QStringList arquivos;
    // A landscape, an image too small to be accepted, and a portrait whose extension is in
    // capitals.
    for (const auto &[nome, largura, altura] : {std::tuple{"a.jpg", 1600, 1200}, {"b.png", 10, 10}, {"c.JPG", 300, 400}}) {
        QImage foto(largura, altura, QImage::Format_RGB32);
        foto.fill(Qt::blue);
        arquivos << pasta.filePath(nome);
        ASSERT_TRUE(foto.save(arquivos.back()));
    }
    TnDMClientDataSet &fotos = Aba("TnMobDMIMOVELFOTO");
    // Answers the file dialog with all three paths, one per line.
    const TnRespostas respostas{arquivos.join('\n')};
    fotos.PegarDefinicao("FOTOGRANDE").OnButtonClick(fotos.Campo("FOTOGRANDE"));
    EXPECT_TRUE(respostas.Perguntas.back().contains("b.png"));
    // The refused file leaves no gap in the numbers.
    EXPECT_EQ(Linhas(fotos, "SEQ;ORDEM"), "1|1; 2|2");
    const auto pequena = [](int seq) {
        return QImage::fromData(Valor("select FOTOPEQUENA from IMOVELFOTO where SEQ = ?", {seq}).AsBytes()).size();
    };
    // The longer side becomes 160 and the proportions stay: 1600 by 1200 gives 160 by 120, and 300
    // by 400 gives 120 by 160.
    EXPECT_EQ(pequena(1), QSize(160, 120));
    EXPECT_EQ(pequena(2), QSize(120, 160));

    fotos.nClientDataSet.Last();
    // Bytes that are no image are refused.
    EXPECT_NE(Alterar(fotos, {{"FOTOGRANDE", QByteArray("texto")}}), "");
    EXPECT_EQ(Alterar(fotos, {{"COMENTARIO", "Sala"}}), "");
    EXPECT_EQ(pequena(2), QSize(120, 160));
    // Replacing the photo renews the small copy, which turns from portrait to landscape; the
    // comment before left it alone.
    EXPECT_EQ(Alterar(fotos, {{"FOTOGRANDE", Valor("select FOTOGRANDE from IMOVELFOTO where SEQ = 1")}}), "");
    EXPECT_EQ(pequena(2), QSize(160, 120));
}

TEST_F(Detalhes, ANewPropertyIsStoredBeforeItGetsPhotos)
{
    const QTemporaryDir pasta;
    const QString arquivo = pasta.filePath("a.jpg");
    QImage foto(16, 12, QImage::Format_RGB32);
    ASSERT_TRUE(foto.save(arquivo));
    TnDMClientDataSet &fotos = Aba("TnMobDMIMOVELFOTO");
    const auto carregar = [&] {
        const TnRespostas respostas{arquivo};
        fotos.PegarDefinicao("FOTOGRANDE").OnButtonClick(fotos.Campo("FOTOGRANDE"));
        return Valor("select count(*) from IMOVELFOTO").AsInteger();
    };
    imoveis->nClientDataSet.Append();
    // Simulates a property that could not be saved: the photo must not be stored either.
    imoveis->Form()->AoGravar = [] { return false; };
    EXPECT_EQ(carregar(), 0);
    // Now saving succeeds, and the same button stores the photo.
    imoveis->Form()->AoGravar = [&] {
        return Alterar(*imoveis, {{"CODIGOTPIMOVEL", 1}, {"CODIGOENDERECO", 1}, {"NRENDERECO", "5"}, {"NEGOCIACAO", 0}}).isEmpty();
    };
    EXPECT_EQ(carregar(), 1);
}

TEST_F(Detalhes, DocumentsAreNumberedWithinTheirProperty)
{
    TnDMClientDataSet &documentos = Aba("TnMobDMImovelImagem");
    const TnValores arquivo = {{"NOMEARQUIVOBLOB", "a.pdf"}, {"FOTOGRANDE", QByteArray("%PDF")}};
    // The joined texts are empty only if both insertions were accepted.
    ASSERT_EQ(Incluir(documentos, arquivo) + Incluir(documentos, arquivo), "");
    imoveis->nClientDataSet.Next();
    ASSERT_EQ(Incluir(documentos, arquivo), "");
    // The numbering starts again at 1 for the second property.
    EXPECT_EQ(Linhas(Abrir("TnMobDCImovelImagem"), "CODIGOIMOVEL;SEQ"), "1|1; 1|2; 2|1");
}
