/*
 * Shows one large photo at a time and goes round through them by buttons, keys or a timer.
 * Executar opens the list of rows without their pictures and moves to the one asked for; Avancar
 * changes the position, and MostrarFoto then fetches that single picture. The timer takes the same
 * path as the button for the next photo. SetFrmFoto supplies the frame to draw on, and without it
 * nothing is fetched.
 */
#include "zIriDPAmpliarFotos_U.h"
#include "nLeitorSQL.h"
#include "nUtilDB.h"
#include <QPushButton>
#include <QShortcut>

using namespace nFrmFotoAmpliada_U;

namespace zIriDPAmpliarFotos_U {

void TnMobDPAmpliarFotos::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    QObject::connect(&nTimer, &QTimer::timeout, [this] { DoProximaFoto(); });
}

void TnMobDPAmpliarFotos::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParam::DepoisConfigurar(form);
    // An interval that is empty, zero or negative becomes 5 seconds.
    const int64_t segundos = VarToIntDef(PegarValorCampo("OPCAOSISTEMA", "TEMPOEXIBIRFOTO"));
    nTimer.setInterval(std::chrono::seconds(segundos > 0 ? segundos : 5));
    form.FindAction("ActionExecutar")->SetVisible(false);
    form.CriarToolButton("Exibir Slides", "Exibir Slides", "Ctrl+E", [this] { DoExibirSlides(); }, "executar");
    form.CriarToolButton("Parar Slides", "Parar Slides", "Ctrl+P", [this] { DoPararSlides(); }, "cancelar");
}

void TnMobDPAmpliarFotos::SetFrmFoto(TnFrmFotoAmpliada &frm)
{
    frmFoto = &frm;
    frm.SetDatasource(&FCdsFoto);
    const auto ligar = [&](QPushButton *botao, int passo, const QList<QKeySequence> &teclas) {
        auto *atalho = new QShortcut(&frm);
        atalho->setKeys(teclas);
        // Keys click the button instead of moving by themselves, so both ways share one path.
        QObject::connect(atalho, &QShortcut::activated, botao, &QPushButton::click);
        QObject::connect(botao, &QPushButton::clicked, [this, passo] { Avancar(passo); });
    };
    ligar(frm.btnAnterior, -1, {Qt::Key_PageUp, Qt::Key_Left, Qt::Key_Up});
    ligar(frm.btnProxima, 1, {Qt::Key_PageDown, Qt::Key_Right, Qt::Key_Down});
    // Queued, so that the form is closed only after the shortcut, which belongs to the frame, has
    // finished its signal.
    QObject::connect(new QShortcut(Qt::Key_Escape, &frm), &QShortcut::activated, &frm, [this] { Form()->Fechar(); }, Qt::QueuedConnection);
    frm.btnProxima->setFocus();
}

void TnMobDPAmpliarFotos::DoFormDestroy()
{
    // The timer belongs to the module and not to the form, so it is stopped before the frame is
    // forgotten; MostrarFoto does nothing once the pointer is null.
    DoPararSlides();
    frmFoto = nullptr;
    TnDMPowerParam::DoFormDestroy();
}

void TnMobDPAmpliarFotos::Executar()
{
    TnDMPowerParam::Executar();
    // The rows are read once; running again only looks for another photo among them.
    if (!FCdsFoto.Active()) {
        FCdsFoto.CommandText = RetirarColuna(Param("pSqlFotoGrande").AsString(), "FOTOGRANDE");
        FCdsFoto.Open();
    }
    const int64_t pedida = Param("pIdFoto").AsInteger();
    // Without a number, or with one that isn't there, the first photo is shown.
    if (pedida == 0 || !FCdsFoto.Locate("SEQ", pedida))
        FCdsFoto.First();
    MostrarFoto();
}

void TnMobDPAmpliarFotos::Avancar(int passo)
{
    if (!FCdsFoto.Active() || FCdsFoto.IsEmpty())
        return;
    const int total = FCdsFoto.RecordCount();
    // Positions count from 1. Of 4 photos, a step back from 1 gives (0 - 1 + 4) % 4 + 1 = 4, and a
    // step on from 4 gives 8 % 4 + 1 = 1. Adding the total keeps the remainder from being
    // negative.
    FCdsFoto.SetRecNo((FCdsFoto.RecNo() - 1 + passo + total) % total + 1);
    MostrarFoto();
}

void TnMobDPAmpliarFotos::MostrarFoto()
{
    if (!frmFoto || FCdsFoto.IsEmpty())
        return;
    QByteArray foto;
    try {
        // By its position: two photos of a property may have one number.
        const QString sql = Param("pSqlFotoGrande").AsString() + QString(" {LIMIT(%1, 1)}").arg(FCdsFoto.RecNo() - 1);
        // For the third row the statement ends in LIMIT(2, 1). This finds the right picture only
        // if the statement gives its rows in the same order each time.
        foto = ExecutarSQL(sql)->FieldByName("FOTOGRANDE").AsBytes();
    } catch (const Exception &) {
        // Its place stays empty, and the show goes on.
    }
    // After a failed read this passes an empty array, which also clears the photo shown before.
    frmFoto->SetFoto(foto);
}

N_CLASSE(TnMobDPAmpliarFotos);

}
