/*
 * Computes what a late debit costs in fine, interest and monetary correction, and stores the
 * forecast. The data members describe the debit, set by Preparar or by the caller; a calculation
 * measures the delay, picks a percentage by the tax's group or TipoCalculo and applies it to
 * ValorDebito. The tax loaded last, in imposto, is shared state: Grupo and Taxa read it, so it has
 * to be loaded before them, which ValorCorrecao leaves to an earlier call. Taxes and holidays are
 * cached until their tables are written.
 */
#include "nCtrDMControleMultaJuro_U.h"
#include "nCtrDMControleEstab_U.h"
#include "nDateUtil.h"
#include "nModuloDeControle.h"
#include "nOuNulo.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nCtrDMControleMultaJuro_U {
namespace {

constexpr char Classe[] = "TnCtrDMControleMultaJuro";
// Beginnings of group codes, tested with startsWith. The branches for the fine and the interest
// use the same ones, so a rule added there needs its group here.
constexpr const char *GruposComRegra[] = {"1", "2.01", "2.02", "2.03", "4.02", "4.03"};
TnModuloDeControle<TnCtrDMControleMultaJuro> controle(Classe, "Controle do Cálculo de Multa/Juro no Controle de Tributos");

int64_t Dias(TDateTime de, TDateTime ate) { return ate.Trunc() - de.Trunc(); }

}

TnCtrDMControleMultaJuro &ControleMultaJuro() { return controle.Modulo(); }
void DestroyControleMultaJuro() { DestruirDM(Classe); }
void RegistrarControleMultaJuro() { controle.Registrar(); }

bool TnCtrDMControleMultaJuro::Preparar(const nCtrSConsts::TnTipoDebito &tipo, int64_t empresa, int64_t estab, int64_t chave,
                                        TDateTime pagamento)
{
    const QString doDebito = QString("CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and %1 = :CHAVE").arg(tipo.CampoChave);
    const VariantList valores = {empresa, estab, chave};
    const Variant debito =
        PegarValorCampo(tipo.TabelaDebito(), "CODIGOIMPOSTO, VARIACAOIMPOSTO, DATAFINAL, DATAVENCIMENTO, VALORDEBITO", doDebito, valores);
    if (debito.IsNull())
        return false;
    CodigoEmpresa = empresa;
    CodigoEstab = estab;
    CodigoImposto = debito[0].AsInteger();
    VariacaoImposto = debito[1].AsInteger();
    DataApuracao = debito[2].AsDateTime();
    DataVencimento = DataVencimentoTipo2 = debito[3].AsDateTime();
    DataLimite = pagamento;
    // Only the open balance bears charges: a debit of 1000 with credits of 300 leaves 700.
    ValorDebito = RoundValor(debito[4].AsFloat() - PegarValorCampo(tipo.TabelaCredito(), "sum(VALORCREDITO)", doDebito, valores).AsFloat());
    TipoCalculo = tipo.Tipo == nCtrSConsts::tciFederal ? "FEDERAL"
        : tipo.Tipo == nCtrSConsts::tciSindical        ? "GRCS"
        : tipo.Tipo == nCtrSConsts::tciGPS             ? "INSS"
                                                       : "";
    FormaCalcINSS = 1;
    return true;
}

// ---- taxes, rates and days

bool TnCtrDMControleMultaJuro::CarregarImposto(int64_t codigo, int64_t variacao)
{
    TnImposto &guardado = impostos[{codigo, variacao}];
    if (guardado.Grupo.isEmpty() || guardado.Moeda == 0) { // what was missing may have been given meanwhile
        const Variant lido = PegarValorCampo("IMPOSTO", "CODIGOGRUPOIMPOSTO, CODIGOMOEDA, NUMERODIAS, PERIODOAPURACAO",
                                             "CODIGOIMPOSTO = :IMPOSTO and VARIACAOIMPOSTO = :VARIACAO", {codigo, variacao});
        guardado = {lido[0].AsString(), lido[1].AsInteger(), lido[2].AsInteger(), lido[3].AsInteger()};
    }
    imposto = guardado;
    return !imposto.Grupo.isEmpty();
}

void TnCtrDMControleMultaJuro::ExigirImposto()
{
    if (!CarregarImposto(CodigoImposto, VariacaoImposto))
        throw Exception("Código/Variação Imposto inválido.");
}

int TnCtrDMControleMultaJuro::PegarDiasVencimentoImposto()
{
    ExigirImposto();
    return int(imposto.Dias);
}

