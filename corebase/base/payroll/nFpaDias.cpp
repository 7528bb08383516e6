/*
 * Answers two payroll questions from fixed rules, without reading the database.
 */
#include "nFpaDias.h"
#include "nDateUtil.h"
#include <QStringList>

namespace nFpaSFuncoes_U {

bool EstruturaDeFalta(const QString &estrutura)
{
    // Built once, at the first call. The match is exact, so a parent such as 02.07.01 is no
    // absence.
    static const QStringList faltas{"02.07.01.01", "02.07.01.02", "02.07.01.03", "02.07.01.04", "02.07.01.05", "01.07.01.06", "02.07.02.01",
                                    "02.07.02.02", "02.07.02.03", "02.07.02.04", "02.07.02.05", "01.07.02.06", "01.01.03.03"};
    return faltas.contains(estrutura);
}

int PegarDiasMesParamEmpresa(int opcao, TDateTime mes)
{
    const int dias = DayOf(EndOfTheMonth(mes));
    // For a month of 28 days option 2 gives 28 and option 4 gives 30; for one of 31 days both give
    // 31.
    return opcao == 2 ? dias : opcao == 4 ? std::max(dias, 30) : 30;
}

}
