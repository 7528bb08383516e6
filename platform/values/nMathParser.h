#pragma once
#include <QString>
#include <QVarLengthArray>
#include <any>
#include <climits>
#include <functional>
#include <memory>

class TnMathParser;

/// value(n) reads an argument that was not given as 0.
using TnExtendedArray = QVarLengthArray<double, 4>;
using TnUserFunction = std::function<double(TnMathParser &parser, const TnExtendedArray &argumentos)>;

/// Computes the formulas that offices write over the fields of a dataset: "vlrContabil * 0.05 - vlrDesc".
/// The language is that of TnExpressao; ABS, MIN and MAX are there from the start. A quoted character stands for its
/// code, since functions take numbers only.
///
/// Each text is read once and kept. A function may execute further formulas on the same parser.
class TnMathParser {
public:
    TnMathParser();
    ~TnMathParser();

    /// Whom the functions work for: std::any_cast<TnProcesso *>(&parser.Owner) gives nothing when it is somebody else.
    std::any Owner;

    /// The field is read each time a formula names it, and must stay until it is taken out or replaced.
    template <class Campo> void RegisterField(const QString &nome, const Campo &campo)
    {
        Registrar(nome, &campo, [](const void *campo) -> double { return static_cast<const Campo *>(campo)->AsFloat(); });
    }
    template <class Campo> void RegisterField(const QString &nome, const Campo &&campo) = delete;
    void UnregisterField(const QString &nome);

    /// Other numbers of arguments are refused before the function is called.
    void RegisterUserFunction(const QString &nome, TnUserFunction funcao, int minimo = 0, int maximo = INT_MAX);
    void UnregisterUserFunction(const QString &nome);

    /// An empty formula gives 0. What can't be read or computed raises EnParserError; errors of the functions pass as they are.
    double Execute(const QString &formula);
    /// Raises EnParserError for a formula that can't be computed with any values: it can't be read, or names what isn't there.
    void Conferir(const QString &formula);

private:
    struct Nome;
    struct Formula;
    class Calculo;
    struct Dados;
    void Registrar(const QString &nome, const void *campo, double (*ler)(const void *));
    std::shared_ptr<const Formula> Ler(const QString &formula);

    std::unique_ptr<Dados> dados;
};
