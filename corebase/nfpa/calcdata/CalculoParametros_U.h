#pragma once
#include "nParams.h"
#include <memory>

namespace CalculoParametros_U {

/// The parameters of each statement with which a payroll calculation reads and writes, made once. No two share a list.
/// OrigemDado begins as 1 and DescontoIR as 0, all others without a value.
class TCalculoParametros {
public:
    TCalculoParametros();

    std::unique_ptr<TParams> prmPerCalc, prmBase, prmVale, prmBaseOutroContr, prmFuncHorProfIniFin, prmRescisao, prmProvisao, prmCalc,
        prmFGTSFuncCompetIns, prmFGTSFuncCompetUpd, prmGRCSIns, prmCagedRemunIns, prmData, prmAcrescimoSAT, prmReciboFerias,
        prmCalculoEventoPgto, prmCalculoEvento, prmCalculoEventoMedia, prmCalculoEventoFalta, prmNormativoDet, prmRateio, prmRescisaoEvento,
        prmRescisaoRateio, prmFeriasEvento, prmFeriasEvDcto, prmFeriasMovim, prmRescisaoUpd, prmAdtoFeriasUpd, prmFeriasColetDel,
        prmPeriodoAquis, prmIRRFFolha, prmIRRFFolhaIns, prmDebitoFolhaIns, prmImpostoCalculo, prmCalculoPensao, prmCalculoPensaoIns,
        prmCalculoFuncPlanoSaude, prmIntervaloData, prmCalculoEventoIns, prmEventoTipoAulaIns, prmFuncPerCalculo, prmFuncPerCalculoPgto,
        prmValeParcelaIns, prmValeIns, prmFGTS, prmSindicatoAssiduidade, prmCfgEmpresaParte, prmCalculoEventoDifIns, prmPerCalcRescCompl,
        prmComplementarDissidioColetivo, prmCompetSindSelecao, prmCompetEmpresaSelecao, prmCompetFuncSelecao, prmIntermitenteEvento,
        prmReciboIntermitente, prmDiaTrabIntermitente, prmIntermitenteRateio, prmMemoriaCalculoIns, prmHistCalculoMensal;
    std::unique_ptr<TParams> prmAcrescimoFAP; ///< none until the calculation puts one here
};

}
