/*
 * Drives the development module as a person would, by typing, saving and clicking, and compares
 * the message that comes back, where an empty string means success. Each test starts from one
 * property and one development named "Solar", which has no address, inscription, syndic or
 * builder. Rows that belong to other modules are written straight into their tables.
 */
#include "nDMPowerParam.h"
#include "nNoCadastro.h"

namespace {

class Empreendimento : public NoCadastro {
protected:
    void SetUp() override
    {
        NoCadastro::SetUp();
        AbrirPacotes({"builddesk"});
        CriarImovel(1, 1);
        obras = &Abrir("TnMobDMEMPREENDIMENTO");
        // Has no address on purpose: the structure test needs the refusal that follows from it.
        ASSERT_EQ(Incluir(*obras, {{"NOMEEMPRE", "Solar"}}), "");
    }
    TnDMClientDataSet *obras;
};

}

TEST_F(Empreendimento, HasAValidCnpjOrNone)
{
    // The first value is the bare mask, which is what an edit leaves when nothing was typed.
    for (const char *cnpj : {"  .   .   /    -  ", "11.222.333/0001-81"})
        EXPECT_EQ(Alterar(*obras, {{"INSCRFEDERALEMPREEND", cnpj}}), "");
    // Differs from the accepted number only in the last check digit.
    EXPECT_EQ(Alterar(*obras, {{"INSCRFEDERALEMPREEND", "11.222.333/0001-82"}}),
              "INSCRFEDERALEMPREEND Inscrição Federal do empreendimento é inválida. Favor re-digitar.\r\n11.222.333/0001-82");
}

TEST_F(Empreendimento, HasEitherRetOrCredits)
{
    const auto abertos = [&] {
        QString estados;
        // One sign for each field: "-" is closed, "!" open and required, "+" open and optional.
        for (const char *campo : {"DATAADESAO", "APROPRIACREDITOEFD", "DATAINICIOCREDITOEFD"})
            estados += !obras->EdEnabledField(campo) ? '-' : obras->Campo(campo).Required ? '!' : '+';
        return estados;
    };
    EXPECT_EQ(abertos(), "-!-");
    Digitar(*obras, {{"APROPRIACREDITOEFD", 1}});
    EXPECT_EQ(abertos(), "-!!");
    // Typed over the 1 in APROPRIACREDITOEFD, so RET has to close the credit fields even though a
    // credit was chosen.
    Digitar(*obras, {{"ADESAORET", "1"}});
    EXPECT_EQ(abertos(), "!--");
    // Brings the date along, since it is required under RET; that leaves the missing CONFIGRET row
    // as the reason for the refusal.
    const TnValores adesao = {{"ADESAORET", "1"}, {"DATAADESAO", Date()}};
    EXPECT_TRUE(Alterar(*obras, adesao).startsWith("ADESAORET Antes de vincular"));
    Executar("insert into CONFIGRET (CODIGORECEITARET) values ('4095')");
    EXPECT_EQ(Alterar(*obras, adesao), "");
}

TEST_F(Empreendimento, KeepsTheNameUnderWhichItWasDeclared)
{
    // The rename goes through as long as nothing has been declared.
    EXPECT_EQ(Alterar(*obras, {{"NOMEEMPRE", "Solar I"}}), "");
    // Links the property to the development, then to a sale and to a VENDAEFDF200 row. From then
    // on the name is fixed.
    Executar("update IMOVEL set CODIGOEMPREEND = 1");
    Executar("insert into VENDA (CODIGOESCRIT, CODIGOVENDA) values (1, 1)");
    Executar("insert into VENDAIMOVEL (CODIGOESCRIT, CODIGOVENDA, CODIGOIMOVEL) values (1, 1, 1)");
    Executar("insert into VENDAEFDF200 (CODIGOEFDF200, CODIGOESCRIT, CODIGOIMOVEL) values (1, 1, 1)");
    EXPECT_TRUE(Alterar(*obras, {{"NOMEEMPRE", "Solar II"}}).startsWith("Não é possível alterar o registro"));
    // Another field can still be saved, as the check looks only at a changed name.
    EXPECT_EQ(Alterar(*obras, {{"NENDERECO", "7"}}), "");
}

TEST_F(Empreendimento, PutsSyndicAndBuilderIntoTheirGroups)
{
    CriarPessoa(2);
    // The development was already saved without syndic and builder, so this also shows that empty
    // fields make no group rows.
    EXPECT_EQ(Valor("select count(*) from PESSOAGRUPO"), Variant(0));
    ASSERT_EQ(Alterar(*obras, {{"SINDICO", 2}, {"CONSTRUTORA", 1}}), "");
    EXPECT_EQ(Linhas(Abrir("TnMobDCPESSOAGRUPO"), "CODIGOPESSOAFIN;TIPOGRUPOPESSOA"), "1|Construtora; 2|Sindico(a)");
}

TEST_F(Empreendimento, GetsItsStructureOnceAndOnlyWithAnAddress)
{
    const QString botao = "Gerar Estrutura Custos", processo = "TnIncDPGerarEstrutEmpreendimento";
    EXPECT_EQ(obras->Form()->Detalhes.size(), 4u);
    EXPECT_EQ(Clicar(*obras, botao), "Para criar a estrutura de custos, o empreendimento deve possuir um endereço.");
    // Typed but not saved; the click itself has to post it before it looks at the address.
    Digitar(*obras, {{"CODIGOENDERECO", 1}});
    struct Gerar : TnDMPowerParam {};
    // Without the class the click gets past the address check and stops where the process is
    // created.
    nUnRegisterClass(processo);
    EXPECT_TRUE(Clicar(*obras, botao).contains(processo)) << "it says what is missing";
    // Declares just the two parameters that GerarEstrutura fills.
    nRegisterClass({processo, TnDeclaracao::Ler(processo, "[Fields.pCodigoEscrit]\n[Fields.pCodigoEmpreend]"), FabricarDM<Gerar>});
    struct Pessoa : TnRespostas {
        bool ShowModal(TnDM &modulo) override
        {
            const auto &gerar = dynamic_cast<TnDMPowerParam &>(modulo);
            // Inserts the structure from the parameters it was given, so the row appears under
            // "Solar" only if both keys were passed correctly.
            return Executar(
                "insert into EMPREENDIMENTOESTRUTURA (CODIGOESCRIT, CODIGOEMPREEND, CODIGOESTRUTURA, DESCRESTRUTURA) values (?, ?, 1, 'Torre')",
                {gerar.PegarValor("pCodigoEscrit"), gerar.PegarValor("pCodigoEmpreend")});
        }
    } pessoa;
    EXPECT_EQ(Clicar(*obras, botao), "");
    // Gerar is local to this test, so its registration is removed before others can meet it.
    nUnRegisterClass(processo);
    EXPECT_EQ(Linhas(Aba(*obras, "TnIncDMEmpreendimentoEstrutura"), "DESCRESTRUTURA"), "Torre");
    // No mask was set, so the button is still on and the query has to refuse.
    EXPECT_EQ(Clicar(*obras, botao), "Empreendimento informado já possui estrutura.");
    Digitar(*obras, {{"MASCESTRUTURA", "9.99"}});
    EXPECT_EQ(Clicar(*obras, botao), "desligado");
    // The new record has no mask; here it is the insert state that turns the button off.
    obras->nClientDataSet.Append();
    EXPECT_EQ(Clicar(*obras, botao), "desligado");
}
