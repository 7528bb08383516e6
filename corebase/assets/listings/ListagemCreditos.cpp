/*
 * Lists the PIS and COFINS credits of assets, either for one asset over all its periods or for the
 * assets of one month, by joining each stored instalment to the allocations that it belongs to.
 * The public functions only put together a condition, an order and the parameter values; Listar
 * builds the statement from Colunas, runs it and turns the rows into credits. As an instalment can
 * meet several allocations, a row may stand for just a part of it. In a month's listing these
 * parts follow the days of each allocation, and the amounts are rounded so that together they give
 * the instalment again.
 */
#include "nDateUtil.h"
#include "nPatListagens.h"
#include "nPatRepositorios.h"
#include "nPatServicosDACON.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QRegularExpression>

using namespace nPatRepositorios;

namespace nPatServicosDACON::TnPatServicosDACON {
namespace {

/// Names and expressions. A month's listing counts the transfers of that month only, and only the fiscal book's accumulated charge.
std::vector<std::pair<QString, QString>> Colunas(bool doMes)
{
    // A transfer names the allocation that it closed, and the allocation that it opened names that
    // one in CODIGOORIGEM. Matching both makes the transfer show on either side. The text starts
    // at "from" because two columns put their own select before it.
    const QString transferencias =
        QString("from PATTRANSFBEMCONTACONTABIL TR where TR.CODIGOEMPRESA = BC.CODIGOEMPRESA "
                "and (TR.CODIGOBEMCONTACONTABIL = BC.CODIGOBEMCONTACONTABIL or TR.CODIGOBEMCONTACONTABIL = BC.CODIGOORIGEM)")
        + (doMes ? " and TR.DATATRANSF between :pDataInicial and :pDataFinal" : "");
    // Narrows the transfers to those that also touch an allocation of the same asset in another
    // establishment, again as the closed one or as the origin, so a move between two cost centres
    // of one establishment doesn't count.
    const QString outroEstab =
        " and exists (select 1 from PATBEMCONTACONTABIL O where O.CODIGOBEM = BC.CODIGOBEM and O.CODIGOESTAB <> BC.CODIGOESTAB "
        "and TR.CODIGOBEMCONTACONTABIL in (O.CODIGOBEMCONTACONTABIL, O.CODIGOORIGEM))";
    // What has been credited up to the row's period, over all establishments of the asset. For
    // credit type 6 the charge accumulated before is added. A sum over no rows is null, hence the
    // coalesce around each.
    const QString apropriado =
        QString(
            "cast(coalesce((select sum(A.QUOTAMENSAL) from PATCREDITODACON A where A.CODIGOBEM = C.CODIGOBEM and A.PERIODO <= C.PERIODO), 0) "
            "+ coalesce((select sum(CFG.ENCARGOACUMULADO) from PATCFGBEM CFG where CFG.CODIGOBEM = C.CODIGOBEM and CF.TIPODACONCREDITO = 6 %1), 0) "
            "as numeric(18,2))")
            .arg(doMes ? "and CFG.TIPODEPRECIACAO = 1" : "");

    // The names are what the loading code and Ordenar look for. NUMEROBEM carries the asset's
    // code, not PB.NUMEROBEM.
    std::vector<std::pair<QString, QString>> colunas{
        {"DATAINICIALCC", "BC.DATAINICIAL"},
        {"DATAFINALCC", "BC.DATAFINAL"},
        {"NUMEROBEM", "PB.CODIGOBEM"},
        {"ALIQPIS", SqlAliqPis()},
        {"ALIQCOFINS", SqlAliqCofins()},
        {"VALORAPROPRIADO", apropriado},
        {"QUANTIDADEPARCELAS",
         "(select count(*) from PATCREDITODACON Q where Q.CODIGOBEM = C.CODIGOBEM and Q.CODIGOESTAB = C.CODIGOESTAB)"},
        {"TEMTRANSFERENCIA", "(select max(1) " + transferencias + ')'},
        {"TEMTRANSFERENCIADEESTAB", "(select max(1) " + transferencias + outroEstab + ')'}};
    // Tells Listar whether the instalment has to be shared: above 1, the establishment had several
    // allocations of the asset within the month.
    if (doMes)
        colunas.emplace_back(
            "ALOCACOESNOMES",
            "(select count(*) from PATBEMCONTACONTABIL O where O.CODIGOBEM = BC.CODIGOBEM and O.CODIGOESTAB = BC.CODIGOESTAB "
            "and O.DATAINICIAL <= :pDataFinal and (O.DATAFINAL is null or O.DATAFINAL >= :pDataInicial))");
    // These go by their own name, the part after the dot.
    for (const QString coluna :
         {"BC.CODIGOEMPRESA", "C.CODIGOESTAB", "BC.CONTACTB", "CF.TIPODACONCREDITO", "CF.ORIGEMBEM", "PB.ADICAO", "C.CODIGOBEM",
          "C.PARCELA", "C.PERIODO", "C.QUOTAMENSAL", "C.VALORPIS", "C.VALORCOFINS", "C.CDSITUATRIBUTPIS", "C.CDSITUATRIBUTCOFINS"})
        colunas.emplace_back(coluna.section('.', 1), coluna);
    return colunas;
}

/// Columns by their positions: nothing of the caller's text reaches the statement.
QString Ordenar(const QString &ordem)
{
    static const QRegularExpression Inicio(R"(^\s*ORDER\s+BY\s)"), Item(R"(^\s*((?:(?:BC|CF|C|PB)\.)?(\w+))(?:\s+(ASC|DESC))?\s*$)");
    const auto colunas = Colunas(true);
    QStringList posicoes;
    // For a month, "order by BC.CONTACTB desc, CODIGOBEM" becomes positions 13 DESC and 17. An
    // empty text still gives one empty item, which matches no column and is refused, so callers
    // must pass an order.
    for (const QString &item : ordem.toUpper().remove(Inicio).split(',')) {
        const QRegularExpressionMatch partes = Item.match(item);
        const auto coluna =
            std::ranges::find_if(colunas, [&](const auto &c) { return c.first == partes.captured(2) || c.second == partes.captured(1); });
        if (coluna == colunas.end())
            throw Exception(QString("Os créditos não podem ser ordenados por \"%1\".").arg(Trim(item)));
        posicoes << QString("%1 %2").arg(coluna - colunas.begin() + 1).arg(partes.captured(3));
    }
    return posicoes.join(", ");
}

double DiasNoMes(TDateTime inicio, TDateTime fim, TDateTime periodo)
{
    const TDateTime primeiro = StartOfTheMonth(periodo), ultimo = EndOfTheMonth(periodo).Data();
    // Both end days count, and an allocation without an end runs to the last day: from 10/03 on,
    // March has 31 - 10 + 1 = 22 days. The limit at 0 catches an allocation outside the month or
    // one that ends before it starts.
    return std::max((fim ? std::min(fim.Data(), ultimo) : ultimo) - std::max(inicio.Data(), primeiro) + 1, 0.0);
}

/// The allocations that the asset had in an establishment share its instalment by their days, whatever ended them.
double ParteDaAlocacao(const TnClientDataSet &linha, const TAlocaoList &alocacoes)
{
    const TDateTime periodo = linha["PERIODO"].AsDateTime();
    double total = 0;
    for (const IAlocacao &alocacao : alocacoes)
        if (alocacao->CodigoEstab == linha["CODIGOESTAB"].AsInteger())
            total += DiasNoMes(alocacao->DataInicial, alocacao->DataFinal, periodo);
    // With allocations of 10 and 21 days the rows get 10/31 and 21/31. If no allocation has a day
    // in the month there is nothing to divide by, and the row keeps the whole instalment.
    return total == 0 ? 1 : DiasNoMes(linha["DATAINICIALCC"].AsDateTime(), linha["DATAFINALCC"].AsDateTime(), periodo) / total;
}

/// The rows of one instalment add up to it: each takes what rounding has left of those before it.
void DividirParcela(TDaconCredito &credito, const TnClientDataSet &linha, double antes, double parte)
{
    // Takes the difference of two rounded running totals instead of rounding the part itself. A
    // quota of 100 in three equal parts gives 33.33, then 66.67 - 33.33 = 33.34, then 100 - 66.67
    // = 33.33. The outer rounding removes what the subtraction leaves in the last binary digits.
    const auto daLinha = [&](const char *campo) {
        const double total = linha[campo].AsFloat();
        return RoundValor(RoundValor(total * (antes + parte)) - RoundValor(total * antes));
    };
    credito.QuotaMensal = daLinha("QUOTAMENSAL");
    credito.CreditoPis = daLinha("VALORPIS");
    credito.CreditoCofins = daLinha("VALORCOFINS");
}

TnCreditos Listar(bool doMes, const char *select, const QString &condicao, const QString &ordem, const VariantList &valores)
{
    QStringList colunas;
    for (const auto &[nome, expressao] : Colunas(doMes))
        colunas << expressao + ' ' + nome;
    // The four texts go in with one call of arg, so a percent sign inside a condition isn't taken
    // for a further place marker.
    const auto linhas =
        ExecutarSQL(QString("%1 %2 from PATCREDITODACON C join PATBEMCONTACONTABIL BC on BC.CODIGOBEM = C.CODIGOBEM "
                            "join PATCFGDACON CF on CF.CODIGOBEM = C.CODIGOBEM join PATBEM PB on PB.CODIGOBEM = C.CODIGOBEM "
                            "where %3 order by %4")
                        .arg(select, colunas.join(", "), condicao, Ordenar(ordem)),
                    valores);
    TnCreditos creditos;
    std::map<int64_t, IDACON> configuracoes;
    std::map<std::pair<int64_t, int64_t>, double> listadas; ///< how much of an establishment's instalment the earlier rows have
    for (; !linhas->Eof(); linhas->Next()) {
        const int64_t bem = (*linhas)["CODIGOBEM"].AsInteger();
        // A reference into the map, so the configuration is loaded at the asset's first row and
        // shared by its later credits.
        IDACON &dacon = configuracoes[bem];
        if (!dacon)
            dacon = TnPatRepositorioDACON::DACONPeloCodigo(bem);
        // doMes has to be tested first, since ALOCACOESNOMES is a column of the month's listing
        // only.
        const double parte = !doMes                       ? TnPatFactoryDACON::CoeficienteTransferencia(*linhas)
            : (*linhas)["ALOCACOESNOMES"].AsInteger() > 1 ? ParteDaAlocacao(*linhas, TnPatRepositorioAlocacao::AlocacoesContabeisBem(bem))
                                                          : 1;
        creditos.push_back(TnPatFactoryDACON::CarregarDaconCreditoAtravesDataset(dacon, *linhas, parte));
        if (doMes && parte != 1) {
            // Rows of one instalment need not follow each other, as the caller chooses the order;
            // the map remembers the share already given. It is raised only after the division,
            // which needs the share before this row.
            double &antes = listadas[{bem, (*linhas)["CODIGOESTAB"].AsInteger()}];
            DividirParcela(*creditos.back(), *linhas, antes, parte);
            antes += parte;
        }
    }
    return creditos;
}

// An allocation belongs to the month if it overlaps it at all, even by a day, and only in the
// establishment of the instalment.
const QString DoMes = "C.PERIODO between :pDataInicial and :pDataFinal and BC.CODIGOESTAB = C.CODIGOESTAB "
                      "and BC.DATAINICIAL <= :pDataFinal and (BC.DATAFINAL is null or BC.DATAFINAL >= :pDataInicial)";

QString PegarFiltroContaCtb(int64_t empresa, int64_t contaCtb)
{
    const Variant conta =
        PegarValorCampo("PLANOESPEC", "TIPOCONTA, CLASSIFCONTA", "CODIGOEMPRESA = ? and CONTACTB = ?", {empresa, contaCtb});
    // No account, or one that the chart doesn't have, means no restriction.
    if (contaCtb == 0 || conta.IsNull())
        return {};
    // An account of type 1 stands for the accounts below it, found by their classification
    // beginning with its own; other types match only themselves. The values are written into the
    // text, so the caller's parameter list stays as it is.
    if (conta[0].AsInteger() != 1)
        return " and BC.CONTACTB = " + ValorParaSQL(contaCtb);
    return QString(" and exists (select 1 from PLANOESPEC PE where PE.CODIGOEMPRESA = BC.CODIGOEMPRESA and PE.CONTACTB = BC.CONTACTB "
                   "and SUBSTR(PE.CLASSIFCONTA, 1, %1) = %2)")
        .arg(conta[1].AsString().size())
        .arg(ValorParaSQL(conta[1], ftString));
}

}

TnCreditos CreditosDaconBem(int64_t, int64_t codigoBem)
{
    // Here an instalment joins the allocations open on its PERIODO, first and last day included,
    // whatever their establishment. The company isn't needed, as the asset's code is enough.
    return Listar(false, "select",
                  "C.CODIGOBEM = :pCodigoBem and C.PERIODO >= BC.DATAINICIAL and (BC.DATAFINAL is null or C.PERIODO <= BC.DATAFINAL)",
                  "PERIODO, CODIGOESTAB", {codigoBem});
}

TnCreditos CreditosDaconPeriodo(int64_t codigoEmpresa, int64_t codigoEstab, TDateTime periodo, int64_t contaCtb)
{
    // The names of the dates occur many times in the statement but get one value each, in the
    // order in which they first appear; the columns already use them, so the dates precede company
    // and establishment.
    return Listar(true, "select",
                  DoMes + " and BC.CODIGOEMPRESA = :pCodigoEmpresa and BC.CODIGOESTAB = :pCodigoEstab"
                      + PegarFiltroContaCtb(codigoEmpresa, contaCtb),
                  "CODIGOBEM, DATAINICIALCC", {StartOfTheMonth(periodo), EndOfTheMonth(periodo).Data(), codigoEmpresa, codigoEstab});
}

TnCreditos CreditosDaconPeriodo(const QString &empresas, const QString &estabs, TDateTime periodo, const QString &contas,
                                const QString &tipos, const QString &ordem, const QString &situacoesPis, const QString &origens,
                                bool ordenarAliquota)
{
    // Two movements on the first day leave an allocation between them that ends before it starts.
    QString condicao = DoMes + " and (BC.DATAINICIAL <= :pDataInicial or BC.DATAFINAL is null or BC.DATAFINAL > :pDataInicial)";
    for (const auto &[coluna, lista] : {std::pair{"BC.CODIGOEMPRESA", empresas},
                                        {"BC.CODIGOESTAB", estabs},
                                        {"BC.CONTACTB", contas},
                                        {"CF.TIPODACONCREDITO", tipos},
                                        {"CF.ORIGEMBEM", origens},
                                        {"C.CDSITUATRIBUTPIS", situacoesPis}})
        condicao += FiltroInclusion(coluna, lista);
    // Ordenar refuses an empty order, so a blank one is replaced here. The rate comes last and
    // only sorts rows that are equal in the rest.
    const QString colunas = Trim(ordem).isEmpty() ? "CODIGOEMPRESA, CODIGOESTAB, TIPODACONCREDITO, CONTACTB" : ordem;
    return Listar(true, "select distinct", condicao, colunas + (ordenarAliquota ? ", ALIQPIS" : ""),
                  {StartOfTheMonth(periodo), EndOfTheMonth(periodo).Data()});
}

}
