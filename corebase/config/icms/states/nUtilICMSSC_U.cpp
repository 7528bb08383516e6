/*
 * Checks an operation of SC against a table of code ranges, each with the set of regimes that have
 * it. ValidarCodigoOperacaoFis first lets the always allowed codes pass, then sends the DIME
 * ranges to the table, and takes 15000 to 15999 without asking the regime.
 */
#include "nUtilICMSSC_U.h"

namespace nUtilICMSSC_U {

namespace {

/// Regimes of assessment, as a set. 10 and 11 share their list.
constexpr unsigned R1 = 1 << 1, R2 = 1 << 2, R3 = 1 << 3, R7 = 1 << 7, R9 = 1 << 9, R10 = 1 << 10 | 1 << 11;
// A regime outside this set, such as 4 or 8, matches no row.
constexpr unsigned Todos = R1 | R2 | R3 | R7 | R9 | R10;

/// The operations of the DIME statement, with the regimes that have them.
constexpr struct {
    int64_t De, Ate;
    // Bit n stands for regime n, so R2 | R10 sets bits 2, 10 and 11.
    unsigned Regimes;
} OperacoesDIME[] = {
    {567, 579, Todos & ~R9},
    {580, 597, R2 | R10},
    {600, 608, R1 | R9},
    {610, 616, R7},
    {620, 626, R3},
    {630, 659, Todos},
    {660, 666, Todos},
    {670, 688, Todos},
    {690, 695, Todos},
    {700, 719, R2 | R10},
    {720, 725, R2 | R10},
    {730, 733, R2 | R10},
    {740, 757, Todos & ~R3},
    {760, 765, R2 | R10},
    {769, 771, Todos},
    {775, 775, Todos},
    {777, 784, R1 | R2 | R10},
    {785, 789, Todos},
    {800, 805, Todos},
    {850, 861, Todos},
    {870, 884, R1 | R2 | R9 | R10},
    {890, 904, Todos},
    {910, 917, Todos},
    {991, 992, R1},
    {1200, 1202, Todos},
    {1207, 1224, Todos},
    {1225, 1235, Todos},
    {1240, 1259, Todos},
    {1264, 1279, Todos},
    {1284, 1286, Todos},
    {1291, 1305, Todos},
    {1309, 1319, Todos},
    {1324, 1343, Todos},
    {1348, 1363, Todos},
    {57000, 57045, R2},
    {57320, 57320, R2},
};
// 1364 lies between 1200 and 1370 but in no row of the table, so it has to pass before the table
// is asked.
constexpr int64_t SemprePermitidas[] = {990, 993, 1364, 57050};

}

bool TnUtilICMSSC::ValidarCodigoOperacaoFis()
{
    if (std::ranges::count(SemprePermitidas, CodigoOperacaoFis))
        return true;
    if (OperacaoEntre(567, 999) || OperacaoEntre(1200, 1370) || OperacaoEntre(57000, 57045))
        return ValidarOperacaoFisRegimeApuracaoDIME2006();
    return OperacaoEntre(15000, 15999);
}

bool TnUtilICMSSC::ValidarOperacaoFisRegimeApuracaoDIME2006() const
{
    const int64_t regime = RegimeApuracao.Ultimo();
    // The bounds keep the shift valid, and 0, the regime without an option, fails at once. Under
    // regime 11, 580 finds the row 580 to 597 with bit 11 set and passes; the row of 57000 has
    // only bit 2, so it fails.
    return regime > 0 && regime <= 11 && std::ranges::any_of(OperacoesDIME, [&](const auto &faixa) {
               return OperacaoEntre(faixa.De, faixa.Ate) && (faixa.Regimes >> regime & 1);
           });
}

}
