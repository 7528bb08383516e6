#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFrmConGridDescrCFOP_U.h"
#include <gtest/gtest.h>

using namespace nFrmConGridDescrCFOP_U;

namespace {

/// The registry of CFOPs, as far as the choice needs it.
struct TnFisDCCFOP : TnDMClientDataSet {
    void DataModuleCreate() override
    {
        // OUTRA has no counterpart in the form's dataset, so the search must cope with a field it
        // can't copy.
        nClientDataSet.FieldDefs = {{"CODIGOEMPRESA", ftInteger},
                                    {"CODIGOESTAB", ftInteger},
                                    {"CODIGOCFOP", ftInteger},
                                    {"DESCRCFOP", ftString, 100},
                                    {"OUTRA", ftInteger}};
        nClientDataSet.CreateDataSet();
        // Raised before each use, so the codes run from 5101 to 5104.
        int codigo = 5100;
        for (const char *descricao : {"Venda de produção", "VENDA DE PRODUCAO DO ESTABELECIMENTO", "Compra", "PRODUÇÃO própria"})
            nClientDataSet.AppendRecord({1, 2, ++codigo, descricao, 9});
    }
    // Does nothing, so the rows appended at creation stay.
    void Refresh() override {}
};

struct Naturezas : ::testing::Test {
    void SetUp() override
    {
        frm.nClientDataSet.FieldDefs = {
            {"CODIGOEMPRESA", ftInteger}, {"CODIGOESTAB", ftInteger}, {"CODIGOCFOP", ftInteger}, {"DESCRCFOP", ftString, 100}};
        frm.nClientDataSet.CreateDataSet();
        // This code isn't in the registry, which shows whether a search has replaced the rows.
        frm.nClientDataSet.AppendRecord({1, 2, 1102, "Compra para revenda"});
    }
    void TearDown() override
    {
        // The modules go first, while the class they were created from is still registered.
        DestruirTodosDM();
        nUnRegisterClass("TnFisDCCFOP");
        FOnVisualizarDescrCFOP = {};
    }
    static void Registrar()
    {
        nRegisterClass({"TnFisDCCFOP", {}, [] { return std::unique_ptr<TnDM>(std::make_unique<TnFisDCCFOP>()); }});
    }
    QString Achadas(const QString &texto)
    {
        // The text must be set before Refresh, which does the search.
        frm.SetText(texto);
        frm.Refresh();
        QStringList codigos;
        frm.nClientDataSet.ForEach([&] { codigos << frm.Campo("CODIGOCFOP").AsString(); });
        return codigos.join(u' ');
    }
    TnFrmConGridDescrCFOP frm;
};

}

TEST_F(Naturezas, RefreshingSearchesTheTextAgain)
{
    EXPECT_EQ(Achadas("produção"), "1102") << "without the registry the rows stay";
    Registrar();
    // Case doesn't matter either: the text is found in "VENDA DE PRODUCAO" and "PRODUÇÃO própria".
    EXPECT_EQ(Achadas("produção"), "5101 5102 5104") << "accents are optional in the descriptions";
    EXPECT_EQ(Achadas("producao"), "5102") << "what was typed without accents is searched once";
    EXPECT_EQ(Achadas("venda"), "5101 5102");
}

TEST_F(Naturezas, TheChosenOneIsTheCurrentRow)
{
    Registrar();
    Achadas("venda");
    // One answer for each dialog: the first picks the row by its code, the empty one cancels.
    TnRespostas respostas{"5102", ""};
    ASSERT_TRUE(frm.ShowModal());
    EXPECT_EQ(frm.Campo("DESCRCFOP").AsString(), "VENDA DE PRODUCAO DO ESTABELECIMENTO");
    EXPECT_FALSE(frm.ShowModal());
    EXPECT_EQ(respostas.Perguntas, QStringList({"Consulta de Naturezas", "Consulta de Naturezas"}));
}

TEST_F(Naturezas, DetailsComeFromTheFiscalLibrary)
{
    const TnFormulario &form = frm.CriarForm();
    TnAcaoForm *descricao = form.FindAction("actVisualizarDescrCFOP");
    // Both actions must exist before descricao is used below.
    ASSERT_TRUE(descricao && form.FindAction("actVisualizarConfigCFOP"));
    // Nothing is assigned to the hook yet, so the action raises an exception.
    EXPECT_THROW(descricao->Execute(), Exception);
    std::vector<int64_t> vista;
    FOnVisualizarDescrCFOP = [&](auto empresa, auto estab, auto cfop) { vista = {empresa, estab, cfop}; };
    descricao->Execute();
    // The hook gets the company, establishment and code of the current row, the one added in
    // SetUp.
    EXPECT_EQ(vista, (std::vector<int64_t>{1, 2, 1102}));
    frm.DestruirForm();
}
