/*
 * Turns the requests of a conversion step into the SQL of Firebird, Oracle or SQL Server and runs
 * it. Requests for tables, columns and constraints ask Existe first and then hand their text to
 * Alterar, which passes it through ExecutarSQL to the connection. Tables and procedures are put
 * together over several calls: the Iniciar method empties the shared lists, the middle calls
 * append finished column or parameter texts, and Finalizar joins them into one statement. So one
 * table and one procedure can be under way at a time, and the calls must keep that order.
 */
#include "nDMConvBase.h"
#include "nEstruturaSQL.h"
#include "nUtilDB.h"
#include <QThread>

namespace {

/// One text for each of Firebird, Oracle and SQL Server.
using TnDialetos = std::array<const char *, 3>;

// The engine's enum value is the index, so the order of the texts must follow TTipoCon. A value
// beyond MSSQL would read past the array and raises instead.
QString Para(TTipoCon engine, const TnDialetos &textos)
{
    if (engine > MSSQL)
        throw EDatabaseError("A estrutura deste tipo de banco de dados não pode ser alterada.");
    return textos[engine];
}

/// The names of all objects of a kind, as NOME.
QString Catalogo(TnDMConvBase::TnObjeto objeto, TTipoCon engine)
{
    // Gatilho is what the default branch stands for. Campo would land there too, but Existe
    // answers it before it gets here.
    switch (objeto) {
    case TnDMConvBase::Tabela: return QString("select TAB_KEY NOME from (%1) T").arg(PegarEstruturaSQL(neTabelas, engine));
    case TnDMConvBase::Indice: return QString("select INDICE NOME from (%1) I").arg(PegarEstruturaSQL(neIndices, engine));
    case TnDMConvBase::Restricao:
        return Para(engine,
                    {"select RDB$CONSTRAINT_NAME NOME from RDB$RELATION_CONSTRAINTS", "select CONSTRAINT_NAME NOME from USER_CONSTRAINTS",
                     "select upper(CONSTRAINT_NAME) NOME from INFORMATION_SCHEMA.TABLE_CONSTRAINTS"});
    case TnDMConvBase::Procedimento:
        return Para(engine,
                    {"select RDB$PROCEDURE_NAME NOME from RDB$PROCEDURES",
                     "select OBJECT_NAME NOME from USER_OBJECTS where OBJECT_TYPE in ('PROCEDURE', 'FUNCTION')",
                     "select upper(ROUTINE_NAME) NOME from INFORMATION_SCHEMA.ROUTINES"});
    default:
        return Para(engine,
                    {"select RDB$TRIGGER_NAME NOME from RDB$TRIGGERS", "select TRIGGER_NAME NOME from USER_TRIGGERS",
                     "select upper(NAME) NOME from SYS.TRIGGERS"});
    }
}

// An empty list gives no text at all rather than "()", so a procedure without parameters keeps a
// valid heading. "A integer" and "B date" give " (A integer, B date)".
QString EntreParenteses(const QStringList &itens) { return itens.isEmpty() ? QString() : " (" + itens.join(", ") + ')'; }

}

bool TnDMConvBase::Existe(TnObjeto objeto, const QString &nome)
{
    // "T.C" is split at its first dot. The "::" is needed because the member TabelaCampoExiste
    // hides the free function, and that member itself ends up here.
    if (objeto == Campo)
        return ::TabelaCampoExiste(nome.section('.', 0, 0), nome.section('.', 1), Conexao);
    // The catalogue query serves as a derived table. The name is compared in upper case, as
    // Firebird and Oracle store unquoted names so and the SQL Server queries apply upper().
    return PegarTemRegistro(QString("(%1) C").arg(Catalogo(objeto, PegarTipoCon())), "NOME = :NOME", {nome.toUpper()}, Conexao);
}

int64_t TnDMConvBase::ExecutarSQL(const QString &sql, const TnDBErros &tolerados)
{
    try {
        return Conexao.ExecutarSQLDireto(sql);
    } catch (const EDatabaseError &erro) {
        // With the default empty list nothing is tolerated, and each database error goes on to the
        // caller.
        if (std::ranges::find(tolerados, erro.Erro) == tolerados.end())
            throw;
        // A tolerated refusal reads as no rows changed, just like a statement that matched none.
        return 0;
    }
}

void TnDMConvBase::IncProgresso(const QString &texto) const
{
    // Calling an empty std::function would throw, so a step without a listener passes silently.
    if (OnProgresso)
        OnProgresso(texto);
}

void TnDMConvBase::Reconectar(int tentativas, bool)
{
    if (Conexao.InTransaction())
        throw Exception("A conexão não pode ser refeita durante uma transação.");
    // The loop has no condition of its own: it ends by returning or by rethrowing the last error.
    // With 10 attempts it pauses nine times, 4.5 seconds in all besides the attempts themselves. A
    // count of 0 or less still tries once.
    for (int vez = 1;; ++vez)
        try {
            return Conexao.Reconectar();
        } catch (const EDatabaseError &) {
            if (vez >= tentativas)
                throw;
            QThread::msleep(500);
        }
}

