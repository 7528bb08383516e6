/*
 * Adds up an establishment's fiscal lines into rows keyed by CFOP, operation code, kind of tax and
 * first day of the period, and can replace the stored rows of TOTALCFOP with them. For a period,
 * the listing of lines fills cdsTotal, whose columns become rows of nClientDataSet; these rows are
 * then turned into formula variables, and the rules of the CFOPs append further rows. So the rows
 * must exist before the rules run, and FDataInicial and FDataFinal must hold the period being
 * computed, because queries and keys read them. The table is written once, after the last period.
 */
#include "nFisDPGerarTotalCFOP_U.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisDPListarLctoFisTotal_U.h"
#include "nFisSfuncoesCFOP_U.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nSemControles.h"
#include "nServicoArquivoMorto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

namespace nFisDPGerarTotalCFOP_U {

using namespace nFisDPListarLctoFisTotal_U;

namespace {

// Gives typed access to the current row of cdsTotal, so what it reads changes as that cursor
// moves.
struct TMapCdsTotal : TnMapa {
    N_CAMPO(TIPOIMPOSTO);
    N_CAMPO(CODIGOCFOP);
    N_CAMPO(CODIGOOPERACAOFIS);
    N_CAMPO(BASEIMPOSTO);
    N_CAMPO(VALORIMPOSTO);
    N_CAMPO(ISENTASIMPOSTO);
    N_CAMPO(OUTRASIMPOSTO);
    N_CAMPO(VALOREXVALORADICIONAL);

