/*
 * Produces the procedures and triggers that keep the balance tables in step with entries,
 * implanted balances and zeroing movements, and the month expression that the migration shares
 * with them. For Firebird the texts come from the schema resource; TnRedator writes them for
 * Oracle and SQL Server. Its balance triggers take the old row out and put the new one in, through
 * a procedure that splits the movement into debit and credit accounts and calls another that
 * changes the tables for one account. Procedures are listed callees first, which the conversion
 * relies on when it creates them in order and drops them in reverse.
 */
#include "nConvSaldosSQL.h"
#include "nBancoNovo.h"
#include "nUtil.h"
#include "nUtilArquivo.h"

namespace nConvSaldosSQL {

namespace {

TnRotinasSaldo DoEsquema()
{
    TnRotinasSaldo rotinas;
    // The name is the third word of a statement, cut at a parenthesis: "create procedure X(" gives
    // X. Whatever is not a trigger counts as a procedure and keeps the schema's order.
    for (const QString &comando : SepararComandos(LerArquivo(":/schema/32_balances.sql")))
        (comando.startsWith("create trigger") ? rotinas.Gatilhos : rotinas.Procedures)
            .push_back({comando.section(' ', 2, 2).section('(', 0, 0), comando});
    return rotinas;
}

/// One kind of balances: in reais, by history, or in a currency.
struct TnFamilia {
    QString Sufixo, Chave; ///< of the procedures' names; the further column of the key
    QString Diaria, Mensal;
    QString Valores;      ///< what an entry gives its procedures; "#" stands before the row's columns
    QStringList Vigiadas; ///< the entry's columns that move only these balances
};
// Calls pass arguments by position, so Valores must follow the last parameters in DuasContas:
// history code before amount, but amount before currency. The null asks for the functional
// currency. History balances have no daily table.
const TnFamilia Familias[] = {
    {"", "", "SALDOCTB", "SALDOCTBMENSAL", "#VALORLCTOCTB", {"VALORLCTOCTB"}},
    {"HIST", "CODIGOHISTCTB", "", "SALDOCTBMENSALHIST", "#CODIGOHISTCTB, #VALORLCTOCTB", {"VALORLCTOCTB", "CODIGOHISTCTB"}},
    {"MOEDA", "CODIGOMOEDA", "SALDOCTBMOEDA", "SALDOCTBMOEDAMENSAL", "#VALORLCTOMOEDA, null", {"VALORLCTOMOEDA"}}};
const QString Subtrair = "SUBTRAIRSALDOCTB", Totalizar = "TOTALIZARSALDOCTB";

/// Writes them for Oracle or SQL Server. In the texts "@" stands before a parameter or variable.
class TnRedator {
public:
    explicit TnRedator(TTipoCon engine) : engine(engine), oracle(engine == Oracle) {}

    TnRotinasSaldo Redigir()
    {
        MoedaFuncional();
        for (const QString &verbo : {Subtrair, Totalizar})
            for (const TnFamilia &familia : Familias) {
                UmaConta(verbo, familia);
                DuasContas(verbo, familia);
            }
        // The before triggers subtract the old row and the after triggers add the new one, so an
        // update passes through both.
        Gatilho("IMPLSALDOCTBAIAU", "after insert or update", Implantacao(Totalizar));
        Gatilho("IMPLSALDOCTBBUBD", "before update or delete", Implantacao(Subtrair));
        Gatilho("LCTOCTBAI", "after insert", Lancamento(Totalizar, false));
        Gatilho("LCTOCTBAU", "after update", Lancamento(Totalizar, true));
        Gatilho("LCTOCTBBD", "before delete", Lancamento(Subtrair, false));
        Gatilho("LCTOCTBBU", "before update", Lancamento(Subtrair, true));
        Gatilho("ZERAMENTOCTBMOEDAAIAU", "after insert or update", Zeramento(Totalizar));
        Gatilho("ZERAMENTOCTBMOEDABUBD", "before update or delete", Zeramento(Subtrair));
        if (!oracle)
            Identificadores();
        return rotinas;
    }

private:
    struct TnCorpo {
        QString Tabela, Texto; ///< ":new." and ":old." stand before the columns of a row, "#" before those of the trigger's own
    };

