/*
 * Runs the SQL behind the S-1200 and S-1210 events and the transaction queue on a test database.
 * The usual path is to insert payrolls, terminations or payments, list who is due an event in a
 * month, mark those as sent, and list again to see them gone. Months are given by their first day.
 * Contract n shows up with 100 + n as its CPF, so 102 is contract 2.
 */
#include "nFolhaDeTeste.h"
#include "nFpaConstSqlIdeDmDevS1210_U.h"
#include "nFpaSQLeSocialEventoS1200_U.h"
#include "nFpaSQLeSocialEventoS1210_U.h"
#include "nSQLeSocialTransacao_U.h"
#include "nUtil.h"

using namespace nFpaCodigos;
using S1200 = nFpaSQLeSocialEventoS1200_U::TSQLeSEventoS1200;
using S1210 = nFpaSQLeSocialEventoS1210_U::TSQLeSEventoS1210;
using Transacao = nSQLeSocialTransacao_U::TSQLeSocialTransacao;

namespace {

class ESocial : public FolhaDeTeste {
protected:
    /// Without a filter, ordered by the first column.
    static std::string Candidatos(const QString &modelo, const VariantList &valores = {})
    {
        // The two markers are places for extra conditions and are left empty here. The values, if
        // given, are bound as parameters.
        return Linhas(Format(modelo, {"", ""}) + " order by 1", valores);
    }
    // Ends a contract on 15 March 2024, both in the contract and in a termination row. "update or
    // insert" lets several contracts share a cause without a duplicate.
    static void Rescindir(int contrato, int causa, int tipo = trsNormal)
    {
        Executar("update or insert into CAUSADEMISSAO (CODIGOCAUSA) values (?)", {causa});
        Executar("update FUNCCONTRATO set DATADEM = '2024-03-15' where CODIGOFUNCCONTR = ?", {contrato});
        Executar("insert into RESCISAO (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPLEMENTAR, CODIGOCAUSA, TIPORESCISAO, DATARESC) "
                 "values (1, ?, 0, ?, ?, '2024-03-15')",
                 {contrato, causa, tipo});
    }
    const TDateTime marco = Dia("01/03/2024"), abril = Dia("01/04/2024");
};

TEST_F(ESocial, RemunerationIsDueForWhoWasCalculatedAndHasNoEventYet)
{
    CriarPeriodo(1, "01/03/2024"), CriarPeriodo(2, "01/03/2024", tcaDecimoIntegral), CriarPeriodo(3, "01/03/2024", tcaAdiantamento);
    CriarPeriodo(4, "01/04/2024");
    // Contracts 1 to 4 fall in the monthly payroll, 5 in the thirteenth salary, 6 in the advance
    // and 7 in April.
    for (int contrato = 0; const int periodo : {1, 1, 1, 1, 2, 3, 4})
        CriarContrato(++contrato), Calcular(periodo, contrato, 10, 100);
    Rescindir(2, 100), Rescindir(3, 2);
    Executar("update FUNCPERCALCULO set GERARESOCIAL = 0 where CODIGOFUNCCONTR = 4");
    // Contract 3 drops out through its termination with cause 2, whereas cause 100 keeps contract
    // 2 in. Contract 4 is switched off by GERARESOCIAL. The others belong to another kind of
    // payroll or another month.
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisContrato(1, marco)), "101|01/03/2024|1;102|01/03/2024|1");
    EXPECT_EQ(Linhas(Format(S1200::PrepararIniciaisContrato(1, marco), {"and FC.CODIGOFUNCCONTR = 2"})), "102|01/03/2024|1");

    // Contract 5 is in the list, but its payroll is the thirteenth salary, so a monthly mark
    // passes it by and it is still due below.
    Executar(S1200::FuncPerCalculoEnviadaEsocial(1, 1, "1;5", marco, tnipaMensal));
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisContrato(1, marco)), "102|01/03/2024|1");
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisContrato13Integral(1, marco)), "105|01/03/2024|2");
    // An empty list of contracts means no restriction; the kind of payroll alone narrows the
    // update to one row.
    EXPECT_EQ(Executar(S1200::FuncPerCalculoEnviadaEsocial(1, 1, "", marco, tnipaAnual3)), 1);
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisContrato13Integral(1, marco)), "");

    Executar("update FUNCPERCALCULO set DATAPGTOFOLHA = iif(CODIGOFUNCCONTR in (1, 4, 6), '2024-03-29', '2024-04-05')");
    // Just 101 comes back, although contract 4 (GERARESOCIAL 0) and contract 6 (an advance) are
    // paid on 29 March too.
    EXPECT_EQ(Linhas(S1200::PagamentoDentroDoMes("1..3", marco)), "1|01/03/2024|101");
    EXPECT_EQ(Linhas(S1200::PagamentoDentroDoMes("2", marco)), "");
}

