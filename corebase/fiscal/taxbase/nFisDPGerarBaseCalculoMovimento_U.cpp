// The entries and exits of a month: their statements, and what each line adds to its row.
#include "nFisDMDigitacaoCFOP_U.h"
#include "nFisDPGerarBaseCalculoPrincipal_U.h"
#include "nFisSQLRegimeCaixa.h"
#include "nUtil.h"

namespace nFisDPGerarBaseCalculoPrincipal_U {

using namespace nFisSQLRegimeCaixa;

namespace {

// Doubles as a marker: ContarPeloPagamento compares the text of GetSqlValorPago with this one to
// know whether instalments count whole.
const char *const ParcelasPagas = "SUM(P.VALORPARCELA)";
const QStringList ColunasIPI = {"BASECALCULOIPI", "VALORIPI", "ISENTASIPI", "OUTRASIPI"};

// Variables of the output row that are added to directly; the other amounts reach the row through
// TnGrupo.
struct TMapDataSet : TnMapa {
    N_CAMPO(ALIQUOTA);
    N_CAMPO(vlrContabil);
    N_CAMPO(vlrContICMS);
    N_CAMPO(vlrContISS);
    N_CAMPO(bsICMS);
    N_CAMPO(vlrICMS);
    N_CAMPO(iseICMS);
    N_CAMPO(outICMS);
    N_CAMPO(bsISS);
    N_CAMPO(vlrISS);
    N_CAMPO(iseISS);
    N_CAMPO(outISS);
};

// Not every statement of lines brings all of these: FINALIDADEOPERACAO, for one, is missing from
// those of the entries.
struct TMapLinha : TnMapa {
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(CODIGOCFOP);
    N_CAMPO(TIPOIMPOSTO);
    N_CAMPO(ALIQIMPOSTO);
    N_CAMPO(FINALIDADEOPERACAO);
    N_CAMPO(VALORCONTABIL);
    N_CAMPO(BASECALCULOIMPOSTO);
    N_CAMPO(VALORIMPOSTO);
    N_CAMPO(ISENTASIMPOSTO);
    N_CAMPO(OUTRASIMPOSTO);
};

// The row must already be in edition, which the Editar callback of SomarMovimento sees to.
void Somar(TField &variavel, double valor) { variavel = variavel.AsFloat() + valor; }
void Somar(TnCampoMapa &variavel, const TnCampoMapa &coluna) { Somar(variavel.Field(), coluna.AsFloat()); }

void SomarContabil(const TMapLinha &linha, TMapDataSet &base, bool comumContaComoISS)
{
    // Type 1 counts for the ICMS, 2 for the ISS and 3 for the ICMS and, on request, the ISS as
    // well. A line of type 3 worth 100 may thus put 100 in both, so the two needn't add up to
    // vlrContabil. Any other type reaches vlrContabil alone.
    const int64_t tipo = linha.TIPOIMPOSTO.AsInteger();
    Somar(base.vlrContabil, linha.VALORCONTABIL);
    if (tipo == 1 || tipo == 3)
        Somar(base.vlrContICMS, linha.VALORCONTABIL);
    if (tipo == 2 || (tipo == 3 && comumContaComoISS))
        Somar(base.vlrContISS, linha.VALORCONTABIL);
}

/// A line of both taxes holds the amounts of the ISS; for the ICMS all of it is "other".
void SomarImposto(const TMapLinha &linha, TMapDataSet &base)
{
    const int64_t tipo = linha.TIPOIMPOSTO.AsInteger();
    if (tipo < 1 || tipo > 3)
        return;
    // Types 2 and 3 both take the ISS side. A line of type 3 with value 100, base 80 and tax 4
    // adds 80 to bsISS, 4 to vlrISS and, below, 100 to outICMS.
    const bool icms = tipo == 1;
    Somar(icms ? base.vlrICMS : base.vlrISS, linha.VALORIMPOSTO);
    Somar(icms ? base.bsICMS : base.bsISS, linha.BASECALCULOIMPOSTO);
    Somar(icms ? base.iseICMS : base.iseISS, linha.ISENTASIMPOSTO);
    Somar(icms ? base.outICMS : base.outISS, linha.OUTRASIMPOSTO);
    if (tipo == 3)
        Somar(base.outICMS, linha.VALORCONTABIL);
}

/// Amounts that are kept by document, and the variables that they go to.
class TnGrupo {
public:
    // Make a group after its cursor is loaded: Leva looks for the columns once and keeps pointers
    // to the fields, which the loop over the lines then reads.
    TnGrupo(TnClientDataSet &cursor, TnClientDataSet &base) : cursor(cursor), base(base) {}

