#pragma once
#include "nLocEntidadesRepInf.h"
#include "nLocServicoRecibo.h"
#include "nVariant.h"

namespace nLocDPGerarRecibo_U {

/// Of the receipts R, the month's: a property has one of them. An isolated receipt stands beside it. All that this has are entries that ask
/// for one, and the tax on them; the mark of an entry may have been changed since it was charged.
inline constexpr char DoMes[] = R"(R.RESCISAO = 0 and (
    not exists (select 1 from LCTOFIXO F where F.CODIGOESCRIT = R.CODIGOESCRIT and F.CODIGOIMOVEL = R.CODIGOIMOVEL
                and F.CODIGORECIBO = R.CODIGORECIBO and F.GERARRECIBOISOLADO = 1)
    or exists (select 1 from RECIBOEVENTO L where L.CODIGOESCRIT = R.CODIGOESCRIT and L.CODIGORECIBO = R.CODIGORECIBO
               and not exists (select 1 from EMPRESACONFIGURACAO C where C.CODIGOESCRIT = R.CODIGOESCRIT and C.CODIGOEVENTOIRRF = L.CODIGOEVENTO)
               and not exists (select 1 from LCTOFIXO F where F.CODIGOESCRIT = R.CODIGOESCRIT and F.CODIGOIMOVEL = R.CODIGOIMOVEL
                               and F.CODIGORECIBO = R.CODIGORECIBO and F.GERARRECIBOISOLADO = 1 and F.CODIGOEVENTO = L.CODIGOEVENTO))))";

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
    /// The last receipts of the chosen properties' contracts, which end on that day of the month. A contract has one, in the place of its
    /// ordinary receipt; those of other tenants don't matter. Whoever stores them stores the end of the contracts too. The agreed fine may
    /// be left out; in proportion, only the part of the contract that isn't kept counts.
    void GerarRescisao(TDateTime data, bool lancarMulta = true, bool multaRateada = true);
    /// All or none. It refuses properties (or contracts that end) that got their receipt from somebody else in the meantime, or whose
    /// contract or entries have changed.
    void GravarRecibo(const nLocEntidadeRecibo::TListaRecibos &recibos);
    void LimparRecibos();

    struct TnExclusao {
        int Excluidos = 0, Mantidos = 0, Reabertos = 0;
    };
    /// Deletes the month's stored receipts of the chosen properties with their titles, and frees their fixed entries. Those stay that
    /// are paid on either side, even in part, renegotiated or invoiced, and so do termination receipts.
    TnExclusao ExcluirGravados() const;

    /// What a contract has stored that leaves no room for its last receipt.
    struct TnReciboDoContrato {
        int64_t CodigoContrato = 0;
        QString Contrato; ///< "contrato 1, de Ivo"
        TDateTime Mes;
        bool Rescisao = false;
    };
    /// Of the chosen property's contract that ends on that day: its last receipt or, before there is one, its ordinary one.
    /// Raises with the reason when there is nothing that could be deleted.
    TnReciboDoContrato ReciboAntesDaRescisao(TDateTime data);
    /// The same for this one. After a last receipt the contract runs again.
    TnExclusao ExcluirGravados(const TnReciboDoContrato &recibo) const;

private:
    QString Escolhidos() const;
    QString Administrados() const;
    void CarregarImoveis(bool todos = false);
    TnExclusao Excluir(const QString &condicao, const VariantList &valores) const;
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
