#pragma once
#include "nDMClientDataSet.h"

namespace nCtbDMHistoricoCtb_U {

/// Raises EnField for a history text whose square brackets don't come in pairs around a name.
void ValidarSintaxeHistorico(const QString &texto);

/// Numbered texts for accounting entries. They may name entries of the field dictionary: "Aluguel de [DICDATA]".
class TnCtbDMHistoricoCtb : public TnDMClientDataSet {
public:
    /// The placeholders of a text, into the old list (kind 0) or the new one (kind 1).
    static void GerarLista(const QString &texto, int tipo, QStringList &nova, QStringList &antiga);

    void DataModuleCreate() override;
    void ValidarDado() override;
    QStringList PegarRelatorios() const override;

protected:
    /// Whether rows hold values for its placeholders.
    virtual bool EmUso(int64_t historico) const;

private:
    void ValidarAlteracao(const QStringList &nova) const;
};

/// The financial histories, each standing for an accounting one.
class TnCtbDMHistoricoCtbFpr : public TnCtbDMHistoricoCtb {
public:
    QString Caption() const override;
    QStringList PegarRelatorios() const override { return {}; }

protected:
    bool EmUso(int64_t historico) const override;
};

}
