#pragma once
#include "nClientDataSet.h"
#include "nFprTipos.h"
#include "nLocShare.h"

/// The cash flow: what is to come in and go out in a period, what did, and what was there before.
namespace nFprEntidadeFluxoCaixa {

class TnItensFluxoCaixa : public nLocShare::TIObject {
public:
    TnItensFluxoCaixa();

    int64_t CodigoEscrit = 0; ///< 0: all; the balance before the period needs one
    TDateTime DataInicial, DataFinal;
    QString CodigoConta, TipoOperacao; ///< inclusion lists, for the cash entries: accounts, and purposes of their settlements
    QString OrigemLcto;                ///< the modules whose amounts count (TOrigemLctoCaixa): "1;2"
    bool DetalharCliFor = false;
    nFprTipos::TnTipoRctoPgtoExibir TipoRctoPgtoExibir = nFprTipos::exLctoEmAberto; ///< only the titles of rentals and finance heed it

    /// By date: Data, Receber, Recebido, Pagar, Pago, Descricao; SaldoSemLimite and SaldoComLimite are left to the caller.
    TnClientDataSet CdsDados;
    /// With DetalharCliFor: Data, the four amounts, CodigoPessoaFin, Nome, DescrHistCtb.
    TnClientDataSet CdsDadosDet;
    void CarregarItens();

    /// One row with SOMA.
    TnClientDataSet CdsSaldoAnterior;
    void CarregarSaldoAnterior();

private:
    void CarregarTitulos(const std::vector<int64_t> &origens);
    void CarregarParcelas(const std::vector<int64_t> &origens, nFprTipos::TOrigemLctoCaixa origem);
    void CarregarCaixa();
};

/// The accounts that hold money, as they stood before a day.
class TnDadosContasCorrentes : public nLocShare::TIObject {
public:
    int64_t CodigoEscrit = 0; ///< their owner; 0: all
    TDateTime DataInicial;
    QString CodigoConta, OrigemLcto; ///< inclusion lists

    /// CODIGOCONTA, DESCRCONTA, LIMITE, SALDO and, since several may stand for one, its bank account: CODIGOPESSOACONTA, CODIGOCONTABANC
    TnClientDataSet CdsDadosCC;
    void CarregarItensCC();
};

}
