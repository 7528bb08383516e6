/*
 * Keeps stored assets, their charges and the credits that follow in step. Regeneration by code and
 * movements run in a transaction: load the asset, remake its charges in memory, save it, and only
 * then remake the credits, because the credit code reads what is stored. Other routines write
 * straight to the tables to close configuration periods, mark spent assets or copy codes. The rest
 * answers yes-or-no questions, computes monthly quotas and opens the registry on one asset.
 */
#include "nPatServicos.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPatFactoryGerador.h"
#include "nPatRepositorios.h"
#include "nPatSConsts.h"
#include "nPatServicoLimpeza.h"
#include "nPatServicosDACON.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nPatRepositorios;
using namespace nPatFactoryGerador;
using nPatServicosDACON::TnPatServicosDACON::RegerarCreditosDaconBem;

namespace nPatServicos::TnPatServicos {
namespace {

// Old charges have to be cleared before new ones are made, or the months from the date on would be
// charged on top of what they already hold.
void LimparERegerar(const IBem &bem, TDateTime data)
{
    nPatServicoLimpeza::TnPatServicoLimpeza::LimparEncargosBem(bem, data);
    TnPatFactoryGerador::GeradorEncargo()->RegerarEncargos(bem, data);
}

void RegerarNaMemoria(const IBem &bem, TDateTime data)
{
    LimparERegerar(bem, data);
    // The charge of a write-off is made last. What remains of the asset has its own months only once that charge is in the total.
    const TAlocaoList &alocacoes = bem->ContasContabeis;
    // With data on 10 March and a partial write-off on 20 April, the first pass covers March
    // onwards and this loop makes the charges again from 1 May. Write-offs before the month of
    // data need no second pass, as their months aren't touched.
    for (const IAlocacao &alocacao : alocacoes) {
        const IBaixa &baixa = alocacao->Baixa;
        // A full write-off leaves no allocation in force that has this one as its origin, so
        // nothing has to be charged after it.
        const auto resta = [&](const IAlocacao &outra) { return Vigente(outra) && outra->CodigoOrigem == alocacao->IDAlocacao; };
        if (Vigente(baixa) && baixa->Data >= StartOfTheMonth(data) && std::ranges::any_of(alocacoes, resta))
            LimparERegerar(bem, IncMonth(StartOfTheMonth(baixa->Data)));
    }
}

void RegerarCreditosDaDepreciacao(const IBem &bem, TDateTime data)
{
    // Other kinds of credit are computed from the base value and the allocations, not from the
    // charges, so they stay as they are stored.
    if (bem->Dacon && bem->Dacon->SegueDepreciacao())
        RegerarCreditosDaconBem(bem->GetCodigoBem(), data);
}

// A part that was sold is gone from the charges too, and a residual value is never charged. A book with reviewed values is spent when
// all its months are over.
constexpr const char *SQLSaldos = R"(
select P.CODIGOBEM, P.SITUACAO, P.DATASITUACAO, P.VALOR,
    coalesce((select sum(A.VALOR) from PATBEMCONTACONTABIL A where A.CODIGOBEM = P.CODIGOBEM and A.DATAFINAL is null), P.VALOR) VALORBEM,
    E.DATAFINALFISCAL, E.DATAFINALSOCIETARIO, E.SALDOENCARGO, E.SALDOSOCIETARIO,
    (select max(C.VALORSOCIETARIO - coalesce(C.VALORRESIDUAL, 0)) from PATCFGBEM C
     where C.CODIGOBEM = P.CODIGOBEM and C.TIPODEPRECIACAO <> 1 and C.TIPOCONFIGURACAO = 1) VALORSOCIETARIO,
    case when (select count(distinct C.VALORSOCIETARIO) from PATCFGBEM C
               where C.CODIGOBEM = P.CODIGOBEM and C.TIPODEPRECIACAO <> 1 and C.TIPOCONFIGURACAO = 1) > 1 then E.TOTALSOCIETARIO end REVISTO
from PATBEM P left join (
    select CODIGOBEM, max(case when TIPODEPRECIACAO = 1 then DATAFINAL end) DATAFINALFISCAL,
        max(case when TIPODEPRECIACAO <> 1 then DATAFINAL end) DATAFINALSOCIETARIO,
        cast(sum(case when TIPODEPRECIACAO = 1 and DATAFINAL <= :pDataFinal then %1 end) as numeric(18,2)) SALDOENCARGO,
        cast(sum(case when TIPODEPRECIACAO <> 1 and DATAFINAL <= :pDataFinal then %1 end) as numeric(18,2)) SALDOSOCIETARIO,
        cast(sum(case when TIPODEPRECIACAO <> 1 then %1 end) as numeric(18,2)) TOTALSOCIETARIO
    from PATENCCONTACONTABIL where TIPOCONFIGURACAO = 1 group by CODIGOBEM) E on E.CODIGOBEM = P.CODIGOBEM
where P.CODIGOEMPRESA = :pCODIGOEMPRESA and P.SITUACAO in (0, 4, 5, 6))";
// Replaces every %1 in the query above, so that the sums are net: 100 of type 1 and 30 of type 2
// give 70. A type in neither list counts as 0.
constexpr const char *SQLValorComSinal = "case when TIPOENCARGO in (1, 6) then VALOR when TIPOENCARGO in (2, 3, 7) then -VALOR else 0 end";

/// With the date from which it holds.
std::pair<TnSituacaoBem, TDateTime> PegarSituacaoBem(const TnClientDataSet &saldo)
{
    // VALORBEM adds up the allocations that are still open and falls back to the purchase value
    // when there are none.
    const double valor = saldo["VALORBEM"].AsFloat(), comprado = saldo["VALOR"].AsFloat();
    // With one book value, the part that was sold is taken off in proportion: bought for 1000, 600
    // left and a book value of 900 give 540. A purchase value of 0 can't be divided by, so the
    // factor is then 1. With several book values REVISTO is the total of all months, so the
    // balance reaches it when no charge is left after the date.
    const double valorSocietario = !saldo["REVISTO"].IsNull()
        ? saldo["REVISTO"].AsFloat()
        : RoundValor(saldo["VALORSOCIETARIO"].AsFloat() * (comprado == 0 ? 1 : valor / comprado));
    // The comparison is exact. It relies on the sums being cast to two decimals in the query and
    // on the scaled value being rounded.
    const bool fiscal = saldo["SALDOENCARGO"].AsFloat() == valor;
    // An asset without this book has 0 on both sides, and would pass for spent if 0 weren't
    // excluded.
    const bool societario = valorSocietario != 0 && saldo["SALDOSOCIETARIO"].AsFloat() == valorSocietario;
    const TDateTime fimFiscal = saldo["DATAFINALFISCAL"].AsDateTime(), fimSocietario = saldo["DATAFINALSOCIETARIO"].AsDateTime();
    // This has to be tested before the single books, and the asset is only spent in both when the
    // later one ends.
    if (fiscal && societario)
        return {nsbDepreciadoAmbos, std::max(fimFiscal, fimSocietario)};
    if (fiscal)
        return {nsbDepreciadoFiscal, fimFiscal};
    if (societario)
        return {nsbDepreciadoSocietario, fimSocietario};
    // The stored date goes back unchanged, so that for an asset in use only a different situation
    // leads to an update.
    return {nsbEmUso, saldo["DATASITUACAO"].AsDateTime()};
}

}

