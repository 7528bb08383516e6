#pragma once
#include "nAoGravarTabela.h"
#include <QString>
#include <unordered_map>

namespace nUtilEmpresa_U {

/// What a company has set in the company manager.
struct TCfgZov {
    bool PossuiCFG = false;         ///< it has a configuration at all
    bool UsaReferenciaProd = false; ///< products are identified by reference, not by code
};

/// The companies that were asked for. Each is read once, and again when a registry has written it. One that has no
/// configuration yet is looked up again, so that it can be used as soon as somebody registers it.
class TnUtilEmpresa {
public:
    static constexpr int Ultima = -1; ///< the company asked for last; nothing is read

    /// Makes it the one asked for last.
    void CarregarEmpresa(int64_t codigoEmpresa) { Empresa(codigoEmpresa, true); }
    QString NomeEmpresa(int64_t codigoEmpresa) { return Empresa(codigoEmpresa).Nome; }
    TCfgZov CfgZov(int64_t codigoEmpresa) { return Empresa(codigoEmpresa, true).Cfg; }
    void Refresh();

private:
    struct TEmpresa {
        QString Nome;
        TCfgZov Cfg;
    };
    const TEmpresa &Empresa(int64_t codigo, bool comCfg = false);

    std::unordered_map<int, TEmpresa> empresas;
    TEmpresa atual;
    TnAoGravarTabela aoGravar{{"EMPRESA", "CFGEMPRESAGEM"}, [this] { Refresh(); }};
};

TnUtilEmpresa &ControleEmpresa();
void ControleEmpresaDestroy();

}
