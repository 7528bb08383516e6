/*
 * Shows a report in a dialog, one page at a time. The constructor has it paginated first, since
 * the page list drives all that follows: IrPara points the sheet at an entry of that list, and
 * Ampliar sets the scale by which the sheet is both sized and painted. Rolar moves within a page
 * and turns to IrPara at its edges. Printing and PDF output start from the report itself, so
 * neither zoom nor current page affects them.
 */
#include "nFrmReport.h"
#include "nDesenhoPagina.h"
#include "nDialogos.h"
#include "nIconesAcao.h"
#include "nImpressao.h"
#include "nUtilArquivo.h"
#include <QAction>
#include <QLabel>
#include <QPainter>
#include <QPrintDialog>
#include <QPrinter>
#include <QPrinterInfo>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QShortcut>
#include <QToolBar>
#include <QVBoxLayout>

class TnFrmReport::TnFolha : public QWidget {
public:
    // Points into the report's Paginas, so that list must not be rebuilt while the sheet is on
    // screen.
    const TnPagina *Pagina = nullptr;
    double Escala = 1;

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter pintor(this);
        pintor.fillRect(rect(), Qt::white);
        // Pages are drawn in the units of Papel(); this is the factor by which Ampliar sizes the
        // widget, so the page fills it exactly.
        pintor.scale(Escala, Escala);
        DesenharPagina(pintor, *Pagina);
    }
};

TnFrmReport::TnFrmReport(TnRelatorio &relatorio, QWidget *pai) : QDialog(pai), relatorio(relatorio)
{
    relatorio.Paginar();
    setWindowTitle(relatorio.Titulo);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    auto *barra = new QToolBar;
    barra->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    barra->setIconSize({16, 16});
    // Each button catches its own exceptions, because they must not travel through Qt's event
    // loop.
    const auto botao = [&](const char *caption, const char *icone, const char *tecla, std::function<void()> executar) {
        QAction *acao = barra->addAction(IconeAcao(icone), caption, this, [executar] {
            try {
                executar();
            } catch (const std::exception &erro) {
                nShowException(erro);
            }
        });
        acao->setShortcut(QKeySequence(tecla));
        acao->setToolTip(QString("%1 (%2)").arg(caption, acao->shortcut().toString(QKeySequence::NativeText)));
    };
    botao("Imprimir", "imprimir", "Ctrl+P", [this] { Imprimir(); });
    botao("Salvar PDF", "gravar", "Ctrl+S", [this] { SalvarPDF(); });
    barra->addSeparator();
    botao("Primeira", "primeiro", "Home", [this] { IrPara(0); });
    botao("Anterior", "anterior", "Ctrl+PgUp", [this] { IrPara(pagina - 1); });
    barra->addWidget(posicao = new QLabel);
    posicao->setMargin(6);
    botao("Próxima", "proximo", "Ctrl+PgDown", [this] { IrPara(pagina + 1); });
    // The constructor's parameter hides the member and isn't captured, hence this->.
    botao("Última", "ultimo", "End", [this] { IrPara(int(this->relatorio.Paginas.size()) - 1); });
    barra->addSeparator();
    botao("Ampliar", "", "+", [this] { Ampliar(1.25); });
    botao("Reduzir", "", "-", [this] { Ampliar(0.8); });
    botao("Fechar", "cancelar", "Esc", [this] { reject(); });
    new QShortcut(Qt::Key_PageDown, this, [this] { Rolar(1); });
    new QShortcut(Qt::Key_PageUp, this, [this] { Rolar(-1); });

    rolagem = new QScrollArea;
    rolagem->setBackgroundRole(QPalette::Dark);
    rolagem->setAlignment(Qt::AlignCenter);
    rolagem->setWidget(folha = new TnFolha);
    auto *tudo = new QVBoxLayout(this);
    tudo->setContentsMargins(0, 0, 0, 0);
    tudo->setSpacing(0);
    tudo->addWidget(barra);
    tudo->addWidget(rolagem);
    // Fits the paper's width to the screen without enlarging it. The scale is still 1, so the
    // factor becomes the scale: on a screen 1000 wide, paper of 1000 gives (950 - 40) / 1000 =
    // 0.91.
    Ampliar(std::min(1.0, (screen()->availableSize().width() * 0.95 - 40) / relatorio.Papel().width()));
    IrPara(0);
    // The screen's limit comes last, so it wins over the width the toolbar asks for.
    resize((folha->size() + QSize(80, 80)).expandedTo(barra->sizeHint()).boundedTo(screen()->availableSize() * 0.95));
    rolagem->setFocus();
}

void TnFrmReport::IrPara(int indice)
{
    // A page outside the list is ignored, so "Anterior" on the first page and "Próxima" on the
    // last do nothing.
    if (indice < 0 || indice >= int(relatorio.Paginas.size()))
        return;
    pagina = indice;
    folha->Pagina = &relatorio.Paginas[size_t(pagina)];
    folha->update();
    rolagem->verticalScrollBar()->setValue(0);
    posicao->setText(QString("%1 de %2").arg(Pagina()).arg(relatorio.Paginas.size()));
}

/// Through the page, and at its edge on to the next.
void TnFrmReport::Rolar(int sentido)
{
    QScrollBar *barra = rolagem->verticalScrollBar();
    const int onde = barra->value(), antes = pagina;
    // The scroll bar keeps values within its range, so one that hasn't moved was at the edge. With
    // a maximum of 300, a step down from 300 stays at 300 and leads to the next page.
    barra->setValue(onde + sentido * barra->pageStep());
    if (barra->value() == onde)
        IrPara(pagina + sentido);
    // IrPara starts at the top, but whoever scrolls back expects the end of the previous page.
    if (pagina < antes)
        barra->setValue(barra->maximum());
}

void TnFrmReport::Ampliar(double fator)
{
    // The steps 1.25 and 0.8 undo each other except at the limits: from 3.5, enlarging stops at
    // 4.0, and reducing then gives 3.2.
    folha->Escala = std::clamp(folha->Escala * fator, 0.4, 4.0);
    folha->setFixedSize((relatorio.Papel() * folha->Escala).toSize());
}

void TnFrmReport::Imprimir()
{
    QPrinter impressora(QPrinterInfo::printerInfo(PegarImpressoraPadrao()), QPrinter::HighResolution);
    impressora.setPageSize(QPageSize(QPageSize::A4));
    QPrintDialog pergunta(&impressora, this);
    pergunta.setMinMax(1, int(relatorio.Paginas.size()));
    if (pergunta.exec() == QDialog::Accepted)
        ImprimirRelatorio(relatorio, impressora);
}

void TnFrmReport::SalvarPDF()
{
    // A slash in the title would read as a folder: "05/2020" becomes "05-2020".
    const QString arquivo =
        SelecionarArquivo("Salvar PDF", "PDF (*.pdf)", true, NomeArquivoSeguro(QString(relatorio.Titulo).replace('/', '-')) + ".pdf");
    if (!arquivo.isEmpty())
        EmitirRelatorio(relatorio, {TnDestinoRelatorio::PDF, arquivo});
}
