#pragma once
#include <cstdint>

/// The vocabulary of the financial module. Tables store the number of a value.
namespace nFprTipos {

/// Situation of a document, title or instalment.
enum TSituacaoDoc : uint8_t { sdAbertaLoc, sdAberto, sdParcial, sdQuitado, sdNegociado, sdCancelado };

/// What a currency is: money, or an index that adjusts amounts.
enum TnTipoMoeda : uint8_t { tmGeral = 1, tmSelic = 2, tmTR = 8, tmINPC = 9, tmIGPM = 10, tmCUB = 11 };
/// The period that one quotation holds for.
enum TnTipoCotacao : uint8_t { coNenhuma, coDiaria, coMensal, coBimestral, coTrimestral, coQuadrimestral, coSemestral, coAnual };

}