    // The type follows from the start of the name. On SQL Server a name that fits none of these
    // cases becomes a smallint, so check this when a text gains a column. Oracle's types carry no
    // size, as its parameters accept none.
    QString Tipo(const QString &nome) const
    {
        if (nome.startsWith("DATA"))
            return "date";
        if (nome == "TIPOLANCAMENTO")
            return oracle ? "varchar2" : "char(2)";
        return oracle ? "number" : nome.startsWith("VALOR") ? "numeric(14,2)" : nome.startsWith("CONTA") ? "numeric(10,0)" : "smallint";
    }
    QString Declarar(const QStringList &nomes) const
    {
        QString lista;
        for (const QString &nome : nomes)
            Add(lista, nome.isEmpty() ? nome : "@" + nome + " " + Tipo(nome), ", ");
        return lista;
    }
    QString Se(const QString &condicao, const QString &corpo) const
    {
        return oracle ? "if " + condicao + " then\n" + corpo + "end if;\n" : "if " + condicao + "\nbegin\n" + corpo + "end;\n";
    }
    QString Chamar(const QString &nome, const QString &valores) const
    {
        return oracle ? nome + "(" + valores + ");\n" : "exec " + nome + " " + valores + ";\n";
    }
    // The prefix keeps Oracle's parameters apart from the columns: without it, CODIGOEMPRESA =
    // CODIGOEMPRESA would compare the column with itself.
    void Guardar(const QString &nome, QString texto) { rotinas.Procedures.push_back({nome, oracle ? texto.replace('@', "p") : texto}); }

    void Procedure(const QString &nome, const QStringList &parametros, const QString &corpo, const QString &variavel = {})
    {
        // With nocount on, the row counts of these statements do not reach the program that posted
        // the entry; @@rowcount still works.
        const QString modelo = oracle ? "CREATE PROCEDURE %1 (%2) as %3\nbegin\n%4end;"
                                      : "CREATE PROCEDURE [dbo].%1 (%2) as\nbegin\nset nocount on;\n%3\n%4end";
        Guardar(nome, modelo.arg(nome, Declarar(parametros), TemDados(oracle ? "" : "declare ", Declarar({variavel}), ";"), corpo));
    }

    void MoedaFuncional()
    {
        // The max turns overlapping periods into a single value, and gives null rather than no row
        // when none is in force. An establishment without an option takes that of establishment 1;
        // if that has none either, the result is null and DuasContas posts nothing.
        const auto de = [](const char *estab) {
            return QString("(select max(CODIGOMOEDA) from OPCAOMOEDAFUNCIONAL where CODIGOEMPRESA = @CODIGOEMPRESA and CODIGOESTAB = %1 "
                           "and DATAINICIAL <= @DATASALDO and (DATAFINAL >= @DATASALDO or DATAFINAL is null))")
                .arg(estab);
        };
        const QString modelo = oracle
            ? "CREATE FUNCTION CARREGARMOEDAFUNCIONAL (%1) return number as @MOEDA number;\nbegin\nselect %2 into @MOEDA from dual;\nreturn @MOEDA;\nend;"
            : "CREATE FUNCTION [dbo].CARREGARMOEDAFUNCIONAL (%1) returns smallint as\nbegin\nreturn %2;\nend";
        Guardar(
            "CARREGARMOEDAFUNCIONAL",
            modelo.arg(Declarar({"CODIGOEMPRESA", "CODIGOESTAB", "DATASALDO"}), "coalesce(" + de("@CODIGOESTAB") + ", " + de("1") + ")"));
    }

