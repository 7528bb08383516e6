/*
 * Tests the rules for addresses, contacts, municipalities, agencies and masks by driving the data
 * modules as a form would, then reading the database. Gravar gives back the error with its field
 * in front, or an empty text when the row was saved. After a refusal the row stays open, so the
 * next lines correct and save that same row. DaPessoa supplies the starting data, and DoCliente
 * repeats the setup as product 0.
 */
#include "nDaPessoa.h"
#include "nDialogos.h"
#include "realtymenuDMPESSOACONTATO_U.h"

TEST_F(DaPessoa, OneAddressIsTheDefaultAndOneGetsTheLetters)
{
    TnDMClientDataSet &enderecos = Cadastro("TnMobDMPESSOAENDERECO");
    // The person is set after Append, too late for the new row to see the flags of the other
    // address. It therefore keeps both at "1" and meets the refusals below.
    const auto incluir = [&](int pessoa, int endereco) {
        enderecos.nClientDataSet.Append();
        enderecos.Campo("CODIGOPESSOAFIN") = pessoa;
        enderecos.Campo("CODIGOENDERECO") = endereco;
        return Gravar(enderecos);
    };
    EXPECT_EQ(incluir(1, 1), "");
    enderecos.nClientDataSet.Edit();
    // Letters are allowed in the number here; product 0 refuses them, as a later test shows.
    enderecos.Campo("NRENDERECO") = "12A";
    EXPECT_EQ(Gravar(enderecos), "") << "it isn't in its own way";

    EXPECT_EQ(incluir(1, 3), "PADRAO Já existe um endereço padrão cadastrado!");
    enderecos.Campo("PADRAO") = "0";
    // This refusal has cleared CORRESPODENCIA itself, which is why the next save succeeds although
    // the test never touches that field.
    EXPECT_EQ(Gravar(enderecos), "CORRESPODENCIA Já existe um endereço de correspondência cadastrado!");
    enderecos.Campo("TIPOENDERECO") = 2;
    EXPECT_EQ(Gravar(enderecos), "");
    enderecos.nClientDataSet.First();
    enderecos.nClientDataSet.Edit();
    // The second address already has kind 2, so the first can't take it as well.
    enderecos.Campo("TIPOENDERECO") = 2;
    EXPECT_EQ(Gravar(enderecos), "TIPOENDERECO Já existe um endereço de cobrança para esta pessoa.");
    // The refused edit is still open and has to go before the row can be deleted.
    enderecos.nClientDataSet.Cancel();

    enderecos.nClientDataSet.Delete(); // the default one, which gets the letters
    // The remaining address had "0" in both fields, so "11" shows that it inherited both roles.
    EXPECT_EQ(Valor("select PADRAO || CORRESPODENCIA from PESSOAENDERECO where CODIGOPESSOAFIN = 1"), Variant("11"));
    // The open dataset must show the new flag without a refresh by the test.
    EXPECT_EQ(enderecos.Campo("PADRAO").AsString(), "1");

    // Person 2 is registered abroad: address 1 lies in Brazil and is refused, address 2 is
    // accepted.
    EXPECT_EQ(incluir(2, 1), "CODIGOENDERECO O endereço deve pertencer a um estado estrangeiro");
    enderecos.Campo("CODIGOENDERECO") = 2;
    EXPECT_EQ(Gravar(enderecos), "");
}

