#pragma once
#include "nDMCampos.h"
#include "nExcecoes.h"
#include "nMensagens.h"
#include "nProgresso.h"
#include <any>
#include <set>

/// A parameter: "pCodigoEmpresa". Reading it never fails; a value that is missing or of another kind gives the default.
/// Several codes are one text, "1;5..9", as FilterInterval and TnInclusao take it.
class TnpqParamItem {
public:
    explicit TnpqParamItem(TField &campo) : Campo(campo) {}
    TnpqParamItem(const TnpqParamItem &) = default; ///< the same parameter; assigning one copies its value

    TField &Campo; ///< its caption, hint, states and link

    const QString &Alias() const { return Campo.FieldName; }
    QString AsString() const { return Campo.AsString(); } ///< a date is dd/mm/yyyy, a switch "1" or "0"
    int64_t AsInteger(int64_t padrao = 0) const { return VarToIntDef(Campo.AsVariant(), padrao); }
    double AsFloat(double padrao = 0) const { return VarToFloatDef(Campo.AsVariant(), padrao); }
    bool AsBoolean(bool padrao = false) const { return AsInteger(padrao) == 1; }
    TDateTime AsDate() const;
    /// For what no text can carry, such as a callback. A run empties it when it ends.
    std::any &Objeto() const;

    /// Takes a value as other processes and reports hand it on: often a text, where a date of "0" is none.
    void SetValue(const Variant &valor) const;
    const TnpqParamItem &operator=(const Variant &valor) const
    {
        SetValue(valor);
        return *this;
    }
    const TnpqParamItem &operator=(const TnpqParamItem &outro) const
    {
        SetValue(outro.Campo.AsVariant());
        return *this;
    }
};

/// A refusal that belongs to a parameter: EnParam("pDataFinal", "…"). The form puts the cursor there.
using EnParam = EnField;

/// A set of parameters. They are the fields of one row that is always in edition, so that everything of fields holds for
/// them: properties, dictionary, links, rules, checks, editors.
///     TnpqPowerParam params;
///     params.AddParam("pData", {{"Dicionario", "DICDATA"}, {"DisplayLabel", "Data Histórico"}, {"Required", true}});
/// A process is its own set.
class TnpqPowerParam : public TnDMCampos {
public:
    TnpqPowerParam();

    using TnDMCampos::Dados;
    TnClientDataSet &Dados() override { return parametros; }

    /// In any letter case. Raises for one that was not declared.
    TnpqParamItem Param(const QString &alias) const { return TnpqParamItem(Campo(alias)); }
    bool ParamExists(const QString &alias) const { return Dados().FindField(alias) != nullptr; }
    /// Nothing instead of raising.
    std::optional<TnpqParamItem> ParamUnCheck(const QString &alias) const;
    int GetCount() const { return Dados().FieldCount(); }
    TnpqParamItem GetParams(int posicao) const { return TnpqParamItem(Dados().Fields(posicao)); }
    /// Adds a parameter, with the same words as in a declaration. Without a type there or in the dictionary it is a text.
    TnpqParamItem AddParam(const QString &alias, const TnPropriedades &propriedades = {});

    // What the person or other code does with a parameter.
    virtual void npqPowerParamParamChange(TnpqParamItem) {}
    virtual void npqPowerParamParamEnter(TnpqParamItem) {}
    virtual void npqPowerParamParamExit(TnpqParamItem) {}
    /// Before the form shows it: the time to fill its list of choices.
    virtual void npqPowerParamConfigurarFieldDef(TnpqParamItem) {}

    void AtualizarParametro(const QString &nome) override;

protected:
    void Iniciar() override;
    void ConfigurarControles(TnFormulario &form) override;
    void CampoMudou(TnClientDataSet &dados, TField &campo) override;

    /// All parameters as they were at the beginning: what the class filled in itself, else the declared default, else what is
    /// chosen for the whole program, such as the office.
    void VoltarAoInicio();
    /// The class has filled in its own first values.
    void IniciarTerminou();
    void EsquecerObjetos() { parametros.Objetos.clear(); }
    /// It has the value that it began with: neither a person nor other code set another one.
    bool Intocado(const TField &campo) const { return !tocados.contains(&campo); }

    /// Today, when a parameter that nobody has changed still has the day on which it was proposed as today: a window may stay open
    /// overnight.
    TDateTime NovoDia() const;
    /// Such parameters take the new day …
    void SeguirDia(TDateTime hoje);
    bool SeguindoDia() const { return seguindo; }
    /// … or keep theirs, as if it had been typed.
    void ManterDia() { deHoje.clear(); }
    /// Lets the person choose between the two: whether the parameters have taken the new day.
    bool PerguntarPeloDia(TDateTime hoje, const QString &consequencia = {});

private:
    std::vector<TField *> DoDiaAnterior() const;
    void Refazer(const std::function<void()> &mudanca);
    TField &CriarParametro(const TnDeclaracao::TnCampoDeclarado &declarado);
    void PreencherInicial(TField &campo);

