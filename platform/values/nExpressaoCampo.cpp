/*
 * Reads the text of a formula into a tree of nodes once, then computes values from that tree. The
 * TnExpressao constructor runs Leitor over the text, which builds the nodes and lists the names
 * and functions found; nodes refer to these by position. TnCalculoExpressao walks the tree through
 * Valor, Numero and Logico, which hand nodes to one another by kind, and asks LerNome and Chamar
 * for whatever comes from outside. CalculoCampo answers those two from a callback for fields and
 * from the registry of functions. Failures found in the formula are raised as EnParserError with
 * the place in the text.
 */
#include "nExpressaoCampo.h"
#include "nExcecoes.h"
#include <algorithm>
#include <climits>
#include <cmath>

namespace {

/// Deeper texts are refused, so that no text can use up the stack.
constexpr int NiveisMaximos = 200;

/// A comparison is the set of orders that satisfy it.
enum Relacao { Menor = 1, Igual = 2, Maior = 4 };

/// The text around the place, for messages.
QString Trecho(const QString &texto, int lugar)
{
    constexpr int Antes = 40, Tamanho = 100;
    // A text of up to 100 characters is shown whole. Of 300 characters with the place at 150, the
    // part from 110 to 209 is shown, with an ellipsis on both sides.
    const int inicio = texto.size() <= Tamanho ? 0 : std::max(0, lugar - Antes);
    QString trecho = texto.mid(inicio, Tamanho);
    if (inicio > 0)
        trecho.prepend(u'…');
    if (inicio + Tamanho < texto.size())
        trecho.append(u'…');
    return trecho;
}

[[noreturn]] void FalharEm(const QString &texto, int lugar, const QString &motivo)
{
    // Places count from 0 in the code and from 1 for the reader.
    const QString onde = lugar < texto.size() ? QString("posição %1").arg(lugar + 1) : "no fim";
    throw EnParserError(QString("Expressão \"%1\", %2: %3").arg(Trecho(texto, lugar), onde, motivo));
}

bool EhVazio(const Variant &valor)
{
    // Numbers and logical values are never empty, so VAZIO(0) is false; a text of mere spaces is
    // empty.
    switch (valor.Kind()) {
    case Variant::Nulo: return true;
    case Variant::Data: return valor.AsDateTime().Vazia();
    case Variant::Texto: return valor.AsString().trimmed().isEmpty();
    case Variant::Binario: return valor.AsBytes().isEmpty();
    case Variant::Lista: return valor.Count() == 0;
    default: return false;
    }
}

}

// One node of the tree; what its children mean depends on the kind. Se has condition, result and
// optional alternative; Caso has the value, a list of cases, a list of results and an optional
// default; Em has the value followed by the candidates. A node left at its defaults is a null
// constant, which also stands for an argument left out.
struct TnExpressao::No {
    enum Tipo { Constante, Nome, Funcao, Lista, Soma, Produto, Negativo, Comparacao, Em, Nao, E, Ou, Vazio, Se, Caso };

    Tipo tipo = Constante;
    // Where the node's symbol starts in the text, for messages.
    int lugar = 0;
    int indice = 0;       ///< of a name or function; the relation of a comparison
    char16_t ligacao = 0; ///< "-" and "/" undo what the chain would do with this part
    Variant valor;
    std::vector<No> filhos;
};

// What the reader leaves behind. The nodes hold positions in nomes and funcoes, so neither list
// may be reordered once the tree exists.
struct TnExpressao::Lida {
    QString texto;
    QStringList nomes, funcoes;
    No raiz;
};

/// Reads a text from left to right, one function for each level of operators.
class TnExpressao::Leitor {
public:
    // Reads the first symbol at once: every reading function expects its first symbol to be
    // current already and leaves the one behind its part current.
    explicit Leitor(Lida &lida) : lida(lida), texto(lida.texto) { Avancar(); }

