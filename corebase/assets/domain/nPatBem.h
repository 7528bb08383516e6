#pragma once
#include "nPatAlocacao.h"

class TnClientDataSet;

namespace nPatInterfaces {

/// An asset with all that its depreciation needs.
struct TBem {
    TBem() = default;
    /// From its row of PATBEM.
    TBem(const TnClientDataSet &linha, int64_t formaControleEncargo, TConfiguracaoList configuracoes, TAlocaoList contasContabeis,
         TEncargoList encargosContabeis, IDACON dacon);

    int64_t GetCodigoBem() const { return CODIGOBEM; }
    void SetCodigobem(int64_t codigo) { CODIGOBEM = codigo; }

    /// A value that differs from that of the row before it in its book, and in the corporate book from the asset's too, is a new one:
    /// for what is there of the asset on that day, with nothing charged yet. The same value again goes on with the past.
    void LerConfiguracoes() const;

    int64_t CODIGOBEM = 0, CODIGOEMPRESA = 0, NUMEROBEM = 0, ADICAO = 0;
    TDateTime DATAAQUISICAO;
    int64_t TIPOPATRIMONIO = 0;
    double QUANTIDADE = 0; ///< whole units
    double VALOR = 0;
    int64_t CHAVELCTOFISENT = 0;
    QString NUMEROCHAPEIRA;
    TDateTime DATAGARANTIA;
    QString DESCRISAO;
    int64_t SITUACAO = 0;
    TDateTime DATASITUACAO, DATAFINALDEPRFISCAL, DATAFINALDEPRSOCIETARIA;
    bool BemAglutinado = false;
    int64_t FormaControleEncargo = 0; ///< the company's ControleEncargo

    TConfiguracaoList Configuracoes; ///< by book and start: the last one of a book is the present one
    TAlocaoList ContasContabeis;
    TEncargoList EncargosContabeis;
    IDACON Dacon;
};

/// The invoice of a purchase, sale or transfer.
struct TDocumentoFiscal {
    TDocumentoFiscal() = default;
    /// From its row of LCTODOCUMENTOFISCAL.
    explicit TDocumentoFiscal(const TnClientDataSet &linha);

    int64_t CODIGODOCUMENTOFISCAL = 0, CODIGOPESSOA = 0, NUMERONF = 0;
    QString ESPECIENF, SERIENF, SUBSERIENF;
    TDateTime DATALCTO;
    double VALORCONTABIL = 0;
    QString EMITENTENF, CDMODELO, CHAVENFE;
};

}
