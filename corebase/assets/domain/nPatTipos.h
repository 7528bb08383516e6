#pragma once
#include "nDateTime.h"

namespace nPatTipos {

/// Where the movements of one asset account are posted.
struct TTabelaCtbPat {
    int64_t ContaCtb = 0;
    int64_t ContaCtbDebEnc = 0, CodigoHistCtbDebEnc = 0;
    QString ComplHistCtbDebEnc;
    int64_t ContaCtbCredEnc = 0, CodigoHistCtbCredEnc = 0;
    QString ComplHistCtbCredEnc;
    int64_t ContaCtbReavCusto = 0, CodigoHistCtbReavCusto = 0;
    QString ComplHistCtbReavCusto;
    int64_t ContaCtbVendaCusto = 0, CodigoHistCtbVendaCusto = 0;
    QString ComplHistCtbVendaCusto;
    int64_t ContaCtbPerdaCusto = 0, CodigoHistCtbPerdaCusto = 0;
    QString ComplHistCtbPerdaCusto;
    int64_t ContaCtbBaixaEnc = 0, CodigoHistCtbBaixaEnc = 0;
    QString ComplHistCtbBaixaEnc;
    int64_t CODIGOHISTCTBTRANSFENC = 0;
    QString COMPLHISTCTBTRANSFENC;
    int64_t CODIGOHISTCTBTRANSFCUSTO = 0;
    QString COMPLHISTCTBTRANSFCUSTO;
    int64_t CODIGOHISTCTBDEBITOCOFINS = 0, CODIGOHISTCTBDEBITOPIS = 0;
    QString COMPLHISTCTBDEBITOCOFINS, COMPLHISTCTBDEBITOPIS;
    int64_t CONTACTBDEBITOCOFINS = 0, CONTACTBDEBITOPIS = 0;
    int64_t CONTACTBCREDITOPIS = 0, CODIGOHISTCTBCREDITOPIS = 0;
    QString COMPLHISTCTBCREDITOPIS;
    int64_t CONTACTBCREDITOCOFINS = 0, CODIGOHISTCTBCREDITOCOFINS = 0;
    QString COMPLHISTCTBCREDITOCOFINS;
    int64_t CONTACTBTRANSFENCFILIAIS = 0, CONTACTBTRANSFCUSTOFILIAIS = 0;
};

/// What a company has set for its fixed assets.
struct TCfgEmpresaPAT {
    int64_t CodigoEmpresa = 0;
    TDateTime DataInicialExercicioSocial; ///< the start of use: earlier depreciation is an opening balance
    TDateTime DataFinalExercicioSocial;
    bool UtilizaControleChapeira = false, UtilizaNumeracaoAutomaticaDeItens = false, UtilizaControleDeGarantia = false;
    bool UtilizaControleGrupo = false;
    bool UtilizaCentroCusto = false;
    TDateTime DataInicialCentroCusto;
    bool UtilizaLocalFisico = false;
    TDateTime DataInicialLocalFisico;
    int64_t ContabilizarEncargos = 0, ContabilizarDACON = 0;
    int64_t ControleEncargo = 0; ///< 1: depreciation ends by the date of acquisition, else by the residual value
};

/// The request of an accounting run.
struct TInfoContabilizacao {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    bool Individual = false, GravaLctoCtb = false, Conferencia = false;
    TDateTime DataInicial, DataFinal;
    int64_t CodigoBem = 0;
    bool ContabilizaItem = false;
    QString TipoLancamento;
};

struct TInfoComplementoHistorico {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataLctoCtb;
    int64_t ContaCtb = 0, CodigoBem = 0;
    QString Complemento;
};

}
