/*
 * Gives the keying modules their common base: a dataset emptied and filled in memory, a one-row
 * dataset of totals, and the form that shows both. IniciarDigitacao has to run first, since it
 * creates the fields, the second cursor and the row of totals that the other methods use. Totals
 * are matched by position from their declaration to the form.
 */
#include "nDMDigitacaoCtb.h"
#include "nConfirma.h"
#include "nTransacao.h"
#include "nUtilArquivo.h"

namespace nDMDigitacaoCtb {

// The old state is read before it is changed, so a nested guard finds true and leaves it true. The
// destructor puts things back even when an exception ends the block.
TnImportando::TnImportando(TnDMClientDataSet &modulo) : modulo(modulo), antes(modulo.Importacao())
{
    modulo.SetImportacao(true);
    modulo.nClientDataSet.DisableControls();
}

TnImportando::~TnImportando()
{
    modulo.nClientDataSet.EnableControls();
    modulo.SetImportacao(antes);
}

void EsvaziarModulos(std::initializer_list<const char *> classes)
{
    for (const char *classe : classes)
        if (auto *modulo = dynamic_cast<TnDMClientDataSet *>(FindGlobalDataModule(classe)); modulo && modulo->nClientDataSet.Active()) {
            // A record still being edited is given up first, so that the emptying doesn't meet a
            // pending change.
            modulo->nClientDataSet.Cancel();
            modulo->nClientDataSet.EmptyDataSet();
        }
}

void TnDMDigitacaoCtb::IniciarDigitacao(const QString &campos, const QString &caption, std::initializer_list<TnTotal> totais)
{
    // The declared fields must exist before the base class starts and the dataset opens.
    for (const auto &campo : TnDeclaracao::Ler(ClassName(), LerArquivo(":/" SUITE_BIBLIOTECA "/" + campos)).Fields)
        CriarCampo(nClientDataSet, campo);
    TnDMClientDataSet::Iniciar();
    AddFieldLookup(nClientDataSet);
    if (nClientDataSet.Caption.isEmpty())
        nClientDataSet.Caption = caption;
    nClientDataSet.nLogChanges = nClientDataSet.AutoInsert = cdsTotais.nLogChanges = false;
    nClientDataSet.Open();
    // The clone shares the records of the open dataset, so it can only be made after Open.
    semRegras.CloneCursor(nClientDataSet);

    for (const TnTotal &total : totais) {
        TField &campo = cdsTotais.AddField(total.Campo, ftFloat);
        campo.DisplayLabel = total.Caption;
        campo.DisplayFormat = "#,##0.00";
    }
    cdsTotais.CreateDataSet();
    // This single row of zeros is the one that GravarTotais edits from then on.
    cdsTotais.AppendRecord(VariantList(totais.size(), 0));
}

void TnDMDigitacaoCtb::Esvaziar()
{
    const TnImportando importando(*this);
    nClientDataSet.Cancel();
    nClientDataSet.EmptyDataSet();
}

// The values must come in the order in which the totals were declared, and be no more than those.
void TnDMDigitacaoCtb::GravarTotais(std::initializer_list<double> valores)
{
    TnEdicao edicao(cdsTotais);
    for (int i = 0; const double valor : valores)
        cdsTotais.Fields(i++) = valor;
    edicao.Post();
    MostrarTotais();
}

void TnDMDigitacaoCtb::MostrarTotais()
{
    // Totals can change before there is a form; DepoisConfigurar shows them once it has created
    // their places.
    if (TnFormulario *form = Form())
        for (int i = 0; i < std::min(cdsTotais.FieldCount(), int(form->Totais().size())); ++i)
            form->SetTotal(form->Totais()[size_t(i)].Name, cdsTotais.Fields(i).Text());
}

void TnDMDigitacaoCtb::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.Modal = true;
    for (int i = 0; i < cdsTotais.FieldCount(); ++i)
        form.CriarTotal(cdsTotais.Fields(i).Caption());
    MostrarTotais();
    // The module asks before a delete, so the standard button would ask twice.
    ConfigurarActionForm({nActFExcluir, nActFConsultar, nActFAtualizar}, false);
    const auto excluir = [this] {
        // A new record not yet posted can be dropped even while the dataset is otherwise empty.
        if (nClientDataSet.Editando() || !nClientDataSet.IsEmpty())
            nClientDataSet.Delete();
    };
    form.CriarToolButton("Excluir", "Excluir o registro", "Ctrl+Del", excluir, "excluir");
}

void TnDMDigitacaoCtb::DoFormDestroy()
{
    TnDMClientDataSet::DoFormDestroy();
    const TnImportando importando(*this);
    nClientDataSet.Cancel();
}

bool TnDMDigitacaoCtb::Confirma(const QString &pergunta) { return nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}, 1) == 0; }

void TnDMDigitacaoCtb::FecharForm()
{
    Form()->OnCloseQuery();
    Form()->Fechar();
}

void TnDMDigitacaoCtb::nClientDataSetBeforeDelete()
{
    // Abort raises out of the event, which keeps the record from being deleted.
    if (Interativo() && !ConfirmaSemVolta("Deseja excluir o registro atual (" + Caption() + ")?"))
        Abort();
}

}
