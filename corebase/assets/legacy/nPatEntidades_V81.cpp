#include "nPatEntidades_V81.h"
#include "nClientDataSet.h"
#include "nDateUtil.h"
#include "nPatEncargo.h"
#include "nUtil.h"

using nPatInterfaces::EncargoDeSaida;

namespace nPatInterfaces_V81 {
namespace {

bool DoLivro(const TEncargo &encargo, const IConfiguracao &configuracao)
{
    return encargo.TipoDepreciacao == configuracao.TipoDepreciacao && encargo.TipoConfiguracao == configuracao.TipoConfiguracao;
}

double Somar(const TEncargoList &encargos, const IConfiguracao &configuracao, auto parcela)
{
    double total = 0;
    for (const IEncargo &encargo : encargos)
        if (encargo->Status != ntsBaixado && DoLivro(*encargo, configuracao))
            total += parcela(*encargo);
    return RoundValor(total);
}

double AcumuladoAte(const TEncargo &encargo, TDateTime ate)
{
    if (ate && encargo.DataFinal > ate)
        return 0;
    return EncargoDeSaida(encargo.TipoEncargo) ? -encargo.Valor : encargo.Valor;
}

}

void TEncargo::AjustarEncargo(double valor)
{
    Valor += valor;
    if (Status == ntsNaoModificado)
        Status = ntsAlterado;
}

IEncargo TEncargo::DuplicarParaValor(double valor, int64_t tipoEncargo) const
{
    return std::make_shared<TEncargo>(
        TEncargo{0, CodigoBem, CodigoEstab, TipoDepreciacao, TipoConfiguracao, CodigoAlocacao, valor, DataInicial, DataFinal, tipoEncargo, ntsNovo});
}

void TEncargoList::Remove(const IEncargo &encargo)
{
    if (std::ranges::find(itens, encargo) != itens.end())
        encargo->Status = ntsBaixado;
}

double TEncargoList::ValorTotal(const IConfiguracao &configuracao, TDateTime ate) const
{
    return Somar(*this, configuracao, [&](const TEncargo &encargo) { return AcumuladoAte(encargo, ate); });
}

double TEncargoList::ValorTotal(const IConfiguracao &configuracao, int64_t codigoAlocacao, TDateTime ate) const
{
    return Somar(*this, configuracao, [&](const TEncargo &encargo) { return encargo.CodigoAlocacao == codigoAlocacao ? AcumuladoAte(encargo, ate) : 0; });
}

double TEncargoList::ValorTotalEncargos(const IConfiguracao &configuracao, int64_t tipoEncargo) const
{
    return Somar(*this, configuracao, [&](const TEncargo &encargo) { return encargo.TipoEncargo == tipoEncargo ? encargo.Valor : 0; });
}

void TEncargoList::LimparEncargosApartir(TDateTime data, const IConfiguracao &configuracao, bool movimentos)
{
    for (const IEncargo &encargo : itens)
        if (encargo->DataInicial >= data && DoLivro(*encargo, configuracao) && (movimentos || !EncargoDeSaida(encargo->TipoEncargo)))
            encargo->Status = ntsBaixado;
}

IEncargo TnPatFactoryEncargo::CarregarEncargoAtravesDataset(const TnClientDataSet &linha)
{
    return std::make_shared<TEncargo>(TEncargo{linha["IDEncargo"].AsInteger(), linha["CODIGOBEM"].AsInteger(), linha["CODIGOESTAB"].AsInteger(),
        linha["TIPODEPRECIACAO"].AsInteger(), linha["TIPOCONFIGURACAO"].AsInteger(), linha["CampoAlocacao"].AsInteger(), linha["VALOR"].AsFloat(),
        linha["DATAINICIAL"].AsDateTime(), linha["DATAFINAL"].AsDateTime(), linha["TIPOENCARGO"].AsInteger()});
}

IDACON TnPatFactoryDACON::CarregarDaconAtravesDataset(const TnClientDataSet &linha)
{
    return std::make_shared<TDacon>(TDacon{linha["CODIGOEMPRESA"].AsInteger(), linha["CODIGOESTAB"].AsInteger(), linha["CODIGOBEM"].AsInteger(),
        linha["DESCRISAO"].AsString(), linha["DATAAQUISICAO"].AsDateTime(), linha["TIPODACONCREDITO"].AsInteger(), linha["DATAINICIAL"].AsDateTime(),
        linha["DATAFINAL"].AsDateTime(), linha["VALOR"].AsFloat(), linha["BASECALCULO"].AsFloat(), linha["CDSituaTributPIS"].AsInteger(),
        linha["CDSituaTributCOFINS"].AsInteger()});
}

IDACONCredito TnPatFactoryDACON::CarregarDaconCreditoAtravesDataset(const IDACON &dacon, const TnClientDataSet &linha)
{
    const TDateTime periodo = linha["Periodo"].AsDateTime();
    return std::make_shared<TDaconCredito>(TDaconCredito{dacon, linha["ContaCtb"].AsInteger(), StartOfTheMonth(periodo), EndOfTheMonth(periodo),
        linha["QuotaMensal"].AsFloat(), linha["Parcela"].AsInteger(), linha["ValorPis"].AsFloat(), linha["ValorCofins"].AsFloat(),
        linha["ValorApropriado"].AsFloat(), linha["CDSituaTributPIS"].AsInteger(), linha["CDSituaTributCOFINS"].AsInteger()});
}

IDACONCredito TnPatFactoryDACON::DACONCredito(TDaconCredito dados)
{
    dados.CDSituaTributPIS = dados.Dacon->CDSituaTributPIS;
    dados.CDSituaTributCOFINS = dados.Dacon->CDSituaTributCOFINS;
    return std::make_shared<TDaconCredito>(std::move(dados));
}

}
