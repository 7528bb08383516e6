#include "nDMPowerParamGrid.h"

void TnDMPowerParamGrid::Iniciar()
{
    nClientDataSet.Caption = Declaracao().Caption;
    nClientDataSet.nLogChanges = false;
    for (const auto &declarado : Declaracao().Grid)
        CriarCampo(nClientDataSet, declarado);
    if (nClientDataSet.FieldCount() > 0)
        nClientDataSet.CreateDataSet();
    TnDMPowerParam::Iniciar();
}

TnAba &TnDMPowerParamTab::CriarTab(const QString &caption)
{
    TnAba &aba = *abas.emplace_back(std::make_unique<TnAba>());
    aba.Caption = caption;
    aba.Grade = &nDBGrid;
    if (Form() && !Executando()) // after the run the form shows it, with what the caller puts on it
        Form()->Atualizar();
    return aba;
}

void TnDMPowerParamTab::SetTemAlteracao(bool sim)
{
    temAlteracao = sim;
    if (Form())
        Form()->Atualizar();
}

QString TnDMPowerParamTab::PerguntaAoSair() const
{
    return temAlteracao ? (Form() ? Form()->Caption : Caption()) + ": deseja gravar as alterações?" : QString();
}

void TnDMPowerParamTab::GravarPeloUsuario()
{
    if (!Executando())
        Ocupar([this] { actGravarExecute(); });
}

void TnDMPowerParamTab::CancelarPeloUsuario()
{
    if (!Executando())
        Ocupar([this] { actCancelarExecute(); });
}

void TnDMPowerParamTab::DoFormDestroy() { abas.clear(); }
