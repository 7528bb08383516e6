#pragma once
#include <cstdint>
#include <vector>

// Lists of codes that the statements of ICMS-ST share.
namespace nFisSConstsICMSST_U {

/// Returns of sales.
inline const std::vector<int64_t> Lst_CFOP_GNRE_MOTIV_ENTRADA = {
    1201, 1202, 1203, 1204, 1205, 1206, 1207, 1208, 1209, 1212, 1213, 1214, 1410, 1411, 1660, 1661, 1662, 2201, 2202, 2203, 2204,
    2205, 2206, 2207, 2208, 2209, 2212, 2213, 2214, 2410, 2411, 2660, 2661, 2662, 3201, 3202, 3205, 3206, 3207, 3211, 3212};
/// Returns of purchases.
inline const std::vector<int64_t> Lst_CFOP_GNRE_MOTIV_SAIDA = {
    5201, 5202, 5205, 5206, 5207, 5208, 5209, 5210, 5213, 5214, 5215, 5410, 5411, 5660, 5661, 5662, 6201, 6202, 6205, 6206, 6207,
    6208, 6209, 6210, 6213, 6214, 6215, 6410, 6411, 6660, 6661, 6662, 7200, 7201, 7202, 7205, 7206, 7207, 7210, 7211, 7212};
inline const std::vector<int64_t> &LstCFOPEnqLegalSTSPEntradasDevolucao = Lst_CFOP_GNRE_MOTIV_ENTRADA;
inline const std::vector<int64_t> &LstCFOPEnqLegalSTSPSaidasDevolucao = Lst_CFOP_GNRE_MOTIV_SAIDA;

/// The operations that the DOT of Espírito Santo breaks down by municipality.
inline const std::vector<int64_t> Lst_ICMSES_DOT_Detalhe = {47640, 47665, 47660, 47605, 47650, 47655, 47610, 47645};

enum TnTipoOperacaoManutencao { tmanConsulta, tmanConfigurar };

}
