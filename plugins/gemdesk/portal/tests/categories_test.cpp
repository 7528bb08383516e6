/*
 * Tests the portal's lists of document types and categories, the release of report periods, and
 * the filing of reports under a category. The portal is a test server that answers from
 * portal.Respostas in order, so each queue must follow the order of the requests; respostas.Fila
 * does the same for the dialogs. Dito gives the messages shown, joined by "|".
 */
#include "nArvoreMenu.h"
#include "nCRC32.h"
#include "nPortalDeTeste.h"

namespace {

class Categories : public PortalDeTeste {
protected:
    /// The same report under two modules.
    void CriarRelatorios()
    {
        CriarINIProduto().Gravar("PowerCaminhos", "Relatorio", pasta.filePath("rel"));
        // The first two differ only in their module and share one action; the one under UsoInterno
        // is the report that the form can't find by name later.
        for (const char *arquivo : {"nZov/1 Balancete Mensal.nrw", "nCtb/1 Balancete Mensal.nrw", "nCtb/UsoInterno/2 Oculto Oculto.nrw"})
            GravarArquivo("TnX", pasta.filePath(QString("rel/") + arquivo));
    }
    // A report is stored under the checksum of its action's name. The module has no part in it, so
    // both copies share one row.
    const int64_t balancete = CRC32("actBalancete");
};

}

TEST_F(Categories, DocumentTypesAreFetchedOnRequestAndKept)
{
    // One good answer, then a refusal and a page that isn't JSON. The rows of the first answer
    // must outlive both failures.
    portal.Respostas = {{200, Tipos}, {200, R"([{"description": "Erro"}])"}, {200, "<html>"}};
    TnClientDataSet &tipos = Abrir<TnDMClientDataSet>("TnZovDCTipoDocumentoPelvo").nClientDataSet;
    EXPECT_TRUE(tipos.IsEmpty());
    for (int vez = 0; vez < 3; ++vez) {
        Tecla(Qt::Key_F6);
        EXPECT_EQ(Linhas(tipos, {"CODIGOTIPODOCUMENTOPELVO", "TIPO", "CATEGORYID"}), "1,1,a; 2,4,b; 3,4,c");
    }
    EXPECT_THAT(Pedido(0), HasSubstr("POST /api/v1/ch%2F4ve/categoriasdocumentregistering"));
    EXPECT_EQ(Dito(),
              R"(O portal recusou o pedido: [{"description": "Erro"}]|A lista de tipos de documentos do portal não pôde ser lida.)");

    Criar("TnZovDPLiberarPeriodoEmissaoRelatoriosVYK");
    const auto busca = ExigirDMNovo<TnDMClientDataSet>("TnZovDCTipoDocumentoPelvo");
    busca->Filtrar = TnLinkCampo(Modulo<TnDMPowerParam>().Campo("pTipoDocumento")).Restricao();
    busca->nClientDataSetOpen();
    EXPECT_EQ(Linhas(busca->nClientDataSet, {"DESCRICAO"}), "Balancete; Razão");
    // Still the three requests from above: the restricted lookup is filled from what was kept.
    EXPECT_EQ(portal.Pedidos.size(), 3u);
}

TEST_F(Categories, AReleaseReplacesOnlyWhatWasChosenAndAllOrNothing)
{
    GravarArquivo(Tipos, PegarDirDados() + "cacheTipoDocumentosPelvo.txt");
    CriarEstabelecimento(1, 2);
    const auto liberar = [&](const char *tipos, const char *estabs, int dia) {
        return Rodar("TnZovDPLiberarPeriodoEmissaoRelatoriosVYK",
                     {{"pDataInicial", EncodeDate(2024, 1, 5)},
                      {"pDataFinal", EncodeDate(2024, 1, dia)},
                      {"pTipoDocumento", tipos},
                      {"pCodigoEmpresa", "1"},
                      {"pCodigoEstab", estabs}});
    };
    // Types 2 and 3 at two establishments make four rows. Type 1 is in the range too, but its
    // category "a" gets none.
    EXPECT_EQ(liberar("1..3", "1..2", 5), "Liberações definidas com sucesso)");
    // Touches one of the four: category b at establishment 2 now ends on day 9.
    liberar("2", "2", 9);
    EXPECT_THAT(liberar("9", "1", 20), HasSubstr("Nenhum dos tipos"));
    EXPECT_EQ(liberar("2", "1", 4), "A data final deve ser posterior à data inicial");
    Executar("alter table LIBERACAORELATORIOVYK add constraint CEDO check (DATAFINAL < '2024-01-30')");
    // Day 31 breaks the constraint after the old release was to be replaced; the row "1,b,5" below
    // shows that the old one came back.
    EXPECT_THAT(liberar("2", "1", 31), HasSubstr("CEDO"));
    EXPECT_EQ(Linhas("select CODIGOESTAB, CATEGORIA, extract(day from DATAFINAL) from LIBERACAORELATORIOVYK order by 1, 2"),
              "1,b,5; 1,c,5; 2,b,9; 2,c,5");
}

