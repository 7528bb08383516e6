/*
 * Reads and writes the 1921 totals and 1923 items of one establishment and period, and queries the
 * invoice items and average prices they are computed from. The SQL is put together from shared
 * fragments: DoPeriodo limits stored rows to the period, DoProduto narrows them to one product,
 * and Itens builds the base query for entry and exit items. Results returned by reference stay in
 * members after the first read, so callers share one cursor position for each of them. Writing
 * takes an order of calls: PrepararGravacao restarts the 1923 numbering, which the Gravar1923
 * calls then carry on from batch to batch.
 */
#include "nFisIcmsSTRSUtils_U.h"
#include "nBlockCommand.h"
#include "nFisSfuncoesFiltros_U.h"
#include "nServicoArquivoMorto.h"
#include "nTransacao.h"
#include <set>

namespace nFisIcmsSTRSUtils_U {

namespace {

// Every statement that uses this must give its total table the alias T, the delete included, and
// supply the four values of Periodo().
const QString DoPeriodo =
    "T.CODIGOEMPRESA = :PCODIGOEMPRESA and T.CODIGOESTAB = :PCODIGOESTAB and T.DATATOTAL between :PDATAINICIAL and :PDATAFINAL";

/// The items of one side, "ENT" or "SAI", whose CFOP assesses ST and begins with one of the digits.
QString Itens(const char *lado, const QString &colunas, const QStringList &digitos)
{
    // The CFOP, PRODUTO and ESTAB joins are inner, so an item without a match there drops out. The
    // conversion factor, the state rate and the ST row are optional and come back null. The text
    // ends inside the where clause with its parentheses closed, so callers can append further "
    // and ..." conditions or an order by. All three markers are filled in one arg call, which
    // leaves any marker inside the inserted text alone.
    return QString(R"(select %2 from LCTOFIS%1 L
        join LCTOFIS%1PRODUTO LCP on LCP.CODIGOEMPRESA = L.CODIGOEMPRESA and LCP.CHAVELCTOFIS%1 = L.CHAVELCTOFIS%1
        join CFOP C on C.CODIGOEMPRESA = L.CODIGOEMPRESA and C.CODIGOESTAB = L.CODIGOESTAB and C.CODIGOCFOP = LCP.CODIGOCFOP
        join PRODUTO P on P.CODIGOEMPRESA = L.CODIGOEMPRESA and P.CODIGOPRODUTO = LCP.CODIGOPRODUTO
        join ESTAB E on E.CODIGOEMPRESA = L.CODIGOEMPRESA and E.CODIGOESTAB = L.CODIGOESTAB
        left join SPEDFIS0220 F on F.CODIGOEMPRESA = L.CODIGOEMPRESA and F.CODIGOPRODUTO = LCP.CODIGOPRODUTO and F.CODIGOUN = LCP.UNIDADEMEDIDA
        left join PRODUTOALIQICMS A on A.CODIGOEMPRESA = L.CODIGOEMPRESA and A.CODIGOPRODUTO = LCP.CODIGOPRODUTO and A.SIGLAESTADO = E.SIGLAESTADO
        left join LCTOFIS%1SUBTRIBUT ST on ST.CODIGOEMPRESA = L.CODIGOEMPRESA and ST.CHAVELCTOFIS%1 = L.CHAVELCTOFIS%1 and ST.SEQ = LCP.SEQ
            and ST.CODIGOPRODUTO = LCP.CODIGOPRODUTO
        where L.CODIGOEMPRESA = :PCODIGOEMPRESA and L.CODIGOESTAB = :PCODIGOESTAB and L.DATALCTOFIS between :PDATAINICIAL and :PDATAFINAL
            and coalesce(L.CANCELADA, '0') <> '1' and C.APURASUBTRIBUT = '1' and (%3))")
        .arg(lado, colunas, nFisSfuncoes_U::MontarFiltroCFOP(digitos, "C.CODIGOCFOP"));
}

// The digit 5 picks the CFOPs of exits within the state. The appended condition relies on Itens
// ending in an open where clause.
QString AoConsumidor(const QString &colunas) { return Itens("SAI", colunas, {"5"}) + " and L.FINALIDADEOPERACAO = '1'"; }

QString ColunasDoItem(const char *lado)
{
    // The product's rate for the state of the establishment wins over the general rate of the
    // product: with 12 in A and 17 in P the item gets 12, and with no row in A it gets 17.
    return QString(
               "L.CODIGOEMPRESA, L.CODIGOESTAB, L.CHAVELCTOFIS%1, L.DATALCTOFIS, LCP.CODIGOCFOP, LCP.CODIGOPRODUTO, LCP.SEQ, LCP.QUANTIDADE, "
               "LCP.VALORTOTAL, L.CHAVENFE%1, LCP.UNIDADEMEDIDA, F.FATOR, coalesce(A.ALIQICMS, P.ALIQICMS) as ALIQICMS, P.CODIGONCM, ST.VALORICMSEFETIVO")
        .arg(lado);
}

// Splits the codes into several IN lists joined by "or": 2,500 products give lists of 1000, 1000
// and 500. The outer parentheses keep those alternatives from escaping the conditions before them.
// An empty vector gives no condition at all, which means every product, so a caller that wants no
// rows must handle that case itself.
QString DosProdutos(const std::vector<int64_t> &produtos)
{
    // The database takes 1,500 values in one list.
    constexpr ptrdiff_t PorLista = 1000;
    QStringList listas;
    for (auto de = produtos.begin(); de != produtos.end();) {
        const auto ate = de + std::min(PorLista, produtos.end() - de);
        listas << "LCP.CODIGOPRODUTO IN (" + nFisSfuncoes_U::MontarFiltroOperacao(std::vector(de, ate)) + ")";
        de = ate;
    }
    return listas.isEmpty() ? QString() : " and (" + listas.join(" or ") + ")";
}

// Writes one batch of items for either side. The side decides the table and the key column, and
// imposto names both the source column in itens and the target column. The values in AddValues
// must keep the order of the column list given to TCommandInsert.
void Gravar1923(TnClientDataSet &itens, const QString &lado, const QString &imposto, int64_t &sequencia)
{
    const QString chave = "CHAVELCTOFIS" + lado;
    TCommandInsert linhas("TOTALICMSRSREG1923" + lado,
                          {"CODIGOEMPRESA", "CODIGOESTAB", "DATATOTAL", "SEQTOTAL", chave, "SEQ", "QUANTIDADE", imposto, "VALORUNIT"});
    const auto valor = [&](const QString &coluna) { return itens[coluna].AsVariant(); };
    // Numbering runs on a copy, and the caller's counter moves only after the insert has gone
    // through. If that throws, the counter still holds the first number of the batch, so a
    // repeated attempt uses the same numbers. Starting at 1, a batch of 3 rows takes 1 to 3 and
    // leaves 4 for the next.
    int64_t proxima = sequencia;
    itens.ForEach([&] {
        linhas.AddValues({valor("CODIGOEMPRESA"), valor("CODIGOESTAB"), valor("DATATOTAL"), proxima++, itens[chave].AsInteger(),
                          valor("SEQ"), valor("QUANTIDADE"), valor(imposto), valor("VALORUNIT")});
    });
    linhas.ExecutarComTransacao();
    sequencia = proxima;
}

}

// The alias varies because the product code sits in the total table itself for 1921 (T) but in the
// invoice item for 1923 (LP).
QString TnFisIcmsSTRSRepository::DoProduto(const char *alias) const
{
    return produto == TodosOsProdutos ? QString() : QString(" and %1.CODIGOPRODUTO = %2").arg(alias).arg(produto);
}

// Fills guardado on the first call and hands out the same set afterwards. Gravar1921 and
// ExcluirDadosTabelas don't renew it, so rows written after the first read don't show up through
// the same repository.
TnClientDataSet &TnFisIcmsSTRSRepository::Totais1921(std::unique_ptr<TnClientDataSet> &guardado, const char *lado, const QString &colunas)
{
    if (!guardado) {
        const QString sql = R"(select T.CODIGOEMPRESA, T.CODIGOESTAB, T.DATATOTAL, T.CODIGOPRODUTO, T.TOTALQTDE, T.CODIGOOPERACAOFIS,
                T.TOTALICMSUNIT, T.CODIGOAJUSTE, O.DESCROPERACAOFIS, %2 from TOTALICMSRSREG1921%1 T
            join PRODUTO P on P.CODIGOEMPRESA = T.CODIGOEMPRESA and P.CODIGOPRODUTO = T.CODIGOPRODUTO
            left join OPERACAOFIS O on O.CODIGOOPERACAOFIS = T.CODIGOOPERACAOFIS where )";
        guardado = ExecutarSqlLocal(sql.arg(lado, colunas) + DoPeriodo + DoProduto("T"), Periodo());
        // GetDadosProdutoApuracao looks entries up by exactly these two fields, so the index and
        // its FindKey call must change together.
        guardado->SetIndexFieldNames("CODIGOPRODUTO;DATATOTAL");
        guardado->First();
    }
    return *guardado;
}