TEST_F(DaPessoa, AContactIsWrittenInOneForm)
{
    TnDMClientDataSet &contatos = Cadastro("TnMobDMPESSOACONTATO");
    // The kind decides the treatment: telephones get brackets, a dot and a named extension, while
    // the last two texts only become lower case.
    const struct {
        int tipo;
        const char *texto, *gravado;
    } casos[] = {{2, "4733334444", "(47) 3333.4444"},
                 {0, "47 99999-4444 Ramal 25", "(47) 99999.4444 / Ramal: 25"},
                 {8, "Ana.Souza@Exemplo.com.br", "ana.souza@exemplo.com.br"},
                 {6, "Ana Souza", "ana souza"}};
    for (const auto &caso : casos) {
        contatos.nClientDataSet.Append();
        contatos.Campo("CODIGOPESSOAFIN") = 1;
        contatos.Campo("TIPOCONTATO") = caso.tipo;
        contatos.Campo("VALOR") = caso.texto;
        contatos.nClientDataSet.Post();
        EXPECT_EQ(contatos.Campo("VALOR").AsString(), caso.gravado);
        contatos.nClientDataSet.Edit();
        // Changes another field, so that the already formatted value passes through the formatting
        // a second time. "(47) 3333.4444" must come out as it went in.
        contatos.Campo("OBS") = "de novo";
        contatos.nClientDataSet.Post();
        EXPECT_EQ(contatos.Campo("VALOR").AsString(), caso.gravado) << "saving it again changes nothing";
    }
    // Of the four contacts only the one of kind 8 belongs in the list of e-mails.
    EXPECT_EQ(Cadastro("TnMobDCPessoaContatoEmail").nClientDataSet.RecordCount(), 1);
    contatos.Refresh();
    EXPECT_TRUE(contatos.nClientDataSet.IsEmpty()) << "those of everybody are shown in the consultation only";
}

TEST_F(DaPessoa, WhatIsNoContactIsRefused)
{
    using namespace realtymenuDMPESSOACONTATO_U;
    // One has too few digits, the other only an extension without a number.
    for (const char *telefone : {"1234", "ramal 25"})
        EXPECT_THROW(FormatarTelefone(telefone), Exception) << telefone;
    const struct {
        const char *email, *motivo;
    } casos[] = {{"ana@exemplo", "verifique!"}, {"ana+1@exemplo.com", "(+)."}, {"ana@b@exemplo.com", "(@)!"}, {"ana@.com", "verifique!"}};
    // The end of the message tells which check refused the address, so a refusal for the wrong
    // reason fails too.
    for (const auto &caso : casos) {
        try {
            ValidarEmail(caso.email);
            // Reached only if nothing was thrown. It marks the failure and lets the remaining
            // cases run.
            ADD_FAILURE() << caso.email;
        } catch (const Exception &erro) {
            EXPECT_TRUE(erro.Message().endsWith(QString::fromUtf8(caso.motivo))) << erro.what();
        }
    }
}

TEST_F(DaPessoa, AnAddressTakesThePostalCodeOfItsTown)
{
    // Has to exist before the row is saved, as it answers the dialogs and keeps their texts.
    TnRespostas respostas;
    TnDMClientDataSet &enderecos = Cadastro("TnMobDMENDERECO");
    enderecos.nClientDataSet.Edit();
    enderecos.Campo("CODIGOMUNICIPIO") = 20;
    enderecos.Campo("CEP") = "1";
    enderecos.nClientDataSet.Post();
    // Comparing the whole list also proves that the warning came just once.
    EXPECT_EQ(respostas.Perguntas, QStringList("O código do CEP é inválido")) << "a warning: the row is written";
    enderecos.nClientDataSet.Edit();
    // The new town replaces the postal code at once, before the row is posted.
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
    municipios.Campo("NOMEARQUIVOBLOB") = "cadastro.txt.zip";
    // Only the last extension counts, so ".txt.zip" is refused, while ".TXT" passes below whatever
    // its case.
    EXPECT_TRUE(Gravar(municipios).startsWith("NOMEARQUIVOBLOB"));
    municipios.Campo("NOMEARQUIVOBLOB") = "cadastro.TXT";
    EXPECT_EQ(Gravar(municipios), "");
    // Editing straight after the insert works only if the row has learnt the key it was given.
    municipios.nClientDataSet.Edit();
    municipios.Campo("CEPMUNIC") = "89.110-000";
    EXPECT_EQ(Gravar(municipios), "");
    // Neither code was filled in by the test, so both must have been assigned on saving.
    EXPECT_EQ(Valor("select CEPMUNIC from MUNICIPIO where CODIGOMUNICIPIO = 21 and CODIGOMUNIC is not null"), Variant("89.110-000"));

    // Gives Paraná a town with the same CODIGOMUNIC as Gaspar, so that moving Gaspar there would
    // clash if it kept its number.
    Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) "
             "select 'PR', CODIGOMUNIC, 30, 'Curitiba' from MUNICIPIO where CODIGOMUNICIPIO = 21");
    municipios.Refresh();
    // An assertion that ends the test, since the edit below would otherwise change some other
    // town.
    ASSERT_TRUE(municipios.BuscarRegistro({21}));
    municipios.nClientDataSet.Edit();
    municipios.Campo("SIGLAESTADO") = "PR";
    EXPECT_EQ(Gravar(municipios), "") << "its number there is another one";
    Executar("insert into PAIS (CODIGOPAIS, NOMEPAIS) values (2496, 'EUA')");
    Executar("insert into ESTADO (SIGLAESTADO, NOMEESTADO, CODIGOPAIS) values ('TX', 'Texas', 2496)");
    // The insert doesn't name ESTADOBRASIL, so "0" must come from the database; product 0 relies
    // on this column to tell foreign addresses.
    EXPECT_EQ(Valor("select ESTADOBRASIL from ESTADO where SIGLAESTADO = 'TX'"), Variant("0"));
}

