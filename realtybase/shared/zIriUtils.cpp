/*
 * Checks and formats telephone numbers, writes group and audit data, and reckons days and
 * interest. Telephone texts are first stripped to letters and digits, so a number that already has
 * its mask can be passed in again. Business days leave out Saturdays, Sundays and the dates in
 * FERIADO, and the office's DIASOPCAO chooses between them and calendar days. CalculaFimIntervalo
 * and CalculaDiasPeriodo read that choice anew on each call, so their results match only while it
 * stays the same.
 */
#include "zIriUtils.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace zIriTipos;

namespace zIriUtils {

bool ValidaTelefone(const QString &texto)
{
    const QString numero = LimparStrToAlphaNumeric(texto);
    // Thirteen characters hold country, area and nine digits; a fourteenth passes only after
    // "550".
    return numero.isEmpty() || (numero.size() >= 8 && numero.size() <= (numero.startsWith("550") ? 14 : 13)); // with the 0 of its area
}

bool ValidaDDD(const QString &texto)
{
    const qsizetype tamanho = LimparStrToAlphaNumeric(texto).size();
    return tamanho == 0 || (tamanho >= 2 && tamanho <= 4);
}

QString SetMascaraTelefone(TTipoTelefone tipo, const QString &texto)
{
    QString numero = LimparStrToAlphaNumeric(texto);
    qsizetype tamanho = numero.size();
    if (tamanho == 0 || numero == "0")
        return {};
    if (tipo == ttDDD ? !ValidaDDD(numero) : !ValidaTelefone(numero))
        throw Exception("Número inválido, favor re-digitar.");
    // The area is the last two digits: 047 gives "(47)" and 5547 gives "55 (47)".
    if (tipo == ttDDD)
        return (tamanho == 4 ? numero.left(2) + " (" : "(") + numero.right(2) + u')';
    // Must come before the 0 is removed below: 08001234567 has 11 digits and would lose its first
    // one.
    for (const char *gratuito : {"080", "030", "040"})
        if (numero.startsWith(QString(gratuito)))
            return numero.left(4) + u'.' + numero.mid(4, 3) + u'.' + numero.mid(7, 4);
    for (const qsizetype area : {0, 2}) // a 0 before the area code, as one dials it
        if (tamanho > area + 10 && numero[area] == u'0' && (area == 0 || numero.startsWith("55")))
            numero.remove(area, 1), --tamanho;
    // Country, area and number, of which the last part always has four digits.
    const QString pais = tamanho > 11 ? numero.left(2) + u' ' : QString();
    const QString area = tamanho > 9 ? u'(' + numero.mid(tamanho > 11 ? 2 : 0, 2) + ") " : QString();
    // 5547999994444 has 13 digits, so its number starts at 4 and 13 - 4 - 4 = 5 digits stand
    // before the point: "55 (47) 99999.4444".
    const qsizetype inicio = tamanho > 11 ? 4 : tamanho > 9 ? 2 : 0;
    return pais + area + numero.mid(inicio, tamanho - inicio - 4) + u'.' + numero.right(4);
}

void DesabilitaActionCadastrosUnico(TnDMClientDataSet &cadastro)
{
    cadastro.ConfigurarActionForm({nActFInserir, nActFExcluir, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo, nActFConsultar},
                                  false);
}

void SetGrupoPessoa(int64_t codigoPessoa, TTipoGrupoPessoa grupo)
{
    if (codigoPessoa == 0)
        return;
    // The update reports how many rows it met, and only 0 leads to the insert, so calling this
    // again adds no second row.
    const QString chave = "CODIGOPESSOAFIN = :PESSOA and TIPOGRUPOPESSOA = :GRUPO";
    if (UpDateValorCampo("PESSOAGRUPO", "LCTOSYS", "1", chave, {codigoPessoa, grupo}) == 0)
        InsertRegistro("PESSOAGRUPO", "CODIGOPESSOAFIN, TIPOGRUPOPESSOA, LCTOSYS", {codigoPessoa, grupo, "1"});
}

void GravarLog(TnClientDataSet &dados)
{
    if (!dados.Editando())
        return;
    dados["DATAHORAALTER"] = Now();
    dados["CODIGOUSUARIO"] = nDMConexao.CodigoUsuario;
}

namespace {

/// 2 on a Saturday, 1 on a Sunday, else 0.
int DiasAteSegunda(TDateTime dia) { return DayOfWeek(dia) == 7 ? 2 : DayOfWeek(dia) == 1; }

/// Both ends included.
int DiasDeFimDeSemana(TDateTime de, TDateTime ate)
{
    int dias = 0;
    for (TDateTime dia = de; dia <= ate; dia += 1)
        dias += DiasAteSegunda(dia) > 0;
    return dias;
}

}

int PegarQtdFeriadosNaoEhFindi(TDateTime de, TDateTime ate)
{
    // A date that is listed twice in FERIADO counts once.
    TnSQLPreparado feriados = nDMConexao.Preparar("select distinct DATAFERIADO from FERIADO where DATAFERIADO between :DE and :ATE");
    int dias = 0;
    for (feriados.Params({de.Data(), ate.Data()}).Abrir(); feriados.Buscar();)
        dias += DiasAteSegunda(feriados.Valor().AsDateTime()) == 0;
    return dias;
}

TDateTime CalculaDiaUtil(int numero, TDateTime desde)
{
    // So many weekdays on, then one more for each holiday that was among them.
    TDateTime dia = numero > 0 ? desde - 1 : desde;
    // Each pass looks for holidays only in the days it has just added, so none counts twice. For 2
    // from a Friday, the first pass ends on Monday; if that is a holiday, a second pass with 1
    // ends on Tuesday.
    while (numero > 0) {
        const TDateTime primeiro = dia + 1;
        for (; numero > 0; --numero)
            dia += 1 + DiasAteSegunda(dia + 1);
        numero = PegarQtdFeriadosNaoEhFindi(primeiro, dia);
    }
    return dia;
}

int64_t PegarDiasOpcaoEmpresa(int64_t codigoEscrit)
{
    return VarToIntDef(PegarValorCampo("EMPRESACONFIGURACAO", "DIASOPCAO", "CODIGOESCRIT = :ESCRIT", {codigoEscrit}), 1);
}

int DiasDeAtraso(TDateTime vencimento, TDateTime pagamento) { return std::max(0, int(pagamento.Data() - vencimento.Data())); }

double JurosPorDia(double taxaMensal, double valor, int dias) { return taxaMensal * valor / 100 / 30 * dias; }

TDateTime CalculaFimIntervalo(TDateTime inicio, int64_t dias, int64_t codigoEscrit)
{
    // Checked before the number of days is narrowed to int; a negative period is measured by its
    // length.
    if (std::abs(dias) > EncodeDate(9999, 12, 31) - inicio)
        throw Exception("O período é longo demais.");
    return PegarDiasOpcaoEmpresa(codigoEscrit) != 0 ? inicio + int(dias) : CalculaDiaUtil(int(dias), inicio);
}

int64_t CalculaDiasPeriodo(TDateTime inicio, TDateTime fim, int64_t codigoEscrit)
{
    const int corridos = DaysBetween(inicio, fim);
    if (PegarDiasOpcaoEmpresa(codigoEscrit) != 0)
        return corridos;
    // Friday to Monday is 3 days apart: 3 + 1 - 2 = 2 without holidays, and CalculaDiaUtil(2,
    // Friday) gives that Monday again.
    return corridos + 1 - DiasDeFimDeSemana(inicio, fim) - PegarQtdFeriadosNaoEhFindi(inicio, fim);
}

}