TnClientDataSet &TnFisIcmsSTRSRepository::GetCds1921Ent()
{
    return Totais1921(FCds1921Ent, "ENT", "T.TOTALIMPPRESUMIDO, T.TOTALRESSARCIMENTO");
}

TnClientDataSet &TnFisIcmsSTRSRepository::GetCds1921Sai()
{
    // VALIDACOES holds codes separated by semicolons. Wrapping both the list and the code in
    // semicolons makes only whole codes match: code 2 is found in "1;2" but not in "12". The
    // result is 1 or 0 so that GetLstMensagens can count by summing.
    const QString marca = "case when {fn LOCATE(';%1;', ';' || T.VALIDACOES || ';')} > 0 then 1 else 0 end";
    return Totais1921(FCds1921Sai, "SAI",
                      "P.DESCRPRODUTO, T.TOTALIMPEFETIVO, T.TOTALCOMPLEMENTO, " + marca.arg(1) + " as VALID_QTDE_INSUF, " + marca.arg(2)
                          + " as VALID_COMB_SEM_PRECO_MEDIO");
}

void TnFisIcmsSTRSRepository::GetDados1921(std::vector<TnProduto1921> &ajustes)
{
    // The vector isn't cleared here, unlike in GetDadosProdutoApuracao. The amount is the presumed
    // tax for entries and the effective tax for exits.
    const auto juntar = [&](TnClientDataSet &totais, const char *valor) {
        totais.ForEach([&] {
            ajustes.push_back({totais["CODIGOPRODUTO"].AsInteger(), totais["CODIGOOPERACAOFIS"].AsInteger(),
                               totais["CODIGOAJUSTE"].AsString(), totais["DESCROPERACAOFIS"].AsString(), totais[valor].AsFloat()});
        });
    };
    juntar(GetCds1921Ent(), "TOTALIMPPRESUMIDO");
    juntar(GetCds1921Sai(), "TOTALIMPEFETIVO");
}