    No Tudo()
    {
        if (simbolo == Fim)
            return {};
        No raiz = Expressao();
        // "1,5" is read as 1 with a comma left over, which deserves a clearer message than a
        // missing operator.
        if (EhSinal(u","))
            Falhar("as casas decimais levam ponto, não vírgula.");
        if (simbolo != Fim)
            Falhar("falta um operador.");
        return raiz;
    }

private:
    enum Simbolo { Fim, Numero, Texto, Nome, Sinal };
    using Parte = No (Leitor::*)();

    struct Interna {
        QStringView nome;
        No::Tipo tipo;
        int indice;
        int minimo, maximo;
    };
    // These calls become the same nodes as the operators, so IGUAL(a, b) is computed just like a =
    // b. They are looked up before other functions, so a registered function with one of these
    // names isn't reached by a plain call.
    static constexpr Interna internas[] = {
        {u"IF", No::Se, 0, 2, 3},
        {u"CASE", No::Caso, 0, 3, 4},
        {u"IN", No::Em, 0, 2, 2},
        {u"AND", No::E, 0, 1, INT_MAX},
        {u"OR", No::Ou, 0, 1, INT_MAX},
        {u"VAZIO", No::Vazio, 0, 1, 1},
        {u"IGUAL", No::Comparacao, Igual, 2, 2},
        {u"DIFERENTE", No::Comparacao, Menor | Maior, 2, 2},
        {u"MAIORQUE", No::Comparacao, Maior, 2, 2},
        {u"MENORQUE", No::Comparacao, Menor, 2, 2},
        {u"SUBTRAIR", No::Soma, 0, 2, 2},
    };

    // Counts the nesting for as long as it lives. Expressao covers parentheses, lists and
    // arguments, Prefixo covers runs of "not" or "-"; a new way to recurse needs one as well.
    struct Nivel {
        explicit Nivel(Leitor &leitor) : leitor(leitor)
        {
            if (++leitor.nivel > NiveisMaximos)
                leitor.Falhar("há níveis demais.");
        }
        ~Nivel() { --leitor.nivel; }
        Leitor &leitor;
    };

    [[noreturn]] void Falhar(const QString &motivo) const { FalharEm(texto, lugar, motivo); }
    // The kind has to be tested along with lido, which still holds the previous symbol after a
    // quoted text.
    bool EhSinal(QStringView sinal) const { return simbolo == Sinal && lido == sinal; }
    bool EhPalavra(QStringView palavra) const { return simbolo == Nome && !lido.compare(palavra, Qt::CaseInsensitive); }

    void Avancar()
    {
        while (proximo < texto.size() && texto[proximo].isSpace())
            ++proximo;
        lugar = int(proximo);
        const auto ate = [this](auto pertence) {
            while (proximo < texto.size() && pertence(texto[proximo]))
                ++proximo;
            lido = QStringView(texto).sliced(lugar, proximo - lugar);
        };
        if (proximo == texto.size()) {
            simbolo = Fim;
            lido = {};
            return;
        }
        const QChar c = texto[proximo];
        if ((c >= u'0' && c <= u'9') || c == u'.') {
            simbolo = Numero;
            // Takes digits and points together, so "1.2.3" is one symbol, which Primario then
            // refuses as a whole.
            ate([](QChar c) { return (c >= u'0' && c <= u'9') || c == u'.'; });
        } else if (c.isLetter() || c == u'_') {
            simbolo = Nome;
            ate([](QChar c) { return c.isLetterOrNumber() || c.isMark() || c == u'_' || c == u'$'; });
        } else if (c == u'\'' || c == u'"') {
            simbolo = Texto;
            LerTexto(c);
        } else {
            simbolo = Sinal;
            // The signs of two characters are tried first; otherwise "<=" would be read as "<"
            // followed by "=".
            const QStringView dois = QStringView(texto).sliced(lugar).first(std::min<qsizetype>(2, texto.size() - lugar));
            proximo += dois == u"<>" || dois == u"<=" || dois == u">=" ? 2 : 1;
            lido = QStringView(texto).sliced(lugar, proximo - lugar);
        }
    }

