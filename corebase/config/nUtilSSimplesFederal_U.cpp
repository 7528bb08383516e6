/*
 * Calculates with the Simples Nacional options of a company: it reads the options and an
 * establishment's ICMS and ISSQN settings, sets the revenue limits, applies the rates of a bracket
 * and works out factor R. The getters read whatever row the last search or load left current, so
 * that call has to come before them. The functions for rates and factors are static and work from
 * their arguments, apart from AplicarAliquotas2020, whose result also depends on a flag that its
 * callers share.
 */
#include "nUtilSSimplesFederal_U.h"
#include "nCripto.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <algorithm>

using namespace nFisSSimplesFederalFaixa_U;
using namespace nUtilCache_U;

namespace nUtilSSimplesFederal_U {

namespace {

// No tax is both here and in Estaduais, so AplicarAliquotas can add the two sums without counting
// one twice.
constexpr TnAliqImposto Federais[] = {TnAliqIRPJ, TnAliqCSLL, TnAliqCOFINS, TnAliqPIS, TnAliqINSS, TnAliqOUTROS, TnAliqIPI};
constexpr TnAliqImposto Estaduais[] = {TnAliqICMS, TnAliqISS};

/// Whose turn it is in AplicarAliquotas2020.
bool jaGerouFederal = false;

// Each tax is rounded to cents before it is added. With base 10, factor 1 and two taxes of 0.14 %,
// each gives 0.014, rounded 0.01, together 0.02; a single rate of 0.28 % would give 0.03. The last
// rounding only clears what adding doubles leaves behind.
template <size_t N> double Somar(double base, const TnFaixa &faixa, double fator, const TnAliqImposto (&impostos)[N])
{
    double total = 0;
    for (const TnAliqImposto imposto : impostos)
        total += TnUtilSSimplesFederal::AplicarAliquotaExtended(base, faixa.GetValorAliquota(imposto) * fator);
    return RoundValor(total);
}

}

TnUtilSSimplesFederal &ControleSSIMPLESFederal()
{
    if (ModoTeste())
        throw Exception("Deve ser utilizado injeção de dependencia na classe que utiliza este singleton!\n" + PegarStackAtual());
    return TnSingleton<TnUtilSSimplesFederal>::GetInstance();
}
void ControleSSIMPLESFederalDestroy() { TnSingleton<TnUtilSSimplesFederal>::ReleaseInstance(); }

// The left join keeps the option's row when the establishment has no tables of its own. The
// parameters stand in the text as ESTAB, EMPRESA, DATAOPCAO, the order in which
// CarregarDadosICMSEDadosISSQN hands over its values; change both together.
TnUtilSSimplesFederal::TnUtilSSimplesFederal()
    : TnUtilOpcaoSimples("SSIMPLESFEDERAL"),
      curImpostos("select O.TIPOEMPRESA, O.ICMSFIXO, O.VALORICMS, O.ISSQNFIXO, O.VALORISSQN, O.CALCULARFATORR, "
                  "R.CODTABSSREDICMS, R.CODTABSSREDISSQN, R.CODTABSSMAJISSQN, R.CODTABSSMAJICMS from OPCAOSSIMPLESFEDERAL O "
                  "left join OPCAOSSIMPLESFEDERALRED R on R.CODIGOEMPRESA = O.CODIGOEMPRESA "
                  "and R.DATASSIMPLESFEDERAL = O.DATASSIMPLESFEDERAL and R.CODIGOESTAB = :ESTAB "
                  "where O.CODIGOEMPRESA = :EMPRESA and O.DATASSIMPLESFEDERAL = :DATAOPCAO")
{
    // The flag belongs to the program, not to the object: making another object puts the federal
    // taxes first again for everybody.
    jaGerouFederal = false;
}

QString TnUtilSSimplesFederal::PegarRegraQtdeFuncionarios() { return PegarDataOpcaoInicial() ? opcao.REGRAQTDEFUNC.AsString() : QString(); }

TTipoApuracao TnUtilSSimplesFederal::PegarTipoApuracao()
{
    TnClientDataSet &opcoes = CriarListaDataOpcao();
    // From the latest option backwards, the first one counts that is an adoption with type 1 or 2.
    // Exits and options with another type are passed over, and when none is left the answer is
    // tassNatureza.
    for (opcoes.Last(); !opcoes.Bof(); opcoes.Prior())
        if (const int64_t tipo = opcao.TIPOAPURACAO.AsInteger();
            opcao.APURASSIMPLESFEDERAL.AsBoolean() && (tipo == tassNatureza || tipo == tassProduto))
            return TTipoApuracao(tipo);
    return tassNatureza;
}

QString TnUtilSSimplesFederal::PegarUltimoCodigoAcesso()
{
    // Moving the list to its last row is what makes the mapped fields of opcao show that option;
    // it also moves them for whoever reads them next.
    CriarListaDataOpcao().Last();
    return DeCripto(opcao.CODIGOACESSO.AsString());
}

int TnUtilSSimplesFederal::PegarUltimoRegimeApuracao()
{
    CriarListaDataOpcao().Last();
    return int(opcao.REGIMEAPURACAO.AsInteger());
}

bool TnUtilSSimplesFederal::CarregarDadosRegimeSSimples()
{
    // Cleared before the search, so that a company without an adoption doesn't keep the values of
    // the one loaded before.
    RegimeSuperSimples = 0;
    ImpostosFolhaSalario.clear();
    icmsDoRegime = taNaoAplicavel;
    if (!ProcurarDataOpcao(DataFinal))
        return false;
    RegimeSuperSimples = int(opcao.REGIMESSIMPLES.AsInteger());
    ImpostosFolhaSalario = ToImpostoFolhaSalarioArray(opcao.IMPOSTOSFPA.AsString());
    icmsDoRegime = TTipoApuracaoSimples(opcao.ICMSFIXO.AsInteger());
    return true;
}

void TnUtilSSimplesFederal::CarregarDadosICMSEDadosISSQN(TDateTime opcao, int64_t codigoEstab)
{
    // While this holds a value, ApuracaoICMS prefers it to the establishment's row; without the
    // reset the row loaded here would not be seen. The parameter opcao is a date and hides the
    // member of that name.
    icmsDoRegime.reset();
    curImpostos.Carregar(codigoEstab, CodigoEmpresa, opcao.Data());
}

std::vector<int> TnUtilSSimplesFederal::ToImpostoFolhaSalarioArray(const QString &texto)
{
    std::vector<int> impostos;
    // Empty parts are skipped, so "1;;4;" gives 1 and 4, and an empty text gives an empty list.
    for (const QString &parte : texto.split(u';'))
        if (const QString codigo = Trim(parte); !codigo.isEmpty())
            impostos.push_back(Variant(codigo).AsInteger());
    return impostos;
}

// ---- revenue limits

void TnUtilSSimplesFederal::CarregarInfoSSimplesFederal()
{
    // DataInicial and SiglaEstado must be set before. For 2018 and "SP" the federal limits are
    // 480000 and 4800000, the state ones 12 * 20000 = 240000 and 2400000.
    LimiteFederalME = ValorLimiteFederal();
    LimiteFederalEPP = 10 * LimiteFederalME;
    LimiteEstadualME = 12 * ValorLimiteEstadual(SiglaEstado);
    LimiteEstadualEPP = 10 * LimiteEstadualME;
}

double TnUtilSSimplesFederal::ValorLimiteFederal() const
{
    const int ano = YearOf(DataInicial);
    return ano >= 2018 ? 480000 : ano >= 2012 ? 360000 : 240000;
}

double TnUtilSSimplesFederal::ValorLimiteEstadual(const QString &siglaEstado)
{
    // A state in neither list gets 20000, and so does an empty or lower-case one.
    static const QStringList ate10000{"AC", "AP", "AL", "MA", "PB", "PI", "RN", "RO", "RR", "SE", "TO"},
        ate15000{"AM", "CE", "ES", "GO", "MT", "MS", "PA", "PE"};
    return ate10000.contains(siglaEstado) ? 10000 : ate15000.contains(siglaEstado) ? 15000 : 20000;
}

// ---- rates

double TnUtilSSimplesFederal::AplicarAliquota(double base, double aliquota, bool truncar)
{
    // A base of 12.50 at 1.25 % is 0.15625: truncated 0.15, rounded 0.16.
    const double valor = aliquota / 100 * base;
    return truncar ? TruncateValor(valor) : RoundValor(valor);
}

double TnUtilSSimplesFederal::AplicarAliquotaExtended(double base, double aliquota)
{
    // The rate comes here already multiplied by the factor; rounding it first keeps the tail of
    // that product out of the cents.
    return RoundValor(RoundValor(aliquota, 8) / 100 * base);
}

double TnUtilSSimplesFederal::AplicarAliquotas(double base, const TnFaixa &faixa, double fator)
{
    return RoundValor(AplicarAliquotasFederais(base, faixa, fator) + AplicarAliquotasEstaduais(base, faixa, fator));
}

double TnUtilSSimplesFederal::AplicarAliquotasFederais(double base, const TnFaixa &faixa, double fator)
{
    return Somar(base, faixa, fator, Federais);
}
double TnUtilSSimplesFederal::AplicarAliquotasEstaduais(double base, const TnFaixa &faixa, double fator)
{
    return Somar(base, faixa, fator, Estaduais);
}

double TnUtilSSimplesFederal::AplicarAliquotas2020(double base, const TnFaixa &faixa, double fator)
{
    // A caller needs two calls for each bracket, the first for the federal sum and the second for
    // the state one. A call left without its pair shifts the turn for the next caller.
    jaGerouFederal = !jaGerouFederal;
    return jaGerouFederal ? AplicarAliquotasFederais(base, faixa, fator) : AplicarAliquotasEstaduais(base, faixa, fator);
}

// ---- factor R

double TnUtilSSimplesFederal::CalcularFatorR(double receita, double folha, bool arredondar)
{
    // Asked before the revenue, so that a company with neither payroll nor revenue gets 0 and not
    // 100.
    if (folha == 0)
        return 0;
    if (receita == 0)
        return 100;
    const double fator = folha / receita;
    return arredondar ? RoundValor(fator) : fator;
}

double TnUtilSSimplesFederal::CalcularFatorRTruncado(double receita, double folha)
{
    // Takes the quotient unrounded, since rounding first would undo the truncation: 27950 over
    // 100000 is 0.2795, which gives 0.27 here and 0.28 when rounded.
    return TruncateValor(CalcularFatorR(receita, folha, false));
}

double TnUtilSSimplesFederal::CalcularFatorRConformePeriodo(double receita, double folha, TDateTime data)
{
    return data < EncodeDate(2018, 4, 1) ? CalcularFatorR(receita, folha, true) : CalcularFatorRTruncado(receita, folha);
}

// ---- fiscal operations

bool TnUtilSSimplesFederal::EhVersao2016(TDateTime data) { return data >= EncodeDate(2016, 1, 1); }

QString TnUtilSSimplesFederal::GetVersaoValidadorOperacaoFisOrdem(TDateTime data)
{
    return EhVersao2016(data) ? "SSIMPLESvVERSAO2016" : "SSIMPLESvVERSAO2006";
}

TDateTime TnUtilSSimplesFederal::GetCompetenciaOperacaoFisOrdem(TDateTime data)
{
    // The first day of the version that GetVersaoValidadorOperacaoFisOrdem names for the same
    // date; both ask EhVersao2016 and so agree.
    return EncodeDate(EhVersao2016(data) ? 2016 : 2006, 1, 1);
}

bool TnUtilSSimplesFederal::EhOperacaoMercadoExterno(int64_t codigoOperacao)
{
    // Must stay in ascending order, because the binary search would miss a code that stands out of
    // place.
    static constexpr int64_t Operacoes[] = {2610, 2638, 2640, 2647, 2649, 2677, 2678, 2679, 2681, 2682, 2772, 70030, 70050};
    return std::ranges::binary_search(Operacoes, codigoOperacao);
}

// ---- membership

QString GetSqlDatasOpSSimplesFederal()
{
    // An exit dated on the final day itself is left out, so the company still counts as in the
    // regime on that day, while an adoption on that day stays in.
    return " select DATASSIMPLESFEDERAL ,APURASSIMPLESFEDERAL from OPCAOSSIMPLESFEDERAL where CODIGOEMPRESA = :pCodigoEmpresa "
           "and DATASSIMPLESFEDERAL <= :pDataFinal and not (DATASSIMPLESFEDERAL = :pDataFinal and APURASSIMPLESFEDERAL=0) order by 1 ";
}

TDateTime DataUltimaOpSSimplesFederal(int64_t codigoEmpresa, TDateTime dataFinal)
{
    // ProcurarOpcao works on this list and leaves it at the option found, whose date is then the
    // answer.
    const auto opcoes = ExecutarSQL(GetSqlDatasOpSSimplesFederal(), {codigoEmpresa, dataFinal.Data()});
    const bool optante = ProcurarOpcao(*opcoes, "SSIMPLESFEDERAL", dataFinal, {.Unica = TnRegraOpcao::Comum, .Ingresso = true});
    return optante ? (*opcoes)["DATASSIMPLESFEDERAL"].AsDateTime() : TDateTime();
}

}
