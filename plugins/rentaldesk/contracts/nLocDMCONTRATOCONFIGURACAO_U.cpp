/*
 * Proposes the bonus, fine and transfer days of a contract from its due day, and tells the user
 * what a change of them means. The proposals are offered when a field is validated. Before an edit
 * is written, the old and new values are compared, and the messages that follow from this are
 * queued to appear after saving.
 */
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nLocDiasPropostos.h"
#include "nLocRecibosGravados.h"
#include "nSugestoes.h"
#include "nUtilDB.h"
#include "zIriTipos.h"

using nLocDiasPropostos::TnDias;

namespace nLocDMCONTRATOCONFIGURACAO_U {

/// "Vencimentos e IRRF" of a contract, which begin with proposed days.
class TnLocDMCONTRATOCONFIGURACAO : public TnDMClientDataSet {
    TnSugestoes sugestoes{*this};

    void DataModuleCreate() override
    {
        TnDMClientDataSet::DataModuleCreate();
        sugestoes.Adiar = true;
        // Each field is paired with the member of TnDias that proposes it, so one function serves
        // all three and calculates from the due day as it stands at that moment.
        for (const auto &[campo, dia] :
             {std::pair{"DTVENCBONIF", &TnDias::Bonificacao}, {"DTVENCMULTA", &TnDias::Multa}, {"DTREPASSE", &TnDias::Repasse}})
            sugestoes.Seguir(campo, {"DTVENCIMENTO"}, [this, dia] { return Variant(TnDias(Dia("DTVENCIMENTO")).*dia); });
    }
    int Dia(const char *campo) const { return int(Campo(campo).AsInteger()); }

    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        sugestoes.Oferecer();
    }

    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        // New contracts and writes without a form pass silently: the messages concern changed
        // values and need a person to read them.
        if (!Form() || nClientDataSet.State() != dsEdit)
            return;
        const auto mudou = [this](const char *campo) { return Campo(campo).OldValue().AsInteger() != Campo(campo).AsInteger(); };
        // Compared before the write, while OldValue still holds what was stored.
        const bool dias = std::ranges::any_of(
            std::array{"DTVENCIMENTO", "DTVENCBONIF", "DTVENCMULTA", "DTREPASSE", "VENCIMENTO", "REPASSE", "CONSIDERA"}, mudou);
        if (dias)
            DepoisDeGravar([this] { NomearDiasForaDeOrdem(); });
        // A changed IRRF takes precedence over changed days, so that one save gives one message
        // about receipts, not two. The days out of order are named in either case.
        if (mudou("IRRF"))
            DepoisDeGravar([this] {
                nLocRecibosGravados::AvisarMesesDoContrato(Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOCONTRATO").AsVariant(), true);
            });
        else if (dias)
            DepoisDeGravar([this] { AvisarRecibosEmAberto(); });
    }
    /// They may be meant so, and otherwise nobody is fined, or an owner is paid out of the office's pocket.
    void NomearDiasForaDeOrdem() const
    {
        const int vencimento = Dia("DTVENCIMENTO");
        const auto mes = [this](const char *campo) { return Dia(campo) == zIriTipos::mcMesSeguinte ? 1 : 0; };
        QStringList ditos;
        if (Dia("DTVENCBONIF") > vencimento)
            ditos << QString("A bonificação vale até o dia %1, depois do vencimento.").arg(Dia("DTVENCBONIF"));
        if (Dia("DTVENCMULTA") < vencimento)
            ditos << QString("A multa só começa no dia %1 do mês seguinte ao do vencimento.").arg(Dia("DTVENCMULTA"));
        // Month counts before day. With the due date on day 10 and the transfer on day 5 of the
        // following month, (1, 5) is not less than (0, 10) and nothing is said; on day 5 of the
        // same month, (0, 5) is, and the transfer is named.
        if (std::pair(mes("REPASSE"), Dia("DTREPASSE")) < std::pair(mes("VENCIMENTO"), vencimento))
            ditos << QString("O repasse, no dia %1%2, vem antes do vencimento.")
                         .arg(Dia("DTREPASSE"))
                         .arg(mes("REPASSE") < mes("VENCIMENTO") ? " do mês anterior" : "");
        if (!ditos.isEmpty())
            nShowMessage(QString("O aluguel vence no dia %1. %2").arg(vencimento).arg(ditos.join(' ')));
    }
    /// What was paid on the old days stays so.
    void AvisarRecibosEmAberto() const
    {
        // Finds receipts outside a rescission that have no title with a SITUACAO other than 0; one
        // without titles counts as well. The aggregates return a single row even if no receipt
        // matches, and then both values are null.
        const Variant meses = PegarValorCampo(
            "RECIBO R", "min(R.DTREFERENCIA), max(R.DTREFERENCIA)",
            "R.CODIGOESCRIT = :ESCRIT and R.CODIGOCONTRATO = :CONTRATO and coalesce(R.RESCISAO, 0) = 0 and not exists (select 1 from "
            "RECIBOTITULOS L join TITULOS T on T.CODIGOESCRIT = L.CODIGOESCRIT and T.CODIGOTITULO = L.CODIGOTITULO "
            "where L.CODIGOESCRIT = R.CODIGOESCRIT and L.CODIGORECIBO = R.CODIGORECIBO and T.SITUACAO <> 0)",
            {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOCONTRATO").AsVariant()});
        if (meses[0].IsNull())
            return;
        const auto mes = [&](int i) { return FormatDateTime("mm/yyyy", meses[i].AsDateTime()); };
        nShowMessage(QString("Recibos em aberto que continuam com os dias de antes: %1. Para que sigam os de agora, exclua-os e gere-os "
                             "de novo.")
                         .arg(mes(0) == mes(1) ? mes(0) : QString("de %1 a %2").arg(mes(0), mes(1))));
    }
};
N_CLASSE(TnLocDMCONTRATOCONFIGURACAO);

}
