#include "nPatServicoLimpeza.h"
#include "nDateUtil.h"

namespace nPatServicoLimpeza::TnPatServicoLimpeza {
namespace {

// The book of a charge or a configuration.
constexpr auto Fiscal = [](const auto &item) { return item.TipoDepreciacao == ntdFiscal; };
constexpr auto Societario = [](const auto &item) { return !Fiscal(item) && item.TipoConfiguracao == ntcfContabil; };
constexpr auto ValorJusto = [](const auto &item) { return !Fiscal(item) && item.TipoConfiguracao == ntcfValorJusto; };

bool Possui(const IBem &bem, auto livro)
{
    return std::ranges::any_of(bem->Configuracoes, [&](const IConfiguracao &configuracao) { return livro(*configuracao); });
}

}

bool PossuiConfiguracaoFiscal(const IBem &bem) { return Possui(bem, Fiscal); }
bool PossuiConfiguracaoSocietaria(const IBem &bem) { return Possui(bem, Societario); }
bool PossuiConfiguracaoValorJusto(const IBem &bem) { return Possui(bem, ValorJusto); }
void LimparTodosEncargosFiscais(TEncargoList &encargos) { encargos.RemoverSe(Fiscal); }
void LimparTodosEncargosSocietarios(TEncargoList &encargos) { encargos.RemoverSe(Societario); }
void limparTotosEncargosValorJusto(TEncargoList &encargos) { encargos.RemoverSe(ValorJusto); }

void VerificaLimpezaEncargosConfiguracoes(const IBem &bem)
{
    if (!PossuiConfiguracaoFiscal(bem))
        LimparTodosEncargosFiscais(bem->EncargosContabeis);
    if (!PossuiConfiguracaoSocietaria(bem))
        LimparTodosEncargosSocietarios(bem->EncargosContabeis);
    if (!PossuiConfiguracaoValorJusto(bem))
        limparTotosEncargosValorJusto(bem->EncargosContabeis);
}

void DeletarEncargosSaldoAcumulado(TEncargoList &encargos, const TConfiguracao &configuracao)
{
    encargos.RemoverSe([&](const TEncargo &encargo) { return encargo.TipoEncargo == nteSaldoInicial && configuracao.MesmoLivro(encargo); });
}

void VerificaLimpezaEncargoSaldoAnterior(const IBem &bem, TDateTime data)
{
    for (const IConfiguracao &configuracao : bem->Configuracoes)
        if (StartOfTheMonth(configuracao->DataInicial) == StartOfTheMonth(data) && configuracao->EncargoAcumulado != 0)
            DeletarEncargosSaldoAcumulado(bem->EncargosContabeis, *configuracao);
}

void LimparEncargosBem(const IBem &bem, TDateTime data)
{
    VerificaLimpezaEncargosConfiguracoes(bem);
    VerificaLimpezaEncargoSaldoAnterior(bem, data);
    const TDateTime mes = StartOfTheMonth(data);
    TEncargoList &encargos = bem->EncargosContabeis;
    for (const IConfiguracao &configuracao : bem->Configuracoes)
        encargos.LimparEncargosApartir(mes, *configuracao, true);

    // Of the day before, only the opening balance of a configuration that starts with the month is made again.
    for (const IConfiguracao &configuracao : bem->Configuracoes)
        if (configuracao->DataInicial == mes)
            encargos.RemoverSe([&](const TEncargo &encargo) {
                return encargo.TipoEncargo == nteSaldoInicial && encargo.DataInicial == mes - 1 && configuracao->MesmoLivro(encargo);
            });

    // From the start of use on every opening balance is made again, and that of an asset that was spent by then has an older date.
    const TAlocaoList &alocacoes = bem->ContasContabeis;
    if (std::max(mes, alocacoes.DataInicial()) <= alocacoes.DataInicialUtilizacao)
        for (const IConfiguracao &configuracao : bem->Configuracoes)
            if (configuracao->DataInicial < mes)
                DeletarEncargosSaldoAcumulado(encargos, *configuracao);

    // A book whose method was replaced: no configuration would clear the months of the old one.
    encargos.RemoverSe([&](const TEncargo &encargo) {
        return encargo.DataInicial >= mes
            && !Possui(bem, [&](const TConfiguracao &configuracao) { return configuracao.MesmoLivro(encargo); });
    });
}

}
