#pragma once
#include "nVariant.h"
#include <map>
#include <memory>
#include <set>

class TnClientDataSet;
class TnDMConexao;
class TField;

/// The companies and establishments that a user's access filter (USUARIO.FILTROEMPRESA, "CodigoEmpresa = 10") lets through. All
/// that lists companies or takes their codes asks here. The filter is applied to rows in memory: what was typed there never
/// reaches a statement.
class TnAcessoEmpresas {
public:
    /// Those of the user who works here, as they are now.
    TnAcessoEmpresas();
    /// Those of a filter. Raises when it can't be read.
    explicit TnAcessoEmpresas(const QString &filtro);

    /// The rows that a filter is applied to: all establishments. The first column is the company.
    static std::unique_ptr<TnClientDataSet> Lugares();

    /// There is no filter: everything is open, and nothing else here was looked up.
    bool Livre() const { return livre; }
    /// It exists and is kept from the user; with an establishment, that one.
    bool Negada(int64_t empresa) const;
    bool Negada(int64_t empresa, int64_t estab) const;
    /// None passes, though there are some.
    bool Nenhuma() const { return liberadas.empty() && !todas.empty(); }

    /// Raises unless every company is open: for what reaches the data of all of them at once.
    void ExigirTodas() const;

    /// The condition on the rows of a statement; empty where everything is open. Rows of no company pass.
    QString Condicao(const QString &colunaEmpresa, const QString &colunaEstab = {}) const;
    /// The same for a dataset with this statement, by all companies that its rows name, whatever their columns are called.
    QString Condicao(const TnClientDataSet &dados, const QString &comando) const;
    /// The same for a table of the audit log, by its name in the statement. What is about several companies is open only when each
    /// of them is. The log is that of the program, unless another database is given.
    QString CondicaoDoLog(const QString &tabela, const QString &apelido, TnDMConexao *banco = nullptr) const;

    /// Checks every company that a row or the parameters of a process name, one by one or in a list ("7;8", "1..9"), and its
    /// establishments. Raises EnField for the first that is kept from the user. Where nothing is said, which means all of them,
    /// `completar` writes those that are open.
    void Exigir(TnClientDataSet &dados, bool completar) const;

private:
    using TnLugares = std::map<int64_t, std::set<int64_t>>; ///< establishments by company

    void Ler(const QString &filtro);
    void Exigir(TField &campo, const TnLugares &negados, const VariantList &abertos, bool completar) const;
    bool Inteira(int64_t empresa) const;

    bool livre = true;
    TnLugares todas, liberadas;
};
