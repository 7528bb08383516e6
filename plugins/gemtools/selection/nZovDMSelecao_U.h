#pragma once
#include "nDMSelecao.h"

namespace nZovDMSelecao_U {

/// The choice of the enterprise product: a company and one of its establishments, always together.
class TnZovDMSelecao : public TnDMSelecao {
public:
    bool ShowSelecionar(const QStringList &chaves) override;
    void ConfigurarCampo(TField *campo) override;
    void ValidarParametros() override;
    void DepoisConfirmacao(TnFormulario &form) override;
    QString TextoSelecao() const override;

private:
    void NaoPossuiEmpresa(int64_t empresa) const;
    void NaoPossuiFilial(int64_t empresa, int64_t estab) const;

    bool filialPedida = false;
};

/// Makes it the program's choice while the plug-in is open. The real-estate product keeps its own.
void InstalarSelecao(TnPacote &pacote);

}
