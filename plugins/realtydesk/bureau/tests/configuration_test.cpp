/*
 * Drives the registers behind the bureau through their datasets and forms, as a person would, and
 * checks results in fields, messages and tables. Each test starts with office 3 created and
 * chosen, and opens its register with Cadastro. The balance test puts a local server in the
 * bureau's place by writing its addresses to the product's INI, then reads the requests that
 * arrived there.
 */
#include "nCadastrosDeTeste.h"
#include "nDaPessoa.h"
#include "nDialogos.h"
#include "nSelecao.h"
#include "nServidorDeTeste.h"

namespace {

/// Office 3 is chosen and has no account at the credit bureau yet.
class Configuracoes : public DaPessoa {
protected:
    void SetUp() override
    {
        DaPessoa::SetUp();
        CriarEscritorio(3);
        Selecao().SetParam("CODIGOESCRIT", 3);
    }
    void TearDown() override
    {
        // The selection is shared, so it is emptied lest office 3 stay chosen for the next test.
        Selecao().LimparSelecao();
        DaPessoa::TearDown();
    }
};

}

TEST_F(Configuracoes, FederalActivitiesAreCountedPastCodesWithSigns)
{
    TnDMClientDataSet &atividades = Cadastro("TnMobDMATIVFEDERAL");
    EXPECT_EQ(atividades.nClientDataSet.RecordCount(), 1) << "the one that stands for an unknown activity";
    // A null code leaves the field unset, so the register has to number the row itself. The answer
    // is the code after the Post.
    const auto incluir = [&](const Variant &codigo) {
        atividades.nClientDataSet.Append();
        if (!codigo.IsNull())
            atividades.Campo("CODIGOATIVFEDERAL") = codigo;
        atividades.Campo("DSATIVFEDERAL") = "Aluguel de imóveis";
        atividades.nClientDataSet.Post();
        return atividades.Campo("CODIGOATIVFEDERAL").AsString();
    };
    EXPECT_EQ(incluir({}), "1");
    EXPECT_EQ(incluir("6810-2/02"), "6810-2/02");
    EXPECT_EQ(incluir("9"), "9");
    // The highest plain number counts: 9 leads to 10, while "6810-2/02" is passed over.
    EXPECT_EQ(incluir({}), "10");
    // As text "10" sorts before "9" and would give 10 again; 11 shows that codes are compared as
    // numbers.
    EXPECT_EQ(incluir({}), "11");
}

TEST_F(Configuracoes, AServiceHasAPriceForWhomItCanBeRun)
{
    Executar(
        "insert into SERVICOSERASA (CODIGOSERVICO, DESCRSERVICO, CONSULTACPF, CONSULTACNPJ, ARQUIVOXSL) values (9, 'Telefone', '0', '0', '<p/>')");
    TnDMClientDataSet &servicos = Cadastro("TnMobDMSERVICOSERASA");
    servicos.nClientDataSet.Append();
    // With 9 taken, counting on would give 10, so the numbering goes back to a free code.
    EXPECT_EQ(servicos.Campo("CODIGOSERVICO").AsInteger(), 1) << "the bureau has no service 10";
    servicos.Campo("DESCRSERVICO") = "Cheque";
    servicos.Campo("ARQUIVOXSL") = "<p/>";
    servicos.Campo("CONSULTACPF") = "1";
    servicos.Campo("CONSULTACNPJ") = "0";
    // CONSULTACPF is on and VALORCPF still empty, which the Post refuses. The row stays open, and
    // the price below completes it.
    EXPECT_THROW(servicos.nClientDataSet.Post(), EnField);
    servicos.Campo("VALORCPF") = 2.5;
    servicos.nClientDataSet.Post();

    servicos.nClientDataSet.Edit();
    servicos.Campo("CONSULTACPF") = "0";
    // Turning the service off for a CPF clears its price at once, before the Post, and disables
    // the field.
    EXPECT_TRUE(servicos.Campo("VALORCPF").IsNull());
    EXPECT_FALSE(servicos.EdEnabledField("VALORCPF"));
    servicos.nClientDataSet.Post();
    servicos.nClientDataSet.Edit();
    servicos.Campo("CONSULTACPF") = "1";
    EXPECT_TRUE(servicos.EdEnabledField("VALORCPF"));
    // The 2.5 went when the service was turned off, so turning it on again demands a new price.
    EXPECT_THROW(servicos.nClientDataSet.Post(), EnField);
}

