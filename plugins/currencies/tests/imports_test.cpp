/*
 * Runs the bank's three imports against a test server and checks the requests they send, the rows
 * they write and the messages they give. site.Respostas holds the answers to come and site.Pedidos
 * the requests received, while respostas plays the person who answers the questions. The fixtures
 * build on each other: Selic opens the database, Listed adds the marking and saving of rows, and
 * the last two prepare one import each with its answer.
 */
#include "nMoedasDeTeste.h"
#include "nUtilArquivo.h"
#include "nUtilCotacao_U.h"
#include <QDialog>
#include <QLockFile>

using namespace testing;

namespace {

const TDateTime Dia2 = EncodeDate(2024, 1, 2);

struct Selic : MoedasDeTeste {
    void SetUp() override
    {
        MoedasDeTeste::SetUp();
        Abrir(0);
    }
    // Executar validates as well: the first test counts on a missing index being refused through
    // this call.
    static void Importar() { ExigirDMNovo<TnDMPowerParam>("TnZovDPImportarTaxaJurosSelicSiteBCB")->Executar(); }
};

struct Listed : Selic {
    // Has to run before the other helpers, since processo is null until then.
    void Criar(const char *classe) { processo = CriarDM<TnDMPowerParamTab>(classe); }
    TnClientDataSet &Lista() const { return processo->nClientDataSet; }
    // Rows are counted from 1. The last one marked is left in edit, so the save that follows
    // starts with a row not yet posted.
    void Marcar(std::initializer_list<int> linhas) const
    {
        for (const int linha : linhas) {
            Lista().SetRecNo(linha);
            Lista().Edit();
            Lista()["SELECIONADO"] = 1;
        }
    }
    std::string Salvar() const
    {
        return ErroDe([&] { processo->GravarPeloUsuario(); });
    }
    std::string Carregar() const
    {
        return ErroDe([&] { processo->Executar(); });
    }
    TnDMPowerParamTab *processo = nullptr;
};

// The first line has eight columns and the others six, and all three must be read. The decimal
// comma counts too: 4,8910 is stored as 4.891.
const QByteArray Taxas =
    "02012024;061;A;USD;4,8910;4,8916;1,0;1,0\r\n03012024;061;A;USD;4,9206;4,9212\r\n04012024;061;A;USD;4,9182;4,9188\r\n";

struct ClosingRates : Listed {
    void SetUp() override
    {
        Listed::SetUp();
        Criar("TnZovDPImportarCotacaoSiteBCB");
        processo->Param("pDataInicial") = Dia2;
        // Dia2 + 2 is 04/01/2024, so the period covers the three lines of Taxas.
        processo->Param("pDataFinal") = Dia2 + 2;
        // Written without the zero on purpose: the lines of the answer say 061, and both must lead
        // to the same currency.
        processo->Param("pMoeda") = "61";
        site.Respostas = {{200, Taxas}};
    }
};

struct CurrencyTable : Listed {
    void SetUp() override
    {
        Listed::SetUp();
        Criar("TnZovDPImportarMoedasSiteBCB");
        // REAL does not reach the list, so these five rows give four: EURO twice, the dollar, and
        // one whose name is too long to be stored.
        Pagina({"790|REAL|BRL|1058|BRASIL", "978|EURO|EUR|230|ALEMANHA", "978|EURO|EUR|2755|FRANÇA", "220|DOLAR DOS EUA|USD|2496|EUA",
                "001|UMA MOEDA CUJO NOME NAO CABE NO CADASTRO|X|1|ILHA"});
    }
    void Pagina(const QStringList &moedas)
    {
        // Each '|' becomes the border between two cells. The upper-case TBODY with an attribute,
        // the &nbsp; and the Latin-1 bytes are things the import has to cope with.
        QString pagina = "<html><br><table><TBODY class=\"a\">\n<tr><th>Código</th></tr>\n";
        for (QString moeda : moedas)
            pagina += "<tr>\n<td> " + moeda.replace('|', "&nbsp;</td><td>") + "</td></tr>\n";
        site.Respostas = {{200, (pagina + "</TBODY></table>").toLatin1()}};
    }
};

/// The person clicks on "Cancelar" when a step shows for the second time.
struct TnImpaciente : TnFraProgresso {
    // Static because the factory is a plain function without arguments, so a test has no other way
    // to hand the step to the instance.
    static inline QString Passo;
    int vezes = 0;
    void Atualizar() override
    {
        // podeCancelar is tested before the counter, so updates that cannot be cancelled are not
        // counted. The count equals 2 just once, hence one instance cancels a single time.
        if (TextoTotal.startsWith(Passo) && podeCancelar && ++vezes == 2)
            Cancelar();
    }
    static std::unique_ptr<TnFraProgresso> Criar() { return std::make_unique<TnImpaciente>(); }
};

}

