/*
 * Lets a person work on a project kept in the central database: choose it, start and conclude its
 * items, and add observations or sub-items. Executar logs in and fills Sessao and Itens, on which
 * the other methods work. A change of state shows at once and is queued on FThread;
 * SituacaoAplicada later confirms it or takes it back. FraIniciado points into Itens, so the list
 * has to keep its elements in place, and the queue has to be emptied before the list is replaced.
 * The form learns of changes through AoListar and AoMudar.
 */
#include "nVKDDPProjeto_U.h"
#include "nDMPersonalizacao.h"
#include "nDialogos.h"
#include "nFrmDlgScrollBox.h"
#include "nOuNulo.h"
#include "nSenha.h"
#include "nUtil.h"
#include "nVKDSFuncoes_U.h"
#include <QScopeGuard>

using namespace nVKDSFuncoes_U;

namespace nVKDDPProjeto_U {
namespace {

const VariantList Lados{"Cliente=C", "Distribuidor=N"};
// Shared by the list of projects and by Entrar, so both apply the same test. The inner join leaves
// out projects without an order item whose status differs from 2. Further joins are appended to
// it, so it has to end where one can follow.
const QString ComOrdemAberta = "PROJETO PJ join ORDEMSERVICOITEM OI on OI.CODIGOPROJETO = PJ.CODIGOPROJETO and OI.STATUS <> 2";

// Empty or blank text gives the default: Letra("C", 'N') is 'C', Letra("", 'N') is 'N'.
char Letra(const QString &texto, char padrao) { return Trim(texto).isEmpty() ? padrao : texto[0].toLatin1(); }

VariantList ProjetosAbertos()
{
    const auto lidos = ExecutarSQL(
        "select PJ.CODIGOPROJETO, PJ.DESCRPROJETO, PJ.INICIOPROJETO, OI.NUMEROOS, OI.NUMEROOSITEM, US.NOMEUSUARIO from " + ComOrdemAberta
            + " join USUARIO US on US.CODIGOUSUARIO = OI.CODIGOUSUARIODESTINO where PJ.CODIGOCLIENTE = :CLIENTE "
              "and PJ.CONCLUSAOPROJETO is null order by PJ.CODIGOPROJETO",
        {nDMPersonalizacao.GetPersoCodigo()}, nSQLConnectionNew());
    VariantList projetos;
    for (; !lidos->Eof(); lidos->Next()) {
        // The part after the last "=" is the value of the entry: project 12 in order 345, item 2,
        // ends in "=12/345/2". Entrar takes it apart again. All the fields go into one arg call,
        // so a "%1" inside a description isn't replaced.
        const auto campo = [&](int i) { return lidos->Fields(i).AsString(); };
        // A project may have several orders' items.
        projetos.push_back(QString("%1 %2  | Inicio: %3  | Ordem de Serviço: %4  Item: %5  | Usuário Destino: %6=%1/%4/%5")
                               .arg(campo(0), campo(1), campo(2), campo(3), campo(4), campo(5)));
    }
    return projetos;
}

int64_t UsuarioDaRevenda(const QString &nome, const QString &senha)
{
    if (nome.isEmpty() || senha.isEmpty())
        throw EnParam(nome.isEmpty() ? "pUsuario" : "pSenha", "Nome ou Senha de usuário não pode ser nulo.");
    // The name is compared in upper case, and only users that belong to a reseller are looked up.
    const Variant usuario = PegarValorCampo("USUARIO", "CODIGOUSUARIO, SENHAUSUARIO", "NOMEUSUARIO = :NOME and CODIGOREVENDA is not null",
                                            {nome.toUpper()}, nSQLConnectionNew());
    if (!SenhaConfere(senha, usuario[1].AsString()))
        throw EnParam("pSenha", "Nome ou Senha de usuário não conferem.");
    return usuario[0].AsInteger();
}

}

// ---- its life

void TnVKDDPProjeto::GerarPrincAction(const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &, const TnPerModulos &modulos)
{
    // Takes the place of the handler that is passed in, which goes unused: the central has to be
    // reachable before the module is created, and the project gets its own window. Errors are
    // shown here and don't leave the action.
    const auto abrir = [](TnAction &acao) {
        try {
            ExigirCentral();
            MostrarProjeto(dynamic_cast<TnVKDDPProjeto &>(*CriarDM(acao.Classe, &acao)));
        } catch (const std::exception &erro) {
            nShowException(erro);
        }
    };
    GerarPrincActionDeclarado(classe, acoes, abrir, modulos);
}

void TnVKDDPProjeto::DataModuleCreate()
{
    // The timer is only set up here; Executar starts it once a project is open.
    nTimer.setInterval(std::chrono::minutes(1));
    nTimer.callOnTimeout([this] { SetInfoStatusBar(true); });
    FThread = std::make_shared<TnVKDThProjetoSetarSituacao>();
    // Set before Start, so that the thread has its callback from the first change on.
    FThread->AoTerminar = [this](const auto &mudanca, auto resultado, const QString &texto) {
        SituacaoAplicada(mudanca, resultado, texto);
    };
    FThread->Start();
}

void TnVKDDPProjeto::DataModuleDestroy()
{
    // Queued changes are written before the thread is stopped. The callback holds this module, so
    // the thread has to be stopped while the module still exists.
    FThread->Esvaziar();
    FThread->Parar();
    nSQLConnectionNewClose();
}

void TnVKDDPProjeto::DepoisConfigurar(TnFormulario &form) { form.FindAction("ActionExecutar")->Hint = "Abrir um projeto"; }

void TnVKDDPProjeto::Mudou() const
{
    // Without a form nobody has set the callback.
    if (AoMudar)
        AoMudar();
}

// ---- opening a project

void TnVKDDPProjeto::Executar()
{
    // Waiting changes name items of the present list, and SituacaoAplicada looks them up there, so
    // they have to be dealt with before LerItens replaces it.
    FThread->Esvaziar();
    // Closes the connection on each way out, be it a cancelled login or an exception.
    const auto fechar = qScopeGuard(nSQLConnectionNewClose);
    if (!PedirLogin())
        return;
    Progresso().SetEhCircular(true);
    Progresso().MostrarTexto("Transferindo projeto da Mirvane Sistemas...");
    LerItens();
    LerTotais();
    SetInfoStatusBar(false);
    nTimer.start();
}

bool TnVKDDPProjeto::PedirLogin()
{
    const VariantList projetos = ProjetosAbertos();
    if (projetos.empty())
        throw Exception("Sua empresa não tem projeto aberto ou não possue projeto vinculado a um item de ordem de serviço ativo.");
    TnFrmDlgScrollBox login("Informe os parâmetros");
    login.AddParam("pProjeto",
                   {{"DisplayLabel", "Projeto"}, {"TipoControle", "ntcListBox"}, {"NomesValores", projetos}, {"Required", true}}) =
        projetos.front().AsString().section('=', -1);
    login.AddParam("pTipoUsuario",
                   {{"DisplayLabel", "Tipo usúario"}, {"TipoControle", "ntcComboBox"}, {"NomesValores", Lados}, {"Required", true}}) = "C";
    const TnPropriedade daRevenda{"ExpressaoEnabled", "pTipoUsuario = 'N'"};
    login.AddParam("pUsuario", {{"Size", 20}, {"DisplayLabel", "Usúario"}, {"CharCase", "ecUpperCase"}, daRevenda});
    login.AddParam("pSenha", {{"DisplayLabel", "Senha"}, {"DisplayWidth", 20}, {"PasswordChar", "#"}, daRevenda});
    login.CriarForm().Tamanho = {710, 300};
    TnSessao nova;
    // Entrar fills a local session while the dialog is closing. Sessao is replaced only after the
    // dialog was accepted, so cancelling leaves the open project as it was.
    login.OnCloseQuery = [&] { nova = Entrar(login); };
    if (!login.ShowModal())
        return false;
    Sessao = nova;
    return true;
}

TnVKDDPProjeto::TnSessao TnVKDDPProjeto::Entrar(const TnpqPowerParam &login) const
{
    TnSessao sessao;
    // "12/345/2" gives project 12, order 345 and item 2.
    const QStringList escolhido = login.Param("pProjeto").AsString().split('/');
    sessao.CodigoProjeto = escolhido.value(0).toLongLong();
    sessao.TipoUsuario = Letra(login.Param("pTipoUsuario").AsString(), 'C');
    // Only the reseller's side gives a name and a password; the customer's side works under the
    // code that PegarCodigoUsuarioCliente returns.
    sessao.CodigoUsuario = sessao.TipoUsuario == 'N'
        ? UsuarioDaRevenda(Trim(login.Param("pUsuario").AsString()), login.Param("pSenha").AsString())
        : PegarCodigoUsuarioCliente();
    // Read anew, because the project may have been concluded, or its order item closed, while the
    // dialog stood open. No row means that the order item no longer qualifies.
    const Variant projeto =
        PegarValorCampo(ComOrdemAberta + " left join USUARIO U on U.CODIGOUSUARIO = PJ.CODIGOUSUARIO",
                        "OI.NUMEROOS, OI.NUMEROOSITEM, PJ.CONCLUSAOPROJETO, PJ.SATISFACAO, PJ.COMENTARIOCONCLUSAO, U.NOMEUSUARIOCOMPL",
                        "PJ.CODIGOPROJETO = :PROJETO and OI.NUMEROOS = :OS and OI.NUMEROOSITEM = :ITEM",
                        {sessao.CodigoProjeto, escolhido.value(1).toLongLong(), escolhido.value(2).toLongLong()}, nSQLConnectionNew());
    if (projeto.IsNull())
        throw EnParam("pProjeto", "O projeto não está vinculado a um item de ordem de serviço ativo.");
    if (!projeto[2].IsNull())
        throw EnParam("pProjeto", "Projeto concluído em " + projeto[2].AsString());
    sessao.NumeroOS = projeto[0].AsInteger();
    sessao.NumeroOSItem = projeto[1].AsInteger();
    sessao.Satisfacao = projeto[3];
    sessao.Comentario = projeto[4].AsString();
    sessao.Responsavel = projeto[5].AsString();
    return sessao;
}

void TnVKDDPProjeto::LerItens()
{
    // The form lets go of the old ones before they end; a failure leaves none, rather than those of another project.
    const std::list<TnItemProjeto> antigos = std::exchange(Itens, {});
    // It points into the list that has just been given up.
    FraIniciado = nullptr;
    // Declared after antigos, so it runs before antigos is destroyed, on failure too: the form
    // rebuilds itself while the old items still exist.
    const auto mostrar = qScopeGuard([this] {
        if (AoListar)
            AoListar();
    });
    const auto lidos = ExecutarSQL("select CODIGOITEMPROJETO, TIPOPROJETO, CLASSIFPROJETO, DESCRITEMPROJETO, RESPONSAVELPROJETO, "
                                   "SITUACAOPROJETO, OBSERVITEMPROJETO, CODIGOUSUARIOITEM from PROJETOITEM where CODIGOPROJETO = :PROJETO "
                                   "order by CLASSIFPROJETO, TIPOPROJETO, DESCRITEMPROJETO",
                                   {Sessao.CodigoProjeto}, nSQLConnectionNew());
    for (TnClientDataSet &lido = *lidos; !lido.Eof(); lido.Next()) {
        TnItemProjeto &item = Itens.emplace_back(TnItemProjeto{.CODIGOITEMPROJETO = lido["CODIGOITEMPROJETO"].AsInteger(),
                                                               .Analitico = lido["TIPOPROJETO"].AsInteger() != 1,
                                                               .CLASSIFPROJETO = lido["CLASSIFPROJETO"].AsString(),
                                                               .Descricao = lido["DESCRITEMPROJETO"].AsString(),
                                                               .Observacao = lido["OBSERVITEMPROJETO"].AsString(),
                                                               .RESPONSAVELPROJETO = Letra(lido["RESPONSAVELPROJETO"].AsString(), 'N'),
                                                               .SITUACAOPROJETO = Letra(lido["SITUACAOPROJETO"].AsString(), 'P'),
                                                               .USUINIITEM = lido["CODIGOUSUARIOITEM"].AsInteger()});
        // An item in execution by somebody else is shown as taken. In a session of user 7, an item
        // started by user 9 becomes 'O'; one without a recorded user stays 'I' and counts as this
        // user's.
        if (item.SITUACAOPROJETO == 'I' && item.USUINIITEM && item.USUINIITEM != Sessao.CodigoUsuario)
            item.SITUACAOPROJETO = 'O';
        if (item.SITUACAOPROJETO == 'I')
            FraIniciado = &item;
        item.SituacaoGravada = item.SITUACAOPROJETO;
    }
    // What was written here stands in sub-items of the order, the newest last.
    const auto escritas = ExecutarSQL(
        "select CODIGOITEMPROJETO, DESCROSSUBITEM, NUMEROOS, NUMEROOSITEM, NUMEROOSSUBITEM from ORDEMSERVICOSUBITEM where CODIGOPROJETO = :PROJETO "
        "and CODIGOITEMPROJETO is not null order by NUMEROOS, NUMEROOSITEM, NUMEROOSSUBITEM",
        {Sessao.CodigoProjeto}, nSQLConnectionNew());
    for (; !escritas->Eof(); escritas->Next())
        if (const auto item = std::ranges::find(Itens, escritas->Fields(0).AsInteger(), &TnItemProjeto::CODIGOITEMPROJETO);
            item != Itens.end()) {
            // Later rows overwrite earlier ones, so the newest observation is shown whatever order
            // it belongs to. The sub-item number is kept only if that row belongs to the session's
            // order item; otherwise it is 0, and Obs adds a new sub-item instead of changing one
            // of another order.
            const bool destaOrdem =
                escritas->Fields(2).AsInteger() == Sessao.NumeroOS && escritas->Fields(3).AsInteger() == Sessao.NumeroOSItem;
            item->Observacao = escritas->Fields(1).AsString();
            item->NUMEROOSSUBITEM = destaOrdem ? escritas->Fields(4).AsInteger() : 0;
        }
}

// ---- starting and concluding

void TnVKDDPProjeto::BitBtnSituacaoClick(TnItemProjeto &item, char situacao)
{
    if (situacao == 'I')
        for (TnItemProjeto &outro : Itens) {
            // Only items on the same side that this user has in execution stand in the way.
            if (&outro == &item || outro.SITUACAOPROJETO != 'I' || !DoMeuLado(outro) || outro.USUINIITEM != Sessao.CodigoUsuario)
                continue;
            // The answer is the index of the button, so anything but "Sim" gives up the start.
            // Items concluded earlier in this loop stay concluded.
            if (nMessageDlg(QString("O item \"%1\" esta iniciada, concluir?").arg(outro.Descricao), mtConfirmation, {"Sim", "Não"}) != 0)
                return;
            SetarSituacao(outro, 'C');
        }
    SetarSituacao(item, situacao);
}

TnVKDObProjetoSetarSituacaoInfo TnVKDDPProjeto::Mudanca(const TnItemProjeto &item, char situacao) const
{
    return {Sessao.CodigoProjeto, item.CODIGOITEMPROJETO, Sessao.CodigoUsuario, situacao, FUsuariosSelecionados};
}

void TnVKDDPProjeto::SetarSituacao(TnItemProjeto &item, char situacao)
{
    if (situacao != 'I' && situacao != 'C')
        throw Exception(QString("Situação %1 não pode ser alterada").arg(situacao));
    // Only a notice: the item is started all the same.
    if (situacao == 'I' && FUsuariosSelecionados.empty())
        nMessageDlg("Nenhum usuário selecionado para ser treinado.");
    item.USUINIITEM = Sessao.CodigoUsuario;
    item.SITUACAOPROJETO = situacao;
    // Counts the change before it is queued, as SituacaoAplicada counts it down again.
    // SituacaoGravada isn't touched here, so it still holds the state to return to if the write
    // fails.
    ++item.SetandoSituacao;
    FThread->Add(Mudanca(item, situacao));
    Mudou();
}

void TnVKDDPProjeto::SituacaoAplicada(const TnVKDObProjetoSetarSituacaoInfo &mudanca, TnVKDThProjetoSetarSituacao::TnResultado resultado,
                                      const QString &texto)
{
    using enum TnVKDThProjetoSetarSituacao::TnResultado;
    // The item has to be in the list still, since the result of the search is used unchecked.
    TnItemProjeto &item = *std::ranges::find(Itens, mudanca.Item, &TnItemProjeto::CODIGOITEMPROJETO);
    // A failure keeps the last written state, and a conflict means that another user has the item.
    if (resultado != Falhou)
        item.SituacaoGravada = resultado == Gravada ? mudanca.Situacao : 'O';
    // The shown state is settled only by the last waiting change. If an item is started and
    // concluded quickly, the counter is 2; the result for 'I' lowers it to 1 and the item goes on
    // showing 'C'. If the conclusion then fails, the counter reaches 0 and the item shows 'I'
    // again.
    if (--item.SetandoSituacao == 0)
        item.SITUACAOPROJETO = item.SituacaoGravada;
    // Follows the written state rather than the shown one, so a start that is still queued doesn't
    // count yet.
    if (item.SituacaoGravada == 'I')
        FraIniciado = &item;
    else if (FraIniciado == &item)
        FraIniciado = nullptr;
    Mudou();
    if (resultado == Conflito)
        nMessageDlg("Alterando situação:\r\n" + texto, mtError);
    if (resultado == Falhou)
        nMessageDlg(QString("Erro ao Alterando situação do \"%1\":\r\n%2").arg(item.Descricao, texto), mtError);
    try {
        SetInfoStatusBar(false);
    } catch (const Exception &erro) {
        nShowException(erro); // raised, it would end the thread
    }
}

bool TnVKDDPProjeto::DoCloseQuery()
{
    // FraIniciado depends on the results of queued changes, so they have to be in before it is
    // looked at.
    FThread->Esvaziar();
    if (!FraIniciado)
        return true;
    TnItemProjeto &item = *FraIniciado;
    // The values are the positions of the first two buttons below.
    enum { Concluir, ComSubitem };
    const int resposta = nMessageDlg("O item '" + item.Descricao
                                         + "' esta iniciado, sendo necessário concluí-lo para fechar o projeto.\r\n Caso este item ainda "
                                           "não tenha sido executado por completo deve-se abrir um novo subitem.",
                                     mtConfirmation, {"Concluir", "Concluir e Criar Novo Subitem", "Cancelar"});
    // Cancelling the dialog of the new sub-item also keeps the workspace open.
    if (resposta != Concluir && !(resposta == ComSubitem && Novo(item)))
        return false;
    bool concluido = false;
    try {
        // Written directly and not through the queue, because the answer decides whether the
        // workspace may close.
        concluido = Mudanca(item, 'C').Gravar(nSQLConnectionNew());
    } catch (const Exception &erro) { // the program must close all the same
        nMessageDlg("O item continua em execução na central de suporte:\r\n" + erro.Message(), mtWarning);
        return true;
    }
    // If the central refuses, the item counts as taken by another user and the workspace stays
    // open this time. FraIniciado is cleared in both cases, so this item won't hold up the next
    // attempt.
    item.SITUACAOPROJETO = item.SituacaoGravada = concluido ? 'C' : 'O';
    FraIniciado = nullptr;
    SetInfoStatusBar(false);
    nShowMessage(concluido ? "Conclusão do item realizada com sucesso!" : "Não foi possível concluir o item iniciado!");
    return concluido;
}

// ---- observations and sub-items

void TnVKDDPProjeto::Obs(TnItemProjeto &item)
{
    TnFrmDlgScrollBox dialogo(item.Descricao);
    dialogo.AddParam("pObservacao", {{"Dicionario", "VARCHARBIG"}, {"DisplayLabel", "Observação"}}) = item.Observacao;
    if (!dialogo.ShowModal())
        return;
    const QString texto = dialogo.Param("pObservacao").AsString(), daOrdem = "NUMEROOS = :OS and NUMEROOSITEM = :ITEM";
    TnDMConexao &central = nSQLConnectionNew();
    const int64_t revenda = nDMPersonalizacao.GetPersoCodigoRevenda();
    const auto incluir = [&](int64_t subitem) {
        InsertRegistro(
            "ORDEMSERVICOSUBITEM",
            "NUMEROOS, NUMEROOSITEM, NUMEROOSSUBITEM, RESUMOSUBITEM, CODIGOREVENDAORIGEM, RESPONSAVEL, CODIGOREVENDARESPONSAVEL, "
            "CODIGOUSUARIOCAD, CODIGOUSUARIODESTINO, TIPO, CODIGOPROJETO, CODIGOITEMPROJETO, DESCROSSUBITEM",
            {Sessao.NumeroOS, Sessao.NumeroOSItem, subitem, "Observação projeto, item " + item.Descricao, revenda, 2, revenda,
             Sessao.CodigoUsuario, Sessao.CodigoUsuario, 0, Sessao.CodigoProjeto, item.CODIGOITEMPROJETO, OuNulo(texto)},
            central);
    };
    // The first observation in this order item creates a sub-item and remembers its number; later
    // ones change that same row.
    if (!item.NUMEROOSSUBITEM) {
        item.NUMEROOSSUBITEM = IncluirComProximoCodigo("ORDEMSERVICOSUBITEM", "NUMEROOSSUBITEM", daOrdem,
                                                       {Sessao.NumeroOS, Sessao.NumeroOSItem}, incluir, central);
    } else if (!UpDateValorCampo("ORDEMSERVICOSUBITEM", "DESCROSSUBITEM", OuNulo(texto), daOrdem + " and NUMEROOSSUBITEM = :SUBITEM",
                                 {Sessao.NumeroOS, Sessao.NumeroOSItem, item.NUMEROOSSUBITEM}, central)) {
        // No row was changed, so the number is forgotten and the next attempt adds a new sub-item.
        item.NUMEROOSSUBITEM = 0;
        throw Exception("Alterando observação:\r\n" + AvisarOutroAlterou(central, Sessao.CodigoProjeto, item.CODIGOITEMPROJETO));
    }
    // Reached only after the write succeeded, so the list doesn't show an observation that wasn't
    // saved.
    item.Observacao = texto;
    Mudou();
    nMessageDlg("Observação Salva!", mtInformation, {"OK"});
}

bool TnVKDDPProjeto::Novo(TnItemProjeto &pai)
{
    TnFrmDlgScrollBox dialogo("Novo item de " + pai.Descricao);
    dialogo.AddParam("pDescricao", {{"Size", 50}, {"DisplayLabel", "Descrição"}, {"Required", true}});
    dialogo.AddParam("pResponsavel",
                     {{"DisplayLabel", "Responsável"}, {"TipoControle", "ntcComboBox"}, {"NomesValores", Lados}, {"Required", true}}) = "C";
    dialogo.AddParam("pObservacao", {{"Size", 50}, {"DisplayLabel", "Observação"}});
    if (!dialogo.ShowModal())
        return false;

    // Compared by address: pai has to be an element of Itens, not a copy.
    auto lugar = std::ranges::find_if(Itens, [&](const TnItemProjeto &item) { return &item == &pai; });
    int ultimo = 0;
    for (++lugar; lugar != Itens.end() && lugar->CLASSIFPROJETO.startsWith(pai.CLASSIFPROJETO); ++lugar)
        if (lugar->CLASSIFPROJETO.size() == pai.CLASSIFPROJETO.size() + 3)
            ultimo = std::max(ultimo, lugar->CLASSIFPROJETO.right(2).toInt());
    TnItemProjeto novo{.CLASSIFPROJETO = pai.CLASSIFPROJETO + '.' + PreencherEsquerda(QString::number(ultimo + 1), 2),
                       .Descricao = dialogo.Param("pDescricao").AsString(),
                       .Observacao = dialogo.Param("pObservacao").AsString(),
                       .RESPONSAVELPROJETO = Letra(dialogo.Param("pResponsavel").AsString(), 'C')};

    TnDMConexao &central = nSQLConnectionNew();
    const QString doProjeto = "CODIGOPROJETO = :PROJETO";
    const auto incluir = [&](int64_t codigo) {
        const Variant servico = PegarValorCampo("PROJETOITEM", "CODIGOSERVICOMODULO", doProjeto + " and CODIGOITEMPROJETO = :ITEM",
                                                {Sessao.CodigoProjeto, codigo - 1}, central);
        // Type 2 and state "P" agree with the defaults of TnItemProjeto, so the item in memory
        // matches its row without being read again.
        InsertRegistro(
            "PROJETOITEM",
            "CODIGOPROJETO, CODIGOITEMPROJETO, TIPOPROJETO, CLASSIFPROJETO, DESCRITEMPROJETO, RESPONSAVELPROJETO, SITUACAOPROJETO, "
            "OBSERVITEMPROJETO, TEMPOESTIMADO, CODIGOSERVICOMODULO",
            {Sessao.CodigoProjeto, codigo, 2, novo.CLASSIFPROJETO, novo.Descricao, QString(novo.RESPONSAVELPROJETO), "P",
             OuNulo(novo.Observacao), 1, servico},
            central);
    };
    novo.CODIGOITEMPROJETO =
        IncluirComProximoCodigo("PROJETOITEM", "CODIGOITEMPROJETO", doProjeto, {Sessao.CodigoProjeto}, incluir, central);
    // Inserting into a std::list leaves pai and FraIniciado valid, which DoCloseQuery needs when
    // it goes on to conclude the item.
    Itens.insert(lugar, novo);
    if (AoListar)
        AoListar();
    return true;
}

}