bool TnCtrDMControleMultaJuro::CarregarCotacao(int64_t moeda, TDateTime data)
{
    const Variant valor = PegarValorCampo("COTACAO", "VALORCOTACAO", "CODIGOMOEDA = :MOEDA and DATACOTACAO = :DATA", {moeda, data});
    // A missing rate raises, since counting it as 0 would understate the interest. The method
    // therefore never returns false.
    if (valor.IsNull())
        throw Exception(QString("Valor da cotação não encontrado para moeda/indexador (%1) na competência %2")
                            .arg(moeda)
                            .arg(FormatDateTime("mm/yyyy", data)));
    cotacao = RoundValor(valor.AsFloat());
    return true;
}

double TnCtrDMControleMultaJuro::Taxa(TDateTime mes)
{
    CarregarCotacao(imposto.Moeda, mes);
    return cotacao;
}

bool TnCtrDMControleMultaJuro::VerificarFeriado(int64_t tabela, TDateTime data)
{
    // Only holidays are remembered; a day that isn't one is asked of the database each time. The
    // key inserted is a new one, so second is true.
    return feriados.contains({tabela, data.Data()})
        || (PegarTemRegistro("FERIADO", "CODIGOTABFERIADO = :TABELA and DATAFERIADO = :DATA", {tabela, data.Data()})
            && feriados.emplace(tabela, data.Data()).second);
}

TDateTime TnCtrDMControleMultaJuro::ValidarData(TDateTime data)
{
    int64_t tabela = CodigoEstab != 0 ? nCtrDMControleEstab_U::ControleEstab().AsInteger(CodigoEmpresa, CodigoEstab, "CodigoTabFeriado")
                                      : CodigoTabFeriado;
    // No table was found so far, so the establishment's own record is asked directly.
    if (tabela == 0)
        tabela =
            PegarValorCampo("ESTAB", "CODIGOTABFERIADO", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {CodigoEmpresa, CodigoEstab})
                .AsInteger();
    // At least one day is added, even to a business day: a Friday gives Monday, or Tuesday if
    // Monday is a holiday.
    do
        data += 1;
    while (VerificarFimDeSemana(data) || VerificarFeriado(tabela, data));
    return data;
}

int TnCtrDMControleMultaJuro::MesesDeAtraso() const { return MesesEntreDataInicialEFinal(DataVencimento, DataLimite); }

/// The social security has had the rules of federal taxes since then.
bool TnCtrDMControleMultaJuro::AnteriorADezembroDe2008() const { return StartOfTheMonth(DataApuracao) - 1 < EncodeDate(2008, 12, 1); }

bool TnCtrDMControleMultaJuro::TemRegra()
{
    ExigirImposto();
    return InStrArray(TipoCalculo.toUpper(), {"FEDERAL", "INSS", "GPS", "GRCS"})
        || std::ranges::any_of(GruposComRegra, [this](const char *grupo) { return Grupo(grupo); });
}

// ---- the fine

double TnCtrDMControleMultaJuro::PercentualMulta()
{
    const auto tipo = [this](const char *nome) { return TipoCalculo.toUpper() == nome; };
    // Counts both ends: due on the 10th and counted from the 11th, a payment on the 15th is 5 days
    // late, 1.65 at 0.33 a day, up to teto.
    const auto diaria = [this](TDateTime inicio, double taxa, double teto) {
        return std::min(RoundValor(double(Dias(inicio, DataLimite) + 1) * taxa), teto);
    };
    const int64_t atraso = Dias(DataVencimento, DataLimite);
    // From 30 days on the rate is 10 outright, because 30 times 0.33 would only give 9.9.
    const double dezNoPrimeiroMes = atraso >= 30 ? 10 : diaria(DataVencimento + 1, 0.33, 10);

    // The first branch that matches wins, so FEDERAL as TipoCalculo overrides the groups below.
    if (Grupo("1") || tipo("FEDERAL"))
        return diaria(ValidarData(DataVencimento), 0.33, 20);
    if (Grupo("2.01"))
        return diaria(DataVencimento + 1, 0.30, DataVencimento < EncodeDate(2009, 12, 7) ? 25 : 20);
    if (Grupo("2.03"))
        return dezNoPrimeiroMes;
    if (Grupo("2.02"))
        return diaria(DataVencimento + 1, 0.25, 15);
    if (Grupo("4.02") || tipo("INSS")) {
        if (FormaCalcINSS != 0)
            return diaria(TipoCalculo == "GPS" ? DataVencimentoTipo2 + 1 : ValidarData(DataVencimentoTipo2), 0.33,
                          AnteriorADezembroDe2008() ? 10 : 20);
        // This is 8, 14 or 20 percent for 0, 1 or at least 2 months, and half of that when
        // DeclaradoGFIP is 2.
        const double cheia = 8 + 6 * std::min(MesesDeAtraso(), 2);
        return DeclaradoGFIP == 1 ? cheia : DeclaradoGFIP == 2 ? cheia / 2 : 0;
    }
    // Past 30 days every month adds 2: with MesesDeAtraso at 2 the fine is 14 percent.
    if (Grupo("4.03") || tipo("GRCS"))
        return dezNoPrimeiroMes + (atraso > 30 ? 2 * MesesDeAtraso() : 0);
    return 0;
}

