#include "nUtilEmpresa_U.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nUtilEmpresa_U {

TnUtilEmpresa &ControleEmpresa() { return TnSingleton<TnUtilEmpresa>::GetInstance(); }
void ControleEmpresaDestroy() { TnSingleton<TnUtilEmpresa>::ReleaseInstance(); }

const TnUtilEmpresa::TEmpresa &TnUtilEmpresa::Empresa(int64_t codigo, bool comCfg)
{
    if (codigo == Ultima)
        return atual;
    const auto conhecida = empresas.find(codigo);
    if (conhecida != empresas.end() && (conhecida->second.Cfg.PossuiCFG || !comCfg))
        return atual = conhecida->second;

    atual = {};
    const Variant linha = PegarValorCampo("EMPRESA E left join CFGEMPRESAGEM C on C.CODIGOEMPRESA = E.CODIGOEMPRESA",
                                          "E.NOMEEMPRESA, C.CODIGOEMPRESA, C.USAREFERENCIAPROD", "E.CODIGOEMPRESA = :EMPRESA", {codigo});
    if (!linha[0].IsNull())
        return atual = empresas[codigo] = {linha[0].AsString(), {!linha[1].IsNull(), linha[2].AsBoolean()}};
    if (EhUsoInterno())
        throw Exception(QString("TnUtilEmpresa.CarregarEmpresaLocal - Tentando carregar empresa inexistente: %1").arg(codigo));
    return atual;
}

void TnUtilEmpresa::Refresh()
{
    empresas.clear();
    atual = {};
}

}
