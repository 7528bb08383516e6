#pragma once
#include "nFpaEtapas.h"

namespace nPassoCalcAutoEnum_U {

/// What a configuration of the automated payroll can select. PASSOSEXECUCAO lists their names.
enum TnPassoCalcAuto {
    tPassoNenhum = 0,
    tPassoCalculoFolha,
    tPassoCalculoGPS,
    tPassoGuiasFederais,
    tPassoGuiasSindical,
    tPassoArquivoSefip,
    tPassoGerContabeis,
    tPassoImprimirHolerite,
    tPassoGeracaoExportSal,
};
using TnPassoCalcAutoEnum = nFpaEtapas::TnEnumEtapas<TnPassoCalcAuto>;

/// The finer steps by which its run is tracked; they have numbers of their own.
enum TnEtapaCalcAuto {
    ecaNenhuma = 0,
    ecaValidacoes = 1,
    ecaPeriodo = 2,
    ecaCalculo = 3,
    ecaGPS = 4,
    ecaIRRF = 5,
    ecaPIS = 6,
    ecaSindical = 7,
    ecaSefip = 8,
    ecaProvisoes = 9,
    ecaGuiaGPS = 10,
    ecaRelatorioGPS = 11,
    ecaGuiaIRRF = 12,
    ecaGuiaPIS = 13,
    ecaHolerite = 14,
    ecaGuiaSindical = 15,
    ecaRelatorioSefip = 16,
    ecaExportacaoSalarios = 17,
    ecaContabilizacao = 18,
};
enum TnStatusEtapaCalcAuto { secNaFila = 0, secProcessando = 1, secAdvertencia = 2, secErro = 3, secSucesso = 4, secSemRegistro = 5 };

}

template <> auto TnEnumTipo<nPassoCalcAutoEnum_U::TnPassoCalcAuto>::Itens() -> const std::vector<TnItem> &;
template <> auto TnEnumTipo<nPassoCalcAutoEnum_U::TnEtapaCalcAuto>::Itens() -> const std::vector<TnItem> &;
