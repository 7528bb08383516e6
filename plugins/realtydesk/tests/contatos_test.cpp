/*
 * Checks the rules for persons, their addresses and contacts, municipalities and writing a person
 * off, against a real database. The fixture fills the tables by SQL, and the tests then work
 * through the data modules, which they get by class name. Gravar turns a refusal into text, and
 * the refused row stays in editing. Many tests rely on that: they correct one field and save the
 * same row again.
 */
#include "nBancoDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "realtymenuDMPESSOACONTATO_U.h"

namespace {

/// Persons 1, with a CPF, and 2, a foreigner; address 1 in Brazil, 2 and 3 abroad and here.
class DaPessoa : public BancoDeTeste {
protected:
    // The person's last value, 1 or 4, is what makes one a Brazilian and the other a foreigner.
    // Municipality 20 belongs to the state EX, which stands for abroad.
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacote("realtydict");
        AbrirPacote("realtydesk");
        Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (1, 'Ana Souza', 1)");
        Executar("insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (2, 'John Smith', 4)");
        Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC, CEPMUNIC) values ('SC', 1, 10, 'Blumenau', '89.010-000')");
        Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) values ('EX', 1, 20, 'Lisboa')");
        Executar("insert into BAIRRO values (1, 'Velha')");
        Executar("insert into LOGRADORO values (1, 'Sete de Setembro')");
        Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
        // The statement numbers each address one above the highest, and coalesce starts an empty
        // table at 1. So 10, 20 and 10 become addresses 1, 2 and 3, and only address 2 is abroad.
        for (const int municipio : {10, 20, 10})
            Executar("insert into ENDERECO select coalesce(max(CODIGOENDERECO), 0) + 1, ?, 1, 1, 1, null, null, null from ENDERECO", {municipio});
    }
    void TearDown() override
    {
        // The modules go before the packages that their classes come from, and the packages close
        // in the reverse of their opening.
        DestruirTodosDM();
        FecharPacote("realtydesk");
        FecharPacote("realtydict");
        BancoDeTeste::TearDown();
    }
    static TnDMClientDataSet &Cadastro(const QString &classe)
    {
        auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM(classe));
        cadastro.nClientDataSetOpen();
        return cadastro;
    }
    // Gives the field and the message of a refusal, or an empty text when the row was saved. Only
    // EnField is caught: another exception leaves the helper and fails the test.
    static QString Gravar(TnDMClientDataSet &cadastro)
    {
        try {
            cadastro.nClientDataSet.Post();
        } catch (const EnField &erro) {
            return erro.Campo + u' ' + erro.Message();
        }
        return {};
    }
};

}

TEST_F(DaPessoa, OneAddressIsTheDefaultAndOneGetsTheLetters)
{
    TnDMClientDataSet &enderecos = Cadastro("TnMobDMPESSOAENDERECO");
    // The test types neither PADRAO nor CORRESPODENCIA, so the refusals below come from the values
    // that a new row starts with.
    const auto incluir = [&](int pessoa, int endereco) {
        enderecos.nClientDataSet.Append();
        enderecos.Campo("CODIGOPESSOAFIN") = pessoa;
        enderecos.Campo("CODIGOENDERECO") = endereco;
        return Gravar(enderecos);
    };
    EXPECT_EQ(incluir(1, 1), "");
    enderecos.nClientDataSet.Edit();
    enderecos.Campo("NRENDERECO") = "12A";
    EXPECT_EQ(Gravar(enderecos), "") << "it isn't in its own way";

    // One new row is refused twice and saved at the third attempt. Each correction removes one
    // conflict with the first address of person 1, which shows the order of the checks: default
    // first, then correspondence.
    EXPECT_EQ(incluir(1, 3), "PADRAO Já existe um endereço padrão cadastrado!");
    enderecos.Campo("PADRAO") = "0";
    EXPECT_EQ(Gravar(enderecos), "CORRESPODENCIA Já existe um endereço de correspondência cadastrado!");
    enderecos.Campo("TIPOENDERECO") = 2;
    EXPECT_EQ(Gravar(enderecos), "");
    // The second address now has type 2, so the first can't take it as well. Cancel drops this
    // change before the next row is appended.
    enderecos.nClientDataSet.First();
    enderecos.nClientDataSet.Edit();
    enderecos.Campo("TIPOENDERECO") = 2;
    EXPECT_EQ(Gravar(enderecos), "TIPOENDERECO Já existe um endereço de cobrança para esta pessoa.");
    enderecos.nClientDataSet.Cancel();

    // Person 2 is a foreigner and address 1 lies in SC. The same row passes once it points to
    // address 2, in EX.
    EXPECT_EQ(incluir(2, 1), "CODIGOENDERECO O endereço deve pertencer a um estado estrangeiro");
    enderecos.Campo("CODIGOENDERECO") = 2;
    EXPECT_EQ(Gravar(enderecos), "");
}

