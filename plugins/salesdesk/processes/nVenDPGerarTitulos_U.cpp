/*
 * Builds three kinds of sale titles from a sale's data: buyer instalments, the office's commission
 * and the owners' shares. In each screen Propor fills the dataset with rows the user may edit, and
 * Gravar turns these rows into titles and stores them in one transaction. Between the two steps
 * the sale can change, so Gravar first calls TravarVenda, then computes or reads the basis again
 * and compares it with what was proposed. The common base class holds the title type, which picks
 * the table, and the deletion of open titles, after which a new proposal can be made.
 */
#include "nDialogos.h"
#include "nPeriodoDigitado.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenDPRevisao_U.h"
#include "nVenEntidadeGerarParcela.h"
#include "nVenEntidadeGerarRepasse.h"
#include "nVenSFuncoes_U.h"
#include "nVenSSQL_U.h"
#include <QRegularExpression>
#include <set>

using namespace nFprTipos;
using namespace nVenEntidadeGerarParcela;
using namespace nVenEntidadeTitulo;
using namespace nVenSFuncoes_U;
using namespace nVenTipos;

namespace nVenDPGerarTitulos_U {

namespace {

// The placeholders are filled by position: each caller passes the office first and then the sale.
constexpr char DaVenda[] = "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA";

/// Proposes titles of one kind and records them, or deletes the open ones of a sale so that they can be made again.
class TnGerarTitulos : public nVenDPRevisao_U::TnVenDPRevisao {
protected:
    TnGerarTitulos(const char *assunto, TnTipoParcela tipo) : TnVenDPRevisao(assunto), tipo(tipo) {}

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnVenDPRevisao::DepoisConfigurar(form);
        form.CriarToolButton("Excluir Gravados", "Excluir os títulos em aberto que já foram gravados para a venda", "F8",
                             [this] { Excluir(); });
    }

    // Must run before Novo, which copies office, sale, payer and entry date from this header into
    // each title. The date is the server's, so a wrong clock on the workstation does not reach the
    // titles.
    void Comecar(TnVenListaTitulos &lista, int64_t venda) const
    {
        lista.TipoParcela = tipo;
        lista.CodigoEscrit = Escritorio();
        lista.Cabecalho = venda;
        lista.DataLcto = PegarDataServidor(true);
    }

    // Adds one title to the list and returns a reference, so that the caller can fill in what is
    // particular to its kind. A missing due date or a negative value throws; a value of zero
    // passes.
    static TnTitulosVendas &Novo(TnVenListaTitulos &lista, int64_t codigo, TDateTime vencimento, double valor)
    {
        if (!vencimento || valor < 0)
            throw Exception(QString("Confira o vencimento e o valor da parcela %1 da venda %2.").arg(codigo).arg(lista.Cabecalho));
        TnTitulosVendas &titulo = lista.AddTituloVenda();
        titulo.CodigoEscrit = lista.CodigoEscrit;
        titulo.Cabecalho = lista.Cabecalho;
        // The title's code and its instalment number are the same number here.
        titulo.CodigoTitulo = titulo.Parcela = int(codigo);
        titulo.CodigoPessoaFin = lista.CodigoPessoaFin;
        titulo.DataLcto = lista.DataLcto;
        titulo.DataVencto = vencimento;
        titulo.Valor = valor;
        return titulo;
    }

    // Codes run within one sale and one table, so the number is sought only among the titles of
    // this sale.
    int64_t ProximoCodigo() const
    {
        return PegarProximoCodigo(TabelasDe(tipo).Titulos, TabelasDe(tipo).Codigo, DaVenda, {Escritorio(), Venda()});
    }

