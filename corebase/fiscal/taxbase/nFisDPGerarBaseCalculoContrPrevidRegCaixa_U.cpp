/*
 * Turns the payments of a period into amounts for the contribution's base. GerarSaida has
 * SomarPagos write six statements, each led by the key of the exit, and hands them to the
 * inherited SomarPorObra, which adds their rows to the output. The period is compared with the
 * date of the payment, so an exit of an earlier month still counts when it is paid.
 */
#include "nFisDPGerarBaseCalculoContrPrevidRegCaixa_U.h"
#include "nFisSQLRegimeCaixa.h"

namespace nFisDPGerarBaseCalculoContrPrevidRegCaixa_U {

using namespace nFisSQLRegimeCaixa;

void TnFisDPGerarBaseCalculoContrPrevidRegCaixa::DataModuleCreate()
{
    // The inherited method declares pIgnorarVendaConsumidorFinal, so it must run before the option
    // is touched here.
    TnFisDPGerarBaseCalculoContrPrevid::DataModuleCreate();
    EdVisibleField("pIgnorarVendaConsumidorFinal");
    PegarDefinicao("pIgnorarVendaConsumidorFinal").Hint = "No regime de caixa esta opção não altera o resultado";
}

/// A column that is to come under another name has it behind a blank.
QString TnFisDPGerarBaseCalculoContrPrevidRegCaixa::SomarPagos(const QString &filha, const QString &grupo, const QStringList &colunas,
                                                               const QString &juncoes) const
{
    // The instalment is net of withheld taxes; what a payment settles of the exit is its part of the gross value.
    const QString bruto = Proporcao("coalesce(PG.VALORPAGO, 0) + coalesce(PG.VALORDESCONTO, 0)", ValorBruto("L"), "P.VALORPARCELA");
    // Without a child, the exit itself is the table read and is named L; with one, the child is C
    // and L comes by the join.
    const bool cabecalho = filha.isEmpty();
    QString somas;
    // Of "VALORCONTABILIMPOSTO VALORCONTABIL" the first word is the column read and the last its
    // name in the result; a single word serves as both.
    for (const QString &coluna : colunas)
        somas += ", sum(" + EmCentavos(Proporcao((cabecalho ? "L." : "C.") + coluna.section(u' ', 0, 0), bruto, "L.VALORCONTABIL")) + ") "
            + coluna.section(u' ', -1);
    // VALORCONTABIL and VALORPARCELA serve as divisors in the shares, so rows where either is zero
    // have to stay out.
    return "select " + grupo + somas + " from LCTOFISSAI" + (cabecalho ? QString(" L") : filha + " C" + JuntarDocumento("SAI", false))
        + JuntarPagamentos("SAI", "L") + juncoes
        + " where PG.CODIGOEMPRESA = :pCodigoEmpresa and PG.DATAPGTO between :pDataInicial and :pDataFinal"
          " and L.CANCELADA = '0' and L.VALORCONTABIL <> 0 and P.VALORPARCELA <> 0"
        + Filtro("L", cabecalho ? "" : "C") + " group by " + grupo;
}

void TnFisDPGerarBaseCalculoContrPrevidRegCaixa::GerarSaida(int64_t empresa, TDateTime de, TDateTime ate)
{
    // The work is wanted for the lines alone, hence JuntarObra in that statement only. The IPI
    // columns aren't in the group, so its "having" must test them through max.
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
