#pragma once
#include "DadosEventos.h"
#include "nDateTime.h"
#include <vector>

namespace DadosRateio {

/// The twelfths of the 13th salary that a contract has earned, in all and during each kind of leave.
struct TCalculoAvos {
    int Avos13LicMat = 0, Avos13LicMatProrrog = 0, Avos13AcidTrab = 0, Avos13AuxDoenca = 0, Avos13 = 0, Avos13ComLicMat = 0;
    int DiasAuxDoenca = 0, DiasLicMat = 0, DiasLicMatProrrog = 0;
    int Avos13API = 0, Avos13APP = 0, Avos13ServMilitar = 0;
    bool TemAvosLicMatCompet = false, RetornouLicMat = false;
    std::vector<uint16_t> CompetenciaAvos13; ///< one for each month that counts
};

/// A teacher's contract for one type of class.
struct TContratoTipoAula {
    int64_t CodigoProfTipoAula = 0;
    QString DescrTipoAula;
    TDateTime DataInicial, DataFinal, DataInicialParaAvo, DataFinalParaAvo;
    double ValorAula = 0, IndiceSemanal = 0, IndiceDSR = 0;
    int QtdeHorasDiurnas = 0, QtdeHorasNoturnas = 0;
    bool Insalubre = false;
    int16_t Status = 0;

    double IndiceSemanalDSR() const { return IndiceSemanal + IndiceDSR; }
};

/// A teacher's hours of an event.
struct TDadosRatProf {
    int64_t CodigoEvento = 0;
    double TotalHora = 0;
};

/// The part of a calculated event that goes to a cost centre, other company and class type. Its save flags are those of the
/// event that it was assigned from; before that they are off and stay so.
class TDadosRateio : public DadosEventos::TDadosEvento {
public:
    TDadosRateio(int64_t evento, int64_t centroCusto, int64_t outEmp, int64_t profTipoAula);

    int64_t CodigoCentroCusto, CodigoOutEmp, CodigoProfTipoAula;

    /// Takes what the event is, but none of its amounts; of another apportionment also the key.
    void Assign(const TDadosEvento &origem);
};

/// The share of an event for one key.
struct TDadosRateioBase {
    int64_t CodigoEvento = 0, CodigoCentroCusto = 0, CodigoOutEmp = 0, CodigoProfTipoAula = 0;
    double Percentual = 0, ValorEvento = 0, BaseEvento = 0;

    void Assign(const TDadosRateioBase &origem) { *this = origem; }
};

// -1, 0 or 1. Apportionments are ordered by event, cost centre, other company and class type.
int TestaIgual(double a, double b);
int LocalizarRateio(const TDadosRateio &a, const TDadosRateio &b);
int LocalizarRateioBase(const TDadosRateioBase &a, const TDadosRateioBase &b);

}