    // Called after the commit: the proposal is dropped first, so the same rows cannot be recorded
    // a second time, and then the count is reported.
    void Gravados(size_t quantos)
    {
        Descartar();
        Msg(ntMsgConfirmacao, QString("Títulos gravados: %1.").arg(quantos));
    }

private:
    // Deletes the open titles of this screen's kind for the sale. Everything from the selection to
    // the last count runs in one transaction, so an exception on the way leaves the commit
    // unreached.
    void Excluir()
    {
        if (Venda() == 0)
            throw EnParam("pCodigoVenda", "Informe a venda.");
        // The answer is the index of the button: 0 is "Sim", and whatever else comes back ends the
        // method with nothing done.
        if (nMessageDlg(QString("Excluir os títulos em aberto da venda %1?").arg(Venda()), mtConfirmation, {"Sim", "Não"}, 1) != 0)
            return;
        const TnTabelasVenda &tabelas = TabelasDe(tipo);
        TnVenListaTitulos lista;
        Comecar(lista, Venda());
        TnTransacao transacao;
        // Comes before the select, so that the titles listed are still the ones that exist when
        // they are deleted.
        TravarVenda(Venda(), true);
        QString sql = QString("select * from %1 T where %2 and %3 = 1").arg(tabelas.Titulos, DaVenda, tabelas.Situacao);
        // Example: in a plan of ten instalments with one in situation 2, the other nine are open
        // but not selected; they are counted later in "ficam".
        if (tipo == paSaldo) // a plan is generated as a whole: one that is being paid could not be completed again
            sql +=
                " and not exists (select 1 from VENDAPARCELARECEBER O where O.CODIGOESCRIT = T.CODIGOESCRIT and O.CODIGOVENDA = T.CODIGOVENDA "
                "and O.TIPOPROCESSO = T.TIPOPROCESSO and O.SEQPARCELA = T.SEQPARCELA and O.SITUACAO in (2, 3))";
        // The same selection, narrowed to instalments with a row in VENDAPARCELAREPASSEBAIXA. One
        // hit is enough to refuse the whole deletion, before a title is touched.
        if (tipo == paSaldo
            && !ExecutarSQL(sql
                                + " and exists (select 1 from VENDAPARCELAREPASSEBAIXA B where B.CODIGOESCRIT = T.CODIGOESCRIT "
                                  "and B.CODIGOVENDA = T.CODIGOVENDA and B.CODIGOPARCELA = T.CODIGOPARCELA)",
                            {Escritorio(), Venda()})
                    ->IsEmpty())
            throw Exception("Os proprietários já receberam a sua parte de parcelas que seriam excluídas. Cancele antes esses repasses, em "
                            "\"Cancelar Recebimentos e Pagamentos\".");
        const auto abertos = ExecutarSQL(sql, {Escritorio(), Venda()});
        // One reader serves the tables of all kinds, which do not share every column: a column
        // that the result lacks gives 0.
        const auto codigo = [&](const char *coluna) { return abertos->FindField(coluna) ? (*abertos)[coluna].AsInteger() : 0; };
        abertos->ForEach([&] {
            TnTitulosVendas &titulo = lista.AddTituloVenda();
            titulo.CodigoTitulo = codigo(tabelas.Codigo);
            titulo.CodigoPessoaFin = codigo("CODIGOPESSOAFIN");
            titulo.Boleto = codigo("CODIGOBOLETO");
            titulo.CodigoNotaPromissoria = codigo("CODIGONOTAPROMISSORIA");
        });
        // Counts the owners' titles of the sale. It is a lambda because it runs before and after
        // the deletion, and the difference shows how many went together with the instalments.
        const auto repasses = [&] {
            return PegarValorCampo(TabelasDe(paRepasse).Titulos, "count(*)", DaVenda, {Escritorio(), Venda()}).AsInteger();
        };
        const int64_t antes = repasses();
        lista.ExcluirTitulos();
        // With 6 before and 2 after, 4 are reported. For the other kinds the figure is 0: on the
        // owners' screen the difference would be the deleted titles themselves, which the message
        // already counts.
        const int64_t juntos = tipo == paSaldo ? antes - repasses() : 0;
        // Taken after the deletion, so it holds the open titles that the selection passed over.
        // Only instalments have such an exception, which is why the message speaks of plans with
        // payments.
        const int64_t ficam =
            PegarValorCampo(tabelas.Titulos, "count(*)", QString(DaVenda) + " and " + tabelas.Situacao + " = 1", {Escritorio(), Venda()})
                .AsInteger();
        // The commit precedes the refresh and the message, so the user is told of the deletion
        // only once it stands.
        transacao.Commit();
        Descartar();
        nVenDPRevisao_U::AtualizarTitulos();
        nShowMessage(
            QString("Títulos excluídos: %1.").arg(lista.ListaTitulos.size())
            + (juntos > 0
                   ? QString(" Com eles saíram os repasses aos proprietários (%1): depois das parcelas, gere-os de novo.").arg(juntos)
                   : QString())
            + (ficam > 0
                   ? QString(" Ficam em aberto %1, de planos que já têm pagamentos: para mudá-los, use \"Renegociar Venda\".").arg(ficam)
                   : QString()));
    }

