#pragma once
#include "nVenTipos.h"

/// The vocabulary of real-estate development. Tables store the number of a value, so members keep their order.
namespace nIncTipos {

using nVenTipos::TnTipoOperacaoImobiliario;
using enum nVenTipos::TnTipoOperacaoImobiliario;

/// What a construction buys. Only materials are kept in stock.
enum TnTipoInsumo : uint8_t { suFerramentaria, suMaterial, suServico, suContaPagar, suFretePagar };
enum TnClassifInsumo : uint8_t { ciCustos, ciDespesas };

/// Values up to 0 enter stock, the others leave it.
enum TnTipoMvtoEstoque : int8_t {
    meEntradaEstornoUso = -3,
    meEntradaEstornoPerda = -2,
    meEntradaTransferencia = -1,
    meEntrada = 0,
    meSaidaTransferencia = 1,
    meBaixaUso = 2,
    meBaixaPerda = 3,
};
enum TnOperacaoRotinaMvtoEstoque : uint8_t { opBaixaTransf, opEstorno };

// ---- Incoming invoices

enum TnStatusNota : uint8_t { snPendente, snFinalizada, snLancarEstoque };
enum TnFormaPgto : uint8_t { fpParcelado, fpAVista };
enum TnTransacaoAgrupandoData : uint8_t { ttIndividualTitulo, ttAgrupandoData };

// ---- Apportionment of costs

/// By nothing, by total area or by useful area.
enum TnFormaRateio : uint8_t { frNenhum, frMQuadrado, frMQuadradoUtil };
enum TnOperacaoRateio : uint8_t { opInserir, opEditar, opLctoObraFase };
/// How much of an invoice's apportionment may still change.
enum TnTipoEditarRateioNota : uint8_t { atNenhuma, atSomenteObraFase, atTotal };

enum TnTipoRelatorio : uint8_t { trAnalitico, trSintetico };
enum TnTipoAnaliseCusto : uint8_t { acInsumo, acFase, acInsumoComFase };

struct TIncMensagens {
    static QString AreaUtilMaiorQueArea();
};
struct TIncListDescricao {
    static QString GetDscClassifInsumo(TnClassifInsumo classificacao);
    static QString GetDscTipoInsumo(TnTipoInsumo tipo);
};
QString DescricaoFormaRateio(TnFormaRateio forma);
QString DescricaoFormaPgto(TnFormaPgto forma);
QString DescricaoTipoMvtoEstoque(TnTipoMvtoEstoque tipo);

// Stock movements as development costs see them, as inclusion lists.
/// Write-offs and their reversals.
QString TipoMvtoEstoqueListaBaixaParaCustos();
/// Entries and transfers.
QString TipoMvtoEstoqueListaEntrTransfParaCustos();

/// One part of a total with what rounding left over of all parts: (100, 99.99, 33.33) gives 33.34.
constexpr double VerificarSetemDiferenca(double total, double soma, double valor) { return valor + (total - soma); }
/// The area that a work's costs are divided by; 0 when its development has no apportionment.
double PegarTotalAreaRateio(int64_t codigoEscrit, int64_t codigoObra);

}
