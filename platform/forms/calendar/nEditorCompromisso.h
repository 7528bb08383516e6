#pragma once
#include "nCompromisso.h"
#include "nFrmDlgScrollBox.h"

/// The labels that an appointment can have: a name and its colour. A program adds its own.
std::vector<std::pair<QString, int>> &RotulosCompromisso();

/// The dialog in which one appointment is made or changed. An heir adds the fields of its custom columns; overrides call the
/// inherited operation first. Each object serves one edit.
class TnEditorCompromisso : public TnFrmDlgScrollBox {
public:
    TnEditorCompromisso() : TnFrmDlgScrollBox("Compromisso") {}

    /// "Ok" hands the result to the function. While that refuses or raises, the dialog stays with all that was typed.
    virtual bool Editar(const TnCompromisso &compromisso, const std::function<bool(TnCompromisso &)> &gravar);

    void AntesConfigurar(TnFormulario &form) override;
    void npqPowerParamParamChange(TnpqParamItem item) override;

protected:
    virtual void InitializeControls();
    /// The place for further fields: behind subject and location.
    virtual void CriarControles() {}
    /// Raises EnField for what can't be saved.
    virtual void IsValid();
    virtual void UpdateEventValuesFromControls(TnCompromisso &compromisso);

    /// An appointment that may not recur is saved without a rule.
    void PermitirRecorrencia(bool sim);

    TnCompromisso Event; ///< as it came

private:
    void CriarRecorrencia();
    void ConfigurarControles(TnFormulario &form) override;
    void Habilitar();
    bool Repete() const;
    TDateTime Momento(const char *data, const char *hora) const;
    TDateTime Inicio() const { return Momento("pDataInicio", "pHoraInicio"); }
    TDateTime Fim() const { return Momento("pDataFim", "pHoraFim"); }

    TDateTime inicioMostrado; ///< none until all fields are there
    bool podeRepetir = true;
};
