/*
 * Tests the registers that documents refer to: people, products, supplier relations, cost centres
 * and SPED codes. The tests store rows directly with Linha or Executar, hand the importer records
 * that match, clash with or lack them, and compare the tables afterwards. Novo starts another
 * import on the same database, which shows whether a second run recognises what the first one
 * stored. PermitirErro lets the other rows be written after an error, and Ditas counts the
 * messages that contain a text.
 */
#include "importer.h"
#include "nFisSfuncoesRegimes_U.h"
#include "nUtilProduto_U.h"

namespace importing {

// The name doubles as the address, so a test can tell when the name alone has changed. The raw CEP
// gets its missing zero and its mask, 1234567 becoming 01.234-567, and house number 9.7 is stored
// as 10.
static TnInsPessoa Fornecedor(const QString &nome = "Metalúrgica Sul")
{
    return {.NomePessoa = nome,
            .EnderecoPessoa = nome,
            .InscrFederal = "11.444.777/0001-61",
            .SiglaEstado = "SC",
            .CepEnderPessoa = "1234567",
            .NumEnderPessoa = 9.7,
            .TipoInscr = 2,
            .CodigoMunic = 1};
}

TEST_F(Import, APersonIsAddedOnceAndChangedInTheAllowedColumns)
{
    m->AlterarPessoa = true;
    m->AlterarPessoaCampos = {"NOMEPESSOA"};
    EXPECT_FALSE(m->ProcurarPessoaCustom("11.444.777/0001-61", true));
    EXPECT_EQ(m->CodigoPessoa(), -2);
    EXPECT_EQ(m->InserirPessoa(Fornecedor(), false), 8);
    EXPECT_FALSE(m->ProcurarPessoaCustom("PR", "11.444.777/0001-61", false));
    EXPECT_TRUE(m->ProcurarPessoaCustom("SC", "11.444.777/0001-61", false));
    // Still false although person 8 is stored, and the InserirPessoa that follows changes 8 rather
    // than adding 9. NOMEPESSOA is the one column opened to changes, so the old address stays.
    EXPECT_FALSE(m->ProcurarPessoaCustom("11.444.777/0001-61", true));
    EXPECT_EQ(m->InserirPessoa(Fornecedor("Nova"), false), 8);
    // Read before GravarRegistrosBD: people are written as they are handed in and do not wait for
    // it.
    EXPECT_ROWS("select NOMEPESSOA, ENDERECOPESSOA, CEPENDERPESSOA, NUMENDERPESSOA, ORIGEMDADO from PESSOA where CODIGOPESSOA > 7",
                "Nova,Metalúrgica Sul,01.234-567,10,3");

    // A search that finds nobody keeps the code, but what is added then is somebody new.
    EXPECT_FALSE(m->ProcurarTomador("SC"));
    EXPECT_EQ(m->CodigoPessoa(), 8);
    TnInsPessoa tomador = Fornecedor("Diversos");
    tomador.InscrFederal = "000.000.999-99";
    EXPECT_EQ(m->InserirPessoa(tomador, false), 9);
    EXPECT_TRUE(m->ProcurarTomador("SC"));
    m->TipoPessoa = 3;
    EXPECT_TRUE(m->ProcurarPessoaCustom("Nova", false));
    // Three rows are counted for people: 8 added, 8 changed and 9 added.
    const auto totais = m->GravarRegistrosBD(false).ArrayTotais;
    EXPECT_EQ(std::tuple(totais[0].NomeCDS, totais[0].RegistrosGravados, totais[1].NomeCDS),
              std::tuple(QString("Pessoa"), 3, QString("SPEDFIS0175")));
}

TEST_F(Import, APersonThatIsRefusedCancelsOnlyItsOwnImport)
{
    // The -1 tells the caller that the person was refused. This run then ends with a message, and
    // the import started after it is not affected.
    EXPECT_EQ(m->InserirPessoa(Fornecedor("中"), false), -1);
    EXPECT_NE(m->GravarRegistrosBD(false).Mensagem, "");
    EXPECT_EQ(Ditas("CDS: cdsPessoa"), 1);
    Novo();
    Gravar();
}

TEST_F(Import, AFarmInAnotherMunicipalityIsAPersonOfItsOwn)
{
    CriarMunicipio(2, "Gaspar");
    Executar("update ESTADO set MASCINSCRESTAD = '999.999.999'");
    TnInsPessoa produtor = Fornecedor();
    produtor.ProdutRural = "1";
    m->InserirPessoa(produtor, false);
    produtor.CodigoMunic = 2;
    produtor.InscrEstad = "1234567";
    produtor.NomePessoa = "Sítio";
    for (int vez = 0; vez < 2; ++vez) {
        ASSERT_TRUE(m->ProcurarPessoaCustom(produtor.InscrFederal, false));
        // Asked before VerificarReinclusaoProdRural, which adds person 9 in the first round; the
        // second round finds 9 and adds nobody.
        EXPECT_EQ(m->ExisteInscrFederalIgual(produtor.InscrFederal), vez == 1);
        m->VerificarReinclusaoProdRural(produtor);
        EXPECT_EQ(m->CodigoPessoa(), 9);
    }
    EXPECT_ROWS("select SEQUENCIA, CODIGOMUNIC, INSCRPROD from PESSOA where CODIGOPESSOA > 7 order by 1", "0,1,; 1,2,001.234.567");
}

TEST_F(Import, ANewProductTakesWhatTheCompanyHasSetForItsNCM)
{
    // The setting is stored for 7318 and applies to the product with NCM 73181500, which starts
    // with it.
    Linha("CFGPADRAOPRODUTO", "CODIGONCM, SEQ, DACONTIPORECEITA, DACONALIQPISENT, CSTENTRADA, TIPOCREDITO, TIPODEBITO",
          {"7318", 1, 1, 2, 70, "c", "d"});
    Executar("insert into CEST values (3, '12.345.67')");
    Executar("insert into SERVICOMUNICIPAL (ID, TIPO, CODIGO) values (1, 0, '01.07')");
    Executar("insert into SERVICOMUNICIPAL (ID, TIPO, CODIGO) values (2, 1, '02.01')");
    // Used for the product with ProcesDadosAux alone: B gets 17 as its ICMS rate, A gets none.
    m->FDadosAuxProd = {9, 17, 73};
    // Numbers are matched without regard to their masks: CEST 1234567 finds 12.345.67 and is
    // stored as code 3, and 1.07 finds 01.07 and is stored as 107.
    EXPECT_TRUE(m->ProcessarProduto(
        {.ItemDescr = "Parafuso", .Referencia = "A", .Unidade = "CX", .NCM = "73181500", .NumeroCEST = "1234567", .CodLst = "1.07"}));
    EXPECT_TRUE(m->ProcessarProduto({.Referencia = "B", .ProcesDadosAux = true, .NumeroCEST = "7654321", .CodLst = "2.01"}));
    m->EditarProduto("A", {.CodSeloIPI = "1234567890"});
    EXPECT_EQ((*m->curProduto)["CODIGOPRODUTO"].AsInteger(), 2);
    for (int vez = 0; vez < 2; ++vez)
        m->ProcessarProduto({.Referencia = "A", .Unidade = "KG", .NCM = "7318.15.00"});
    EXPECT_EQ(m->CodigoProdutoLctoFis, 1);
    EXPECT_EQ(std::tuple(Ditas("Produto 1, Unidade de Medida"), Ditas("NCM"), Ditas("CEST 76.543.21 não encontrado")), std::tuple(1, 0, 1));
    auto &produtos = nUtilProduto_U::ControleProduto();
    produtos.SetCodigoEmpresa(1);
    // This miss must not be remembered, or the product would still be missing after Gravar has
    // stored it.
    EXPECT_FALSE(produtos.EncontrarProduto(1));
    Gravar();
    EXPECT_TRUE(produtos.EncontrarProduto(1));
    EXPECT_ROWS(
        "select DESCRPRODUTO, CODIGONCM, DACONALIQPISENT, CSTCOFINSENTRADA, TIPOCREDITOCOFINS, CODIGOCEST, CODLST, CODSELOIPI, ALIQICMS "
        "from PRODUTO order by CODIGOPRODUTO",
        "Parafuso,7318.15.00,2,70,c,3,107,123456,; *** ARRUMAR ***,,,50,4.3.07.00,,,,17");
    EXPECT_EQ(nArqRepositorios_U::TnProdutoRepository().GetProdutosParaSugestoesNfse(1)->Fields(1).AsString(), "B");
}

TEST_F(Import, ANewProductsKindsFollowTheRegimeOfItsOwnCompany)
{
    // Both kinds are empty here, so the importer has to work them out from the regime instead of
    // copying them, as it copies the c in the test above.
    Linha("CFGPADRAOPRODUTO", "CODIGONCM, SEQ, DACONTIPORECEITA, TIPOCREDITO, TIPODEBITO", {"7318", 1, 47, "", ""});
    Linha("OPCAOLUCROREAL", "DATALUCROREAL, APURALUCROREAL", {EncodeDate(2020, 1, 1), "1"});
    EXPECT_FALSE(nFisSfuncoes_U::ApuraLucroRealEm(2, Inicio)); // the caches now stand on another company
    m->ProcessarProduto({.Referencia = "A", .NCM = "73181500"});
    Gravar();
    EXPECT_ROWS("select TIPOCREDITO, TIPOCREDITOCOFINS, TIPODEBITO, TIPODEBITOCOFINS from PRODUTO",
                "4.3.07.01,4.3.07.01,4.3.05.01,4.3.05.01");
}

TEST_F(Import, AChangedProductKeepsItsOtherColumnsAndItsTaxes)
{
    for (const int codigo : {1, 2, 3})
        Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO, DESCRPRODUTO, CODBARRA, CSTSAIDA, UNIDADEMEDIDA",
              {codigo, codigo, "Velho", "789", 4, "CX"});
    Novo([&] {
        m->AlterarProduto = 1;
        m->AlterarProdutoCampos = {"DescrProduto", "CodBarra"};
    });
    // The second name replaces the first in the same waiting row, and the old value that is
    // recorded is Velho, not Novo. The unit is not among the columns that may change, and the
    // missing barcode does not erase 789.
    for (const char *descricao : {"Novo", "Novíssimo"})
        m->ProcessarProduto({.ItemDescr = descricao, .Referencia = "1", .Unidade = "UN"});
    EXPECT_EQ(m->GetInfoProdutoDacon().CSTSAIDA, 4);
    m->ProcessarProduto({.ItemDescr = "Velho", .Referencia = "2"});
    m->ProcessarProduto({.Referencia = "3"});
    EXPECT_EQ(m->cdsProduto.RecordCount(), 1);
    Linha("SPEDFIS0205", "CODIGOPRODUTO, NUMCAMPO, DATAALTER, VLRANTERIOR", {2, 3, Date(), "Primeiro"});
    // The same product, field and day already have a row, and its older value Primeiro is kept.
    m->ProcessarSpedFis0205(2, "Segundo");
    Gravar();
    EXPECT_ROWS("select DESCRPRODUTO, CODBARRA, UNIDADEMEDIDA from PRODUTO order by CODIGOPRODUTO",
                "Novíssimo,789,CX; Velho,789,CX; Velho,789,CX");
    EXPECT_ROWS("select CODIGOPRODUTO, VLRANTERIOR from SPEDFIS0205 order by 1", "1,Velho; 2,Primeiro");
}

