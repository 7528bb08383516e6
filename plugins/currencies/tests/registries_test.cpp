#include "nConferencia.h"
#include "nMoedasDeTeste.h"
#include "nUtilMoeda_U.h"

using namespace testing;

namespace {

struct EachProduct : MoedasDeTeste, WithParamInterface<int> {
    void SetUp() override
    {
        MoedasDeTeste::SetUp();
        Abrir(GetParam());
    }
    const bool imobiliario = GetParam() == 2;
};
INSTANTIATE_TEST_SUITE_P(Currencies, EachProduct, Values(0, 2));

using Quotations = MoedasDeTeste;

struct Cub : MoedasDeTeste {
    void SetUp() override
    {
        MoedasDeTeste::SetUp();
        Abrir(2);
        Moeda(3, 2, 11);
        Executar("update OPCAOSISTEMA set SITEVALORCUB = 5, ATUALIZARCOTACAOCUB = '1'");
    }
    static void Buscar()
    {
        for (const auto &botao : Cadastro("TnZovDMCotacao").CriarForm().Botoes())
            if (botao->ShortCut == "F8")
                botao->Execute();
    }
};

const TDateTime Janeiro = EncodeDate(2024, 1, 1), Fevereiro = EncodeDate(2024, 2, 1);

}

TEST_P(EachProduct, DeclarationsHoldTogether)
{
    for (const auto &classe : nClassList())
        if (classe->Nome.startsWith("TnZov"))
            for (const TnFalhaDeclaracao &falha : ConferirDeclaracao(*classe))
                ADD_FAILURE() << falha.Texto.toStdString();
    TnDMClientDataSet &moedas = Cadastro("TnZovDMMoeda");
    EXPECT_EQ(moedas.Caption(), imobiliario ? "Moedas" : "Moedas / Indexadores");
    EXPECT_EQ(moedas.CriarForm().FindAction("nActAbrirImportacaoMoedas") == nullptr, imobiliario);
    EXPECT_EQ(Cadastro("TnZovDCMoeda").Campo("TIPOMOEDA").Text(), imobiliario ? "01 - Geral" : "1 - Geral");
}

TEST_P(EachProduct, OnlyTheGeneralKindRepeats)
{
    TnClientDataSet &moedas = Cadastro("TnZovDMMoeda").nClientDataSet;
    const auto nova = [&](int tipo, const Variant &bcb = {}) {
        return Gravar(moedas, {{"NOMEMOEDA", "Nova"}, {"TIPOMOEDA", tipo}, {"CODIGOBCB", bcb}});
    };
    EXPECT_EQ(nova(1), "");
    EXPECT_EQ(nova(2), "");
    EXPECT_EQ(Gravar(moedas, {{"NOMEMOEDA", "Selic"}}, TnEdicao::Atual), "");
    EXPECT_THAT(nova(2), StartsWith("TIPOMOEDA: Já existe"));
    EXPECT_EQ(nova(11).empty(), imobiliario);
    EXPECT_EQ(
        nova(1, "790"),
        "CODIGOBCB: Registro com esta chave já foi cadastrado! \nVerifique os lançamentos observando o campo chave: \nCódigo Banco Central");
    EXPECT_EQ(PegarValorCampo(prefixo + "MOEDA", "NOMEMOEDA, TIPOCOTACAO", "CODIGOMOEDA = 2"), Variant(VariantList{"Selic", 7}));
    moedas.First();
    EXPECT_THAT(ErroDe([&] { moedas.Delete(); }), HasSubstr("(Real) não pode"));
    if (imobiliario) {
        CriarEscritorio(1);
        InsertRegistro("VENDA", "CODIGOESCRIT, CODIGOVENDA", {1, 1});
        InsertRegistro("VENDAPARCELARECEBERCABGERAR", "CODIGOESCRIT, CODIGOVENDA, TIPOPARCELA, SEQPARCELA, CODIGOMOEDAREAJUSTE",
                       {1, 1, 1, 1, 2});
        InsertRegistro("OBRA", "CODIGOESCRIT, CODIGOOBRA", {1, 1});
        InsertRegistro("OBRAORCAMENTO", "CODIGOESCRIT, CODIGOOBRA, DATAORCAMENTO, CODIGOMOEDA", {1, 1, Janeiro, 1});
        ASSERT_TRUE(moedas.Locate("CODIGOMOEDA", 2));
        EXPECT_THAT(ErroDe([&] { moedas.Delete(); }), HasSubstr("reajustadas por ele"));
    } else {
        CriarEmpresa();
        InsertRegistro("OPCAOISSQN", "CODIGOEMPRESA, CODIGOESTAB, DATAISSQN, CODIGOMOEDA", {1, 1, Janeiro, 1});
    }
    ASSERT_TRUE(moedas.Locate("CODIGOMOEDA", 1));
    EXPECT_THAT(ErroDe([&] { moedas.Delete(); }), HasSubstr("que o usam"));
}

