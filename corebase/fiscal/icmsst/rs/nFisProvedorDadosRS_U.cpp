/*
 * Supplies the calculation with its rows, read a month at a time, and keeps the optional
 * calculation log. DoMes stores each month's result under its first day, so a month is queried
 * once per kind of row and later calls get the same set. C180 and C186 rows are computed from the
 * query results when their month is first requested, and a C186 row takes values from the C180 row
 * of its purchase, which can load another month. DoProduto and Cursor give indexed views of these
 * sets without copying rows. Log lines gather in memory by key until SalvarLog writes them to a
 * numbered file.
 */
#include "nFisProvedorDadosRS_U.h"
#include "nArquivoDeDados.h"
#include "nArquivoInteiro.h"
#include "nDateUtil.h"
#include "nFisColunasDeTrabalho_U.h"
#include "nUtil.h"
#include <QCoreApplication>
#include <QDir>

using namespace nFisColunasDeTrabalho_U;

namespace nFisRepositorioRessarcComplemRS_U {

double Round6(double valor) { return RoundValor(valor, 6); }

// A factor that isn't positive counts as 1, so the quantity stays in the unit of the invoice.
double Fator(const TField &campo) { return campo.AsFloat() > 0 ? campo.AsFloat() : 1; }

// Tests the factor the same way as Fator, so the unit always matches the quantity from
// QuantidadeConvertida. The text is cut to six characters.
QString UnidadeConvertida(const TnClientDataSet &item)
{
    const bool convertida = item["FATOR"].AsFloat() > 0;
    return item[convertida ? "UNIDADEPRODUTO" : "UNIDADEMEDIDA"].AsString().left(6);
}

// 3 boxes with a factor of 12 give 36 units; without a factor they remain 3.
double QuantidadeConvertida(const TnClientDataSet &item) { return Round6(item["QUANTIDADE"].AsFloat() * Fator(item["FATOR"])); }

// Fills the columns that C180 and C186 rows have in common; saida selects the source key and the
// name of the item number column. Those assigned directly must exist in the model set.
void Identificar(TnClientDataSet &linha, const char *registro, bool saida, const TnClientDataSet &item)
{
    linha["REG"] = registro;
    linha["CHAVELCTOFIS"] = item[saida ? "CHAVELCTOFISSAI" : "CHAVELCTOFISENT"];
    linha[saida ? "NUM_ITEM" : "SEQ_PRODUTO"] = item["SEQ"];
    GravarSeExiste(linha, "IND_OPER", int(saida));
    GravarSeExiste(linha, "TemColunasObrigSemValor", "Não");
    GravarSeExiste(linha, "NUMERO_NF", item["NUMERONF"].Value());
    GravarSeExiste(linha, "CODIGO_PRODUTO", item["CODIGOPRODUTO"].Value());
    GravarSeExiste(linha, "DESCRITEM", item["DESCRPRODUTO"].Value());
    GravarSeExiste(linha, "COD_ITEM", item["REFERENPRODUTO"].Value());
}

// A null date is still copied to the main column but leaves the text column unset. 5 March 2021
// becomes "05032021".
void GravarData(TnClientDataSet &linha, const QString &coluna, const TField &data)
{
    linha[coluna] = data;
    if (!data.IsNull())
        GravarSeExiste(linha, coluna + "_Sped", FormatDateTime("ddmmyyyy", data.AsDateTime()));
}

// Any date of a month leads to the same entry: 3 May and 28 May both use 1 May. The reader runs
// only when the month is absent, and if it throws, nothing is stored and the next call tries
// again. The sets are held by pointer, so references already handed out stay valid while other
// months are added.
template <class Leitura>
static TnClientDataSet &DoMes(std::map<TDateTime, std::unique_ptr<TnClientDataSet>> &meses, TDateTime data, Leitura ler)
{
    const TDateTime mes = StartOfTheMonth(data);
    auto lido = meses.find(mes);
    if (lido == meses.end())
        lido = meses.emplace(mes, ler()).first;
    return *lido->second;
}

static std::unique_ptr<TnClientDataSet> ComoOModelo(const TnClientDataSet &modelo)
{
    auto dados = std::make_unique<TnClientDataSet>();
    // These are working rows that are never sent back to the database, so no change log is kept
    // for them.
    dados->nLogChanges = false;
    CopiarColunasCDS(modelo, *dados);
    return dados;
}

/// A further cursor over the rows, made and ordered once.
static TnClientDataSet &Cursor(std::map<const TnClientDataSet *, TnClientDataSet> &cursores, TnClientDataSet &dados, const char *ordem)
{
    // The address of the set is the key, so the set must stay where it is for as long as the map
    // is used. The order is applied only when the cursor is created; a different order for the
    // same set needs a map of its own, as c180PorItem and porProduto have.
    const auto [lugar, novo] = cursores.try_emplace(&dados);
    if (novo) {
        lugar->second.CloneCursor(dados);
        lugar->second.SetIndexFieldNames(ordem);
    }
    return lugar->second;
}

// Loads the inventory of the whole month of that date and looks the product up in it. The month
// becomes the current one even when the product isn't found, so the row may be read only after a
// true result. The lookup by product depends on the order by of the query.
bool TnControleInventario::Procurar(int64_t produto, TDateTime data)
{
    atual = &DoMes(meses, data, [&] {
        return ExecutarSQL(
            "select CODIGOPRODUTO, DATAINVENT, QTDEESTOQUE, VALORMEDIOICMS, VALORMEDIOBCICMSST, VALORMEDIOICMSST from LCTOINV "
            "where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAINVENT between :DE and :ATE and MOTIVOINVENTARIO = 6 "
            "order by CODIGOPRODUTO, DATAINVENT",
            {empresa, estab, StartOfTheMonth(data), EndOfTheMonth(data).Data()});
    });
    return atual->FindKey({produto});
}

static QDir PastaDoLog() { return QDir::temp().filePath("logs_C18x"); }

// Logging is switched on by an entry named gerar.log.c185 next to the executable. Qt knows that
// folder only once an application object exists, so without one the log stays off.
TnProvedorDados::TnProvedorDados(int64_t empresa, int64_t estab, const TnClientDataSet &modeloC180, const TnClientDataSet &modeloC186)
    : empresa(empresa), estab(estab), modeloC180(modeloC180), modeloC186(modeloC186), inventario(empresa, estab),
      gerarLog(QCoreApplication::instance() && QDir(QCoreApplication::applicationDirPath()).exists("gerar.log.c185"))
{
    // AppendRecord in CarregarCdsC181 passes its values by position, so the order of these columns
    // matters. The index on key and item number is what its duplicate check searches.
    CriarColunas(devolucoes,
                 {{"CHAVELCTOFIS", ftLargeint},
                  {"NUMERONF", ftLargeint},
                  {"SEQ", ftInteger},
                  {"CODIGOPRODUTO", ftLargeint},
                  {"DATALCTOFIS", ftDate},
                  {"DATALCTOFISREF", ftDate},
                  {"QUANT_CONV", ftFloat},
                  {"VL_UNIT_ICMS_OP_ESTOQUE_CONV_SAIDA", ftFloat},
                  {"VL_UNIT_ICMS_ST_ESTOQUE_CONV_SAIDA", ftFloat}},
                 "CHAVELCTOFIS;SEQ");
    CriarColunas(cache, {{"CHAVELCTOFISSAI", ftLargeint}, {"SEQ", ftInteger}, {"VALOROP", ftFloat}, {"VALORST", ftFloat}},
                 "CHAVELCTOFISSAI;SEQ");
    if (gerarLog) {
        // Anybody can leave a link in the temporary folder; what it points to isn't ours to delete.
        if (const QString pasta = PastaDoLog().path(); QFileInfo(pasta).isSymLink())
            QFile::remove(pasta);
        // Files left by an earlier run are removed, so that the folder holds only what this
        // provider writes.
        PastaDoLog().removeRecursively();
        PastaDoLog().mkpath(".");
    }
}

std::unique_ptr<TnClientDataSet> TnProvedorDados::Consultar(const QString &sql, TDateTime data) const
{
    return ExecutarSQL(sql, {empresa, estab, StartOfTheMonth(data), EndOfTheMonth(data).Data()});
}

TnClientDataSet &TnProvedorDados::CarregarCdsC181Banco(TDateTime data)
{
    return DoMes(c181Banco, data, [&] { return Consultar(TnGeradorSql::GetSQLC181(false), data); });
}

TnClientDataSet &TnProvedorDados::CarregarCdsC185Banco(TDateTime data)
{
    return DoMes(c185Banco, data, [&] {
        auto itens = Consultar(TnGeradorSql::GetSqlC185(false), data);
        // CarregarDadosItem finds items by these two fields, in this order.
        itens->SetIndexFieldNames("CHAVELCTOFISSAI;SEQ");
        return itens;
    });
}

TnClientDataSet &TnProvedorDados::CarregarCdsC180(TDateTime data)
{
    return DoMes(c180, data, [&] {
        auto linhas = ComoOModelo(modeloC180);
        for (const auto item = Consultar(TnGeradorSql::GetSQLC180(), data); !item->Eof(); item->Next()) {
            TnEdicao edicao(*linhas, TnEdicao::Nova);
            CalcularC180(*item, *linhas);
            edicao.Post();
        }
        return linhas;
    });
}

// Turns a purchase item into unit values per converted quantity. Amounts stated on the invoice
// have priority, and the rate is used only where they are missing. The order of the steps matters:
// price and base feed the estimate of own ICMS, and that in turn feeds the estimate of ICMS-ST.
void TnProvedorDados::CalcularC180(const TnClientDataSet &item, TnClientDataSet &linha)
{
    constexpr int RetidoPeloRemetente = 11400;
    const auto valor = [&](const char *coluna) { return item[coluna].AsFloat(); };
    const double quantidade = QuantidadeConvertida(item), aliquota = valor("ALIQICMS") / 100;
    const auto unitario = [&](const char *coluna) { return Dividir(valor(coluna), quantidade); };

    Identificar(linha, "C180", false, item);
    linha["DATALCTOFIS"] = item["DATALCTOFIS"];
    const bool doDeclarante = valor("VALORSUBTRIBUT") > 0 && item["CODIGOOPERACAOFIS"].AsInteger() != RetidoPeloRemetente;
    // Tax withheld earlier takes precedence and gives 2, even when VALORSUBTRIBUT is filled too.
    // Otherwise a positive VALORSUBTRIBUT gives 3, unless the operation is RetidoPeloRemetente,
    // and the remaining cases give 1.
    linha["COD_RESP_RET"] = valor("VALORSTRETIDOANT") > 0 ? 2 : doDeclarante ? 3 : 1;
    linha["QUANT_CONV"] = quantidade;
    linha["UNID"] = item["UNIDADEPRODUTO"].AsString().left(6);

    // Additional costs are added and reductions taken off before dividing: 100 + 5 + 10 + 0 - (3 +
    // 2) over 10 units gives 11.00.
    const double preco = Round6(Dividir(valor("VALORTOTAL") + valor("VALORDESPESA") + valor("VLRFRETE") + valor("VLRSEGURO")
                                            - (valor("VALORDESCONTO") + valor("ABATNAOTRIB")),
                                        quantidade));
    const double base = Round6(unitario(valor("BASECALCULOSUBTRIBUT") != 0 ? "BASECALCULOSUBTRIBUT" : "BCSTRETIDOANT"));
    double proprio = unitario("VALORICMSPROP");
    if (proprio <= 0)
        proprio = unitario("VALORICMSSUBSTITUIDO");
    // When neither amount is on the invoice, own ICMS is the rate on the lower of price and ST
    // base: 17% with a price of 11 and a base of 15 gives 1.87.
    proprio = Round6(proprio > 0 ? proprio : aliquota * std::min(preco, base));

    // VALORSUBTRIBUT is used only together with VALORICMSPROP, and VALORSTRETIDOANT only together
    // with VALORICMSSUBSTITUIDO, so a withheld amount without its matching own tax is ignored and
    // the estimate below applies.
    double retido = valor("VALORICMSPROP") > 0 ? unitario("VALORSUBTRIBUT") : 0;
    if (retido == 0 && valor("VALORICMSSUBSTITUIDO") > 0)
        retido = unitario("VALORSTRETIDOANT");
    if (retido <= 0) {
        // The estimate is the tax presumed on the ST base less own ICMS: 15 * 0.17 = 2.55, less
        // 1.87, leaves 0.68. These lines are logged under one common key because they belong to a
        // purchase and not to an exit item.
        const double presumido = Round6(base * aliquota);
        retido = presumido - proprio;
        RegistrarLogCalculo(1, "zz outros",
                            QString("c180 NF %1 SEQ %2:  ALIQ=%3,  parte1=%4,  menos=%5, resultado=%6")
                                .arg(item["NUMERONF"].AsString(), item["SEQ"].AsString(), NumeroParaTexto(aliquota),
                                     NumeroParaTexto(presumido), NumeroParaTexto(proprio), NumeroParaTexto(Round6(retido))));
    }
    linha["VL_UNIT_CONV"] = preco;
    linha["VL_UNIT_BC_ICMS_ST_CONV"] = base;
    linha["VL_UNIT_ICMS_OP_CONV"] = proprio;
    linha["VL_UNIT_ICMS_ST_CONV"] = Round6(retido);
    linha["VL_UNIT_FCP_ST_CONV"] = Round6(unitario("VALORFCPSTRETIDOANT"));
    linha["COD_DA"] = item["COD_DA"];
    linha["NUM_DA"] = item["NUM_DA"];
}

TnClientDataSet &TnProvedorDados::CarregarCdsC186(TDateTime data)
{
    return DoMes(c186, data, [&] {
        auto linhas = ComoOModelo(modeloC186);
        std::pair<int64_t, int64_t> anterior;
        for (const auto item = Consultar(TnGeradorSql::GetSQLC186(), data); !item->Eof(); item->Next()) {
            // An item is returned once, however many lines of the entries have its product.
            const std::pair chave((*item)["CHAVELCTOFISSAI"].AsInteger(), (*item)["SEQ"].AsInteger());
            // Only the previous row is compared, so the query must deliver the rows of one item
            // next to each other. The key is exchanged before the test in every case. The check
            // for an empty set lets the first row through even if its key equals the initial
            // zeros.
            if (std::exchange(anterior, chave) == chave && !linhas->IsEmpty())
                continue;
            TnEdicao edicao(*linhas, TnEdicao::Nova);
            CalcularC186(*item, *linhas);
            edicao.Post();
        }
        return linhas;
    });
}

void TnProvedorDados::CalcularC186(const TnClientDataSet &item, TnClientDataSet &linha)
{
    const auto valor = [&](const char *coluna) { return item[coluna].AsFloat(); };
    Identificar(linha, "C186", true, item);
    linha["DATALCTOFISSAI"] = item["DATALCTOFIS"];
    linha["CST_ICMS"] = PreencherEsquerda(item["CODIGOSITUACAOTRIBUT"].AsString(), 3);
    linha["CFOP"] = item["CODIGOCFOP"].AsString().left(4);
    linha["COD_MOT_REST_COMPL"] = item["CODMOTIVORESTCOMPLSPED"];
    linha["QUANT_CONV"] = QuantidadeConvertida(item);
    linha["UNID"] = UnidadeConvertida(item);

    linha["COD_MOD_ENTRADA"] = item["CDMODELOENT"];
    // Model 55 is identified by its access key alone; other models need series and number.
    if (item["CDMODELOENT"].AsString() == "55")
        linha["CHV_DFE_ENTRADA"] = item["CHAVENFEENT"];
    else {
        linha["SERIE_ENTRADA"] = item["SERIENFENT"];
        linha["NUM_DOC_ENTRADA"] = item["NUMERONFENT"];
    }
    GravarData(linha, "DT_DOC_ENTRADA", item["DATALCTOFISENT"]);
    linha["NUM_ITEM_ENTRADA"] = item["SEQ_ENT"];

    const auto gravar = [&](double preco, double proprio, double base, double retido, double fcp) {
        linha["VL_UNIT_CONV_ENTRADA"] = Round6(preco);
        linha["VL_UNIT_ICMS_OP_CONV_ENTRADA"] = Round6(proprio);
        linha["VL_UNIT_BC_ICMS_ST_CONV_ENTRADA"] = Round6(base);
        linha["VL_UNIT_ICMS_ST_CONV_ENTRADA"] = Round6(retido);
        linha["VL_UNIT_FCP_ST_CONV_ENTRADA"] = Round6(fcp);
    };
    const TDateTime entrada = item["DATALCTOFISENT"].AsDateTime();
    // Purchases before 2021 take their averages from the LI2 columns and not from a C180 row. The
    // price is derived as the share of the ST base that own ICMS has in the total tax: a base of
    // 15 with 1.70 of own ICMS and 0.85 of ST gives 15 * 1.70 / 2.55 = 10.
    if (entrada < EncodeDate(2021, 1, 1)) {
        const double base = valor("LI2_VALORMEDIOBCICMSST"), proprio = valor("LI2_VALORMEDIOICMS"), retido = valor("LI2_VALORMEDIOICMSST");
        gravar(Dividir(base * proprio, proprio + retido), proprio, base, retido, valor("LI2_VALORMEDIOFCP"));
        return;
    }
    // The purchase may lie in another month than the return, and that month is then loaded here.
    // This cursor is separate from those of DoProduto, so the search doesn't disturb a product
    // range in use.
    TnClientDataSet &compra = Cursor(c180PorItem, CarregarCdsC180(entrada), "CHAVELCTOFIS;SEQ_PRODUTO");
    const bool achou = compra.FindKey({item["CHAVELCTOFISENT"].Value(), item["SEQ_ENT"].AsString()});
    const auto daCompra = [&](const char *coluna) { return achou ? compra[coluna].AsFloat() : 0; };
    const double quantidade = valor("QUANTIDADEENT") * Fator(item["FATOR_ENT"]);
    // If the C180 row isn't found, price, own ICMS and ST are 0, whereas the base and the FCP come
    // from the purchase item itself and are filled regardless.
    gravar(daCompra("VL_UNIT_CONV"), daCompra("VL_UNIT_ICMS_OP_CONV"),
           Dividir(valor(valor("BASECALCULOSUBTRIBUTENT") > 0 ? "BASECALCULOSUBTRIBUTENT" : "BCSTRETIDOANTENT"), quantidade),
           daCompra("VL_UNIT_ICMS_ST_CONV"), Dividir(valor("VALORFCPSTRETIDOANTENT"), quantidade));
}

// Returns the shared cursor of the set, limited to the product and placed on its first row.
// Another call for the same set moves that same cursor, so a loop over it must not ask for a
// second product before it ends.
TnClientDataSet &TnProvedorDados::DoProduto(TnClientDataSet &dados, int64_t produto)
{
    TnClientDataSet &cursor = Cursor(porProduto, dados, dados.FindField("CODIGO_PRODUTO") ? "CODIGO_PRODUTO" : "CODIGOPRODUTO");
    cursor.SetRange({produto});
    cursor.First();
    return cursor;
}

std::unique_ptr<TnClientDataSet> TnProvedorDados::ConsultarC181Novos(int64_t produto, TDateTime data)
{
    TnClientDataSet &doProduto = DoProduto(CarregarCdsC181Banco(data), produto);
    // The caller goes back into the calculation while walking these rows, which can move the
    // shared cursor of the same month. A copy keeps its loop unaffected.
    auto copia = ComoOModelo(doProduto);
    // A return without an original sale date is left out, and so is one sold on the same day or
    // later. Since each step goes to a strictly earlier date, the recursion in CarregarCdsC181
    // comes to an end.
    for (; !doProduto.Eof(); doProduto.Next())
        if (const TDateTime saida = doProduto["SAIDA_DATALCTOFIS"].AsDateTime(); saida && saida < data) {
            TnEdicao edicao(*copia, TnEdicao::Nova);
            SincronizeDataSetValues(doProduto, *copia);
            edicao.Post();
        }
    copia->First();
    return copia;
}

void TnProvedorDados::RegistrarLogCalculo(int nivel, const QString &chave, const QString &descricao, std::optional<double> valor)
{
    if (!gerarLog)
        return;
    log[chave] << QString(nivel, '\t') + descricao + (valor ? ": " + FormatFloat("0.000000", *valor) : QString());
    // Once more than 200,000 lines are held, the next line of level 1 triggers the writing, so a
    // run of detail lines isn't interrupted. The lines of one key can therefore be spread over two
    // files.
    if (++linhasDoLog > 200'000 && nivel == 1)
        SalvarLog();
}

void TnProvedorDados::SalvarLog()
{
    if (!gerarLog)
        return;
    QSaveFile arquivo(PastaDoLog().filePath(QString("log_C18X_%1.txt").arg(arquivoDoLog)));
    if (arquivo.open(QIODevice::WriteOnly | QIODevice::Text))
        for (const auto &[chave, linhas] : log)
            arquivo.write(QString("\n\n" + chave + "\n" + linhas.join('\n') + "\n").toUtf8());
    // On failure the exception leaves before the counters are reset, so the lines and the file
    // number are kept and a later call can write them again.
    if (!arquivo.isOpen() || !Concluir(arquivo))
        throw Exception(QString("Não foi possível gravar o arquivo \"%1\": %2").arg(arquivo.fileName(), arquivo.errorString()));
    ++arquivoDoLog;
    log.clear();
    linhasDoLog = 0;
}

}
