/*
 * Shows the accounting entries of one record and creates them on request. Both public paths start
 * with Comecar, which turns the parameters into the origin and checks it, and end in Mostrar,
 * which keeps the keys and reopens the dataset filtered by them. Clearing works on the keys last
 * shown, so the entries must have been loaded before.
 */
#include "nFprDMFprLctoCtb_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilInclusao.h"

using namespace nFprTipos;

namespace nFprDMFprLctoCtb_U {

void TnFprDMFprLctoCtb::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    Params.AddParam("pCodigoEscrit", {{"Tipo", "TnIntegerField"}, {"DisplayLabel", "Escritório"}});
    Params.AddParam("pCodigoCabecalho", {{"Tipo", "TnIntegerField"}, {"DisplayLabel", "Origem"}});
    Params.AddParam("pDataEmissao", {{"Tipo", "TnDateField"}, {"DisplayLabel", "Data"}});
}

bool TnFprDMFprLctoCtb::Comecar()
{
    ListaMsg.clear();
    // Filled by position, in the order of the fields of TnOrigem.
    origem = {Params.Param("pCodigoEscrit").AsInteger(), GeraContabilizacao, Params.Param("pCodigoCabecalho").AsInteger(),
              Params.Param("pDataEmissao").AsDate()};
    const QString motivo = nFprContabilizar::Impedimento(origem);
    if (motivo.isEmpty())
        return true;
    // Empties the list before reporting, so that entries of the previous record don't stay on
    // screen.
    Mostrar({});
    if (ExibirExcessao)
        throw Exception(motivo);
    ListaMsg.AddMsg(ntMsgErro, motivo);
    return false;
}

void TnFprDMFprLctoCtb::Mostrar(std::vector<int64_t> novas)
{
    chaves = std::move(novas);
    // Without keys the filter must match nothing; an empty filter wouldn't restrict the rows.
    Filtrar = chaves.empty()
        ? QString("1 = 0")
        : QString("t_t.CODIGOESCRIT = %1").arg(origem.CodigoEscrit) + FiltroInclusion("t_t.FPRCHAVELCTOCTB", MontarInclusao(chaves));
    nClientDataSet.Close();
    nClientDataSetOpen();
}

void TnFprDMFprLctoCtb::GerarContabilizacao()
{
    if (!Comecar())
        return;
    // A record that already has entries is just shown, which keeps a repeated call from posting it
    // twice.
    if (nFprContabilizar::Chaves(origem).empty()) {
        TnTransacao transacao;
        ListaMsg = nFprContabilizar::Gerar(origem);
        transacao.Commit();
    }
    Mostrar(nFprContabilizar::Chaves(origem));
}

void TnFprDMFprLctoCtb::CarregarContabilizacao()
{
    if (Comecar())
        Mostrar(nFprContabilizar::Chaves(origem));
}

void TnFprDMFprLctoCtb::LimparIntegracaoContabil()
{
    // Entries of settlements aren't deleted from here.
    if (EhAcerto(origem.Tipo) || chaves.empty())
        return;
    nFprContabilizar::Limpar(origem.CodigoEscrit, chaves);
    Mostrar({});
}

void TnFprDMFprLctoCtb::ExibirMensagemTreeView(TnListaMensagem &arvore) const
{
    for (const auto &mensagem : ListaMsg)
        arvore.Add(mensagem.Tipo, mensagem.Texto);
}

N_CLASSE(TnFprDMFprLctoCtb);

}
