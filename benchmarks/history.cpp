// A month's rents and instalments of sales are settled in a new office, and again after ten years, beside as many others as 120 months
// have.

// Links: realtybase
// Opens: realtydict rentaldesk salesdesk
#include "medir.h"
#include "nBancoNovo.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <QCoreApplication>

namespace {

// Also the number of persons, contracts and sales, since the scripts create one of each for every
// property.
constexpr int Imoveis = 500; // rented or sold

// Person, property, contract and sale number i belong together, so the scripts can join them
// without looking anything up. The %1 is the number of properties, filled in by QString::arg;
// names with a colon are variables of the block.
constexpr char Escritorio[] = R"sql(
execute block as declare i integer = 1; begin
    insert into ESCRITORIO (CODIGOESCRIT) values (1);
    insert into EMPRESACONFIGURACAO (CODIGOESCRIT) values (1);
    insert into TPIMOVEL (CODIGOTPIMOVEL, DSTPIMOVEL, TIPOIMOVEL) values (1, 'Casa', 0);
    update or insert into TIPOLOGRADORO values (1, 'Rua'); insert into LOGRADORO values (1, 'XV de Novembro');
    insert into BAIRRO values (1, 'Centro'); insert into ENDERECO values (1, 0, 1, 1, 1, null, null, null);
    insert into FPRCONTA (CODIGOCONTA, TIPOCONTA, CLASSIFCONTA) values (1, 2, '1.1');
    insert into EVENTO (CODIGOEVENTO, INQUILINO, CODIGOCONTAINQ) values (1, 1, 1);
    while (i <= %1) do begin
        insert into PESSOAFINANCEIRO (CODIGOPESSOAFIN, NOME, TIPOINSCFEDERAL) values (:i, 'Pessoa ' || :i, 1);
        insert into PESSOAGRUPO (CODIGOPESSOAFIN, TIPOGRUPOPESSOA, CODIGOCONTA) values (:i, 14, 1);
        insert into IMOVEL (CODIGOESCRIT, CODIGOIMOVEL, CODIGOTPIMOVEL, CODIGOENDERECO, NRENDERECO, NEGOCIACAO)
            values (1, :i, 1, 1, :i, 1);
        insert into CONTRATO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN) values (1, :i, :i, :i);
        insert into VENDA (CODIGOESCRIT, CODIGOVENDA, DATAVENDA, VALORTOTALVENDA) values (1, :i, date '2015-01-01', 100000);
        insert into VENDAIMOVEL values (1, :i, :i, 100000); insert into VENDAPARCELARECEBERCAB values (1, :i, 0, :i);
        i = i + 1; end
end)sql";

/// So many months from the given one on, of the last one of which nothing is paid yet.
constexpr char Meses[] = R"sql(
execute block as declare m integer; declare i integer; declare r integer; declare d date; declare pago integer; begin
    m = %2; while (m <= %3) do begin
        d = dateadd(m month to date '2015-01-10'); pago = iif(m < %3, 1, 0);
        i = 1; while (i <= %1) do begin
            r = m * %1 + i;
            insert into RECIBO (CODIGOESCRIT, CODIGORECIBO, CODIGOIMOVEL, CODIGOCONTRATO, DTREFERENCIA, DTVENCIMENTO, VLRALUGUEL, VLRBONIFICADO, VLRMULTA)
                values (1, :r, :i, :i, :d, :d, 1000, 1000, 1000);
            insert into RECIBOEVENTO (CODIGOESCRIT, CODIGORECIBO, SEQ, CODIGOPESSOAFIN, CODIGOEVENTO, OPERACAO, VLRLANC, TIPOPESSOA)
                values (1, :r, 1, :i, 1, 1, 1000, 2);
            insert into VENDAPARCELARECEBER (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, TIPOPROCESSO, SEQPARCELA, VALOR, SITUACAO, DATAVENCIMENTO)
                values (1, :i, :m + 1, 1, 1, 1000, iif(:pago = 1, 3, 1), :d);
            if (pago = 1) then begin
                insert into TITULOS (CODIGOESCRIT, CODIGOTITULO, CODIGOPESSOAFIN, DTVENCTO, OPERACAO, SITUACAO, VLR) values (1, 10000 + :r, :i, :d, 1, 1, 1000);
                insert into RECIBOTITULOS values (1, :r, 10000 + :r, :i, :i, 2);
                insert into VENDAPARCELARECEBERBAIXA (CODIGOESCRIT, CODIGOVENDA, CODIGOPARCELA, CODIGOBAIXA, DATABAIXA, VALORBAIXA) values (1, :i, :m + 1, 1, :d, 1000); end
            i = i + 1; end
        m = m + 1; end
