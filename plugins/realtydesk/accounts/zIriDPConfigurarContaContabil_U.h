#pragma once
#include "realtymenuDPGrade_U.h"

namespace zIriDPConfigurarContaContabil_U {

/// Proposes for each person the one analytic account that bears the person's name. Those who are marked are put into the group
/// with their accounts, and leave the grid.
class TnMobDPConfigurarContaContabil : public realtymenuDPGrade_U::TnDPGradeEditavel {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;
    /// A row that fails stays marked, and the others are saved.
    void actGravarExecute() override;

protected:
    bool Marcada() const override { return Coluna("Selecionar").AsInteger() == 1; }

private:
    void ValidarLinha() const;
    void Selecionar();
    void SelecionarTodos();
    void GravarPessoa() const;

    int64_t FTipoGrupoPessoa = 0;
    bool digitada = false; ///< an account of the row that is being edited
};

}
