#pragma once
#include <cstdint>
#include <unordered_map>

namespace nUtilCFGImpNFEDespesasCST_U {

/// How the expenses of an NF-e item are booked, by its CST; 4 for one without a row.
class TnCFGImpNFEDespesasCST {
public:
    void CarregarDados(int64_t empresa, int64_t seq);

    int64_t GetImportarFrete(int64_t cst) const { return Despesas(cst).Frete; }
    int64_t GetImportarSeguro(int64_t cst) const { return Despesas(cst).Seguro; }
    int64_t GetImportarDesconto(int64_t cst) const { return Despesas(cst).Desconto; }
    int64_t GetImportarOutrasDesp(int64_t cst) const { return Despesas(cst).Outras; }

private:
    struct TnDespesas {
        int64_t Frete = 4, Seguro = 4, Desconto = 4, Outras = 4;
    };
    TnDespesas Despesas(int64_t cst) const;
    std::unordered_map<int64_t, TnDespesas> porCST;
};

}
