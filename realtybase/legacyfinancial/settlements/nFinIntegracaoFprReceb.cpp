/*
 * Builds settlements for receipts and for invoices paid in cash, as origin, calculated origin and
 * destination lines of one transacao. For a receipt, Montar takes the origin from the invoice's
 * services and withheld taxes or from the client's account, adds charges and destination, then
 * evens out both sides; SalvarTransacao saves in a separate step. For invoices, Importar builds
 * and saves them one by one. Both paths need the office settings and invoice rows loaded before
 * lines are built from them.
 */
#include "nFinIntegracaoFprReceb.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <map>

using namespace nFinIntegracaoFpr;
using namespace nFprTipos;
using Util = TnFinIntegracaoFprUtil;

namespace nFinIntegracaoFprReceb {

namespace {

/// The settings have an account and a history under the name of each tax, the invoice what was withheld.
constexpr struct {
    const char *Nome, *Retido;
} Impostos[] = {{"IRRF", "VALORIRRF"},     {"CSLL", "VALORCSLL"},     {"PIS", "VALORPIS"},
                {"COFINS", "VALORCOFINS"}, {"ISS", "VALORISSRETIDO"}, {"INSS", "VALORINSS"}};

using CR = TnFinIntegracaoFprRecebCR;
// Each row ties a charge to its settings columns and to the receipt's members, so one loop can
// book them all. Debito gives the side: fines and interest are credits that add to what was
// received, discounts and fees are debits against it.
constexpr struct TnEncargo {
    const char *Nome, *ColunaConta, *ColunaHistorico;
    double CR::*Valor;
    int64_t CR::*Conta;
    bool Debito;
} Encargos[] = {
    {"Multa", "CODIGOCAIXAPLANORCTOMULTA", "CODIGOHISTMULTAREC", &CR::MultaRecebida, &CR::ContaMulta, false},
    {"Juros", "CODIGOCAIXAPLANORCTOJURO", "CODIGOHISTJUROSREC", &CR::JuroRecebido, &CR::ContaJuros, false},
    {"Desconto", "CODIGOCAIXAPLANORCTODCTO", "CODIGOHISTDESCONTOREC", &CR::DescontoRecebido, &CR::ContaDesconto, true},
    {"Tarifas", "CODIGOCAIXAPLANORCTOTARIFA", "CODIGOHISTTARIFASREC", &CR::TarifaRecebida, &CR::ContaTarifa, true},
};

// Only null counts as missing; a stored 0 passes. Erro lets the caller choose the type of the
// exception.
template <class Erro = Exception> int64_t Exigir(const TField &campo, const QString &nome)
{
    if (campo.IsNull())
        throw Erro(QString("\"%1 Recebimentos\" não informado na configuração do escritório.").arg(nome));
    return campo.AsInteger();
}

int64_t ContaDoImposto(const TnClientDataSet &cfg, const QString &nome)
{
    return Exigir(cfg["CODIGOCONTA" + nome], "Plano Receita / Despesa " + nome);
}
int64_t HistoricoDoImposto(const TnClientDataSet &cfg, const QString &nome)
{
    return Exigir(cfg["CODIGOHIST" + nome], "Histórico " + nome);
}

QString Historico(const QString &documento, const QString &nome, const QString &observacao)
{
    return "Doc. " + documento + " de " + nome + TemDados(" - ", Trim(observacao));
}

// Items are summed by account and kind: 100 and 50 on the same account and kind give one row of
// 150. Services without an account stay apart by their own code, so that each can be named in the
// error. The invoice's values repeat on every row, so they must not be summed. An invoice without
// items gives no row, while a missing client only leaves the name null.
constexpr char ItensDaNota[] = R"(
    select I.*, N.DATAEMISSAONS, N.VALORLIQUIDO VALORLIQUIDONOTA, N.VALORIRRF, N.VALORCSLL, N.VALORPIS, N.VALORCOFINS, N.VALORISSRETIDO,
        N.VALORINSS, C.RAZAOSOCIALCLIENTE
    from (select S.CODIGOCAIXAPLANO CODIGOCAIXAPLANOSERVICO,
              case when S.CODIGOCAIXAPLANO is null then S.CODIGOSERVICOESCRIT end CODIGOSERVICOSEMCONTA,
              S.TIPOSERVICO, sum(I.VALORTOTALSERVNOTAITEM) VALORTOTALSERVNOTAITEM
          from SERVICONOTAITEM I join SERVICOESCRIT S on S.CODIGOSERVICOESCRIT = I.CODIGOSERVICOESCRIT
          where I.CODIGOESCRIT = :ESCRIT and I.SERIENS = :SERIE and I.NUMERONS = :NUMERO
          group by S.CODIGOCAIXAPLANO, case when S.CODIGOCAIXAPLANO is null then S.CODIGOSERVICOESCRIT end, S.TIPOSERVICO) I
        join SERVICONOTA N on N.CODIGOESCRIT = :ESCRIT and N.SERIENS = :SERIE and N.NUMERONS = :NUMERO
        left join CLIENTE C on C.CODIGOCLIENTE = N.CODIGOCLIENTE
    order by I.CODIGOCAIXAPLANOSERVICO, I.CODIGOSERVICOSEMCONTA, I.TIPOSERVICO)";

}

