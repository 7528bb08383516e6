/*
 * Checks how title lists are saved, numbered, billed and removed, and how late interest and fines
 * are worked out. Most tests build a list with Documento, set ConfigBoleto, call a method of the
 * list and then read the tables back, so they judge what was stored and not only the objects in
 * memory. The configuration starts with 41 as its last number, so the first boleto gets 42. The
 * last two tests need no titles: they call the overdue calculation directly with rates or
 * quotations of their own.
 */
#include "nFprEntidadeCalculoInadimplencia.h"
#include "nTitulosDeTeste.h"
#include "nTransacao.h"
#include <thread>

using namespace nFprEntidadeTitulo;
using namespace nFprTipos;
using nFprEntidadeCalculoInadimplencia::TnCalculoInadimplencia;

namespace {

// The join uses the office as well as the code, because boleto codes may repeat between offices.
constexpr char Boletos[] = "select R.CODIGORECEBER, B.CODIGOBOLETO, B.NOSSONUMERO, B.VALORDOCUMENTO from FPRCONTARECEBER R "
                           "join BOLETO B on B.CODIGOESCRIT = R.CODIGOESCRIT and B.CODIGOBOLETO = R.CODIGOBOLETO order by 1";

// Two counters are at work. The boleto code follows the highest of the same office, so 7 leads to
// 8 and the 90 of office 2 is ignored; the bank number follows the configuration, 41 to 42, and
// its last value is stored back.
TEST_F(Titulos, BoletosFollowTheLastNumberAndTheOfficesLastCode)
{
    Executar("insert into BOLETO (CODIGOESCRIT, CODIGOBOLETO) values (1, 7)");
    Executar("insert into BOLETO (CODIGOESCRIT, CODIGOBOLETO) values (2, 90)");
    Lancar(ttReceber, 1, {100, 200, 300.5}, 7, 1, 1);
    EXPECT_EQ(Linhas(Boletos), "1 8 42 100|2 9 43 200|3 10 44 300.5");
    EXPECT_EQ(Linhas("select NOSSONUMERO from EMPRESACFGBOLETO"), "44");
    // The substring skips the bank, the currency and the check digit. Next come four digits for
    // the due date and ten for the value in cents, here 0000030050 for 300.50.
    EXPECT_EQ(Linhas("select substring(CODIGODEBARRA from 6), ESPECIEDOCUMENTO, AGENCIACODIGOCEDENTE, CODIGOPESSOAFIN, DATAVENCIMENTO "
                     "from BOLETO where CODIGOBOLETO = 10"),
              "101600000300500000001234567000000004417 DM 95/1234-5 7 10/03/2025");
}

// Although a configuration is set, asking for promissory notes yields no boleto and leaves the
// bank number at 41. Note codes follow the highest stored one, 4, while the note numbers start at
// 1.
TEST_F(Titulos, NotesTakeThePlaceOfBoletos)
{
    TnListaTitulos lista;
    Documento(lista, ttReceber, 1, {100, 200});
    lista.ConfigBoleto = 1;
    lista.GerarNotaPromissoria = true;
    Executar("insert into NOTAPROMISSORIA (CODIGOESCRIT, CODIGONOTAPROMISSORIA) values (1, 4)");
    lista.SalvarTitulos();
    EXPECT_EQ(Linhas("select R.CODIGOBOLETO, N.CODIGONOTAPROMISSORIA, N.NUMERONOTAPROMISSORIA, N.VALORPROMISSORIA from FPRCONTARECEBER R "
                     "join NOTAPROMISSORIA N on N.CODIGONOTAPROMISSORIA = R.CODIGONOTAPROMISSORIA order by 2"),
              "- 5 1 100|- 6 2 200");
    EXPECT_EQ(Linhas("select NOSSONUMERO from EMPRESACFGBOLETO"), "41");
}

TEST_F(Titulos, AFailedSaveLeavesNothing)
{
    TnListaTitulos lista;
    Documento(lista, ttReceber, 1, {100, 200});
    lista.ConfigBoleto = 1;
    // Just the second title is wrong, yet the first must end without a boleto too: a list is saved
    // whole or not at all.
    lista.ListaTitulos[1]->CodigoConta = 999;
    lista.SalvarTitulos();
    EXPECT_TRUE(lista.Mensagem.startsWith("Erro ao tentar salvar títulos. Erro: "));
    EXPECT_FALSE(lista.ListaTitulos[0]->Boleto);

    lista.ListaTitulos[1]->CodigoConta = Aluguel;
    // With the bank changed to 104 the failure comes from the boleto itself, so its message is
    // nested in the one for saving.
    Executar("insert into BANCO (CODIGOBANCO) values (104)");
    Executar("update AGENCIABANC set CODIGOBANCO = 104");
    lista.SalvarTitulos();
    EXPECT_TRUE(lista.Mensagem.startsWith("Erro ao tentar salvar títulos. Erro: Erro ao tentar gerar boleto!"));
    // The bank number is back at 41 as well, so a failed save uses up no number.
    EXPECT_EQ(Linhas("select (select count(*) from BOLETO), (select count(*) from FPRCONTARECEBER), NOSSONUMERO from EMPRESACFGBOLETO"),
              "0 0 41");
}

// Saving gives the codes 1 and 2 and the numbers 42 and 43.
TEST_F(Titulos, RecreatedBoletosKeepTheirCodes)
{
    TnListaTitulos lista;
    Documento(lista, ttReceber, 1, {100, 200});
    lista.ConfigBoleto = 1;
    lista.SalvarTitulos();
    // A title without a boleto in memory is passed over, so its stored row keeps 42 and 100. The
    // second keeps code 2 but takes the new number 44 and the value 250.
    lista.ListaTitulos[0]->Boleto.reset();
    lista.ListaTitulos[1]->Valor = 250;
    lista.RecriarBoleto();
    EXPECT_EQ(Linhas(Boletos), "1 1 42 100|2 2 44 250");

    // Configuration 0 does not exist; the failure must leave the stored boletos as they were.
    lista.ConfigBoleto = 0;
    EXPECT_EQ(Recusa([&] { lista.RecriarBoleto(); }), "Erro ao tentar gerar boleto!");
    EXPECT_EQ(Linhas(Boletos), "1 1 42 100|2 2 44 250");
}

// The second connection asks for the row that the first one holds, and may read it only after the
// commit. Without the lock it would read 41 and could hand out 42 a second time.
TEST_F(Titulos, AnotherStationWaitsForTheNumbers)
{
    TnListaTitulos lista;
    Documento(lista, ttReceber, 1, {100});
    lista.ConfigBoleto = 1;
    TnTransacao transacao;
    lista.IniciarConfiguracoesBoleto();
    TnDMConexao outra;
    outra.Conectar(nDMConexao.Config());
    // Atomic because the other thread writes it. It is declared before the thread, as the
    // connection is, so both outlive it.
    std::atomic<int64_t> lido = 0;
    std::jthread estacao([&] {
        TnTransacao dela(outra);
        lido = ExecutarSQL("select NOSSONUMERO from EMPRESACFGBOLETO with lock", {}, outra)->Fields(0).AsInteger();
    });
    // Gives the other thread time to reach the locked row before the number is changed.
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    lista.GerarBoletos(*lista.ListaTitulos[0]);
    lista.FinalizarConfiguracoesBoleto();
    // The new number has to be stored before the commit, since the commit is what lets the other
    // station read.
    lista.AtualizarNossoNumero();
    transacao.Commit();
    estacao.join();
    EXPECT_EQ(lido, 42);
}

// The table is changed directly while the same list is asked again, so the refusals prove that
// removal looks at the stored titles and not at the list's objects.
TEST_F(Titulos, OnlyUntouchedTitlesMayBeRemoved)
{
    for (const auto &[tipo, tabela, silaba] : {std::tuple{ttReceber, "RECEBER", "REC"}, {ttPagar, "PAGAR", "PAG"}}) {
        const auto mudar = [&](const char *sql) { Executar(QString(sql).arg(tabela, silaba)); };
        TnListaTitulos lista;
        Lancar(tipo, 2, {50});
        // Document 1 does not exist yet, so this reaches document 2 alone. A status on another
        // document must not hinder the removal.
        mudar("update FPRCONTA%1 set SITUACAO%2 = 3");
        Documento(lista, tipo, 1, {100, 200});
        lista.ConfigBoleto = 1;
        lista.SalvarTitulos();
        lista.RemoverTitulos();
        EXPECT_EQ(lista.Mensagem.toStdString(), "");
        // Only receivables get boletos, so the payable list has none to delete even with a
        // configuration set.
        EXPECT_EQ(lista.ListaBoletoExcluir().size(), tipo == ttReceber ? 2u : 0u);

        mudar("update FPRCONTA%1 set ORIGEM%2 = 2 where CODIGO%1 = 2");
        lista.RemoverTitulos();
        EXPECT_EQ(lista.Mensagem.toStdString(), "Não é permitido remover um título originado de uma negociação!");
        mudar("update FPRCONTA%1 set SITUACAO%2 = 2 where CODIGO%1 = 1");
        lista.RemoverTitulos();
        // The origin set above is still there, but now the message about settled titles is the one
        // given.
        EXPECT_TRUE(lista.Mensagem.endsWith("quitado ou parcialmente quitado!"));
    }
}

// At 3 per cent a month, ten days on 1000 give 1000 * 3 / 100 / 30 * 10 = 10. The fine is a flat 2
// per cent, 20, even one day late. Office 2 has no rates and gets 0.
TEST_F(Titulos, LateInterestAndFineByTheOfficesRates)
{
    Executar("insert into EMPRESACONFIGURACAO (CODIGOESCRIT, TAXAMULTAPADRAO, TAXAJUROPADRAO) values (1, 2, 3)");
    // The half day must be dropped, or a title due on the 20th would already count as overdue.
    const TnCalculoInadimplencia calculo(true, Em(20, 1) + 0.5, 0, tcJuroPadrao);
    EXPECT_EQ(calculo.CalcularJuro(Em(10, 1), 1000, 1), 10);
    EXPECT_EQ(calculo.CalcularMulta(Em(19, 1), 1000, 1), 20);
    EXPECT_EQ(calculo.CalcularMulta(Em(20, 1), 1000, 1), 0);
    EXPECT_EQ(calculo.CalcularJuro(Em(10, 1), 1000, 2), 0);
    EXPECT_EQ(TnCalculoInadimplencia(false, Em(20, 1), 0, tcMoeda).CalcularJuro(Em(10, 1), 1000, 1), 0);
}

TEST_F(Titulos, LateInterestByAnIndex)
{
    for (const int tipo : {coDiaria, coMensal, coTrimestral})
        InsertRegistro("FPRMOEDA", "CODIGOMOEDA, TIPOCOTACAO, NOMEMOEDA", {90 + tipo, tipo, "Índice"});
    // The 5s on 10 and 13 January lie just outside the daily case, which adds 0.1 and 0.2 and so
    // gives 3 on 1000.
    for (const VariantList &cotacao : std::vector<VariantList>{{91, Em(10, 1), 5},
                                                               {91, Em(11, 1), 0.1},
                                                               {91, Em(12, 1), 0.2},
                                                               {91, Em(13, 1), 5},
                                                               {92, Em(1, 1), 1},
                                                               {92, Em(1, 2), 1},
                                                               {92, Em(1, 3), 1},
                                                               {92, Em(1, 4), 2},
                                                               {94, Em(1, 1), 3},
                                                               {94, Em(1, 4), 6}})
        InsertRegistro("FPRCOTACAO", "CODIGOMOEDA, DATACOTACAO, VALORCOTACAO", cotacao);
    // For 92 from 10 January to 15 March: 21/30 of January, all of February and 15/30 of March
    // make 0.7 + 1 + 0.5 = 2.2 per cent, or 22. From 31 January to 31 March, March counts as 30
    // days and the result is 20.
    const struct {
        int Moeda;
        TDateTime Vencimento, Base;
        double Juro;
    } casos[] = {
        {91, Em(10, 1), Em(12, 1), 3},    {92, Em(10, 1), Em(15, 3), 22},   {92, Em(10, 1), Em(20, 1), 3.33}, // four decimals
        {92, Em(31, 3), Em(10, 4), 6.67}, {92, Em(31, 1), Em(31, 3), 20},   {92, Em(30, 1), Em(1, 2), 0.6},
        {92, Em(10, 4), Em(10, 6), 13.3},                                 // May and June have no quotation
        {92, Em(10, 1), Em(31, 1), 7},    {92, Em(10, 1), Em(1, 2), 7.3}, // a day later, a day more
        {94, Em(10, 1), Em(11, 3), 20},   {94, Em(10, 1), Em(15, 5), 56.7},
    };
    for (const auto &[moeda, vencimento, base, juro] : casos)
        EXPECT_EQ(TnCalculoInadimplencia(true, base, moeda, tcMoeda).CalcularJuro(vencimento, 1000, 1), juro) << moeda << " " << juro;
    EXPECT_EQ(TnCalculoInadimplencia(true, Em(1, 3), 92, tcMoeda).DescricaoCotacao().toStdString(), "Mensal");
    // Currency 77 does not exist; asking for interest raises an error instead of returning 0.
    EXPECT_THROW(TnCalculoInadimplencia(true, Em(1, 3), 77, tcMoeda).CalcularJuro(Em(1, 1), 1000, 1), Exception);
}

}
