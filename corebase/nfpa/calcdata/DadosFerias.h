#pragma once
#include "nDateTime.h"
#include <map>
#include <vector>

// The "abono" is the part of a vacation that the employee sells back.
namespace DadosFerias {

/// One vacation of a contract while a month is calculated. "Mes" names what falls within that month.
struct TDadosFerias {
    TDadosFerias() = default;
    TDadosFerias(TDateTime inicialPerAquis, TDateTime finalPerAquis, TDateTime ferias, TDateTime inicialFerias, TDateTime finalFerias,
                 TDateTime inicialOrig, TDateTime finalOrig, TDateTime abono, TDateTime finalAbono, int64_t seqRecibo, double reducao);

    TDateTime DataInicialPerAquis, DataFinalPerAquis, DataFerias, DataInicialFerias, DataFinalFerias;
    TDateTime DataInicialFeriasOrig, DataFinalFeriasOrig; ///< as it was first granted
    TDateTime DataAbono, DataFinalAbono;
    int64_t SeqReciboFerias = 0;
    double PercentualReducao = 0;

    TDateTime CompetFerias, DataPgto;
    double DiasFerias = 0, DiasAbono = 0, DiasMesFerias = 0, DiasMesAbono = 0, DiasDobroFerias = 0, DiasDobroAbono = 0;
    uint16_t TipoRecibo = 0;
    double ParteFracRemun = 0;
    int16_t PagaAdto13 = 0;

    double HorasFeriasDiurnas = 0, HorasFeriasNoturnas = 0, HorasMesFeriasDiurnas = 0, HorasMesFeriasNoturnas = 0;
    double HorasAbonoDiurnas = 0, HorasAbonoNoturnas = 0, HorasMesAbonoDiurnas = 0, HorasMesAbonoNoturnas = 0;
    double HorasFerias() const { return HorasFeriasDiurnas + HorasFeriasNoturnas; }
    double HorasMesFerias() const { return HorasMesFeriasDiurnas + HorasMesFeriasNoturnas; }
    double HorasAbono() const { return HorasAbonoDiurnas + HorasAbonoNoturnas; }
    double HorasMesAbono() const { return HorasMesAbonoDiurnas + HorasMesAbonoNoturnas; }
    /// The same of a teacher, by class type.
    std::map<int64_t, double> HorasFeriasDiurnasProf, HorasFeriasNoturnasProf, HorasAbonoDiurnasProf, HorasAbonoNoturnasProf,
        HorasMesFeriasDiurnasProf, HorasMesFeriasNoturnasProf, HorasMesAbonoDiurnasProf, HorasMesAbonoNoturnasProf;
};

/// A calculated event of a vacation receipt. Of the vacation it takes the dates, the receipt and the reduction only.
struct TDadosFeriasEvDcto : TDadosFerias {
    TDadosFeriasEvDcto(const TDadosFerias &ferias, int64_t perCalculo, int64_t evento, int64_t profTipoAula, double base, double referencia,
                       double valor);

    int64_t CodigoPerCalculo, CodigoEvento, CodigoProfTipoAula;
    double Base, Referencia, Valor;
};

/// Counts the days of a vacation and of its abono that fall within a calculation period. Each Set… counts again.
class TControleFerias {
public:
    TControleFerias() = default;
    /// Takes the dates as they are, also an abono before the vacation.
    TControleFerias(TDateTime inicialFerias, TDateTime finalFerias, TDateTime inicialOrig, TDateTime finalOrig, TDateTime abono,
                    TDateTime inicialCalculo, TDateTime finalCalculo, double diasFerias, double diasAbono, int64_t seqRecibo,
                    double reducao);

    TDateTime DataInicialFeriasOrig, DataFinalFeriasOrig;
    double PercentualReducao = 0;
    /// Days that don't count, from the next Set… on.
    std::vector<TDateTime> DataDesconsiderar;

    TDateTime DataInicialFerias() const { return inicialFerias; }
    TDateTime DataFinalFerias() const { return finalFerias; }
    TDateTime DataAbono() const { return abono; }
    TDateTime DataInicialCalculo() const { return inicialCalculo; }
    TDateTime DataFinalCalculo() const { return finalCalculo; }
    double DiasFerias() const { return diasFerias; }
    double DiasAbono() const { return diasAbono; }
    int64_t SeqReciboFerias() const { return seqRecibo; }

    /// An abono that would begin earlier moves along.
    void SetDataInicialFerias(TDateTime data);
    /// A date before the vacation means that there is none.
    void SetDataAbono(TDateTime data);
    void SetDataFinalFerias(TDateTime data) { finalFerias = data, Calcular(); }
    void SetDataInicialCalculo(TDateTime data) { inicialCalculo = data, Calcular(); }
    void SetDataFinalCalculo(TDateTime data) { finalCalculo = data, Calcular(); }
    void SetDiasFerias(double dias) { diasFerias = dias, Calcular(); }
    void SetDiasAbono(double dias) { diasAbono = dias, Calcular(); }
    void SetSeqReciboFerias(int64_t seq) { seqRecibo = seq, Calcular(); }

    double DiasFeriasMes() const { return diasFeriasMes; }
    double DiasAbonoMes() const { return diasAbonoMes; }
    // The days that are really taken off.
    TDateTime DataFerias() const { return inicioReal; }
    TDateTime DataFinalFeriasReal() const { return finalReal; }
    TDateTime DataFinalAbono() const { return finalAbono; }

private:
    void Calcular();
    /// Days that are really taken off may be put off by others.
    double PegarDiasNoMes(TDateTime primeiro, TDateTime ultimo, double limite, bool gozo) const;

    TDateTime inicialFerias, finalFerias, abono, inicialCalculo, finalCalculo;
    double diasFerias = 0, diasAbono = 0;
    int64_t seqRecibo = 0;
    TDateTime inicioReal, finalReal, finalAbono;
    double diasFeriasMes = 0, diasAbonoMes = 0;
};

}
