/*
 * Turns the text of a filter into a tree of nodes once, and then asks that tree about each row.
 * The reader holds one token at a time and goes down from "or", "and" and "not" through
 * comparisons, sums and products to single values, each level handing its node to the one above.
 * Conditions answer in three values, so a missing value travels upward as unknown, and a row is
 * accepted only where the root says true. The nodes keep references to the dataset, its fields and
 * its columns, so a filter must not outlive them.
 */
#include "nFiltro.h"
#include "nExcecoes.h"
#include <QRegularExpression>
#include <bit>

namespace {

enum TnLogica : char { Falso, Verdadeiro, Desconhecido };
TnLogica Logica(bool valor) { return valor ? Verdadeiro : Falso; }

enum TnOperador { Igual, Diferente, Menor, MenorIgual, Maior, MaiorIgual };
// Takes the sign of a three-way comparison, below 0 where the left side is the smaller: 3 against
// 5 satisfies Menor, MenorIgual and Diferente.
bool Satisfaz(TnOperador operador, int ordem)
{
    switch (operador) {
    case Igual: return ordem == 0;
    case Diferente: return ordem != 0;
    case Menor: return ordem < 0;
    case MenorIgual: return ordem <= 0;
    case Maior: return ordem > 0;
    case MaiorIgual: return ordem >= 0;
    }
    return false;
}

}

// Testar and Valor are each written in terms of the other, so a node has to override at least one;
// with neither they would call each other without end. Conditions override Testar, values override
// Valor.
struct TnFiltro::TnNo {
    virtual ~TnNo() = default;
    virtual TnLogica Testar(uint32_t linha) const
    {
        // A value standing where a condition is wanted, such as a bare field, counts by its truth.
        const Variant valor = Valor(linha);
        return valor.IsNull() ? Desconhecido : Logica(valor.AsBoolean());
    }
    virtual Variant Valor(uint32_t linha) const
    {
        // The other way round, a condition in brackets can be compared like a value, as in "(A >
        // 1) = true"; unknown becomes null there.
        const TnLogica logica = Testar(linha);
        return logica == Desconhecido ? Variant() : Variant(logica == Verdadeiro);
    }
};

