#pragma once
#include "nPatInterfaces_V81.h"
#include "nPatEncargo.h"

class TnClientDataSet;

/// The charges and credits of version 8.1, and their factories. Nothing here reads or writes a table.
namespace nPatInterfaces_V81 {

struct TEncargo {
    int64_t IDEncargo = 0; ///< 0: made in memory
    int64_t CodigoBem = 0, CodigoEstab = 0, TipoDepreciacao = 0, TipoConfiguracao = 0;
    int64_t CodigoAlocacao = 0; ///< the account, cost centre or place
    double Valor = 0;
    TDateTime DataInicial, DataFinal;
    int64_t TipoEncargo = 0;
    TnStatus Status = ntsNaoModificado;
    static constexpr int64_t CodigoEncargo = 0;

    /// Adds to its value.
    void AjustarEncargo(double valor);
    IEncargo DuplicarParaValor(double valor, int64_t tipoEncargo) const;
};

class TEncargoList : public nPatInterfaces::TListaDeEncargos<TEncargo, IConfiguracao> {
public:
    using IList::Add;
    void Add(TEncargoList outros) { itens.insert(itens.end(), outros.begin(), outros.end()); }
    /// It stays, marked. One that isn't in the list is left alone.
    void Remove(const IEncargo &encargo);
};

struct TDacon {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0, CodigoBem = 0;
    QString DescrisaoBem;
    TDateTime DataAquisicao;
    int64_t TipoDaconCredito = 0;
    TDateTime DataInicial, DataFinal;
    double ValorBem = 0, BaseCalculo = 0;
    int64_t CDSituaTributPIS = 0, CDSituaTributCOFINS = 0;
};

/// The instalment of one month.
struct TDaconCredito {
    IDACON Dacon;
    int64_t ContaCtb = 0;
    TDateTime DataInicial, DataFinal;
    double QuotaMensal = 0;
    int64_t Parcela = 0;
    double CreditoPis = 0, CreditoCofins = 0, ValorApropriado = 0;
    int64_t CDSituaTributPIS = 0, CDSituaTributCOFINS = 0;
};

namespace TnPatFactoryEncargo {
/// The key is named IDEncargo there, the allocation's column CampoAlocacao.
IEncargo CarregarEncargoAtravesDataset(const TnClientDataSet &linha);
}

namespace TnPatFactoryDACON {
IDACON CarregarDaconAtravesDataset(const TnClientDataSet &linha);
IDACONCredito CarregarDaconCreditoAtravesDataset(const IDACON &dacon, const TnClientDataSet &linha);
/// With the tax situations of its configuration.
IDACONCredito DACONCredito(TDaconCredito dados);
inline IDACON DACONBemVazio() { return std::make_shared<TDacon>(); }
inline IDACONCredito DACONCreditoVazio() { return DACONCredito({.Dacon = DACONBemVazio()}); }
}

}
