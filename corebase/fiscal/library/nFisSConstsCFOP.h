/*
 * Groups whole CFOP numbers into constant arrays that are searched by value, so a longer code such
 * as 5927001 must be cut to 5927 before it is looked up.
 */
#pragma once
#include <array>
#include <cstdint>

// Kinds of CFOPs, by their four digits.
namespace nFisSConsts {

inline constexpr auto LstCFOPExportacao = std::to_array<int64_t>({7101, 7102, 7105, 7106, 7127, 7358, 7949});
inline constexpr auto LstCFOPZonaFranca = std::to_array<int64_t>({5109, 5110, 6109, 6110});

// Neither this list nor LstCFOPDevolucao, which ends with 1205, is in ascending order, so a binary
// search could miss codes. 5927 and 6927 are in this one alone; its other codes are in
// LstCFOPDevolucao too.
inline constexpr auto LstCFOPDevolucaoComprasVendas =
    std::to_array<int64_t>({1202, 1411, 2202, 2411, 1201, 2201, 1410, 2410, 1203, 2203, 1204, 2204, 1206, 2206,
                            5201, 5202, 5411, 5410, 6201, 6202, 6411, 6410, 1661, 1662, 2661, 2662, 5927, 6927});

inline constexpr auto LstCFOPDevolucao = std::to_array<int64_t>(
    {1201, 1202, 1203, 1204, 1206, 1208, 1209, 1410, 1411, 1414, 1415, 1503, 1504, 1660, 1661, 1662, 1949, 2201, 2202, 2203, 2204, 2206,
     2208, 2209, 2410, 2411, 2414, 2415, 2503, 2504, 2660, 2661, 2662, 2949, 3200, 3201, 3202, 3211, 3503, 3553, 5201, 5202, 5208, 5209,
     5210, 5410, 5411, 5412, 5413, 5503, 5553, 5555, 5556, 5660, 5661, 5662, 5918, 5919, 5921, 6201, 6202, 6208, 6209, 6210, 6410, 6411,
     6412, 6413, 6503, 6553, 6555, 6556, 6660, 6661, 6662, 6918, 6919, 6921, 7201, 7202, 7210, 7211, 7553, 7556, 7930, 1205});

/// Fixed assets bought from another state, and the operations that hold the difference of rates on them.
inline constexpr auto LstCFOPDifAliqAtivoImob = std::to_array<int64_t>({2406, 2551});
inline constexpr auto LstOperacaoCFOPAtivoImobilizado =
    std::to_array<int64_t>({30065, 47100, 38005, 39063, 26315, 23345, 29749, 22800, 35485, 1683, 31600, 572, 17130, 27115, 61595, 4805});

}
