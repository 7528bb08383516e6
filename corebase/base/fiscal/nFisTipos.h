#pragma once
#include <QString>

// Enumerations of the fiscal modules. Their numbers are stored.
namespace nFisTipos {

/// The role of an establishment in the tax substitution of ICMS.
enum TnTipoSubTribut { tstNenhuma = 0, tstSubstituto = 1, tstSubstituido = 2 };

/// The tax regime of a supplier.
enum TnTipoFornecedor : int { tfNormal = 0, tfSimplesNacional = 1, tfMEI = 2, tfLucroReal = 4, tfLucroPresumido = 5 };

/// What an audit of the documents in the cloud drive finds.
enum TnTipoAuditoriaSelvo : int {
    tasvNaoEscriturada = 0,
    tasvIdenticos = 1,
    tasvDataEmissaoDiferente = 2,
    tasvValorContabilDiferente = 3,
    tasvSituacaoDiferente = 4,
    tasvChaveAcessoDiferente = 5,
    tasvEscrituradoSemManifestacao = 6,
    tasvEscrituradoComManifestacaoDesconhecida = 7,
    tasvEscrituradoComManifestacaoConfirmada = 8,
    tasvEscrituradoComManifestacaoCiencia = 9,
};

/// The model of a fiscal document, as the national layouts number it.
enum TnTipoDocumentoFiscalSelvo : int { tdfNFe = 55, tdfCTe = 57, tdfCFe = 59, tdfNFCe = 65, tdfCTeOS = 67 };

// Their texts; empty for a value that has none.
struct TnTipoFornecedorHelper {
    static QString Descricao(TnTipoFornecedor tipo);
    static QString CodigoRetorno(TnTipoFornecedor tipo);
};
struct TnTipoAuditoriaSelvoHelper {
    static QString Descricao(TnTipoAuditoriaSelvo tipo);
};
struct TnTipoDocumentoFiscalSelvoHelper {
    static QString Descricao(TnTipoDocumentoFiscalSelvo tipo);
};

}
