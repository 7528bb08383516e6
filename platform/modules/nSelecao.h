#pragma once
#include "nVariant.h"
#include <QStringList>
#include <functional>
#include <map>

/// What the person works on: the chosen office, company, establishment, period. Names ignore letter case, and
/// "CodigoEscrit", "pCodigoEscrit" and "gCodigoEscrit" mean the same choice.
class TnSelecao {
public:
    Variant Param(const QString &nome) const; ///< missing when nothing was chosen
    bool Tem(const QString &nome) const { return !Param(nome).IsNull(); }
    void SetParam(const QString &nome, const Variant &valor);
    void Remover(const QString &nome) { SetParam(nome, {}); }
    void LimparSelecao() { valores.clear(); }
    /// What the names of one choice have in common: "CODIGOESCRIT".
    static QString Chave(const QString &nome);
    /// Those of the keys (joined by ";") that are not chosen yet.
    QStringList Faltam(const QString &chaves) const;
    /// Asks for those that are missing; false when one of them stays so.
    bool Exigir(const QString &chaves) const;

    /// Asks for missing keys; false when the person gives up. Installed by the windows, which tell open modules of a change.
    std::function<bool(const QStringList &chaves)> ShowSelecionar;
    /// Shows anew what the main window says of the choice. Installed by it.
    std::function<void()> ConfigurarVisual;

private:
    std::map<QString, Variant> valores;
};
TnSelecao &Selecao();

/// A context value as text, "" when there is none.
QString ExternalVar(const QString &nome);
void SetExternalVar(const QString &nome, const Variant &valor);
