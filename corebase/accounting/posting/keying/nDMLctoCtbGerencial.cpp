// The keying of entries: splits by cost centre.
#include "nCtbRotinas.h"
#include "nDMLctoCtb_U.h"
#include "nTransacao.h"
#include "nUtil.h"

using namespace nRegistrosLcto;
using nDMLctoGer_U::TnDMLctoGer;

namespace nDMLctoCtb_U {
namespace {

// Shared by the check and the query below, so that both look at the same rows. The company is the
// first parameter, the key of the origin the second.
constexpr char DaOrigem[] = "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :CHAVE";

// Whole cents can be compared exactly, which sums of doubles cannot: 33.33 becomes 3333.
int64_t Centesimos(double valor) { return Round(RoundValor(valor) * 100); }

/// A cent to or from each part in turn, from the first one on, until they add up to the value.
void AcertarCentavos(std::vector<TnRecLctoGer> &partes, double valor)
{
    // An example: 10.00 at 33.33, 33.33 and 33.34 percent gives three parts of 3.33, together
    // 9.99. One cent is missing, and the first part becomes 3.34.
    int64_t falta = Centesimos(valor);
    for (const TnRecLctoGer &parte : partes)
        falta -= Centesimos(parte.ValorLctoGer);
    // There must be at least one part, which Ratear ensures by calling this only when the
    // percentages make 100. The loop ends: while cents must be taken from a value that is not
    // negative, the parts add up to more than it, so one of them is above zero.
    for (size_t i = 0; falta != 0; i = (i + 1) % partes.size()) {
        const int passo = falta > 0 ? 1 : -1;
        if (passo < 0 && valor >= 0 && partes[i].ValorLctoGer <= 0)
            continue; // it has no cent to give
        partes[i].ValorLctoGer = RoundValor(partes[i].ValorLctoGer + passo / 100.0);
        falta -= passo;
    }
}

}

TnDMLctoGer &TnDMLctoCtb::GetDMCadastroGerencial() { return nDMDigitacaoCtb::ExigirModulo<TnDMLctoGer>(GetCadastroGerencial()); }

// ---- which sides are split

bool TnDMLctoCtb::UsaGerencial()
{
    // A side effect that others need: PrepararLctoDiferenca gives this history and complement to
    // the row for the difference.
    codigoHistorico = Lcto.CodigoHistCtb.AsInteger();
    complHist = Lcto.ComplHist.AsString();
    auto *controle = GetControleEstabProp();
    const int64_t empresa = Lcto.CodigoEmpresa.AsInteger(), estab = Lcto.CodigoEstab.AsInteger();
    // Without a control, or before the date on which the establishment starts with cost centres,
    // nothing is split.
    return controle && controle->UsaGerencial(empresa, estab)
        && Lcto.DataLctoCtb.AsDateTime() >= controle->AsDateTime(empresa, estab, "DataInicialCentroCusto");
}

bool TnDMLctoCtb::ChecarGerencial(const QString &classificacao)
{
    // UsaGerencial() comes first because it also makes sure that there is a control to ask.
    return UsaGerencial() && GetControleEstabProp()->LancaGerencial(classificacao);
}

bool TnDMLctoCtb::PrecisaGerencial(int lado)
{
    const TField &conta = Lcto.Conta(lado);
    return !conta.IsNull() && UsaGerencial() // only then is the chart asked
        && ChecarGerencial(nCtbRotinas::PegarClassifConta(Lcto.CodigoEmpresa.AsInteger(), conta.AsInteger()));
}

// ---- automatic splits

bool TnDMLctoCtb::ChecarGerencialTmp()
{
    const auto *controle = GetControleEstabProp();
    // The stored splits count only when the control has brought none of its own.
    return (!controle || controle->cdsRateio.IsEmpty()) && PegarTemRegistro("LCTOTMPGER", DaOrigem, {CodigoEmpresa, ChaveOrigem});
}

std::unique_ptr<TnClientDataSet> TnDMLctoCtb::GetLctosGerTmp() const
{
    return ExecutarSQL(QString("select CODIGOEMPRESA, CHAVEORIGEM, SEQ, NATURLCTOCTB, CODIGOCENTROCUSTO, VALORLCTOGER, ORIGEMDADO "
                               "from LCTOTMPGER where %1 order by SEQ")
                           .arg(DaOrigem),
                       {CodigoEmpresa, ChaveOrigem});
}

std::unique_ptr<TnClientDataSet> TnDMLctoCtb::CarregarCentroCustoGer(int64_t conta)
{
    std::unique_ptr<TnClientDataSet> proprio;
    if (auto *controle = GetControleEstabProp()) {
        proprio = std::make_unique<TnClientDataSet>();
        // A clone has its own filter and position, so the control's dataset stays as it is.
        proprio->CloneCursor(controle->cdsRateio);
        proprio->SetFilter("CONTACTB = " + QString::number(conta));
        proprio->SetFiltered(true);
        // Percentages for this very account win over the general ones.
        if (!proprio->IsEmpty())
            return proprio;
    }
    auto geral = CarregarRateioGeral(Lcto.ChaveOrigem.AsString(), Lcto.CodigoTabelaCtb.AsInteger(), Lcto.SeqTabelaCtb.AsInteger());
    // When there are no general percentages the clone goes back empty. Ratear then finds no parts
    // and reports the split as not complete.
    return geral ? std::move(geral) : std::move(proprio);
}

void TnDMLctoCtb::InserirGerencialAuto()
{
    for (const int lado : {ldDebito, ldCredito})
        if (PrecisaGerencial(lado))
            GerarGerencialAuto(lado);
}

void TnDMLctoCtb::GerarGerencialAuto(int lado)
{
    // Ratear stands first because it does the work, whatever the other tests say. A row from code
    // that it could not split in full is marked, so that a person is asked for the rest.
    if (!Ratear(lado) && Importacao() && Lcto.Informar.AsInteger() == ifNao)
        MarcarInformar(ifInformar);
}

/// Whether it has split the whole value by percentages.
bool TnDMLctoCtb::Ratear(int lado)
{
    TnDMLctoGer &gerenciais = GetDMCadastroGerencial();
    // Splits that are there already are not doubled.
    if (gerenciais.TemGerenciais(Lcto.Chave(), lado))
        return false;
    const auto [empresa, origem, seq] = Lcto.Chave();
    const bool pendentes = ChecarGerencialTmp();
    const auto fonte = pendentes ? GetLctosGerTmp()
        : LancaGerencialGeral    ? CarregarRateioGeral(origem, Lcto.CodigoTabelaCtb.AsInteger(), Lcto.SeqTabelaCtb.AsInteger())
                                 : CarregarCentroCustoGer(Lcto.Conta(lado).AsInteger());
    if (!fonte)
        return false;

    const double valor = Lcto.ValorLctoCtb.AsFloat();
    if (valor == 0 && !pendentes)
        return true; // there is nothing to split before the person has typed it
    // Pending rows bring amounts, the other sources percentages.
    const TField &centro = fonte->FieldByName("CodigoCentroCusto"), &medida = fonte->FieldByName(pendentes ? "ValorLctoGer" : "Percentual");
    std::vector<TnRecLctoGer> partes;
    double percentual = 0;
    for (fonte->First(); !fonte->Eof(); fonte->Next()) {
        percentual += medida.AsFloat();
        const double parte = pendentes ? medida.AsFloat() : RoundValor(valor * medida.AsFloat() / 100);
        partes.push_back({empresa, origem, seq, centro.AsInteger(), lado, parte, odAutomatico});
    }
    // Pending amounts never count as complete. Percentages must add up to 100.00: 33.33 + 33.33 +
    // 33.34 does, 33.33 three times does not. In that case the parts are still inserted, with
    // their cents unadjusted, and the result is false.
    const bool completo = !pendentes && Centesimos(percentual) == Centesimos(100);
    if (completo)
        AcertarCentavos(partes, valor);
    for (const TnRecLctoGer &parte : partes)
        gerenciais.Inserir(parte);
    return completo;
}

/// Splits belong to an account. Those that code has made belong to the value too; the person corrects his or her own.
void TnDMLctoCtb::RetirarGerenciaisAntigos()
{
    // A new row has no splits from before. For a changed one this has to run ahead of
    // InserirGerencialAuto, which passes over a side that still has splits.
    if (nClientDataSet.State() != dsEdit || !UsaGerencial())
        return;
    const auto mudou = [](const TField &campo) { return campo.OldValue() != campo.AsVariant(); };
    TnDMLctoGer &gerenciais = GetDMCadastroGerencial();
    for (const int lado : {ldDebito, ldCredito})
        if (mudou(Lcto.Conta(lado)) || (mudou(Lcto.ValorLctoCtb.Field()) && !gerenciais.TemDigitados(Lcto.Chave(), lado)))
            gerenciais.Excluir(Lcto.Chave(), lado);
}

void TnDMLctoCtb::MarcarInformar(int informar)
{
    if (nClientDataSet.Editando()) {
        Lcto.Informar = informar;
    } else if (SemRegras().GotoBookmark(nClientDataSet.GetBookmark())) {
        // Done through the second cursor, since posting here would run the checks and the windows
        // again for a mere mark.
        TnEdicao edicao(SemRegras());
        SemRegras()["Informar"] = informar;
        edicao.Post();
    }
}

// ---- the person's splits

void TnDMLctoCtb::ExibirGerencial()
{
    std::vector<int> lados = {ldDebito, ldCredito};
    // Both sides are judged before the first window opens.
    std::erase_if(lados, [this](int lado) { return !PrecisaGerencial(lado); });
    if (!lados.empty())
        ExibirLados(lados);
}

void TnDMLctoCtb::ExibirGerencialAuto(int lado) { ExibirLados({lado}); }

/// The row is marked only after its last side, since it leaves the filter then.
void TnDMLctoCtb::ExibirLados(const std::vector<int> &lados)
{
    TnDMLctoGer &gerenciais = GetDMCadastroGerencial();
    for (const int lado : lados) {
        // The splits module works on one side of one row. All of this has to be set before
        // Completar() shows it.
        std::tie(gerenciais.CodigoEmpresa, gerenciais.ChaveOrigem, gerenciais.Seq) = Lcto.Chave();
        gerenciais.NaturLctoCtb = lado;
        gerenciais.ValorLctoCtb = Lcto.ValorLctoCtb.AsFloat();
        gerenciais.DataLctoCtb = DataLctoCtb;
        gerenciais.ContaCtb = Lcto.Conta(lado).AsInteger();
        gerenciais.Completar();
    }
    if (LinhaCompleta())
        MarcarInformar(ifNao);
    ConfigurarCampo(nullptr);
    // While a row is being posted it is still in editing, so the method ends here and
    // SeguirDigitacao decides about closing. The rest is for splits completed on a row already
    // posted, when no row is left in view.
    if (!Interativo() || nClientDataSet.Editando() || !nClientDataSet.IsEmpty())
        return;
    CalcularTotais();
    if (Fechou())
        FecharSozinho();
}

/// The current row lacks neither a field nor the splits of a side.
bool TnDMLctoCtb::LinhaCompleta()
{
    return !FaltaCampo() && std::ranges::none_of(std::array{ldDebito, ldCredito}, [this](int lado) {
        // A side that needs no splits is not summed. For one that does, 99.99 split out of 100.00
        // is not enough.
        return PrecisaGerencial(lado) && GetDMCadastroGerencial().Soma(Lcto.Chave(), lado) != RoundValor(Lcto.ValorLctoCtb.AsFloat());
    });
}

// For a side that was asked for by name. Where ExibirGerencial silently leaves a side out, this
// tells the person why.
void TnDMLctoCtb::PedirGerencial(int lado)
{
    const QString nome = lado == ldDebito ? "débito" : "crédito";
    if (Lcto.Conta(lado).IsNull())
        throw Exception("É necessário informar a conta de " + nome + "!");
    if (!PrecisaGerencial(lado))
        throw Exception("A conta de " + nome + " não esta configurada para o rateio em centros de custos!");
    ExibirGerencialAuto(lado);
}

}