void TnFinIntegracaoFprReceb::CarregarCdsCfgEscrit()
{
    CarregarSQL(cdsCfgEscrit, "select * from CFGESCRITORIO where CODIGOESCRIT = :ESCRIT", {CODIGOESCRIT});
}

void TnFinIntegracaoFprReceb::CarregarCdsServicoNotaItem(const QString &serie, int64_t numero)
{
    CarregarSQL(cdsServNotaItem, ItensDaNota, {CODIGOESCRIT, serie, numero}).First();
}

void TnFinIntegracaoFprReceb::CriarTransacao(TDateTime data)
{
    transacao.Clear();
    transacao.CodigoEscrit = CODIGOESCRIT;
    transacao.DataTransacao = data;
    transacao.TipoAcerto = taIntegracaoFaturamento;
    transacao.FinalidadeAcerto = faReceber;
    transacao.OrigemDado = 2;
}

TConta TnFinIntegracaoFprReceb::MontarConta(int64_t codigoConta, double valor, int64_t historico, bool entrada, const QString &obs) const
{
    return Util::MontarConta(transacao, codigoConta, valor, entrada ? ncDebito : ncCredito, historico, obs);
}

void TnFinIntegracaoFprReceb::VerificarDadosTransacao()
{
    CarregarCdsCfgEscrit();
    for (const TnEncargo &encargo : Encargos)
        Exigir((*cdsCfgEscrit)[encargo.ColunaHistorico], QString("Histórico ") + encargo.Nome);
    for (const auto exigir : {ContaDoImposto, HistoricoDoImposto})
        for (const char *imposto : {"COFINS", "CSLL", "INSS", "IRRF", "ISS", "PIS"})
            exigir(*cdsCfgEscrit, imposto);
}

void TnFinIntegracaoFprReceb::VerificarDadosTransacaoNF()
{
    // Gathers the services without an account before raising, so one message lists them all; code
    // 12 appears as 0012.
    QString semConta;
    cdsServNotaItem->ForEach([&] {
        if (const TField &servico = (*cdsServNotaItem)["CODIGOSERVICOSEMCONTA"]; !servico.IsNull())
            semConta += FormatFloat("0000", servico.AsFloat()) + u'\n';
    });
    if (!semConta.isEmpty())
        throw EFaltamDadosParaTransacao("Atenção! Serviços sem informação de Conta.\nÉ necessário informá-los em Cadastro\\Serviços.\n\n"
                                        + semConta);
}

