/*
 * Clears the stored charges that a regeneration will replace, and finds the books that have
 * charges but no configuration in force. The same tests sort charges and configurations into
 * fiscal, corporate and fair value books. Opening balances are judged before the months are
 * removed, because a book without months counts as spent and could keep a balance that should be
 * redone.
 */
#include "nPatServicoLimpeza.h"
#include "nDateUtil.h"
#include "nUtilDB.h"

namespace nPatServicoLimpeza::TnPatServicoLimpeza {
namespace {

// The book of a charge or a configuration.
constexpr auto Fiscal = [](const auto &item) { return item.TipoDepreciacao == ntdFiscal; };
// Fiscal is ruled out first, so no item falls into two books.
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
    // A book without a configuration loses its whole history, earlier months included.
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

std::vector<IConfiguracao> LivrosEncerrados(const TBem &bem)
{
    std::vector<IConfiguracao> livros;
    for (const IEncargo &encargo : bem.EncargosContabeis) {
        // Looking in the result as well gives each closed book one entry, however many charges it
        // has.
        const auto mesmo = [&](const IConfiguracao &configuracao) { return Vigente(configuracao) && configuracao->MesmoLivro(*encargo); };
        if (!Vigente(encargo) || std::ranges::any_of(bem.Configuracoes, mesmo) || std::ranges::any_of(livros, mesmo))
            continue;
        // Only the asset and the book are known. The fiscal side is expressed by the class chosen
        // below.
        const TDadosConfiguracao dados{.CodigoBem = bem.CODIGOBEM, .TipoConfiguracao = encargo->TipoConfiguracao};
        if (encargo->TipoDepreciacao == ntdFiscal)
            livros.push_back(std::make_shared<TConfiguracaoFiscal>(dados));
        else
            livros.push_back(std::make_shared<TConfiguracaoLinhaReta>(dados));
    }
    return livros;
}

/// Whether a book that was spent when it began here is in the books of an earlier year, and keeps its balance. It has no months that would
/// tell; so the balance's day has to. A total that somebody typed has the day before the configuration, and follows what is typed now.
static bool EsgotadoEmAnoAnterior(const IBem &bem, const TConfiguracao &configuracao, TDateTime mes)
{
    TDateTime dia;
    for (const IEncargo &encargo : bem->EncargosContabeis)
        if (Vigente(encargo) && configuracao.MesmoLivro(*encargo)) {
            // A single charge other than the balance shows that the book was not spent.
            if (encargo->TipoEncargo != nteSaldoInicial)
                return false;
            dia = encargo->DataFinal;
        }
    // If the balance is dated before the configuration and holds 500 while 600 is typed now, it is
    // not kept.
    if (!dia
        || (dia < configuracao.DataInicial && RoundValor(configuracao.EncargoAcumulado) != bem->EncargosContabeis.ValorTotal(configuracao)))
        return false;
    // For December 2023 the limit is 1 January 2023, or the start of use if that is later. A
    // posted period must lie between the balance's month and this limit.
    const TDateTime ano = std::max(bem->ContasContabeis.DataInicialUtilizacao, IncMonth(mes, -11));
    return PegarTemRegistro("PATPERIODOCONTABILIZADO", "CODIGOEMPRESA = :EMPRESA and DATAINICIAL >= :DIA and DATAINICIAL < :ANO",
                            {bem->CODIGOEMPRESA, StartOfTheMonth(dia), ano});
}

void VerificaLimpezaEncargoSaldoAnterior(const IBem &bem, TDateTime data)
{
    const TDateTime mes = StartOfTheMonth(data);
    const auto refazer = [&](const TConfiguracao &configuracao) {
        // The database is asked last, only when the balance would be redone and the configuration
        // began before the month.
        if (bem->ContasContabeis.RefazSaldoInicial(configuracao, bem->EncargosContabeis, mes)
            && (configuracao.DataInicial >= mes || !EsgotadoEmAnoAnterior(bem, configuracao, mes)))
            DeletarEncargosSaldoAcumulado(bem->EncargosContabeis, configuracao);
    };
    for (const IConfiguracao &antiga : LivrosEncerrados(*bem)) // as if it had no charges any more
        refazer(*antiga);
    const TConfiguracao *anterior = nullptr;
    for (const IConfiguracao &configuracao : bem->Configuracoes) {
        // Rows of one book must stand together in the list: with two corporate rows and then a
        // fiscal one, the first and the third are handled.
        const bool primeira = !anterior || !anterior->MesmoLivro(*configuracao); // whose balance it is
        anterior = configuracao.get();
        if (primeira)
            refazer(*configuracao);
    }
}

void LimparEncargosBem(const IBem &bem, TDateTime data)
{
    VerificaLimpezaEncargoSaldoAnterior(bem, data);
    // Counted from the first of the month, so a date of 17 March also removes what starts on 1
    // March.
    bem->EncargosContabeis.RemoverSe([mes = StartOfTheMonth(data)](const TEncargo &encargo) { return encargo.DataInicial >= mes; });
}

}
