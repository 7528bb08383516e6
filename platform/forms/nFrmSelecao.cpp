/*
 * Asks for a module's keys in a panel with "Ok" and "Cancelar". "Ok" and the end of typing in the
 * panel both lead to Confirmar, through Executar, so that an error becomes a message and the form
 * stays open. The form registers under its class name, by which CriarFrm finds it.
 */
#include "nFrmSelecao.h"
#include "nDMSelecao.h"
#include "nEstilo.h"
#include "nPainelCampos.h"
#include <QDialog>
#include <QHBoxLayout>
#include <QPushButton>
#include <QToolBar>

TnFrmSelecao::TnFrmSelecao(TnDM &modulo) : TnFrmVisual(modulo)
{
    Barra()->hide();
    painel = new TnPainelCampos(static_cast<TnDMSelecao &>(modulo));
    painel->AoTerminar = [this] { Executar([this] { Confirmar(); }); };
    Corpo()->addWidget(painel, 1);
    auto *botoes = new QHBoxLayout;
    botoes->setSpacing(Estilo::Espaco);
    botoes->addStretch();
    auto *ok = new QPushButton("Ok"), *cancelar = new QPushButton("Cancelar");
    botoes->addWidget(ok);
    botoes->addWidget(cancelar);
    Corpo()->addLayout(botoes);
    connect(ok, &QPushButton::clicked, this, [this] { Executar([this] { Confirmar(); }); });
    // The cast isn't checked: the form has to stand in a QDialog, as MostrarModal provides.
    connect(cancelar, &QPushButton::clicked, this, [this] { static_cast<QDialog *>(window())->reject(); });
}

QSize TnFrmSelecao::sizeHint() const
{
    // One key below the other.
    const int chaves = static_cast<TnDMSelecao &>(Modulo()).Dados().FieldCount(), linha = fontMetrics().height() + 18;
    // Two rows more than there are keys leave room for the buttons: three keys at 34 pixels a row
    // make 5 * 34 = 170, plus margins.
    return {linha * 15, (chaves + 2) * linha + 2 * Estilo::Margem};
}

/// Where something is missing, or at the period: the company that is chosen already changes less often.
void TnFrmSelecao::Iniciar()
{
    painel->FocarPrimeiro();
    TnClientDataSet &dados = static_cast<TnDMSelecao &>(Modulo()).Dados();
    // The first pass looks for an empty field anywhere, so one at the end wins over a date at the
    // start. The second takes the first date; without one, the focus stays on the first field.
    for (const bool falta : {true, false})
        for (int i = 0; i < dados.FieldCount(); ++i)
            if (TField &campo = dados.Fields(i); falta ? campo.IsNull() : campo.DataType == ftDate)
                return painel->Focar(campo);
}
void TnFrmSelecao::Focar(TField &campo) { painel->Focar(campo); }

void TnFrmSelecao::Confirmar()
{
    if (!painel->Confirmar())
        return;
    // If this throws, AoFechar isn't reached.
    static_cast<TnDMSelecao &>(Modulo()).Confirmar();
    AoFechar();
}

namespace {

[[maybe_unused]] const bool registrado = [] {
    RegistrarFrm("TnFrmSelecao", FabricaFrm<TnFrmSelecao>());
    return true;
}();

}
