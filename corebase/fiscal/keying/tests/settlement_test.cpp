/*
 * Checks how withheld taxes are settled as an exit's instalments are paid, and how returns are
 * gathered into a temporary table. WithheldTaxes stores two exits with their taxes, pays
 * instalments of the first, either directly or by running a list of SQL commands, and reads back
 * payment rows and situations; the second exit shows that nothing spills over. Returns checks
 * which documents are picked and that connections do not touch each other's rows.
 */
#include "nLivrosDeTeste.h"
#include "nFisServicosRetidoDuplicata_U.h"
#include "nFisUtilLctoFisTmp_U.h"

using namespace nFisServicosRetidoDuplicata_U;
using nFisUtilLctoFisTmp_U::TnFisUtilLctoFisTmp;

namespace {

class WithheldTaxes : public Livros {
protected:
    using Servico = TnFisServicosRetidoDuplicata;
    static void Saida(double valor, double irrf, const char *usaIRRF = "2", const char *usaPIS = "1")
    {
        Linha("CFGEMPRESAFIS", "USAPGTOSAIRETIDO, USAPGTOSAIRETPISCOFINSCSLL", {usaIRRF, usaPIS});
        for (const int chave : {1, 2}) {
            Documento("SAI", chave, valor);
            Filha("SAI", "RETIDO", chave, "CODIGOESTAB, DATALCTOFIS, VALORIRRF, VALORPIS, VALORISSQN", {1, Dia, irrf, 6.5, 20});
        }
    }
    // The amount includes the discount: Parcela(500, 50) receives 450 and still settles on a base
    // of 500.
    static TPagamentoDuplicataInfo Parcela(double valor, double desconto = 0)
    {
        return {1, 1, 1, 4, "01", Fim, 1, valor - desconto, desconto, valor, valor};
    }
    static QString Pagos() { return Linhas("select TIPOIMPOSTO, SEQ, BASECALCULO, VALOR from LCTOFISSAIRETIDOPAGAMENTO order by 1, 2"); }
    static QString Situacoes()
    {
        return Linhas("select SITUACAOIRRF, SITUACAOPIS, SITUACAOISSQN from LCTOFISSAIRETIDO order by CHAVELCTOFISSAI");
    }
};

TEST_F(WithheldTaxes, EachPaymentTakesItsShare)
{
    Saida(1000, 15);
    Servico::EfetuarPagamentoSaidaRetidos(Parcela(0));
    EXPECT_EQ(Pagos(), "");
    // IRRF takes 15 * 500 / 1000 = 7.5 per payment. Its situation is 1 with nothing paid, 2 in
    // part and 3 in full.
    Servico::EfetuarPagamentoSaidaRetidos(Parcela(500));
    EXPECT_EQ(Situacoes(), "2,,; ,,");
    Servico::EfetuarPagamentoSaidaRetidos(Parcela(500, 50));
    EXPECT_EQ(Pagos(), "20,1,500,7.5; 20,2,500,7.5");
    EXPECT_EQ(Situacoes(), "3,,; ,,");
    // This period ends the day before the exits, so it changes nothing; the next call brings
    // document 1 up to date, and the last one reaches document 2.
    Servico::AtualizarSituacaoReditosPeriodo(1, Inicio, Dia - 1);
    Servico::AtualizarSituacaoRetidos(Parcela(0));
    EXPECT_EQ(Situacoes(), "3,,1; ,,");
    Servico::AtualizarSituacaoReditosPeriodo(1, Inicio, Fim);
    EXPECT_EQ(Situacoes(), "3,,1; 1,,1");
}

TEST_F(WithheldTaxes, RoundingAndInterestStillSettleTheTax)
{
    // 985 is what is left of 1000 once 15 is withheld. Shares rounded one by one would be 3.05,
    // 4.57 and 7.39, a cent too much. In the second case the payments reach 1050 on a document of
    // 1000, and the tax must still stop at 15.
    struct {
        double Parcela, Bruto;
        std::vector<double> Pagamentos;
    } const casos[] = {{985, 1000, {200, 300, 485}}, {350, 350, {350, 350, 350}}};
    Saida(1000, 15);
    for (const auto &caso : casos) {
        Executar("delete from LCTOFISSAIRETIDOPAGAMENTO");
        for (const double valor : caso.Pagamentos) {
            EXPECT_NE(Situacoes(), "3,,; ,,");
            Servico::EfetuarPagamentoSaidaRetidos({1, 1, 1, 4, "01", Fim, 1, valor, 0, caso.Parcela, caso.Bruto});
        }
        EXPECT_EQ(Valor("select sum(VALOR) from LCTOFISSAIRETIDOPAGAMENTO"), 15);
        EXPECT_EQ(Situacoes(), "3,,; ,,");
        Executar("update LCTOFISSAIRETIDO set SITUACAOIRRF = null");
    }
}

TEST_F(WithheldTaxes, ACompanyThatSettlesByHandGetsNothing)
{
    Saida(1000, 15, "1");
    EXPECT_TRUE(Servico::EfetuarPagamentoSaidaRetidos(Parcela(500)));
    EXPECT_EQ(Pagos(), "");
    EXPECT_TRUE(TnFisServicosRetidoDuplicataIntegracaoFin::GerarListaComandoPagamentoSaidaRetidos({Parcela(500)}).isEmpty());
}

TEST_F(WithheldTaxes, ARefusedTaxTakesTheOthersBack)
{
    Saida(1000, 15, "2", "2");
    nDMConexao.EsquecerComandos();
    // The index allows one payment row per document, so the second tax is refused, and the first
    // one's row and situation must be undone with it.
    Executar("create unique index UMSO on LCTOFISSAIRETIDOPAGAMENTO (CHAVELCTOFISSAI)");
    EXPECT_THROW(Servico::EfetuarPagamentoSaidaRetidos(Parcela(500)), EDatabaseError);
    EXPECT_EQ(Pagos(), "");
    EXPECT_EQ(Situacoes(), ",,; ,,");
}

TEST_F(WithheldTaxes, TheLastInstalmentOfAListTakesTheRemainder)
{
    Saida(600, 10);
    // The commands are all made before the first one runs, so the list itself has to keep count of
    // sequence and remainder: five times 1.67 is 8.35, and the sixth takes 1.65.
    for (const QString &comando :
         TnFisServicosRetidoDuplicataIntegracaoFin::GerarListaComandoPagamentoSaidaRetidos(std::vector(6, Parcela(100))))
        Executar(comando);
    EXPECT_EQ(Pagos(), "20,1,100,1.67; 20,2,100,1.67; 20,3,100,1.67; 20,4,100,1.67; 20,5,100,1.67; 20,6,100,1.65");
    EXPECT_EQ(Situacoes(), "3,,; ,,");
}

TEST_F(WithheldTaxes, AListPaysIssqnOnceItIsOwedOnReceipt)
{
    Saida(1000, 15, "1");
    Linha("OPCAOISSQN", "CODIGOESTAB, DATAISSQN, APURAISSQN, CONTROLARECEBIMENTO", {1, Inicio, "1", 0});
    // Control by receipt starts the day after Fim. The payment on Fim thus yields no ISSQN, and
    // the one ten days later 20 * 500 / 1000 = 10.
    Linha("OPCAOISSQN", "CODIGOESTAB, DATAISSQN, APURAISSQN, CONTROLARECEBIMENTO", {1, Fim + 1, "1", 1});
    for (const TDateTime data : {Fim, Fim + 10}) {
        TPagamentoDuplicataInfo parcela = Parcela(500);
        parcela.DATAPAGAMENTO = data;
        for (const QString &comando : TnFisServicosRetidoDuplicataIntegracaoFin::GerarListaComandoPagamentoSaidaRetidos({parcela}))
            Executar(comando);
    }
    EXPECT_EQ(Pagos(), "23,1,500,10");
}

using Returns = Livros;

TEST_F(Returns, EachConnectionHasItsOwn)
{
    // Documents 1 to 3 qualify: 5202, 5927 with three more digits, and 5949 with CST 49. Documents
    // 4 to 7 miss one condition each: CST, CFOP, establishment and date. Having two rows must not
    // list a document twice.
    const std::tuple<int, int, const char *, TDateTime> saidas[] = {
        {5202, 1, "01", Dia}, {5927001, 1, "01", Dia}, {5949, 1, "49", Dia},       {5949, 1, "01", Dia},
        {5102, 1, "49", Dia}, {5202, 2, "01", Dia},    {5202, 1, "01", Inicio - 1}};
    int chave = 0;
    for (const auto &[cfop, estab, cst, data] : saidas) {
        Documento("SAI", ++chave, 100, data, estab);
        for (const int seq : {1, 2}) {
            PorCFOP("SAI", chave, cfop, seq, 50);
            Filha("SAI", "PISCOFINS", chave, "SEQ, CODIGOCFOP, CDSITUATRIBUTPIS, TIPODEBITO", {seq, cfop, cst, "4.3.08.06"});
        }
    }
    Linha("DUPLICATASAI", "CODIGOESTAB, CHAVEDUPLICATASAI, CHAVELCTOFISSAI", {1, 1, 7});
    Linha("DUPLICATASAIPGTO", "CODIGOESTAB, CHAVEDUPLICATASAI, NUMEROPARCELA, SEQ, DATAPGTO", {1, 1, "01", 1, Dia});
    const QString carregadas = "select CHAVELCTOFISSAI from LCTOFISTMP order by 1";

    TnFisUtilLctoFisTmp::CarregarTempDevolucao(1, " 1 ", Inicio, Fim, false);
    EmParalelo(1, 1, "delete from LCTOFISTMP where CODIGOEMPRESA = :ESTACAO and CHAVELCTOFISSAI = :VEZ");
    EXPECT_EQ(Linhas(carregadas), "1; 2; 3");
    TnFisUtilLctoFisTmp::LimparTempDevolucao();
    // With true the payment date decides: document 7 is older than the period but has a duplicate
    // paid within it.
    TnFisUtilLctoFisTmp::CarregarTempDevolucao(1, "", Inicio, Fim, true);
    EXPECT_EQ(Linhas(carregadas), "7");
    EXPECT_THROW(TnFisUtilLctoFisTmp::CarregarTempDevolucao(1, "1) or (1", Inicio, Fim, false), Exception);
}

}
