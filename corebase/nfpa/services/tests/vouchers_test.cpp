/*
 * Tests the order of transport vouchers that is written to a text file, one line per card with the
 * days, the value per day and the name. SetUp fills March 2024 for Rui and Ana; each test sets the
 * filters on pedido, runs ExecutarArquivo and reads the file back. The file name depends on the
 * companies chosen, so Arquivo reads the order of the current ones.
 */
#include "DadosBeneficioValeTransp.h"
#include "nFolhaDeTeste.h"
#include "nUtilArquivo.h"

namespace {

class Vouchers : public FolhaDeTeste {
protected:
    void SetUp() override
    {
        FolhaDeTeste::SetUp();
        Executar("update EMPRESA set NOMEEMPRESA = 'Aurora S/A'");
        CriarContrato(1, "Rui"), CriarContrato(2, "Ana");
        Executar("update FUNCCONTRATO set NUMEROCARTAOVT = '55.0-' || CODIGOFUNCCONTR");
        Incluir("ESCALAVTDET", {"1, 10", "2, 10", "3, 20"});
        Incluir("FUNCESCALAVALETRANSP", {"1, 1, 1", "1, 1, 2", "1, 2, 1"});
        Incluir("QTDEVTRANSP", {"1, 1, '2024-03-01', 1, 15", "1, 2, '2024-03-01', 1, 0"});
        // Only three of Rui's days count: he has no schedule for voucher 20, and the 25th is after
        // DataFinal. 3 × 2 × 10 is 60, less the 15 on the card is 45, so 15,00 a day.
        for (const char *uso : {"'2024-03-04', 10", "'2024-03-05', 10", "'2024-03-06', 10", "'2024-03-07', 20", "'2024-03-25', 10"})
            Incluir("QTDEVTRANSPDET", {QString("1, 1, '2024-03-01', %1, 2, 10").arg(uso)});
        for (int dia = 1; dia <= 11; ++dia)
            Executar("insert into QTDEVTRANSPDET values (1, 2, '2024-03-01', ?, 10, 1, ?)",
                     {EncodeDate(2024, 3, dia), dia == 1 ? 4.5 : 4.45});
        pedido.CodigoEmpresa = "1";
        pedido.DataInicial = Dia("01/03/2024");
        pedido.DataFinal = Dia("20/03/2024");
        pedido.Diretorio = pasta.path();
    }
    std::string Arquivo() { return LerArquivo(pedido.EnderecoArquivo()).toStdString(); }

    QTemporaryDir pasta;
    TnProcesso<DadosBeneficioValeTransp::TnDadosBeneficioValeTransp> pedido;
};

TEST_F(Vouchers, EachCardGetsWhatItLacksForADay)
{
    pedido.ExecutarArquivo();
    EXPECT_EQ(pedido.EnderecoArquivo(), pasta.filePath("AuroraSA" + FormatDateTime("yyyymmdd", Now()) + ".dat"));
    EXPECT_EQ(Arquivo(), "5502|11|4,46|Ana\r\n5501|3|15,00|Rui\r\n"); // 49.00 / 11 is 4.4545…, so 4.455

    // 60 less 100 is below zero, and the order then asks for 0,00 instead of a negative amount.
    Executar("update QTDEVTRANSP set SALDOCARTAO = 100");
    pedido.CodigoEmpresa = "1;2";
    pedido.CodigoFuncContr = "1";
    pedido.ExecutarArquivo();
    EXPECT_TRUE(pedido.GetFileNameArquivo().startsWith("12"));
    EXPECT_EQ(Arquivo(), "5501|3|0,00|Rui\r\n");
}

TEST_F(Vouchers, AnEarlierOrderStaysUnlessTheNewOneIsComplete)
{
    GravarArquivo("antigo", pedido.EnderecoArquivo());
    TnRespostas respostas{"Não", "Sim"};
    EXPECT_NE(ErroDe([&] { pedido.ExecutarArquivo(); }).find("foi cancelada"), std::string::npos);
    Executar("update FUNCCONTRATO set NUMEROCARTAOVT = '-' where CODIGOFUNCCONTR = 1");
    EXPECT_THROW(pedido.ExecutarArquivo(), EAbort);
    EXPECT_FALSE(pedido.FAvisos.IsEmpty());
    pedido.CodigoOutEmp = "7";
    EXPECT_NE(ErroDe([&] { pedido.ExecutarArquivo(); }).find("Não há vale-transporte"), std::string::npos);
    EXPECT_EQ(Arquivo(), "antigo");
    // Rui moves to 8 in 2024, so only Ana is left for 7 and his missing card number no longer
    // stops the order.
    Incluir("FUNCRATEIO", {"1, 1, '2020-01-01', 7", "1, 2, '2020-01-01', 7", "1, 1, '2024-01-01', 8"});
    pedido.ExecutarArquivo();
    EXPECT_EQ(Arquivo(), "5502|11|4,46|Ana\r\n");
}

}