TEST_F(Selic, SixtyMonthsAreAskedForByDateAndMerged)
{
    Moeda(4, 1, 2);
    EXPECT_THAT(ErroDe(Importar), HasSubstr("'2 - Selic'")) << "that one isn't monthly";
    Moeda(5, 2, 2);
    const TDateTime janeiro = EncodeDate(2024, 1, 1);
    Cotacao(5, janeiro, 9, 8);
    const auto guardada = [&] { return nUtilCotacao_U::ControleCotacao().DadosCotacao(5, janeiro).ValorCotacaoCompra(); };
    // This reading also fills the cache. Without it, the 0.97 expected after the import would not
    // prove that the import clears the cache.
    EXPECT_EQ(guardada(), 9);
    // The first answer has a rate as text and a negative one as number. The other two are both
    // empty series: an object with an empty list, and a 404 whose body is JSON.
    site.Respostas = {{200, R"([{"data":"01/01/2024","valor":"0.97"},{"data":"01/02/2024","valor":-0.02}])"},
                      {200, R"({"LstTaxaJurosSelicItens": []})"},
                      {404, R"({"erro":{"statusCode":404,"detail":"Value(s) not found"}})"}};
    Importar();
    // Today is 20/12/2024 in the test; 59 months before December 2024 is January 2020, which makes
    // 60 months with both ends.
    EXPECT_THAT(site.Pedidos[0].toStdString(),
                StartsWith("GET /dados/serie/bcdata.sgs.4390/dados?formato=json&dataInicial=01/01/2020&dataFinal=20/12/2024 "));
    // The sale value 8 survives because the import writes the purchase value alone; February,
    // which is new, has no sale value.
    EXPECT_EQ(Cotacoes(5), "01/01 0.97 8; 01/02 -0.02");
    EXPECT_EQ(guardada(), 0.97);
    for (int vazia = 0; vazia < 2; ++vazia) {
        Importar();
        EXPECT_EQ(Dito(), "Nenhum Item foi Atualizado!");
    }
}

TEST_F(Selic, ARefusalIsNoEmptySeries)
{
    Moeda(5, 2, 2);
    // boa is left open after its comma, so that each case can add a faulty second month to a good
    // first one.
    const QByteArray recusa = R"({"erro":{"statusCode":400}})", boa = R"([{"data":"01/01/2024","valor":"0.97"},)";
    const std::pair<TnServidorDeTeste::TnResposta, const char *> casos[] = {
        {{400, recusa}, "Problema ao carregar o JSon: Problemas de conexão ao buscar taxas Selic 127"},
        {{404, "<html>"}, "Problema ao carregar o JSon: Problemas de conexão"},
        {{200, recusa}, "Problema ao carregar o JSon: "},
        {{200, "<html>"}, "Problema ao carregar o JSon: "},
        {{200, boa + R"({"data":"01/02/2024","valor":""}])"}, "Problema ao carregar o JSon: "},
        {{200, boa + R"({"valor":"1"}])"}, "Problema ao carregar o JSon: "},
        {{200, boa + R"({"data":"01/02/2024","valor":"1e15"}])"}, "Problema ao gravar os dados: "},
    };
    // The last case differs in its message: 1e15 is a finite number and passes the reading, and
    // only the writing fails.
    for (const auto &[resposta, erro] : casos) {
        site.Respostas = {resposta};
        EXPECT_THAT(ErroDe(Importar), StartsWith(erro)) << resposta.Corpo.data();
    }
    // January was good in three of the cases, so an empty table proves that a faulty month keeps
    // the others out too.
    EXPECT_EQ(Cotacoes(5), "");
}

