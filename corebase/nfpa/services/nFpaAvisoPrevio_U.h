#pragma once
#include "nClientDataSet.h"

namespace nFpaAvisoPrevio_U {

/// The notice that the agreement of an employee's union asks for, by months of work and age. Keep one for many employees.
class TnFpaAvisoPrevio {
public:
    /// A list with the positions below; three zeros where no rule applies.
    Variant PegarDiasAvisoPrevio(int64_t codigoEmpresa, int64_t codigoFuncContr, TDateTime dataResc);
    static constexpr size_t GetixVetorNumDias() { return 0; }
    static constexpr size_t GetixVetorFerias() { return 1; }
    static constexpr size_t GetixVetor13salario() { return 2; }

    /// Of the employee who was asked for last: the months that leaves have left 15 days of.
    double EncontraNumMeses();

private:
    struct TnMes {
        TDateTime InicioMes, FinalMes;
        double DiasTrab;
    };
    std::vector<TnMes> CriaClientMes() const;
    static void HeMesTrabalhado(TnMes &mes, TDateTime afastamento, TDateTime termino);

    int64_t empresa = 0, contrato = 0;
    TDateTime admissao, rescisao;
    std::unique_ptr<TnClientDataSet> funcionario, regra, afastamentos;
};

}
