#pragma once
#include "nDMPowerParam.h"

/// What a wizard offers to its steps.
class IWizardControl {
public:
    virtual ~IWizardControl() = default;
    /// Runs when the person goes on from the present step. Raising keeps them there.
    virtual void RegistrarSalvar(std::function<void()> salvar) = 0;

    std::map<QString, QString> Valores; ///< shared between the steps
};

/// A process that knows that it is a step. Outside a wizard it never gets a control.
class IWizardItem {
public:
    virtual ~IWizardItem() = default;
    virtual void SetControl(IWizardControl &controle) = 0;
    virtual void Show() {}
    virtual void Hide() {}
};

/// Leads a person through several processes. The form shows Passo().Processo and calls Avancar and Voltar.
class TnDMPowerParamWizard : public TnDMPowerParam, public IWizardControl {
public:
    struct TnPasso {
        QString Caption;
        TnDMPtr<TnDMPowerParam> Processo;
        std::function<void()> Salvar;
    };

    void DataModuleCreate() override;
    virtual QString GetTituloWizard() const { return Caption(); }
    const std::vector<TnPasso> &Passos() const { return passos; }
    const TnPasso &Passo() const { return passos[atual]; }
    /// Saves the step and shows the next one; false when it was the last.
    bool Avancar();
    bool Voltar();

    void RegistrarSalvar(std::function<void()> salvar) override { passos[atual].Salvar = std::move(salvar); }

protected:
    /// Adds the steps, after those of the inherited list.
    virtual void CriarListaDM() {}
    /// A step whose class isn't there is left out.
    void AddDP(const QString &classe, const QString &caption);

private:
    bool IrPara(size_t passo);
    std::vector<TnPasso> passos;
    size_t atual = 0;
};
