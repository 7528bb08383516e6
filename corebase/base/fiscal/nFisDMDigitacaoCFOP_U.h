#pragma once
#include "nAoGravarTabela.h"
#include "nDM.h"
#include <array>
#include <set>

namespace nFisDMDigitacaoCFOP_U {

/// What an establishment has set for its CFOPs, by column name: those of CFOP, those of CFGCFOP with "Cfg" in front
/// ("CfgAliqICMS"), and "ApuraCompl", which says whether the CFOP has complementary operations.
///
/// Each CFOP is read once, until Refresh() or until a registry writes one; in the cloud, at every question. One that doesn't exist has no
/// values, and is looked for again.
class TnFisDMDigitacaoCFOP : public TnDM {
public:
    Variant AsVariant(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna);
    /// Whatever is stored, but for "0".
    bool AsBoolean(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna);
    double AsFloat(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna)
    {
        return VarToFloatDef(AsVariant(empresa, estab, cfop, coluna));
    }
    int64_t AsInteger(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna)
    {
        return VarToIntDef(AsVariant(empresa, estab, cfop, coluna));
    }
    QString AsString(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna)
    {
        return AsVariant(empresa, estab, cfop, coluna).AsString();
    }
    /// Whether it has just read the CFOP.
    bool CarregarCFOP(int64_t empresa, int64_t estab, int64_t cfop, bool forcar = false);
    /// Whether the CFOP has this complementary operation. It reads nothing: ask for one of the CFOP's columns first.
    bool ValidarComplementar(int64_t empresa, int64_t estab, int64_t cfop, int64_t operacao) const;

    // The accounting table of a tax, by its column ("CODIGOTABCTBFISICMS"); 0 without the CFOP. Carregar always reads.
    int64_t ProcurarTabCtbCFOP(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna);
    int64_t CarregarTabCtbCFOP(int64_t empresa, int64_t estab, int64_t cfop, const QString &coluna);
    void LimparTabCtbCFOP(int64_t empresa, int64_t estab, int64_t cfop) { tabelas.erase({empresa, estab, cfop}); }

    // That of a complementary operation. Operation 0 means the first one, and all of them for Limpar.
    int64_t ProcurarTabCtbCFOPCompl(int64_t empresa, int64_t estab, int64_t cfop, int64_t operacao);
    int64_t CarregarTabCtbCFOPCompl(int64_t empresa, int64_t estab, int64_t cfop, int64_t operacao);
    void LimparTabCtbCFOPCompl(int64_t empresa, int64_t estab, int64_t cfop, int64_t operacao);

    void Refresh() override;

private:
    using TnChave = std::array<int64_t, 3>;
    struct TnCFOP {
        std::unique_ptr<TnClientDataSet> Linha;
        std::set<int64_t> Complementares;
    };
    std::map<TnChave, TnCFOP> cfops;
    std::map<TnChave, std::unique_ptr<TnClientDataSet>> tabelas;
    std::map<TnChave, std::map<int64_t, int64_t>> tabelasCompl; ///< by operation
    TnAoGravarTabela aoGravar{{"CFOP", "CFGCFOP"}, [this] { Refresh(); }};
};

/// The module that everybody shares; AtualizarDM("TnFisDMDigitacaoCFOP") reaches it.
TnFisDMDigitacaoCFOP &ControleCFOP();
/// Enters its class, with an action outside the menus, unless it is there. Engines need no plug-in for it: ControleCFOP does so.
void RegistrarControleCFOP();

}
