#pragma once
#include "nUtilGetters_U.h"

namespace nUtilRelacPisCofinsTabSPED_U {

/// The CST of PIS and COFINS and the code of the SPED tables that an establishment gives to a CFOP.
class TnUtilRelacPisCofinsTabSPED {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    void LimparChave() { carregada.reset(); }

    /// Looks for the row of exactly this person and these rates, else for the CFOP's own, and answers whether there is one.
    bool CarregarConfig(int64_t cfop, int64_t pessoa, double aliqPIS, double aliqCOFINS);
    // What it found; 0 and empty when nothing.
    int64_t CodigoCST() const { return achados.CodigoCST; }
    QString CodigoTabSPED() const { return achados.CodigoTabSPED; }
    int64_t GetCodigoCST() const { return CodigoCST(); }
    QString GetCodigoTabSPED() const { return CodigoTabSPED(); }

private:
    struct TRecDados {
        int64_t CodigoCST = 0;
        QString CodigoTabSPED;
    };
    void VerificarCarregarDados();

    std::optional<std::pair<int64_t, int64_t>> carregada;
    nUtilGetters_U::TnPorCodigos<4, TRecDados> relacoes;
    TRecDados achados;
    TnAoGravarTabela aoGravar{{"RELACPISCOFINSTABSPED"}, [this] { LimparChave(); }};
};

TnUtilRelacPisCofinsTabSPED &ControleRelacPisCofinsTabSPED();
void ControleRelacPisCofinsTabSPEDDestroy();

}
