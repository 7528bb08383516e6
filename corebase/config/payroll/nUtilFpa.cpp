/*
 * Holds payroll calculations: contributions on rural production, references in minutes shown as
 * days, and a few lookups. For production, free functions handle a single payment, while
 * TnRecebimentoValores fills its three values from its own fields. For references, EmDias sets
 * employee and month and decides whether to convert; if not, the payroll's own module writes the
 * text. Salaries and schedules are kept for the month in Compet, and the methods that read them
 * look for the employee set last, so employee and month must be set first.
 */
#include "nUtilFpa.h"
#include "nDateUtil.h"
#include "nFpaDias.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMP932.h"

using namespace nFpaSFuncoes_U;
using namespace nFpaTipos;
using nUtilMP932::TnUtilMP932;

namespace nUtilFpa {

// ---- rural production

namespace {

constexpr int PessoaFisica = 1, PessoaJuridica = 2;
constexpr double AliquotaRAT = 0.001;

// Only the year counts: 1000 gives 20 in 2017 and 12 from 2018 on.
double AliquotaPessoaFisica(TDateTime data) { return YearOf(data) >= 2018 ? 0.012 : 0.02; }

// Relies on the order of the enumeration: a type that is put between these two becomes taxed.
bool Tributado(TnTipoPagamento tipo) { return tipo >= tnTipoPgtoPFAquisicaoProducaoGeral && tipo <= tnTipoPgtoPJAquisicaoProducaoPAA; }

// The list includes the two Isenta types because CalcularValorSENARPagamento asks here without
// asking Tributado.
bool DePessoaFisica(TnTipoPagamento tipo)
{
    return InIntArray(tipo,
                      {tnTipoPgtoPFAquisicaoProducaoGeral, tnTipoPgtoPFAquisicaoProducaoPAA, tnTipoPgtoPFAquisicaoProducaoIsenta,
                       tnTipoPgtoPFAquisicaoProducaoPAAIsenta});
}

}

double CalcularValorCpEmpPagamento(double valor, TDateTime data, TnTipoPagamento tipo)
{
    // For 1000 a legal person's production gives 17 in any year, a natural person's 12 or 20 by
    // the date. The result isn't rounded.
    return Tributado(tipo) ? valor * (DePessoaFisica(tipo) ? AliquotaPessoaFisica(data) : 0.017) : 0;
}

double CalcularValorRATPagamento(double valor, TnTipoPagamento tipo) { return Tributado(tipo) ? valor * AliquotaRAT : 0; }

double CalcularValorSENARPagamento(TDateTime data, int tipoGPSOrigem, double valor, TnTipoPagamento tipo)
{
    // Asked first, because within the period these two origins pay 0.001 whatever the type of
    // payment: 1000 gives 1. Otherwise a natural person's production gives 2, and the rest
    // nothing.
    if (TnUtilMP932::PeriodoValido(data) && (tipoGPSOrigem == 2 || tipoGPSOrigem == 10))
        return valor * 0.001;
    return DePessoaFisica(tipo) ? valor * 0.002 : 0;
}

void TnRecebimentoValores::Calcular()
{
    // From 2019 on, these classifications with commercialization 9 owe SENAR alone; company share
    // and RAT are then set to 0, so nothing of an earlier calculation remains.
    const bool soSENAR = YearOf(FCompetencia) >= 2019 && InIntArray(FClassifTrib, {6, 7, 21}) && FTipoComercializacao == 9;
    FValorEmpresa = soSENAR ? 0 : PegarValorEmpresa();
    FValorRAT = !soSENAR && (FTipoCalculo == PessoaFisica || FTipoCalculo == PessoaJuridica) ? FValorBruto * AliquotaRAT : 0;
    FValorSENAR = PegarValorSENAR();
}

double TnRecebimentoValores::PegarValorEmpresa() const
{
    // Before 2019 the type of calculation decides alone. From then on the classification comes
    // first: with commercialization 10, 1000 gives 17 for 7 and 25 for 6, and others go by the
    // type of calculation; with another commercialization only 21 pays, 12.
    if (YearOf(FCompetencia) < 2019)
        return CalcularValorEmpresaPorTipoCalculo();
    if (FTipoComercializacao == 10)
        return FClassifTrib == 7 ? FValorBruto * 0.017 : FClassifTrib == 6 ? FValorBruto * 0.025 : CalcularValorEmpresaPorTipoCalculo();
    return FClassifTrib == 21 ? FValorBruto * 0.012 : 0;
}

double TnRecebimentoValores::CalcularValorEmpresaPorTipoCalculo() const
{
    // A type of calculation that is neither 1 nor 2 gives 0.
    return FValorBruto * (FTipoCalculo == PessoaFisica ? AliquotaPessoaFisica(FCompetencia) : FTipoCalculo == PessoaJuridica ? 0.025 : 0);
}

double TnRecebimentoValores::PegarValorSENAR() const
{
    // Within the period the rates are reduced, and only the second result is rounded to cents:
    // 1010 gives 1.01 with origin 3, else 1.2625, rounded 1.26. Outside it 1010 gives 2.02 for a
    // natural and 2.525 for a legal person.
    if (TnUtilMP932::PeriodoValido(FCompetencia, FTipoComercializacao, FGPSOrigem))
        return FGPSOrigem == 3 ? FValorBruto * 0.001 : RoundValor(FValorBruto * 0.00125);
    return FValorBruto * (FTipoCalculo == PessoaFisica ? 0.002 : FTipoCalculo == PessoaJuridica ? 0.0025 : 0);
}

// ---- hours as days

const QStringList ESTRUTURAS{
    "01.01.01.01", "01.01.01.02", "01.01.01.03", "01.01.01.04", "01.01.01.05", "01.01.01.06", "01.01.01.07", "01.01.01.15", "01.01.02.01",
    "01.01.02.02", "01.01.02.03", "01.01.02.04", "01.01.02.05", "01.01.02.06", "01.01.02.07", "01.01.02.15", "01.01.06.01", "01.01.07.01",
    "01.01.07.02", "01.01.07.04", "02.01.01.01", "02.01.02.01", "02.02.01.01", "02.02.02.01", "02.03.01.01", "02.03.02.01", "02.04.01.01",
    "02.04.02.01", "02.05.01.01", "02.05.01.03", "02.05.02.01", "02.06.01.01", "02.06.02.01", "02.08.01.01", "02.08.02.01", "02.10.01.01",
    "02.10.02.01", "03.03.01.01", "03.03.02.01", "03.01.01.01", "03.01.02.01", "03.02.01.01", "03.02.02.01", "05.01.01.01", "05.01.01.02",
    "05.01.02.01", "05.01.02.02", "05.02.01.01", "05.02.02.01", "05.03.01.01", "05.03.01.02", "05.07.01.01", "05.07.03.01", "05.08.01.01",
    "05.08.02.01", "05.09.01.01", "05.09.02.01", "05.10.01.01", "05.10.02.01", "05.11.01.01", "05.11.02.01", "05.17.01.01", "05.17.02.01",
    "05.19.01.01", "05.19.02.01", "05.20.01.01", "05.20.02.01", "02.11.01.01", "02.11.02.01"};
const QStringList ESTRUTURASNAOTRUNC{"05.10.01.01", "05.10.02.01", "05.11.01.01", "05.11.02.01",
                                     "05.19.01.01", "05.19.02.01", "05.20.01.01", "05.20.02.01"};

// Structures of absence count too, even when the list doesn't have them.
bool TnHorasParaDia::ConverteParaDias(const QString &estrutura) { return ESTRUTURAS.contains(estrutura) || EstruturaDeFalta(estrutura); }

bool TnHorasParaDia::ArredondaEventoFerias(const QString &estrutura)
{
    return InStrArray(estrutura, {"03.01.01.01", "03.01.02.01", "03.02.01.01", "03.02.02.01"});
}

void TnHorasParaDia::SeguirCompet()
{
    // Stores the new month and compares it with the one before. Compet is assigned without further
    // notice, so both readers call this before they trust their rows. The whole date is compared:
    // another day of the same month also makes them read again.
    if (std::exchange(lida, Compet) == Compet)
        return;
    salarios.reset();
    escalas.reset();
}

QString TnHorasParaDia::DasListas() const
{
    // Both queries that append this must name a table F that has these two columns.
    return FiltroInclusion("F.CODIGOEMPRESA", Empresas) + FiltroInclusion("F.CODIGOFUNCCONTR", Funcionarios);
}

TnClientDataSet &TnHorasParaDia::GetCurFunc()
{
    SeguirCompet();
    if (!salarios)
        salarios = ExecutarSQL(
            "select FS.CODIGOEMPRESA, FS.CODIGOFUNCCONTR, FS.TIPOSALARIO, F.DATAADM, F.DATADEM, CFG.PGTODEMMENS, CFG.PGTOADMMENS "
            "from FUNCIONARIO F join CFGEMPRESAFPA CFG on CFG.CODIGOEMPRESA = F.CODIGOEMPRESA "
            "join FUNCSALARIO FS on FS.CODIGOEMPRESA = F.CODIGOEMPRESA and FS.CODIGOFUNCCONTR = F.CODIGOFUNCCONTR "
            "where (F.DATADEM >= :INICIO or F.DATADEM is null) and FS.DATAINICIAL = (select max(U.DATAINICIAL) from FUNCSALARIO U "
            "where U.CODIGOEMPRESA = FS.CODIGOEMPRESA and U.CODIGOFUNCCONTR = FS.CODIGOFUNCCONTR and U.DATAINICIAL <= :FIM)"
                + DasListas() + " order by 1, 2",
            {StartOfTheMonth(Compet), EndOfTheMonth(Compet).Data()});
    return *salarios;
}

TnClientDataSet &TnHorasParaDia::GetCurFuncEscala()
{
    SeguirCompet();
    // The schedule that started last up to the end of the month. Unlike the salaries, it is read
    // for employees who have left, too.
    if (!escalas)
        escalas = ExecutarSQL("select F.CODIGOEMPRESA, F.CODIGOFUNCCONTR, F.DATAINICIAL, F.CODIGOESCALA, E.CARGAHORDIARIA "
                              "from ESCALA E join FUNCESCALA F on F.CODIGOESCALA = E.CODIGOESCALA "
                              "where F.DATAINICIAL = (select max(U.DATAINICIAL) from FUNCESCALA U "
                              "where U.CODIGOEMPRESA = F.CODIGOEMPRESA and U.CODIGOFUNCCONTR = F.CODIGOFUNCCONTR and U.DATAINICIAL <= :FIM)"
                                  + DasListas() + " order by 1, 2",
                              {EndOfTheMonth(Compet).Data()});
    return *escalas;
}

bool TnHorasParaDia::Localizar(TnClientDataSet &linhas) const
{
    return linhas.Locate("CODIGOEMPRESA;CODIGOFUNCCONTR", VariantList{CodigoEmpresa, CodigoFuncContr});
}

// Localizar moves the rows to the employee, and only then does the column belong to the right
// person.
Variant TnHorasParaDia::DoFuncionario(const char *coluna) { return Localizar(GetCurFunc()) ? GetCurFunc()[coluna].AsVariant() : Variant(); }

bool TnHorasParaDia::NoMes(const char *coluna)
{
    const TDateTime data = DoFuncionario(coluna).AsDateTime();
    // The empty date of an unknown employee, or of one who hasn't left, counts as not in the
    // month.
    return data && StartOfTheMonth(data) == StartOfTheMonth(Compet);
}

int TnHorasParaDia::PegaDiasMes()
{
    // Dismissal is asked before admission, so someone who came and left in the same month follows
    // the option for dismissals. Employees paid by the hour, and months with neither, count 30
    // days.
    const char *opcao = FuncHorista() ? nullptr : Demissao() ? "PGTODEMMENS" : Admissao() ? "PGTOADMMENS" : nullptr;
    return opcao ? PegarDiasMesParamEmpresa(int(DoFuncionario(opcao).AsInteger()), Compet) : 30;
}

double TnHorasParaDia::PegaCargaDiaria(TDateTime data)
{
    // Up to three tries: the rows at hand, the same month read anew, then the month of the date
    // given. Each one runs only when the one before found nothing, and Compet keeps the month of
    // the last try.
    const auto reler = [this](TDateTime compet) {
        Compet = compet;
        escalas.reset();
        return Localizar(GetCurFuncEscala());
    };
    // The schedule may have been entered since they were read.
    if (!Localizar(GetCurFuncEscala()) && !reler(Compet) && !reler(data))
        throw Exception(QString("Escala não configurada para Funcionário %1 Empresa %2").arg(CodigoFuncContr).arg(CodigoEmpresa));
    // The schedule holds minutes, the result is in hours. 440 minutes give 7.33 hours; when the
    // month counts 31 days, 440 * 30 / 31 / 60 gives 7.10.
    const double minutos = GetCurFuncEscala()["CARGAHORDIARIA"].AsFloat();
    // Someone admitted after the first day keeps the plain daily hours, whatever number of days
    // the month counts.
    if (Admissao() && DayOf(DoFuncionario("DATAADM").AsDateTime()) > 1)
        return minutos / 60;
    return minutos * 30 / PegaDiasMes() / 60;
}

double TnHorasParaDia::ConverterEmDia(const QString &estrutura, double referencia, bool, double proporcao, double divisor,
                                      bool arredondarFerias)
{
    const double horas = PegaCargaDiaria(Compet);
    // The reference is taken in part only with a divisor above 1 and a positive proportion: 13200
    // minutes, divisor 30 and proportion 10 give 4400, which is 10 days of 440 minutes. Otherwise
    // it counts whole.
    const double minutos = divisor > 1 && proporcao > 0 ? proporcao * (referencia / divisor) : referencia;
    // A schedule without hours gives 0 days instead of a division by zero.
    const double dias = horas > 0 ? minutos / 60 / horas : 0;
    if (arredondarFerias && ArredondaEventoFerias(estrutura)) {
        const double inteiros = TruncateValor(dias, 0);
        // Rounded to a whole number because the difference of two doubles is seldom exact. From 40
        // to 69 hundredths become half a day, others stay: 10.45 gives 10.5, while 10.39 and 10.70
        // remain.
        const int64_t centesimos = Round((TruncateValor(dias, 2) - inteiros) * 100);
        return RoundValor(inteiros + (centesimos >= 40 && centesimos < 70 ? 0.5 : double(centesimos) / 100));
    }
    // Some structures are shown in whole days, the others with one decimal: 7.38 becomes 7 or 7.4.
    return Arredonda(estrutura) ? double(Round(dias)) : RoundValor(TruncateValor(dias, 2), 1);
}

QString TnHorasParaDia::ConverterEmDias(const QString &estrutura, double referencia, bool comUnidade, double proporcao, double divisor,
                                        bool arredondarFerias)
{
    const double dias = ConverterEmDia(estrutura, referencia, comUnidade, proporcao, divisor, arredondarFerias);
    // The comma has to be in place before the unit is chosen, since the next step tells fractions
    // by it: "2 Dias", but "1 Dia" and "2,5 Dia".
    const QString texto = NumeroParaTexto(dias).replace(u'.', u',');
    return !comUnidade ? texto : texto + (dias >= 2 && !texto.contains(u',') ? " Dias" : " Dia");
}

bool TnHorasParaDia::EmDias(int64_t empresa, int64_t contrato, TDateTime compet, const QString &estrutura, bool converterHorista)
{
    // Set before the question, because FuncHorista looks up this employee in this month. They stay
    // set even when the answer is no.
    CodigoEmpresa = empresa;
    CodigoFuncContr = contrato;
    Compet = compet;
    return ConverteParaDias(estrutura) && (converterHorista || !FuncHorista());
}

TnDMReferenciaEvento &TnHorasParaDia::Textos()
{
    // Made at the first need and then kept, so references that become days do without the
    // payroll's module.
    if (!textos)
        textos = ExigirDMNovo<TnDMReferenciaEvento>("TnFpaDMReferenciaEvento");
    return *textos;
}

QString TnHorasParaDia::GetReferEvent(int64_t empresa, int64_t contrato, TDateTime compet, const TnReferenciaEvento &referencia,
                                      bool converterHorista)
{
    // Proportion and divisor 0 make the whole reference count; the text carries its unit, and the
    // half days of vacations don't apply.
    if (EmDias(empresa, contrato, compet, referencia.Estrutura, converterHorista))
        return ConverterEmDias(referencia.Estrutura, referencia.Referencia, true, 0, 0, false);
    return Textos().GetReferEvent(referencia);
}

QString TnHorasParaDia::GetReferEventMask(int64_t empresa, int64_t contrato, int64_t evento, TDateTime compet, double referencia,
                                          const QString &estrutura, bool converterHorista, bool comUnidade, double proporcao,
                                          double divisor, bool arredondarFerias)
{
    if (EmDias(empresa, contrato, compet, estrutura, converterHorista))
        return ConverterEmDias(estrutura, referencia + 1, comUnidade, proporcao, divisor + 1, arredondarFerias);
    // A reference that isn't shown in days is written by the event's mask for that month; unit,
    // proportion and divisor have no effect on it.
    return Textos().GetReferEventEx(empresa, contrato, evento, referencia, true, compet);
}

// ---- others

QStringList VerificarEventosSalarioMaternidade()
{
    // An event is in order with a base of type 90 in the group that belongs to its own, or one in its own group of another type
    // than 92 and 94.
    TnSQLPreparado eventos = nDMConexao.Preparar(
        "select V.CODIGOEVENTO, V.DESCREVENTO from EVENTO V "
        "where V.CODIGOESTRUT <> '04.02.99.01' and (V.CODIGOESTRUT like '05.12%' or V.CODIGOESTRUT like '04.02%') "
        "and not exists (select 1 from EVENTOBASE B join EVENTO E on E.CODIGOEVENTO = B.CODIGOEVENTOUTIL where B.CODIGOEVENTOREF = V.CODIGOEVENTO "
        "and ((B.TIPO = 90 and SUBSTR(E.CODIGOESTRUT, 1, 5) = case when V.CODIGOESTRUT like '04.02%' then '04.05' else '05.15' end) "
        "or (B.TIPO not in (92, 94) and SUBSTR(E.CODIGOESTRUT, 1, 5) = SUBSTR(V.CODIGOESTRUT, 1, 5)))) order by 1");
    // One text for each event, its code and description, in order of the code. An empty list means
    // that no event lacks its base.
    QStringList pendentes;
    for (eventos.Abrir(); eventos.Buscar();)
        pendentes << eventos.Valor(0).AsString() + u' ' + eventos.Valor(1).AsString();
    return pendentes;
}

// Takes table, column and up to two keys as texts of an expression. Only the tables named below
// are read; another one gives an empty value.
Variant ExpressionPEGARVALORCAMPO(const QStringList &argumentos)
{
    // A missing argument reads as an empty text, and quotes around a value are dropped.
    const auto texto = [&](int posicao) { return argumentos.value(posicao).remove(u'\''); };
    const QString tabela = texto(0).toUpper(), coluna = texto(1).toUpper();
    // The column is handed on as a name and not as a bound value, so one with other characters
    // than letters, digits and underscores ends here without a query.
    if (coluna.isEmpty() || LimparStrToAlphaNumeric(coluna, {}, "_") != coluna)
        return {};
    const int64_t chave = VarToIntDef(argumentos.value(2)), segunda = VarToIntDef(argumentos.value(3));
    const auto ler = [&](const char *condicao, const VariantList &valores) { return PegarValorCampo(tabela, coluna, condicao, valores); };

    // Without both keys the base is 0 and nothing is read.
    if (tabela == "LCTOFISSAIRETIDO" && coluna == "BASECALCULOINSS")
        return chave > 0 && segunda > 0 ? ler("CODIGOEMPRESA = ? and CHAVELCTOFISSAI = ?", {chave, segunda}).AsFloat() : 0;
    // The key is a text here; one of more than two characters can't be a state and gives an empty
    // text without a query.
    if (tabela == "ESTADO")
        return texto(2).size() <= 2 ? ler("SIGLAESTADO = ?", {texto(2)}).AsString() : QString("");
    if (tabela == "MOTIVO")
        return ler("CODIGOMOTIVO = ?", {chave}).AsInteger();
    if (tabela == "PENSAOJUD")
        return ler("CODIGOEMPRESA = ? and CODIGOFUNCCONTR = ?", {chave, segunda}).AsInteger();
    if (tabela == "EXAMEMEDICO")
        return ler("CODIGOEXAMEMED = ?", {chave}).AsInteger();
    if (tabela == "CAUSADEMISSAO") {
        const Variant valor = ler("CODIGOCAUSA = ?", {chave});
        // These two columns answer as text, the table's others as whole numbers.
        return coluna == "CAUSAAFASTHOMOLOGNET" || coluna == "AVISOPREVIOPROP" ? Variant(valor.AsString()) : Variant(valor.AsInteger());
    }
    return {};
}

int PegarNumeroLinhasSelecionadas(TnClientDataSet &linhas, const QString &coluna)
{
    // The reference stays with the field, so it shows the value of whichever row ForEach has
    // reached. Only the value 1 counts as marked.
    const TField &marca = linhas[coluna];
    int marcadas = 0;
    linhas.ForEach([&] { marcadas += marca.AsInteger() == 1; });
    return marcadas;
}

}
