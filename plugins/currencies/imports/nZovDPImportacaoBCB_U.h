#pragma once
#include "nDMPowerParamGrid.h"

class TBlockCommand;

namespace nZovDPImportacaoBCB_U {

/// Base of the imports that list what the central bank has, and save the rows that the person marks in SELECIONADO.
/// A run loads the list, and so does giving up the marks.
class TnZovDPImportacaoBCB : public TnDMPowerParamTab {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void actCancelarExecute() override { Executar(); }

protected:
    /// Shows the step, lets a click through, and answers whether the person wants to stop.
    virtual bool CancelarExecucao(const QString &passo);
    static bool ConfirmarCancelamento(const QString &doQue);

    void LimparLista();
    /// Changes the list without the grid following each row; afterwards it stands on the first one.
    void MudarLista(const std::function<void()> &mudanca);
    void MarcarTodos(bool sim);
    bool Marcada() const { return nClientDataSet["SELECIONADO"].AsInteger() == 1; }
    /// All of them or none.
    void ProcessarComandos(const TBlockCommand &comandos);
};

/// Tells the person, or under the jobs executor the process's messages.
void Avisar(TnDMPowerParam &processo, const QString &texto, TnTipoMensagem tipo = ntMsgConfirmacao);

/// Adds the statement that writes a quotation, whether or not it is there. Without a selling rate the stored one stays.
void AddCotacao(TBlockCommand &comandos, int64_t moeda, TDateTime data, double compra, std::optional<double> venda = {});

}
