#pragma once
#include "nAoGravarTabela.h"
#include "nCtbConciliacaoBancariaInterfaces_U.h"

namespace nCtbDPConciliacaoBancaria_U {

namespace I = nCtbConciliacaoBancariaInterfaces_U;

/// One bank account in a period: its statement beside its entries. A run loads both; rows are then ticked by posting their
/// SELECIONADO, and the three actions work on the ticks.
class TnCtbDPConciliacaoBancaria : public TnDMPowerParam {
public:
    TnClientDataSet CdsExtratoBancario, CdsLctosContabeis;
    I::IFPConciliacaoBancaria *Janela = nullptr; ///< the window enters itself for as long as it exists
    I::TnWidgetContainer Saldos;

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;
    void ValidarDados(const I::TConciliacaoBancariaParams &params);
    /// That of the rows, whatever was typed since.
    QString Periodo() const { return Variant(params.DataInicial).AsString() + " a " + Variant(params.DataFinal).AsString(); }
    /// Shows what an entry's own window has changed since. Ticks and places stay.
    void Reler();

    void actConciliarExecute();
    void actDesconciliarExecute();
    /// For the ticked line or, without one, for all open lines that were not booked yet.
    void actGerarLctoContabilExecute();
    QString ActAbrirLctoContabilGetFiltro() const;
    void ActAbrirLctoContabil() const;

private:
    class TnSuspensao;
    void CriarGrids();
    void Carregar();
    void AntesDeGravar(TnClientDataSet &grid);
    void CdsExtratoBancarioAfterPost();
    void CdsLctosContabeisAfterPost();

    TnClientDataSet clone;                ///< of the entries
    I::TConciliacaoBancariaParams params; ///< of the rows in the grids, whatever was typed since
    std::shared_ptr<I::IConciliacaoBancariaMarcarRelacionamento> marcarLctos, marcarExtrato;
    int suspensoes = 0;
    bool vencidos = false;
    TnAoGravarTabela aoGravar{{"LCTOCTB"}, [this] { vencidos = true; }};
};

}