void TnFisIcmsSTRSRepository::GetDadosProdutoApuracao(std::vector<TnProdutoApuracaoH> &produtos)
{
    produtos.clear();
    TnClientDataSet &entradas = GetCds1921Ent(), &saidas = GetCds1921Sai();
    // The exits drive the result, and each is paired with the entry total of the same product and
    // date. Without such an entry the entry figures and the refund are 0. An entry total that has
    // no exit total yields no row.
    saidas.ForEach([&] {
        const int64_t codigo = saidas["CODIGOPRODUTO"].AsInteger();
        const bool entrou = entradas.FindKey({codigo, saidas["DATATOTAL"].AsVariant()});
        const auto entrada = [&](const char *coluna) { return entrou ? entradas[coluna].AsFloat() : 0; };
        produtos.push_back({codigo, entrada("TOTALQTDE"), entrada("TOTALICMSUNIT"), entrada("TOTALIMPPRESUMIDO"),
                            saidas["TOTALQTDE"].AsFloat(), saidas["TOTALICMSUNIT"].AsFloat(), saidas["TOTALIMPEFETIVO"].AsFloat(),
                            saidas["TOTALCOMPLEMENTO"].AsFloat(), entrada("TOTALRESSARCIMENTO")});
    });
}

TnClientDataSet &TnFisIcmsSTRSRepository::GetDados1923()
{
    if (FCds1923)
        return *FCds1923;
    // One template serves both halves of the union. The key columns get neutral names, and each
    // half fills the columns of the other side with 0, so a reader can treat both kinds of row
    // alike. The product condition goes into the template and thus applies to both halves.
    const QString lado = R"(select T.CODIGOEMPRESA, T.CODIGOESTAB, T.DATATOTAL, T.CHAVELCTOFIS%1 as CHAVELCTOFIS, L.CHAVENFE%1 as CHAVENFE,
            L.DATALCTOFIS, %2 as MOVIMENTO, LP.CODIGOPRODUTO, P.DESCRPRODUTO, T.SEQ, LP.CODIGOCFOP, T.QUANTIDADE,
            %3 as VALORIMPOSTOPRESUMIDO, %4 as VALORIMPOSTOEFETIVO, %5 as VALORUNITPRESUMIDO, %6 as VALORUNITEFETIVO
        from TOTALICMSRSREG1923%1 T
        join LCTOFIS%1PRODUTO LP on LP.CODIGOEMPRESA = T.CODIGOEMPRESA and LP.CHAVELCTOFIS%1 = T.CHAVELCTOFIS%1 and LP.SEQ = T.SEQ
        join LCTOFIS%1 L on L.CODIGOEMPRESA = T.CODIGOEMPRESA and L.CHAVELCTOFIS%1 = T.CHAVELCTOFIS%1
        join PRODUTO P on P.CODIGOEMPRESA = T.CODIGOEMPRESA and P.CODIGOPRODUTO = LP.CODIGOPRODUTO where )"
        + DoPeriodo + DoProduto("LP");
    // MOVIMENTO is 1 for entries and 2 for exits, and as the second sort field it puts the entries
    // of a day before its exits.
    FCds1923 = ExecutarSqlLocal("select * from (" + lado.arg("ENT", "1", "T.VALORIMPOSTOPRESUMIDO", "0", "T.VALORUNIT", "0") + " union all "
                                    + lado.arg("SAI", "2", "0", "T.VALORIMPOSTOEFETIVO", "0", "T.VALORUNIT")
                                    + ") U order by DATALCTOFIS, MOVIMENTO",
                                Periodo());
    return *FCds1923;
}

