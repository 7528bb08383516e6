/*
 * Edits the rows of a registry in a grid whose open cell holds a TnFraControle. The grid calls
 * back through the hooks set in the constructor to make, store or give up that control, and to
 * pass the last row or handle a key. The form's overrides work on the same control through editor,
 * which is null while no cell is open. What is typed goes first from the control to the field and
 * then, when the row is left, to the dataset by Gravar().
 */
#include "nFrmCadGrid.h"
#include "nCampoNaTela.h"
#include "nDBGrid.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nFraControle.h"
#include "nUtil.h"
#include <QApplication>
#include <QKeyEvent>

TnFrmCadGrid::TnFrmCadGrid(TnDM &modulo, QWidget *pai) : TnFrmCadastro(modulo, pai), grid(new TnDBGrid)
{
    grid->Inativo = Formulario().Inativo;
    grid->OnDrawColumnCell = Formulario().DesenharCelula;
    grid->Editores.PodeAlterar = [this](const TField &campo) { return Cadastro().PodeAlterarEnabled(campo); };
    grid->Editores.Criar = [this](TField &campo, QWidget *celula) {
        editor = new TnFraControle(Cadastro(), campo, celula, true);
        return editor.data();
    };
    // The casts here and in Desistir hold only because Criar makes nothing but TnFraControle.
    grid->Editores.Gravar = [](TField &, QWidget &controle) {
        if (!static_cast<TnFraControle &>(controle).Confirmar())
            throw EAbort(); // the control has said why
    };
    grid->Editores.Desistir = [](QWidget &controle) { return static_cast<TnFraControle &>(controle).DesistirDoDigitado(); };
    // The bare throw raises again the exception being handled, so this hook may only be called
    // from within a catch block; elsewhere it would end the program.
    grid->AoFalhar = [this](const std::exception &) { Executar([] { throw; }); };
    grid->AoPassarDoFim = [this] {
        // Where the master's link fixes the whole key there is room for one row: with it stored,
        // cabe is false and Enter only lets go of the row.
        const bool cabe = !Unica() || (Dados().IsEmpty() && !Dados().Editando());
        const bool outra = cabe && Dados().AutoInsert && Cadastro().ActionFormLigada(nActFInserir);
        if (!(outra ? Inserir() : LargarLinha())) // also where no row follows, this one is done
            Abort();                              // the cursor stays in the cell that was refused
    };
    grid->OnKeyDown = [this](QKeyEvent &tecla) { return Tecla(tecla); };
    Montar(grid);
    grid->SetDataSet(&Dados(), modulo.ClassName());
}

// Left to the base class, the grid would go only after editor and the overrides of this class had
// gone.
TnFrmCadGrid::~TnFrmCadGrid()
{
    delete grid; // an open cell still speaks to this form while it closes
}

bool TnFrmCadGrid::Tecla(QKeyEvent &tecla)
{
    // With the details beside the rows, the keys that leave a row lead there.
    if (tecla.key() == Qt::Key_Backtab && AoVoltar && grid->NoInicio()) {
        AoVoltar();
        return true;
    }
    const bool enter = tecla.key() == Qt::Key_Return || tecla.key() == Qt::Key_Enter;
    // Shift+A counts as text, Ctrl+N does not, so shortcuts neither begin a row nor bring up the
    // message.
    const bool texto =
        !tecla.text().isEmpty() && tecla.text()[0].isPrint() && !(tecla.modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier));
    const bool abre = tecla.key() == Qt::Key_F4 && !tecla.modifiers();
    if ((enter || texto || abre) && Dados().Active() && Dados().IsEmpty() && !Dados().Editando()) {
        // What is typed into an empty grid begins its first row.
        grid->AoPassarDoFim();
        // The key was meant for a cell that did not exist yet, so it is sent again to the one now
        // open: a 5 begins the row and stands in it. Enter only begins the row.
        if (QWidget *celula = QApplication::focusWidget(); !enter && celula && celula != grid && Dados().Editando())
            QApplication::sendEvent(celula, &tecla);
        return true;
    }
    if (texto && !tecla.text()[0].isSpace() && DizerQueNaoMuda())
        return true;
    if (Formulario().LarguraMestre <= 0)
        return false;
    // In row 3 of 5 Enter stays with the grid, in row 5 or a new one it leads to the details; Tab
    // does so from any row.
    const bool noFim = Dados().State() == dsInsert || Dados().RecNo() == Dados().RecordCount();
    if (!(enter && noFim) && tecla.key() != Qt::Key_Tab)
        return false;
    return (!Dados().Editando() || Gravar()) && FocarDetalhe();
}

