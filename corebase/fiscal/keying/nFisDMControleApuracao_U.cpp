/*
 * Finds out whether an establishment has assessed periods in PERIODOAPURADOFIS, marks them as out
 * of date and deletes those of a few taxes. ProcurarApuracao keeps its answers in respostas and
 * lets Carregar fill the gaps from the table, while the interval queries read the table at every
 * call. Some taxes are stored under establishment 1 for the whole company, so the wider queries
 * look there as well. SQL values are passed in the order in which the parameter names first
 * appear, and a repeated name takes one value.
 */
#include "nFisDMControleApuracao_U.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nDireitoUsuario.h"
#include "nFisSConsts.h"
#include "nModuloDeControle.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtilDB.h"

using nDMControleUsuario_U::ControleUsuario;

namespace nFisDMControleApuracao_U {
namespace {

TnModuloDeControle<TnFisDMControleApuracao> controle("TnFisDMControleApuracao", "Controle dos Períodos Apurados no Fiscal");

const QString Tabela = "PERIODOAPURADOFIS";
const QString DoImposto = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and TIPOIMPOSTO = :IMPOSTO";
const QString ComecaEntre = " and DATAINICIAL between :INICIAL and :FINAL";

/// The taxes whose periods are deleted here, with the table and date of the totals that keep one.
constexpr struct {
    int TipoImposto;
    const char *Totais, *Data;
} Apagaveis[] = {{29, nullptr, nullptr},
                 {17, "LCTOBEMCREDITO", "DATAAPURACAO"},
                 {13, "TOTALSUBTRIBUT", "DATAINICIAL"},
                 {77, "TOTALDIFALFCP", "DATAINICIAL"}};

/// A quarter that began before the interval is assessed in it too.
bool TemApuracao(const QString &condicao, int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    // With validation off the answer is false without a query. The brackets around condicao keep
    // an "or" inside it from escaping the company and date tests.
    return ControleUsuario().ValidarPeriodoApurado()
        && PegarTemRegistro(Tabela, "CODIGOEMPRESA = :EMPRESA and (" + condicao + ") and DATAFINAL >= :DE and DATAINICIAL <= :ATE",
                            {empresa, estab, de, ate});
}

}

TnFisDMControleApuracao &ControleApuracao() { return controle.Modulo(); }
void RegistrarControleApuracao() { controle.Registrar(); }

bool EhImpostoDaEmpresa(int64_t tipoImposto)
{
    // Whole codes are compared, so 1 does not match 13. The split relies on a comma and one space
    // between the codes.
    static const QStringList codigos = QString(ImpostosDaEmpresa).split(", ");
    return codigos.contains(QString::number(tipoImposto));
}

bool TnFisDMControleApuracao::ProcurarApuracao(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime data, bool periodo)
{
    // With validation off and this right at "8", the period does not hold the caller back: it is
    // marked as out of date and the answer is false.
    if (!ControleUsuario().ValidarPeriodoApurado() && DireitoUsuario().PegarDireito("DireitoApuracaoFiscal") == "8") {
        UpDateValorCampo(Tabela, "ATUALIZADO", "0",
                         DoImposto + " and ATUALIZADO = '1' and "
                             + (periodo ? ":DATA between DATAINICIAL and DATAFINAL" : "DATAFINAL > :DATA"),
                         {empresa, estab, tipoImposto, data});
        return false;
    }
    const TnImposto imposto{empresa, estab, tipoImposto};
    const auto &dadas = respostas[imposto];
    // The key includes periodo because one date has two questions: does a period cover it, or does
    // one begin after it? A stored false is an answer too and saves the query.
    const auto dada = dadas.find({data, periodo});
    return dada != dadas.end() ? dada->second : Carregar(imposto, data, periodo);
}

bool TnFisDMControleApuracao::Carregar(const TnImposto &imposto, TDateTime data, bool periodo)
{
    const bool tem =
        PegarTemRegistro(Tabela, DoImposto + (periodo ? " and :DATA between DATAINICIAL and DATAFINAL" : " and DATAINICIAL > :DATA"),
                         {imposto[0], imposto[1], imposto[2], data});
    return respostas[imposto][{data, periodo}] = tem;
}

bool TnFisDMControleApuracao::ProcurarApuracaoPeriodoLivre(int64_t empresa, int64_t estab, int64_t, TDateTime dataInicial,
                                                           TDateTime dataFinal, QString &periodo) const
{
    // Looks for a period that overlaps the interval without being equal to it. With 01/03 to 31/03
    // stored, asking for 15/03 to 15/04 finds it, but asking for 01/03 to 31/03 does not.
    const Variant datas = PegarValorCampo(
        Tabela, "DATAINICIAL, DATAFINAL",
        DoImposto + " and DATAFINAL >= :INICIAL and DATAINICIAL <= :FINAL and (DATAINICIAL <> :INICIAL or DATAFINAL <> :FINAL)",
        {empresa, estab, 1, dataInicial, dataFinal});
    const auto texto = [&](size_t i) { return FormatDateTime("dd/mm/yyyy", datas[i].AsDateTime()); };
    periodo = datas[0].IsNull() ? QString() : texto(0) + " à " + texto(1);
    return !datas[0].IsNull();
}

bool TnFisDMControleApuracao::TemAlgumaApuracao(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal) const
{
    return TemApuracao(
        QString("(TIPOIMPOSTO in (%1) and CODIGOESTAB = 1) or (TIPOIMPOSTO not in (%1) and CODIGOESTAB = :ESTAB)").arg(ImpostosDaEmpresa),
        empresa, estab, dataInicial, dataFinal);
}

void TnFisDMControleApuracao::MarcarDesatualizadas(int64_t empresa, int64_t estab, TDateTime data)
{
    // A null ATUALIZADO counts as current and is marked too. For 15/02, a period ending on 28/02
    // is marked and one that ended on 31/01 is left alone.
    UpDateValorCampo(Tabela, "ATUALIZADO", "0",
                     QString("CODIGOEMPRESA = :EMPRESA and (CODIGOESTAB = :ESTAB or (CODIGOESTAB = 1 and TIPOIMPOSTO in (%1))) "
                             "and DATAFINAL >= :DATA and coalesce(ATUALIZADO, '1') <> '0'")
                         .arg(ImpostosDaEmpresa),
                     {empresa, estab, data});
}

bool TnFisDMControleApuracao::TemAlgumaApuracaoTodas(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal) const
{
    // Unlike in TemAlgumaApuracao, a tax of this list also counts when it is stored under the
    // establishment itself.
    const VariantList federais(nFisSConsts::LstImpFederais.begin(), nFisSConsts::LstImpFederais.end());
    return TemApuracao(QString("(TIPOIMPOSTO in (%1) and CODIGOESTAB = 1) or CODIGOESTAB = :ESTAB").arg(ValorParaSQL(federais)), empresa,
                       estab, dataInicial, dataFinal);
}

bool TnFisDMControleApuracao::TemApuracaoIntervalo(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime dataInicial,
                                                   TDateTime dataFinal) const
{
    // Only the first day of the period counts, whatever the validation setting: a quarter from
    // 01/01 to 31/03 is not found when February is asked for.
    return PegarTemRegistro(Tabela, DoImposto + ComecaEntre, {empresa, estab, tipoImposto, dataInicial, dataFinal});
}

int64_t TnFisDMControleApuracao::LimparApuracaoBD(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime dataInicial,
                                                  TDateTime dataFinal, int periodicidade)
{
    LimparTipoImposto(empresa, estab, tipoImposto);
    const auto imposto = std::ranges::find_if(Apagaveis, [&](const auto &a) { return a.TipoImposto == tipoImposto; });
    if (imposto == std::end(Apagaveis))
        return 0;
    QString condicao = DoImposto + ComecaEntre;
    // A tax without a totals table skips this test, and its periods are deleted unconditionally.
    if (imposto->Totais)
        condicao += QString(" and not exists (select 1 from %1 T where T.CODIGOEMPRESA = :EMPRESA and T.CODIGOESTAB = :ESTAB "
                            "and T.%2 between :INICIAL and :FINAL)")
                        .arg(imposto->Totais, imposto->Data);
    int64_t apagados = 0;
    TnTransacao transacao;
    // Each part is tested against its own totals. If January to March splits into months, a total
    // dated 10/02 keeps the periods that begin in February, while those of January and March go.
    for (const TnPeriodo &parte : GerarDataPeriodo(dataInicial, dataFinal, periodicidade))
        apagados += LimpaRegistro(Tabela, condicao, {empresa, estab, tipoImposto, parte.DataInicial, parte.DataFinal});
    transacao.Commit();
    return apagados;
}

}
