#pragma once
#include "nDMPowerParamGrid.h"
#include "nSemControles.h"

/// What the processes have in common whose rows a person edits in a grid.
namespace realtymenuDPGrade_U {

/// An event of the rows that runs only for what a person does, so not under a TnSemControles.
TnClientDataSet::Evento SoDaPessoa(std::function<void()> regra);

/// For a form that needs Ctrl+Enter for something else: the process runs by F9 alone.
void LiberarCtrlEnter(TnFormulario &form);

/// A page with a grid that is edited and saved. Its codes have their descriptions beside them, and marked rows are green.
class TnDPGradeEditavel : public TnDMPowerParamTab {
public:
    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;

protected:
    QString PerguntaAoListar() const override { return PerguntaAoSair(); }

    enum TnUso { Oculta, Leitura, Livre, Exigida };

    TField &Coluna(const QString &nome) const { return nClientDataSet[nome]; }
    /// Its description comes and goes with it.
    void UsarColuna(const QString &nome, TnUso uso);
    /// Also of the row that is being typed.
    void Esvaziar();
    /// Puts the cursor into the column and raises the message.
    [[noreturn]] void LevantarExcecaoEFocarField(const QString &coluna, const QString &mensagem) const;
    /// Writes a mark into the current row and posts it. After a refusal the row is as it was before.
    void Marcar(const QString &coluna, const Variant &marca);

    /// Of the row that the fields show.
    virtual bool Marcada() const = 0;
    bool TemMarcadas() const;
};

}
