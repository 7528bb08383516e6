/*
 * Collects payroll routines for formatting texts, searching a dataset, writing event references
 * and reading values in force at a date. GetReferEvent settles an event's unit, then sends hours
 * through EmHoras and, twelfths aside, the rest through Numero. The dated lookups go through
 * Vigente, by way of DaOpcao for a company's options and DaTabelaGPS for its percentages. The last
 * dependant deduction is the one looked-up value that stays in memory between calls.
 */
#include "nFpaSFuncoes_U.h"
#include "DadosEventos.h"
#include "nDateUtil.h"
#include "nReferenciaEvento.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"
#include "nUtilitarios.h"

using namespace DadosEventos;
using nUtilFpa::TnReferenciaEvento;

namespace nFpaSFuncoes_U {

// ---- texts

static bool Ligado(const QString &marca) { return marca == "1" || marca.compare("True", Qt::CaseInsensitive) == 0; }

static QString Horas(int64_t minutos, const QString &mascara, double depois)
{
    // The sign is written apart because the whole hours lose it: -30 minutes give 0 hours, yet
    // must read "-0:30".
    return (minutos < 0 ? "-" : "") + FormatFloat(mascara, double(std::abs(minutos) / 60)) + u':' + FormatFloat("00", depois);
}

QString Replace(const QString &texto, const QString &antigo, const QString &novo)
{
    // An empty search text returns the input as it is, since QString::replace would otherwise
    // insert the new text between all the characters.
    return antigo.isEmpty() ? texto : QString(texto).replace(antigo, novo, Qt::CaseInsensitive);
}

QString FormatTime(int64_t minutos, const QString &centesimal, const QString &mascaraHoras)
{
    const double resto = double(std::abs(minutos) % 60);
    // 50 minutes become 83.33 hundredths and the mask "00" then rounds them to 83.
    return Horas(minutos, mascaraHoras, Ligado(centesimal) ? resto / 60 * 100 : resto);
}

// Both sides are wrapped in ";" so that only whole items match: "1" is not found in "11;21".
bool BitLigado(const QString &lista, const QString &item) { return !lista.isEmpty() && (u';' + lista + u';').contains(u';' + item + u';'); }
bool BitLigado(const QString &lista, int64_t numero) { return BitLigado(lista, QString::number(numero)); }

QString nFormatStr(const QString &mascara, const Variant &valor)
{
    return valor.IsNumeric() ? FormatFloat(mascara, valor.AsFloat()) : FormatarConteudoMascara(valor.AsString(), mascara);
}

QString RemoverBarraContraBarraString(const QString &texto) { return QString(texto).replace(u'/', u' ').replace(u'\\', u' '); }

// Works by halving the rows, so they must be in ascending order of the index fields. With keys 10,
// 20, 20, 30 and a search for 20, gkaME stops at record 1, gkaMEIG at 3, gkaMAIG at 2 and gkaMA at
// 4.
bool EncontrarRegistro(TnClientDataSet &linhas, TgkaTipo tipo, const VariantList &chave)
{
    if (tipo == gkaIG)
        return linhas.FindKey(chave);
    // Anything after a blank in an index field's name, such as a direction, is cut off before the
    // column is read.
    const QStringList campos = SepararNomes(linhas.IndexFieldNames());
    const auto ordem = [&](int posicao) {
        int resultado = 0;
        linhas.NaPosicao(posicao, [&] {
            // The first column that differs decides, and a key with fewer values than the index
            // has fields compares the leading ones alone.
            for (size_t i = 0; i < chave.size() && resultado == 0; ++i)
                resultado = CompareVariant(linhas[campos.value(qsizetype(i)).section(u' ', 0, 0)].AsVariant(), chave[i]);
        });
        return resultado;
    };
    // The rows are parted before those with the key, or behind them.
    const int limite = tipo == gkaME || tipo == gkaMAIG ? 0 : 1;
    // When the loop ends, antes is the number of rows in front of the parting, between 0 and the
    // record count.
    int antes = 0;
    for (int fim = linhas.RecordCount(); antes < fim;)
        if (const int meio = (antes + fim) / 2; ordem(meio) < limite)
            antes = meio + 1;
        else
            fim = meio;
    // Record numbers start at 1, so antes itself is the last row before the parting and antes + 1
    // the first one behind it.
    const int numero = tipo < gkaIG ? antes : antes + 1;
    if (numero < 1 || numero > linhas.RecordCount())
        return false;
    linhas.SetRecNo(numero);
    return true;
}

// ---- events

bool EventoReferenciaAvos(int64_t procedimento, const QString &estrutura)
{
    static const QStringList grupos{"04.01.01", "04.02.01", "04.08.01", "05.12.01", "05.13.01", "05.22.01"};
    static const QStringList estruturas{"04.01.07.01", "04.02.07.01", "04.06.01.01", "04.06.01.02", "05.12.07.01", "05.13.07.01",
                                        "05.16.01.01", "05.16.01.02", "05.18.01.01", "05.18.07.01", "05.07.02.01"};
    return procedimento == 40 || grupos.contains(estrutura.left(8)) || estruturas.contains(estrutura);
}

int ContribuicaoSindicalDe(const QString &estrutura)
{
    static const std::map<QString, int> contribuicoes{
        {"97.01.01", 1}, {"97.01.06", 1}, {"06.04.02.02", 1}, // the union's contribution
        {"97.01.03", 2}, {"97.01.08", 2}, {"06.04.02.04", 2}, // assistance fee
        {"97.01.02", 3}, {"97.01.07", 3}, {"06.04.02.03", 3}, // the confederation's
        {"97.01.04", 4}, {"97.01.09", 4}, {"06.04.02.05", 4}, // monthly dues
    };
    // The whole structure has to match; a longer one that merely begins with a listed code gets 0.
    const auto achada = contribuicoes.find(estrutura);
    return achada == contribuicoes.end() ? 0 : achada->second;
}

namespace {

QString Numero(const TnReferenciaEvento &evento) { return FormatFloat(evento.Mascara ? "#,##0.00" : "0.00", evento.Referencia); }

QString EmHoras(const TnReferenciaEvento &evento)
{
    const int64_t minutos = Round(evento.Referencia);
    const QString mascara = evento.Mascara ? "#,##0" : "0";
    if (!Ligado(evento.Horas))
        return Numero(evento);
    // Integer division drops the fraction here, whereas FormatTime rounds it: 40 minutes are 66.67
    // hundredths, written as 66 on this path and as 67 on the other.
    if (Ligado(evento.HoraCent) && !evento.ArrendCentHora)
        return Horas(minutos, mascara, double(std::abs(minutos) % 60 * 100 / 60));
    return FormatTime(minutos, evento.HoraCent, mascara);
}

/// Some types of contract count the 13th salary or vacations by days, not by twelfths.
bool AvosEmDias(const TnReferenciaEvento &evento)
{
    // The structure tells vacations from the 13th salary, as each has its own setting for counting
    // by days. Whatever is not listed here follows the setting of the 13th.
    const bool deFerias = evento.Estrutura.startsWith("03.") || InStrArray(evento.Estrutura.left(5), {"05.10", "05.11", "05.19", "05.20"});
    return Ligado(deFerias ? evento.ProporcCalculoFeriasDia : evento.ProporcCalculo13Dia);
}

int64_t Unidade(const TnReferenciaEvento &evento)
{
    constexpr int QuebraDeCaixa = 11;
    constexpr TTipoReferEvento DaQuebra[] = {trePercentual, treDia, treHora};
    // A TipoQuebraCaixa of 1, 2 or 3 picks percentage, day or hour from the array; with another
    // value the event's own unit applies.
    if (evento.CodigoProced == QuebraDeCaixa && evento.TipoQuebraCaixa >= 1 && evento.TipoQuebraCaixa <= 3)
        return DaQuebra[evento.TipoQuebraCaixa - 1];
    // Only the union knows that of its contributions.
    return ContribuicaoSindicalDe(evento.Estrutura) ? treValor : VarToIntDef(evento.ReferEvento.trimmed());
}

}

QString GetReferEvent(const TnReferenciaEvento &evento)
{
    const bool avos = EventoReferenciaAvos(evento.CodigoProced, evento.Estrutura);
    // Twelfths are rounded to a whole number and skip the masks: a reference of 7 gives "7/12", or
    // "7" without the complement.
    if (avos && !AvosEmDias(evento))
        return QString::number(Round(evento.Referencia)) + (evento.Complemento ? "/12" : "");
    const auto com = [&](const char *unidade) { return evento.Complemento ? unidade : ""; };
    // An event of twelfths that is counted by days is forced to treDia, whatever unit it has
    // itself.
    switch (avos ? treDia : Unidade(evento)) {
    case treHora: return EmHoras(evento) + com(" hs");
    case trePercentual: return Numero(evento) + com(" %");
    case treDia: return Numero(evento) + com(evento.Referencia == 1 ? " Dia" : " Dias");
    case treUnidade: return Numero(evento) + com(" Un");
    default: return Numero(evento);
    }
}

QString GetBaseEvent(const TnReferenciaEvento &evento) { return Numero(evento); }

void AtualizarINCIDESOCIALIRRF()
{
    // The two conditions are joined by "or", so an event of a listed structure is set to 9 even if
    // it already has another incidence. Comparing 8 characters takes in the more detailed
    // structures below each one.
    UpDateValorCampo("EVENTO", "INCIDESOCIALIRRF", 9,
                     "INCIDESOCIALIRRF = 0 or SUBSTR(CODIGOESTRUT, 1, 8) in ('03.01.01', '03.01.02', '03.01.07', '03.01.08', '03.01.09', "
                     "'03.01.11', '03.01.13', '03.01.50', '03.01.51', '03.02.50', '98.02.03', '98.03.02', '97.02.02', '97.09.04', "
                     "'97.09.05', '97.09.06')");
}

// ---- a company at a date

namespace {

/// A column of the latest row up to a date. The values are those of the condition, then the date.
Variant Vigente(const QString &tabela, const QString &coluna, const QString &condicao, const QString &colunaData,
                const VariantList &valores)
{
    // Sorting by date downwards and taking one row gives the latest that has begun, and a row
    // dated exactly on DATA is included.
    const auto linhas = ExecutarSQL(
        QString("select %1 from %2 where %3 and %4 <= :DATA order by %4 desc {LIMIT(1)}").arg(coluna, tabela, condicao, colunaData),
        valores);
    return linhas->Fields(0).AsVariant();
}

Variant DaOpcao(const char *coluna, int64_t empresa, TDateTime data)
{
    return Vigente("CFGEMPRESAFPAOPCAO", coluna, "CODIGOEMPRESA = :EMPRESA", "DATAOPCAO", {empresa, data.Data()});
}

double DaTabelaGPS(const char *coluna, int64_t empresa, int64_t estab, TDateTime data, int64_t outEmp, const QString &classifOrgan)
{
    const auto de = [&](const char *dono, const QString &condicao, const VariantList &valores) {
        return PegarValorCampo(dono, "CODIGOTABGPS", "CODIGOEMPRESA = ? and " + condicao, valores).AsInteger();
    };
    // A code of 0 means that this owner has no table of its own and passes the search on to the
    // next. The date plays no part in choosing the table, only in choosing its row in GPS.
    int64_t tabela = outEmp ? de("OUTRAEMPEMP", "CODIGOOUTEMP = ?", {empresa, outEmp}) : 0;
    if (!tabela)
        tabela = de("ORGANOGRAMA", "CODIGOESTAB = ? and CLASSIFORGAN = ?", {empresa, estab, classifOrgan});
    if (!tabela)
        tabela = de("CFGESTABFPA", "CODIGOESTAB = ?", {empresa, estab});
    return Vigente("GPS", coluna, "CODIGOEMPRESA = :EMPRESA and CODIGOTABGPS = :TABELA", "DATAINICIAL", {empresa, tabela, data.Data()})
        .AsFloat();
}

// Data is optional so that the first request, whatever its date, differs from it and reads the
// table.
struct TnUltimaDeducao {
    std::optional<TDateTime> Data;
    double Valor = 0;
};

}

// The unnamed parameters have no effect on the result.
QString NomeEmpresa(int64_t empresa, int, int, TDateTime, bool comCodigo)
{
    const QString nome = PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsString();
    return comCodigo ? nFormatStr("0000", empresa) + u'-' + nome : nome;
}

int PegarPorteEmp(int64_t empresa, TDateTime data) { return int(VarToIntDef(DaOpcao("PORTEEMP", empresa, data))); }
TDateTime PegarDataOpcaoEmpresa(int64_t empresa, TDateTime data) { return DaOpcao("DATAOPCAO", empresa, data).AsDateTime(); }
bool PegarPerdeDesoneracao(int64_t empresa, TDateTime data) { return DaOpcao("PERDEDESONERACAO", empresa, data).AsBoolean(); }
bool DesenquadrouSimples(int64_t empresa, TDateTime data) { return DaOpcao("DESENQUADROUSIMPLES", empresa, data).AsBoolean(); }
int PegarAtividadeComitanteEmpresa(int64_t empresa, TDateTime data) { return DaOpcao("ATIVIDADECONCOMITANTE", empresa, data).AsBoolean(); }

// Neither the size of the company nor the last flag changes the percentage.
double PegarPercParteEmpresa(int64_t empresa, int64_t estab, TDateTime data, int64_t outEmp, int, const QString &classifOrgan, bool)
{
    return DaTabelaGPS("PERCPARTEEMP", empresa, estab, data, outEmp, classifOrgan);
}

double PegarPercGPSDirAuton(int64_t empresa, int64_t estab, TDateTime data, int64_t outEmp, int, const QString &classifOrgan, bool)
{
    return DaTabelaGPS("PERCDIRAUTON", empresa, estab, data, outEmp, classifOrgan);
}

// ---- others

int64_t PegarUltimoRateioCompet(int64_t empresa, int64_t contrato, TDateTime compet)
{
    // Comparing with the end of the month lets an apportionment that begins on the 20th count for
    // that month too.
    return Vigente("FUNCRATEIO", "CODIGOOUTEMP", "CODIGOEMPRESA = :EMPRESA and CODIGOFUNCCONTR = :CONTRATO", "DATAINICIAL",
                   {empresa, contrato, EndOfTheMonth(compet).Data()})
        .AsInteger();
}

double GetDeducaoPorDependenteIRRF(TDateTime data)
{
    TnUltimaDeducao &ultima = TnSingleton<TnUltimaDeducao>::GetInstance();
    // The exact date is compared, not the month, so another day of the same month reads again.
    // While the same date is asked for, a change in the table is not noticed.
    if (ultima.Data != data)
        ultima = {data, Vigente("TABELAIRRF", "DEDUCAODEPENDENTE", "1 = 1", "DATAINICIAL", {EndOfTheMonth(data).Data()}).AsFloat()};
    return ultima.Valor;
}

// The first four digits give the occupation's family, so "782310" is tested as 7823.
bool CboObrigadoAoExameToxicologicoMotorista(const QString &cbo) { return InIntArray(VarToIntDef(cbo.left(4)), {7823, 7824, 7825}); }

}
