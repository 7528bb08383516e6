#pragma once
#include "nRelatorio.h"
#include <QDialog>

class QLabel;
class QScrollArea;

/// The preview of a report, one page at a time; from here it is printed or saved as a PDF file.
class TnFrmReport : public QDialog {
public:
    explicit TnFrmReport(TnRelatorio &relatorio, QWidget *pai = nullptr);

    int Pagina() const { return pagina + 1; }

private:
    class TnFolha;
    void IrPara(int indice);
    void Rolar(int sentido);
    void Ampliar(double fator);
    void Imprimir();
    void SalvarPDF();

    TnRelatorio &relatorio;
    QScrollArea *rolagem;
    TnFolha *folha;
    QLabel *posicao;
    int pagina = 0;
};