double TnCtrDMControleMultaJuro::ValorMulta(double &percentual)
{
    percentual = 0;
    if (Dias(DataVencimento, DataLimite) <= 0)
        return 0;
    ExigirImposto();
    // The daily count goes below zero when payment falls before the first business day counted:
    // due on Friday and paid on Saturday gives -0.33.
    percentual = std::max(PercentualMulta(), 0.0);
    const double multa = TruncateValor(ValorDebito * percentual / 100);
    // A negative balance owes nothing, and the percentage handed back is cleared to agree.
    return multa < 0 ? percentual = 0 : multa;
}

double TnCtrDMControleMultaJuro::ValorMulta()
{
    double percentual;
    return ValorMulta(percentual);
}

// ---- interest and correction

double TnCtrDMControleMultaJuro::Aplicar(double &percentual) const
{
    // Rounding to 6 places first removes binary residue, which truncation could otherwise turn
    // into a lost last digit.
    const double valor = TruncateValor(RoundValor(ValorDebito * percentual / 100, 6));
    return valor < 0 ? percentual = 0 : valor;
}

bool TnCtrDMControleMultaJuro::PrepararJuro()
{
    ExigirImposto();
    if (DataVencimento < EncodeDate(1995, 1, 1))
        return false;
    if (imposto.Moeda == 0 && !Grupo("2.02"))
        throw Exception(QString("Imposto %1/%2 não possuí moeda/indexador configurado.").arg(CodigoImposto).arg(VariacaoImposto));
    return true;
}

bool TnCtrDMControleMultaJuro::ComQuotas()
{
    // CarregarImposto comes before Grupo, which reads the tax it loads; unlike ExigirImposto it
    // doesn't raise for an unknown tax.
    return DataApuracao && CarregarImposto(CodigoImposto, VariacaoImposto) && (Grupo("1") || TipoCalculo == "FEDERAL")
        && (imposto.Periodo == 6 || imposto.Periodo == 7);
}

TDateTime TnCtrDMControleMultaJuro::MesDepoisDaPrimeiraQuota() const
{
    // A period ending on 31 March with the debit due in April gives 1 May; due in March itself, 1
    // April.
    return IncMonth(StartOfTheMonth(DataApuracao), MonthOf(DataVencimento) != MonthOf(DataApuracao) ? 2 : 1);
}

/// The rates of the months between those of the due date and the payment, and 1 % for the month of the payment.
double TnCtrDMControleMultaJuro::TaxasAcumuladas()
{
    double percentual = 0;
    // Without quotas, a debit due in January and paid in April takes the rates of February and
    // March, plus 1.
    TDateTime mes = IncMonth(StartOfTheMonth(DataVencimento));
    if (ComQuotas()) // each of them bears interest since the first was due, in time too
        mes = MesDepoisDaPrimeiraQuota();
    // Settled before the loop below can move mes. Added to the sum as a bool, it counts as 1.
    const bool mesDoPagamento = ComQuotas() ? mes <= DataLimite : MesesDeAtraso() > 0;
    // The order matters: a start in February takes 3.63, moves on to March and takes 2.6 as well.
    for (const auto &[numero, fixada] : {std::pair{2, 3.63}, {3, 2.6}}) // by law, before the index began
        if (mes == EncodeDate(1995, numero, 1)) {
            percentual += fixada;
            mes = IncMonth(mes);
        }
    for (; mes < StartOfTheMonth(DataLimite); mes = IncMonth(mes))
        percentual += Taxa(mes);
    return percentual + mesDoPagamento + (Grupo("4.02") && AnteriorADezembroDe2008());
}

