#pragma once
#include "nDMPowerParam.h"
#include "nImpressao.h"

// Reports by name. A report is a registered process with a grid, printed as a plain table. Most are a declaration alone (see
// TnDMReport): "nZovRRLGPD" is TnZovRRLGPD.toml; "realtymenuRRX" and "zIriRRX" are TnMobRRX.toml. Those of the menu are files
// that name such a process (nArquivosRelatorio.h).
//
//     ShowReport("zIriRRVistoria", {{"pCodigoEscrit", escrit}, {"pCodigoImovel", imovel}});
//
// A name or a parameter that isn't declared raises a readable exception. Tests look at TnRelatoriosMostrados.

using TnParamsRelatorio = std::vector<std::pair<QString, Variant>>;

void ShowReport(const QString &nome, const TnParamsRelatorio &parametros = {}, const TnDestinoRelatorio &destino = {});
/// The caller has the rows; the declaration gives the title and names the parameters.
void ShowReport(const QString &nome, TnClientDataSet &cursor, const TnParamsRelatorio &parametros = {},
                const TnDestinoRelatorio &destino = {});

/// The report's process, for those who list or ask for its parameters themselves.
TnDMPtr<TnDMPowerParam> CriarRelatorio(const QString &nome);
/// Runs it with the parameters that it has, and prints its grids.
void ShowReport(TnDMPowerParam &processo, const TnDestinoRelatorio &destino = {});

/// Of one that a module offers (PegarRelatorios). Where nobody declares it, it is the module's own rows.
QString TituloDoRelatorio(const TnDM &modulo, const QString &nome);
/// Title, office or company and parameters, still without rows.
TnRelatorio CabecalhoDoModulo(TnDM &modulo);
/// The rows that a registry, consultation or process has now.
TnRelatorio RelatorioDoModulo(TnDM &modulo);
