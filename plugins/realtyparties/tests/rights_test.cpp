/*
 * Checks, against a test database, that a user's rights decide which windows open, which details a
 * form gets and which writes go through. A test stores rights for a group with Conceder, which
 * also logs its user in, and only then opens a module, since the rights have to be in force before
 * forms and details are built. Refusals are recognised by a part of the exception's text. The last
 * test needs no rights and looks at the numbering of new records.
 */
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFrmVisual.h"
#include "nPrograma.h"

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

struct Direitos : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes({"realtydict", "realtyaddress", "realtydesk", "realtyparties"});
        CriarPessoa(1);
        Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (1, 1, 1, '3333-4444')");
        Executar("insert into USUARIO (CODIGOUSUARIO, NOMEUSUARIOCOMPL, NOMEUSUARIO, SENHAUSUARIO) values (4, 'Bia', 'BIA', '')");
        Executar("insert into GRUPOUSUARIO (CODIGOGRUPOUSUARIO, DESCRGRUPOUSUARIO) values (1, 'Estágio')");
        Executar("insert into USUARIOGRUPOUSU (CODIGOGRUPOUSUARIO, CODIGOUSUARIO) values (1, 4)");
    }
    void TearDown() override
    {
        // Conceder leaves user 4 in the shared connection object, and the next test would begin
        // under that user's rights.
        nDMConexao.CodigoUsuario = 0;
        BancoDeTeste::TearDown();
    }
    static void Conceder(const QString &classe, int direito)
    {
        // When classe is TnMobDMPESSOA, both entries name the same object and the given right wins
        // over ndTotal. For a detail's class they differ, so the master stays fully open and only
        // the detail is limited.
        TnDMDireitoUsuario::Gravar(1, PegarModuloAtual(),
                                   {{TnAction{.Name = "act" + classe}.CodigoObjeto(), direito}, // of two for one object the first counts
                                    {TnAction{.Name = "actTnMobDMPESSOA"}.CodigoObjeto(), ndTotal}});
        nDMConexao.CodigoUsuario = 4;
        // Reloaded last, once both the stored rights and the current user are in place.
        DireitoUsuario().Atualizar();
    }
    static TnDMClientDataSet *Contatos()
    {
        auto &pessoas = *CriarDM<TnDMClientDataSet>("TnMobDMPESSOA");
        pessoas.CriarForm();
        pessoas.BuscarRegistro({1});
        for (const TnDetalhe &detalhe : pessoas.Form()->Detalhes)
            if (detalhe.Modulo->ClassName() == "TnMobDMPESSOACONTATO")
                return dynamic_cast<TnDMClientDataSet *>(detalhe.Modulo);
        // Null means that the form was built without the contacts, which one test expects.
        return nullptr;
    }
};

}

TEST_F(Direitos, NoWindowShowsARegistryThatTheUserMayNotRead)
{
    Conceder("TnMobDMPESSOA", ndNenhum);
    EXPECT_THAT([] { CriarFrm(ExigirDM("TnMobDMPESSOA")); }, ThrowsMessage<Exception>(HasSubstr("direito de consultar")));
}

TEST_F(Direitos, ADetailHasAtMostTheRightsOfItsMaster)
{
    Conceder("TnMobDMPESSOA", ndLer);
    TnDMClientDataSet *contatos = Contatos();
    ASSERT_TRUE(contatos);
    contatos->CriarForm();
    // With no row, Delete and Edit might fail for another reason than the missing right.
    ASSERT_EQ(contatos->nClientDataSet.RecordCount(), 1);
    EXPECT_FALSE(contatos->ActionFormLigada(nActFExcluir));
    for (const auto acao : {&TnClientDataSet::Delete, &TnClientDataSet::Edit, &TnClientDataSet::Append})
        EXPECT_THAT([&] { (contatos->nClientDataSet.*acao)(); }, ThrowsMessage<Exception>(HasSubstr("não tem o direito")));
}

TEST_F(Direitos, AButtonThatWritesNeedsTheRightToChange)
{
    Conceder("TnMobDMPESSOA", ndLer);
    auto &pessoas = *CriarDM<TnDMClientDataSet>("TnMobDMPESSOA");
    TnFormulario &form = pessoas.CriarForm();
    pessoas.BuscarRegistro({1});
    TnRespostas respostas{"Sim"};
    TnAcaoForm &botao = *form.Botoes().front();
    ASSERT_EQ(botao.Caption, "Desativar Pessoa");
    EXPECT_THAT([&] { botao.Execute(); }, ThrowsMessage<Exception>(HasSubstr("direito de alterar")));
    // No question was asked, so the refusal came before the confirmation that "Sim" would have
    // answered.
    EXPECT_TRUE(respostas.Perguntas.isEmpty());
    EXPECT_EQ(Valor("select count(*) from PESSOAFINANCEIRO where DATABAIXA is null"), Variant(1));
}

TEST_F(Direitos, ADetailThatTheUserMayNotReadIsLeftOut)
{
    Conceder("TnMobDMPESSOACONTATO", ndNenhum);
    EXPECT_FALSE(Contatos());
}

TEST_F(Direitos, NumberingStaysWithinTheDigitsOfTheField)
{
    // With 999 taken, one more than the highest code would be 1000, a digit too long, so a free
    // number below has to be found.
    Executar("insert into BANCO (CODIGOBANCO, NOMEBANCO) values (999, 'Último')");
    auto &bancos = *CriarDM<TnDMClientDataSet>("TnMobDMBanco");
    bancos.nClientDataSetOpen();
    bancos.nClientDataSet.Append();
    EXPECT_THAT(bancos.Campo("CODIGOBANCO").AsInteger(), testing::AllOf(testing::Gt(0), testing::Lt(999)));
}
