#pragma once
#include "nLocEntidadesRepInf.h"
#include "nLocServicoRecibo.h"

namespace nLocDPGerarRecibo_U {

/// The month's receipts of an office:
///
///     TnLocDPGerarRecibo lote(false);
///     lote.CodigoEscrit = 1; lote.Referencia = mes;
///     lote.GerarRecibo();
///     … somebody looks at lote.Recibos and lote.Avisos …
///     lote.GravarRecibo(lote.Recibos);
class TnLocDPGerarRecibo {
public:
    /// Reads the newest table of the withholding tax.
    explicit TnLocDPGerarRecibo(bool previa);

    int64_t CodigoEscrit = 0;
    TDateTime Referencia;                       ///< the first day of the month
    QString CodigoImovel, CodigoImovelNaoGerar; ///< lists such as "1;3..5"; empty: all, none
    const bool Previa;                          ///< also for properties that have their receipt already; nothing can be stored
    /// Hears of each receipt that is kept.
    std::function<void(const nLocEntidadeRecibo::TRecibo &)> ConvertObjToCds;

    nLocEntidadeRecibo::TListaRecibos Recibos; ///< with tax and the owners' titles
    QStringList Avisos;                        ///< what was left out, and why

    /// Adds to Recibos. The properties of the first call are kept: another office, month or choice needs LimparRecibos.
    void GerarRecibo();
    /// The last receipts of the chosen properties' contracts, which end on that day of the month. Whoever stores them stores the end
    /// of the contracts too. The agreed fine may be left out; in proportion, only the part of the contract that isn't kept counts.
    void GerarRescisao(TDateTime data, bool lancarMulta = true, bool multaRateada = true);
    /// All or none. It refuses properties that got the month's receipt from somebody else in the meantime, or whose contract or
    /// entries have changed.
    void GravarRecibo(const nLocEntidadeRecibo::TListaRecibos &recibos);
    void LimparRecibos();

    struct TnExclusao {
        int Excluidos = 0, Mantidos = 0, Reabertos = 0;
    };
    /// Deletes the month's stored receipts of the chosen properties with their titles, and frees their fixed entries. Those stay that
    /// are paid on either side, even in part, renegotiated or invoiced, and so do termination receipts, unless they are asked for: then
    /// their contracts run again.
    TnExclusao ExcluirGravados(bool rescisoes = false) const;

private:
    QString Administrados() const;
    void CarregarImoveis();
    void AvisarForaDaLocacao();
    void AvisarFixosEmAberto();
    void Aceitar(std::shared_ptr<nLocEntidadeRecibo::TRecibo> recibo, bool isolado);
    void RecusarRepetidos(const nLocEntidadeRecibo::TListaRecibos &recibos) const;
    void RecusarAlterados(const nLocEntidadeRecibo::TListaRecibos &recibos) const;

    nLocEntidadesRepInf::TListaImoveis imoveis;
    nLocServicoRecibo::TServicoCalcularIrrfRecibo irrf;
    std::function<void(TnLocDPGerarRecibo &)> repetir = &TnLocDPGerarRecibo::GerarRecibo; ///< the run that made the receipts
};

}
