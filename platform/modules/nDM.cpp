/*
 * Creates modules by class name, keeps track of those that exist and ends them in order. A TnDM
 * enters abertos when constructed and leaves it when destroyed, while mantidos owns just those
 * made by CriarDM; CriarDMNovo hands ownership to its caller. Both build through TnFabricaDM and
 * end through TnFimDM. The form is made on the first CriarForm and reused until DestruirForm.
 */
#include "nDM.h"
#include "nConfirmacaoExclusao.h"
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nDMReport.h"

namespace {

std::vector<TnDM *> abertos;
std::vector<const TnDM *> semConfirmacao;
std::vector<TnDMPtr<>> mantidos;
std::function<void(TnDM &)> mostrar;

// Details count at any depth: a changed row in one of them keeps AtualizarDM from refreshing the
// master too.
bool EstaSendoDigitado(const TnDM &modulo)
{
    const auto *registros = dynamic_cast<const TnDMClientDataSet *>(&modulo);
    if (!registros)
        return false;
    bool digitado = registros->nClientDataSet.Editando() && registros->nClientDataSet.Modified();
    for (int i = 0; i < registros->DetalheCount() && !digitado; ++i)
        digitado = EstaSendoDigitado(*registros->GetDetalhes(i));
    return digitado;
}

}

TnDM::TnDM() { abertos.push_back(this); }

TnDM::~TnDM()
{
    std::erase(abertos, this);
    // Otherwise a later module at the same address would inherit the exemption from confirmation.
    std::erase(semConfirmacao, this);
}

void NaoConfirmarExclusao(const TnDM &cadastro) { semConfirmacao.push_back(&cadastro); }
bool ConfirmaExclusao(const TnDM &cadastro) { return std::ranges::count(semConfirmacao, &cadastro) == 0; }

QString TnDM::ClassName() const { return classe ? classe->Nome : QString(); }

const TnDeclaracao &TnDM::Declaracao() const
{
    static const TnDeclaracao nenhuma;
    return classe ? classe->Declaracao : nenhuma;
}

TnPerModulos TnDM::PegarModulos() const { return {PegarModuloAtual()}; }

void TnDM::DoExecuteReport(const QString &relatorio)
{
    if (!ExecutorRelatorio)
        throw Exception(QString("O relatório \"%1\" não está disponível.").arg(relatorio));
    ExecutorRelatorio(*this, relatorio);
}

TnFormulario &TnDM::CriarForm()
{
    if (!formulario) {
        formulario = std::make_unique<TnFormulario>(*this);
        formulario->Caption = Caption();
        formulario->FormClass = GetFormClass();
        try {
            AntesConfigurar(*formulario);
            ConfigurarControles(*formulario);
            DepoisConfigurar(*formulario);
            ConfigurarOpcoesUsuario();
        } catch (...) {
            // A half-configured form must not stay, or the next CriarForm would return it as
            // finished.
            DestruirForm();
            throw;
        }
    }
    return *formulario;
}

void TnDM::DestruirForm()
{
    if (!formulario)
        return;
    // AoDestruir is emptied before it is called, so that the second call, from what shows the
    // form, gets past here and frees it.
    if (const auto fechar = std::exchange(formulario->AoDestruir, nullptr))
        return fechar(); // what shows it goes first, and comes back here
    DoFormDestroy();
    formulario.reset();
}

struct TnFabricaDM {
    static TnDMPtr<> Criar(const TnClasse &classe, const QString &nome = {}, TnAction *acao = nullptr)
    {
        std::unique_ptr<TnDM> modulo = classe.Criar();
        // Set before Iniciar, because ClassName and Declaracao are empty without it.
        modulo->classe = &classe;
        modulo->Name = nome;
        modulo->Action = acao;
        // If this or DataModuleCreate raises, the plain unique_ptr deletes the module without
        // running DataModuleDestroy.
        modulo->Iniciar();
        modulo->DataModuleCreate();
        return TnDMPtr<>(modulo.release());
    }
};

void TnFimDM::operator()(TnDM *modulo) const
{
    // Both steps call virtual methods of the derived class, which the destructor of TnDM could no
    // longer reach.
    modulo->DestruirForm();
    modulo->DataModuleDestroy();
    delete modulo;
}

TnDM *FindGlobalDataModule(const QString &nome, const QString &instancia)
{
    const TnClasse *classe = ProcurarClasse(nome);
    const auto achado = std::ranges::find_if(mantidos, [&](const auto &modulo) {
        return classe && modulo->ClassName() == classe->Nome && !modulo->Name.compare(instancia, Qt::CaseInsensitive);
    });
    return achado == mantidos.end() ? nullptr : achado->get();
}

TnDM *CriarDM(const QString &nome, TnAction *acao, const QString &instancia)
{
    if (TnDM *existente = FindGlobalDataModule(nome, instancia)) {
        // Without a new action, the one that opened it before stays.
        if (acao)
            existente->Action = acao;
        return existente;
    }
    const TnClasse *classe = ProcurarClasse(nome);
    return classe ? mantidos.emplace_back(TnFabricaDM::Criar(*classe, instancia, acao)).get() : nullptr;
}

void FaltaDM(const QString &classe) { throw Exception(QString("Esta função não está disponível: falta o módulo \"%1\".").arg(classe)); }

TnDM &ExigirDM(const QString &nome, const QString &instancia)
{
    if (TnDM *modulo = CriarDM(nome, nullptr, instancia))
        return *modulo;
    FaltaDM(nome);
}

TnDMPtr<> CriarDMNovo(const QString &nome)
{
    const TnClasse *classe = ProcurarClasse(nome);
    return classe ? TnFabricaDM::Criar(*classe) : nullptr;
}

void DestruirDM(TnDM *modulo)
{
    // A module from CriarDMNovo, or null, isn't found here and is left alone.
    const auto achado = std::ranges::find_if(mantidos, [&](const auto &m) { return m.get() == modulo; });
    if (achado == mantidos.end())
        return;
    const TnDMPtr<> fim = std::move(*achado); // gone from the list before its own end begins
    mantidos.erase(achado);
}

void DestruirDM(const QString &classe, const QString &instancia) { DestruirDM(FindGlobalDataModule(classe, instancia)); }

void DestruirTodosDM()
{
    // The list is looked at anew each time, from its end, since ending one module may end others.
    while (!mantidos.empty())
        DestruirDM(mantidos.back().get());
}

void AtualizarDM(const QString &nome)
{
    if (const TnClasse *classe = ProcurarClasse(nome))
        ParaCadaDM([&](TnDM &modulo) {
            if (modulo.ClassName() == classe->Nome && !EstaSendoDigitado(modulo)) // reading anew would write the row
                modulo.Refresh();
        });
}

void ParaCadaDM(const std::function<void(TnDM &)> &acao)
{
    // The copy lets acao open or end modules: those opened meanwhile aren't visited, and the look
    // into abertos skips those that ended.
    const auto lista = abertos;
    for (TnDM *modulo : lista)
        if (std::ranges::find(abertos, modulo) != abertos.end())
            acao(*modulo);
}

const std::vector<TnDM *> &DMsAbertos() { return abertos; }

void ShowForm(TnDM &modulo)
{
    if (mostrar)
        mostrar(modulo);
}

void SetMostrador(std::function<void(TnDM &)> mostrador) { mostrar = std::move(mostrador); }