TEST_F(Import, ATakenReferenceIsReplacedButATakenCodeIsAnError)
{
    m->PermitirErro = true;
    for (const char *referencia : {"A", "B", "C"})
        m->ProcessarProduto({.Referencia = referencia});
    // These rows appear after the import has numbered A, B and C as 1, 2 and 3. A is written with
    // a substitute reference, B fails because code 2 is now Z's, and C is written as it is.
    Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO", {50, "A"});
    Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO", {2, "Z"});
    m->GravarRegistrosBD(false);
    EXPECT_EQ(m->Mensagens.Quantidade(ntMsgErro), 1);
    EXPECT_EQ(Ditas("| CDS: cdsProduto| Registro 2/3| Chave: 2"), 1);
    EXPECT_ROWS("select left(REFERENPRODUTO, 17) from PRODUTO order by CODIGOPRODUTO", "*** ARRUMAR REF (; Z; C; A");
}

TEST_F(Import, AProductThatFailsTakesOnlyItsOwnLine)
{
    Linha("PRODUTO", "CODIGOPRODUTO, REFERENPRODUTO", {1, "A"});
    m->IncluirProduto = false;
    m->PermitirErro = true;
    // Item 1 names X, which may not be added, and is dropped alone; item 2 keeps its SEQ 2, and
    // the second note is whole.
    m->Nota(1);
    m->Item(false, 1, 5102, 100, "X");
    m->Item(false, 2, 5102, 100);
    m->Fechar(false);
    m->Documento(false, 2);
    m->GravarRegistrosBD(false);
    EXPECT_EQ(Ditas("Descrição do Produto: Parafuso X"), 1);
    EXPECT_ROWS("select CHAVELCTOFISSAI, SEQ from LCTOFISSAIPRODUTO order by 1", "1,2; 2,1");

    m->IncluirProduto = true;
    // The value is too large for a 32-bit integer, and the failure is reported as a message and a
    // false result rather than an exception.
    EXPECT_FALSE(m->ProcessarProduto({.Referencia = "Y", .IndicadorTipo = "99999999999"}));
    EXPECT_EQ(m->Mensagens.Quantidade(ntMsgErro), 2);
}

