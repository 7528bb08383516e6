/*
 * Builds the SQL text for the S-1200 event and runs none of it. The candidate selects look for
 * contracts and third-party payments whose GEROUTRANSACAOESOCIAL1200 is still null or zero, and
 * the updates write that same column, so marking 0 brings a candidate back. The selects on
 * transactions start from Transacoes over ESOCIALDADOSS1200. Placeholders such as %0:s stay in the
 * text for Format to fill.
 */
#include "nFpaSQLeSocialEventoS1200_U.h"
#include "nFpaSQLeSocialTrechos.h"
#include "nUtil.h"
#include "nUtilInclusao.h"

using namespace nFpaSQLeSocialTrechos;

namespace nFpaSQLeSocialEventoS1200_U {
namespace {

const QString Dados = "ESOCIALDADOSS1200";

// The argument data is an SQL expression that InicioDoMes takes to the first of its month: 17
// March minus 17 days plus 1 is 1 March. A juncao must start with a space, and an "or" in condicao
// needs its own parentheses, since it follows an "and".
QString Candidatos(int64_t empresa, const QString &data, TnIndicativoPeriodoApuracao apuracao, const QString &juncao,
                   const QString &condicao)
{
    return "select distinct FP.CPFFUNC, " + InicioDoMes(data) + " COMPET, " + ValorParaSQL(apuracao) + " INDAPURACAO" + Calculos + juncao
        + " where " + Igual("PC.CODIGOEMPRESA", empresa)
        + " and FPC.GERARESOCIAL = 1 and coalesce(FPC.GEROUTRANSACAOESOCIAL1200, 0) = 0 and exists (select 1 from CALCULOEVENTO CE where "
        + DoContrato("CE") + " and CE.CODIGOPERCALCULO = PC.CODIGOPERCALCULO) and " + condicao + " %0:s";
}

/// `periodo` is the column of the period that has the date of the ratification.
QString DoDissidio(int64_t empresa, TDateTime compet, const VariantList &tipos, const char *periodo)
{
    // The month reported is that of the ratification, not PC.COMPET, so an old period can come up
    // in a later month.
    return Candidatos(
        empresa, "OI.DATAHOMOLG", tnipaMensal,
        QString(" join PERIODOCALCULOOUTINF OI on OI.CODIGOEMPRESA = PC.CODIGOEMPRESA and OI.CODIGOPERCALCULO = PC.") + periodo,
        "PC.CODIGOTIPOCALC in " + Lista(tipos) + " and " + NoMes("OI.DATAHOMOLG", compet) + " and exists (select 1 from RESCISAO R where "
            + DoContrato("R") + " and " + Igual("R.TIPORESCISAO", trsDissidio) + u')');
}

}

QString TSQLeSEventoS1200::PrepararIniciaisContrato(int64_t empresa, TDateTime compet)
{
    const QString fim = Data(EndOfTheMonth(compet).Data());
    // The latest transfer up to the month's end or, without one, the period's own month, which the
    // test below accepts.
    const QString transferencia = "coalesce((select max(FL.DATATRANSF) from FUNCLOCAL FL where " + DoContrato("FL")
        + " and FL.TIPOADM <> 1 and FL.TIPOTRANSF <> 2 and FL.DATATRANSF <= " + fim + "), PC.COMPET)";
    // A transfer on 25 March passes for a payroll that closes on the 20th, as it lies between 1
    // and 31 March. Someone dismissed by the month's end stays in only if TemRescisao finds one of
    // its listed causes.
    return Candidatos(empresa, "PC.DATAINICIALFOLHA", tnipaMensal, {},
                      Igual("PC.COMPET", compet) + " and " + PeriodoInformado() + " and PC.CODIGOTIPOCALC <> "
                          + ValorParaSQL(tcaDecimoIntegral)
                          + QString(" and (%1 <= PC.DATAFINALFOLHA or %1 between PC.COMPET and %2)").arg(transferencia, fim)
                          + " and (FC.DATADEM is null or FC.DATADEM > " + fim + " or " + TemRescisao(" in ") + u')');
}

QString TSQLeSEventoS1200::PrepararIniciaisContrato13Integral(int64_t empresa, TDateTime compet)
{
    // Takes just the period type that PrepararIniciaisContrato refuses, so no period comes from
    // both.
    return Candidatos(empresa, "PC.DATAINICIALFOLHA", tnipaAnual3, {},
                      Igual("PC.COMPET", compet) + " and " + Igual("PC.CODIGOTIPOCALC", tcaDecimoIntegral));
}

QString TSQLeSEventoS1200::PrepararIniciaisContratoComRescisaoDissidio(int64_t empresa, TDateTime compet)
{
    return DoDissidio(empresa, compet, {tcaComplementar, tcaComplementarDissidio}, "CODIGOPERCALCULO");
}

QString TSQLeSEventoS1200::PrepararIniciaisContratoComRescisaoDissidioComPeriodoAgrupador(int64_t empresa, TDateTime compet)
{
    // Here the ratification belongs to the grouping period, so the join goes through that column.
    return DoDissidio(empresa, compet, {tcaComplementar}, "CODIGOPERCALCULOAGRUPADOR");
}

QString TSQLeSEventoS1200::PrepararIniciaisTerceiro(int64_t empresa, TDateTime compet)
{
    // The flag is compared as text, as MarcarTerceiro writes it. Without settings for the company
    // InicioDosPeriodicos is null, the comparison fails and no row comes back.
    return "select distinct T.CPFTERC CPFFUNC, TP.COMPET, 1 INDAPURACAO" + Terceiros + " where " + Igual("TP.CODIGOEMPRESA", empresa)
        + " and " + Igual("TP.COMPET", compet) + " and coalesce(TP.GEROUTRANSACAOESOCIAL1200, '0') = '0' and " + DeTrabalhador()
        + " and TP.COMPET >= " + InicioDosPeriodicos() + " %1:s";
}

QString TSQLeSEventoS1200::FuncPerCalculoEnviadaEsocial(int64_t empresa, int gerouTransacao, const QString &contratos, TDateTime compet,
                                                        TnIndicativo indApuracao)
{
    // With tnipaMensal this marks all period types but tcaDecimoIntegral, and with another value
    // just that one, as the candidate selects divide them.
    return "update FUNCPERCALCULO set " + Igual("GEROUTRANSACAOESOCIAL1200", gerouTransacao) + " where " + Igual("CODIGOEMPRESA", empresa)
        + FiltroInclusion("CODIGOFUNCCONTR", contratos)
        + " and CODIGOPERCALCULO in (select PC.CODIGOPERCALCULO from PERIODOCALCULO PC where " + Igual("PC.CODIGOEMPRESA", empresa)
        + " and " + Igual("PC.COMPET", compet) + " and PC.CODIGOTIPOCALC" + (indApuracao == tnipaMensal ? " <> " : " = ")
        + ValorParaSQL(tcaDecimoIntegral) + u')';
}

QString TSQLeSEventoS1200::AtualizarReciboIntermitenteEnviadaEsocial(int64_t empresa, int64_t contrato, int64_t seqRecibo, int enviado,
                                                                     TDateTime compet)
{
    return "update RECIBOINTERMITENTE set " + Igual("GEROUTRANSACAOESOCIAL1200", enviado) + " where " + Igual("CODIGOEMPRESA", empresa)
        + " and " + Igual("CODIGOFUNCCONTR", contrato) + " and " + Igual("SEQRECIBOINTERMITENTE", seqRecibo) + " and "
        + Igual("COMPET", compet);
}

QString TSQLeSEventoS1200::AtualizarTerceiroPgtoEnviadaEsocial(int64_t empresa, TDateTime compet, int enviado, const QString &cpf)
{
    return MarcarTerceiro(1200, enviado, empresa, cpf, Igual("COMPET", compet));
}

QString TSQLeSEventoS1200::ExclusaoProcessado(int64_t empresa, TDateTime compet, TnIndicativo indApuracao, const QString &filtro)
{
    // The grouping yields a CPF once even when several processed transactions carry it.
    return "select CPFFUNC" + Transacoes(Dados, compet, Processadas()) + DaEmpresa(empresa) + " and " + Igual("INDAPURACAO", indApuracao)
        + u' ' + filtro + " group by CPFFUNC";
}

QString TSQLeSEventoS1200::RemuneracaoCompetencia(int64_t empresa, TDateTime compet, const QString &campo)
{
    // The text of campo goes in unquoted, as a bare column of ESOCIALTRANSACAO.
    return "select ESOCIALTRANSACAO." + campo + Transacoes(Dados, compet, Processadas()) + DaEmpresa(empresa);
}

QString TSQLeSEventoS1200::Transacao(const QString &empresas, TDateTime compet)
{
    // Select and group by share this list, which keeps them in step; order by counts positions, so
    // moving a column here changes the sort.
    const QString colunas =
        "ESOCIALTRANSACAO.CODIGOEMPRESA, COMPET, CPFFUNC, OPERACAO, INDAPURACAO, ESOCIALTRANSACAO.CODIGOESOCIALTRANSACAO";
    return "select " + colunas + Transacoes(Dados, compet, Processadas()) + FiltroInclusion("ESOCIALTRANSACAO.CODIGOEMPRESA", empresas)
        + " group by " + colunas + " order by 1, 2, 3, 4, 5";
}

QString TSQLeSEventoS1200::SemMovimentacao(int64_t empresa, TDateTime compet, const QString &cpf)
{
    return "select ESOCIALTRANSACAO.CODIGOESOCIALTRANSACAO, EVENTO, OPERACAO, INDAPURACAO" + Transacoes(Dados, compet, NaoEnviadas())
        + DaEmpresa(empresa) + " and " + Igual("CPFFUNC", cpf);
}

QString TSQLeSEventoS1200::PagamentoDentroDoMes(const QString &empresas, TDateTime compet)
{
    // The halves of the union use different aliases, so the same companies are filtered twice: %0
    // on PC and %1 on TP.
    return Format(PagamentoDentroMes(compet),
                  {FiltroInclusion("PC.CODIGOEMPRESA", empresas), FiltroInclusion("TP.CODIGOEMPRESA", empresas)});
}

QString TSQLeSEventoS1200::PagamentoDentroMes(TDateTime compet)
{
    return "select PC.CODIGOEMPRESA, PC.COMPET, FP.CPFFUNC" + Calculos + " where " + Igual("PC.COMPET", compet)
        + " and FPC.GERARESOCIAL = 1 and " + PeriodoInformado() + " and " + NoMes("FPC.DATAPGTOFOLHA", compet)
        + " %0:S union select TP.CODIGOEMPRESA, TP.COMPET, T.CPFTERC" + Terceiros + " where " + Igual("TP.COMPET", compet) + " and "
        + DeTrabalhador() + " %1:S order by 1, 2, 3";
}

}
