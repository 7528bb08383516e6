#pragma once
#include "nClientDataSet.h"

namespace nSocioHistoricoControle_U {

struct TMapCdsSocio : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGOSOCIO);
    N_CAMPO(DATAHISTORICO);
};

/// Notes from when a partner is the one who answers for the company. Set the codes, ask for the date and validate it before
/// the post; write DataInicialAlteracao in the transaction of the row.
class TSocioHistoricoControle {
public:
    int64_t CodigoEmpresa = 0, CodigoSocio = 0;
    TDateTime DataInicialAlteracao;

    /// No date when the person gives up.
    static TDateTime RetornarDataInicialAlteracao(TDateTime proposta = {});
    /// No date before the partner's latest one is accepted. The one that is goes to DataInicialAlteracao.
    bool ValidarDataInicialAlteracao(TDateTime data);
    /// A second row of one date is refused.
    void GravarHistoricoSocio(TDateTime data);
    void InserirDataHistoricoSocio() const;
};

}
