#pragma once
#include "nTipos.h"

namespace nUtilFormatarInscricaoFederal_U {

/// A number of which nobody said whether it is a CPF or a CNPJ, in the mask in which tables hold it. Its length tells the kind;
/// with wrong check digits for that, it is taken for the other one.
class TnUtilFormatarInscricaoFederal {
public:
    explicit TnUtilFormatarInscricaoFederal(const QString &inscricao);

    QString GetInscricaoFederalFormatada() const { return formatada; }
    TnTipoInscrFederal GetTipoInscricaoFederal() const { return tipo; }

private:
    TnTipoInscrFederal tipo;
    QString formatada;
};
using InUtilFormatarInscricaoFederal = TnUtilFormatarInscricaoFederal;

}