TEST_F(Configuracoes, ALayoutThatWasKeptAsRichTextIsEditedAsItsStyleSheet)
{
    Executar(
        R"(insert into SERVICOSERASA (CODIGOSERVICO, DESCRSERVICO, CONSULTACPF, CONSULTACNPJ, ARQUIVOXSL) values (6, 'Simples', '0', '0', '{\rtf1 <xsl:a/>}'))");
    TnDMClientDataSet &servicos = Cadastro("TnMobDMSERVICOSERASA");
    // Text goes through OnGetText, which strips the rich text around the style sheet.
    EXPECT_EQ(servicos.Campo("ARQUIVOXSL").Text(false), "<xsl:a/>");
    servicos.nClientDataSet.Edit();
    servicos.Campo("DESCRSERVICO") = "Consulta simples"; // without a price: it can't be run for anybody
    servicos.nClientDataSet.Post();
}

TEST_F(Configuracoes, AnOfficeAsksForTheBalanceOfItsAccount)
{
    TnServidorDeTeste servidor;
    // One server plays both environments; the path of a request tells which was chosen.
    CriarINIProduto().Gravar("Enderecos", "SerasaProducao", servidor.Endereco() + "/producao");
    CriarINIProduto().Gravar("Enderecos", "SerasaTeste", servidor.Endereco() + "/teste");
    // Answers are used up in order: 1234,5 for the first query and 10 for the second. The comma is
    // the decimal sign.
    for (const char *saldo : {"1234,5", "10"})
        servidor.Respostas.push_back(
            {200,
             R"(<s:Envelope xmlns:s="http://schemas.xmlsoap.org/soap/envelope/"><s:Body><R><ConsultaSaldoClienteResult><Saldo>)"
                 + QByteArray(saldo) + "</Saldo></ConsultaSaldoClienteResult></R></s:Body></s:Envelope>"});

    TnDMClientDataSet &conta = Cadastro("TnMobDMEMPRESACFGSERASA");
    TnFormulario &form = conta.CriarForm();
    // Inserting is off because the empty form is itself the beginning of the one account.
    EXPECT_FALSE(conta.ActionFormLigada(nActFInserir));
    EXPECT_FALSE(conta.Campo("AMBIENTE").Visible);
    // Catches the messages that would otherwise open a window; the balance is read from here.
    TnRespostas respostas;
    const auto consultar = [&] {
        form.FindAction("actConsultarSaldo")->Execute();
        return respostas.Perguntas.takeLast();
    };
    conta.nClientDataSet.Edit(); // what is typed into the empty form
    conta.Campo("USUARIOSERASA") = "loja@x.com";
    conta.Campo("SENHASERASA") = "s3gredo";
    conta.nClientDataSet.Post();
    EXPECT_EQ(consultar(), "Seu saldo é de R$ 1.234,50");
    // AMBIENTE hasn't been touched, and the request goes to production.
    EXPECT_TRUE(servidor.Pedidos[0].startsWith("POST /producao"));
    EXPECT_TRUE(servidor.Pedidos[0].contains("<EMail>loja@x.com</EMail><Senha>s3gredo</Senha>"));
    // The request carried the password in clear, but the table must not hold it that way.
    EXPECT_EQ(Valor("select count(*) from EMPRESACFGSERASA where CODIGOESCRIT = 3 and SENHASERASA not containing 's3gredo'"), Variant(1));

    conta.nClientDataSet.Edit();
    // Deliberately left unposted: the query must take the environment from the field, not from the
    // table.
    conta.Campo("AMBIENTE") = 2;
    EXPECT_EQ(consultar(), "Seu saldo é de R$ 10,00");
    EXPECT_TRUE(servidor.Pedidos[1].startsWith("POST /teste"));
}