namespace {

using TnNo = TnFiltro::TnNo;
using No = std::unique_ptr<TnNo>;

struct TnConstante : TnNo {
    explicit TnConstante(Variant valor) : valor(std::move(valor)) {}
    Variant Valor(uint32_t) const override { return valor; }
    Variant valor;
};

// Holds no child nodes and so can be copied, which the reader needs for "in".
struct TnCampo : TnNo {
    TnCampo(std::function<Variant(uint32_t)> ler, const TnColunaMem *coluna) : ler(std::move(ler)), coluna(coluna) {}
    Variant Valor(uint32_t linha) const override { return ler(linha); }
    std::function<Variant(uint32_t)> ler;
    const TnColunaMem *coluna; ///< null for a calculated field
};

struct TnCalculo : TnNo {
    TnCalculo(std::vector<No> itens, std::function<Variant(const VariantList &)> funcao)
        : itens(std::move(itens)), funcao(std::move(funcao))
    {}
    // Stops at the first missing value and gives null, so the functions never have to check their
    // arguments for it.
    Variant Valor(uint32_t linha) const override
    {
        VariantList valores;
        for (const No &item : itens) {
            valores.push_back(item->Valor(linha));
            if (valores.back().IsNull())
                return {};
        }
        return funcao(valores);
    }
    std::vector<No> itens;
    std::function<Variant(const VariantList &)> funcao;
};

struct TnComparacao : TnNo {
    TnComparacao(No esquerda, TnOperador operador, No direita)
        : esquerda(std::move(esquerda)), direita(std::move(direita)), operador(operador)
    {}
    TnLogica Testar(uint32_t linha) const override
    {
        const Variant a = esquerda->Valor(linha), b = direita->Valor(linha);
        return a.IsNull() || b.IsNull() ? Desconhecido : Logica(Satisfaz(operador, CompareVariant(a, b)));
    }
    No esquerda, direita;
    TnOperador operador;
};

/// A column against a constant that the column itself could hold: the stored values are compared as they are.
struct TnComparacaoDireta : TnNo {
    // Keeps a reference to the column but owns the constant, already converted to a cell of the
    // column's kind.
    TnComparacaoDireta(const TnColunaMem &coluna, TnOperador operador, TnCelula celula)
        : coluna(coluna), celula(std::move(celula)), operador(operador)
    {}
    TnLogica Testar(uint32_t linha) const override
    {
        // The null test comes first: a missing value has to give unknown, whatever the cell
        // comparison would say.
        return coluna.Nula(linha) ? Desconhecido : Logica(Satisfaz(operador, coluna.Comparar(linha, celula)));
    }
    const TnColunaMem &coluna;
    TnCelula celula;
    TnOperador operador;
};

struct TnSemelhante : TnNo {
    TnSemelhante(No valor, const QString &modelo) : valor(std::move(valor))
    {
        // As a whole: a character may have two halves.
        const QString expressao = QRegularExpression::escape(modelo).replace("\\%", ".*").replace('_', '.');
        // Escaping turns % into \% but leaves _ alone, hence the two replacements above: CR%
        // becomes CR.* and matches CRED but not ACRE. The pattern is anchored because "like"
        // speaks of the whole text, and the option lets % run across line breaks. It is built
        // once, not for each row.
        padrao = QRegularExpression(QRegularExpression::anchoredPattern(expressao), QRegularExpression::DotMatchesEverythingOption);
    }
    TnLogica Testar(uint32_t linha) const override
    {
        const Variant texto = valor->Valor(linha);
        return texto.IsNull() ? Desconhecido : Logica(padrao.match(texto.AsString()).hasMatch());
    }
    No valor;
    QRegularExpression padrao;
};

struct TnVazio : TnNo {
    explicit TnVazio(No valor) : valor(std::move(valor)) {}
    // Never unknown: this is the one test that gives a definite answer about a missing value.
    TnLogica Testar(uint32_t linha) const override { return Logica(valor->Valor(linha).IsNull()); }
    No valor;
};

struct TnNegacao : TnNo {
    explicit TnNegacao(No condicao) : condicao(std::move(condicao)) {}
    TnLogica Testar(uint32_t linha) const override
    {
        // The opposite of unknown is still unknown, so "not (X = 1)" leaves out the rows without
        // an X too.
        const TnLogica logica = condicao->Testar(linha);
        return logica == Desconhecido ? Desconhecido : Logica(logica == Falso);
    }
    No condicao;
};

// Joins conditions by "and" or "or". decide is the answer that settles the matter at once: false
// for "and", true for "or".
struct TnJuncao : TnNo {
    TnJuncao(std::vector<No> itens, bool todas) : itens(std::move(itens)), decide(todas ? Falso : Verdadeiro) {}
    TnLogica Testar(uint32_t linha) const override
    {
        // Starts from the answer that holds if no item objects. An unknown item only spoils that
        // answer and the loop goes on, since a later item may still decide: unknown or true is
        // true, while unknown and true stays unknown.
        TnLogica resposta = Logica(decide == Falso);
        for (const No &item : itens) {
            const TnLogica logica = item->Testar(linha);
            if (logica == decide)
                return decide;
            if (logica == Desconhecido)
                resposta = Desconhecido;
        }
        return resposta;
    }
    std::vector<No> itens;
    TnLogica decide;
};

// A recursive descent reader with one token of lookahead: tipo and item describe the token that is
// not yet used up, and posicao stands just behind it. Each Ler method starts at that token and
// leaves the first one that it can't use to its caller.
class TnLeitorFiltro {
public:
    using TnAcharCampo = std::function<No(const QString &nome)>;
    // The first token is read here, because the Ler methods expect one to be waiting.
    TnLeitorFiltro(const QString &texto, TnAcharCampo acharCampo) : texto(texto), acharCampo(std::move(acharCampo)) { Avancar(); }

    No Ler()
    {
        No no = LerOu();
        // Text left over, as the B in "A = 1 B", is an error and not ignored.
        if (tipo != Fim)
            Falhar();
        return no;
    }

private:
    enum TnTipo { Fim, Palavra, NomeEntreColchetes, Texto, Numero, Sinal };

