/*
 * Checks the protocol functions against a test database: document keys, an establishment's
 * configuration, the write-off dialog and the record of printed debits. TnRespostas stands in for
 * the person at the screen and hands out its answers in order, so the order of the calls in a test
 * matters. One test opens the real dialog instead and works it with keys. Baixar writes to members
 * of the fixture, which keep their values from one call to the next.
 */
#include "nCadastrosDeTeste.h"
#include "nAplicacaoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMControleDebitoImpressao_U.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nPessoaNoForm.h"
#include "nProSfuncoes_U.h"
#include "nSelecao.h"
#include <QTimer>

using namespace nProSfuncoes_U;

namespace {

class Protocol : public PessoaNoForm {
protected:
    void SetUp() override
    {
        PessoaNoForm::SetUp();
        CriarEmpresa(12);
    }
    void TearDown() override
    {
        // Registered classes and the selection belong to the whole program and would reach the
        // next test.
        EsquecerClasses();
        Selecao() = {};
        PessoaNoForm::TearDown();
    }
    static QString Nomes()
    {
        return Valor("select list(SEQ || NOMERESPONSAVEL) from (select * from PROTOCOLORESPESTAB order by SEQ)").AsString();
    }
    bool Baixar() { return PegarDadosBaixa(1, responsavel, usuario, data, 12, 1); }

    QString responsavel;
    int64_t usuario = 0;
    TDateTime data;
};

}

TEST_F(Protocol, AKeyReleasesItsOwnDebitHoweverLongItIs)
{
    EXPECT_EQ(MontarChaveOrigem(5, 12, 345), "DG0012000345");
    // A kind outside 1 to 10 has no letters, but the numbers are still written.
    EXPECT_EQ(MontarChaveOrigem(11, 12, 345), "0012000345");
    EXPECT_EQ(PegarTipo("FD0012000345"), 10);
    EXPECT_EQ(PegarTipo("XX"), 0);
    // The document is padded to six digits but may have more. If 1234567 were cut to six, the key
    // would release debit 123456 instead.
    for (const VariantList &debito : {VariantList{12, 123456}, {12, 1234567}, {{}, 1234567}})
        Executar("insert into DEBITOGPS (CODIGOEMPRESA, CHAVEDEBITOGPS, CODIGOPROTOCOLO) values (:EMPRESA, :CHAVE, 1)", debito);
    EXPECT_TRUE(LimparProDeb(MontarChaveOrigem(5, 12, 1234567)));
    EXPECT_EQ(Valor("select list(CODIGOEMPRESA || '/' || CHAVEDEBITOGPS) from DEBITOGPS where CODIGOPROTOCOLO is null").AsString(),
              "12/1234567");
    // Company 0 in the key means a debit without a company; count skips nulls, so only 123456 is
    // still in a protocol.
    LimparProDeb(MontarChaveOrigem(5, 0, 1234567));
    EXPECT_EQ(Valor("select count(CODIGOPROTOCOLO) from DEBITOGPS"), 1);
    // Kinds 6 to 8 are no debits. For the rest the answer is true even though no debit 1 exists.
    for (int tipo = 1; tipo <= 10; ++tipo)
        EXPECT_EQ(LimparProDeb(MontarChaveOrigem(tipo, 12, 1)), tipo < 6 || tipo > 8);
    EXPECT_THROW(LimparProDeb("DG00x2000345"), EConvertError);
}

TEST_F(Protocol, AnEstablishmentIsConfiguredOnTheSpot)
{
    struct TnPessoa : TnRespostas {
        using TnRespostas::TnRespostas;
        // Plays the person who fills in the configuration form and saves it.
        bool ShowModal(TnDM &modulo) override
        {
            auto &cadastro = dynamic_cast<TnDMClientDataSet &>(modulo);
            cadastro.Campo("FORMAENTREGA") = "1";
            cadastro.nClientDataSet.Post();
            return true;
        }
    } pessoa{"Não", "Sim"};
    Registrar<TnDMClientDataSet>("TnProDMCfgEstabPro", "CommandText = 'select t_t.* from CFGESTABPRO t_t'");
    // No establishment is active yet.
    EXPECT_THROW(AtualizarConfiguracaoPro(), Exception);
    SetExternalVar("gCodigoEmpresaAtiva", 12);
    SetExternalVar("gCodigoEstabAtiva", 1);
    Selecao().SetParam("CODIGOESTAB", 1);
    AtualizarConfiguracaoPro();
    // Publishing the configuration must leave the user's own selection as it was.
    EXPECT_EQ(Selecao().Param("CODIGOESTAB"), 1);

    // The first answer, "Não", leaves the configuration missing; "Sim" to the second call opens
    // the form.
    EXPECT_THROW(ChecarConfigurarEmpPro(12, 1), Exception);
    EXPECT_EQ(PegarFormaEntrega(12, 1), "2");
    EXPECT_TRUE(ChecarConfigurarEmpPro(12, 1));
    EXPECT_EQ(PegarFormaEntrega(12, 1), "1");
    AtualizarConfiguracaoPro();
    // Both values are "1", and the names are found whatever their case.
    EXPECT_EQ(ExternalVar("gFormaEntrega") + ExternalVar("pFormaEntrega_Pad"), "11");
}