TEST_F(Import, TheFirstRelationOfASuppliersReferenceCountsUnlessItIsIgnored)
{
    for (const int codigo : {1, 2})
        Linha("PRODUTO", "CODIGOPRODUTO", {codigo});
    // 5405 is on the list to ignore. Of the rest, product 1 holds 5102 because it came first, so
    // product 2 gets 5101 alone.
    m->AdicionarRelacProdutoFornecIgnorarInserir({0, 0, 7, "5405", "", "", "", "R"});
    m->ProcessarRelacProdutoFornec({1, 1, 7, "5102", "1102", "abc", "", "R"});
    for (const char *cfop : {"5102", "5101", "5405"})
        m->ProcessarRelacProdutoFornec({2, 2, 7, cfop, "", "60", "", "R"});
    Gravar();
    EXPECT_ROWS("select CODIGOCFOPORIGEM, CODIGOPRODUTO, CODIGOCFOP, CSTICMS from RELACPRODUTOFORNEC order by 1",
                "5101,2,,60; 5102,1,1102,0");
    EXPECT_FALSE(m->cdsRelacProdutoFornecIgnora);
}

TEST_F(Import, ProductsWithoutAReferenceAreToldApartByTheirDescription)
{
    std::vector<int64_t> codigos;
    for (int vez = 0; vez < 2; ++vez) {
        for (const char *descricao : {"Cabo", "Tomada", "Cabo", "", ""}) {
            m->ProcessarProduto({.ItemDescr = descricao});
            codigos.push_back(m->CodigoProdutoLctoFis);
        }
        Gravar();
        Novo();
    }
    // Without a description nothing can be recognised, so each empty one takes a new code: 3 and
    // 4, then 5 and 6.
    EXPECT_EQ(codigos, (std::vector<int64_t>{1, 2, 1, 3, 4, 1, 2, 1, 5, 6}));
}