end)sql";

// Settles one month through the module named by classe and returns the time. With imoveis the run
// is limited to those properties and marks rows in GRAVAR; without it the column is Baixar.
double Receber(const char *classe, int mes, const char *imoveis = nullptr)
{
    const auto processo = ExigirDMNovo<TnDMPowerParamTab>(classe);
    processo->SetIgnorarLookup(true);
    // The due date that the script Meses gives to its last month: 2015-01-10 for month 0 and
    // 2025-01-10 for month 120.
    processo->Param("pData") = IncMonth(EncodeDate(2015, 1, 10), mes);
    processo->Param("pCodigoConta") = 1;
    if (imoveis)
        processo->Param("pCodigoImovel") = imoveis;
    // Times all that a user would wait for: finding the open rows, marking each and writing the
    // settlement.
    return Medir(classe, [&] {
        processo->Executar();
        TnClientDataSet &linhas = processo->nClientDataSet;
        // One reference serves all rows, as the field follows the dataset's current record.
        TField &marca = linhas[imoveis ? "GRAVAR" : "Baixar"];
        // Record numbers begin at 1. Each row is reached by its number and has an edit of its own,
        // posted before the next one is reached.
        for (int linha = 1; linha <= linhas.RecordCount(); ++linha) {
            linhas.SetRecNo(linha);
            TnEdicao edicao(linhas);
            marca = "1";
            edicao.Post();
        }
        processo->GravarPeloUsuario();
    });
}

}

int main(int quantos, char **argumentos)
{
    QCoreApplication programa(quantos, argumentos);
    return MedirNoBanco(quantos, argumentos, [&](const TnConfigBanco &config) {
        nDMConexao.Conectar(config, CriarBancoDoSistema(config));
        // Receber asks for its modules by class name, so the packages that bring them are opened
        // first.
        for (const char *pacote : {"realtydict", "rentaldesk", "salesdesk"})
            AbrirPacote(pacote);
        // The scripts write everything for office 1, which is selected here before the modules
        // run.
        Selecao().SetParam("CODIGOESCRIT", 1);
        ExecutarSQLDireto(QString(Escritorio).arg(Imoveis));
        double alugueis[2], parcelas[2];
        // Round 0 writes month 0 alone, unpaid. Round 1 goes on from month 1 to 120, of which 1 to
        // 119 are paid and 120 is open. Receipt numbers are month * 500 + property, so month 120
        // has 60001 to 60500 and none repeats an earlier one.
        for (int vez = 0; vez < 2; ++vez) {
            const int mes = vez * 120;
            Medir("the months before", [&] { ExecutarSQLDireto(QString(Meses).arg(Imoveis).arg(vez).arg(mes)); });
            nDMConexao.Conectar(config, AbrirBancoDoSistema(config)); // as every morning
            // Only 100 of the 500 properties have their rents settled, while the instalments below
            // are taken for all sales. Both rounds do the same, so their times differ only by what
            // lies in the tables.
            alugueis[vez] = Receber("TnLocDPBaixarRecibos", mes, "1..100");
            parcelas[vez] = Receber("TnVenDPReceberParcelas", mes);
        }
        // The open month is as large in both rounds. A cost that grew with the 119 paid months
        // beside it would pass the factor of 2 by far.
        Razao("rents after ten years", alugueis[1], alugueis[0], 2);
        Razao("instalments after ten years", parcelas[1], parcelas[0], 2);
    });
}