TEST_F(Categories, TheListComesFromThePortalOrSaysThatItCouldNot)
{
    portal.Respostas = {{200, Categorias}, {401, ""}};
    TnClientDataSet &lista = Abrir<TnDMClientDataSet>("TnZovDCCategoriaPelvo").nClientDataSet;
    EXPECT_EQ(Linhas(lista), "1,darf,Fiscal,DARF,Valor, 7,Não; 2,old,Fiscal,Antigos,,Sim");
    EXPECT_EQ(Dito(), "");
    // Reloading meets the 401, and the list falls back to its single placeholder row.
    Tecla(Qt::Key_F5);
    EXPECT_EQ(Linhas(lista), "0,0,Sem,Sem,Sem,Não");
    EXPECT_THAT(Dito(), HasSubstr("Não foi possível conectar ao Pelvo."));
}

TEST_F(Categories, AReportIsPickedAndFiledUnderACategory)
{
    CriarRelatorios();
    portal.Respostas = {{200, Categorias}};
    auto &cadastro = Abrir<TnDMClientDataSet>("TnZovDMPelvoCategoria");
    const QString linha = "Contabilidade\\Relatórios\\Mensal (Balancete)";
    respostas.Fila = {linha};
    Tecla(Qt::Key_F4);
    EXPECT_EQ(cadastro.Form()->Nota("CODIGOOBJETO").Texto, linha);
    EXPECT_EQ(Gravar({{"CODIGOOBJETO", balancete}}), "Obrigatório informar uma Categoria Pelvo ou Dorvik");
    // Both codes are unknown to the lists in some way, the report and "gone", yet the record is
    // saved; their descriptions just stay empty or say so.
    EXPECT_EQ(Gravar({{"CODIGOOBJETO", CRC32("actOculto")}, {"CATEGORIA", "darf"}, {"DORVIK", "gone"}}), "");
    EXPECT_EQ(cadastro.Form()->Nota("CODIGOOBJETO").Texto, " *** não encontrado ***");
    EXPECT_EQ(Linhas(Abrir<TnDMClientDataSet>("TnZovDCPelvoCategoria").nClientDataSet, {"DESC_CATEGORIA", "DESC_DORVIK"}),
              "Fiscal - DARF,");
}

TEST_F(Categories, OneTypedUnderOneModuleStandsUnderTheOthersAndSurvivesSaving)
{
    CriarRelatorios();
    Abrir("TnZovDPPelvoCategoria");
    auto *arvore = form->findChild<QTreeWidget *>();
    const auto itens = arvore->findItems("Mensal", Qt::MatchRecursive);
    ASSERT_EQ(itens.size(), 2);
    const auto digitar = [&](const char *texto) {
        arvore->setCurrentItem(itens[0]);
        *texto ? Digitar(texto) : Tecla(Qt::Key_Delete);
        Tecla(Qt::Key_F4);
        // Typed at the first item only; the second, under the other module, must show the same
        // text.
        EXPECT_EQ(itens[1]->text(1), texto);
        return Linhas(QString("select CATEGORIA, DORVIK from PELVOCATEGORIA where CODIGOOBJETO = %1").arg(balancete));
    };
    EXPECT_EQ(digitar("darf"), "darf,");
    EXPECT_EQ(digitar(""), "");
    digitar("old");
    // Set behind the window's back. Clearing the category deleted the row before; now the row has
    // to stay, because it still carries the other code.
    Executar("update PELVOCATEGORIA set DORVIK = 'rh'");
    EXPECT_EQ(digitar(""), ",rh");

    Digitar("☃");
    respostas.Fila = {"Cancelar"};
    EXPECT_FALSE(form->PodeFechar());
    // The window stayed open after "Cancelar", so the save can be tried; it fails with a message
    // that names the dataset.
    Tecla(Qt::Key_F4);
    EXPECT_THAT(Dito(), HasSubstr("nClientDataSetPELVOCATEGORIA"));
}
