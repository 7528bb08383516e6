#pragma once
#include <QString>
#include <cstdint>

/// The vocabulary of the financial module. Tables store the number of a value.
namespace nFprTipos {

/// Situation of a document, title or instalment.
enum TSituacaoDoc : uint8_t { sdAbertaLoc, sdAberto, sdParcial, sdQuitado, sdNegociado, sdCancelado };

/// What a currency is: money, or an index that adjusts amounts.
enum TnTipoMoeda : uint8_t { tmGeral = 1, tmSelic = 2, tmTR = 8, tmINPC = 9, tmIGPM = 10, tmCUB = 11 };
/// The period that one quotation holds for.
enum TnTipoCotacao : uint8_t { coNenhuma, coDiaria, coMensal, coBimestral, coTrimestral, coQuadrimestral, coSemestral, coAnual };

// ---- settlements

enum TTipoAcerto : uint8_t {
    taNenhum,
    taTransacao,
    taNegociacao,
    taDescBanc,
    taConcBanc,
    taIntegracaoLocacao,
    taIntegracaoVenda,
    taIntegracaoFaturamento,
    taIntegracaoIncorporacao
};
enum TFinalidadeAcerto : uint8_t { faNenhuma, faReceber, faPagar, faMovimentacao };
/// The side of a line, share or cash item. Money that comes in is a debit of the cash account.
enum TNaturezaCusto : int8_t { ncCredito = -1, ncDebito = 1 };
/// The module that a cash item comes from.
enum TOrigemLctoCaixa : uint8_t { olLocacao = 1, olFinanceiro = 2, olVendas = 3, olIncorporacao = 4 };
/// The list of a transaction that a cash item stands in (FPRACERTOCX.ORIGEMCAIXA).
enum TOrigemCaixa : uint8_t { oxOrigem = 1, oxDestino = 2, oxCalculado = 3 };
/// What kind of money an account holds, if any.
enum TModalidadeConta : uint8_t { mcNaoAplica, mcCaixa, mcChequePre, mcCheque, mcContaBancaria, mcMoeda };
enum TContaOperacao : uint8_t { ocBrowser, ocInserir, ocEditar, ocRemover };
enum TModoLcto : uint8_t { mlManual, mlTitulo, mlCheque };
enum TContaCalc : uint8_t { ccNaoSeAplica, ccJuros, ccMulta, ccDesconto, ccTarifa, ccTroco };
enum TStatusRegistro : uint8_t { srInserindo, srAtualizando, srRemovendo, srNavegando };
/// Characters of a history's complement.
inline constexpr int TamanhoComplemento = 300;

struct TFprTransacao {
    /// The quotation of the national currency.
    static constexpr double GetReal() { return 1.0; }
};

// ---- cheques

enum TStatusCheque : uint8_t { scNenhum, scRecebido, scCompensado, scDevolvido, scReapresentado, scRepassado, scEmitido };
enum TTipoCheque : uint8_t { chProprio = 1, chTerceiros = 2 };
/// The list of the line whose cheques are keyed.
enum TTipoChamada : uint8_t { tcNenhum, tcOrigem, tcDestino, tcOrigemCalc };
/// The sum of the keyed cheques becomes the value of their line, or has to equal it.
enum TnOperacaoFecharCheque : uint8_t { opAtualizar, opValidar };

// ---- titles

enum TTipoTitulo : uint8_t { ttNenhum, ttReceber, ttPagar };
enum TnOrigemDoc : uint8_t { ogNenhum, ogLancamento, ogNegociado };
enum TnTipoDataParc : uint8_t { tdDataFixa, tdDataVariavel, tdAVista };
/// Late interest: the office's rate, or the variation of an index.
enum TnTipoCalculoInadimplencia : uint8_t { tcJuroPadrao, tcMoeda };

// ---- reports, accounting, bank statements

enum TnTipoRctoPgtoExibir : uint8_t { exLctoEmAberto, exLctoBaixado, exLctoEmAbertoEBaixado };
enum TnTipoBalancete : uint8_t { tbNenhum, tbCentCustoxContaCont, tbContaContxCentCusto, tbCentCustoxPlanCont };

/// The kind of record that an accounting entry comes from.
enum TnGerarContabilizacao : uint8_t {
    gcContaReceber,
    gcContaPagar,
    gcRecebimento,
    gcPagamento,
    gcMovimentacao,
    gcFaturamento,
    gcVendas,
    gcEmpreendimento,
    gcNotaEntrada
};
constexpr bool EhAcerto(TnGerarContabilizacao tipo) { return tipo >= gcRecebimento && tipo <= gcMovimentacao; }
enum TnTipoLctoIntegra : uint8_t { lcOutro, lcCliente, lcFornecedor };

enum TnTipoArquivoConciliacao : uint8_t {
    acNenhum,
    acOFC,
    acOFX,
    acSicredi748CNAB240,
    acBanrisul041CNAB240,
    acBradesco237CNAB240,
    acBesc027CNAB240,
    acBradesco237CNAB200,
    acItau341CNAB200,
    acItau341CNAB240,
    acHSBC399CNAB240,
    acCEF373CNAB240
};

/// Stored values in words; empty for a value that has none.
struct TFprListDescricao {
    static QString DescricaoTipoAcerto(int64_t tipo);
    /// "Receber", or at length "Recebimento".
    static QString DescricaoFinalidadeAcerto(int64_t finalidade, bool longa = false);
    static QString PegarSituacaoDoc(int64_t situacao);
    /// The two letters of a TOrigemLctoCaixa.
    static QString SiglaOrigemLcto(int64_t origem);
};

struct TFprMensagens {
    static QString ContaNaoLocalizada() { return "Conta não localizada!"; }
};

}
