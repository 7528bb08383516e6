#pragma once
#include "nVariant.h"

namespace nFisContabilizacao {

/// The accounting entries of fiscal records that are replaced, cancelled or deleted: those of a document, of its duplicates and of
/// its withheld taxes. They are named while the records are still there, and belong to the caller's transaction.
class TnContabilizacao {
public:
    explicit TnContabilizacao(int64_t empresa);

    /// Of "A" an entry, "B" an exit, "C" withheld taxes.
    void Somar(const QString &origem, int64_t chave);
    /// The side is "ENT" or "SAI".
    void SomarDuplicatas(const QString &lado, int64_t documento);
    /// Of one exit's duplicate, or of one of its instalments.
    void SomarDuplicataSai(int64_t estab, int64_t duplicata, const QString &parcela = {});
    /// Of the rows of LCTOFISENTRETIDO with this condition.
    void SomarRetidos(const QString &condicao, const VariantList &valores);
    void Esquecer() { padroes.clear(); }

    /// Why the user may not touch them; empty when he or she may. Raises for those of a closed year or of blocked days.
    QString Limite() const;
    /// The same as an answer.
    bool Limitada() const;
    /// Answers whether there were any. The next records begin anew.
    bool Excluir();

private:
    const int64_t empresa;
    const bool usada; ///< the company has entries at all
    QStringList padroes;
};

}