TEST_F(DaPessoa, AnAgencysTelephoneIsWrittenInOneFormToo)
{
    Executar("insert into BANCO (CODIGOBANCO, NOMEBANCO) values (1, 'Um')");
    // Written by SQL, past the validation, to have a telephone that the form would refuse.
    Executar(
        "insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA, TELEFONE) values (1, 1, 1234, 'Centro', '33')");
    TnDMClientDataSet &agencias = Cadastro("TnMobDMAGENCIABANC");
    TField &telefone = agencias.Campo("TELEFONE");
    // Leaving the field unchanged must not complain about the old number either.
    telefone.Definicao.OnExit(telefone);
    agencias.nClientDataSet.Edit();
    agencias.Campo("DGAGENCIA") = "5";
    EXPECT_EQ(Gravar(agencias), "") << "an old number is nobody's fault";
    const struct {
        const char *digitado, *gravado;
    } casos[] = {{"4733334444", "(47) 3333.4444"}, {"08001234567", "0800.123.4567"}, {"5547999994444", "55 (47) 99999.4444"}};
    for (const auto &caso : casos) {
        // Each round first has a bad number refused and then corrects it in the same open row. The
        // three good ones are a number with its area code, an 0800 number and one with the country
        // code in front.
        agencias.nClientDataSet.Edit();
        telefone = "1234567";
        EXPECT_EQ(Gravar(agencias), "TELEFONE Número inválido, favor re-digitar.");
        telefone = caso.digitado;
        EXPECT_EQ(Gravar(agencias), "");
        EXPECT_EQ(Valor("select TELEFONE from AGENCIABANC"), Variant(caso.gravado));
    }
}

TEST_F(DaPessoa, MasksAreTriedBeforeTheyAreTaken)
{
    const struct {
        const char *cadastro, *campo;
    } casos[] = {{"TnMobDMESTADO", "MASCINSCRESTAD"}, {"TnMobDMMUNICIPIO", "MASCINSCRMUNIC"}};
    for (const auto &caso : casos) {
        TnDMClientDataSet &cadastro = Cadastro(caso.cadastro);
        TField &mascara = cadastro.Campo(caso.campo);
        const auto editar = [&] { mascara.Definicao.OnButtonClick(mascara); };
        // The answers are used up in order, one for each call of editar: cancelled, a mask without
        // any place, and a good mask with a sample of five digits for its five places.
        TnRespostas respostas{"Cancelar", "pMascara=sem lugar", "pMascara=99.999\npTeste=12345"};
        editar();
        EXPECT_EQ(cadastro.nClientDataSet.State(), dsBrowse) << "nothing changed";
        EXPECT_THROW(editar(), EnField);
        editar();
        EXPECT_EQ(mascara.AsString(), "99.999");
        // The accepted mask is only put into the row, which still waits to be saved.
        EXPECT_EQ(cadastro.nClientDataSet.State(), dsEdit);
    }
}

