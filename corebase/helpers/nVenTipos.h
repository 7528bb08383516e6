#pragma once
#include "nDateTime.h"
#include "nTipos.h"
#include <QString>

/// The vocabulary of sales. Tables store the number of a value, so members keep their order.
namespace nVenTipos {

enum TnTipoVenda : uint8_t { veImovel = 0, veAvaliacao = 1, veLocacao = 3, veReservaLocacao = 4, veReservaVenda = 5 };
enum TnTipoOperacaoImobiliario : uint8_t { oiIntermediacao, oiIncorporacao };
enum TnTipoEscritura : uint8_t { tePromessa, teDefinitiva };
enum TnSituacaoFinanciamento : uint8_t { sfEmAberto, sfAprovado, sfRecusado };

// ---- Instalments

/// The stage of the payment plan that an instalment belongs to.
enum TnTipoProcessoParcela : uint8_t {
    ppEntrada,
    ppReforco,
    ppParcela,
    ppChave, ///< due when the keys are handed over
    ppFGTS,
    ppPermuta,
    ppFinanciamento,
    ppAntecipOutroRcto,
};
/// What an instalment pays: the balance, commissions, or the owner's share.
enum TnTipoParcela : uint8_t { paSaldo, paComissaoRec, paRepasse, paComissaoPag };
enum TnTipoVctoParc : uint8_t { vpDataFixa, vpDiaVariavel };
enum TnTipoParcelamento : uint8_t {
    tpSimples,
    tpSac,   ///< constant amortisation
    tpPrice, ///< constant instalments
    tpMultiplos,
};
enum TnTaxaAdminParcela : uint8_t { txNenhuma, txPercentual, txValorFixo };
enum TnTipoAcrescimoParc : uint8_t { arNenhum, arMes, arDia, arFixo };
/// A variable adjustment follows an index.
enum TnTipoReajuste : uint8_t { reNenhum, reFixo, reVariavel };
/// What an adjustment is computed on.
enum TnMontanteReajuste : uint8_t { mrSaldoDevedor, rmValorParcela, rmValorParcelaSomada };
enum TnOpcaoRenegociacao : uint8_t { reInserir, reEditar, reExcluir };

enum TnTipoQuebraRelatorio : uint8_t { qrNenhuma, qrEscritorio };
/// The side that a boundary of a plot faces.
enum TnConfrontacao : uint8_t {
    coNorte,
    coSul,
    coOeste,
    coLeste,
    coSudeste,
    coNordeste,
    coNoroeste,
    coSudoeste,
    coNorteNordeste,
    coNorteNoroeste,
    coEsteNordeste,
    coEsteSudeste,
    coSulSudeste,
    coSulSudoeste,
    coOesteSudoeste,
    coOesteNoroeste,
};

struct TnVenMensagem {
    QString Mensagem;
    TnTipoMensagem Tipo = ntMsgErro;
};

struct TnCotacaoMoeda {
    TDateTime DataValida;  ///< the day that a quotation was sought for
    TDateTime DataCotacao; ///< the day of the one that was found
    double ValorCotacao = 0;
    bool EhPercentual = false; ///< the currency is an index in per cent
};

QString DescricaoTipoVenda(TnTipoVenda tipo);
QString DescricaoTipoProcessoParcela(TnTipoProcessoParcela tipo);
/// The other way round; any other text is a plain instalment.
TnTipoProcessoParcela ValorTipoProcessoParcela(const QString &descricao);
QString DescricaoConfrontacao(TnConfrontacao lado);

}
