/*
 * Rewrites a command written in neutral SQL for Firebird, Oracle or SQL Server and turns its
 * parameters into question marks. ConverterSQL leaves definitions and blocks alone and hands the
 * rest to TnConversor, which splits the text into pieces once and walks them in nested calls of
 * Nivel, one for each bracket or argument. All calls share the position i and the mark copiado, up
 * to which the source is dealt with, so they must consume pieces strictly in order. Known forms
 * come from the table Formas and are written from templates. Each stretch of text carries its
 * parameters along, so that they stay matched when arguments change places.
 */
#include "nConverteSQL.h"
#include "nExcecoes.h"
#include "nLeitorSQL.h"
#include <QRegularExpression>
#include <QScopedValueRollback>

namespace {

// These are bits, since a form may be allowed in several ways, as EXTRACT is with and without
// braces.
enum TnUso {
    Chaves = 1,  ///< {NAME(…)}
    Chamada = 2, ///< NAME(…)
    Literal = 4, ///< NAME 'text'
    Sozinha = 8, ///< NAME
};

// It is recognised by being empty. Forms with Chaves need a real text for each engine, because
// Escape writes it without asking.
constexpr QStringView Igual; ///< the engine reads the form as it stands

// Textos is indexed directly by the connection type, so its sequence must follow TTipoCon.
struct TnForma {
    QStringView Nome;
    int Uso;
    int Argumentos;        ///< -1: any number
    QStringView Unidade;   ///< the first argument, where the text depends on it
    QStringView Textos[3]; ///< Firebird, Oracle, SQL Server; "$1" is the first argument, "$*" all of them joined as texts
};

// The first fitting row wins, so a row with a unit must stand before the general one of the same
// name. For Oracle, {TIMESTAMPADD(YEAR, 2, D)} becomes ADD_MONTHS(D, 12 * (2)), while DAY falls
// through to NUMTODSINTERVAL.
constexpr TnForma Formas[] = {
    {u"EXTRACT", Chaves | Chamada, 2, {}, {u"EXTRACT($1 FROM $2)", u"EXTRACT($1 FROM $2)", u"DATEPART($1, $2)"}},
    {u"TIMESTAMPADD", Chaves, 3, u"MONTH", {u"DATEADD($1, $2, $3)", u"ADD_MONTHS($3, $2)", u"DATEADD($1, $2, $3)"}},
    {u"TIMESTAMPADD", Chaves, 3, u"YEAR", {u"DATEADD($1, $2, $3)", u"ADD_MONTHS($3, 12 * ($2))", u"DATEADD($1, $2, $3)"}},
    {u"TIMESTAMPADD", Chaves, 3, {}, {u"DATEADD($1, $2, $3)", u"($3 + NUMTODSINTERVAL($2, '$1'))", u"DATEADD($1, $2, $3)"}},
    {u"DATEDIFF", Chamada, 3, u"DAY", {Igual, u"(TRUNC($3) - TRUNC($2))", Igual}},
    {u"ADD_MONTHS", Chamada, 2, {}, {Igual, Igual, u"DATEADD(MONTH, $2, $1)"}},
    {u"CURDATE", Chaves, 0, {}, {u"CURRENT_DATE", u"TRUNC(SYSDATE)", u"CAST(GETDATE() AS date)"}},
    {u"CURRENT_DATE", Sozinha, 0, {}, {Igual, u"TRUNC(SYSDATE)", u"CAST(GETDATE() AS date)"}},
    {u"CURRENT_TIMESTAMP", Sozinha, 0, {}, {Igual, u"CAST(SYSTIMESTAMP AS TIMESTAMP)", Igual}},
    {u"DATE", Literal, 1, {}, {Igual, Igual, u"CAST($1 AS date)"}},
    {u"TIMESTAMP", Literal, 1, {}, {Igual, Igual, u"CAST($1 AS datetime2)"}},
    {u"TIME", Literal, 1, {}, {Igual, u"TO_TIMESTAMP('1899-12-30 ' || $1, 'YYYY-MM-DD HH24:MI:SS.FF')", u"CAST($1 AS time)"}},

    {u"CONCAT", Chaves, -1, {}, {u"($*)", u"($*)", u"($*)"}},
    {u"LCASE", Chaves, 1, {}, {u"LOWER($1)", u"LOWER($1)", u"LOWER($1)"}},
    {u"UCASE", Chaves, 1, {}, {u"UPPER($1)", u"UPPER($1)", u"UPPER($1)"}},
    {u"LOCATE", Chaves, 2, {}, {u"POSITION($1, $2)", u"INSTR($2, $1)", u"CHARINDEX($1, $2)"}},
    {u"LOCATE", Chaves, 3, {}, {u"POSITION($1, $2, $3)", u"INSTR($2, $1, $3)", u"CHARINDEX($1, $2, $3)"}},
    {u"SUBSTRING", Chaves | Chamada, 2, {}, {u"SUBSTRING($1 FROM $2)", u"SUBSTR($1, $2)", u"SUBSTRING($1, $2, 8000)"}},
    {u"SUBSTRING", Chaves | Chamada, 3, {}, {u"SUBSTRING($1 FROM $2 FOR $3)", u"SUBSTR($1, $2, $3)", u"SUBSTRING($1, $2, $3)"}},
    {u"SUBSTR", Chaves | Chamada, 2, {}, {u"SUBSTRING($1 FROM $2)", u"SUBSTR($1, $2)", u"SUBSTRING($1, $2, 8000)"}},
    {u"SUBSTR", Chaves | Chamada, 3, {}, {u"SUBSTRING($1 FROM $2 FOR $3)", u"SUBSTR($1, $2, $3)", u"SUBSTRING($1, $2, $3)"}},
    {u"LPAD", Chamada, 3, {}, {Igual, Igual, u"RIGHT(REPLICATE($3, $2) + LEFT($1, $2), $2)"}},
    {u"STRLEN", Chamada, 1, {}, {u"CHAR_LENGTH($1)", u"LENGTH($1)", u"LEN($1)"}},
    {u"LENGTH", Chamada, 1, {}, {u"CHAR_LENGTH($1)", Igual, u"LEN($1)"}},
    {u"CHAR_LENGTH", Chamada, 1, {}, {Igual, u"LENGTH($1)", u"LEN($1)"}},
    {u"F_COLLATEBR",
     Chamada,
     1,
     {},
     {Igual, u"TRANSLATE(UPPER($1), 'ÁÀÂÃÄÉÈÊËÍÌÎÏÓÒÔÕÖÚÙÛÜÇÑ', 'AAAAAEEEEIIIIOOOOOUUUUCN')", u"(($1) COLLATE Latin1_General_CI_AI)"}},

    {u"EMAILSPESSOAFINANCEIRO",
     Chaves,
     1,
     {},
     {u"(SELECT EP.EMAILS FROM EMAILSPESSOAFINANCEIRO($1) EP)", u"EMAILSPESSOAFINANCEIRO($1)", u"dbo.EMAILSPESSOAFINANCEIRO($1)"}},
    {u"X", Literal, 1, {}, {Igual, u"HEXTORAW($1)", u"CONVERT(varbinary(max), $1, 2)"}},
    {u"RDB$DATABASE", Sozinha, 0, {}, {Igual, u"DUAL", u"(SELECT 1 AS UM) SISTEMA"}},
};

// Words and operators that lengthen a chain; Nivel counts them against its limit.
constexpr QStringView Elos[] = {u"OR", u"AND", u"NOT", u"UNION", u"WHEN", u"||", u"+", u"-", u"*", u"/"};

/// A stretch of the new text with the parameters in it.
struct TnTrecho {
    QString Texto;
    // One entry for each question mark in Texto, in the same sequence: the index of its name in
    // nomes.
    std::vector<int> Posicoes;