TnClientDataSet &TnFisIcmsSTRSRepository::GetDadosSubApuracao()
{
    // The period conditions belong to the join, not to the where clause. That way an operation
    // without a total in the period still appears, with a null VALORTOTAL; moved to the where
    // clause they would drop it.
    if (!FCdsSubApuracao)
        FCdsSubApuracao =
            ExecutarSqlLocal("select O.CODIGOOPERACAOFIS, O.DESCROPERACAOFIS, T.VALORTOTAL from OPERACAOFIS O "
                             "left join TOTALICMSRS T on T.CODIGOOPERACAOFIS = O.CODIGOOPERACAOFIS and "
                                 + DoPeriodo + " where O.CODIGOOPERACAOFIS between 101000 and 101999 order by O.CODIGOOPERACAOFIS",
                             Periodo());
    return *FCdsSubApuracao;
}

void TnFisIcmsSTRSRepository::GetLstMensagens(QStringList &mensagens)
{
    static const std::pair<const char *, const char *> marcas[] = {
        {"VALID_QTDE_INSUF", "%1 produtos não possuem quantidades suficientes nas Entradas"},
        {"VALID_COMB_SEM_PRECO_MEDIO",
         "%1 produtos não possuem Preço Médio Ponderado cadastrado. Acesse o caminho Impostos\\ Estaduais\\ "
         "ICMS/Subst. Tributária\\ Ressarcimento ou Complemento do ICMS/ST\\ Cadastro de Preço Médio Ponderado."},
    };
    mensagens.clear();
    // Each flag column is summed over the exit totals, and a sum of 0 leaves its message out.
    for (const auto &[coluna, texto] : marcas)
        if (const int64_t quantos = GetCds1921Sai().Agregar(QString("SUM(%1)").arg(coluna)).AsInteger())
            mensagens << QString(texto).arg(quantos);
}

