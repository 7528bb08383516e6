#pragma once
#include "nClasses.h"
#include "nClientDataSet.h"
#include "nFormulario.h"
#include <functional>
#include <map>

/// Base of everything that is opened by a class name: registries, consultations, processes, control modules.
/// Overrides call the inherited operation first.
class TnDM {
public:
    TnDM();
    virtual ~TnDM();
    TnDM(const TnDM &) = delete;

    QString ClassName() const;
    QString Name; ///< of the instance; empty for the usual one
    const TnDeclaracao &Declaracao() const;
    TnAction *Action = nullptr; ///< the menu action that opened it

    virtual void DataModuleCreate() {}
    virtual void DataModuleDestroy() {}
    virtual void Refresh() {}
    /// 1 registry, 2 consultation, 3 process.
    virtual int PegarTipoObjeto() const { return Declaracao().TipoObjeto; }
    /// Selection keys that must be chosen before it opens, joined by ";".
    virtual QString PegarVerificaSelecao() const { return Declaracao().VerificaSelecao; }
    /// The keys that a master gives it; opened alone, it keeps to those of them that are chosen.
    virtual QString PegarMasterVerificaSelecao() const { return Declaracao().MasterVerificaSelecao; }
    /// The modules in whose programs it may be shown.
    virtual TnPerModulos PegarModulos() const;
    /// A further class that the user must be allowed to read before this one is shown.
    virtual QString PegarDireitoAdicional() const { return {}; }
    QString GetHelpKeyword() const { return ClassName(); }
    virtual int PegarAtividade() const { return Atividade; }
    int GetAtividade() const { return PegarAtividade(); }
    void SetAtividade(int atividade) { Atividade = atividade; }
    void SetIDRequest(int64_t id) { IDRequest = id; }
    int64_t IDRequest = 0; ///< of the web request that the module answers

    // Reports.
    virtual QStringList PegarRelatorios() const { return {}; }
    /// The values that the module hands to its reports.
    virtual std::map<QString, Variant> PegarParamRelatorios() const { return ParamRelatorios; }
    virtual void PegarParamRelatoriosLimpar() { ParamRelatorios.clear(); }
    std::map<QString, Variant> ParamRelatorios;
    /// Prints one of them; whoever knows how to overrides it.
    virtual void DoExecuteReport(const QString &relatorio);

    // Measuring how long the module is used: the same for all modules.
    bool ControleTempoEhGlobal() const { return false; }
    void ShowCfgControleTempo() {}

    // The form.
    virtual QString GetFormClass() const { return Declaracao().FormClass; }
    virtual QString Caption() const { return Declaracao().Caption; }
    virtual void AntesConfigurar(TnFormulario &) {}
    virtual void DepoisConfigurar(TnFormulario &) {}
    /// Last of all, so that what the user has set holds over the rules.
    virtual void ConfigurarOpcoesUsuario() {}
    virtual void DoFormDestroy() {}
    virtual bool PegarEhShowModal() const { return false; }
    /// The parameters stay out of sight: other code has set them.
    virtual bool PegarOcultarParametros() const { return false; }
    /// Notices that the form shows above everything else.
    virtual QStringList ListaAvisos() const { return {}; }
    QString PegarAviso(int posicao) const { return ListaAvisos().value(posicao); }
    /// Long work shows no progress of its own.
    bool GetIgnorarProgRadial() const { return ignorarProgRadial; }
    void SetIgnorarProgRadial(bool sim) { ignorarProgRadial = sim; }
    /// What the form shows, or nothing while there is none.
    TnFormulario *Form() const { return formulario.get(); }
    /// Makes the form's content; the windows call it when they show the module.
    TnFormulario &CriarForm();
    void DestruirForm();

    /// A choice that the module depends on has changed.
    virtual void AtualizarParametro(const QString & /*nome*/) {}

protected:
    /// After the class is known and before DataModuleCreate.
    virtual void Iniciar() {}
    /// Builds the fields' controls between AntesConfigurar and DepoisConfigurar.
    virtual void ConfigurarControles(TnFormulario &) {}
    int Atividade = 0;
    bool ignorarProgRadial = false;

private:
    friend struct TnFabricaDM;
    const TnClasse *classe = nullptr;
    std::unique_ptr<TnFormulario> formulario;
};

/// The module of a class; the same class and instance name give the same one, which the framework keeps. Nothing when the
/// class isn't there: the caller then does without one button or tab.
TnDM *CriarDM(const QString &classe, TnAction *acao = nullptr, const QString &instancia = {});
template <class T> T *CriarDM(const QString &classe, const QString &instancia = {})
{
    return dynamic_cast<T *>(CriarDM(classe, nullptr, instancia));
}
/// Says that a class isn't there.
[[noreturn]] void FaltaDM(const QString &classe);
/// The same for callers that can't go on without it: raises a readable exception.
TnDM &ExigirDM(const QString &classe, const QString &instancia = {});
/// Ends a module: its form goes first, then DataModuleDestroy runs.
struct TnFimDM {
    void operator()(TnDM *modulo) const;
};
template <class T = TnDM> using TnDMPtr = std::unique_ptr<T, TnFimDM>;
/// Always a new one, which the caller keeps.
TnDMPtr<> CriarDMNovo(const QString &classe);
template <class T> TnDMPtr<T> CriarDMNovo(const QString &classe)
{
    TnDMPtr<> modulo = CriarDMNovo(classe);
    T *certo = dynamic_cast<T *>(modulo.get());
    if (certo)
        modulo.release();
    return TnDMPtr<T>(certo);
}
/// The same for callers that can't go on without it: raises a readable exception.
template <class T = TnDM> TnDMPtr<T> ExigirDMNovo(const QString &classe)
{
    TnDMPtr<T> modulo = CriarDMNovo<T>(classe);
    if (!modulo)
        FaltaDM(classe);
    return modulo;
}
/// Frees what CriarDM made under these names; harmless when it is gone.
void DestruirDM(const QString &classe, const QString &instancia = {});
void DestruirDM(TnDM *modulo);
void DestruirTodosDM();
/// Refreshes every open module of the class.
void AtualizarDM(const QString &classe);
/// Modules that exist now, the oldest first.
const std::vector<TnDM *> &DMsAbertos();
/// Does something with each of them; one that ends meanwhile is left out.
void ParaCadaDM(const std::function<void(TnDM &)> &acao);
/// Finds one without creating it.
TnDM *FindGlobalDataModule(const QString &classe, const QString &instancia = {});

/// Shows a module to the person; installed by the windows. Without windows nothing is shown.
void ShowForm(TnDM &modulo);
void SetMostrador(std::function<void(TnDM &)> mostrador);
