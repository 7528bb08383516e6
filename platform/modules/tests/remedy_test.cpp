/*
 * Checks that error messages shown by nShowException offer a usable next step. The fixture
 * registers a small BAIRRO module, captures whichever module would be shown, and can cut the
 * database connection. The tests then provoke errors, feed them to nShowException with answers
 * scripted through TnRespostas, and inspect the recorded questions, the dataset state and the
 * stored rows.
 */
#include "nBancoDeTeste.h"
#include "nBanco.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nTransacao.h"

namespace {

const char *const Bairros = R"(
Caption       = "Bairros"
ChavePrimaria = "CODIGOBAIRRO"
CommandText   = "select t_t.CODIGOBAIRRO, t_t.NOMEBAIRRO from BAIRRO t_t order by t_t.CODIGOBAIRRO"
[Fields.CODIGOBAIRRO]
AutoIncrementar = true
)";

/// Messages that offer the way out of what they tell.
class Remedio : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        nRegisterClass({"TnMobDMBAIRRO", TnDeclaracao::Ler("TnMobDMBAIRRO", Bairros),
                        [] { return std::unique_ptr<TnDM>(std::make_unique<TnDMClientDataSet>()); }});
        // Keeps the module that a message opens, so a test can examine it; it stays null until
        // something is shown.
        SetMostrador([this](TnDM &modulo) { mostrado = &modulo; });
    }
    void TearDown() override
    {
        // The callback captures this fixture, so it is removed before the fixture goes away.
        // Modules are destroyed before their class is unregistered.
        SetMostrador(nullptr);
        DestruirTodosDM();
        nUnRegisterClass("TnMobDMBAIRRO");
        BancoDeTeste::TearDown();
    }
    static TnClientDataSet &Abrir()
    {
        // The reference cast throws std::bad_cast if the registered factory ever produces another
        // type.
        auto &modulo = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnMobDMBAIRRO"));
        modulo.nClientDataSetOpen();
        return modulo.nClientDataSet;
    }
    /// As when the line drops: the server ends every connection.
    static void CortarConexao()
    {
        // A second connection with the same configuration does the cutting. Excluding
        // current_connection keeps it alive long enough to commit the delete, which is what ends
        // the others.
        const auto outra = AbrirBanco(nDMConexao.Config());
        outra->Iniciar(ntEscrita);
        outra->Preparar("delete from MON$ATTACHMENTS where MON$ATTACHMENT_ID <> current_connection")->Executar(ntEscrita);
        outra->Efetivar(ntEscrita);
    }
    TnDM *mostrado = nullptr;
};

}

TEST_F(Remedio, AfterALostConnectionWhatWasTypedIsSavedOnANewOne)
{
    TnClientDataSet &bairros = Abrir();
    bairros.Append();
    bairros["NOMEBAIRRO"] = "Centro";
    CortarConexao();
    // Answers are used in order: the first Post is declined and leaves the connection lost, the
    // second reconnects. Hence Perdida() is true for vez 0 and false for vez 1.
    TnRespostas respostas{"Agora não", "Conectar novamente"};
    for (int vez = 0; vez < 2; ++vez) {
        try {
            bairros.Post();
            FAIL() << "the connection is still there";
        } catch (const std::exception &erro) {
            nShowException(erro);
        }
        EXPECT_EQ(nDMConexao.Perdida(), vez == 0);
    }
    EXPECT_EQ(respostas.Perguntas.size(), 2) << "one message each time";
    // Reconnecting does not repeat the Post by itself: the record is still being inserted with its
    // typed value, and the explicit Post below stores it.
    EXPECT_EQ(bairros.State(), dsInsert);
    EXPECT_EQ(bairros["NOMEBAIRRO"].AsString(), "Centro");
    bairros.Post();
    EXPECT_EQ(Valor("select NOMEBAIRRO from BAIRRO"), Variant("Centro"));
}

