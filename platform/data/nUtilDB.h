#pragma once
#include "nClientDataSet.h"
#include "nDMConexao.h"
#include "nExcecoes.h"

// The database for everybody: whole results, single values, next codes.
//
//     const auto estabs = ExecutarSQL("select * from ESTAB where CODIGOEMPRESA = :EMPRESA order by CODIGOESTAB", {empresa});
//     for (; !estabs->Eof(); estabs->Next()) …
//     const QString nome = PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsString();
//     ExecutarSQLDireto("delete from FERIADO where DATAFERIADO < :DATA", {data});
//
// Values   One for each distinct parameter, in order of first appearance; a name that comes again (in any letter case)
//          shares its value. A value that stands in the text itself is written by ValorParaSQL, never by hand.
// Tables   A table, or a whole join with its aliases: "ESTAB E join EMPRESA M on M.CODIGOEMPRESA = E.CODIGOEMPRESA".
// Where    The condition without "where"; an empty one means every row.
// Dialect  Statements may use the neutral forms of nConverteSQL.h, such as {LIMIT(1)}.
// Errors   Too few values, or one that its column can't hold, raise before anything runs. What the database refuses raises
//          EDatabaseError; an open transaction stays usable.
// Inside an open transaction everything reads and writes there; outside, each write commits itself.
// The last argument of every routine is another connection, which must outlive the datasets that it fills.

// ---- whole results

/// The rows of a select, open at the first one. They can be searched by the columns of their "order by" at once, changed,
/// added to and, when they come from one table, written back.
std::unique_ptr<TnClientDataSet> ExecutarSQL(const QString &sql, const VariantList &valores = {}, TnDMConexao &conexao = nDMConexao);
/// Reads the same statement again, with new values when there are any. Order, fields and map objects stay as they are.
void RefreshSQL(TnClientDataSet &cursor, const VariantList &valores = {});
/// Each row of a select that has too many for a dataset.
template <class Acao> void ParaCadaLinha(const QString &sql, const VariantList &valores, Acao acao)
{
    TnSQLPreparado linha = nDMConexao.Preparar(sql);
    for (linha.Params(valores).Abrir(); linha.Buscar();)
        acao(linha);
}
/// For a cursor that its owner keeps: opens it the first time and whenever the text is another one, else reads it again.
TnClientDataSet &CarregarSQL(std::unique_ptr<TnClientDataSet> &cursor, const QString &sql, const VariantList &valores = {},
                             TnDMConexao &conexao = nDMConexao);
/// Reads hold nothing back, so that this is ExecutarSQL under the name that reports and look-ups use.
inline std::unique_ptr<TnClientDataSet> ExecutarSQLReadOnly(const QString &sql, const VariantList &valores = {})
{
    return ExecutarSQL(sql, valores);
}
/// A dataset that is still closed, to be set up before it opens.
std::unique_ptr<TnClientDataSet> GerarDBModelClientDataSet(const QString &sql, TnDMConexao &conexao = nDMConexao);
/// Sets the values of a dataset's statement: all of them, or one by its name.
void SetarParamSQL(TnClientDataSet &cursor, const VariantList &valores);
void SetarParamSQL(TnClientDataSet &cursor, const QString &nome, const Variant &valor);

// ---- single values

/// The columns or expressions of the first row: one value, or a list when there are several. Null where there is no row.
Variant PegarValorCampo(const QString &tabela, const QString &campos, const QString &condicao = {}, const VariantList &valores = {},
                        TnDMConexao &conexao = nDMConexao);
bool PegarTemRegistro(const QString &tabela, const QString &condicao = {}, const VariantList &valores = {},
                      TnDMConexao &conexao = nDMConexao);
int64_t PegarQtdRegistro(const QString &tabela, const QString &condicao = {}, const VariantList &valores = {},
                         TnDMConexao &conexao = nDMConexao);
/// Fetches the table's rows that satisfy the condition into the dataset, beside those that it has; a row that is there
/// already is brought up to date. Moves to the first of them and answers whether there was one.
bool PegarRegistro(TnClientDataSet &destino, const QString &tabela, const QString &condicao, const VariantList &valores = {},
                   TnDMConexao &conexao = nDMConexao);

// ---- writing; the answer is the count of rows

/// Runs any statement. Callers that need a row treat 0 as their failure.
int64_t ExecutarSQLDireto(const QString &sql, const VariantList &valores = {}, TnDMConexao &conexao = nDMConexao);
/// Adds a row: InsertRegistro("FERIADO", "DATAFERIADO, NOMEFERIADO", {data, nome}).
int64_t InsertRegistro(const QString &tabela, const QString &campos, const VariantList &valores, TnDMConexao &conexao = nDMConexao);
/// Writes one column of the rows that satisfy the condition. An empty condition is refused here and below.
int64_t UpDateValorCampo(const QString &tabela, const QString &campo, const Variant &valor, const QString &condicao,
                         const VariantList &valores = {}, TnDMConexao &conexao = nDMConexao);
int64_t LimpaRegistro(const QString &tabela, const QString &condicao, const VariantList &valores = {}, TnDMConexao &conexao = nDMConexao);
/// Rewrites the codes of a column when their mask changes. A code that does not fit the new one stays as it is.
///     FormatarNovaMascara("999.999", "999999", "ESTAB", "INSCRMUNIC", "CODIGOEMPRESA, CODIGOESTAB", "SIGLAESTADO = :E", {"SC"});
void FormatarNovaMascara(const QString &mascaraNova, const QString &mascaraAntiga, const QString &tabela, const QString &coluna,
                         const QString &chaves, const QString &condicao, const VariantList &valores = {},
                         TnDMConexao &conexao = nDMConexao);
