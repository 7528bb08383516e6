/*
 * Ties the recording of time and printed pages to the running program, and keeps what is assigned
 * to the menu objects. GerarPrincAction adds the menu entries and, where time of use is switched
 * on, creates a module that installs handlers on the shared time manager and the print model.
 * Instances share those handlers, and the last one destroyed hands over the pending time and
 * removes them. Assignments are loaded by Abrir, changed in memory through Mudadas, and stored by
 * Gravar, which then loads them again.
 */
#include "nOrgDPControlesTempoImpressao_U.h"
#include "nArquivosRelatorio.h"
#include "nDialogos.h"
#include "nEstadoMenu.h"
#include "nGerenteTempo.h"
#include "nImpressao.h"
#include "nPacotesEmprestados.h"
#include "nPrograma.h"
#include "nUtilDB.h"

namespace nOrgDPControlesTempoImpressao_U {
namespace {

const QString Classe = "TnOrgDPControlesTempoImpressao", MenuDoTempo = "05 Utilitários\\05 Tempo de Uso";
// Counts the living modules. The menu creates one and an open window may bring another, and the
// handlers have to stay until the last has gone.
int instancias = 0;

// An entry without Modo shows the stopwatch and gets no check mark. Ordem skips 5, the place that
// the main action takes in GerarPrincAction.
constexpr struct TnItemDoTempo {
    const char *Caption, *Nome;
    int Ordem;
    const char *Tecla;
    int Imagem;
    std::optional<TnGerenteTempo::TnModo> Modo;
} ItensDoTempo[] = {
    {"Automático", "actControleTempoAutomatico", 1, "Ctrl+1", 203, TnGerenteTempo::Automatico},
    {"Parar Contagem", "actControleTempoPararContagem", 2, "Ctrl+2", 204, TnGerenteTempo::PararContagem},
    {"Conta Sempre", "actControleTempoContaSempre", 3, "Ctrl+3", 205, TnGerenteTempo::ContaSempre},
    {"Conta Sempre configurado", "actControleTempoContaSempreConfigurado", 4, "Ctrl+4", 236, TnGerenteTempo::ContaSempreConfigurado},
    {"Mostrar cronômetro do tempo de uso", "actControleTempoMostrartempodeusoatual", 6, "Ctrl+0", 163, {}},
};

// Sets the mark of each entry that has a mode, so that choosing one also clears the one chosen
// before.
void MarcarModo()
{
    for (const TnItemDoTempo &item : ItensDoTempo)
        if (item.Modo)
            EstadoMenu().SetChecked(item.Nome, item.Modo == GerenteTempo().Modo());
}

void GerarActionsDoTempo(TnActionList &acoes)
{
    for (const TnItemDoTempo &item : ItensDoTempo) {
        const auto executar = [modo = item.Modo](TnAction &) {
            modo ? GerenteTempo().SetModo(*modo) : GerenteTempo().Mostrartempodeusoatual();
            MarcarModo();
        };
        acoes.Add({.Category = MenuDoTempo,
                   .Caption = item.Caption,
                   .Name = item.Nome,
                   .OnExecute = executar,
                   .MenuIndex = item.Ordem,
                   .ShortCut = item.Tecla,
                   .ImageIndex = item.Imagem});
    }
}

// The one action has two faces: the costs under the settings where the organiser is present, and
// the plain time control in the time menu elsewhere. Active modules are looked at as well as those
// asked for: if another module is asked first while the organiser is active, the answer kept is
// still the organiser's.
void GerarPrincAction(const TnClasse &, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos)
{
    // A program asks for each of its modules in turn, and keeps the first answer.
    const bool organizador = modulos.Tem(npmnOrg) || std::ranges::count(ModulosAtivos(), npmnOrg);
    acoes.Add({.Category = organizador ? "Configurações" : MenuDoTempo,
               .Caption = organizador ? "Custos de Tempo Uso e Impressão" : "Controle Automático de Tempo Uso",
               .Name = "act" + Classe,
               .Classe = Classe,
               .OnExecute = handler,
               .MenuIndex = 5,
               .ControlaDireito = organizador});
    // Without this setting only the action above exists: there are no mode entries, and building
    // the menu starts no counting.
    if (!nConfig.Ligado("TempoUso"))
        return;
    GerarActionsDoTempo(acoes);
    if (handler) { // the program's own menu: from now on it counts, with or without the form
        CriarDM(Classe, nullptr, "Contagem");
        MarcarModo();
    }
}

}

void Registrar(TnPacote &pacote) { pacote.Registrar({Classe, {}, FabricarDM<TnOrgDPControlesTempoImpressao>, GerarPrincAction}); }

// ---- the process

void TnOrgDPControlesTempoImpressao::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    // A run stores the assignments, so it has to wait for the user.
    NaoExecutarAutomatico = true;
    ++instancias;
    // The lambda leaves out ehModoCaracter, so pages that arrive this way count as not printed in
    // character mode.
    npqDBXDataModel.AfterPrint = [](const TnImpressao &impressao) { npqDBXDataModelAfterPrint(impressao); };
    TnGerenteTempo &gerente = GerenteTempo();
    gerente.Intervalo = 600'000;
    try {
        // The option holds minutes and the manager takes milliseconds: 5 becomes 300000. A null
        // leaves the idle time as it was, just as an error does.
        if (const Variant minutos = PegarValorCampo("OPCAOSISTEMA", "TEMPOOCIOSIDADE"); !minutos.IsNull())
            gerente.SetTempoOcioso(minutos.AsInteger() * 60 * 1000);
    } catch (const Exception &) {
        // The idle time stays as it was.
    }
    gerente.SetOnGravarTempo(GravarTempoUso);
    gerente.OnPegarAtividade = DoPegarAtividade;
}

