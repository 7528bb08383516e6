#pragma once
#include "nDateTime.h"
#include "nFprTipos.h"
#include "zIriTipos.h"

/// The ways in which money is paid out: cheques, transfers, and the bank remittances that carry those.
namespace nLocEntidadePagamento {

struct TCheque {
    int64_t CodigoEscrit = 0, CodigoBanco = 0, CodigoAgenciaBancaria = 0;
    int64_t CodigoPessoaFin = 0, CodigoContaBanc = 0, CodigoCheque = 0;
    TDateTime DataEmissao;
    QString Nominal; ///< the payee
    QString NumeroCheque;
    zIriTipos::TSituacaoCheque Situacao = zIriTipos::scGerado;
    double Valor = 0;
    QString NrContaBanc, DGContaBanc;
    nFprTipos::TStatusCheque StatusCheque = nFprTipos::scNenhum;
    int64_t ContaPlano = 0;
    QString Historico; ///< in the financial transaction that it belongs to
};

struct TTituloCheque {
    int64_t CodigoEscrit = 0, CodigoTitulo = 0, CodigoCheque = 0;
};

struct TPagamento {
    int64_t CodigoEscrit = 0, CodigoContaBanc = 0, CodigoRemessa = 0, SeqRemessaDetalhe = 0;
    QString CodigoRetorno;
    int64_t CODIGOPESSOAFIN = 0, IdPagamento = 0;
    double ValorPagamento = 0, ValorJuros = 0, ValorMulta = 0, ValorTarifa = 0;
    TDateTime DataPagamento;
    int TipoRepasse = 0;
    bool Garantido = false;
    int64_t CodigoBanco = 0;
    int64_t CodigoContaBancPes = 0; ///< the payee's account; CodigoContaBanc is that of the office
    int TipoTransferencia = 0;
    int64_t CodigoPessoaTitular = 0;
};

struct TRemessa {
    int64_t CodigoEscrit = 0, CodigoContaBanc = 0, CodigoRemessa = 0, CodigoCfgEmpresaRem = 0;
    QString DescrRemessa;
    TDateTime DataRemessa;
};

}
