#pragma once
#include "nDateTime.h"
#include "nFisSSimplesFederalFaixa_U.h"
#include <QStringList>

// Codes and their texts. What has none gives an empty text, unless another answer is named.
namespace nFisSfuncoes_U {

QString RetornaTipoCombustivel(const QString &codigo);
/// "1" is "Entrada", "2" "Saída".
QString RetornaTipoMovimento(const QString &codigo);
/// A document's series as a municipal ISS file numbers it; "01" for any other.
QString PegarCodSerieISSSM(const QString &serie);
/// The heading of value column 1 or 2 in the statement of an operation.
QString GetTextoOperacaoFisColuna(int coluna, int64_t operacao);
/// A code of the list of services: 101 is "01.01", 7 "07.00".
QString FormataCOD_LST(int64_t servico);

namespace TnFisFuncoes {

// The model of a document as SINTEGRA calls it, and back. What is no number gives "99".
QString PegarModeloEquiSintegra(const QString &modelo);
QString PegarSintegraEquiModelo(const QString &modelo);
/// The special item numbers of SINTEGRA, "991 = …".
QStringList PegarOpcoesSintegra();

}

/// A kind of tax without a name gives its number.
QString GetDescricaoTipoImposto(int64_t tipo);
/// By the name in import files, in any letter case; 0 for an unknown one. From 18 on the numbers are not those above.
int GetTipoImposto(const QString &nome);
QString GetDescricaoAliqImposto(nFisSSimplesFederalFaixa_U::TnAliqImposto imposto);
QString GetDescricaoAliqImpostos(const std::vector<nFisSSimplesFederalFaixa_U::TnAliqImposto> &impostos);
/// A code of more than 50 characters keeps 49.
QString ValidarCodigoImposto(const QString &codigo);

/// The running product's table of currencies.
QString TabelaMoeda();
// 0 for a currency that isn't there.
int GetTipoCotacaoMoeda(int64_t moeda);
int GetCasasDecimaisMoeda(int64_t moeda);

// The indicator of who pays the freight, from the numbers of SPED to ours and back. They differ only from a day on.
int64_t AjusteIndFreteSPED_MIRVANE(int64_t indicador, TDateTime desde, TDateTime data);
int64_t AjusteIndFreteMIRVANE_SPED(int64_t indicador, TDateTime desde, TDateTime data);

constexpr bool TotalizaRegistroEFD0900(int64_t bloco) { return bloco >= 1 && bloco <= 9; }

}