TEST_F(ESocial, ACollectiveAgreementCountsInTheMonthOfItsRatification)
{
    CriarPeriodo(1, "01/01/2024", tcaComplementarDissidio), CriarPeriodo(2, "01/01/2024", tcaComplementar);
    // Both January payrolls now belong to group 1, and just payroll 1 has a ratification date, 18
    // April.
    Executar("update PERIODOCALCULO set CODIGOPERCALCULOAGRUPADOR = 1");
    Incluir("PERIODOCALCULOOUTINF (CODIGOEMPRESA, CODIGOPERCALCULO, DATAHOMOLG)", {"1, 1, '2024-04-18'"});
    // Contracts 1 and 2 are in the agreement's payroll and 3 is in the other one. Contract 2 gets
    // an ordinary termination, which keeps it out of both lists.
    for (int contrato = 0; const int periodo : {1, 1, 2})
        CriarContrato(++contrato), Calcular(periodo, contrato, 10, 100), Rescindir(contrato, 2, contrato == 2 ? trsNormal : trsDissidio);
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisContratoComRescisaoDissidio(1, abril)), "101|01/04/2024|1");
    // Contract 3's own payroll has no ratification date; it takes April from the payroll that
    // heads its group.
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisContratoComRescisaoDissidioComPeriodoAgrupador(1, abril)), "103|01/04/2024|1");
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisContratoComRescisaoDissidio(1, marco)), "");
}

TEST_F(ESocial, ThirdPartiesCountFromTheCompanysPhaseOn)
{
    // The later configuration counts. It leads to phasing 2, where event type 2 starts in March
    // 2024. Phasing 1, or the row for type 1, would already let February in.
    Incluir("ESOCIALCFG", {"1, '2018-01-01', '1', 1", "1, '2019-01-01', '2', 1"});
    Incluir("ESOCIALFASEAMENTO (TIPOAMBIENTE, CODIGOFASEAMENTO, TIPOEVENTO, DATA)",
            {"1, 1, 2, '2018-05-01'", "1, 2, 1, '2018-10-01'", "1, 2, 2, '2024-03-01'"});
    Incluir("TERCEIRO (CODIGOTERC, CPFTERC)", {"1, 'A'", "2, 'B'", "3, 'C'"});
    // A is the one expected in March. B differs by GPSORIGEM 1, and C's payment is for February,
    // before the phase starts.
    Incluir("TERCEIROPGTO (CODIGOEMPRESA, CODIGOTERC, COMPET, SEQ, GPSORIGEM, DATAPGTO)",
            {"1, 1, '2024-03-01', 1, 2, '2024-04-05'", "1, 2, '2024-03-01', 1, 1, '2024-04-05'", "1, 3, '2024-02-01', 1, 2, '2024-02-20'"});
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisTerceiro(1, marco)), "A|01/03/2024|1");
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisTerceiro(1, Dia("01/02/2024"))), "");
    EXPECT_EQ(Candidatos(S1210::PrepararIniciaisTerceiro(Dia("01/02/2024")), {1}), "");
    EXPECT_EQ(Executar(S1200::AtualizarTerceiroPgtoEnviadaEsocial(1, marco, 1, "A")), 1);
    EXPECT_EQ(Candidatos(S1200::PrepararIniciaisTerceiro(1, marco)), "");
    // The two events are marked apart, so A is still due here. This list goes by the date of
    // payment, 5 April, and not by the month of reference, March.
    EXPECT_EQ(Candidatos(S1210::PrepararIniciaisTerceiro(abril), {1}), "A|1|01/04/2024");
    EXPECT_EQ(Executar(S1210::AtualizarTerceiroPgtoEnviadaEsocial(1, 1, abril, "A")), 1);
    EXPECT_EQ(Candidatos(S1210::PrepararIniciaisTerceiro(abril), {1}), "");
}