    /// A quotation mark inside the text is written twice.
    void LerTexto(QChar aspas)
    {
        conteudo.clear();
        // In 'd''água' the second mark of the pair is the one added, giving d'água. A mark not
        // followed by its like closes the text, and proximo is then already behind it.
        for (++proximo; proximo < texto.size(); ++proximo) {
            if (texto[proximo] == aspas) {
                ++proximo;
                if (proximo == texto.size() || texto[proximo] != aspas)
                    return;
            }
            conteudo += texto[proximo];
        }
        Falhar("falta fechar as aspas.");
    }

    // Takes the place of the current symbol, so it must be called before Avancar moves past the
    // operator or name that the node stands for.
    No Novo(No::Tipo tipo, int indice = 0) const
    {
        No no;
        no.tipo = tipo;
        no.lugar = lugar;
        no.indice = indice;
        return no;
    }

    void Exigir(QStringView sinal)
    {
        if (!EhSinal(sinal))
            Falhar(QString("falta \"%1\".").arg(sinal));
        Avancar();
    }

    // The levels run from the loosest to the tightest: or, and, not, comparisons, sums, products,
    // signs, single values. So "not a = b" denies the comparison, and "a > 1 and b > 2" needs no
    // parentheses.
    No Expressao()
    {
        const Nivel nivel(*this);
        return Cadeia(No::Ou, &Leitor::Conjuncao, u"or");
    }
    No Conjuncao() { return Cadeia(No::E, &Leitor::Negacao, u"and"); }
    No Negacao() { return EhPalavra(u"not") ? Prefixo(No::Nao, &Leitor::Negacao) : Comparacao(); }
    No Somas() { return Cadeia(No::Soma, &Leitor::Produtos, u"+", u"-"); }
    No Produtos() { return Cadeia(No::Produto, &Leitor::Sinais, u"*", u"/"); }

    No Sinais()
    {
        if (EhSinal(u"-"))
            return Prefixo(No::Negativo, &Leitor::Sinais);
        if (EhSinal(u"+"))
            Avancar();
        return Primario();
    }

    /// Parts of one level stand side by side under one node, so a long chain isn't a deep one.
    No Cadeia(No::Tipo tipo, Parte parte, QStringView operador, QStringView inverso = {})
    {
        const auto continua = [&] { return EhPalavra(operador) || EhSinal(operador) || (!inverso.isEmpty() && EhSinal(inverso)); };
        No no = (this->*parte)();
        // A part without an operator behind it is returned as it is, so plain values gain no extra
        // node at each level.
        if (!continua())
            return no;
        No cadeia = Novo(tipo);
        cadeia.filhos.push_back(std::move(no));
        while (continua()) {
            // Has to be kept before Avancar replaces lido. In 10 - 3 - 2 the children are 10, 3
            // and 2, the last two marked "-", and Numero gets 5.
            const char16_t ligacao = lido[0].unicode();
            Avancar();
            cadeia.filhos.push_back((this->*parte)());
            cadeia.filhos.back().ligacao = ligacao;
        }
        return cadeia;
    }

    No Prefixo(No::Tipo tipo, Parte parte)
    {
        const Nivel nivel(*this);
        No no = Novo(tipo);
        Avancar();
        no.filhos.push_back((this->*parte)());
        return no;
    }

    No Comparacao()
    {
        static constexpr std::pair<QStringView, int> relacoes[] = {{u"=", Igual},          {u"<>", Menor | Maior}, {u"<", Menor},
                                                                   {u"<=", Menor | Igual}, {u">", Maior},          {u">=", Maior | Igual}};
        // Only one comparison fits at this level: in "a < b < c" the second sign is left over and
        // the text is refused.
        No esquerda = Somas();
        if (EhPalavra(u"in")) {
            No no = Novo(No::Em);
            Avancar();
            no.filhos.push_back(std::move(esquerda));
            // Either bracket may open the list, but it must be closed by its own counterpart.
            const bool colchetes = EhSinal(u"[");
            Exigir(colchetes ? u"[" : u"(");
            for (No &item : Itens(colchetes ? u"]" : u")", false))
                no.filhos.push_back(std::move(item));
            return no;
        }
        for (const auto &[sinal, relacao] : relacoes) {
            if (!EhSinal(sinal))
                continue;
            No no = Novo(No::Comparacao, relacao);
            Avancar();
            no.filhos.push_back(std::move(esquerda));
            no.filhos.push_back(Somas());
            return no;
        }
        return esquerda;
    }

