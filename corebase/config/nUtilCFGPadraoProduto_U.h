#pragma once
#include "nUtilCache_U.h"

namespace nUtilCFGPadraoProduto_U {

/// What the new products of a company take over from the configuration of their NCM code. A code without one of its own
/// takes that of the level above: "0101.21.00", "0101.21", "0101".
class TnUtilCFGPadraoProduto {
public:
    int64_t CodigoEmpresa = 0;

    /// Whether there is a configuration, whatever its extension; ValorCampo gives its columns until the next search.
    bool PossuiCFGCodigoNCM(const QString &codigoNCM);
    /// The same for an extension; at each level, the row without one stands in for it.
    bool PossuiCFGCodigoNCM(const QString &codigoNCM, const QString &extensao);
    bool PossuiCFGCodigoNCMSemExtensao(const QString &codigoNCM) { return PossuiCFGCodigoNCM(codigoNCM, {}); }
    Variant ValorCampo(const QString &campo) const { return achou ? configuracoes[campo].AsVariant() : Variant(); }

    // For the registry, after it wrote a row of the code. Inserir answers whether the code is new here, the others whether
    // it was here.
    bool InserirRegisro(const QString &codigoNCM);
    bool AtualizarRegistro(const QString &codigoNCM);
    bool ExcluirRegistro(const QString &codigoNCM) { return AtualizarRegistro(codigoNCM); }
    void Refresh();

private:
    bool Encontrar(const QString &campos, const VariantList &valores);

    nUtilCache_U::TnDadosChave<int64_t> configuracoes{
        "select * from CFGPADRAOPRODUTO where CODIGOEMPRESA = :EMPRESA order by CODIGONCM, SEQ"};
    bool achou = false;
};

TnUtilCFGPadraoProduto &ControleCFGPadraoProduto();

}
