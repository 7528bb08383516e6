#pragma once
#include "nRelatorio.h"

class QFont;
class QPainter;

/// Draws a page in its own units; the painter's scale makes them those of the screen or printer.
void DesenharPagina(QPainter &pintor, const TnPagina &pagina);
/// The letters of reports. A program without windows gets here what fonts need.
QFont FonteRelatorio(int tamanho, bool negrito);
