/*
 * Starts a new IFRS option from the company's latest one, and tells the user when changing or
 * deleting a functional currency leaves entries in the old one. Both classes hook into data-set
 * events and run the base handler first. The currency message is handed to DepoisDeGravar and
 * refuses nothing.
 */
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nUtilDB.h"

namespace nCtbDMOpcoes_U {

/// What a company controls with IFRS. The last row answers alone, so that a new one begins with what is in force.
class TnCtbDMOpcaoIFRS : public TnDMClientDataSet {
protected:
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        const auto anterior =
            ExecutarSQL("select QTDMESSICLOOPER, CTRLAATIVIDADE, DATAINIATIVIDADE from OPCAOIFRS where CODIGOEMPRESA = :EMPRESA "
                        "order by DATAOPCAO",
                        {Campo("CODIGOEMPRESA").AsVariant()});
        anterior->Last();
        // With no earlier option nothing is copied, and the row keeps what the base handler gave
        // it. DATAOPCAO only sorts; it isn't copied.
        for (int i = 0; i < anterior->FieldCount() && !anterior->IsEmpty(); ++i)
            Campo(anterior->Fields(i).FieldName) = anterior->Fields(i).AsVariant();
    }
};
N_CLASSE(TnCtbDMOpcaoIFRS);

/// The currency of a company's entries, beside the reais.
class TnCtbDMOpcaoMoedaFuncional : public TnDMClientDataSet {
protected:
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        const TField &moeda = Campo("CODIGOMOEDA");
        if (nClientDataSet.State() != dsInsert && !(moeda.OldValue() == moeda.AsVariant()))
            AvisarLancamentos(" Só os próximos usam a nova.");
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        AvisarLancamentos();
    }

private:
    void AvisarLancamentos(const QString &osProximos = {})
    {
        // The old dates are asked for, as the stored entries fell under them. A null DATAFINAL
        // makes coalesce compare DATALCTOCTB with itself, which leaves the period open at its end.
        if (!Form()
            || !PegarTemRegistro("LCTOCTB",
                                 "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and VALORLCTOMOEDA <> 0 and DATALCTOCTB >= :INICIO "
                                 "and DATALCTOCTB <= coalesce(cast(:FIM as date), DATALCTOCTB)",
                                 {Campo("CODIGOEMPRESA").AsVariant(), Campo("CODIGOESTAB").AsVariant(), Campo("DATAINICIAL").OldValue(),
                                  Campo("DATAFINAL").OldValue()}))
            return;
        DepoisDeGravar([osProximos] {
            nShowMessage("Os lançamentos já feitos neste período ficam com o valor e o saldo na moeda anterior." + osProximos);
        });
    }
};
N_CLASSE(TnCtbDMOpcaoMoedaFuncional);

}
