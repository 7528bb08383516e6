#pragma once
#include "nSQLTexto.h"

// The stored codes of the payroll's enumerations. Where a code isn't its member's position, all members stand here in order.
namespace nFpaCodigos {

/// PERIODOCALCULO.CODIGOTIPOCALC
enum TnTipoCalculo {
    tcaMensal = 1,
    tcaSemanal = 2,
    tcaComplementar = 7,
    tcaComplementarRescisao = 8,
    tcaComplementarDissidio = 9,
    tcaAdiantamento = 10,
    tcaAdiantamentoComplementar = 11,
    tcaAbono = 12,
    tcaDecimoAdiantamento = 20,
    tcaDecimoIntegral = 21,
    tcaDecimoComplementar = 22,
    tcaDecimoForaDeDezembro = 23,
    tcaFerias = 24,
    tcaRescisao = 25,
    tcaParticipacaoLucros = 26,
    tcaDistribuicaoLucros = 27,
    tcaIntermitente = 28,
    tcaResilicao = 29,
    tcaSimulacao = 30,
};

/// RESCISAO.CODIGOCAUSA of those who leave for another employer of the group, and so go on being paid in the month.
enum TnCodigoCausaResisao { ccrTransferencia = 99, ccrTransferenciaComOnus = 100, ccrSucessao = 101, ccrCessao = 102 };

/// CATEGESOCIAL
enum TnCategoriaeSocial {
    cesNenhuma = 0,
    cesEmpregado = 101,
    cesRuralPequenoPrazo = 102,
    cesAprendiz = 103,
    cesDomestico = 104,
    cesTermoLei9601 = 105,
    cesTemporario = 106,
    cesVerdeAmarelo = 107,
    cesVerdeAmareloComAcordo = 108,
    cesIntermitente = 111,
};

// Of these the code is the position.
enum TnTipoRescisao { trsNormal = 1, trsDissidio = 5 };
enum TnTipoReciboFerias { trfSemPagamento = 3 };
/// The kinds of events of ESOCIALFASEAMENTO.
enum TnTipoEvento { tevTabelas = 0, tevNaoPeriodicos = 1, tevPeriodicos = 2 };
enum TneSocialStatusTrans { estAgendada = 0, estSobDemanda = 1, estProcessada = 8, estProcessadaComAdvertencia = 15 };
/// ESOCIALTRANSACAO.OPERACAO
enum TneSocialALteracaoESocial { eaeOriginal = 3, eaeRetificacao = 4 };
enum TnIndicativoPeriodoApuracao { tnipaNaoEspecificado = 0, tnipaMensal = 1, tnipaAnual3 = 2 };
/// Under these kinds of GPSORIGEM (TnTipoGPSOrigem) a third party is a worker, of whom eSocial hears.
inline const VariantList OrigensDeTrabalhador{0, 2, 4, 6, 8};

/// "(0, 1)"
inline QString Lista(const VariantList &codigos) { return u'(' + ValorParaSQL(codigos) + u')'; }
inline QString NaoEnviadas() { return Lista({estAgendada, estSobDemanda}); }
inline QString Processadas() { return Lista({estProcessada, estProcessadaComAdvertencia}); }

}
