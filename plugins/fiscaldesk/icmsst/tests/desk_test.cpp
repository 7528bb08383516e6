/*
 * Takes one month from keyed registries to stored restitution records, through a first run that is
 * refused for want of a reason. It then runs again from the stored rows, and lastly for a month in
 * which nothing was stored. The steps build on one another, so their order can't be changed.
 */
#include "nDMPowerParamGrid.h"
#include "nLivrosNaTela.h"
#include "nNotasComST.h"
#include "nPrepararDM.h"
#include "nPrograma.h"

using namespace nNotasComST;

namespace {

class RestitutionDesk : public LivrosNaTela {
protected:
    void SetUp() override
    {
        LivrosNaTela::SetUp();
        Programa().Produto = 0;
        AbrirPacotes({"realtydict", "gemdesk", "gemtools", "ledgerhist", "ledgerdesk", "fiscaldesk"});
    }
    // Keys a record as a person would and expects the form to show no warning after saving. The
    // texts follow the form's order of fields, with an empty one taking the turn of a field that
    // isn't filled.
    static void Cadastrar(const char *classe, std::initializer_list<const char *> textos)
    {
        const auto cadastro = CriarDMNovo<TnDMClientDataSet>(classe);
        const auto form = Mostrar<TnFrmVisual>(*cadastro);
        for (const char *texto : textos)
            Digitar(texto);
        Tecla(Qt::Key_S, Qt::ControlModifier);
        EXPECT_EQ(Aviso(*form), "") << classe;
    }
};

TEST_F(RestitutionDesk, AMonthIsKeyedComputedAndStored)
{
    Tabelas();
    // Starts without reasons, so that RS100 below is the one keyed through its own registry.
    ExecutarSQLDireto("delete from MOTIVORESTCOMPLSPED");
    {
        const auto produtos = CriarDMNovo<TnDMClientDataSet>("TnZovDMProduto");
        const auto form = Mostrar<TnFrmVisual>(*produtos);
        Tecla(Qt::Key_N, Qt::ControlModifier);
        for (const auto &[campo, valor] : {std::pair{"DESCRPRODUTO", "Vinho"}, {"UNIDADEMEDIDA", "UN"}, {"ALIQICMS", "12"}})
            produtos->Campo(campo) = valor;
        Tecla(Qt::Key_S, Qt::ControlModifier);
        // Detail 0 receives the rate of 17 for SC, and detail 1 the unit CX with its factor of 2.
        // The sale below is in CX, while the product is measured in UN.
        for (const auto &[detalhe, chave, valor] : {std::tuple{0, "SC", 17}, {1, "CX", 2}}) {
            TnClientDataSet &linhas = produtos->GetDetalhes(detalhe)->nClientDataSet;
            linhas.Append();
            linhas.Fields(2) = chave;
            linhas.Fields(3) = valor;
            linhas.Post();
        }
        EXPECT_EQ(Aviso(*form), "");
        EXPECT_EQ(Linhas("select SIGLAESTADO, ALIQICMS from PRODUTOALIQICMS"), "SC,17");
    }
    Nota({.Chave = 1, .Data = EncodeDate(2024, 3, 2), .CFOP = 5405, .Quantidade = 2, .Valor = 40, .Unidade = "CX"});
    Cadastrar("TnFisDMMotivoRestComplSped", {"RS100", "01012021"});
    Cadastrar("TnFisDMLctoInv", {"01022024", "1", "", "10", "1", "", "2"});

    const auto processo = CriarDMNovo<TnDMPowerParamTab>("TnFisDPRessarcComplemRS");
    const auto form = Mostrar<TnFrmVisual>(*processo);
    Letras("15032024");
    TnRespostas respostas;
    // No item has a reason yet, so this run must fail and name the exit, its entry and the item.
    Tecla(Qt::Key_F9);
    EXPECT_TRUE(processo->Mensagens.Texto().contains("Saída 501 (lançamento 1), item 1: Vinho não tem motivo"))
        << processo->Mensagens.Texto().toStdString();
    Linha("LCTOFISSAIPRODUTOMOTIVO", "CODIGOESTAB, CHAVELCTOFISSAI, SEQ, CODMOTIVORESTCOMPLSPED", {1, 1, 1, "RS100"});
    Tecla(Qt::Key_F9);
    // Two CX of 2 UN each make 4 UN, and 4 times the unit value of 1.3, checked after storing,
    // gives 5.2.
    EXPECT_EQ((*processo->Abas()[0]->Grade->DataSet)["VALOR_RESTITUIR"].AsFloat(), 5.2);
    // Computing alone must write nothing. The rows appear with F4.
    EXPECT_FALSE(PegarTemRegistro("LCTOFISSAIPRODUTOSPEDC185"));
    Tecla(Qt::Key_F4);
    EXPECT_EQ(PegarValorCampo("LCTOFISSAIPRODUTOSPEDC185", "VLUNICMSSTCONVREST"), Variant(1.3));

    // Changes the sale under the stored month. Getting 5.2 again shows that the stored records
    // were read and not computed anew.
    ExecutarSQLDireto("update LCTOFISSAIPRODUTO set VALORTOTAL = 1");
    processo->Param("pDadosGravados") = 1;
    processo->Executar();
    EXPECT_EQ((*processo->Abas()[0]->Grade->DataSet)["VALOR_RESTITUIR"].AsFloat(), 5.2);
    EXPECT_FALSE(processo->Mensagens.Texto().contains("não têm itens"));

    // An exit in April with a CFOP row but no items. It must raise the notice about missing items,
    // besides the one for a month without stored records.
    Documento("SAI", 8, 100, EncodeDate(2024, 4, 5));
    PorCFOP("SAI", 8, 5405, 1, 100);
    processo->Param("pCompet") = EncodeDate(2024, 4, 1);
    processo->Executar();
    for (const char *aviso : {"Nada foi gravado para este mês", "1 saída(s) do período ficaram fora: não têm itens"})
        EXPECT_TRUE(processo->Mensagens.Texto().contains(aviso)) << processo->Mensagens.Texto().toStdString();
}

}
