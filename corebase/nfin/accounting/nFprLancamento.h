#pragma once
#include "nContabilizacao.h"
#include "nFprTipos.h"

namespace nFprLancamento {

/// An accounting entry that knows the financial record it came from.
class TnFprLancamento : public nContabilizacao::TLancamentoBase {
public:
    QString ChaveOrigem;
    int64_t CodigoCabecalho = 0; ///< the settlement, document or invoice
    int NumeroParcela = 0;
    int64_t Transacao = 0;
    int64_t CodigoEscrit = 0;
    QString SerieNS;
    int64_t NumeroNS = 0;
    nFprTipos::TnGerarContabilizacao Contabilizar = nFprTipos::gcContaReceber;
    QString NumeroDcto;
    QString LctoConcDeb = "0", LctoConcCred = "0"; ///< "1": the side is to be reconciled automatically
    QString InscrFederal;
    nFprTipos::TnTipoLctoIntegra TipoLancamento = nFprTipos::lcOutro;
    int64_t FprChaveLctoCtb = 0; ///< its key in FPRLCTOCTB
    uint8_t NaturezaLctoCliFornec = 0;

    QString GetChaveLcto() const override { return TLancamentoBase::GetChaveLcto() + u';' + QString::number(CodigoCabecalho); }
    /// The side that it takes over keeps its mark.
    void TransferirRelac(TLancamentoBase &absorvido) override
    {
        const auto &outro = dynamic_cast<const TnFprLancamento &>(absorvido);
        if (outro.ContaCtbDebito != 0)
            LctoConcDeb = outro.LctoConcDeb;
        else
            LctoConcCred = outro.LctoConcCred;
    }
};

}
