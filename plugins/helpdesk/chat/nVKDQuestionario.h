#pragma once
#include "nFrmDlgScrollBox.h"

/// What the customer is asked when an attendance is concluded.
class TnVKDQuestionario : public TnFrmDlgScrollBox {
public:
    TnVKDQuestionario();

    void Gravar(TnDMConexao &central, int64_t atendimento) const;
    /// The control rows that tell the attendant; the last one ends the attendance.
    QStringList Linhas() const;

    void AntesConfigurar(TnFormulario &form) override { form.Tamanho = {710, 230}; }
    void npqPowerParamParamChange(TnpqParamItem param) override;

private:
    void OnExitSatisfacao();
    void OnExitMotivo();
};