TEST_F(ESocial, PaymentsComeFromPayrollsTerminationsAndVacations)
{
    CriarPeriodo(1, "01/03/2024");
    for (int contrato = 1; contrato <= 9; ++contrato)
        CriarContrato(contrato);
    // Event 50 is the one asked for below. Contract 4 has event 51 instead, and contracts 2 and 3
    // have a value of 0.
    Calcular(1, 1, 50, 100), Calcular(1, 2, 50, 0), Calcular(1, 3, 50, 0), Calcular(1, 4, 51, 100), Calcular(1, 5, 50, 100),
        Calcular(1, 9, 50, 1);
    Executar("update FUNCPERCALCULO set DATAPGTOFOLHA = '2024-04-05'");
    // This payment of 28 March takes contract 5 out of April, although its payroll row says 5
    // April.
    Incluir("FUNCPERCALCULOPGTO", {"1, 1, 5, '2024-03-28', 100"});
    // Contract 9 is left out with a transfer dated 1 May, after the month, while the one of 1
    // February doesn't hold contract 1 back.
    Incluir("FUNCLOCAL (CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF, TIPOADM)", {"1, 9, '2024-05-01', 2", "1, 1, '2024-02-01', 2"});
    Rescindir(2, 99), Rescindir(3, 2), Rescindir(6, 2);
    Incluir("TIPOCONTRATO (CODIGOTIPOCONTR)", {"1"});
    Executar("update FUNCCONTRATO set CODIGOTIPOCONTR = 1");
    Executar("update RESCISAO set DATAPGTORESC = iif(CODIGOFUNCCONTR = 6, '2024-04-02', '2024-03-20')");
    // Contract 6 has two event rows and must still be listed once. Contract 3's termination was
    // paid in March and so isn't due in April.
    Incluir("RESCISAOEVENTO (CODIGOEMPRESA, CODIGOFUNCCONTR, COMPLEMENTAR)", {"1, 6, 0", "1, 6, 0", "1, 3, 0"});
    // The two receipts differ in TIPORECIBO alone: 1 is listed and 3 is not.
    Incluir("RECIBOFERIAS (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, DATAINICIALFERIAS, DATAPGTO, TIPORECIBO)",
            {"1, 7, '2023-01-01', '2024-05-02', '2024-04-29', 1", "1, 8, '2023-01-01', '2024-05-02', '2024-04-29', 3"});
    Executar("insert into FERIASEVENTO (CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, DATAINICIALFERIAS) "
             "select CODIGOEMPRESA, CODIGOFUNCCONTR, DATAINICIAL, DATAINICIALFERIAS from RECIBOFERIAS");

    // abril + 29 is 30 April, the last day of the month. The dates go in twice, once in the text
    // and once as bound parameters.
    const auto pagos = [&] { return Candidatos(S1210::PrepararIniciaisContrato(1, 50, abril, abril + 29), {abril, abril + 29}); };
    // Contract 1 comes from the payroll, 6 from its termination and 7 from its vacation. Contract
    // 2 is listed with a value of 0 and cause 99, while contract 3, also at 0 but with cause 2, is
    // not.
    EXPECT_EQ(pagos(), "101|1|01/04/2024;102|2|01/04/2024;106|6|01/04/2024;107|7|01/04/2024");
    // The payroll rows carry a payment date in April, so marking March changes none.
    EXPECT_EQ(Executar(S1210::AtualizarFuncPerCalculoEnviadaeSocial(1, 1, marco, "")), 0);
    Executar(S1210::AtualizarFuncPerCalculoEnviadaeSocial(1, 1, abril, "1"));
    EXPECT_EQ(pagos(), "102|2|01/04/2024;106|6|01/04/2024;107|7|01/04/2024");
}

