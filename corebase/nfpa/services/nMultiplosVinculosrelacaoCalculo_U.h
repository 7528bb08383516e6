#pragma once
#include "nClientDataSet.h"

namespace nMultiplosVinculosrelacaoCalculo_U {

/// The employments that count towards one INSS ceiling for the workers of a period: their contracts in any company that has a
/// period of the same type and month, and what they declared of employers elsewhere (contract -1, under the other company's code).
class TnMultiplosVinculosRelacaoCalculo {
public:
    int64_t CodigoEmpresa = 0, CodigoFuncContr = 0; ///< the contract in question
    /// CODIGOEMPRESA, CODIGOFUNCCONTR, INSCRFEDERAL (the worker's), NOME, VALORSAL, ORDEMCALCULO, CATEGESOCIAL, INDMV, INSCEMPRESA.
    std::unique_ptr<TnClientDataSet> CdsMultVinculo;

    void CarregaMultiplosVinculos(int64_t empresa, int64_t periodo);
    static QString SQLCarregaMultiplosVinculos(int64_t empresa, int64_t periodo);

    /// Leaves the rows of the contract's worker; false, and all rows, when it has none.
    bool SetRangeMultVinculo();
    /// Moves to the contract among all rows.
    bool LocateMultiploVinculoFuncionarioAtual();
    // About the current row.
    bool VinculoEmpresaAtual() const;
    QString PegarIndicadorDescINSS() const;
};

}