    // A place is both a letter and the number of parameters before it, since an insertion has to
    // touch the two lists alike.
    struct TnLugar {
        qsizetype Letra;
        size_t Parametro;
    };
    TnLugar Fim() const { return {Texto.size(), Posicoes.size()}; }
    // Putting " FIRST (?)" with parameter 1 at letter 6, parameter 0 of "SELECT ?" gives "SELECT
    // FIRST (?) ?" and the positions 1, 0. Places noted further behind no longer fit afterwards.
    void Inserir(TnLugar lugar, const TnTrecho &outro)
    {
        Texto.insert(lugar.Letra, outro.Texto);
        Posicoes.insert(Posicoes.begin() + ptrdiff_t(lugar.Parametro), outro.Posicoes.begin(), outro.Posicoes.end());
    }
    TnTrecho &operator+=(const TnTrecho &outro)
    {
        Inserir(Fim(), outro);
        return *this;
    }
    // For text without parameters; a question mark added this way needs its own entry in Posicoes,
    // as Parametro makes it.
    TnTrecho &operator+=(QStringView texto)
    {
        Texto += texto;
        return *this;
    }
};

// Serves one command and one call of Converter, as the position and the names aren't reset. The
// command is held by reference and must outlive the object.
class TnConversor {
public:
    // Without formas only the parameters are rewritten. The test of tipo also keeps it within the
    // three texts of a form.
    TnConversor(const QString &sql, TTipoCon tipo, bool neutro)
        : sql(sql), tipo(tipo), neutro(neutro), formas(neutro && tipo <= MSSQL), tokens(SepararSQL(sql))
    {}

