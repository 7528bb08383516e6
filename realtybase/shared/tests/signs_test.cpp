/*
 * Checks the balance of sign boards, in stock and at each property, on a given day. The fixture
 * fills a test database with one office, two properties and the movements of three signs;
 * TnBalancetePlacaImovel turns them into a TnListaPlaca, whose signs hold their properties. The
 * last test needs no database and works on the shared list directly.
 */
#include "nCadastrosDeTeste.h"
#include "nExcecoes.h"
#include "realtymenuEntidadeBalancetePlaca.h"

using namespace realtymenuEntidadeBalancetePlaca;
using namespace realtymenuEntidadePlaca;
using namespace zIriTipos;

namespace {

TDateTime Dia(int dia) { return EncodeDate(2024, 6, dia); }
constexpr int Casa = 10, Loja = 11;

/// Ten boards of sign 1; on the 30th three are at the house and one has come back, all are back from the shop.
struct Placas : BancoDeTeste {
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEscritorio(1);
        Executar("insert into TIPOLOGRADORO values (1, 'Rua')");
        Executar("insert into LOGRADORO values (1, 'São João')");
        Executar("insert into BAIRRO values (1, 'Centro')");
        CriarMunicipio(1, "Joinville", "SC", 1);
        Executar("insert into ENDERECO values (7, 1, 1, 1, 1, null, 'Fundos', null)");
        Executar("insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (1, 'Casa', 0)");
        for (const int imovel : {Casa, Loja})
            Executar(
                "insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO, OPCAO) values (1, :I, 1, 7, '12', 0, '0')",
                {imovel});
        Executar("insert into TIPOPLACA values (1, 'Vende-se')");
        // These stored balances do not agree with the movements below: sign 1 has 5 here and is
        // expected with 8 in stock, sign 2 has 5 in all and is expected with 7. The expected
        // figures follow the movements.
        for (const int placa : {1, 2, 3})
            Executar(
                "insert into PLACA (CODIGOESCRIT, CODIGOPLACA, REFERENCIA, CODIGOTIPOPLACA, ALTURA, COMPRIMENTO, SALDOATUAL, SALDOTOTAL) "
                "values (1, :P, ' ', 1, 1, 1.5, 5, iif(:P = 1, 10, 5))",
                {placa});
        // The movements go in out of date order, so their codes do not tell which came first.
        Mover(1, mvSaida, Loja, 2, 3);
        Mover(1, mvSaida, Casa, 3, 2);
        Mover(1, mvAquisicao, 0, 12, 1);
        Mover(1, mvBaixa, {}, 2, 2);
        Mover(1, mvRetorno, Loja, 2, 5);
        Mover(1, mvRetorno, Casa, 1, 4);
        Mover(1, mvExclusao, 0, 4, 5);
        // Happens after the 29th, the day the balances are asked for, and so must not count.
        Mover(1, mvSaida, Casa, 5, 30);
        Mover(2, mvAquisicao, 0, 7, 1);
        Mover(2, mvSaida, Casa, 1, 2);
        Mover(2, mvRetorno, Casa, 1, 30); // so that today all are in stock
        Mover(3, mvAquisicao, 0, 5, 1);
    }
    // Numbers a movement by the count of rows plus one, which stays unique as long as rows are
    // only added.
    static void Mover(int placa, TnTipoMovimento tipo, const Variant &imovel, int quantidade, int dia)
    {
        Executar(
            "insert into PLACAMOVIMENTO (CODIGOESCRIT, CODIGOMOVIMENTO, CODIGOPLACA, TIPOMOVIMENTO, CODIGOIMOVEL, QUANTIDADE, DATAMOVIMENTO) "
            "values (1, (select count(*) + 1 from PLACAMOVIMENTO), :P, :T, :I, :Q, :D)",
            {placa, tipo, imovel, quantidade, Dia(dia)});
    }
};

}