void TnDMConvBase::Alterar(const QString &sql)
{
    // The structure statements of this class all pass through here, with no tolerated errors. The
    // connection's commands are dropped on both sides of the change, so none from before it is
    // carried over to the new structure.
    Conexao.EsquecerComandos();
    ExecutarSQL(sql);
    Conexao.EsquecerComandos();
}

QString TnDMConvBase::TipoSQL(TnFieldType tipo, int tamanho, int decimais) const
{
    // %1 stands for the size and %2 for the decimals; types without them ignore the arguments.
    // Thus ftFMTBcd with 15 and 2 becomes "number(15,2)" on Oracle, while ftInteger stays
    // "number(10)" whatever size is given. Oracle has no type for a time alone, hence its "date"
    // for ftTime.
    static const std::map<TnFieldType, TnDialetos> tipos = {
        {ftSmallint, {"smallint", "number(5)", "smallint"}},
        {ftInteger, {"integer", "number(10)", "int"}},
        {ftLargeint, {"bigint", "number(19)", "bigint"}},
        {ftFMTBcd, {"numeric(%1,%2)", "number(%1,%2)", "numeric(%1,%2)"}},
        {ftFloat, {"double precision", "binary_double", "float"}},
        {ftBoolean, {"varchar(1)", "varchar2(1)", "varchar(1)"}},
        {ftDate, {"date", "date", "date"}},
        {ftTime, {"time", "date", "time"}},
        {ftTimeStamp, {"timestamp", "timestamp", "datetime2"}},
        {ftString, {"varchar(%1)", "varchar2(%1)", "varchar(%1)"}},
        {ftMemo, {"blob sub_type text", "clob", "varchar(max)"}},
        {ftBlob, {"blob", "blob", "varbinary(max)"}},
    };
    const auto achado = tipos.find(tipo);
    if (achado == tipos.end())
        throw Exception("Falta o tipo do campo.");
    // replace() leaves a text without placeholders as it is, where arg() would warn about the
    // missing one.
    return Para(PegarTipoCon(), achado->second).replace("%1", QString::number(tamanho)).replace("%2", QString::number(decimais));
}

// ---- tables

bool TnDMConvBase::CTIniciar(const QString &tabela)
{
    // The name and the empty list are set even if the table exists, so nothing of an earlier table
    // can slip into this one.
    nomeTabela = tabela;
    campos.clear();
    return !Existe(Tabela, tabela);
}

void TnDMConvBase::CTCampo(const QString &campo, TnFieldType tipo, int tamanho, int decimais, bool obrigatorio)
{
    campos << campo + ' ' + TipoSQL(tipo, tamanho, decimais) + (obrigatorio ? " not null" : "");
}

void TnDMConvBase::CTFinalizar(const QString &chave)
{
    // The cut to 30 characters leaves 28 for the table's name, so two tables that share their
    // first 28 would get the same constraint name. An empty key creates the table without one.
    if (!chave.isEmpty())
        campos << QString("constraint %1 primary key (%2)").arg(("PK" + nomeTabela).left(30), chave);
    // Asked again, so a caller that ignored the answer of CTIniciar still leaves an existing table
    // alone.
    if (!Existe(Tabela, nomeTabela))
        Alterar("create table " + nomeTabela + EntreParenteses(campos));
}

void TnDMConvBase::CriarCampo(const QString &tabela, const QString &campo, TnFieldType tipo, int tamanho, int decimais, int posicao,
                              bool obrigatorio, const QString &preencher)
{
    // An existing column ends the whole call: its type isn't compared, and `preencher` doesn't
    // run.
    if (TabelaCampoExiste(tabela, campo))
        return;
    const QString alterar = "alter table " + tabela + ' ', tipoSQL = TipoSQL(tipo, tamanho, decimais);
    // The column comes without "not null" at first, because rows that are there already have no
    // value for it. The order add, fill, require must stay: requiring it before the filling would
    // fail on a table with rows.
    Alterar(alterar + QString("add %1 %2").arg(campo, tipoSQL));
    try {
        if (posicao > 0 && PegarTipoCon() == FireBird)
            Alterar(alterar + QString("alter %1 position %2").arg(campo).arg(posicao));
        // This changes rows and not the structure, so it goes past Alterar.
        if (!preencher.isEmpty())
            ExecutarSQL(preencher);
        // SQL Server wants the type repeated when it changes whether a column may be null; the
        // other two texts have no %2 and stay untouched by its replacement.
        if (obrigatorio)
            Alterar(alterar
                    + Para(PegarTipoCon(), {"alter %1 set not null", "modify %1 not null", "alter column %1 %2 not null"})
                          .replace("%1", campo)
                          .replace("%2", tipoSQL));
    } catch (const EDatabaseError &) {
        // The next run would take a half-made column for a finished one.
        Alterar(alterar + Para(PegarTipoCon(), {"drop ", "drop column ", "drop column "}) + campo);
        // Passes on the error that stopped the work. If dropping the column fails as well, that
        // newer error leaves instead and this line isn't reached.
        throw;
    }
}