    TnSQLConvertido Converter()
    {
        TnTrecho texto = Nivel(false);
        for (; i < tokens.size(); texto += Nivel(false)) // a bracket too many: the engine will say so
            Copiar(texto);
        // Whatever follows the last piece, such as blanks or a closing comment, belongs to no
        // piece and is added here.
        texto += QStringView(sql).mid(copiado);
        // SQL Server demands a semicolon behind MERGE.
        if (formas && tipo == MSSQL && !tokens.empty() && tokens.front().Eh(u"MERGE"))
            texto += u";";
        return {texto.Texto, nomes, texto.Posicoes, neutro};
    }

private:
    /// The select that a {LIMIT(…)} belongs to.
    struct TnSelect {
        TnTrecho::TnLugar Inicio{}, Cabeca{};
        bool Uniao = false, Ordenado = false;
    };

    // False beyond the end, so callers can look ahead without checking the size.
    bool Vem(QStringView texto, size_t depois = 0) const { return i + depois < tokens.size() && tokens[i + depois].Eh(texto); }
    bool VemUniao() const { return Vem(u"UNION") || Vem(u"EXCEPT") || Vem(u"INTERSECT") || Vem(u"MINUS"); }

    [[noreturn]] void Recusar(const QString &motivo) const { throw EDatabaseError(QString("%1 Comando: %2").arg(motivo, sql.left(500))); }

    /// Blanks and comments before the next piece.
    void CopiarEspaco(TnTrecho &saida)
    {
        saida += QStringView(sql).mid(copiado, tokens[i].Inicio - copiado);
        // Moving the mark makes a second call for the same piece add nothing.
        copiado = tokens[i].Inicio;
    }
    void Copiar(TnTrecho &saida)
    {
        CopiarEspaco(saida);
        saida += tokens[i].Texto;
        Pular();
    }
    // Passes a piece without writing it. Blanks before it are lost too unless CopiarEspaco ran
    // first.
    void Pular() { copiado = tokens[i++].Fim; }

    // A name used twice shares one entry: "A = :id OR B = :ID" gives two question marks, both with
    // position 0. Each bare question mark is a parameter of its own, named after its number, such
    // as ?1, so it never shares.
    void Parametro(TnTrecho &saida)
    {
        const QString nome = tokens[i].Eh(u"?") ? QString("?%1").arg(nomes.size() + 1) : tokens[i].Texto.mid(1).toString().toUpper();
        qsizetype indice = nomes.indexOf(nome);
        if (indice < 0) {
            indice = nomes.size();
            nomes << nome;
        }
        CopiarEspaco(saida);
        saida += u"?";
        saida.Posicoes.push_back(int(indice));
        Pular();
    }

