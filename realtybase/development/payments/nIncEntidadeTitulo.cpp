/*
 * Stores instalments of incoming invoices, writes payments off against them and cancels those
 * write-offs. Each operation hands EmTransacao one or more passes over the list, and they take
 * effect together or not at all. Balance and situation of an instalment aren't adjusted by the
 * amount paid but worked out again by AtualizarParcela, so it has to run after the write-offs were
 * inserted or deleted.
 */
#include "nIncEntidadeTitulo.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtilDB.h"

using namespace nFprTipos;
using nFprEntidadeTitulo::TnTitulosFinanceiro;

namespace nIncEntidadeTitulo {

namespace {

// Values are given in this order: office, invoice, instalment.
const QString DaParcela = "CODIGOESCRIT = :ESCRIT and CODIGONOTAENT = :NOTA and CODIGONOTAENTPARCELA = :PARCELA";

/// The caption takes the instalment as %1 and the invoice as %2.
struct TnPassagem {
    const char *Andamento;
    std::function<void(TnTitulosFinanceiro &)> Acao;
};

// Each pass covers all titles before the next one begins. An exception from any action skips the
// commit and is raised again with the operation's own text in front.
void EmTransacao(const TnIncListaTitulos &lista, const char *falha, std::initializer_list<TnPassagem> passagens)
{
    const auto progresso = CriarProgresso();
    progresso->MostrarSimples();
    try {
        TnTransacao transacao;
        for (const TnPassagem &passagem : passagens) {
            progresso->ConfigurarProgressoTotal(0, int(lista.ListaTitulos.size()));
            for (const auto &t : lista.ListaTitulos) {
                progresso->IncProgressoTotal(
                    QString(passagem.Andamento).replace("%1", QString::number(t->Parcela)).replace("%2", QString::number(t->Cabecalho)));
                passagem.Acao(*t);
            }
        }
        transacao.Commit();
    } catch (const std::exception &erro) {
        throw Exception(QString(falha) + "\r\n" + MensagemDe(erro));
    }
}

/// Balance and situation follow from the write-offs that are stored. False when there is no such instalment.
bool AtualizarParcela(int64_t escritorio, const TnTitulosFinanceiro &t)
{
    // With VALORPARC 1000 and one write-off of 400, the balance becomes 600 and the situation 2;
    // without write-offs it is 1000 and 1. Any write-off gives 2, even a partial one, and
    // interest, penalty and discount don't touch the balance. The condition occurs three times in
    // the statement, yet each named parameter takes a single value.
    const QString baixas = " from NOTAENTRADAPARCELABAIXA where " + DaParcela;
    return ExecutarSQLDireto("update NOTAENTRADAPARCELA set SALDOPAGAR = VALORPARC - (select coalesce(sum(VALORBAIXA), 0)" + baixas
                                 + "), SITUACAOPGTOPARC = (select case count(*) when 0 then 1 else 2 end" + baixas + ") where " + DaParcela,
                             {escritorio, t.Cabecalho, t.Parcela})
        > 0;
}

[[noreturn]] void NaoLocalizada(int64_t baixa, const TnTitulosFinanceiro &t)
{
    throw Exception(QString("Baixa %1 Referente a Parcela %2 e Nota de Entrada %3 não localizada no banco de dados.")
                        .arg(baixa)
                        .arg(t.Parcela)
                        .arg(t.Cabecalho));
}

}

TnIncListaTitulos &TnIncListaTitulos::GetInstance() { return TnSingleton<TnIncListaTitulos>::GetInstance(); }

void TnIncListaTitulos::SalvarTitulos()
{
    TnListaTitulos::SalvarTitulos();
    // A new instalment owes its full amount, so Nominal is both value and balance.
    const auto inserir = [this](const TnTitulosFinanceiro &t) {
        InsertRegistro(
            "NOTAENTRADAPARCELA",
            "CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTPARCELA, DATAEMISSAOPARC, DATAVENCIMENTOPARC, VALORPARC, SALDOPAGAR, SITUACAOPGTOPARC",
            {CodigoEscrit, t.Cabecalho, t.Parcela, t.DataLcto, t.DataVencto, t.Nominal, t.Nominal, sdAberto});
    };
    EmTransacao(*this, "Erro ao salvar as parcelas...", {{"Salvando Parcela %1...", inserir}});
}

void TnIncListaTitulos::BaixarTitulos()
{
    const auto baixar = [this](TnTitulosFinanceiro &t) {
        const VariantList parcela{CodigoEscrit, t.Cabecalho, t.Parcela};
        // Read only for the lock: a second payment of the same instalment waits here, so the next
        // code and the new balance take the first one into account.
        ExecutarSQL("select VALORPARC from NOTAENTRADAPARCELA where " + DaParcela + " with lock", parcela);
        // Write-offs are numbered within their instalment. The code stays in the title, where
        // AntesDeSalvar of the integration picks it up and CancelarTitulos looks for it.
        t.CodigoTituloBaixa = PegarProximoCodigo("NOTAENTRADAPARCELABAIXA", "CODIGONOTAENTPARCELABAIXA", DaParcela, parcela);
        InsertRegistro("NOTAENTRADAPARCELABAIXA",
                       "CODIGOESCRIT, CODIGONOTAENT, CODIGONOTAENTPARCELA, CODIGONOTAENTPARCELABAIXA, DATABAIXA, VALORBAIXA, VALORJUROS, "
                       "VALORMULTA, VALORDESCONTO",
                       {CodigoEscrit, t.Cabecalho, t.Parcela, t.CodigoTituloBaixa, t.DataLcto, t.Nominal, t.Juro, t.Multa, t.Desconto});
        AtualizarParcela(CodigoEscrit, t);
    };
    EmTransacao(*this, "Erro ao baixar as parcelas", {{"Pagamento Parcela %1 da Nota de Entrada %2...", baixar}});
}

void TnIncListaTitulos::CancelarTitulos()
{
    // Takes the office from each title and not from the list, so titles to cancel must have their
    // own CodigoEscrit filled. One write-off that isn't found undoes the whole cancellation.
    const auto excluir = [](const TnTitulosFinanceiro &t) {
        if (LimpaRegistro("NOTAENTRADAPARCELABAIXA", DaParcela + " and CODIGONOTAENTPARCELABAIXA = :BAIXA",
                          {t.CodigoEscrit, t.Cabecalho, t.Parcela, t.CodigoTituloBaixa})
            == 0)
            NaoLocalizada(t.CodigoTituloBaixa, t);
    };
    // A separate pass, since an instalment may be listed with several write-offs. Once 400 and 600
    // of an instalment of 1000 are both deleted, its balance is 1000 and its situation 1 again.
    const auto atualizar = [](const TnTitulosFinanceiro &t) {
        if (!AtualizarParcela(t.CodigoEscrit, t))
            NaoLocalizada(t.CodigoTitulo, t);
    };
    EmTransacao(*this, "Erro ao cancelar as baixas das parcelas",
                {{"Cancelando Pagamento da Parcela %1 da Nota de Entrada %2 ...", excluir},
                 {"Atualizando situação do Pagamento da Parcela %1 da Nota de Entrada%2 ...", atualizar}});
}

}