    No Primario()
    {
        No no = Novo(No::Constante);
        if (simbolo == Numero) {
            const QString digitos = lido.toString();
            int64_t inteiro;
            double numero;
            // The whole number is tried first, so 10 stays an integer and only what fails there,
            // like 1.5, becomes a real.
            if (TryStrToInt(digitos, inteiro))
                no.valor = inteiro;
            else if (TryStrToFloat(digitos, numero))
                no.valor = numero;
            else
                Falhar(QString("\"%1\" não é um número.").arg(digitos));
            Avancar();
        } else if (simbolo == Texto) {
            no.valor = conteudo;
            Avancar();
        } else if (EhSinal(u"(")) {
            Avancar();
            // Parentheses leave no node of their own; the inner expression takes the place of the
            // one prepared above.
            no = Expressao();
            Exigir(u")");
        } else if (EhSinal(u"[")) {
            Avancar();
            no.tipo = No::Lista;
            no.filhos = Itens(u"]", false);
        } else if (EhPalavra(u"true") || EhPalavra(u"false")) {
            no.valor = EhPalavra(u"true");
            Avancar();
        } else if (simbolo == Nome) {
            const QString nome = lido.toString();
            Avancar();
            // Only a following "(" tells a function from a name, so the same word may serve as
            // both. The node passed on already has the place of the word.
            if (EhSinal(u"("))
                return Chamada(nome, std::move(no));
            no.tipo = No::Nome;
            no.indice = Posicao(lida.nomes, nome);
        } else {
            Falhar("falta um valor.");
        }
        return no;
    }

    No Chamada(const QString &nome, No no)
    {
        Avancar();
        const auto *interna = std::find_if(std::begin(internas), std::end(internas),
                                           [&](const Interna &i) { return !nome.compare(i.nome, Qt::CaseInsensitive); });
        if (interna == std::end(internas)) {
            no.tipo = No::Funcao;
            no.indice = Posicao(lida.funcoes, nome);
            no.filhos = Itens(u")", false);
            return no;
        }
        no.tipo = interna->tipo;
        no.indice = interna->indice;
        // IF and CASE may leave arguments out: IF(a;;2) has a null constant in the middle and
        // still counts three arguments.
        no.filhos = Itens(u")", no.tipo == No::Se || no.tipo == No::Caso);
        const int argumentos = int(no.filhos.size());
        // The count must be checked before the lines below, which reach for children by position.
        if (argumentos < interna->minimo || argumentos > interna->maximo)
            FalharEm(texto, no.lugar, QString("%1 não aceita %2 argumento(s).").arg(interna->nome).arg(argumentos));
        // SUBTRAIR(5, 3) becomes a sum whose second part is marked "-", the same as 5 - 3.
        if (no.tipo == No::Soma)
            no.filhos[1].ligacao = u'-';
        // Valor goes through both lists with one index, so lists of different sizes have to be
        // refused here.
        if (no.tipo == No::Caso
            && (no.filhos[1].tipo != No::Lista || no.filhos[2].tipo != No::Lista
                || no.filhos[1].filhos.size() != no.filhos[2].filhos.size()))
            FalharEm(texto, no.lugar, "CASE pede duas listas do mesmo tamanho.");
        // A list written as the last argument is spread among the children: IN(x, [1, 2]) becomes
        // x, 1, 2, the same form that "x in [1, 2]" gets.
        if ((no.tipo == No::E || no.tipo == No::Ou || no.tipo == No::Em) && no.filhos.back().tipo == No::Lista) {
            std::vector<No> itens = std::move(no.filhos.back().filhos);
            no.filhos.pop_back();
            std::move(itens.begin(), itens.end(), std::back_inserter(no.filhos));
        }
        return no;
    }

