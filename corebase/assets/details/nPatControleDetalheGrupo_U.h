#pragma once
#include "nDMPowerParam.h"
#include <QPointer>

class QWidget;
class TnFraControle;

namespace nPatControleDetalheGrupo_U {

/// The details of a group as the parameters of a filter: "Field_" and the detail's code.
class TControleDetalheGrupo {
public:
    explicit TControleDetalheGrupo(QObject *owner = nullptr) : Owner(owner) {}
    ~TControleDetalheGrupo();

    QObject *const Owner;
    /// Answers the group's code; a blank text for none.
    std::function<QString()> OnValor;

    /// For the group that OnValor names.
    void CriarControles(QWidget *destino);
    /// Replaces the parameters, and their controls.
    void CriarParamsDetaleGrupo(int64_t codigoGrupo, QWidget &destino);
    TnpqPowerParam &Params() const { return *params; }

    /// Adds a parameter for each detail of the group.
    static void AdicionarParams(TnpqPowerParam &params, int64_t codigoGrupo);
    static QString GetNameControle(const TnFraControle &controle);
    /// "A;B" gives "A=A;B=B;".
    static QString PegarNomesValoresFromValor(const QString &valores);

private:
    std::unique_ptr<TnpqPowerParam> params = std::make_unique<TnpqPowerParam>();
    QPointer<QWidget> painel;
};

}
