/*
 * Declares the parameters of a run, builds the output table and walks the period month by month,
 * calling the steps that are switched on. Executar sets the flags from the parameters, rebuilds
 * the output, lets GerarMeses fill it and then hides the variables left at zero. The withheld
 * taxes are loaded here too: both sides go through CopiarRetidos, which shares an exit's amounts
 * among its CFOPs before writing rows. DataModuleCreate has to come first, since it creates the
 * list of configured pairs that the row filter searches.
 */
#include "nFisDPGerarBaseCalculoPrincipal_U.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nDateUtil.h"
#include "nFisSfuncoesDivisao_U.h"
#include "nSemControles.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"

namespace nFisDPGerarBaseCalculoPrincipal_U {

// ---- parameters

void TnFisDPGerarBaseCalculoPrincipal::Declarar(const QString &nome, const TnPropriedades &propriedades)
{
    // The first declaration wins, so a descendant that declares a name before this class does
    // keeps its own properties.
    if (!ParamExists(nome))
        AddParam(nome, propriedades);
}

void TnFisDPGerarBaseCalculoPrincipal::DeclararOpcao(const QString &nome, const QString &caption, bool visivel)
{
    Declarar(nome,
             {{"Dicionario", "DICSIMNAO"},
              {"DisplayLabel", caption},
              {"Size", 0},
              {"CustomConstraint", ""},
              {"DefaultExpression", "'0'"},
              {"Visible", visivel}});
}

void TnFisDPGerarBaseCalculoPrincipal::DataModuleCreate()
{
    TnDMPowerParamGrid::DataModuleCreate();
    // Set before the parameters below are declared, after the inherited setup has run.
    NaoCriarTrans = true;
    const auto exigir = [this](const char *nome, const char *dicionario, const char *caption, const QString &hint,
                               const TnPropriedades &outras = {}) {
        // The four common properties come first and those of the caller are appended, so a call
        // only names what is particular to it.
        TnPropriedades todas = {{"Dicionario", dicionario}, {"DisplayLabel", caption}, {"Hint", hint}, {"Required", true}};
        todas.insert(todas.end(), outras.begin(), outras.end());
        Declarar(nome, todas);
    };
    exigir("pCodigoEmpresa", "CODIGOEMPRESA", "Empresa", "Informe a empresa para filtro");
    Declarar("pCodigoEstab", {{"Dicionario", "CODIGOESTAB"}, {"Hint", "Informe as filiais para filtro"}, {"LinkLookupMultiSelecao", true}});
    exigir("pDataInicial", "DICDATA", "Data Inicial", "Informe a data inicial para filtro",
           {{"DefaultExpression", "DataLctoFis_MAIORIGUAL"}});
    exigir("pDataFinal", "DICDATA", "Data Final", "Informe a data final para filtro: o mês dela conta inteiro",
           {{"DefaultExpression", "DataLctoFis_MENORIGUAL"}});
    Declarar("pCodigoCFOP",
             {{"DisplayLabel", "Natureza"},
              {"Hint", "Informe as naturezas para filtro"},
              {"TipoControle", "ntcLinkEdit"},
              {"LinkKeyFields", "CODIGOCFOP"},
              {"LinkLookupDataSetNome", "nFisDCCFOP"},
              {"LinkLookupResultField", "DESCRCFOP"},
              {"LinkLookupMultiSelecao", true}});
    static constexpr const char *chaves[][3] = {{"pEntrada", "Entrada", "Entrada"},
                                                {"pSaida", "Saída", "Saídas"},
                                                {"pEntradaRet", "Entrada Retidos", "Entrada Retidos"},
                                                {"pSaidaRet", "Saída Retido", "Saída Retidos"}};
    for (const auto &[nome, caption, valores] : chaves)
        exigir(nome, "DICSIMNAO", caption, QString("Informe se deseja carregar os valores de ") + valores);
    // Only callers set these: the first two are steps of descendants, and PIS and COFINS are always there.
    for (const auto &[nome, caption] : {std::pair{"pDuplicataEnt", "Duplicata Entrada"},
                                        {"pDuplicataSai", "Duplicata Saída"},
                                        {"pCarregarPISCOFINSOutros", "Carregar PISCOFINSOutros"}})
        DeclararOpcao(nome, caption, false);
    Declarar("pRegimeApuracao", {{"Visible", false}});

    cdsConfigCFOP.nLogChanges = false;
    // The field order matches the index set below, and FindKey takes its values in that same
    // order: establishment, then CFOP.
    cdsConfigCFOP.FieldDefs = {{"CodigoEstab", ftInteger}, {"CodigoCFOP", ftInteger}};
    cdsConfigCFOP.CreateDataSet();
    cdsConfigCFOP.SetIndexFieldNames("CodigoEstab;CodigoCFOP");
}

void TnFisDPGerarBaseCalculoPrincipal::IniciarParams()
{
    for (const char *nome : {"pCodigoEmpresa", "pDataInicial", "pDataFinal", "pCodigoEstab", "pCodigoCFOP"})
        Param(nome) = "";
    // Some of these exist only where a descendant declares them, such as
    // pIgnorarVendaConsumidorFinal, hence the check before each is written.
    for (const char *nome : {"pEntrada", "pSaida", "pEntradaRet", "pSaidaRet", "pDuplicataEnt", "pDuplicataSai", "pRegimeApuracao",
                             "pIgnorarVendaConsumidorFinal"})
        if (ParamExists(nome))
            Param(nome) = "0";
}

QString TnFisDPGerarBaseCalculoPrincipal::Filtro(const QString &aliasEstab, const QString &aliasCFOP) const
{
    // Callers append the result straight after a finished where condition. Without a CFOP alias
    // only the establishments are restricted, and whoever needs the CFOP filter must apply it to
    // the rows later.
    return FiltroInclusion(aliasEstab + ".CODIGOESTAB", Param("pCodigoEstab").AsString())
        + (aliasCFOP.isEmpty() ? QString() : FiltroInclusion(aliasCFOP + ".CODIGOCFOP", Param("pCodigoCFOP").AsString()));
}

// ---- the configured CFOPs

void TnFisDPGerarBaseCalculoPrincipal::CarregarConfigCFOP(TnClientDataSet &pares)
{
    // The list is replaced, not extended. Pairs are copied as they come, and a source without rows
    // leaves the list empty, which Configurado reads as no restriction.
    LimparCDS(cdsConfigCFOP);
    for (pares.First(); !pares.Eof(); pares.Next())
        cdsConfigCFOP.AppendRecord({pares["CodigoEstab"].AsInteger(), pares["CodigoCFOP"].AsInteger()});
}

void TnFisDPGerarBaseCalculoPrincipal::CarregarConfigCFOP(TnClientDataSet &pares, const QString &campoCFOP, const QString &campoEstab)
{
    LimparCDS(cdsConfigCFOP);
    // The pair is built in index order, establishment first although the CFOP field comes first
    // among the arguments, so the same value serves both the search and the new record.
    for (pares.First(); !pares.Eof(); pares.Next())
        if (const VariantList par{pares[campoEstab].AsInteger(), pares[campoCFOP].AsInteger()}; !cdsConfigCFOP.FindKey(par))
            cdsConfigCFOP.AppendRecord(par);
}

bool TnFisDPGerarBaseCalculoPrincipal::Configurado(int64_t estab, int64_t cfop)
{
    // The empty test has to come first: without it a run with no configuration would drop every
    // row.
    return cdsConfigCFOP.IsEmpty() || cdsConfigCFOP.FindKey({estab, cfop});
}

// ---- the output

void TnFisDPGerarBaseCalculoPrincipal::PrepararCDS()
{
    // The temporary data module lives until the end of this whole statement, so the reference to
    // its cdsVarFis stays valid while CriarSaida reads the fields.
    CriarSaida({{"ORIGEM", "Origem", ftString, 1},
                {"CODIGOESTAB", "Filial", ftSmallint},
                {"CODIGOCFOP", "Natureza", ftInteger},
                {"ALIQUOTA", "Alíquota", ftFloat}},
               nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().cdsVarFis);
}

void TnFisDPGerarBaseCalculoPrincipal::CriarSaida(std::initializer_list<TnColuna> colunas, const TnClientDataSet &variaveis)
{
    // A module can run more than once, so the fields of the previous run go before new ones are
    // added.
    nClientDataSet.LimparCampos();
    for (const TnColuna &coluna : colunas)
        nClientDataSet.AddField(coluna.Nome, coluna.Tipo, coluna.Tamanho).DisplayLabel = coluna.Caption;
    for (int i = 0; i < variaveis.FieldCount(); ++i) {
        // The type ftFMTBcd also marks a column as a variable: OcultarColunasVazias recognises
        // them by it. A fixed column of this type would be hidden when empty as well.
        TField &campo = nClientDataSet.AddField(variaveis.Fields(i).FieldName, ftFMTBcd, 18, 2);
        campo.DisplayLabel = variaveis.Fields(i).DisplayLabel;
        campo.DisplayFormat = variaveis.Fields(i).DisplayFormat;
    }
    // Every layout passed in must include ORIGEM, CODIGOESTAB and CODIGOCFOP, because they are
    // looked up by name from here on.
    nClientDataSet["ORIGEM"].Definicao.NomesValores = {{"Entrada", "A"}, {"Saída", "B"}, {"Entrada Retido", "C"}, {"Saída Retido", "D"}};
    nClientDataSet.CreateDataSet();
    // The positions are kept so that row loops need no search by name. They hold only for this
    // layout and are taken again at each run.
    ixOrigem = nClientDataSet["ORIGEM"].Index();
    ixCodigoEstab = nClientDataSet["CODIGOESTAB"].Index();
    ixCodigoCFOP = nClientDataSet["CODIGOCFOP"].Index();
}

void TnFisDPGerarBaseCalculoPrincipal::EditarLinha(const VariantList &chave)
{
    // The search uses the current index, so the caller sets IndexFieldNames first and gives the
    // values in that order. Either way the row is left in edition and the caller posts it.
    if (nClientDataSet.FindKey(chave)) {
        nClientDataSet.Edit();
        return;
    }
    nClientDataSet.Append();
    // The index names tell which field each value belongs to. With "ORIGEM;CODIGOESTAB" and the
    // values "A" and 3, the new row gets ORIGEM "A" and CODIGOESTAB 3.
    const QStringList campos = nClientDataSet.IndexFieldNames().split(u';');
    for (size_t i = 0; i < chave.size(); ++i)
        nClientDataSet[campos[qsizetype(i)]] = chave[i];
}

void TnFisDPGerarBaseCalculoPrincipal::nMergeChangeLog(TnClientDataSet &dados)
{
    // The counter is shared by all instances and datasets and counts calls, not rows of one table.
    // The 201st call merges and restarts it, so a loop may end with changes still in the log and
    // must merge once more itself.
    static int gravadas = 0;
    if (++gravadas > 200) {
        dados.MergeChangeLog();
        gravadas = 0;
    }
}

/// Of some seventy variables a month fills a handful.
void TnFisDPGerarBaseCalculoPrincipal::OcultarColunasVazias()
{
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        if (TField &campo = nClientDataSet.Fields(i); campo.DataType == ftFMTBcd) {
            // Each variable starts hidden and a single row with a nonzero amount, negative
            // included, brings it back. Columns of other types keep their visibility.
            campo.Visible = false;
            nClientDataSet.EmTodas([&] { campo.Visible = campo.Visible || campo.AsFloat() != 0; });
        }
}

// ---- the run

void TnFisDPGerarBaseCalculoPrincipal::CarregarMovimento(TnCursor &cursor, const QString &sql, const VariantList &valores)
{
    CarregarSQL(cursor, sql, valores);
}

void TnFisDPGerarBaseCalculoPrincipal::Executar()
{
    TnDMPowerParamGrid::Executar();
    // Both flags are read once per run, before any step, so the steps must not expect a later
    // change of the parameters to count.
    FRegimeCaixa = Param("pRegimeApuracao").AsString() == "2";
    FIgnorarVendaConsumidorFinal = Ligado("pIgnorarVendaConsumidorFinal");

    const TnSemControles semControles(nClientDataSet);
    // This is virtual and creates the fields, so it comes before anything that touches rows or the
    // cached positions.
    PrepararCDS();
    LimparCDS(nClientDataSet);
    GerarMeses();
    // Hiding columns only matters to a grid, so a run without a form skips the scan of every row
    // for each variable.
    if (Form())
        OcultarColunasVazias();
    nClientDataSet.First();
}

void TnFisDPGerarBaseCalculoPrincipal::GerarMeses()
{
    using Eu = TnFisDPGerarBaseCalculoPrincipal;
    // The table order is the order of the steps within a month. Calls through these pointers are
    // still virtual, so a descendant's override is the one that runs.
    static constexpr std::pair<const char *, void (Eu::*)(int64_t, TDateTime, TDateTime)> passos[] = {
        {"pEntrada", &Eu::GerarEntrada},
        {"pSaida", &Eu::GerarSaida},
        {"pEntradaRet", &Eu::GerarEntradaRetido},
        {"pSaidaRet", &Eu::GerarSaidaRetido},
        {"pDuplicataEnt", &Eu::GerarDuplicataEntrada},
        {"pDuplicataSai", &Eu::GerarDuplicataSaida}};
    const int64_t empresa = Param("pCodigoEmpresa").AsInteger();
    const TDateTime fim = Param("pDataFinal").AsDate();
    // Only the first month can start midway; the next ones start on day 1 and all run to the
    // month's end. From 10 January to 5 March gives 10 to 31 January, all of February and all of
    // March. A start after the end runs nothing.
    for (TDateTime dia = Param("pDataInicial").AsDate(); dia <= fim; dia = IncMonth(StartOfTheMonth(dia)))
        for (const auto &[chave, passo] : passos)
            if (Param(chave).AsBoolean())
                (this->*passo)(empresa, dia, EndOfTheMonth(dia));
}

// ---- withheld taxes

void TnFisDPGerarBaseCalculoPrincipal::GerarEntradaRetido(int64_t empresa, TDateTime de, TDateTime ate)
{
    // With no PESO column each record becomes one row with its own CFOP, so the CFOP filter can go
    // into the statement.
    CopiarRetidos("C", curMovEntradaRet,
                  "select R.CHAVELCTOFISENTRETIDO, R.CODIGOESTAB, R.CODIGOCFOP, R.VALORCONTABIL, R.BASECALCULOINSS, R.VALORINSS, "
                  "R.BASECALCULOISSQN, R.VALORISSQN, R.BASECALCULOIRRF, R.VALORIRRF, R.BASECALCULOPIS, R.VALORPIS, R.BASECALCULOCOFINS, "
                  "R.VALORCOFINS, R.BASECALCULOCSLL, R.VALORCSLL from LCTOFISENTRETIDO R "
                  "where R.CODIGOEMPRESA = :pCodigoEmpresa and R.DATALCTOFIS between :pDataInicial and :pDataFinal"
                      + Filtro("R", "R"),
                  {empresa, de, ate.Data()});
}

void TnFisDPGerarBaseCalculoPrincipal::GerarSaidaRetido(int64_t empresa, TDateTime de, TDateTime ate)
{
    // The same list serves the select and the group by. RepartirPorCFOP divides whatever lies
    // between CODIGOCFOP and PESO, so a new amount belongs after CODIGOCFOP and anything not to be
    // divided before it.
    const QString colunas = "R.CHAVELCTOFISSAI, R.CODIGOESTAB, C.CODIGOCFOP, R.BASECALCULOINSS, R.VALORINSS, R.BASECALCULOISSQN, "
                            "R.VALORISSQN, R.BASECALCULOIRRF, R.VALORIRRF, R.BASECALCULOIRPJ, R.VALORIRPJ, R.BASECALCULOPIS, R.VALORPIS, "
                            "R.BASECALCULOCOFINS, R.VALORCOFINS, R.BASECALCULOCSLL, R.VALORCSLL";
    // The join repeats the withheld amounts on each CFOP of the exit, with PESO as that CFOP's
    // value. The CFOP filter is left out on purpose: dropping a CFOP here would shift its share to
    // the others.
    CopiarRetidos("D", curMovSaidaRet,
                  "select " + colunas
                      + ", sum(C.VALORCONTABILIMPOSTO) PESO from LCTOFISSAIRETIDO R "
                        "join LCTOFISSAICFOP C on C.CODIGOEMPRESA = R.CODIGOEMPRESA and C.CHAVELCTOFISSAI = R.CHAVELCTOFISSAI "
                        "where R.CODIGOEMPRESA = :pCodigoEmpresa and R.DATALCTOFIS between :pDataInicial and :pDataFinal"
                      + Filtro("R") + " group by " + colunas,
                  {empresa, de, ate.Data()});
}

/// What was withheld from an exit as a whole, by the value of its CFOPs.
static void RepartirPorCFOP(TnClientDataSet &retidos)
{
    // This order puts the rows of a document together and gives each CFOP the same place in the
    // list of weights as in the loop below.
    retidos.SetIndexFieldNames("CHAVELCTOFISSAI;CODIGOCFOP");
    const TField &documento = retidos["CHAVELCTOFISSAI"], &peso = retidos["PESO"];
    std::map<int64_t, std::vector<double>> pesos;
    retidos.EmTodas([&] { pesos[documento.AsInteger()].push_back(peso.AsFloat()); });
    std::pair<int64_t, size_t> atual{-1, 0};
    for (retidos.First(); !retidos.Eof(); retidos.Next()) {
        // Counts the row's place within its document. Keys 10, 10, 11 give places 0, 1, 0; the
        // initial -1 makes the first row start at 0.
        atual = {documento.AsInteger(), atual.first == documento.AsInteger() ? atual.second + 1 : 0};
        const std::vector<double> &doDocumento = pesos[atual.first];
        // With a single CFOP the amount is already whole on its only row.
        if (doDocumento.size() < 2)
            continue;
        retidos.Edit();
        // Each row still carries the full amount, so it is divided anew and the row keeps just its
        // own share. Null amounts stay null.
        for (int i = retidos["CODIGOCFOP"].Index() + 1; i < peso.Index(); ++i)
            if (TField &valor = retidos.Fields(i); !valor.IsNull())
                valor = nFisSfuncoes_U::DividirPorPeso(valor.AsFloat(), doDocumento)[atual.second];
        retidos.Post();
    }
}

/// Each record is a row of its own or, of an exit, one for each CFOP.
void TnFisDPGerarBaseCalculoPrincipal::CopiarRetidos(const QString &origem, TnCursor &cursor, const QString &sql,
                                                     const VariantList &valores)
{
    CarregarMovimento(cursor, sql, valores);
    TnClientDataSet &retidos = *cursor;
    const bool porCFOP = retidos.FindField("PESO");
    if (porCFOP)
        RepartirPorCFOP(retidos);
    // Only now can the order change, as the split relied on the order by document.
    retidos.SetIndexFieldNames("CODIGOESTAB;CODIGOCFOP");

    // The fields are resolved once. The pointers follow the current record of each dataset, so the
    // same pairs serve every row.
    std::vector<std::pair<const TField *, TField *>> pares;
    const auto copiar = [&](const QString &coluna, const QString &variavel) {
        // Columns that a side does not select are skipped: exits bring no VALORCONTABIL and
        // entries no IRPJ.
        if (const TField *lida = retidos.FindField(coluna))
            pares.emplace_back(lida, &nClientDataSet[variavel]);
    };
    copiar("VALORCONTABIL", "vlrContabil");
    if (!FormulaBasica)
        for (const QString imposto : {"INSS", "ISSQN", "IRRF", "IRPJ", "PIS", "COFINS", "CSLL"}) {
            // The variables spell one tax differently: BASECALCULOISSQN goes to bsISQNret and
            // VALORISSQN to vlrISQNret.
            const QString variavel = (imposto == "ISSQN" ? "ISQN" : imposto) + "ret";
            copiar("BASECALCULO" + imposto, "bs" + variavel);
            copiar("VALOR" + imposto, "vlr" + variavel);
        }

    const QString naturezas = Trim(Param("pCodigoCFOP").AsString());
    const TField &estab = retidos["CODIGOESTAB"], &cfop = retidos["CODIGOCFOP"];
    for (retidos.First(); !retidos.Eof(); retidos.Next()) {
        // For exits the CFOP filter is applied here, after the split, so a chosen CFOP gets its
        // share of the whole document.
        if (!Configurado(estab.AsInteger(), cfop.AsInteger())
            || (porCFOP && !naturezas.isEmpty() && !CheckInInclusion(cfop.AsInteger(), naturezas)))
            continue;
        // Rows are appended without looking for an equal key, so one establishment and CFOP may
        // appear several times.
        nClientDataSet.Append();
        nClientDataSet.Fields(ixOrigem) = origem;
        nClientDataSet.Fields(ixCodigoEstab) = estab.AsInteger();
        nClientDataSet.Fields(ixCodigoCFOP) = cfop.AsInteger();
        for (const auto &[lida, variavel] : pares)
            *variavel = lida->AsFloat();
        nClientDataSet.Post();
        nMergeChangeLog(nClientDataSet);
    }
    // Merges what the periodic merge left in the log.
    nClientDataSet.MergeChangeLog();
}

N_CLASSE(TnFisDPGerarBaseCalculoPrincipal);

}