TEST_F(ESocial, ReceiptsOfIntermittentWorkAreMarkedAndStatementsIdentified)
{
    CriarContrato(1), CriarContrato(2);
    Executar("update FUNCCONTRATO set CATEGESOCIAL = iif(CODIGOFUNCCONTR = 1, 111, 101)");
    // All three receipts are for March, but the second and third are paid in April. Contract 2
    // isn't of category 111.
    Incluir("RECIBOINTERMITENTE (CODIGOEMPRESA, CODIGOFUNCCONTR, SEQRECIBOINTERMITENTE, COMPET, DATAPGTO)",
            {"1, 1, 1, '2024-03-01', '2024-03-20'", "1, 1, 2, '2024-03-01', '2024-04-02'", "1, 2, 1, '2024-03-01', '2024-04-02'"});
    Executar(S1200::AtualizarReciboIntermitenteEnviadaEsocial(1, 1, 1, 1, marco));
    for (const char *cpf : {"101", "102"})
        Executar(S1210::AtualizarReciboIntermitenteEnviadaEsocial(1, 1, abril, cpf));
    // The first receipt has the S-1200 mark and the second, paid in April, the S-1210 one.
    // Contract 2's has neither, although its CPF was passed as well. Nulls read as empty.
    EXPECT_EQ(Linhas("select GEROUTRANSACAOESOCIAL1200, GEROUTRANSACAOESOCIAL1210 from RECIBOINTERMITENTE "
                     "order by CODIGOFUNCCONTR, SEQRECIBOINTERMITENTE"),
              "1|;|1;|");

    const auto &sql = nFpaConstSqlIdeDmDevS1210_U::ControleConstSqlIdeDmDevS1210();
    for (const int periodo : {1, 2, 3})
        CriarPeriodo(periodo, "01/03/2024"), Calcular(periodo, 1, 10, 100);
    // Adds two days for each code: payroll 1 is paid on 30 March, 2 on 1 April and 3 on 3 April.
    Executar("update PERIODOCALCULO set DATAPGTO = DATE '2024-03-28' + 2 * CODIGOPERCALCULO");
    for (const int periodo : {2, 3})
        Executar(Format(sql.PegarSqlInserirIdeDmDev(), {1, 1, periodo, "'M'", "'R'"}));
    Executar(Format(sql.PegarSqlDeletarIdeDmDev(), {1, 1, 3}));
    // Payroll 1, paid in March, isn't listed. Payroll 3 is, even though its identifiers were
    // deleted: it comes with an empty one.
    EXPECT_EQ(Linhas(*ExecutarSQL(Format(sql.PegarSqlGeracaoLoteIdeDmDev(), {1, 3})), "CODIGOPERCALCULO;IDEDMDEVMENSAL"), "2|M;3|");
}

