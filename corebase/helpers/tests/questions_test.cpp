/*
 * Checks the functions that ask the person for a value: an account, a free value, a cash account,
 * and a property type given by name. Scripted answers are used up in order as prompts appear, so
 * the order of the calls in a test is part of its meaning. Modules are registered inside the
 * tests, because some of them first show what happens while the class is still absent.
 */
#include "nConsultar.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nUmImovel.h"
#include "zIriSFuncoes_U.h"

using namespace zIriSFuncoes_U;

namespace {

struct Perguntas : UmImovel {
    void SetUp() override
    {
        UmImovel::SetUp();
        // The two accounts differ in both columns: 10 can't be chosen for a posting but, with
        // office 0, is valid for each office; 11 can be chosen but belongs to office 2.
        Executar("insert into FPRCONTA (CODIGOCONTA, TIPOCONTA, CODIGOESCRITORIO) values (10, 1, 0)");
        Executar("insert into FPRCONTA (CODIGOCONTA, TIPOCONTA, CODIGOESCRITORIO) values (11, 2, 2)");
    }
    void TearDown() override
    {
        // Takes the last class until none is left, since unregistering shortens the very list
        // being read.
        while (!nClassList().empty())
            nUnRegisterClass(nClassList().back()->Nome);
        UmImovel::TearDown();
    }
    template <class T> static void Registrar(const QString &classe, const char *toml)
    {
        nRegisterClass({classe, TnDeclaracao::Ler(classe, toml), FabricarDM<T>});
    }
};

}

TEST_F(Perguntas, AnAccountHasToTakePostings)
{
    TnRespostas pessoa{"pCodigoConta=11", "pCodigoConta=10", "pCodigoConta=12", "Cancelar"};
    // Fails before a prompt is shown and therefore uses up no answer; "pCodigoConta=11" is still
    // there for the next call.
    EXPECT_TRUE(Recusa([] { SolicitarConta("Conta"); }).contains("TnMobDPSolicitarDado"));
    Registrar<TnDMPowerParam>("TnMobDPSolicitarDado", "TipoObjeto = 3\nCaption = 'Solicitar Dados'");
    EXPECT_EQ(SolicitarConta("Conta de juros"), 11);
    EXPECT_EQ(pessoa.Perguntas, QStringList("Conta de juros"));
    EXPECT_TRUE(Recusa([] { SolicitarConta("Conta"); }).startsWith("Conta inválida!"));
    EXPECT_EQ(Recusa([] { SolicitarConta("Conta"); }), "Conta não localizada!");
    // Giving up ends in the same message as the unknown account 12 just before.
    EXPECT_EQ(Recusa([] { SolicitarConta("Conta"); }), "Conta não localizada!");

    ValidarContaPlanoEspec(Escrit, 10); // belongs to every office
    ValidarContaPlanoEspec(2, 11);
    EXPECT_EQ(Recusa([] { ValidarContaPlanoEspec(Escrit, 11); }), "Conta não localizada!");
}

TEST_F(Perguntas, AValueStaysWhenThePersonGivesUp)
{
    Registrar<TnDMPowerParam>("TnMobDPSolicitarDado", "TipoObjeto = 3");
    // For the first three calls: confirming without a change and cancelling both keep "antes", and
    // only a typed value replaces it. The parameter is named after the first argument with a "p"
    // in front.
    TnRespostas pessoa{"",        "Cancelar", "pObs=novo", "pCodigoCaixaConta=70000\npAplicarContaTodosTitulos=1", "pCodigoCaixaConta=3",
                       "Cancelar"};
    EXPECT_EQ(SolicitarDado("Obs", "Observação", "antes"), "antes");
    EXPECT_EQ(SolicitarDado("Obs", "Observação", "antes"), "antes");
    EXPECT_EQ(SolicitarDado("Obs", "Observação", "antes"), "novo");

    // The code 70000 does not fit in 16 bits, so a narrower field would show up here.
    TnCaixaConta caixa = SolicitarCaixaConta("12/3");
    EXPECT_EQ(pessoa.Perguntas.last(), "Selecione uma conta caixa para o título \"12/3\"");
    EXPECT_EQ(caixa.CodigoCaixaConta, 70000);
    EXPECT_TRUE(caixa.AplicarDemaisTitulos);
    // The flag was not part of this answer and must not linger from the previous one. The
    // cancelled call after it gives code 0.
    EXPECT_FALSE(SolicitarCaixaConta("12/3").AplicarDemaisTitulos);
    EXPECT_EQ(SolicitarCaixaConta("12/3").CodigoCaixaConta, 0);
}

TEST_F(Perguntas, ANameMayStandInThePlaceOfItsCode)
{
    for (const char *tipo : {"(2, 0, 'Sobrado')", "(3, 1, 'Apartamento')", "(4, 1, 'Apartamento Duplex')", "(5, 1, 'Apto Garden')"})
        Executar(QString("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values ") + tipo);
    TnpqPowerParam busca;
    const TnpqParamItem tipo = busca.AddParam("pCodigoTPImovel", {{"Tipo", "TnIntegerField"}}),
                        tipos = busca.AddParam("pTipos", {{"LinkLookupMultiSelecao", true}});
    // Both fields share one handler; the multiple-selection setting on tipos is what lets it take
    // lists and ranges.
    tipo.Campo.OnSetText = tipos.Campo.OnSetText = DOSetTextCodigoTPImovelND;
    // A number is taken as the code without a lookup, so it works while the lookup class is
    // missing; a name needs that class, and the error mentions it.
    tipo.Campo.SetText("9");
    EXPECT_EQ(tipo.AsInteger(), 9);
    EXPECT_TRUE(Recusa([&] { tipo.Campo.SetText("Sobrado"); }).contains("TnMobDCTPIMOVEL"));

    Registrar<TnDMClientDataSet>("TnMobDCTPIMOVEL",
                                 "Caption = 'Tipos'\nChavePrimaria = 'CODIGOTPIMOVEL'\n"
                                 "CommandText = 'select t_t.CODIGOTPIMOVEL, t_t.DSTPIMOVEL from TPIMOVEL t_t order by t_t.CODIGOTPIMOVEL'");
    TnRespostas pessoa{"Apto Garden", "Sobrado\nApto Garden", ""};
    // Case is ignored, and a full name wins over longer ones, so "apartamento" is 3 although 4
    // begins alike. A part of a name is enough when one type has it ("Duplex" is 4). When several
    // have it, the person chooses: "ap" fits 3, 4 and 5, and the answer gives 5. A blank clears
    // the field, and "2;4..5" stays as typed.
    const std::tuple<const TnpqParamItem &, const char *, const char *> digitados[] = {
        {tipo, "sobrado", "2"},      {tipo, "apartamento", "3"}, {tipo, "ap", "5"},   {tipo, " ", ""},
        {tipos, "2;4..5", "2;4..5"}, {tipos, "Duplex", "4"},     {tipos, "o", "2;5"},
    };
    for (const auto &[parametro, texto, codigos] : digitados) {
        parametro.Campo.SetText(texto);
        EXPECT_EQ(parametro.AsString(), codigos) << texto;
    }
    // Only "ap" and "o" were ambiguous, hence two prompts for seven texts.
    EXPECT_EQ(pessoa.Perguntas.size(), 2);
    EXPECT_TRUE(Recusa([&] { tipo.Campo.SetText("Castelo"); }).contains("Castelo"));
}
