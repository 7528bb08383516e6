/*
 * Turns a batch of prepared entries and their cost-centre splits into records of the entry
 * registry. Contabilizar numbers the transactions, reserves a run of keys for each company and
 * then walks cdsLctoCtb, posting each entry and, when it was accepted, its splits. Both steps work
 * on the same TnCtbDMLctoCtb, which is emptied after each entry. An entry's splits are still found
 * by the provisional key after the final one has been given. Refusals are counted in problemas and
 * raise only once the whole batch has been tried.
 */
#include "nDMContabilizaContabil_U.h"
#include "nCtbDMLctoCtb_U.h"
#include "nCtbDMLctoGer_U.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nSQLTexto.h"

using namespace nCtbDMLctoCtb_U;

namespace nDMContabilizaContabil_U {

TnDMContabilizaContabil::TnDMContabilizaContabil()
{
    cdsLctoCtb.FieldDefs = {{"CodigoEmpresa", ftInteger}, {"ChaveLctoCtb", ftLargeint}, {"CodigoEstab", ftInteger},
                            {"CodigoLoteCtb", ftInteger}, {"DataLctoCtb", ftDate},      {"CodigoOrigLctoCtb", ftString, 2},
                            {"ContaCtbDeb", ftLargeint},  {"ContaCtbCred", ftLargeint}, {"CodigoHistCtb", ftInteger},
                            {"ComplHist", ftString, 300}, {"ValorLctoCtb", ftFloat},    {"ChaveOrigem", ftString, 30},
                            {"TransCTB", ftLargeint}};
    cdsLctoGer.FieldDefs = {{"CodigoEmpresa", ftInteger}, {"ChaveLctoCtb", ftLargeint}, {"CodigoCentroCusto", ftLargeint},
                            {"NaturLctoCtb", ftSmallint}, {"ContaCtb", ftLargeint},     {"DataLctoCtb", ftDate},
                            {"ValorLctoGer", ftFloat}};
    for (TnClientDataSet *dados : {&cdsLctoCtb, &cdsLctoGer}) {
        dados->nLogChanges = false;
        dados->CreateDataSet();
    }
}

// The leading :: is needed, because inside the class this method's own name hides the free
// function.
void TnDMContabilizaContabil::LimparCDS()
{
    ::LimparCDS(cdsLctoCtb);
    ::LimparCDS(cdsLctoGer);
}

// MsgLista wins over the tree list. With MsgExibir off, or no list set, nothing is shown, but
// Problema still counts and Contabilizar still raises.
void TnDMContabilizaContabil::Msg(TnTipoMensagem tipo, const QString &texto) const
{
    if (MsgExibir && MsgLista)
        MsgLista->Add(tipo, texto);
    else if (MsgExibir && MsgTreeLista)
        MsgTreeLista->Add(tipo, texto, MsgItem);
}

void TnDMContabilizaContabil::Problema(const QString &texto)
{
    ++problemas;
    // The text is put on one line: "a\r\nb" becomes "a b".
    Msg(ntMsgErro, QString(texto).remove('\r').replace('\n', ' '));
}

// Rows come in the order of the current index, so callers set it first. Progresso may be null.
void TnDMContabilizaContabil::Percorrer(const QString &caption, const std::function<void()> &linha)
{
    if (Progresso)
        Progresso->ConfigurarProgressoParcial(cdsLctoCtb, caption);
    cdsLctoCtb.ForEach([&] {
        linha();
        if (Progresso)
            Progresso->IncProgressoParcial();
    });
}

// One-sided entries are numbered in a first pass and two-sided ones in a second, so an entry with
// both accounts never breaks up a group that is still open.
void TnDMContabilizaContabil::ConfigurarTransacao()
{
    const auto tem = [this](const char *conta) { return cdsLctoCtb[conta].AsInteger() != 0; };
    const auto dobrada = [&] { return tem("ContaCtbDeb") && tem("ContaCtbCred"); };
    const auto numerar = [this](int64_t transacao) {
        cdsLctoCtb.Edit();
        cdsLctoCtb["TransCTB"] = transacao;
        cdsLctoCtb.Post();
    };
    // A group is made of neighbours in this order, so the entries of one transaction need
    // consecutive provisional keys. TransCTB is not in the index, so numbering a row does not move
    // it during the walk.
    cdsLctoCtb.SetIndexFieldNames("CODIGOEMPRESA;CODIGOESTAB;CHAVELCTOCTB");
    int64_t transacao = 1;
    double diferenca = 0;
    bool fechou = false;
    Percorrer("Configurando Transação", [&] {
        fechou = false;
        if (dobrada())
            return;
        numerar(transacao);
        // Debits add and credits subtract. Debit 100, credit 60 and credit 40 give 100, 40 and 0:
        // all three get number 1 and the next group starts at 2.
        diferenca += (tem("ContaCtbDeb") - tem("ContaCtbCred")) * cdsLctoCtb["ValorLctoCtb"].AsFloat();
        // Without rounding, the binary residue of sums such as 0.1 + 0.2 - 0.3 would keep a
        // balanced group open.
        fechou = RoundValor(diferenca) == 0;
        transacao += fechou;
    });
    // A last group that never balanced has used its number without advancing it, so the two-sided
    // entries must start one further on.
    transacao += !fechou;
    Percorrer("Configurando Transação - Partida Dobrada", [&] {
        if (dobrada())
            numerar(transacao++);
    });
}

void TnDMContabilizaContabil::Contabilizar()
{
    if (cdsLctoCtb.IsEmpty())
        return;
    ConfigurarTransacao();
    // ConfigurarTransacao has left cdsLctoCtb in another order. On cdsLctoGer this index is what
    // the range in GravarGerenciais works on: company, then provisional key.
    for (TnClientDataSet *dados : {&cdsLctoCtb, &cdsLctoGer})
        dados->SetIndexFieldNames("CODIGOEMPRESA;CHAVELCTOCTB");
    const auto lancamentos = ExigirDMNovo<TnCtbDMLctoCtb>("TnCtbDMLctoCtb");
    lancamentos->SetImportacao(true);
    lancamentos->SetIgnorarLookup(true);
    lancamentos->PodeLancarGerencial = true;
    lancamentos->nClientDataSetOpen();
    problemas = 0;
    // The accounts are read again in each run, since the distribution may have changed in between.
    distribuidas.clear();

    std::map<int64_t, int64_t> chaves; // by company: first how many it needs, then the next one
    cdsLctoCtb.ForEach([&] { ++chaves[cdsLctoCtb["CodigoEmpresa"].AsInteger()]; });
    // The count goes in and the first key comes out. With three entries and a first key of 501,
    // the company's entries get 501, 502 and 503.
    for (auto &[empresa, chave] : chaves)
        chave = ProximaChaveLctoCtb(empresa, chave);
    Percorrer("Processando Lançamentos...", [&] {
        // The key advances even when the entry is refused, which leaves a gap but never gives one
        // key to two entries. Splits are tried only for an entry that was written.
        if (GravarLancamento(*lancamentos, chaves[cdsLctoCtb["CodigoEmpresa"].AsInteger()]++))
            GravarGerenciais(*lancamentos);
        lancamentos->nClientDataSet.EmptyDataSet();
    });
    if (problemas > 0)
        throw Exception(QString("Problemas encontrados: %1").arg(problemas));
    Msg(ntMsgConfirmacao, "Lançamentos contabilizados com sucesso!");
}

bool TnDMContabilizaContabil::GravarLancamento(TnCtbDMLctoCtb &lancamentos, int64_t chave)
{
    TnClientDataSet &dados = lancamentos.nClientDataSet;
    // A numeric 0 counts as empty, but the text "0" is kept, so a complement of "0" is not lost.
    const auto dado = [this](const char *campo) { // 0 is none
        const QString texto = cdsLctoCtb[campo].AsString();
        return cdsLctoCtb[campo].DataType != ftString && texto == "0" ? QString() : texto;
    };
    try {
        TnEdicao edicao(dados, TnEdicao::Nova);
        for (const char *campo : {"CodigoEmpresa", "CodigoEstab", "DataLctoCtb", "CodigoHistCtb", "ValorLctoCtb", "TransCTB"})
            dados[campo] = cdsLctoCtb[campo];
        // These are optional: an empty one is not assigned at all, so an account of 0 does not
        // reach the registry as a code.
        for (const char *campo : {"CodigoLoteCtb", "CodigoOrigLctoCtb", "ContaCtbDeb", "ContaCtbCred", "ComplHist", "ChaveOrigem"})
            if (!dado(campo).isEmpty())
                dados[campo] = cdsLctoCtb[campo];
        dados["CHAVELCTOCTB"] = chave;
        // A complement alone is enough for a history: the code then becomes 0 instead of staying
        // null.
        if (dados["CODIGOHISTCTB"].IsNull() && !dados["COMPLHIST"].IsNull())
            dados["CODIGOHISTCTB"] = 0;
        for (const QString lado : {"DEB", "CRED"})
            if (ConciliarAuto && !dados["CONTACTB" + lado].IsNull())
                dados["LCTOCONCIL" + lado] = "1";
        edicao.Post();
        return true;
    } catch (const EDatabaseError &erro) {
        // A database message does not say which entry it concerns, so the accounts, history and
        // value are put before it.
        Problema(TemDados("Débito: ", dado("ContaCtbDeb"), "  ") + TemDados("Crédito: ", dado("ContaCtbCred"), "  ")
                 + TemDados("Histórico: ", dado("CodigoHistCtb"), "  ")
                 + "Valor: " + FormatFloat("0.00", cdsLctoCtb["ValorLctoCtb"].AsFloat()) + "  Msg BD: " + erro.Message());
    } catch (const Exception &erro) {
        Problema(erro.Message());
    }
    return false;
}

// The first question about a company loads its whole list. A company without any gets an empty
// set, so it is not queried again.
bool TnDMContabilizaContabil::TemDistribuicao(int64_t empresa, int64_t conta)
{
    if (!distribuidas.contains(empresa)) {
        const auto contas = ExecutarSQL(
            "select C.CONTACTB from PLESPECCENCUS RC join PLANOESPEC PE on PE.CODIGOEMPRESA = RC.CODIGOEMPRESA and PE.CONTACTB = RC.CONTACTB "
            "join PLANOESPEC C on C.CODIGOEMPRESA = PE.CODIGOEMPRESA and C.TIPOCONTA = 2 and "
                + SqlNoGrupo("C.CLASSIFCONTA", "PE.CLASSIFCONTA") + " where RC.CODIGOEMPRESA = :EMPRESA",
            {empresa});
        for (std::set<int64_t> &lista = distribuidas[empresa]; !contas->Eof(); contas->Next())
            lista.insert(contas->Fields(0).AsInteger());
    }
    return distribuidas[empresa].contains(conta);
}

void TnDMContabilizaContabil::GravarGerenciais(TnCtbDMLctoCtb &lancamentos)
{
    const auto lcto = lancamentos.GetInfoLctoCtb();
    // The link is the provisional key of the batch, not lcto.ChaveLctoCtb, which the splits do not
    // know yet.
    cdsLctoGer.SetRange({lcto.CodigoEmpresa, cdsLctoCtb["ChaveLctoCtb"].AsVariant()});
    for (cdsLctoGer.First(); !cdsLctoGer.Eof(); cdsLctoGer.Next()) {
        const int64_t natureza = cdsLctoGer["NaturLctoCtb"].AsInteger(), centro = cdsLctoGer["CodigoCentroCusto"].AsInteger();
        const int64_t conta = cdsLctoCtb[natureza == 1 ? "ContaCtbDeb" : "ContaCtbCred"].AsInteger();
        // The split belongs to a side that the entry does not have.
        if (conta == 0)
            continue;
        if (!TemDistribuicao(lcto.CodigoEmpresa, conta)) {
            Msg(ntMsgInformacao,
                QString("Conta Contábil sem Distribuição Gerencial! Conta Contábil = %1. Lançamento ignorado...").arg(conta));
            continue;
        }
        // A split already stored for this entry, side and centre is kept; the one in the batch is
        // neither added to it nor written over it.
        if (PegarTemRegistro(
                "LCTOGER",
                "CODIGOEMPRESA = :EMPRESA and CHAVELCTOCTB = :CHAVE and NATURLCTOCTB = :NATUREZA and CODIGOCENTROCUSTO = :CENTRO",
                {lcto.CodigoEmpresa, lcto.ChaveLctoCtb, natureza, centro}))
            continue;
        TnClientDataSet &gerenciais = lancamentos.DMLctoGer().nClientDataSet;
        ::LimparCDS(gerenciais);
        try {
            TnEdicao edicao(gerenciais, TnEdicao::Nova);
            SincronizeDataSetValues(cdsLctoGer, gerenciais);
            // This must follow the copy, because the batch row carries the provisional key.
            gerenciais["CHAVELCTOCTB"] = lcto.ChaveLctoCtb;
            edicao.Post();
        } catch (const EDatabaseError &erro) {
            Problema("Msg BD: " + erro.Message());
        } catch (const Exception &erro) {
            Problema(erro.Message());
        }
    }
    // Otherwise later readers of cdsLctoGer would see only this entry's splits.
    cdsLctoGer.CancelRange();
}

}
