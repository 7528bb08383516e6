#pragma once
#include <QColor>

class QApplication;

/// The look of every window: one palette, one set of distances. Widgets take colours and sizes from here and set none of
/// their own, so that the whole program changes together and follows the screen's scale.
namespace Estilo {

inline const QColor Destaque(0x1F, 0x6F, 0xB2);       ///< selection, focus, the current row
inline const QColor Fundo(0xF5, 0xF6, 0xF8);          ///< windows
inline const QColor Papel(0xFF, 0xFF, 0xFF);          ///< where one types and reads
inline const QColor Faixa(0xF0, 0xF4, 0xF8);          ///< every second row
inline const QColor LinhaAtual(0xCB, 0xE2, 0xF7);     ///< row of a grid where one works
inline const QColor LinhaEscolhida(0xE1, 0xEA, 0xF3); ///< other chosen rows, and the current one of a grid without focus
inline const QColor Linha(0xD5, 0xDA, 0xE0);          ///< borders
inline const QColor Texto(0x22, 0x2B, 0x36);
inline const QColor TextoFraco(0x6B, 0x76, 0x84);  ///< hints, disabled fields, descriptions beside codes
inline const QColor Erro(0xC0, 0x39, 0x2B);        ///< refused fields and inactive rows
inline const QColor Obrigatorio(0xFF, 0xFB, 0xEA); ///< background of an empty field that must be filled in

constexpr int Margem = 12;
constexpr int Espaco = 8;

void Aplicar(QApplication &programa);

}
