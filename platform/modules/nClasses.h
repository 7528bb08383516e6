#pragma once
#include "nAction.h"
#include "nDeclaracao.h"
#include <QStringList>
#include <functional>
#include <memory>

class TnDM;

/// What is made for a registered class: the class itself, or what its kind makes of it.
template <class T> struct TnClasseCompleta {
    using Tipo = T;
};
template <class T> std::unique_ptr<TnDM> FabricarDM() { return std::make_unique<typename TnClasseCompleta<T>::Tipo>(); }

/// A module that can be opened by its name.
struct TnClasse {
    QString Nome;
    TnDeclaracao Declaracao;
    std::function<std::unique_ptr<TnDM>()> Criar; ///< FabricarDM<T>, or what the declaration alone needs
    /// Adds the class's menu actions; most do what their declaration says.
    void (*GerarPrincAction)(const TnClasse &, TnActionList &, const TnAcaoHandler &, const TnPerModulos &) = nullptr;
};

/// Enters a class. One whose name is taken already (in any letter case) is refused.
void nRegisterClass(TnClasse classe);
void nUnRegisterClass(const QString &nome);
/// All classes in the order of their registration.
const std::vector<std::unique_ptr<TnClasse>> &nClassList();
/// In any letter case, with or without the leading "T"; "realtymenuDMX" means TnMobDMX. Nothing when there is none.
const TnClasse *ProcurarClasse(const QString &nome);

/// Asks every class for its menu actions in a program that offers these modules.
void CriarActions(TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos);
void GerarPrincActionDeclarado(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos);

/// What a plug-in brings, in the order in which it is entered; leaving takes it out again from the last to the first.
class TnPacote {
public:
    explicit TnPacote(QString nome) : Nome(std::move(nome)) {}
    ~TnPacote();
    TnPacote(const TnPacote &) = delete;

    const QString Nome;

    /// A class with rules of its own. Its declaration is the file of the same name beside the code, if there is one.
    template <class T> void Classe(const QString &nome) { Registrar({nome, {}, FabricarDM<T>}); }
    void Registrar(TnClasse classe);
    /// The plug-in's classes (N_CLASSE) and the declarations that no class has taken, in the order of their names.
    void Declaracoes();
    /// The same of an engine library. They stay for as long as one of the plug-ins that asked for them.
    void Incluir(const QString &biblioteca);
    /// Entries of the field dictionary.
    void Dicionario(const QString &arquivo);
    /// Anything else that is made with the plug-in and has to go with it.
    void AoSair(std::function<void()> acao) { saidas.push_back(std::move(acao)); }

private:
    std::vector<std::function<void()>> saidas;
};

/// Opens a plug-in by its file name, with or without ending. Opening it again does nothing. When it can't be loaded or one
/// of its classes can't be entered, nothing of it stays and a readable exception says why.
void AbrirPacote(const QString &nome);
void FecharPacote(const QString &nome);
/// Whether this installation has the plug-in, open or not.
bool PacoteExiste(const QString &nome);
QStringList PacotesAbertos();

/// Offers a class to TnPacote::Declaracoes for as long as its library is loaded.
struct TnClasseOferecida {
    TnClasseOferecida(const char *biblioteca, const char *nome, std::unique_ptr<TnDM> (*criar)());
    ~TnClasseOferecida();
    const char *Biblioteca, *Nome;
    std::unique_ptr<TnDM> (*Criar)();
};
/// At the end of a class's source, inside its namespace: all that it takes to be opened by its name.
#define N_CLASSE(classe) static const TnClasseOferecida oferta##classe(SUITE_BIBLIOTECA, #classe, FabricarDM<classe>)
/// For one class that serves several declarations: N_CLASSE_COMO(TnCtrDMDebitoFederal, TnDebito<Federal>).
#define N_CLASSE_COMO(nome, ...) static const TnClasseOferecida oferta##nome(SUITE_BIBLIOTECA, #nome, FabricarDM<__VA_ARGS__>)

/// What a plug-in does when it is opened:
///     N_PACOTE(ledgerdesk) { pacote.Incluir("ledgerentries"); pacote.Declaracoes(); }
#define N_PACOTE(nome) \
    extern "C" void IniciarPacote(TnPacote &pacote); \
    extern "C" void IniciarPacote([[maybe_unused]] TnPacote &pacote)