TEST_F(ESocial, TransactionsOfAMonthAreFoundByTheirStatus)
{
    // Status 8 and 15 both pass for processed in the cases below, as A and C show; B's 1 and 5 do
    // not. Company 2 reuses code 1, so a statement that joined by code alone would mix up the
    // companies.
    Incluir("ESOCIALTRANSACAO (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO, STATUS, OPERACAO)",
            {"1, 1, 8, 3", "1, 2, 1, 3", "1, 3, 5, 3", "1, 4, 15, 3", "2, 1, 8, 3"});
    Incluir("ESOCIALDADOSS1200",
            {"1, 1, '2024-03-01', 1, 'A'", "1, 2, '2024-03-01', 1, 'B'", "1, 3, '2024-03-01', 1, 'B'", "1, 4, '2024-04-01', 1, 'C'",
             "2, 1, '2024-03-01', 1, 'D'"});
    Executar("insert into ESOCIALDADOSS1210 select CODIGOEMPRESA, CODIGOESOCIALTRANSACAO, COMPET, CPFFUNC from ESOCIALDADOSS1200");
    // B has two transactions in March, and the lists of those without movement return just number
    // 2, with status 1. The company argument may be a list: "1;2" finds A and D.
    const std::pair<QString, const char *> casos[] = {
        {S1200::ExclusaoProcessado(1, marco, tnipaMensal, ""), "A"},
        {S1200::ExclusaoProcessado(1, marco, tnipaAnual3, ""), ""},
        {S1210::GerarExclusaoProcessado(1, abril, "and CPFFUNC = 'C'"), "C"},
        {S1200::RemuneracaoCompetencia(1, abril, "CODIGOESOCIALTRANSACAO"), "4"},
        {S1200::SemMovimentacao(1, marco, "B"), "2||3|1"},
        {S1210::ExcluirEventoSemMovimentacao(1, marco, "B"), "2||3|"},
        {S1200::Transacao("2", marco), "2|01/03/2024|D|3|1|1"},
        {S1210::PegarTransacao("1;2", marco), "1|A|3|1|;2|D|3|1|"},
    };
    for (const auto &[sql, linhas] : casos)
        EXPECT_EQ(Linhas(sql), linhas) << sql.toStdString();
}

TEST_F(ESocial, ATransactionWaitsForItsScheduledPredecessor)
{
    // Status 0 is scheduled. Transaction 2 waits for 1, which is still scheduled, and 4 waits for
    // 3, which has status 8 and no longer holds it back. Number 6 belongs to another environment.
    Incluir(
        "ESOCIALTRANSACAO (CODIGOEMPRESA, ESCRITURACAO, TIPOAMBIENTE, CODIGOESOCIALTRANSACAO, EVENTO, STATUS, CODIGOESOCIALTRANSACAOPRECED)",
        {"1, 1, 1, 1, 'S-1000', 0, null", "1, 1, 1, 2, 'S-1200', 0, 1", "1, 1, 1, 3, 'S-1000', 8, null", "1, 1, 1, 4, 'S-1200', 0, 3",
         "1, 1, 1, 5, 'S-1210', 1, null", "1, 1, 2, 6, 'S-1200', 0, null"});
    Executar(Format(Transacao::PegarSqlInserirEsocialXml(), {1, 4}));
    Executar("update ESOCIALXML set XML = '<a/>'");
    const auto aEnviar = [] { return ExecutarSQL(Transacao::PegarSqlTransacoesNaoEnviadas(), {1, 1, 1, "S-1200"}); };
    // Transaction 1 is handed out in place of 2, although it is an S-1000 and S-1200 was asked
    // for. It has no XML yet and is listed all the same.
    EXPECT_EQ(Linhas(*aEnviar(), "CODIGOESOCIALTRANSACAO;XML"), "4|<a/>;1|");
    // Each comes once, and none before the one that it waits for.
    Incluir(
        "ESOCIALTRANSACAO (CODIGOEMPRESA, ESCRITURACAO, TIPOAMBIENTE, CODIGOESOCIALTRANSACAO, EVENTO, STATUS, CODIGOESOCIALTRANSACAOPRECED)",
        {"1, 1, 1, 10, 'S-1200', 0, null", "1, 1, 1, 11, 'S-1200', 0, 10", "1, 1, 1, 12, 'S-1005', 0, 1", "1, 1, 1, 13, 'S-1200', 0, 12"});
    // Number 11 waits for 10, which is listed once in its own right. Number 13 waits for 12, which
    // itself waits for 1, so neither of them comes. That leaves 1, 4 and 10.
    const auto livres = aEnviar();
    EXPECT_EQ(livres->RecordCount(), 3);
    for (const int codigo : {1, 4, 10})
        EXPECT_TRUE(livres->Locate("CODIGOESOCIALTRANSACAO", codigo)) << codigo;
    Executar("delete from ESOCIALTRANSACAO where CODIGOESOCIALTRANSACAO >= 10");
    EXPECT_EQ(Linhas(Transacao::PegarSqlEventosAgendados(), {1, 1, 1}), "S-1000;S-1200");
    // Number 5 is the one row with status 1.
    EXPECT_EQ(Executar(Transacao::PegarSqlUpdateSobDemandaParaAgendado(), {1, 1, 1}), 1);

    // Makes 60 scheduled copies of transaction 4. Fewer than that come back below, because the
    // statement limits how many it hands out at a time.
    for (int codigo = 100; codigo < 160; ++codigo)
        Executar(Format(Transacao::PegarSqlInsEsocialTransacaoReagendar(), {"null", codigo, 0, "null", 1, 4}));
    EXPECT_EQ(aEnviar()->RecordCount(), 51);
}

