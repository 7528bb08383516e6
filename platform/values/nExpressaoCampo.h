#pragma once
#include "nVariant.h"
#include <QStringList>
#include <QVarLengthArray>
#include <functional>
#include <map>
#include <memory>

/// A text of the suite's one expression language, read once and evaluated often. Formulas, field rules, constraints and
/// default values are written in it:
///
///     (vlrICMS - vlrDesc) * 0.12 + fpa(150, 1, 3)
///     IF(AND([VAZIO(VALORMARGEM), IGUAL(VALOR, 1)]), "Sim", )
///     Campo = '1' or Campo in (2, 3)
///
/// - Decimals have a point. "," and ";" both part arguments.
/// - Operators, the loosest first: or; and; not; = <> < <= > >= in; + -; * /.
/// - IF and CASE compute only the branch they take; an argument left out there is a missing value.
/// - The field rules' own words say the same as operators: IGUAL, DIFERENTE, MAIORQUE, MENORQUE, SUBTRAIR, AND, OR, IN.
/// - Names and words ignore letter case.
///
/// What can't be read or computed raises EnParserError, which names the place.
class TnExpressao {
public:
    explicit TnExpressao(const QString &texto = {});

    /// There is no expression: evaluated, it gives a missing value.
    bool Vazia() const;
    /// The fields that it reads, each once.
    const QStringList &Nomes() const;
    /// The functions that are not the language's own, each once.
    const QStringList &Funcoes() const;

private:
    friend class TnCalculoExpressao;
    struct No;
    struct Lida;
    class Leitor;
    std::shared_ptr<const Lida> lida;
};

/// One evaluation. A descendant says what the names and functions stand for; they come as positions in Nomes() and Funcoes().
class TnCalculoExpressao {
public:
    using Argumentos = QVarLengthArray<Variant, 4>;

    explicit TnCalculoExpressao(const TnExpressao &expressao);
    Variant Valor();
    double Numero();
    bool Logico();
    /// Comes to every name and function, whatever the values would lead to, and computes nothing: finds those that aren't there.
    void Conferir();

protected:
    ~TnCalculoExpressao() = default;
    virtual Variant LerNome(int posicao) = 0;
    virtual Variant Chamar(int posicao, const Argumentos &argumentos) = 0;
    /// Raises EnParserError for the name or function that is being read.
    [[noreturn]] void Falhar(const QString &motivo) const;

private:
    using No = TnExpressao::No;
    Variant Valor(const No &no);
    double Numero(const No &no);
    bool Logico(const No &no);
    void Conferir(const No &no);
    bool Comparar(int relacao, const Variant &a, const Variant &b) const;
    template <class Leitura> auto Converter(const No &no, Leitura ler);

    const TnExpressao::Lida &lida;
    const No *atual = nullptr;
};

/// A rule of a field: when it is enabled, required or cleared, its mask, its value, its default or its constraint.
/// It is due again whenever a field in Nomes() changes.
class TnExpressaoCampo : public TnExpressao {
public:
    using LerCampo = std::function<Variant(const QString &nome)>;
    using TnExpressao::TnExpressao;

    Variant Avaliar(const LerCampo &campo) const;
    /// A condition; a missing value means no.
    bool Verdadeira(const LerCampo &campo) const;
    /// A constraint: whatever name it uses stands for the field's own value. A missing value passes, an empty text is a value.
    bool Permite(const Variant &valor) const;
};

/// The functions that field rules may call: EXTERNO("NOME", [CAMPO, 1]) or, with plain arguments, NOME(CAMPO, 1).
class TnFieldExpressionFunctions {
public:
    using Funcao = std::function<Variant(const QStringList &argumentos)>;

    void RegisterFunction(const QString &nome, Funcao funcao);
    /// A plug-in takes its functions out before it is unloaded.
    void UnregisterFunction(const QString &nome);
    /// Nothing when there is none of that name.
    const Funcao *Procurar(const QString &nome) const;

private:
    std::map<QString, Funcao> funcoes;
};
TnFieldExpressionFunctions &FieldExpressionFunctions();