    // Fixed at construction, because it selects the table and column names in every query here and
    // the extra rules for paSaldo.
    const TnTipoParcela tipo;
};

// Carries one row of the plan query over to the generator. The column names must match those of
// SelectConfiguracaoParcelamentoVenda, and Gerar may be called only after this.
void Configurar(TnVenGerarParcela &g, const TnClientDataSet &p)
{
    g.TipoProcesso = TnTipoProcessoParcela(p["TIPOPARCELA"].AsInteger());
    g.TipoParcelamento = TnTipoParcelamento(p["TIPOPARCELAMENTO"].AsInteger());
    // The balance before the first instalment is the whole amount to be divided, so both start
    // from the same value.
    g.ValorTotal = g.SaldoAnteriorParcela = p["VALORPARCELAR"].AsFloat();
    g.ValorTotalVenda = p["VALORTOTALVENDA"].AsFloat();
    g.ValorTotalVendaRecalcAcum = p["VALORTOTALVENDARECALCULADO"].AsFloat();
    // Both quantities are equal because a plan is generated whole, from its first instalment to
    // its last.
    g.QuantidadeParcela = g.QuantidadeGerar = int(p["QTDPARCELA"].AsInteger());
    g.TipoVencimento = TnTipoVctoParc(p["TIPOVENCIMENTOPARC"].AsInteger());
    g.PrimeiroVencimento = p["PRIMEIROVENCIMENTO"].AsDateTime();
    g.PrazoEntreParcela = int(p["PRAZOENTREPARCELA"].AsInteger());
    g.TipoAcrescParc = TnTipoAcrescimoParc(p["TIPOACRESCIMO"].AsInteger());
    // A rate may remain in the row although the plan has no increase; it is ignored then, so that
    // no interest is computed from it.
    g.PercentJuros = g.TipoAcrescParc == arNenhum ? 0 : p["JUROSACRESCIMO"].AsFloat();
    g.TipoReajuste = TnTipoReajuste(p["TIPOREAJUSTE"].AsInteger());
    g.MontanteReajuste = TnMontanteReajuste(p["MONTANTEREAJUSTE"].AsInteger());
    g.PercentReajuste = p["PERCENTUALREAJUSTE"].AsFloat();
    g.MoedaReajuste = p["CODIGOMOEDAREAJUSTE"].AsInteger();
    g.DataIniReajuste = p["DATAINICIOREAJUSTE"].AsDateTime();
    g.MoedaVenda = p["CODIGOMOEDAPARCELA"].AsInteger();
    g.CotacaoMoedaDataVenda = p["VALORCOTACAOMOEDAPARC"].AsFloat();
    g.CasaDecimal = int(p["NUMERODECIMAL"].AsInteger());
}

/// The instalments of the plans that have none yet, below those that are stored.
template <bool Multiplos> class TnGerarParcelas : public TnGerarTitulos {
public:
    TnGerarParcelas() : TnGerarTitulos("Parcelas", paSaldo) {}

private:
    // The two screens have the same logic but different column names in their datasets. Code that
    // touches the type or the amount has to go through these constants.
    static constexpr const char *ColunaTipo = Multiplos ? "TIPOPROCESSOPARC" : "TipoProcesso";
    static constexpr const char *ColunaValor = Multiplos ? "ValorTotal" : "ValorParcela";

    // Checks the plans, warns about totals that disagree, shows the stored instalments and then
    // proposes the missing plans. Wrong input throws; differences in value only produce a notice
    // and do not stop the proposal. False is returned when there is nothing new to record.
    bool Propor() override
    {
        novas.clear();
        planos = LerPlanos();
        // One query brings two figures: the total of the plans of type ppAntecipOutroRcto and the
        // lowest plan type. If the lowest is already that type, the sale has no plan of another
        // type.
        const Variant lido =
            PegarValorCampo("VENDAPARCELARECEBERCABGERAR",
                            QString("sum(iif(TIPOPARCELA = %1, VALORPARCELAR, 0)), min(TIPOPARCELA)").arg(ppAntecipOutroRcto), DaVenda,
                            {Escritorio(), Venda()});
        const double antecipado = lido[0].AsFloat();
        const bool nadaMais = lido[1].AsInteger() == ppAntecipOutroRcto; // its code is the last one
        const QString semParcelas =
            QString("O plano \"Antecip/Outro Rcto\", de %1, não gera parcelas. Se este valor ainda não foi pago, exclua o plano na venda e "
                    "inclua um de outro tipo.")
                .arg(Dinheiro(antecipado));
        if (planos->IsEmpty())
            throw EnParam("pCodigoVenda", nadaMais ? semParcelas : "Informe na venda o pagador e os planos de pagamento.");
        // The kind of the current plan row decides for the sale which of the two screens applies;
        // the message sends the user to the other one.
        if (((*planos)["TIPOPARCELAMENTO"].AsInteger() == tpMultiplos) != Multiplos)
            throw EnParam(
                "pCodigoVenda",
                QString("O parcelamento desta venda é gerado em \"%1\".").arg(Multiplos ? "Gerar Parcelas" : "Gerar Parcelas Múltiplas"));
        if (antecipado > 0)
            Msg(ntMsgAviso, semParcelas);
        // Plans born of a renegotiation are left out of this sum, and the amount from before the
        // negotiation is added instead, so that the same debt is not counted twice.
        const double emPlanos = PegarValorCampo("VENDAPARCELARECEBERCABGERAR", "sum(VALORPARCELAR)",
                                                QString(DaVenda) + " and SEQNEGOCIACAO is null", {Escritorio(), Venda()})
                                    .AsFloat()
            + TotalParceladoAntesNegociacao(Escritorio(), Venda());
        // A renegotiated debt in a currency is one of rounded units.
        const bool emUnidades =
            PegarTemRegistro("VENDAPARCELARECEBERCABGERAR", QString(DaVenda) + " and SEQNEGOCIACAO is not null and CODIGOMOEDAPARCELA > 0",
                             {Escritorio(), Venda()});
        // One of a late buyer has interest that was due before.
        const double juros = PegarValorCampo(ParcelasComPlano, "sum(" + JurosDaParcela + ")",
                                             "PA.CODIGOESCRIT = :ESCRIT and PA.CODIGOVENDA = :VENDA and PA.SITUACAO = :NEG",
                                             {Escritorio(), Venda(), sdNegociado})
                                 .AsFloat();
        const double total = PegarValorTotalVenda(Escritorio(), Venda()), tolerancia = emUnidades ? total / 100 : 0;
        // Too little is accepted up to the tolerance, too much up to the tolerance plus the old
        // interest. For a sale of 100000 in rounded units the tolerance is 1000: plans of 99200
        // pass, and so do plans of 101500 with 600 of interest, since 900 is left. Without such
        // units a single cent brings the notice.
        if (RoundValor(total - emPlanos) > tolerancia || RoundValor(emPlanos - total - juros) > tolerancia)
            Msg(ntMsgAviso, QString("Os planos de pagamento somam %1, e a venda é de %2.").arg(Dinheiro(emPlanos), Dinheiro(total)));
        // Properties without a value of their own sum to zero and are not compared.
        if (const double imoveis = PegarValorCampo("VENDAIMOVEL", "sum(VALORVENDA)", DaVenda, {Escritorio(), Venda()}).AsFloat();
            imoveis > 0 && RoundValor(total - imoveis) != 0)
            Msg(ntMsgAviso,
                QString("Os imóveis somam %1, e a venda é de %2. A DIMOB declara o valor de cada imóvel.")
                    .arg(Dinheiro(imoveis), Dinheiro(total)));
        Param("pCds").Objeto() = planos;
        // Comes before the proposals, so that the stored rows stand above the new ones.
        MostrarGravadas();
        planos->ForEach([this] {
            // A plan is taken or skipped as a whole: once it has stored instalments, none of its
            // instalments is proposed again.
            if (!PlanoGravado((*planos)["TIPOPARCELA"].AsInteger(), (*planos)["SEQPARCELA"].AsInteger()))
                ProporPlano(*planos);
        });
        if (novas.empty())
            Msg(ntMsgAviso, "As parcelas desta venda já estão gravadas. Para gerá-las de novo, exclua antes as que estão em aberto (F8).");
        return !novas.empty();
    }

    // Propor and Gravar read the plans through this one query, which is what makes their two
    // results comparable.
    std::unique_ptr<TnClientDataSet> LerPlanos() const
    {
        return ExecutarSQL(nVenSSQL_U::SelectConfiguracaoParcelamentoVenda, {Escritorio(), Venda()});
    }

    bool PlanoGravado(int64_t processo, int64_t seq) const
    {
        return TemParcelaReceberGeradaPorTipo(Escritorio(), Venda(), TnTipoProcessoParcela(processo), int(seq));
    }

    // Adds one row, stored or proposed, and returns its bookmark, by which ProporPlano finds the
    // proposal again.
    TnClientDataSet::TBookmark Mostrar(const TnVenParcela &p, int64_t processo, int64_t seq, const QString &moeda, bool gravada)
    {
        // The converted amount is the instalment divided by its quotation: 1000 at 5 gives 200.
        // Without a quotation the cell stays empty, which also avoids a division by zero.
        return ProporLinha({{ColunaTipo, processo},
                            {"SeqParcela", seq},
                            {"NumeroProcesso", p.CodigoParcela},
                            {"DataVcto", p.DataVencimento},
                            {"ValorAmortizado", p.ValorAmortizado},
                            {"ValorJuros", p.ValorJuros},
                            {ColunaValor, p.ValorParcela},
                            {"ValorReajuste", p.ValorReajuste},
                            {"ValorReajusteSeparado", p.ValorReajusteSeparado},
                            {"Moeda", moeda},
                            {"ValorMoeda", p.ValorCotacaoMoeda},
                            {"ValorConvertido", p.ValorCotacaoMoeda > 0 ? p.ValorParcela / p.ValorCotacaoMoeda : Variant()},
                            {"EhBanco", int(gravada)},
                            {Multiplos ? "GerarParcela" : "Gerar", gravada ? "0" : "1"}});
    }

    // The bookmarks of these rows are not kept, so they are absent from "novas" and Gravar passes
    // over them.
    void MostrarGravadas()
    {
        const auto gravadas = ExecutarSQL(nVenSSQL_U::SelectParcelaGeradaVenda, {Escritorio(), Venda(), sdNegociado, sdCancelado});
        const auto &g = gravadas->template PegarMapper<nVenSSQL_U::TnMapperParcelaGeradaVenda>();
        gravadas->ForEach([&] {
            Mostrar({.DataVencimento = g.DataVencimento.AsDateTime(),
                     .ValorParcela = g.Valor.AsFloat(),
                     .ValorJuros = g.ValorJuros.AsFloat(),
                     .ValorAmortizado = g.ValorAmortizado.AsFloat(),
                     .ValorReajuste = g.ValorReajusteSeparado.AsFloat(),
                     .ValorCotacaoMoeda = g.ValorCotacaoMoeda.AsFloat()},
                    g.TipoProcesso.AsInteger(), g.SeqParcela.AsInteger(), g.NomeMoeda.AsString(), true);
        });
    }

    // Generates one plan and keeps each instalment as it was calculated, under the bookmark of its
    // row. Gravar needs this original beside what the user typed.
    void ProporPlano(const TnClientDataSet &plano)
    {
        TnVenGerarParcela gerador;
        Configurar(gerador, plano);
        gerador.Gerar();
        const QString moeda = gerador.MoedaVenda > 0 ? gerador.DescricaoMoedaVenda() : QString();
        for (const TnVenParcela &parcela : gerador.Parcela)
            novas[Mostrar(parcela, gerador.TipoProcesso, plano["SEQPARCELA"].AsInteger(), moeda, false)] = parcela;
        // Every instalment in the future lacks its quotation: one notice for each currency says it, whatever the dates.
        static const QRegularExpression numeros("[0-9/]+");
        // Texts are compared without digits and slashes, so two that differ only in a date such as
        // 10/05 and 10/06 count as one. The first is shown in full. The set belongs to a single
        // plan.
        std::set<QString> ditos;
        for (const auto &mensagem : gerador.Mensagem)
            if (ditos.insert(QString(mensagem.Texto).remove(numeros)).second)
                Msg(ntMsgAviso, mensagem.Texto);
    }

    // Settles typed differences with the user before the transaction opens, so that no lock is
    // held while a question waits for its answer.
    void Gravar() override
    {
        // A row still being edited is settled first; the loops below read the dataset, not the
        // screen.
        nClientDataSet.CheckBrowseMode();
        double propostas = 0, digitadas = 0;
        nClientDataSet.ForEach([&] {
            if (const auto nova = novas.find(nClientDataSet.GetBookmark()); nova != novas.end()) {
                propostas += nova->second.ValorParcela;
                digitadas += Valor(ColunaValor);
            }
        });
        // If one of ten instalments of 100 is typed as 120, the question shows 1020 against 1000.
        // An answer other than "Sim" aborts before anything is written.
        if (RoundValor(propostas - digitadas) != 0
            && nMessageDlg(QString("As parcelas somam %1, e o plano é de %2. Gravar assim?").arg(Dinheiro(digitadas), Dinheiro(propostas)),
                           mtConfirmation, {"Sim", "Não"}, 1)
                != 0)
            Abort();
        TnVenListaTitulos lista;
        Comecar(lista, Venda());
        lista.CodigoPessoaFin = (*planos)["CODIGOPESSOAFIN"].AsInteger();
        TnTransacao transacao;
        TravarVenda(Venda());
        // The plans are read again after TravarVenda and compared with those behind the proposal.
        // Instalments calculated from a plan that has been edited since must not be recorded.
        if (Retrato(*LerPlanos()) != Retrato(*planos))
            Alterada(Venda());
        // Asked for after TravarVenda and raised by one per row: if the next code is 7, three new
        // instalments get 7, 8 and 9 in row order.
        int64_t codigo = ProximoCodigo();
        nClientDataSet.ForEach([&] {
            // Date and amount come from the row, where they may have been typed over; Completar
            // merges the rest from the row and the stored proposal.
            if (const auto nova = novas.find(nClientDataSet.GetBookmark()); nova != novas.end())
                Completar(Novo(lista, codigo++, nClientDataSet["DataVcto"].AsDateTime(), Valor(ColunaValor)), nova->second);
        });
        lista.SalvarTitulos();
        transacao.Commit();
        Gravados(lista.ListaTitulos.size());
    }

    // Fills in what only instalments have, after Novo has set the common fields. The current
    // dataset row must be the one that belongs to the proposal, since typed values are read from
    // it.
    void Completar(TnTitulosVendas &titulo, const TnVenParcela &proposta)
    {
        constexpr int Boleto = 1, NotaPromissoria = 3;
        titulo.TipoProcesso = int(nClientDataSet[ColunaTipo].AsInteger());
        titulo.SeqParcela = nClientDataSet["SeqParcela"].AsInteger();
        // Asked at the first instalment of a plan only, as the answer holds for the whole plan.
        // The new titles are saved after the loop, so they cannot be mistaken for stored ones.
        if (proposta.CodigoParcela == 1 && PlanoGravado(titulo.TipoProcesso, titulo.SeqParcela))
            Alterada(Venda());
        // This number is the position within the plan, while the title's code counts through the
        // whole sale.
        titulo.NumeroProcesso = int(proposta.CodigoParcela);
        titulo.Juro = Valor("ValorJuros");
        titulo.ValorAmortizado = proposta.ValorAmortizado;
        // Proposed as 1000 with 800 of amortization and typed as 1100, the title amortizes 900.
        // Where the proposal has no amortization, or the amount is unchanged, the calculated value
        // stands.
        if (const double digitado = RoundValor(Valor(ColunaValor) - proposta.ValorParcela); titulo.ValorAmortizado > 0 && digitado != 0) {
            // The interest stays: a typed amount pays off more or less of the debt, in a currency at the quotation of the plan.
            const double cotacao =
                planos->Lookup("TIPOPARCELA;SEQPARCELA", VariantList{titulo.TipoProcesso, titulo.SeqParcela}, "VALORCOTACAOMOEDAPARC")
                    .AsFloat();
            // Brings the typed difference back to the plan's quotation. With the plan at 5 and the
            // instalment at 5.5, an extra 110 counts as 100. If either quotation is missing, the
            // factor is 1.
            const double fator = proposta.ValorCotacaoMoeda > 0 && cotacao > 0 ? cotacao / proposta.ValorCotacaoMoeda : 1;
            titulo.ValorAmortizado = RoundValor(titulo.ValorAmortizado + digitado * fator);
        }
        titulo.Acrescimo = Valor("ValorReajuste");
        // The part of the adjustment that is not separate stays as calculated, and a typed change
        // goes to the separate part. Proposed as 50 with 30 separate and typed as 60, it becomes
        // 60 - 20 = 40.
        titulo.ValorReajusteSeparado = titulo.Acrescimo - (proposta.ValorReajuste - proposta.ValorReajusteSeparado);
        titulo.CodigoMoeda = proposta.CodigoMoeda;
        titulo.ValorCotacaoMoeda = proposta.ValorCotacaoMoeda;
        // Looks up the plan by type and sequence together, and gets both columns back in one
        // array, in the order in which they are named.
        const Variant documento = planos->Lookup("TIPOPARCELA;SEQPARCELA", VariantList{titulo.TipoProcesso, titulo.SeqParcela},
                                                 "TIPODOCUMENTO;CODIGOEMPRESACFGBOLETO");
        titulo.GerarNotaPromissoria = documento[0].AsInteger() == NotaPromissoria;
        titulo.ConfigBoleto = documento[0].AsInteger() == Boleto ? documento[1].AsInteger() : 0;
    }

    // Shared, because the parameter pCds refers to the same dataset. It is also the reference
    // against which Gravar compares the plans.
    std::shared_ptr<TnClientDataSet> planos;
    // The proposals by row bookmark. Being in this map is what tells a new row from a stored one,
    // so Propor empties it before it builds the rows again.
    std::map<TnClientDataSet::TBookmark, TnVenParcela> novas;
};

}

