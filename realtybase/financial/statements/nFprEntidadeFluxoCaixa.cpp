/*
 * Fills the cash flow by day and, when asked for, its detail by person, and reads the balances
 * from before the period. CarregarItens empties both tables and then appends open titles, sales
 * instalments, cash entries and invoice instalments; the index on Data merges these loads into
 * date order. Each load turns its rows into the same four amounts. CarregarSaldoAnterior and
 * CarregarItensCC stand apart from this run and each reopen a dataset of their own.
 */
#include "nFprEntidadeFluxoCaixa.h"
#include "nFprFuncoes_U.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

using namespace nFprFuncoes_U;
using namespace nFprTipos;

namespace nFprEntidadeFluxoCaixa {

namespace {

/// Instalments that another module keeps in a table of its own, T.
struct TnFonte {
    TOrigemLctoCaixa Origem;
    const char *Descricao;
    bool Paga;
    // SQL fragments. Pessoa, Vencimento and Aberto bring their own table alias; Situacao doesn't,
    // because the query puts "T." before it.
    QString Tabelas, Pessoa, Vencimento, Situacao, Aberto;
    Variant OutroLado = 0; ///< in the day's line
};

// What is open is the amount less the rows of the table's BAIXA companion, times fator. With an
// amount of 1000, an adjustment of 100 and 400 written off: (1000 - 400) * (1 + 100 / 1000) = 660.
// chave must tell the rows of one sale apart, or the write-offs of one would also reduce another.
// The coalesce around the sum keeps an instalment without write-offs from turning null.
TnFonte DeVendas(const char *descricao, bool paga, const QString &tabela, const QStringList &chave, const QString &valor,
                 const QString &situacao, const Variant &outroLado = 0, const char *fator = "1")
{
    const QString daVenda = "X.CODIGOESCRIT = T.CODIGOESCRIT and X.CODIGOVENDA = T.CODIGOVENDA";
    QString baixas = "select sum(X.VALORBAIXA) from " + tabela + "BAIXA X where " + daVenda;
    for (const QString &coluna : chave)
        baixas += QString(" and X.%1 = T.%1").arg(coluna);
    // Who pays is named by the header, who is paid by each row.
    return {olVendas,
            descricao,
            paga,
            tabela + " T" + (paga ? QString() : " left join " + tabela + "CAB C on " + QString(daVenda).replace("X.", "C.")),
            paga ? "T.CODIGOPESSOAFIN" : "C.CODIGOPESSOAFIN",
            "T.DATAVENCIMENTO",
            situacao,
            QString("(T.%1 - coalesce((%2), 0)) * %3").arg(valor, baixas, fator),
            outroLado};
}

std::vector<TnFonte> Fontes()
{
    // A transfer has the person in its key beside the instalment, since two payees of one
    // instalment would otherwise share their write-offs. Invoice instalments need no such sum:
    // SALDOPAGAR is taken as the open amount.
    return {
        DeVendas("Comissão a Receber", false, "VENDACOMISSAORECEBER", {"CODIGOCOMISSAOREC"}, "VALOR", "SITUACAODOC", {}),
        DeVendas("Comissão a Pagar", true, "VENDACOMISSAOPAGAR", {"CODIGOCOMISSAOPAG"}, "VALORCOMISSAO", "SITUACAODOC", {}),
        // What is open of an instalment is asked for with its part of the adjustment.
        DeVendas("Parcelas a Receber", false, "VENDAPARCELARECEBER", {"CODIGOPARCELA"}, "VALOR", "SITUACAO", 0,
                 "(1 + coalesce(cast(T.VALORACRESCIMOCONTRATUAL as double precision) / nullif(T.VALOR, 0), 0))"),
        DeVendas("Repasses a pagar", true, "VENDAPARCELAREPASSE", {"CODIGOPARCELA", "CODIGOPESSOAFIN"}, "VALORREPASSE", "SITUACAODOC"),
        {olIncorporacao, "Parcela a Pagar - Incorporação", true,
         "NOTAENTRADAPARCELA T join NOTAENTRADA C on C.CODIGOESCRIT = T.CODIGOESCRIT and C.CODIGONOTAENT = T.CODIGONOTAENT",
         "C.CODIGOPESSOAFIN", "T.DATAVENCIMENTOPARC", "SITUACAOPGTOPARC", "T.SALDOPAGAR"},
    };
}

/// To receive, received, to pay, paid.
using TnValores = std::array<Variant, 4>;

// The two realised columns are 0 and the opposite open column gets outro: a debt of 50 gives
// empty, 0, 50, 0 by default.
TnValores EmAberto(bool paga, double valor, const Variant &outro = {}) { return {paga ? outro : valor, 0, paga ? valor : outro, 0}; }

// A credit entry counts as paid, any other as received. The opposite realised column stays empty,
// and both open columns get abertos.
TnValores Realizado(const TnClientDataSet &caixa, const char *coluna, const Variant &abertos = {})
{
    const bool pago = caixa["TIPOMOVCAIXA"].AsInteger() == ncCredito;
    const Variant valor = caixa[coluna].AsFloat();
    return {abertos, pago ? Variant() : valor, abertos, pago ? valor : Variant()};
}

// Values go in by position, so they must keep the order of FieldDefs in the constructor; the two
// empty ones are the balance columns.
void AddDia(TnClientDataSet &dados, const TField &data, const TnValores &v, const QString &descricao)
{
    dados.AppendRecord({data.AsVariant(), v[0], v[1], v[2], v[3], Variant(), Variant(), descricao});
}

// Person and name come from the current row of the dataset that owns data, so the query behind it
// must deliver CODIGOPESSOAFIN and NOME.
void AddDetalhe(TnClientDataSet &dados, const TField &data, const TnValores &v, const Variant &historico = {})
{
    const TnClientDataSet &linha = data.DataSet();
    dados.AppendRecord(
        {data.AsVariant(), linha["CODIGOPESSOAFIN"].AsVariant(), linha["NOME"].AsVariant(), v[0], v[1], v[2], v[3], historico});
}

// The text begins with "and", so it can only follow an existing condition; for office 0 it adds
// nothing and all offices are read.
QString DoEscritorio(const QString &coluna, int64_t codigoEscrit)
{
    return codigoEscrit != 0 ? " and " + ValorParaSQL(coluna, "=", codigoEscrit) : QString();
}

void Ler(TnClientDataSet &dados, const QString &sql, const VariantList &valores)
{
    dados.Close();
    dados.CommandText = sql;
    dados.Params = valores;
    dados.Open();
}

}

TnItensFluxoCaixa::TnItensFluxoCaixa()
{
    CdsDados.FieldDefs = {{"Data", ftDate},  {"Receber", ftFloat},        {"Recebido", ftFloat},       {"Pagar", ftFloat},
                          {"Pago", ftFloat}, {"SaldoSemLimite", ftFloat}, {"SaldoComLimite", ftFloat}, {"Descricao", ftString, 100}};
    CdsDadosDet.FieldDefs = {{"Data", ftDate},     {"CodigoPessoaFin", ftInteger}, {"Nome", ftString, 100},
                             {"Receber", ftFloat}, {"Recebido", ftFloat},          {"Pagar", ftFloat},
                             {"Pago", ftFloat},    {"DescrHistCtb", ftString, 100}};
    for (TnClientDataSet *dados : {&CdsDados, &CdsDadosDet}) {
        dados->CreateDataSet();
        dados->SetIndexFieldNames("Data");
    }
}

// Emptying first keeps a second call from adding to the rows of the first.
void TnItensFluxoCaixa::CarregarItens()
{
    const std::vector<int64_t> origens = StrToIntArray(OrigemLcto, ";");
    EmptyDataSetCDS(CdsDados);
    EmptyDataSetCDS(CdsDadosDet);
    CarregarTitulos(origens);
    CarregarParcelas(origens, olVendas);
    CarregarCaixa();
    CarregarParcelas(origens, olIncorporacao);
    CdsDados.First();
    CdsDadosDet.First();
}

void TnItensFluxoCaixa::CarregarTitulos(const std::vector<int64_t> &origens)
{
    const QString sql = SelectTitulos(origens, CodigoEscrit, DataInicial, DataFinal, TipoRctoPgtoExibir != exLctoBaixado, "DTREPASSE");
    if (sql.isEmpty())
        return;
    const auto pagos =
        ExecutarSQL("select T.CODIGOESCRIT, T.CODIGOTITULO, sum(B.VLRPAGO) PAGO from TITULOS T "
                    "join TITULOSBAIXA B on B.CODIGOESCRIT = T.CODIGOESCRIT and B.CODIGOTITULO = T.CODIGOTITULO "
                    "where T.DTVENCTO between :DE and :ATE"
                        + DoEscritorio("T.CODIGOESCRIT", CodigoEscrit) + " group by T.CODIGOESCRIT, T.CODIGOTITULO order by 1, 2",
                    {DataInicial.Data(), DataFinal.Data()});
    const auto titulos = ExecutarSQL(sql);
    for (const TnClientDataSet &t = *titulos; !t.Eof(); titulos->Next()) {
        const bool paga = t["OPERACAO"].AsInteger() == -1;
        double valor = t["VALOR"].AsFloat(); // of one to pay, what is open
        // These titles come with their full amount, so receipts are taken off here: 1000 less 300
        // gives 700. Locate stands last in the condition because it moves pagos to the row that
        // PAGO is then read from; without receipts it finds nothing and the amount stays whole.
        if (!paga && PegarProduto() == 2 && t["ORIGEM"].AsInteger() == olLocacao
            && pagos->Locate("CODIGOESCRIT;CODIGOTITULO", VariantList{t["CODIGOESCRIT"].AsVariant(), t["CODIGOTITULO"].AsVariant()}))
            valor = RoundValor(valor - (*pagos)["PAGO"].AsFloat());
        QString descricao = TemDados("Título: ", t["CODIGOTITULO"].AsString());
        if (t["CODIGORECIBO"].AsInteger() > 0)
            Add(descricao, "Recibo: " + t["CODIGORECIBO"].AsString(), "  ");
        AddDia(CdsDados, t["DTVENCIMENTO"], EmAberto(paga, valor), descricao);
        if (DetalharCliFor)
            AddDetalhe(CdsDadosDet, t["DTVENCIMENTO"], EmAberto(paga, valor));
    }
}

void TnItensFluxoCaixa::CarregarParcelas(const std::vector<int64_t> &origens, TOrigemLctoCaixa origem)
{
    if (!InIntArray(origem, origens))
        return;
    for (const TnFonte &f : Fontes()) {
        if (f.Origem != origem)
            continue;
        // Situation and office are looked up in T, so each source must give its main table that
        // alias. The left join keeps instalments whose person isn't found.
        const auto parcelas = ExecutarSQL(
            QString("select %1 VENCIMENTO, %2 CODIGOPESSOAFIN, P.NOME, %3 ABERTO from %4 "
                    "left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = %2 where T.%5 in (1, 2) and %1 between :DE and :ATE%6 order by 1")
                .arg(f.Vencimento, f.Pessoa, f.Aberto, f.Tabelas, f.Situacao, DoEscritorio("T.CODIGOESCRIT", CodigoEscrit)),
            {DataInicial.Data(), DataFinal.Data()});
        for (const TnClientDataSet &p = *parcelas; !p.Eof(); parcelas->Next()) {
            // Rounding comes first, or a tiny remainder of the floating-point arithmetic in Aberto
            // would pass the comparison with 0.
            const double aberto = RoundValor(p["ABERTO"].AsFloat());
            if (aberto == 0) // an invoice's instalment has no situation for "paid"
                continue;
            AddDia(CdsDados, p["VENCIMENTO"], EmAberto(f.Paga, aberto, f.OutroLado), f.Descricao);
            if (DetalharCliFor)
                AddDetalhe(CdsDadosDet, p["VENCIMENTO"], EmAberto(f.Paga, aberto, 0));
        }
    }
}

void TnItensFluxoCaixa::CarregarCaixa()
{
    // Both selects get the same filters, so that the day's sums and the details are asked for the
    // same entries.
    const auto ler = [this](auto select) {
        return ExecutarSQL(select(OrigemLcto, CodigoEscrit, CodigoConta, TipoOperacao, DataInicial, DataFinal));
    };
    for (const auto dias = ler(SelectRecebimentosEPagamentos); !dias->Eof(); dias->Next())
        AddDia(CdsDados, (*dias)["DATACAIXA"], Realizado(*dias, "SOMA"), "Recebimento/Pagamento");
    if (!DetalharCliFor)
        return;
    for (const auto itens = ler(SelectDetRecebimentosEPagamentos); !itens->Eof(); itens->Next())
        AddDetalhe(CdsDadosDet, (*itens)["DATACAIXA"], Realizado(*itens, "VALORCAIXA", 0), (*itens)["DESCRHISTCTB"].AsVariant());
}

// The sign comes from TIPOMOVCAIXA: 500 with 1 and 200 with -1 give 300. Entries on DataInicial
// itself belong to the period and are left out. With no entries there is still a row, whose sum is
// null.
void TnItensFluxoCaixa::CarregarSaldoAnterior()
{
    Ler(CdsSaldoAnterior,
        "select sum(C.VALORCAIXA * C.TIPOMOVCAIXA) SOMA from FPRCAIXA C join FPRCONTA T on T.CODIGOCONTA = C.CODIGOCONTA "
        "where C.CODIGOESCRIT = :ESCRIT and C.DATACAIXA < :DATA and T.MODALIDADECONTA <> 0"
            + FiltroInclusion("C.CODIGOCONTA", CodigoConta) + FiltroInclusion("C.ORIGEMLCTOCAIXA", OrigemLcto),
        {CodigoEscrit, DataInicial.Data()});
}

// The balance is a subquery for each account, so an account without entries is still listed, with
// 0. The office filters twice: entries by their own office, accounts by their owner.
void TnDadosContasCorrentes::CarregarItensCC()
{
    Ler(CdsDadosCC,
        "select T.CODIGOCONTA, T.DESCRCONTA, coalesce(B.LIMITE, 0) LIMITE, "
        "coalesce((select sum(C.VALORCAIXA * C.TIPOMOVCAIXA) from FPRCAIXA C where C.CODIGOCONTA = T.CODIGOCONTA and C.DATACAIXA < :DATA"
            + DoEscritorio("C.CODIGOESCRIT", CodigoEscrit) + FiltroInclusion("C.ORIGEMLCTOCAIXA", OrigemLcto)
            + "), 0) SALDO, T.CODIGOPESSOACONTA, T.CODIGOCONTABANC from FPRCONTA T "
              "left join PESSOACONTABANC B on B.CODIGOPESSOAFIN = T.CODIGOPESSOACONTA and B.CODIGOCONTABANC = T.CODIGOCONTABANC "
              "where T.MODALIDADECONTA <> 0"
            + DoEscritorio("T.CODIGOPESSOACONTA", CodigoEscrit) + FiltroInclusion("T.CODIGOCONTA", CodigoConta) + " order by T.DESCRCONTA",
        {DataInicial.Data()});
}

}