void TnOrgDPControlesTempoImpressao::DataModuleDestroy()
{
    TnDMPowerParam::DataModuleDestroy();
    if (--instancias > 0)
        return;
    // The time is handed over while GravarTempoUso is still installed; after the lines below it
    // would have no receiver. An error is shown rather than passed on, so that the handlers are
    // removed all the same.
    try {
        GerenteTempo().Entregar();
    } catch (const std::exception &erro) {
        nShowException(erro);
    }
    npqDBXDataModel.AfterPrint = nullptr;
    GerenteTempo().SetOnGravarTempo(nullptr);
    GerenteTempo().OnPegarAtividade = nullptr;
}

void TnOrgDPControlesTempoImpressao::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParam::DepoisConfigurar(form);
    TnAcaoForm &gravar = *form.FindAction("ActionExecutar");
    gravar.Caption = gravar.Hint = "Gravar";
    gravar.ShortCut = "F4; Ctrl+S";
    gravar.Image = "gravar";
    // Loading also empties Mudadas, so the window starts without pending changes.
    Atividades.Abrir();
    Formularios.Abrir();
}

void TnOrgDPControlesTempoImpressao::Executar()
{
    // Each set gathers the rows refused to it, so a refusal among the activities does not keep the
    // form types from being stored.
    TnDMPowerParam::Executar();
    Atividades.Gravar();
    Formularios.Gravar();
}

std::vector<TnOrgDPControlesTempoImpressao::TnModulo> TnOrgDPControlesTempoImpressao::CriarActions()
{
    // Has to live until the return: the actions read below belong to plug-ins that are open only
    // on loan.
    const TnPacotesEmprestados emprestados;
    emprestados.AbrirOsQueTemMenus();
    std::vector<TnModulo> modulos;
    for (int numero = FnPerModuloLow; numero <= FnPerModuloHigh; ++numero) {
        const auto codigo = TnPerModulo(numero);
        if (CodigoModulo(codigo).isEmpty())
            continue;
        TnActionList todas;
        ::CriarActions(todas, {}, {codigo});
        for (const TnArquivoRelatorio &arquivo : ArquivosDeRelatorio(codigo))
            todas.Add(arquivo.Action());
        std::vector<TnAction> &acoes = modulos.emplace_back(TnModulo{codigo}).Acoes;
        // The first action of a name is kept. Report files are added after the menu, so the menu's
        // own action wins over a file's of the same name.
        for (const auto &acao : todas.Itens())
            if (!std::ranges::count(acoes, acao->Name, &TnAction::Name))
                acoes.emplace_back(*acao).OnExecute = nullptr; // its plug-in may be about to go
    }
    return modulos;
}

