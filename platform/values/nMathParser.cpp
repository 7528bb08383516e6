/*
 * Computes formulas given as text. Ler reads a text once, ties its names to entries of the
 * parser's table and keeps the result; a Calculo then runs over it with the values that the fields
 * have at that moment. Registering and unregistering change only the table entries, so kept
 * formulas notice it without being read again. Execute and Conferir take the same path, but a
 * check reads no field and calls no function.
 */
#include "nMathParser.h"
#include "nExcecoes.h"
#include "nExpressaoCampo.h"
#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace {

/// Formulas that compute one another in a circle end here, before the stack does.
constexpr int ExecucoesAninhadasMaximas = 250;
/// Callers that write numbers into their formulas would fill the memory otherwise.
constexpr size_t FormulasGuardadas = 2000;

// Serves the table as both hash and comparison. The two must ignore case alike: "ABS" and "abs"
// compare equal, so they need the same hash or one would not find the other.
struct IgnoraCaixa {
    size_t operator()(const QString &nome) const
    {
        size_t chave = 0;
        for (const QChar c : nome)
            chave = chave * 31 + c.toCaseFolded().unicode();
        return chave;
    }
    bool operator()(const QString &a, const QString &b) const { return !a.compare(b, Qt::CaseInsensitive); }
};

}

/// Stays when its field or function goes, so that read formulas can point to it.
struct TnMathParser::Nome {
    const void *campo = nullptr;
    double (*ler)(const void *) = nullptr;
    // A name can have a field and a function at once; LerNome then takes the field.
    TnUserFunction funcao;
    int minimo = 0, maximo = 0;
};

struct TnMathParser::Formula {
    TnExpressao expressao;
    // In the order of Nomes() and Funcoes() of the expression, because Calculo is asked by
    // position.
    std::vector<Nome *> nomes, funcoes;
};

struct TnMathParser::Dados {
    // Formulas hold plain pointers to these entries. An unordered_map keeps its elements in place
    // when it grows, and entries must not be erased while a formula may point to them.
    std::unordered_map<QString, Nome, IgnoraCaixa, IgnoraCaixa> nomes;
    // Found by the exact text: the same formula in other letter case is read and kept separately.
    std::unordered_map<QString, std::shared_ptr<const Formula>> formulas;
};

class TnMathParser::Calculo : public TnCalculoExpressao {
public:
    Calculo(TnMathParser &parser, const Formula &formula, bool soConferir = false)
        : TnCalculoExpressao(formula.expressao), parser(parser), formula(formula), soConferir(soConferir)
    {}

protected:
    Variant LerNome(int posicao) override
    {
        const Nome &nome = *formula.nomes[posicao];
        if (nome.campo && soConferir)
            return 0;
        if (nome.campo) {
            try {
                return nome.ler(nome.campo);
            } catch (const EConvertError &erro) {
                Falhar(erro.Message());
            }
        }
        // A name without a field may still be a function written without parentheses; it is then
        // called with no arguments, and its minimum decides whether that will do.
        if (!nome.funcao)
            Falhar(QString("\"%1\" não é um campo nem uma função.").arg(formula.expressao.Nomes()[posicao]));
        return Chamar(nome, formula.expressao.Nomes()[posicao], {});
    }

    Variant Chamar(int posicao, const Argumentos &argumentos) override
    {
        TnExtendedArray numeros;
        for (const Variant &argumento : argumentos)
            numeros.append(ParaNumero(argumento));
        return Chamar(*formula.funcoes[posicao], formula.expressao.Funcoes()[posicao], numeros);
    }

private:
    Variant Chamar(const Nome &nome, const QString &texto, const TnExtendedArray &argumentos)
    {
        if (!nome.funcao)
            Falhar(QString("a função \"%1\" não existe.").arg(texto));
        if (argumentos.size() < nome.minimo || argumentos.size() > nome.maximo)
            Falhar(QString("%1 não aceita %2 argumento(s).").arg(texto).arg(argumentos.size()));
        // The checks above come first, so that Conferir finds a missing function or a wrong number
        // of arguments without running anything.
        return soConferir ? 0 : nome.funcao(parser, argumentos);
    }