TEST_F(Protocol, TheLastResponsiblePersonComesFirst)
{
    const TnRespostas pessoa{"pUsuarioExt=Ana", "pUsuarioExt=Rui\npUsuarioInt=4", "", "pUsuarioExt=ANA", "Cancelar"};
    EXPECT_TRUE(Baixar() && Baixar());
    EXPECT_EQ(std::tie(usuario, data), std::tuple(4, Date()));
    // The empty answer accepts what the dialog proposes, which is Rui, the last one used.
    Baixar();
    EXPECT_EQ(responsavel + Nomes(), "Rui1Ana,2Rui");
    // ANA is found as Ana despite the capitals: she moves to the end with a new number and isn't
    // added twice.
    Baixar();
    EXPECT_EQ(Nomes(), "2Rui,3Ana");
    // The call comes first in the condition, so the two values are looked at after the cancelling
    // has emptied them.
    EXPECT_FALSE(Baixar() || data || !responsavel.isEmpty());
}

TEST_F(Protocol, AnEarlierNameIsChosenByKeyboard)
{
    AplicacaoDeTeste programa;
    Executar("insert into PROTOCOLORESPESTAB values (12, 1, 1, 'Ana')");
    Executar("insert into PROTOCOLORESPESTAB values (12, 1, 2, 'Rui')");
    // Baixar blocks while its dialog is open, so the keys are queued beforehand and run from the
    // dialog's own event loop.
    QTimer::singleShot(0, [] {
        const TnRespostas lista{"Ana"};
        QApplication::activeModalWidget()->activateWindow();
        Digitar("10/05/2024");
        Tecla(Qt::Key_F4);
        for (int i = 0; i < 3; ++i)
            Tecla(Qt::Key_Return);
        // A dialog still open here would hang the test; closed, it makes the test fail.
        if (QWidget *aberta = QApplication::activeModalWidget())
            aberta->close();
    });
    EXPECT_TRUE(Baixar());
    EXPECT_EQ(std::tie(responsavel, data), std::tuple("Ana", EncodeDate(2024, 5, 10)));
}

TEST_F(Protocol, PrintedDebitsKeepWhoPrintedThem)
{
    CriarEmpresa(13);
    for (const VariantList &debito : {VariantList{12, 1}, {12, 2}, {12, 3}, {13, 1}})
        Executar("insert into DEBITOFEDERAL (CODIGOEMPRESA, CHAVEDEBITOFED) values (:EMPRESA, :CHAVE)", debito);
    auto &controle = nDMControleDebitoImpressao_U::CriarControleDebitoImpressao();
    controle.CodigoEmpresa = 12;
    controle.CodigoUsuarioImpressao = Valor("select min(CODIGOUSUARIO) from USUARIO").AsInteger();
    controle.DataHoraImpressao = EncodeDateTime(2024, 5, 10, 14, 30, 0);
    // Debit 9 doesn't exist: it stays in the dataset as the third record but marks no row. Debit 1
    // of company 13 has a key that was printed and must stay unmarked.
    for (const int chave : {1, 2, 9}) {
        controle.ChaveDebitoFed = chave;
        controle.InserirNoCdsImpressao();
    }
    controle.InserirImpressaoNoBanco();
    EXPECT_EQ(Valor("select count(CODIGOUSUARIOIMPRESSAO) from DEBITOFEDERAL where DATAHORAIMPRESSAO = '2024-05-10 14:30'"), 2);
    EXPECT_EQ(controle.cdsImpressao.RecordCount(), 3);
}
