/*
 * Puts the amounts of a fiscal document, or of a duplicate's payment, into one row of variables
 * that formulas then read by name. One path queries the database per document: CarregarCompleto
 * drops the old row, makes a new one and has the group readers write into it. The other,
 * CarregarDadosImpostos, fetches a whole period into indexed cursors, from which
 * CarregarLctoBDCompleto later sums single documents. The group readers write into whichever row
 * is current, so a row has to be found or added first. The cached complements and the period's
 * cursors are kept between calls.
 */
#include "nFisDMControleRegra_U.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nFisDMControleContabil_U.h"
#include "nModuloDeControle.h"
#include "nUtil.h"
#include "nUtilDB.h"

using nFisDMControleContabil_U::ControleContabil;

namespace nFisDMControleRegra_U {
namespace {

TnModuloDeControle<TnFisDMControleRegra> controle("TnFisDMControleRegra", "Controle da Contabilização no Fiscal");

/// What an accounting table's rules may name.
enum TnMarca { mIPI = 10, mFunRural = 11, mCompl = 12, mSubTribut = 13, mAnexo = 14, mAcrescimoFin = 97, mPisCofins = 98, mRetidos = 99 };

// Table 0 answers for itself, so ControleContabil() is asked about real tables only.
bool Usa(int64_t empresa, int64_t tabela, TnMarca marca) { return tabela == 0 || ControleContabil().ChecarImposto(empresa, tabela, marca); }

// The columns of each group, under the names of their variables.
constexpr auto Despesas = "VLRDESC vlrDesc, VLRABATNTRIB vlrAbat, VLRFRETE vlrFrete, VLRSEGURO vlrSeguro, VLROUTRDESP vlrOutrDesp";
// These keep their column names because SomarLinhas reads them by name and works out the variables
// from TIPOIMPOSTO.
constexpr auto Linhas = "TIPOIMPOSTO, VALORCONTABILIMPOSTO, BASECALCULOIMPOSTO, VALORIMPOSTO, ISENTASIMPOSTO, OUTRASIMPOSTO";
constexpr auto Compl = "sum(BASECALCULOCOMPL) bsCompl, sum(VALORCOMPL) vlrCompl";
constexpr auto SubTribut = "sum(BASECALCULOSUBTRIBUT) bsSubTribut, sum(VALORSUBTRIBUT) vlrSubTribut";
// One base column fills the variables of both PIS and COFINS. CarregarDadosImpostos adds a group
// by to lists that start with "sum(", so an aggregated group has to go on starting that way.
constexpr auto PisCofins = "sum(BASECALCULOPISCOFINS) bsPISOutros, sum(BASECALCULOPISCOFINS) bsCOFINSOutros, sum(VALORPIS) vlrPISOutros, "
                           "sum(VALORCOFINS) vlrCOFINSOutros, sum(RECEITAPISCOFINS) vlrReceitaPISCOFINS";
constexpr auto Anexo = "sum(VALORDEBITOCREDITO) vlrAnexo";
// Serves LCTOFISSAIRETIDO and LCTOFISENTRETIDO alike, so a column added here must exist in both
// tables.
constexpr auto Retidos = "BASECALCULOINSS bsINSSret, VALORINSS vlrINSSret, BASECALCULOISSQN bsISQNret, VALORISSQN vlrISQNret, "
                         "BASECALCULOIRRF bsIRRFret, VALORIRRF vlrIRRFret, BASECALCULOIRPJ bsIRPJret, VALORIRPJ vlrIRPJret, "
                         "BASECALCULOPIS bsPISret, VALORPIS vlrPISret, BASECALCULOCOFINS bsCOFINSret, VALORCOFINS vlrCOFINSret, "
                         "BASECALCULOCSLL bsCSLLret, VALORCSLL vlrCSLLret";
constexpr auto Pagamento =
    "VALORPAGO vlrDupPago, VALORJUROS vlrDupJuros, VALORMULTA vlrDupMulta, VALORDESCONTO vlrDupDesconto, VALORTARIFA vlrDupTarifa";

QString ImpostosDoCabecalho(bool entrada)
{
    return QString("BASECALCULOIPI bsIPI, VALORIPI vlrIPI, ISENTASIPI iseIPI, OUTRASIPI outIPI, ")
        + (entrada ? "BASECALCULOFUNRURAL bsFunRural, VALORFUNRURAL vlrFunRural" : "ACRESCIMOFINANCEIRO vlrAcrescimoFin");
}

/// A select to which conditions are added where they apply.
struct TnSelect {
    QString Texto;
    VariantList Valores;

