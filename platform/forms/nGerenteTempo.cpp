/*
 * Counts time of use per company and activity. A one-second timer gives the elapsed time to
 * Passar, which adds it to the matching entry and to the total on the stopwatch. Once Intervalo
 * has gone by, Entregar calls the callback, which reads the entries and takes off what it has
 * stored. An event filter on the application sets the idle time back to zero at keys and mouse
 * events.
 */
#include "nGerenteTempo.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFrmMenu.h"
#include "nFrmVisual.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtilitarios.h"
#include <QApplication>
#include <QLabel>
#include <QScopeGuard>
#include <QStatusBar>

namespace {

/// That of the form with the focus or, under a dialog, of the tab in front.
const TnDM *ModuloEmUso()
{
    const TnFrmVisual *externo = nullptr;
    for (const QWidget *parte = QApplication::focusWidget(); parte; parte = parte->parentWidget())
        if (const auto *form = dynamic_cast<const TnFrmVisual *>(parte))
            externo = form; // details and searches belong to the work that has opened them
    if (!externo && MainForm())
        externo = MainForm()->FormAtivo();
    return externo ? &externo->Modulo() : nullptr;
}

}

TnGerenteTempo &GerenteTempo() { return TnSingleton<TnGerenteTempo>::GetInstance(); }

TnGerenteTempo::TnGerenteTempo()
{
    connect(&relogio, &QTimer::timeout, this, [this] { Tique(); });
}

TnGerenteTempo::~TnGerenteTempo() { delete cronometro; }

void TnGerenteTempo::SetOnGravarTempo(std::function<void(TnGerenteTempo &)> gravar)
{
    aoGravar = std::move(gravar);
    // Without a QApplication there are no windows or input to follow: the callback is kept, but
    // time then passes only through calls of Passar.
    if (!qobject_cast<QApplication *>(QCoreApplication::instance()))
        return;
    if (!aoGravar) {
        relogio.stop();
        qApp->removeEventFilter(this);
    } else if (!relogio.isActive()) {
        // Swapping one callback for another leaves the running clock alone, so the second under
        // way is not lost.
        relogio.start(1000);
        desdeOTique.start();
        qApp->installEventFilter(this);
    }
}

bool TnGerenteTempo::eventFilter(QObject *, QEvent *evento)
{
    const QEvent::Type tipo = evento->type();
    if (tipo == QEvent::KeyPress || tipo == QEvent::MouseButtonPress || tipo == QEvent::MouseMove || tipo == QEvent::Wheel)
        semUso = 0;
    return false;
}

void TnGerenteTempo::SetModo(TnModo novo)
{
    modo = novo;
    // Leaving the fixed mode empties this, and Passar asks EmUso again at each tick.
    fixado = novo == ContaSempreConfigurado ? std::optional(EmUso()) : std::nullopt;
}

TnGerenteTempo::TnTempoUso TnGerenteTempo::EmUso() const
{
    TnTempoUso uso{VarToIntDef(Selecao().Param(PegarProduto() == 0 ? "CodigoEmpresa" : "CodigoEscrit")), 0};
    if (const TnDM *modulo = ModuloEmUso()) {
        uso.Atividade = modulo->GetAtividade();
        if (OnPegarAtividade)
            OnPegarAtividade(*modulo, uso.Atividade);
    }
    return uso;
}

void TnGerenteTempo::Tique()
{
    try {
        // restart() gives the time really elapsed, so a late tick loses nothing. Exceptions are
        // caught here because they must not run through Qt's event loop.
        Passar(desdeOTique.restart(), QApplication::activeWindow());
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
}

void TnGerenteTempo::Passar(int64_t milissegundos, bool naFrente)
{
    const bool pausa = modo == Automatico && tempoOcioso > 0;
    // Only the part before the idle limit counts: with a limit of 300000, 299500 idle and a tick
    // of 1000, 500 are counted, and 0 at the next tick.
    const int64_t contados = pausa ? std::clamp<int64_t>(tempoOcioso - semUso, 0, milissegundos) : milissegundos;
    semUso += milissegundos;
    if (naFrente && modo != PararContagem && contados > 0) {
        const TnTempoUso uso = fixado ? *fixado : EmUso();
        auto achado =
            std::ranges::find_if(tempos, [&](const TnTempoUso &t) { return t.Empresa == uso.Empresa && t.Atividade == uso.Atividade; });
        if (achado == tempos.end())
            achado = tempos.insert(achado, uso);
        achado->Milissegundos += contados;
        total += contados;
        MostrarCronometro();
    }
    if ((semEntrega += milissegundos) >= Intervalo)
        Entregar();
}

void TnGerenteTempo::Entregar()
{
    semEntrega = 0;
    // The callback is tested first, or the flag would stay set with nobody to clear it. The flag
    // stops a second delivery while the callback is still running.
    if (!aoGravar || std::exchange(entregando, true))
        return;
    const auto fim = qScopeGuard([this] { entregando = false; });
    aoGravar(*this);
    // Entries with time left stay for the next delivery; if the callback throws, this step is
    // skipped and they stay too.
    std::erase_if(tempos, [](const TnTempoUso &tempo) { return tempo.Milissegundos == 0; });
}

void TnGerenteTempo::Mostrartempodeusoatual()
{
    // The QPointer becomes null with the deletion, so the next call makes a new label.
    if (cronometro)
        delete cronometro;
    else if (MainForm())
        MainForm()->statusBar()->addPermanentWidget(cronometro = new QLabel);
    MostrarCronometro();
}

void TnGerenteTempo::MostrarCronometro()
{
    if (cronometro)
        cronometro->setText("Tempo de uso: " + ConverteSegundoEmHoraStr(total / 1000));
}