void TnDMConvBase::CriarRestricao(const QString &tabela, const QString &nome, const QString &definicao)
{
    // Only the name decides: a constraint of that name with other columns or of another kind stays
    // as it is.
    if (!Existe(Restricao, nome))
        Alterar(QString("alter table %1 add constraint %2 %3").arg(tabela, nome, definicao));
}

void TnDMConvBase::CriarPRIMARYKEY(const QString &tabela, const QString &nome, const QString &campos)
{
    CriarRestricao(tabela, nome, QString("primary key (%1)").arg(campos));
}

void TnDMConvBase::DeletarPRIMARYKEY(const QString &tabela, const QString &nome)
{
    if (Existe(Restricao, nome))
        Alterar(QString("alter table %1 drop constraint %2").arg(tabela, nome));
}

void TnDMConvBase::CriarCONSTRAINTS(const QString &tabela, const QString &nome, const QString &campos, const QString &tabelaRef,
                                    const QString &camposRef)
{
    CriarRestricao(tabela, nome,
                   QString("foreign key (%1) references %2 (%3)").arg(campos, tabelaRef, camposRef.isEmpty() ? campos : camposRef));
}

void TnDMConvBase::CriarCONSTRAINTSUnico(const QString &tabela, const QString &nome, const QString &campos)
{
    // The same uniqueness may exist as a plain index of that name, which the check for constraints
    // in CriarRestricao wouldn't find.
    if (!INDICEExiste(nome))
        CriarRestricao(tabela, nome, QString("unique (%1)").arg(campos));
}

// ---- procedures and triggers

QString TnDMConvBase::Parametro(const QString &nome, TnFieldType tipo, int tamanho, int decimais, bool saida) const
{
    const QString tipoSQL = TipoSQL(tipo, tamanho, decimais);
    // Cutting at the parenthesis turns "number(15,2)" into "number", giving for example "VALOR in
    // number".
    if (PegarTipoCon() == Oracle) // its parameters have no sizes
        return nome + (saida ? " out " : " in ") + tipoSQL.section('(', 0, 0);
    if (PegarTipoCon() == MSSQL)
        return '@' + nome + ' ' + tipoSQL + (saida ? " output" : "");
    // Firebird has no word for the direction here; CPFinalizar tells inputs from outputs by their
    // separate lists.
    return nome + ' ' + tipoSQL;
}

void TnDMConvBase::CPIniciar(const QString &nome)
{
    nomeProcedure = nome;
    entradas.clear();
    saidas.clear();
}

void TnDMConvBase::CPParamIn(const QString &nome, TnFieldType tipo, int tamanho, int decimais)
{
    entradas << Parametro(nome, tipo, tamanho, decimais, false);
}

void TnDMConvBase::CPParamOut(const QString &nome, TnFieldType tipo, int tamanho, int decimais)
{
    saidas << Parametro(nome, tipo, tamanho, decimais, true);
}

void TnDMConvBase::CPFinalizar(const QString &corpo)
{
    // Oracle and SQL Server take one list, inputs first, in whatever order CPParamIn and
    // CPParamOut were called. Firebird names its outputs apart, as in " (A integer) returns (B
    // date)", and without outputs the word "returns" must be missing.
    const QString parametros = PegarTipoCon() != FireBird ? EntreParenteses(entradas + saidas)
        : saidas.isEmpty()                                ? EntreParenteses(entradas)
                                                          : EntreParenteses(entradas) + " returns" + EntreParenteses(saidas);
    const QString criar = Para(PegarTipoCon(), {"create or alter", "create or replace", "create or alter"});
    // One arg() call with all the texts fills the places in a single pass, so a "%1" inside the
    // body survives. Chained calls would replace it.
    Alterar(QString("%1 procedure %2%3 as\n%4").arg(criar, nomeProcedure, parametros, corpo));
}

void TnDMConvBase::DeletarProcedure(const QString &nome)
{
    if (ProcedureExiste(nome))
        Alterar("drop procedure " + nome);
}

void TnDMConvBase::CriarTRIGGER(const QString &nome, const QString &tabela, const QString &evento, const QString &corpo)
{
    // The numbers keep their meaning while their order changes: Oracle wants the event (%3) before
    // the table (%2). Its body follows without "as", and the trigger runs once for each row.
    const QString modelo = Para(PegarTipoCon(),
                                {"create or alter trigger %1 for %2 %3 as\n%4", "create or replace trigger %1 %3 on %2 for each row\n%4",
                                 "create or alter trigger %1 on %2 %3 as\n%4"});
    // SQL Server separates events by commas: "after insert or update" becomes "after insert,
    // update".
    Alterar(modelo.arg(nome, tabela, PegarTipoCon() == MSSQL ? QString(evento).replace(" or ", ", ", Qt::CaseInsensitive) : evento, corpo));
}

void TnDMConvBase::DeletarTRIGGER(const QString &nome)
{
    if (Existe(Gatilho, nome))
        Alterar("drop trigger " + nome);
}
