#pragma once
#include "nVariant.h"

/// Asks from when new or changed data hold. No date when the person gives up.
TDateTime PerguntarDataHistorico(TDateTime proposta = {});

/// The rows of one establishment, partner or user in a table with DATAHISTORICO.
struct TnHistoricoDatado {
    QString Tabela, Condicao;
    VariantList Valores;
    QString DeQuem; ///< as the refusal names it: "estabelecimento"

    /// Why no row can be added at the date: there is a later one. Empty when it can.
    QString Recusa(TDateTime data) const;
    /// While the date is refused the person may give another one. False when he or she gives up.
    bool Validar(TDateTime &data) const;
};
