/*
 * Computes and stores the monthly PIS and COFINS credits of an asset. Credits that follow
 * depreciation add up the fiscal charges of a month; the others divide a base into instalments and
 * split each over the allocations by days and part. Both ways collect amounts per establishment,
 * which Parcelas turns into credits. Gravar walks through the months and saves them. Regeneration
 * has to read the tax situations before it deletes the old credits, since they are carried over to
 * the new ones. A separate path replaces situation codes in stored credits.
 */
#include "nPatServicosDACON.h"
#include "nDateUtil.h"
#include "nPatRepositorios.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nPatRepositorios;

namespace nPatServicosDACON::TnPatServicosDACON {
namespace {

constexpr int64_t SemCredito = 1;

/// Imports have higher rates since this day.
TDateTime Competencia_01_05_2015() { return EncodeDate(2015, 5, 1); }
bool Importado(const TDacon &dacon) { return dacon.OrigemBem == 1 && dacon.DataAquisicao >= Competencia_01_05_2015(); }

// The same test as in Importado, written for SQL, so both have to change together. The query that
// takes this text must provide the aliases PB and CF.
QString SqlAliquota(double importado, double comum)
{
    return QString("case when PB.DATAAQUISICAO >= %1 and CF.ORIGEMBEM = 1 then %2 else %3 end")
        .arg(ValorParaSQL(Competencia_01_05_2015()), ValorParaSQL(importado, ftFloat), ValorParaSQL(comum, ftFloat));
}

// ValorAPropriado is a figure for the whole asset. That is why it is assigned, while Valor is
// added up, when several charges or allocations fall into one establishment.
struct TRecValEstab {
    double Valor = 0, ValorAPropriado = 0;
};
using TnPorEstab = std::map<int64_t, TRecValEstab>;

// Counts from 1, so the month of DataInicial holds the first instalment.
int Parcela(const TDacon &dacon, TDateTime periodo) { return MesesEntreDataInicialEFinal(dacon.DataInicial, periodo) + 1; }

TnCreditos Parcelas(const IDACON &dacon, int64_t contaCtb, TDateTime periodo, const TnPorEstab &quotas)
{
    // Each tax is rounded per establishment. At the common rates a quota of 100 gives 1.65 and
    // 7.60.
    const double pis = GetPercentualPis(*dacon), cofins = GetPercentualCofins(*dacon);
    TnCreditos creditos;
    for (const auto &[estab, quota] : quotas)
        creditos.push_back(TnPatFactoryDACON::DACONCredito(
            {dacon, estab, contaCtb, StartOfTheMonth(periodo), EndOfTheMonth(periodo), quota.Valor, Parcela(*dacon, periodo), pis, cofins,
             RoundValor(pis * quota.Valor), RoundValor(cofins * quota.Valor), quota.ValorAPropriado}));
    return creditos;
}

bool AlocacaoValida(const TAlocacao &alocacao, TDateTime primeiro, TDateTime ultimo)
{
    // One shared day is enough, and an empty final date means that the allocation is still open.
    return alocacao.DataInicial.Data() <= ultimo && (!alocacao.DataFinal || alocacao.DataFinal >= primeiro);
}

/// The allocation from which this one came, if it ended in the month.
const TAlocacao *OrigemNoMes(const TAlocacao &alocacao, const TAlocaoList &alocacoes, TDateTime primeiro)
{
    // An origin that is still open has an empty final date, which lies before primeiro, and so
    // isn't taken.
    for (const IAlocacao &outra : alocacoes)
        if (alocacao.CodigoOrigem != 0 && outra->IDAlocacao == alocacao.CodigoOrigem && outra->DataFinal >= primeiro)
            return outra.get();
    return nullptr;
}

/// Its days in the month. A purchase or the last write-off doesn't shorten it.
double DiasDaAlocacao(const TAlocacao &alocacao, const TAlocaoList &alocacoes, TDateTime primeiro, TDateTime ultimo)
{
    const bool continua =
        std::ranges::any_of(alocacoes, [&](const IAlocacao &outra) { return outra->CodigoOrigem == alocacao.IDAlocacao; });
    // In a month of 30 days, an allocation transferred on the 10th counts 10 days and its
    // successor from the 11th counts 20, which together fill the month. An allocation without
    // origin counts from the first day, and one that ends in a write-off with nothing left counts
    // to the last.
    const TDateTime de = alocacao.CodigoOrigem == 0 ? primeiro : std::max(alocacao.DataInicial.Data(), primeiro),
                    ate = alocacao.DataFinal && (continua || !alocacao.Baixa) ? std::min(alocacao.DataFinal.Data(), ultimo) : ultimo;
    // Both end days count, hence the 1. An allocation outside the month gives 0 instead of a
    // negative number.
    return std::max(ate - de + 1, 0.0);
}

/// A write-off counts from the next month on.
double ParteNoMes(const TAlocacao &alocacao, const TAlocaoList &alocacoes, TDateTime primeiro)
{
    // Follows the origins back as long as they ended in this month or later. If a write-off on 10
    // April reduces the part from 1 to 0.6, the remainder still counts with 1 in April and with
    // 0.6 from May.
    const TAlocacao *origem = OrigemNoMes(alocacao, alocacoes, primeiro);
    return origem ? ParteNoMes(*origem, alocacoes, primeiro) : alocacao.Parte;
}

/// Nothing while a part of the asset is left.
TDateTime GetDataBaixaBem(int64_t codigoBem)
{
    if (PegarTemRegistro("PATBEMCONTACONTABIL", "CODIGOBEM = :pCodigoBem and DATAFINAL is null", {codigoBem}))
        return {};
    return PegarValorCampo("PATBEMCONTACONTABIL C join PATBAIXABEMCONTACONTABIL B on C.CODIGOBEMCONTACONTABIL = B.CODIGOBEMCONTACONTABIL",
                           "max(B.DATABAIXA)", "C.CODIGOBEM = :pCodigoBem", {codigoBem})
        .AsDateTime();
}

/// The PIS and COFINS situations of each month.
using TnSituacoes = std::map<TDateTime, std::pair<int64_t, int64_t>>;

TnSituacoes CarregarDadosCreditos(int64_t codigoBem)
{
    TnSituacoes situacoes;
    const auto linhas =
        ExecutarSQL("select PERIODO, CDSITUATRIBUTPIS, CDSITUATRIBUTCOFINS from PATCREDITODACON where CODIGOBEM = :pCodigoBem "
                    "order by PERIODO, CODIGOESTAB",
                    {codigoBem});
    // The first establishment of a month decides, as later rows don't replace an entry that
    // exists.
    for (; !linhas->Eof(); linhas->Next())
        situacoes.try_emplace(linhas->Fields(0).AsDateTime(), linhas->Fields(1).AsInteger(), linhas->Fields(2).AsInteger());
    return situacoes;
}

TnCreditos Gravar(int64_t codigoBem, TDateTime dataInicial, TDateTime dataBaixa, const TnSituacoes &situacoes)
{
    const IDACON dacon = TnPatRepositorioDACON::DACONPeloCodigo(codigoBem);
    if (dacon->TipoDaconCredito == SemCredito || !dacon->DataFinal)
        return {};
    // Only the list that the kind of credit needs is loaded, and it comes from the database.
    // Changes that are still in memory don't count.
    const TEncargoList encargos = dacon->SegueDepreciacao() ? TnPatRepositorioEncargo::EncargosContabeisBem(codigoBem) : TEncargoList();
    const TAlocaoList alocacoes = dacon->SegueDepreciacao() ? TAlocaoList() : TnPatRepositorioAlocacao::AlocacoesContabeisBem(codigoBem);

    TnCreditos gravados;
    TDateTime fim = dataBaixa ? std::min(dataBaixa, dacon->DataFinal) : dacon->DataFinal;
    // An instalment credit of 12 months that starts on 15 January 2020 ends on 31 December 2020,
    // even if its final date is later.
    if (!dacon->SegueDepreciacao()) // beyond its instalments there is no base left
        fim = std::min(fim, IncMonth(StartOfTheMonth(dacon->DataInicial), GetNumerMesesDacon(*dacon)) - 1);
    // The month of the write-off still gets its credit, because the loop compares the first day of
    // the month with fim. An empty dataInicial starts at the beginning of the credit.
    for (TDateTime mes = StartOfTheMonth(std::max(dataInicial, dacon->DataInicial)); mes <= fim; mes = IncMonth(mes))
        for (const IDACONCredito &credito : CreditoDaconDoPeriodo(dacon, 0, mes, encargos, alocacoes)) {
            // Nothing is stored for an establishment whose share came out as zero or less.
            if (credito->QuotaMensal <= 0)
                continue;
            // A month that had credits before keeps its situations, in every establishment. A new
            // month keeps what the credit was created with.
            if (const auto doMes = situacoes.find(mes); doMes != situacoes.end())
                std::tie(credito->CDSituaTributPIS, credito->CDSituaTributCOFINS) = doMes->second;
            TnPatRepositorioDACON::SalvarDACONCredito(*credito);
            gravados.push_back(credito);
        }
    return gravados;
}

/// An instalment changes in every establishment, also where it had another code.
int64_t GerarAtualizacaoCSTPisCofins(const TRecAtualizacaoCST &pedido, const QString &coluna)
{
    const auto linhas =
        ExecutarSQL(QString("select C.CODIGOBEM, C.PARCELA from PATCREDITODACON C join PATBEM B on B.CODIGOBEM = C.CODIGOBEM "
                            "where B.CODIGOEMPRESA = ? and C.PERIODO between ? and ? and C.%1 = ? %2")
                        .arg(coluna, FiltroInclusion("C.CODIGOBEM", pedido.InclusionBem)),
                    {pedido.CodigoEmpresa, pedido.PeriodoInicial, pedido.PeriodoFinal, pedido.ValorAtual});
    // The update looks for asset and instalment only, not for the old code, and so also reaches
    // rows that the query didn't select.
    for (; !linhas->Eof(); linhas->Next())
        UpDateValorCampo("PATCREDITODACON", coluna, pedido.ValorNovo, "CODIGOBEM = :BEM and PARCELA = :PARCELA",
                         {linhas->Fields(0).AsVariant(), linhas->Fields(1).AsVariant()});
    // Counts the credits that had the old code, not all the rows that were changed.
    return linhas->RecordCount();
}

}

// These are fractions to multiply by, whereas the SQL versions below give percentages: 0.0165 here
// is 1.65 there.
double GetPercentualPis(const TDacon &dacon) { return Importado(dacon) ? 0.021 : 0.0165; }
double GetPercentualCofins(const TDacon &dacon) { return Importado(dacon) ? 0.0965 : 0.076; }
QString SqlAliqPis() { return SqlAliquota(2.1, 1.65) + ' '; }
QString SqlAliqCofins() { return SqlAliquota(9.65, 7.6); }

int GetNumerMesesDacon(const TDacon &dacon)
{
    // The result is at least 1 in every case, which matters because the base is divided by it.
    // Only kind 9 takes its length from the dates of the credit.
    switch (dacon.TipoDaconCredito) {
    case 2: return 12;
    case 3: return 24;
    case 4: return 48;
    case 8: return 6;
    case 9: return std::max(Parcela(dacon, dacon.DataFinal), 1);
    default: return 1;
    }
}

TnCreditos CreditoDaconDoPeriodo(const IDACON &dacon, int64_t contaCtb, TDateTime periodo, const TEncargoList &encargos,
                                 const TAlocaoList &alocacoes)
{
    return dacon->SegueDepreciacao() ? CreditoDaconDepreciacaoPeriodoDACON(dacon, contaCtb, periodo, encargos)
                                     : CreditoDaconNormalPeriodo(dacon, contaCtb, periodo, alocacoes);
}

TnCreditos CreditoDaconDepreciacaoPeriodoDACON(const IDACON &dacon, int64_t contaCtb, TDateTime periodo, const TEncargoList &encargos)
{
    const TDateTime primeiro = StartOfTheMonth(periodo), ultimo = EndOfTheMonth(periodo).Data();
    TnPorEstab quotas;
    double acumulado = 0;
    for (const IEncargo &encargo : encargos) {
        // Charges after the month are left out. Those of earlier months have to come first in the
        // list, or acumulado would miss them when the quota is set.
        if (encargo->TipoEncargo != ntePeriodo || encargo->TipoDepreciacao != ntdFiscal || encargo->DataFinal > ultimo)
            continue;
        if (Vigente(encargo) && encargo->DataInicial >= primeiro) {
            TRecValEstab &quota = quotas[encargo->CodigoEstab];
            quota = {quota.Valor + encargo->Valor, RoundValor(acumulado)};
        }
        // Added only after the quota was set: with 50 in January and 50 in February, February gets
        // a quota of 50 and 50 as appropriated.
        acumulado += encargo->Valor;
    }
    return Parcelas(dacon, contaCtb, periodo, quotas);
}

TnCreditos CreditoDaconNormalPeriodo(const IDACON &dacon, int64_t contaCtb, TDateTime periodo, const TAlocaoList &alocacoes)
{
    const int parcela = Parcela(*dacon, periodo), parcelas = GetNumerMesesDacon(*dacon);
    // A base of 1000 in 48 instalments gives 20.83 a month, and 41.66 appropriated after the
    // second.
    double doMes = RoundValor(dacon->BaseCalculo / parcelas), apropriado = RoundValor(parcela * doMes);
    if (parcela == parcelas) {
        // The last instalment takes up the rounding difference. 48 times 20.83 is 999.84, so it
        // becomes 20.99 and the total is the base again.
        doMes = RoundValor(doMes - (apropriado - dacon->BaseCalculo));
        apropriado = dacon->BaseCalculo;
    }

    const TDateTime primeiro = StartOfTheMonth(periodo), ultimo = EndOfTheMonth(periodo).Data();
    TnPorEstab quotas;
    for (const IAlocacao &alocacao : alocacoes)
        if (AlocacaoValida(*alocacao, primeiro, ultimo)) {
            // An instalment of 300 in a month of 30 days gives 100 for 10 days with part 1, and
            // 200 for the other 20.
            const double parte = RoundValor(DiasDaAlocacao(*alocacao, alocacoes, primeiro, ultimo) * doMes
                                            * ParteNoMes(*alocacao, alocacoes, primeiro) / DayOf(ultimo));
            TRecValEstab &quota = quotas[alocacao->CodigoEstab];
            quota = {RoundValor(quota.Valor + parte), apropriado};
        }
    return Parcelas(dacon, contaCtb, periodo, quotas);
}

TnCreditos GerarCreditosDaconBem(int64_t codigoBem, TDateTime dataInicial)
{
    TnTransacao transacao;
    // Nothing is deleted first, and without a write-off date the months run to the end of the
    // credit.
    TnCreditos creditos = Gravar(codigoBem, dataInicial, {}, {});
    transacao.Commit();
    return creditos;
}

TnCreditos RegerarCreditosDaconBem(int64_t codigoBem, TDateTime dataInicial)
{
    TnTransacao transacao;
    // Has to be read before the deletion below, which removes the rows that hold the situations.
    const TnSituacoes situacoes = CarregarDadosCreditos(codigoBem);
    LimparCreditosDaconBem(codigoBem, dataInicial);
    TnCreditos creditos = Gravar(codigoBem, dataInicial, GetDataBaixaBem(codigoBem), situacoes);
    transacao.Commit();
    return creditos;
}

void LimparCreditosDaconBem(int64_t codigoBem, TDateTime dataInicial)
{
    // Deletes whole months: 20 May clears from 1 May, the month in which Gravar starts again.
    if (dataInicial)
        LimpaRegistro("PATCREDITODACON", "CODIGOBEM = :BEM and PERIODO >= :MES", {codigoBem, StartOfTheMonth(dataInicial)});
    else
        LimpaRegistro("PATCREDITODACON", "CODIGOBEM = :BEM", {codigoBem});
}

int64_t AtualizarCSTPisCofins(const TRecAtualizacaoCST &pedido)
{
    TnTransacao transacao;
    int64_t linhas = 0;
    // A type that is neither of the two changes both columns, with the same old and new code. A
    // credit changed in both then counts twice in the result.
    if (pedido.Tipo != tcstCOFINS)
        linhas += GerarAtualizacaoCSTPisCofins(pedido, "CDSITUATRIBUTPIS");
    if (pedido.Tipo != tcstPIS)
        linhas += GerarAtualizacaoCSTPisCofins(pedido, "CDSITUATRIBUTCOFINS");
    transacao.Commit();
    return linhas;
}

}