void TnFinIntegracaoFprReceb::CriarContasOrigemItensServico()
{
    const TnClientDataSet &item = *cdsServNotaItem;
    cdsServNotaItem->ForEach([&] {
        // Kinds 1 and 2 become credits, the rest debits. VerificarDadosTransacaoNF has to run
        // first, since the account is read here without a null check.
        const bool cobrado = InIntArray(item["TIPOSERVICO"].AsInteger(), {1, 2}); // the other kinds are taken off
        transacao.AddContaOrigem(MontarConta(item["CODIGOCAIXAPLANOSERVICO"].AsInteger(),
                                             CalcularValorProp(item["VALORTOTALSERVNOTAITEM"].AsFloat()), 0, !cobrado,
                                             "Recebido " + HistoricoNF()));
    });
}

void TnFinIntegracaoFprReceb::CriarContasOrigemImpostosRetidos()
{
    // Settings are needed only for a tax with an amount. The tax is a debit against the service's
    // credit: 1000 of services with 50 withheld leaves -950, the net that was paid.
    for (const auto &[nome, retido] : Impostos)
        if (const double valor = CalcularValorProp((*cdsServNotaItem)[retido].AsFloat()); valor > 0) {
            const int64_t conta = ContaDoImposto(*cdsCfgEscrit, nome);
            transacao.AddContaOrigemCalc(MontarConta(conta, valor, HistoricoDoImposto(*cdsCfgEscrit, nome), true, HistoricoNF()));
        }
}

void TnFinIntegracaoFprReceb::Salvar(TnFinGravadorAssociacoesAcerto &gravador)
{
    gravador.SalvarEGravar(transacao);
    codigos.push_back(transacao.CodigoTransacao);
}

// ---- receipts

void TnFinIntegracaoFprRecebCR::Importar()
{
    CarregarCdsCfgEscrit();
    CarregarSQL(cdsContaRecebida,
                "select R.VALORCR VALORRECEBER, R.SERIENS, R.NUMERONS, R.NUMERODCTOCR, R.OBSERVCR, coalesce(P.NOME, P.APELIDO) NOME "
                "from CONTARECEBER R left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = R.CODIGOCLIENTE "
                "where R.CODIGOESCRIT = :ESCRIT and R.NUMERODCTOCR = :DOCUMENTO",
                {CODIGOESCRIT, NumeroDcto});
    Montar(cdsContaRecebida->PegarMapper<TMapContaRecebida>(), true);
}

void TnFinIntegracaoFprRecebCR::Importar2()
{
    if (!MapContaRecebidaExterno)
        throw EFaltamDadosParaTransacao("A conta a receber não foi informada.");
    if (!cdsCfgEscrit || (*cdsCfgEscrit)["CODIGOESCRIT"].AsInteger() != CODIGOESCRIT)
        CarregarCdsCfgEscrit();
    Montar(*MapContaRecebidaExterno, false);
}

void TnFinIntegracaoFprRecebCR::Montar(const TMapContaRecebida &conta, bool contasDoEscritorio)
try {
    codigos.clear();
    // Only the address is kept, and HistoricoNF may read through it later, so the caller's row
    // must stay alive until then.
    recebida = &conta;
    if (conta.NUMERODCTOCR.IsNull())
        throw EFaltamDadosParaTransacao(QString("A conta a receber %1 não foi localizada.").arg(NumeroDcto));
    VerificarDadosTransacao();
    CriarTransacao(DataRecebimento);
    // With nothing received but a fee, the fee is a credit to the destination account and
    // CriarContasCalculadas adds the matching debit. The origin then sums to 0 and needs no
    // destination lines.
    const bool soTarifa = ValorRecebido == 0 && TarifaRecebida > 0;
    CriarContasOrigem(soTarifa);
    CriarContasCalculadas(contasDoEscritorio);
    if (!soTarifa)
        CriarContasDestino();
    RatearDiferenca();
} catch (...) {
    transacao.Clear(); // so that neither a half-built settlement nor the one before it can be saved
    throw;
}

