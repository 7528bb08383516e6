#pragma once
#include "nContabilizacao_U.h"
#include "nTipos.h"

class TnListaMensagem;

/// Where a group of entries can go. Each destination warns of a group that has none.
namespace nDestinoContab_U {

class TnDestinoContabComMensagem : public nContabilizacao_U::TnDestinoContab {
public:
    TnListaMensagem *Mensagem = nullptr; ///< without one nothing is told

protected:
    /// With one of the financial engine's writers; false when there was nothing to write.
    bool GravarCom(int tipo, nContabilizacao::TGrupoLancamento &grupo, const QString &arquivo = {}) const;
    void Contar(TnTipoMensagem tipo, const QString &texto) const;
};

/// The tables in which entries wait for the accounting.
class TnDestinoContabIntegra : public TnDestinoContabComMensagem {
public:
    void Gravar(nContabilizacao::TGrupoLancamento &grupo, const QString &arquivo) override;
};

/// The same, without a confirmation.
class TnDestinoContabPrevia : public TnDestinoContabComMensagem {
public:
    void Gravar(nContabilizacao::TGrupoLancamento &grupo, const QString &arquivo) override;
};

/// The text file that an accounting system imports.
class TnDestinoContabImport : public TnDestinoContabComMensagem {
public:
    void Gravar(nContabilizacao::TGrupoLancamento &grupo, const QString &arquivo) override;
};

}

namespace nDestinoContabIntegra_U = nDestinoContab_U;
namespace nDestinoContabPrevia_U = nDestinoContab_U;
namespace nDestinoContabImport_U = nDestinoContab_U;
