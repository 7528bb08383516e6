#pragma once
#include <QStringList>
#include <map>
#include <optional>
#include <vector>

namespace nGeradorFiltroRegraCtb_U {

/// The classification of each synthetic account.
using TnContasSinteticas = std::map<int64_t, QString>;

/// Turns formulas that name accounts, "saldo(1101)", into a condition on the chart: an analytic account by its number, a
/// synthetic one with everything below it.
class TGeradorFiltroRegraCtb {
public:
    virtual ~TGeradorFiltroRegraCtb() = default;
    /// The accounts of earlier calls take part again. Empty while no account was named.
    QString GerarFiltro(const QStringList &linhas, const QString &alias);
    virtual bool EhContaSintetica(int64_t conta) { return Sinteticas().contains(conta); }

protected:
    virtual const TnContasSinteticas &Sinteticas() = 0;

private:
    std::vector<int64_t> codigos;
};

class TGeradorFiltroRegraCtbBanco : public TGeradorFiltroRegraCtb {
public:
    explicit TGeradorFiltroRegraCtbBanco(int empresa) : empresa(empresa) {}

private:
    const TnContasSinteticas &Sinteticas() override;
    const int empresa;
    std::optional<TnContasSinteticas> sinteticas;
};

class TGeradorFiltroRegraCtbListaExterna : public TGeradorFiltroRegraCtb {
public:
    /// The list must outlive the generator.
    explicit TGeradorFiltroRegraCtbListaExterna(const TnContasSinteticas &sinteticas) : sinteticas(sinteticas) {}

private:
    const TnContasSinteticas &Sinteticas() override { return sinteticas; }
    const TnContasSinteticas &sinteticas;
};

}