    /// Everything up to a closing bracket or, among arguments, to the next of them.
    TnTrecho Nivel(bool argumento)
    {
        TnTrecho saida;
        TnSelect select;
        // Brackets and chains are followed on the stack, here and in the engine, whose end would be everybody's.
        constexpr int MaxNiveis = 200, MaxElos = 1500;
        // Restores the depth on leaving, also when an exception passes through.
        const QScopedValueRollback dentro(niveis, niveis + 1);
        int elos = 0;
        while (i < tokens.size()) {
            const TnTokenSQL &token = tokens[i];
            elos += std::ranges::any_of(Elos, [&](QStringView elo) { return token.Eh(elo); });
            if (niveis > MaxNiveis || elos > MaxElos)
                Recusar("O comando tem parênteses ou condições demais.");
            // The closing piece is left for the caller. FROM and FOR separate arguments just as
            // commas do, which splits EXTRACT(YEAR FROM D) in two. A select in inner brackets
            // keeps its FROM, as it is read with argumento false.
            if (token.Eh(u")") || token.Eh(u"}") || (argumento && (token.Eh(u",") || token.Eh(u"FROM") || token.Eh(u"FOR"))))
                break;
            // Comes before the test of formas, because parameters are replaced for other engines
            // too.
            if (token.Tipo == TnTokenSQL::Parametro) {
                Parametro(saida);
            } else if (token.Eh(u"(")) {
                Copiar(saida);
                saida += Nivel(false);
                if (Vem(u")"))
                    Copiar(saida);
            } else if (!formas || token.Tipo == TnTokenSQL::Literal) {
                Copiar(saida);
            } else if (token.Eh(u"{")) {
                Escape(saida, select);
            } else if (token.Eh(u"||") && tipo == MSSQL) {
                CopiarEspaco(saida);
                saida += u"+";
                Pular();
            } else if (token.Eh(u"SELECT")) {
                CopiarEspaco(saida);
                select.Inicio = saida.Fim();
                Copiar(saida);
                // TOP belongs behind DISTINCT in SQL Server, whereas FIRST stands before it in
                // Firebird; hence the head is noted at different places. A further SELECT at this
                // level moves both places on, but Uniao stays set.
                if (tipo == MSSQL && Vem(u"DISTINCT"))
                    Copiar(saida);
                select.Cabeca = saida.Fim();
            } else if (token.Tipo != TnTokenSQL::Palavra || !Forma(saida)) {
                select.Uniao |= VemUniao();
                select.Ordenado |= Vem(u"ORDER");
                Copiar(saida);
            }
        }
        return saida;
    }

    /// The arguments between brackets, with what separates them.
    std::vector<TnTrecho> Argumentos(QStringList &separadores)
    {
        std::vector<TnTrecho> lista;
        Pular();
        // An empty pair of brackets gives no arguments, not one blank argument.
        while (i < tokens.size() && !(lista.empty() && Vem(u")"))) {
            lista.push_back(Nivel(true));
            if (i == tokens.size() || Vem(u")") || Vem(u"}"))
                break;
            TnTrecho separador;
            Copiar(separador);
            // Separator n stands between arguments n and n + 1; Forma needs them to write an
            // unconverted call back with its own commas or FROM.
            separadores << separador.Texto;
        }
        if (!Vem(u")"))
            Recusar("Falta fechar um parêntese.");
        Pular();
        return lista;
    }

    // The number of arguments is checked before the unit, which makes reading the first argument
    // possible: rows with a unit ask for three.
    const TnForma *Achar(QStringView nome, TnUso uso, const std::vector<TnTrecho> &argumentos) const
    {
        const auto forma = std::ranges::find_if(Formas, [&](const TnForma &f) {
            return (f.Uso & uso) && !nome.compare(f.Nome, Qt::CaseInsensitive)
                && (f.Argumentos < 0 || size_t(f.Argumentos) == argumentos.size())
                && (f.Unidade.isEmpty() || !QStringView(argumentos[0].Texto).trimmed().compare(f.Unidade, Qt::CaseInsensitive));
        });
        return forma == std::end(Formas) ? nullptr : forma;
    }

