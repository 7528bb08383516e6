/*
 * Builds charges and credits in memory, from dataset rows or from other entities, and hands them
 * out as shared objects. A charge carries a status that follows its life: unmodified when loaded,
 * altered when its value is adjusted, new when duplicated, written off when removed from a list. A
 * credit points to its configuration and takes the tax situations either from its row or from that
 * configuration.
 */
#include "nPatEntidades_V81.h"
#include "nClientDataSet.h"
#include "nDateUtil.h"
#include "nUtil.h"

namespace nPatInterfaces_V81 {

void TEncargo::AjustarEncargo(double valor)
{
    Valor += valor;
    // Only an unmodified charge becomes altered; a new or written-off one keeps its status.
    if (Status == ntsNaoModificado)
        Status = ntsAlterado;
}

// The copy has key 0 and status new, and keeps the dates and allocation. This charge is not
// touched.
IEncargo TEncargo::DuplicarParaValor(double valor, int64_t tipoEncargo) const
{
    return std::make_shared<TEncargo>(TEncargo{0, CodigoBem, CodigoEstab, TipoDepreciacao, TipoConfiguracao, CodigoAlocacao, valor,
                                               DataInicial, DataFinal, tipoEncargo, ntsNovo});
}

void TEncargoList::Remove(const IEncargo &encargo)
{
    // Looks for this very object, not for one with equal contents.
    if (std::ranges::find(itens, encargo) != itens.end())
        encargo->Status = ntsBaixado;
}

IEncargo TnPatFactoryEncargo::CarregarEncargoAtravesDataset(const TnClientDataSet &linha)
{
    // Values go by position, so they must follow the order of the struct's members. Status is left
    // out and stays unmodified.
    return std::make_shared<TEncargo>(TEncargo{
        linha["IDEncargo"].AsInteger(), linha["CODIGOBEM"].AsInteger(), linha["CODIGOESTAB"].AsInteger(),
        linha["TIPODEPRECIACAO"].AsInteger(), linha["TIPOCONFIGURACAO"].AsInteger(), linha["CampoAlocacao"].AsInteger(),
        linha["VALOR"].AsFloat(), linha["DATAINICIAL"].AsDateTime(), linha["DATAFINAL"].AsDateTime(), linha["TIPOENCARGO"].AsInteger()});
}

IDACON TnPatFactoryDACON::CarregarDaconAtravesDataset(const TnClientDataSet &linha)
{
    return std::make_shared<TDacon>(
        TDacon{linha["CODIGOEMPRESA"].AsInteger(), linha["CODIGOESTAB"].AsInteger(), linha["CODIGOBEM"].AsInteger(),
               linha["DESCRISAO"].AsString(), linha["DATAAQUISICAO"].AsDateTime(), linha["TIPODACONCREDITO"].AsInteger(),
               linha["DATAINICIAL"].AsDateTime(), linha["DATAFINAL"].AsDateTime(), linha["VALOR"].AsFloat(), linha["BASECALCULO"].AsFloat(),
               linha["CDSituaTributPIS"].AsInteger(), linha["CDSituaTributCOFINS"].AsInteger()});
}

IDACONCredito TnPatFactoryDACON::CarregarDaconCreditoAtravesDataset(const IDACON &dacon, const TnClientDataSet &linha)
{
    const TDateTime periodo = linha["Periodo"].AsDateTime();
    // The period is widened to its whole month: 15 February 2023 gives 1 to 28 February. The tax
    // situations are the row's own.
    return std::make_shared<TDaconCredito>(TDaconCredito{
        dacon, linha["ContaCtb"].AsInteger(), StartOfTheMonth(periodo), EndOfTheMonth(periodo), linha["QuotaMensal"].AsFloat(),
        linha["Parcela"].AsInteger(), linha["ValorPis"].AsFloat(), linha["ValorCofins"].AsFloat(), linha["ValorApropriado"].AsFloat(),
        linha["CDSituaTributPIS"].AsInteger(), linha["CDSituaTributCOFINS"].AsInteger()});
}

// Overwrites the tax situations passed in. `Dacon` must not be null, as it is dereferenced.
IDACONCredito TnPatFactoryDACON::DACONCredito(TDaconCredito dados)
{
    dados.CDSituaTributPIS = dados.Dacon->CDSituaTributPIS;
    dados.CDSituaTributCOFINS = dados.Dacon->CDSituaTributCOFINS;
    return std::make_shared<TDaconCredito>(std::move(dados));
}

}
