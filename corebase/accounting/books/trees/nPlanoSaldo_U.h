#pragma once
#include <QStringList>
#include <functional>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

/// The balances of a chart of accounts in memory. A record's values go to its account and to every group above it, so that
/// reading a total costs nothing. Readers find accounts by their code.
///     TnPlanoSaldo plano(empresa, TnPlanoSaldoServicos::CriarPlanoSaldoItem, TnPlanoSaldoServicos::AddListaPesquisaPorCodigo, true);
namespace nPlanoSaldo_U {

enum TTipoSaldo { tsNenhum = 0, tsSomar = 1, tsSubtrair = 2 };

struct TnRecPlanoSaldoItem {
    TTipoSaldo TipoSaldo = tsNenhum; ///< set by the root
    int64_t Codigo = -1;
    QString ClassifConta;
    double SaldoAntDebito = 0, SaldoAntCredito = 0, SaldoAnterior = 0;
    double ValorDebito = 0, ValorCredito = 0, Movimento = 0, SaldoAtual = 0;
    int Natureza = 0;
};

struct TnRecSaldoHistorico {
    int64_t CodigoHist = 0;
    double SaldoAntDebito = 0, SaldoAntCredito = 0, SaldoAnterior = 0;
    double ValorDebito = 0, ValorCredito = 0, Movimento = 0, SaldoAtual = 0;
};

class TnPlanoSaldoItem;
using TnItensCodigo = std::unordered_map<int64_t, TnPlanoSaldoItem *>;
/// Makes the item of an account, or nothing when the chart lacks it. Code 0 asks for the group of that classification.
using TnCriarPlanoItemFunction =
    std::function<std::unique_ptr<TnPlanoSaldoItem>(int empresa, const QString &classificacao, int64_t codigo, int natureza)>;
using TnAddListaPesquisaPorCodigo = std::function<void(TnItensCodigo &itensCodigo, TnPlanoSaldoItem &item)>;

/// The items below another one, or those of the top level.
class TnPlanoSaldoLista {
public:
    explicit TnPlanoSaldoLista(TnPlanoSaldoItem *contaTitulo = nullptr) : contaTitulo(contaTitulo) {}
    TnPlanoSaldoItem &Add(std::unique_ptr<TnPlanoSaldoItem> item);
    TnPlanoSaldoItem *Primeiro(const std::function<bool(const TnPlanoSaldoItem &)> &serve) const;
    size_t Count() const { return itens.size(); }
    TnPlanoSaldoItem &operator[](size_t posicao) const { return *itens[posicao]; }
    auto begin() const { return itens.begin(); }
    auto end() const { return itens.end(); }

private:
    TnPlanoSaldoItem *const contaTitulo;
    std::vector<std::unique_ptr<TnPlanoSaldoItem>> itens;
};

/// An account's balances by standard history. What is added here is added to the groups above it too.
class TnPlanoSaldoHistoricos {
public:
    explicit TnPlanoSaldoHistoricos(TnPlanoSaldoItem &conta) : conta(conta) {}
    void AdicionarValores(const TnRecSaldoHistorico &valores) { Somar(valores, 1); }
    void ReduzirValores(const TnRecSaldoHistorico &valores) { Somar(valores, -1); }
    /// All zeros for a history without values.
    TnRecSaldoHistorico EncontrarHistorico(int64_t historico) const;

private:
    void Somar(const TnRecSaldoHistorico &valores, int sinal);
    TnPlanoSaldoItem &conta;
    std::unordered_map<int64_t, TnRecSaldoHistorico> itens;
};

class TnPlanoSaldoItem {
public:
    TnPlanoSaldoItem(int empresa, int64_t codigo, QString classificacao, QString descrisao, QString descrisaoConta, int natureza,
                     TnCriarPlanoItemFunction criar, TnAddListaPesquisaPorCodigo registrar);
    TnPlanoSaldoItem(const TnPlanoSaldoItem &) = delete;
    virtual ~TnPlanoSaldoItem() = default;

    virtual TnPlanoSaldoItem *Encontrar(TnRecPlanoSaldoItem &valores, int nivel, bool criarNaoEncontrar) = 0;
    virtual int TipoItem() const = 0; ///< 1 synthetic, 2 analytic
    void AdicionarValores(const TnRecPlanoSaldoItem &valores) { Somar(valores, 1); }
    void ReduzirValores(const TnRecPlanoSaldoItem &valores) { Somar(valores, -1); }
    /// One or the other, as the record says.
    void Aplicar(const TnRecPlanoSaldoItem &valores);
    static void InicializarRecInfoValor(TnRecPlanoSaldoItem &valores) { valores = {}; }

    int64_t Codigo() const { return codigo; }
    const QString &Descrisao() const { return descrisao; } ///< with the classification in front
    const QString &DescrisaoConta() const { return descrisaoConta; }
    const QString &Classificacao() const { return classificacao; }
    int Natureza() const { return natureza; } ///< 1 debit, -1 credit

    double SaldoAntDebito() const { return saldoAntDebito; }
    double SaldoAntCredito() const { return saldoAntCredito; }
    double MovimentoDebito() const { return movimentoDebito; }
    double MovimentoCredito() const { return movimentoCredito; }
    // Signed by the nature; 0 for an account without one.
    double SaldoAnterior() const { return Saldo(saldoAntDebito, saldoAntCredito); }
    double Movimento() const { return Saldo(movimentoDebito, movimentoCredito); }
    double SaldoAtual() const;
    double Saldo(double debito, double credito) const;

