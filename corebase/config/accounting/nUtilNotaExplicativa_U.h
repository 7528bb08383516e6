#pragma once
#include "nUtilCache_U.h"

namespace nUtilNotaExplicativa_U {

#define N_NOTAEXPLICA(COLUNA) \
    COLUNA(int64_t, CODIGONOTAEXPLICA) \
    COLUNA(QString, DESCRNOTAEXPLICA) \
    COLUNA(int, SITUACNOTAEXPLICA) \
    COLUNA(QString, DETALHNOTAEXPLICA)
struct TNotaExplicativa {
    N_RECORD(N_NOTAEXPLICA)
};
#undef N_NOTAEXPLICA

/// The explanatory notes of a company's financial statements.
class TnUtilNotaExplicativa {
public:
    int64_t CodigoEmpresa() const { return empresa; }
    void SetCodigoEmpresa(int64_t codigo);

    /// An empty one, with code 0, when the company doesn't have it.
    TNotaExplicativa PegarNotaExplicativa(int64_t codigo);

    void VerificaCarregarDados() { notas.Carregar(empresa); }
    void CarregarDados() { notas.Carregar(empresa, true); }
    void LimparControle() { notas.LimparChave(); }

private:
    int64_t empresa = 0;
    nUtilCache_U::TnDadosChave<int64_t> notas{"select * from NOTAEXPLICA where CODIGOEMPRESA = :EMPRESA order by CODIGONOTAEXPLICA"};
};

TnUtilNotaExplicativa &ControleNotaExplicativa();

}