TEST_P(EachProduct, AQuotationIsDatedAtTheStartOfItsPeriod)
{
    Moeda(1, 4);
    TnClientDataSet &cotacoes = Cadastro("TnZovDMCotacao").nClientDataSet;
    const auto nova = [&](int moeda, TDateTime data, double valor = 1) {
        return Gravar(cotacoes, {{"CODIGOMOEDA", moeda}, {"DATACOTACAO", data}, {"VALORCOTACAO", valor}});
    };
    EXPECT_THAT(nova(0, Janeiro), HasSubstr("não possui cotação"));
    EXPECT_THAT(nova(9, Janeiro), HasSubstr("não está cadastrado"));
    EXPECT_THAT(nova(1, Fevereiro), AllOf(StartsWith("DATACOTACAO"), HasSubstr("01/01/2024")));
    EXPECT_EQ(nova(1, Janeiro, -1.1), "VALORCOTACAO: Valor inválido!");
    EXPECT_EQ(nova(1, Janeiro, -1), "");
    Executar("update " + prefixo + "MOEDA set TIPOCOTACAO = 2");
    EXPECT_EQ(nova(1, Fevereiro), "");
    EXPECT_EQ(Cotacoes(1), "01/01 -1; 01/02 1");
}

TEST_P(EachProduct, CashMovementsHoldTheirQuotationInTheRealEstateProduct)
{
    for (const int moeda : {1, 2}) {
        Moeda(moeda, 1);
        Executar("update or insert into FPRMOEDA (CODIGOMOEDA, NOMEMOEDA) values (:M, 'Índice')", {moeda});
    }
    Cotacao(1, Janeiro, 5);
    Cotacao(1, Fevereiro, 6);
    Caixa(1, Janeiro);
    Caixa(2, Fevereiro);
    TnClientDataSet &cotacoes = Cadastro("TnZovDMCotacao").nClientDataSet;
    EXPECT_EQ(Gravar(cotacoes, {{"VALORCOTACAOVENDA", 7}}, TnEdicao::Atual), "");
    EXPECT_EQ(Gravar(cotacoes, {{"VALORCOTACAO", 4}}, TnEdicao::Atual).empty(), !imobiliario);
    cotacoes.Last();
    cotacoes.Delete();
    ErroDe([&] { cotacoes.Delete(); });
    EXPECT_EQ(Cotacoes(1), imobiliario ? "01/01 5 7" : "");
    TnClientDataSet &moedas = Cadastro("TnZovDMMoeda").nClientDataSet;
    moedas.Last();
    EXPECT_THAT(ErroDe([&] { moedas.Delete(); }), HasSubstr(imobiliario ? "lançamentos de caixa" : "nothing was raised"));
}

