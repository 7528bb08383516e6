/*
 * Declares the activity split on top of the common split module; the side given to
 * AtualizarFiltroChaveLctoCtb() is the state that the overrides share.
 */
#pragma once
#include "nCtbDMRateio_U.h"

namespace nCtbDMLctoAtivDiferenc_U {

/// The split of one side of an entry over activities.
class TnCtbDMLctoAtivDiferenc : public nCtbDMRateio_U::TnCtbDMRateio {
public:
    TnCtbDMLctoAtivDiferenc();

    /// Shows the rows of this side.
    void AtualizarFiltroChaveLctoCtb(const nCtbDMRateio_U::TInfoLctoCtb &info);
    void actRefazLctoAtivAutoExecute() { actRefazAutoExecute(); }

    nCtbDMRateio_U::TInfoLctoCtb Lado() const override { return lado; }
    void DataModuleCreate() override;
    void ValidarDado() override;

protected:
    void RefazerAutomaticos() override;
    void nClientDataSetNewRecord() override;
    // Throwing here keeps the row: the fiscal year and the user's limit are checked before it
    // goes.
    void nClientDataSetBeforeDelete() override
    {
        ExigirExercicio();
        VerificarLimiteUsuario();
    }

private:
    void ValidarAtividade() const;
    QString AtividadesEmVigor() const;

    nCtbDMRateio_U::TInfoLctoCtb lado;
};

}
