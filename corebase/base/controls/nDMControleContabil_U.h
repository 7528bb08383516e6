#pragma once
#include "nDMControleEstab_U.h"
#include <set>

namespace nDMControleContabil_U {

/// The posting tables of a module, read when they are first asked for, and the accounts and histories that entries may use.
/// A table's lines say which account, side, history and value each entry of a document gets.
///
/// A module derives its own, with one instance (TnSingleton), and says where its lines are: GerarSQLTabelaCtb and
/// GerarFiltroTabelaCtb. What a registry of this program writes to these tables is seen at the next question.
class TnDMControleContabil : public TnDM, private TnObservadorTabelas {
public:
    TnDMControleContabil();

    /// The lines, in the order "CodigoEmpresa;CodigoTabCtb;Seq", with CodigoEstab (0: all), OrigemContaCtb, NaturLctoCtb,
    /// ContaCtb, CodigoHistCtb, ComplHistCtb, ComplHistCtbInformar, RegraValorLctoCtb and FormaTabCtbFis as the module's
    /// statement brings them. Automatico is "1" where nothing is left to be keyed, LancaGerencial where the account is split.
    /// One table is shown at a time, through a range.
    TnClientDataSet cdsTabelaCtb;

    /// Shows exactly the lines of this table, at the first one, and answers whether it has any.
    virtual bool FiltrarTabelaCtb(int64_t empresa, int64_t tabela, bool carregar = true);
    /// The same after reading it anew.
    virtual bool CarregarTabelaCtb(int64_t empresa, int64_t tabela);
    /// Forgets one table, or each of them.
    virtual void AtualizarTabelaCtb(int64_t empresa, int64_t tabela);
    virtual void LimparTabelaCtb();

    // Questions about a table; one without lines answers no.
    /// It can be posted with.
    virtual bool ChecarTabelaCtbInfo(int64_t empresa, int64_t tabela) { return FiltrarTabelaCtb(empresa, tabela); }
    /// Every line has a rule for its value.
    virtual bool ChecarTabelaCtbRegra(int64_t empresa, int64_t tabela);
    /// Every account that it names takes entries.
    virtual bool ChecarTabelaCtbAnalitica(int64_t empresa, int64_t tabela);
    /// Every line posts the document's whole value, "vlrContabil".
    virtual bool ChecarTabelaCtbVlrContabil(int64_t empresa, int64_t tabela);
    /// Some line is for one establishment only.
    bool ChecarTabelaCtbEstabDist(int64_t empresa, int64_t tabela);
    virtual int64_t FormaTabelaCtb(int64_t empresa, int64_t tabela);

    /// The company has the account, and it is no title. Checar… remembers a yes, Carregar… asks the database.
    virtual bool ChecarContaCtb(int64_t empresa, int64_t conta);
    virtual bool CarregarContaCtb(int64_t empresa, int64_t conta);
    virtual void LimparContaCtb() { contas.clear(); }
    virtual bool ChecarHistoricoCtb(int64_t historico);
    virtual bool CarregarHistoricoCtb(int64_t historico);
    virtual void LimparHistoricoCtb() { historicos.clear(); }

    void Refresh() override;

    /// The module's own options; nothing where its entries are never split by cost centre.
    virtual nDMControleEstab_U::TnDMControleEstab *GetControleEstabProp() { return nullptr; }
    /// The select of the lines, without a condition; empty for a module that has no tables of this kind.
    virtual QString GerarSQLTabelaCtb() const { return {}; }
    /// The condition that leaves one table: for that select, or else for the fields of cdsTabelaCtb.
    virtual QString GerarFiltroTabelaCtb(int64_t empresa, int64_t tabela, bool paraSQL) const;

protected:
    /// The table has lines, and each of them passes.
    bool TodasAsLinhas(int64_t empresa, int64_t tabela, const std::function<bool(const TnClientDataSet &linha)> &teste);

private:
    using TnChave = std::pair<int64_t, int64_t>;
    void TabelaGravada(const QString &tabela) override;
    bool Mostrar(int64_t empresa, int64_t tabela);
    void Retirar(int64_t empresa, int64_t tabela);
    void IncluirLinha(int64_t empresa, int64_t tabela, const TnClientDataSet &linha);
    bool LancaGerencial(int64_t empresa, int64_t estab, int64_t conta);

    std::set<TnChave> tabelas, contas;
    std::set<int64_t> historicos;
    bool desatualizado = false;
};

}