void TnFinIntegracaoFprRecebCR::VerificarDadosTransacao()
{
    if (CodigoServicoEscritDev != 0 && CodigoCaixaPlanoDev == 0)
        throw EFaltamDadosParaTransacao(
            QString("É necessário informar o código da conta no cadastro do serviço %1").arg(CodigoServicoEscritDev));
}

QString TnFinIntegracaoFprRecebCR::Historico() const
{
    return nFinIntegracaoFprReceb::Historico(recebida->NUMERODCTOCR.AsString(), recebida->NOME.AsString(), ObsRecebimento);
}

QString TnFinIntegracaoFprRecebCR::HistoricoNF() const
{
    if (!recebida || !cdsServNotaItem)
        return {};
    return nFinIntegracaoFprReceb::Historico(recebida->NUMERODCTOCR.AsString(), (*cdsServNotaItem)["RAZAOSOCIALCLIENTE"].AsString(),
                                             recebida->ObservCR.AsString());
}

// The share of an invoice value that this receipt covers. With a net of 900, receiving 450 takes
// half: 1000 of services counts as 500 and 100 of taxes as 50, which again nets 450. The min caps
// the share at the whole invoice.
double TnFinIntegracaoFprRecebCR::CalcularValorProp(double valor) const
{
    const double liquido = (*cdsServNotaItem)["VALORLIQUIDONOTA"].AsFloat();
    return Dividir(valor * std::min(ValorRecebido, liquido), liquido);
}

void TnFinIntegracaoFprRecebCR::CriarContasOrigem(bool soTarifa)
{
    const double aReceber = recebida->VALORRECEBER.AsFloat();
    const bool temNota = !soTarifa && !recebida->SERIENS.IsNull() && !recebida->NUMERONS.IsNull();
    if (temNota)
        CarregarCdsServicoNotaItem(recebida->SERIENS.AsString(), recebida->NUMERONS.AsInteger());
    if (temNota && !cdsServNotaItem->IsEmpty()) {
        VerificarDadosTransacaoNF();
        CriarContasOrigemItensServico();
        CriarContasOrigemImpostosRetidos();
    } else
        transacao.AddContaOrigem(MontarConta(soTarifa ? CodigoCaixaPlanoDestino : CodigoCaixaPlanoCR,
                                             soTarifa ? TarifaRecebida : std::min(ValorRecebido, aReceber), 0, false,
                                             "Recebido " + Historico()));
    // One of the branches above has added a line by now. The charges are only noted on it; its
    // amount stays, as CriarContasCalculadas books them as lines of their own.
    TConta &primeira = transacao.Origem.front();
    primeira.Multa = MultaRecebida;
    primeira.Juro = JuroRecebido;
    primeira.Desconto = DescontoRecebido;
    primeira.Tarifa = TarifaRecebida;

    // Rounded so that floating-point residue isn't taken for change. Receiving 120 for a
    // receivable of 100 books a further credit of 20 on the change account.
    const double troco = RoundValor(ValorRecebido - aReceber);
    if (troco <= 0)
        return;
    if (CodigoCaixaPlanoDev == 0)
        throw EFaltamDadosParaTransacao(
            "Faltou Informar o Serviço para o Lançamento do Troco.Verifique em: Configurações / Configuração Escritório.");
    transacao.AddContaOrigem(MontarConta(CodigoCaixaPlanoDev, troco, 0, false, Historico()));
}

