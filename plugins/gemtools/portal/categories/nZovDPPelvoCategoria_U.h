#pragma once
#include "nDMPowerParam.h"

namespace nZovDPPelvoCategoria_U {

/// The portal's category of every menu action and report. One that stands under several modules has one key, and so one category.
class TnZovDPPelvoCategoria : public TnDMPowerParam {
public:
    void DataModuleCreate() override { NaoExecutarAutomatico = true; }
    void DepoisConfigurar(TnFormulario &form) override;
    /// Writes what was changed. Refused rows are told, and keep what they had.
    void Executar() override;

    std::map<TnPerModulo, std::vector<TnAction>> Acoes;
    QString Categoria(const TnAction &acao) const;
    void SetCategoria(const TnAction &acao, const QString &categoria);
    bool TemAlteracao() const { return !mudadas.empty(); }

private:
    void CriarActions();
    void AbrirNodes();

    std::map<int64_t, QString> gravadas, mudadas;
};

}