TEST_F(DaPessoa, AContactIsWrittenInOneForm)
{
    TnDMClientDataSet &contatos = Cadastro("TnMobDMPESSOACONTATO");
    // The types 0 and 2 are written as telephones, with the area code in brackets and a point
    // before the last four digits. The types 8 and 6 are turned into lower case.
    const struct { int tipo; const char *texto, *gravado; } casos[] = {
        {2, "4733334444", "(47) 3333.4444"}, {0, "47 99999-4444 Ramal 25", "(47) 99999.4444 / Ramal: 25"},
        {8, "Ana.Souza@Exemplo.com.br", "ana.souza@exemplo.com.br"}, {6, "Ana Souza", "ana souza"}};
    for (const auto &caso : casos) {
        contatos.nClientDataSet.Append();
        contatos.Campo("CODIGOPESSOAFIN") = 1;
        contatos.Campo("TIPOCONTATO") = caso.tipo;
        contatos.Campo("VALOR") = caso.texto;
        contatos.nClientDataSet.Post();
        EXPECT_EQ(contatos.Campo("VALOR").AsString(), caso.gravado);
        // Only OBS changes here, but VALOR is checked again in its written form. The formatter
        // must therefore accept its own result, such as "(47) 99999.4444 / Ramal: 25", and return
        // it unchanged.
        contatos.nClientDataSet.Edit();
        contatos.Campo("OBS") = "de novo";
        contatos.nClientDataSet.Post();
        EXPECT_EQ(contatos.Campo("VALOR").AsString(), caso.gravado) << "saving it again changes nothing";
    }
    // Of the four contacts saved above, this list shows just the one of type 8.
    EXPECT_EQ(Cadastro("TnMobDCPessoaContatoEmail").nClientDataSet.RecordCount(), 1);
    contatos.Refresh();
    EXPECT_TRUE(contatos.nClientDataSet.IsEmpty()) << "those of everybody are shown in the consultation only";
}

TEST_F(DaPessoa, WhatIsNoContactIsRefused)
{
    using namespace realtymenuDMPESSOACONTATO_U;
    // The first has too few digits, and the second has an extension but no number before it.
    for (const char *telefone : {"1234", "ramal 25"})
        EXPECT_THROW(FormatarTelefone(telefone), Exception) << telefone;
    // Only the end of each message is compared, which is enough to tell the plus sign, the second
    // @ and a malformed domain apart.
    const struct { const char *email, *motivo; } casos[] = {{"ana@exemplo", "verifique!"}, {"ana+1@exemplo.com", "(+)."}, {"ana@b@exemplo.com", "(@)!"}, {"ana@.com", "verifique!"}};
    for (const auto &caso : casos) {
        try {
            ValidarEmail(caso.email);
            // Reached only when the address was accepted. It records the failure and lets the loop
            // go on to the other cases.
            ADD_FAILURE() << caso.email;
        } catch (const Exception &erro) {
            EXPECT_TRUE(erro.Message().endsWith(QString::fromUtf8(caso.motivo))) << erro.what();
        }
    }
}

TEST_F(DaPessoa, AnAddressTakesThePostalCodeOfItsTown)
{
    // Takes the place of the dialogs while it lives and records what they ask, so it has to exist
    // before the first Post.
    TnRespostas respostas;
    TnDMClientDataSet &enderecos = Cadastro("TnMobDMENDERECO");
    enderecos.nClientDataSet.Edit();
    enderecos.Campo("CODIGOMUNICIPIO") = 20;
    enderecos.Campo("CEP") = "1";
    enderecos.nClientDataSet.Post();
    EXPECT_EQ(respostas.Perguntas, QStringList("O código do CEP é inválido")) << "a warning: the row is written";
    enderecos.nClientDataSet.Edit();
    // Choosing the town is enough: the postal code is replaced at the assignment, before the row
    // is saved.
    enderecos.Campo("CODIGOMUNICIPIO") = 10;
    EXPECT_EQ(enderecos.Campo("CEP").AsString(), "89.010-000");
    enderecos.nClientDataSet.Post();
}

