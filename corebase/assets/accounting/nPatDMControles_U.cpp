/*
 * Keeps the control modules of the assets area: establishment settings, assessed periods, ledger
 * accounts and accounting tables. Each is reached through an accessor that returns a shared
 * module, so what one caller loads serves the next. Lookups try memory first and go to the
 * database on a miss; the Atualizar and Limpar methods drop what is held so that a later lookup
 * reads again. For accounts and tables the lookup also leaves the dataset on the row found, and
 * callers read their fields from there.
 */
#include "nPatDMControles_U.h"
#include "nDateUtil.h"
#include "nModuloDeControle.h"
#include "nTransacao.h"
#include "nUtilDB.h"

using nPatTipos::TTabelaCtbPat;

namespace nPatDMControles_U {
namespace {

TnModuloDeControle<TnPatDMControleEstab> estabs("TnPatDMControleEstab",
                                                "Controle das Configurações da Matriz/Filial no Controle Patrimonial");
TnModuloDeControle<TnPatDMControleApuracao> apuracoes("TnPatDMControleApuracao", "Controle dos Períodos Apurados no Controle Patrimonial");
TnModuloDeControle<TnPatDMControleContaCtb> plano("TnPatDMControleContaCtb", "Controle das Contas Contábeis", {npmnPAT, npmnFis});
TnModuloDeControle<TnPatDMControleContabil> contabil("TnPatDMControleContabil", "Controle das Tabelas Contabeis", {npmnPAT});

constexpr const char *Periodos = "PERIODOAPURADOPAT";
// A period is matched by its first day alone. One running from 01/05 to 31/05 is not matched by a
// range that starts on 10/05, although they overlap.
constexpr const char *ComInicioEntre = "CODIGOEMPRESA = :EMPRESA and DATAINICIAL between :DE and :ATE";

// The name serves both as dataset field and as struct member, so it must be spelled like the
// column of TABELACTBPAT, letter case aside. A column added to one of these lists enters the cache
// and PegarTabelaCtbFromCDS together.
#define COLUNA(nome) {#nome, &TTabelaCtbPat::nome}
constexpr std::pair<const char *, int64_t TTabelaCtbPat::*> CodigosDaTabela[] = {COLUNA(ContaCtb),
                                                                                 COLUNA(ContaCtbDebEnc),
                                                                                 COLUNA(CodigoHistCtbDebEnc),
                                                                                 COLUNA(ContaCtbCredEnc),
                                                                                 COLUNA(CodigoHistCtbCredEnc),
                                                                                 COLUNA(ContaCtbReavCusto),
                                                                                 COLUNA(CodigoHistCtbReavCusto),
                                                                                 COLUNA(ContaCtbVendaCusto),
                                                                                 COLUNA(CodigoHistCtbVendaCusto),
                                                                                 COLUNA(ContaCtbPerdaCusto),
                                                                                 COLUNA(CodigoHistCtbPerdaCusto),
                                                                                 COLUNA(ContaCtbBaixaEnc),
                                                                                 COLUNA(CodigoHistCtbBaixaEnc),
                                                                                 COLUNA(CODIGOHISTCTBTRANSFENC),
                                                                                 COLUNA(CODIGOHISTCTBTRANSFCUSTO),
                                                                                 COLUNA(CODIGOHISTCTBDEBITOCOFINS),
                                                                                 COLUNA(CODIGOHISTCTBDEBITOPIS),
                                                                                 COLUNA(CONTACTBDEBITOCOFINS),
                                                                                 COLUNA(CONTACTBDEBITOPIS),
                                                                                 COLUNA(CONTACTBCREDITOPIS),
                                                                                 COLUNA(CODIGOHISTCTBCREDITOPIS),
                                                                                 COLUNA(CONTACTBCREDITOCOFINS),
                                                                                 COLUNA(CODIGOHISTCTBCREDITOCOFINS),
                                                                                 COLUNA(CONTACTBTRANSFENCFILIAIS),
                                                                                 COLUNA(CONTACTBTRANSFCUSTOFILIAIS)};
constexpr std::pair<const char *, QString TTabelaCtbPat::*> TextosDaTabela[] = {
    COLUNA(ComplHistCtbDebEnc),       COLUNA(ComplHistCtbCredEnc),   COLUNA(ComplHistCtbReavCusto),  COLUNA(ComplHistCtbVendaCusto),
    COLUNA(ComplHistCtbPerdaCusto),   COLUNA(ComplHistCtbBaixaEnc),  COLUNA(COMPLHISTCTBTRANSFENC),  COLUNA(COMPLHISTCTBTRANSFCUSTO),
    COLUNA(COMPLHISTCTBDEBITOCOFINS), COLUNA(COMPLHISTCTBDEBITOPIS), COLUNA(COMPLHISTCTBCREDITOPIS), COLUNA(COMPLHISTCTBCREDITOCOFINS)};
#undef COLUNA

// The fields must be defined before the dataset is created. The order given here is also the order
// in which FindKey takes its values, so changing it means changing each FindKey call on that
// dataset.
void Criar(TnClientDataSet &cds, std::vector<TFieldDef> campos, const QString &ordem)
{
    cds.FieldDefs = std::move(campos);
    cds.nLogChanges = false;
    cds.CreateDataSet();
    cds.SetIndexFieldNames(ordem);
}

}

TnPatDMControleEstab &ControleEstab() { return estabs.Modulo(); }
TnPatDMControleApuracao &ControleApuracao() { return apuracoes.Modulo(); }
TnPatDMControleContaCtb &ControleContaCtb() { return plano.Modulo(); }
TnPatDMControleContabil &ControleContabil() { return contabil.Modulo(); }

void RegistrarControlesPat()
{
    estabs.Registrar();
    apuracoes.Registrar();
    plano.Registrar();
    contabil.Registrar();
}

// ---- establishments

TnPatDMControleEstab::TnPatDMControleEstab()
{
    // The queries in CarregarEstab fill these fields by name, through aliases where the column is
    // called something else: DataInicialExercCtb is DATAINICIALEXERC of CFGEMPRESACTB. A field
    // needs both its declaration here and a query that delivers it.
    DeclararConfig({{"DataInicialExerc", ftDate},
                    {"DataFinalExerc", ftDate},
                    {"UsaNumeracaoAuto", ftString, 1},
                    {"UsaControleGarantia", ftString, 1},
                    {"UsaControleValorAq", ftString, 1},
                    {"UtilCentroCusto", ftString, 1},
                    {"InicioUtilCentroCusto", ftDate},
                    {"UtilLocalFisico", ftString, 1},
                    {"InicioUtilLocalFisico", ftDate},
                    {"ControleEncargo", ftSmallint},
                    {"UsaContabilidade", ftString, 1},
                    {"DataInicialExercCtb", ftDate},
                    {"DataFinalExercCtb", ftDate},
                    {"UsaCentroCusto", ftString, 1},
                    {"DataInicialCentroCusto", ftDate},
                    {"ApelidoEstab", ftString, 10},
                    {"UTILIZARATEIOGERENCIAL", ftBoolean}});
}

bool TnPatDMControleEstab::CarregarEstab(int64_t empresa, int64_t estab)
{
    TnDMControleEstab::CarregarEstab(empresa, estab);
    // USACONTABILIDADE starts as '0' and becomes '1' when the accounting configuration is added
    // below. A company known only to accounting keeps '0', gets just its fiscal year, and returns
    // before the nickname is read.
    if (!IncluirConfig(empresa, estab, "select P.*, '0' USACONTABILIDADE from CFGEMPRESAPAT P where P.CODIGOEMPRESA = :EMPRESA"))
        // The books have their fiscal year, whether the assets are configured or not.
        return IncluirConfig(empresa, estab,
                             "select '0' USACONTABILIDADE, DATAINICIALEXERC DATAINICIALEXERCCTB, DATAFINALEXERC DATAFINALEXERCCTB "
                             "from CFGEMPRESACTB where CODIGOEMPRESA = :EMPRESA");
    // The start date of the cost centres is taken only while their use is '1'; otherwise it comes
    // back null, even if an old date is still stored.
    CompletarConfig("select '1' USACONTABILIDADE, DATAINICIALEXERC DATAINICIALEXERCCTB, DATAFINALEXERC DATAFINALEXERCCTB, "
                    "UTILCENTROCUSTO USACENTROCUSTO, case UTILCENTROCUSTO when '1' then INICIOUTILCENTROCUSTO end DATAINICIALCENTROCUSTO "
                    "from CFGEMPRESACTB where CODIGOEMPRESA = :EMPRESA");
    CompletarConfig("select APELIDOESTAB from ESTAB where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB");
    return true;
}

// ---- assessed periods

bool TnPatDMControleApuracao::ProcurarApuracao(int64_t empresa, TDateTime data, bool noPeriodo)
{
    // Each company and date holds two separate answers, one for each value of noPeriodo. An answer
    // may be unset, false or true, and only an unset one costs a query, so a "no" is remembered as
    // well as a "yes".
    const TnResposta &sabido = respostas[empresa][data];
    if (noPeriodo)
        return sabido.ApuPeriodo ? *sabido.ApuPeriodo : CarregarPeriodo(empresa, data);
    return sabido.ApuPosterior ? *sabido.ApuPosterior : CarregarPosterior(empresa, data);
}

bool TnPatDMControleApuracao::CarregarPeriodo(int64_t empresa, TDateTime data)
{
    // Both ends count: a period from 01/05 to 31/05 covers either day. emplace stores the answer
    // and hands it back, replacing an older one.
    return respostas[empresa][data].ApuPeriodo.emplace(
        PegarTemRegistro(Periodos, "CODIGOEMPRESA = :EMPRESA and DATAINICIAL <= :DIA and DATAFINAL >= :DIA", {empresa, data.Data()}));
}

bool TnPatDMControleApuracao::CarregarPosterior(int64_t empresa, TDateTime data)
{
    // The comparison is strict. A period starting on 01/06 is later than 31/05, but not later than
    // 01/06 itself.
    return respostas[empresa][data].ApuPosterior.emplace(
        PegarTemRegistro(Periodos, "CODIGOEMPRESA = :EMPRESA and DATAINICIAL > :DIA", {empresa, data.Data()}));
}

// True means that the row may have this date. With noPeriodo the date must lie outside every
// assessed period; without it, no period may start after the date.
bool TnPatDMControleApuracao::ValidarDataApuracao(const TnClientDataSet &linha, const QString &campo, bool noPeriodo)
{
    const int64_t empresa = linha["CODIGOEMPRESA"].AsInteger();
    const TField &data = linha[campo];
    LimparEmpresa(empresa); // another station may have assessed the period
    // An edited row must be free at its old date too, or it could be moved out of an assessed
    // period: going from 15/05, already assessed, to an open 10/06 is refused. A new row has no
    // old date to check.
    if (linha.State() == dsEdit && !data.OldValue().IsNull() && ProcurarApuracao(empresa, data.OldValue().AsDateTime(), noPeriodo))
        return false;
    return !ProcurarApuracao(empresa, data.AsDateTime(), noPeriodo);
}

bool TnPatDMControleApuracao::TemAlgumaApuracao(int64_t empresa, TDateTime de, TDateTime ate) const
{
    // Asks the database each time and neither reads nor fills the remembered answers.
    return PegarTemRegistro(Periodos, ComInicioEntre, {empresa, de.Data(), ate.Data()});
}

int64_t TnPatDMControleApuracao::InserirPeriodoApuradoBD(int64_t empresa, TDateTime de, TDateTime ate)
{
    return InsertRegistro(Periodos, "CODIGOEMPRESA, DATAINICIAL, DATAFINAL, CODIGOUSUARIO, DATAHORAUSUARIO",
                          {empresa, de, ate, nDMConexao.CodigoUsuario, Now()});
}

int64_t TnPatDMControleApuracao::LimparApuracaoBD(int64_t empresa, TDateTime de, TDateTime ate, int periodicidade)
{
    // The remembered answers of the company would still report the periods deleted below.
    LimparEmpresa(empresa);
    int64_t excluidos = 0;
    TnTransacao transacao;
    // The range is cut into periods and each is deleted by its own statement. A range that yields
    // three months runs three deletes, adds up their counts and commits once, after the last.
    for (const TnPeriodo &periodo : GerarDataPeriodo(de, ate, periodicidade))
        excluidos += LimpaRegistro(Periodos, ComInicioEntre, {empresa, periodo.DataInicial.Data(), periodo.DataFinal.Data()});
    transacao.Commit();
    return excluidos;
}

// ---- accounts

TnPatDMControleContaCtb::TnPatDMControleContaCtb()
{
    Criar(cdsContaCtb,
          {{"CodigoEmpresa", ftInteger},
           {"ContaCtb", ftLargeint},
           {"TipoConta", ftSmallint},
           {"ContaImob", ftString, 1},
           {"NaturImob", ftSmallint},
           {"TipoEncargo", ftSmallint},
           {"TaxaEncargo", ftFloat},
           {"LimiteEncargo", ftFloat}},
          "CodigoEmpresa;ContaCtb");
}

void TnPatDMControleContaCtb::AtualizarContaCtb(int64_t empresa, int64_t conta)
{
    // Just forgets the account; the next ProcurarContaCtb loads it again.
    if (cdsContaCtb.FindKey({empresa, conta}))
        cdsContaCtb.Delete();
}

bool TnPatDMControleContaCtb::CarregarContaCtb(int64_t empresa, int64_t conta)
{
    const auto linha = ExecutarSQL("select TIPOCONTA, CONTAIMOB, NATURIMOB, TIPOENCARGO, TAXAENCARGO, LIMITEENCARGO from PLANOESPEC "
                                   "where CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA",
                                   {empresa, conta});
    // The old copy goes before the new row is added, so that the key is held once. The query has
    // already run by then, so if it throws, the old copy is still there.
    AtualizarContaCtb(empresa, conta);
    TnEdicao edicao(cdsContaCtb, TnEdicao::Nova);
    SincronizeDataSetValues(*linha, cdsContaCtb);
    // The query does not select the key, and an account that does not exist brings no row at all.
    // Setting the key by hand still stores a row for it, with TipoConta null, which marks the
    // account as known to be missing.
    cdsContaCtb["CodigoEmpresa"] = empresa;
    cdsContaCtb["ContaCtb"] = conta;
    edicao.Post();
    return !cdsContaCtb["TipoConta"].IsNull();
}

bool TnPatDMControleContaCtb::ProcurarContaCtb(int64_t empresa, int64_t conta)
{
    // A raised flag empties the cache once, at the next lookup, and is lowered in the same step.
    if (std::exchange(vencidas, false))
        LimparContas();
    // A held row with a null TipoConta answers false without a new query.
    return cdsContaCtb.FindKey({empresa, conta}) ? !cdsContaCtb["TipoConta"].IsNull() : CarregarContaCtb(empresa, conta);
}

Variant TnPatDMControleContaCtb::AsVariant(int64_t empresa, int64_t conta, const QString &campo)
{
    // Relies on ProcurarContaCtb leaving the dataset on the account's row. A null result can mean
    // a missing account or an empty field.
    return ProcurarContaCtb(empresa, conta) ? cdsContaCtb[campo].AsVariant() : Variant();
}

bool TnPatDMControleContaCtb::AsBoolean(int64_t empresa, int64_t conta, const QString &campo)
{
    const QString texto = AsString(empresa, conta, campo);
    // Any text other than "0" counts as true, "2" as much as "1"; empty text is false.
    return !texto.isEmpty() && texto != "0";
}

// ---- accounting tables

TnPatDMControleContabil::TnPatDMControleContabil()
{
    std::vector<TFieldDef> campos = {{"CodigoEmpresa", ftInteger}, {"CodigoEstab", ftInteger}};
    for (const auto &coluna : CodigosDaTabela)
        campos.push_back({coluna.first, ftLargeint});
    for (const auto &coluna : TextosDaTabela)
        campos.push_back({coluna.first, ftString, 300});
    // The account comes before the establishment, as in the FindKey calls below.
    Criar(cdsTabCtbPat, campos, "CodigoEmpresa;ContaCtb;CodigoEstab");
}

bool TnPatDMControleContabil::ProcurarTabelaCtb(int64_t empresa, int64_t conta, int64_t estab, bool carregar)
{
    if (std::exchange(vencidas, false))
        cdsTabCtbPat.EmptyDataSet();
    // Without carregar the answer is just whether the table is already in memory. Unlike a missing
    // account, a missing table is not remembered, so asking for it again with carregar repeats the
    // query.
    return cdsTabCtbPat.FindKey({empresa, conta, estab}) || (carregar && CarregarTabelaCtb(empresa, conta, estab));
}

bool TnPatDMControleContabil::CarregarTabelaCtb(int64_t empresa, int64_t conta, int64_t estab)
{
    // Drops the held copy first, so that the search at the end cannot land on outdated values, or
    // on a table since deleted from the database.
    AtualizarTabelaCtb(empresa, conta, estab);
    CopyDataCDS(*ExecutarSQL("select * from TABELACTBPAT where CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA and CODIGOESTAB = :ESTAB",
                             {empresa, conta, estab}),
                cdsTabCtbPat);
    // Tells whether the query brought the table and also puts the dataset on it for the caller.
    return cdsTabCtbPat.FindKey({empresa, conta, estab});
}

void TnPatDMControleContabil::AtualizarTabelaCtb(int64_t empresa, int64_t conta, int64_t estab)
{
    if (cdsTabCtbPat.FindKey({empresa, conta, estab}))
        cdsTabCtbPat.Delete();
}

void TnPatDMControleContabil::LimparTabelaCtb()
{
    TnDMControleContabil::LimparTabelaCtb();
    cdsTabCtbPat.EmptyDataSet();
}

// Reads all tables of one establishment in a single query, keyed by account, and leaves the cache
// untouched. The map is empty when there are none.
std::map<int64_t, TTabelaCtbPat> TnPatDMControleContabil::CarregarTabelas(int64_t empresa, int64_t estab)
{
    std::map<int64_t, TTabelaCtbPat> porConta;
    const auto linhas = ExecutarSQL("select * from TABELACTBPAT where CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab});
    for (; !linhas->Eof(); linhas->Next())
        porConta[(*linhas)["CONTACTB"].AsInteger()] = PegarTabelaCtbFromCDS(*linhas);
    return porConta;
}

// Converts the current record without moving the dataset. Works on a query result as well as on
// the cache, since both carry these names. Company and establishment are not copied, so the caller
// has to know them.
TTabelaCtbPat TnPatDMControleContabil::PegarTabelaCtbFromCDS(const TnClientDataSet &linha)
{
    TTabelaCtbPat tabela;
    for (const auto &[nome, membro] : CodigosDaTabela)
        tabela.*membro = linha[nome].AsInteger();
    for (const auto &[nome, membro] : TextosDaTabela)
        tabela.*membro = linha[nome].AsString();
    return tabela;
}

// Gives the base class the establishment control of the assets area.
nDMControleEstab_U::TnDMControleEstab *TnPatDMControleContabil::GetControleEstabProp() { return &ControleEstab(); }

}