/// What is typed over the code that a stored row is known by would be lost without a word.
bool TnFrmCadGrid::DizerQueNaoMuda()
{
    const TField *campo = grid->SelectedField();
    if (campo && campo->Descreve)
        campo = campo->Descreve;
    // The advice is to delete and insert, so it is given only where both are allowed.
    if (!campo || Dados().State() == dsInsert || Cadastro().PodeAlterarEnabled(*campo)
        || !SepararNomes(Cadastro().ChavePrimaria()).contains(campo->FieldName, Qt::CaseInsensitive)
        || !Cadastro().ActionFormLigada(nActFInserir) || !Cadastro().ActionFormLigada(nActFExcluir))
        return false;
    nShowMessage(QString("\"%1\" não muda em uma linha gravada. Para trocar, exclua a linha (Ctrl+Del) e inclua outra (Ctrl+N).")
                     .arg(campo->Caption()));
    return true;
}

bool TnFrmCadGrid::ConfirmarDigitacao()
{
    if (!editor || editor->ConfirmarESair())
        return true;
    // Asked again because the control may have been destroyed while it confirmed, which empties
    // the QPointer.
    if (editor)
        editor->setFocus();
    return false;
}

void TnFrmCadGrid::Desistir()
{
    if (editor)
        editor->Desistir();
}

bool TnFrmCadGrid::Digitando() const { return editor && editor->Digitando(); }

// True means the row is no longer being edited. An untouched new row is cancelled, not posted; a
// refused one stays open and gives false.
bool TnFrmCadGrid::LargarLinha()
{
    if (!Dados().Editando()) {
        FecharEditor();
        return true;
    }
    if (Alterada())
        return Gravar();
    FecharEditor();
    Dados().Cancel();
    return true;
}

void TnFrmCadGrid::FocarInicio()
{
    if (Digitando()) // what was refused in the open cell is typed anew
        return editor->setFocus();
    grid->setFocus();
    if (const TField *escolhido = grid->SelectedField();
        Dados().State() == dsEdit && escolhido && Cadastro().PodeAlterarEnabled(*escolhido))
        return;
    TField *primeiro = nullptr;
    // Goes on past fields for which CodigoDado holds, but keeps the first of them in case nothing
    // better follows: with A and B such fields and C not, C is chosen; without C, A.
    for (int i = 0; i < Dados().FieldCount() && (!primeiro || CodigoDado(*primeiro)); ++i)
        if (TField &campo = Dados().Fields(i);
            campo.Visible && campo.Definicao.Visible && Cadastro().PodeAlterarEnabled(campo) && !(primeiro && CodigoDado(campo)))
            primeiro = &campo;
    if (primeiro && Dados().State() == dsInsert)
        Focar(*primeiro);
    else if (primeiro)
        grid->SetSelectedField(*primeiro);
}

void TnFrmCadGrid::FecharEditor()
{
    // The exchange empties editor before the grid closes the cell, so whatever asks Digitando()
    // meanwhile finds no open control.
    if (editor)
        grid->FecharEditor(*std::exchange(editor, nullptr));
}

void TnFrmCadGrid::Focar(TField &campo)
{
    if (Digitando()) { // what was refused in the open cell comes first
        editor->setFocus();
        return;
    }
    FecharEditor();
    grid->setFocus();
    grid->SetSelectedField(campo);
    grid->AbrirCelula();
}

namespace {

[[maybe_unused]] const bool registrado = [] {
    for (const TnTipoForm tipo : {ntfCadGrid, ntfCadCxGrid})
        RegistrarFrm(tipo, FabricaFrm<TnFrmCadGrid>());
    RegistrarFrm("TnFrmCadGrid", FabricaFrm<TnFrmCadGrid>());
    RegistrarFrm("TnFrmCadGridInativo", FabricaFrm<TnFrmCadGridInativo>());
    return true;
}();

}