    /// Up to the closing sign, which is read too.
    std::vector<No> Itens(QStringView fim, bool podeFaltar)
    {
        std::vector<No> itens;
        const auto separador = [this] { return EhSinal(u",") || EhSinal(u";"); };
        // A closing sign right after the opening one gives no items, so "f()" and "[]" are
        // accepted here.
        if (!EhSinal(fim)) {
            for (;;) {
                itens.push_back(podeFaltar && (separador() || EhSinal(fim)) ? Novo(No::Constante) : Expressao());
                if (!separador())
                    break;
                Avancar();
            }
        }
        Exigir(fim);
        return itens;
    }

    // Upper and lower case are the same name and the first spelling is kept: in "a + b + A" the
    // positions are 0, 1 and 0. A new name gets the old size as its position, which is where it is
    // appended.
    static int Posicao(QStringList &nomes, const QString &nome)
    {
        const auto conhecido =
            std::find_if(nomes.begin(), nomes.end(), [&](const QString &n) { return !n.compare(nome, Qt::CaseInsensitive); });
        const int posicao = int(conhecido - nomes.begin());
        if (posicao == nomes.size())
            nomes += nome;
        return posicao;
    }

    Lida &lida;
    const QString &texto;
    // First character behind the current symbol, while lugar is the symbol's first.
    qsizetype proximo = 0;
    int nivel = 0;
    // the current symbol
    Simbolo simbolo = Fim;
    int lugar = 0;
    // A view into texto, which therefore mustn't change while the reader works.
    QStringView lido;
    // The quoted text without its outer marks and with doubled ones made single.
    QString conteudo;
};

TnExpressao::TnExpressao(const QString &texto)
{
    // The tree is complete before it is assigned; if the reader raises, no expression comes into
    // being.
    const auto nova = std::make_shared<Lida>();
    nova->texto = texto;
    nova->raiz = Leitor(*nova).Tudo();
    lida = nova;
}

// A blank text gives a root left at its defaults, which is what this looks for.
bool TnExpressao::Vazia() const { return lida->raiz.tipo == No::Constante && lida->raiz.valor.IsNull(); }
const QStringList &TnExpressao::Nomes() const { return lida->nomes; }
const QStringList &TnExpressao::Funcoes() const { return lida->funcoes; }

TnCalculoExpressao::TnCalculoExpressao(const TnExpressao &expressao) : lida(*expressao.lida) {}

Variant TnCalculoExpressao::Valor() { return Valor(lida.raiz); }
double TnCalculoExpressao::Numero() { return Numero(lida.raiz); }
bool TnCalculoExpressao::Logico() { return Logico(lida.raiz); }
void TnCalculoExpressao::Conferir() { Conferir(lida.raiz); }

// Points at the node in atual, which Valor and Conferir set just before they call LerNome or
// Chamar; it is from those two that it can be used.
void TnCalculoExpressao::Falhar(const QString &motivo) const { FalharEm(lida.texto, atual->lugar, motivo); }

/// A value that doesn't fit is the expression's fault, not that of who reads it.
template <class Leitura> auto TnCalculoExpressao::Converter(const No &no, Leitura ler)
{
    // Stays outside the try, so that only the conversion of this value is blamed on this place; a
    // failure inside the computation passes unchanged.
    const Variant valor = Valor(no);
    try {
        return ler(valor);
    } catch (const EConvertError &erro) {
        FalharEm(lida.texto, no.lugar, erro.Message());
    }
}

// Hands sums, products and signs to Numero and the logical kinds to Logico, while those two come
// back here for any kind they don't handle. A new kind sent to one of them needs a case of its own
// there, or the two would call each other without end.
Variant TnCalculoExpressao::Valor(const No &no)
{
    switch (no.tipo) {
    case No::Constante: return no.valor;
    case No::Nome: atual = &no; return LerNome(no.indice);
    case No::Funcao: {
        Argumentos argumentos;
        for (const No &filho : no.filhos)
            argumentos.append(Valor(filho));
        // Set only after the arguments, whose own names and calls change atual.
        atual = &no;
        return Chamar(no.indice, argumentos);
    }
    case No::Lista: {
        VariantList itens;
        for (const No &filho : no.filhos)
            itens.push_back(Valor(filho));
        return itens;
    }
    case No::Se:
        // Only the chosen branch is computed, so IF(b = 0, 0, a / b) never divides by zero.
        if (Logico(no.filhos[0]))
            return Valor(no.filhos[1]);
        return no.filhos.size() > 2 ? Valor(no.filhos[2]) : Variant();
    case No::Caso: {
        // The value is computed once and the cases are tried in order up to the first match; the
        // other results aren't computed. Without a match or a default the outcome is null.
        const Variant valor = Valor(no.filhos[0]);
        for (size_t i = 0; i < no.filhos[1].filhos.size(); ++i)
            if (Comparar(Igual, valor, Valor(no.filhos[1].filhos[i])))
                return Valor(no.filhos[2].filhos[i]);
        return no.filhos.size() > 3 ? Valor(no.filhos[3]) : Variant();
    }
    case No::Soma:
    case No::Produto:
    case No::Negativo: return Numero(no);
    case No::Comparacao:
    case No::Em:
    case No::Nao:
    case No::E:
    case No::Ou:
    case No::Vazio: return Logico(no);
    }
    return {};
}