    // An argument may appear in another place or more than once, and its parameters with it. SQL
    // Server's LPAD uses $2 three times, so one question mark there becomes three with the same
    // position. The number behind the dollar is a single digit.
    void Escrever(TnTrecho &saida, QStringView modelo, const std::vector<TnTrecho> &argumentos) const
    {
        const auto incluir = [&](TnTrecho argumento) {
            argumento.Texto = argumento.Texto.trimmed();
            saida += argumento;
        };
        for (qsizetype p = 0; p < modelo.size(); ++p) {
            if (modelo[p] != u'$') {
                saida.Texto += modelo[p];
            } else if (modelo[++p] == u'*') {
                for (size_t n = 0; n < argumentos.size(); ++n) {
                    if (n > 0)
                        saida += tipo == MSSQL ? u" + " : u" || ";
                    incluir(argumentos[n]);
                }
            } else {
                incluir(argumentos[size_t(modelo[p].digitValue() - 1)]);
            }
        }
    }

    /// Writes a word in the engine's own way, with what belongs to it. False: it stays as it is.
    bool Forma(TnTrecho &saida)
    {
        const QStringView nome = tokens[i].Texto;
        const bool chamada = Vem(u"(", 1);
        const bool literal = !chamada && i + 1 < tokens.size() && tokens[i + 1].Texto.startsWith(u'\'');
        const TnUso uso = chamada ? Chamada : literal ? Literal : Sozinha;
        // Behind a dot it is a column or the like: P.DATE must stay as it is.
        if (i > 0 && tokens[i - 1].Eh(u"."))
            return false;
        // NEXT VALUE FOR SEQ becomes SEQ.NEXTVAL; the name is taken to be one piece.
        if (tipo == Oracle && Vem(u"NEXT") && Vem(u"VALUE", 1) && Vem(u"FOR", 2) && i + 3 < tokens.size()) {
            CopiarEspaco(saida);
            i += 3;
            saida += tokens[i].Texto;
            saida += u".NEXTVAL";
            Pular();
            return true;
        }
        const bool conhecida = std::ranges::any_of(Formas, [&](const TnForma &f) {
            return (f.Uso & uso) && !nome.compare(f.Nome, Qt::CaseInsensitive) && !f.Textos[tipo].isEmpty();
        });
        // Decided before anything is written or consumed, so that Nivel can still copy the word
        // itself.
        if (!conhecida)
            return false;

        CopiarEspaco(saida);
        Pular();
        std::vector<TnTrecho> argumentos;
        QStringList separadores;
        if (chamada) {
            argumentos = Argumentos(separadores);
        } else if (literal) {
            argumentos.push_back({tokens[i].Texto.toString(), {}});
            Pular();
        }
        if (const TnForma *forma = Achar(nome, uso, argumentos); forma && !forma->Textos[tipo].isEmpty()) {
            Escrever(saida, forma->Textos[tipo], argumentos);
            return true;
        }
        // The name is known, but not with these arguments, as DATEDIFF(HOUR, A, B) for Oracle, so
        // the call is put together again. Its arguments have been converted by now. Only calls get
        // here, since literals and lone words fit their row.
        saida += nome;
        saida += u"(";
        for (size_t n = 0; n < argumentos.size(); ++n) {
            if (n > 0)
                saida += separadores[qsizetype(n) - 1];
            saida += argumentos[n];
        }
        saida += u")";
        return true;
    }

    // Handles {NAME(…)} and {FN NAME(…)}. Unlike Forma, it refuses what it doesn't know, because
    // the braces are not passed on.
    void Escape(TnTrecho &saida, const TnSelect &select)
    {
        CopiarEspaco(saida);
        Pular();
        if (Vem(u"FN"))
            Pular();
        const QString nome = i < tokens.size() ? tokens[i].Texto.toString() : QString();
        if (!nome.isEmpty())
            Pular();
        std::vector<TnTrecho> argumentos;
        QStringList separadores;
        if (Vem(u"("))
            argumentos = Argumentos(separadores);
        if (!Vem(u"}"))
            Recusar(QString("Falta fechar a chave de \"{%1\".").arg(nome));
        Pular();
        // LIMIT isn't in the table, since its text may belong at the head of the select and not
        // where it is written.
        if (!nome.compare(u"LIMIT", Qt::CaseInsensitive) && (argumentos.size() == 1 || argumentos.size() == 2)) {
            Limite(saida, select, argumentos);
            return;
        }
        const TnForma *forma = Achar(nome, Chaves, argumentos);
        if (!forma)
            Recusar(QString("A função \"{%1(…)}\" não existe com %2 argumentos.").arg(nome).arg(argumentos.size()));
        Escrever(saida, forma->Textos[tipo], argumentos);
    }

