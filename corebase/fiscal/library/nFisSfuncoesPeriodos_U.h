#pragma once
#include "nDateTime.h"

// Names and numbers of periods, and the dates at which layouts change.
namespace nFisSfuncoes_U {

// Names for a column of each period.
QString NomeFieldMesAno(TDateTime data);       ///< "Mar2024"
QString NomeFieldTrimestreAno(TDateTime data); ///< "1Trimestre2024"

QString MesExtenso(TDateTime data);              ///< "Março"
QString PegarDescricaoTrimestre(TDateTime data); ///< "1º Trimestre"
QString PegarDescricaoSemestre(TDateTime data);  ///< "1º Semestre"
/// Of 1, 2 and 3: "Decendial", "Quinzenal", "Mensal". Else empty.
QString GetDescrPeriodoApuracao(int64_t periodo);
/// The first day of the month before.
TDateTime PegarDataApuracaoAnterior(TDateTime data);

// From 1.
int GetNumeroQuinzena(TDateTime data);
int GetNumeroDecendio(TDateTime data);
int GetNumeroTrimestre(TDateTime data);
/// Weeks begin on Sunday.
int GetNumeroSemanaDoMes(TDateTime data);

QString GetVersaoNFE(TDateTime data);
bool EhLeiauteICMSMG902(TDateTime data);
bool EhPeriodoNovaApuracaoDIFALFCP(TDateTime data);
QString PegarVersaoECF(TDateTime data);
TDateTime PegarCompetenciaECF(TDateTime data);

}
