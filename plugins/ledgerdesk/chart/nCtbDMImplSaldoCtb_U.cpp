/*
 * Guards opening balances against changes in closed months. ValidarDado and the delete handler
 * both pass the balance's date to ExigirAberto, which throws when the user may not post there.
 * Saving also refuses an account that is a title.
 */
#include "nCtbDMRateio_U.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nUtilDB.h"

namespace nCtbDMImplSaldoCtb_U {

/// Opening balances. Each counts from the day after its own, in all months that follow.
class TnCtbDMImplSaldoCtb : public TnDMClientDataSet {
public:
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        // An edit must pass with the old date too: moving a balance out of a closed month changes
        // that month as well.
        if (nClientDataSet.State() != dsInsert)
            ExigirAberto(Campo("DATASALDO").OldValue().AsDateTime());
        ExigirAberto(Campo("DATASALDO").AsDateTime());
        if (PegarTemRegistro("PLANOESPEC", "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA and TIPOCONTA = 1",
                             {Campo("CODIGOEMPRESA").AsVariant(), Campo("CONTACTB").AsVariant()}))
            throw EnField(Campo("CONTACTB"), "A conta é sintética: soma as que estão abaixo dela. Informe o saldo de cada uma delas.");
    }

protected:
    void nClientDataSetBeforeDelete() override
    {
        ExigirAberto(Campo("DATASALDO").AsDateTime());
        TnDMClientDataSet::nClientDataSetBeforeDelete();
    }

private:
    /// Who may post only from some day on doesn't change the months before it this way either.
    void ExigirAberto(TDateTime data) const
    {
        if (nCtbDMRateio_U::TemDireito("DireitoLctoCtb"))
            return;
        const TDateTime inicio =
            PegarValorCampo("CFGEMPRESACTB", "DATAINICIALLCTOUSU", "CODIGOEMPRESA = ?", {Campo("CODIGOEMPRESA").AsVariant()}).AsDateTime();
        // A balance dated the day before the start is accepted, as it first counts on the start
        // itself: with 10/03 as start, 09/03 passes and 08/03 is refused. Without a start date
        // nothing is refused.
        if (inicio && data + 1 < inicio)
            throw EnField(Campo("DATASALDO"),
                          QString("O saldo de %1 conta em meses já fechados: os usuários lançam a partir de %2.")
                              .arg(FormatDateTime("dd/mm/yyyy", data), FormatDateTime("dd/mm/yyyy", inicio)));
    }
};

N_CLASSE(TnCtbDMImplSaldoCtb);

}
