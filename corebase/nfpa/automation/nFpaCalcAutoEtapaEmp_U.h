#pragma once
#include "nClientDataSet.h"
#include "nPassoCalcAutoEnum_U.h"

namespace nFpaCalcAutoEtapaEmp_U {

using nFpaEtapas::TnTipoExecucao;

/// Tracks a run of the automated payroll, company by company and step by step (TnEtapaCalcAuto, TnStatusEtapaCalcAuto).
/// Set the configuration and IniciarControleEtapas; before each step ask PodeIrProximaEtapaCalcAuto, after it give its status;
/// FinalizarControleEtapas writes everything. Outside the automated payroll it does nothing, and every step may run.
class TnFpaCalcAutoEtapaEmp {
public:
    int64_t CodigoConfig = 0;
    TnTipoExecucao TipoExecucao = nFpaEtapas::tTodasEtapas;

    /// A row for each CODIGOEMPRESA and each step of the list ("1;3;6") that the company needs. A run of what is pending goes
    /// on with the rows of the last one.
    void IniciarControleEtapas(TnClientDataSet &empresas, const QString &etapas);
    /// Once the step before it is processed; in a run of what is pending, only unless it is processed itself.
    bool PodeIrProximaEtapaCalcAuto(int64_t codigoEmpresa, int etapa);
    int PegarStatusEtapa(int64_t codigoEmpresa, int etapa);
    /// 0 for none.
    static int PegarSeqPrecedencia(int etapa);

    // A step that may not run keeps its status.
    void AtualizarStatusEtapaConfig(int64_t codigoEmpresa, int etapa, int status, const QString &mensagem);
    void AtualizarStatusEtapaConfigTodasEmp(int etapa, int status, const QString &mensagem);
    /// For the companies that had no warning or error in it.
    void AtualizarStatusEtapaConfigEmpresasSemRestricoes(int etapa, int status);

    /// CODIGOCONFIG, CODIGOEMPRESA, SEQ (the step), ETAPA, STATUS, DATAHORA and MENSAGEM, which is cut at 500 characters.
    TnClientDataSet &BuscarResultados();
    /// Replaces the stored rows and messages of the configuration.
    void FinalizarControleEtapas();

private:
    std::map<int, int> StatusDaEmpresa(int64_t codigoEmpresa);
    void EditarStatusCursor(int status, const QString &mensagem);
    void AtualizarTodas(int etapa, int status, const QString &mensagem, std::initializer_list<int> exceto);

    std::unique_ptr<TnClientDataSet> cursor;
    std::optional<int64_t> carregada;
};

TnFpaCalcAutoEtapaEmp &ControleCalcAutoEtapaEmp();
void ControleCalcAutoEtapaEmpDestroy();

}
