#pragma once
#include "nDMCampos.h"
#include <QHash>

/// What was typed beside a choice belongs to it: another choice empties those fields, and the first one brings them back while the row
/// is being edited.
///
///     TnPorEscolha porEstado{*this};                      // a member of the module
///     porEstado.Ligar("SIGLAESTADO", {"CODIGOMUNIC"});    // in DataModuleCreate
class TnPorEscolha : TnObservadorDados {
public:
    explicit TnPorEscolha(TnDMCampos &modulo) : modulo(modulo) {}
    ~TnPorEscolha() override;
    TnPorEscolha(const TnPorEscolha &) = delete;

    /// Only what a person chooses moves the fields.
    void Ligar(const QString &escolha, const QStringList &campos);

private:
    void CampoMudou(TnClientDataSet &, TField &campo) override;
    void Trocar();

    TnDMCampos &modulo;
    TField *escolha = nullptr;
    std::vector<TField *> campos;
    QString anterior, atual; ///< choices: before the last change, and now
    QHash<QString, VariantList> guardados;
};