    double Tributos() const
    {
        // The accounting value is left out on purpose: GerarRegistros uses this sum to tell
        // whether a tax has anything besides it.
        return BASEIMPOSTO.AsFloat() + VALORIMPOSTO.AsFloat() + ISENTASIMPOSTO.AsFloat() + OUTRASIMPOSTO.AsFloat()
            + VALOREXVALORADICIONAL.AsFloat();
    }
};

// The codes from opContabil to opOutras must stay consecutive and in this order, because Atribuir
// subtracts opContabil to index the names of a tax. 565 is skipped, so opExcluido falls outside
// that range.
enum { opPrimeiroDetalhe = 550, opContabil = 560, opBase, opImposto, opIsentas, opOutras, opExcluido = 566, opForaDaSubTribut = 11407 };
constexpr std::pair<const char *, int> DosTotais[] = {{"VALORCONTABIL", opContabil}, {"BASEIMPOSTO", opBase},
                                                      {"VALORIMPOSTO", opImposto},   {"ISENTASIMPOSTO", opIsentas},
                                                      {"OUTRASIMPOSTO", opOutras},   {"VALOREXVALORADICIONAL", opExcluido}};

// Ties a column of the document to the operation code its rows get and to the formula variable
// that later receives them.
struct TnAdicional {
    const char *Coluna;
    int64_t Operacao;
    const char *Variavel;
};
constexpr TnAdicional Adicionais[] = {{"VLRDESC", 1060, "vlrDesc"},     {"VLRABATNTRIB", 1062, "vlrAbat"},
                                      {"VLRFRETE", 1064, "vlrFrete"},   {"VLRPEDAGIO", 1066, "vlrPedagio"},
                                      {"VLRSEGURO", 1068, "vlrSeguro"}, {"VLROUTRDESP", 1070, "vlrOutrDesp"}};

/// A tax's variables for the codes from opContabil to opOutras.
struct TnVariaveis {
    int64_t Tipo;
    const char *Nomes[5];
};
// A null name, written or left by a shorter list, means that the tax has no variable for that
// amount. Code 562 of tiICMS gives index 562 - 560 = 2, hence vlrICMS; code 563 of tiFunRural
// gives null and is ignored.
constexpr TnVariaveis Variaveis[] = {{tiICMS, {"vlrContICMS", "bsICMS", "vlrICMS", "IseICMS", "outICMS"}},
                                     {tiISS, {"vlrContISS", "bsISS", "vlrISS", "iseISS", "outISS"}},
                                     {tiIPI, {nullptr, "bsIPI", "vlrIPI", "iseIPI", "outIPI"}},
                                     {tiFunRural, {nullptr, "bsFunRural", "vlrFunRural"}},
                                     {tiSubTribut, {nullptr, "bsSubTribut", "vlrSubTribut"}},
                                     {tiPIS, {nullptr, nullptr, "vlrPISOutros"}},
                                     {tiCOFINS, {nullptr, nullptr, "vlrCOFINSOutros"}},
                                     {20, {nullptr, "bsIRRFret", "vlrIRRFret"}},
                                     {21, {nullptr, "bsIRPJret", "vlrIRPJret"}},
                                     {22, {nullptr, "bsINSSret", "vlrINSSret"}},
                                     {23, {nullptr, "bsISQNret", "vlrISQNret"}},
                                     {24, {nullptr, "bsPISret", "vlrPISret"}},
                                     {25, {nullptr, "bsCOFINSret", "vlrCOFINSret"}},
                                     {26, {nullptr, "bsCSLLret", "vlrCSLLret"}}};

// Feeds one row of totals into the formula variables. Variables with a name of their own are
// assigned, since a key has one row; vlrContabil, vlrCompl and vlrSubTribut gather several rows
// and are summed.
void Atribuir(TnClientDataSet &variaveis, int64_t operacao, int64_t tipo, double valor)
{
    const auto somar = [&](const char *nome) { variaveis[nome] = variaveis[nome].AsFloat() + valor; };
    if (operacao >= opContabil && operacao <= opOutras) {
        // An unknown tax or a null name leaves the variables untouched, and the branches below
        // aren't tried for these codes.
        const auto doTipo = std::ranges::find(Variaveis, tipo, &TnVariaveis::Tipo);
        const char *nome = doTipo == std::end(Variaveis) ? nullptr : doTipo->Nomes[operacao - opContabil];
        if (nome)
            variaveis[nome] = valor;
        // Only ICMS and ISS have a name for this code, so vlrContabil is the sum of their two
        // accounting values. GerarVariaveisFis takes off what both count.
        if (nome && operacao == opContabil)
            somar("vlrContabil");
    } else if (const auto adicional = std::ranges::find(Adicionais, operacao, &TnAdicional::Operacao); adicional != std::end(Adicionais)) {
        variaveis[adicional->Variavel] = valor;
    } else if (tipo == tiCompl) {
        somar("vlrCompl");
    } else if (tipo == tiSubTribut && operacao != opForaDaSubTribut) {
        // Substitution rows come under several operations, which add up here, except 11407.
        somar("vlrSubTribut");
    }
}

/// Of a kind of exclusion from the added value; 13 stands for two others and has none of its own.
Variant OperacaoDaExclusao(int64_t tipo)
{
    // Kind 21 shares the code of kind 15, which is 1034.
    if (tipo == 21)
        tipo = 15;
    // Codes run without a gap although 13 has none: 12 gives 1032 and 14 gives 1033. Passing 13
    // would give 1032, the code of 12, so the caller must handle it before. Outside 1 to 20 the
    // result is a null operation.
    return tipo < 1 || tipo > 20 ? Variant() : Variant(tipo + (tipo < 13 ? 1020 : 1019));
}

}

QStringList TnFisDPGerarTotalCFOP::VariaveisDasRegras()
{
    // These two are sums made by Atribuir; vlrCompl is in neither table and vlrContabil has no
    // entry of its own, so they are named here.
    QStringList nomes{"vlrContabil", "vlrCompl"};
    for (const TnVariaveis &doTipo : Variaveis)
        if (doTipo.Tipo <= tiSubTribut) // the others aren't listed
            for (const char *nome : doTipo.Nomes)
                if (nome)
                    nomes << nome;
    for (const TnAdicional &adicional : Adicionais)
        nomes << adicional.Variavel;
    return nomes;
}

// ---- the run

void TnFisDPGerarTotalCFOP::DataModuleCreate()
{
    TnDPFiscalInterno::DataModuleCreate();
    nClientDataSet["TipoImposto"].Definicao.NomesValores = NomesDosImpostos();
}

void TnFisDPGerarTotalCFOP::LimparParamsINI()
{
    TnDPFiscalInterno::LimparParamsINI();
    for (const char *nome : {"pCodigoEmpresa", "pCodigoEstab", "pDataInicial", "pDataFinal"})
        Param(nome) = "0";
}

void TnFisDPGerarTotalCFOP::ValidarDado()
{
    // Fills the four fields that the queries and keys below read, so it has to run before them.
    // Equal dates pass and make a period of one day.
    TnDPFiscalInterno::ValidarDado();
    FCodigoEmpresa = Param("pCodigoEmpresa").AsInteger();
    FCodigoEstab = Param("pCodigoEstab").AsInteger();
    FDataInicial = Param("pDataInicial").AsDate();
    FDataFinal = Param("pDataFinal").AsDate();
    if (FDataInicial > FDataFinal)
        throw EnParam("pDataFinal", "A data inicial não pode ser posterior a final.");
}

bool TnFisDPGerarTotalCFOP::Confirmar() const
{
    // The question is skipped only when pControlaMensagem is given and isn't 1, and then just for
    // runs without Action or in the cloud. A run from the menu outside the cloud asks whatever the
    // parameter says.
    if ((!Action || EhCloud()) && Param("pControlaMensagem").AsInteger(1) != 1)
        return true;
    return nMessageDlg("IMPORTANTE: Este procedimento é executado automaticamente nas apurações dos Impostos Estaduais, caso o "
                       "Estabelecimento não seja optante de nenhum Imposto Estadual continue a execução. Deseja realmente continuar?",
                       mtConfirmation, {"Sim", "Não"})
        == 0;
}

void TnFisDPGerarTotalCFOP::Executar()
{
    TnDPFiscalInterno::Executar();
    const bool gravar = Action || Param("pGravarTotal").AsBoolean();
    // Checked before the question and the computing, and only when stored rows are going to be
    // replaced.
    if (gravar)
        ServicoArquivoMorto().VerificaPeriodo(FCodigoEmpresa, FDataInicial, FDataFinal);
    // A refusal returns before the clearing, so the rows of an earlier run stay in nClientDataSet.
    if (!Confirmar())
        return;
    const TnSemControles semControles(nClientDataSet);
    LimparCDS(nClientDataSet);
    // EditarTotal searches with its six values in this order, and GerarVariaveisFis ranges over
    // the first three. Changing the order here breaks both.
    nClientDataSet.SetIndexFieldNames("CodigoEmpresa;CodigoEstab;CodigoCFOP;CodigoOperacaoFis;TipoImposto;DataInicial");
    if (Action) {
        // Assessments read a month: a part of one would pass for all of it, and several can't be told apart.
        const TDateTime ate = FDataFinal, de = StartOfTheMonth(FDataInicial);
        // The limits were saved because the loop overwrites both fields. From 10 January to 5
        // March it runs January, February and March whole, each with rows of its own.
        for (TDateTime mes = de; mes <= ate; mes = IncMonth(mes)) {
            FDataInicial = mes;
            FDataFinal = EndOfTheMonth(mes).Data();
            GerarPeriodo();
        }
        // FDataFinal already holds the end of the last month, so with this the fields span the
        // whole run again, and LimparTabela clears the stored rows of all its months.
        FDataInicial = de;
    } else {
        GerarPeriodo();
    }
    if (gravar)
        GravarTotalBanco();
    nClientDataSet.First();
}

void TnFisDPGerarTotalCFOP::GerarPeriodo()
{
    // The rows come first because both kinds of rules take their variables from them.
    GerarRegistros();
    TnRegra regra;
    regra.RegistrarFIS();
    GerarRegrasCFOP(regra);
    // With a filter of operations the caller wants just those rules, so the exclusions from the
    // added value are left out.
    if (Trim(Param("pCodigoOperacaoFis").AsString()).isEmpty())
        GerarRegrasValorAdicionado(regra);
}

// ---- rows from the documents

void TnFisDPGerarTotalCFOP::ExecutarListarFisTotal()
{
    const auto listar = ExigirDMNovo<TnFisDPListarLctoFisTotal>("TnFisDPListarLctoFisTotal");
    listar->LimparParamsINI();
    for (const char *nome : {"pControleDados", "pEntrada", "pSaida", "pListarICMS", "pListarISS", "pListarIPI", "pListarFunRural",
                             "pListarComplementar", "pListarSubTribut", "pListarChaveLcto", "pTratamentoAmbulanteRS"})
        listar->Param(nome) = "1";
    for (const char *nome : {"pCodigoEmpresa", "pCodigoEstab", "pTotalizaDetalheCFOP", "pSimplesNacional", "pIndPagto"})
        listar->Param(nome) = Param(nome);
    // The dates come from the fields and not from the parameters, because a run by months changes
    // the fields for each month.
    listar->Param("pDataInicial") = FDataInicial;
    listar->Param("pDataFinal") = FDataFinal;
    listar->Param("pTipoTotal") = "4";
    listar->Executar();
    // Kept in a member because SomarTotalExValorAdicional reads these totals again once the rows
    // are made. The next month replaces them.
    cdsTotal = CloneCDS(listar->cdsTotal);
}

/// What lines of both ICMS and ISS are worth, by CFOP: it is in the totals of each.
void TnFisDPGerarTotalCFOP::LerComuns()
{
    // The amounts are of one period, so those of the month before must go.
    comuns.clear();
    const QString pagto = Trim(Param("pIndPagto").AsString());
    for (const char *lado : {"ENT", "SAI"}) {
        const auto linhas = ExecutarSQL(
            QString(
                "select C.CODIGOCFOP, sum(C.VALORCONTABILIMPOSTO) from LCTOFIS%1CFOP C join LCTOFIS%1 L "
                "on L.CODIGOEMPRESA = C.CODIGOEMPRESA and L.CHAVELCTOFIS%1 = C.CHAVELCTOFIS%1 where C.CODIGOEMPRESA = :pCodigoEmpresa "
                "and C.CODIGOESTAB = :pCodigoEstab and C.DATALCTOFIS between :pDataInicio and :pDataFim and C.TIPOIMPOSTO = 3%2 group by 1")
                .arg(lado, pagto.isEmpty() ? QString() : " and " + ValorParaSQL("L.INDPAGTO", "=", pagto)),
            {FCodigoEmpresa, FCodigoEstab, FDataInicial, FDataFinal});
        // Entries and exits go into the same map, hence the addition.
        linhas->ForEach([&] { comuns[linhas->Fields(0).AsInteger()] += linhas->Fields(1).AsFloat(); });
    }
}

void TnFisDPGerarTotalCFOP::GerarRegistros()
{
    ExecutarListarFisTotal();
    LerComuns();
    const TMapCdsTotal &total = cdsTotal->PegarMapper<TMapCdsTotal>();
    const bool detalhar = Param("pTotalizaDetalheCFOP").AsString() == "1";
    std::set<int64_t> cfops;
    for (cdsTotal->First(); !cdsTotal->Eof(); cdsTotal->Next()) {
        const int64_t tipo = total.TIPOIMPOSTO.AsInteger(), cfop = total.CODIGOCFOP.AsInteger();
        // Other taxes with nothing but an accounting value make no rows. ICMS and ISS go on, since
        // their accounting value alone matters to vlrContabil.
        if (total.Tributos() == 0 && tipo != tiICMS && tipo != tiISS)
            continue;
        if (!total.CODIGOOPERACAOFIS.IsNull()) {
            // A row that has its operation brings one amount, the tax. It is assigned and not
            // added, so a second row of the same key would replace the first.
            EditarTotal(cfop, total.CODIGOOPERACAOFIS.AsInteger(), tipo) = total.VALORIMPOSTO.AsFloat();
            nClientDataSet.Post();
        } else if (tipo != tiSubTribut) { // that one comes again with its operations
            // One row of cdsTotal spreads into up to six rows, a code for each column.
            for (const auto &[coluna, operacao] : DosTotais)
                IncluirRegistro(coluna, operacao);
            // The code follows the position in ColunasDetalhe: the first column is 550, the third
            // 552. Reordering that list would change the meaning of stored codes.
            for (size_t i = 0; detalhar && i < ColunasDetalhe.size(); ++i)
                IncluirRegistro(ColunasDetalhe[i], opPrimeiroDetalhe + int64_t(i));
            // Gathers the CFOPs that may receive discount, freight and the like; those seen just
            // in rows with an operation don't enter.
            cfops.insert(cfop);
        }
    }
    if (!cfops.empty())
        IncluirRegistroVlrAdicional(cfops);
}

TField &TnFisDPGerarTotalCFOP::EditarTotal(int64_t cfop, int64_t operacao, int64_t tipo)
{
    // The first day of the period is part of the key, so the same CFOP, operation and tax in two
    // months keep separate rows.
    if (!nClientDataSet.FindKey({FCodigoEmpresa, FCodigoEstab, cfop, operacao, tipo, FDataInicial}))
        nClientDataSet.AppendRecord({FCodigoEmpresa, FCodigoEstab, cfop, operacao, tipo, FDataInicial, FDataFinal});
    nClientDataSet.Edit();
    // The row stays in edition: the caller has to set the amount and then call Post.
    return nClientDataSet["VALORTOTAL"];
}

void TnFisDPGerarTotalCFOP::Somar(int64_t cfop, int64_t operacao, int64_t tipo, double valor)
{
    TField &total = EditarTotal(cfop, operacao, tipo);
    // Rounding happens at each addition, so the total is built from rounded partial sums and not
    // rounded once at the end.
    total = RoundValor(total.AsFloat() + valor);
    nClientDataSet.Post();
}

/// Goods that leave to be sold elsewhere, and their return, are declared even with nothing.
void TnFisDPGerarTotalCFOP::IncluirRegistro(const char *coluna, int64_t operacao)
{
    const TMapCdsTotal &total = cdsTotal->PegarMapper<TMapCdsTotal>();
    const double valor = cdsTotal->FieldByName(coluna).AsFloat();
    // For these two codes a 0 still reaches Somar, which makes the row. Only the first four digits
    // are compared, so a longer code such as 5904001 counts too.
    if (valor != 0 || InStrArray(total.CODIGOCFOP.AsString().left(4), {"1904", "5904"}))
        Somar(total.CODIGOCFOP.AsInteger(), operacao, total.TIPOIMPOSTO.AsInteger(), valor);
}

QString TnFisDPGerarTotalCFOP::GetSqlLctoFisVlrAdicional() const
{
    QStringList colunas;
    for (const TnAdicional &adicional : Adicionais)
        colunas << QString("L.") + adicional.Coluna;
    const QString pagto = Trim(Param("pIndPagto").AsString());
    const auto doLado = [&](const char *lado) {
        // The separator closes each comparison but the last, whose " <> 0" is in the text itself.
        // A document enters when at least one of the amounts isn't 0, and comes once for each of
        // its CFOP lines.
        return QString("select L.CHAVELCTOFIS%1 CHAVELCTOFIS, L.VALORCONTABIL, C.VALORCONTABILIMPOSTO, C.CODIGOCFOP, %2 from LCTOFIS%1 L "
                       "join LCTOFIS%1CFOP C on C.CODIGOEMPRESA = L.CODIGOEMPRESA and C.CHAVELCTOFIS%1 = L.CHAVELCTOFIS%1 "
                       "where L.CODIGOEMPRESA = :pCodigoEmpresa and L.CODIGOESTAB = :pCodigoEstab "
                       "and L.DATALCTOFIS between :pDataInicio and :pDataFim and (%3 <> 0)")
                   .arg(lado, colunas.join(", "), colunas.join(" <> 0 or "))
            + (pagto.isEmpty() ? QString() : " and " + ValorParaSQL("L.INDPAGTO", "=", pagto));
    };
    // With "union all" two lines of equal content both stay; a plain union would merge them and
    // lose an amount.
    return doLado("ENT") + " union all " + doLado("SAI");
}

double TnFisDPGerarTotalCFOP::GetValorAdicionalProporcionalCFOP(const TnClientDataSet &linha, const char *coluna)
{
    // Freight of 30 in a document worth 300 gives a line worth 100 its 30 / 300 * 100 = 10.
    return Dividir(linha[coluna].AsFloat(), linha["VALORCONTABIL"].AsFloat()) * linha["VALORCONTABILIMPOSTO"].AsFloat();
}

/// Each line of these CFOPs brings its share of its document's amounts.
void TnFisDPGerarTotalCFOP::IncluirRegistroVlrAdicional(const std::set<int64_t> &cfops)
{
    const auto cdsVlrAdicional = ExecutarSQL(GetSqlLctoFisVlrAdicional(), {FCodigoEmpresa, FCodigoEstab, FDataInicial, FDataFinal});
    // The query asks for one amount other than 0 in the document, so the columns are tested again
    // one by one. Lines of the same CFOP add up in one row per operation.
    for (TnClientDataSet &linha = *cdsVlrAdicional; !linha.Eof(); linha.Next())
        if (const int64_t cfop = linha["CODIGOCFOP"].AsInteger(); cfops.contains(cfop))
            for (const TnAdicional &adicional : Adicionais)
                if (linha[adicional.Coluna].AsFloat() != 0)
                    Somar(cfop, adicional.Operacao, tiComum, GetValorAdicionalProporcionalCFOP(linha, adicional.Coluna));
}

// ---- rows from rules

void TnFisDPGerarTotalCFOP::IncluirResultado(int64_t cfop, const Variant &operacao, double valor)
{
    // The row is appended without looking for its key, so two rules of the same CFOP and operation
    // give two rows. The value goes in unrounded; GravarTotalBanco rounds it.
    if (valor != 0)
        nClientDataSet.AppendRecord({FCodigoEmpresa, FCodigoEstab, cfop, operacao, 0, FDataInicial, FDataFinal, valor});
}

void TnFisDPGerarTotalCFOP::GerarVariaveisFis(TnRegra &regra, int64_t cfop)
{
    // The variables live in a row that isn't posted. Cancel drops the one of the CFOP before, so
    // that none of its amounts reach the next formulas.
    regra.cdsVarFis.Cancel();
    regra.cdsVarFis.Append();
    nClientDataSet.SetRange({FCodigoEmpresa, FCodigoEstab, cfop});
    // The range must end even when an exception leaves the method, or later searches and loops
    // would see this CFOP alone.
    const auto todas = qScopeGuard([this] { nClientDataSet.CancelRange(); });
    const bool temLinhas = !nClientDataSet.IsEmpty(); // some purposes leave a CFOP out
    for (nClientDataSet.First(); !nClientDataSet.Eof(); nClientDataSet.Next())
        if (nClientDataSet["DATAINICIAL"].AsDateTime() == FDataInicial)
            Atribuir(regra.cdsVarFis, nClientDataSet["CODIGOOPERACAOFIS"].AsInteger(), nClientDataSet["TIPOIMPOSTO"].AsInteger(),
                     nClientDataSet["VALORTOTAL"].AsFloat());
    // A line of 100 under both ICMS and ISS put 200 in vlrContabil; taking 100 off once leaves its
    // real worth. Without rows there is nothing to correct, and the result would be negative.
    if (const auto comum = comuns.find(cfop); comum != comuns.end() && temLinhas)
        regra.cdsVarFis["vlrContabil"] = RoundValor(regra.cdsVarFis["vlrContabil"].AsFloat() - comum->second);
}

void TnFisDPGerarTotalCFOP::GerarRegrasCFOP(TnRegra &regra)
{
    const auto regras = ExecutarSQL(
        "select CODIGOCFOP, CODIGOOPERACAOFIS, REGRAOPERACAOFIS from CFOPREGRA where CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab"
            + FiltroInclusion("CODIGOOPERACAOFIS", Param("pCodigoOperacaoFis").AsString()) + " order by CODIGOCFOP, REGRAOPERACAOFIS",
        {FCodigoEmpresa, FCodigoEstab});
    // The variables are made once per CFOP, which relies on the query's order. It starts empty, so
    // the first CFOP differs from it whatever its code.
    std::optional<int64_t> anterior;
    for (; !regras->Eof(); regras->Next()) {
        const int64_t cfop = regras->Fields(0).AsInteger();
        try {
            if (std::exchange(anterior, cfop) != cfop)
                GerarVariaveisFis(regra, cfop);
            // This appends to the rows the variables came from, but they aren't read again until
            // the CFOP changes, so a rule doesn't see the results of the others of its CFOP.
            IncluirResultado(cfop, regras->Fields(1).AsInteger(), regra.ExecutarFormulaFIS(regras->Fields(2).AsString()));
        } catch (Exception &erro) {
            // Puts the CFOP before the message and throws the same exception on, with its type
            // kept.
            erro.SetMessage(QString("Problema nas regras da natureza: %1\n").arg(cfop) + erro.Message());
            throw;
        }
    }
}

void TnFisDPGerarTotalCFOP::GerarRegrasValorAdicionado(TnRegra &regra)
{
    constexpr int IPIeSubTribut = 13;
    const auto cfops = ExecutarSQL("select CODIGOCFOP, EXVALORADICIONAL, REGRABASEEXVALORADICIONAL from CFOP "
                                   "where CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab and EXVALORADICIONAL <> 0",
                                   {FCodigoEmpresa, FCodigoEstab});
    for (; !cfops->Eof(); cfops->Next()) {
        const int64_t cfop = cfops->Fields(0).AsInteger(), tipo = cfops->Fields(1).AsInteger();
        const QString formula = cfops->Fields(2).AsString().trimmed();
        GerarVariaveisFis(regra, cfop);
        try {
            if (tipo == IPIeSubTribut) {
                // Kind 13 splits into two rows, under the codes that kinds 5 and 11 have: 1020 + 5
                // and 1020 + 11.
                IncluirResultado(cfop, 1025, regra.ExecutarFormulaFIS("vlrIPI"));
                IncluirResultado(cfop, 1031, regra.ExecutarFormulaFIS("vlrSubTribut"));
            } else {
                // Without a formula, the excluded amount is what the listing already brought for
                // the CFOP.
                IncluirResultado(cfop, OperacaoDaExclusao(tipo),
                                 formula.isEmpty() ? SomarTotalExValorAdicional(cfop) : regra.ExecutarFormulaFIS(formula));
            }
        } catch (const EnParserError &) {
            // Formula errors alone are replaced by a message that leads the user to the rule;
            // other exceptions pass as they are.
            throw EnParserError("Problema ao executar a fórmula da Natureza nº: " + nFisSfuncoes_U::FormatarCFOP(QString::number(cfop))
                                + ". Favor verificar Regra de Cálculo inserida no menu: " + GetMenuAction("actTnFisDMCFOP"));
        }
    }
}

double TnFisDPGerarTotalCFOP::SomarTotalExValorAdicional(int64_t cfop) const
{
    const TMapCdsTotal &total = cdsTotal->PegarMapper<TMapCdsTotal>();
    double soma = 0;
    // Sums over the kinds of tax, including rows that GerarRegistros skipped or took by their
    // operation.
    cdsTotal->EmTodas([&] {
        if (total.CODIGOCFOP.AsInteger() == cfop)
            soma += total.VALOREXVALORADICIONAL.AsFloat();
    });
    return soma;
}

// ---- the table

void TnFisDPGerarTotalCFOP::LimparTabela()
{
    try {
        // Stored rows go when their period touches this one, not just when it is equal: a run from
        // 10 to 20 March also removes a row of 1 to 31 March.
        LimpaRegistro(
            "TOTALCFOP",
            "CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab and DATAFINAL >= :pDataInicial and DATAINICIAL <= :pDataFinal",
            {FCodigoEmpresa, FCodigoEstab, FDataInicial, FDataFinal});
    } catch (Exception &erro) {
        erro.SetMessage("Problema ao limpar a tabela TOTALCFOP.\n" + erro.Message());
        throw;
    }
}

void TnFisDPGerarTotalCFOP::GravarTotalBanco()
{
    // The clearing and the inserts share one transaction, committed after the last row, so that
    // the table doesn't stay cleared without its new rows.
    TnTransacao transacao;
    LimparTabela();
    TnSQLPreparado incluir = nDMConexao.Preparar(
        "insert into TOTALCFOP (CODIGOEMPRESA, CODIGOESTAB, CODIGOCFOP, CODIGOOPERACAOFIS, TIPOIMPOSTO, DATAINICIAL, DATAFINAL, VALORTOTAL) "
        "values (:pCodigoEmpresa, :pCodigoEstab, :pCodigoCFOP, :pCodigoOperacaoFis, :pTipoImposto, :pDataInicial, :pDataFinal, :pValorTotal)");
    for (nClientDataSet.First(); !nClientDataSet.Eof(); nClientDataSet.Next()) {
        VariantList valores;
        // Values are passed by position, so the fields of nClientDataSet must match the columns of
        // the insert in number and order.
        for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
            valores.push_back(nClientDataSet.Fields(i).AsVariant());
        // The amount is the last field. Rows from rules come unrounded.
        valores.back() = RoundValor(valores.back().AsFloat());
        incluir.Params(valores).Executar();
    }
    transacao.Commit();
}

N_CLASSE(TnFisDPGerarTotalCFOP);

}
