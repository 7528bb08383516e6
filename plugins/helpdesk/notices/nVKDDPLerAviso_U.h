#pragma once
#include "nDMPowerParamGrid.h"
#include "nLeitorAvisos.h"
#include <QTimer>

namespace nVKDDPLerAviso_U {

/// The notices addressed to the user who works here. One on which the person rests counts as read.
class TnVKDDPLerAviso : public TnDMPowerParamGrid, public ILeitorAvisos {
public:
    int NaoLidos() const override;
    void ListarNaoLidos(int limiteRegistros) override;
    void SetEventoAtualizarBotao(std::function<void(bool)> proc) override { FProc = std::move(proc); }

    void DataModuleCreate() override;
    void DataModuleDestroy() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void DoFormDestroy() override;
    void Executar() override;

    QTimer nTimer;     ///< the poll for the notices button
    QTimer nTimerLida; ///< the rest on an unread notice
    void nTimerTimer();
    void nTimerLidaTimer();
    /// Begins the rest on the current notice anew; nobody rests on a form that is out of sight.
    void ContarLeitura(bool aVista = true);

private:
    QString SelectAvisos() const;
    void Listar();
    void NovoAviso(bool resposta);
    void AtualizarBotao(bool lido) const;
    bool NoNaoLido() const { return nClientDataSet["LIDO"].AsString() == "0"; }

    std::function<void(bool)> FProc;
    int FLimiteRegistros = 0;
    bool FModoListarNaoLidos = false;
};

}