    // The text must already have a where clause, since the condition is joined with "and". The
    // marker takes the column's name: a CFOP of 5102 adds " and CODIGOCFOP = :CODIGOCFOP" and puts
    // 5102 at the end of Valores.
    TnSelect &E(bool vale, const char *coluna, const Variant &valor)
    {
        if (vale) {
            Texto += QString(" and %1 = :%1").arg(coluna);
            Valores.push_back(valor);
        }
        return *this;
    }
};

}

TnFisDMControleRegra &ControleRegra() { return controle.Modulo(); }
void RegistrarControleRegra() { controle.Registrar(); }

// The first three fields identify a document's row; the payment of a duplicate needs all six.
TnFisDMControleRegra::TnFisDMControleRegra()
    : TnDMVariaveisRegra({{"CODIGOEMPRESA", ftInteger},
                          {"ORIGEM", ftString, 1},
                          {"CHAVE", ftLargeint},
                          {"CODIGOPESSOA", ftLargeint},
                          {"PARCELA", ftString, 3},
                          {"SEQ", ftInteger}},
                         nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo().cdsVarFis)
{}

void TnFisDMControleRegra::Refresh()
{
    TnDMVariaveisRegra::Refresh();
    dosComplementos.reset();
}

// ---- one document

QString TnFisDMControleRegra::TnDocumento::Select(const QString &colunas, const char *filha) const
{
    // Origin "A" with "COMPL" reads LCTOFISENTCOMPL by CHAVELCTOFISENT; "B" and "D" with an empty
    // child read LCTOFISSAI by CHAVELCTOFISSAI.
    return QString("select %1 from LCTOFIS%2%3 where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS%2 = :CHAVE")
        .arg(colunas, GetOrigem(Origem), filha);
}

bool TnFisDMControleRegra::ProcurarLcto(int64_t empresa, const QString &origem, int64_t chave, bool carregar)
{
    // CarregarLcto returns true whatever it finds, so false comes back only when the row is
    // missing and "carregar" is off.
    return Procurar({empresa, origem, chave}) || (carregar && CarregarLcto(empresa, origem, chave));
}

bool TnFisDMControleRegra::CarregarLcto(int64_t empresa, const QString &origem, int64_t chave)
{
    if (origem == "A" || origem == "B" || origem == "D")
        CarregarCompleto({empresa, origem, chave}, 0, 0, -1, true, 0);
    else if (origem == "C")
        CarregarLctoBDEntradaRetCompleto(empresa, chave);
    else
        AdicionarLcto(empresa, origem, chave);
    return true;
}

// The cached complements go too: they are recognised by the document's key alone, so after a
// change to the document LerCompl would still take the old ones.
void TnFisDMControleRegra::AtualizarLcto(int64_t empresa, const QString &origem, int64_t chave)
{
    Retirar({empresa, origem, chave});
    dosComplementos.reset();
}

void TnFisDMControleRegra::CarregarLctoVlrContabil(int64_t empresa, const QString &origem, int64_t chave, double valor)
{
    AdicionarLcto(empresa, origem, chave);
    Gravar({{"vlrContabil", valor}});
}

void TnFisDMControleRegra::CarregarCompleto(const TnDocumento &documento, int64_t tabela, int64_t cfop, double aliquota, bool filtrarCFOP,
                                            int64_t daLinha)
{
    const auto usa = [&](TnMarca marca) { return Usa(documento.Empresa, tabela, marca); };
    // Without this, amounts of a group that the new table doesn't name would remain from an
    // earlier load.
    AtualizarLcto(documento.Empresa, documento.Origem, documento.Chave);
    // The usa() calls below ask about this table's rules, so it has to be loaded before them.
    if (tabela != 0)
        ControleContabil().FiltrarTabelaCtb(documento.Empresa, tabela);
    Carregar({documento.Empresa, documento.Origem, documento.Chave}, [&] {
        // Without "filtrarCFOP" the lines of all CFOPs are summed, while the groups below are
        // still given the CFOP.
        LerDocumento(documento, tabela, filtrarCFOP ? cfop : 0, daLinha);
        if (usa(mCompl))
            LerCompl(documento, cfop, aliquota);
        if (usa(mSubTribut))
            LerSubTribut(documento, cfop, aliquota);
        if (usa(mPisCofins))
            LerPisCofins(documento, cfop);
        if (documento.Entrada() && usa(mAnexo))
            CarregarLctoDBEntradaAnexo(documento.Empresa, documento.Chave, 0);
        if (!documento.Entrada() && usa(mRetidos))
            CarregarLctoBDSaidaRet(documento.Empresa, documento.Chave);
    });
}

void TnFisDMControleRegra::LerDocumento(const TnDocumento &documento, int64_t tabela, int64_t cfop, int64_t daLinha)
{
    const int64_t empresa = documento.Empresa;
    // Makes the document's row current, loading it in full if there is none. Within
    // CarregarCompleto this relies on the row being there already, else CarregarLcto would lead
    // back to CarregarCompleto without end.
    ProcurarLcto(empresa, documento.Origem, documento.Chave);
    QString colunas = Despesas;
    // The header's taxes are read as one list, so a rule on either of the two brings the columns
    // of both.
    if (Usa(empresa, tabela, mIPI) || Usa(empresa, tabela, documento.Entrada() ? mFunRural : mAcrescimoFin))
        colunas += ", " + ImpostosDoCabecalho(documento.Entrada());
    CarregarValores(documento.Select(colunas, ""), {empresa, documento.Chave});

    TnSelect linhas{documento.Select(Linhas, "CFOP"), {empresa, documento.Chave}};
    if (daLinha != 0) { // a line without a table goes by its CFOP's
        // The line's own table comes first, then its CFOP's, then SemTabela. With "daLinha" 7, a
        // line without a table counts if its CFOP has 7; with "daLinha" -1, those count that found
        // neither.
        linhas.Texto += QString(" and coalesce(CODIGOTABCTBFIS, (select C.CODIGOTABCTBFISVLRCONTABIL from CFOP C "
                                "where C.CODIGOEMPRESA = %1.CODIGOEMPRESA and C.CODIGOESTAB = %1.CODIGOESTAB "
                                "and C.CODIGOCFOP = %1.CODIGOCFOP), %2) = :TABELA")
                            .arg("LCTOFIS" + GetOrigem(documento.Origem) + "CFOP")
                            .arg(SemTabela);
        // The values go along as a plain list, so they are added in the order of their markers:
        // the table before the CFOP.
        linhas.Valores.push_back(daLinha);
    }
    linhas.E(cfop != 0, "CODIGOCFOP", cfop);
    SomarLinhas(*ExecutarSQL(linhas.Texto, linhas.Valores));
}

// Type 1 goes to ICMS, 2 and 3 to ISS. Example: a type 1 line of 100 with base 100 and tax 18, and
// a type 3 line of 50 with base 50 and tax 2.50, give vlrContabil 150, vlrContICMS 150, bsICMS
// 100, vlrICMS 18, outICMS 50, vlrContISS 50 and vlrISS 2.50.
void TnFisDMControleRegra::SomarLinhas(TnClientDataSet &linhas)
{
    struct TnSoma {
        double Contabil = 0, Base = 0, Imposto = 0, Isentas = 0, Outras = 0;
    } icms, iss;
    double total = 0;
    for (linhas.First(); !linhas.Eof(); linhas.Next()) {
        const int64_t tipo = linhas["TIPOIMPOSTO"].AsInteger();
        const double contabil = linhas["VALORCONTABILIMPOSTO"].AsFloat();
        total += contabil;
        // Other types count in vlrContabil and in neither book.
        if (tipo < 1 || tipo > 3)
            continue;
        TnSoma &soma = tipo == 1 ? icms : iss;
        soma.Contabil += contabil;
        soma.Base += linhas["BASECALCULOIMPOSTO"].AsFloat();
        soma.Imposto += linhas["VALORIMPOSTO"].AsFloat();
        soma.Isentas += linhas["ISENTASIMPOSTO"].AsFloat();
        soma.Outras += linhas["OUTRASIMPOSTO"].AsFloat();
        if (tipo == 3) { // a service on an invoice for goods stands in the ICMS book too, untaxed
            icms.Contabil += contabil;
            icms.Outras += contabil;
        }
    }
    // Zeros are written as well, so a set without lines clears the sums that the row had.
    Gravar({{"vlrContabil", total},
            {"vlrContICMS", icms.Contabil},
            {"bsICMS", icms.Base},
            {"vlrICMS", icms.Imposto},
            {"IseICMS", icms.Isentas},
            {"outICMS", icms.Outras},
            {"vlrContISS", iss.Contabil},
            {"bsISS", iss.Base},
            {"vlrISS", iss.Imposto},
            {"iseISS", iss.Isentas},
            {"outISS", iss.Outras}});
}

void TnFisDMControleRegra::LerCompl(const TnDocumento &documento, int64_t cfop, double aliquota)
{
    if (cfop == 0 && aliquota == -1)
        return CarregarValores(documento.Select(Compl, "COMPL"), {documento.Empresa, documento.Chave});
    // Callers may go through one document CFOP by CFOP, so its groups are queried once and kept
    // until another document is asked for.
    if (dosComplementos != documento) {
        complementos =
            ExecutarSQL(documento.Select(QString("CODIGOCFOP, ALIQIMPOSTO, ") + Compl, "COMPL") + " group by CODIGOCFOP, ALIQIMPOSTO",
                        {documento.Empresa, documento.Chave});
        // Set after the query, so that a read that throws leaves the old cursor with the old
        // document.
        dosComplementos = documento;
    }
    // Nothing is written here: bsCompl and vlrCompl stay as they are in the row.
    if (complementos->IsEmpty())
        return;
    // With groups of 10 for CFOP 5102 at 18% and 5 for 6102 at 12%, asking for 5102 at 18% gives
    // 10, and asking for 5405 at 18% gives 15, the whole document.
    const bool proprios = complementos->Locate("CODIGOCFOP;ALIQIMPOSTO", VariantList{cfop, aliquota});
    const auto ler = [&](const QString &nome) {
        return proprios ? (*complementos)[nome].AsFloat() : complementos->Agregar("SUM(" + nome + ")").AsFloat();
    };
    Gravar({{"bsCompl", ler("bsCompl")}, {"vlrCompl", ler("vlrCompl")}});
}

void TnFisDMControleRegra::LerSubTribut(const TnDocumento &documento, int64_t cfop, double aliquota)
{
    // CFOP and rate narrow the sums independently, and there is no falling back to the whole
    // document as in LerCompl.
    TnSelect sql{documento.Select(SubTribut, "SUBTRIBUT"), {documento.Empresa, documento.Chave}};
    sql.E(cfop != 0, "CODIGOCFOP", cfop).E(aliquota != -1, "ALIQIMPOSTOCFOP", aliquota);
    CarregarValores(sql.Texto, sql.Valores);
}

void TnFisDMControleRegra::LerPisCofins(const TnDocumento &documento, int64_t cfop)
{
    TnSelect sql{documento.Select(PisCofins, "PISCOFINS"), {documento.Empresa, documento.Chave}};
    sql.E(cfop != 0, "CODIGOCFOP", cfop);
    CarregarValores(sql.Texto, sql.Valores);
}

void TnFisDMControleRegra::CarregarLctoDBEntradaAnexo(int64_t empresa, int64_t chave, int64_t anexo)
{
    TnSelect sql{TnDocumento{empresa, "A", chave}.Select(Anexo, "ANEXORS"), {empresa, chave}};
    sql.E(anexo != 0, "CODIGOANEXO", anexo);
    CarregarValores(sql.Texto, sql.Valores);
}

void TnFisDMControleRegra::CarregarLctoBDSaidaRet(int64_t empresa, int64_t chave)
{
    CarregarValores(TnDocumento{empresa, "B", chave}.Select(Retidos, "RETIDO"), {empresa, chave});
}

void TnFisDMControleRegra::CarregarLctoBDEntradaRetCompleto(int64_t empresa, int64_t chave)
{
    Carregar({empresa, "C", chave}, [&] { CarregarLctoBDEntradaRet(empresa, chave); });
}

void TnFisDMControleRegra::CarregarLctoBDEntradaRet(int64_t empresa, int64_t chave)
{
    // This record has a table and a key of its own, which TnDocumento::Select can't name. Its
    // accounting value is read here because no header is read for it.
    CarregarValores(
        QString(
            "select VALORCONTABIL vlrContabil, %1 from LCTOFISENTRETIDO where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISENTRETIDO = :CHAVE")
            .arg(Retidos),
        {empresa, chave});
}

// ---- payments of duplicates

bool TnFisDMControleRegra::ProcurarDuplicata(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela,
                                             int64_t seq, bool carregar)
{
    return Procurar({empresa, origem, chave, dono, parcela, seq})
        || (carregar && CarregarDuplicata(empresa, origem, chave, dono, parcela, seq));
}

bool TnFisDMControleRegra::CarregarDuplicata(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela,
                                             int64_t seq)
{
    Carregar({empresa, origem, chave, dono, parcela, seq}, [&] {
        if (origem == "E" || origem == "F")
            LerPagamento(empresa, origem, chave, dono, parcela, seq);
    });
    return true;
}

void TnFisDMControleRegra::RelerPagamento(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela,
                                          int64_t seq)
{
    // Asked without loading, since a row loaded here would be read a second time by LerPagamento.
    if (ProcurarDuplicata(empresa, origem, chave, dono, parcela, seq, false))
        LerPagamento(empresa, origem, chave, dono, parcela, seq);
    else
        CarregarDuplicata(empresa, origem, chave, dono, parcela, seq);
}

void TnFisDMControleRegra::LerPagamento(int64_t empresa, const QString &origem, int64_t chave, int64_t dono, const QString &parcela,
                                        int64_t seq)
{
    // Any origin but "E" is read as an exit's; CarregarDuplicata lets only "E" and "F" through.
    // The owner's column changes with the side.
    const bool entrada = origem == "E";
    CarregarValores(QString("select %1 from DUPLICATA%2PGTO where CODIGOEMPRESA = :EMPRESA and CHAVEDUPLICATA%2 = :CHAVE and %3 = :DONO "
                            "and NUMEROPARCELA = :PARCELA and SEQ = :SEQ")
                        .arg(Pagamento, entrada ? "ENT" : "SAI", entrada ? "CODIGOPESSOA" : "CODIGOESTAB"),
                    {empresa, chave, dono, parcela, seq});
}

// ---- a period

void TnFisDMControleRegra::CarregarDadosImpostos(const QString &origem, int64_t empresa, int64_t estab, TDateTime dataInicial,
                                                 TDateTime dataFinal)
{
    // Emptied first and given its company last, so that if a query throws, NoPeriodo doesn't match
    // the company and a half-read period isn't used.
    periodo = {};
    const QString lado = GetOrigem(origem), chave = "CHAVELCTOFIS" + lado;
    // Serves twice: as the source of the lines and, inside "ler", to pick the documents whose
    // other groups are fetched. Type 3 is included because SomarLinhas puts it under ICMS too.
    const QString comICMS =
        QString(" from LCTOFIS%1CFOP CF join CFOP C on C.CODIGOEMPRESA = CF.CODIGOEMPRESA and C.CODIGOESTAB = CF.CODIGOESTAB "
                "and C.CODIGOCFOP = CF.CODIGOCFOP where CF.CODIGOEMPRESA = :EMPRESA and CF.CODIGOESTAB = :ESTAB "
                "and CF.DATALCTOFIS between :INICIAL and :FINAL and CF.TIPOIMPOSTO in (1, 3) and C.FINALIDADE in (0, 4)")
            .arg(lado);
    // The index is what the later SetRange calls by key and CFOP work on. The SQL must have the
    // four markers in this order.
    const auto abrir = [&](const QString &sql) {
        TnCursor grupo = ExecutarSQL(sql, {empresa, estab, dataInicial, dataFinal});
        grupo->SetIndexFieldNames(chave + ";CODIGOCFOP");
        return grupo;
    };
    // "distinct" keeps a document with several lines from being joined, and summed, several times.
    // A group without CFOP gets a constant 0 in that column, so that the amounts start at the same
    // position for Somar.
    const auto ler = [&](const QString &colunas, const char *filha, bool porCFOP = false) {
        const QString grupo = "T." + chave + (porCFOP ? ", T.CODIGOCFOP" : "");
        return abrir(QString("select %1%2, %3 from (select distinct CF.CODIGOEMPRESA, CF.%4%5%6) DADOS "
                             "join LCTOFIS%7 T on T.CODIGOEMPRESA = DADOS.CODIGOEMPRESA and T.%4 = DADOS.%4%8%9")
                         .arg(grupo, porCFOP ? "" : ", 0 CODIGOCFOP", colunas, chave, porCFOP ? ", CF.CODIGOCFOP" : "", comICMS,
                              lado + filha, porCFOP ? " and T.CODIGOCFOP = DADOS.CODIGOCFOP" : "",
                              colunas.startsWith("sum(") ? " group by " + grupo : ""));
    };
    periodo.Cabecalho = ler(ImpostosDoCabecalho(origem == "A") + ", " + Despesas, "");
    periodo.Linhas = abrir(QString("select CF.%1, CF.CODIGOCFOP, %2%3").arg(chave, Linhas, comICMS));
    periodo.Compl = ler(Compl, "COMPL");
    periodo.SubTribut = ler(SubTribut, "SUBTRIBUT", true);
    periodo.PisCofins = ler(PisCofins, "PISCOFINS", true);
    // The cursor of the other side stays null, which Somar passes over.
    if (origem == "A")
        periodo.Anexo = ler(Anexo, "ANEXORS");
    else
        periodo.Retido = ler(Retidos, "RETIDO");
    periodo.Empresa = empresa;
    periodo.Lado = lado;
}

// Adds up the columns after key and CFOP, each under its own field name, which is the variable's.
// A document without rows in the group gives an empty map, so no variable of the group is named to
// Gravar.
void TnFisDMControleRegra::Somar(const TnCursor &grupo, int64_t chave, int64_t cfop)
{
    if (!grupo)
        return;
    std::map<QString, double> somas;
    grupo->SetRange(cfop ? VariantList{chave, cfop} : VariantList{chave});
    for (grupo->First(); !grupo->Eof(); grupo->Next())
        for (int i = 2; i < grupo->FieldCount(); ++i)
            somas[grupo->Fields(i).FieldName] += grupo->Fields(i).AsFloat();
    Gravar(somas);
}

void TnFisDMControleRegra::CarregarLctoBD(const QString &origem, int64_t empresa, int64_t chave, int64_t cfop)
{
    ProcurarLcto(empresa, origem, chave);
    if (!NoPeriodo(origem, empresa))
        return;
    Somar(periodo.Cabecalho, chave);
    periodo.Linhas->SetRange(cfop ? VariantList{chave, cfop} : VariantList{chave});
    // A document that isn't in the period has an empty range, and its sums are written as zeros.
    SomarLinhas(*periodo.Linhas);
}

void TnFisDMControleRegra::CarregarLctoBDCompleto(const QString &origem, int64_t empresa, int64_t chave, int64_t cfop)
{
    // Added before anything else so that CarregarLctoBD finds the row and doesn't load it from the
    // database. If another company or side was kept, the row stays as added.
    AdicionarLcto(empresa, origem, chave);
    if (!NoPeriodo(origem, empresa))
        return;
    CarregarLctoBD(origem, empresa, chave, cfop);
    CarregarLctoBDCompl(chave);
    CarregarLctoBDSubTribut(chave, cfop);
    CarregarLctoBDPISCOFINSOutros(chave, cfop);
    CarregarLctoBDAnexo(chave);
    CarregarLctoBDRetido(chave);
}

}
