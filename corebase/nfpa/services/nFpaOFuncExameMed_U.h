#pragma once
#include "nVariant.h"

namespace nFpaOFuncExameMed_U {

/// Keeps a contract's schedule of medical exams. Describe the exam in the members, then call.
class TnFpaOFuncExameMed {
public:
    int64_t CodigoEmpresa = 0, CodigoFuncContr = 0, CodigoExameMed = 0, CodigoOutEmp = 0;
    int TipoExameMed = 0, MesesRenov = 0;
    TDateTime DataExame, DataRealizado;
    bool Atualizando = false; ///< an admission exam is then followed by a periodic one

    /// Schedules the next exam, whose date DataExame has afterwards. Later ones go, unless one of them was done.
    void GerarNovoHistorico();
    /// Deletes the exam of TipoExameMed on DataExame; one that was done only if the person agrees. False when one stays.
    bool RemoverExameMedicoPorDataETipo();

    // About the rows of this contract and exam, seen from DataExame.
    void LimparHistoricosSuperior() const;
    void RemoverExameMedicoSuperior() const { Remover(">="); }
    void RemoverExameMedicoNaData() const { Remover("="); }
    /// A later one was done.
    bool VerificaHistoricoPosterior() const;
    bool VerificarHistoricoMesmaData() const;

    /// Takes code and interval of the first exam of the type, if there is one.
    void CarregarDoExameMedicoPeloTipo();
    /// The interval for those below 18 or above 45.
    int ObterQtdeMesesRenovacaoExcecao() const;
    /// When the exam was done, or else is due.
    int GetIdadeColaborador() const;
    QString PegarDescrTipoExameMed() const;

private:
    VariantList Chave() const { return {CodigoEmpresa, CodigoFuncContr, CodigoExameMed, DataExame}; }
    void Remover(const QString &comparacao) const;
    bool PodeLimpar() const;
};

/// Professional drivers need a toxicological exam.
class TnFpaOFuncExameMedToxicologico {
public:
    int64_t Cargo = 0, CodigoEmpresa = 0, CodigoFuncContr = 0;

    /// Offers to enter one for a driver who has none.
    void ProcessarCadastroExameMedToxicologico() const;
};

}