// Keeps the instalments together from booking more tax than the invoice withheld. If ISS is 50, 45
// is already booked and this instalment's share is 25, only 5 remains: the tax line drops to 5 and
// the first origin line, when a credit, falls by the other 20, which leaves the net unchanged.
void TnFinIntegracaoFprRecebCR::CriarContasOrigemImpostosRetidos()
{
    TnFinIntegracaoFprReceb::CriarContasOrigemImpostosRetidos();
    if (!NumeroDcto.contains(u'-'))
        return;
    // "123-1" and "123-2" are instalments of one document.
    const QString parcelas = NumeroDcto.section(u'-', 0, 0).replace("!", "!!").replace("%", "!%").replace("_", "!_") + "-%";
    // The "!" is doubled before the other escapes are added, so those stay single: 10_5-2 searches
    // for 10!_5-%. The pattern matches this very number too, so its earlier receipts count as
    // booked.
    const auto lancados = ExecutarSQL(
        "select X.CODIGOCONTA, sum(X.VALORCAIXA) from FPRACERTOCXFINCR L join FPRACERTOCX X "
        "on X.CODIGOESCRIT = L.CODIGOESCRIT and X.CODIGOACERTO = L.CODIGOACERTO and X.CODIGOCAIXA = L.CODIGOCAIXA "
        "where L.CODIGOESCRIT = :ESCRIT and L.NUMERODCTOCR like cast(:PARCELAS as varchar(50)) escape '!' group by X.CODIGOCONTA",
        {CODIGOESCRIT, parcelas});
    // By account, since several taxes may share one.
    std::map<int64_t, double> restantes;
    // Starts at minus what is booked; the loop below adds the withheld amounts, giving what is
    // left. PIS 6.50 and COFINS 30 on one account with 20 booked leave 16.50. Accounts without
    // bookings stay out of the map, and their taxes keep the proportional amount.
    lancados->ForEach([&] { restantes[lancados->Fields(0).AsInteger()] = -lancados->Fields(1).AsFloat(); });
    for (const auto &[nome, retido] : Impostos)
        if (const auto resta = restantes.find((*cdsCfgEscrit)[QString("CODIGOCONTA") + nome].AsInteger()); resta != restantes.end())
            resta->second += (*cdsServNotaItem)[retido].AsFloat();

    TConta &primeira = transacao.Origem.front();
    for (TConta &imposto : transacao.OrigemCalc) {
        const auto resta = restantes.find(imposto.CodigoConta);
        if (resta == restantes.end())
            continue;
        // The base adds only amounts above 0, so the bounds of clamp are in order. What is used is
        // then taken off, so the next tax on the same account sees only the remainder.
        const double valor = std::clamp(RoundValor(resta->second), 0.0, imposto.ValorConta);
        resta->second -= valor;
        Util::SetValor(primeira, primeira.ValorConta + (imposto.ValorConta - valor) * primeira.TipoMovimento);
        Util::SetValor(imposto, valor);
    }
    std::erase_if(transacao.OrigemCalc, [](const TConta &imposto) { return imposto.ValorConta <= 0; });
}

void TnFinIntegracaoFprRecebCR::CriarContasCalculadas(bool contasDoEscritorio)
{
    const TnClientDataSet &cfg = *cdsCfgEscrit;
    for (const TnEncargo &e : Encargos) {
        if (this->*e.Valor <= 0)
            continue;
        // An account of 0 is filled from the settings only for Importar; Importar2 books it as
        // given.
        const int64_t conta = this->*e.Conta == 0 && contasDoEscritorio ? cfg[e.ColunaConta].AsInteger() : this->*e.Conta;
        const int64_t historico = Exigir<EFaltamDadosParaTransacao>(cfg[e.ColunaHistorico], QString("Histórico ") + e.Nome);
        transacao.AddContaOrigemCalc(MontarConta(conta, this->*e.Valor, historico, e.Debito, Historico()));
    }
}

void TnFinIntegracaoFprRecebCR::CriarContasDestino()
{
    // Received 100, fine 2, interest 1, discount 5 and fee 3 give a debit of 98 and a fee credit
    // of 3, in all 95. The origin has credits of 100, 2 and 1 and debits of 5 and 3, which is -95,
    // so the sides match.
    if (const double entrou = RoundValor(ValorRecebido + MultaRecebida + JuroRecebido - DescontoRecebido); entrou != 0)
        transacao.AddContaDestino(MontarConta(CodigoCaixaPlanoDestino, entrou, 0, true, "Recebido " + Historico()));
    if (TarifaRecebida > 0)
        transacao.AddContaDestino(
            MontarConta(CodigoCaixaPlanoDestino, TarifaRecebida, (*cdsCfgEscrit)["CODIGOHISTTARIFASREC"].AsInteger(), false, Historico()));
}