    friend class TnpqParamItem;
    struct TnLinha : TnClientDataSet {
        std::map<const TField *, std::any> Objetos;
    } parametros;
    std::set<const TField *> tocados;
    std::map<const TField *, Variant> iniciais;
    std::set<const TField *> deHoje; ///< proposed as today
    TDateTime dia;                   ///< … which was this one
    bool seguindo = false;
};

/// Base of everything that does a piece of work with parameters, for a person or for other code:
///
///     auto gerar = CriarDMNovo<TnDMPowerParam>("TnFisDPGerarTotalCFOP");
///     gerar->Param("pCodigoEmpresa") = empresa;
///     gerar->Executar();                     // raises when it fails
///     … gerar->Mensagens …
///
/// A class of its own overrides Executar and calls the inherited one first; by then the parameters are checked.
///
/// The form shows the parameters as any fields, and the messages when MsgExibir or MsgTreeExibir says so. Its run button calls
/// ExecutarPeloUsuario, and so does the form itself when it appears and ExecutaAoAbrir. It stays open while Executando. In
/// DepoisConfigurar the button is form.FindAction("ActionExecutar"), for those that name it otherwise or do without it.
class TnDMPowerParam : public TnpqPowerParam {
public:
    /// The whole run, whoever calls it: checks, then the work in a transaction of its own level. An error takes back what
    /// was written and reaches the caller; the process can be run again.
    virtual void Executar() {}
    /// What a click on the run button does: keeps the values for the next time, runs, and afterwards tells the messages that
    /// no list shows and closes the form if asked to. Raises what went wrong, for the form to show. A click during a run
    /// does nothing. Answers whether it ran.
    bool ExecutarPeloUsuario();
    /// The same, where something else has filled in the parameters and wants the result at once.
    virtual void ExecutarExterno() { ExecutarPeloUsuario(); }
    bool Executando() const { return corridas > 0; }
    /// The run needs no question: there is nothing that a person could fill in.
    bool ExecutaAoAbrir() const;
    /// There are none that a person could see; their page is left out.
    bool PegarOcultarParametros() const override;

    bool NaoCriarTrans = false;         ///< it has transactions of its own
    bool NaoGravarIniParams = false;    ///< values are not kept for the next time
    bool NaoExecutarAutomatico = false; ///< it never runs by itself when its form appears
    bool FecharDepoisExecutar = false;
    std::function<void()> AntesExecutar, DepoisExecutar; ///< around the work, inside its transaction

    // ---- messages; those of the last run can be read until the next one
    TnListaMensagem Mensagens;
    bool MsgExibir = false;     ///< the form shows them as a list
    bool MsgTreeExibir = false; ///< … or as a tree
    void Msg(TnTipoMensagem tipo, const QString &texto) { Mensagens.Add(tipo, texto); }
    TnTreeNode &MsgTree(TnTipoMensagem tipo, const QString &texto, TnTreeNode *pai = nullptr) { return Mensagens.Add(tipo, texto, pai); }

    // ---- progress
    TnFraProgresso &Progresso();
    /// The person wants it to stop. Steps of the progress end the run by themselves then.
    bool Cancelado() const { return progresso && progresso->Cancelado(); }

    /// Forgets the values of earlier runs and goes back to the first ones. Other code does this before it sets its own.
    virtual void LimparParamsINI();

protected:
    void Iniciar() override;
    void ConfigurarControles(TnFormulario &form) override;
    /// The person wants a run: the last moment for what has to be asked before it. False when there is to be none.
    virtual bool PodeComecar();
    /// Tells the messages that no list shows.
    void ContarMensagens();
    /// Does something long that isn't the run, such as saving: no click interrupts it, its messages replace the earlier ones,
    /// and nobody is asked under the jobs executor.
    void Ocupar(const std::function<void()> &acao);

private:
    template <class T> friend class TnProcesso;
    void Rodar(const std::function<void()> &trabalho);
    virtual void CriadoPeloRegistro() = 0; ///< processes are made by the class registry: see TnProcesso
    void GuardarParametros() const;
    void LerGuardados();
    bool GuardaValores() const { return !NaoGravarIniParams && !ClassName().isEmpty(); }
    QString SecaoINI() const;
    bool Guarda(const TField &campo) const;

    std::unique_ptr<TnFraProgresso> progresso;
    int corridas = 0;
};

/// An engine that other code runs, often once for each of many rows: it keeps no values and trusts the codes that it gets.
class TnDMPowerParamInterno : public TnDMPowerParam {
public:
    TnDMPowerParamInterno()
    {
        NaoGravarIniParams = true;
        SetIgnorarLookup(true);
    }
};

/// Stands before the class T, so that its Executar never runs without checks and transaction. TnProcesso<TnDMPowerParam> is a
/// process without work of its own: a form that asks for values.
template <class T> class TnProcesso final : public T {
public:
    void Executar() override
    {
        this->Rodar([this] { T::Executar(); });
    }
    void DataModuleCreate() override
    {
        T::DataModuleCreate();
        this->IniciarTerminou();
    }

private:
    void CriadoPeloRegistro() override {}
};
template <std::derived_from<TnDMPowerParam> T> struct TnClasseCompleta<T> {
    using Tipo = TnProcesso<T>;
};
