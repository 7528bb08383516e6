#pragma once
#include "nDMPowerParamGrid.h"

namespace nZovDPCorrecaoCPFComoCNPJ_U {

/// Persons whose CPF was stored as a CNPJ. The first run lists them, the next ones correct those that are marked.
class TnZovDPCorrecaoCPFComoCNPJ : public TnDMPowerParamGrid {
public:
    int Alterados = 0;

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    QStringList ListaAvisos() const override { return {"Utilize Barra de Espaço para marcar/desmarcar os itens desejados"}; }
    void Executar() override { std::exchange(listouDados, true) ? Gravar() : Listar(); }

private:
    bool Marcada() const { return nClientDataSet["Alterar"].AsString() == "1"; }
    void Listar();
    void Gravar();
    bool listouDados = false;
};

}