    [[noreturn]] void Falhar() const
    {
        // At the end of the text there is no token to show, so the message quotes the last 20
        // characters.
        throw Exception(
            QString("O filtro \"%1\" não pode ser lido perto de \"%2\".").arg(texto.left(500), tipo == Fim ? texto.right(20) : item));
    }

    void Avancar()
    {
        while (posicao < texto.size() && texto[posicao].isSpace())
            ++posicao;
        inicio = posicao;
        if (posicao >= texto.size()) {
            tipo = Fim;
            item.clear();
            return;
        }
        const QChar c = texto[posicao];
        if (c == u'\'' || c == u'"') {
            tipo = Texto;
            item.clear();
            for (++posicao;; ++posicao) {
                if (posicao >= texto.size())
                    throw Exception(QString("Falta fechar um texto no filtro \"%1\".").arg(texto));
                // A quote ends the text unless another follows it at once. For 'O''B' the second
                // of the pair is what gets appended, which gives O'B.
                if (texto[posicao] == c && (++posicao >= texto.size() || texto[posicao] != c))
                    return;
                item += texto[posicao];
            }
        }
        const auto enquanto = [&](auto condicao) {
            while (posicao < texto.size() && condicao(texto[posicao]))
                ++posicao;
        };
        // Everything up to the closing bracket is the name, so it may hold blanks or be the same
        // as a keyword.
        if (c == u'[') {
            tipo = NomeEntreColchetes;
            const qsizetype fim = texto.indexOf(u']', posicao);
            if (fim < 0)
                Falhar();
            item = texto.mid(posicao + 1, fim - posicao - 1);
            posicao = fim + 1;
            return;
        }
        if (c.isDigit()) {
            tipo = Numero;
            enquanto([](QChar x) { return x.isDigit() || x == u'.'; });
            if (texto.mid(posicao, 2).compare(u"e0", Qt::CaseInsensitive) == 0) // marks a literal as a double
                posicao += 2;
        } else if (c.isLetter() || c == u'_') {
            tipo = Palavra;
            // The dot belongs to the word, so that a name with its alias, as in t_t.NOME, arrives
            // as one token.
            enquanto([](QChar x) { return x.isLetterOrNumber() || x == u'_' || x == u'$' || x == u'.'; });
        } else {
            tipo = Sinal;
            ++posicao;
            // Takes <>, <= and >= as one token. Signs are compared as whole tokens later, so "<"
            // can't match the beginning of "<=".
            if (posicao < texto.size()
                && ((c == u'<' && (texto[posicao] == u'>' || texto[posicao] == u'=')) || (c == u'>' && texto[posicao] == u'=')))
                ++posicao;
        }
        item = texto.mid(inicio, posicao - inicio);
    }

    bool Eh(const char *palavra) const
    {
        // Quoted texts and names in brackets are left out, so 'or' stays a text and [NOT] a field.
        return (tipo == Palavra || tipo == Sinal) && !item.compare(QString(palavra), Qt::CaseInsensitive);
    }
    bool Aceitar(const char *palavra)
    {
        const bool sim = Eh(palavra);
        if (sim)
            Avancar();
        return sim;
    }
    void Exigir(const char *palavra)
    {
        if (!Aceitar(palavra))
            Falhar();
    }

    // Reads one item or more with the separator between them. A single item is returned as it is,
    // without a junction around it; "in" and the direct comparison rely on that, as they look for
    // a field or a constant by its node type, even inside brackets.
    template <class Ler> No LerLista(const char *separador, bool todas, Ler ler)
    {
        std::vector<No> itens;
        do
            itens.push_back(ler());
        while (Aceitar(separador));
        return itens.size() == 1 ? std::move(itens.front()) : std::make_unique<TnJuncao>(std::move(itens), todas);
    }
    No LerOu()
    {
        return LerLista("or", false, [this] { return LerE(); });
    }
    No LerE()
    {
        return LerLista("and", true, [this] { return LerNao(); });
    }
    // Binds more loosely than a comparison: "not A = 1" denies the whole of "A = 1". It calls
    // itself, so "not" can be repeated.
    No LerNao()
    {
        const TnNivel nivel(*this);
        return Aceitar("not") ? No(std::make_unique<TnNegacao>(LerNao())) : LerComparacao();
    }

