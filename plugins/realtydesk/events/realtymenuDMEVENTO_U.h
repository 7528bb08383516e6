#pragma once
#include "nClassification.h"
#include "nDMClientDataSet.h"

namespace realtymenuDMEVENTO_U {

/// The chart of what receipts can carry: rent, fees, taxes. An event adds to or subtracts from the totals of the office, the
/// tenant and the owner; a synthetic one only groups others.
class TnMobDMEVENTO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void ConfigurarCampo(TField *campo) override;
    void ConfigurarAutoValor(TField *campo) override;
    void ValidarDado() override;

    /// Switches the twelve accumulators.
    void HabilitaDesabilitaSelect(bool sim);
    /// Sets them to "none".
    void TrocarValorSelect();
    /// The mask of the classifications; it is read until there is one.
    const QString &PegarMascaraEventos();

protected:
    void nClientDataSetNewRecord() override;
    void nClientDataSetBeforeDelete() override;

private:
    bool Analitico() const;
    void ValidarConta(const TField &conta) const;

    TnClassification nClassification{.NomeTabela = "EVENTO",
                                     .Classificacao = "CLASSIFICACAO",
                                     .TipoConta = "TIPOCLASSIFICACAO",
                                     .ChaveLocal = "CLASSIFICACAO",
                                     .PrimeiroNivel1 = false};
    QString FClassEvento;
};

/// The chart as a list in which a found event stands under its groups.
class TnMobDCEVENTO : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void AntesConfigurar(TnFormulario &form) override;
    void SincroCopiarDados(TnDMClientDataSet &origem) override;
};

}
