#pragma once
#include <QString>

class TnClientDataSet;

namespace realtymenuEntidadeEndereco {

struct TnTipoLogradouro {
    /// The whole word of an abbreviated street type, in upper case: "av." → "AVENIDA".
    static QString MapearDescrLogradouro(const QString &texto);
};

/// An address as a person writes it. Storing it finds the street type, street and district by their names, whatever the
/// case and accents, and adds those that are new.
class TnEndereco {
public:
    QString DescrLograd, NomeBairro, SiglaEstado, Cep, Obs;
    int64_t CodigoMunic = 0;    ///< within the state
    int64_t CodigoEndereco = 0; ///< of the stored address; 0: it isn't stored, or nobody has looked for it yet

    // These belong to a person's use of the address.
    int Numero = 0;
    QString Complemento;

    const QString &DescrTipoLograd() const { return tipoLogradouro; }
    void SetDescrTipoLograd(const QString &texto) { tipoLogradouro = TnTipoLogradouro::MapearDescrLogradouro(texto); }

    // For many addresses: whole tables in the caller's memory, the code first and then the name as AjustarTexto gives it,
    // ordered by the name. New names are added to them.
    TnClientDataSet *CdsTipoLogradouroCache = nullptr, *CdsLogradouroCache = nullptr, *CdsBairroCache = nullptr;
    static QString AjustarTexto(const QString &texto);

    /// Stores it in a row of its own, or in an equal one that at most one other uses. Without street type, street,
    /// district, state and municipality nothing happens. A failure is told to the person and changes nothing; false then.
    bool AtualizarOuInserirEndereco();

private:
    QString tipoLogradouro;
};

}