    double ParaNumero(const Variant &argumento) const
    {
        if (argumento.Kind() != Variant::Texto)
            return argumento.AsFloat();
        const QString texto = argumento.AsString();
        // One character gives its code, digits too: '7' counts as 55. An empty text or a longer
        // one such as '12' raises the error.
        if (texto.size() != 1)
            Falhar(QString("\"%1\" não é um número.").arg(texto));
        return texto[0].unicode();
    }

    TnMathParser &parser;
    const Formula &formula;
    const bool soConferir;
};

TnMathParser::TnMathParser() : dados(std::make_unique<Dados>())
{
    // The minimum of 1 keeps x[0] and the dereferenced results of min_element and max_element from
    // touching an empty list.
    RegisterUserFunction("ABS", [](auto &, auto &x) { return std::abs(x[0]); }, 1, 1);
    RegisterUserFunction("MIN", [](auto &, auto &x) { return *std::min_element(x.begin(), x.end()); }, 1);
    RegisterUserFunction("MAX", [](auto &, auto &x) { return *std::max_element(x.begin(), x.end()); }, 1);
}

TnMathParser::~TnMathParser() = default;

void TnMathParser::Registrar(const QString &nome, const void *campo, double (*ler)(const void *))
{
    // The entry may be there already, made by Ler for a formula that named it before it was
    // registered.
    Nome &registrado = dados->nomes[nome];
    registrado.campo = campo;
    registrado.ler = ler;
}

void TnMathParser::UnregisterField(const QString &nome) { dados->nomes[nome].campo = nullptr; }

void TnMathParser::RegisterUserFunction(const QString &nome, TnUserFunction funcao, int minimo, int maximo)
{
    Nome &registrado = dados->nomes[nome];
    registrado.funcao = std::move(funcao);
    registrado.minimo = minimo;
    registrado.maximo = maximo;
}

void TnMathParser::UnregisterUserFunction(const QString &nome) { dados->nomes[nome].funcao = nullptr; }

double TnMathParser::Execute(const QString &texto)
{
    static thread_local int aninhadas = 0;
    // Counts down on exceptions too, also on the one thrown just below. The count belongs to the
    // thread, so formulas that pass through several parsers add up; the 251st level is refused.
    struct Nivel {
        Nivel() { ++aninhadas; }
        ~Nivel() { --aninhadas; }
    } nivel;
    if (aninhadas > ExecucoesAninhadasMaximas)
        throw EnParserError(QString("A fórmula \"%1\" depende do próprio resultado.").arg(texto));

    const auto formula = Ler(texto); // held here, since a function may fill the store while it runs
    return Calculo(*this, *formula).Numero();
}

void TnMathParser::Conferir(const QString &formula) { Calculo(*this, *Ler(formula), true).Conferir(); }

std::shared_ptr<const TnMathParser::Formula> TnMathParser::Ler(const QString &texto)
{
    if (const auto lida = dados->formulas.find(texto); lida != dados->formulas.end())
        return lida->second;
    const auto nova = std::make_shared<Formula>(Formula{TnExpressao(texto), {}, {}});
    // An unknown name gets an empty entry here and fails only when it is computed or checked, so
    // fields may be registered after the formula was read.
    for (const QString &nome : nova->expressao.Nomes())
        nova->nomes.push_back(&dados->nomes[nome]);
    for (const QString &nome : nova->expressao.Funcoes())
        nova->funcoes.push_back(&dados->nomes[nome]);
    // The whole store is dropped at once; formulas still running live on through the pointer that
    // Execute or Conferir holds.
    if (dados->formulas.size() == FormulasGuardadas)
        dados->formulas.clear();
    return dados->formulas[texto] = nova;
}