/// 1 % for the months of the due date and of the payment, and the rates of those between them.
double TnCtrDMControleMultaJuro::TaxasEntreAsPontas(bool comPiso)
{
    double percentual = 0;
    for (int i = 0, meses = MesesDeAtraso(); i <= meses; ++i) {
        const TDateTime mes = IncMonth(StartOfTheMonth(DataVencimento), i);
        // Due in January and paid in April, the terms are 1, February, March, 1. When there are no
        // months between the dates, a single 1 remains.
        const double taxa = i == 0 || i == meses ? 1 : Taxa(mes);
        percentual += comPiso && mes < EncodeDate(2007, 10, 1) ? std::max(taxa, 1.0) : taxa;
    }
    return percentual;
}

double TnCtrDMControleMultaJuro::PercentualJuro()
{
    const bool inss = Grupo("4.02") || TipoCalculo == "INSS";
    const int64_t atraso = Dias(DataVencimento, DataLimite);
    if (Grupo("1") || Grupo("2.01") || Grupo("2.03") || TipoCalculo == "FEDERAL" || (inss && FormaCalcINSS == 1))
        return TaxasAcumuladas();
    // Adding 29 makes the integer division round up to started periods of 30 days: 30 days give 1,
    // 31 give 2.
    if (Grupo("2.02"))
        return double((atraso + 29) / 30);
    if (inss)
        return TaxasEntreAsPontas(true);
    return (Grupo("4.03") || TipoCalculo == "GRCS") && atraso > 0 ? MesesDeAtraso() + 1 : 0;
}

double TnCtrDMControleMultaJuro::ValorJuro(double &percentual)
{
    percentual = 0;
    const int64_t atraso = Dias(DataVencimento, DataLimite);
    // With quotas, payment by the due date is still charged once the month after the first quota
    // has begun.
    if (atraso <= 0 && (ComQuotas() ? DataLimite < MesDepoisDaPrimeiraQuota() : atraso < 0)) // whether or not it has an index
        return 0;
    if (!PrepararJuro())
        return 0;
    percentual = PercentualJuro();
    return Aplicar(percentual);
}

double TnCtrDMControleMultaJuro::ValorJuro()
{
    double percentual;
    return ValorJuro(percentual);
}

double TnCtrDMControleMultaJuro::ValorCorrecao(double &percentual)
{
    if (Grupo("4.03") || TipoCalculo == "GRCS") {
        if (Dias(DataVencimento, DataLimite) <= 0)
            return 0;
        percentual += TaxasEntreAsPontas(false);
    }
    return Aplicar(percentual);
}

double TnCtrDMControleMultaJuro::ValorCorrecao()
{
    double percentual = 0;
    return ValorCorrecao(percentual);
}

double TnCtrDMControleMultaJuro::ValorJuroAnual()
{
    // A period ending in December bears interest from 1 February: paid in April, it owes the rates
    // of February and March plus 1.
    TDateTime mes = IncMonth(StartOfTheMonth(DataApuracao), 2);
    // PrepararJuro runs before the month test, so a missing tax or index can raise even if no
    // interest is due yet.
    if (Dias(DataApuracao, DataLimite) <= 0 || !PrepararJuro() || mes > DataLimite)
        return 0;
    double percentual = 1; // for the month of the payment
    for (; mes < StartOfTheMonth(DataLimite); mes = IncMonth(mes))
        percentual += Taxa(mes);
    return Aplicar(percentual);
}

void TnCtrDMControleMultaJuro::GravarPrevisao(const QString &tabela, const QString &colunaChave, int64_t empresa, int64_t estab,
                                              int64_t chave, TDateTime data, double juro, double multa, double correcao)
{
    // A correction alone isn't stored, and an earlier forecast stays as it was.
    if (juro <= 0 && multa <= 0)
        return;
    QString colunas =
        "DATAPREV = :pDataPrev, PREVVALORJUROS = :pValorJuros, PREVVALORMULTA = :pValorMulta, PREVVALORDEBITO = :pValorDebito";
    // Values follow the order of the placeholders in the statement, so the correction comes next
    // and the key's values last.
    VariantList valores = {data, juro, multa, ValorDebito};
    if (tabela.toUpper() == "DEBITOSINDICAL") {
        colunas += ", PREVVALORCORRECAO = :pValorCorrecao";
        valores.push_back(correcao);
    }
    TFieldsWhere debito;
    debito.Add("CODIGOEMPRESA", OuNulo(empresa));
    debito.Add("CODIGOESTAB", OuNulo(estab));
    debito.Add(colunaChave, chave);
    valores.insert(valores.end(), debito.Valores.begin(), debito.Valores.end());
    ExecutarSQLDireto(QString("update %1 set %2 where %3").arg(tabela, colunas, debito.Condicao), valores);
    AvisarTabelaGravada(tabela.toUpper());
}

}