/// Both sides become equal: the origin lines share the difference, and the first one takes what rounding leaves.
void TnFinIntegracaoFprRecebCR::RatearDiferenca()
{
    const double destino = Util::SomarComSinal(transacao.Destino);
    Util::CalcularValorTotalTransacao(transacao);
    const double diferenca = destino + transacao.TotalOrigem;
    double soma = 0;
    for (const TConta &conta : transacao.Origem)
        soma += conta.ValorConta;
    // Shares go by each line's amount: three credits of 10 against a destination of 100 leave a
    // gap of 70, and each becomes 33.33, in all 99.99.
    for (TConta &conta : transacao.Origem)
        Util::SetValor(conta, RoundValor(conta.ValorConta + Dividir(diferenca * conta.ValorConta, soma)));
    for (TConta &conta : transacao.OrigemCalc)
        Util::SetValor(conta, RoundValor(conta.ValorConta));

    // Totalled anew from the rounded lines. In that example 0.01 is missing, and the first line
    // becomes 33.34. TipoMovimento serves as the sign here, so this relies on debit being 1 and
    // credit -1.
    Util::CalcularValorTotalTransacao(transacao);
    TConta &primeira = transacao.Origem.front();
    Util::SetValor(primeira, RoundValor(primeira.ValorConta - (destino + transacao.TotalOrigem) * primeira.TipoMovimento));
    // The first line changed after the total was taken, so the total is set directly to the mirror
    // of the destination.
    transacao.TotalOrigem = -destino;
}

int64_t TnFinIntegracaoFprRecebCR::SalvarTransacao()
{
    TnFinGravadorAssociacoesAcertoCR gravador;
    gravador.NumeroDcto = NumeroDcto;
    gravador.Seq = Seq;
    Salvar(gravador);
    Util::LogarOrigensDestinosIguais(transacao);
    return transacao.CodigoTransacao;
}

// ---- invoices

QString TnFinIntegracaoFprRecebNF::HistoricoNF() const
{
    return Historico(atual.Serie + QString::number(atual.Numero),
                     cdsServNotaItem ? (*cdsServNotaItem)["RAZAOSOCIALCLIENTE"].AsString() : QString(), atual.Obs);
}

void TnFinIntegracaoFprRecebNF::Importar()
{
    if (notas.empty())
        return;
    codigos.clear();
    CarregarCdsCfgEscrit();
    for (const TnNota &nota : notas) {
        // HistoricoNF and ImportarNota read atual, so it is set before any line is built.
        atual = nota;
        CarregarCdsServicoNotaItem(nota.Serie, nota.Numero);
        if (!cdsServNotaItem->IsEmpty())
            ImportarNota();
    }
}

void TnFinIntegracaoFprRecebNF::ImportarNota()
{
    const TnClientDataSet &nota = *cdsServNotaItem;
    CriarTransacao(nota["DATAEMISSAONS"].AsDateTime());
    // CriarTransacao sets faReceber, so this has to come after it.
    transacao.FinalidadeAcerto = faMovimentacao;
    VerificarDadosTransacaoNF();
    CriarContasOrigemItensServico();
    CriarContasOrigemImpostosRetidos();
    // CalcularValorProp isn't overridden for invoices, so services and taxes count in full: 1000
    // less 50 withheld stands against a net of 950. The lines are saved as they are, without the
    // evening out that receipts get.
    transacao.AddContaDestino(MontarConta(atual.CodigoConta, nota["VALORLIQUIDONOTA"].AsFloat(), 0, true, "Recebido " + HistoricoNF()));
    Util::CalcularValorTotalTransacao(transacao);

    TnFinGravadorAssociacoesAcertoNF gravador;
    gravador.SERIENS = atual.Serie;
    gravador.NUMERONS = atual.Numero;
    Salvar(gravador);
}

}