TEST_F(ClosingRates, APersonMarksTheDaysToKeep)
{
    Moeda(1, 1, 1, "061");
    // A rate already stored for the first day, which the import must replace.
    Cotacao(1, Dia2, 1, 1);
    TnDMClientDataSet &cadastro = Cadastro("TnZovDMCotacao");
    // The list of currencies stands between two other selects, its attributes are quoted in
    // different ways, and its first option has no value. Only the two options with a value may be
    // offered.
    site.Respostas.push_front({200, R"(<select name="x"><option value="1">Outro</option></select><SELECT id=a name="ChkMoeda">
        <option>Escolha</option><option value="61" selected>DOLAR DOS EUA</option>
        <option value='177'>EURO</option></SELECT><select><option value="2">Depois</option></select>)"});
    processo->Param("pMoeda") = Variant();
    form = Mostrar<TnFrmVisual>(*processo);
    EXPECT_THAT(processo->PegarDefinicao("pMoeda").NomesValores, ElementsAre(Pair("DOLAR DOS EUA", "61"), Pair("EURO", "177")));
    Tecla(Qt::Key_F9);
    // The request names 177, but the queued answer is still Taxas. Its lines say 061, and so the
    // rates go to currency 1.
    EXPECT_THAT(site.Pedidos.back().toStdString(),
                StartsWith("GET /ptax_internet/consultaBoletim.do?method=gerarCSVFechamentoMoedaNoPeriodo&ChkMoeda=177"
                           "&DATAINI=02/01/2024&DATAFIM=04/01/2024 "));
    // Marks the first row, goes down two and marks the third, which leaves out 03/01.
    for (const Qt::Key tecla : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Down, Qt::Key_Space})
        Tecla(tecla);
    Tecla(Qt::Key_F4);
    EXPECT_THAT(respostas.Perguntas, ElementsAre("Cotações importadas com sucesso!"));
    EXPECT_EQ(Cotacoes(1), "02/01 4.891 4.8916; 04/01 4.9182 4.9188");
    // The registry was open before the import, so the count shows that saving made it read the
    // table again.
    EXPECT_EQ(cadastro.nClientDataSet.RecordCount(), 2);
    // Now all three days are marked. Two of them are already stored, and the total of 3 shows that
    // they are not duplicated.
    Tecla(Qt::Key_A, Qt::ControlModifier);
    Tecla(Qt::Key_F4);
    EXPECT_EQ(cadastro.nClientDataSet.RecordCount(), 3);
}

TEST_F(ClosingRates, AJobSavesAllThatCanBeRead)
{
    Programa().ExecutorJobs = true;
    Moeda(1, 1, 1, "62");
    EXPECT_THAT(Carregar(), StartsWith("Não existe cadastro de moeda com o código do banco central 061!\nAcesse a página"));
    // Written directly, so the registry does not pad it to 061; the import must find the currency
    // all the same.
    Executar("update MOEDA set CODIGOBCB = '61' where CODIGOMOEDA = 1");
    Cotacao(1, Dia2, 5, 6);
    // Spoils the purchase value of 02/01 and, with a point for the comma, the sale value of 04/01.
    // Only 03/01 can be stored, and the 5 and 6 of 02/01 must stay.
    site.Respostas = {{200, QByteArray(Taxas).replace("4,8910", "n/d").replace("4,9188", "4.918")}};
    processo->Executar();
    EXPECT_EQ(Lista().RecordCount(), 3);
    EXPECT_EQ(Cotacoes(1), "02/01 5 6; 03/01 4.9206 4.9212");
    EXPECT_THAT(processo->Mensagens.Texto().toStdString(),
                AllOf(HasSubstr("não foram gravadas: 02/01/2024, 04/01/2024"), HasSubstr("Cotações importadas com sucesso!")));
    // A job has nobody to answer, so what it has to say goes to Mensagens and no question is
    // asked.
    EXPECT_THAT(respostas.Perguntas, IsEmpty());
}

