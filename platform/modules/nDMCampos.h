#pragma once
#include "nDM.h"
#include "nExpressaoCampo.h"
#include "nLinkCampo.h"

/// What registries, consultations and processes have in common: fields that a person fills in, and the rules that enable,
/// require, show, fill and check them. The rules work with and without a form.
class TnDMClientDataSet;
class TnDMCampos : public TnDM, protected TnObservadorDados {
public:
    /// The dataset whose current row is filled in.
    virtual TnClientDataSet &Dados() = 0;
    const TnClientDataSet &Dados() const { return const_cast<TnDMCampos *>(this)->Dados(); }
    TField &Campo(const QString &nome) const { return Dados().FieldByName(nome); }

    // ---- state of a field's control; it holds until a rule sets it again. Unknown names are ignored.
    /// Answers whether the field ended enabled.
    bool EdEnabledField(const QString &campo, bool sim);
    bool EdEnabledField(const QString &campo) const;
    void EdEnabledFields(bool sim);
    bool EdVisibleField(const QString &campo, bool sim = true);
    bool EdReadOnlyField(const QString &campo, bool sim = true);
    bool EdRequiredField(const QString &campo, bool sim);
    void EdTabStopField(const QString &campo, bool sim);
    void EdClearField(const QString &campo);
    void EdFocusedField(const QString &campo);
    void SelecionarConteudo(const QString &campo);
    void SelecionarProximoControl();
    /// The field while the module has a form that shows it, else nothing: for rules about the control itself.
    virtual TField *EdFindFieldControl(const QString &campo) const;
    /// The same for its column in the form's grid.
    TField *EdFindFieldColumn(const QString &campo) const;
    bool EdEnabledFieldColor(const QString &campo, bool sim) { return EdEnabledField(campo, sim); }
    /// The value of a field or parameter by its name, for code that knows no more of the module.
    virtual Variant PegarValor(const QString &campo) const { return Campo(campo).AsVariant(); }
    void SetarValor(const QString &campo, const Variant &valor) { Campo(campo) = valor; }
    TnFieldDefinicao &PegarDefinicao(const QString &campo) const { return Campo(campo).Definicao; }
    /// Whether a person may change the field now.
    virtual bool PodeAlterarEnabled(const TField &campo) const;

    // ---- rules. "campo" is the one field whose rules are due, or nullptr for the whole row.
    virtual void ConfigurarTabela() {}
    virtual void ConfigurarCampo(TField *campo);
    virtual void ConfigurarAutoValor(TField *campo);
    virtual void ConfigurarAutoRequerido(TField *) {}
    virtual void ConfigurarAutoFormato(TField *) {}
    void ChecarConfigurarTabela() { ConfigurarTabela(); }
    void ChecarConfigurarCampo(const QString &campo);
    void ChecarConfigurarAutoValor(const QString &campo);
    /// For overrides: if (Trata(campo, "OPCAO")) … runs for the whole row and for this field.
    static bool Trata(const TField *campo, const char *nome);

    /// Checks the row before it is saved or the process runs: required fields, ranges, constraints and links.
    /// Overrides raise EnField for the first rule that is broken.
    virtual void ValidarDado();

    // ---- links: codes that refer to another registry
    /// The values of the linked row's columns (joined by ";"): one value, or a list. Missing when the code is empty or unknown.
    virtual Variant EdFindValueDataSetLookup(const QString &campo, const QString &colunas);

    /// The consultation behind a code, open; nothing while its class isn't there.
    TnDMClientDataSet *PegarLookupDataSet(const QString &campo) const;
    /// Reads the open consultations behind this module's codes again.
    void AtualizarDCLookup();
    /// A row that didn't exist was made for the code, which the field has now.
    virtual void DepoisInserirLinkNaoEncontrado(TField &) {}

    /// On while rows are loaded rather than typed: no questions, no rules about the form.
    virtual void SetImportacao(bool sim) { importacao = sim; }
    bool Importacao() const { return importacao; }
    /// Whether the module works with its form and may talk to the person.
    bool PodeConfigurarVisual() const { return Form() != nullptr && !importacao; }
    virtual void SetIgnorarLookup(bool sim) { ignorarLookup = sim; }
    bool IgnorarLookup() const { return ignorarLookup; }

    ~TnDMCampos() override;

protected:
    /// Gives the fields their properties and starts to follow the dataset.
    void IniciarCampos();
    /// Finds a field, or makes one that no statement brings, and gives it what its declaration and the dictionary say.
    TField &CriarCampo(TnClientDataSet &dados, const TnDeclaracao::TnCampoDeclarado &declarado, TnFieldType padrao = ftUnknown) const;
    void CampoMudou(TnClientDataSet &, TField &campo) override;
    void RegistroMudou(TnClientDataSet &) override;
    void EstadoMudou(TnClientDataSet &) override;
    void ConfigurarControles(TnFormulario &) override;

private:
    template <class Mudanca> bool Mudar(const QString &campo, Mudanca mudanca);
    void AplicarExpressoes(TField *mudou);
    const TnExpressaoCampo &Expressao(const QString &texto);

    bool importacao = false, ignorarLookup = false;
    std::map<QString, TnExpressaoCampo> expressoes;
};
