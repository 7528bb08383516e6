#include "nPatServicoLimpeza.h"
#include "nDateUtil.h"
#include "nUtilDB.h"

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
    const TDateTime mes = StartOfTheMonth(data);
    // A spent book has no months by which to tell that the fiscal year isn't the first one here.
    const auto contabilizadoAntes = [&] {
        return PegarTemRegistro("PATPERIODOCONTABILIZADO", "CODIGOEMPRESA = :EMPRESA and DATAINICIAL < :MES", {bem->CODIGOEMPRESA, mes});
    };
    const TConfiguracao *anterior = nullptr;
    for (const IConfiguracao &configuracao : bem->Configuracoes) {
        const bool primeira = !anterior || !anterior->MesmoLivro(*configuracao); // whose balance it is
        anterior = configuracao.get();
        if (primeira && bem->ContasContabeis.RefazSaldoInicial(*configuracao, bem->EncargosContabeis, mes)
            && (configuracao->DataInicial >= mes || !contabilizadoAntes()))
            DeletarEncargosSaldoAcumulado(bem->EncargosContabeis, *configuracao);
    }
}

void LimparEncargosBem(const IBem &bem, TDateTime data)
{
    VerificaLimpezaEncargoSaldoAnterior(bem, data);
    bem->EncargosContabeis.RemoverSe([mes = StartOfTheMonth(data)](const TEncargo &encargo) { return encargo.DataInicial >= mes; });
}

}