TEST_F(Import, ASyntheticCostCentreIsNamed)
{
    // Type 1 is a synthetic centre, which cannot take amounts: InserirCentroCusto returns 0 and
    // its rows are dropped, with one message for two attempts.
    for (const auto &[centro, tipo] : {std::pair{1, 1}, {2, 2}})
        Linha("CENTROCUSTO", "CODIGOCENTROCUSTO, TIPOCENTROCUSTO, CLASSIFCENTROCUSTO", {centro, tipo, centro});
    m->PermitirErro = true;
    m->CarregarCentroCusto();
    for (const int centro : {1, 1, 2}) {
        EXPECT_EQ(m->InserirCentroCusto(centro, "Loja"), centro == 1 ? 0 : centro);
        m->ProcessarLctoFisSaiCCusto(centro, 50);
    }
    m->Documento(false, 1);
    m->GravarRegistrosBD(false);
    EXPECT_EQ(Ditas("O centro de custo 1 é sintético"), 1);
    EXPECT_ROWS("select CODIGOCENTROCUSTO from LCTOFISSAICCUSTO", "2");
}

TEST_P(BothSides, CostCentresAreImportedWhereTheCompanyHasAny)
{
    const auto ratear = [&] {
        m->CarregarCentroCusto();
        for (const int centro : {9, 9, 5})
            m->InserirCentroCusto(centro, "Loja");
        entrada ? m->ProcessarLctoFisEntCCusto(9, 60) : m->ProcessarLctoFisSaiCCusto(9, 60);
        m->Documento(entrada, 1);
    };
    const QString colunas = "CODIGOCENTROCUSTO, TIPOCENTROCUSTO, CLASSIFCENTROCUSTO";
    Linha("CENTROCUSTO", colunas, {1, 1, "1"});
    ratear();
    EXPECT_EQ(Ditas("Não existe nenhum centro de custo analítico"), 1);
    EXPECT_TRUE(m->cdsCentroCusto.IsEmpty() && m->cdsLctoFisEntCCusto.IsEmpty() && m->cdsLctoFisSaiCCusto.IsEmpty());
    Linha("CENTROCUSTO", colunas, {5, 2, "1.5"});
    Linha("CENTROCUSTO", colunas, {3, 2, "1.3"});
    Novo();
    ratear();
    Gravar();
    // Centre 9 is added once for two calls and takes 1.3, the lowest class of type 2, though 1.5
    // was stored first. Centre 5 exists already and is not renamed.
    EXPECT_ROWS("select " + colunas + " from CENTROCUSTO where DESCRCENTROCUSTO = 'Loja'", "9,2,1.3");
    EXPECT_EQ(Ler("select CODIGOCENTROCUSTO, PERCENTUAL from LCTOFIS#CCUSTO"), "9,60");
}

