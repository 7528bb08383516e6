#include "nFisTipos.h"
#include "nNomesValores.h"

namespace nFisTipos {

QString TnTipoFornecedorHelper::Descricao(TnTipoFornecedor tipo)
{
    static constexpr TnNomeValor nomes[] = {{u"Normal", tfNormal}, {u"Simples Nacional", tfSimplesNacional}, {u"M.E.I", tfMEI}};
    return NomeDoValor(nomes, tipo);
}

QString TnTipoFornecedorHelper::CodigoRetorno(TnTipoFornecedor tipo)
{
    static constexpr TnNomeValor codigos[] = {{u"LRE", tfLucroReal}, {u"LPR", tfLucroPresumido}};
    return NomeDoValor(codigos, tipo);
}

QString TnTipoAuditoriaSelvoHelper::Descricao(TnTipoAuditoriaSelvo tipo)
{
    static constexpr TnNomeValor nomes[] = {
        {u"Documentos Fiscais Não Escriturados", tasvNaoEscriturada},
        {u"Documentos Fiscais Idênticos", tasvIdenticos},
        {u"Documentos Fiscais com Data de Emissão Diferente", tasvDataEmissaoDiferente},
        {u"Documentos Fiscais com Valor Contábil Diferente", tasvValorContabilDiferente},
        {u"Documentos Fiscais com Situação Diferente", tasvSituacaoDiferente},
        {u"Documentos Fiscais com Chave de Acesso Diferente", tasvChaveAcessoDiferente},
        {u"Documentos Fiscais Escriturados Sem Manifestação", tasvEscrituradoSemManifestacao},
        {u"Documentos Fiscais Escriturados com Manifestação Desconhecida/Não Realizada", tasvEscrituradoComManifestacaoDesconhecida},
        {u"Documentos Fiscais Escriturados com Manifestação Confirmada", tasvEscrituradoComManifestacaoConfirmada},
        {u"Documentos Fiscais Escriturados com Manifestação Ciência", tasvEscrituradoComManifestacaoCiencia},
    };
    return NomeDoValor(nomes, tipo);
}

QString TnTipoDocumentoFiscalSelvoHelper::Descricao(TnTipoDocumentoFiscalSelvo tipo)
{
    static constexpr TnNomeValor nomes[] = {
        {u"NF-e", tdfNFe}, {u"CT-e", tdfCTe}, {u"CF-e", tdfCFe}, {u"NFC-e", tdfNFCe}, {u"CT-e OS", tdfCTeOS}};
    return NomeDoValor(nomes, tipo);
}

}
