/*
 * Moves orders, items and visits between pending, in execution and concluded. For orders and items
 * it also keeps the work periods: a row in ORDEMSERVICOATIVA without an end time means that its
 * user is working on that item now. Starting, stopping and concluding an item change the period
 * first, then the item's status, and from both derive the order's, inside one transaction.
 * Questions to the person come before that transaction or after its commit. Visits have no
 * periods, only a status and call-backs that must be returned before the visit can end.
 */
#include "nCatSQL.h"
#include "nConfirma.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nTransacao.h"
#include "nUtil.h"

namespace nCatSfuncoes_U {
using namespace sql;

namespace {

// Starts with "and", so it can only follow another condition.
const QString EmAberto = " and DATAHORAFINAL is null";

bool StatusValido(int status) { return status >= osPendente && status <= osConcluida; }
bool OrdemConcluida(int64_t ordem) { return PegarTemRegistro("ORDEMSERVICO", DaOrdem + " and STATUSOS = 2", {ordem}); }

// Looks at the whole order: an open period of whatever user on whatever item counts.
bool EmTrabalho(int64_t ordem) { return PegarTemRegistro("ORDEMSERVICOATIVA", DaOrdem + EmAberto, {ordem}); }

/// What an order or item gets beside its status.
QString Momentos(int status)
{
    // The coalesce keeps the first start when work resumes; something never started takes its
    // registration date, also when it is concluded directly. Going back to pending leaves both
    // times as they are.
    const QString inicio = ", DATAHORAINICIAL = coalesce(DATAHORAINICIAL, DATACADASTRO)";
    return status == osExecucao ? inicio : status == osConcluida ? inicio + ", DATAHORAFINAL = CURRENT_TIMESTAMP" : QString();
}

// Ends the active user's own period and tells whether there was one; a colleague's period on the
// same item stays open.
bool FecharPeriodo(int64_t ordem, int64_t item)
{
    return ExecutarSQLDireto("update ORDEMSERVICOATIVA set DATAHORAFINAL = CURRENT_TIMESTAMP where " + DoItem
                                 + " and CODIGOUSUARIOCAD = :USUARIO" + EmAberto,
                             {ordem, item, nDMConexao.CodigoUsuario})
        > 0;
}

}

int64_t GetIDUsuarioAtivo()
{
    return PegarValorCampo("ORDEMSERVICOATIVA A", "ID", "CODIGOUSUARIOCAD = :USUARIO and " + Origem("A") + EmAberto,
                           {nDMConexao.CodigoUsuario})
        .AsInteger();
}

int64_t GetIDOrdemServicoItemAtiva(int64_t ordem, int64_t item)
{
    return PegarValorCampo("ORDEMSERVICOATIVA", "ID", DoItem + EmAberto, {ordem, item}).AsInteger();
}

int64_t GetOSItemAtivar(int64_t ordem)
{
    // One read gives both answers: when the count is 1, the maximum is that item's number.
    const Variant itens = PegarValorCampo("ORDEMSERVICOITEM", "count(*), max(NUMEROOSITEM)", DaOrdem, {ordem});
    return itens[0] == 1 ? itens[1].AsInteger() : 0;
}

bool PodeConcluirOS(int64_t ordem) { return !PegarTemRegistro("ORDEMSERVICOITEM", DaOrdem + " and STATUS <> 2", {ordem}); }

bool PodeConcluirOSItem(int64_t ordem, int64_t item)
{
    return !PegarTemRegistro("ORDEMSERVICOSUBITEM", DoItem + " and TIPO = 1", {ordem, item});
}

void AtivarOrdemServicoItem(int64_t ordem, int64_t item)
{
    if (!CheckOrdemServicoItemExiste(ordem, item))
        return;
    // Checked across users: an item has one open period at a time, even if it is the caller's own.
    if (GetIDOrdemServicoItemAtiva(ordem, item))
        throw Exception("Este item já encontra-se em execução!");
    // With no open period the ID is 0, which finds no row, and no question is asked.
    const Variant outro = PegarValorCampo("ORDEMSERVICOATIVA", "NUMEROOS, NUMEROOSITEM", "ID = :ID", {GetIDUsuarioAtivo()});
    if (!outro.IsNull()
        && !Confirma(Format("Usuário encontra-se ativo na ordem de serviço: %d Item: %d. Deseja desativar? ", outro.AsList())))
        return;

    // From here the old period's end, the new period and the statuses stand or fall together. A
    // refusal below therefore also takes back the stop of the previous item.
    TnTransacao transacao;
    if (!outro.IsNull())
        DesativarOrdemServicoItem(outro[0].AsInteger(), outro[1].AsInteger());
    if (OrdemConcluida(ordem))
        throw Exception(Format("Ordem de serviço nº. %d já esta concluída, não sendo possível reativa-la", {ordem}));
    if (ChecarOSItemConcluido(ordem, item))
        throw Exception(Format("Item nº. %d da ordem de serviço nº. %d já esta concluído, não sendo possível reativa-lo.", {item, ordem}));
    // The period row is written inside the callback, because its ID is only known there.
    IncluirComProximoCodigo("ORDEMSERVICOATIVA", "ID", {}, {}, [&](int64_t id) {
        InsertRegistro("ORDEMSERVICOATIVA", "CODIGOREVENDAORIGEM, ID, NUMEROOS, NUMEROOSITEM, CODIGOUSUARIOCAD, DATAHORAINICIAL",
                       {REVENDAUSUARIOATIVO, id, ordem, item, nDMConexao.CodigoUsuario, PegarDataServidor(false)});
    });
    // Raises the order to "in execution" together with the item.
    SetStatusOrdemServicoItem(ordem, osExecucao, item);
    transacao.Commit();
}

void DesativarOrdemServicoItem(int64_t ordem, int64_t item)
{
    TnTransacao transacao;
    // Without an own open period nothing changes, so a user can't reset an item on which somebody
    // else is working.
    if (!FecharPeriodo(ordem, item))
        return;
    // The item may have been concluded by a colleague while this period ran; then only the period
    // ends.
    if (!ChecarOSItemConcluido(ordem, item))
        SetStatusOrdemServicoItem(ordem, osPendente, item);
    // The item's change to pending doesn't reach the order, so it is decided here: the order goes
    // back only when nobody works on it any more.
    if (!OrdemConcluida(ordem) && !EmTrabalho(ordem))
        SetStatusOS(ordem, osPendente);
    transacao.Commit();
}

void ConcluirOrdemServicoItem(int64_t ordem, int64_t item)
{
    if (!CheckOrdemServicoItemExiste(ordem, 0) || !CheckOrdemServicoItemExiste(ordem, item))
        return;
    // A repeated conclusion ends here and keeps the first end time.
    if (item ? ChecarOSItemConcluido(ordem, item) : OrdemConcluida(ordem))
        return;
    if (item == 0) {
        if (!PodeConcluirOS(ordem))
            throw Exception(Format("Ordem de serviço nº %d possui itens pendentes não sendo possível concluí-la.", {ordem}));
        return SetStatusOS(ordem, osConcluida);
    }
    // "Yes" opens the reading and leaves the item unconcluded; "no" goes on with the conclusion in
    // spite of the sub-items.
    if (!PodeConcluirOSItem(ordem, item)
        && Confirma(Format("Ordem de Serviço nº: %d Item nº: %d possui subitens de pendência, deseja verificá-los?", {ordem, item})))
        return LeituraOrdemServico(QString::number(ordem), QString::number(item), {});

    TnTransacao transacao;
    // The result doesn't matter: who concludes an item need not have been working on it.
    FecharPeriodo(ordem, item);
    SetStatusOSItem(ordem, item, osConcluida);
    // Has to follow the item's update, or this very item would still count as open.
    const bool foiOUltimo = PodeConcluirOS(ordem);
    if (!foiOUltimo && !EmTrabalho(ordem))
        SetStatusOS(ordem, osPendente);
    transacao.Commit();
    // Asked after the commit: the item stays concluded whatever the answer. After a "no" the order
    // keeps its present status, with all its items concluded.
    if (foiOUltimo && Confirma(Format("Deseja concluir a ordem de serviço nº: %d ?", {ordem})))
        SetStatusOS(ordem, osConcluida);
}

// Item 0 changes only the order. Pending is not passed on to the order, and concluded only once no
// item is left open; the callers deal with the rest.
void SetStatusOrdemServicoItem(int64_t ordem, int status, int64_t item)
{
    TnTransacao transacao;
    if (item)
        SetStatusOSItem(ordem, item, status);
    if (status == osExecucao || (status == osConcluida && PodeConcluirOS(ordem)))
        SetStatusOS(ordem, status);
    transacao.Commit();
}

void SetStatusOS(int64_t ordem, int status)
{
    if (!StatusValido(status)) {
        nMessageDlg("Status inválido para a ordem de serviço.", mtError);
        return;
    }
    if (!CheckOrdemServicoItemExiste(ordem, 0))
        return;
    // Repeated here although callers check too, as this is the one statement that writes an
    // order's status.
    if (status == osConcluida && !PodeConcluirOS(ordem))
        throw Exception(Format("A Ordem de Serviço nº. %d possui itens pendentes não sendo possível concluí-la!", {ordem}));
    if (!ExecutarSQLDireto("update ORDEMSERVICO set STATUSOS = :STATUS" + Momentos(status) + " where " + DaOrdem, {status, ordem}))
        nMessageDlg("Não foi possível alterar o status da ordem de serviço.", mtError);
}

void SetStatusOSItem(int64_t ordem, int64_t item, int status)
{
    // An invalid status gets the same message as a missing item. It is a message and not an
    // exception, so the caller's transaction goes on.
    if (!StatusValido(status) || !CheckOrdemServicoItemExiste(ordem, item))
        nMessageDlg("Item não localizado.", mtError);
    else if (!ExecutarSQLDireto("update ORDEMSERVICOITEM set STATUS = :STATUS" + Momentos(status) + " where " + DoItem,
                                {status, ordem, item}))
        nMessageDlg("Não foi possível alterar o status do item.", mtError);
}

void AtivarVisita(int64_t visita)
{
    if (PegarTemRegistro("VISITA", DaVisita + " and STATUS = 2", {visita}))
        throw Exception(Format("Visita nº. %d ja esta concluida, não sendo possível reativa-la", {visita}));
    SetStatusVisita(visita, osExecucao);
}

// Doesn't look at the present status: a concluded visit becomes pending as well, and AtivarVisita
// then accepts it.
void DesativarVisita(int64_t visita) { SetStatusVisita(visita, osPendente); }

bool PodeConcluirVisita(int64_t visita)
{
    if (!CheckVisitaItemExiste(visita, 0))
        return false;
    if (PegarTemRegistro("VISITAITEM", DaVisita + " and " + RetornoAberto, {visita}))
        throw Exception(Format("A visita nº. %d possui retornos pendentes não sendo possível concluí-la", {visita}));
    return true;
}

void ConcluirVisita(int64_t visita)
{
    if (PodeConcluirVisita(visita))
        SetStatusVisita(visita, osConcluida);
}

void SetStatusVisita(int64_t visita, int status)
{
    const QString fim = status == osConcluida ? ", DATAFINAL = CURRENT_DATE" : "";
    // "is distinct from" also matches a null status, and makes a second conclusion touch no row:
    // the end date stays and the message below appears once.
    const QString comando = "update VISITA set STATUS = :STATUS" + fim + " where " + DaVisita + " and STATUS is distinct from :STATUS";
    if (ExecutarSQLDireto(comando, {status, visita}) && status == osConcluida)
        nMessageDlg("Visita Concluída!", mtInformation, {"OK"});
}

bool VisitaTemRetornoVencido(int64_t visita, int64_t item)
{
    const QString vencido = " and " + RetornoAberto + " and " + RetornoVencido;
    // For a whole visit one overdue call-back among its items is enough.
    return item ? PegarTemRegistro("VISITAITEM", DoItemVisita + vencido, {visita, item})
                : CheckVisitaItemExiste(visita, 0) && PegarTemRegistro("VISITAITEM", DaVisita + vencido, {visita});
}

void ConcluirRetornoItem(int64_t visita, int64_t item, const QString &comentario)
{
    // Keeps a call-back that is already returned from getting a second comment.
    const QString aberto = DoItemVisita + " and RETORNADO is distinct from 1";
    // Trimmed only for this test; the comment is stored with its blanks.
    if (Trim(comentario).isEmpty()) {
        UpDateValorCampo("VISITAITEM", "RETORNADO", 1, aberto, {visita, item});
        return;
    }
    // The text is stored encrypted, so it can't be extended in SQL: it is decrypted, lengthened
    // and encrypted again as a whole.
    const QString descricao = DeCripto(PegarValorCampo("VISITAITEM", "DESCRVISITAITEM", DoItemVisita, {visita, item}).AsString());
    ExecutarSQLDireto("update VISITAITEM set RETORNADO = 1, DESCRVISITAITEM = :DESCRICAO where " + aberto,
                      {Cripto(descricao + "\r\n\r\nComentário de conclusão do Retorno: \r\n" + comentario), visita, item});
}

}