    No LerComparacao()
    {
        No esquerda = LerSoma();
        // This is the "not" in the middle, as in "NOME not like 'A%'" or "CODIGO not in (1, 2)";
        // the one in front was taken by LerNao.
        const bool negada = Aceitar("not");
        const auto resultado = [&](No no) { return negada ? No(std::make_unique<TnNegacao>(std::move(no))) : std::move(no); };
        if (Aceitar("like")) {
            // Only a literal text will do, because the pattern is built while reading. It is taken
            // from item before Avancar puts the next token there.
            if (tipo != Texto)
                Falhar();
            No no = std::make_unique<TnSemelhante>(std::move(esquerda), item);
            Avancar();
            return resultado(std::move(no));
        }
        if (Aceitar("in")) {
            // "CODIGO in (1, 2)" becomes "CODIGO = 1 or CODIGO = 2", and each comparison owns its
            // left side. A field node can be copied for that, a calculation can't, so anything
            // else on the left is refused.
            const auto *campo = dynamic_cast<TnCampo *>(esquerda.get());
            if (!campo)
                Falhar();
            Exigir("(");
            No no = LerLista(",", false, [&] { return Comparar(std::make_unique<TnCampo>(*campo), Igual, LerSoma()); });
            Exigir(")");
            return resultado(std::move(no));
        }
        // A "not" in the middle has to be followed by "like" or "in".
        if (negada)
            Falhar();
        if (Aceitar("is")) {
            const bool com = Aceitar("not");
            Exigir("null");
            No no = std::make_unique<TnVazio>(std::move(esquerda));
            return com ? std::make_unique<TnNegacao>(std::move(no)) : std::move(no);
        }
        static constexpr std::pair<const char *, TnOperador> operadores[] = {{"=", Igual},       {"<>", Diferente}, {"<", Menor},
                                                                             {"<=", MenorIgual}, {">", Maior},      {">=", MaiorIgual}};
        for (const auto &[sinal, operador] : operadores)
            if (Aceitar(sinal)) {
                if (Aceitar("null")) { // "X = null" is how some callers write "X is null"
                    No no = std::make_unique<TnVazio>(std::move(esquerda));
                    return operador == Diferente ? std::make_unique<TnNegacao>(std::move(no)) : std::move(no);
                }
                return Comparar(std::move(esquerda), operador, LerSoma());
            }
        // Without an operator the value itself is the condition: a Boolean field, or a condition
        // that stood in brackets.
        return esquerda;
    }

    // Chooses the quick comparison with the stored cells where it gives the same answer, and the
    // general one by variants otherwise. It looks for the field on the left and the constant on
    // the right; "5 < VALOR" takes the general way, as does a calculated field, which has no
    // column.
    static No Comparar(No esquerda, TnOperador operador, No direita)
    {
        const auto *campo = dynamic_cast<TnCampo *>(esquerda.get());
        const auto *constante = dynamic_cast<TnConstante *>(direita.get());
        if (campo && campo->coluna && constante) {
            const TnColunaMem &coluna = *campo->coluna;
            const bool textos = coluna.Tipo() == ftString && constante->valor.Kind() == Variant::Texto;
            // A text column needs a text constant for the direct way. Other columns may try any
            // constant, since the round trip below settles whether it fits.
            if (textos || !coluna.EhTexto()) {
                // Whole numbers are converted at 64 bits whatever the width of the column, so that
                // 40000 can be compared with a ftSmallint column that couldn't store it.
                TnCelula celula =
                    TnColunaMem::Converter(coluna.Tipo() == ftSmallint || coluna.Tipo() == ftInteger ? ftLargeint : coluna.Tipo(),
                                           coluna.Escala(), 0, constante->valor);
                // 1.5 against whole numbers, or a time against dates, must not be rounded to what the column could hold.
                if (!celula.Nula && coluna.ParaVariant(celula) == constante->valor)
                    return std::make_unique<TnComparacaoDireta>(coluna, operador, std::move(celula));
            }
        }
        return std::make_unique<TnComparacao>(std::move(esquerda), operador, std::move(direita));
    }