// Both screens come from the one template; the argument chooses the column names and the kind of
// plan each accepts.
N_CLASSE_COMO(TnVenDPGerarParcelaReceber, TnGerarParcelas<false>);
N_CLASSE_COMO(TnVenDPGerarParcelaReceberMult, TnGerarParcelas<true>);

/// Monthly instalments of the part of the office's commission that has none yet.
class TnVenDPGerarComissaoReceber : public TnGerarTitulos {
public:
    TnVenDPGerarComissaoReceber() : TnGerarTitulos("Comissões", paComissaoRec) {}

private:
    // The sale's total commission less what its commission titles already cover. With 5000 in
    // total and 2000 in titles, 3000 is left to propose.
    double Falta() const
    {
        return RoundValor(PegarValorTotalComissao(Escritorio(), Venda()) - CalcularTotalComissaoReceber(Escritorio(), Venda()));
    }

    bool Propor() override
    {
        TnVenGerarParcela gerador;
        // The amount is also kept in the field, because Gravar has to know later what the rows
        // were based on.
        gerador.ValorTotal = proposto = Falta();
        if (proposto < 1) // the cents that rounding left
            return false;
        gerador.QuantidadeParcela = gerador.QuantidadeGerar = int(Param("pQuantidade").AsInteger());
        gerador.PrimeiroVencimento = Param("pPrimeiroVencimento").AsDate();
        // Only total, quantity and first due date are set; the other settings keep the generator's
        // initial values.
        gerador.Gerar();
        for (int64_t codigo = ProximoCodigo(); const TnVenParcela &p : gerador.Parcela)
            ProporLinha({{"CodigoParcela", codigo++}, {"DataVcto", p.DataVencimento}, {"ValorTotal", p.ValorParcela}});
        return true;
    }

