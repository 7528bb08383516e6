#include "nFisFMLctoFisDigCFOP_U.h"
#include "nFisDMLctoFisDigCFOP_U.h"
#include "nFraControle.h"
#include "nSugestoes.h"
#include <QAction>
#include <QApplication>
#include <QDialog>
#include <QToolBar>

namespace nFisFMLctoFisDigCFOP_U {
namespace {

[[maybe_unused]] const bool registrado = (RegistrarFrm("TnFisFMLctoFisDigCFOP", FabricaFrm<TnFisFMLctoFisDigCFOP>()), true);

/// Hears all keys of the program. The form's own filter, which knows its tabs, would take those of other windows for its own.
struct TnOuvinteTeclas : QObject {
    TnOuvinteTeclas(QWidget &form, bool &teclou) : QObject(&form), Form(form), Teclou(teclou) { qApp->installEventFilter(this); }
    bool eventFilter(QObject *objeto, QEvent *evento) override
    {
        if (evento->type() == QEvent::KeyPress && Form.isAncestorOf(qobject_cast<QWidget *>(objeto)))
            Teclou = true;
        return false;
    }
    QWidget &Form;
    bool &Teclou;
};

}

TnFisFMLctoFisDigCFOP::TnFisFMLctoFisDigCFOP(TnDM &modulo, QWidget *pai) : TnFrmCadScrollBox(modulo, pai)
{
    QAction *vao = Barra()->actions().end()[-2]; // the buttons end before the gap and the row's state
    QAction *recalcular =
        CriarAcao("Recalcular", "Recalcular o valor do campo atual", "Ctrl+Enter", [this] { actRecalcularCampoExecute(); });
    Barra()->insertSeparator(vao);
    Barra()->insertAction(vao, recalcular);
    new TnOuvinteTeclas(*this, teclou);
}

void TnFisFMLctoFisDigCFOP::actRecalcularCampoExecute()
{
    for (int i = 0; i < Dados().FieldCount(); ++i) {
        TField &campo = Dados().Fields(i);
        TnFraControle *controle = PegarFraControl(campo);
        if (!controle || !controle->isAncestorOf(window()->focusWidget()) || !campo.Definicao.OnEnter
            || !Cadastro().PodeAlterarEnabled(campo))
            continue;
        controle->Desistir();
        Dados().Edit();
        const TnSugestoes::TnPedida pedida;
        campo.Clear();
        campo.Definicao.OnEnter(campo);
        controle->SelecionarConteudo();
    }
}

void TnFisFMLctoFisDigCFOP::FocarInicio()
{
    auto *fiscal = dynamic_cast<nFisDMLctoFisDigCFOP_U::TnFisDMLctoFisDigCFOP *>(&Cadastro());
    if (fiscal && Dados().State() == dsInsert && !Dados().Modified())
        Executar([fiscal] { fiscal->IniciouNova(); });
    TnFrmCadScrollBox::FocarInicio();
}

/// The first two fields are the company and the document's key, which every new row has.
bool TnFisFMLctoFisDigCFOP::TemDigitado() const
{
    for (int i = 2; i < Dados().FieldCount(); ++i)
        if (const TField &campo = Dados().Fields(i);
            campo.Definicao.Visible && !campo.Descreve && Cadastro().PodeAlterarEnabled(campo) && !campo.IsNull())
            return true;
    return false;
}

bool TnFisFMLctoFisDigCFOP::PodeFechar()
{
    if (qobject_cast<QDialog *>(window()) && Dados().State() == dsInsert && !Digitando() && !(teclou && TemDigitado()))
        Dados().Cancel();
    return TnFrmCadScrollBox::PodeFechar();
}

}
