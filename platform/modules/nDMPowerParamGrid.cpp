/*
 * Gives a process its result grid and pages, and decides what happens before a person's run, save
 * or cancel. The columns are opened before the parameters are built. PodeComecar can save first or
 * refuse the run, and saving may turn into a new listing when the day has changed. Saving and
 * cancelling use Ocupar like a run, so none of them starts during another.
 */
#include "nDMPowerParamGrid.h"
#include "nConfirma.h"

void TnDMPowerParamGrid::Iniciar()
{
    nClientDataSet.Caption = Declaracao().Caption;
    nClientDataSet.nLogChanges = false;
    for (const auto &declarado : Declaracao().Grid)
        CriarCampo(nClientDataSet, declarado);
    // Without declared columns the data set stays closed.
    if (nClientDataSet.FieldCount() > 0)
        nClientDataSet.CreateDataSet();
    TnDMPowerParam::Iniciar();
}

/// Its run only lists, and the day is there to be seen.
bool TnDMPowerParamGrid::PodeComecar()
{
    if (const TDateTime hoje = Form() ? NovoDia() : TDateTime())
        SeguirDia(hoje);
    return true;
}

TnAba &TnDMPowerParamTab::CriarTab(const QString &caption)
{
    // Each page has its own allocation, so references handed out earlier survive when the vector
    // grows.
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
    // A new row in which nothing stands yet is no loss.
    const bool soNova = nClientDataSet.State() == dsInsert && nClientDataSet.IsEmpty() && !nClientDataSet.Modified();
    return temAlteracao && !soNova ? (Form() ? Form()->Caption : Caption()) + ": deseja gravar as alterações?" : QString();
}

bool TnDMPowerParamTab::PodeComecar()
{
    if (!Form())
        return true;
    if (const QString pergunta = PerguntaAoListar(); !pergunta.isEmpty()) {
        const TnAoSair resposta = PerguntarAoSair(pergunta);
        if (resposta == TnAoSair::Gravar)
            GravarPeloUsuario();
        // The question is asked again after saving: if it still has a text, changes remain and the
        // run is called off. Any answer besides saving and staying goes on without them.
        if (resposta == TnAoSair::Ficar || (resposta == TnAoSair::Gravar && !PerguntaAoListar().isEmpty()))
            return false;
    }
    // Without that button the run itself may store something.
    return ActionGravar ? TnDMPowerParamGrid::PodeComecar() : TnDMPowerParam::PodeComecar();
}

void TnDMPowerParamTab::GravarPeloUsuario()
{
    if (Executando())
        return;
    // Taken before the question, because accepting the new day changes parameters and may empty
    // the rows.
    const bool listada = ListaSegueParametros() && !nClientDataSet.IsEmpty();
    if (const TDateTime hoje = Form() ? NovoDia() : TDateTime();
        hoje
        && PerguntarPeloDia(
            hoje,
            listada ? "As linhas são listadas de novo, e as marcas e os valores digitados nelas se perdem. Nada é gravado ainda." : "")
        && listada) {
        // Reached only when the new day was accepted and rows were listed; they are made anew
        // instead of saved. In the other cases the save below goes ahead.
        ExecutarPeloUsuario();
        return;
    }
    Ocupar([this] { actGravarExecute(); });
}

void TnDMPowerParamTab::CancelarPeloUsuario()
{
    if (!Executando())
        Ocupar([this] { actCancelarExecute(); });
}

// References returned by CriarTab end here.
void TnDMPowerParamTab::DoFormDestroy() { abas.clear(); }
