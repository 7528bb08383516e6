/*
 * Paints the window seen during startup straight from two virtual methods, the name and the lines
 * below it, plus the latest progress text. MostrarTexto stores that text and draws it at once,
 * because a program that is busy starting doesn't get back to its event loop.
 */
#include "nFrmSplash.h"
#include "nEstilo.h"
#include "nPrograma.h"
#include <QApplication>
#include <QPainter>
#include <QScreen>

TnFrmSplashMirvane::TnFrmSplashMirvane() : QWidget(nullptr, Qt::SplashScreen)
{
    setFixedSize(469, 333);
    move(screen()->availableGeometry().center() - rect().center());
}

QString TnFrmSplashMirvane::GetAppName() const { return QApplication::applicationDisplayName(); }

void TnFrmSplashMirvane::MostrarTexto(const QString &texto)
{
    andamento = texto;
    repaint();
    // Lets the window system's events through but holds back keys and clicks, so nothing can be
    // operated while the program is half started.
    QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void TnFrmSplashMirvane::paintEvent(QPaintEvent *)
{
    constexpr int Borda = 32;
    QPainter pintor(this);
    pintor.fillRect(rect(), Estilo::Destaque);
    const QRect dentro = rect().adjusted(Borda, Borda, -Borda, -Borda);
    QFont letra = font();
    letra.setPixelSize(26);
    pintor.setFont(letra);
    pintor.setPen(Estilo::Papel);
    QRect usado;
    // usado receives the height the wrapped name really took: a name of 60 pixels puts the list 80
    // below the top.
    pintor.drawText(dentro, Qt::AlignLeft | Qt::AlignTop | Qt::TextWordWrap, GetAppName(), &usado);

    letra.setPixelSize(14);
    pintor.setFont(letra);
    pintor.drawText(dentro.adjusted(0, usado.height() + 20, 0, 0), Qt::AlignLeft | Qt::AlignTop, GetListaSplashItens().join(u'\n'));
    letra.setPixelSize(12);
    pintor.setFont(letra);
    pintor.setOpacity(0.8);
    pintor.drawText(dentro, Qt::AlignLeft | Qt::AlignBottom, andamento);
    pintor.drawText(dentro, Qt::AlignRight | Qt::AlignBottom, PegarVersaoProduto());
}

TnFrmSQLSplash::TnFrmSQLSplash()
{
    setFixedSize(700, 467);
    // The base has centred its own smaller size; without a second move this one would sit about
    // 115 pixels too far right and 67 too low.
    move(screen()->availableGeometry().center() - rect().center());
}

QString TnFrmSQLSplash::GetAppName() const { return "EXECUTOR DE COMANDOS SQL"; }

QStringList TnFrmSQLSplash::GetListaSplashItens() const
{
    return QString("Financeiro;Contabilidade;Arquivos Magnéticos;Protocolo;Inventário;Controle Organizacional;"
                   "Importador e Exportador Padrão;Editor de Planilhas;Gerador de Relatórios")
        .split(u';');
}
