#pragma once
#include "nClientDataSet.h"
#include "nImpPortaleSocialEtapasEnum_U.h"

namespace nFpaImpPortaleSocialEtapa_U {

using nFpaEtapas::TnTipoExecucao;

/// Tracks a company's import from eSocial's portal step by step, in memory until GravarControleEtapas.
class TnFpaImpPortaleSocialEtapa {
public:
    using TnEtapa = nImpPortaleSocialEtapasEnum_U::TnImpPortaleSocialEtapas;
    using TnStatus = nImpPortaleSocialEtapasEnum_U::TnStatusEtapaImpPortaleSocial;

    int64_t CodigoEmpresa = 0;
    TnTipoExecucao TipoExecucao = nFpaEtapas::tTodasEtapas;

    /// Queues the steps of the list ("3;4") and the loading of the site. A run of what is pending keeps the stored ones.
    void IniciarControleEtapas(int64_t codigoEmpresa, const QString &etapas);
    /// CODIGOEMPRESA, SEQ, CODIGOETAPA, STATUS, DATAHORA and MENSAGEM, which is cut at 250 characters.
    TnClientDataSet &BuscarResultados();
    /// In a run of what is pending, a step that is done neither runs nor changes.
    bool PodeIrProximaEtapa(TnEtapa etapa);
    /// 0 when the run doesn't have it.
    int PegarSeqEtapa(TnEtapa etapa);
    /// The message counts only with a new status.
    void AtualizarStatusEtapa(TnEtapa etapa, TnStatus status, const QString &mensagem);
    /// Unless the step had a warning or an error.
    void AtualizarStatusEtapaSemRestricoes(TnEtapa etapa, TnStatus status);
    /// Replaces the company's stored steps and messages.
    void GravarControleEtapas();

private:
    /// Moves to the step; nothing when the run doesn't have it.
    std::optional<int64_t> Status(TnEtapa etapa);

    std::unique_ptr<TnClientDataSet> cursor;
    std::optional<int64_t> carregada;
};

TnFpaImpPortaleSocialEtapa &ControleImpPortaleSocialEtapa();
void ControleImpPortaleSocialEtapaDestroy();

}
