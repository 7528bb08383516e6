/*
 * Decides which financial statements a company may print and which of their lines, finds the
 * earlier period to compare with, and reads the settings of a company's chart. Questions about a
 * statement go through the table Tipos, indexed by its number, while separate loading calls fill
 * the codes and regimes that later questions read from memory. TnUtilSaldoAnterior reads the
 * option in force at the start date and from it sets either the calendar year before or the span
 * between two closings. PegarDadosCfgPlanoEspec stands apart and keeps no state.
 */
#include "nUtilCtbDemonstContabil.h"
#include "nGruposConta.h"
#include "nSQLTexto.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMirvane.h"
#include <algorithm>

using namespace nGruposConta;

namespace nUtilCtbDemonstContabil {

namespace {

// Matched against the TIPOIMPOSTO values that CarregarRegimeEmpresa collects, so the numbers must
// equal the stored ones.
enum Regime { SimplesFederal = 30, Presumido = 31, RealPisCofins = 32, SimplesNacional = 33, RealIrpjCsll = 34 };

// Index 3 belongs to the DRE and every other index to the DOAR, so no row falls to both.
bool CompareDRE(int indice) { return indice == 3; }
bool CompareDOAR(int indice) { return indice != 3; }
bool Todos(int) { return true; }

struct TTipo {
    const char *Nome;
    TCompareDemonstrativo Comparador;
    // Slots left out are 0, which is none of the codes above.
    std::array<int, 4> VedadoA;
};
// The order is that of TnDemonstrativo, since its number is the index. The first element answers
// for an unknown statement, with an empty name and no comparator.
constexpr TTipo Tipos[] = {
    {"", nullptr, {}},
    {"DRE", CompareDRE, {}},
    {"DOAR", CompareDOAR, {SimplesFederal, SimplesNacional}},
    {"DVA", Todos, {Presumido}},
    {"DFCD", Todos, {RealIrpjCsll, RealPisCofins}},
    {"DFCI", Todos, {Presumido, SimplesFederal, SimplesNacional}},
    {"DLPA", Todos, {RealIrpjCsll, RealPisCofins, SimplesFederal, SimplesNacional}},
    {"DRA", Todos, {RealIrpjCsll, RealPisCofins, Presumido}},
};

// Both -1 and 8 give 0, so callers can index Tipos and codigos without a check of their own. The
// loading loop starts at 1, which keeps codigos[0] at 0.
size_t Posicao(int demonstrativo) { return demonstrativo >= ntdDRE && demonstrativo <= ntdDRA ? size_t(demonstrativo) : 0; }

/// Nothing for a title.
std::optional<bool> Atende(int64_t condicao, double saldo, bool movimento)
{
    // A balance of 0 with movement meets 1, 2, 4 and 6 but not 3 or 5. Movement counts for
    // condition 2 alone.
    switch (condicao) {
    case 1: return true;
    case 2: return saldo != 0 || movimento;
    case 3: return saldo > 0;
    case 4: return saldo >= 0;
    case 5: return saldo < 0;
    case 6: return saldo <= 0;
    default: return std::nullopt;
    }
}

}

TnDemonstrativo TnDemonstrativoHelper::getByName(const QString &nome)
{
    // The DRA is left out of the loop because it is the answer when nothing matches.
    for (int tipo = ntdDRE; tipo < ntdDRA; ++tipo)
        if (nome == "ntd" + TnUtilDemonstContabil::Demonstrativo(tipo))
            return TnDemonstrativo(tipo);
    return ntdDRA;
}

// ---- statements

QString TnUtilDemonstContabil::Demonstrativo(int demonstrativo) { return Tipos[Posicao(demonstrativo)].Nome; }
TCompareDemonstrativo TnUtilDemonstContabil::PegarComparador(int demonstrativo) { return Tipos[Posicao(demonstrativo)].Comparador; }
int64_t TnUtilDemonstContabil::CodigoDemonst(int demonstrativo) const { return codigos[Posicao(demonstrativo)]; }

void TnUtilDemonstContabil::AtualizarDoPlano(const QString &tabela, const QString &chave, int64_t codigo)
{
    // The seven codes must follow the key in the order of TnDemonstrativo, because they are read
    // by position.
    const QString sql = QString("select %1, CODIGODRE, CODIGODOAR, CODIGODVA, CODIGODFCD, CODIGODFCI, CODIGODLPA, CODIGODRA "
                                "from %2 where %1 = :CODIGO")
                            .arg(chave, tabela);
    // The select names the table, so equal codes from the two kinds of chart are not mixed up. The
    // same question is answered from memory until ZerarDadosDemonstrativos is called.
    if (lido != std::pair(sql, codigo))
        AtualizarDemonstrativos(sql, codigo);
}

void TnUtilDemonstContabil::AtualizarDemonstrativos(const QString &sql, int64_t codigo)
{
    // Cleared first: a chart without a row ends with all codes 0, and as lido stays empty it is
    // looked up again next time.
    ZerarDadosDemonstrativos();
    const auto linha = ExecutarSQL(sql, {codigo});
    if (linha->IsEmpty())
        return;
    // Field 0 is the key, field 1 the DRE and field 7 the DRA.
    for (int tipo = ntdDRE; tipo <= ntdDRA; ++tipo)
        codigos[size_t(tipo)] = linha->Fields(tipo).AsInteger();
    lido.emplace(sql, codigo);
}

void TnUtilDemonstContabil::ZerarDadosDemonstrativos()
{
    codigos = {};
    lido.reset();
}

void TnUtilDemonstContabil::CarregarRegimeEmpresa(int64_t codigoEmpresa, TDateTime data, const std::vector<int> &tiposImposto)
{
    regimes.clear();
    std::unique_ptr<TnClientDataSet> linhas;
    nUtilMirvane::GerarRegimeEmpresaPeriodo(linhas, codigoEmpresa, data, tiposImposto);
    linhas->ForEach([&] { regimes.insert((*linhas)["TIPOIMPOSTO"].AsInteger()); });
}

bool TnUtilDemonstContabil::PossoImprimirPeloRegime(int demonstrativo) const
{
    // With regime 31 loaded, the DVA, DFCI and DRA are barred and the other four pass. With no
    // regimes loaded, nothing is barred.
    return std::ranges::none_of(Tipos[Posicao(demonstrativo)].VedadoA, [this](int regime) { return regimes.contains(regime); });
}

bool TnUtilDemonstContabil::ListarRegistroDemonstContabil(const TnMapDemonstContabil &linha)
{
    // A title counts as false here and as true in PossoImprimirPeloSaldo; the shared test leaves
    // that choice to each caller.
    return Atende(linha.IMPRIMIRCONTADRE.AsInteger(), linha.SALDOATUAL.AsFloat(), linha.MOVIMENTO.AsString() == "1").value_or(false);
}

bool TnUtilDemonstContabil::PossoImprimirPeloSaldo(int condicao, double saldo, int movimento)
{
    return Atende(condicao, saldo, movimento == 1).value_or(true);
}

// ---- the period before

QString TnUtilSaldoAnterior::GetSqlPeriodoDemonst()
{
    // Takes the latest option dated on or before the start date. Centralised books use the detail
    // row of establishment 1, others that of their own. The caller passes the values in the order
    // in which the names first appear.
    return "select T.TIPOESCRITURACAO, C.PERIODODEMONSTR from OPCAOSPEDCTBDET C "
           "join OPCAOSPEDCTB T on T.CODIGOEMPRESA = C.CODIGOEMPRESA and T.DATAOPCAO = C.DATAOPCAO "
           "where C.CODIGOEMPRESA = :pCodigoEmpresa "
           "and C.DATAOPCAO = (select max(O.DATAOPCAO) from OPCAOSPEDCTB O where O.CODIGOEMPRESA = :pCodigoEmpresa and O.DATAOPCAO <= :pDataOpcao) "
           "and C.CODIGOESTAB = case when T.TIPOESCRITURACAO = 1 then 1 else :pCodigoEstab end";
}

void TnUtilSaldoAnterior::CarregarPeriodoSaldoAnterior(bool anoAnterior, bool zeramentoAnterior)
{
    constexpr int PorAno = 2, Livre = 3;
    const auto opcao = ExecutarSQL(GetSqlPeriodoDemonst(), {CodigoEmpresa, DataInicial.Data(), CodigoEstab});
    // When no option is found the two dates are not touched, so this flag has to be read before
    // them.
    DadosPeriodoAnterior.PeriodoEncontrado = !opcao->IsEmpty();
    if (opcao->IsEmpty())
        return;
    // Has to be known before the closings are searched, because their filter depends on it.
    centralizada = (*opcao)["TIPOESCRITURACAO"].AsInteger() == 1;
    const int64_t periodo = (*opcao)["PERIODODEMONSTR"].AsInteger();
    // With the free option and no flags, a start in January 2024 gives the year 2023 and a start
    // in April the span between closings. If both flags are set, anoAnterior wins.
    if (periodo == PorAno || (periodo == Livre && (anoAnterior || (!zeramentoAnterior && MonthOf(DataInicial) == 1))))
        MontarPeriodoAnoAnterior();
    else
        MontarPeriodoZeramentoAnterior();
}

void TnUtilSaldoAnterior::MontarPeriodoAnoAnterior()
{
    const int ano = YearOf(DataInicial) - 1;
    DadosPeriodoAnterior.DataIniPerAnt = EncodeDate(ano, 1, 1);
    DadosPeriodoAnterior.DataFimPerAnt = EncodeDate(ano, 12, 31);
}

void TnUtilSaldoAnterior::MontarPeriodoZeramentoAnterior()
{
    const auto zeramentoAntesDe = [this](TDateTime data) {
        return PegarValorCampo("LCTOCTB", "max(DATALCTOCTB)", GetFiltroPeriodoZeramentoAnterior(data)).AsDateTime();
    };
    // With closings on 30/06/2023 and 31/12/2023 and a start on 01/01/2024, the period is
    // 01/07/2023 to 31/12/2023. The filter's strict "<" keeps the second search from finding the
    // same closing again.
    DadosPeriodoAnterior.DataFimPerAnt = zeramentoAntesDe(DataInicial);
    DadosPeriodoAnterior.DataIniPerAnt = zeramentoAntesDe(DadosPeriodoAnterior.DataFimPerAnt) + 1;
    DadosPeriodoAnterior.PeriodoEncontrado = bool(DadosPeriodoAnterior.DataFimPerAnt);
}

QString TnUtilSaldoAnterior::GetFiltroPeriodoZeramentoAnterior(TDateTime data) const
{
    // The text is set straight after the list of types, so either branch has to bring its own
    // leading "and".
    const QString estabs =
        centralizada ? FilterInterval("CODIGOESTAB", FiltroEstab, true) : " and CODIGOESTAB = " + ValorParaSQL(CodigoEstab);
    return QString("CODIGOEMPRESA = %1 and TIPOLANCAMENTO in ('LN', 'LS') %2 and DATALCTOCTB < %3 and CODIGOORIGLCTOCTB = 'ZZ'")
        .arg(ValorParaSQL(CodigoEmpresa), estabs, ValorParaSQL(data, ftDate));
}

// ---- a chart's settings

TCfgPlanoEspec PegarDadosCfgPlanoEspec(int64_t codigoEmpresa)
{
    // The inner join drops a company whose settings have no group of persons. The left joins keep
    // one without a standard chart, whose columns then come back null.
    const auto plano = ExecutarSQL(
        "select CE.*, GP.INTCONTACLIINI, GP.INTCONTACLIFIM, GP.INTCONTAFORINI, GP.INTCONTAFORFIM, E.CODIGOPADRAO, P.CONTAINICIAL, P.CONTAFINAL "
        "from CFGPLANOESPEC CE join GRUPESSOA GP on GP.CODIGOGRUPESSOA = CE.CODIGOGRUPESSOA "
        "left join CFGEMPRESACTB E on E.CODIGOEMPRESA = CE.CODIGOEMPRESA "
        "left join CFGPLANOPADRAO P on P.CODIGOPADRAO = E.CODIGOPADRAO and E.CODIGOPADRAO <> 0 where CE.CODIGOEMPRESA = :EMPRESA",
        {codigoEmpresa});
    if (codigoEmpresa == 0 || plano->IsEmpty())
        return {};
    const TnClientDataSet &linha = *plano;
    const auto dosGrupos = [&](const QString &prefixo) {
        VariantList valores;
        for (const QString &coluna : ColunasDosGrupos(prefixo).split(", "))
            valores.push_back(linha[coluna].AsVariant());
        return Variant(valores);
    };
    // Designated initialisers must keep the order in which TCfgPlanoEspec declares its members.
    return {.MascGrupos = dosGrupos("MASCGRUPO"),
            .NatuGrupos = dosGrupos("NATURGRUPO"),
            .TipoGrupos = dosGrupos("TIPOGRUPO"),
            .ClassifCli = linha["CLASSIFCLIENTE"].AsString(),
            .ClassifFor = linha["CLASSIFFORNEC"].AsString(),
            .IntervaloMinCli = linha["INTCONTACLIINI"].AsInteger(),
            .IntervaloMaxCli = linha["INTCONTACLIFIM"].AsInteger(),
            .IntervaloMinFor = linha["INTCONTAFORINI"].AsInteger(),
            .IntervaloMaxFor = linha["INTCONTAFORFIM"].AsInteger(),
            .CodigoPadrao = linha["CODIGOPADRAO"].AsInteger(),
            .UsaPlanoPadrao = linha["CODIGOPADRAO"].AsInteger() != 0,
            .IntervaloMin = linha["CONTAINICIAL"].AsInteger(),
            .IntervaloMax = linha["CONTAFINAL"].AsInteger()};
}

}
