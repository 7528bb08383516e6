/*
 * Fills cdsFaturamento with one row for each month: revenue, purchases, profit and margin of a
 * company, on request also in a currency. Executar copies the parameters to members, which the
 * other methods read, so these must be set first. GerarFaturamento then walks the months; for
 * each, CriarCDSTotalCFOP has another process total the establishments by operation, and Somar
 * adds each total to the month's row. That row is the dataset's current one, the link between
 * GerarFaturamento and Somar.
 */
#include "nFisDPGerarFaturamento_U.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nSemControles.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nFisDPGerarFaturamento_U {

namespace {
// The numbers run from 501 to 505, and the code tests them as ranges: revenue comes before
// opCompras, purchases from there to opOutrasCompras. 507 is only a kind of revenue, which reads
// 501 and 503 and keeps the services in a column of their own.
enum { opFederal = 501, opEstadual, opServicos, opCompras, opOutrasCompras, ServicosAParte = 507 };
}

void TnFisDPGerarFaturamento::Executar()
{
    TnDPFiscalInterno::Executar();
    CodigoEmpresa = Campo("pCodigoEmpresa").AsInteger();
    DataInicial = Campo("pDataInicial").AsDateTime();
    DataFinal = Campo("pDataFinal").AsDateTime();
    CodigoMoeda = Param("pCodigoMoeda").AsInteger();
    TipoFaturamento = Param("pTipoFaturamento").AsInteger();
    if (TipoFaturamento == 0)
        TipoFaturamento = opFederal;
    // Only a run with a form is checked and warned about. Without one, missing rules just leave
    // zeros in the months.
    if (Form())
        ExigirRegras();
    IndexarMoeda = Param("pIndexarMoeda").AsBoolean();

    const TnSemControles semControles(cdsFaturamento);
    LimparCDS(cdsFaturamento);
    if (CodigoMoeda) // anew each time: one may have been keyed since
        CriarCurMoeda();
    GerarFaturamento();
    cdsFaturamento.First();
}

/// Each establishment has rules of its own, and each kind of revenue its operation. Who has none for purchases wants the revenue alone.
void TnFisDPGerarFaturamento::ExigirRegras()
{
    const auto temRegra = [this](int de, int ate) {
        return PegarTemRegistro("CFOPREGRA", "CODIGOEMPRESA = :EMPRESA and CODIGOOPERACAOFIS between :DE and :ATE",
                                {CodigoEmpresa, de, ate});
    };
    // Any rule from 501 to 505 is enough to go on; only a company with none of them is stopped
    // here.
    if (!temRegra(opFederal, opOutrasCompras))
        throw EnLinkDM("Nenhuma natureza diz ainda o que é faturamento. Inclua em \"Regras dos Totais\" a operação (501 é o faturamento "
                       "federal) e a sua regra, como vlrContabil.",
                       "TnFisDMCFOP");
    // No total is asked for under 507 itself, so the rule looked for is that of 501.
    const int operacao = TipoFaturamento == ServicosAParte ? int(opFederal) : int(TipoFaturamento);
    AvisarSemRegra("SAI", "saídas", operacao, operacao);
    if (temRegra(opCompras, opOutrasCompras))
        AvisarSemRegra("ENT", "entradas", opCompras, opOutrasCompras);
}

void TnFisDPGerarFaturamento::AvisarSemRegra(const QString &lado, const QString &documentos, int de, int ate)
{
    // Rules of natures under which nothing was bought or sold give no amounts. A branch that only has bills, transfers and the like has
    // bought no goods.
    const QString mercadorias = lado == "ENT"
        ? " and count(case when cast(C.CODIGOCFOP as varchar(10)) similar to '[123](1[0-2]_|40[13]|65[123])%' then 1 end) > 0"
        : "";
    // The left joins keep lines without a rule, and count(R.CODIGOCFOP) = 0 finds the
    // establishments where no line has one; a single match keeps an establishment out of the
    // warning. For purchases a line such as 1102, 2403 or 3652 is needed too, while 1152 or 1253
    // doesn't count as goods. The period is widened to whole months, as the totals are.
    const auto semRegra =
        ExecutarSQL(QString("select S.CODIGOESTAB from LCTOFIS%1 S "
                            "left join LCTOFIS%1CFOP C on C.CODIGOEMPRESA = S.CODIGOEMPRESA and C.CHAVELCTOFIS%1 = S.CHAVELCTOFIS%1 "
                            "left join CFOPREGRA R on R.CODIGOEMPRESA = C.CODIGOEMPRESA and R.CODIGOESTAB = C.CODIGOESTAB "
                            "and R.CODIGOCFOP = C.CODIGOCFOP and R.CODIGOOPERACAOFIS between :OPERACAO and :OUTRA "
                            "where S.CODIGOEMPRESA = :EMPRESA and S.DATALCTOFIS between :DE and :ATE and coalesce(S.CANCELADA, '0') <> '1'")
                            .arg(lado)
                        + FiltroInclusion("S.CODIGOESTAB", Param("pCodigoEstab").AsString()) + " group by 1 having count(R.CODIGOCFOP) = 0"
                        + mercadorias + " order by 1",
                    {de, ate, CodigoEmpresa, StartOfTheMonth(DataInicial), EndOfTheMonth(DataFinal).Data()});
    QStringList filiais;
    semRegra->ForEach([&] { filiais << semRegra->Fields(0).AsString(); });
    if (!filiais.isEmpty())
        Msg(ntMsgAviso,
            QString("Ficaram fora as %1 da(s) filial(is) %2: em suas naturezas, \"Regras dos Totais\" não tem a operação %3.")
                .arg(documentos, filiais.join(", "))
                .arg(de));
}