namespace {

/// The enterprise product, which has customers and contacts of its own.
class DoCliente : public DaPessoa {
protected:
    void SetUp() override
    {
        // Set before the inherited SetUp, because modules ask for the product when they are
        // created.
        Programa().Produto = 0;
        DaPessoa::SetUp();
    }
};

}

TEST_F(DoCliente, ThePersonsDefaultAddressMakesACustomer)
{
    TnDMClientDataSet &enderecos = Cadastro("TnMobDMPESSOAENDERECO");
    const auto incluir = [&](int endereco, const char *padrao, const char *numero) {
        enderecos.nClientDataSet.Append();
        enderecos.Campo("CODIGOPESSOAFIN") = 1;
        enderecos.Campo("CODIGOENDERECO") = endereco;
        // Keeps the rule about letters out of the way, so that only PADRAO and the number matter
        // here.
        enderecos.Campo("CORRESPODENCIA") = "0";
        enderecos.Campo("PADRAO") = padrao;
        enderecos.Campo("NRENDERECO") = numero;
        return Gravar(enderecos);
    };
    // Address 2 is foreign but not the default, so it is accepted. It makes no customer either,
    // and its empty number is stored as 0.
    EXPECT_EQ(incluir(2, "0", ""), "") << "only the default address has to be in the country";
    EXPECT_EQ(enderecos.Campo("NRENDERECO").AsString(), "0");
    EXPECT_EQ(Valor("select count(*) from PESSOA"), Variant(0));
    EXPECT_EQ(incluir(1, "1", "12A"), "NRENDERECO O número informado não pode ser convertido para inteiro.");
    // Fits into 64 bits but not into an int.
    enderecos.Campo("NRENDERECO") = "9999999999";
    EXPECT_NE(Gravar(enderecos), "") << "customers have it as a number";
    enderecos.Campo("NRENDERECO") = "120";
    EXPECT_EQ(Gravar(enderecos), "");
    // The join runs over CODIGOPESSOA, so a row comes back only if the new customer was also
    // linked to the person.
    EXPECT_EQ(
        Valor(
            "select C.NOMEPESSOA || ' ' || C.LOGRADPESSOA || ' ' || C.ENDERECOPESSOA || ' ' || C.NUMENDERPESSOA || ' ' || C.SIGLAESTADO || C.CODIGOMUNIC "
            "from PESSOAFINANCEIRO P join PESSOA C on C.CODIGOPESSOA = P.CODIGOPESSOA"),
        Variant("Ana Souza Rua Sete de Setembro 120 SC1"));
    // Removes the default address. The one left is foreign and can't take over, so the next
    // default isn't refused as a second one.
    enderecos.nClientDataSet.Delete();
    EXPECT_EQ(incluir(1, "1", "121"), "");
    // Another default address is inserted, yet the count stays at 1 because the link to the
    // customer is still there.
    EXPECT_EQ(Valor("select count(*) from PESSOA"), Variant(1)) << "she is one already";
}

