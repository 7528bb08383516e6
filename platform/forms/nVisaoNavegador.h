#pragma once

class QWidget;
class TnNavegador;

/// Makes what shows a page of the web. The browser behind it is large: it is loaded when the first page is needed.
QWidget *CriarVisaoNavegador(TnNavegador &navegador);