bool TnOrgDPControlesTempoImpressao::EhRelatorio(const TnAction &acao)
{
    // Characters six and seven of the class name decide: TnOrgRRLista is a report,
    // TnOrgDPControlesTempoImpressao is not. An action without a class counts as a report when it
    // carries additional data.
    return acao.Classe.isEmpty() ? !acao.DadoAdicional.isEmpty() : acao.Classe.mid(5).startsWith("RR");
}

// ---- assignments

void TnAtribuicoes::Abrir()
{
    Gravadas.clear();
    Mudadas.clear();
    // A row whose column is null is no assignment and is not loaded.
    const auto linhas = ExecutarSQL(QString("select CODIGOMODULO, CODIGOOBJETO, %1 from %2 where %1 is not null").arg(Coluna, Tabela));
    for (; !linhas->Eof(); linhas->Next())
        Gravadas[{TnPerModulo(linhas->Fields(0).AsInteger()), linhas->Fields(1).AsInteger()}] = linhas->Fields(2).AsInteger();
}

std::optional<int64_t> TnAtribuicoes::Ler(const TnObjeto &objeto) const
{
    // A pending change hides the stored value even when it is empty, so an assignment just taken
    // away already reads as none.
    if (const auto mudada = Mudadas.find(objeto); mudada != Mudadas.end())
        return mudada->second;
    const auto gravada = Gravadas.find(objeto);
    return gravada == Gravadas.end() ? std::nullopt : std::optional(gravada->second);
}

std::optional<int64_t> TnAtribuicoes::DoModulo(const TnDM &modulo) const
{
    // Asks the table and not the maps, so it needs no Abrir and does not see unsaved choices. A
    // module without an action is looked up as "act" plus its class name, the form that
    // GerarPrincAction uses too. The active modules are tried in order and the first with an
    // assignment wins.
    const int64_t objeto = (modulo.Action ? *modulo.Action : TnAction{.Name = "act" + modulo.ClassName()}).CodigoObjeto();
    for (const TnPerModulo codigo : ModulosAtivos())
        if (const Variant achada = PegarValorCampo(Tabela, Coluna, "CODIGOMODULO = :MODULO and CODIGOOBJETO = :OBJETO", {codigo, objeto});
            !achada.IsNull())
            return achada.AsInteger();
    return {};
}

void TnAtribuicoes::Gravar()
{
    QString erros;
    for (const auto &[objeto, codigo] : Mudadas) {
        const QString linha = "CODIGOMODULO = :MODULO and CODIGOOBJETO = :OBJETO";
        const VariantList chave{objeto.first, objeto.second};
        try {
            // An empty code takes the assignment away. Otherwise the row is updated, and inserted
            // only when the update found none.
            if (!codigo)
                LimpaRegistro(Tabela, linha, chave);
            else if (UpDateValorCampo(Tabela, Coluna, *codigo, linha, chave) == 0)
                InsertRegistro(Tabela, QString("CODIGOMODULO, CODIGOOBJETO, ") + Coluna, {objeto.first, objeto.second, *codigo});
        } catch (const EDatabaseError &erro) {
            // A refused row does not stop the others. Its line gives module, object and code, with
            // -1 standing for an assignment that was to be taken away.
            erros += QString("\r\n%1; %2; %3\r\n%4\r\n").arg(objeto.first).arg(objeto.second).arg(codigo.value_or(-1)).arg(erro.Message());
        }
    }
    // Loaded again before the message, so the maps already match the table while it is on the
    // screen.
    Abrir();
    if (!erros.isEmpty())
        nMessageDlg(Tabela + ("\r\n" + erros), mtError);
}

}
