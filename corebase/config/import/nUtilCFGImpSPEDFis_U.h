/*
 * Describes the SPED Fiscal set: two enums for the choices by CST, which parametrize the base
 * class, and getters for the set's single values.
 */
#pragma once
#include "nUtilCFGImp_U.h"

namespace nUtilCFGImpSPEDFis_U {

// The values 0 to 4 agree with the enum of the same name in nUtilCFGImpSefII_U. Both are unscoped,
// so code that opens both namespaces finds names such as TpIsentas ambiguous.
enum TnTipoCstICMS : int {
    TpIsentas = 0,
    TpOutras = 1,
    TpSemCredIsentas = 2,
    TpSemCredOutras = 3,
    TpICMSConfArquivo = 4,
    TpAgregarItemST = 5,
    TpSemCredIsentasAgregarItemST = 6,
    TpSemCredOutrasAgregarItemST = 7,
};
enum TnTipoCstIPI : int { TpAgregarItem = 0, TpIPIConfArquivo = 1, TpIPIIsentas = 2, TpIPIOutras = 3 };

/// How an establishment imports a SPED Fiscal file. Without a set it gets defaults.
class TnUtilCFGImpSPEDFis : public nUtilCFGImp_U::TnUtilCFGImpLivro<TnTipoCstICMS, TnTipoCstIPI> {
public:
    // No menu action is given, and this is what keeps the load from raising when there is no set.
    TnUtilCFGImpSPEDFis() : TnUtilCFGImpLivro({"TABELACFGIMPSPEDFIS", "CFGIMPSPEDFIS", "SEQCFGIMPSPEDFIS"}) {}

    N_GETTER(int64_t, PessoaSped);
    N_GETTER(int64_t, C100CodigoProduto);
    N_GETTER(int64_t, D350CodigoProduto);
    N_GETTER(int64_t, C130CodImpostoIRRF);
    N_GETTER(int64_t, C130VarImpostoIRRF);
    N_GETTER(bool, C130GravaISSRetido);
    N_GETTER(int64_t, D100IndNatFrete);
    N_GETTER(int64_t, D190CodigoProduto);
    N_GETTER(int64_t, C500CodigoProduto);
    N_GETTER(int64_t, D500CodigoProduto);
    N_GETTER(int64_t, H010CodigoProduto);
    N_GETTER(int64_t, TabelaImportacao);
    N_GETTER(bool, UtilizaRelacPisCofins);
    // Any stored value other than 2 counts as 1, 0 included.
    int64_t GetIndPgtoNatureza() { return indPgtoNatureza() == 2 ? 2 : 1; }

private:
    N_GETTER(int64_t, indPgtoNatureza);
};

TnUtilCFGImpSPEDFis &nUtilCFGImpSPEDFis();
void nUtilCFGImpSPEDFisDestroy();

}
