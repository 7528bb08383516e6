/*
 * Supplies the form shared by the windows about one debit or settlement: a grid over the list its
 * module returns from Lista(). The module side declares list columns, opens the main dataset and
 * puts its fields in the form's header. The form is registered under the name that GetFormClass
 * returns.
 */
#include "nCtrDMJanelaBase_U.h"
#include "nDBGrid.h"
#include "nFrmVisual.h"
#include <QVBoxLayout>

namespace nCtrDMJanelaBase_U {
namespace {

class TnCtrFMJanela : public TnFrmVisual {
public:
    explicit TnCtrFMJanela(TnDM &modulo) : TnFrmVisual(modulo)
    {
        CriarBotoesDoModulo();
        CriarBotaoImprimir();
        nDBGrid->SetDataSet(&dynamic_cast<TnCtrDMJanelaBase &>(modulo).Lista());
        Corpo()->addWidget(nDBGrid, 1);
    }
    // The list belongs to the module, so the grid lets go of it first.
    ~TnCtrFMJanela() override { nDBGrid->SetDataSet(nullptr); }
    void Iniciar() override { nDBGrid->setFocus(); }

private:
    TnDBGrid *const nDBGrid = new TnDBGrid;
};

[[maybe_unused]] const bool registrado = (RegistrarFrm("TnCtrFMJanela", FabricaFrm<TnCtrFMJanela>()), true);

}

void TnCtrDMJanelaBase::CriarLista(TnClientDataSet &lista, std::initializer_list<TnColuna> colunas)
{
    for (const TnColuna &coluna : colunas) {
        // Money columns get 18 digits with 2 decimals, whatever size was declared.
        TField &campo = coluna.Tipo == ftFMTBcd ? lista.AddField(coluna.Nome, ftFMTBcd, 18, 2)
                                                : lista.AddField(coluna.Nome, coluna.Tipo, coluna.Tamanho);
        campo.DisplayLabel = coluna.Rotulo;
        campo.Visible = coluna.Rotulo != nullptr;
    }
    lista.nLogChanges = false;
    lista.CreateDataSet();
}

void TnCtrDMJanelaBase::nClientDataSetOpen()
{
    // The main dataset is created in memory from its declared fields; no query is run.
    if (!nClientDataSet.Active())
        nClientDataSet.CreateDataSet();
}

void TnCtrDMJanelaBase::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.Cabecalho.push_back({&nClientDataSet, TituloDoRegistro()});
    form.Tamanho = QSize(1000, 450);
}

}