    void UmaConta(const QString &verbo, const TnFamilia &familia)
    {
        QStringList chave{"CODIGOEMPRESA", "CODIGOESTAB", "CONTACTB", "DATASALDO", "TIPOLANCAMENTO", familia.Chave};
        chave.removeAll("");
        const QStringList colunas = chave + QStringList{"VALORDEB", "VALORCRED"};
        QString corpo;
        for (const auto &[tabela, data] :
             {std::pair(familia.Diaria, QString("@DATASALDO")), {familia.Mensal, PrimeiroDia(engine, "@DATASALDO")}}) {
            if (tabela.isEmpty())
                continue;
            QString onde;
            for (const QString &coluna : chave)
                Add(onde, coluna + " = @" + coluna, " and ");
            QString texto = QString("update %1 set VALORDEB = VALORDEB %2 @VALORDEB, VALORCRED = VALORCRED %2 @VALORCRED where %3;\n")
                                .arg(tabela, verbo == Totalizar ? "+" : "-", onde);
            // Adding creates a row that is missing, and the count must be read directly after the
            // update. Subtracting creates none, and leaves a row that reaches zero in place.
            if (verbo == Totalizar)
                texto += Se(oracle ? "sql%rowcount = 0" : "@@rowcount = 0",
                            QString("insert into %1 (%2) values (@%3);\n").arg(tabela, colunas.join(", "), colunas.join(", @")));
            // Changes the date in the condition and in the inserted values alike: a movement of 17
            // March goes to the daily row of the 17th and to the monthly row of 1 March.
            corpo += texto.replace("@DATASALDO", data);
        }
        Procedure(verbo + familia.Sufixo + "BD", colunas, corpo);
    }

    void DuasContas(const QString &verbo, const TnFamilia &familia)
    {
        const bool moeda = familia.Chave == "CODIGOMOEDA";
        // A null account skips its side, so an entry with a debit account alone changes one
        // account's balances.
        const auto lado = [&](const QString &conta, const QString &valores) {
            const QString chave = moeda ? "@MOEDA, " : TemDados("@", familia.Chave, ", ");
            return Se(conta + " is not null",
                      Chamar(verbo + familia.Sufixo + "BD",
                             "@CODIGOEMPRESA, @CODIGOESTAB, " + conta + ", @DATASALDO, @TIPOLANCAMENTO, " + chave + valores));
        };
        // Stations that post for one company take turns.
        QString corpo = "update EMPRESA set NOMEEMPRESA = NOMEEMPRESA where CODIGOEMPRESA = @CODIGOEMPRESA;\n"
            + lado("@CONTACTBDEB", "@VALOR, 0") + lado("@CONTACTBCRED", "0, @VALOR");
        // The currency is worked out in a variable first, because an SQL Server exec takes no
        // expressions as arguments. A null amount or currency is turned away before the company's
        // row is touched, and so is a history code of 0 or null.
        if (moeda)
            corpo = QString(oracle ? "@MOEDA := coalesce(@CODIGOMOEDA, " : "set @MOEDA = coalesce(@CODIGOMOEDA, dbo.")
                + "CARREGARMOEDAFUNCIONAL(@CODIGOEMPRESA, @CODIGOESTAB, @DATASALDO));\n"
                + Se("@VALOR is not null and @MOEDA is not null", corpo);
        else if (!familia.Chave.isEmpty())
            corpo = Se("@" + familia.Chave + " <> 0", corpo);
        const QStringList inicio{"CODIGOEMPRESA", "CODIGOESTAB", "CONTACTBDEB", "CONTACTBCRED", "DATASALDO", "TIPOLANCAMENTO"};
        Procedure(verbo + familia.Sufixo, inicio + (moeda ? QStringList{"VALOR", familia.Chave} : QStringList{familia.Chave, "VALOR"}),
                  corpo, moeda ? "MOEDA" : "");
    }

    // ---- triggers

    QString Mover(const QString &procedure, const QString &contas, const QString &data, const QString &valores) const
    {
        return Chamar(procedure, "#CODIGOEMPRESA, #CODIGOESTAB, " + contas + ", #" + data + ", #TIPOLANCAMENTO, " + valores);
    }

