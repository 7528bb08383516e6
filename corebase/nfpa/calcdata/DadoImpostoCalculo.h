/*
 * Keeps the tax figures of one apportionment key and gives such records an order, by which they
 * can be sorted and found again. The three codes make up the key; the amounts take no part, so two
 * records with equal codes compare as equal whatever they hold.
 */
#pragma once
#include "nFpaOrdem.h"
#include <cstdint>
#include <tuple>

namespace DadoImpostoCalculo {

/// The bases and amounts of INSS, FGTS and PIS of a contract in a period, for one key of its apportionment.
struct TDadosImpostoCalculo {
    int64_t CodigoCentroCusto = 0, CodigoOutEmp = 0, CodigoProfTipoAula = 0;

    double Remuneracao = 0, Deducao = 0, SalFamilia = 0, AcresSAT = 0;
    double BaseFGTSNorm = 0, BaseFGTS13 = 0, BaseFGTS13Adto = 0, BaseFGTS13Compl = 0;
    double ValorFGTSNorm = 0, ValorFGTS13 = 0, ValorAdicFGTSNorm = 0, ValorAdicFGTS13 = 0;
    double BaseINSSEmp = 0, BaseINSSEmp13 = 0, BaseINSSFunc = 0, BaseINSS13Func = 0, BaseINSSCVA = 0, ValorINSS = 0, ValorINSS13 = 0;
    double SalINSSAdic = 0, SalINSSComis = 0, SalINSSContrib = 0, SalINSSFixo = 0, SalINSSHoraExtra = 0, SalINSS1TercFerias = 0;
    double BasePISNorm = 0, BasePIS13 = 0, ValorPISNorm = 0, ValorPIS13 = 0;
    double IsencaoConvenios = 0, IsencaoFilantropica = 0, ValorRetSest = 0, ValorRetSenat = 0;
};

inline int LocalizarImpostoCalc(const TDadosImpostoCalculo &a, const TDadosImpostoCalculo &b)
{
    // The first code that differs decides: for (1, 9, 0) and (2, 0, 0) the 9 does not count.
    const auto chave = [](const TDadosImpostoCalculo &r) { return std::tuple(r.CodigoCentroCusto, r.CodigoOutEmp, r.CodigoProfTipoAula); };
    return Ordem(chave(a), chave(b));
}

}