    // Builds the list first and opens the transaction afterwards, so a missing payer or an invalid
    // row is reported without a lock.
    void Gravar() override
    {
        nClientDataSet.CheckBrowseMode();
        TnVenListaTitulos lista;
        Comecar(lista, Venda());
        lista.CodigoPessoaFin = PegarValorCampo("VENDACOMISSAORECEBERCAB", "CODIGOPESSOAFIN", DaVenda, {Escritorio(), Venda()}).AsInteger();
        if (lista.CodigoPessoaFin == 0)
            throw Exception("Informe na venda o pagador da comissão.");
        nClientDataSet.ForEach([&] {
            Novo(lista, nClientDataSet["CodigoParcela"].AsInteger(), nClientDataSet["DataVcto"].AsDateTime(), Valor("ValorTotal"))
                .ConfigBoleto = Param("pCodigoEmpresaCfgBoleto").AsInteger();
        });
        TnTransacao transacao;
        TravarVenda(Venda());
        // If 1000 of a proposed 5000 was recorded elsewhere meanwhile, 4000 is left and the
        // proposal no longer fits. Exact comparison works because both figures come from the same
        // rounded calculation.
        if (Falta() != proposto)
            Alterada(Venda());
        lista.SalvarTitulos();
        transacao.Commit();
        Gravados(lista.ListaTitulos.size());
    }