TEST_F(Quotations, CachesSeeWhatTheRegistriesWrite)
{
    Abrir(0);
    Moeda(1, 1);
    const auto moeda = []() -> auto & { return nUtilMoeda_U::ControleMoeda().DadosMoeda(1); };
    EXPECT_EQ(moeda().NomeMoeda(), "Índice");
    EXPECT_EQ(moeda().GetCotacao(Janeiro).ValorCotacaoCompra(), 0);
    Gravar(Cadastro("TnZovDMCotacao").nClientDataSet, {{"CODIGOMOEDA", 1}, {"DATACOTACAO", Janeiro}, {"VALORCOTACAO", 5}});
    EXPECT_EQ(moeda().GetCotacao(Janeiro).ValorCotacaoCompra(), 5);
    TnClientDataSet &moedas = Cadastro("TnZovDMMoeda").nClientDataSet;
    moedas.Last();
    Gravar(moedas, {{"NOMEMOEDA", "Dólar"}}, TnEdicao::Atual);
    EXPECT_EQ(moeda().NomeMoeda(), "Dólar");
}

TEST_F(Quotations, TheCurrencySaysHowDateAndValueAreTyped)
{
    Abrir(0);
    const struct {
        int Tipo, Casas;
        const char *Digitada, *Rotulo, *Gravada, *Valor;
    } casos[] = {{1, 4, "050324", "Data", "05/03 1234.5", "1.234,5000"},
                 {2, 2, "0324", "Mês/Ano", "01/03 1234.5", "1.234,50"},
                 {7, 3, "2024", "Ano", "01/01 1234.5", "1.234,500"}};
    TnDMClientDataSet &cotacoes = Cadastro("TnZovDMCotacao");
    form = Mostrar<TnFrmVisual>(cotacoes);
    for (const auto &caso : casos) {
        Moeda(caso.Tipo, caso.Tipo, 1, {}, caso.Casas);
        Tecla(Qt::Key_N, Qt::ControlModifier);
        Digitar(QByteArray::number(caso.Tipo));
        EXPECT_EQ(cotacoes.Campo("DATACOTACAO").Caption(), caso.Rotulo);
        Digitar(caso.Digitada);
        Digitar("1234,5");
        ASSERT_TRUE(cotacoes.Form()->Gravar());
        EXPECT_EQ(Cotacoes(caso.Tipo), caso.Gravada);
        EXPECT_EQ(cotacoes.Campo("VALORCOTACAO").Text(false), caso.Valor);
        EXPECT_EQ(cotacoes.Campo("VALORCOTACAO").Text(), caso.Valor);
    }
    EXPECT_EQ(cotacoes.Campo("DATACOTACAO").Text(false), "2024");
}

TEST_F(Quotations, APersonRegistersTheIndicesAndFetchesThemByKey)
{
    Abrir(2);
    TnActionList menu;
    CriarActions(menu, {}, {npmnMob});
    for (const char *acao : {"actTnZovDMMoeda", "actTnZovDMCotacao"})
        EXPECT_TRUE(menu.Procurar(acao) && menu.Procurar(acao)->CriarMenu) << acao;

    form = Mostrar<TnFrmVisual>(ExigirDM("TnZovDMMoeda"));
    for (const auto &[nome, tipo] : {std::pair{"Selic", "02"}, {"CUB", "11"}}) {
        Tecla(Qt::Key_N, Qt::ControlModifier);
        Digitar(nome);
        Digitar("M");
        Digitar(tipo);
        ASSERT_TRUE(form->Formulario().Gravar());
        QTest::qWait(QApplication::keyboardInputInterval() + 50); // or the lists take the next letters for the same word
    }
    form.reset();
    Executar("update OPCAOSISTEMA set SITEVALORCUB = 5");

    TnDMClientDataSet &cotacoes = Cadastro("TnZovDMCotacao");
    form = Mostrar<TnFrmVisual>(cotacoes);
    site.Respostas = {{200, R"([{"data":"01/01/2024","valor":"0.97"},{"data":"01/02/2024","valor":"0.80"}])"}};
    for (int vez = 0; vez < 2; ++vez) {
        Tecla(Qt::Key_F6);
        EXPECT_EQ(cotacoes.nClientDataSet.RecordCount(), 2);
    }
    PaginaCub({"2.752,67"});
    Tecla(Qt::Key_F8);
    EXPECT_THAT(respostas.Perguntas, AllOf(SizeIs(3), Each("Atualização realizada com sucesso!")));
    EXPECT_EQ(cotacoes.nClientDataSet.RecordCount(), 3);
    EXPECT_EQ(Cotacoes(1) + " | " + Cotacoes(2), "01/01 0.97; 01/02 0.8 | 01/01 2752.67");
    EXPECT_FALSE(PegarTemRegistro("COTACAO"));
}

