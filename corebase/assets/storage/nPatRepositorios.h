#pragma once
#include "nPatBem.h"

class TnpqPowerParam;

/// Assets to and from the database. Factories make an entity of a dataset's current row; repositories run the statements.
/// A code without a row reads as zeros and empty lists.
namespace nPatRepositorios {

using namespace nPatInterfaces;

namespace TnPatFactoryConfiguracao {
/// From PATCFGBEM, with the asset's DATAAQUISICAO where the method needs it. Nothing for an unknown method.
IConfiguracao CarregarConfiguracaoAtravesDataset(const TnClientDataSet &linha);
TUnidadeProduzidaList UnidadesProduzidasBem(int64_t codigoCfgBem);
}

namespace TnPatRepositorioConfiguracao {
/// By book and dates; rows of unknown methods are left out.
TConfiguracaoList ConfiguracoesBem(int64_t codigoBem);
std::vector<std::shared_ptr<TConfiguracaoFiscal>> ConfiguracoesFiscaisBem(int64_t codigoBem);
}

namespace TnPatFactoryEncargo {
/// The key is named IDEncargo there, the allocation's column CampoAlocacao.
IEncargo CarregarEncargoAtravesDataset(TnClientDataSet &linha);
}

/// The kinds are 1 accounts, 2 cost centres, any other places.
namespace TnPatRepositorioEncargo {
QString PegarNomeIDEncargo(int tipo);
QString PegarNomeCampoAlocacao(int tipo);
QString PegarNomeTabela(int tipo);
/// By method and start.
TEncargoList EncargosBem(int64_t codigoBem, int tipo);
inline TEncargoList EncargosContabeisBem(int64_t codigoBem) { return EncargosBem(codigoBem, 1); }
inline TEncargoList EncargosCentrosBem(int64_t codigoBem) { return EncargosBem(codigoBem, 2); }
inline TEncargoList EncargosLocaisBem(int64_t codigoBem) { return EncargosBem(codigoBem, 3); }
/// Those of the accounting books that lie within the month.
TEncargoList EncargosContabeisBemPeriodo(int64_t codigoBem, TDateTime mes);
/// New, and without a key whatever it is given.
inline IEncargo NovoEncargo(const TEncargo &dados) { return dados.DuplicarParaValor(dados.Valor, dados.TipoEncargo); }
}

namespace TnPatFactoryAlocacao {
/// The key is named IDALOCACAO there, the account CODIGOALOCACAO.
IAlocacao CarregarAlocacaoAtravesDataSet(const TnClientDataSet &linha);
}

namespace TnPatRepositorioAlocacao {
/// By their dates, with their movements. With a date: those that begin on it or later, and the open one.
TAlocaoList AlocacoesContabeisBem(int64_t codigoBem, TDateTime data = {});
void CarregarBaixaAlocacao(const TAlocaoList &alocacoes, int64_t codigoBem);
void CarregarTransferenciaAlocacao(const TAlocaoList &alocacoes, int64_t codigoBem);
inline TAlocaoList NovaAlocacaoList(TDateTime inicioUtilizacao) { return TAlocaoList(inicioUtilizacao); }
/// By its own key, without its movements.
IAlocacao AlocacaoContabil(int64_t codigo);
}

namespace TBemFactory {
/// From PATBEM; the rest is read here.
IBem CarregarBemAtravesDataset(const TnClientDataSet &linha);
int64_t FormaControleEncargo(int64_t empresa);
}

namespace TnPatRepositorioBem {
/// Never empty: the asset of an unknown code has the code 0.
IBem BemPeloCodigo(int64_t codigoBem);
/// Allocations, charges and situation, all or nothing. The entities keep their states: load the asset again to go on.
void SalvarAlteracoes(const IBem &bem);
/// By the write-off of its last allocation; an asset without allocations stays as it is.
void AtualizaSituacaoBem(const IBem &bem);
}

namespace TControleOperacaoFactory {
/// Stores its row at once: call it inside the operation's transaction.
IControleOperacao NovoControleOperacao(TDateTime data);
QString GetSQLInsertControleOperacao(int64_t codigo, TDateTime data);
IControleOperacao ControleOperacaoByID(int64_t codigo);
}

namespace TBaixaFactory {
IBaixa NovaBaixa(int64_t idAlocacao, TDateTime data, int64_t quantidade, double valor, int64_t tipo, const QString &sumaria,
                 int64_t controle);
/// From pDatabaixa, pValor, pTipoBaixa, pBaixa, pSumaria and pQuantidade, with a new control.
IBaixaInfo npqPowerParamToBaixaInfo(const TnpqPowerParam &params);
}

namespace TTransferenciaFactory {
/// The caller marks it as new.
inline ITransferencia NovaTransferencia(const TTransferencia &dados) { return std::make_shared<TTransferencia>(dados); }
/// From pDataTransferencia, pCodigoEmpresa, pCodigoEstab, pContaCTB, pCodigoCentroCusto, pCodigoLocalFisico and pRelacionarDoc,
/// with a new control.
ITransferenciaInfo npqPowerParamToTransferenciaInfo(const TnpqPowerParam &params);
}

namespace TnPatFactoryDACON {
IDACON CarregarDaconAtravesDataset(const TnClientDataSet &linha);
/// From a row of a listing of instalments; its amounts are the allocation's share of the month.
IDACONCredito CarregarDaconCreditoAtravesDataset(const IDACON &dacon, const TnClientDataSet &linha);
/// Of that share of the stored row.
IDACONCredito CarregarDaconCreditoAtravesDataset(const IDACON &dacon, const TnClientDataSet &linha, double coeficiente);
/// That share: less than 1 only in the month of a transfer within the establishment.
double CoeficienteTransferencia(const TnClientDataSet &linha);
/// With the tax situations of its configuration, and without a number of instalments.
IDACONCredito DACONCredito(TDaconCredito dados);
inline IDACON DACONBemVazio() { return std::make_shared<TDacon>(); }
inline IDACONCredito DACONCreditoVazio() { return DACONCredito({.Dacon = DACONBemVazio()}); }
}

namespace TnPatRepositorioDACON {
/// Its NumeroBem is the asset's code.
IDACON DACONPeloCodigo(int64_t codigoBem);
bool SalvarDACONCredito(const TDaconCredito &credito);
}

}
