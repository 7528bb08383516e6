/*
 * Makes the federal tax debits of a payroll period, and credits where more was paid than is due,
 * after removing what an earlier run left open. AntesGeracao sets the range of payment dates in
 * which the other steps search. CarregarPagoDebito keeps the settled amount of one tax in fields
 * that InserirDebito subtracts, so it must run for that same tax first. InserirDebito collects
 * rows in cdsDebito and cdsCreditoIndev, which GravarDebito and GravarCreditoIndev insert.
 * GravarOutros needs the keys that GravarDebito writes back, so it comes after it.
 */
#include "nFpaDPGerarDebitoFed_U.h"
#include "nCalcularDataVencimento.h"
#include "nCtrSFuncoes_U.h"
#include "nDateUtil.h"
#include "nFpaDMControleEstab_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nCtrSFuncoes_U;

namespace nFpaDPGerarDebitoFed_U {
namespace {

// Aberto is the SITUACAODEBITO of a new debit. ExcluirDebito removes debits in this state only,
// and the others count as settled.
constexpr int TamanhoDaOrigem = 35, Aberto = 1;
// Takes five values in this order. Conditions with further parameters are appended after it, so
// their values follow these five.
constexpr char DoPeriodo[] = "CODIGOEMPRESA = ? and CODIGOESTAB = ? and DATALCTOCTR between ? and ? and CHAVEORIGEM = ?";
// A credit without CHAVEDEBITOFED has not been used yet. PegarValorIndevido sums by this condition
// and GravarDebito marks by it, so that the credits marked are those that were summed.
constexpr char CreditosLivres[] = "CODIGOEMPRESA = ? and CODIGOESTAB = ? and DATALCTOCTR = ? and CODIGOIMPOSTO = ? and VARIACAOIMPOSTO = ? "
                                  "and CHAVEORIGEM = ? and CHAVEDEBITOFED is null";

// Debit 25 of company 1 gives 1|25. GravarOutros stores this text and LiberarVinculos searches for
// it, so both have to build it here.
QString ChaveAcum(int64_t empresa, int64_t debito) { return QString("%1|%2").arg(empresa).arg(debito); }

/// Writes the current row, whose fields have the names of the parameters, and answers its key: the given one, or the next when
/// another station was faster.
int64_t Incluir(TnSQLDataSet &comando, const TnClientDataSet &linha, int64_t chave)
{
    constexpr int NovasTentativas = 10;
    // A parameter without a field of its name is left alone; CHAVE is such a one and is set in the
    // loop.
    for (const QString &nome : comando.Nomes())
        if (const TField *campo = linha.FindField(nome))
            comando.ParamByName(nome) = campo->AsVariant();
    // After the first try there are up to ten more, each with the next key: 100 may end as 110. An
    // error other than a duplicate key is thrown on at once.
    for (int tentativa = 0;; ++tentativa, ++chave) {
        comando.ParamByName("CHAVE") = chave;
        try {
            comando.ExecSQL();
            return chave;
        } catch (const EDatabaseError &erro) {
            if (ErroBanco(erro) != neKeyViolation || tentativa == NovasTentativas)
                throw;
        }
    }
}

}

using G = TnFpaDPGerarDebitoFed;

void G::DataModuleCreate()
{
    TnFpaDPGerarDebito::DataModuleCreate();
    // InserirDebito appends its rows by position, so the order of these fields and of its values
    // must change together. The same goes for cdsCreditoIndev.
    cdsDebito.FieldDefs = {{"CodigoEmpresa", ftInteger},
                           {"CodigoEstab", ftInteger},
                           {"CodigoImposto", ftInteger},
                           {"VariacaoImposto", ftInteger},
                           {"FormaPagamento", ftSmallint},
                           {"NumeroQuota", ftSmallint},
                           {"DataLctoCtr", ftDate},
                           {"DataFinal", ftDate},
                           {"AliquotaSF", ftFMTBcd, 0, 2},
                           {"BaseCalculo", ftFMTBcd, 0, 2},
                           {"BaseCalculoAcum", ftFMTBcd, 0, 2},
                           {"ValorReal", ftFMTBcd, 0, 2},
                           {"ValorIndevido", ftFMTBcd, 0, 2},
                           {"ValorDebito", ftFMTBcd, 0, 2},
                           {"DataVencimento", ftDate},
                           {"ObservDebito", ftString, 80},
                           {"FormaDebito", ftSmallint},
                           {"SituacaoDebito", ftInteger},
                           {"ChaveOrigem", ftString, TamanhoDaOrigem},
                           {"CodigoUsuario", ftInteger},
                           {"DataHoraUsuario", ftTimeStamp},
                           {"ChaveDebitoFed", ftInteger}};
    cdsCreditoIndev.FieldDefs = {{"CodigoEmpresa", ftInteger},
                                 {"ChaveCreditoIndev", ftInteger},
                                 {"CodigoEstab", ftInteger},
                                 {"DataLctoCtr", ftDate},
                                 {"DataFinal", ftDate},
                                 {"CodigoImposto", ftInteger},
                                 {"VariacaoImposto", ftInteger},
                                 {"ValorCredito", ftFMTBcd, 0, 2},
                                 {"ChaveOrigem", ftString, TamanhoDaOrigem}};
    cdsDebito.CreateDataSet();
    cdsCreditoIndev.CreateDataSet();
}

void G::PrepararSQLDebito()
{
    TnFpaDPGerarDebito::PrepararSQLDebito();
    // Makes ":A, :B" of "A, B". One list thus gives both the columns and the parameters, and
    // Incluir fills these from the fields of the same names.
    const auto parametros = [](const QString &colunas) { return u':' + QString(colunas).replace(", ", ", :"); };
    const QString comuns = "CODIGOEMPRESA, CODIGOESTAB, CODIGOIMPOSTO, VARIACAOIMPOSTO, DATALCTOCTR, DATAFINAL, CHAVEORIGEM";
    const QString debito = comuns
        + ", VALORREAL, VALORINDEVIDO, VALORDEBITO, DATAVENCIMENTO, FORMADEBITO, SITUACAODEBITO, CODIGOUSUARIO, FORMAPAGAMENTO, NUMEROQUOTA, "
          "ALIQUOTASF, BASECALCULO, BASECALCULOACUM, OBSERVDEBITO";
    const QString credito = comuns + ", VALORCREDITO";
    sqlInsertDebito.Preparar(
        QString("insert into DEBITOFEDERAL (%1, CHAVEDEBITOFED, DATAHORADEBITO, PREVVALORMULTA, PREVVALORJUROS, ORIGEMDADO) "
                "values (%2, :CHAVE, :DATAHORAUSUARIO, 0, 0, 1)")
            .arg(debito, parametros(debito)));
    sqlInsertCreditoIndev.Preparar(QString("insert into %1 (%2, %3) values (%4, :CHAVE)")
                                       .arg(GetTabelaCreditoIndev(), credito, GetCampoChaveCredito(), parametros(credito)));
    // VALORINDEVIDO is added because VALORDEBITO was stored net of it: a tax of 100 with a credit
    // of 30 was stored as 70 and 30, and 100 of it is settled.
    sqlPagoDebito = QString("select sum(coalesce(VALORDEBITO, 0) + coalesce(VALORINDEVIDO, 0)), sum(BASECALCULO) from %1 where %2 "
                            "and CODIGOIMPOSTO = ? and VARIACAOIMPOSTO = ? and SITUACAODEBITO <> 1 and FORMADEBITO in (0, 1)")
                        .arg(GetTabelaDebito(), DoPeriodo);
}

// Keeps the text up to the first closing bracket: AB(1)23 becomes AB(1). Without a bracket it
// stays whole.
QString G::LimparChaveOrigem(const QString &chave) { return chave.contains(u')') ? chave.first(chave.indexOf(u')') + 1) : chave; }

void G::AjustarDatas(TDateTime &dataInicial, TDateTime &dataFinal)
{
    const TDateTime dia = dataInicial.Data();
    // Only December of 2006 and of 2007 is split into periods of ten days; any other month is one
    // period.
    const bool decendial = MonthOf(dia) == 12 && (YearOf(dia) == 2006 || YearOf(dia) == 2007);
    // The last period that starts on or before the day wins, which counts on the periods coming in
    // date order.
    for (const TnPeriodo &periodo : GerarDataPeriodo(StartOfTheMonth(dia), EndOfTheMonth(dia), decendial ? nprDecendial : nprMensal))
        if (periodo.DataInicial <= dia) {
            dataInicial = periodo.DataInicial;
            dataFinal = periodo.DataFinal;
        }
}

// ---- the period

/// The first and the last payment date of a competence, or between two days.
std::pair<TDateTime, TDateTime> G::Pagamentos(int64_t empresa, bool porCompetencia, TDateTime de, TDateTime ate) const
{
    // By competence only de is used, as both ends of the range. Without payments min and max are
    // null, and the callers test for an empty date.
    const Variant datas = PegarValorCampo(GetNomeTabelaValidar(), "min(DATAPGTO), max(DATAPGTO)",
                                          QString("CODIGOEMPRESA = ? and %1 between ? and ?").arg(porCompetencia ? "COMPET" : "DATAPGTO"),
                                          {empresa, de, porCompetencia ? de : ate});
    return {datas[0].AsDateTime(), datas[1].AsDateTime()};
}

void G::AntesGeracao()
{
    TnFpaDPGerarDebito::AntesGeracao();
    DataPgtoInicial = DataInicial;
    DataPgtoFinal = DataFinal;
    if (const QString tabela = GetNomeTabelaValidar(); !tabela.isEmpty() && tabela != "IRRFFOLHA") {
        // Without the parameter the period is taken as a competence.
        const bool porCompetencia = !ParamExists("pFiltroData") || Param("pFiltroData").AsInteger() == 1;
        const auto [primeiro, ultimo] = Pagamentos(CodigoEmpresa, porCompetencia, DataInicial, DataFinal);
        // The range is widened to whole months: a competence of January 2024 paid on 5 February
        // gives 1 to 29 February.
        DataPgtoInicial = primeiro ? StartOfTheMonth(primeiro) : TDateTime(); // without payments no debit falls in
        DataPgtoFinal = ultimo ? EndOfTheMonth(ultimo).Data() : TDateTime();
    }
    CodigoEstab = 1;
    // The due dates are remembered for one run only, so a changed holiday table or tax rule counts
    // in the next.
    vencimentos.clear();
    if (cdsTotal.Active())
        cdsTotal.EmptyDataSet();
}

/// The debits are dated by the payments, which may lie in a later month: one that was paid there must not be made again.
void G::ValidarCTR()
{
    TnFpaDPGerarDebito::ValidarCTR();
    // Needs the range from AntesGeracao. An empty one has nothing to check, and one inside the
    // period adds no days to it.
    if (DataPgtoInicial && (DataPgtoInicial < DataInicial || DataPgtoFinal > DataFinal))
        ValidarDebitosEntre(DataPgtoInicial, DataPgtoFinal);
}

void G::ValidarPerido(int64_t empresa, int64_t estab, int64_t filtroData, TDateTime dataInicial, TDateTime dataFinal)
{
    if (GetNomeTabelaValidar().isEmpty())
        return;
    // By competence the month of dataFinal is looked up by its first day. Only the latest payment
    // matters here.
    const TDateTime ultimo =
        Pagamentos(empresa, filtroData == 1, filtroData == 1 ? StartOfTheMonth(dataFinal) : dataInicial, dataFinal).second;
    const char *familia = GetNomeTabelaValidar() == "IRRFFOLHA" ? "FPA-IRRF(%" : "FPA-IRREND(%";
    // The limit is the end of the month of the last payment, not dataFinal: if that payment was on
    // 5 February, a debit of 1 March stops the run. Without payments nothing is checked.
    if (ultimo
        && PegarTemRegistro("DEBITOFEDERAL", "CODIGOEMPRESA = ? and CODIGOESTAB = ? and DATALCTOCTR > ? and CHAVEORIGEM like ?",
                            {empresa, estab, EndOfTheMonth(ultimo).Data(), familia}))
        throw Exception("Existem cálculos superiores a data: " + FormatDateTime("dd/mm/yyyy", dataFinal));
}

// ---- what an earlier run made

void G::ExcluirDebito()
{
    const VariantList periodo{CodigoEmpresa, CodigoEstab, DataPgtoInicial, DataPgtoFinal, GetChaveOrigemCtr()};
    const QString abertos = QString("SITUACAODEBITO = 1 and ") + DoPeriodo;
    // The links are freed before the delete, while the keys can still be read. If one debit was
    // posted in a closed period, the exception comes before any debit is deleted.
    for (const auto debitos = ExecutarSQL("select CHAVEDEBITOFED from DEBITOFEDERAL where " + abertos, periodo); !debitos->Eof();
         debitos->Next())
        LiberarVinculos(debitos->Fields(0).AsInteger());
    LimpaRegistro("DEBITOFEDERAL", abertos, periodo);
}

/// Its income statements, the small debits that it took over and the credits that it used are free again. Its entries go: the next
/// debit may get the same key, and would count as posted with the amount of this one.
void G::LiberarVinculos(int64_t chave)
{
    const QString origem = PegarChaveOrigem("A", chave, 0);
    // Checked before anything of this debit is undone; a text that is not empty means that its
    // entries may no longer be changed.
    if (const QString limite = LimiteDosLctos(CodigoEmpresa, CodigoEstab, origem); !limite.isEmpty())
        throw Exception("Geração cancelada! Um débito do período já foi contabilizado.\r\n" + limite);
    Descontabilizados += ExcluirCreditoContabilizado(CodigoEmpresa, CodigoEstab, origem);
    ExcluirCreditoContabilizadoTmp(CodigoEmpresa, origem);
    // Emptying the key makes the credits match CreditosLivres again, so the new debit can use
    // them.
    for (const char *tabela : {"INFORMERENDIMENTOOUTREND", "CREDITOINDEVFEDERAL"})
        UpDateValorCampo(tabela, "CHAVEDEBITOFED", {}, "CODIGOEMPRESA = ? and CHAVEDEBITOFED = ?", {CodigoEmpresa, chave});
    // Only debits from before the range are freed here; the open ones inside it are deleted by
    // ExcluirDebito.
    UpDateValorCampo("DEBITOFEDERAL", "CHAVEACUM", {}, "CODIGOEMPRESA = ? and CODIGOESTAB = ? and CHAVEACUM = ? and DATALCTOCTR < ?",
                     {CodigoEmpresa, CodigoEstab, ChaveAcum(CodigoEmpresa, chave), DataPgtoInicial});
}

void G::LimparCreditoIndev()
{
    // A credit stays if the debit that used it exists and is no longer open. Credits that are free
    // or belong to an open debit go, as the run makes them again.
    LimpaRegistro("CREDITOINDEVFEDERAL",
                  DoPeriodo
                      + QString(" and not exists (select 1 from DEBITOFEDERAL D where D.CODIGOEMPRESA = CREDITOINDEVFEDERAL.CODIGOEMPRESA "
                                "and D.CHAVEDEBITOFED = CREDITOINDEVFEDERAL.CHAVEDEBITOFED and D.SITUACAODEBITO <> 1)"),
                  {CodigoEmpresa, CodigoEstab, DataPgtoInicial, DataPgtoFinal, OrigemCurta()});
}

void G::CarregarPagoDebito()
{
    const auto pago = ExecutarSQL(
        sqlPagoDebito, {CodigoEmpresa, CodigoEstab, DataPgtoInicial, DataPgtoFinal, GetChaveOrigemCtr(), CodigoImposto, VariacaoImposto});
    FValorPagoDebito = pago->Fields(0).AsFloat();
    // The base counts only along with a settled amount; otherwise InserirDebito would reduce the
    // new base for nothing.
    FValorPagoDebitoBC = FValorPagoDebito != 0 ? pago->Fields(1).AsFloat() : 0;
}

// ---- the new amounts

double G::PegarValorIndevido(int64_t empresa, int64_t estab, int64_t imposto, int64_t variacao, TDateTime data) const
{
    // The credits are those dated exactly one month earlier: a debit of 01/03/2024 looks for
    // 01/02/2024. They are only summed here and get marked once the debit has its key.
    return PegarValorCampo("CREDITOINDEVFEDERAL", "sum(VALORCREDITO)", CreditosLivres,
                           {empresa, estab, IncMonth(data, -1), imposto, variacao, OrigemCurta()})
        .AsFloat();
}

TDateTime G::Vencimento(int64_t tabelaFeriado, int64_t imposto, int64_t variacao, TDateTime dataFinal)
{
    // The index adds an empty date for a new key, which is the sign that it has yet to be
    // calculated. Later debits with the same table, tax and end date reuse the result.
    TDateTime &vencimento = vencimentos[{tabelaFeriado, imposto, variacao, dataFinal}];
    if (!vencimento)
        vencimento = VerificarDataVencimento(CalcularDataVencimento(tabelaFeriado, imposto, variacao, dataFinal), dataFinal, imposto,
                                             variacao, tabelaFeriado);
    return vencimento;
}

void G::InserirDebito(int64_t empresa, int64_t estab, int64_t imposto, int64_t variacao, TDateTime dataLctoCtr, TDateTime dataFinal,
                      double valorReal, QString observacao, int64_t formaDebito, double aliquota, double baseCalculo,
                      double baseCalculoAcum, int64_t chaveDebitoFed)
{
    const double indevido = PegarValorIndevido(empresa, estab, imposto, variacao, dataLctoCtr);
    valorReal -= FValorPagoDebito;
    // What a settled debit has already taken of this month's credit must not be there again.
    const double usado = ExecutarSQL(sqlCreditoIndev, {empresa, estab, dataLctoCtr, imposto, variacao, OrigemCurta()})->Fields(0).AsFloat();
    // With 500 due, 200 settled and 50 of credit from last month, 250 remains. A negative result
    // means that too much was paid.
    double valor = RoundValor(valorReal - indevido);
    if (valor == 0 && usado == 0)
        return;
    const TDateTime vencimento =
        Vencimento(nFpaDMControleEstab_U::ControleEstab().AsInteger(empresa, estab, "CodigoTabFeriado"), imposto, variacao, dataFinal);

    // At -100 with 30 already used, a credit of 70 is left. At 0 with 30 used it becomes -30,
    // which sets off what was taken.
    if (valor <= 0) {
        if (const double credito = RoundValor(-valor - usado); credito != 0)
            cdsCreditoIndev.AppendRecord({empresa, {}, estab, dataLctoCtr, dataFinal, imposto, variacao, credito, OrigemCurta()});
    } else {
        // What was used of this month's credit is due again: 250 and 30 make a debit of 280.
        valor = RoundValor(valor + usado);
        baseCalculo -= FValorPagoDebitoBC;
        // The text quotes the base, so it is written anew with what is left after the settled
        // part.
        if (const QString daBase = "PIS Folha BC: "; FValorPagoDebitoBC > 0 && observacao.contains(daBase))
            observacao = daBase + Dinheiro(baseCalculo);
        // Compared after the used credit was added back, so the amount that is really stored
        // decides.
        if (valor < PegarValorMinimoRecolhimento())
            formaDebito = nfdAbaixoDoMinimo;
        // clang-format off
        cdsDebito.AppendRecord({empresa, estab, imposto, variacao, 1, 0, dataLctoCtr, dataFinal, aliquota, baseCalculo, baseCalculoAcum,
                                valorReal, indevido, valor, vencimento, observacao, formaDebito, Aberto, GetChaveOrigemCtr(),
                                nDMConexao.CodigoUsuario, Now(), chaveDebitoFed});
        // clang-format on
    }
    // Reached for debits and credits alike, but not when there was nothing to record.
    AddFiltroOcorrenciaKofa({{}, empresa, estab, imposto, variacao, vencimento, dataLctoCtr, dataFinal});
}

void G::GravarDebito()
{
    const auto campo = [this](const char *nome) { return cdsDebito[nome].AsVariant(); };
    for (cdsDebito.First(); !cdsDebito.Eof(); cdsDebito.Next()) {
        if (cdsDebito["ValorDebito"].AsFloat() == 0)
            continue;
        // A key given by the caller is tried first; 0 means that the next one of the company is
        // taken.
        const int64_t pedida = cdsDebito["ChaveDebitoFed"].AsInteger();
        FOldChaveDebito =
            Incluir(sqlInsertDebito, cdsDebito,
                    pedida ? pedida : PegarProximoCodigo("DEBITOFEDERAL", "CHAVEDEBITOFED", "CODIGOEMPRESA = ?", {campo("CodigoEmpresa")}));
        // Incluir may have moved on to another key, so the one really stored goes back into the
        // row, where GravarOutros reads it.
        TnEdicao edicao(cdsDebito);
        cdsDebito["ChaveDebitoFed"] = FOldChaveDebito;
        edicao.Post();
        // Takes the credits that lowered this debit out of the free ones. The month is shifted
        // back as in PegarValorIndevido; with another date they would stay free and be deducted
        // twice.
        if (cdsDebito["ValorIndevido"].AsFloat() != 0)
            UpDateValorCampo("CREDITOINDEVFEDERAL", "CHAVEDEBITOFED", FOldChaveDebito, CreditosLivres,
                             {campo("CodigoEmpresa"), campo("CodigoEstab"), IncMonth(campo("DataLctoCtr").AsDateTime(), -1),
                              campo("CodigoImposto"), campo("VariacaoImposto"), OrigemCurta()});
    }
}

void G::GravarCreditoIndev()
{
    // The insert names no debit, so these credits are free for the debit of the following month.
    for (cdsCreditoIndev.First(); !cdsCreditoIndev.Eof(); cdsCreditoIndev.Next())
        FOldChaveCredito = Incluir(sqlInsertCreditoIndev, cdsCreditoIndev,
                                   PegarProximoCodigo("CREDITOINDEVFEDERAL", "CHAVECREDINDEVFED", "CODIGOEMPRESA = ?",
                                                      {cdsCreditoIndev["CodigoEmpresa"].AsVariant()}));
}

void G::GravarOutros()
{
    const auto campo = [this](const char *nome) { return cdsDebito[nome].AsVariant(); };
    // An accumulating debit takes over the small ones of the same tax and origin up to its own
    // date. Those that already have a CHAVEACUM belong to another debit and are left out.
    for (cdsDebito.First(); !cdsDebito.Eof(); cdsDebito.Next())
        if (campo("FormaDebito").AsInteger() == nfdAcumulador && campo("ValorDebito").AsFloat() != 0)
            UpDateValorCampo(GetTabelaDebito(), "CHAVEACUM",
                             ChaveAcum(campo("CodigoEmpresa").AsInteger(), campo("ChaveDebitoFed").AsInteger()),
                             "FORMADEBITO = 1 and CHAVEACUM is null and DATALCTOCTR <= ? and CHAVEORIGEM = ? and CODIGOEMPRESA = ? "
                             "and CODIGOESTAB = ? and CODIGOIMPOSTO = ? and VARIACAOIMPOSTO = ?",
                             {campo("DataLctoCtr"), campo("ChaveOrigem"), campo("CodigoEmpresa"), campo("CodigoEstab"),
                              campo("CodigoImposto"), campo("VariacaoImposto")});
}

}
