#pragma once
#include "nFisDPGerarBaseCalculoContrPrevid_U.h"

namespace nFisDPGerarBaseCalculoContrPrevidRegCaixa_U {

/// The social-security base by what was received: each payment of the month brings the share of its exit that it settles, a
/// discount counting as paid. Entries bring nothing.
class TnFisDPGerarBaseCalculoContrPrevidRegCaixa : public nFisDPGerarBaseCalculoContrPrevid_U::TnFisDPGerarBaseCalculoContrPrevid {
public:
    void DataModuleCreate() override;

protected:
    void GerarEntrada(int64_t, TDateTime, TDateTime) override {}
    void GerarSaida(int64_t empresa, TDateTime de, TDateTime ate) override;

private:
    /// Sums columns of a child C of the exits L, or of the exits themselves, over the month's payments.
    QString SomarPagos(const QString &filha, const QString &grupo, const QStringList &colunas, const QString &juncoes = {}) const;
};

}
