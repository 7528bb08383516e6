/*
 * Turns the postings of an origin into a group of entries and hands that group to a destination.
 * TnGerente gives the origin the parameters and the group, lets it run, then publishes the group
 * and, unless told otherwise, has it written. For each posting the origin fills its members and
 * calls Adicionar, which opens an entry or adds to the last one and splits the value over cost
 * centres. A member that isn't set again keeps its value from the posting before.
 */
#include "nContabilizacao_U.h"
#include "nDMPowerParam.h"
#include "nNumerosLctoCtb.h"
#include "nRegistrosLcto.h"
#include "nUtil.h"

using namespace nContabilizacao;
using namespace nFprTipos;
using nFprLancamento::TnFprLancamento;

namespace nContabilizacao_U {

// An override has to call this, or set the flag itself, before its first Adicionar: otherwise
// CriarLancamento marks both sides "0".
void TnOrigemContab::Gerar() { ConciliarLctoCtb = nRegistrosLcto::ConciliacaoCtbAuto(); }

int64_t TnOrigemContab::PegarNovaTransacao() { return Transacao = PegarProximaTransacao(int(CodigoEmpresa)); }

void TnOrigemContab::Adicionar()
{
    const auto atual = std::tie(CodigoEmpresa, CodigoEstab, CodigoHistCtb, DataLctoCtb, ContaCtbCred, ContaCtbDeb, ComplHist);
    auto anterior =
        std::tie(CodigoEmpresaAnt, CodigoEstabAnt, CodigoHistCtbAnt, DataLctoCtbAnt, ContaCtbCredAnt, ContaCtbDebAnt, ComplHistAnt);
    // The account of a person may still be 0: then the registration tells two of them apart.
    const bool outraPessoa = std::exchange(InscrFederalAnt, InscrFederal) != InscrFederal && BuscarReservaConta;
    // Only neighbours are compared: postings A, A, B, A give three entries, the first with the
    // value of two.
    const bool repete = !GrupoLancamento->Lancamentos.empty() && !outraPessoa && atual == anterior;
    TLancamentoBase &lancamento = repete ? *GrupoLancamento->Lancamentos.back() : CriarLancamento();
    lancamento.Valor += ValorLctoCtb;
    AdicionarLancamentosGerenciais(lancamento);
    // The tuple holds references, so this copies the values into the Ant members for the next
    // call.
    anterior = atual;
}

TLancamentoBase &TnOrigemContab::CriarLancamento() const
{
    auto &novo = GrupoLancamento->AddLancamento<TnFprLancamento>();
    novo.CodigoEscrit = CodigoEscrit;
    novo.CodigoEmpresa = CodigoEmpresa;
    novo.CodigoEstab = CodigoEstab;
    novo.CodigoHistCtb = CodigoHistCtb;
    novo.ComplHistCtb = ComplHist;
    novo.ContaCtbDebito = ContaCtbDeb;
    novo.ContaCtbCredito = ContaCtbCred;
    novo.DataLcto = DataLctoCtb;
    novo.ChaveOrigem = ChaveOrigem;
    novo.OrigemLcto = CodigoOrigemLctoCtb;
    novo.LctoConcDeb = ContaCtbDeb != 0 && ConciliarLctoCtb ? "1" : "0";
    novo.LctoConcCred = ContaCtbCred != 0 && ConciliarLctoCtb ? "1" : "0";
    novo.TipoLancamento = TipoLancamento;
    novo.NaturezaLctoCliFornec = NaturezaLctoCliFornec;
    novo.Contabilizar = Contabilizar;
    if (Contabilizar == gcContaReceber) {
        novo.NumeroDcto = NumeroDcto;
    } else if (Contabilizar == gcRecebimento) {
        novo.CodigoCabecalho = CodigoCabecalho;
    } else if (Contabilizar == gcFaturamento) {
        novo.NumeroNS = NumeroNS;
        novo.SerieNS = SerieNS;
    }
    if (BuscarReservaConta)
        novo.InscrFederal = InscrFederal;
    return novo;
}

void TnOrigemContab::AdicionarLancamentosGerenciais(TLancamentoBase &lancamento) const
{
    const int natureza = ContaCtbDeb > 0 ? ncDebito : ncCredito;
    // With shares of 33.33, 33.33 and 33.34 percent, 10.00 gives 3.33 three times; the third share
    // brings the sum to 100 and takes the missing 0.01. The totals then start again, so the list
    // can hold several sets of 100 percent one after another.
    double percentual = 0, rateado = 0;
    for (const auto &item : CfgRateioCentroCusto) {
        double parte = RoundValor(item.PercentualCC * ValorLctoCtb / 100);
        if (item.PercentualCC != 100) {
            rateado += parte;
            if (RoundValor(percentual += item.PercentualCC, 6) == 100) { // it takes what rounding has left
                parte += ValorLctoCtb - rateado;
                percentual = rateado = 0;
            }
        }
        // A repeated posting adds to the split of the same service, centre and side; an item whose
        // service is below 1 gets a new split each time.
        const auto igual = std::ranges::find_if(lancamento.Gerenciais, [&](const auto &outro) {
            return outro->CodigoServicoEscrit >= 1 && outro->CodigoServicoEscrit == item.CodigoServicoEscrit
                && outro->CodigoCentroCusto == item.CodigoCentroCusto && outro->Natureza == natureza;
        });
        TLancamentoGerencialBase &gerencial = igual == lancamento.Gerenciais.end() ? lancamento.AddGerencial() : **igual;
        gerencial.ContaCtb = natureza == ncDebito ? ContaCtbDeb : ContaCtbCred;
        gerencial.CodigoCentroCusto = item.CodigoCentroCusto;
        gerencial.DataLcto = DataLctoCtb;
        gerencial.Natureza = natureza;
        gerencial.CodigoServicoEscrit = item.CodigoServicoEscrit;
        gerencial.Valor = RoundValor(gerencial.Valor + parte);
    }
}

TGrupoLancamento &TnGerente::GrupoLancamento()
{
    if (!grupo)
        grupo = std::make_shared<TGrupoLancamento>(NovoLancamento<TnFprLancamento>);
    return *grupo;
}

void TnGerente::Gerar()
{
    Origem->npqPowerParam = npqPowerParam;
    Origem->GrupoLancamento = &GrupoLancamento();
    Origem->Gerar();
    // Shared before the write, so the caller has the group also when nothing is written.
    npqPowerParam->Param("pGrupoLcto").Objeto() = grupo;
    if (npqPowerParam->Param("pGravarManual").AsInteger() == 0)
        Destino->Gravar(*grupo, npqPowerParam->Param("pCaminhoArquivo").AsString());
}

}
