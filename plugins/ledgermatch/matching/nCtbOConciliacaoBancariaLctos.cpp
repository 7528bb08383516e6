/*
 * Loads the two sides of a reconciliation, the bank's lines and the ledger account's entries, with
 * their balances for a period. The saldos classes obtain opening balance, debits, credits and
 * closing balance and show them through Exibir. The loaders open a query in AbrirLancamentos,
 * which automatic matching also uses alone, and in Carregar copy it to a grid with signed amounts,
 * a group ID and a running balance. That balance starts from SALDOANTERIOR, so the saldos have to
 * be loaded first.
 */
#include "nCtbOConciliacaoBancaria_U.h"
#include "nPrograma.h"
#include "nUtil.h"

namespace nCtbOConciliacaoBancaria_U {

namespace {

using TnSaldos = std::array<double, 4>;
// Mostrar holds its setters in the order of TnSaldos: opening, debit, credit, closing. nomes in
// Exibir follows the same order, so they have to change together.
struct TnLado {
    const char *Nome;
    std::array<void (IFPConciliacaoBancaria::*)(double), 4> Mostrar;
};
using F = IFPConciliacaoBancaria;
constexpr TnLado Extrato{
    "ExtratoBancario",
    {&F::SetExtratoBancarioSaldoInicial, &F::SetExtratoBancarioDebito, &F::SetExtratoBancarioCredito, &F::SetExtratoBancarioSaldoFinal}};
constexpr TnLado Contabil{
    "LctoContabil",
    {&F::SetLctoContabilSaldoInicial, &F::SetLctoContabilDebito, &F::SetLctoContabilCredito, &F::SetLctoContabilSaldoFinal}};

void Exibir(const TnLado &lado, const TnSaldos &saldos, IFPConciliacaoBancaria *form, TnWidgetContainer *widgets)
{
    static constexpr const char *nomes[] = {"SaldoInicial", "Debito", "Credito", "SaldoFinal"};
    // In the cloud the text goes to a widget such as "ExtratoBancarioDebito"; without widgets the
    // form's setter is used, and with neither nothing is shown.
    for (size_t i = 0; i < saldos.size(); ++i)
        if (EhCloud() && widgets)
            widgets->Value[QString(lado.Nome) + nomes[i]] = FormatFloat(FormatoValor, saldos[i]);
        else if (form)
            (form->*lado.Mostrar[i])(saldos[i]);
}

VariantList Valores(const TConciliacaoBancariaParams &params)
{
    // The order is that in which :EMPRESA, :CONTA, :INICIO and :FIM first appear in both
    // AbrirLancamentos queries.
    return {params.CodigoEmpresa, params.CodigoContaBancaria, params.DataInicial, params.DataFinal};
}

/// 1 for an account that grows with debits, else -1.
int Natureza(int64_t empresa, int64_t conta)
{
    // A classification of "2.1.03" gives group 2 and so the column NATURGRUPO2. toInt answers 0
    // for an empty text or a letter, which is refused before a column name is made of it.
    const int grupo =
        PegarValorCampo("PLANOESPEC", "CLASSIFCONTA", "CODIGOEMPRESA = ? and CONTACTB = ?", {empresa, conta}).AsString().left(1).toInt();
    if (grupo == 0)
        throw EConvertError(QString("A classificação da conta %1 não começa com o número de um grupo.").arg(conta));
    return PegarValorCampo("CFGPLANOESPEC", QString("NATURGRUPO%1").arg(grupo), "CODIGOEMPRESA = ?", {empresa}).AsInteger() == 1 ? 1 : -1;
}

void GravarSaldo(TnClientDataSet &grid, TnLinhaMap &linha, double saldo)
{
    grid.Edit();
    linha.SALDO = saldo;
    grid.Post();
}

}

QString Identidade(const VariantList &chave)
{
    // The key itself: no two groups can get one ID, as they could from a checksum.
    QStringList partes;
    // An entry's own ID has two parts and a line's five, so they cannot meet. TnSeparacao compares
    // IDs made from a record's values with those made from fields, so a part must give the same
    // text either way.
    for (const Variant &parte : chave)
        partes << parte.AsString();
    return partes.join(';');
}

// ---- the statement

TDateTime TnConciliacaoBancariaLctosBancariosSaldos::PegarDataSaldo()
{
    return PegarValorCampo("BANCOCONTASALDO", "DATASALDO", "CODIGOCONTABANCARIA = ?", {params.CodigoContaBancaria}).AsDateTime();
}

void TnConciliacaoBancariaLctosBancariosSaldos::Carregar()
{
    // The stored balance is that at the beginning of its day: what lies between it and the period leads from one to the other.
    saldos = ExecutarSQL(
        "select CODIGOCONTABANCARIA, sum(ANTERIOR) SALDOANTERIOR, sum(DEBITO) DEBITO, sum(CREDITO) CREDITO from ("
        "select CODIGOCONTABANCARIA, VALOR ANTERIOR, 0 DEBITO, 0 CREDITO from BANCOCONTASALDO where CODIGOCONTABANCARIA = :CONTA "
        "union all select B.CODIGOCONTABANCARIA, C.NATURLCTO * C.VALORLCTO * case "
        "when C.DATALCTOBANC < :INICIO and (S.DATASALDO is null or C.DATALCTOBANC >= S.DATASALDO) then 1 "
        "when C.DATALCTOBANC >= :INICIO and C.DATALCTOBANC < S.DATASALDO then -1 else 0 end, "
        "case when C.DATALCTOBANC between :INICIO and :FIM and C.NATURLCTO = 1 then C.VALORLCTO else 0 end, "
        "case when C.DATALCTOBANC between :INICIO and :FIM and C.NATURLCTO = -1 then C.VALORLCTO else 0 end "
        "from CONCBANCLCTO C join BANCOCONTA B on B.CODIGOEMPRESA = C.CODIGOEMPRESA and B.CODIGOESTAB = C.CODIGOESTAB "
        "and B.CONTACTB = C.CONTACTB left join BANCOCONTASALDO S on S.CODIGOCONTABANCARIA = B.CODIGOCONTABANCARIA "
        "where B.CODIGOCONTABANCARIA = :CONTA) PARTES group by CODIGOCONTABANCARIA",
        {params.CodigoContaBancaria, params.DataInicial, params.DataFinal});
    // With 100 stored for the 10th and lines of +30 from the 10th to the 14th, a period from the
    // 15th opens with 130. For a period from the 5th, lines of +20 from the 5th to the 9th are
    // taken off again, giving 80. Without a stored date, the lines before the period make up the
    // opening balance.
    const double anterior = (*saldos)["SALDOANTERIOR"].AsFloat(), debito = (*saldos)["DEBITO"].AsFloat(),
                 credito = (*saldos)["CREDITO"].AsFloat();
    Exibir(Extrato, {anterior, debito, credito, RoundValor(anterior + debito - credito)}, form, widgets);
}

std::unique_ptr<TnClientDataSet> TnConciliacaoBancariaLctosBancarios::AbrirLancamentos()
{
    // Lines reach their bank account through BANCOCONTA, by company, establishment and ledger
    // account. %1 drops the reconciled ones when ExibirLctoConciliado is 0.
    return ExecutarSQL(
        QString("select C.CODIGOEMPRESA, C.CODIGOESTAB, C.CONTACTB, C.DATALCTOBANC, C.SEQLCTOBANC, C.CODIGOCATLAN, C.DESCRBANCO, "
                "C.NUMERODCTO, C.VALORLCTO, C.NATURLCTO, C.CONCILLCTOCTB, C.CHAVELCTOCTB from CONCBANCLCTO C join BANCOCONTA B "
                "on B.CODIGOEMPRESA = C.CODIGOEMPRESA and B.CODIGOESTAB = C.CODIGOESTAB and B.CONTACTB = C.CONTACTB "
                "where C.CODIGOEMPRESA = :EMPRESA and B.CODIGOCONTABANCARIA = :CONTA and C.DATALCTOBANC between :INICIO and :FIM %1 "
                "order by C.DATALCTOBANC, C.DESCRBANCO, C.SEQLCTOBANC")
            .arg(params.ExibirLctoConciliado == 0 ? "and C.CONCILLCTOCTB <> '1'" : ""),
        Valores(params));
}

void TnConciliacaoBancariaLctosBancarios::Carregar()
{
    const auto lidas = AbrirLancamentos();
    const auto &lida = lidas->PegarMapper<TCurLctosBancariosMap>();
    auto &linha = grid->PegarMapper<TClientDataSetLctosBancariosMap>();
    grid->EmptyDataSet();
    lidas->ForEach([&] {
        grid->Append();
        // Brings over the fields that are not set by hand below, such as SEQLCTOBANC, which the
        // index needs.
        SincronizeDataSetValues(*lidas, *grid);
        linha.SELECIONADO = 0;
        linha.DATA = lida.DATALCTOBANC;
        linha.DESCRICAOBANCARIA = lida.DESCRBANCO;
        linha.CATEGORIA = lida.CODIGOCATLAN;
        linha.DOCUMENTO = lida.NUMERODCTO;
        linha.VALOR = double(lida.NATURLCTO.AsInteger()) * lida.VALORLCTO.AsFloat();
        linha.CONCILIADO = lida.CONCILLCTOCTB.AsInteger();
        // Same parts and order as in the function Chave used for parting. Entries linked to the
        // line get this ID as well, which makes them one group.
        linha.ID = Identidade({lida.CODIGOEMPRESA.AsVariant(), lida.CODIGOESTAB.AsVariant(), lida.CONTACTB.AsVariant(),
                               lida.DATALCTOBANC.AsVariant(), lida.SEQLCTOBANC.AsVariant()});
        grid->Post();
    });
    // The index comes before the balances, as the running sum follows the order of the rows. From
    // an opening 100, lines of 50 and -30 show 150 and 120.
    grid->SetIndexFieldNames("DATA;DESCRICAOBANCARIA;SEQLCTOBANC");
    double saldo = (*saldos)["SALDOANTERIOR"].AsFloat();
    grid->ForEach([&] { GravarSaldo(*grid, linha, saldo += linha.VALOR.AsFloat()); });
    grid->First();
}

// ---- the ledger account

IConciliacaoBancariaLctosContabeisSaldos &TnConciliacaoBancariaLctosContabeisSaldos::Carregar()
{
    const Variant conta = PegarValorCampo("BANCOCONTA", "CODIGOESTAB, CONTACTB", "CODIGOEMPRESA = ? and CODIGOCONTABANCARIA = ?",
                                          {params.CodigoEmpresa, params.CodigoContaBancaria});
    contaCtb = conta[1].AsInteger();
    processo = ExigirDMNovo<TnDMPowerParamGrid>("TnCtbDPGerarSaldoCtbIndividual");
    processo->Param("pCodigoEmpresa") = params.CodigoEmpresa;
    processo->Param("pCodigoEstab") = conta[0];
    processo->Param("pContaCtb") = conta[1];
    processo->Param("pDataInicial") = params.DataInicial;
    processo->Param("pDataFinal") = params.DataFinal;
    for (const char *nome : {"pCodigoMoeda", "pRelacionarEstab", "pTipoAgruparData", "pTotalizarSintetica", "pConsiderarFiltroLctoCtb"})
        processo->Param(nome) = "0";
    processo->Executar();
    // ExibirSaldos finds contaCtb through this index with FindKey.
    GetCurSaldos().SetIndexFieldNames("CONTACTB");
    return *this;
}

void TnConciliacaoBancariaLctosContabeisSaldos::ExibirSaldos()
{
    // The zeros stay, and are shown, when the result has no row for the account.
    TnSaldos valores{};
    if (TnClientDataSet &saldos = GetCurSaldos(); saldos.FindKey({contaCtb}))
        valores = {saldos["SALDOANTERIOR"].AsFloat(), saldos["DEBITO"].AsFloat(), saldos["CREDITO"].AsFloat(),
                   saldos["SALDOATUAL"].AsFloat()};
    Exibir(Contabil, valores, form, widgets);
}

// An entry paired with two lines comes in two rows, one without a pair in a single row with null
// line fields. ORIGEM tells on which side the bank account stands, and the mark of that side
// decides whether the entry is open; a null mark counts as open.
std::unique_ptr<TnClientDataSet> TnConciliacaoBancariaLctosContabeis::AbrirLancamentos()
{
    // A transfer between two banks has a mark and links for each of them.
    return ExecutarSQL(
        QString("select L.CODIGOEMPRESA, L.CHAVELCTOCTB, L.DATALCTOCTB, L.COMPLHIST, L.VALORLCTOCTB, L.LCTOCONCILDEB, L.LCTOCONCILCRED, "
                "BC.CONTACTB, C.CODIGOESTAB, C.DATALCTOBANC, C.SEQLCTOBANC, "
                "case when BC.CONTACTB = L.CONTACTBDEB then 'D' else 'C' end ORIGEM, L.CODIGOHISTCTB, L.NUMERODCTO from LCTOCTB L "
                "join BANCOCONTA BC on BC.CODIGOEMPRESA = L.CODIGOEMPRESA and BC.CODIGOESTAB = L.CODIGOESTAB "
                "and (BC.CONTACTB = L.CONTACTBDEB or BC.CONTACTB = L.CONTACTBCRED) "
                "left join CONCBANCLCTOBANC C on C.CODIGOEMPRESA = L.CODIGOEMPRESA and C.CHAVELCTOCTB = L.CHAVELCTOCTB "
                "and C.CODIGOESTAB = BC.CODIGOESTAB and C.CONTACTB = BC.CONTACTB "
                "where L.CODIGOEMPRESA = :EMPRESA and BC.CODIGOCONTABANCARIA = :CONTA and L.DATALCTOCTB between :INICIO and :FIM %1 "
                "order by L.DATALCTOCTB, L.COMPLHIST, L.CHAVELCTOCTB")
            .arg(params.ExibirLctoConciliado == 0
                     ? "and coalesce(case when BC.CONTACTB = L.CONTACTBDEB then L.LCTOCONCILDEB else L.LCTOCONCILCRED end, '0') <> '2'"
                     : ""),
        Valores(params));
}

void TnConciliacaoBancariaLctosContabeis::Carregar()
{
    const auto lidos = AbrirLancamentos();
    const auto &lido = lidos->PegarMapper<TCurLctosContabeisMap>();
    auto &lcto = grid->PegarMapper<TClientDataSetLctosContabeisMap>();
    grid->EmptyDataSet();
    lidos->ForEach([&] {
        grid->Append();
        SincronizeDataSetValues(*lidos, *grid);
        lcto.SELECIONADO = 0;
        lcto.CODIGO = lido.CHAVELCTOCTB;
        lcto.DATA = lido.DATALCTOCTB;
        lcto.HISTORICO = lido.COMPLHIST;
        // A credit of 80 becomes -80, the sign of a line for money going out, so that both grids
        // can be compared directly.
        lcto.VALOR = (lido.ORIGEM.AsString() == "C" ? -1 : 1) * lido.VALORLCTOCTB.AsFloat();
        // With a link the entry takes the line's ID; without one it forms a group of its own.
        lcto.ID = lido.SEQLCTOBANC.IsNull()
            ? Identidade({lido.CODIGOEMPRESA.AsVariant(), lido.CHAVELCTOCTB.AsVariant()})
            : Identidade({lido.CODIGOEMPRESA.AsVariant(), lido.CODIGOESTAB.AsVariant(), lido.CONTACTB.AsVariant(),
                          lido.DATALCTOBANC.AsVariant(), lido.SEQLCTOBANC.AsVariant()});
        if ((lido.ORIGEM.AsString() == "D" ? lido.LCTOCONCILDEB : lido.LCTOCONCILCRED).AsString() == "2")
            lcto.CONCILIADO = 1;
        grid->Post();
    });
    grid->SetIndexFieldNames("DATA;HISTORICO;VALOR;CODIGO");
    CalcularSaldos();
    grid->First();
}

// Keeps a running balance per account, in the order of the grid's index. With an opening 500, a
// credit of 80 stands as -80: Natureza -1 turns it round and gives 580, Natureza 1 gives 420.
void TnConciliacaoBancariaLctosContabeis::CalcularSaldos()
{
    struct TnConta {
        double Saldo = 0;
        int Sinal = 1;
        std::set<int64_t> Somados; ///< an entry has a row for each of its lines, and counts once
    };
    std::map<int64_t, TnConta> contas;
    auto &lcto = grid->PegarMapper<TClientDataSetLctosContabeisMap>();
    grid->ForEach([&] {
        const int64_t codigo = lcto.CONTACTB.AsInteger();
        // Opening balance and sign are fetched once per account, as Natureza alone costs two
        // queries.
        if (!contas.contains(codigo))
            contas[codigo] = {saldos->Lookup("CONTACTB", codigo, "SALDOANTERIOR").AsFloat(), Natureza(params.CodigoEmpresa, codigo), {}};
        TnConta &conta = contas[codigo];
        // insert reports false for an entry seen before, so its further rows show the balance
        // without adding the amount again.
        if (conta.Somados.insert(lcto.CODIGO.AsInteger()).second)
            conta.Saldo += conta.Sinal * lcto.VALOR.AsFloat();
        GravarSaldo(*grid, lcto, conta.Saldo);
    });
}

}
