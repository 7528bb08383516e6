#pragma once
#include "nDM.h"

namespace nUtilFpa {

/// An event's reference, with what its text depends on.
struct TnReferenciaEvento {
    int64_t CodigoProced = 0;
    int TipoQuebraCaixa = 0;
    double Referencia = 0; ///< of time: minutes
    QString Estrutura;
    QString ReferEvento = {}, Horas = {}, HoraCent = {};
    bool ArrendCentHora = false;
    void *Objeto = nullptr; ///< the caller's own, handed on
    bool Mascara = false, Complemento = false;
    QString ProporcCalculo13Dia = {}, ProporcCalculoFeriasDia = {};
};

/// Writes references as payslips show them. The payroll brings it, as the class TnFpaDMReferenciaEvento.
class TnDMReferenciaEvento : public TnDM {
public:
    virtual QString GetReferEvent(const TnReferenciaEvento &referencia) = 0;
    /// By the event's mask for that employee in a month; without one, today.
    virtual QString GetReferEventEx(int64_t empresa, int64_t contrato, int64_t evento, double referencia, bool complemento,
                                    TDateTime compet = {}) = 0;
};

}
