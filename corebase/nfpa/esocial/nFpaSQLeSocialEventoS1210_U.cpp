/*
 * Builds the SQL text for the S-1210 event, which goes by the date of payment rather than by the
 * month worked. Payroll, termination and vacation each give Pagos their source and date, so that
 * their three selects have the same columns and fit into one union. The updates write
 * GEROUTRANSACAOESOCIAL1210, which the payroll and third-party selects test; the rest read
 * transactions over ESOCIALDADOSS1210.
 */
#include "nFpaSQLeSocialEventoS1210_U.h"
#include "nFpaSQLeSocialTrechos.h"
#include "nUtilInclusao.h"

using namespace nFpaSQLeSocialTrechos;

namespace nFpaSQLeSocialEventoS1210_U {
namespace {

const QString Dados = "ESOCIALDADOSS1210";

// Here pagamento is an SQL expression and origem a whole from clause that must bring FP and FC.
// The filter has index 0 in each select, so one argument of Format fills all three.
QString Pagos(int64_t empresa, const QString &pagamento, const QString &origem, const QString &condicao)
{
    return "select FP.CPFFUNC, FC.CODIGOFUNCCONTR, " + InicioDoMes(pagamento) + " COMPET" + origem + " where "
        + Igual("FC.CODIGOEMPRESA", empresa) + " and " + condicao + " %0:S";
}

QString PagosNaFolha(int64_t empresa, int64_t evento, TDateTime dataFinal)
{
    // A payment date of the contract's own wins over that of the payroll; the left join below
    // keeps contracts that have none.
    const QString pagamento = "coalesce(PG.DATAPGTO, FPC.DATAPGTOFOLHA)";
    // A net of zero counts unless the contract ended in the period for a cause outside
    // TemRescisao's list: zero with no termination or with a transfer stays, and a negative net
    // never comes. The payment range is left as parameters for the caller to bind, while the
    // transfer test has its date in the text.
    return Pagos(empresa, pagamento,
                 Calculos + " join CALCULOEVENTO CE on " + DoContrato("CE") + " and CE.CODIGOPERCALCULO = PC.CODIGOPERCALCULO"
                     + " left join FUNCPERCALCULOPGTO PG on " + DoContrato("PG") + " and PG.CODIGOPERCALCULO = PC.CODIGOPERCALCULO",
                 PeriodoInformado() + " and FPC.GERARESOCIAL <> 0 and coalesce(FPC.GEROUTRANSACAOESOCIAL1210, 0) = 0 and "
                     + Igual("CE.CODIGOEVENTO", evento) + " and " + pagamento + " between :DATAINICIAL and :DATAFINAL"
                     + " and not exists (select 1 from FUNCLOCAL FL where " + DoContrato("FL")
                     + " and FL.TIPOADM <> 1 and FL.DATATRANSF >= " + Data(dataFinal)
                     + ") and (CE.VALOREVENTO > 0 or (CE.VALOREVENTO = 0 and not " + TemRescisao(" not in ") + "))");
}

QString PagosNaRescisao(int64_t empresa, TDateTime de, TDateTime ate)
{
    // COMPLEMENTAR ties the events to their own termination, and the inner join drops a
    // termination without events.
    return Pagos(empresa, "R.DATAPGTORESC",
                 Contratos + " join TIPOCONTRATO TC on TC.CODIGOTIPOCONTR = FC.CODIGOTIPOCONTR join RESCISAO R on " + DoContrato("R")
                     + " join RESCISAOEVENTO RE on " + DoContrato("RE") + " and RE.COMPLEMENTAR = R.COMPLEMENTAR",
                 Entre("R.DATAPGTORESC", de, ate));
}

QString PagosNasFerias(int64_t empresa, TDateTime de, TDateTime ate)
{
    // Both dates tie the events to one receipt. With March as the range, a vacation paid on 30
    // March that starts on 1 April counts; one that started in February doesn't.
    return Pagos(empresa, "RF.DATAPGTO",
                 Contratos + " join RECIBOFERIAS RF on " + DoContrato("RF") + " join FERIASEVENTO FE on " + DoContrato("FE")
                     + " and FE.DATAINICIAL = RF.DATAINICIAL and FE.DATAINICIALFERIAS = RF.DATAINICIALFERIAS",
                 "RF.TIPORECIBO <> " + ValorParaSQL(trfSemPagamento) + " and " + Entre("RF.DATAPGTO", de, ate)
                     + " and FE.DATAINICIALFERIAS >= " + Data(de));
}

}

QString TSQLeSEventoS1210::PrepararIniciaisContrato(int64_t empresa, int64_t evento, TDateTime dataInicial, TDateTime dataFinal)
{
    // Union merges a contract that was paid in several ways in one month. The payroll select gets
    // its range through :DATAINICIAL and :DATAFINAL, so bind the same dates.
    return PagosNaFolha(empresa, evento, dataFinal) + " union " + PagosNaRescisao(empresa, dataInicial, dataFinal) + " union "
        + PagosNasFerias(empresa, dataInicial, dataFinal);
}

QString TSQLeSEventoS1210::PrepararIniciaisTerceiro(TDateTime dataInicial)
{
    return "select distinct T.CPFTERC CPFFUNC, TP.CODIGOTERC CODIGOFUNCCONTR, " + InicioDoMes("TP.DATAPGTO") + " COMPET" + Terceiros
        + " where TP.CODIGOEMPRESA = :CODIGOEMPRESA and " + NoMes("TP.DATAPGTO", dataInicial) + " and TP.DATAPGTO >= "
        + InicioDosPeriodicos() + " and " + DeTrabalhador() + " and coalesce(TP.GEROUTRANSACAOESOCIAL1210, '0') = '0' %1:s";
}

QString TSQLeSEventoS1210::AtualizarFuncPerCalculoEnviadaeSocial(int64_t empresa, int enviado, TDateTime compet, const QString &contratos)
{
    return "update FUNCPERCALCULO set " + Igual("GEROUTRANSACAOESOCIAL1210", enviado) + " where " + Igual("CODIGOEMPRESA", empresa)
        + " and " + NoMes("DATAPGTOFOLHA", compet) + FiltroInclusion("CODIGOFUNCCONTR", contratos);
}

QString TSQLeSEventoS1210::AtualizarReciboIntermitenteEnviadaEsocial(int64_t empresa, int enviado, TDateTime compet, const QString &cpf)
{
    // This update has no join, so the exists gets from the receipt through the contract to the
    // CPF; the table's name serves as its alias.
    return "update RECIBOINTERMITENTE set " + Igual("GEROUTRANSACAOESOCIAL1210", enviado) + " where " + Igual("CODIGOEMPRESA", empresa)
        + " and " + NoMes("DATAPGTO", compet) + " and exists (select 1" + Contratos + " where " + DoContrato("RECIBOINTERMITENTE") + " and "
        + Igual("FC.CATEGESOCIAL", cesIntermitente) + " and " + Igual("FP.CPFFUNC", cpf) + u')';
}

QString TSQLeSEventoS1210::AtualizarTerceiroPgtoEnviadaEsocial(int64_t empresa, int enviado, TDateTime compet, const QString &cpf)
{
    return MarcarTerceiro(1210, enviado, empresa, cpf, NoMes("DATAPGTO", compet));
}

QString TSQLeSEventoS1210::ExcluirEventoSemMovimentacao(int64_t empresa, TDateTime compet, const QString &cpf)
{
    return "select ESOCIALTRANSACAO.CODIGOESOCIALTRANSACAO, EVENTO, OPERACAO, VERSAOLEIAUTEESOCIAL"
        + Transacoes(Dados, compet, NaoEnviadas()) + DaEmpresa(empresa) + " and " + Igual("CPFFUNC", cpf);
}

QString TSQLeSEventoS1210::GerarExclusaoProcessado(int64_t empresa, TDateTime compet, const QString &filtro)
{
    // Without grouping, a CPF comes once for each of its transactions.
    return "select CPFFUNC" + Transacoes(Dados, compet, Processadas()) + DaEmpresa(empresa) + u' ' + filtro;
}

QString TSQLeSEventoS1210::PegarTransacao(const QString &empresas, TDateTime compet)
{
    return "select ESOCIALTRANSACAO.CODIGOEMPRESA, CPFFUNC, OPERACAO, ESOCIALTRANSACAO.CODIGOESOCIALTRANSACAO, VERSAOLEIAUTEESOCIAL"
        + Transacoes(Dados, compet, Processadas()) + FiltroInclusion("ESOCIALTRANSACAO.CODIGOEMPRESA", empresas) + " order by 1, 2, 3";
}

}