    // On an update a family moves only if one of its columns changed: a new history code moves the
    // history balances alone. The before and after triggers share this test; if they differed, an
    // amount could be taken out and not put back. The coalesce is needed because a comparison with
    // null is never true and would hide an account being filled in or cleared.
    TnCorpo Lancamento(const QString &verbo, bool alteracao) const
    {
        QString corpo;
        for (const TnFamilia &familia : Familias) {
            QString mudou;
            for (const char *coluna : {"CODIGOEMPRESA", "CODIGOESTAB", "DATALCTOCTB", "TIPOLANCAMENTO"})
                Add(mudou, QString(":old.%1 <> :new.%1").arg(coluna), " or ");
            for (const QString &coluna : QStringList{"CONTACTBDEB", "CONTACTBCRED"} + familia.Vigiadas)
                Add(mudou, QString("coalesce(:old.%1, 0) <> coalesce(:new.%1, 0)").arg(coluna), " or ");
            const QString chamada = Mover(verbo + familia.Sufixo, "#CONTACTBDEB, #CONTACTBCRED", "DATALCTOCTB", familia.Valores);
            corpo += alteracao ? Se(mudou, chamada) : chamada;
        }
        return {"LCTOCTB", corpo};
    }

    // A NATUREZASALDO of 1 goes to the debit side, -1 to the credit side. A balance of 250 with -1
    // and currency 0 moves the credit in reais by 250; another currency goes to the currency
    // procedure with its own code, so no functional one is looked up.
    TnCorpo Implantacao(const QString &verbo) const
    {
        QString corpo;
        for (const auto &[natureza, contas] :
             {std::pair("#NATUREZASALDO = 1", "#CONTACTB, null"), {"#NATUREZASALDO = -1", "null, #CONTACTB"}})
            corpo += Se(natureza,
                        Se("#CODIGOMOEDA = 0", Mover(verbo, contas, "DATASALDO", "#VALORSALDO"))
                            + Se("#CODIGOMOEDA <> 0", Mover(verbo + "MOEDA", contas, "DATASALDO", "#VALORSALDO, #CODIGOMOEDA")));
        return {"IMPLSALDOCTB", corpo};
    }

    TnCorpo Zeramento(const QString &verbo) const
    {
        return {"ZERAMENTOCTBMOEDA", Mover(verbo + "MOEDA", "#CONTACTBDEB, #CONTACTBCRED", "DATAZERAMENTO", "#VALORZERAMENTO, null")};
    }

    void Gatilho(const QString &nome, QString evento, TnCorpo corpo)
    {
        const bool antes = evento.startsWith("before");
        // Settles which row the body reads; the :old. and :new. that Lancamento writes for its
        // comparisons stay as they are.
        corpo.Texto.replace('#', antes ? ":old." : ":new.");
        if (oracle)
            return rotinas.Gatilhos.push_back(
                {nome, QString("CREATE TRIGGER %1 %2 on %3 for each row\nbegin\n%4end;").arg(nome, evento, corpo.Tabela, corpo.Texto)});

        // SQL Server's fire once for a whole statement, and only after it: a cursor walks the rows.
        QStringList colunas;
        // Each piece after a colon starts with a column such as new.CONTACTB, which ends at the
        // first character that is neither a letter nor a dot. So a body may hold no other colon,
        // and its columns need names of letters alone.
        for (const QString &pedaco : corpo.Texto.split(':').mid(1))
            colunas << pedaco.left(std::ranges::find_if(pedaco, [](QChar c) { return c != '.' && !c.isLetter(); }) - pedaco.begin());
        colunas.removeDuplicates();
        QStringList variaveis, declaracoes;
        for (const QString &coluna : colunas) {
            // Gives @newCONTACTB for new.CONTACTB, the same name that the replacement in the body
            // produces below.
            variaveis << "@" + QString(coluna).remove('.');
            declaracoes << variaveis.back() + " " + Tipo(coluna.mid(4));
        }
        // The update triggers of LCTOCTB compare both versions of a row and so join them; the
        // others read one. The two tests catch "before update" and "after update", but not "after
        // insert or update" or "before update or delete".
        const QString origem = evento.endsWith("e update") || evento == "after update"
            ? "inserted new join deleted old on old.CODIGOEMPRESA = new.CODIGOEMPRESA and old.CHAVELCTOCTB = new.CHAVELCTOCTB"
            : antes ? "deleted old"
                    : "inserted new";
        const QString buscar = "fetch next from LINHAS into " + variaveis.join(", ") + ";\n";
        // The call rewrites evento, "before update or delete" becoming "after update, delete", so
        // antes and origem must be settled earlier. One fetch stands before the loop because
        // @@fetch_status reports the latest fetch.
        rotinas.Gatilhos.push_back(
            {nome,
             QString(
                 "CREATE TRIGGER [dbo].%1 on %2 %3 as\nbegin\nset nocount on;\ndeclare %4;\ndeclare LINHAS cursor local read_only for select %5 from %6;\n"
                 "open LINHAS;\n%7while @@fetch_status = 0\nbegin\n%8%7end;\nclose LINHAS;\ndeallocate LINHAS;\nend")
                 .arg(nome, corpo.Tabela, evento.replace("before", "after").replace(" or ", ", "), declaracoes.join(", "),
                      colunas.join(", "), origem, buscar, corpo.Texto.replace(":old.", "@old").replace(":new.", "@new"))});
    }