TEST_F(Cub, StoredMonthsAreReplacedOnlyWhereTheOptionSaysSo)
{
    TnDMClientDataSet &cotacoes = Cadastro("TnZovDMCotacao");
    Cotacao(3, Janeiro, 1234.564, 9); // by another station, after the registry was opened
    Cotacao(3, Fevereiro, 1300);
    PaginaCub({"1.234,56", "1.301,00", "1.400,00"});
    Executar("update OPCAOSISTEMA set ATUALIZARCOTACAOCUB = '0'");
    Buscar();
    EXPECT_EQ(Dito(), "Atualização realizada com sucesso!");
    EXPECT_EQ(Cotacoes(3), "01/01 1234.564 9; 01/02 1300; 01/03 1400");

    Executar("update OPCAOSISTEMA set ATUALIZARCOTACAOCUB = '1'");
    cotacoes.nClientDataSet.SetRecNo(2);
    Buscar();
    EXPECT_THAT(Dito(),
                HasSubstr("divergências:\nData           Valor da Base   Valor Importado\n"
                          "01/02/2024           1.300,00                 1.301,00\n\nOs valores"));
    EXPECT_EQ(Cotacoes(3), "01/01 1234.56 9; 01/02 1301; 01/03 1400");
    EXPECT_EQ(cotacoes.nClientDataSet.RecNo(), 2);
    Buscar();
    EXPECT_EQ(Dito(), "Atualização realizada com sucesso!");
    PaginaCub({});
    Buscar();
    EXPECT_EQ(Dito(), "Não foram identificados valores para atualizar.");
}

TEST_F(Cub, ARefusedMonthLeavesAllAsTheyWere)
{
    Cotacao(3, Fevereiro, 1300);
    Caixa(3, Fevereiro);
    PaginaCub({"1.200,00", "1.301,00"});
    EXPECT_THAT(ErroDe(Buscar), HasSubstr("lançamentos de caixa"));
    EXPECT_EQ(Cotacoes(3), "01/02 1300");

    nDMConexao.EsquecerComandos();
    Executar("create unique index IXTESTE on FPRCOTACAO (VALORCOTACAO)");
    PaginaCub({"1.200,00", "1.300,00", "1.200,00"});
    EXPECT_THAT(ErroDe(Buscar), StartsWith("Não foi possível atualizar/Inserir os lançamentos: "));
    TnClientDataSet &cotacoes = Cadastro("TnZovDMCotacao").nClientDataSet;
    EXPECT_EQ(cotacoes.RecordCount(), 1);
    EXPECT_EQ(Gravar(cotacoes, {{"VALORCOTACAOVENDA", 7}}, TnEdicao::Atual), "");
    EXPECT_EQ(Cotacoes(3), "01/02 1300 7") << "the registry writes each post again";
}

TEST_F(Cub, NothingIsFetchedWithoutIndexAndSource)
{
    for (const Variant &fonte : VariantList{{}, 3, 261}) {
        Executar("update OPCAOSISTEMA set SITEVALORCUB = :FONTE", {fonte});
        EXPECT_THAT(ErroDe(Buscar), StartsWith("Você deve informar um site"));
    }
    Executar("update FPRMOEDA set TIPOCOTACAO = 1");
    EXPECT_THAT(ErroDe(Buscar), HasSubstr("'11 - CUB' com cotação Mensal"));
    EXPECT_THAT(site.Pedidos, IsEmpty());
}
