#pragma once
#include "nDateTime.h"
#include <QStringList>
#include <memory>

class TnClientDataSet;
namespace nUtilOpcaoECF_U {
class TnUtilOpcaoECF;
}

// How a company is taxed, and what follows from its options. These routines set the keys of the caches that they ask.
namespace nFisSfuncoes_U {

inline constexpr const char *nFisSEmpresaNaoSelecionada = "Nenhuma empresa foi selecionada!";
inline constexpr const char *nFisSEstabNaoSelecionada = "Nenhuma filial foi selecionada!";

// Whether the fiscal module was set up for it.
bool ChecarConfiguracaoEmpresaFis(int64_t empresa);
bool ChecarConfiguracaoEstabFis(int64_t empresa, int64_t estab);
// Publish each option C of the active company or establishment as the context values "gC" and "pC_Pad".
void AtualizarConfiguracaoEmpresaFis();
void AtualizarConfiguracaoEstabFis();

struct TRegimeTributario {
    enum TnRegime { Indeterminado = 0, SimplesNacional = 1, LucroReal = 2, LucroPresumido = 3, Isento = 4 } Regime = Indeterminado;
    TDateTime DataInicioRegime;
};
/// By the latest option of the Simples Nacional, whatever its date; else by today's option of the ECF.
TRegimeTributario PegarRegimeTributario(int64_t empresa, int64_t estab);

enum TnImpostoFederal {
    ifSimples = 1,
    ifLucroPresumido = 2,
    ifLucroReal = 3,
    ifSimplesNacional = 4,
    ifLucroRealIRPJ = 5,
    ifContPatronal = 6
};
/// The federal options of some companies ("1;3..5") within a period, each until the next one begins: CodigoEmpresa,
/// DataInicial, DataFinal, ImpostoFederal. Every period of Lucro Real comes again at the end, as ifLucroRealIRPJ.
/// Modules choose options: "30" Simples, "39" or "40" Presumido, "32" Real, "33" Simples Nacional, "34" LALUR, "45" payroll tax.
std::unique_ptr<TnClientDataSet> OpcaoImpostoFederal(const QString &empresas, TDateTime dataInicial, TDateTime dataFinal,
                                                     const QStringList &modulos = {});
/// ifSimples or ifLucroPresumido, whichever was adopted last up to the date; 0 for neither.
int OpcaoImpostoFederal(int64_t empresa, TDateTime data);

bool ApuraLucroRealEm(int64_t empresa, TDateTime data);
bool ApuraLucroPresumidoEm(int64_t empresa, TDateTime data);
bool GerarBlocosLucroPresumidoAteJunho2012(int64_t empresa, TDateTime data);
bool DeveImportarRegistrosC18X(int64_t empresa, int64_t estab, TDateTime data);

// The yearly revenue that the Simples Nacional allows, and with the excess that it tolerates.
constexpr double GetLimiteReceitaFederal() { return 4'800'000; }
constexpr double GetLimiteReceitaFederalMaisPercent() { return GetLimiteReceitaFederal() + GetLimiteReceitaFederal() * 20 / 100; }

struct TDadosPisCofins {
    int64_t CSTPIS = 0, CSTCOFINS = 0;
    QString TipoCredito = "4.3.07.00";
};
/// The credit that the return of a sold product gives.
TDadosPisCofins GetCSTTipoCreditoPISCOFINSDevol(int64_t empresa, int64_t estab, TDateTime data, int64_t produto);
// The given CST, unless it is 0: then the product's.
int64_t GetCSTEntradaProduto(int64_t empresa, int64_t cst, int64_t produto);
int64_t GetCSTCofinsEntradaProduto(int64_t empresa, int64_t cst, int64_t produto);

namespace TnFisFuncoes {

/// Whether the SPED fiscal file has the records C180 to C186, of substitution in Rio Grande do Sul.
bool DeveGerarRegistrosC18XSpedFis(int64_t empresa, int64_t estab, TDateTime data);
bool PossuiCodigoAjusteVigenteAnexoRS(int64_t tipoAnexo, const QString &codigoAnexo, TDateTime data);
/// An operation without any code of adjustment needs none.
bool PossuiCodigoAjusteVigenteOperacaoFis(int64_t operacao, TDateTime data);

}

namespace TnUtils {
/// The caller has set the cache's key.
bool EhLucroPresumidoTrimestralProvisaoIRPJCSLL(nUtilOpcaoECF_U::TnUtilOpcaoECF &ecf);
}

}