void RegerarEncargos(int64_t codigoBem, TDateTime dataInicial)
{
    TnTransacao transacao;
    const IBem bem = TnPatRepositorioBem::BemPeloCodigo(codigoBem);
    RegerarNaMemoria(bem, dataInicial);
    // The save has to come before the credits, which load the charges from the database and would
    // otherwise follow the old ones.
    TnPatRepositorioBem::SalvarAlteracoes(bem);
    RegerarCreditosDaDepreciacao(bem, dataInicial);
    transacao.Commit();
}

void RegerarEncargos(const IBem &bem, TDateTime dataInicial)
{
    RegerarNaMemoria(bem, dataInicial);
    // This writes to the database at once, while the asset itself is still only changed in memory.
    RegerarCreditosDaDepreciacao(bem, dataInicial);
}

void Movimentar(int64_t codigoBem, TDateTime data, const std::function<void(const IBem &)> &movimento)
{
    TnTransacao transacao;
    const IBem bem = TnPatRepositorioBem::BemPeloCodigo(codigoBem);
    // The movement changes the allocations first, since the new charges have to be made from them.
    movimento(bem);
    RegerarNaMemoria(bem, data);
    TnPatRepositorioBem::SalvarAlteracoes(bem);
    // Credits in instalments are split by allocation, and a movement changes allocations. So all
    // kinds are made again here, not just those that follow depreciation.
    RegerarCreditosDaconBem(codigoBem, data);
    transacao.Commit();
}

double PegarEncargoAcumuladoParaConfiguracao(const IConfiguracao &configuracao, TDateTime dataFinal)
{
    const IBem bem = TnPatRepositorioBem::BemPeloCodigo(configuracao->CodigoBem);
    for (const IConfiguracao &gravada : bem->Configuracoes)
        bem->Configuracoes.Remove(gravada);
    bem->Configuracoes.Add(configuracao);
    // The stored months stay, and none of them may count twice.
    TDateTime inicio = configuracao->DataInicial;
    // Moves the start past the last stored month of the same book. A configuration from 10 January
    // with stored months up to 31 March starts on 1 April, and without stored months it keeps 10
    // January.
    for (const IEncargo &encargo : bem->EncargosContabeis)
        if (encargo->TipoEncargo == ntePeriodo && configuracao->MesmoLivro(*encargo))
            inicio = std::max(inicio, IncMonth(StartOfTheMonth(encargo->DataFinal)));
    bem->EncargosContabeis.LimparEncargosApartir(inicio, *configuracao, true);
    TnPatFactoryGerador::GeradorEncargo()->RegerarEncargos(bem, inicio);
    // The total covers both the stored months before inicio and the ones just made, up to
    // dataFinal.
    return bem->EncargosContabeis.ValorTotal(*configuracao, dataFinal);
}

