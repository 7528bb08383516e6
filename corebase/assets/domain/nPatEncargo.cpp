#include "nPatEncargo.h"
#include "nUtil.h"

namespace nPatInterfaces {
namespace {

template <class Parcela> double Somar(const TEncargoList &encargos, const TConfiguracao &configuracao, Parcela parcela)
{
    double total = 0;
    for (const IEncargo &encargo : encargos)
        if (Vigente(encargo) && configuracao.MesmoLivro(*encargo))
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
    Valor = RoundValor(Valor + valor, 8); // without the binary noise of the sum
    Ajustado = true;
    if (Status == ntsNaoModificado)
        Status = ntsAlterado;
}

IEncargo TEncargo::DuplicarParaValor(double valor, int64_t tipoEncargo) const
{
    const auto novo = std::make_shared<TEncargo>(*this);
    novo->IDEncargo = 0;
    novo->Valor = valor;
    novo->TipoEncargo = tipoEncargo;
    novo->Status = ntsNovo;
    return novo;
}

void TEncargoList::Add(IEncargo encargo)
{
    if (encargo->Valor != 0)
        itens.push_back(std::move(encargo));
}

void TEncargoList::Add(const TEncargoList &outros)
{
    for (const IEncargo &encargo : outros)
        Add(encargo);
}

double TEncargoList::ValorTotal(const TConfiguracao &configuracao, TDateTime ate) const
{
    return Somar(*this, configuracao, [&](const TEncargo &encargo) { return AcumuladoAte(encargo, ate); });
}

double TEncargoList::ValorTotal(const TConfiguracao &configuracao, int64_t codigoAlocacao, TDateTime ate) const
{
    return Somar(*this, configuracao,
                 [&](const TEncargo &encargo) { return encargo.CodigoAlocacao == codigoAlocacao ? AcumuladoAte(encargo, ate) : 0; });
}

double TEncargoList::ValorTotalEncargos(const TConfiguracao &configuracao, int64_t tipoEncargo) const
{
    return Somar(*this, configuracao, [&](const TEncargo &encargo) { return encargo.TipoEncargo == tipoEncargo ? encargo.Valor : 0; });
}

void TEncargoList::LimparEncargosApartir(TDateTime data, const TConfiguracao &configuracao, bool movimentos)
{
    RemoverSe([&](const TEncargo &encargo) {
        return encargo.DataInicial >= data && configuracao.MesmoLivro(encargo) && (movimentos || !EncargoDeSaida(encargo.TipoEncargo));
    });
}

}
