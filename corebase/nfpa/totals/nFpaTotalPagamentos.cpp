/*
 * Turns the month's payments to third parties and to other companies into rows, breaks and totals
 * in memory. For third parties, the services of the month are loaded first; each payment then
 * finds its break, copies its services to cdsTercPgtoServ and adds them to the total of its third
 * party and break. The PegarTerc methods later sum those copies for the payment that is current in
 * cdsTercPgto. Payments to other companies follow a shorter path, with their services already
 * summed by the query.
 */
#include "nFpaCodigos.h"
#include "nFpaDPListarFpaTotal_U.h"
#include "nFpaMaps_U.h"
#include "nFpaTabelas.h"
#include "nFpaTotalLinhas.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFpaCodigos;
using namespace nFpaTabelas;
using nFpaMaps_U::TMapTerceiroPgtoServico;

// Payments to third parties and to other companies. They go with the monthly payroll only.
namespace nFpaDPListarFpaTotal_U {
namespace {

using TnCodigos = std::vector<int64_t>;
constexpr int64_t ServicoBaseGPS = 9066;
// Shared by the ValorINSS total and PegarTercPgtoServValorINSS, so a change here reaches both.
const TnCodigos ServicosINSS{9050, 9064, 9065, 9054, 9055, 9056};

/// The totals that services feed; some only under certain origins of the guide.
const struct {
    // Campo is a column of cdsTercPgtoTotal, and empty Origens admit every origin. A service may
    // feed several totals: 9050 under origin 3 goes to both ValorINSSAutonomos and ValorINSS, but
    // under origin 1 only to ValorINSS.
    const char *Campo;
    TnCodigos Servicos, Origens;
} Totais[] = {
    {"ValorBruto", {9000, 9001, 9002, 9003, 9004, 9005, 9006, 9007, 9008, 9009}},
    {"ContribTerc", {9057}},
    {"BaseGPS", {ServicoBaseGPS}},
    {"ValorISS", {9063}},
    {"Descontos", {9052}},
    {"IRRetido", {9051}},
    {"ValorINSSAutonomos", {9050, 9064, 9065}, {3, 9}},
    {"ValorINSS", ServicosINSS},
    {"PensaoJud", {9053}},
};

// Follows the first four index fields of curTercPgtoServ, so alone it selects all services of the
// payment; DoServico adds the fifth.
VariantList ChaveDoPagamento()
{
    return {TERCEIROPGTO->CODIGOEMPRESA.AsVariant(), TERCEIROPGTO->CODIGOTERC.AsVariant(), TERCEIROPGTO->COMPET.AsVariant(),
            TERCEIROPGTO->SEQ.AsVariant()};
}

VariantList DoServico(int64_t servico)
{
    VariantList chave = ChaveDoPagamento();
    chave.push_back(servico);
    return chave;
}

}

using P = TnFpaDPListarFpaTotal;

void P::ProcessarTerceiroPgto()
{
    if (!ExibirTerc || CodigoTipoCalc != tcaMensal)
        return;
    CarregarCurTerceiroPgtoServico();
    for (TERCEIROPGTO->First(); !TERCEIROPGTO->Eof(); TERCEIROPGTO->Next()) {
        const int64_t terceiro = TERCEIROPGTO->CODIGOTERC.AsInteger(), quebra = InserirCdsTerceiro();
        // TotalizarTercPgto reaches PegaCodigoTabGps, which reads the current row of cdsQuebra, so
        // this move has to come first.
        cdsQuebra.FindKey({quebra}); // whose rates apply
        cdsTercPgto.AppendRecord({terceiro, quebra, TERCEIROPGTO->COMPET.AsVariant(), TERCEIROPGTO->SEQ.AsVariant()});
        InserirCdsTercPgtoserv(quebra);
        TotalizarTercPgto(quebra);
        Garantir(cdsQuebraTerc, {quebra, terceiro});
    }
}

void P::CarregarCurTerceiroPgtoServico()
{
    // ParaCadaDaChave takes its field names from this index, so its order must agree with
    // ChaveDoPagamento and DoServico. Rows without amounts come as 0.
    CarregarSQL(
        curTercPgtoServ,
        "select CODIGOEMPRESA, CODIGOTERC, COMPET, SEQ, CODIGOSERVICO, CODIGOPROCESSOJUDADM, coalesce(VALOR, 0) VALOR, "
        "coalesce(VALORRETIDO, 0) VALORRETIDO from TERCEIROPGTOSERVICO where CODIGOEMPRESA = ? and COMPET = ? order by 1, 2, 3, 4, 5, 6",
        {CodigoEmpresa, Compet})
        .SetIndexFieldNames("CODIGOEMPRESA;CODIGOTERC;COMPET;SEQ;CODIGOSERVICO");
}

/// Answers the break of the payment: the root where its third party is missing.
int64_t P::InserirCdsTerceiro()
{
    const Variant terceiro = TERCEIROPGTO->CODIGOTERC.AsVariant();
    if (!TERCEIRO->DataSet().FindKey({terceiro}))
        return Raiz;
    // The place of the payment is part of the key: a third party paid under two establishments
    // gets two rows, and each may lead to a different break.
    if (Garantir(cdsTerc,
                 {terceiro, TERCEIROPGTO->CODIGOESTAB.AsVariant(), TERCEIROPGTO->CLASSIFORGAN.AsVariant(),
                  TERCEIROPGTO->CODIGOOUTEMP.AsVariant(), TERCEIROPGTO->CODIGOLOCALCTB.AsVariant()})) {
        // Written only once for each new row, from the record that FindKey found above.
        Gravar(cdsTerc, "CodigoCargo", TERCEIRO->CODIGOCARGO.AsVariant());
        Gravar(cdsTerc, "CodigoTipoContr", TERCEIRO->CODIGOTIPOCONTR.AsVariant());
    }
    return PegarIDQuebra(cdsTerc);
}

void P::InserirCdsTercPgtoserv(int64_t quebra)
{
    ParaCadaDaChave(*curTercPgtoServ, ChaveDoPagamento(), [&] {
        cdsTercPgtoServ.Append();
        SincronizeDataSetValues(*curTercPgtoServ, cdsTercPgtoServ);
        // Set after the copy, because the query of the services has no break column.
        cdsTercPgtoServ["IDQuebra"] = quebra;
        cdsTercPgtoServ.Post();
    });
}

/// Moves to the payment's first row of that service.
bool P::AjustarKeyFieldCurTerceiroPgtoServ(int64_t servico) { return curTercPgtoServ->FindKey(DoServico(servico)); }

void P::TotalizarTercPgto(int64_t quebra)
{
    // Reads whichever row curTercPgtoServ is on, so its values change as ParaCadaDaChave advances.
    const auto &servico = curTercPgtoServ->PegarMapper<TMapTerceiroPgtoServico>();
    const int64_t origem = TERCEIROPGTO->GPSORIGEM.AsInteger();
    // Leaves the cursor on the total that the Somar calls below add to; further payments with the
    // same third party and break accumulate in it.
    Garantir(cdsTercPgtoTotal, {TERCEIROPGTO->CODIGOTERC.AsVariant(), quebra});
    Somar(cdsTercPgtoTotal, "AcresSAT", TERCEIROPGTO->ACRESSAT.AsFloat());
    for (const auto &total : Totais)
        if (total.Origens.empty() || InIntArray(origem, total.Origens))
            for (const int64_t codigo : total.Servicos)
                ParaCadaDaChave(*curTercPgtoServ, DoServico(codigo),
                                [&] { Somar(cdsTercPgtoTotal, total.Campo, servico.Valor.AsFloat() - servico.ValorRetido.AsFloat()); });

    if (!InIntArray(origem, {1, 3, 5, 9})) // the company has no share
        return;
    PreparaTabelaGPS();
    double base = 0;
    // Unlike the totals above, the base of the company's share keeps the withheld amount.
    ParaCadaDaChave(*curTercPgtoServ, DoServico(ServicoBaseGPS), [&] { base += servico.Valor.AsFloat(); });
    // Both rates are percentages of the same base: 1000 at 20 and 2.5 gives 1000 * 0.225 = 225.
    const double parte = base * ((GPS->PERCPARTEEMP.AsFloat() + GPS->PERCENTFINANC.AsFloat()) / 100);
    Somar(cdsTercPgtoTotal, "ValorINSSEmpresa", CalcularPorOpcaoEmpresa(TERCEIROPGTO->CODIGOOUTEMP.AsInteger(), parte));
}

double P::SomarServicos(const TnCodigos &servicos)
{
    double soma = 0;
    // Needs cdsTercPgto on the wanted payment and an index of cdsTercPgtoServ that begins with
    // these three fields. LerCada then sees only the rows of the range.
    cdsTercPgtoServ.SetRange({CodigoEmpresa, cdsTercPgto["CodigoTerc"].AsVariant(), cdsTercPgto["Seq"].AsVariant()});
    LerCada(cdsTercPgtoServ, [&] {
        if (InIntArray(cdsTercPgtoServ["CodigoServico"].AsInteger(), servicos))
            soma += cdsTercPgtoServ["Valor"].AsFloat() - cdsTercPgtoServ["ValorRetido"].AsFloat();
    });
    // Without this, later readers of cdsTercPgtoServ would still see only this payment.
    cdsTercPgtoServ.CancelRange();
    return soma;
}

/// Unlike the third party's total, this has service 9010.
double P::PegarTercPgtoServValorBruto() { return SomarServicos({9000, 9001, 9002, 9003, 9004, 9005, 9006, 9007, 9008, 9009, 9010}); }
double P::PegarTercPgtoServValorINSS() { return SomarServicos(ServicosINSS); }
double P::PegarTercPgotServValorIRRetido() { return SomarServicos({9051}); }
double P::PegarTercPgotServValorOutrosDesc() { return SomarServicos({9052}); }
double P::PegarTercPgotServValorPensaoJud() { return SomarServicos({9053}); }
double P::PegarTercPgotServValorContribTerc() { return SomarServicos({9057}); }
double P::PegarTercPgotServValorISS() { return SomarServicos({9063}); }
double P::PegarTercPgotServValorBaseGPS() { return SomarServicos({ServicoBaseGPS}); }

void P::ProcessarOutEmpPgto()
{
    if (!ExibirOutEmp || CodigoTipoCalc != tcaMensal)
        return;
    const auto servicos =
        ExecutarSQL("select CODIGOOUTEMP, SEQ, sum(VALORBRUTO) VALORBRUTO, sum(BASEGPS) BASECALCULOINSS, sum(GPSVALOR) VALORGPS "
                    "from OUTRAEMPPGTOSERVICO where CODIGOEMPRESA = ? and COMPET = ? group by CODIGOOUTEMP, SEQ",
                    {CodigoEmpresa, Compet});
    // The query has no order of its own, and FindKey below searches by these two fields.
    servicos->SetIndexFieldNames("CODIGOOUTEMP;SEQ");
    for (OUTRAEMPPGTO->First(); !OUTRAEMPPGTO->Eof(); OUTRAEMPPGTO->Next()) {
        // Payments of other origins leave no row, total or link to a break.
        if (!InIntArray(OUTRAEMPPGTO->GPSORIGEM.AsInteger(), {2, 4, 5})) // cooperatives, rural producers, sports clubs
            continue;
        const int64_t outEmp = OUTRAEMPPGTO->CODIGOOUTEMP.AsInteger(), seq = OUTRAEMPPGTO->SEQ.AsInteger(), quebra = InserirCdsOutEmp();
        cdsOutEmpPgto.AppendRecord({outEmp, quebra, OUTRAEMPPGTO->COMPET.AsVariant(), seq});
        Garantir(cdsOutEmpPgtoTotal, {outEmp, quebra});
        const bool temServicos = servicos->FindKey({outEmp, seq});
        // The query's aliases match the columns of the total, so one name serves both. A payment
        // without services adds 0 but keeps its rows.
        for (const char *campo : {"ValorBruto", "BaseCalculoINSS", "ValorGPS"})
            Somar(cdsOutEmpPgtoTotal, campo, temServicos ? (*servicos)[campo].AsFloat() : 0);
        Garantir(cdsQuebraOutEmp, {quebra, outEmp});
    }
}

/// Answers the break of the payment: the root where its company is missing.
int64_t P::InserirCdsOutEmp()
{
    const Variant outEmp = OUTRAEMPPGTO->CODIGOOUTEMP.AsVariant();
    if (!OUTRAEMPRESA->DataSet().FindKey({outEmp}))
        return Raiz;
    // PegarIDQuebra works from the row of cdsOutEmp where this leaves the cursor, whether found or
    // new.
    Garantir(
        cdsOutEmp,
        {outEmp, OUTRAEMPPGTO->CODIGOESTAB.AsVariant(), OUTRAEMPPGTO->CLASSIFORGAN.AsVariant(), OUTRAEMPPGTO->CODIGOLOCALCTB.AsInteger()});
    return PegarIDQuebra(cdsOutEmp);
}

}