void AtualizarDataFinalCFGs(int64_t codigoBem)
{
    TnTransacao transacao;
    // The three conditions exclude each other, so a configuration belongs to one book and never
    // closes one of another.
    for (const char *livro :
         {"TIPODEPRECIACAO = 1", "TIPODEPRECIACAO <> 1 and TIPOCONFIGURACAO = 1", "TIPODEPRECIACAO <> 1 and TIPOCONFIGURACAO = 2"}) {
        const auto linhas =
            ExecutarSQL(QString("select CODIGOCFGBEM, DATAINICIAL, DATAFINAL from PATCFGBEM where CODIGOBEM = :pCODIGOBEM and %1 "
                                "order by DATAINICIAL desc, CODIGOCFGBEM desc")
                            .arg(livro),
                        {codigoBem});
        // Runs from the newest configuration to the oldest. fim is empty at first, which leaves
        // the newest open, and then holds the day before the start just read. Starts on 1 January
        // 2020 and 1 July 2021 give the older one an end on 30 June 2021.
        for (TDateTime fim; !linhas->Eof(); linhas->Next()) {
            // Rows that already have the right end aren't written.
            if ((*linhas)["DATAFINAL"].AsDateTime() != fim)
                UpDateValorCampo("PATCFGBEM", "DATAFINAL", fim, "CODIGOCFGBEM = :CODIGO", {(*linhas)["CODIGOCFGBEM"].AsVariant()});
            fim = (*linhas)["DATAINICIAL"].AsDateTime() - 1;
        }
    }
    transacao.Commit();
}

void AtualizarTotalmenteDepreciados(int64_t empresa, TDateTime data)
{
    TnTransacao transacao;
    // The date stands twice in the query but is passed once, ahead of the company, in the order in
    // which the names first appear.
    for (const auto saldos = ExecutarSQL(QString(SQLSaldos).arg(SQLValorComSinal), {data, empresa}); !saldos->Eof(); saldos->Next()) {
        const TnClientDataSet &saldo = *saldos;
        const auto [situacao, desde] = PegarSituacaoBem(saldo);
        // An empty date never causes an update by itself. It is written only along with a changed
        // situation.
        if (situacao != saldo["SITUACAO"].AsInteger() || (desde && desde != saldo["DATASITUACAO"].AsDateTime()))
            ExecutarSQLDireto("update PATBEM set SITUACAO = ?, DATASITUACAO = ? where CODIGOBEM = ?",
                              {situacao, desde, saldo["CODIGOBEM"].AsVariant()});
    }
    transacao.Commit();
}

void AtualizarValorSocietarioAlocacoes(int64_t codigoBem, double valorSocietario)
{
    UpDateValorCampo(
        "PATBEMCONTACONTABIL", "VALORSOCIETARIO", valorSocietario,
        "CODIGOBEM = :BEM and CODIGOBEMCONTACONTABIL = (select max(U.CODIGOBEMCONTACONTABIL) from PATBEMCONTACONTABIL U where U.CODIGOBEM = :BEM)",
        {codigoBem});
}

void AtualizarBensCIAPFiscal(int64_t empresa)
{
    TnTransacao transacao;
    const auto linhas = ExecutarSQL("select H.CODIGOBEM, L.CODIGOESTAB, L.CHAVELCTOBEM from LCTOBEM L join PATHISTORICOCONVERSAO H "
                                    "on H.CODIGOPATRIMONIOOBJCTB = L.CODIGOPATRIMONIOOBJCTB and H.CODIGOEMPRESA = L.CODIGOEMPRESA "
                                    "where L.CODIGOEMPRESA = :EMPRESA order by 2, 3, 1",
                                    {empresa});
    // If an entry matches several converted assets, each is written in turn and the highest code
    // stays, because the rows are sorted by CODIGOBEM last. Codes 10 and 12 leave 12.
    for (; !linhas->Eof(); linhas->Next())
        UpDateValorCampo("LCTOBEM", "CODIGOBEM", (*linhas)["CODIGOBEM"].AsVariant(),
                         "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVELCTOBEM = :CHAVE",
                         {empresa, (*linhas)["CODIGOESTAB"].AsVariant(), (*linhas)["CHAVELCTOBEM"].AsVariant()});
    transacao.Commit();
}

