#pragma once
#include "nExcecoes.h"
#include <QStringList>

namespace nUtilRegistrarDLL_U {

/// Signs requests to municipalities with a certificate of the user's store, which is named by its serial number.
struct TnAssinador {
    /// Lets the person choose one that can sign; empty when they give up.
    QString PegarCertificado() const;
    /// The whole text, with a signature for each element of that name. The signature follows its element (in the root it is
    /// the last child), or stands before the first occurrence of `posicao`. Options are names such as "TransformC14N"; unknown
    /// ones are ignored. Every failure raises.
    QString Assinar(const QString &xml, const QString &tag, const QString &certificado, const QString &posicao,
                    const QStringList &opcoes) const;
};
using ITovasign = TnAssinador;
using IMirvaneAssinador = TnAssinador;

/// For callers that catch it: the signer is part of the program, and is always there.
class ENaoPodeInstalarDLLTovasign : public Exception {
public:
    using Exception::Exception;
};

/// Hands the signer out. Neither it nor the certificate store needs to be registered.
struct TnUtilRegistrarDLL {
    static ITovasign GetCoTovasignInstancia() { return {}; }
    static IMirvaneAssinador GetCoMirvaneAssinadorInstancia() { return {}; }
    static void RegistrarDLLCapicom() {}
};

}
