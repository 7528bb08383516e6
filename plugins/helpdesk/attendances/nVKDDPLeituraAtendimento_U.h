#pragma once
#include "nDMPowerParam.h"

namespace nVKDDPLeituraAtendimento_U {

/// The whole record of an attendance as a text, with those that transfers link to it.
class TnVKDDPLeituraAtendimento : public TnDMPowerParam {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;

    QString Texto; ///< of the last run
    std::function<void()> AoLer;

private:
    QString Cabecalho(TnDMConexao &conexao, int64_t numero, bool completo);
    QString Conversa(TnDMConexao &conexao, int64_t numero) const;

    int64_t idRedMine = 0;
    bool comSatisfacao = false;
};

}
