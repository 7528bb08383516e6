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
        AbrirPacotes({"realtydict", "gemdesk", "ledgerhist", "ledgerdesk", "fiscaldesk"});
    }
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
    ExecutarSQLDireto("delete from MOTIVORESTCOMPLSPED");
    Produto(1);
    Nota({1, EncodeDate(2024, 3, 2), 5405, 4, 40});
    Cadastrar("TnFisDMMotivoRestComplSped", {"RS100", "01012021"});
    Cadastrar("TnFisDMLctoFisSaiProdutoMotivo", {"1", "1", "RS100"});
    Cadastrar("TnFisDMLctoInv", {"01022024", "1", "", "10", "1", "", "2"});

    const auto processo = CriarDMNovo<TnDMPowerParamTab>("TnFisDPRessarcComplemRS");
    const auto form = Mostrar<TnFrmVisual>(*processo);
    Letras("15032024");
    Tecla(Qt::Key_F9);
    EXPECT_EQ((*processo->Abas()[0]->Grade->DataSet)["VALOR_RESTITUIR"].AsFloat(), 5.2);
    EXPECT_FALSE(PegarTemRegistro("LCTOFISSAIPRODUTOSPEDC185"));
    Tecla(Qt::Key_F4);
    EXPECT_EQ(PegarValorCampo("LCTOFISSAIPRODUTOSPEDC185", "VLUNICMSSTCONVREST"), Variant(1.3));
}

}
