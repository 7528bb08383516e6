/*
 * Sends a group of entries to one of the financial engine's writers, chosen by a type number, and
 * reports the outcome to an optional message list. The destinations share GravarCom and differ in
 * the writer they ask for or in what they tell after it.
 */
#include "nDestinoContab_U.h"
#include "nFprGravarContabilizacao.h"
#include "nMensagens.h"

using namespace nFprGravarContabilizacao;
using nContabilizacao::TGrupoLancamento;

namespace nDestinoContab_U {

void TnDestinoContabComMensagem::Contar(TnTipoMensagem tipo, const QString &texto) const
{
    if (Mensagem)
        Mensagem->Add(tipo, texto);
}

bool TnDestinoContabComMensagem::GravarCom(int tipo, TGrupoLancamento &grupo, const QString &arquivo) const
{
    if (grupo.Lancamentos.empty()) {
        Contar(ntMsgAviso, "Nenhum lançamento Gerado!");
        return false;
    }
    // A failure is raised from here, so the caller doesn't reach its success message.
    TnFprFactoryGravarContabilizacao::NovaGravacao(tipo, grupo, arquivo)->Gravar();
    return true;
}

void TnDestinoContabIntegra::Gravar(TGrupoLancamento &grupo, const QString &)
{
    if (GravarCom(tgIntegracao, grupo))
        Contar(ntMsgConfirmacao, "Contabilizado com sucesso!");
}

void TnDestinoContabPrevia::Gravar(TGrupoLancamento &grupo, const QString &) { GravarCom(tgIntegracao, grupo); }

void TnDestinoContabImport::Gravar(TGrupoLancamento &grupo, const QString &arquivo)
{
    if (!GravarCom(tgArquivo, grupo, arquivo))
        return;
    Contar(ntMsgConfirmacao, "Contabilizado com sucesso! ");
    Contar(ntMsgInformacao, arquivo);
}

}