TnClientDataSet &TnFisIcmsSTRSRepository::GetCdsPrecoMedio()
{
    if (!FCdsPrecoMedio) {
        FCdsPrecoMedio = ExecutarSqlLocal(
            "select CODIGONCMPRODUTO, SEQ, DATAINICIAL, DATAFINAL, VALOR from PRECOMEDIOCONSFINAL order by DATAINICIAL desc");
        // The clone shares the rows but has an index and a position of its own, so the range set
        // by GetPrecoMedio doesn't disturb whoever is reading FCdsPrecoMedio.
        precosPorNCM.CloneCursor(*FCdsPrecoMedio);
        precosPorNCM.SetIndexFieldNames("CODIGONCMPRODUTO;DATAINICIAL DESC");
    }
    return *FCdsPrecoMedio;
}

bool TnFisIcmsSTRSRepository::GetPrecoMedio(const QString &ncm, TDateTime data, double &valor)
{
    // This call is needed even though its result is ignored, because precosPorNCM is only set up
    // when the prices are loaded.
    GetCdsPrecoMedio();
    TnClientDataSet &precos = precosPorNCM;
    precos.SetRange({ncm});
    // The index puts the latest start first, so the first price that holds is the right one. With
    // one price open from 1 January and another from 1 to 31 March, 15 March gets the second and
    // 10 April falls back to the first. When none holds, the result is false and valor keeps what
    // the caller had in it.
    for (precos.First(); !precos.Eof(); precos.Next()) {
        const TDateTime de = precos["DATAINICIAL"].AsDateTime(), ate = precos["DATAFINAL"].AsDateTime();
        // A price without a start date is skipped, while one without an end date counts as still
        // valid. Both limits are inclusive.
        if (de && de <= data && (!ate || ate >= data.Data())) {
            valor = precos["VALOR"].AsFloat();
            return true;
        }
    }
    return false;
}

void TnFisIcmsSTRSRepository::GetCodigoProdutosPara1923(std::vector<int64_t> &produtos) const
{
    // The set holds only the codes passed in; "distinct" already keeps the query from bringing a
    // code twice. New codes go to the end, so the caller's order is kept, and a code of 0 is
    // ignored.
    const std::set<int64_t> conhecidos(produtos.begin(), produtos.end());
    for (const auto vendidos = ExecutarSqlLocal(AoConsumidor("distinct LCP.CODIGOPRODUTO"), Periodo()); !vendidos->Eof(); vendidos->Next())
        if (const int64_t codigo = vendidos->Fields(0).AsInteger(); !conhecidos.contains(codigo))
            produtos.push_back(codigo);
}

std::unique_ptr<TnClientDataSet> TnFisIcmsSTRSRepository::GetLctosEntrada(TDateTime de, TDateTime ate,
                                                                          const std::vector<int64_t> &produtos) const
{
    const QString sql = Itens(
        "ENT", ColunasDoItem("ENT") + ", LCP.VALORUNITARIO, ST.BASECALCULOSUBTRIBUT, ST.BCSTRETIDOANT, ST.ALIQICMSSUPORT", {"1", "2", "3"});
    // DosProdutos would turn an empty list into no filter, so the impossible condition stands in
    // for it and returns a set with the columns but no rows. The dates come from the parameters,
    // not from the period of the repository, so purchases outside it can be searched too.
    return ExecutarSqlLocal(sql + (produtos.empty() ? " and 1 = 0" : DosProdutos(produtos)) + " order by L.DATALCTOFIS desc",
                            {empresa, estab, de, ate});
}

