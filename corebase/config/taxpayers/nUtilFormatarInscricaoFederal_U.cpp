#include "nUtilFormatarInscricaoFederal_U.h"
#include "nUtilInscr.h"

namespace nUtilFormatarInscricaoFederal_U {

namespace {

TnTipoInscrFederal TipoDe(const QString &inscricao)
{
    const auto vale = [&](TnTipoInscrFederal tipo) { return ValidarInscrFederal(tipo, FormatarInscrFederal(tipo, inscricao)); };
    // A CPF with its punctuation is long too, and with zeros before it may pass for a CNPJ.
    if (inscricao.size() > 11 && !ValidarCPF(inscricao))
        return vale(nifCNPJ) ? nifCNPJ : nifCPF;
    return vale(nifCPF) ? nifCPF : nifCNPJ;
}

}

TnUtilFormatarInscricaoFederal::TnUtilFormatarInscricaoFederal(const QString &inscricao)
    : tipo(TipoDe(inscricao)), formatada(FormatarInscrFederal(tipo, inscricao))
{}

}
