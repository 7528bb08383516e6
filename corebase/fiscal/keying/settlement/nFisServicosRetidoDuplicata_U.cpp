/*
 * Spreads the taxes withheld on an exit over the payments received for its instalments, and marks
 * how far each tax is settled. LerParcela completes the payment's data, CarregarRetidos brings a
 * row per tax with what earlier payments settled, and CalcularParte works out the new part. That
 * part becomes a row of LCTOFISSAIRETIDOPAGAMENTO, after which SITUACAO is worked out again from
 * the stored parts, so the insert has to come before the update. The financial integration builds
 * the same statements as a list without running them, and therefore carries the running totals
 * forward in memory.
 */
#include "nFisServicosRetidoDuplicata_U.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilCfgEmpresaFis_U.h"
#include "nUtilDB.h"
#include "nUtilISSQN_U.h"
#include <QMap>

using namespace nUtilCfgEmpresaFis_U;

namespace nFisServicosRetidoDuplicata_U {
namespace {

using TnServico = TnFisServicosRetidoDuplicata;
// These numbers are stored in TIPOIMPOSTO and matched there by the queries, so changing one would
// cut off the rows already written.
enum TnImposto { IRRF = 20, IRPJ = 21, ISSQN = 23, PIS = 24, COFINS = 25, CSLL = 26 };

// What one payment settles of one tax: its share of the exit's value and of the tax.
struct TnParte {
    double Base, Imposto;
};

// Example: an exit of 1000 with a tax of 15 and an instalment of 500, gross 500. A payment of 250
// is 50% of the instalment, so the base is 250, or 25% of the exit, and the tax part is 3.75. No
// part comes back if the instalment or the exit has no value, as both are divisors.
std::optional<TnParte> CalcularParte(const TnClientDataSet &retido, const TPagamentoDuplicataInfo &info)
{
    const double documento = retido["VALORCONTABIL"].AsFloat(), imposto = retido["VALORIMPOSTO"].AsFloat();
    if (info.ValorParcela == 0 || documento == 0)
        return {};
    // A discount settles the instalment as money does. The percentage is then applied to the gross
    // value, so an instalment of 985 that stands for 1000 gives a base of 1000 when 985 is paid.
    const double percentual = (info.VALOR + info.DESCONTO) * 100 / info.ValorParcela;
    const double base = RoundValor(info.ValorBruto * percentual / 100);
    // Each earlier part may have lost a cent to rounding, and interest brings more than the exit's value.
    constexpr double Arredondamentos = 0.05;
    // What is still missing of the tax, held at zero if more than the tax was already settled.
    const double falta = std::max(RoundValor(imposto - retido["TotalImpostoPago"].AsFloat()), 0.0);
    // The last part takes the remainder instead of its percentage, so that the parts add up to the
    // tax. A tax of 10.00 on an exit of 300 paid in three times 100 gives 3.33, 3.33 and then
    // 10.00 - 6.66 = 3.34.
    if (info.Completa || RoundValor(retido["TotalRecebido"].AsFloat() + base) >= RoundValor(documento - Arredondamentos))
        return TnParte{base, falta};
    // The cap keeps a part from going beyond what is missing.
    return TnParte{base, std::min(RoundValor(imposto * RoundValor(base * 100 / documento, 4) / 100), falta)};
}

// The arguments follow the placeholders of SqlLctoFisSaiRetido: 0 the column suffix, 1 the filter,
// 2 the tax code.
QStringList Selects(const TPagamentoDuplicataInfo &info, bool comISSQN)
{
    QStringList selects;
    for (const int64_t codigo : TnServico::MontarImpostosProcessar(info.CODIGOEMPRESA, comISSQN))
        selects << Format(TnServico::SqlLctoFisSaiRetido(),
                          {TnServico::GetDescrImposto(codigo), TnServico::GetFiltro(info, codigo), codigo});
    return selects;
}

// Gives '3' when the parts reach the tax, '2' when there is something but less, else '1'. Without
// parts the sum is null, both comparisons fail and '1' results. The condition must use the alias
// R.
QString SqlSituacao(int64_t codigo, const QString &condicao)
{
    return QString(
               "update LCTOFISSAIRETIDO R set SITUACAO%1 = (select case when sum(G.VALOR) >= R.VALOR%1 then '3' when sum(G.VALOR) > 0 then '2' else '1' end "
               "from LCTOFISSAIRETIDOPAGAMENTO G where G.CODIGOEMPRESA = R.CODIGOEMPRESA and G.CHAVELCTOFISSAI = R.CHAVELCTOFISSAI "
               "and G.TIPOIMPOSTO = %2) where %3")
        .arg(TnServico::GetDescrImposto(codigo), QString::number(codigo), condicao);
}

// The values must be passed in the order of the markers. The columns have no alias, which works in
// the joins because "using" merges the key columns.
const QString DaSaida = "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISSAI = :CHAVE",
              DaParcela =
                  "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVEDUPLICATASAI = :DUPLICATA and NUMEROPARCELA = :PARCELA";

// Each value needs its own coalesce, since a single null would make the whole sum null. INSS
// counts here although it isn't settled by payments, because it too lowers what the customer pays.
double TotalRetido(const VariantList &saida)
{
    QStringList impostos;
    for (const char *imposto : {"IRRF", "IRPJ", "PIS", "COFINS", "CSLL", "ISSQN", "INSS"})
        impostos << QString("coalesce(VALOR%1, 0)").arg(imposto);
    return PegarValorCampo("LCTOFISSAIRETIDO", impostos.join(" + "), DaSaida, saida).AsFloat();
}

// Five cents of tolerance: an instalment of 500.00 with 499.97 received is closed, since 499.95 is
// not above 499.97. The outer coalesce makes one without payments count as 0 received.
bool TemParcelaAberta(const VariantList &saida)
{
    return PegarTemRegistro(
        "DUPLICATASAIPARCELA P join DUPLICATASAI D using (CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI)",
        DaSaida
            + " and P.VALORPARCELA - 0.05 > (select coalesce(sum(coalesce(G.VALORPAGO, 0) + coalesce(G.VALORDESCONTO, 0)), 0) "
              "from DUPLICATASAIPGTO G where G.CODIGOEMPRESA = P.CODIGOEMPRESA and G.CODIGOESTAB = P.CODIGOESTAB "
              "and G.CHAVEDUPLICATASAI = P.CHAVEDUPLICATASAI and G.NUMEROPARCELA = P.NUMEROPARCELA)",
        saida);
}

// The option is looked up for the payment's date, and for the company and establishment set just
// before; these stay set in the object that ControleISSQN() returns.
bool ISSQNNoRecebimento(const TPagamentoDuplicataInfo &info)
{
    auto &opcao = nUtilISSQN_U::ControleISSQN();
    opcao.CodigoEmpresa = info.CODIGOEMPRESA;
    opcao.CodigoEstab = info.CODIGOESTAB;
    return opcao.ControlaRecebimento(opcao.ProcurarDataOpcao(info.DATAPAGAMENTO));
}

}

// Two independent settings of the company switch on the two groups of taxes; ISSQN is up to the
// caller. The list may be empty, and then nothing is read or updated.
std::vector<int64_t> TnFisServicosRetidoDuplicata::MontarImpostosProcessar(int64_t empresa, bool comISSQN)
{
    std::vector<int64_t> impostos;
    if (UtilCfgEmpresaFis().GetUsaPgtoSaiRetPisCofinsCsll(empresa) == prCompensacaoNaDuplicata)
        impostos = {PIS, COFINS, CSLL};
    if (UtilCfgEmpresaFis().GetUsaPgtoSaiRetido(empresa) == prCompensacaoNaDuplicata)
        impostos.insert(impostos.end(), {IRPJ, IRRF});
    if (comISSQN)
        impostos.push_back(ISSQN);
    return impostos;
}

// The name is the suffix of the columns VALOR, BASECALCULO, ALIQ and SITUACAO. A code that isn't
// in the map gets "ISSQN", so a new tax must be added here or it would use the ISSQN columns.
QString TnFisServicosRetidoDuplicata::GetDescrImposto(int64_t codigo)
{
    static const QMap<int64_t, QString> nomes = {{IRRF, "IRRF"}, {IRPJ, "IRPJ"}, {PIS, "PIS"}, {COFINS, "COFINS"}, {CSLL, "CSLL"}};
    return nomes.value(codigo, "ISSQN");
}

// Uses the aliases R and S of SqlLctoFisSaiRetido. Taxes without a value are left out, so they get
// no part.
QString TnFisServicosRetidoDuplicata::GetFiltro(const TPagamentoDuplicataInfo &info, int64_t codigo)
{
    return Format("R.VALOR%s > 0 and R.CODIGOEMPRESA = %d and S.CODIGOESTAB = %d and R.CHAVELCTOFISSAI = %d",
                  {GetDescrImposto(codigo), info.CODIGOEMPRESA, info.CODIGOESTAB, info.CHAVELCTOFISSAI});
}

// A template for Format, not a statement to run. The totals count the parts of the same exit and
// tax, and are 0 when there are none, so that the first part gets SEQ 1.
QString TnFisServicosRetidoDuplicata::SqlLctoFisSaiRetido()
{
    const auto pago = [](const QString &agregado) {
        return "(select coalesce(" + agregado
            + ", 0) from LCTOFISSAIRETIDOPAGAMENTO G where G.CODIGOEMPRESA = R.CODIGOEMPRESA "
              "and G.CHAVELCTOFISSAI = R.CHAVELCTOFISSAI and G.TIPOIMPOSTO = %2:s)";
    };
    return "select R.CODIGOEMPRESA, R.CHAVELCTOFISSAI, R.DATALCTOFIS, S.VALORCONTABIL, R.BASECALCULO%0:s BASECALCULO, R.VALOR%0:s VALORIMPOSTO, "
           "R.ALIQ%0:s Aliquota, "
        + pago("sum(G.BASECALCULO)") + " TotalRecebido, " + pago("sum(G.VALOR)") + " TotalImpostoPago, " + pago("max(G.SEQ)")
        + " UltimaSeq, %2:s TIPOIMPOSTO from LCTOFISSAIRETIDO R "
          "join LCTOFISSAI S on S.CODIGOEMPRESA = R.CODIGOEMPRESA and S.CHAVELCTOFISSAI = R.CHAVELCTOFISSAI "
          "join PESSOA P on P.CODIGOPESSOA = S.CODIGOPESSOA where %1:s";
}

// Null when the company settles none of these taxes by payment, so callers test the pointer first.
// ISSQN is left out here; the integration decides on it by payment.
std::unique_ptr<TnClientDataSet> TnFisServicosRetidoDuplicata::CarregarRetidos(const TPagamentoDuplicataInfo &info)
{
    const QStringList selects = Selects(info, false);
    return selects.isEmpty() ? nullptr : ExecutarSQL(selects.join(" union "));
}

// Returns an empty text when there is no part to record, which callers must not run.
QString TnFisServicosRetidoDuplicata::SqlInsertLctoFisSaiRetidoPagamento(const TnClientDataSet &retido, const TPagamentoDuplicataInfo &info)
{
    const auto parte = CalcularParte(retido, info);
    if (!parte)
        return {};
    // In the order of the column list below. SEQ numbers the parts of one tax, while SEQDUPLICATA,
    // with instalment and duplicate, leads back to the payment and lets DesfazerDosRecebimentos
    // find the part.
    const VariantList valores = {info.CODIGOEMPRESA,
                                 info.CHAVELCTOFISSAI,
                                 retido["TIPOIMPOSTO"].AsInteger(),
                                 retido["UltimaSeq"].AsInteger() + 1,
                                 info.DATAPAGAMENTO.Data(),
                                 parte->Base,
                                 info.CODIGOESTAB,
                                 parte->Imposto,
                                 info.NUMEROPARCELA,
                                 info.SEQ,
                                 info.CHAVEDUPLICATASAI};
    return "insert into LCTOFISSAIRETIDOPAGAMENTO (CODIGOEMPRESA, CHAVELCTOFISSAI, TIPOIMPOSTO, SEQ, DATAPAGAMENTO, BASECALCULO, CODIGOESTAB, "
           "VALOR, NUMEROPARCELA, SEQDUPLICATA, CHAVEDUPLICATASAI) values ("
        + ValorParaSQL(valores) + ')';
}

QString TnFisServicosRetidoDuplicata::SqlUpdateSituacaoLctoFisSaiRetido(int64_t codigo, const TPagamentoDuplicataInfo &info)
{
    return SqlSituacao(codigo,
                       Format("R.CODIGOEMPRESA = %d and R.CHAVELCTOFISSAI = %d and R.CODIGOESTAB = %d",
                              {info.CODIGOEMPRESA, info.CHAVELCTOFISSAI, info.CODIGOESTAB}));
}

void TnFisServicosRetidoDuplicata::PagarRetido(const TnClientDataSet &retido, const TPagamentoDuplicataInfo &info)
{
    if (const QString sql = SqlInsertLctoFisSaiRetidoPagamento(retido, info); !sql.isEmpty())
        ExecutarSQLDireto(sql);
}

void TnFisServicosRetidoDuplicata::AtualizarSituacaoImposto(int64_t codigo, const TPagamentoDuplicataInfo &info)
{
    ExecutarSQLDireto(SqlUpdateSituacaoLctoFisSaiRetido(codigo, info));
}

// Needs the exit's key and the instalment's values in "info", as LerParcela fills them; with
// ValorParcela 0 no part is written. The rows are different taxes, so the totals read at the start
// hold for the whole loop. A single commit covers all of them.
bool TnFisServicosRetidoDuplicata::EfetuarPagamentoSaidaRetidos(const TPagamentoDuplicataInfo &info)
{
    TnTransacao transacao;
    for (const auto retidos = CarregarRetidos(info); retidos && !retidos->Eof(); retidos->Next()) {
        PagarRetido(*retidos, info);
        AtualizarSituacaoImposto(retidos->FieldByName("TIPOIMPOSTO").AsInteger(), info);
    }
    transacao.Commit();
    return true;
}

void TnFisServicosRetidoDuplicata::AtualizarSituacaoRetidos(const TPagamentoDuplicataInfo &info)
{
    // ISSQN is included although CarregarRetidos skips it, so that its situation follows parts
    // that the integration recorded.
    for (const int64_t codigo : MontarImpostosProcessar(info.CODIGOEMPRESA, true))
        AtualizarSituacaoImposto(codigo, info);
}

// Goes by the date of the exit, not of the payments, and covers all establishments of the company.
void TnFisServicosRetidoDuplicata::AtualizarSituacaoReditosPeriodo(int64_t empresa, TDateTime dataInicial, TDateTime dataFinal)
{
    for (const int64_t codigo : MontarImpostosProcessar(empresa, true))
        ExecutarSQLDireto(SqlSituacao(codigo, "R.CODIGOEMPRESA = :EMPRESA and R.DATALCTOFIS between :INICIAL and :FINAL"),
                          {empresa, dataInicial, dataFinal});
}

bool TnFisServicosRetidoDuplicata::LerParcela(TPagamentoDuplicataInfo &info)
{
    const Variant parcela = PegarValorCampo("DUPLICATASAIPARCELA join DUPLICATASAI using (CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI)",
                                            "CHAVELCTOFISSAI, VALORPARCELA, VALORBRUTO", DaParcela,
                                            {info.CODIGOEMPRESA, info.CODIGOESTAB, info.CHAVEDUPLICATASAI, info.NUMEROPARCELA});
    // No value means that there is no such instalment, and "info" is left as it came.
    if (parcela[1].IsNull())
        return false;
    info.CHAVELCTOFISSAI = parcela[0].AsInteger();
    info.ValorParcela = parcela[1].AsFloat();
    const double bruto = parcela[2].AsFloat();
    // A gross value that is 0 or equals the instalment's counts as not given. ValorBrutoDaParcela
    // reads the key and the value set just above, so these must come first.
    info.ValorBruto = bruto != 0 && bruto != info.ValorParcela ? bruto : ValorBrutoDaParcela(info);

    const VariantList saida = {info.CODIGOEMPRESA, info.CHAVELCTOFISSAI};
    const double documento = PegarValorCampo("LCTOFISSAI", "VALORCONTABIL", DaSaida, saida).AsFloat(),
                 recebido = PegarValorCampo("DUPLICATASAIPGTO join DUPLICATASAI using (CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI)",
                                            "sum(coalesce(VALORPAGO, 0) + coalesce(VALORDESCONTO, 0))", DaSaida, saida)
                                .AsFloat();
    // Who withholds pays so much less, also of instalments that were keyed in full; else the last of them completes it.
    const double sobra = recebido + TotalRetido(saida) - documento;
    // With an exit of 1000 and 61.50 withheld, 938.50 received gives 0 and is complete even if
    // instalments of 1000 look open. 1000 received leaves 61.50 over, and then no instalment may
    // be open. 500 received is too little.
    info.Completa = documento > 0 && sobra > -0.05 && (sobra < 0.05 || !TemParcelaAberta(saida));
    return true;
}

// Removes the parts of one tax that have a stored payment behind them; others stay. SITUACAO isn't
// changed here, so it has to be worked out again afterwards.
void TnFisServicosRetidoDuplicata::DesfazerDosRecebimentos(int64_t empresa, int64_t saida, int64_t codigo)
{
    ExecutarSQLDireto(
        "delete from LCTOFISSAIRETIDOPAGAMENTO P where " + DaSaida
            + " and TIPOIMPOSTO = :IMPOSTO and exists (select 1 from DUPLICATASAIPGTO G where G.CODIGOEMPRESA = P.CODIGOEMPRESA "
              "and G.CODIGOESTAB = P.CODIGOESTAB and G.CHAVEDUPLICATASAI = P.CHAVEDUPLICATASAI "
              "and G.NUMEROPARCELA = P.NUMEROPARCELA and G.SEQ = P.SEQDUPLICATA)",
        {empresa, saida, codigo});
}

// Goes through the exit's receipts by date, as each part depends on those before it. The result
// tells whether there are receipts, not whether parts were written.
bool TnFisServicosRetidoDuplicata::PagarPelosRecebimentos(int64_t empresa, int64_t saida)
{
    const auto recebidos =
        ExecutarSQL("select CODIGOESTAB, CHAVEDUPLICATASAI, NUMEROPARCELA, SEQ, DATAPGTO, VALORPAGO, VALORDESCONTO "
                    "from DUPLICATASAIPGTO join DUPLICATASAI using (CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI) where "
                        + DaSaida + " order by DATAPGTO, CHAVEDUPLICATASAI, NUMEROPARCELA, SEQ",
                    {empresa, saida});
    for (TnClientDataSet &recebido = *recebidos; !recebido.Eof(); recebido.Next()) {
        TPagamentoDuplicataInfo info{.CODIGOEMPRESA = empresa,
                                     .CODIGOESTAB = recebido["CODIGOESTAB"].AsInteger(),
                                     .CHAVEDUPLICATASAI = recebido["CHAVEDUPLICATASAI"].AsInteger(),
                                     .NUMEROPARCELA = recebido["NUMEROPARCELA"].AsString(),
                                     .DATAPAGAMENTO = recebido["DATAPGTO"].AsDateTime(),
                                     .SEQ = recebido["SEQ"].AsInteger(),
                                     .VALOR = recebido["VALORPAGO"].AsFloat(),
                                     .DESCONTO = recebido["VALORDESCONTO"].AsFloat()};
        if (!LerParcela(info))
            continue;
        // The receipts are all stored already, so LerParcela would call each one complete and the
        // first would take the whole tax. Only the last may take the remainder.
        info.Completa &= recebido.RecNo() == recebido.RecordCount();
        // Read again for each receipt, so the totals include the parts just written. A receipt
        // that already has its part is skipped, so a second run doesn't double it.
        for (const auto retidos = CarregarRetidos(info); retidos && !retidos->Eof(); retidos->Next())
            if (!PegarTemRegistro("LCTOFISSAIRETIDOPAGAMENTO", DaParcela + " and SEQDUPLICATA = :SEQ and TIPOIMPOSTO = :IMPOSTO",
                                  {empresa, info.CODIGOESTAB, info.CHAVEDUPLICATASAI, info.NUMEROPARCELA, info.SEQ,
                                   retidos->FieldByName("TIPOIMPOSTO").AsInteger()}))
                PagarRetido(*retidos, info);
        AtualizarSituacaoRetidos(info);
    }
    return !recebidos->IsEmpty();
}

void TnFisServicosRetidoDuplicata::DesfazerPagamentos(const TPagamentoDuplicataInfo &info)
{
    TFieldsWhere onde;
    onde.Add("CODIGOEMPRESA", info.CODIGOEMPRESA);
    onde.Add("CODIGOESTAB", info.CODIGOESTAB);
    onde.Add("CHAVEDUPLICATASAI", info.CHAVEDUPLICATASAI);
    // Without an instalment number the payments of the whole duplicate are undone.
    if (!info.NUMEROPARCELA.isEmpty())
        onde.Add("NUMEROPARCELA", info.NUMEROPARCELA);
    LimpaRegistro("DUPLICATASAIPGTO", onde.Condicao, onde.Valores);
    LimpaRegistro("LCTOFISSAIRETIDOPAGAMENTO", onde.Condicao, onde.Valores);
    // Follows the deletes, because it counts the parts that are left. It goes by CHAVELCTOFISSAI,
    // which "info" must therefore have although the deletes don't use it.
    AtualizarSituacaoRetidos(info);
}

// Two instalments of 469.25 on an exit of 1000 with 61.50 withheld add up to 938.50, which is the
// net value, so each stands for 469.25 * 1000 / 938.50 = 500. Instalments with a gross value of
// their own are first taken off the exit's.
double TnFisServicosRetidoDuplicata::ValorBrutoDaParcela(const TPagamentoDuplicataInfo &info)
{
    const VariantList saida = {info.CODIGOEMPRESA, info.CHAVELCTOFISSAI};
    const double documento = PegarValorCampo("LCTOFISSAI", "VALORCONTABIL", DaSaida, saida).AsFloat();
    const QString semBruto = "coalesce(VALORBRUTO, 0) in (0, VALORPARCELA)";
    const Variant parcelas = PegarValorCampo("DUPLICATASAIPARCELA join DUPLICATASAI using (CODIGOEMPRESA, CODIGOESTAB, CHAVEDUPLICATASAI)",
                                             "sum(VALORPARCELA), sum(case when " + semBruto + " then 0 else VALORBRUTO end), sum(case when "
                                                 + semBruto + " then VALORPARCELA else 0 end)",
                                             DaSaida, saida);
    const double resto = documento - parcelas[1].AsFloat(), outras = parcelas[2].AsFloat();
    // If the instalments and the withheld taxes don't make up the exit's value, they weren't keyed
    // net, and the instalment's own value is returned.
    const bool completas = outras != 0 && resto > 0 && std::abs(parcelas[0].AsFloat() + TotalRetido(saida) - documento) < 0.05;
    return completas ? RoundValor(info.ValorParcela * resto / outras) : info.ValorParcela;
}

// ---- the financial integration

std::unique_ptr<TnClientDataSet> TnFisServicosRetidoDuplicataIntegracaoFin::CarregarRetidos(
    const std::vector<TPagamentoDuplicataInfo> &lista)
{
    constexpr size_t PorConsulta = 4; // a statement has room for only so many selects
    const QString chave = "CodigoEmpresa;ChaveLctoFisSai;TipoImposto";
    std::unique_ptr<TnClientDataSet> retidos;
    for (size_t inicio = 0; inicio < lista.size(); inicio += PorConsulta) {
        QStringList selects;
        for (size_t i = inicio; i < std::min(inicio + PorConsulta, lista.size()); ++i)
            selects << Selects(lista[i], ISSQNNoRecebimento(lista[i]));
        if (selects.isEmpty())
            continue;
        // Two instalments of one exit give identical rows, which "union" reduces to one per tax; a
        // repeated row would settle the same payment twice.
        auto lidos = ExecutarSQL(selects.join(" union "));
        if (retidos)
            MesclarCDS(*lidos, *retidos, chave);
        else
            (retidos = std::move(lidos))->SetIndexFieldNames(chave);
    }
    return retidos;
}

QStringList TnFisServicosRetidoDuplicataIntegracaoFin::GerarListaComandoPagamentoSaidaRetidos(
    const std::vector<TPagamentoDuplicataInfo> &lista)
{
    QStringList comandos;
    const auto lidos = CarregarRetidos(lista);
    if (!lidos)
        return comandos;
    TnClientDataSet &retido = *lidos;
    for (const TPagamentoDuplicataInfo &info : lista) {
        // Covers the first two fields of the index, which leaves the exit's rows, one per tax.
        retido.SetRange({info.CODIGOEMPRESA, info.CHAVELCTOFISSAI});
        for (retido.First(); !retido.Eof(); retido.Next()) {
            const auto parte = CalcularParte(retido, info);
            if (!parte)
                continue;
            // The insert works out the part again from the same row, so both must come before the
            // totals are raised. The commands have to run in the order of the list.
            comandos << SqlInsertLctoFisSaiRetidoPagamento(retido, info)
                     << SqlUpdateSituacaoLctoFisSaiRetido(retido["TIPOIMPOSTO"].AsInteger(), info);
            // The next instalment of this exit must see this one, which isn't written yet.
            TnEdicao edicao(retido);
            // After a first part of 500 the row has UltimaSeq 1 and TotalRecebido 500, so the next
            // instalment gets SEQ 2 and, reaching 1000 of 1000, the rest of the tax. None of these
            // fields is in the index, so the edit doesn't move the row.
            for (const auto &[total, valor] :
                 {std::pair{"UltimaSeq", 1.0}, {"TotalRecebido", parte->Base}, {"TotalImpostoPago", parte->Imposto}})
                retido[total] = retido[total].AsFloat() + valor;
            edicao.Post();
        }
    }
    return comandos;
}

}
