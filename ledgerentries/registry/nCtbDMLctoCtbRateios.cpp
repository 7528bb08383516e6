// The entry registry: splits over cost centres and activities.
#include "nCtbDMLctoAtivDiferenc_U.h"
#include "nCtbDMLctoCtb_U.h"
#include "nCtbDMLctoGer_U.h"
#include "nCtbRotinas.h"
#include "nCtbServicoAtividade_U.h"
#include "nDialogos.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilMascara.h"
#include <QScopeGuard>

using namespace nCtbDMLctoAtivDiferenc_U;
using namespace nCtbDMLctoGer_U;
using namespace nCtbRotinas;
using namespace nCtbServicoAtividade_U;

namespace nCtbDMLctoCtb_U {

namespace {

// Limits the deletion in ProcessarGerenciais to the automatic shares, so those a person typed
// stay.
constexpr int OrigemAutomatica = 1;

// Creates the split module on first use and keeps it in the caller's pointer, so later calls work
// on the same object and on what was left in it.
template <class T> T &Preparar(TnDMPtr<T> &rateio, const char *classe, bool importacao)
{
    if (!rateio) {
        rateio = ExigirDMNovo<T>(classe);
        rateio->PerfCadNaoTrazNadaManual = nmfDemanda;
    }
    // Set on each call, not only at creation: the module outlives one entry, and the import mode
    // may have changed since. Both flags are in place before the data set is opened.
    rateio->SetImportacao(importacao);
    rateio->SetIgnorarLookup(importacao);
    rateio->nClientDataSetOpen();
    return *rateio;
}

/// A window that opens by itself may get what is typed for the next entry: no amount that stands there is to be replaced by it.
void ComecarPeloQueFalta(nCtbDMRateio_U::TnCtbDMRateio &rateio, bool sozinho)
{
    // Restante() is read here, so the caller must have loaded the entry and set the filter before.
    rateio.CriarForm().FormInsercao = sozinho && rateio.Restante() > 0;
}

}

void TnCtbDMLctoCtb::MostrarModulo(TnDM &modulo)
{
    // The guard stands before CriarForm, so the form is destroyed even when creating or showing it
    // throws.
    const auto fechar = qScopeGuard([&] { modulo.DestruirForm(); });
    modulo.CriarForm();
    ShowModal(modulo);
}

// Fills only what both sides share. Account, classification and nature keep their defaults until
// Info adds them for one side.
TInfoLctoCtb TnCtbDMLctoCtb::GetInfoLctoCtb() const
{
    return {.CodigoEmpresa = Lcto.CODIGOEMPRESA.AsInteger(),
            .ChaveLctoCtb = Lcto.CHAVELCTOCTB.AsInteger(),
            .DataLctoCtb = Data(),
            .ValorLcto = Lcto.VALORLCTOCTB.AsFloat()};
}

TInfoLctoCtb TnCtbDMLctoCtb::Info(const TnLado &lado) const
{
    TInfoLctoCtb info = GetInfoLctoCtb();
    info.ContaCtb = Conta(lado);
    // Needs ContaCtb from the line above, since the classification is looked up by account.
    info.ClassifConta = PegarClassifConta(info.CodigoEmpresa, info.ContaCtb);
    info.NaturezaLctoCtb = lado.Natureza;
    return info;
}

// ---- cost centres

TnCtbDMLctoGer &TnCtbDMLctoCtb::DMLctoGer()
{
    Preparar(gerenciais, "TnCtbDMLctoGer", Importacao()).ApplyUpdatesManual = ApplyUpdatesManual;
    return *gerenciais;
}

// Loads the entry's own data and sets neither side nor account. MostrarCadastroGerencial relies on
// this: it calls here again after CarregarGerencial and must not lose the side chosen there.
TnCtbDMLctoGer &TnCtbDMLctoCtb::CarregarLctoCtbGerencial()
{
    TnCtbDMLctoGer &rateio = DMLctoGer();
    rateio.CodigoEmpresa = Lcto.CODIGOEMPRESA.AsInteger();
    rateio.CodigoEstab = Lcto.CODIGOESTAB.AsInteger();
    rateio.ChaveLctoCtb = Lcto.CHAVELCTOCTB.AsInteger();
    rateio.DataLctoCtb = Data();
    rateio.ValorLctoCtb = Lcto.VALORLCTOCTB.AsFloat();
    rateio.ValorCotacaoMoeda = Lcto.COTACAOMOEDA.AsFloat();
    return rateio;
}

TnCtbDMLctoGer &TnCtbDMLctoCtb::CarregarGerencial(const TnLado &lado, int64_t conta)
{
    TnCtbDMLctoGer &rateio = CarregarLctoCtbGerencial();
    rateio.NaturLctoCtb = lado.Natureza;
    rateio.ContaCtb = conta;
    return rateio;
}

bool TnCtbDMLctoCtb::VerificarContaRateio(int64_t empresa, TDateTime data, int64_t conta)
{
    // Account 0 means that the entry has nothing on that side. The cheap tests come first, so the
    // classification is looked up only for a company and a date that use centres.
    return conta != 0 && UsaCentroCusto() && data >= DataInicialCentroCusto() && ProcurarClassifRateio(PegarClassifConta(empresa, conta));
}

// Climbs the classification one level per call until a level is listed in GruposGerenciais, so
// listing a group covers all accounts below it. An empty classification ends the climb with false.
bool TnCtbDMLctoCtb::ProcurarClassifRateio(const QString &classificacao)
{
    return !classificacao.isEmpty()
        && (Config().GruposGerenciais.contains(classificacao) || ProcurarClassifRateio(RetirarUltimoNivelClassificacao(classificacao)));
}

// Fractions are cut, not rounded: 99.99 becomes 99, so MostrarCadastroGerencial doesn't take such
// an account as fully split.
int TnCtbDMLctoCtb::VerificarPorcentContaRateio(int64_t conta, int64_t empresa)
{
    return int(TruncateValor(
        PegarValorCampo("RATCENTROCUSTO", "sum(PERCRATEIO)", "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA", {empresa, conta}).AsFloat(),
        0));
}

/// The entry is stored by now. Where its shares are refused, the person splits it in the window that follows.
void TnCtbDMLctoCtb::RatearSozinho(TnCtbDMLctoGer &rateio)
{
    try {
        // Declared inside the try, so it is already destroyed when the handler runs and the
        // message doesn't wait within an open transaction.
        TnTransacao gravacao;
        // Automatic shares of the old amount go before new ones are made, else both would count.
        if (AlterouValor())
            rateio.ExcluirLctoGerAuto();
        rateio.InserirLctoGerAuto();
        gravacao.Commit();
    } catch (const Exception &erro) {
        // With nobody to answer, the error goes on to the caller. With a person it ends here, and
        // ProcessarGerenciais still opens the window.
        if (!ComPessoa())
            throw;
        nShowMessage(Format("O lançamento foi gravado, mas o rateio automático da conta %d não:\r\n%s", {rateio.ContaCtb, erro.Message()}));
    }
}

void TnCtbDMLctoCtb::ProcessarGerenciais()
{
    // Before the company had centres there was nothing to split. What a person typed waits for the date to come back.
    if (AlterouDataLancamento() && Data() < DataInicialCentroCusto())
        DMLctoGer().ExcluirLctoGer(mudanca.CodigoEmpresa, Lcto.CHAVELCTOCTB.AsInteger(), OrigemAutomatica);
    // True when the entry leaves the time before centres. With a start on day 10, a move from day
    // 5 to day 12 must split it although neither account nor value changed. VerificarContaRateio
    // checks the new date.
    const bool passaARatear = AlterouDataLancamento() && mudanca.Antigo.Data < DataInicialCentroCusto();
    for (const TnLado &lado : Lados()) {
        // An edit that touches neither this side's account, nor the value, nor the start date
        // leaves the shares as they are.
        if (!PodeLancarGerencial || !VerificarContaRateio(mudanca.CodigoEmpresa, Data(), Conta(lado))
            || (mudanca.Operacao != mudanca.Inclusao && !Alterou(lado.Conta) && !AlterouValor() && !passaARatear))
            continue;
        TnCtbDMLctoGer &rateio = CarregarGerencial(lado, Conta(lado));
        // Shares that were only typed aren't replaced by automatic ones, but the window still
        // opens for them.
        if (!rateio.SoDigitados())
            RatearSozinho(rateio);
        MostrarCadastroGerencial(Conta(lado));
    }
}

// A conta other than 0 means that the window opens by itself after storing, and it may then be
// left out. With 0 the person asked for it, and it is shown in any case.
void TnCtbDMLctoCtb::MostrarCadastroGerencial(int64_t conta)
{
    if (!ComPessoa())
        return;
    TnCtbDMLctoGer &rateio = CarregarLctoCtbGerencial();
    // The filter must be on this entry before Restante() is read below.
    AtualizarFiltroLctoGer();
    rateio.MostrarParams();
    // The window is spared only when nothing is left to split, the account's configured shares
    // reach 100 and the company doesn't ask to see complete splits.
    if (conta != 0 && !Config().MostrarRateioCompleto && rateio.Restante() == 0
        && VerificarPorcentContaRateio(conta, PegarCodigoEmpresa()) == 100)
        return;
    ComecarPeloQueFalta(rateio, conta != 0);
    MostrarModulo(rateio);
}

void TnCtbDMLctoCtb::AtualizarFiltroLctoGer() { DMLctoGer().AtualizarFiltroChaveLctoCtb(); }

void TnCtbDMLctoCtb::AbrirGerencial(const TnLado &lado)
{
    // The shares hang on the key and value of the stored entry, so pending changes must be saved
    // first.
    if (nClientDataSet.Editando())
        return nShowMessage("É necessário gravar o lançamento atual antes de fazer o lançamento gerencial!");
    if (!VerificarContaRateio(PegarCodigoEmpresa(), Data(), Conta(lado)))
        return;
    // Sets side and account on the module. The call that follows passes no account, so the window
    // isn't skipped.
    CarregarGerencial(lado, Conta(lado));
    MostrarCadastroGerencial();
}

// ---- activities

TnCtbDMLctoAtivDiferenc &TnCtbDMLctoCtb::DMLctoAtiv() { return Preparar(atividades, "TnCtbDMLctoAtivDiferenc", Importacao()); }

void TnCtbDMLctoCtb::ProcessarAtividades()
{
    if (!PodeLancarAtividade || !UsaAtividades())
        return;
    // Before activities start, only a change of date has anything to remove. An edit that keeps
    // its early date changes nothing.
    if (Data() < DataInicialAtividades()) {
        for (const TnLado &lado : Lados())
            if (AlterouDataLancamento() && Conta(lado) != 0)
                TServicoAtividade::ExcluirLancamentos(Info(lado));
        return;
    }
    const bool passaARatear = AlterouDataLancamento() && mudanca.Antigo.Data < DataInicialAtividades();
    for (const TnLado &lado : Lados()) {
        if (Conta(lado) == 0 || (mudanca.Operacao != mudanca.Inclusao && !Alterou(lado.Conta) && !AlterouValor() && !passaARatear))
            continue;
        const TInfoLctoCtb info = Info(lado);
        // One transaction per side, so deleting and generating succeed or fail together. It is
        // committed before the window opens and isn't held while the person works. An error isn't
        // caught here, unlike in RatearSozinho.
        TnTransacao gravacao;
        TServicoAtividade::ExcluirLancamentos(info);
        TServicoAtividade::GerarLancamentosAutomaticos(info);
        gravacao.Commit();
        if (PodeConfigurarVisual() && TServicoAtividade::ProcurarClassif(info))
            MostrarCadastroAtividade(info, true);
    }
}

void TnCtbDMLctoCtb::MostrarCadastroAtividade(const TInfoLctoCtb &lado, bool sozinho)
{
    TnCtbDMLctoAtivDiferenc &rateio = DMLctoAtiv();
    // Points the module at this side of the entry, which Restante() in ComecarPeloQueFalta depends
    // on.
    rateio.AtualizarFiltroChaveLctoCtb(lado);
    rateio.MostrarParams();
    ComecarPeloQueFalta(rateio, sozinho);
    MostrarModulo(rateio);
}

void TnCtbDMLctoCtb::AbrirAtividades(const TnLado &lado)
{
    if (nClientDataSet.Editando())
        nShowMessage("É necessário gravar o lançamento atual antes de fazer o lançamento das atividades!");
    else if (const TInfoLctoCtb info = Info(lado); TServicoAtividade::ProcurarClassif(info))
        MostrarCadastroAtividade(info);
}

}