    // What was left to charge at the last proposal.
    double proposto = 0;
};
N_CLASSE(TnVenDPGerarComissaoReceber);

/// An owner's title is what is left after the office's fee.
class TnVenDPGerarRepasseProprietario : public TnGerarTitulos {
public:
    TnVenDPGerarRepasseProprietario() : TnGerarTitulos("Repasses", paRepasse) {}

    void DataModuleCreate() override
    {
        TnGerarTitulos::DataModuleCreate();
        TnPeriodoDigitado::Usar(Campo("pCompetencia"), [] { return TnPeriodoDigitado::PertoDe(); }); // next month's are made ahead
    }

private:
    using TnRepasses = std::vector<nVenEntidadeGerarRepasse::TnVenRepasse>;

    // Runs the calculation from the current parameters. Propor and Gravar both use it, so a
    // parameter changed in between that alters the result is noticed like a change in the data.
    void Gerar(nVenEntidadeGerarRepasse::TnVenGerarRepasse &gerador) const
    {
        gerador.CodigoEscrit = Escritorio();
        gerador.CodigoVenda = Venda();
        gerador.Competencia = Param("pCompetencia").AsDate();
        gerador.CodigoImovel = Param("pCodigoImovel").AsString();
        gerador.CodigoProprietario = Param("pCodigoPessoaFin").AsString();
        gerador.TipoTaxaAdmin = TnTaxaAdminParcela(Param("pTipoTaxaAdmin").AsInteger());
        gerador.ValorTaxaAdmin = Param("pValorTaxaAdmin").AsFloat();
        gerador.Gerar();
    }

