/*
 * Tests the choice of the office from the request to its effects: the parameters of the shared
 * selection, the context values and the notices to open modules. Escolher stands in for the person
 * at the dialog, so each test drives the real ShowSelecionar without a screen. The last test
 * covers the right that the same plug-in offers to the editor of rights.
 */
#include "nCadastrosDeTeste.h"
#include "nClasses.h"
#include "nDMSelecao.h"
#include "nDireitoUsuario.h"
#include "nSelecao.h"

namespace {

/// Offices 7, with a person and an address, and 8, which has neither.
class Selecionar : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacote("realtycore");
        CriarEmpresa();
        CriarPessoa(7, "Aurora Imóveis", 2);
        Executar("insert into BAIRRO values (1, 'Velha')");
        Executar("insert into LOGRADORO values (1, 'Sete de Setembro')");
        Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
        Executar(
            "insert into ENDERECO (CODIGOENDERECO, CODIGOMUNICIPIO, CODIGOBAIRRO, CODIGOTIPOLOGRADORO, CODIGOLOGRADORO) values (1, 1, 1, 1, 1)");
        Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO) values (7, 1, 1)");
        CriarEscritorio(7);
        CriarEscritorio(8);
    }
    void TearDown() override
    {
        // The function set by Escolher holds references to locals of that call, so it must not
        // stay behind after the test.
        SetMostrador(nullptr);
        FecharPacote("realtycore");
        // The selection is shared by the whole process; without this, the next test would start
        // with an office already chosen.
        Selecao().LimparSelecao();
        BancoDeTeste::TearDown();
    }
    /// What the dialog asks for when the person chooses this office; none for who gives up.
    static QString Escolher(const QStringList &chaves, std::optional<int> escritorio)
    {
        QStringList pedidos;
        // Runs in place of the dialog while ShowSelecionar is under way. It first notes the fields
        // on offer, so the list is filled even when the person gives up.
        SetMostrador([&](TnDM &dialogo) {
            auto &selecao = static_cast<TnDMSelecao &>(dialogo);
            for (int i = 0; i < selecao.Dados().FieldCount(); ++i)
                pedidos << selecao.Dados().Fields(i).FieldName;
            // Leaving without Confirmar counts as giving up, and ShowSelecionar then returns
            // false.
            if (!escritorio)
                return;
            selecao.Campo("CodigoEscrit") = *escritorio;
            selecao.Confirmar();
        });
        EXPECT_EQ(DMSelecao().ShowSelecionar(chaves), escritorio.has_value());
        return pedidos.join(u' ');
    }
};

}

TEST_F(Selecionar, TheOfficeIsKnownUnderEveryNameThatStatementsAndReportsUse)
{
    // Three keys are requested but one field is shown: CODIGOESCRITORIO is turned into
    // CodigoEscrit, and CODIGOEMPREEND is never asked for.
    EXPECT_EQ(Escolher({"CodigoEscrit", "CODIGOESCRITORIO", "CODIGOEMPREEND"}, 7), "CodigoEscrit") << "the others follow it";
    for (const char *nome : {"CodigoEscrit", "CODIGOESCRITORIO", "CODIGOESCRITORIO_ISNULL"})
        EXPECT_EQ(Selecao().Param(nome), Variant(7)) << nome;
    // The same office is read with "g" or "p" alone and with the endings "_Pad" and "Ativa".
    for (const char *nome : {"gCodigoEscrit", "pCodigoEscrit", "pCodigoEscrit_Pad", "gCodigoEscritAtiva"})
        EXPECT_EQ(ExternalVar(nome), "7") << nome;
    EXPECT_EQ(ExternalVar("pNOMEEMPRESA_Pad"), "Aurora Imóveis");
    EXPECT_EQ(ExternalVar("pLOGRADEMPRE_Pad"), "Sete de Setembro");
    EXPECT_EQ(ExternalVar("pBAIRROEMPRE_Pad"), "Velha");

    // The dialog asks again although office 7 is already chosen, and still under the main name.
    EXPECT_EQ(Escolher({"CODIGOESCRITORIO"}, std::nullopt), "CodigoEscrit");
    EXPECT_EQ(Selecao().Param("CODIGOESCRITORIO"), Variant(7)) << "who gives up stays where he was";

    // Office 8 has no person, so the query gives nulls, which must overwrite the texts of office
    // 7.
    Escolher({"CodigoEscrit"}, 8);
    EXPECT_EQ(ExternalVar("pCODIGOESCRITORIO_Pad"), "8");
    EXPECT_EQ(ExternalVar("pNOMEEMPRESA_Pad") + ExternalVar("pLOGRADEMPRE_Pad"), "") << "nothing of the other office stays";
}

TEST_F(Selecionar, ModulesOfTheOfficeReadAgainWhenItChanges)
{
    // The listener is never handed to anything: being a live TnDM is enough to be told of each
    // changed name.
    struct TnOuvinte : TnDM {
        void AtualizarParametro(const QString &nome) override { Nomes << nome; }
        QStringList Nomes;
    } ouvinte;
    Escolher({"CodigoEscrit"}, 7);
    // One choice gives three notices, the office first and then its copies in their listed order.
    EXPECT_EQ(ouvinte.Nomes.join(u' '), "CodigoEscrit CODIGOESCRITORIO CODIGOESCRITORIO_ISNULL");
    // Choosing 7 again must add none, so the count stays at 3.
    Escolher({"CodigoEscrit"}, 7);
    EXPECT_EQ(ouvinte.Nomes.size(), 3) << "nothing has changed";
}

TEST_F(Selecionar, TheEditorOfRightsListsTheAgendaOfOtherUsers)
{
    TnActionList acoes;
    // The function is called straight from the map, as the plug-in put it there on opening; at()
    // throws if the entry is missing.
    DireitoUsuario().FOnGerarPrincActionMods.at(npmnMob)(acoes);
    const TnAction *direito = acoes.Procurar("DireitoPodeAgendarCompromisso");
    ASSERT_NE(direito, nullptr);
    // It is a right that can be granted, but it makes no menu entry.
    EXPECT_TRUE(direito->ControlaDireito && !direito->CriarMenu);
    FecharPacote("realtycore");
    EXPECT_TRUE(DireitoUsuario().FOnGerarPrincActionMods.empty()) << "it goes with the plug-in";
}
