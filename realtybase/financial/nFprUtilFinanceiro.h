#pragma once
#include "nCodigoOuNulo.h"
#include "nDialogos.h"
#include "nExcecoes.h"

/// Small things that the engines of titles and of the conversion share.
namespace nFprUtilFinanceiro {

/// Runs the action; a failure rises with this text, and its cause as the details.
template <class Acao> auto ComMensagem(const QString &texto, Acao acao)
{
    try {
        return acao();
    } catch (const EAbort &) {
        throw;
    } catch (const std::exception &erro) {
        throw Exception(texto + MarcaDeDetalhes + MensagemDe(erro));
    }
}

}
