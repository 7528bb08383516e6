/*
 * Gives processes an editable grid whose rows can be marked. The page empties its rows whenever a
 * form is set up; derived classes choose how a column is used and which rows count as marked.
 * Marks are written by posting the row, so a refusal there reaches the caller as an exception.
 */
#include "realtymenuDPGrade_U.h"

namespace realtymenuDPGrade_U {

TnClientDataSet::Evento SoDaPessoa(std::function<void()> regra)
{
    return [regra = std::move(regra)](TnClientDataSet &dados) {
        if (!dados.ControlsDisabled())
            regra();
    };
}

void LiberarCtrlEnter(TnFormulario &form) { form.FindAction("ActionExecutar")->ShortCut = "F9"; }

void TnDPGradeEditavel::DataModuleCreate()
{
    TnDMPowerParamTab::DataModuleCreate();
    NaoCriarTrans = ActionGravar = true;
    AddFieldLookup(nClientDataSet);
    nDBGrid.ReadOnly = false;
    nDBGrid.OnDrawColumnCell = [this](const TField &, TnEstiloCelula &estilo) {
        constexpr int Verde = 0x008000;
        if (Marcada())
            estilo.Texto = Verde;
    };
}

void TnDPGradeEditavel::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    LiberarCtrlEnter(form);
    Esvaziar(); // what was given up with the last form
    SetTemAlteracao(false);
}

void TnDPGradeEditavel::UsarColuna(const QString &nome, TnUso uso)
{
    TField &campo = Coluna(nome);
    campo.Required = uso == Exigida;
    campo.Definicao.ReadOnly = uso == Leitura;
    for (TField *mostrado : {&campo, &CampoLegivel(campo)}) {
        mostrado->Visible = mostrado->Definicao.Visible = uso != Oculta;
        nClientDataSet.AvisarConfiguracao(*mostrado);
    }
}

void TnDPGradeEditavel::Esvaziar()
{
    nClientDataSet.Cancel();
    nClientDataSet.EmptyDataSet();
}

void TnDPGradeEditavel::LevantarExcecaoEFocarField(const QString &coluna, const QString &mensagem) const
{
    // Without a form there is nothing to focus, but the exception is raised either way.
    if (Form())
        Form()->Focar(Coluna(coluna));
    throw EnField(Coluna(coluna), mensagem);
}

void TnDPGradeEditavel::Marcar(const QString &coluna, const Variant &marca)
{
    // Post can refuse. In a row that was already being typed, only the mark is put back and the
    // rest of the typing stays; otherwise Cancel drops the edit that was opened here.
    const bool digitando = nClientDataSet.Editando();
    const Variant antes = Coluna(coluna).AsVariant();
    nClientDataSet.Edit();
    Coluna(coluna) = marca;
    try {
        nClientDataSet.Post();
    } catch (...) {
        if (digitando)
            Coluna(coluna) = antes;
        else
            nClientDataSet.Cancel();
        throw;
    }
}

bool TnDPGradeEditavel::TemMarcadas() const
{
    bool tem = false;
    nClientDataSet.EmTodas([&] { tem = tem || Marcada(); });
    return tem;
}

}