TEST_F(Remedio, WhatWasBeingStoredWhenTheLineDroppedIsLookedForFirst)
{
    TnTransacao transacao;
    Executar("insert into BAIRRO (CODIGOBAIRRO, NOMEBAIRRO) values (1, 'Centro')");
    CortarConexao();
    TnRespostas respostas{"Agora não"};
    try {
        transacao.Commit();
        FAIL() << "the connection is still there";
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
    // With no recorded question, value(0) gives an empty string, so the check fails instead of
    // reading out of range. The message must advise looking first and must not suggest repeating,
    // since the insert may already be stored.
    EXPECT_THAT(respostas.Perguntas.value(0).toStdString(),
                testing::AllOf(testing::HasSubstr("Confira se já foi gravado"), testing::Not(testing::HasSubstr("repita"))));
}

TEST_F(Remedio, AProcessWhoseCommitGotNoAnswerIsNotRepeatedBlindly)
{
    /// It has transactions of its own, and the line drops with the last one.
    struct TnMobDPLigacao : TnDMPowerParam {
        // NaoCriarTrans leaves the transaction to this method, so the connection is cut between
        // its insert and its own Commit.
        void Executar() override
        {
            TnDMPowerParam::Executar();
            TnTransacao transacao;
            nDMConexao.ExecutarSQLDireto("insert into BAIRRO (CODIGOBAIRRO, NOMEBAIRRO) values (1, 'Centro')");
            CortarConexao();
            transacao.Commit();
        }
    };
    nRegisterClass({"TnMobDPLigacao", TnDeclaracao::Ler("TnMobDPLigacao", R"(
        Caption     = "Ligação"
        NaoCriarTrans = true
        [[Menus]]
        Caption = "Ligação")"),
                    FabricarDM<TnMobDPLigacao>});
    TnRespostas respostas{"Agora não"};
    try {
        CriarDMNovo<TnDMPowerParam>("TnMobDPLigacao")->Executar();
        // FAIL would return at once and skip the unregistering below, leaving this local class
        // registered for later tests.
        ADD_FAILURE() << "the connection is still there";
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
    nUnRegisterClass("TnMobDPLigacao");
    EXPECT_THAT(respostas.Perguntas.value(0).toStdString(),
                testing::AllOf(testing::HasSubstr("Confira se já foi gravado"), testing::Not(testing::HasSubstr("repita"))));
}

TEST_F(Remedio, AnErrorLeadsToTheRegistryThatMendsIt)
{
    Executar("insert into BAIRRO (CODIGOBAIRRO, NOMEBAIRRO) values (1, 'Centro')");
    Executar("insert into BAIRRO (CODIGOBAIRRO, NOMEBAIRRO) values (2, 'Norte')");
    // The filter selects record 2 and the last argument supplies values for a new record.
    const EnLinkDM erro("O bairro não tem cidade.", "realtymenuDMBAIRRO", "t_t.CODIGOBAIRRO = 2", "NOMEBAIRRO=Sul");
    // Closing the first message opens nothing; only the second answer shows the module.
    TnRespostas respostas{"Fechar", "Abrir Bairros"};
    nShowException(erro);
    EXPECT_EQ(mostrado, nullptr);
    nShowException(erro);
    ASSERT_NE(mostrado, nullptr);
    TnClientDataSet &bairros = static_cast<TnDMClientDataSet *>(mostrado)->nClientDataSet;
    EXPECT_EQ(bairros.State(), dsInsert);
    EXPECT_EQ(bairros["NOMEBAIRRO"].AsString(), "Sul");
    // Cancelling the prefilled insert uncovers the filtered data: only Norte, not Centro.
    bairros.Cancel();
    EXPECT_EQ(bairros.RecordCount(), 1);
    EXPECT_EQ(bairros["NOMEBAIRRO"].AsString(), "Norte");
}

TEST_F(Remedio, WhoMayNotDeleteARecordIsToldWhereItIsUsed)
{
    TnRespostas respostas;
    // Only the first element needs std::pair spelled out; the list's element type is deduced from
    // it. Each table is paired with the caption the user should read.
    for (const auto &[tabela, onde] : {std::pair{"BAIRRO", "Bairros"}, {"LCTOFISENTPRODUTO", "Entradas"}, {"RECIBOEVENTO", "Recibos"}}) {
        nShowException(EDatabaseError(QString("O registro é usado por outros e não pode ser excluído. (FKX, tabela %1)").arg(tabela)));
        EXPECT_TRUE(respostas.Perguntas.last().contains(QString("ainda é usado em \"%1\".").arg(onde))) << tabela;
    }
}
