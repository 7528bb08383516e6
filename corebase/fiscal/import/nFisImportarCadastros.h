#pragma once
#include "nVariant.h"

// The persons and products that imported documents name.
namespace nFisDPImportarLctoFis_U {

struct TnInsPessoa {
    QString NomePessoa, EnderecoPessoa, ComplEnderPessoa, BairroEnderPessoa;
    QString InscrFederal; ///< with its punctuation
    QString SiglaEstado, CepEnderPessoa, LogradPessoa, InscrEstad, ProdutRural, InscrProd;
    double NumEnderPessoa = 0;
    int TipoInscr = 0, CodigoMunic = 0, Sequencia = 0;
    int16_t TipoFornecedor = 0;
    QString Suframa;
};

struct TnProdutoDados {
    QString ItemDescr, Referencia, Unidade, NCM, CODENQIPI, CODSELOIPI, CLASSENQIPI, EAN;
    bool ProcesDadosAux = false;    ///< the engine's FDadosAuxProd applies
    int64_t CodigoProdutoBanco = 0; ///< the search sets it: the product to change, or -1
    QString NumeroCEST, IndicadorTipo, CodLst;

    void Init()
    {
        ProcesDadosAux = false;
        NumeroCEST = IndicadorTipo = CodLst = {};
    }
};

/// For importers that collect products before they hand them over.
struct TnInsProduto {
    QString ItemDescr, Referencia, Unidade, NCM, CODENQIPI, CODSELOIPI, CLASSENQIPI, EAN, INDTIPO, CODLST;
    bool ProcesDadosAux = false;
};

struct TnInsDadosAuxProduto {
    int64_t IndicadorTipo = 0;
    double AliqICMS = 0;
    int64_t CodGen = 0;
};

struct TnDadosEditarProduto {
    QString CodEnqIPI, CodSeloIPI, ClassEnqIPI;
};

/// How a product is taxed with PIS and COFINS. A missing rate means that of the company's regime; 0 stays 0.
struct TnRecInfoProdutoDacon {
    int64_t DACON = 0, DACONTIPORECEITA = 0;
    Variant DACONALIQPISENT, DACONALIQCOFINSENT, DACONALIQPISSAI, DACONALIQCOFINSSAI;
    int64_t CSTENTRADA = 0, CSTCOFINSENTRADA = 0, CSTSAIDA = 0, CSTCOFINSSAIDA = 0;
    QString TIPOCREDITO, TIPOCREDITOCOFINS, TIPODEBITO, TIPODEBITOCOFINS;
};

/// Which of the company's products a supplier means with a reference and CFOP. A code that is no whole number counts as 0.
struct TnInsRelacProdutoFornec {
    int64_t CodigoProduto = 0, Seq = 0, CodigoFornecedor = 0;
    QString CodigoCFOPOrigem, CodigoCFOP, CSTICMS, CSTIPI, ReferItemFornec;
};

}
