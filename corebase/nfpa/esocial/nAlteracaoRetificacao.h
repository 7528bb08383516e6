#pragma once
#include "nClientDataSet.h"

/// Decides whether a row that eSocial may know of can be written. This one lets everything through.
class TAlteracaoRetificacao {
public:
    virtual ~TAlteracaoRetificacao() = default;
    /// Runs before the row goes to its table; raising keeps it out.
    virtual void ValidarAlteracaoRetificacaoESocial(TnClientDataSet &, TnDelta &, const QString & /*tabela*/, TnUpdateKind) {}
};

TAlteracaoRetificacao &AlteracaoRetificacao();
/// The caller keeps it; nullptr gives the usual one back.
void SetAlteracaoRetificacao(TAlteracaoRetificacao *outra);
