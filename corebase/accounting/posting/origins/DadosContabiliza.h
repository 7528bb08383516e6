#pragma once
#include <QString>
#include <memory>
#include <set>
#include <vector>

/// The entries of a payroll posting, gathered under keys of the payroll's own. Each has both its accounts from the start.
namespace DadosContabiliza {

enum TnTipoContaCtb { ntContaDebito = 0, ntContaCredito = 1 };
using TnTiposContaCtbGer = std::set<TnTipoContaCtb>;

/// The share of an entry that goes to one cost centre.
struct TContabilizaLctGer {
    TContabilizaLctGer(int natureza, const QString &classificacao, int64_t centro, double valor);

    const int NaturLcto;
    const int64_t CodigoCentroCusto;
    double ValorLcto;
    const TnTipoContaCtb TipoLctoGer; ///< a first value below zero turns the side of the nature
    const QString ClassifCentroCusto;
};

/// What the payroll says of an entry.
struct TDadosLctCtb {
    QString Chave;
    int64_t InscrFed = 0, CodigoEstab = 0, ContaDebito = 0, ContaCredito = 0;
    double ValorLcto = 0;
    int64_t CodigoHist = 0;
    QString ComplHist;
    int64_t CodigoOutEmp = 0; ///< another company in which it is posted
    int64_t CodigoLocalCtb = 0;
    int NivelLctoConta = 0;
    int64_t CodigoLocalCtbProcesso = 0, TabelaContabil = 0;
    QString ClassifOrgan;
    int64_t CodigoEmpresa = 0, CodigoFuncContr = 0, CodigoCentroCusto = 0;
    QString ClassifContaDeb, ClassifContaCred, DescrLocalCtb;
    int64_t CodigoEvento = 0;
};

class TContabilizaLctCtb : public TDadosLctCtb {
public:
    explicit TContabilizaLctCtb(const TDadosLctCtb &dados) : TDadosLctCtb(dados) {}

    double ValorTotalLcto = 0;

    // A value of 0 adds nothing.
    void Add(int natureza, const QString &classificacao, int64_t centro, double valor);
    void AddOrUpdate(int natureza, const QString &classificacao, int64_t centro, double valor);
    /// The position, or -1.
    int FindLctGer(int natureza, const QString &classificacao, int64_t centro) const;
    void AddVlrLcto(int posicao, double valor) { GetLctGer(posicao).ValorLcto += valor; }
    TContabilizaLctGer &GetLctGer(int posicao) const { return *gerenciais.at(size_t(posicao)); }
    int Count() const { return int(gerenciais.size()); }
    int LctGerCount() const { return Count(); }
    void Clear() { gerenciais.clear(); }

    /// The sides that ever had a split.
    const TnTiposContaCtbGer &TiposContaCtbGer() const { return lados; }
    bool TemLctoGer(TnTipoContaCtb lado) const { return lados.contains(lado); }

private:
    std::vector<std::unique_ptr<TContabilizaLctGer>> gerenciais;
    TnTiposContaCtbGer lados;
};

class TContabiliza {
public:
    // Both answer the entry's position, or -1 for one without accounts or without a value, which isn't taken.
    int Add(const TDadosLctCtb &dados);
    /// An entry that has the key already takes only the value.
    int AddOrUpdate(const TDadosLctCtb &dados);
    void AddVlrLcto(int posicao, double valor) { GetLctCtb(posicao).ValorLcto += valor; }
    /// In any letter case; -1 when there is none.
    int FindLctCtb(const QString &chave) const;
    TContabilizaLctCtb &GetLctCtb(int posicao) const { return *lancamentos.at(size_t(posicao)); }
    int Count() const { return int(lancamentos.size()); }
    void Clear() { lancamentos.clear(); }
    /// The caller takes the entry over.
    std::unique_ptr<TContabilizaLctCtb> ExcluirItem(int posicao);

private:
    std::vector<std::unique_ptr<TContabilizaLctCtb>> lancamentos;
};

}
