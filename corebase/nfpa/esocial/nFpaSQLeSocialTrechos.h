#pragma once
#include "nDateUtil.h"
#include "nFpaCodigos.h"

// Pieces that the statements of S-1200 and S-1210 share. Aliases, for the conditions that callers add: FP person, FC contract,
// PC period, FPC the contract in the period, TP payment to a third party, T the third party.
namespace nFpaSQLeSocialTrechos {

using namespace nFpaCodigos;

inline const QString Contratos = " from FUNCPESSOA FP join FUNCCONTRATO FC on FC.CODIGOFUNCPESSOA = FP.CODIGOFUNCPESSOA";
inline const QString Calculos = Contratos
    + " join FUNCPERCALCULO FPC on FPC.CODIGOEMPRESA = FC.CODIGOEMPRESA and FPC.CODIGOFUNCCONTR = FC.CODIGOFUNCCONTR"
      " join PERIODOCALCULO PC on PC.CODIGOEMPRESA = FPC.CODIGOEMPRESA and PC.CODIGOPERCALCULO = FPC.CODIGOPERCALCULO";
inline const QString Terceiros = " from TERCEIROPGTO TP join TERCEIRO T on T.CODIGOTERC = TP.CODIGOTERC";

inline QString Data(TDateTime data) { return ValorParaSQL(data, ftDate); }
inline QString Igual(const QString &coluna, const Variant &valor) { return coluna + " = " + ValorParaSQL(valor); }
inline QString Igual(const QString &coluna, TDateTime data) { return coluna + " = " + Data(data); }
inline QString Entre(const QString &coluna, TDateTime de, TDateTime ate) { return coluna + " between " + Data(de) + " and " + Data(ate); }
inline QString NoMes(const QString &coluna, TDateTime mes) { return Entre(coluna, StartOfTheMonth(mes), EndOfTheMonth(mes).Data()); }
inline QString InicioDoMes(const QString &data) { return QString("{TIMESTAMPADD(DAY, - {EXTRACT(DAY, %1)} + 1, %1)}").arg(data); }
inline QString DoContrato(const char *alias)
{
    return QString("%1.CODIGOEMPRESA = FC.CODIGOEMPRESA and %1.CODIGOFUNCCONTR = FC.CODIGOFUNCCONTR").arg(alias);
}

/// Advances are reported with the month that deducts them, simulations never.
inline QString PeriodoInformado() { return "PC.CODIGOTIPOCALC not in " + Lista({tcaAdiantamento, tcaSimulacao}); }
inline QString DeTrabalhador() { return "TP.GPSORIGEM in " + Lista(OrigensDeTrabalhador); }

/// The contract ends within the period for one of these causes (" in "), or for another one (" not in ").
inline QString TemRescisao(const char *operador)
{
    return "exists (select 1 from RESCISAO R where " + DoContrato("R")
        + " and R.DATARESC between PC.DATAINICIALFOLHA and PC.DATAFINALFOLHA and R.CODIGOCAUSA" + operador
        + Lista({ccrTransferencia, ccrTransferenciaComOnus, ccrSucessao, ccrCessao}) + u')';
}

/// From when on the paying company has periodic events, by its latest settings.
inline QString InicioDosPeriodicos()
{
    return "(select F.DATA from ESOCIALCFG C join ESOCIALFASEAMENTO F on F.TIPOAMBIENTE = C.TIPOAMBIENTE "
           "and F.CODIGOFASEAMENTO = cast(nullif(C.FASEAMENTO, '') as integer) where C.CODIGOEMPRESA = TP.CODIGOEMPRESA and "
        + Igual("F.TIPOEVENTO", tevPeriodicos)
        + " and C.DATAINICIAL = (select max(U.DATAINICIAL) from ESOCIALCFG U where U.CODIGOEMPRESA = C.CODIGOEMPRESA))";
}

/// The workers' rows of the transactions of a month with one of these statuses.
inline QString Transacoes(const QString &dados, TDateTime compet, const QString &status)
{
    return QString(" from %1 join ESOCIALTRANSACAO on ESOCIALTRANSACAO.CODIGOEMPRESA = %1.CODIGOEMPRESA "
                   "and ESOCIALTRANSACAO.CODIGOESOCIALTRANSACAO = %1.CODIGOESOCIALTRANSACAO "
                   "where ESOCIALTRANSACAO.STATUS in %2 and %1.COMPET = %3")
        .arg(dados, status, Data(compet));
}
inline QString DaEmpresa(int64_t empresa) { return " and " + Igual("ESOCIALTRANSACAO.CODIGOEMPRESA", empresa); }

/// Notes on a company's payments to one third party whether the event (1200, 1210) has a transaction.
inline QString MarcarTerceiro(int evento, int enviado, int64_t empresa, const QString &cpf, const QString &condicao)
{
    return QString("update TERCEIROPGTO set GEROUTRANSACAOESOCIAL%1 = '%2' where ").arg(evento).arg(enviado)
        + Igual("CODIGOEMPRESA", empresa) + " and " + condicao + " and CODIGOTERC in (select CODIGOTERC from TERCEIRO where "
        + Igual("CPFTERC", cpf) + u')';
}

}
