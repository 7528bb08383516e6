/*
 * Fetches a company's tax options in two ways. The option loaders build a select and hand it to
 * Carregar, which opens the caller's cursor the first time and only refreshes it afterwards.
 * GetOpcoesEmpresa and GetOpcoesFilial instead fill a list in memory with a line for each regime
 * that applies on a date, asking the shared objects of the nUtil units or, through Opcao, the
 * tables themselves. Those objects keep the company, establishment and dates set here, so the key
 * has to be set before each question.
 */
#include "nFisRepositorioImpOptante_U.h"
#include "nFisEnquadramento_U.h"
#include "nFisSConstsEstados.h"
#include "nSQLTexto.h"
#include "nUtilContPatronal_U.h"
#include "nUtilDB.h"
#include "nUtilIPI_U.h"
#include "nUtilISSQN_U.h"
#include "nUtilLALUR_U.h"
#include "nUtilLucroPresumido_U.h"
#include "nUtilLucroReal_U.h"
#include "nUtilSSimplesFederal_U.h"

using nFisSConsts::LstEstadosICMS;

namespace nFisRepositorioImpOptante_U {
namespace {

using TnCursor = TnFisRepositorioImpOptante::TnCursor;
// Both orders are ascending, so the latest option is the last row, of its establishment or of the
// whole set.
constexpr char PorEstab[] = "CODIGOESTAB;DATAOPCAO", PorData[] = "DATAOPCAO";

// The text of "sql" matters only while the cursor is null. To read another state or form, the
// caller must drop the cursor; the next call then opens the new statement and binds the map again.
void Carregar(TnCursor &cursor, TnMapa &mapa, const VariantList &valores, const char *ordem, const QString &sql)
{
    if (cursor)
        return RefreshSQL(*cursor, valores);
    cursor = ExecutarSQL(sql, valores);
    cursor->SetIndexFieldNames(ordem);
    cursor->First();
    mapa.Mapear(*cursor);
}

// Table and column names come from the regime: "IPI" reads DATAIPI and APURAIPI of OPCAOIPI. The
// brackets around the two date tests let a caller append a further "and" that narrows both.
QString SqlOpcoes(const QString &regime, const QString &colunas, const QString &juncoes = {})
{
    // An exit, marked '0', is left out on the base date but kept before it. For day 10, a '0' of
    // day 10 is missing and one of day 5 is there, so the reader still has to look at OPCAO.
    return QString("select O.DATA%1 DATAOPCAO, O.APURA%1 OPCAO, %2 from OPCAO%1 O %3 where O.CODIGOEMPRESA = :pCodigoEmpresa "
                   "and ((O.DATA%1 = :pDataBase and O.APURA%1 <> '0') or (O.DATA%1 < :pDataBase))")
        .arg(regime, colunas, juncoes);
}

/// A state without a table of its own is that of the row's establishment.
QString SqlICMS(const QString &sigla, const QString &extras = {})
{
    const bool propria = LstEstadosICMS.contains(sigla);
    // "AC" reads OPCAOICMSOUTROS, joined to ESTAB and filtered by its state; an empty text reads
    // the same table unfiltered. "SC" reads OPCAOICMSSC with no join, its ESTADO being a literal.
    return QString("select O.CODIGOESTAB, O.DATAICMS%1 DATAOPCAO, O.APURAICMS%1 OPCAO, O.CODIGOIMPOSTOICMS CODIGOIMPOSTO, "
                   "O.VARIACAOIMPOSTOICMS VARIACAOIMPOSTO, O.REGIMEAPURACAO, O.PORTEEMPRESA, O.PERIODOAPUICMS%1 PERIODOAPU, "
                   "O.TIPOESTABELECIMENTO, %2 ESTADO %4 from OPCAOICMS%1 O %3 where O.CODIGOEMPRESA = :CodigoEmpresa "
                   "and O.DATAICMS%1 = :pDataBase and O.APURAICMS%1 <> '0'")
               .arg(nFisSConsts::SufixoOpcaoICMS(sigla), propria ? ValorParaSQL(sigla) : "E.SIGLAESTADO",
                    propria ? "" : "join ESTAB E on E.CODIGOEMPRESA = O.CODIGOEMPRESA and E.CODIGOESTAB = O.CODIGOESTAB", extras)
        + (propria || sigla.isEmpty() ? "" : " and E.SIGLAESTADO = " + ValorParaSQL(sigla));
}

// The caller owns the list. Lines are appended by position, so the order of these fields must
// match the AppendRecord calls below.
TnCursor CriarLista(const char *terceira)
{
    auto lista = std::make_unique<TnClientDataSet>();
    lista->FieldDefs = {{"IMPOSTO", ftInteger}, {"REGIME", ftInteger}, {terceira, ftInteger}, {"DESCRICAO", ftString, 50}};
    lista->CreateDataSet();
    return lista;
}

/// Sets the cache's key, and gives the date of the option in force.
TDateTime EmVigor(auto &cache, int64_t empresa, TDateTime data)
{
    // The key must be complete before the search; where it includes the establishment, the caller
    // sets CodigoEstab first.
    cache.CodigoEmpresa = empresa;
    cache.DataInicial = cache.DataFinal = data;
    return cache.ProcurarDataOpcao(data);
}

/// Whether the latest row up to the last value, a date, adopts the regime, and these columns of it. A row may end a regime.
Variant Opcao(const QString &regime, const QString &colunas, const QString &dono, const VariantList &valores)
{
    // The owner's condition stands outside and inside the subquery, so that the latest date is
    // that of the same owner. The flag plays no part in the choice: after an adoption on day 1 and
    // an exit on day 5, day 10 finds the '0' and not the older '1'.
    return PegarValorCampo("OPCAO" + regime, "APURA" + regime + ", " + colunas,
                           QString("%2 and DATA%1 = (select max(DATA%1) from OPCAO%1 where %2 and DATA%1 <= :DATA)").arg(regime, dono),
                           valores);
}

/// The names of the codes 1, 2 …; the last one is that of all others.
QString Nome(int64_t codigo, const QStringList &nomes) { return nomes.value(codigo - 1, nomes.last()); }

}

void TnFisRepositorioImpOptante::CarregarDadosImposto(TnCursor &cursor, TField *&descricao)
{
    // A later call leaves descricao alone too; it points into this cursor and is good only as long
    // as the cursor lives.
    if (cursor)
        return;
    cursor = ExecutarSQL("select CODIGOIMPOSTO, VARIACAOIMPOSTO, DESCRIMPOSTO from IMPOSTO");
    cursor->SetIndexFieldNames("CODIGOIMPOSTO;VARIACAOIMPOSTO");
    descricao = &cursor->FieldByName("DESCRIMPOSTO");
}

void TnFisRepositorioImpOptante::CarregarDadosEstab(TnCursor &cursor, TMapEstab &mapa, const VariantList &valores)
{
    Carregar(cursor, mapa, valores, "CODIGOESTAB", "select " + mapa.Colunas() + " from ESTAB where CODIGOEMPRESA = :CodigoEmpresa");
}

void TnFisRepositorioImpOptante::CarregarOpcaoICMS(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores,
                                                   const QString &sigla)
{
    QStringList partes;
    // Without a state the statement unites the 22 state tables and, after the loop,
    // OPCAOICMSOUTROS: 23 selects.
    if (sigla.isEmpty())
        for (const QString &estado : LstEstadosICMS)
            partes << SqlICMS(estado);
    // The extra columns are added only when SC is read alone, since the parts of a union must have
    // the same columns.
    partes << SqlICMS(sigla, sigla == "SC" ? ", O.CLASSIFVCTOICMS, O.CODIGOIMPOSTODAICP, O.CLASSIFVCTODAICP" : "");
    Carregar(cursor, mapa, valores, PorEstab, partes.join(" union all "));
}

void TnFisRepositorioImpOptante::CarregarOpcaoIPI(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores)
{
    // PERIODOAPUIPI takes the alias that ICMS and ISSQN also use, so one map field serves the
    // three.
    Carregar(cursor, mapa, valores, PorEstab,
             SqlOpcoes("IPI", "CODIGOESTAB, CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPUIPI PERIODOAPU, TIPOESTABELECIMENTO"));
}

void TnFisRepositorioImpOptante::CarregarOpcaoISSQN(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores)
{
    Carregar(cursor, mapa, valores, PorEstab,
             SqlOpcoes("ISSQN", "CODIGOESTAB, CODIGOIMPOSTO, VARIACAOIMPOSTO, PERIODOAPUISSQN PERIODOAPU, REGIMEESTIMAFIXA"));
}

void TnFisRepositorioImpOptante::CarregarOpcaoSimplesFederal(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores)
{
    // This option belongs to the whole company: no CODIGOESTAB is read, and the rows go by date
    // alone.
    Carregar(cursor, mapa, valores, PorData, SqlOpcoes("SIMPLESFEDERAL", "CODIGOIMPOSTO, VARIACAOIMPOSTO, TIPOEMPRESA"));
}

void TnFisRepositorioImpOptante::CarregarOpcaoSimplesNacional(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores)
{
    // The table's name has a double S; with a single one it is that of Simples Federal.
    Carregar(cursor, mapa, valores, PorData,
             SqlOpcoes("SSIMPLESFEDERAL",
                       "REGIMEAPURACAO, CODIGOIMPOSTO, VARIACAOIMPOSTO, TIPOEMPRESA, ICMSFIXO, VALORICMS, ISSQNFIXO, VALORISSQN"));
}

void TnFisRepositorioImpOptante::CarregarOpcaoLucroPresumido(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores)
{
    Carregar(cursor, mapa, valores, PorData,
             SqlOpcoes("LUCROPRESUMIDO",
                       "TIPOEMPRESA, CODIGOIMPOSTOPISFAT, VARIACAOIMPOSTOPISFAT, CODIGOIMPOSTOCOFINSFAT, "
                       "VARIACAOIMPOSTOCOFINSFAT, CODIGOIMPOSTOCSLL, VARIACAOIMPOSTOCSLL, CODIGOIMPOSTOIRPJ, VARIACAOIMPOSTOIRPJ, "
                       "CODIGOIMPOSTOIRPJLME, VARIACAOIMPOSTOIRPJLME, PERIODOAPUIRPJCSLL"));
}

void TnFisRepositorioImpOptante::CarregarOpcaoLucroRealPisCofins(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores)
{
    Carregar(cursor, mapa, valores, PorData,
             SqlOpcoes("LUCROREAL",
                       "REGIMEAPUPISCOFINS, APURAPISFAT, CODIGOIMPOSTOPISFAT, VARIACAOIMPOSTOPISFAT, CODIGOIMPOSTOPISCUM, "
                       "VARIACAOIMPOSTOPISCUM, APURACOFINSFAT, CODIGOIMPOSTOCOFINSFAT, VARIACAOIMPOSTOCOFINSFAT, "
                       "CODIGOIMPOSTOCOFINSCUM, VARIACAOIMPOSTOCOFINSCUM"));
}

void TnFisRepositorioImpOptante::CarregarOpcaoLalur(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores)
{
    Carregar(cursor, mapa, valores, PorData,
             SqlOpcoes("LALUR",
                       "REGIMEAPURACAO, APURAIRPJ, CODIGOIMPOSTOIRPJ, VARIACAOIMPOSTOIRPJ, APURACSLL, CODIGOIMPOSTOCSLL, "
                       "VARIACAOIMPOSTOCSLL"));
}

void TnFisRepositorioImpOptante::CarregarOpcaoContribPatronal(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores)
{
    Carregar(cursor, mapa, valores, PorData,
             SqlOpcoes("CONTPATRONAL",
                       "TIPOAPURACAO, CODIGOIMPOSTOTIC, VARIACAOIMPOSTOTIC, CODIGOIMPOSTOCOMERCIO, VARIACAOIMPOSTOCOMERCIO, "
                       "CODIGOIMPOSTOOUTROS, VARIACAOIMPOSTOOUTROS"));
}

void TnFisRepositorioImpOptante::CarregarOpcaoECF(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores, int formaTribut)
{
    static constexpr struct {
        int Forma;
        const char *Tabela, *Regime;
    } formas[] = {{1, "OPCAOECFREAL", "REGIMEAPURACAO"},
                  {5, "OPCAOECFPRESUMIDO", "PERIODOAPUIRPJCSLL"},
                  {9, "OPCAOECFIMUNEISENTAS", "REGIMEAPURACAO"}};
    QString regime, juncoes;
    for (const auto &[forma, tabela, coluna] : formas) {
        // Form 5 adds " when 5 then OP5.PERIODOAPUIRPJCSLL"; a form without an entry in the list
        // leaves REGIMEAPURACAO null.
        regime += QString(" when %1 then OP%1.%2").arg(forma).arg(coluna);
        // Left joins keep a row of OPCAOECF even if the table of its form has none for that date.
        juncoes += QString(" left join %2 OP%1 on OP%1.CODIGOEMPRESA = O.CODIGOEMPRESA and OP%1.CODIGOESTAB = O.CODIGOESTAB "
                           "and OP%1.DATAECF = O.DATAECF")
                       .arg(forma)
                       .arg(tabela);
    }
    Carregar(cursor, mapa, valores, PorEstab,
             SqlOpcoes("ECF",
                       "O.CODIGOEMPRESA, O.CODIGOESTAB, O.FORMATRIBUTLUCRO, case O.FORMATRIBUTLUCRO" + regime + " end REGIMEAPURACAO",
                       juncoes)
                 + (formaTribut ? " and O.FORMATRIBUTLUCRO = " + ValorParaSQL(formaTribut) : ""));
}

void TnFisRepositorioImpOptante::CarregarOpcaoEFD(TnCursor &cursor, TMapOpcaoImposto &mapa, const VariantList &valores, int incidencia)
{
    Carregar(cursor, mapa, valores, PorEstab,
             SqlOpcoes("EFD",
                       "CODIGOESTAB, APURAPIS, APURACOFINS, CODIMPOSTOPISNC, VARIMPOSTOPISNC, CODIMPOSTOPISCUM, VARIMPOSTOPISCUM, "
                       "CODIMPOSTOCOFINSNC, VARIMPOSTOCOFINSNC, CODIMPOSTOCOFINSCUM, VARIMPOSTOCOFINSCUM, INDINCTRIB")
                 + (incidencia ? " and INDINCTRIB = " + ValorParaSQL(incidencia) : ""));
}

QString TnFisRepositorioImpOptante::GetPeriodo(int64_t tipoImposto, int64_t periodo)
{
    // Code 7 is out of sequence and so handled apart; 3 gives "Mensal", and 4 an empty text.
    if (tipoImposto == 1 || tipoImposto == 2 || tipoImposto == 10)
        return periodo == 7 ? "Semanal" : QStringList{"Decendial", "Quinzenal", "Mensal"}.value(periodo - 1);
    return tipoImposto == 31 || tipoImposto == 34 ? QStringList{"Mensal", "Trimestral"}.value(periodo - 1) : QString();
}

QString TnFisRepositorioImpOptante::GetEnquadramento(int64_t tipoImposto, int64_t regime, int64_t porte, const QString &sigla)
try {
    return nFisRepositorioEnquadramento_U::TnFisRepositorioEnquadramento(tipoImposto, regime, porte, sigla).Enquadramento;
} catch (const std::exception &) {
    // Replaces errors such as the one that map::at throws, whose own text is lost.
    throw Exception("Erro ao carregar o Enquadramento!");
}

TnCursor TnFisRepositorioImpOptante::GetOpcoesEmpresa(int64_t empresa, TDateTime data)
{
    TnCursor lista = CriarLista("TIPO");
    auto &real = nUtilLucroReal_U::ControleLucroReal();
    // EmVigor runs in the initializer, so the shared object has its key before ApuraLucroReal is
    // asked. Nome gives its last name to unlisted codes: 1 is "Não-Cum.", 2 is "Ambos", and 3 or 0
    // is "Cumulativo".
    if (const TDateTime opcao = EmVigor(real, empresa, data); real.ApuraLucroReal(opcao))
        lista->AppendRecord({32, real.RegimeApuracao(opcao), real.TipoApuracao(opcao),
                             "Lucro Real (PIS e COFINS) " + Nome(real.RegimeApuracao(opcao), {"Não-Cum.", "Ambos", "Cumulativo"})});
    auto &lalur = nUtilLALUR_U::ControleLALUR();
    if (const TDateTime opcao = EmVigor(lalur, empresa, data); lalur.APuraLalur(opcao))
        lista->AppendRecord({34, lalur.GetRegimeApuracao(opcao), 0,
                             "Lucro Real (IRPJ e CSLL) " + Nome(lalur.GetRegimeApuracao(opcao), {"Mensal", "Trim."})});
    auto &presumido = nUtilLucroPresumido_U::ControleLucroPresumido();
    if (const TDateTime opcao = EmVigor(presumido, empresa, data); presumido.ApuraLucroPresumido(opcao))
        lista->AppendRecord(
            {31, 0, presumido.TipoEmpresa(opcao), "Lucro Presumido " + Nome(presumido.TipoEmpresa(opcao), {"(ME)", "(EPP)", "(Normal)"})});

    const auto simples = [&](int imposto, const QString &nome, const QString &regime) {
        // This asks the table, without a shared object. A flag other than '1' adds no line;
        // TIPOEMPRESA 1 gives "(ME)" and any other value "(EPP)".
        const Variant opcao = Opcao(regime, "TIPOEMPRESA", "CODIGOEMPRESA = :EMPRESA", {empresa, data});
        if (opcao[0].AsString() == "1")
            lista->AppendRecord({imposto, 0, opcao[1].AsInteger(), nome + Nome(opcao[1].AsInteger(), {" (ME)", " (EPP)"})});
    };
    simples(30, "Simples Federal", "SIMPLESFEDERAL");
    simples(33, "Simples Nacional", "SSIMPLESFEDERAL");

    auto &patronal = nUtilContPatronal_U::UtilControlePatronal();
    patronal.CodigoEmpresa = empresa;
    patronal.SetDataFinal(data);
    if (patronal.GetApuraContPatronal())
        lista->AppendRecord({45, 0, 0, "Contribuição Previdenciária"});
    // Appending leaves the list at its last line, and a reader expects to start at the first.
    lista->First();
    return lista;
}

TnCursor TnFisRepositorioImpOptante::GetOpcoesFilial(int64_t empresa, int64_t estab, TDateTime data)
{
    const QString doEstab = nUtilGetters_U::DoEstab;
    TnCursor lista = CriarLista("PORTE");
    const QString sigla = PegarValorCampo("ESTAB", "SIGLAESTADO", doEstab, {empresa, estab}).AsString();
    // Without a state the list comes back empty, but not null.
    if (sigla.isEmpty())
        return lista;
    // For a state without a table of its own this is "OUTROS", which serves as table suffix, label
    // and key of the name: regime 3 in "AC" reads "ICMS/OUTROS (Simples Nacional)", from the
    // second list of "Demais".
    const QString estado = nFisSConsts::SufixoOpcaoICMS(sigla);
    const Variant icms = Opcao("ICMS" + estado, "REGIMEAPURACAO, PORTEEMPRESA", doEstab, {empresa, estab, data});
    if (icms[0].AsString() == "1")
        lista->AppendRecord({1, icms[1], icms[2],
                             QString("ICMS/%1 (%2)").arg(estado, GetEnquadramento(1, icms[1].AsInteger(), icms[2].AsInteger(), estado))});

    auto &iss = nUtilISSQN_U::ControleISSQN();
    iss.CodigoEstab = estab;
    const TDateTime opcao = EmVigor(iss, empresa, data);
    // DATAISSQN is asked for only because Opcao needs a second column; just the flag is read. An
    // exit as the latest row leaves no line.
    if (opcao && Opcao("ISSQN", "DATAISSQN", doEstab, {empresa, estab, data})[0].AsString() == "1") {
        const QString regime = iss.GetRegimeEstimaFixa(opcao);
        // An empty regime is stored as an empty Variant, not as 0. With "1" the text is "ISSQN
        // (Estimativa Fixa)".
        lista->AppendRecord(
            {2, regime.isEmpty() ? Variant() : regime, 0, QString("ISSQN (%1)").arg(GetEnquadramento(2, VarToIntDef(regime), 0, estado))});
    }

    auto &ipi = nUtilIPI_U::ControleIPI();
    ipi.CodigoEmpresa = empresa;
    ipi.CodigoEstab = estab;
    ipi.DataInicial = data;
    if (ipi.GetApuraIPI())
        lista->AppendRecord({10, 0, 0, "IPI"});
    lista->First();
    return lista;
}

}
