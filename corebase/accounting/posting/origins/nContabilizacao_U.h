#pragma once
#include "nFinSFuncoes_U.h"
#include "nFprLancamento.h"

class TnpqPowerParam;

/// A posting in three roles: an origin makes entries of its documents, a destination writes them, a manager runs both.
namespace nContabilizacao_U {

/// A descendant walks its documents in Gerar: for each posting it sets the members below and calls Adicionar.
class TnOrigemContab {
public:
    virtual ~TnOrigemContab() = default;

    // Given by the manager.
    TnpqPowerParam *npqPowerParam = nullptr;
    nContabilizacao::TGrupoLancamento *GrupoLancamento = nullptr;

    int64_t CodigoEscrit = 0, CodigoEmpresa = 0, CodigoEstab = 0, CodigoHistCtb = 0;
    TDateTime DataLctoCtb;
    QString CodigoOrigemLctoCtb, ComplHist, ChaveOrigem;
    int64_t ContaCtbDeb = 0, ContaCtbCred = 0;
    double ValorLctoCtb = 0;
    bool ConciliarLctoCtb = false;
    /// It is applied to the debit side, or to the credit side of a posting that has no other.
    std::vector<nFinSFuncoes_U::TnCfgRateioCentroCusto> CfgRateioCentroCusto;

    nFprTipos::TnGerarContabilizacao Contabilizar = nFprTipos::gcContaReceber;
    QString NumeroDcto;          ///< of gcContaReceber
    int64_t CodigoCabecalho = 0; ///< of gcRecebimento
    QString SerieNS;             ///< of gcFaturamento, with its number
    int64_t NumeroNS = 0;
    bool BuscarReservaConta = false; ///< the entry carries InscrFederal
    QString InscrFederal;
    nFprTipos::TnTipoLctoIntegra TipoLancamento = nFprTipos::lcOutro;
    uint8_t NaturezaLctoCliFornec = 0;

    // For descendants alone.
    int OrigemDado = 0, NumeroParcela = 0;
    double ValorTarifa = 0, ValorMulta = 0, ValorJuro = 0, ValorDesconto = 0;
    int64_t Transacao = 0, CodigoServicoEscrit = 0;

    // The posting before this one.
    int64_t CodigoEmpresaAnt = 0, CodigoEstabAnt = 0, CodigoHistCtbAnt = 0, ContaCtbCredAnt = 0, ContaCtbDebAnt = 0;
    TDateTime DataLctoCtbAnt;
    QString ComplHistAnt, InscrFederalAnt;

    /// Reads ConciliarLctoCtb from the system's options.
    virtual void Gerar();
    /// A posting that repeats the one before it only raises the value and the splits of that entry.
    void Adicionar();

protected:
    int64_t PegarNovaTransacao();

private:
    nContabilizacao::TLancamentoBase &CriarLancamento() const;
    void AdicionarLancamentosGerenciais(nContabilizacao::TLancamentoBase &lancamento) const;
};

class TnDestinoContab {
public:
    virtual ~TnDestinoContab() = default;
    /// Opens no transaction; failures are raised.
    virtual void Gravar(nContabilizacao::TGrupoLancamento &grupo, const QString &arquivo) = 0;
};

using TnGrupoPtr = std::shared_ptr<nContabilizacao::TGrupoLancamento>;

/// The parameters are "pGravarManual" (not 0: nothing is written), "pCaminhoArquivo" and "pGrupoLcto". The last one gets the
/// group as its object, a TnGrupoPtr, until the run of the process ends.
class TnGerente {
public:
    TnOrigemContab *Origem = nullptr;
    TnDestinoContab *Destino = nullptr;
    TnpqPowerParam *npqPowerParam = nullptr;

    nContabilizacao::TGrupoLancamento &GrupoLancamento();
    void Gerar();

private:
    TnGrupoPtr grupo;
};

}