void VerificaSeBemPertenceEmpresa(int64_t codigoBem, int64_t empresa)
{
    // Code and company are tested together, so the message is the same for an asset that doesn't
    // exist and for one of another company.
    if (!PegarTemRegistro("PATBEM", "CODIGOEMPRESA = :EMPRESA and CODIGOBEM = :BEM", {empresa, codigoBem}))
        throw Exception(QString("O lançamento %1 não existe ou pertence a outra empresa!").arg(codigoBem));
}

bool PossuiMovimentoAposData(int64_t codigoBem, TDateTime data)
{
    // The word passed in completes both the table and the date column, as in
    // PATBAIXABEMCONTACONTABIL and DATABAIXA. Without a date the limit is day 1, so that
    // practically any movement counts.
    const auto possui = [&](const char *movimento) {
        return PegarTemRegistro(
            QString("PATBEMCONTACONTABIL PC join PAT%1BEMCONTACONTABIL BC on PC.CODIGOBEMCONTACONTABIL = BC.CODIGOBEMCONTACONTABIL")
                .arg(movimento),
            QString("PC.CODIGOBEM = :BEM and BC.DATA%1 > :DIA").arg(movimento), {codigoBem, data ? data : TDateTime::DeDias(1)});
    };
    return codigoBem != 0 && (possui("BAIXA") || possui("TRANSF"));
}

bool EhUltimaBaixaDoDia(int64_t controle)
{
    // Only the numbers are compared, not days or assets. A control that isn't stored also gives
    // true if it is above all the others.
    return !PegarTemRegistro("PATBAIXABEMCONTACONTABIL", "CODIGOCONTROLEBAIXA > :CONTROLE", {controle});
}
// Code 0, an asset not saved yet, is answered without a query.
bool BemAglutinado(int64_t codigoBem) { return codigoBem != 0 && PegarTemRegistro("PATAGLUTINACAO", "CODIGOBEM = :BEM", {codigoBem}); }
bool BemOriginadoAglutinacao(int64_t codigoBem)
{
    return codigoBem != 0 && PegarTemRegistro("PATAGLUTINACAO", "CODIGOBEMAGLUTINADO = :BEM", {codigoBem});
}
bool PossuiConfiguracaoFiscal(int64_t codigoBem)
{
    return PegarTemRegistro("PATCFGBEM", "CODIGOBEM = :BEM and TIPODEPRECIACAO = 1", {codigoBem});
}
bool NaoPossuiBensCadastrados(int64_t empresa) { return !PegarTemRegistro("PATBEM", "CODIGOEMPRESA = :EMPRESA", {empresa}); }

QString DescrisaoOrigemContabil(const QString &origem)
{
    // An origin is a single character, so a longer or empty text matches no item. Upper and lower
    // case differ.
    for (const auto &item : nPatSConsts::LISTA_ORIGEM_CONTABILIZACAO)
        if (origem == QChar(item.ORIGEM))
            return item.DESCRISAO;
    return {};
}

double CalcularQuotaMensalFiscal(double valor, double percentualEncargo)
{
    // A temporary configuration with only the rate does the calculation, and the value comes in as
    // the charge's base. Nothing is loaded or saved.
    return TConfiguracaoFiscal({.PercentualEncargo = percentualEncargo}).CalcularValorEncargo({.Valor = valor}, {});
}

double CalcularQuotaMensalLinhaReta(double valor, double vidaUtil)
{
    // Here the value belongs to the configuration, next to the useful life, and the base stays
    // empty.
    return TConfiguracaoLinhaReta({.VidaUtil = vidaUtil, .Valor = valor}).CalcularValorEncargo({}, {});
}

void AbrirDMPatBemParaCodigo(int64_t codigoBem)
{
    if (codigoBem == 0)
        return;
    auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnPatDMPatBem", "Servico"));
    TnClientDataSet &bens = cadastro.nClientDataSet;
    // Whatever company is chosen, and as the asset is now.
    cadastro.SetEscolha("CodigoEmpresa", PegarValorCampo("PATBEM", "CODIGOEMPRESA", "CODIGOBEM = :BEM", {codigoBem}));
    // Closing and opening again makes the form read the chosen company and the current data
    // instead of rows loaded earlier.
    bens.Close();
    cadastro.nClientDataSetOpen();
    // The range works on the index fields, so the index has to be set before it.
    bens.SetIndexFieldNames("CODIGOBEM");
    bens.SetRange({codigoBem});
    // Set up before the form is shown, so that the range is lifted even if showing it raises.
    // Otherwise the shared dataset would stay limited to this asset.
    const auto todos = qScopeGuard([&] {
        bens.Cancel(); // or lifting the range would post it, where nothing may raise
        bens.CancelRange();
    });
    ShowModal(cadastro);
}

}