TEST_F(Placas, AreCountedInStockAndAtEachProperty)
{
    TnBalancetePlacaImovel balancete;
    const TnListaPlaca &lista = balancete.GerarLancamentos(1, Dia(29));
    ASSERT_EQ(lista.ListaPlacas.size(), 2u) << "all boards of the third are in stock";
    const TnPlaca &placa = *lista.GetPlaca(1);
    // 12 bought less 2 written off make 10; 3 went to the house and 1 came back, which leaves 8 in
    // stock and 2 out. The mvExclusao of 4 changes none of these.
    EXPECT_EQ(placa.SaldoAtual, 8);
    EXPECT_EQ(placa.SaldoImoveis, 2);
    EXPECT_EQ(placa.SaldoTotal, 10);
    ASSERT_EQ(placa.Imoveis.size(), 2u);
    EXPECT_EQ(placa.Imoveis[0]->DescrImovel, QString("CASA - RUA SÃO JOÃO, 12 FUNDOS - CENTRO - JOINVILLE/SC"));
    EXPECT_EQ(placa.Imoveis[0]->SaldoSaida, 3);
    EXPECT_EQ(placa.Imoveis[0]->SaldoEntrada, 1);
    // The shop took 2 and returned 2, yet stays listed with a difference of 0.
    EXPECT_EQ(placa.Imoveis[1]->SaldoSaida - placa.Imoveis[1]->SaldoEntrada, 0);
    // The reference of a single blank leaves no part of its own in the description.
    EXPECT_EQ(placa.MontarDescricaoPlaca(), " | Vende-se | 1,00 x 1,50");
    EXPECT_EQ(lista.GetPlaca(2)->SaldoTotal, 7);
    EXPECT_EQ(lista.GetPlaca(3), nullptr);
}

TEST_F(Placas, CanBeChosenBySignAndProperty)
{
    TnBalancetePlacaImovel balancete;
    // The range takes in the shop, 11, and not the house, 10. Sign 2 drops out, having been only
    // at the house, and sign 1 has 12 - 2 - 2 + 2 = 10 in stock.
    balancete.CodigoImovel = "11..20";
    const TnListaPlaca &lista = balancete.GerarLancamentos(1, Dia(29));
    ASSERT_EQ(lista.ListaPlacas.size(), 1u);
    EXPECT_EQ(lista.GetPlaca(1)->Imoveis.size(), 1u);
    EXPECT_EQ(lista.GetPlaca(1)->SaldoAtual, 10);
    balancete.CodigoImovel.clear();
    balancete.CodigoPlaca = "2;3";
    // The result need not be taken again: the reference from the first run sees the list that this
    // run refills.
    balancete.GerarLancamentos(1, Dia(29));
    ASSERT_EQ(lista.ListaPlacas.size(), 1u);
    EXPECT_TRUE(lista.GetPlaca(2));
    nDMConexao.Desconectar();
    EXPECT_THROW(balancete.GerarLancamentos(1, Dia(29)), Exception) << "no empty balance when it can't be read";
}

TEST(Signs, KnowTheirPropertiesOnce)
{
    TnPlaca &placa = *TnListaPlaca::GetInstance().ListaPlacas.emplace_back(std::make_unique<TnPlaca>());
    TnPlacaMovimento movimento;
    for (const int imovel : {Loja, Casa, Loja}) {
        movimento.CodigoImovel = imovel;
        placa.AdicionarImovel(movimento);
    }
    EXPECT_EQ(placa.Imoveis.size(), 2u);
    // Properties keep the order in which they were first added: the shop at 0, the house at 1.
    EXPECT_EQ(placa.BuscarImovel(Casa), 1);
    placa.RemoverImovel(Loja);
    // Removing a property that is already gone does nothing. The house has moved from 1 to 0, so a
    // position found earlier does not outlive a removal.
    placa.RemoverImovel(Loja);
    EXPECT_EQ(placa.BuscarImovel(Casa), 0);
    EXPECT_EQ(placa.BuscarImovel(Loja), -1);
    placa.Referencia = "A1";
    placa.DescrTipoPlaca = "Aluga-se";
    EXPECT_EQ(placa.MontarDescricaoPlaca(), " | A1 | Aluga-se | 0,00 x 0,00");
    // Ends the shared instance, and with it the sign that placa refers to; nothing may use placa
    // from here on.
    TnListaPlaca::Destruir();
    EXPECT_TRUE(TnListaPlaca::GetInstance().ListaPlacas.empty());
}