TEST_F(Import, CodesOfSPEDAreAddedOnceWhereTheCompanyLacksThem)
{
    CriarEmpresa(2);
    Linha("SPEDFIS0450", "CODIGOINFCOMPL", {"A"});
    Executar("insert into SPEDFIS0450 values (2, 'B', 'de outra')");
    for (const char *codigo : {"A", "B", "B"}) {
        m->ProcessarSpedFis0450(codigo, "texto");
        m->ProcessarSpedFis0460(codigo, "texto");
        m->ProcessarProcesReferenc(codigo, 1);
        m->DestruirCurSPED();
    }
    Gravar();
    EXPECT_ROWS("select CODIGOINFCOMPL, DESCRINFCOMPL from SPEDFIS0450 where CODIGOEMPRESA = 1 order by 1", "A,; B,texto");
    EXPECT_ROWS("select CODIGOOBS from SPEDFIS0460 order by 1", "A; B");
    EXPECT_ROWS("select NUMPROCREF, INDPROCREF, NATURACAOPROCREF from PROCESREFERENC order by 1", "A,1,99; B,1,99");

    // A code that an import added and didn't write is added again by the next one.
    for (const bool recusar : {true, false}) {
        m->ProcessarSpedFis0450("C", "texto");
        m->AoGravar = [recusar] {
            if (recusar)
                throw Exception("disco cheio");
        };
        m->GravarRegistrosBD(false);
        // The same importer goes on, so the error mark and the waiting rows are cleared by hand. C
        // must then be queued anew, or the count below would be 0.
        m->TemErro = false;
        m->LimparClients(true);
    }
    EXPECT_ROWS("select count(*) from SPEDFIS0450 where CODIGOINFCOMPL = 'C'", "1");
}

}