/// The same where the old mask isn't known: letters and digits are the code.
void FormatarNovaMascaraDB(const QString &mascaraNova, const QString &tabela, const QString &coluna, const QString &chaves,
                           const QString &condicao, const VariantList &valores = {}, TnDMConexao &conexao = nDMConexao);
/// The insert of a whole row, with one parameter for each column, in the table's order. Prepare it once for many rows:
///     TnSQLPreparado incluir = nDMConexao.Preparar(CriarSQLInsert("FERIADO"));
QString CriarSQLInsert(const QString &tabela, TnDMConexao &conexao = nDMConexao);

/// A condition put together column by column, with its values; a missing value is compared by "is null".
///     LimpaRegistro("ESTABHISTORICO", onde.Condicao, onde.Valores);
class TFieldsWhere {
public:
    void Add(const QString &campo, const Variant &valor, const QString &ligacao = "and");
    QString Condicao;
    VariantList Valores;
};

// ---- codes

/// The highest code of the rows that satisfy the condition, plus one; "minimo" when there is none. Above "maximo" (0: no
/// limit) it is the first free code instead.
int64_t PegarProximoCodigo(const QString &tabela, const QString &campo, const QString &condicao = {}, const VariantList &valores = {},
                           int64_t maximo = 0, int64_t minimo = 1, TnDMConexao &conexao = nDMConexao);
/// The first code from "minimo" on that no row has. Raises when there is none up to "maximo".
int64_t PegarCodigoVago(const QString &tabela, const QString &campo, const QString &condicao = {}, const VariantList &valores = {},
                        int64_t maximo = 0, int64_t minimo = 1, TnDMConexao &conexao = nDMConexao);
/// Adds a row under the next code and answers that code. When another station took it first, the next one is tried:
///     const int64_t codigo = IncluirComProximoCodigo("BAIRRO", "CODIGOBAIRRO", "", {}, [&](int64_t codigo) {
///         InsertRegistro("BAIRRO", "CODIGOBAIRRO, NOMEBAIRRO", {codigo, nome});
///     });
int64_t IncluirComProximoCodigo(const QString &tabela, const QString &campo, const QString &condicao, const VariantList &valores,
                                const std::function<void(int64_t codigo)> &incluir, TnDMConexao &conexao = nDMConexao);
/// The first of so many codes for rows that are written later, above all that are in use. No other station gets them, and
/// PegarProximoCodigo passes them by. Codes whose rows never come are lost.
int64_t ReservarCodigos(const QString &tabela, const QString &campo, const QString &condicao = {}, const VariantList &valores = {},
                        int64_t quantidade = 1, int64_t minimo = 1);
/// The next value of a sequence; it is never given back.
int64_t PegarProximaSequence(const QString &sequence, TnDMConexao &conexao = nDMConexao);

// ---- errors

/// What the database objected to: 1 primary key or unique constraint, 2 foreign key, 4 unique index, else 0.
EDatabaseError::Tipo ErroBanco(const std::exception &erro);
inline constexpr EDatabaseError::Tipo neKeyViolation = EDatabaseError::ChavePrimaria;
/// The refusal in words for the person at the screen; names of constraints stay in it.
inline QString TraduzirErroBD(const std::exception &erro) { return MensagemDe(erro); }

// ---- the database itself

/// The server's date and time as an expression for statements.
inline QString PegarCampoDataHoraSistema() { return "CURRENT_TIMESTAMP"; }
/// The database server's date, or date and time: the clock of every business date, so that all stations agree. Each call
/// asks the server; whoever stamps many rows asks once.
TDateTime PegarDataServidor(bool somenteData);
/// What to select an expression from that needs no table.
inline QString GetFromTabelaSistema() { return "from RDB$DATABASE"; }
bool TabelaCampoExiste(const QString &tabela, const QString &campo, TnDMConexao &conexao = nDMConexao);

// ---- datasets

/// A copy with rows, position and order of its own. It has every row, or on request only those that pass the filter and range.
std::unique_ptr<TnClientDataSet> CloneCDS(TnClientDataSet &origem, bool comFiltro = false);
/// Adds the rows of one dataset to another, by field name. A target without fields takes over those of the source.
void CopyDataCDS(TnClientDataSet &origem, TnClientDataSet &destino);
/// Brings rows into a dataset that has others: those with a known key ("CODIGOEMPRESA;CODIGOPRODUTO") are brought up to
/// date, but for changes that are not written yet; the rest is added, and none counts as a change. Moves to the first of
/// them and answers whether there was one.
bool MesclarCDS(TnClientDataSet &origem, TnClientDataSet &destino, const QString &chave);
/// Takes away all rows, with their changes; fields and order stay.
void EmptyDataSetCDS(TnClientDataSet &dataSet);
/// Shows every row again.
void RemoverFiltrosCDS(TnClientDataSet &dataSet);
/// Both: an empty dataset, ready for other rows.
void LimparCDS(TnClientDataSet &dataSet);
/// Not even its fields are left: another structure can be declared.
inline void LimparFieldsDefCDS(TnClientDataSet &dataSet) { dataSet.LimparCampos(); }
/// Copies the current row into the row under edition, by field name.
void SincronizeDataSetValues(const TnClientDataSet &origem, TnClientDataSet &destino);
/// The values of one or more fields (joined by ";") over all rows.
VariantList GetFieldRecordValues(TnClientDataSet &dataSet, const QString &campos);
/// Writes the changed rows to a table and answers how many. A row is found by its key columns ("CODIGOEMPRESA;CODIGOPRODUTO")
/// alone: it is added when the table doesn't have it, else changed, or left as it is without "alterarExistentes".
/// The first refusal is raised, and nothing is written then.
int GravarCDS(TnClientDataSet &dataSet, const QString &tabela, const QString &chaves, bool alterarExistentes = true);
