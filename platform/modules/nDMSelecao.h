#pragma once
#include "nClientDataSet.h"
#include "nDMCampos.h"

/// The dialog in which the person chooses what to work on: an office, a company, a period. Its fields are the keys asked
/// for. A plug-in that knows the keys better puts a class of its own in its place (SetDMSelecao).
class TnDMSelecao : public TnDMCampos {
public:
    TnClientDataSet &Dados() override { return *dados; }
    QString Caption() const override { return "Seleção"; }
    QString GetFormClass() const override { return "TnFrmSelecao"; }
    bool PegarEhShowModal() const override { return true; }

    /// Asks for these keys; false when the person gives up.
    virtual bool ShowSelecionar(const QStringList &chaves);
    /// Checks the choice and takes it over. Raises what is wrong with it.
    void Confirmar();
    /// Chooses again what was chosen in the last run.
    void Lembrar();
    /// All keys that were ever chosen here.
    static QStringList ChavesLembradas();

    /// Raises EnField for a choice that can't be made.
    virtual void ValidarParametros();
    /// The keys of these names (joined by ";") have changed: open modules that depend on them read again.
    virtual bool Atualizar(TnFormulario &form, const QString &nomes);
    virtual void DepoisConfirmacao(TnFormulario &) {}
    /// Publishes context values that follow from the choice.
    virtual void CarregarExternalVal(TnFormulario &) {}
    /// What is chosen, in words; empty where the program says that itself.
    virtual QString TextoSelecao() const { return {}; }

private:
    void CriarCampos(const QStringList &chaves);
    std::unique_ptr<TnClientDataSet> dados = std::make_unique<TnClientDataSet>();
    bool confirmado = false;
};
TnDMSelecao &DMSelecao();
/// nullptr gives the usual one back.
void SetDMSelecao(std::unique_ptr<TnDMSelecao> (*fabrica)());