    No Calcular(No a, No b, double (*conta)(double, double))
    {
        // A chain such as 1 + 1 + 1 nests to the left, one level for each sign, and is later
        // evaluated and destroyed by recursion. The count covers the whole filter, because the
        // loops that build such chains don't pass through TnNivel.
        if (++contas > 1000) // each stands on the one before
            Falhar();
        std::vector<No> itens;
        itens.push_back(std::move(a));
        itens.push_back(std::move(b));
        // Arithmetic is done in double even for whole numbers, which are exact there up to 2^53.
        return std::make_unique<TnCalculo>(std::move(itens),
                                           [conta](const VariantList &v) { return Variant(conta(v[0].AsFloat(), v[1].AsFloat())); });
    }
    No LerSoma()
    {
        No no = LerProduto();
        // The loop groups from the left: 10 - 3 - 2 is (10 - 3) - 2, which is 5. Products are read
        // a level below and so come first.
        for (;;) {
            if (Aceitar("+"))
                no = Calcular(std::move(no), LerProduto(), [](double a, double b) { return a + b; });
            else if (Aceitar("-"))
                no = Calcular(std::move(no), LerProduto(), [](double a, double b) { return a - b; });
            else
                return no;
        }
    }
    No LerProduto()
    {
        No no = LerSimples();
        // Groups from the left as sums do. A division by zero gives 0 instead of an error or a
        // missing value.
        for (;;) {
            if (Aceitar("*"))
                no = Calcular(std::move(no), LerSimples(), [](double a, double b) { return a * b; });
            else if (Aceitar("/"))
                no = Calcular(std::move(no), LerSimples(), [](double a, double b) { return b == 0 ? 0 : a / b; });
            else
                return no;
        }
    }

    No LerSimples()
    {
        const TnNivel nivel(*this);
        if (Aceitar("(")) {
            // Starts again at the top, so brackets can hold a condition as well as a sum.
            No no = LerOu();
            Exigir(")");
            return no;
        }
        if (Aceitar("-"))
            return Negativo(LerSimples());
        // The token is kept before moving on, because the one behind it decides what a word is: a
        // date literal before a text, a function before a bracket, otherwise a field.
        const TnTipo tipoLido = tipo;
        const QString lido = item;
        if (tipo == Fim || tipo == Sinal)
            Falhar();
        Avancar();
        switch (tipoLido) {
        case Texto: return std::make_unique<TnConstante>(lido);
        case Numero: {
            int64_t inteiro;
            // A number without a fraction stays an integer; only one that can't be read so becomes
            // a double.
            if (TryStrToInt(lido, inteiro))
                return std::make_unique<TnConstante>(inteiro);
            return std::make_unique<TnConstante>(Variant(lido).AsFloat());
        }
        // Goes straight to the field, past the keywords and functions below: [TRUE] is a field,
        // TRUE a constant.
        case NomeEntreColchetes: return acharCampo(lido);
        default: break;
        }
        const QString palavra = lido.toUpper();
        if (tipo == Texto && (palavra == "DATE" || palavra == "TIME" || palavra == "TIMESTAMP")) {
            // item already holds the quoted text behind the word, and Avancar then uses it up.
            No no = std::make_unique<TnConstante>(Variant(item).AsDateTime());
            Avancar();
            return no;
        }
        if (palavra == "TRUE" || palavra == "FALSE")
            return std::make_unique<TnConstante>(palavra == "TRUE");
        if (!Aceitar("("))
            return acharCampo(lido);
        std::vector<No> itens;
        do
            itens.push_back(LerSoma());
        while (Aceitar(","));
        Exigir(")");
        return Funcao(palavra, std::move(itens));
    }

