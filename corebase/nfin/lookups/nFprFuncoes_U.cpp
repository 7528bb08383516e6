/*
 * Finds accounts, opens the cheque dialog and builds SQL text for the financial module. The
 * statement functions only return text, assembled from shared fragments, so a change to a fragment
 * reaches each select built on it. Filters treat an empty list or an office of 0 as no limit,
 * whereas a list that matches nothing must select nothing. The dialogs are created by class name
 * and run only where a person can answer; the cheque dialog works on the shared TTransacao
 * instance.
 */
#include "nFprFuncoes_U.h"
#include "nDialogos.h"
#include "nFprDPListaPlanoConta_U.h"
#include "nFprDPTransacaoCheque_U.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilMascara.h"
#include <QRegularExpression>

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;

namespace nFprFuncoes_U {

namespace {

QString MascaraDoGrupo(int64_t codigoEmpresa, QChar grupo)
{
    // The character becomes part of a column name, so only 1 to 9 pass: "3.1" leads to MASCGRUPO3.
    // Anything else means no mask.
    if (grupo < u'1' || grupo > u'9')
        return {};
    const QString coluna = QString("MASCGRUPO") + grupo;
    const QString mascara = Trim(PegarValorCampo("FPRCFGCONTA", coluna).AsString());
    return !mascara.isEmpty() ? mascara : PegarValorCampo("CFGPLANOESPEC", coluna, "CODIGOEMPRESA = :EMPRESA", {codigoEmpresa}).AsString();
}

TConta *ContaChamada(TTransacao &transacao, TTipoChamada chamada)
{
    // The current destination line wins over the last one. The result points into the transaction,
    // which goes on owning the line; null means that there is none.
    if (chamada == tcDestino && transacao.DestinoCurrent)
        return transacao.DestinoCurrent;
    TListaContas &contas = chamada == tcDestino ? transacao.Destino : chamada == tcOrigem ? transacao.Origem : transacao.OrigemCalc;
    return chamada == tcNenhum || contas.empty() ? nullptr : &contas.back();
}

/// The columns of both charts end in the name of the chart.
QString FiltroDoPlano(const QString &plano, const QString &lista, const QString &alias)
{
    // "plano" completes the names: CONTA gives CODIGOCONTA, CLASSIFCONTA, TIPOCONTA and the table
    // FPRCONTA.
    const QString listados = FilterInterval("CODIGO" + plano, lista);
    if (listados.isEmpty())
        return {};
    const QString prefixo = TemDados("", alias, ".");
    const auto itens = ExecutarSQL(QString("select CODIGO%1, CLASSIF%1, TIPO%1 from FPR%1 where %2 order by 1").arg(plano, listados));
    QString condicao;
    std::vector<int64_t> analiticos;
    itens->ForEach([&] {
        const QString classificacao = itens->Fields(1).AsString();
        // Items of type 2, and those without a classification to search below, are matched by
        // code. The others are groups and bring in what lies under their classification.
        if (itens->Fields(2).AsInteger() == 2 || classificacao.isEmpty())
            analiticos.push_back(itens->Fields(0).AsInteger());
        else
            Add(condicao, FiltroDoGrupo(prefixo + "CLASSIF" + plano, classificacao), " or ");
    });
    if (!analiticos.empty())
        Add(condicao, QuebrarFiltro(QString("%1CODIGO%2 in (%3)").arg(prefixo, plano, MontarInclusao(analiticos).replace(u';', u','))),
            " or ");
    // A list whose codes don't exist must match nothing, not everything, hence "1 = 0". The
    // brackets hold the "or" parts together when the caller adds further conditions with "and".
    return u'(' + (condicao.isEmpty() ? "1 = 0" : condicao) + u')';
}

QString NoPeriodo(const QString &data, const QString &alias, int64_t codigoEscrit, TDateTime de, TDateTime ate)
{
    // Both end days are included. The text is never empty, so callers can put it straight after
    // "where" or "and".
    QString condicao = QString("%1 between %2 and %3").arg(data, ValorParaSQL(de.Data(), ftDate), ValorParaSQL(ate.Data(), ftDate));
    if (codigoEscrit != 0)
        Add(condicao, ValorParaSQL(alias + ".CODIGOESCRIT", "=", codigoEscrit), " and ");
    return condicao;
}

/// One kind of open amount; its main table is T.
struct TnFonteTitulos {
    // Apart from Origem, the fields hold SQL fragments, not values. They are put into one common
    // select, so each must make sense with T as the main table.
    TOrigemLctoCaixa Origem;
    QString Recibo, Pessoa, Titulo, Vencimento, Valor, Operacao, Tabelas, Condicao;
};

std::vector<TnFonteTitulos> FontesDeTitulos(const QString &colunaRepasse)
{
    // Gives five sources in this order: rental titles, tenants' and owners' parts of receipts
    // without a title, accounts receivable and accounts payable.
    const QString doRecibo = "E.CODIGOESCRIT = T.CODIGOESCRIT and E.CODIGORECIBO = T.CODIGORECIBO";
    const QString partes = "RECIBO T join RECIBOEVENTO E on " + doRecibo;
    // The first line of a party stands for all of that party's. It is looked for last: nearly all receipts have their titles.
    const QString daParte = "O.CODIGOESCRIT = E.CODIGOESCRIT and O.CODIGORECIBO = E.CODIGORECIBO and O.TIPOPESSOA = E.TIPOPESSOA "
                            "and O.CODIGOPESSOAFIN = E.CODIGOPESSOAFIN";
    const QString semTitulo =
        "E.SEQ = case when not exists (select 1 from RECIBOTITULOS L where L.CODIGOESCRIT = T.CODIGOESCRIT "
        "and L.CODIGORECIBO = T.CODIGORECIBO and L.CODIGOPESSOAFIN = E.CODIGOPESSOAFIN and L.TIPOPESSOA = E.TIPOPESSOA) "
        "then (select min(O.SEQ) from RECIBOEVENTO O where "
        + daParte + ") end";
    // A signed total of the party's lines. A sum of 900 becomes VALOR 900 with OPERACAO -1, to be
    // paid; -50 becomes 50 with OPERACAO 1, to be received.
    const QString repasse = "(select sum(O.OPERACAO * O.VLRLANC) from RECIBOEVENTO O where " + daParte + u')';
    const QString doTitulo = "L.CODIGOESCRIT = T.CODIGOESCRIT and L.CODIGOTITULO = T.CODIGOTITULO";
    // In the first source the test on OPERACAO sits inside the subselect, so payments count only
    // for titles to pay: 100 with 30 paid gives 70, while a title to receive stays at 100. The
    // outer "coalesce" turns the empty sum into 0. Receipts have no title code, and the cast gives
    // that null a type for the union.
    return {
        {olLocacao, "coalesce((select min(L.CODIGORECIBO + 0) from RECIBOTITULOS L where " + doTitulo + "), 0)", "T.CODIGOPESSOAFIN",
         "T.CODIGOTITULO", "T.DTVENCTO",
         "T.VLR - coalesce((select sum(L.VLRNOMINAL) from TITULOSBAIXA L where " + doTitulo + " and T.OPERACAO = -1), 0)", "T.OPERACAO",
         "TITULOS T", "T.SITUACAO in (0, 2)"},
        {olLocacao, "T.CODIGORECIBO", "E.CODIGOPESSOAFIN", "cast(null as integer)", "T.DTVENCIMENTO", "T.VLRALUGUEL", "1", partes,
         "E.TIPOPESSOA = 2 and " + semTitulo},
        {olLocacao, "T.CODIGORECIBO", "E.CODIGOPESSOAFIN", "cast(null as integer)", "T." + colunaRepasse, "abs(" + repasse + u')',
         "case when " + repasse + " < 0 then 1 else -1 end", partes, "E.TIPOPESSOA = 1 and " + semTitulo},
        {olFinanceiro, "0", "T.CODIGOPESSOAFIN", "T.CODIGORECEBER", "T.DATAVENCIMENTOREC", "T.SALDOREC", "1", "FPRCONTARECEBER T",
         "T.SITUACAOREC in (1, 2)"},
        {olFinanceiro, "0", "T.CODIGOPESSOAFIN", "T.CODIGOPAGAR", "T.DATAVENCIMENTOPAG", "T.SALDOPAG", "-1", "FPRCONTAPAGAR T",
         "T.SITUACAOPAG in (1, 2)"},
    };
}

QString DosCaixas(const QString &juncoes, const QString &origemLcto, int64_t codigoEscrit, const QString &codigoConta,
                  const QString &tipoOperacao, TDateTime de, TDateTime ate)
{
    // Shared by the totals and the detail, so both cover the same cash items. The settlement is
    // joined with "left join" to keep items without one; they drop out only when "tipoOperacao"
    // asks for certain purposes.
    return " from FPRCAIXA C join FPRCONTA T on T.CODIGOCONTA = C.CODIGOCONTA "
           "left join FPRACERTOCX X on X.CODIGOESCRIT = C.CODIGOESCRIT and X.CODIGOCAIXA = C.CODIGOCAIXA "
           "left join FPRACERTO A on A.CODIGOESCRIT = X.CODIGOESCRIT and A.CODIGOACERTO = X.CODIGOACERTO "
        + juncoes + " where T.MODALIDADECONTA <> 0 and " + NoPeriodo("C.DATACAIXA", "C", codigoEscrit, de, ate)
        + FiltroInclusion("C.ORIGEMLCTOCAIXA", origemLcto) + FiltroInclusion("C.CODIGOCONTA", codigoConta)
        + FiltroInclusion("A.FINALIDADEACERTO", tipoOperacao);
}

}

QString ProcurarConta(int64_t codigoEmpresa, const QString &texto)
{
    using namespace nFprDPListaPlanoConta_U;
    // "3,1,2" and "3.1.2" mean the same; a text without either sign is taken as an alias.
    QString procurado = Trim(texto).replace(u',', u'.');
    const bool classificacao = procurado.contains(u'.');
    // A classification has at least its point, so front() finds a character. Without a mask, the
    // text is searched as typed.
    if (const QString mascara = classificacao ? MascaraDoGrupo(codigoEmpresa, procurado.front()) : QString(); !mascara.isEmpty())
        procurado = FormatarClassificacao(mascara, procurado);

    const auto lista = ExigirDMNovo<TnFprDPListaPlanoConta>("TnFprDPListaPlanoConta");
    // Limits both the search and the grid to accounts of type 2.
    lista->Param("pTipoSelecao") = 2;
    lista->Param("pSomenteSelecao") = 1;
    lista->Param("pTipoFiltro") = classificacao ? tfClassificacao : tfApelido;
    lista->Param("pTextoFiltro") = procurado;
    lista->Executar();
    // The same object goes on to the choice, so its limits still hold. With nobody to ask, the
    // result stays empty.
    if (lista->Param("pResult").AsString().isEmpty() && nDMConexao.Interativo)
        lista->Escolher();
    return Trim(lista->Param("pResult").AsString());
}

void AbrirCheques(TTipoChamada chamada, TDateTime dataEmissao, TDateTime dataPrevisao, int natureza, int64_t codigoPessoaFin,
                  TnOperacaoFecharCheque operacao, const QString &informacao)
{
    using namespace nFprDPTransacaoCheque_U;
    TTransacao &transacao = TTransacao::GetInstance();
    TConta *conta = ContaChamada(transacao, chamada);
    // Checked before asking whether a person is there, so a missing line raises an exception in
    // unattended runs too.
    if (!conta)
        throw Exception("A transação não tem um lançamento que receba os cheques.");
    if (!nDMConexao.Interativo)
        return;
    const auto cheques = ExigirDMNovo<TnFprDPTransacaoCheque>("TnFprDPTransacaoCheque");
    // The dialog gets pointers to the shared transaction and to its line, so neither may go away
    // before ShowModal returns.
    cheques->Preparar({&transacao, conta, dataEmissao, dataPrevisao, natureza == ncCredito, codigoPessoaFin, operacao}, informacao);
    ShowModal(*cheques);
}

QString MontarFiltroContasPorTipo(const QString &contas, const QString &alias) { return FiltroDoPlano("CONTA", contas, alias); }

QString MontarFiltroCentrosCustoPorTipo(const QString &centros, const QString &alias)
{
    return FiltroDoPlano("CENTROCUSTO", centros, alias);
}

QString MontarHistoricoCaixa(const QString &modelo, const QString &valores)
{
    static const QRegularExpression token(R"(\[[^\]]*\])");
    // Splitting gives one piece more than there are tokens, empty ones included, so front()
    // exists. "Parcela [n] de [total]" with "3|12" becomes "Parcela 3 de 12". value() returns an
    // empty text for a missing value, and surplus values are ignored.
    const QStringList trechos = modelo.split(token), partes = valores.split(u'|');
    QString historico = trechos.front();
    for (qsizetype i = 1; i < trechos.size(); ++i)
        historico += partes.value(i - 1) + trechos[i];
    return historico;
}

QString SelectFunctionEmailsPessoaFinanceiro(const QString &expressaoPessoa)
{
    // The expression goes in as SQL, so it may be a column of an outer query. Oracle and SQL
    // Server call a function; the default reads EmailsPessoaFinanceiro as a table.
    switch (nDMConexao.PegarTipoCon()) {
    case Oracle: return "SELECT EmailsPessoaFinanceiro(" + expressaoPessoa + ") from dual";
    case MSSQL: return "SELECT dbo.EMAILSPESSOAFINANCEIRO(" + expressaoPessoa + u')';
    default: return "SELECT EP.Emails FROM EmailsPessoaFinanceiro(" + expressaoPessoa + ") EP";
    }
}

QString SelectTitulos(const std::vector<int64_t> &origens, int64_t codigoEscrit, TDateTime dataInicial, TDateTime dataFinal, bool emAberto,
                      const QString &colunaRepasse)
{
    // The name is inserted into the SQL as it is, so only these columns are accepted. A wrong one
    // raises an exception even if the result would have been empty.
    if (!InStrArray(colunaRepasse, {"DTREPASSE", "DTVENCIMENTO", "DTVENCMULT", "DTVENCBONIF", "DTREFERENCIA"}))
        throw Exception(QString("Os recibos não têm a data \"%1\".").arg(colunaRepasse));
    // One select for each source of a wanted origin. "union all" keeps rows that happen to be
    // equal, which plain "union" would merge and so lose an amount.
    QString sql;
    for (const TnFonteTitulos &f : FontesDeTitulos(colunaRepasse))
        if (emAberto && InIntArray(f.Origem, origens))
            Add(sql,
                Format(
                    "select %s CODIGORECIBO, T.CODIGOESCRIT, %s CODIGOPESSOAFIN, P.NOME, %s CODIGOTITULO, %s DTVENCIMENTO, %s VALOR, %s OPERACAO, "
                    "%d ORIGEM from %s left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = %s where %s and %s",
                    {f.Recibo, f.Pessoa, f.Titulo, f.Vencimento, f.Valor, f.Operacao, f.Origem, f.Tabelas, f.Pessoa, f.Condicao,
                     NoPeriodo(f.Vencimento, "T", codigoEscrit, dataInicial, dataFinal)}),
                " union all ");
    // With no source chosen the text stays empty, without a stray "order by". Positions are used
    // because the sort applies to the whole union.
    return TemDados("", sql, " order by 1, 2, 3");
}

QString SelectRecebimentosEPagamentos(const QString &origemLcto, int64_t codigoEscrit, const QString &codigoConta,
                                      const QString &tipoOperacao, TDateTime dataInicial, TDateTime dataFinal)
{
    return "select C.DATACAIXA, C.TIPOMOVCAIXA, sum(C.VALORCAIXA) SOMA"
        + DosCaixas({}, origemLcto, codigoEscrit, codigoConta, tipoOperacao, dataInicial, dataFinal)
        + " group by C.DATACAIXA, C.TIPOMOVCAIXA order by 1, 2";
}

QString SelectDetRecebimentosEPagamentos(const QString &origemLcto, int64_t codigoEscrit, const QString &codigoConta,
                                         const QString &tipoOperacao, TDateTime dataInicial, TDateTime dataFinal)
{
    // Names come through left joins, so an item without a person or history is still listed.
    return "select C.DATACAIXA, C.CODIGOPESSOAFIN, P.NOME, C.VALORCAIXA, C.TIPOMOVCAIXA, H.DESCRHISTCTB, C.COMPLHIST, X.CODIGOACERTO"
        + DosCaixas(
               "left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = C.CODIGOPESSOAFIN left join FPRHISTORICO H on H.CODIGOHISTCTB = C.CODIGOHISTCTB",
               origemLcto, codigoEscrit, codigoConta, tipoOperacao, dataInicial, dataFinal)
        + " order by C.DATACAIXA, C.CODIGOESCRIT, C.CODIGOCAIXA";
}

}
