#pragma once
#include "nDMMemoriaCalculo.h"
#include <map>

namespace nFpaDMMemoriaCalculo_U {

/// The items of the memory under which the calculation attaches its next lines; 0 for none.
struct TnFpaItensMemoria {
    int64_t IDRemunProv = 0, IDRemunProvSalBase = 0, IDRemunProvAdicional = 0, IDRemunProvMediaHoraExtra = 0, IDRemunProvMediaValorVar = 0;
    int64_t IDSindicato = 0, IDEvento = 0, IDEventoUtil = 0, IDBase = 0, IDRefer = 0, IDValor = 0, IDValorAvos = 0, IDCotacao = 0,
            IDPerCalc = 0;
    int64_t IDEventoValPagoResilicao = 0, IDEventoDifFer = 0, IDEventoDifAbono = 0, IDEventoINSSOUTCOMPL = 0, IDEventoINSS13OUTCOMPL = 0,
            IDEventoBsPIS = 0;
    int64_t IDEventoRemunResc = 0, IDEventoRemunRescBsCalc = 0, IDEventoRemunRescIntegral = 0, IDEventoRemunRescProporc = 0;
    int64_t IDEventoRemunCaged = 0, IDEventoRemunCagedBsCalc = 0, IDEventoRemunCagedIntegral = 0, IDEventoRemunCagedProproc = 0;
    int64_t IDEventoRemunSegDesemp = 0, IDEventoRemunSegDesempBsCalc = 0, IDEventoRemunSegDesempIntegral = 0,
            IDEventoRemunSegDesempProporc = 0, IDEventoRemunSegDesempAntPenul = 0;
    int64_t IDtbValores = 0, IDtbValoresDiv6 = 0, IDtbAvos = 0, IDtbValoresHora = 0, IDtbBases = 0, IDtbFixo = 0, IDtbReferencias = 0,
            IDtbMediasHora = 0, IDtbMediasValor = 0;
    int64_t IDtbValoresAcrescentarPropAdto13 = 0, IDtbValoresAcrescentarSemDesc13 = 0, IDtbRefBaseAcrescentar = 0,
            IDtbValorBaseAcrescentar = 0, IDtbValorRefAcrescentar = 0, IDtbValorRefBaseAcrescentar = 0, IDtbBasesAcrescentar = 0,
            IDtbReferenciasAcrescentar = 0, IDtbValoresAcrescentar = 0;
};

/// How the payroll's events were computed. The last three items under an event are its bases, its reference and its value.
class TnFpaDMMemoriaCalculo : public TnDMMemoriaCalculo, public TnFpaItensMemoria {
public:
    std::map<int64_t, int64_t> MemCalcMedias;
    void LimparMemCalculo() override;

    /// The whole text of an event; with a count of months, that of the average which was tried with them and not used.
    QStringList PegarDescrEvento(int64_t evento, int64_t filtro, int mesesMediaNaoUtilizadas);
    static QString MontarDescricaoMemoriaNaoUtilizada(int meses);
    /// That average's item under an event's; -1 without one.
    int64_t ApontarMediaPeloDivisor(int64_t id, int meses);

    QStringList PegarDescrBase(int64_t id, int64_t filtro);
    QStringList PegarDescrReferencia(int64_t id, int64_t filtro) { return ComTitulo("Referência: ", DoFim(id, 2), filtro); }
    QStringList PegarDescrValor(int64_t id, int64_t filtro) { return ComTitulo("Valor Evento: ", DoFim(id, 1), filtro); }
    QStringList PegarDescrValores(int64_t id, int64_t filtro);
    QStringList PegarItensMedia(int64_t id, int64_t filtro);

private:
    int64_t DoFim(int64_t id, size_t posicao);
    QStringList ComTitulo(const QString &titulo, int64_t id, int64_t filtro);
};

/// The one that all calculations share.
TnFpaDMMemoriaCalculo &MemCalc();
void DestroyMemCalc();

}
