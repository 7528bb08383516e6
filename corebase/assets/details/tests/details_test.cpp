/*
 * Runs the details of a group against a test database. The rows of PATGRUPODETALHE become the
 * fields Field1 to Field4 of a form, each post of its data set writes to PATBEMGRUPODETALHE, and
 * the tests read that table back as text. The service is one shared object, while each test has
 * its own parent widget. The last test turns the same definitions into filter parameters through
 * another class.
 */
#include "nBensDeTeste.h"
#include "nPainelCampos.h"
#include "nFrmCadastro.h"
#include "nLivrosNaTela.h"
#include "nPatControleDetalheGrupo_U.h"
#include "nPatServicosGrupo.h"

using namespace nPatServicosGrupo;
using nPatControleDetalheGrupo_U::TControleDetalheGrupo;

namespace {

/// Group 1 asks for a colour, a date, a weight and a note; group 2 for nothing.
struct GroupDetails : BensSobre<LivrosNaTela> {
    void SetUp() override
    {
        BensSobre::SetUp();
        for (const int grupo : {1, 2})
            InsertRegistro("PATGRUPO", "CODIGOGRUPO", {grupo});
        // The codes run from 1 to 4 in this order, so Field1 is the list, Field2 the date, Field3
        // the number and Field4 the text.
        for (int codigo = 1; const char *tipo : {"LISTA", "DICDATA", "DICVALOR", "DICTEXTO"})
            Detalhe(codigo++, tipo);
    }
    static void Detalhe(int codigo, const char *tipo)
    {
        InsertRegistro("PATGRUPODETALHE", "CODIGOGRUPO, CODIGODETALHE, DESCRICAO, TIPODETALHE, VALORES",
                       {1, codigo, "Dado", tipo, "Azul;Verde"});
    }
    TnFrmCadastro *Abrir(int64_t bem, int grupo = 1) { return TnPatServicosGrupo::ServicosGrupo().CriarCadastroGrupo(bem, grupo, &pai); }
    // Fills by position; fields beyond the end of the list keep what they hold, so {"Verde"}
    // changes Field1 alone.
    static void Gravar(TnClientDataSet &dados, const VariantList &valores)
    {
        dados.Edit();
        for (size_t i = 0; i < valores.size(); ++i)
            dados.Fields(int(i)) = valores[i];
        dados.Post();
    }
    static QString Gravados() { return Linhas("select CODIGOBEM, CODIGODETALHE, VALOR from PATBEMGRUPODETALHE order by 1, 2"); }
    QWidget pai;
};

TEST_F(GroupDetails, EachSaveWritesWhatHasChangedSinceTheLast)
{
    TnClientDataSet &dados = Abrir(CriarBem())->Cadastro().nClientDataSet;
    Gravar(dados, {"Azul"});
    EXPECT_EQ(Gravados(), "1,1,Azul");
    Gravar(dados, {"Azul", Dia, 1234.5, "d'água"});
    Gravar(dados, {"Verde"});
    EXPECT_EQ(Gravados(), "1,1,Verde; 1,2,10/03/2024; 1,3,1234.5; 1,4,d'água");

    Executar("update PATBEMGRUPODETALHE set VALOR = '7' where CODIGODETALHE = 3"); // by another station
    // The data set still holds 1234.5 from its last save, so detail 3 has not changed and the
    // other station's 7 stays. The null removes the row of detail 4.
    Gravar(dados, {"Azul", Dia, 1234.5, Variant()});
    EXPECT_EQ(Gravados(), "1,1,Azul; 1,2,10/03/2024; 1,3,7");
}

TEST_F(GroupDetails, AGroupKeepsItsFormForTheNextAsset)
{
    const int64_t um = CriarBem(), outro = CriarBem();
    TnFrmCadastro *form = Abrir(um);
    TnClientDataSet &dados = form->Cadastro().nClientDataSet;
    Gravar(dados, {"Azul", Dia, 1234.5, "Novo"});
    EXPECT_EQ(Abrir(outro), form);
    EXPECT_TRUE(dados["Field1"].IsNull());
    Abrir(um);
    EXPECT_EQ(GetFieldRecordValues(dados, "Field1;Field2;Field3"), (VariantList{"Azul", Dia, 1234.5}));
    EXPECT_EQ(dados["Field1"].Definicao.NomesValores, (std::vector<std::pair<QString, QString>>{{"Azul", "Azul"}, {"Verde", "Verde"}}));
    EXPECT_FALSE(form->PodeFechar());

    // The form shown before is detached from pai, so it is not destroyed along with it.
    EXPECT_EQ(Abrir(um, 2), nullptr);
    EXPECT_TRUE(form->isHidden() && !form->parent());
}

TEST_F(GroupDetails, ChangedDefinitionsHoldAtOnce)
{
    const int64_t bem = CriarBem();
    Gravar(Abrir(bem)->Cadastro().nClientDataSet, {"Azul", Dia, 1, "Novo"});
    Detalhe(5, "DICTEXTO");
    Executar("update PATGRUPODETALHE set TIPODETALHE = 'DICDATA' where CODIGODETALHE = 4");
    const TnClientDataSet &dados = Abrir(bem)->Cadastro().nClientDataSet;
    EXPECT_EQ(dados.FieldCount(), 5);
    // "Novo" is no date, so the field is empty, yet opening the form leaves the stored row alone.
    EXPECT_TRUE(dados["Field4"].IsNull());
    EXPECT_EQ(PegarQtdRegistro("PATBEMGRUPODETALHE"), 4);
}

TEST_F(GroupDetails, BecomeTheParametersOfAFilter)
{
    TControleDetalheGrupo controle;
    // Group 2 still gets a scroll area, only without parameters. A change of group must leave one
    // area, not two.
    for (const auto &[grupo, quantos] : {std::pair{" ", 0}, {"1", 4}, {"2", 0}, {"1", 4}}) {
        controle.OnValor = [&] { return grupo; };
        controle.CriarControles(&pai);
        EXPECT_EQ(pai.findChildren<QScrollArea *>().size(), *grupo != ' ');
        EXPECT_EQ(controle.Params().GetCount(), quantos);
    }
    EXPECT_EQ(controle.Params().Campo("Field_1").Definicao.NomesValores.size(), 2);
    EXPECT_EQ(controle.Params().Campo("Field_2").DataType, ftDate);
    EXPECT_EQ(TControleDetalheGrupo::PegarNomesValoresFromValor("A;B"), "A=A;B=B;");
}

}
