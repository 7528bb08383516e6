/*
 * Lists the accounting entries of one debit or settlement and lets the person delete them or have
 * them made again. Everything hangs on the origin key, built from the origin, the debit's key and
 * the settlement's sequence; TipoMovimento decides which fields supply them. The list is loaded
 * when the copied row is posted and read again after the posting process has run. TipoMovimento
 * must therefore be right before the form is configured and the row is posted.
 */
#include "nCtrDMIntegracaoContabil_U.h"
#include "nConfirma.h"
#include "nCtrDMControleEstab_U.h"
#include "nCtrSConsts.h"
#include "nCtrSFuncoes_U.h"
#include "nDireitoModulo.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nMontarHist.h"
#include "nOuNulo.h"
#include "nRegistrosLcto.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nCtrSConsts;
using namespace nCtrSFuncoes_U;

namespace nCtrDMIntegracaoContabil_U {
namespace {

// An entry may be booked in another establishment than the one it comes from: coalesce compares
// the establishment of origin where there is one, while the alias shown is that of the booking.
// The left joins keep entries that have no standard history or whose user is not found.
constexpr char SQLLancamentos[] =
    "select L.CHAVELCTOCTB, E.APELIDOESTAB, L.DATALCTOCTB, L.CONTACTBDEB, L.CONTACTBCRED, H.DESCRHISTCTB, L.COMPLHIST, L.VALORLCTOCTB, "
    "U.NOMEUSUARIO from LCTOCTB L join ESTAB E on E.CODIGOEMPRESA = L.CODIGOEMPRESA and E.CODIGOESTAB = L.CODIGOESTAB "
    "left join HISTORICOCTB H on H.CODIGOHISTCTB = L.CODIGOHISTCTB left join USUARIO U on U.CODIGOUSUARIO = L.CODIGOUSUARIO "
    "where L.CODIGOEMPRESA = :EMPRESA and L.CHAVEORIGEM = :CHAVE and coalesce(L.CODIGOESTABORI, L.CODIGOESTAB) = :ESTAB "
    "order by L.CHAVELCTOCTB + 0"; // "+ 0": or the whole company is walked by its key
constexpr char SQLGerenciais[] = "select G.CODIGOCENTROCUSTO, C.DESCRCENTROCUSTO, G.VALORLCTOGER, G.NATURLCTOCTB from LCTOGER G "
                                 "join CENTROCUSTO C on C.CODIGOEMPRESA = G.CODIGOEMPRESA and C.CODIGOCENTROCUSTO = G.CODIGOCENTROCUSTO "
                                 "where G.CODIGOEMPRESA = :EMPRESA and G.CHAVELCTOCTB = :CHAVE order by G.CONTACTB, G.CODIGOCENTROCUSTO";

}

void TnCtrDMIntegracaoContabil::DataModuleCreate()
{
    TnCtrDMJanelaBase::DataModuleCreate();
    CriarLista(nClientDataSetLcto,
               {{"ChaveLctoCtb", ftLargeint, "Sequência"},
                {"ApelidoEstab", ftString, "Filial", 10},
                {"DataLctoCtb", ftDate, "Data"},
                {"ContaCtbDeb", ftLargeint, "Débito"},
                {"ContaCtbCred", ftLargeint, "Crédito"},
                {"Historico", ftString, "Histórico", 150},
                {"ValorLctoCtb", ftFMTBcd, "Valor"},
                {"Usuario", ftString, "Usuário", 20}});
    // Abort cancels the grid's own deletion of the single row, as the action has already dealt
    // with the whole list.
    nClientDataSetLcto.BeforeDelete = [this](TnClientDataSet &) { // all of them or none
        actExcluirLctoCtb();
        Abort();
    };
    // An origin of a debit gives its movement, and a class named as a credit gives "C". If neither
    // fits it stays empty, which EhCredito takes for a settlement. Whoever opens the window may
    // still replace it before the form is made.
    if (EhOrigemDebito(GetOrigem()))
        TipoMovimento = TipoDaOrigem(GetOrigem())->Movimento;
    else if (ClassName().toUpper().contains("DMCREDITO"))
        TipoMovimento = "C";
}

void TnCtrDMIntegracaoContabil::DepoisConfigurar(TnFormulario &form)
{
    TnCtrDMJanelaBase::DepoisConfigurar(form);
    const QString deQuem = EhCredito() ? "Crédito" : "Débito";
    form.SetMensagemTotais("Lançamentos Contábeis e Gerenciais");
    form.CriarToolButton(
        "Excluir Contabilização", "Excluir contabilização do " + deQuem, "Ctrl+Del", [this] { actExcluirLctoCtb(); }, "excluir");
    form.CriarToolButton(
        "Refazer Contabilização", "Refazer contabilização do " + deQuem, "Ctrl+R", [this] { actRefazerContabilizacao(); }, "atualizar");
}

int64_t TnCtrDMIntegracaoContabil::ChaveDebito() const
{
    // A debit keeps its key in the field named by its type. The movement of a settlement matches
    // none of the types, so there the key of the debit it belongs to is read from ChaveDebito.
    const auto tipo = std::ranges::find_if(TiposDebito, [this](const TnTipoDebito &t) { return TipoMovimento == t.Movimento; });
    return Campo(tipo == TiposDebito.end() ? "ChaveDebito" : tipo->CampoChave).AsInteger();
}

QString TnCtrDMIntegracaoContabil::GetChaveOrigem() const { return PegarChaveOrigem(GetOrigem(), ChaveDebito(), Seq()); }

void TnCtrDMIntegracaoContabil::LimparDados()
{
    EmptyDataSetCDS(nClientDataSet);
    EmptyDataSetCDS(nClientDataSetLcto);
}

void TnCtrDMIntegracaoContabil::nClientDataSetAfterPost()
{
    TnCtrDMJanelaBase::nClientDataSetAfterPost();
    CarregarLctoCtb();
}

void TnCtrDMIntegracaoContabil::CarregarLctoCtb()
{
    // Asked once, before the loop, since the answer is the same for each entry of the
    // establishment.
    const bool gerencial = nCtrDMControleEstab_U::ControleEstab().UsaGerencial(Empresa(), Estab());
    const TnSemControles semControles(nClientDataSetLcto);
    EmptyDataSetCDS(nClientDataSetLcto);
    const auto lidos = ExecutarSQL(SQLLancamentos, {Empresa(), GetChaveOrigem(), Estab()});
    for (TnClientDataSet &lcto = *lidos; !lcto.Eof(); lcto.Next()) {
        const QString usuario = lcto["NOMEUSUARIO"].AsString();
        // The values go in by position, in the order in which DataModuleCreate declares the
        // columns.
        nClientDataSetLcto.AppendRecord({lcto["CHAVELCTOCTB"].AsVariant(), lcto["APELIDOESTAB"].AsVariant(),
                                         lcto["DATALCTOCTB"].AsVariant(), OuNulo(lcto["CONTACTBDEB"].AsInteger()),
                                         OuNulo(lcto["CONTACTBCRED"].AsInteger()),
                                         MontarHist(lcto["DESCRHISTCTB"].AsString(), lcto["COMPLHIST"].AsString()),
                                         lcto["VALORLCTOCTB"].AsVariant(), usuario.isEmpty() ? "Desconhecido" : Capitalize(usuario)});
        // The cost centres are appended straight after their entry, and this order alone shows
        // which entry they belong to.
        if (gerencial)
            CarregarGerenciais(lcto);
    }
    nClientDataSetLcto.First();
}

void TnCtrDMIntegracaoContabil::CarregarGerenciais(const TnClientDataSet &lancamento)
{
    const auto lidos = ExecutarSQL(SQLGerenciais, {Empresa(), lancamento["CHAVELCTOCTB"].AsVariant()});
    for (TnClientDataSet &parte = *lidos; !parte.Eof(); parte.Next()) {
        const bool debito = parte["NATURLCTOCTB"].AsInteger() == nRegistrosLcto::ldDebito;
        // Such a row has no sequence, date or user of its own. Only the side given by its nature
        // gets an account, taken from the entry: a debit share of an entry from 10 to 20 shows 10
        // under debit and nothing under credit.
        nClientDataSetLcto.AppendRecord(
            {{},
             "Gerencial",
             {},
             debito ? lancamento["CONTACTBDEB"].AsVariant() : Variant(),
             debito ? Variant() : lancamento["CONTACTBCRED"].AsVariant(),
             "Centro Custo: " + parte["CODIGOCENTROCUSTO"].AsString() + " - " + parte["DESCRCENTROCUSTO"].AsString(),
             parte["VALORLCTOGER"].AsVariant()});
    }
}

void TnCtrDMIntegracaoContabil::actExcluirLctoCtb()
{
    ExigirDireitoEm(*this, ndExcluir);
    if (!ChecarContabilidade(Empresa(), Estab()))
        throw Exception("A empresa/filial não utiliza o módulo da contabilidade.");
    if (nClientDataSet.IsEmpty() || nClientDataSetLcto.IsEmpty())
        throw Exception("Não há lançamentos contábeis para excluir!");
    if (!ConfirmaSemVolta("Deseja realmente excluir os lançamentos contábeis?"))
        return;
    // Looked up after the question but before the transaction, so a limited user gets the reason
    // and nothing has been touched.
    if (const QString limite = LimiteDosLctos(Empresa(), Estab(), GetChaveOrigem()); !limite.isEmpty())
        throw Exception("Não será possível efetuar a exclusão pois este usuário é limitado no módulo da contabilidade.\r\n" + limite);
    // The final entries and the waiting ones are committed together. The list is emptied only
    // after that, so if a deletion fails it still shows what it showed before.
    TnTransacao transacao;
    ExcluirCreditoContabilizado(Empresa(), Estab(), GetChaveOrigem());
    ExcluirCreditoContabilizadoTmp(Empresa(), GetChaveOrigem());
    transacao.Commit();
    EmptyDataSetCDS(nClientDataSetLcto);
}

void TnCtrDMIntegracaoContabil::actRefazerContabilizacao()
{
    ExigirDireitoEm(*this, ndAlterar);
    if (nClientDataSet.IsEmpty())
        throw Exception("Não há lançamento selecionado para contabilizar!");
    if (!RefazerContabilizacao(Empresa(), Estab(), {}, GetChaveOrigem())) // the process asks for the new date
        return;
    const auto processo = ExigirDMNovo<TnDMPowerParam>("TnCtrDPContabilizacao");
    // For a debit Seq() is 0, so pChaveCredito names a settlement only when the window is about
    // one.
    const std::pair<const char *, Variant> parametros[] = {
        {"pCodigoEmpresa", Empresa()},   {"pCodigoEstab", Estab()},    {"pChaveCredito", Seq()},
        {"pChaveDebito", ChaveDebito()}, {"pIndividual", 1},           {"pCorrecaoErro", 0},
        {"pGravarLctoCtb", 1},           {"pMovimento", TipoMovimento}};
    for (const auto &[nome, valor] : parametros)
        processo->Param(nome) = valor;
    // Each debit type has its own switch, and only that of this origin becomes 1. Comparing
    // addresses works because TipoDaOrigem points into TiposDebito itself; with an unknown origin
    // they are all 0.
    for (const TnTipoDebito &tipo : TiposDebito)
        processo->Param(QString("pCredito") + tipo.Nome) = int(&tipo == TipoDaOrigem(GetOrigem()));
    processo->Executar();
    // The outcome is judged by the process's result module: if it is missing or empty the person
    // is warned. The list is read again in either case, so it shows what the database now holds.
    if (const auto *gerados = CriarDM<TnDMClientDataSet>("TnCtrDMLctoCtrCtb"); !gerados || gerados->nClientDataSet.IsEmpty())
        nMessageDlg("Não foram gerados lançamentos contábeis. Por favor, verifique se o lançamento possui tabela contábil ou as "
                    "configurações para contabilização/tabela contábil.",
                    mtWarning, {"Ok"});
    CarregarLctoCtb();
}

}
