/*
 * Books each title of a list as a settlement of its own and saves it before the next one is built.
 * GerarIntegracao loads the settings, points titulo at the current entry and calls Integrar, which
 * adds the origin line, those of fine, interest and discount, and last the destination. These
 * builders read titulo, cdsCfgEscrit and rateio as shared state, so they work only inside that
 * loop. FinalidadeAcerto decides the settings table, the side of each line and the default text.
 */
#include "nFinIntegracaoTitulos.h"
#include "nFinIntegracaoFpr.h"
#include "nFprUtilFinanceiro.h"
#include "nProgresso.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;
using Util = nFinIntegracaoFpr::TnFinIntegracaoFprUtil;

namespace nFinIntegracaoTitulos {

namespace {

// The hash ties the cheque to conta, so conta has to be the very line that the cheque is attached
// to. The issue date also serves as the expected date, and StatusAtual keeps the status the cheque
// came with.
TnCheque ChequeEmitido(const nLocEntidadePagamento::TCheque &c, const TConta &conta)
{
    return {.HashConta = conta.HashCode,
            .CodigoEscrit = conta.CodigoEscrit,
            .CodigoCheque = c.CodigoCheque,
            .CodigoPessoaFin = c.CodigoPessoaFin,
            .CodigoBanco = c.CodigoBanco,
            .CodigoAgenciaBanc = c.CodigoAgenciaBancaria,
            .NrContaBanc = c.NrContaBanc,
            .DgContaBanco = c.DGContaBanc,
            .CodigoContaBanco = c.CodigoContaBanc,
            .NumeroCheque = c.NumeroCheque,
            .DataEmissao = c.DataEmissao,
            .DataPrevisao = c.DataEmissao,
            .Nominal = c.Nominal,
            .Valor = c.Valor,
            .Inserido = true,
            .StatusCheque = scEmitido,
            .StatusAtual = c.StatusCheque,
            .Historico = "Cheque Emitido na data " + Variant(c.DataEmissao.Data()).AsString(),
            .StatusRegistro = srAtualizando,
            .TipoAcerto = taIntegracaoFaturamento};
}

}

QString TnTituloFin::Observacao(bool recebido) const
{
    // A blank name or note drops out with its separator: number 77, name Ana and no note give
    // "Pago Doc. 77 de Ana". Trim only decides this; the text itself goes in untrimmed.
    const auto parte = [](const char *antes, const QString &texto) { return Trim(texto).isEmpty() ? QString() : antes + texto; };
    return (recebido ? "Recebido Doc. " : "Pago Doc. ") + FNumeroDcto + parte(" de ", NomePessoa) + parte(" - ", FObservacao);
}

int64_t TnIntegracaoFinFpr::GerarIntegracao()
{
    // Runs on an exception too, so the settings of one run don't outlive it.
    const auto fim = qScopeGuard([this] {
        cdsCfgEscrit.reset();
        if (Progresso)
            Progresso->SetProgressoVisivel(0);
    });
    if (!ListaTitulos)
        return 0;
    return nFprUtilFinanceiro::ComMensagem("Erro ao tentar gerar integração com o financeiro!", [this] {
        if (Progresso) {
            Progresso->SetProgressoVisivel(2);
            Progresso->ConfigurarProgressoTotal(0, int(ListaTitulos->ListaTitulos.size()), "Gerando Transações...");
        }
        Mensagem.Tipo = ntMsgConfirmacao;
        CarregarConfiguracao();
        int64_t ultima = 0;
        for (const auto &item : ListaTitulos->ListaTitulos) {
            if (Progresso)
                Progresso->IncProgressoTotal();
            // The cast to a reference throws std::bad_cast for an entry of another type, where a
            // pointer cast would give null.
            titulo = &dynamic_cast<const TnTituloFin &>(*item);
            ultima = Integrar();
        }
        return ultima;
    });
}

void TnIntegracaoFinFpr::CarregarConfiguracao()
{
    // The two queries return different columns, and Configuracao relies on it: when receiving
    // there is no CODIGOHISTDEB, so the main lines get no history code, and when paying the same
    // holds for fine, interest and discount.
    rateio.emplace();
    cdsCfgEscrit = ExecutarSQL(
        FinalidadeAcerto == faPagar
            ? "select CODIGOESCRIT, CODIGOHISTDEB, COMPLHISTDEB from FPRCFGFINANCEIRO order by 1"
            : "select CODIGOESCRIT, CODIGOHISTMULTAREC, CODIGOHISTJUROSREC, CODIGOHISTDESCONTOREC from CFGESCRITORIO order by 1");
}

Variant TnIntegracaoFinFpr::Configuracao(const QString &coluna) const
{
    return cdsCfgEscrit->FindField(coluna) ? cdsCfgEscrit->Lookup("CODIGOESCRIT", titulo->CodigoEscrit, coluna) : Variant();
}

int64_t TnIntegracaoFinFpr::Integrar() const
{
    TTransacao transacao;
    transacao.CodigoEscrit = titulo->CodigoEscrit;
    transacao.DataTransacao = titulo->DataLcto;
    transacao.CodigoPessoaFin = titulo->CodigoPessoaFin;
    transacao.TipoAcerto = TipoAcerto;
    transacao.FinalidadeAcerto = FinalidadeAcerto;
    transacao.CodigoTransacaoRecriar = CodigoTransacaoRecriar;
    transacao.OrigemDado = 1;
    CriarOrigem(transacao);
    CriarCalculadas(transacao);
    // Worked out while the transaction holds only the origin and calculated lines; the destination
    // is added after it.
    Util::CalcularValorTotalTransacao(transacao);
    CriarDestino(transacao);
    Util::Salvar(transacao);
    Util::LogarOrigensDestinosIguais(transacao);
    return transacao.CodigoTransacao;
}

TConta TnIntegracaoFinFpr::Linha(const TTransacao &transacao, int64_t conta, double valor, int movimento, int64_t historico,
                                 const QString &observacao) const
{
    TConta linha = Util::MontarConta(transacao, conta, valor, movimento, historico, observacao);
    rateio->Ratear(linha);
    return linha;
}

void TnIntegracaoFinFpr::CriarOrigem(TTransacao &transacao) const
{
    TConta &conta = transacao.AddContaOrigem(
        Linha(transacao, titulo->CodigoConta, titulo->Valor, PegarTipoMovimentoOrigem(), PegarCodigoHistorico(), MontarObserv(false)));
    conta.Multa = titulo->Multa;
    conta.Juro = titulo->Juro;
    conta.Desconto = titulo->Desconto;
    conta.Titulo = {.CodigoEscrit = titulo->CodigoEscrit,
                    .CodigoTitulo = titulo->FCodigoTitulo != 0 ? QString::number(titulo->FCodigoTitulo) : QString(),
                    .CodigoPessoaFin = titulo->CodigoPessoaFin,
                    .NomePessoa = titulo->NomePessoa,
                    .Documento = titulo->Documento,
                    .CodigoCabecalho = titulo->FCodigoCabecalho};
}

void TnIntegracaoFinFpr::CriarCalculadas(TTransacao &transacao) const
{
    // An amount of 0 or less gives no line. Fine and interest stand on the title's side, the
    // discount on the other: receiving 60 with fine 2, interest 3 and discount 1 gives credits of
    // 60, 2 and 3 and a debit of 1.
    const auto calculada = [&](double valor, int64_t conta, const char *historico, int movimento) {
        if (valor > 0)
            transacao.AddContaOrigemCalc(
                Linha(transacao, conta, valor, movimento, Configuracao(historico).AsInteger(), MontarObserv(true)));
    };
    calculada(titulo->Multa, titulo->FCodigoContaMulta, "CODIGOHISTMULTAREC", PegarTipoMovimentoOrigem());
    calculada(titulo->Juro, titulo->FCodigoContaJuro, "CODIGOHISTJUROSREC", PegarTipoMovimentoOrigem());
    calculada(titulo->Desconto, titulo->FCodigoContaDesconto, "CODIGOHISTDESCONTOREC", PegarTipoMovimentoDestino());
}

void TnIntegracaoFinFpr::CriarDestino(TTransacao &transacao) const
{
    // Balances the lines before it, 60 + 2 + 3 - 1 = 64 in that example, while ValorTotal keeps
    // the 60 written off.
    TConta &conta = transacao.AddContaDestino(Linha(transacao, titulo->FCodigoContaContraPartida,
                                                    RoundValor(titulo->Valor + titulo->Multa + titulo->Juro - titulo->Desconto),
                                                    PegarTipoMovimentoDestino(), PegarCodigoHistorico(), MontarObserv(false)));
    conta.ValorTotal = titulo->Valor;
    if (titulo->FCheque && titulo->FCheque->CodigoCheque != 0)
        conta.Cheque.push_back(ChequeEmitido(*titulo->FCheque, conta));
}

QString TnIntegracaoFinFpr::MontarObserv(bool calculada) const
{
    return FinalidadeAcerto == faPagar ? titulo->Observacao(calculada) : QString();
}

// Ignores the argument, so fine, interest and discount get the same text as the main lines. Tags
// match in upper or lower case, and an empty value just removes its tag: "[nomeclifor]
// [CodPagar]/[QtdParc]" becomes "Ana 1/1". COMPLHISTDEB is loaded only for paying.
QString TnIntegracaoFinFprPgtoAVista::MontarObserv(bool) const
{
    const std::pair<const char *, QString> campos[] = {
        {"[NRDocumento]", titulo->Documento},      {"[NomeCliFor]", titulo->NomePessoa},
        {"[CodPagar]", titulo->FCodigoCabecalho},  {"[DescrDoc]", titulo->DescricaoDocumento},
        {"[Observ]", titulo->ObservacaoDocumento}, {"[QtdParc]", QString::number(titulo->QuantidadeParcela)}};
    QString texto = Configuracao("COMPLHISTDEB").AsString();
    for (const auto &[campo, valor] : campos)
        texto.replace(campo, valor, Qt::CaseInsensitive);
    return texto;
}

}