    // One argument is the number of rows; with two, the first is how many to skip. For Firebird,
    // "SELECT A FROM T {LIMIT(20, 10)}" gets " FIRST (10) SKIP (20)" right behind SELECT.
    void Limite(TnTrecho &saida, const TnSelect &select, std::vector<TnTrecho> &argumentos)
    {
        // Behind a SELECT the head is at least six letters in, so 0 means that this level has
        // none.
        if (select.Cabeca.Letra == 0)
            Recusar("O limite de linhas só pode ser usado em um \"select\".");
        // Skipping nothing is the same as no skip, and lets SQL Server use the simpler TOP.
        if (argumentos.size() == 2 && QStringView(argumentos[0].Texto).trimmed() == u"0")
            argumentos.erase(argumentos.begin());
        const bool pula = argumentos.size() == 2;
        // Behind the order of a union the limit is for all of it; else it belongs to its own select.
        const bool daUniao = select.Uniao && select.Ordenado;
        // True for one select of a union, whether the next one follows or this is the last without
        // an order behind it.
        const bool parte = !daUniao && (select.Uniao || VemUniao());
        if (!daUniao && (tipo == FireBird || (tipo == MSSQL && !pula))) {
            TnTrecho cabeca;
            Escrever(cabeca, tipo == MSSQL ? u" TOP ($1)" : pula ? u" FIRST ($2) SKIP ($1)" : u" FIRST ($1)", argumentos);
            saida.Inserir(select.Cabeca, cabeca);
            return;
        }
        // SQL Server accepts OFFSET only behind an ORDER BY; this one asks for no particular
        // order.
        if (tipo == MSSQL && !select.Ordenado)
            saida += u"ORDER BY (SELECT NULL) ";
        // The select gets brackets of its own, closed below, so that the limit doesn't reach over
        // the other parts of the union.
        if (tipo == Oracle && parte)
            saida.Inserir(select.Inicio, {"SELECT * FROM (", {}});
        // SQL Server comes here without a skip only for an ordered union. FETCH can't stand
        // without OFFSET there, hence the 0.
        Escrever(saida,
                 pula                ? u"OFFSET $1 ROWS FETCH NEXT $2 ROWS ONLY"
                     : tipo == MSSQL ? u"OFFSET 0 ROWS FETCH NEXT $1 ROWS ONLY"
                                     : u"FETCH FIRST $1 ROWS ONLY",
                 argumentos);
        if (tipo == Oracle && parte)
            saida += u")";
    }

    const QString &sql;
    const TTipoCon tipo;
    const bool neutro, formas; ///< drivers of other engines read neutral forms themselves
    const std::vector<TnTokenSQL> tokens;
    size_t i = 0;
    int niveis = 0;
    // Offset in sql, not in the new text; it also moves past pieces that were dropped.
    qsizetype copiado = 0; ///< up to here the text is written
    // Each name once, in the order of first use; the positions in a stretch point into this list.
    QStringList nomes;
};

}

TnSQLConvertido ConverterSQL(const QString &sql, TTipoCon tipo, bool neutro)
{
    // Bodies of procedures and triggers use the colon for variables of their own.
    static const QRegularExpression corpo(R"(^\s*(create|alter|recreate|execute\s+block)\b)", QRegularExpression::CaseInsensitiveOption);
    // Such a command goes back unchanged with no parameters, so neutral forms inside it aren't
    // converted either. EXECUTE counts only together with BLOCK.
    if (corpo.match(sql).hasMatch())
        return {sql, {}, {}, neutro};
    return TnConversor(sql, tipo, neutro).Converter();
}