TEST_F(ClosingRates, AnUnknownCurrencyCanBeRegisteredOnTheWay)
{
    // Plays a person who is asked whether to register the currency: first refuses, then accepts
    // and types the wrong code, then accepts and types the right one.
    struct TnCadastra : TnRespostas {
        using TnRespostas::TnRespostas;
        QString Codigo = "62";
        bool ShowModal(TnDM &modulo) override
        {
            return Gravar(static_cast<TnDMClientDataSet &>(modulo).nClientDataSet, {{"NOMEMOEDA", "Dólar"}, {"CODIGOBCB", Codigo}}).empty();
        }
    } pessoa{"Não", "Sim", "Sim"};
    processo->Executar();
    Marcar({1});
    EXPECT_EQ(Salvar(), "Importação cancelada pelo usuário!");
    EXPECT_THAT(Salvar(), HasSubstr("não condiz"));
    pessoa.Codigo = "61";
    processo->GravarPeloUsuario();
    // The currency typed with code 62 was kept as number 1 and gets no rates; the right one became
    // number 2.
    EXPECT_EQ(Cotacoes(1) + '|' + Cotacoes(2), "|02/01 4.891 4.8916");
    Executar("update MOEDA set TIPOCOTACAO = 7 where CODIGOMOEDA = 2");
    Marcar({1});
    EXPECT_THAT(Salvar(), HasSubstr("a moeda 2 - Dólar não é")) << "a day's rate says nothing of a year";
    // The registry opened for this must not stay open afterwards.
    EXPECT_EQ(FindGlobalDataModule("TnZovDMMoeda", "nZovDMMoedaCotacao"), nullptr);
}

TEST_F(ClosingRates, WhatCannotBeLoadedIsToldAndLeavesNoFile)
{
    // In order: a page without rates, a day that does not exist, a line with too few columns, and
    // a failing server.
    const std::pair<TnServidorDeTeste::TnResposta, const char *> casos[] = {
        {{200, "<html>Não há</html>"}, "Não existe cotação para o Período/Moeda informados!"},
        {{200, "31022024;061;A;USD;1,0;1,0"}, "Erro ao recuperar informações!"},
        {{200, "02012024;061"}, "Erro ao recuperar informações!"},
        {{503, ""}, "Não foi possivel fazer o download do arquivo CSV."},
    };
    // The file name contains the user's code. Taking the process number for it, assigned within
    // this expression, keeps tests that run side by side from sharing a file.
    const QString arquivo = QString("%1CotacaoCSVMoeda61DataInicial02012024DataFinal04012024Usuario%2.csv")
                                .arg(PegarDirTemp() + CodigoModulo(PegarModuloAtual()))
                                .arg(nDMConexao.CodigoUsuario = int(QCoreApplication::applicationPid()));
    InsertRegistro("USUARIO", "CODIGOUSUARIO, NOMEUSUARIO, NOMEUSUARIOCOMPL, SENHAUSUARIO", {nDMConexao.CodigoUsuario, "ANA", "Ana", "x"});
    for (const auto &[resposta, erro] : casos) {
        site.Respostas = {resposta};
        EXPECT_THAT(Carregar(), StartsWith(erro));
        EXPECT_FALSE(QFile::exists(arquivo));
    }
    // Holds the lock as another station would while it uses the same file.
    QLockFile outro(arquivo + ".lock");
    outro.lock();
    EXPECT_THAT(Carregar(), HasSubstr("sendo usado por outra pessoa"));
    // An equal start and end is refused as well, not only a reversed period.
    processo->Param("pDataFinal") = Dia2;
    EXPECT_EQ(Carregar(), "A data inicial deve ser menor que a data final");
    // The connection is shared by the tests, so the user is put back for the next one.
    nDMConexao.CodigoUsuario = 0;
}

TEST_F(ClosingRates, ACancelledSaveWritesNothingAndHoldsOnlyOnce)
{
    Moeda(1, 1, 1, "061");
    TnImpaciente::Passo = "Gravando";
    // The factory is replaced only while the list loads, yet the cancelling happens in Salvar: the
    // progress created at loading also serves the save.
    SetFabricaProgresso(TnImpaciente::Criar);
    processo->Executar();
    SetFabricaProgresso(nullptr);
    Marcar({1, 2, 3});
    respostas.Fila = {"Sim"};
    EXPECT_EQ(Salvar(), "Erro ao gravar informações no banco de dados! \nMensagem Original: Operação Cancelada pelo usuário!");
    EXPECT_EQ(Cotacoes(1), "");
    // The marks have survived the cancelled save, so all three days are written without marking
    // them again. The counter is past 2 by now and cancels nothing.
    processo->GravarPeloUsuario();
    EXPECT_EQ(PegarQtdRegistro("COTACAO"), 3);
}