double TnCalculoExpressao::Numero(const No &no)
{
    double total = 0;
    switch (no.tipo) {
    case No::Negativo: return -Numero(no.filhos[0]);
    case No::Soma:
        for (const No &filho : no.filhos)
            total += filho.ligacao == u'-' ? -Numero(filho) : Numero(filho);
        break;
    case No::Produto:
        total = 1;
        // Works from left to right: 12 / 2 * 3 goes 12, 6, 18.
        for (const No &filho : no.filhos) {
            const double numero = Numero(filho);
            if (filho.ligacao != u'/')
                total *= numero;
            else if (numero != 0)
                total /= numero;
            else
                FalharEm(lida.texto, filho.lugar, "divisão por zero.");
        }
        break;
    default: return Converter(no, [](const Variant &valor) { return valor.AsFloat(); });
    }
    // Catches sums and products that overflowed to infinity or ended as no number.
    if (!std::isfinite(total))
        FalharEm(lida.texto, no.lugar, "o resultado é grande demais.");
    return total;
}

bool TnCalculoExpressao::Logico(const No &no)
{
    // The parts are computed one by one until the answer is certain, so "b <> 0 and a / b > 1"
    // doesn't divide when b is 0. With no parts at all, E is true and Ou is false.
    const auto verdadeiro = [this](const No &filho) { return Logico(filho); };
    switch (no.tipo) {
    case No::Nao: return !Logico(no.filhos[0]);
    case No::E: return std::all_of(no.filhos.begin(), no.filhos.end(), verdadeiro);
    case No::Ou: return std::any_of(no.filhos.begin(), no.filhos.end(), verdadeiro);
    case No::Vazio: return EhVazio(Valor(no.filhos[0]));
    case No::Comparacao: return Comparar(no.indice, Valor(no.filhos[0]), Valor(no.filhos[1]));
    case No::Em: {
        // Computed once, then compared as "=" would, so an empty text matches a null candidate.
        const Variant valor = Valor(no.filhos[0]);
        return std::any_of(no.filhos.begin() + 1, no.filhos.end(), [&](const No &filho) { return Comparar(Igual, valor, Valor(filho)); });
    }
    default: return Converter(no, [](const Variant &valor) { return valor.AsBoolean(); });
    }
}

// Visits every node, including branches that a calculation would skip, reads each name and calls
// each function with as many zeros as it has arguments. Operators aren't computed, so the zeros
// can't cause a division by zero here.
void TnCalculoExpressao::Conferir(const No &no)
{
    for (const No &filho : no.filhos)
        Conferir(filho);
    atual = &no;
    if (no.tipo == No::Nome)
        LerNome(no.indice);
    else if (no.tipo == No::Funcao)
        Chamar(no.indice, Argumentos(qsizetype(no.filhos.size()), Variant(0)));
}