void TnFisDPGerarFaturamento::CriarCurMoeda()
{
    curMoeda = ExecutarSQL("select DATACOTACAO, VALORCOTACAO from COTACAO where CODIGOMOEDA = :CodigoMoeda order by DATACOTACAO desc",
                           {CodigoMoeda});
}

double TnFisDPGerarFaturamento::Cotacao(TDateTime dia) const
{
    // The quotations come newest first, so the first one not after the day is the latest known.
    // With quotations of 28 February and 5 April, 31 March gets that of February. The cursor
    // serves all months and has to be rewound each time.
    for (curMoeda->First(); !curMoeda->Eof(); curMoeda->Next())
        if (curMoeda->Fields(0).AsDateTime() <= dia)
            return curMoeda->Fields(1).AsFloat();
    // No quotation up to that day; Somar then leaves the indexed columns at 0.
    return 0;
}

// Expects the first day of a month. It is a multimap because several establishments can bring the
// same operation; their values are added only in Somar.
std::multimap<int64_t, double> TnFisDPGerarFaturamento::CriarCDSTotalCFOP(TDateTime mes)
{
    // Created at the first month and used again for all others.
    if (!FDMTotal)
        FDMTotal = ExigirDMNovo<TnDMPowerParamGrid>("TnFisDPGerarTotalCFOP");
    FDMTotal->LimparParamsINI();
    FDMTotal->Param("pCodigoEmpresa") = CodigoEmpresa;
    FDMTotal->Param("pDataInicial") = mes;
    FDMTotal->Param("pDataFinal") = EndOfTheMonth(mes).Data();
    // Purchases are always asked for, whatever the kind of revenue, since the profit needs them.
    FDMTotal->Param("pCodigoOperacaoFis") = TipoFaturamento == ServicosAParte
        ? MontarInclusao(VariantList{opFederal, opServicos, opCompras, opOutrasCompras})
        : MontarInclusao(VariantList{TipoFaturamento, opCompras, opOutrasCompras});

    std::multimap<int64_t, double> totais;
    const auto estabs = ExecutarSQL("select CODIGOESTAB from ESTAB where CODIGOEMPRESA = :EMPRESA"
                                        + FiltroInclusion("CODIGOESTAB", Param("pCodigoEstab").AsString()) + " order by CODIGOESTAB",
                                    {CodigoEmpresa});
    // One run for each establishment, as each run replaces the rows of the one before; they are
    // therefore copied to totais at once.
    for (; !estabs->Eof(); estabs->Next()) {
        FDMTotal->Param("pCodigoEstab") = estabs->Fields(0).AsInteger();
        FDMTotal->Executar();
        for (TnClientDataSet &total = FDMTotal->nClientDataSet; !total.Eof(); total.Next())
            totais.emplace(total["CODIGOOPERACAOFIS"].AsInteger(), total["VALORTOTAL"].AsFloat());
    }
    return totais;
}

void TnFisDPGerarFaturamento::GerarFaturamento()
{
    // Months count in full: a period from 15 January to 20 March gives three rows, each with the
    // totals of its whole month.
    for (TDateTime mes = StartOfTheMonth(DataInicial); mes <= DataFinal; mes = IncMonth(mes)) {
        const auto totais = CriarCDSTotalCFOP(mes);
        const double cotacao = IndexarMoeda && CodigoMoeda ? Cotacao(EndOfTheMonth(mes)) : 0;
        // Appended before any total is known, so a month without movement still has its row of
        // zeros, and Somar has a current row to edit.
        cdsFaturamento.AppendRecord({mes, 0, 0, 0, 0, 0, 0, 0});
        for (const auto &[operacao, valor] : totais)
            if (operacao >= opFederal && operacao <= opOutrasCompras)
                Somar(operacao, valor, cotacao);
    }
}

void TnFisDPGerarFaturamento::Somar(int64_t operacao, double valor, double cotacao)
{
    TnClientDataSet &mes = cdsFaturamento;
    const bool aParte = operacao == opServicos && TipoFaturamento == ServicosAParte;
    // 504 and 505 go to purchases, and 503 goes to TotalServ only under kind 507. Asked for as the
    // kind itself, 503 is the revenue.
    TField &total = mes[operacao >= opCompras ? "TotalCompras" : aParte ? "TotalServ" : "TotalFaturado"];
    mes.Edit();
    total = total.AsFloat() + valor;

    // Worked out again from the running totals at each call, so the order of the operations
    // doesn't matter and the last call leaves the final figures. TotalServ has no part in the
    // profit.
    const double faturado = mes["TotalFaturado"].AsFloat(), compras = mes["TotalCompras"].AsFloat(), lucro = RoundValor(faturado - compras);
    if (cotacao > 0) {
        mes["TotalFaturadoInx"] = RoundValor(faturado / cotacao, 4);
        mes["TotalComprasInx"] = RoundValor(compras / cotacao, 4);
    }
    // Revenue of 200 and purchases of 150 give a profit of 50 and a margin of 25. With no revenue
    // and the same purchases the margin is -100, and with neither, or with negative revenue, it is
    // 0.
    mes["TotalLucro"] = lucro;
    // Without revenue there is no margin to speak of, but for the loss of everything that was bought.
    mes["PercentualLucro"] = faturado > 0 ? RoundValor(lucro * 100 / faturado) : faturado == 0 && compras > 0 ? -100 : 0;
    mes.Post();
}

N_CLASSE(TnFisDPGerarFaturamento);

}
