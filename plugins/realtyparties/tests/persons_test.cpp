/*
 * Exercises persons and what hangs on them (addresses, bank accounts, documents, offices), mostly
 * in the real-estate product and at the end in the enterprise one. Rows are typed through the
 * registries, and the outcome is read from the database by SQL, often joined into one text so that
 * a single comparison covers several columns. A refused Post leaves its row pending, and several
 * tests go on correcting that same row. Outside services are played by a local server or by a
 * scripted page, and tests that open further plug-ins or register classes destroy all modules
 * before giving these back.
 */
#include "nCadastrosDeTeste.h"
#include "nDMPowerParam.h"
#include "nDMPowerParamWebChrome.h"
#include "nDialogos.h"
#include "nFprEntidadeObserver.h"
#include "nPessoas.h"
#include "nServidorDeTeste.h"

TEST_F(Pessoas, ANumberIsKeptWithItsSignsAndStandsForOnePerson)
{
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    TnClientDataSet &dados = pessoas.nClientDataSet;
    Incluir(pessoas, {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
    // The number with its signs, then "0" for not written off and "0" for the sequence, all in one
    // text.
    EXPECT_EQ(Valor("select INSCFEDERAL || BAIXADO || SEQUENCIA from PESSOAFINANCEIRO where CODIGOPESSOAFIN = 1"),
              Variant("529.982.247-2500"));
    EXPECT_FALSE(pessoas.Campo("DTCADASTRO").IsNull());

    EXPECT_TRUE(Recusa([&] {
                    Incluir(pessoas, {{"NOME", "Ana de novo"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "529.982.247-25"}});
                }).startsWith("INSCFEDERAL Já existe"));
    // The refused row is still being inserted; this and the next steps change its number and try
    // again.
    pessoas.Campo("INSCFEDERAL").SetText("52998224724");
    EXPECT_TRUE(Recusa([&] { dados.Post(); }).startsWith("INSCFEDERAL Inscrição Federal inválida."));
    pessoas.Campo("INSCFEDERAL") = "1234567890"; // a number of another person, had it a zero before it
    EXPECT_TRUE(Recusa([&] { dados.Post(); }).endsWith("1234567890"));
    // Digits alone get the signs of a CNPJ. The second number has letters, which are accepted in
    // small type and stored as capitals.
    for (const auto &[digitado, escrito] :
         {std::pair("11222333000181", "11.222.333/0001-81"), std::pair("12abc34501de35", "12.ABC.345/01DE-35")}) {
        dados.Edit();
        pessoas.Campo("TIPOINSCFEDERAL").SetText("CNPJ");
        pessoas.Campo("INSCFEDERAL").SetText(digitado);
        dados.Post();
        EXPECT_EQ(pessoas.Campo("INSCFEDERAL").AsString(), escrito);
    }

    dados.First();
    dados.Edit();
    pessoas.Campo("APELIDO") = "Aninha";
    dados.Post(); // her own number is no repetition

    dados.Append();
    // Assigned while no kind is chosen yet. The number fits a CPF and stays when that is picked,
    // but it doesn't fit a CNPJ, so the change of kind clears it.
    pessoas.Campo("INSCFEDERAL") = "529.982.247-25"; // before its kind
    for (const auto &[tipo, fica] : {std::pair("CPF", true), {"CNPJ", false}}) {
        TField &campo = pessoas.Campo("TIPOINSCFEDERAL");
        campo.SetText(tipo);
        // Setting the text doesn't stand for the user's change here, so the handler is called as
        // the form would.
        campo.Definicao.OnChange(campo);
        EXPECT_EQ(!pessoas.Campo("INSCFEDERAL").IsNull(), fica) << tipo;
    }
    dados.Cancel();
    dados.First();
    dados.Edit();
    pessoas.Campo("TIPOINSCFEDERAL").Clear();
    EXPECT_EQ(Recusa([&] { dados.Post(); }), "TIPOINSCFEDERAL Não foi escolhido nem um Tipo de Inscrição Federal.");
}

TEST_F(Pessoas, AForeignerHasAnyNumberAndNoBrazilianAddress)
{
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    Incluir(pessoas, {{"NOME", "John Smith"}, {"TIPOINSCFEDERAL", "Outros (exterior)"}, {"INSCFEDERAL", "AB-12345"}});
    Incluir(pessoas, {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
    // The address refers to municipality, district, street and kind of street, so these rows come
    // before it.
    CriarMunicipio(10, "Blumenau", "SC", 1);
    Executar("insert into BAIRRO values (1, 'Velha')");
    Executar("insert into LOGRADORO values (1, 'Sete de Setembro')");
    Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
    Executar("insert into ENDERECO values (1, 10, 1, 1, 1, null, null, null)");
    // Ana was typed second and has code 2; the address is hers, and John stays without one.
    Executar("insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO) values (2, 1, 1)");
    pessoas.nClientDataSet.Edit();
    // Kind 4 would make Ana a foreigner, which her Brazilian address forbids. The refusal names
    // the number's field, not that of the kind.
    pessoas.Campo("TIPOINSCFEDERAL") = 4;
    EXPECT_EQ(
        Recusa([&] { pessoas.nClientDataSet.Post(); }),
        "INSCFEDERAL Não é possível selecionar este tipo da inscrição federal pois a pessoa possui endereços  brasileiros cadastrados.");
    pessoas.nClientDataSet.Cancel();

    TnDMClientDataSet &lista = Cadastro("TnMobDCPESSOA");
    EXPECT_TRUE(lista.nClientDataSet.Locate("NOME", "Ana Souza"));
    // The list takes town and state from the address of the person.
    EXPECT_EQ(lista.Campo("NOMEMUNIC").AsString() + lista.Campo("SIGLAESTADO").AsString(), "BlumenauSC");
}

TEST_F(Pessoas, ImportedNumbersGetTheirFormAndAreChecked)
{
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    // While importing, numbers arrive as bare values and not as typed text, so the registry has to
    // add the signs itself when the row is posted.
    pessoas.SetImportacao(true);
    const auto importar = [&](int tipo, const char *numero) {
        pessoas.nClientDataSet.Append();
        pessoas.Campo("NOME") = "Ana";
        pessoas.Campo("TIPOINSCFEDERAL") = tipo;
        pessoas.Campo("INSCFEDERAL") = numero;
        pessoas.nClientDataSet.Post();
        return pessoas.Campo("INSCFEDERAL").AsString();
    };
    EXPECT_EQ(importar(1, "52998224725"), "529.982.247-25");
    EXPECT_EQ(importar(2, "11222333000181"), "11.222.333/0001-81");
    // An import is refused with a text of its own, unlike the "Inscrição Federal inválida." of a
    // typed row.
    EXPECT_TRUE(Recusa([&] { importar(1, "52998224724"); }).startsWith("INSCFEDERAL CPF inválido"));
}

TEST_F(Pessoas, SupportKeepsNamesEnciphered)
{
    // The mode is set before the registry is fetched, so the row is stored under it.
    Programa().Modulo = npmnVKD;
    Incluir(Cadastro("TnMobDMPESSOA"), {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
    EXPECT_FALSE(Valor("select NOME from PESSOAFINANCEIRO").AsString().contains("Ana"));
    // The list deciphers what the column holds, so the user still reads the plain name.
    EXPECT_EQ(Cadastro("TnMobDCPESSOA").Campo("NOME").AsString(), "Ana Souza");
}

namespace {

/// Stands for the process that writes a person off and takes it back.
struct TnBaixa : TnDMPowerParam {
    void Executar() override
    {
        TnDMPowerParam::Executar();
        // pBaixado carries the state before the change, so the opposite is written: "1" for an
        // active person and "0" for one written off. It goes straight to the database, and the
        // registry has to read the person again to show it.
        nDMConexao.ExecutarSQLDireto("update PESSOAFINANCEIRO set BAIXADO = :SIM where CODIGOPESSOAFIN = :PESSOA",
                                     {Param("pBaixado").AsBoolean() ? "0" : "1", Param("pCodigoPessoafin").AsInteger()});
    }
};

}

TEST_F(Pessoas, AnOfficeKeepsItsPerson)
{
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    Incluir(pessoas, {{"NOME", "Aurora"}, {"TIPOINSCFEDERAL", "CNPJ"}, {"INSCFEDERAL", "11222333000181"}});
    // The office has the code of its person, and as long as it exists the person can't be deleted.
    CriarEscritorio(1);
    EXPECT_THROW(pessoas.nClientDataSet.Delete(), Exception);
    Executar("delete from ESCRITORIO");
    pessoas.nClientDataSet.Delete();
    EXPECT_EQ(Valor("select count(*) from PESSOAFINANCEIRO"), Variant(0));
}

TEST_F(Pessoas, AWrittenOffPersonCanOnlyBeTakenBack)
{
    // The process must be known under this name before the button runs it.
    nRegisterClass({"TnMobDPBaixaPessoa", TnDeclaracao::Ler("TnMobDPBaixaPessoa", "[Fields.pCodigoPessoafin]\n[Fields.pBaixado]"),
                    FabricarDM<TnBaixa>});
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    Incluir(pessoas, {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
    TnFormulario &form = pessoas.CriarForm();
    TnAcaoForm &botao = *form.Botoes().front();
    // The first answer doesn't agree, so the person stays active; each of the three "Sim" then
    // turns the state round once.
    TnRespostas respostas{"Enter", "Sim", "Sim", "Sim"};
    botao.Execute();
    EXPECT_EQ(respostas.Perguntas, QStringList("Deseja desativar o cadastro de Ana Souza?"));
    // Each round checks note, field and caption for the current state and then switches it:
    // active, written off, active. After the third switch she is written off, which is why the
    // caption expected below is "Ativar Pessoa".
    for (const bool ativa : {true, false, true}) {
        EXPECT_EQ(form.Nota("CODIGOPESSOAFIN").Texto, ativa ? "Ativa" : "Baixada");
        EXPECT_EQ(pessoas.EdEnabledField("NOME"), ativa);
        EXPECT_EQ(botao.Caption, ativa ? "Desativar Pessoa" : "Ativar Pessoa") << "it says what it does";
        botao.Execute();
    }
    pessoas.DestruirForm();
    EXPECT_EQ(pessoas.CriarForm().Botoes().front()->Caption, "Ativar Pessoa") << "the registry outlives its window";
    // The form was built a second time, and the details must not have been added to the registry
    // twice.
    EXPECT_EQ(pessoas.DetalheCount(), pessoas.Form()->Detalhes.size());
    DestruirTodosDM();
    nUnRegisterClass("TnMobDPBaixaPessoa");
}

TEST_F(Pessoas, ACompanysNamesAndAddressComeFromTheDataService)
{
    TnServidorDeTeste servidor;
    CriarINIProduto().Gravar("Enderecos", "Orvalo", servidor.Endereco());
    AbrirPacote("realtydesk");
    // The last value is the municipality's code as the service sends it in pessoa_codmunicipio;
    // the address is tied to Blumenau by it.
    Executar(
        "insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC, CODIGORAIS) values ('SC', 1, 10, 'Blumenau', 4202404)");
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    TnFormulario &form = pessoas.CriarForm();
    TnAcaoForm *botao = nullptr;
    // The button has no fixed place, so it is found by its shortcut.
    for (const auto &este : form.Botoes())
        if (este->ShortCut == "Alt+F6")
            botao = este.get();
    ASSERT_TRUE(botao);
    pessoas.nClientDataSet.Append();
    pessoas.Campo("TIPOINSCFEDERAL").SetText("CNPJ");
    EXPECT_EQ(Recusa([&] { botao->OnExecute(); }), "INSCFEDERAL Informe o CNPJ da pessoa.");
    pessoas.Campo("INSCFEDERAL").SetText("11222333000181");

    // Three responses for three clicks: a server error, a company the service doesn't know, and
    // one it does. "data" is itself JSON inside a string, hence the doubled quoting.
    servidor.Respostas = {
        {500, "caiu"},
        {200, R"({"data": "[{\"Sucesso\": false}]"})"},
        {200,
         R"({"data": "[{\"Sucesso\": true, \"Pessoa\": {\"pessoa_nome\": \"AURORA LTDA\", \"pessoa_nome_fantasia\": \"Aurora\", \"pessoa_tipologradouro\": \"RUA\", )"
         R"(\"pessoa_logradouro\": \"XV de Novembro\", \"pessoa_numero\": \"50\", \"pessoa_bairro\": \"Centro\", \"pessoa_municipio\": \"BLUMENAU - SC\", \"pessoa_codmunicipio\": \"4202404\", \"pessoa_uf\": \"SC\", )"
         R"(\"pessoa_cep\": \"89010000\"}}, {\"Sucesso\": false}]"})"}};
    EXPECT_THROW(botao->OnExecute(), Exception);
    EXPECT_THROW(botao->OnExecute(), Exception) << "the service doesn't know it";
    EXPECT_EQ(pessoas.nClientDataSet.State(), dsInsert) << "what was typed is still there";
    // Nothing is posted by the test; the button stores the person and its address itself, and the
    // query below finds both.
    botao->OnExecute();
    // The number goes out without its signs.
    EXPECT_TRUE(servidor.Pedidos.back().startsWith("GET /11222333000181 ")) << servidor.Pedidos.back().toStdString();
    EXPECT_EQ(
        Valor("select P.NOME || P.APELIDO || E.NRENDERECO || E.PADRAO || V.NOMELOGRADORO || V.CEP from PESSOAFINANCEIRO P "
              "join PESSOAENDERECO E on E.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO"),
        Variant("AURORA LTDAAurora501XV de Novembro89.010-000"));
    // Name, short name, number "50", "1" for the default address, street and postal code. The code
    // came as 89010000 and is stored with its signs.
    DestruirTodosDM();
    FecharPacote("realtydesk");
}

TEST_F(Pessoas, ThePageOfTheRevenueFillsInWhatThePersonSawThere)
{
    /// Opens the page and passes its captcha; without a text the person gives up.
    struct TnLeitor : TnRespostas {
        // What the page will say; empty while the person is to give up.
        QString Pagina;
        // Takes the place of the modal window: builds the page, starts it and hands over the text
        // as the browser would. The last part of the address is noted, so that the test can see
        // which page was asked for.
        bool ShowModal(TnDM &modulo) override
        {
            auto &pagina = dynamic_cast<TnDMPowerParamWebChrome &>(modulo);
            pagina.CriarForm();
            pagina.Executar();
            Perguntas << pagina.Navegador.Endereco().section(u'/', -1);
            if (!Pagina.isEmpty())
                pagina.Navegador.AoNotificar(Pagina);
            return true;
        }
    } leitor;
    // Closed again in the opposite order at the end.
    for (const char *pacote : {"realtydesk", "gemdesk"})
        AbrirPacote(pacote);
    // Blumenau comes second, with codes 2 and 11, so an address that just took the first
    // municipality would show up as Abelardo Luz.
    for (const char *municipio : {"Abelardo Luz", "Blumenau"})
        Executar("insert into MUNICIPIO (SIGLAESTADO, CODIGOMUNIC, CODIGOMUNICIPIO, NOMEMUNIC) "
                 "values ('SC', (select count(*) + 1 from MUNICIPIO), (select count(*) + 10 from MUNICIPIO), ?)",
                 {municipio});
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    TnAcaoForm *botao = pessoas.CriarForm().FindAction("actBuscaDadosCadastraissiteRFB");
    ASSERT_TRUE(botao);
    pessoas.nClientDataSet.Append();
    pessoas.Campo("TIPOINSCFEDERAL").SetText("CPF");
    pessoas.Campo("INSCFEDERAL").SetText("52998224725");
    // For a CPF the date of birth is required as well, and it is asked for before a page is
    // opened.
    EXPECT_EQ(Recusa([&] { botao->OnExecute(); }), "DATANASC Necessário o preenchimento da informação da Data de Nascimento.");
    pessoas.Campo("DATANASC").SetText("01/02/1980");
    pessoas.Campo("APELIDO").SetText("Aninha");
    leitor.Pagina = "Nome: ANA DA SILVA\nSituação Cadastral: REGULAR";
    botao->OnExecute();
    // The page knows no nickname for a person, so the one typed stays.
    EXPECT_EQ(pessoas.Campo("NOME").AsString() + pessoas.Campo("APELIDO").AsString(), "ANA DA SILVAAninha");
    pessoas.nClientDataSet.Cancel();

    pessoas.nClientDataSet.Append();
    pessoas.Campo("TIPOINSCFEDERAL").SetText("CNPJ");
    pessoas.Campo("INSCFEDERAL").SetText("11222333000181");
    leitor.Pagina.clear();
    // A page closed without a result ends in a silent abort and leaves the pending row to the next
    // attempt.
    EXPECT_THROW(botao->OnExecute(), EAbort);
    leitor.Pagina =
        "NOME EMPRESARIAL\nAURORA LTDA\nTÍTULO DO ESTABELECIMENTO (NOME DE FANTASIA)\n********\nLOGRADOURO\nR XV DE NOVEMBRO\nNÚMERO\n50\nCEP\n89.010-000\n"
        "BAIRRO/DISTRITO\nCENTRO\nMUNICÍPIO\nBLUMENAU\nUF\nSC";
    botao->OnExecute();
    EXPECT_EQ(
        Valor(
            "select P.NOME || P.APELIDO || E.NRENDERECO || T.DSTIPOLOGRADORO || V.NOMELOGRADORO || V.CEP || V.NOMEMUNIC from PESSOAFINANCEIRO P "
            "join PESSOAENDERECO E on E.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN join VENDERECO V on V.CODIGOENDERECO = E.CODIGOENDERECO "
            "join ENDERECO N on N.CODIGOENDERECO = E.CODIGOENDERECO join TIPOLOGRADORO T on T.CODIGOTIPOLOGRADORO = N.CODIGOTIPOLOGRADORO"),
        Variant("AURORA LTDA50RUAXV DE NOVEMBRO89.010-000Blumenau"));

    // The mail goes elsewhere, and that address is looked at when the page is asked again.
    Executar(
        "insert into PESSOAENDERECO (CODIGOPESSOAFIN, SEQ, CODIGOENDERECO, PADRAO) select CODIGOPESSOAFIN, 2, CODIGOENDERECO, '0' from PESSOAENDERECO");
    // From here the first address is the default but not the one for mail, and the second is the
    // reverse.
    Executar("update PESSOAENDERECO set CORRESPODENCIA = '0' where SEQ = 1");
    // Both rows were changed by SQL, so the detail is read again; the cursor is then put on the
    // second address, which must not make it the one that is updated.
    pessoas.GetDetalhes(0)->Refresh();
    pessoas.GetDetalhes(0)->nClientDataSet.Last();
    // The page now gives another house number, so the address that changes can be told apart.
    leitor.Pagina.replace("\n50\n", "\n60\n");
    botao->OnExecute();
    // The default address took the 60, and the mail address kept its empty number although the
    // cursor stood on it.
    EXPECT_EQ(Valor("select list(SEQ || ' ' || coalesce(NRENDERECO, '-') || ' ' || CORRESPODENCIA) from PESSOAENDERECO"),
              Variant("1 60 0,2 - 1"));
    // The first page asked for was the one for a CPF.
    EXPECT_EQ(leitor.Perguntas.value(0), "ConsultaPublica.asp");
    DestruirTodosDM();
    for (const char *pacote : {"gemdesk", "realtydesk"})
        FecharPacote(pacote);
}

TEST_F(Pessoas, TheMainWindowLearnsTheNewNameOfItsOffice)
{
    int avisos = 0;
    Selecao().ConfigurarVisual = [&] { ++avisos; };
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    Incluir(pessoas, {{"NOME", "Aurora"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
    // The person isn't the chosen office yet, so the main window has nothing to learn.
    EXPECT_EQ(avisos, 0);
    Selecao().SetParam("CodigoEscrit", pessoas.Campo("CODIGOPESSOAFIN").AsVariant());
    pessoas.nClientDataSet.Edit();
    pessoas.Campo("NOME") = "Aurora Imóveis";
    pessoas.nClientDataSet.Post();
    // The handler counts in a local variable and is removed before that goes.
    Selecao().ConfigurarVisual = nullptr;
    EXPECT_EQ(avisos, 1);
}

TEST_F(Pessoas, WhoKeepsBankAccountsHearsWhoseHaveChanged)
{
    auto &avisos = nFprEntidadeObserver::SujeitoContaBanc().ObserverControl;
    QStringList ouvidos;
    // Counts the accounts at the moment of the notice. Heard before the change was stored, the two
    // texts would read "1: 0" and "1: 1".
    avisos.Attach(this, [&](const auto &sujeito, auto) {
        ouvidos << QString("%1: %2").arg(sujeito.CodigoPessoaFin).arg(Valor("select count(*) from PESSOACONTABANC").AsInteger());
    });
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    Incluir(pessoas, {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
    TnDMClientDataSet &contas = *pessoas.CriarDetalhe("TnMobDMPESSOACONTABANC", "CODIGOPESSOAFIN");
    Incluir(contas, {{"NRCONTABANC", "1234"}});
    contas.nClientDataSet.Delete();
    // The observer writes to a local list, so it is detached before the test ends.
    avisos.Detach(this);
    EXPECT_EQ(ouvidos, QStringList({"1: 1", "1: 0"})) << "the change is in the database when they hear of it";
}

TEST_F(Pessoas, OneBankAccountIsTheOneInUse)
{
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    Incluir(pessoas, {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
    TnDMClientDataSet &contas = *pessoas.CriarDetalhe("TnMobDMPESSOACONTABANC", "CODIGOPESSOAFIN");
    Executar("insert into BANCO (CODIGOBANCO, NOMEBANCO) values (900, 'Banco da Vila')");
    Executar("insert into AGENCIABANC (CODIGOAGENCIABANC, CODIGOBANCO, NRAGENCIA, NOMEAGENCIA) values (9, 900, 1, 'Centro')");
    // The first account becomes the default by itself, and its holder is the person it belongs to.
    Incluir(contas, {{"NRCONTABANC", "1234"}, {"DGCONTABANC", "5"}, {"CODIGOAGENCIABANC", "9"}});
    EXPECT_EQ(contas.Campo("CODIGOPESSOATITULAR").AsInteger(), 1);
    // The second account would also start as the default. The refusal names the existing one and
    // takes the mark off the pending row, so the same row can be posted next.
    EXPECT_EQ(Recusa([&] { Incluir(contas, {{"NRCONTABANC", "5678"}}); }),
              "PADRAO Já existe uma conta padrão para está pessoa! É a conta 1234-5 (Banco da Vila), e os repasses vão para ela. Para "
              "que venham para esta, tire primeiro o \"Padrão\" daquela, e marque-o aqui depois.");
    contas.nClientDataSet.Post(); // it isn't the default any more
    contas.nClientDataSet.First();
    // Changing the default account itself must not count as a clash with another default.
    contas.nClientDataSet.Edit();
    contas.Campo("DSCONTABANC") = "Aluguéis";
    contas.nClientDataSet.Post();
    // Account number and default mark together: "1234" with 1 and "5678" with 0.
    EXPECT_EQ(Valor("select list(NRCONTABANC || PADRAO) from PESSOACONTABANC"), Variant("12341,56780"));

    // Opened by itself, the registry keeps the accounts of the chosen office.
    Selecao().SetParam("CodigoEscrit", 1);
    TnDMClientDataSet &daEmpresa = Cadastro("TnMobDMPESSOACONTABANC");
    daEmpresa.nClientDataSet.Append();
    EXPECT_EQ(daEmpresa.Campo("CODIGOPESSOAFIN").AsInteger(), 1);
    // Codes 1 and 2 are taken by the accounts above.
    EXPECT_EQ(daEmpresa.Campo("CODIGOCONTABANC").AsInteger(), 3);
    daEmpresa.nClientDataSet.Cancel();
}

TEST_F(Pessoas, ADocumentHasItsContent)
{
    Incluir(Cadastro("TnMobDMPESSOA"), {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
    TnDMClientDataSet &documentos = *Cadastro("TnMobDMPESSOA").CriarDetalhe("TnMobDMPESSOAFINANCEIRODOC", "CODIGOPESSOAFIN");
    // The document is refused for lack of content, and the pending row gets it below.
    EXPECT_TRUE(Recusa([&] { Incluir(documentos, {{"NOMEARQUIVOBLOB", "rg.pdf"}}); }).startsWith("FOTOGRANDE"));
    // The length is given because the content begins with a zero byte; read as a C string it would
    // be empty. It also shows that the column keeps binary data whole.
    const QByteArray conteudo("\0%PDF", 5);
    documentos.Campo("FOTOGRANDE") = conteudo;
    documentos.nClientDataSet.Post();
    // Reads the row again, so that the comparison is with the database and not with what was just
    // assigned.
    documentos.Refresh();
    EXPECT_EQ(documentos.Campo("FOTOGRANDE").AsBytes(), conteudo);
    EXPECT_EQ(Cadastro("TnMobDCPESSOAFINANCEIRODOC").Campo("NOMEARQUIVOBLOB").AsString(), "rg.pdf");
}

TEST_F(Pessoas, AnOfficeIsAPersonToo)
{
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    Incluir(pessoas, {{"NOME", "Aurora Imóveis"}, {"TIPOINSCFEDERAL", "CNPJ"}, {"INSCFEDERAL", "11222333000181"}});
    TnDMClientDataSet &empresas = Cadastro("TnMobDMEMPRESA");
    // There is no person 9 to be the office, and the code is its person's.
    EXPECT_TRUE(Recusa([&] { Incluir(empresas, {{"CODIGOESCRIT", "9"}}); }).startsWith("CODIGOESCRIT"));
    empresas.nClientDataSet.Cancel();
    Incluir(empresas, {{"CODIGOESCRIT", "1"}});
    EXPECT_EQ(Cadastro("realtymenuDCEscritorio").Campo("NOME").AsString(), "Aurora Imóveis");
    Selecao().SetParam("CodigoEscrit", 1);
    empresas.nClientDataSet.Delete();
    // The deleted office was the chosen one, so the selection must drop it.
    EXPECT_TRUE(Selecao().Param("CodigoEscrit").IsNull()) << "reports would go on naming it";
}

TEST_F(Pessoas, InTheEnterpriseProductPersonsMayShareANumber)
{
    // SetUp has already opened the plug-ins, and the class for persons is chosen on opening. The
    // product takes effect only when they are closed and opened again.
    Fechar();
    Programa().Produto = 0;
    Abrir();
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    const auto incluir = [&] { Incluir(pessoas, {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}}); };
    incluir();
    // "Não" aborts the second row but leaves it pending; posted again and answered "Sim", it is
    // stored with sequence 1 next to the first one's 0.
    TnRespostas respostas{"Não", "Sim"};
    EXPECT_THROW(incluir(), EAbort);
    pessoas.nClientDataSet.Post();
    EXPECT_EQ(Valor("select list(SEQUENCIA) from PESSOAFINANCEIRO"), Variant("0,1"));
}

TEST_F(Pessoas, InTheEnterpriseProductANewPersonIsTheClientWithItsNumber)
{
    Fechar();
    Programa().Produto = 0;
    Abrir();
    Executar("insert into PESSOA (CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL) values (77, 'Ana', '529.982.247-25')");
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    TnFormulario &form = pessoas.CriarForm();
    // Without an inserting form the client isn't looked for and the code stays 0. In the second
    // round the form inserts and the person gets client 77; "Sim" is there for the number that the
    // first round has already used.
    for (const bool nova : {false, true}) {
        form.FormInsercao = nova;
        TnRespostas respostas{"Sim"};
        Incluir(pessoas, {{"NOME", "Ana Souza"}, {"TIPOINSCFEDERAL", "CPF"}, {"INSCFEDERAL", "52998224725"}});
        EXPECT_EQ(pessoas.Campo("CODIGOPESSOA").AsInteger(), nova ? 77 : 0);
    }
}

TEST_F(Pessoas, InTheEnterpriseProductAnOfficeHasAnEstablishmentAndAConfiguration)
{
    Fechar();
    Programa().Produto = 0;
    Abrir();
    CriarEmpresa(3);
    // The fax has an area code but no number, the phone has seven digits, and the e-mail field
    // holds two addresses.
    Executar(
        "update ESTAB set BAIRROENDERESTAB = 'Centro', DDDFAX = 47, NUMEROFAX = 0, DDDFONE = 47, NUMEROFONE = 3224444, EMAIL = 'a@aurora.com.br; b@aurora.com.br'");
    TnDMClientDataSet &pessoas = Cadastro("TnMobDMPESSOA");
    pessoas.nClientDataSet.Append();
    pessoas.Campo("CODIGOEMPRESA") = 3;
    pessoas.Campo("CODIGOESTAB") = 1;
    pessoas.PegarDefinicao("CODIGOESTAB").OnExit(pessoas.Campo("CODIGOESTAB"));
    EXPECT_EQ(pessoas.Campo("NOME").AsVariant(), Valor("select NOMEEMPRESA from EMPRESA where CODIGOEMPRESA = 3"));
    pessoas.Campo("TIPOINSCFEDERAL") = 2;
    pessoas.Campo("INSCFEDERAL") = "11.222.333/0001-81";
    pessoas.nClientDataSet.Post();

    // The fax is copied with its area code only, the old seven-digit phone gets a 3 in front
    // (3224444 becomes 3322.4444), and the e-mails become a contact each.
    EXPECT_EQ(Valor("select list(TIPOCONTATO || ' ' || VALOR, ', ') from PESSOACONTATO"),
              Variant("5 (47), 3 (47) 3322.4444, 8 a@aurora.com.br, 8 b@aurora.com.br"));
    EXPECT_EQ(
        Valor(
            "select V.NOMELOGRADORO from PESSOAENDERECO P join VENDERECO V on V.CODIGOENDERECO = P.CODIGOENDERECO where P.CODIGOPESSOAFIN = 1"),
        Variant("XV de Novembro"));

    // Copied again, an existing person gets the establishment's category only.
    Executar(
        "insert into CATEGORIAEMPRESACLIENTE (CODIGOCATEGEMPRESACLIENTE, CLASSIFCATEGORIA, TIPOCATEGORIA, DESCRCATEGORIA) values (4, '1', 2, 'Ouro')");
    // The category goes into the person's client row, so that has to exist.
    Executar("insert into PESSOAFINCLIENTE (CODIGOPESSOAFIN) values (1)");
    Executar("update ESTAB set CODIGOCATEGEMPRESACLIENTE = 4");
    pessoas.nClientDataSet.Edit();
    pessoas.PegarDefinicao("CODIGOESTAB").OnExit(pessoas.Campo("CODIGOESTAB"));
    pessoas.Campo("APELIDO") = "Outro";
    pessoas.nClientDataSet.Post();
    EXPECT_EQ(Valor("select CODIGOCATEGEMPRESACLIENTE from PESSOAFINCLIENTE"), Variant(4));
    // Still the four contacts of the first copy: a repeated one must not add them again.
    EXPECT_EQ(Valor("select count(*) from PESSOACONTATO"), Variant(4));

    TnDMClientDataSet &escritorios = Cadastro("TnMobDMEMPRESA");
    EXPECT_EQ(escritorios.Caption(), "Escritórios");
    Incluir(escritorios, {{"CODIGOESCRIT", "1"}});
    // The office inherits company and establishment from its person; only the code was typed.
    EXPECT_EQ(Valor("select CODIGOEMPRESA || '-' || CODIGOESTAB from ESCRITORIO"), Variant("3-1"));
    // Saving the office also made its configuration row with this preset limit, and deleting it
    // takes that row away.
    EXPECT_EQ(Valor("select LIMITEPISCONFINSCSLL from CFGESCRITORIO where CODIGOESCRIT = 1"), Variant(5000));
    escritorios.nClientDataSet.Delete();
    EXPECT_EQ(Valor("select count(*) from CFGESCRITORIO"), Variant(0));
}
