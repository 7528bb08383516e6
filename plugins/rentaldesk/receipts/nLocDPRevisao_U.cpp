/*
 * Runs one operation of an integration object for the current office and turns its outcome into
 * messages for the user or one exception.
 */
#include "nLocDPRevisao_U.h"
#include "nLocEntidadeIntegracao.h"

using nLocEntidadeIntegracao::TnIntegracaoLocFpr;

namespace nLocDPRevisao_U {

void TnLocDPRevisao::Integrar(TnIntegracaoLocFpr &integracao, void (TnIntegracaoLocFpr::*operacao)())
{
    QStringList falha;
    integracao.CodigoEscrit = Escritorio();
    try {
        (integracao.*operacao)();
    } catch (const Exception &erro) {
        // Put first, so that the cause stands before the messages the integration collected.
        falha << erro.Message();
    }
    if (!integracao.OperacaoSucesso) {
        for (const auto &mensagem : integracao.ListaMensagens)
            falha << mensagem.Mensagem;
        throw Exception((falha << integracao.Avisos << "Nada foi gravado.").join(u'\n'));
    }
    for (const auto &mensagem : integracao.ListaMensagens)
        Msg(mensagem.Tipo, mensagem.Mensagem);
    for (const QString &aviso : integracao.Avisos)
        Msg(ntMsgAviso, aviso);
}

}
