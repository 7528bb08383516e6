#include "nDMPowerParamWizard.h"

void TnDMPowerParamWizard::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    CriarListaDM();
    // Each step registers its own way of saving, so that it has to be the present one meanwhile.
    for (atual = 0; atual < passos.size(); ++atual)
        if (auto *item = dynamic_cast<IWizardItem *>(passos[atual].Processo.get()))
            item->SetControl(*this);
    IrPara(atual = 0);
}

void TnDMPowerParamWizard::AddDP(const QString &classe, const QString &caption)
{
    if (auto processo = CriarDMNovo<TnDMPowerParam>(classe))
        passos.push_back({caption, std::move(processo), {}});
}

bool TnDMPowerParamWizard::IrPara(size_t passo)
{
    if (passo >= passos.size())
        return false;
    if (auto *item = dynamic_cast<IWizardItem *>(passos[atual].Processo.get()); item && passo != atual)
        item->Hide();
    atual = passo;
    if (auto *item = dynamic_cast<IWizardItem *>(passos[atual].Processo.get()))
        item->Show();
    if (Form())
        Form()->Atualizar();
    return true;
}

bool TnDMPowerParamWizard::Avancar()
{
    if (!passos.empty() && passos[atual].Salvar)
        passos[atual].Salvar();
    return IrPara(atual + 1);
}

bool TnDMPowerParamWizard::Voltar() { return atual > 0 && IrPara(atual - 1); }