TEST_F(DoCliente, TheOpenFormShowsItsCustomerAtOnce)
{
    AbrirPacote("realtyparties");
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    pessoas.CriarForm();
    pessoas.nClientDataSet.First();
    TnDMClientDataSet &enderecos = *pessoas.GetDetalhes(0);
    // No person is set here: the row gets it from the master.
    enderecos.nClientDataSet.Append();
    enderecos.Campo("CODIGOENDERECO") = 1;
    enderecos.nClientDataSet.Post();
    EXPECT_EQ(pessoas.Campo("NOME").AsString(), "Ana Souza");
    // The customer is made while the address is saved, so the open person must be read again to
    // show its code.
    EXPECT_EQ(pessoas.Campo("CODIGOPESSOA").AsInteger(), 1);
    // That reading must not lose the address the user is on.
    EXPECT_EQ(enderecos.Campo("CODIGOENDERECO").AsInteger(), 1);
    // The modules have to go before the package is closed.
    DestruirTodosDM();
    FecharPacote("realtyparties");
}

TEST_F(DoCliente, ANewEmailIsOfferedToTheClientsContact)
{
    Executar("insert into CLIENTE (CODIGOCLIENTE) values (1)");
    Executar("insert into CONTATO (CODIGOCONTATO, CODIGOCLIENTE, NOMECONTATO, EMAIL) values (7, 1, 'Ana', 'velho@exemplo.com')");
    TnDMClientDataSet &contatos = Cadastro("TnMobDMPESSOACONTATO");
    // Returns the questions asked and the e-mails stored afterwards as one text, so a single
    // comparison covers both.
    const auto incluir = [&](const char *email, std::initializer_list<QString> botoes) {
        TnRespostas respostas(botoes);
        contatos.nClientDataSet.Append();
        contatos.Campo("CODIGOPESSOAFIN") = 1;
        contatos.Campo("TIPOCONTATO") = 7;
        contatos.Campo("VALOR") = email;
        contatos.nClientDataSet.Post();
        return respostas.Perguntas.join('|') + " -> " + Valor("select list(EMAIL) from CONTATO").AsString();
    };
    const QString pergunta = "Deseja atualizar o e-mail no cadastro de Contatos?";
    // Differs from the stored address only in case, so nothing is asked.
    EXPECT_EQ(incluir("Velho@exemplo.com", {}), " -> velho@exemplo.com");
    // After a refusal the contact keeps its old address, and the same e-mail is offered again in
    // the next line.
    EXPECT_EQ(incluir("novo@exemplo.com", {"Não"}), pergunta + " -> velho@exemplo.com");
    EXPECT_EQ(incluir("novo@exemplo.com", {"Sim"}), pergunta + " -> novo@exemplo.com");
    // With a second contact it is no longer clear whose address to change, so even a yes only
    // leads to a notice. The new contact has no e-mail and therefore doesn't show in the list.
    Executar("insert into CONTATO (CODIGOCONTATO, CODIGOCLIENTE, NOMECONTATO) values (8, 1, 'Rui')");
    EXPECT_EQ(incluir("outro@exemplo.com", {"Sim"}),
              pergunta + "|Email do Contato não atualizado pois o cliente está vinculado com vários contatos: 7, 8 -> novo@exemplo.com");
}

TEST_F(DaPessoa, TheListOfEmailsLeavesOutPhonesAndWhoWasWrittenOff)
{
    // Gives both persons one contact of each kind from 0 to 10, with values such as "1/7" that
    // name person and kind.
    for (const int pessoa : {1, 2})
        for (int tipo = 0; tipo <= 10; ++tipo)
            Executar("insert into PESSOACONTATO (CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR) values (?, ?, ?, ?)",
                     {pessoa, tipo + 1, tipo, QString("%1/%2").arg(pessoa).arg(tipo)});
    // Only the date is set, so it alone must be enough to leave person 2 out.
    Executar("update PESSOAFINANCEIRO set DATABAIXA = current_date where CODIGOPESSOAFIN = 2");
    TnClientDataSet &lista = Cadastro("TnMobDCPessoaContatoEmail").nClientDataSet;
    QStringList emails;
    lista.ForEach([&] { emails << lista["EMAIL"].AsString(); });
    // Kinds 7, 8 and 9 remain of the 22 rows, all of them of person 1.
    EXPECT_EQ(emails.join(' '), "1/7 1/8 1/9");
}
