/*
 * Gathers helpers for real estate development: checks of the financial setup, SQL text that
 * apportions areas and budget costs, budget lookups, and the opening of cost reports. The GetSql
 * functions only return update statements; each "Popula" statement computes rounded or raw shares
 * and its "Arredondar" partner, run afterwards, puts the remaining difference on one row. The
 * report functions load a parameter module through Relatorio, add what the report needs and show
 * it with Exibir. The last two functions adjust the checklist of stock movement types in such a
 * module.
 */
#include "nIncSFuncoes_U.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nIncTipos.h"
#include "nListaMarcavel.h"
#include "nNomesValores.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QGuiApplication>
#include <QWindow>

using namespace nIncTipos;

namespace nIncSFuncoes_U {

namespace {

const QString DaObra = "CODIGOESCRIT = :ESCRIT and CODIGOOBRA = :OBRA";
// Correlated with an outer row aliased I, so it only works inside a statement that updates
// OBRAORCAMENTOINSUMO I.
const QString DoMesmoOrcamento =
    "from OBRAORCAMENTOINSUMO T where T.CODIGOESCRIT = I.CODIGOESCRIT and T.CODIGOOBRA = I.CODIGOOBRA and T.DATAORCAMENTO = I.DATAORCAMENTO";

// The values are written into the text because the callers return plain SQL, with no parameter
// list beside it.
QString DoEmpreendimento(int64_t escritorio, int64_t empreendimento)
{
    return ValorParaSQL("CODIGOESCRIT", "=", escritorio) + " and " + ValorParaSQL("CODIGOEMPREEND", "=", empreendimento);
}

// A code of zero or less, or an empty date, drops its condition and widens the range: office 3
// without work or date covers all budgets of office 3. With nothing given the result is empty, so
// callers add "where" or "and" through TemDados.
QString DoOrcamento(int64_t escritorio, int64_t obra, TDateTime data)
{
    QStringList condicoes;
    if (escritorio > 0)
        condicoes << ValorParaSQL("I.CODIGOESCRIT", "=", escritorio);
    if (obra > 0)
        condicoes << ValorParaSQL("I.CODIGOOBRA", "=", obra);
    if (data)
        condicoes << ValorParaSQL("I.DATAORCAMENTO", "=", data.Data());
    return condicoes.join(" and ");
}

// Returns the module before it is shown, so that a caller can still set parameters of its own.
TnDMPtr<TnDMPowerParam> Relatorio(const char *classe, int64_t escritorio, int64_t obra, TDateTime data)
{
    auto processo = ExigirDMNovo<TnDMPowerParam>(classe);
    processo->Param("pCodigoEscrit") = escritorio;
    processo->Param("pCodigoObra") = obra;
    processo->Param("pDataOrcamento") = data;
    return processo;
}

void Exibir(TnDMPowerParam &processo)
{
    QSize principal;
    // Window lists belong to a GUI application; a process running on a plain QCoreApplication
    // skips the search.
    if (qobject_cast<QGuiApplication *>(QCoreApplication::instance()))
        for (const QWindow *janela : QGuiApplication::topLevelWindows())
            if (janela->isVisible())
                principal = principal.expandedTo(janela->size());
    // Width and height are maximised separately: visible windows of 1000x900 and 1200x700 give
    // 1200x900, and the form gets 1000x650.
    processo.CriarForm().Tamanho = principal - QSize(200, 250);
    ShowModal(processo);
}

// Null both when the parameter does not exist and when it is not shown as a checklist; the two
// callers then do nothing.
TField *ListaDeTipos(TnpqPowerParam &params)
{
    TField *campo = params.Dados().FindField("pTIPOMVTOESTOQUECL");
    return campo && campo->Definicao.TipoControle == ntcCheckListBox ? campo : nullptr;
}

}

// Returns normally only when both configurations exist for the current office. The development one
// is checked first, so its message appears when both are missing.
void ValidarIncPodeIntegrarFinanceiro()
{
    const VariantList escritorio{VarToIntDef(ExternalVar("pCODIGOESCRIT"))};
    if (!PegarTemRegistro("FPRCFGINCORPORACAO", "CODIGOESCRIT = :ESCRIT", escritorio))
        throw Exception(
            "É necessário fazer a configuração do financeiro no módulo de Incorporação.\r\nAcesse: Configurações \\ Financeiro das Obras");
    if (!PegarTemRegistro("FPRCFGFINANCEIRO", "CODIGOESCRIT = :ESCRIT", escritorio))
        throw Exception("É necessário fazer as configurações gerais do financeiro.\r\n"
                        "Acesse o módulo do financeiro para realizar as configurações em: Configurações \\ Contas a Receber e a Pagar");
}

QString ColunaDaAreaDeRateio(int64_t codigoEscrit, int64_t codigoEmpreend)
{
    // The first count is of units with a useful area, the second of units that have only a total
    // area. The join keeps rows only if the development apportions by useful area; otherwise both
    // counts are 0. The value for :UTIL comes first because the join precedes the where.
    const Variant areas = PegarValorCampo("EMPREENDIMENTOESTRUTURA S join EMPREENDIMENTO E on E.CODIGOESCRIT = S.CODIGOESCRIT "
                                          "and E.CODIGOEMPREEND = S.CODIGOEMPREEND and E.FORMARATEIO = :UTIL",
                                          "count(iif(S.TOTALMQUADRADOUTIL > 0, 1, null)), "
                                          "count(iif(S.TOTALMQUADRADO > 0 and coalesce(S.TOTALMQUADRADOUTIL, 0) = 0, 1, null))",
                                          "S.CODIGOESCRIT = :ESCRIT and S.CODIGOEMPREEND = :EMPREEND and S.TIPOESTRUTURA = 2",
                                          {frMQuadradoUtil, codigoEscrit, codigoEmpreend});
    // One unit without useful area is enough to fall back: counts of 9 and 1 give TOTALMQUADRADO,
    // so all units are measured by the same column.
    return areas[0].AsInteger() > 0 && areas[1].AsInteger() == 0 ? "TOTALMQUADRADOUTIL" : "TOTALMQUADRADO";
}

QString GetSqlPopulaCoeficienteMQuadrado(int64_t codigoEscrit, int64_t codigoEmpreend, const QString &classificacao)
{
    const QString unidades =
        DoEmpreendimento(codigoEscrit, codigoEmpreend) + " and TIPOESTRUTURA = 2 and " + FiltroDoGrupo("CLASSIFESTRUTURA", classificacao);
    return QString("update EMPREENDIMENTOESTRUTURA set COEFICIENTEMQUADRADO = coalesce(round(%2 / "
                   "(select nullif(sum(%2), 0) from EMPREENDIMENTOESTRUTURA where %1), 4), 0) where %1")
        .arg(unidades, ColunaDaAreaDeRateio(codigoEscrit, codigoEmpreend));
}

// Run after the coefficients are filled. Three shares of 0.3333 sum to 0.9999, so the unit with
// the highest CODIGOESTRUTURA becomes 0.3333 + 1 - 0.9999 = 0.3334. A sum of 0 means nothing was
// apportioned and is left alone, as is an exact 1.
QString GetSqlArredondarCoeficienteMQuadrado(int64_t codigoEscrit, int64_t codigoEmpreend)
{
    return QString("update EMPREENDIMENTOESTRUTURA set COEFICIENTEMQUADRADO = COEFICIENTEMQUADRADO + 1 "
                   "- (select coalesce(sum(round(COEFICIENTEMQUADRADO, 4)), 0) from EMPREENDIMENTOESTRUTURA where %1) where %1 "
                   "and CODIGOESTRUTURA = (select max(CODIGOESTRUTURA) from EMPREENDIMENTOESTRUTURA where %1 and TIPOESTRUTURA = 2) "
                   "and (select sum(COEFICIENTEMQUADRADO) from EMPREENDIMENTOESTRUTURA where %1) not in (0, 1)")
        .arg(DoEmpreendimento(codigoEscrit, codigoEmpreend));
}

// An input of 50 in a budget of 200 gets 25. The total is taken per office, work and date of the
// row, so one statement can cover several budgets. The cast makes the division run in floating
// point, and a budget totalling zero gives 0.
QString GetSqlPopulaPercentualOrcadoInsumo(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento)
{
    return "update OBRAORCAMENTOINSUMO I set PERCENTINSUMO = coalesce(cast(VALORTOTAL as double precision) * 100 / (select nullif(sum(T.VALORTOTAL), 0) "
        + DoMesmoOrcamento + "), 0)" + TemDados(" where ", DoOrcamento(codigoEscrit, codigoObra, dataOrcamento));
}

// The row with SEQ 1 takes the difference of its own budget: if the percentages sum to 99.99 and
// it holds 33.33, it becomes 33.34. Sums of 0 and 100 are left as they are.
QString GetSqlArredondarPercentualOrcadoInsumo(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento)
{
    return QString("update OBRAORCAMENTOINSUMO I set PERCENTINSUMO = PERCENTINSUMO + 100 - %1 where SEQ = 1 and %1 not in (0, 100)")
               .arg("(select sum(T.PERCENTINSUMO) " + DoMesmoOrcamento + u')')
        + TemDados(" and ", DoOrcamento(codigoEscrit, codigoObra, dataOrcamento));
}

TDateTime DataUltimoOrcamento(int64_t codigoEscrit, int64_t codigoObra)
{
    return PegarValorCampo("OBRAORCAMENTO", "max(DATAORCAMENTO)", DaObra, {codigoEscrit, codigoObra}).AsDateTime();
}

// With budgets of 100000 in January and 120000 in March, the March date gives 20000. January gives
// 100000, since without an earlier budget the whole value counts as the difference.
double PegarDiferencaOrcamentoAnterior(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento)
{
    if (codigoEscrit == 0)
        return 0;
    const auto orcamentos = ExecutarSQL("select DATAORCAMENTO, VALORTOTALORCADO from OBRAORCAMENTO where " + DaObra
                                            + " and DATAORCAMENTO <= :DATA order by 1 desc {LIMIT(2)}",
                                        {codigoEscrit, codigoObra, dataOrcamento});
    // The newest budget up to the date must be on that very date; a February date between those
    // two would find January and give 0.
    if (orcamentos->Fields(0).AsDateTime() != dataOrcamento.Data())
        return 0;
    const double atual = orcamentos->Fields(1).AsFloat();
    orcamentos->Next();
    return RoundValor(atual - (orcamentos->Eof() ? 0 : orcamentos->Fields(1).AsFloat()));
}

void ExibirCustoOrcadoObraPorArea(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento)
{
    // The budget is joined to each area row of the development's units, and grouping by the two
    // columns that are constant for one budget folds them into a single row with both totals.
    const auto obra = ExecutarSQL(R"(
        select EP.FORMARATEIO, OC.CODIGOMOEDA, sum(IA.TOTALMUTIL) TOTALMUTIL, sum(IA.TOTALMQUADRADO) TOTALMQUADRADO
        from OBRAORCAMENTO OC
            join OBRA OB on OB.CODIGOESCRIT = OC.CODIGOESCRIT and OB.CODIGOOBRA = OC.CODIGOOBRA
            join EMPREENDIMENTO EP on EP.CODIGOESCRIT = OB.CODIGOESCRIT and EP.CODIGOEMPREEND = OB.CODIGOEMPREEND
            join IMOVEL IM on IM.CODIGOESCRIT = EP.CODIGOESCRIT and IM.CODIGOEMPREEND = EP.CODIGOEMPREEND
            join IMOVELAREA IA on IA.CODIGOESCRIT = IM.CODIGOESCRIT and IA.CODIGOIMOVEL = IM.CODIGOIMOVEL
        where OC.CODIGOESCRIT = :ESCRIT and OC.CODIGOOBRA = :OBRA and OC.DATAORCAMENTO = :DATA
        group by 1, 2)",
                                  {codigoEscrit, codigoObra, dataOrcamento});
    // Chooses the total and its label together, so the caption matches the figure in the report.
    const bool util = (*obra)["FORMARATEIO"].AsInteger() == frMQuadradoUtil;
    const auto processo = Relatorio("TnIncDPCustoOrcadoObraPorArea", codigoEscrit, codigoObra, dataOrcamento);
    processo->Param("pCodigoMoeda") = (*obra)["CODIGOMOEDA"].AsVariant();
    processo->Param("pFormaRateio") = (*obra)["FORMARATEIO"].AsVariant();
    processo->Param("pMetragemTotal") = (*obra)[util ? "TOTALMUTIL" : "TOTALMQUADRADO"].AsFloat();
    processo->Campo("pMetragemTotal").DisplayLabel = util ? "Total M² Útil" : "Total M²";
    Exibir(*processo);
}