std::unique_ptr<TnClientDataSet> TnFisIcmsSTRSRepository::GetLctosSaida(const std::vector<int64_t> &produtos) const
{
    return ExecutarSqlLocal(AoConsumidor(ColunasDoItem("SAI")) + DosProdutos(produtos), Periodo());
}

void TnFisIcmsSTRSRepository::ExcluirDadosTabelas()
{
    // The check comes before the transaction is opened, so an exception from it leaves the tables
    // untouched.
    ServicoArquivoMorto().VerificaPeriodo(empresa, inicio, fim);
    TnTransacao transacao;
    // The four tables are emptied under a single commit. DoProduto isn't applied, so the rows of
    // every product in the period go, even when the repository was created for one product.
    for (const char *tabela : {"TOTALICMSRSREG1923ENT", "TOTALICMSRSREG1923SAI", "TOTALICMSRSREG1921ENT", "TOTALICMSRSREG1921SAI"})
        ExecutarSQLDireto(QString("delete from %1 T where ").arg(tabela) + DoPeriodo, Periodo());
    transacao.Commit();
}

void TnFisIcmsSTRSRepository::Gravar1921(TnClientDataSet &totais)
{
    const QString comuns =
        "CODIGOEMPRESA, CODIGOESTAB, DATATOTAL, CODIGOPRODUTO, CODIGOOPERACAOFIS, CODIGOAJUSTE, TOTALQTDE, TOTALICMSUNIT, ";
    // Builds the values in the order of the insert: the six fixed ones first, then the given
    // source columns, which must follow the rest of the column list one by one. The source names
    // differ from the target names, as with TOTALQTDESAIDAS going to TOTALQTDE.
    const auto linha = [&](int operacao, const char *ajuste, std::initializer_list<const char *> colunas) {
        VariantList valores{totais["CODIGOEMPRESA"].Value(),
                            totais["CODIGOESTAB"].Value(),
                            totais["DATATOTAL"].Value(),
                            totais["CODIGOPRODUTO"].Value(),
                            operacao,
                            ajuste};
        for (const char *coluna : colunas)
            valores.push_back(totais[coluna].Value());
        return valores;
    };
    TnTransacao transacao;
    // Each row of totais becomes one exit total and one entry total with the same product and
    // date, which is the pairing GetDadosProdutoApuracao relies on when reading them back.
    totais.ForEach([&] {
        InsertRegistro(
            "TOTALICMSRSREG1921SAI", comuns + "TOTALIMPEFETIVO, TOTALCOMPLEMENTO, VALIDACOES",
            linha(74600, "RS001920", {"TOTALQTDESAIDAS", "TOTALICMSUNITSAI", "TOTALIMPEFETIVO", "TOTALCOMPLEMENTO", "VALIDACOES"}));
        InsertRegistro("TOTALICMSRSREG1921ENT", comuns + "TOTALIMPPRESUMIDO, TOTALRESSARCIMENTO",
                       linha(74607, "RS021922", {"TOTALQTDEENTRADAS", "TOTALICMSUNITENT", "TOTALIMPPRESUMIDO", "TOTALRESSARCIMENTO"}));
    });
    transacao.Commit();
}

void TnFisIcmsSTRSRepository::Gravar1923Ent(TnClientDataSet &itens) { Gravar1923(itens, "ENT", "VALORIMPOSTOPRESUMIDO", FSeqTotal1923Ent); }

void TnFisIcmsSTRSRepository::Gravar1923Sai(TnClientDataSet &itens) { Gravar1923(itens, "SAI", "VALORIMPOSTOEFETIVO", FSeqTotal1923Sai); }

}
