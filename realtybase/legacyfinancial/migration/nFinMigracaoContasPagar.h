#pragma once
#include "nFinIntegracaoTitulos.h"

class TnDMPowerParam;

namespace nFinMigracaoContasPagar {

struct TMapCP;

/// The conversion of the older payables of all offices. Each becomes a document of one instalment; each of its payments a
/// settlement or, where an account for that is missing, a bare write-off.
class TnFinMigracaoContasPagar {
public:
    explicit TnFinMigracaoContasPagar(TnDMPowerParam &processo);
    explicit TnFinMigracaoContasPagar(TnFraProgresso &progresso) : progresso(progresso) {}

    /// Reads the backup tables, skips what has its document already, and says in ArquivoAjustes() what it did.
    bool MigrarSomenteRestantes = false;
    static QString ArquivoAjustes();

    /// All or nothing. Call it outside a transaction: it may have to ask for an account first.
    void Migrar();
    /// Writes the bare write-offs that have gathered.
    void GerarPagamentosTitulosSemContasOrigem();

    /// Asks until a posting account is given; aborts when the person gives up.
    static int64_t SolicitarContaObrigar(const QString &pergunta);

private:
    QString Tabela(const char *nome) const;
    std::unique_ptr<TnClientDataSet> LerPendentes() const;
    void RelatarIdenticos();
    int64_t GravarDocumento(const TMapCP &cp, int64_t pessoa, int64_t conta);
    void LerPagamentos(const TMapCP &cp, const nFinIntegracaoTitulos::TnTituloFin &documento);
    void Liquidar();

    TnFraProgresso &progresso;
    nFprEntidadeTitulo::TnListaTitulos listaTitulos, listaTitulosSomenteBaixa;
    QString logAjustados;
};

}