    TnPlanoSaldoLista Itens{this};
    TnPlanoSaldoHistoricos Historicos{*this};
    TnItensCodigo *ItensCodigo = nullptr; ///< the tree's index, once the item is in it
    TnPlanoSaldoItem *ContaTitulo = nullptr;
    int EmitirBalanco = 0;

protected:
    /// Nothing when the chart lacks it.
    TnPlanoSaldoItem *CriarFilho(const QString &classificacao, int64_t codigo, int natureza);

private:
    void Somar(const TnRecPlanoSaldoItem &valores, int sinal);

    const int empresa;
    const int64_t codigo;
    const QString classificacao, descrisao, descrisaoConta;
    const int natureza;
    const TnCriarPlanoItemFunction criar;
    const TnAddListaPesquisaPorCodigo registrar;
    double saldoAntDebito = 0, saldoAntCredito = 0, movimentoDebito = 0, movimentoCredito = 0;
};

class TnPlanoSaldoItemSintetico : public TnPlanoSaldoItem {
public:
    using TnPlanoSaldoItem::TnPlanoSaldoItem;
    /// The groups on the way get the record's values; the account that is found doesn't.
    TnPlanoSaldoItem *Encontrar(TnRecPlanoSaldoItem &valores, int nivel, bool criarNaoEncontrar) override;
    int TipoItem() const override { return 1; }
};

class TnPlanoSaldoItemAnalitico : public TnPlanoSaldoItem {
public:
    using TnPlanoSaldoItem::TnPlanoSaldoItem;
    /// One of the account's cost centres, by its code.
    TnPlanoSaldoItem *Encontrar(TnRecPlanoSaldoItem &valores, int nivel, bool criarNaoEncontrar) override;
    int TipoItem() const override { return 2; }
};

class TnPlanoSaldo {
public:
    /// Without "incluirSintetica" the accounts themselves stand at the top.
    TnPlanoSaldo(int empresa, TnCriarPlanoItemFunction criar, TnAddListaPesquisaPorCodigo registrar, bool incluirSintetica);
    TnPlanoSaldo(const TnPlanoSaldo &) = delete;

    void AdicionarValores(TnRecPlanoSaldoItem &valores);
    /// Begins no new top-level item.
    void ReduzirValores(TnRecPlanoSaldoItem &valores);
    TnPlanoSaldoItem *Encontrar(TnRecPlanoSaldoItem &valores, bool criarNaoEncontrar);
    TnPlanoSaldoItem *EncontrarPorCodigo(int64_t codigo) const;
    const TnPlanoSaldoLista &Itens() const { return itens; }

private:
    TnPlanoSaldoItem *Criar(const QString &classificacao, int64_t codigo);

    const int empresa;
    const TnCriarPlanoItemFunction criar;
    const TnAddListaPesquisaPorCodigo registrar;
    const bool incluirSintetica;
    TnPlanoSaldoLista itens;
    TnItensCodigo itensCodigo;
};

using TnListaPlanoSaldo = std::map<int, std::unique_ptr<TnPlanoSaldo>>;

/// Each takes the arguments of the constructor.
struct TnPlanoSaldoRepositorio {
    template <class... Dados> static std::unique_ptr<TnPlanoSaldoItem> ItemAnalitico(Dados &&...dados)
    {
        return std::make_unique<TnPlanoSaldoItemAnalitico>(std::forward<Dados>(dados)...);
    }
    template <class... Dados> static std::unique_ptr<TnPlanoSaldoItem> ItemSintetico(Dados &&...dados)
    {
        return std::make_unique<TnPlanoSaldoItemSintetico>(std::forward<Dados>(dados)...);
    }
    template <class... Dados> static std::unique_ptr<TnPlanoSaldo> NovoPlanoSaldo(Dados &&...dados)
    {
        return std::make_unique<TnPlanoSaldo>(std::forward<Dados>(dados)...);
    }
};

/// The callbacks for a tree over the company's chart and cost centres.
struct TnPlanoSaldoServicos {
    static std::unique_ptr<TnPlanoSaldoItem> CriarPlanoSaldoItem(int empresa, const QString &classificacao, int64_t conta, int natureza);
    /// An analytic account of this kind has cost centres below it, which stay out of the index.
    static std::unique_ptr<TnPlanoSaldoItem> CriarPlanoSaldoItemComCentroCusto(int empresa, const QString &classificacao, int64_t conta,
                                                                               int natureza);
    static std::unique_ptr<TnPlanoSaldoItem> CriarCentroCustoItem(int empresa, const QString &classificacao, int64_t centro, int natureza);
    static void AddListaPesquisaPorCodigo(TnItensCodigo &itensCodigo, TnPlanoSaldoItem &item);

    // They leave the cache on what they found.
    static bool EncontrarContaCtb(int empresa, const QString &classificacao, int64_t conta);
    static bool EncontrarCentroCusto(int empresa, const QString &classificacao, int64_t centro);

    static QString ClassificacaoNoNivel(const QString &classificacao, int nivel);
    static QString ClassificacaoAteNivel(const QStringList &niveis, int nivel);
};

}