TEST_F(ESocial, ATransactionIsRectifiedOnce)
{
    // Company 2 has the same transaction code and the same batch, so a statement that forgot the
    // company would touch or copy its row too.
    Incluir("ESOCIALTRANSACAO (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO, EVENTO, STATUS, OPERACAO, CODIGOESOCIALTRANSACAOLOTE)",
            {"1, 1, 'S-1200', 8, 3, 7", "2, 1, 'S-1000', 8, 1, 7"});
    Incluir("ESOCIALDADOS", {"1, 1, '2024-03-01', 'T', 'C', 'V'", "2, 1, null, 'X', 'X', 'X'"});
    Executar(Format(Transacao::PegarSQLInsEsocialTransacaoRetif(), {"'2024-04-01'", 2, 9, 1, 1, "'2024-04-02'", "'2024-04-03'", 7}));
    Executar(Format(Transacao::PegarSqlInsertReplicarEsocialDados(), {2, 1, 1}));
    // The new transaction takes its event and data from the original, but has operation 4, status
    // 1 and the user, dates and layout version passed in. It points back to transaction 1.
    EXPECT_EQ(
        Linhas("select EVENTO, OPERACAO, STATUS, CODIGOUSUARIO, DATAHORALCTO, DATAENVIO, DATAINICIALENVIO, CODIGOESOCIALTRANSACAORETIF, "
               "VERSAOLEIAUTEESOCIAL, VALOR from ESOCIALTRANSACAO join ESOCIALDADOS using (CODIGOEMPRESA, CODIGOESOCIALTRANSACAO) "
               "where CODIGOESOCIALTRANSACAO = 2"),
        "S-1200|4|1|9|01/04/2024|02/04/2024|03/04/2024|1|7|V");
    // The order matters, as each step works on what the earlier ones left. Transaction 1 accepts 2
    // as its rectification and refuses 3 until the link is cleared. Setting transaction 2 to
    // status 8 is what makes the later update reach two rows. That update's condition contains an
    // "or" and has to be applied within company 1: otherwise company 2's row, also at 8, would
    // make it three.
    const std::tuple<QString, VariantList, int> passos[] = {
        {Transacao::PegarSqlUpdateeSocialTransacaoRetif(), {1, 1, 2}, 1},
        {Transacao::PegarSqlUpdateeSocialTransacaoRetif(), {1, 1, 3}, 0},
        {Transacao::PegarSqlUpdateeSocialTransacaoRetif(), {2, 1, 3}, 0},
        {Transacao::PegarSqlLimpareSocialTransacaoRetif(), {1, 1}, 1},
        {Transacao::PegarSqlUpdateeSocialTransacaoRetif(), {1, 1, 3}, 1},
        {Transacao::PegarSqlAtualizarLote(), {1, 7, 8}, 1},
        {Transacao::PegarSqlAtualizarTransacaoStatus(), {1, 2, 8}, 1},
        {Transacao::PegarSqlAtualizarTransacoesStatus(), {1, "STATUS = 0 or STATUS = 8", 15}, 2},
        {Transacao::PegarSqlInserteSocialTransacaoRetorno(), {1, 2, 1, "'Pronto'"}, 1},
    };
    for (const auto &[modelo, valores, linhas] : passos)
        EXPECT_EQ(Executar(Format(modelo, valores)), linhas) << modelo.toStdString();
    EXPECT_EQ(Linhas(Transacao::PegarSqleSocialPreced()), "");
}

}
