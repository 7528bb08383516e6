#include "nFisDPGerarBaseCalculoContrPrevidRegCaixa_U.h"
#include "nFisSQLRegimeCaixa.h"

namespace nFisDPGerarBaseCalculoContrPrevidRegCaixa_U {

using namespace nFisSQLRegimeCaixa;

namespace {

/// Of the instalment P before taxes were withheld. Where it doesn't say it, and all instalments make up the exit L with what was
/// withheld, it is their part of the exit, as it was when the payment was recorded.
QString ValorBruto()
{
    QStringList retidos;
    for (const char *imposto : {"IRRF", "IRPJ", "PIS", "COFINS", "CSLL", "ISSQN", "INSS"})
        retidos << QString("coalesce(R.VALOR%1, 0)").arg(imposto);
    return QString("case when coalesce(P.VALORBRUTO, 0) not in (0, P.VALORPARCELA) then P.VALORBRUTO else P.VALORPARCELA * coalesce("
                   "(select cast(L.VALORCONTABIL as double precision) / sum(TP.VALORPARCELA) from DUPLICATASAI TD "
                   "join DUPLICATASAIPARCELA TP on TP.CODIGOEMPRESA = TD.CODIGOEMPRESA and TP.CODIGOESTAB = TD.CODIGOESTAB "
                   "and TP.CHAVEDUPLICATASAI = TD.CHAVEDUPLICATASAI "
                   "where TD.CODIGOEMPRESA = L.CODIGOEMPRESA and TD.CHAVELCTOFISSAI = L.CHAVELCTOFISSAI "
                   "having sum(TP.VALORPARCELA) <> 0 and abs(sum(TP.VALORPARCELA) - L.VALORCONTABIL + coalesce("
                   "(select %1 from LCTOFISSAIRETIDO R where R.CODIGOEMPRESA = L.CODIGOEMPRESA and R.CHAVELCTOFISSAI = L.CHAVELCTOFISSAI)"
                   ", 0)) < 0.05), 1) end")
        .arg(retidos.join(" + "));
}

}

void TnFisDPGerarBaseCalculoContrPrevidRegCaixa::DataModuleCreate()
{
    TnFisDPGerarBaseCalculoContrPrevid::DataModuleCreate();
    EdVisibleField("pIgnorarVendaConsumidorFinal");
    PegarDefinicao("pIgnorarVendaConsumidorFinal").Hint = "No regime de caixa esta opção não altera o resultado";
}

/// A column that is to come under another name has it behind a blank.
QString TnFisDPGerarBaseCalculoContrPrevidRegCaixa::SomarPagos(const QString &filha, const QString &grupo, const QStringList &colunas,
                                                               const QString &juncoes) const
{
    // The instalment is net of withheld taxes; what a payment settles of the exit is its part of the gross value.
    const QString bruto = Proporcao("coalesce(PG.VALORPAGO, 0) + coalesce(PG.VALORDESCONTO, 0)", ValorBruto(), "P.VALORPARCELA");
    const bool cabecalho = filha.isEmpty();
    QString somas;
    for (const QString &coluna : colunas)
        somas += ", sum(" + EmCentavos(Proporcao((cabecalho ? "L." : "C.") + coluna.section(u' ', 0, 0), bruto, "L.VALORCONTABIL")) + ") "
            + coluna.section(u' ', -1);
    return "select " + grupo + somas + " from LCTOFISSAI" + (cabecalho ? QString(" L") : filha + " C" + JuntarDocumento("SAI", false))
        + JuntarPagamentos("SAI", "L") + juncoes
        + " where PG.CODIGOEMPRESA = :pCodigoEmpresa and PG.DATAPGTO between :pDataInicial and :pDataFinal"
          " and L.CANCELADA = '0' and L.VALORCONTABIL <> 0 and P.VALORPARCELA <> 0"
        + Filtro("L", cabecalho ? "" : "C") + " group by " + grupo;
}

void TnFisDPGerarBaseCalculoContrPrevidRegCaixa::GerarSaida(int64_t empresa, TDateTime de, TDateTime ate)
{
    const TnComandos comandos{
        .Linhas = SomarPagos(
            "CFOP", ColunasDaSaida,
            {"VALORCONTABILIMPOSTO VALORCONTABIL", "BASECALCULOIMPOSTO", "VALORIMPOSTO", "ISENTASIMPOSTO", "OUTRASIMPOSTO"}, JuntarObra),
        .IPI = SomarPagos("", "L.CHAVELCTOFISSAI", {"BASECALCULOIPI", "VALORIPI", "ISENTASIPI", "OUTRASIPI"})
            + " having max(coalesce(L.BASECALCULOIPI, 0) + coalesce(L.VALORIPI, 0) + coalesce(L.ISENTASIPI, 0)"
              " + coalesce(L.OUTRASIPI, 0)) <> 0",
        .SubTribut = SomarPagos("SUBTRIBUT", "C.CHAVELCTOFISSAI, C.CODIGOCFOP", {"BASECALCULOSUBTRIBUT", "VALORSUBTRIBUT"}),
        .Compl = SomarPagos("COMPL", "C.CHAVELCTOFISSAI", {"BASECALCULOCOMPL", "VALORCOMPL"}),
        .PisCofins = SomarPagos("PISCOFINS", "C.CHAVELCTOFISSAI", {"RECEITAPISCOFINS", "BASECALCULOPISCOFINS"}),
        .Documentos = SomarPagos("", "L.CHAVELCTOFISSAI", {"ACRESCIMOFINANCEIRO", "VLRPEDAGIO"})};
    SomarPorObra("SAI", comandos, empresa, de, ate);
}

N_CLASSE(TnFisDPGerarBaseCalculoContrPrevidRegCaixa);

}