TEST_F(CurrencyTable, MarkedCurrenciesAreRegisteredOnceAndLeaveTheList)
{
    Moeda(7, 1);
    processo->Executar();
    EXPECT_THAT(site.Pedidos[0].toStdString(), StartsWith("POST /ptax_internet/consultarTabelaMoedas.do?method=consultaTabelaMoedas "));
    ASSERT_EQ(Lista().RecordCount(), 4);
    // Row 4 has the name that does not fit. Row 1 is good, but must not be stored either, so the
    // count stays as it was.
    Marcar({1, 4});
    EXPECT_THAT(Salvar(), StartsWith("Erro ao gravar informações no banco de dados! \nMensagem Original: "));
    EXPECT_EQ(PegarQtdRegistro("MOEDA"), 2);

    // Rows 1 and 2 are both EURO and give one currency. The highest code so far is 7, so EURO gets
    // 8 and the dollar 9, and only the fourth row remains listed.
    Marcar({1, 2, 3});
    processo->GravarPeloUsuario();
    EXPECT_EQ(Dito(), "Moedas importadas com sucesso!");
    const char *colunas = "CODIGOMOEDA, NOMEMOEDA, SIMBOLOMOEDA, TIPOCOTACAO, TIPOMOEDA, NUMERODECIMAL";
    EXPECT_EQ(PegarValorCampo("MOEDA", colunas, "CODIGOBCB = '978'"), Variant(VariantList{8, "EURO", "EUR", 1, 1, 4}));
    EXPECT_EQ(PegarValorCampo("MOEDA", colunas, "CODIGOBCB = '220'")[0], 9);
    EXPECT_EQ(Lista().RecordCount(), 1);

    // A table without rows is an empty list, whereas a row that lacks cells or a page without the
    // table is an error.
    Pagina({});
    processo->Executar();
    EXPECT_TRUE(Lista().IsEmpty());
    Pagina({"5|SEM O RESTO"});
    EXPECT_THAT(Carregar(), StartsWith("Erro ao recuperar as informações."));
    site.Respostas = {{200, "<html>Em manutenção</html>"}};
    EXPECT_THAT(Carregar(), StartsWith("Erro ao recuperar as informações."));
}

TEST_F(CurrencyTable, TheListIsLoadedWhenThePersonComesBackButNotAfterADialog)
{
    form = Mostrar<TnFrmVisual>(*processo);
    // Activates the other window, hides it, activates the form again and returns how many requests
    // the server has had so far.
    const auto cargas = [&](QWidget &outra) {
        for (QWidget *janela : {&outra, static_cast<QWidget *>(form.get())}) {
            janela->show();
            // No desktop hands the focus back here when a slow step has shown its progress.
            EXPECT_TRUE(QTest::qWaitFor([&] { return QApplication::activeWindow() == janela || (janela->activateWindow(), false); }));
            outra.hide();
        }
        // Gives a load that the activation may have started the time to reach the server.
        QTest::qWait(50);
        return site.Pedidos.size();
    };
    Tecla(Qt::Key_Space);
    QDialog dialogo(form.get());
    dialogo.setModal(true);
    // The one request comes from the first load; closing a modal dialog must not add another.
    EXPECT_EQ(cargas(dialogo), 1);
    Moeda(1, 1, 1, "220");
    QWidget janela;
    // Coming back from an ordinary window loads again. The dollar, registered in the meantime, has
    // left the list, and the mark made before is still there.
    EXPECT_EQ(cargas(janela), 2);
    EXPECT_EQ(Lista().RecordCount(), 3);
    EXPECT_TRUE(processo->TemAlteracao() && Lista()["SELECIONADO"].AsInteger() == 1);
    form->hide(); // behind another tab
    EXPECT_EQ(cargas(janela), 3);
}