    bool Propor() override
    {
        nVenEntidadeGerarRepasse::TnVenGerarRepasse gerador;
        Gerar(gerador);
        propostos = gerador.Repasse;
        for (const int64_t venda : gerador.VendasComOutrasPartes)
            Msg(ntMsgAviso,
                QString("A venda %1 tem parcelas repassadas por outros vendedores ou participações que os de hoje. Para elas se propõe, no "
                        "máximo, o que resta da parcela: se os repasses gravados estão errados, exclua-os (F8) e gere-os de novo.")
                    .arg(venda));
        // Remembers for each sale whether its shares are complete, so the query runs, and its
        // notice appears, once per sale and not once per row.
        std::map<int64_t, bool> conferidas;
        double taxas = 0;
        int repasses = 0;
        for (const auto &r : propostos) {
            const auto [venda, nova] = conferidas.try_emplace(r.CodigoVenda);
            if (nova)
                venda->second = PartesCompletas(r.CodigoVenda);
            // An incomplete sale gets no rows, though its entries stay in "propostos". Gravar
            // compares only sales that have rows, so they do no harm there.
            if (!venda->second)
                continue;
            ProporLinha({{"CodigoEscrit", Escritorio()},
                         {"CodigoVenda", r.CodigoVenda},
                         {"CodigoParcela", r.CodigoParcela},
                         {"CodigoPessoaFin", r.CodigoProprietario},
                         {"NomeProprietario", r.NomeProprietario},
                         {"DtVencimento", r.DataVencimento},
                         {"Participacao", r.Participacao},
                         {"ValorRepasse", r.ValorRepasse},
                         {"TaxaAdmin", r.TaxaAdmin},
                         {"ValorTotal", r.ValorTotal}});
            taxas += r.TaxaAdmin;
            ++repasses;
        }
        // More rows than sales, for example five rows for three sales, means that at least one
        // sale has several, and the percentage fee is then charged several times on it.
        if (gerador.TipoTaxaAdmin == txPercentual && repasses > std::ssize(conferidas) && taxas > 0) // more than one of a sale
            Msg(ntMsgAviso,
                QString(
                    "A taxa em percentual é calculada sobre a venda inteira, em cada repasse: nestes %1, soma %2. Se não é isso, informe "
                    "um valor fixo por repasse.")
                    .arg(repasses)
                    .arg(Dinheiro(taxas)));
        return !nClientDataSet.IsEmpty();
    }

