#pragma once
#include <array>
#include <cstdint>

// Fixed lists of fiscal codes.
namespace nFisSConsts {

/// The letters of instalments. There is no W, Y or Z.
inline constexpr std::array PARCELA = {"A", "B", "C", "D", "E", "F", "G", "H", "I", "J", "K", "L",
                                       "M", "N", "O", "P", "Q", "R", "S", "T", "U", "V", "X"};

/// The kinds of federal taxes. The first four are assessed for the whole company, under establishment 1.
inline constexpr auto LstImpFederais = std::to_array<int64_t>({30, 31, 39, 40, 32, 33, 34, 35, 37, 45, 71, 76});

// The groups of the SPED tables that classify debits and credits of PIS and COFINS.
inline constexpr std::array LstTabSPEDGrupoDebito = {"4.3.05", "4.3.10", "4.3.11", "4.3.12", "4.3.13",
                                                     "4.3.14", "4.3.15", "4.3.16", "4.3.17"};
inline constexpr std::array LstTabSPEDGrupoCredito = {"4.3.06", "4.3.07", "4.3.09"};

/// The tax situations (CST) of PIS.
inline constexpr std::array LstCSTValPIS = {"01", "02", "03", "04", "05", "06", "07", "08", "09", "99", "49",
                                            "50", "51", "52", "53", "54", "55", "56", "60", "61", "62", "63",
                                            "64", "65", "66", "67", "70", "71", "72", "73", "74", "75", "98"};

struct TnAjusteEFDReinf {
    int Codigo;
    const char *Descricao;
};
inline constexpr auto LstAjusteEFDReinf = std::to_array<TnAjusteEFDReinf>({
    {1, "Ajuste da CPRB: Adoção do Regime de Caixa"},
    {2, "Ajuste da CPRB: Diferimento de Valores a recolher no período"},
    {3, "Adição de valores Diferidos em Período(s) Anteriores(es)"},
    {4, "Exportações diretas"},
    {5, "Transporte internacional de cargas"},
    {6, "Vendas canceladas e os descontos incondicionais concedidos"},
    {7, "IPI, se incluído na receita bruta"},
    {8, "ICMS, quando cobrado pelo vendedor dos bens ou prestador dos serviços na condição de substituto tributário"},
    {9,
     "Receita bruta reconhecida pela construção, recuperação, reforma, ampliação ou melhoramento da infraestrutura, cuja contrapartida "
     "seja ativo intangível representativo de direito de exploração, no caso de contratos de concessão de serviços públicos"},
    {10, "O valor do aporte de recursos realizado nos termos do art 6 §3 inciso III da Lei 11.079/2004"},
    {11, "Demais ajustes oriundos da Legislação Tributária, estorno ou outras situações"},
});

/// The operations of the Simples Nacional statement that are totals of others.
inline constexpr auto SF_LstOpTotalizadorasDemonstrativo =
    std::to_array<int64_t>({2781, 2787, 2783, 2782, 2790, 2789, 2792, 2791, 2780, 2793, 2785, 2784, 2687, 2786, 2788});

/// The operations of Paraná that regime of assessment 1 can't use.
inline constexpr auto ICMSPR2006_Q10_Lst =
    std::to_array<int64_t>({1690, 1691, 1692, 1693, 1694, 1695, 1696, 1697, 1698, 1699, 1709, 1711, 1717, 1718, 1719, 1720, 1721});

/// The operations of Espírito Santo's incentives COMPETE and INVEST.
inline constexpr auto Lst_ICMSES_COMPETE_INVEST = std::to_array<int64_t>({47125, 47130, 47135});

/// NCM codes under the payroll tax on revenue that stand for themselves, never for a range.
inline constexpr std::array LstCodNCMExcCPRB = {"1901Ex01", "1905Ex01"};

}