// Finds how a stands to b and tests whether that order is among the bits of relacao: "<=" is 1 | 2
// = 3, so a smaller a gives 3 & 1 and is true, a larger one 3 & 4 and is false.
bool TnCalculoExpressao::Comparar(int relacao, const Variant &a, const Variant &b) const
{
    // A missing value equals an empty text, differs from everything else, and is neither above nor below it.
    if (a.IsNull() || b.IsNull())
        return EhVazio(a) && EhVazio(b) ? relacao & Igual : relacao == (Menor | Maior);
    // Computed amounts carry binary noise: 0.1 + 0.2 is 0.3 for whoever wrote the formula.
    if (a.IsNumeric() && b.IsNumeric() && (a.Kind() == Variant::Real || b.Kind() == Variant::Real)) {
        const double x = a.AsFloat(), y = b.AsFloat();
        // The margin is 1e-9 up to a million and grows with the amount beyond that. Within it the
        // values count as equal, so 0.1 + 0.2 > 0.3 is false and ">=" is true.
        if (std::abs(x - y) <= std::max(1e-9, 1e-15 * std::abs(x)))
            return relacao & Igual;
    }
    const int ordem = CompareVariant(a, b);
    return relacao & (ordem < 0 ? Menor : ordem > 0 ? Maior : Igual);
}

namespace {

// Computes an expression over fields and registered functions. It holds references to the
// expression and the callback, so both must outlive it; Avaliar and Verdadeira use it within a
// single statement.
class CalculoCampo : public TnCalculoExpressao {
public:
    CalculoCampo(const TnExpressao &expressao, const TnExpressaoCampo::LerCampo &campo)
        : TnCalculoExpressao(expressao), expressao(expressao), campo(campo)
    {}

protected:
    Variant LerNome(int posicao) override { return campo(expressao.Nomes()[posicao]); }

    Variant Chamar(int posicao, const Argumentos &argumentos) override
    {
        QString nome = expressao.Funcoes()[posicao];
        VariantList valores(argumentos.begin(), argumentos.end());
        // EXTERNO takes the function's name and a list of its arguments: EXTERNO('F', [1, 2])
        // calls F with "1" and "2". The name must be taken out before valores is replaced by the
        // list.
        if (!nome.compare(u"EXTERNO", Qt::CaseInsensitive)) {
            if (valores.empty())
                Falhar("falta o nome da função.");
            nome = valores[0].AsString();
            valores = valores.size() > 1 ? valores[1].AsList() : VariantList();
        }
        const auto *funcao = FieldExpressionFunctions().Procurar(nome);
        if (!funcao)
            Falhar(QString("a função \"%1\" não existe.").arg(nome));
        // Registered functions receive their arguments as texts, whatever kind the values had.
        QStringList textos;
        for (const Variant &valor : valores)
            textos += valor.AsString();
        return (*funcao)(textos);
    }

private:
    const TnExpressao &expressao;
    const TnExpressaoCampo::LerCampo &campo;
};

}

Variant TnExpressaoCampo::Avaliar(const LerCampo &campo) const { return CalculoCampo(*this, campo).Valor(); }
bool TnExpressaoCampo::Verdadeira(const LerCampo &campo) const { return CalculoCampo(*this, campo).Logico(); }

bool TnExpressaoCampo::Permite(const Variant &valor) const
{
    // Every name in the rule stands for the value being judged, so "x >= 0 and x <= 10" accepts 7
    // under any name. An empty rule or a null value passes without being computed.
    return Vazia() || valor.IsNull() || Verdadeira([&](const QString &) { return valor; });
}

// Names are kept in upper case, as the removal and the search expect; registering a name again
// replaces its function.
void TnFieldExpressionFunctions::RegisterFunction(const QString &nome, Funcao funcao) { funcoes[nome.toUpper()] = std::move(funcao); }

void TnFieldExpressionFunctions::UnregisterFunction(const QString &nome) { funcoes.erase(nome.toUpper()); }

// The pointer leads into the registry, so it mustn't be kept beyond the removal of that function.
const TnFieldExpressionFunctions::Funcao *TnFieldExpressionFunctions::Procurar(const QString &nome) const
{
    const auto funcao = funcoes.find(nome.toUpper());
    return funcao == funcoes.end() ? nullptr : &funcao->second;
}

TnFieldExpressionFunctions &FieldExpressionFunctions()
{
    // Built on the first call, so functions can be registered during the start of the program in
    // any order.
    static TnFieldExpressionFunctions funcoes;
    return funcoes;
}
