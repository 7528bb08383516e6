/*
 * Holds the employer's charges under a key of six codes and compares two records by it.
 */
#pragma once
#include "nFpaOrdem.h"
#include <cstdint>
#include <tuple>

namespace DadosImpostoCalculoResumido_U {

/// The employer's charges for one key.
struct TDadosImpostoCalculoResumido {
    int64_t CodigoEmpresa = 0, CodigoPerCalculo = 0, CodigoFuncContr = 0, CodigoCentroCusto = 0, CodigoProfTipoAula = 0, CodigoOutEmp = 0;
    double AcresSAT = 0, INSSParteSAT = 0, AcresFAP = 0, INSSParteTerc = 0, INSSDirAuton = 0, INSSParteEmp = 0;
};

// The company weighs most and CodigoOutEmp least. The amounts take no part, so two records with
// the same key compare as equal.
inline int LocalizarImpostoCalculoResumido(const TDadosImpostoCalculoResumido &a, const TDadosImpostoCalculoResumido &b)
{
    const auto chave = [](const TDadosImpostoCalculoResumido &r) {
        return std::tuple(r.CodigoEmpresa, r.CodigoPerCalculo, r.CodigoFuncContr, r.CodigoCentroCusto, r.CodigoProfTipoAula,
                          r.CodigoOutEmp);
    };
    return Ordem(chave(a), chave(b));
}

}
