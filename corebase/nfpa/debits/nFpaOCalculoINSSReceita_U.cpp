/*
 * Works out how much of the employer's INSS remains due on the payroll when a company pays it on
 * revenue, for a month or for the twelfths of the thirteenth salary. Configurar finds the
 * company's size code, fixes the window of months and opens the cursors; factors are then drawn
 * from those cursors, which raise an error if they were never opened. Amounts are multiplied by
 * the factor. PorteEmp, CodigoOutEmp and the cursor positions are shared state that the
 * thirteenth-salary loops and the searches change, so the order of calls matters.
 */
#include "nFpaOCalculoINSSReceita_U.h"
#include "nDateUtil.h"
#include "nFpaMaps_U.h"
#include "nFpaSFuncoes_U.h"
#include "nServicoESocial.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopedValueRollback>

using namespace nFpaMaps_U;
using namespace nFpaSFuncoes_U;

namespace nFpaOCalculoINSSReceita_U {
namespace {

enum TnPorte { Simples = 2, AnexoIV = 8, TodaDesonerada = 9, DesoneradaEmParte = 10, DesoneradaSemLimites = 11 };
// This is a range test, so the three relieved sizes must stay adjacent numbers.
bool EhDesonerado(int64_t porte) { return porte >= TodaDesonerada && porte <= DesoneradaSemLimites; }
bool Conta(int16_t marca) { return marca >= 1 && marca <= 3; }

/// The fiscal operation that holds the relieved revenue, with the whole revenue as its second amount.
constexpr int OperacaoDaReceita = 13050;
/// A row for each month of the whole company, dated its first day.
constexpr char INSSReceitaNfpaNfis[] =
    "select I.CODIGOEMPRESA, min(I.CODIGOESTAB) CODIGOESTAB, I.COMPET, sum(I.VALOROUTRAOPERACAOFIS) RECEITABASECALCINSS, "
    "sum(I.VALOROUTRAOPERACAOFIS2) RECEITATOTAL from (select O.*, {TIMESTAMPADD(DAY, 1 - {EXTRACT(DAY, O.DATALCTOFIS)}, O.DATALCTOFIS)} COMPET "
    "from OUTRAOPERACAOFIS O) I where I.COMPET between :CompetIni and :Compet %s and I.CODIGOOPERACAOFIS = :Operacao "
    "group by I.CODIGOEMPRESA, I.COMPET";
constexpr char OutraEmpEmp05[] = "select O.CODIGOOUTEMP, O.PORTEEMP, O.DATAOPCAODESONER from OUTRAEMPRESA O join OUTRAEMPEMP E "
                                 "on E.CODIGOOUTEMP = O.CODIGOOUTEMP where E.CODIGOEMPRESA = :CodigoEmpresa";

TnDadosINSSCompet Dados(double base, double total, double fator)
{
    return {.ReceitaTotal = total, .BaseCalculo = base, .DifReceitaBaseCalculo = total - base, .Fator = fator};
}

TnClientDataSet &Aberto(const std::unique_ptr<TnClientDataSet> &cursor)
{
    if (!cursor)
        throw Exception("O cálculo do INSS sobre a receita não foi configurado.");
    return *cursor;
}

}

using C = TnFpaOCalculoINSSReceita;

TDateTime DataLei12715() { return EncodeDate(2012, 9, 1); }

// An empty date stays empty. Any other day becomes the first of its month, the form in which
// months are compared and looked up in the cursors.
void C::SetCompet(TDateTime data) { compet = data ? StartOfTheMonth(data) : data; }
void C::SetCompetOpcao(TDateTime data) { competOpcao = data ? StartOfTheMonth(data) : data; }
// Position 0 is January of the competence's year and 12 the January after it, so Mes(12) - 1 is 31
// December.
TDateTime C::Mes(size_t posicao) const { return IncMonth(EncodeDate(YearOf(compet), 1, 1), int(posicao)); }

void C::Configurar()
{
    if (!DataDem && configurada == std::pair(CodigoEmpresa, compet)) {
        PorteEmp = porteDaCompet; // the employee before may have left that of an earlier month
        return;
    }
    // Cleared first, so that an error in the steps below leaves nothing marked as configured and
    // the next call reads everything again.
    configurada.reset();
    PorteEmp = porteDaCompet = PegarPorteEmp(CodigoEmpresa, compet);
    SetCompetOpcao(PegarDataOpcaoEmpresa(CodigoEmpresa, compet));
    // The window is built from the size and option date found above, and the cursors take their
    // limits from the window, so these steps can't change places.
    DefinirJanela();
    FatorAcum = -1;
    AbrirCursores();
    if (!DataDem) // a termination's months and factor serve nobody else
        configurada = {CodigoEmpresa, compet};
}

/// December's own revenue isn't known yet when the thirteenth salary is paid.
void C::DefinirJanela()
{
    const bool soACompet = BuscarReceitaSomenteDaCompet || (DataDem && compet > EncodeDate(2014, 1, 1));
    // For a December competence and an option from an earlier month the period ends in November.
    // An option that starts in December itself keeps December, or the period would end before the
    // option.
    CompetPeriodo = !soACompet && MonthOf(compet) == 12 && compet > competOpcao ? IncMonth(compet, -1) : compet;

    const TDateTime janeiro = Mes(0);
    // Under the law, a company already relieved in January, or with another option date then,
    // starts in the December before. For a December competence that makes twelve months, December
    // to November. In other cases the window starts at the option month or in January, whichever
    // is later.
    if (CalcularPelaLei12715(compet) && (PegarDataOpcaoEmpresa(CodigoEmpresa, janeiro) != competOpcao || !EmpresaOneradaOpcao(janeiro)))
        CompetIni = BuscarReceitaSomenteDaCompet ? compet : IncMonth(janeiro, -1);
    else
        CompetIni = std::max(competOpcao, janeiro);
    // The December before lends its revenue but isn't a month of this year, so the count starts in
    // January at the earliest.
    AvosOpcao = GerarQtdePeriodo(std::max(CompetIni, janeiro), compet, nprMensal);
}

void C::AbrirCursores()
{
    const auto abrir = [](std::unique_ptr<TnClientDataSet> &cursor, const QString &sql, const VariantList &valores, const char *ordem) {
        // FindKey and SetRange search by these index columns in this order, so a change of index
        // breaks the searches.
        CarregarSQL(cursor, sql, valores).SetIndexFieldNames(ordem);
    };
    // The company filter fills the %s between the dates and the operation, and the values follow
    // that order. The rows reach the competence even where CompetPeriodo ends a month earlier,
    // because the competence's own factor needs them.
    abrir(curReceita, Format(INSSReceitaNfpaNfis, {" and I.CODIGOEMPRESA = :CodigoEmpresa "}),
          {CompetIni, compet, CodigoEmpresa, OperacaoDaReceita}, "COMPET");
    abrir(
        curConcomitante,
        "select COMPET, sum(coalesce(RECEITAANEXOOUTRAS, 0) + coalesce(RECEITAANEXOIV, 0)) RECEITAANEXO, sum(RECEITAANEXOIV) RECEITAANEXOIV "
        "from GPSRECEITASIMPLES where CODIGOEMPRESA = ? and COMPET between ? and ? group by COMPET",
        {CodigoEmpresa, CompetIni, compet}, "COMPET");
    abrir(curOutEmp, OutraEmpEmp05, {CodigoEmpresa}, "CODIGOOUTEMP");
    abrir(curAfastamento,
          "select A.CODIGOFUNCCONTR, A.DATAAFAST, A.DATATERMINO from AFASTAMENTO A join SITUACAO S on S.CODIGOSIT = A.CODIGOSIT "
          "where A.CODIGOEMPRESA = ? and S.TIPOSIT in ('04', '05')",
          {CodigoEmpresa}, "CODIGOFUNCCONTR");
    abrir(curOrganograma,
          "select CODIGOEMPRESA, CODIGOESTAB, CLASSIFORGAN, CODIGOTABGPS, ATIVIDADESIMPLES from ORGANOGRAMA where CODIGOEMPRESA = ? "
          "and TIPOCONTA = 2",
          {CodigoEmpresa}, "CODIGOEMPRESA;CODIGOESTAB;CLASSIFORGAN");
}

// ---- factors

double C::CalcularFator(double receitaBase, double receitaTotal) const
{
    // Relieved revenue of 30,000 in 100,000 leaves a factor of 0.7. Under the law, and for sizes
    // other than 11, 4,000 gives 1 (all is due), 96,000 gives 0, and exactly 5,000 still gives
    // 0.95.
    const double parte = Dividir(receitaBase, receitaTotal);
    if (CalcularPelaLei12715(compet) && PorteEmp != DesoneradaSemLimites) {
        const double exata = RoundValor(parte, 12); // exactly 5 % is not below 5 %
        if (exata < 0.05 || exata > 0.95)
            return exata < 0.05 ? 1 : 0;
    }
    return 1 - parte;
}

bool C::GetReceitaBaseINSS(TDateTime mes)
{
    // Set before the search, so that a month without revenue leaves factor 1, the full
    // contribution. CalcularFatorCompleto ignores the result and relies on this.
    DadosINSSCompet = Dados(0, 0, 1);
    if (!Aberto(curReceita).FindKey({mes}))
        return false;
    const auto &receita = curReceita->PegarMapper<TnFpaMapINSSReceita>();
    const double base = receita.ReceitaBaseCalcINSS.AsFloat(), total = receita.ReceitaTotal.AsFloat();
    DadosINSSCompet = Dados(base, total, CalcularFator(base, total));
    return true;
}

double C::CalcularFatorCompleto()
{
    GetReceitaBaseINSS(compet);
    return DadosINSSCompet.Fator;
}

double C::PegarFatorAcumulado()
{
    if (FatorAcum != -1)
        return FatorAcum;
    const bool umMes = BuscarReceitaSomenteDaCompet || (DataDem && CompetPeriodo >= EncodeDate(2014, 1, 1));
    const auto &receita = Aberto(curReceita).PegarMapper<TnFpaMapINSSReceita>();
    double base = 0, total = 0;
    curReceita->ForEach([&] {
        const TDateTime mes = receita.Compet.AsDateTime();
        if (mes >= (umMes ? CompetPeriodo : CompetIni) && mes <= CompetPeriodo && !EmpresaOneradaOpcao(mes)) {
            base += receita.ReceitaBaseCalcINSS.AsFloat();
            total += receita.ReceitaTotal.AsFloat();
        }
    });
    // The factor comes from the summed revenue, not from a mean of monthly factors: 100 of 1,000
    // and 600 of 3,000 give 1 - 700 / 4,000 = 0.825, where the mean would be 0.85.
    DadosINSSTotal = Dados(base, total, CalcularFator(base, total));
    return FatorAcum = DadosINSSTotal.Fator;
}

double C::PegarPercAnexoIV(TDateTime de, TDateTime ate)
{
    const auto &receita = Aberto(curConcomitante).PegarMapper<TnFpaMapINSSReceitaConcomitante>();
    double anexoIV = 0, total = 0;
    curConcomitante->ForEach([&] {
        if (receita.Compet.AsDateTime() >= de && receita.Compet.AsDateTime() <= ate) {
            anexoIV += receita.ReceitaAnexoIV.AsFloat();
            total += receita.ReceitaAnexo.AsFloat();
        }
    });
    // Fator is here the annex IV share itself, not one minus it: 300 of 1,000 gives 0.3. The total
    // already contains the annex IV revenue.
    DadosINSSAnexoIV = Dados(anexoIV, total, Dividir(anexoIV, total));
    return DadosINSSAnexoIV.Fator;
}

// ---- who is relieved

bool C::CalcularPort10SemRateio() const { return CodigoOutEmp == 0 && EhDesonerado(PorteEmp); }
bool C::CalcularPort10ComRateio() const { return CodigoOutEmp >= 1 && compet >= competOpcao && EhDesonerado(PorteEmp); }
bool C::Desonerada(int64_t outEmp, int porte, TDateTime mes)
{
    return EhDesonerado(porte) && (outEmp == 0 || OutraEmpresaDesonerada(outEmp, mes));
}
bool C::EmpresaOneradaOpcao(TDateTime mes) const { return !EhDesonerado(PegarPorteEmp(CodigoEmpresa, mes)); }
bool C::PerdeuDesoneracao() const { return PegarPerdeDesoneracao(CodigoEmpresa, EncodeDate(YearOf(compet), 12, 31)); }
bool C::DesenquatramentoSimples() const { return DesenquadrouSimples(CodigoEmpresa, compet); }

/// One that the company got after the cursors were opened.
void C::CarregarOutEmp(int64_t outEmp)
{
    CopyDataCDS(*ExecutarSQL(OutraEmpEmp05 + QString(" and E.CODIGOOUTEMP = :CodigoOutEmp"), {CodigoEmpresa, outEmp}), *curOutEmp);
    // The search also puts the cursor on the new row, which OutraEmpresaDesonerada reads next.
    if (!curOutEmp->FindKey({outEmp}))
        throw Exception(QString("Outra Empresa %1 não encontrada!").arg(outEmp));
}

bool C::OutraEmpresaDesonerada(int64_t outEmp, TDateTime mes)
{
    if (!Aberto(curOutEmp).FindKey({outEmp}))
        CarregarOutEmp(outEmp);
    const auto &outra = curOutEmp->PegarMapper<TnMapOutEmp>();
    return EhDesonerado(outra.PorteEmp.AsInteger())
        && outra.DataOpcaoDesoner.AsDateTime() >= StartOfTheMonth(PegarDataOpcaoEmpresa(CodigoEmpresa, mes ? mes : compet));
}

bool C::TemAtividadeConcomitantes(TDateTime mes)
{
    // The key needs CodigoEstab and ClassifOrgan of the employee; a unit that isn't found counts
    // as having no concurrent activity.
    return Aberto(curOrganograma).FindKey({CodigoEmpresa, CodigoEstab, ClassifOrgan})
        && curOrganograma->PegarMapper<TnMapOrganograma>().Atividadesimples.AsString() == "3"
        && PegarAtividadeComitanteEmpresa(CodigoEmpresa, mes) == 1;
}

bool C::EmpregadoEstaAfast(TDateTime data)
{
    TnClientDataSet &afastamento = Aberto(curAfastamento);
    // A leave without an end date counts as still running, and its first and last days belong to
    // it.
    for (afastamento.SetRange({CodigoFuncContr}); !afastamento.Eof(); afastamento.Next())
        if (afastamento["DATAAFAST"].AsDateTime() <= data
            && (afastamento["DATATERMINO"].IsNull() || afastamento["DATATERMINO"].AsDateTime() >= data))
            return true;
    return false;
}

double C::GetPercParteEmpresa(int64_t outEmp, TDateTime data) const
{
    return PegarPercParteEmpresa(CodigoEmpresa, CodigoEstab, data, outEmp, PorteEmp, ClassifOrgan);
}
double C::GetPercGPSDirAuton(int64_t outEmp, TDateTime data) const
{
    return PegarPercGPSDirAuton(CodigoEmpresa, CodigoEstab, data, outEmp, PorteEmp, ClassifOrgan);
}

// ---- a month

/// Work for another company is relieved only where that one is too.
bool C::PagaPeloFator() { return EhDesonerado(PorteEmp) && (!CalcularPort10ComRateio() || OutraEmpresaDesonerada(CodigoOutEmp)); }

double C::CalcPorOpcaoEmpresa(double valor)
{
    // Sizes 2 and 9 owe nothing in a month. Elsewhere a value of 1,000 at factor 0.7 leaves 700,
    // or stays 1,000 where no relief applies.
    if (PorteEmp == Simples || PorteEmp == TodaDesonerada || valor == 0)
        return 0;
    return PagaPeloFator() ? CalcularPeloFatorCompet(valor) : valor;
}

double C::CalcPorOpcaoEmpresa(double base, double aliquota)
{
    if (PorteEmp == Simples || PorteEmp == TodaDesonerada || base == 0)
        return 0;
    return PagaPeloFator() ? CalcularPeloFatorCompet(base, aliquota) : base * aliquota / 100;
}

double C::CalcularPeloFatorCompet(double valor) { return RoundValor(CalcularFatorCompleto(), 4) * valor; }

double C::CalcularPeloFatorCompet(double base, double aliquota)
{
    // The rate is rounded, not the amount: factor 0.73333 becomes 0.7333, at 20 % that makes
    // 0.14666, and a base of 1,000 yields 146.66. A month without revenue takes the full rate.
    return (GetReceitaBaseINSS(compet) ? RoundValor(RoundValor(DadosINSSCompet.Fator, 4) * aliquota / 100, 5) : aliquota / 100) * base;
}

// ---- the thirteenth salary

double C::CalcularPropCompetencia(double valorAvo, TDateTime mes, const TnAvos &avos)
{
    if (PorteEmp == TodaDesonerada)
        return 0;
    // Without relief the twelfth is due in full and the marks aren't consulted.
    if (!CalcularPort10SemRateio() && !(CalcularPort10ComRateio() && OutraEmpresaDesonerada(CodigoOutEmp) && mes >= competOpcao))
        return valorAvo;
    // January is position 0. A month beyond the marks, or with a mark outside 1 to 3, adds
    // nothing.
    if (const auto posicao = size_t(MesesEntreDataInicialEFinal(Mes(0), mes)); posicao >= avos.size() || !Conta(avos[posicao]))
        return 0;
    if (CalcularPelaLei12715(mes))
        return PegarFatorAcumulado() * valorAvo;
    // Before the law a month goes by its own factor. A relieved month without revenue then owes
    // nothing, whereas CalcularFatorCompleto would take factor 1 for it.
    if (GetReceitaBaseINSS(mes))
        return valorAvo * DadosINSSCompet.Fator;
    return EmpresaOneradaOpcao(mes) ? valorAvo : 0;
}

double C::SomarMesesTrabalhados(double valorAvo, TDateTime dataAdm, TDateTime dataDem, const TnAvos &avos)
{
    double soma = 0;
    // For someone admitted in mid-March and dismissed on 20 August the loop takes March to August,
    // since the first of August is not after the dismissal.
    for (TDateTime mes = std::max(Mes(0), StartOfTheMonth(dataAdm)); mes <= (dataDem ? dataDem : Mes(11)); mes = IncMonth(mes))
        soma += CalcularPropCompetencia(valorAvo, mes, avos);
    return soma;
}

double C::CalcPorOpcaoEmpresaProp(int avosCalc, double valor, TDateTime dataAdm, TDateTime dataDem, const TnAvos &avos)
{
    if (!EhDesonerado(PorteEmp) || valor == 0 || avosCalc == 0)
        return valor;
    const double valorAvo = valor / avosCalc;
    if (PorteEmp == TodaDesonerada) {
        if (!CalcularPort10ComRateio())
            return PegarAvosOnerados(avos, compet) * valorAvo;
        // Called for its side effect: it leaves curOutEmp on the row of CodigoOutEmp, whose option
        // date the next line reads.
        OutraEmpresaDesonerada(CodigoOutEmp);
        return PegarAvosOnerados(avos, curOutEmp->PegarMapper<TnMapOutEmp>().DataOpcaoDesoner.AsDateTime()) * valorAvo;
    }
    if (!CalcularPelaLei12715(compet))
        return SomarMesesTrabalhados(valorAvo, dataAdm, dataDem, avos);

    // The loop below sets the size and the other company month by month, and these guards put the
    // caller's values back on return or on an exception. ConsiderarPorte is forced on so that
    // months before the law's date also go by the accumulated factor.
    const QScopedValueRollback porte(PorteEmp);
    const QScopedValueRollback outEmp(CodigoOutEmp);
    const QScopedValueRollback considerar(ConsiderarPorte, true);
    // The window depends on the dismissal, so the date must be in place before Configurar.
    DataDem = dataDem;
    Configurar();
    double soma = 0;
    for (size_t i = avos.size(); i-- > 0;) {
        if (avos[i] == 0)
            continue;
        const TDateTime mes = Mes(i);
        PorteEmp = PegarPorteEmp(CodigoEmpresa, mes);
        CodigoOutEmp = PegarUltimoRateioCompet(CodigoEmpresa, CodigoFuncContr, mes);
        // A month of size 8 with concurrent activity takes the annex IV share of that month alone;
        // CalcPorOpcaoEmpresaPropPorMes uses the share over the year.
        soma += PorteEmp == AnexoIV && TemAtividadeConcomitantes(mes) ? PegarPercAnexoIV(mes, mes) * valorAvo
                                                                      : CalcularPropCompetencia(valorAvo, mes, avos);
    }
    return soma;
}

double C::CalcPorOpcaoEmpresaPropPorMes(int avosCalc, double valor, double fatorAcum, TDateTime dataAdm, TDateTime dataDem,
                                        const TnAvos &avos, bool pegarPercGPSParteEmpresa)
{
    if (valor == 0)
        return 0;
    const TDateTime fimDoAno = Mes(12) - 1;
    // Here the value isn't split into twelfths: the rule for a month applies to all of it, at the
    // percentage valid on 31 December and without another company.
    if (PerdeuDesoneracao() || (DesenquatramentoSimples() && eSocial().AtendeEmpresa(CodigoEmpresa)))
        return CalcPorOpcaoEmpresa(valor) * GetPercParteEmpresa(0, fimDoAno) / 100;

    const double valorAvo = Dividir(valor, avosCalc), anexoIV = PegarPercAnexoIV(Mes(0), fimDoAno);
    if (!CalcularPelaLei12715(compet))
        return SomarMesesTrabalhados(valorAvo, dataAdm, dataDem, avos);
    // Taken before the loop, which overwrites PorteEmp. When it is true, months of size 9 are no
    // longer skipped.
    const bool demitidoOnerado = dataDem && PorteEmp != TodaDesonerada;
    double soma = 0;
    for (size_t i = avos.size(); i-- > 0;) {
        if (avos[i] == 0)
            continue;
        const TDateTime mes = Mes(i);
        PorteEmp = PegarPorteEmp(CodigoEmpresa, mes);
        if (PorteEmp == Simples || (PorteEmp == TodaDesonerada && !demitidoOnerado))
            continue;
        const int64_t outEmp = PegarUltimoRateioCompet(CodigoEmpresa, CodigoFuncContr, mes);
        // After a dismissal the employer's percentage is the one at the end of the dismissal
        // month, whichever twelfth is being added. The other percentage goes by the twelfth's own
        // month.
        const double percentual = pegarPercGPSParteEmpresa ? GetPercParteEmpresa(outEmp, EndOfTheMonth(dataDem ? dataDem : mes))
                                                           : GetPercGPSDirAuton(outEmp, EndOfTheMonth(mes));
        const double fator = Desonerada(outEmp, PorteEmp, mes)      ? fatorAcum
            : PorteEmp == AnexoIV && TemAtividadeConcomitantes(mes) ? anexoIV
                                                                    : 1;
        // A factor of 0.7, a percentage of 20 and a twelfth of 100 add 14.
        soma += RoundValor(fator, 4) * percentual / 100 * valorAvo;
    }
    return soma;
}

int C::ContarAvosDireito(const TnAvos &avos) { return int(avos.size()) - int(std::ranges::count(avos, 0)); }

int C::PegarAvosOnerados(const TnAvos &avos, TDateTime ate)
{
    int quantos = 0;
    // The limit is exclusive: with the first of May, January to April can count. Leave is tested
    // on the first day of a month, so a leave from 10 to 25 March doesn't take March out.
    for (size_t i = 0; i < avos.size() && Mes(i) < ate; ++i)
        quantos += Conta(avos[i]) && EmpresaOneradaOpcao(Mes(i)) && !EmpregadoEstaAfast(Mes(i));
    return quantos;
}

int C::PegarAvosDesonerados(const TnAvos &avos, TDateTime) const
{
    int quantos = 0;
    for (size_t i = 0; i < avos.size(); ++i)
        quantos += Conta(avos[i]) && !EmpresaOneradaOpcao(Mes(i));
    return quantos;
}

int C::PegarAvosDireitoOpcaoRelatorio(const TnAvos &avos)
{
    // Work for another company that isn't relieved gives a fixed 1, whatever the marks say.
    return !CalcularPort10ComRateio() || OutraEmpresaDesonerada(CodigoOutEmp) ? PegarAvosDesonerados(avos) : 1;
}

}