    /// Else the last owner would get what the shares leave over.
    bool PartesCompletas(int64_t venda)
    {
        const double soma = PegarValorCampo("VENDAVENDEDOR", "sum(PARTICIPACAO)", DaVenda, {Escritorio(), venda}).AsFloat();
        // Leaves room for rounded shares: three owners at 33.33 sum to 99.99 and pass, while a sum
        // of 99.5 is refused.
        if (std::abs(soma - 100) < 0.1)
            return true;
        Msg(ntMsgAviso,
            QString("Os vendedores da venda %1 somam %2 %, e não 100 %: acerte as suas participações. Ela ficou sem repasses.")
                .arg(venda)
                .arg(Dinheiro(soma)));
        return false;
    }

    // Groups the rows by sale, since each list has one sale in its header, and records all sales
    // in one transaction: either all of them are stored or none.
    void Gravar() override
    {
        nClientDataSet.CheckBrowseMode();
        std::map<int64_t, TnVenListaTitulos> porVenda;
        const TnClientDataSet &r = nClientDataSet;
        nClientDataSet.ForEach([&] {
            TnVenListaTitulos &lista = porVenda[r["CodigoVenda"].AsInteger()];
            // The subscript above creates the list at the first row of a sale; an empty list is
            // the sign that its header is still to be set.
            if (lista.ListaTitulos.empty())
                Comecar(lista, r["CodigoVenda"].AsInteger());
            // The code is that of the instalment being passed on, so owners of the same instalment
            // share it and CodigoPessoaFin tells their titles apart.
            Novo(lista, r["CodigoParcela"].AsInteger(), r["DtVencimento"].AsDateTime(), Valor("ValorTotal")).CodigoPessoaFin =
                r["CodigoPessoaFin"].AsInteger();
        });
        TnTransacao transacao;
        // The map is ordered by sale number, so two users recording the same sales lock them in
        // the same order and do not wait for each other in a circle.
        for (const auto &[venda, lista] : porVenda)
            TravarVenda(venda);
        nVenEntidadeGerarRepasse::TnVenGerarRepasse agora;
        // Repeats the whole calculation once all sales are locked. Only after every sale has
        // matched its proposal does the saving begin.
        Gerar(agora);
        for (const auto &[venda, lista] : porVenda)
            if (DaVendaComo(agora.Repasse, venda) != DaVendaComo(propostos, venda))
                Alterada(venda);
        for (auto &[venda, lista] : porVenda)
            lista.SalvarTitulos();
        transacao.Commit();
        Gravados(size_t(r.RecordCount()));
    }

    // Reduces the entries of one sale to text lines of instalment, owner, due date and total, so
    // that two calculations can be compared as lists. The order of the entries counts as well.
    static QStringList DaVendaComo(const TnRepasses &repasses, int64_t venda)
    {
        QStringList linhas;
        for (const auto &r : repasses)
            if (r.CodigoVenda == venda)
                linhas << QString("%1;%2;%3;%4")
                              .arg(r.CodigoParcela)
                              .arg(r.CodigoProprietario)
                              .arg(r.DataVencimento.Partes())
                              .arg(r.ValorTotal);
        return linhas;
    }

    // The result of the last proposal as calculated, without what the user typed into the rows, so
    // typing does not look like a change in the sale.
    TnRepasses propostos;
};
N_CLASSE(TnVenDPGerarRepasseProprietario);

}
