#pragma once
#include <QString>

class TField;

// What a registry may offer besides, when the portal's documents are typed into it. Its posted rows wait in its dataset then.

/// It writes them in a way of its own.
class ICadastroVyk {
public:
    virtual ~ICadastroVyk() = default;
    /// All of them or none; raises then.
    virtual void GravarPendentes() = 0;
    virtual void DescartarPendentes() = 0;
};

/// Its records are employment contracts, which documents may change.
class IBuscaContrato {
public:
    virtual ~IBuscaContrato() = default;
    /// Makes the contract "CODIGOEMPRESA=1;CODIGOFUNCCONTR=7" the current record; false when there is none.
    virtual bool BuscarContrato(const QString &chave, bool posicionar) = 0;
};

/// It has something to do around the typing of a field.
class IIntegracaoCampo {
public:
    virtual ~IIntegracaoCampo() = default;
    virtual void AntesIntegrar(TField &) {}
    virtual void DepoisIntegrar(TField &) {}
};