    // A negative constant is worked out here and stays a constant, so that "VALOR = -5" can still
    // be compared directly. Anything else becomes a calculation for each row.
    static No Negativo(No no)
    {
        if (auto *constante = dynamic_cast<TnConstante *>(no.get()); constante && constante->valor.IsNumeric()) {
            constante->valor =
                constante->valor.Kind() == Variant::Inteiro ? Variant(-constante->valor.AsInteger()) : Variant(-constante->valor.AsFloat());
            return no;
        }
        std::vector<No> itens;
        itens.push_back(std::move(no));
        return std::make_unique<TnCalculo>(std::move(itens), [](const VariantList &v) { return Variant(-v[0].AsFloat()); });
    }

    No Funcao(const QString &nome, std::vector<No> itens)
    {
        // Each name has its number of arguments and its calculation. The number is checked below
        // while reading, so the calculations can index v without looking. SUBSTRING counts from 1:
        // from ABCDE, position 2 and length 3 give BCD.
        static const std::map<QString, std::pair<size_t, Variant (*)(const VariantList &)>> funcoes = {
            {"UPPER", {1, [](const VariantList &v) { return Variant(v[0].AsString().toUpper()); }}},
            {"LOWER", {1, [](const VariantList &v) { return Variant(v[0].AsString().toLower()); }}},
            {"TRIM", {1, [](const VariantList &v) { return Variant(v[0].AsString().trimmed()); }}},
            {"SUBSTRING", {3, [](const VariantList &v) { return Variant(v[0].AsString().mid(v[1].AsInteger() - 1, v[2].AsInteger())); }}},
            {"YEAR", {1, [](const VariantList &v) { return Variant(YearOf(v[0].AsDateTime())); }}},
            {"MONTH", {1, [](const VariantList &v) { return Variant(MonthOf(v[0].AsDateTime())); }}},
            {"DAY", {1, [](const VariantList &v) { return Variant(DayOf(v[0].AsDateTime())); }}},
        };
        const auto funcao = funcoes.find(nome);
        if (funcao == funcoes.end() || funcao->second.first != itens.size())
            throw Exception(QString("O filtro \"%1\" usa a função \"%2\", que não existe ou pede outros valores.").arg(texto, nome));
        return std::make_unique<TnCalculo>(std::move(itens), funcao->second.second);
    }

    /// Keeps a text of a thousand brackets from exhausting the stack.
    struct TnNivel {
        explicit TnNivel(TnLeitorFiltro &leitor) : leitor(leitor)
        {
            // A bracket costs two levels, one in LerNao and one in LerSimples, so 199 brackets
            // inside each other pass and 200 don't.
            if (++leitor.profundidade > 400)
                leitor.Falhar();
        }
        ~TnNivel() { --leitor.profundidade; }
        TnLeitorFiltro &leitor;
    };

    const QString texto;
    TnAcharCampo acharCampo;
    qsizetype posicao = 0, inicio = 0;
    // profundidade falls again when a level is left; contas only grows.
    int profundidade = 0, contas = 0;
    TnTipo tipo = Fim;
    QString item;
};

}

TnFiltro::TnFiltro(const TnClientDataSet &dataSet, const QString &texto)
{
    raiz = TnLeitorFiltro(texto, [&](const QString &nome) -> No {
               // Drops an alias: t_t.NOME is looked up as NOME. Without a dot lastIndexOf gives
               // -1, and the name is taken from its start.
               const TField *campo = dataSet.FindField(nome.mid(nome.lastIndexOf(u'.') + 1));
               if (!campo)
                   throw Exception(QString("O filtro \"%1\" usa o campo \"%2\", que não existe.").arg(texto, nome));
               // The node reads through the dataset at the time of each test, so changed values
               // are seen without building the filter again. A calculated field gets no column,
               // which keeps Comparar from comparing stored cells.
               return std::make_unique<TnCampo>([&dataSet, campo](uint32_t linha) { return dataSet.ValorDaLinha(linha, *campo); },
                                                campo->Calculado ? nullptr : &dataSet.Coluna(*campo));
           }).Ler();
}

// Defined here because destroying the root needs the complete TnNo, which the header only
// declares.
TnFiltro::~TnFiltro() = default;

bool TnFiltro::Aceita(uint32_t linha) const { return raiz->Testar(linha) == Verdadeiro; }
