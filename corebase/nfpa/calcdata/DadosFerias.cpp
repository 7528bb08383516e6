/*
 * Works out how many days of a vacation and of its abono fall within a calculation period. The
 * constructor of the control object and its setters store their value and then run Calcular, which
 * derives the real start and end and both day counts afresh. The plain records beside it just
 * store what they are given.
 */
#include "DadosFerias.h"
#include "nFpaDatasFeriasUtil_U.h"
#include <algorithm>

namespace DadosFerias {

TDadosFerias::TDadosFerias(TDateTime inicialPerAquis, TDateTime finalPerAquis, TDateTime ferias, TDateTime inicialFerias,
                           TDateTime finalFerias, TDateTime inicialOrig, TDateTime finalOrig, TDateTime abono, TDateTime finalAbono,
                           int64_t seqRecibo, double reducao)
    : DataInicialPerAquis(inicialPerAquis), DataFinalPerAquis(finalPerAquis), DataFerias(ferias), DataInicialFerias(inicialFerias),
      DataFinalFerias(finalFerias), DataInicialFeriasOrig(inicialOrig), DataFinalFeriasOrig(finalOrig), DataAbono(abono),
      DataFinalAbono(finalAbono), SeqReciboFerias(seqRecibo), PercentualReducao(reducao)
{}

TDadosFeriasEvDcto::TDadosFeriasEvDcto(const TDadosFerias &f, int64_t perCalculo, int64_t evento, int64_t profTipoAula, double base,
                                       double referencia, double valor)
    : TDadosFerias(f.DataInicialPerAquis, f.DataFinalPerAquis, f.DataFerias, f.DataInicialFerias, f.DataFinalFerias,
                   f.DataInicialFeriasOrig, f.DataFinalFeriasOrig, f.DataAbono, f.DataFinalAbono, f.SeqReciboFerias, f.PercentualReducao),
      CodigoPerCalculo(perCalculo), CodigoEvento(evento), CodigoProfTipoAula(profTipoAula), Base(base), Referencia(referencia), Valor(valor)
{}

TControleFerias::TControleFerias(TDateTime inicialFerias, TDateTime finalFerias, TDateTime inicialOrig, TDateTime finalOrig,
                                 TDateTime abono, TDateTime inicialCalculo, TDateTime finalCalculo, double diasFerias, double diasAbono,
                                 int64_t seqRecibo, double reducao)
    : DataInicialFeriasOrig(inicialOrig), DataFinalFeriasOrig(finalOrig), PercentualReducao(reducao), inicialFerias(inicialFerias),
      finalFerias(finalFerias), abono(abono), inicialCalculo(inicialCalculo), finalCalculo(finalCalculo), diasFerias(diasFerias),
      diasAbono(diasAbono), seqRecibo(seqRecibo)
{
    Calcular();
}

void TControleFerias::SetDataInicialFerias(TDateTime data)
{
    inicialFerias = data;
    // Only moves the abono later: when the start goes from the 1st to the 5th, an abono on the 1st
    // goes along, while one on the 21st stays.
    abono = std::max(abono, data);
    Calcular();
}

void TControleFerias::SetDataAbono(TDateTime data)
{
    abono = std::max(data, inicialFerias);
    // The line above has already pulled the date up to the vacation's start, so days left here
    // would count as sold. A later valid date doesn't bring them back; SetDiasAbono has to.
    if (data < inicialFerias)
        diasAbono = 0;
    Calcular();
}

void TControleFerias::Calcular()
{
    // The first day counts too: 10 days from the 1st end on the 10th. With 0 days the end falls a
    // day before the abono, which leaves the real start below at the vacation's first day.
    finalAbono = abono + (diasAbono - 1);
    diasAbonoMes = PegarDiasNoMes(abono, finalAbono, diasAbono, false);
    // The abono comes first or last.
    inicioReal = abono == inicialFerias ? finalAbono + 1 : inicialFerias;
    finalReal = abono > inicialFerias ? abono - 1 : finalFerias;
    diasFeriasMes = PegarDiasNoMes(inicioReal, finalReal, diasFerias, true);
}

double TControleFerias::PegarDiasNoMes(TDateTime primeiro, TDateTime ultimo, double limite, bool gozo) const
{
    const TDateTime de = std::max(primeiro, inicialCalculo), ate = std::min(ultimo, finalCalculo);
    const int fora = !gozo ? 0 : nFpaDatasFeriasUtil_U::TnFpaDatasFeriasUtil::PegarDiasDesconsiderar(DataDesconsiderar, de, ate);
    // A vacation from 20 January to 8 February gives 8 days in February. Without overlap the
    // difference is negative and becomes 0.
    return std::min(std::max(double(ate.Trunc() - de.Trunc() + 1 - fora), 0.0), limite);
}

}
