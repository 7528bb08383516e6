/*
 * Builds pieces of SQL text and runs nothing itself. JuntarPagamentos brings in the aliases D, P
 * and PG on which SoPrimeiroPagamento and ValorBruto rely, so a statement that uses those two
 * needs its joins or the same aliases.
 */
#include "nFisSQLRegimeCaixa.h"

namespace nFisSQLRegimeCaixa {

namespace {

/// Duplicates of entries are numbered within their supplier, those of exits within their establishment.
QString MesmaDuplicata(const QString &lado, const char *uma, const char *outra)
{
    return QString("%1.CODIGOEMPRESA = %2.CODIGOEMPRESA and %1.%3 = %2.%3 and %1.CHAVEDUPLICATA%4 = %2.CHAVEDUPLICATA%4")
        .arg(uma, outra, lado == "ENT" ? "CODIGOPESSOA" : "CODIGOESTAB", lado);
}

}

QString JuntarPagamentos(const QString &lado, const QString &documento)
{
    return QString(" join DUPLICATA%1 D on D.CODIGOEMPRESA = %2.CODIGOEMPRESA and D.CHAVELCTOFIS%1 = %2.CHAVELCTOFIS%1"
                   " join DUPLICATA%1PARCELA P on %3 join DUPLICATA%1PGTO PG on %4 and PG.NUMEROPARCELA = P.NUMEROPARCELA")
        .arg(lado, documento, MesmaDuplicata(lado, "P", "D"), MesmaDuplicata(lado, "PG", "P"));
}

QString SoPrimeiroPagamento(const QString &lado)
{
    // A payment passes when no other of its instalment has an earlier date, or the same date and a
    // lower SEQ. The period plays no part here: of payments in March and April only March's
    // passes, even in a statement for April.
    return QString(" and not exists (select 1 from DUPLICATA%1PGTO ANT where %2 and ANT.NUMEROPARCELA = PG.NUMEROPARCELA"
                   " and (ANT.DATAPGTO < PG.DATAPGTO or (ANT.DATAPGTO = PG.DATAPGTO and ANT.SEQ < PG.SEQ)))")
        .arg(lado, MesmaDuplicata(lado, "ANT", "PG"));
}

QString ValorBruto(const QString &documento)
{
    QStringList retidos;
    for (const char *imposto : {"IRRF", "IRPJ", "PIS", "COFINS", "CSLL", "ISSQN", "INSS"})
        retidos << QString("coalesce(R.VALOR%1, 0)").arg(imposto);
    // A gross value that is null, 0 or equal to the instalment says nothing about what was
    // withheld, so it counts as not given.
    const auto semBruto = [](const char *parcela) { return QString("coalesce(%1.VALORBRUTO, 0) in (0, %1.VALORPARCELA)").arg(parcela); };
    // An exit of 1,000 with 160 withheld has two instalments of 420, one with a gross value of
    // 600. The other gets 420 * (1000 - 600) / 420 = 400. The join repeats the withheld row for
    // each instalment, hence max. If the sums don't meet, no row is left and the factor is 1.
    const QString ditos = "sum(case when " + semBruto("TP") + " then 0 else TP.VALORBRUTO end)",
                  outras = "sum(case when " + semBruto("TP") + " then TP.VALORPARCELA else 0 end)";
    // Left joins keep their order, in which each goes by an index. In another one every payment would read all instalments.
    return QString("(case when not (%3) then P.VALORBRUTO else P.VALORPARCELA * coalesce("
                   "(select (cast(%1.VALORCONTABIL as double precision) - %4) / %5 from LCTOFISSAIRETIDO R "
                   "left join DUPLICATASAI TD on TD.CODIGOEMPRESA = R.CODIGOEMPRESA and TD.CHAVELCTOFISSAI = R.CHAVELCTOFISSAI "
                   "left join DUPLICATASAIPARCELA TP on TP.CODIGOEMPRESA = TD.CODIGOEMPRESA and TP.CODIGOESTAB = TD.CODIGOESTAB "
                   "and TP.CHAVEDUPLICATASAI = TD.CHAVEDUPLICATASAI "
                   "where R.CODIGOEMPRESA = %1.CODIGOEMPRESA and R.CHAVELCTOFISSAI = %1.CHAVELCTOFISSAI "
                   "having %5 <> 0 and %4 < %1.VALORCONTABIL "
                   "and abs(sum(TP.VALORPARCELA) + max(%2) - %1.VALORCONTABIL) < 0.05), 1) end)")
        .arg(documento, retidos.join(" + "), semBruto("P"), ditos, outras);
}

QString Proporcao(const QString &valor, const QString &parte, const QString &todo)
{
    return "cast(" + valor + " as double precision) * (" + parte + ") / " + todo;
}

// The first cast turns 50.00499999999 into 50.005000, which the second can round to 50.01.
QString EmCentavos(const QString &valor) { return "cast(cast(" + valor + " as numeric(18,6)) as numeric(18,2))"; }

}