void ExibirCustoObraOrcadoAplicado(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento)
{
    Exibir(*Relatorio("TnIncDPExibirCustoObraGeral", codigoEscrit, codigoObra, dataOrcamento));
}

void ExibirCustoOrcadoPorImovel(int64_t codigoEscrit, int64_t codigoObra, TDateTime dataOrcamento)
{
    // This report needs a work; without one the call does nothing.
    if (codigoObra > 0)
        Exibir(*Relatorio("TnIncDPCustoOrcadoObraPorImovel", codigoEscrit, codigoObra, dataOrcamento));
}

// Keeps write-offs and entries or transfers from being marked together. The first marked type
// decides: if it is a write-off, the other list is switched off, otherwise the write-offs are.
// With nothing marked, desligados stays empty and no item is switched off.
void DOChangeParamTipoMvtoCL(TnpqPowerParam &params)
{
    TField *lista = ListaDeTipos(params);
    if (!lista)
        return;
    QStringList marcados = SepararNomes(lista->AsString()), desligados;
    if (const QStringList baixas = SepararNomes(TipoMvtoEstoqueListaBaixaParaCustos()); !marcados.isEmpty())
        desligados = baixas.contains(marcados.front()) ? SepararNomes(TipoMvtoEstoqueListaEntrTransfParaCustos()) : baixas;
    DesligarItens(*lista, desligados);
    // Marks that have just been switched off are removed too; the field is assigned only if that
    // changed the selection.
    if (marcados.removeIf([&](const QString &tipo) { return desligados.contains(tipo); }) > 0)
        *lista = marcados.join(u';');
}

// Relabels movement types by their effect on cost: reversals of use or loss subtract, use and loss
// add. Only the captions change, through the reference to each pair; the values stay, and types
// outside the table keep their name.
void DOConfigruarCaptionParamTipoMvtoCL(TnpqPowerParam &params)
{
    constexpr TnNomeValor ComoCustos[] = {{u"Entrada por Estorno de Uso (-)", meEntradaEstornoUso},
                                          {u"Entrada por Estorno de Perda (-)", meEntradaEstornoPerda},
                                          {u"Baixa Uso (+)", meBaixaUso},
                                          {u"Baixa Perda (+)", meBaixaPerda}};
    if (TField *lista = ListaDeTipos(params))
        for (auto &[nome, valor] : lista->Definicao.NomesValores)
            nome = NomeDoValor(ComoCustos, valor.toInt(), nome);
}

}
