#pragma once
#include <QStringList>
#include <functional>
#include <memory>
#include <vector>

/// A chart of accounts, cost centres or locations as a tree by the levels of the classification. Values rest on the leaves;
/// a group reports the sum of what is below it.
///     const auto plano = TPlanoServicos::NovoPlanoConta(empresa);
///     plano->AdicionarValores({.Codigo = 123, .ClassifConta = "1.1.01", .Movimento = 50});
namespace Plano {

/// The tree reads the first four members; the others are for derived items.
struct TRecInfoValorPlano {
    int64_t Codigo = 0;
    QString ClassifConta;
    double Movimento = 0, SaldoAnterior = 0;
    double ValorDebito = 0, ValorCredito = 0;
    int Natureza = 0;
};

class IPlanoItem;
using TPlanoItemPtr = std::shared_ptr<IPlanoItem>;
using TPlanoItens = std::vector<TPlanoItemPtr>;
/// Makes the item of an account, or nothing when the chart lacks it. Code 0 asks for the group of that classification.
using TCriarPlanoItemFunction = std::function<TPlanoItemPtr(int64_t empresa, const QString &classif, int64_t codigo)>;

class IPlanoItem {
public:
    virtual ~IPlanoItem() = default;
    virtual TPlanoItens &GetItens() = 0;
    virtual TPlanoItemPtr Encontrar(const TRecInfoValorPlano &valor, int nivel) = 0;
    virtual int64_t Codigo() const = 0;
    virtual QString Descrisao() const = 0; ///< with the classification in front
    virtual QString DescrisaoConta() const = 0;
    virtual QString Classificacao() const = 0;
    virtual int TipoItem() const = 0; ///< 1 synthetic, 0 analytic
    virtual double Movimento() const = 0;
    virtual double SaldoAnterior() const = 0;
    virtual void AdicionarValores(const TRecInfoValorPlano &valor) = 0;
};

class IPlano {
public:
    virtual ~IPlano() = default;
    virtual TPlanoItens &GetItens() = 0;
    /// The record's item, made with the groups above it where they are missing. Nothing when the chart lacks the top level;
    /// a level that is missing further down raises.
    virtual TPlanoItemPtr Encontrar(const TRecInfoValorPlano &valor) = 0;
    virtual void AdicionarValores(const TRecInfoValorPlano &valor) = 0;
};

/// What both kinds of items have.
class TPlanoItem : public IPlanoItem {
public:
    TPlanoItem(int64_t empresa, int64_t codigo, QString classificacao, QString descrisao, QString descrisaoConta,
               TCriarPlanoItemFunction criar);

    TPlanoItens &GetItens() override { return itens; }
    int64_t Codigo() const override { return codigo; }
    QString Descrisao() const override { return descrisao; }
    QString DescrisaoConta() const override { return descrisaoConta; }
    QString Classificacao() const override { return classificacao; }

protected:
    const int64_t empresa, codigo;
    const QString classificacao, descrisao, descrisaoConta;
    const TCriarPlanoItemFunction criar;
    TPlanoItens itens;
};

class TPlanoItemAnalitico : public TPlanoItem {
public:
    using TPlanoItem::TPlanoItem;

    TPlanoItemPtr Encontrar(const TRecInfoValorPlano &, int) override { return nullptr; }
    int TipoItem() const override { return 0; }
    double Movimento() const override { return movimento; }
    double SaldoAnterior() const override { return saldoAnterior; }
    void AdicionarValores(const TRecInfoValorPlano &valor) override;

protected:
    double movimento = 0, saldoAnterior = 0;
};

class TPlanoItemSintetico : public TPlanoItem {
public:
    using TPlanoItem::TPlanoItem;

    TPlanoItemPtr Encontrar(const TRecInfoValorPlano &valor, int nivel) override;
    int TipoItem() const override { return 1; }
    double Movimento() const override { return Somar(&IPlanoItem::Movimento); }
    double SaldoAnterior() const override { return Somar(&IPlanoItem::SaldoAnterior); }
    void AdicionarValores(const TRecInfoValorPlano &) override {}

    static QString ClassifAtehNivel(const QStringList &niveis, int nivel);

private:
    double Somar(double (IPlanoItem::*valor)() const) const;
    TPlanoItemPtr EncontrarConta(const TRecInfoValorPlano &valor, int nivel);
    TPlanoItemPtr Exigir(const QString &classif, int64_t conta) const;
};

class TPlano : public IPlano {
public:
    TPlano(int64_t empresa, TCriarPlanoItemFunction criar) : empresa(empresa), criar(std::move(criar)) {}

    const TPlanoItens &Itens() const { return contas; }
    TPlanoItens &GetItens() override { return contas; }
    TPlanoItemPtr Encontrar(const TRecInfoValorPlano &valor) override;
    void AdicionarValores(const TRecInfoValorPlano &valor) override;

private:
    const int64_t empresa;
    const TCriarPlanoItemFunction criar;
    TPlanoItens contas;
};

struct TPlanoRepositorio {
    /// Both take the arguments of the items' constructor.
    template <class... Dados> static TPlanoItemPtr ItemAnalitico(Dados &&...dados)
    {
        return std::make_shared<TPlanoItemAnalitico>(std::forward<Dados>(dados)...);
    }
    template <class... Dados> static TPlanoItemPtr ItemSintetico(Dados &&...dados)
    {
        return std::make_shared<TPlanoItemSintetico>(std::forward<Dados>(dados)...);
    }
    static std::shared_ptr<IPlano> NovoPlano(int64_t empresa, TCriarPlanoItemFunction criar)
    {
        return std::make_shared<TPlano>(empresa, std::move(criar));
    }
};

/// Trees over a company's own registries.
struct TPlanoServicos {
    static std::shared_ptr<IPlano> NovoPlanoConta(int64_t empresa);
    static std::shared_ptr<IPlano> NovoPlanoCentroCusto(int64_t empresa);
    static std::shared_ptr<IPlano> NovoPlanoLocalFisico(int64_t empresa);

    static TPlanoItemPtr CriarPlanoContaItem(int64_t empresa, const QString &classif, int64_t conta);
    static TPlanoItemPtr CriarPlanoCentroCustoItem(int64_t empresa, const QString &classif, int64_t centro);
    static TPlanoItemPtr CriarPlanoLocalFisicoItem(int64_t empresa, const QString &classif, int64_t local);

    /// Levels count from 0; empty for one that the classification doesn't have.
    static QString ClassificacaoNoNivel(const QString &classificacao, int nivel);
};

}