    /// A column that the statement doesn't bring adds nothing.
    TnGrupo &Leva(const char *coluna, const char *variavel)
    {
        if (const TField *lida = cursor.FindField(coluna))
            pares.emplace_back(lida, &base[variavel]);
        return *this;
    }
    bool Acrescentar(int64_t documento, int64_t cfop = 0)
    {
        // The values of the key must match the index of the cursor, which is the document alone or
        // the document and CFOP. A CFOP of 0 means that the cursor is kept by document. False
        // tells the caller that there was nothing to add.
        if (cursor.IsEmpty() || !(cfop ? cursor.FindKey({documento, cfop}) : cursor.FindKey({documento})))
            return false;
        for (const auto &[lida, variavel] : pares)
            Somar(*variavel, lida->AsFloat());
        return true;
    }
    /// Only for the first of the lines that ask in a row.
    void AcrescentarUmaVez(int64_t documento, int64_t cfop = 0)
    {
        // The key just asked for replaces the last one, and the amounts are added only if the two
        // differ; on the first call ultima is empty, which differs too. This relies on lines
        // sorted by document: 7, 7, 8 adds twice, but 7, 8, 7 would add document 7 again. The key
        // is remembered even when the cursor has no row for it.
        if (const std::pair chave{documento, cfop}; std::exchange(ultima, chave) != chave)
            Acrescentar(documento, cfop);
    }

private:
    TnClientDataSet &cursor, &base;
    std::vector<std::pair<const TField *, TField *>> pares;
    std::optional<std::pair<int64_t, int64_t>> ultima;
};

/// What the CFOPs ask for, read once a month.
class TnApuracoes {
public:
    struct TnApura {
        bool IPI, SubTribut, FunRural, PisCofins;
    };
    explicit TnApuracoes(int64_t empresa) : empresa(empresa) {}
    TnApura De(int64_t estab, int64_t cfop)
    {
        // The settings are looked up just when the pair of establishment and CFOP is new to the
        // map; further lines with the same pair get the stored answer.
        const auto [apura, nova] = lidas.try_emplace({estab, cfop});
        const auto ler = [&](const char *coluna) { return nFisDMDigitacaoCFOP_U::ControleCFOP().AsBoolean(empresa, estab, cfop, coluna); };
        if (nova)
            apura->second = {ler("APURAIPI"), ler("APURASUBTRIBUT"), ler("APURAFUNRURAL"), ler("APURAPISCOFINSOUTROS")};
        return apura->second;
    }

private:
    int64_t empresa;
    std::map<std::pair<int64_t, int64_t>, TnApura> lidas;
};

// For the columns A and B this gives " and coalesce(C.A, 0) + coalesce(C.B, 0) <> 0". The sum is
// what is tested, and a null counts as zero instead of making the whole sum null.
QString TemValor(const QStringList &colunas) { return " and coalesce(C." + colunas.join(", 0) + coalesce(C.") + ", 0) <> 0"; }

}

// ---- statements

const char *const TnFisDPGerarBaseCalculoPrincipal::ValoresDaLinha =
    "C.VALORCONTABILIMPOSTO VALORCONTABIL, C.BASECALCULOIMPOSTO, C.VALORIMPOSTO, C.ISENTASIMPOSTO, C.OUTRASIMPOSTO";

// While this text is returned, an instalment that was paid counts by its gross value; another
// expression is used as it stands for the amount paid.
QString TnFisDPGerarBaseCalculoPrincipal::GetSqlValorPago() const { return ParcelasPagas; }

QString TnFisDPGerarBaseCalculoPrincipal::JuntarDocumento(const QString &lado, bool semCanceladas)
{
    // Needs the table of the statement to be called C. The test for cancelled documents is part of
    // an inner join, so it drops their lines too. As the text ends inside the "on", a caller may
    // go on with a further "and".
    return QString(" join LCTOFIS%1 L on L.CODIGOEMPRESA = C.CODIGOEMPRESA and L.CHAVELCTOFIS%1 = C.CHAVELCTOFIS%1").arg(lado)
        + (semCanceladas ? " and L.CANCELADA = '0'" : "");
}

QString TnFisDPGerarBaseCalculoPrincipal::DoPeriodo(const QString &lado, const QString &filha, const QString &juncoes) const
{
    // SAI with CFOP reads LCTOFISSAICFOP, and an empty child reads the document LCTOFISSAI itself.
    // The text ends inside the "where", so callers can append conditions or a "group by", but
    // joins have to come in through juncoes.
    return " from LCTOFIS" + lado + filha + " C" + juncoes
        + " where C.CODIGOEMPRESA = :pCodigoEmpresa and C.DATALCTOFIS between :pDataInicial and :pDataFinal"
        + Filtro("C", filha.isEmpty() ? "" : "C");
}

TnFisDPGerarBaseCalculoPrincipal::TnComandos TnFisDPGerarBaseCalculoPrincipal::ComandosPorData(const QString &lado,
                                                                                               bool semCanceladas) const
{
    // Linhas and Documentos stay empty here; the callers write them.
    const QString chave = "C.CHAVELCTOFIS" + lado, juncao = semCanceladas ? JuntarDocumento(lado, true) : QString();
    // Summing by the key leaves one row for each key, which matters because TnGrupo takes the
    // amounts of just the one row that FindKey finds.
    const auto somas = [&](const char *filha, const QString &grupo, const char *uma, const char *outra, const char *condicao = "") {
        return QString("select %1, sum(C.%2) %2, sum(C.%3) %3").arg(grupo, uma, outra) + DoPeriodo(lado, filha, juncao) + condicao
            + " group by " + grupo;
    };
    // Entries hold the FunRural in the document beside the IPI, so one statement serves both. Its
    // columns also take part in TemValor, or an entry with FunRural but no IPI would be lost.
    const QStringList doCabecalho = lado == "ENT" ? ColunasIPI + QStringList{"BASECALCULOFUNRURAL", "VALORFUNRURAL"} : ColunasIPI;
    // The IPI is read from the document, so CANCELADA is tested on C, while the children need the
    // join. In SubTribut, coalesce keeps the rows without an operation, since in SQL a null
    // compared with <> is not true.
    return {.IPI = "select " + chave + ", C." + doCabecalho.join(", C.") + DoPeriodo(lado, "") + TemValor(doCabecalho)
                + (semCanceladas ? " and C.CANCELADA = '0'" : ""),
            .SubTribut = somas("SUBTRIBUT", chave + ", C.CODIGOCFOP", "BASECALCULOSUBTRIBUT", "VALORSUBTRIBUT",
                               semCanceladas ? " and coalesce(C.CODIGOOPERACAOFIS, 0) <> 11407" : ""),
            .Compl = somas("COMPL", chave, "BASECALCULOCOMPL", "VALORCOMPL"),
            .PisCofins = somas("PISCOFINS", chave, "RECEITAPISCOFINS", "BASECALCULOPISCOFINS")};
}

/// An exit's amounts count by the share of it that was paid in the month.
void TnFisDPGerarBaseCalculoPrincipal::ContarPeloPagamento(TnComandos &saidas) const
{
    // Replaces all six statements. They keep the parameters and the names of the columns that
    // SomarMovimento reads, so the adding doesn't change; the dates are now compared with the
    // payment.
    const QString pago = GetSqlValorPago();
    const bool inteiras = pago == ParcelasPagas;
    // Whole instalments are summed by their gross value, for which the alias of the document is
    // needed: L beside a child, C where the document is itself the table read.
    const auto valorPago = [&](const QString &documento) { return inteiras ? "sum(" + ValorBruto(documento) + ")" : pago; };
    // Writes the statements whose amounts are scaled row by row: amount times what was paid,
    // divided by the document's total. With 250 paid of 1000, a base of 800 counts as 200.
    // Documents with a total of zero are left out, as they can't be divided by.
    const auto pagos = [&](const QString &chaves, const QStringList &colunas, const QString &de, const QString &documento,
                           const QString &condicao) {
        const QString total = documento + ".VALORCONTABIL";
        QString valores, grupo = chaves + ", " + total;
        for (const QString &coluna : colunas) {
            const QString lida = "C." + coluna.section(u' ', 0, 0);
            valores += ", " + Proporcao(lida, valorPago(documento), total) + " " + coluna.section(u' ', -1);
            // The amount and the total stand outside the sum of payments, so SQL demands both in
            // the "group by".
            grupo += ", " + lida;
        }
        return "select " + chaves + valores + " from " + de + JuntarPagamentos("SAI", documento)
            + " where C.CODIGOEMPRESA = :pCodigoEmpresa and PG.DATAPGTO between :pDataInicial and :pDataFinal and " + total + " <> 0"
            + (inteiras ? SoPrimeiroPagamento("SAI") : QString()) + condicao + " group by " + grupo;
    };
    // Cancelled documents are not dropped here, in keeping with GerarSaida, which asks
    // ComandosPorData for them as well.
    const QString comDocumento = " C" + JuntarDocumento("SAI", false);
    saidas.Linhas = pagos("C.CHAVELCTOFISSAI, C.CODIGOESTAB, C.CODIGOCFOP, C.TIPOIMPOSTO, C.ALIQIMPOSTO, L.FINALIDADEOPERACAO",
                          {"VALORCONTABILIMPOSTO VALORCONTABIL", "BASECALCULOIMPOSTO", "VALORIMPOSTO", "ISENTASIMPOSTO", "OUTRASIMPOSTO"},
                          "LCTOFISSAICFOP" + comDocumento, "L", Filtro("C", "C"));
    // The exit is the table read here, so C takes the part that L has in the other statements.
    saidas.IPI = pagos("C.CHAVELCTOFISSAI", ColunasIPI, "LCTOFISSAI C", "C", TemValor(ColunasIPI) + Filtro("C"));
    // Grouping by amounts and SEQ can leave several rows for one document and CFOP. The outer sum
    // brings them down to one, as FindKey would find just one of them.
    saidas.SubTribut = "select CHAVELCTOFISSAI, CODIGOCFOP, sum(BASECALCULOSUBTRIBUT) BASECALCULOSUBTRIBUT, "
                       "sum(VALORSUBTRIBUT) VALORSUBTRIBUT from ("
        + pagos("C.CHAVELCTOFISSAI, C.CODIGOCFOP, C.SEQ", {"BASECALCULOSUBTRIBUT", "VALORSUBTRIBUT"}, "LCTOFISSAISUBTRIBUT" + comDocumento,
                "L", Filtro("C", "C"))
        + ") T group by CHAVELCTOFISSAI, CODIGOCFOP";

    // One row for each exit with the share of it that was paid: 250 of 1000 gives a PARTE of 0.25.
    // Grouping before the children are joined keeps an exit with several payments from repeating
    // its children once for each payment.
    const QString pagas = "(select C.CODIGOEMPRESA, C.CHAVELCTOFISSAI, " + Proporcao("1", valorPago("C"), "C.VALORCONTABIL")
        + " PARTE from LCTOFISSAI C" + JuntarPagamentos("SAI", "C")
        + " where C.CODIGOEMPRESA = :pCodigoEmpresa and PG.DATAPGTO between :pDataInicial and :pDataFinal and C.VALORCONTABIL <> 0"
        + (inteiras ? SoPrimeiroPagamento("SAI") : QString()) + Filtro("C")
        + " group by C.CODIGOEMPRESA, C.CHAVELCTOFISSAI, C.VALORCONTABIL) T";
    // A child's amounts are summed after being multiplied by the share, so with a PARTE of 0.25 a
    // BASECALCULOCOMPL of 80 gives 20. The "1 = 1" is there because the text of Filtro is appended
    // to a condition that already exists.
    const auto partes = [&](const QString &filha, const QStringList &colunas) {
        QString somas;
        for (const QString &coluna : colunas)
            somas += ", sum(F." + coluna + " * T.PARTE) " + coluna;
        return "select T.CHAVELCTOFISSAI" + somas + " from " + pagas + " join LCTOFISSAI" + filha
            + " F on F.CODIGOEMPRESA = T.CODIGOEMPRESA and F.CHAVELCTOFISSAI = T.CHAVELCTOFISSAI where 1 = 1"
            + Filtro("F", filha.isEmpty() ? "" : "F") + " group by T.CHAVELCTOFISSAI";
    };
    saidas.Compl = partes("COMPL", {"BASECALCULOCOMPL", "VALORCOMPL"});
    saidas.PisCofins = partes("PISCOFINS", {"RECEITAPISCOFINS", "BASECALCULOPISCOFINS"});
    // VALORCONTABIL is scaled along with the toll, which leaves their quotient as it was.
    // SomarMovimento can then multiply it by the value of a line that is already scaled, and the
    // share isn't applied twice.
    saidas.Documentos = partes("", {"VALORCONTABIL", "ACRESCIMOFINANCEIRO", "VLRPEDAGIO", "VLROUTRDESP"});
}

// ---- steps

void TnFisDPGerarBaseCalculoPrincipal::GerarEntrada(int64_t empresa, TDateTime de, TDateTime ate)
{
    // Entries go by their date whether or not FRegimeCaixa is set.
    TnComandos comandos = ComandosPorData("ENT", false);
    comandos.Linhas = QString("select C.CHAVELCTOFISENT, C.CODIGOESTAB, C.CODIGOCFOP, C.TIPOIMPOSTO, C.ALIQIMPOSTO, ") + ValoresDaLinha
        + DoPeriodo("ENT", "CFOP");
    comandos.Documentos = "select C.CHAVELCTOFISENT, C.VALORCONTABIL, C.VLRPEDAGIO, C.VLROUTRDESP" + DoPeriodo("ENT", "");
    SomarPorCFOP("ENT", comandos, empresa, de, ate);
}

void TnFisDPGerarBaseCalculoPrincipal::GerarSaida(int64_t empresa, TDateTime de, TDateTime ate)
{
    TnComandos comandos = ComandosPorData("SAI", false);
    // The added "and" continues the "on" of the join, so a line whose establishment differs from
    // its document's is left out.
    comandos.Linhas = QString("select C.CHAVELCTOFISSAI, C.CODIGOESTAB, C.CODIGOCFOP, C.TIPOIMPOSTO, C.ALIQIMPOSTO, L.FINALIDADEOPERACAO, ")
        + ValoresDaLinha + DoPeriodo("SAI", "CFOP", JuntarDocumento("SAI", false) + " and L.CODIGOESTAB = C.CODIGOESTAB");
    comandos.Documentos =
        "select C.CHAVELCTOFISSAI, C.VALORCONTABIL, C.ACRESCIMOFINANCEIRO, C.VLRPEDAGIO, C.VLROUTRDESP" + DoPeriodo("SAI", "");
    // Must come after the statements by date are written, because it overwrites them.
    if (FRegimeCaixa)
        ContarPeloPagamento(comandos);
    SomarPorCFOP("SAI", comandos, empresa, de, ate);
}

void TnFisDPGerarBaseCalculoPrincipal::SomarPorCFOP(const QString &lado, const TnComandos &comandos, int64_t empresa, TDateTime de,
                                                    TDateTime ate)
{
    // The rate is a field of the index just when it is part of the key; editar shortens its key by
    // the same test.
    nClientDataSet.SetIndexFieldNames(QString("ORIGEM;CODIGOESTAB;CODIGOCFOP") + (AgruparPorAliquota ? ";ALIQUOTA" : ""));
    const Variant origem = lado == "ENT" ? "A" : "B";
    TMapDataSet &base = nClientDataSet.PegarMapper<TMapDataSet>();
    const auto editar = [&](TnClientDataSet &linhas) {
        const TMapLinha &linha = linhas.PegarMapper<TMapLinha>();
        // The sale is refused before EditarLinha is called, so it leaves neither a row nor an open
        // edition behind.
        if (FIgnorarVendaConsumidorFinal
            && EhVendaConsumidorFinal(VarToIntDef(linha.FINALIDADEOPERACAO.AsVariant()), linha.CODIGOCFOP.AsString()))
            return false;
        VariantList chave{origem, linha.CODIGOESTAB.AsInteger(), linha.CODIGOCFOP.AsInteger(), linha.ALIQIMPOSTO.AsFloat()};
        if (!AgruparPorAliquota)
            chave.pop_back();
        EditarLinha(chave);
        // Without grouping by rate, lines of different rates share a row, which then shows the
        // rate of the last one.
        base.ALIQUOTA = linha.ALIQIMPOSTO.AsFloat();
        return true;
    };
    SomarMovimento(lado, comandos, empresa, de, ate, {editar});
}

void TnFisDPGerarBaseCalculoPrincipal::SomarMovimento(const QString &lado, const TnComandos &comandos, int64_t empresa, TDateTime de,
                                                      TDateTime ate, const TnSoma &soma)
{
    const bool entrada = lado == "ENT";
    // Each side has cursors of its own. The index starts with the document's key, which every
    // statement must therefore bring, and ordem adds the fields that the groups or the order of
    // the lines need.
    const auto abrir = [&](TnCursor &deEntradas, TnCursor &deSaidas, const QString &sql, const char *ordem = "") -> TnClientDataSet & {
        TnCursor &cursor = entrada ? deEntradas : deSaidas;
        CarregarMovimento(cursor, sql, {empresa, de, ate.Data()});
        cursor->SetIndexFieldNames("CHAVELCTOFIS" + lado + ordem);
        return *cursor;
    };
    // Sorting by document brings its lines together, and AcrescentarUmaVez depends on that.
    TnClientDataSet &linhas = abrir(curMovEntrada, curMovSaida, comandos.Linhas, ";CODIGOESTAB;CODIGOCFOP");
    TnClientDataSet &cabecalhos = abrir(curMovEntradaIPI, curMovSaidaIPI, comandos.IPI);
    // Two groups over the same cursor, because the CFOP asks for IPI and FunRural separately and
    // each needs its own columns.
    TnGrupo ipi(cabecalhos, nClientDataSet), funrural(cabecalhos, nClientDataSet);
    TnGrupo subTribut(abrir(curMovEntradaSub, curMovSaidaSub, comandos.SubTribut, ";CODIGOCFOP"), nClientDataSet);
    TnGrupo complementar(abrir(curMovEntComplementar, curMovComplementar, comandos.Compl), nClientDataSet);
    TnGrupo pisCofins(abrir(curMovEntPISCOFINS, curMovSaiPISCOFINS, comandos.PisCofins), nClientDataSet);
    TnClientDataSet &documentos = abrir(curLctoFisEnt, curLctoFisSai, comandos.Documentos);
    TnGrupo outros(documentos, nClientDataSet);

    ipi.Leva("VALORIPI", "vlrIPI");
    // The basic formula uses the value of the IPI alone; it also skips SomarImposto in the loop
    // below.
    if (!FormulaBasica)
        ipi.Leva("BASECALCULOIPI", "bsIPI").Leva("ISENTASIPI", "iseIPI").Leva("OUTRASIPI", "outIPI");
    funrural.Leva("BASECALCULOFUNRURAL", "bsFunRural").Leva("VALORFUNRURAL", "vlrFunRural");
    subTribut.Leva("BASECALCULOSUBTRIBUT", "bsSubTribut").Leva("VALORSUBTRIBUT", "vlrSubTribut");
    complementar.Leva("BASECALCULOCOMPL", "bsCompl").Leva("VALORCOMPL", "vlrCompl");
    pisCofins.Leva("RECEITAPISCOFINS", "vlrReceitaPISCOFINS");
    // One column feeds two variables: the same base goes to PIS and to COFINS.
    pisCofins.Leva("BASECALCULOPISCOFINS", "bsPISOutros").Leva("BASECALCULOPISCOFINS", "bsCOFINSOutros");
    outros.Leva("ACRESCIMOFINANCEIRO", "vlrAcrescimoFin").Leva("VLROUTRDESP", "vlrOutrDesp");
    // VALORCONTABIL may be missing from the statement, which is why it is looked for with
    // FindField and may be null. VLRPEDAGIO is taken by name without such a test, so Documentos
    // has to bring it.
    const TField *total = documentos.FindField("VALORCONTABIL"), &pedagio = documentos["VLRPEDAGIO"];
    TField &vlrPedagio = nClientDataSet["vlrPedagio"];

    const TMapLinha &linha = linhas.PegarMapper<TMapLinha>();
    TMapDataSet &base = nClientDataSet.PegarMapper<TMapDataSet>();
    TnApuracoes apuracoes(empresa);
    for (linhas.First(); !linhas.Eof(); linhas.Next()) {
        const int64_t documento = linhas.Fields(0).AsInteger(), estab = linha.CODIGOESTAB.AsInteger(), cfop = linha.CODIGOCFOP.AsInteger();
        const auto apura = apuracoes.De(estab, cfop);
        // The order matters: Editar opens a row, so it is asked only after Configurado accepts the
        // line. When it returns true the row must be in edition, ready for the sums and the Post
        // below.
        if (!Configurado(estab, cfop) || !soma.Editar(linhas))
            continue;
        SomarContabil(linha, base, soma.ComumContaComoISS);
        if (!FormulaBasica)
            SomarImposto(linha, base);
        // The document's IPI goes to the first line whose CFOP asks for it. If the line of 5101
        // doesn't and that of 5102 does, the row of 5102 gets it; refused lines don't use up the
        // turn.
        if (apura.IPI)
            ipi.AcrescentarUmaVez(documento);
        // This tax is kept by document and CFOP, so each CFOP of a document gets its own amount,
        // once.
        if (apura.SubTribut)
            subTribut.AcrescentarUmaVez(documento, cfop);
        // On exits the amounts go to one line of the document, unlike on entries, which follow
        // below.
        if (apura.PisCofins && !entrada)
            pisCofins.AcrescentarUmaVez(documento);

        // These are the whole document's, and yet every line has them: stored formulas count on it.
        if (apura.PisCofins && entrada)
            pisCofins.Acrescentar(documento);
        if (apura.FunRural && entrada)
            funrural.Acrescentar(documento);
        // No setting of the CFOP is asked for here, and a document with several lines adds the
        // amounts with each of them.
        complementar.Acrescentar(documento);
        // The toll is spread by value when the document's total is known: a toll of 40 on 1000
        // gives 24 to a line of 600 and 16 to one of 400. Without the total, the line takes the
        // toll whole. If the document has no row, nothing is added.
        if (outros.Acrescentar(documento))
            Somar(vlrPedagio,
                  total ? RoundValor(Dividir(pedagio.AsFloat(), total->AsFloat()) * linha.VALORCONTABIL.AsFloat()) : pedagio.AsFloat());
        // The row is posted after each line, since the next line may belong to another row, or to
        // this one again.
        nClientDataSet.Post();
        nMergeChangeLog(nClientDataSet);
    }
    nClientDataSet.MergeChangeLog();
}

}
