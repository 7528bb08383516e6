#pragma once
#include "nDateTime.h"

// The portal on which an office hands documents to its clients (Pelvo) and payslips to their employees (Dorvik).
namespace nUtilPelvo {

struct TnEnvioPelvo {
    QString Cnpj, Titulo, Observacao, Categoria, Contatos;
    QString Arquivo; ///< its path
    TDateTime Data;
    QString Tipo;
    QString Atributos; ///< a JSON object, or empty
    bool Dorvik = false;
    QString Funcionario; ///< "name;e-mail", for Dorvik
};

class IPortalPelvo {
public:
    virtual ~IPortalPelvo() = default;
    /// Raises when the portal didn't take it.
    virtual void Enviar(const TnEnvioPelvo &envio) = 0;
};
/// The caller keeps it. nullptr gives the usual one back, which posts to OPCAOSISTEMA.PELVOURL with the user's key.
void SetPortalPelvo(IPortalPelvo *portal);

/// Raises when it was not sent.
void EnviarPelvo(const QString &cnpj, const QString &titulo, const QString &observacao, const QString &categoria, const QString &contatos,
                 const QString &arquivo, TDateTime data, const QString &tipo, const QString &atributos, bool dorvik,
                 const QString &funcionario);

}