TEST_F(DaPessoa, AMunicipalityIsWrittenByItsOwnCode)
{
    TnDMClientDataSet &municipios = Cadastro("TnMobDMMUNICIPIO");
    municipios.nClientDataSet.Append();
    municipios.Campo("SIGLAESTADO") = "SC";
    municipios.Campo("NOMEMUNIC") = "Gaspar";
    // Only the last extension counts, so ".txt.zip" is refused, and its case doesn't matter, so
    // ".TXT" passes.
    municipios.Campo("NOMEARQUIVOBLOB") = "cadastro.txt.zip";
    EXPECT_TRUE(Gravar(municipios).startsWith("NOMEARQUIVOBLOB"));
    municipios.Campo("NOMEARQUIVOBLOB") = "cadastro.TXT";
    EXPECT_EQ(Gravar(municipios), "");
    municipios.nClientDataSet.Edit();
    municipios.Campo("CEPMUNIC") = "89.110-000";
    EXPECT_EQ(Gravar(municipios), "");
    // Nobody typed a code: 21 follows the highest one, 20, and CODIGOMUNIC was filled in too.
    // Finding the new postal code there shows that the second save reached the same row.
    EXPECT_EQ(Valor("select CEPMUNIC from MUNICIPIO where CODIGOMUNICIPIO = 21 and CODIGOMUNIC is not null"), Variant("89.110-000"));
}

TEST_F(DaPessoa, WhoStillHasBusinessHereIsNotWrittenOff)
{
    // pBaixado tells what the person is now, not what is wanted: false writes the person off, true
    // brings the person back.
    const auto baixar = [](int pessoa, bool baixada) -> QString {
        const auto processo = ExigirDMNovo<TnDMPowerParam>("TnMobDPBaixaPessoa");
        processo->Param("pCodigoPessoafin") = pessoa;
        processo->Param("pBaixado") = baixada;
        try {
            processo->Executar();
        } catch (const Exception &erro) {
            return erro.Message();
        }
        // Joins the flag and the days since today's date: "10" is flag 1 and 0 days, written off
        // today, and "0-" is flag 0 without a date.
        return Valor("select BAIXADO || coalesce(DATABAIXA - current_date, '-') from PESSOAFINANCEIRO where CODIGOPESSOAFIN = :PESSOA", {pessoa}).AsString();
    };
    EXPECT_EQ(baixar(1, false), "10");
    EXPECT_EQ(baixar(1, true), "0-");
    Executar("insert into ESCRITORIO (CODIGOESCRIT) values (1)");
    EXPECT_EQ(baixar(1, false), "Pessoa com empresa vinculada, não pode ser dado baixa!");
    Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, TIPOIMOVEL, DSTPIMOVEL) values (1, 0, 'Casa')");
    Executar("insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO, OPCAO, BAIXADO) values (1, 5, 1, 1, '10', 1, '0', '0')");
    Executar("insert into IMOVELPESSOA (CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, PORCENTAGEM, BAIXA) values (1, 5, 2, 1, 100, '0')");
    EXPECT_EQ(baixar(2, false), "Proprietário com imóvel ativo, verifique!");
    Executar("insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN, BAIXADO) values (1, 1, 5, 1, '0')");
    // Person 2 still owns the active property, but the contract on it is now reported first.
    EXPECT_EQ(baixar(2, false), "Proprietário com imóvel existente em contrato ativo, verifique!");
    // The office still binds person 1 as well, so the tenant's contract is checked before it.
    EXPECT_EQ(baixar(1, false), "Inquilino com contrato ativo, verifique!");
    // The property itself keeps BAIXADO '0'. Ending the contract and the share of person 2 is
    // enough.
    Executar("update CONTRATO set BAIXADO = '1'");
    Executar("update IMOVELPESSOA set BAIXA = '1'");
    EXPECT_EQ(baixar(2, false), "10");
}
