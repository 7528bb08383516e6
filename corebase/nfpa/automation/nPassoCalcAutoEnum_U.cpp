/*
 * Gives the two enums of the automated payroll their texts by position: CALCULO, second in its
 * list, belongs to tPassoCalculoFolha = 1 and Holerites to ecaHolerite = 14, so a new enumerator
 * needs its text at the same place here.
 */
#include "nPassoCalcAutoEnum_U.h"

using namespace nPassoCalcAutoEnum_U;

template <> auto TnEnumTipo<TnPassoCalcAuto>::Itens() -> const std::vector<TnItem> &
{
    static const auto itens = TnPassoCalcAutoEnum::Numerar(
        {"NENHUM", "CALCULO", "GPS", "GUIASFED", "SINDICAL", "SEFIP", "GERCONTABEIS", "HOLERITE", "EXPORTSAL"});
    return itens;
}

template <> auto TnEnumTipo<TnEtapaCalcAuto>::Itens() -> const std::vector<TnItem> &
{
    static const auto itens = nFpaEtapas::TnEnumEtapas<TnEtapaCalcAuto>::Numerar(
        {"Nenhuma", "Validações", "Período de Cálculo", "Cálculo da Folha", "Cálculo da GPS", "Cálculo do IRRF", "Cálculo do PIS",
         "Cálculo Sindical", "Arquivo SEFIP", "Provisões", "Guia da GPS", "Relatório da GPS", "Guia do IRRF", "Guia do PIS", "Holerites",
         "Guia Sindical", "Relatório SEFIP", "Exportação de Salários", "Contabilização"});
    return itens;
}