    /// The logs of deleted entries number their rows. A row that brings its number keeps it, and moves the sequence past it.
    void Identificadores()
    {
        // These bypass Gatilho, which would replace the "#" of #NOVAS. If the sequence stands at
        // 40 and a row brings 57, it restarts at 58; if no row brings a number, @MAIOR is null and
        // the test fails. The restart is built as text because it accepts only a constant. The
        // final insert does not fire the instead-of trigger again.
        for (const auto &[tabela, chave, sequence] : {std::tuple("LCTOCTBEXCLUIDO", "IDLCTOCTBEXCL", "GEN_IDLCTOCTBEXCL"),
                                                      {"LCTOGEREXCLUIDO", "IDLCTOGEREXCL", "GEN_IDLCTOGEREXCL"},
                                                      {"LCTOATIVDIFERENCEXCL", "IDLCTOATIVEXCL", "GEN_IDLCTOATIVDIFEXCL"}})
            rotinas.Gatilhos.push_back(
                {tabela + QString("BI"),
                 QString(
                     "CREATE TRIGGER [dbo].%1BI on %1 instead of insert as\nbegin\nset nocount on;\ndeclare @MAIOR bigint = (select max(%2) from inserted);\n"
                     "if @MAIOR >= (select cast(current_value as bigint) from sys.sequences where name = '%3')\nbegin\n"
                     "declare @COMANDO varchar(100) = concat('alter sequence %3 restart with ', @MAIOR + 1);\nexec (@COMANDO);\nend;\n"
                     "select * into #NOVAS from inserted;\nupdate #NOVAS set %2 = next value for %3 where %2 is null;\ninsert into %1 select * from #NOVAS;\nend")
                     .arg(tabela, chave, sequence)});
    }

    const TTipoCon engine;
    const bool oracle;
    TnRotinasSaldo rotinas;
};

}

TnRotinasSaldo RotinasDeSaldo(TTipoCon engine) { return engine == FireBird ? DoEsquema() : TnRedator(engine).Redigir(); }

// In the last form, 17 March minus 17 plus 1 gives 1 March. The migration and the procedures must
// agree on this day, or their amounts would land in different monthly rows.
QString PrimeiroDia(TTipoCon engine, const QString &data)
{
    return QString(engine == MSSQL        ? "DATEFROMPARTS(YEAR(%1), MONTH(%1), 1)"
                       : engine == Oracle ? "trunc(%1, 'MM')"
                                          : "(%1 - extract(day from %1) + 1)")
        .arg(data);
}

}
