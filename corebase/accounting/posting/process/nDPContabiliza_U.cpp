// The posting process: its run, its rows, their checks and their completion.
#include "nDPContabiliza_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include <QScopeGuard>

using namespace nDMLctoCtb_U;
using namespace nRegistrosLcto;
using nDMDigitacaoCtb::ExigirModulo;

namespace nDPContabiliza_U {

// ---- the run

void TnDPContabiliza::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    Inicializar();
}

// Forgets what belongs to the data of earlier runs. An override has to call this one, or the
// sequences go on counting and the origin cleared last is still taken as cleared.
void TnDPContabiliza::Inicializar()
{
    limpa.reset();
    Seq = 0;
    ConfigSeq.clear();
    sequencias.clear();
    NumeroDcto.clear();
    EhTotalizacao = conciliarLctoCtb = false;
}

void TnDPContabiliza::Refresh()
{
    TnDMPowerParam::Refresh();
    Inicializar();
    // Has to follow Inicializar, which sets it to false.
    conciliarLctoCtb = ConciliacaoCtbAuto();
}

// Gives 0 for an undeclared parameter, so that a flag is off and a code means none.
int64_t TnDPContabiliza::Numero(const QString &parametro) const { return ParamExists(parametro) ? Param(parametro).AsInteger() : 0; }

void TnDPContabiliza::ValidarDado()
{
    TnDMPowerParam::ValidarDado();
    // The fields below then keep what they hold, so whoever sets DadosFolha fills them first.
    // pComplementar, pAnexo and pCodigoTabCtbFis aren't copied here; they are read each time
    // GetOrigemReg asks.
    if (DadosFolha)
        return;
    CodigoEmpresa = Numero("pCodigoEmpresa");
    CodigoEstab = Numero("pCodigoEstab");
    Origem = ParamExists("pOrigem") ? Trim(Param("pOrigem").AsString()) : QString();
    // Stays true when no row needs informing and ExibirLcto isn't called.
    Contabilizar = true;
    Individual = Numero("pIndividual") == 1;
    GravarLctoCtb = Numero("pGravarLctoCtb") == 1;
    CorrecaoErro = Numero("pCorrecaoErro") == 1;
    Conferencia = Numero("pConferencia") == 1;
    contaCtbDebInformar = Numero("pContaCtbDebInformar");
    contaCtbCredInformar = Numero("pContaCtbCredInformar");
}

void TnDPContabiliza::Executar()
{
    ValorDiferenca = 0;
    chavesAdiante.clear();
    // If O15 has written for an origin and A7 follows, `limpa` stays and A7 adds its entries to
    // those of O15. If O15 comes again, the reset lets the earlier entries be deleted anew.
    if (limpa && limpa->Geradores.contains(GetOrigemReg())) // a generator that comes again replaces what it wrote
        limpa.reset();
    TnDMPowerParam::Executar();
}

void TnDPContabiliza::LimparParamsINI()
{
    TnDMPowerParam::LimparParamsINI();
    // The parameters stay declared and lose only their values.
    for (int i = 0; i < GetCount(); ++i)
        GetParams(i) = Variant();
}

QString TnDPContabiliza::GetOrigemReg() const
{
    // A complementary operation goes before an annex when both are given. The letter keeps equal
    // numbers apart, as in O7 and A7. The text is stored in ORIGEMREG, so after a change of its
    // form the rows already parked would no longer be found.
    return EhComplementar() ? "O" + QString::number(CodigoOperacao())
        : EhAnexo()         ? "A" + QString::number(CodigoAnexo())
                            : "T" + QString::number(Numero("pCodigoTabCtbFis"));
}

TnDMLctoCtb &TnDPContabiliza::DMLcto() { return ExigirModulo<TnDMLctoCtb>(GetClassDMCtb()); }

nDMLctoGer_U::TnDMLctoGer &TnDPContabiliza::DMLctoGer() { return ExigirModulo<nDMLctoGer_U::TnDMLctoGer>(GetClassDMGer()); }

nDMControleContabil_U::TnDMControleContabil &TnDPContabiliza::DMControleContabil()
{
    if (auto *controle = GetDMControleContabil())
        return *controle;
    // Must not return, since there is no module to give a reference to. A descendant that uses the
    // account or history checks therefore has to override GetDMControleContabil.
    FaltaDM("TnDMControleContabil");
}

// ---- the rows

int64_t TnDPContabiliza::GetSeq()
{
    // The counter is kept by company and origin, so origins may alternate: A, A, B, A get 1, 2, 1,
    // 3. A new key starts from 0.
    ConfigSeq = QString("CODIGOEMPRESA = %1 %2").arg(CodigoEmpresa).arg(GetChaveOrigem());
    return Seq = ++sequencias[ConfigSeq]; // two entries with one number would share their splits
}

void TnDPContabiliza::InserirLcto(const TnRecLctoCtb &lancamento, bool gerencialAuto)
{
    TnDMLctoCtb &modulo = DMLcto();
    modulo.Inserir(lancamento, gerencialAuto);
    // Read back from the row that Inserir leaves as the current one. It is only ever turned on
    // here, so one such row among many is enough.
    InformarLcto |= modulo.Lcto.Informar.AsInteger() == ifInformar;
}

void TnDPContabiliza::InserirDaTabela(const TnClientDataSet &linha, int64_t conta, double valor, const QString &complemento)
{
    // A line without a value rule leaves the value to the person.
    const bool semRegra = Trim(linha["RegraValorLctoCtb"].AsString()).isEmpty();
    // The entry stays on the line's side when the value is 0 or more and changes sides below 0. A
    // debit line with -50 gives a credit of 50, and a credit line with -50 a debit of 50.
    const bool debito = (linha["NaturLctoCtb"].AsInteger() == ldDebito) == (valor >= 0);
    const int64_t historico = linha["CodigoHistCtb"].AsInteger();
    const QString proprio = linha["ComplHistCtb"].AsString();
    // Only the side that the entry falls on can be open, and only when `conta` is 0. The opposite
    // side is fixed at 0, so a debit line without an account has an open debit and a fixed credit.
    // Such a row is to be informed, as is one without a value rule or one whose line asks for its
    // complement.
    InserirLcto({.CodigoEmpresa = CodigoEmpresa,
                 .ChaveOrigem = GetChaveOrigem(),
                 .Seq = GetSeq(),
                 .CodigoEstab = CodigoEstab,
                 .DataLctoCtb = GetDataParam(),
                 .CodigoOrigLctoCtb = GetCodigoOrigem(),
                 .ContaCtbDeb = debito ? conta : 0,
                 .ContaCtbDebFixo = !debito || conta != 0,
                 .ContaCtbCred = debito ? 0 : conta,
                 .ContaCtbCredFixo = debito || conta != 0,
                 .CodigoHistCtb = historico,
                 .CodigoHistCtbFixo = historico != 0,
                 .ComplHist = proprio.isEmpty() ? complemento : proprio,
                 .ValorLctoCtb = std::abs(valor),
                 .ValorLctoCtbFixo = !semRegra,
                 .OrigemDado = odAutomatico,
                 .Informar = conta == 0 || semRegra || linha["ComplHistCtbInformar"].AsBoolean() ? ifInformar : ifNao,
                 .CodigoTabelaCtb = linha["CodigoTabCtb"].AsInteger(),
                 .SeqTabelaCtb = linha["Seq"].AsInteger()},
                true);
}

void TnDPContabiliza::LimparLcto()
{
    // The counters of GetSeq go on, so the next row of the same origin doesn't start at 1 again.
    DMLcto().Esvaziar();
    DMLctoGer().Esvaziar();
}

// ---- checks

bool TnDPContabiliza::ChecarContasContabeis()
{
    TnDMLctoCtb &modulo = DMLcto();
    auto &controle = DMControleContabil();
    modulo.nClientDataSet.CheckBrowseMode();
    Erro.clear();
    // Account 0 passes, because a single-sided row has one side empty. After the first refusal
    // `Erro` is filled, and the remaining accounts are no longer looked up.
    modulo.nClientDataSet.EmTodas([&] {
        for (const int lado : {ldDebito, ldCredito})
            if (const int64_t conta = modulo.Lcto.Conta(lado).AsInteger();
                Erro.isEmpty() && conta != 0 && !controle.ChecarContaCtb(CodigoEmpresa, conta))
                Erro = QString("Empresa:%1 Conta %2:%3").arg(CodigoEmpresa).arg(lado == ldDebito ? "Débito" : "Crédito").arg(conta);
    });
    return Erro.isEmpty();
}

bool TnDPContabiliza::ChecarHistoricoCtb()
{
    TnDMLctoCtb &modulo = DMLcto();
    auto &controle = DMControleContabil();
    modulo.nClientDataSet.CheckBrowseMode();
    const TnCampoMapa &historico = modulo.Lcto.CodigoHistCtb;
    bool validos = true;
    // A row without a history passes. After the first invalid one, no more are looked up.
    modulo.nClientDataSet.EmTodas([&] { validos = validos && (historico.IsNull() || controle.ChecarHistoricoCtb(historico.AsInteger())); });
    return validos;
}

bool TnDPContabiliza::ChecarDiferencaLcto()
{
    TnDMLctoCtb &modulo = DMLcto();
    modulo.nClientDataSet.CheckBrowseMode();
    const auto [debito, credito] = modulo.GetValorLctoDebCred();
    // Sums of doubles leave traces: 0.1 + 0.2 less 0.3 is about 5.6e-17, not 0. Without the
    // rounding, entries that balance could be refused.
    ValorDiferenca = RoundValor(debito - credito);
    return ValorDiferenca == 0;
}

void TnDPContabiliza::RegistrarErro(const QString &chaveOrigem, const QString &mensagem)
{
    auto &modulo = ExigirModulo<TnDMClientDataSet>(GetClassDMErro());
    modulo.nClientDataSetOpen();
    TnClientDataSet &erros = modulo.nClientDataSet;
    // FindKey searches by the fields of the current index, so without this one the key would be
    // compared with another column.
    if (erros.IndexFieldNames() != "ChaveOrigem")
        erros.SetIndexFieldNames("ChaveOrigem");
    if (erros.FindKey({chaveOrigem}))
        return;
    TnEdicao edicao(erros, TnEdicao::Nova);
    erros["Message"] = mensagem;
    erros["ChaveOrigem"] = chaveOrigem;
    edicao.Post();
}

// ---- completion

/// What the person was asked for and left out would be an entry on no account, or one without a value.
static void RetirarIgnorados(TnDMLctoCtb &modulo)
{
    const nDMDigitacaoCtb::TnImportando importando(modulo);
    TnClientDataSet &linhas = modulo.SemRegras();
    const TMapLctoCtb &lcto = linhas.PegarMapper<TMapLctoCtb>();
    // Delete already brings the following row to the cursor, so Next is called only when the row
    // stays; otherwise a row would be skipped.
    for (linhas.First(); !linhas.Eof();) {
        const bool temConta = lcto.ContaCtbDeb.AsInteger() != 0 || lcto.ContaCtbCred.AsInteger() != 0;
        // A row goes if it has no account on either side or its value is 0: 100/0 for 0 is
        // deleted, 0/250 for 80 stays. Rows that nobody was asked for stay whatever they hold.
        if (lcto.Informar.AsInteger() == ifInformar && !(temConta && lcto.ValorLctoCtb.AsFloat() != 0))
            linhas.Delete();
        else
            linhas.Next();
    }
}

void TnDPContabiliza::ExibirLcto(bool soInformar)
{
    TnDMLctoCtb &modulo = DMLcto();
    TnClientDataSet &linhas = modulo.nClientDataSet;
    // Runs on every way out, the early return and exceptions included, so the filter never hides
    // rows from the checks and the writing that follow.
    const auto fim = qScopeGuard([&] {
        const nDMDigitacaoCtb::TnImportando importando(modulo);
        linhas.Cancel();
        RemoverFiltrosCDS(linhas);
        linhas.SetFilter({});
    });
    linhas.SetFilter("INFORMAR = 1");
    // The filter text is set in both cases but takes effect only with `soInformar`; otherwise all
    // rows are shown.
    linhas.SetFiltered(soInformar);
    linhas.First();
    Contabilizar = linhas.IsEmpty();
    if (Contabilizar)
        return;
    modulo.AssumirContexto();
    modulo.CalcularTotais();
    if (InformarContaAutomaticamente())
        ProcessarSaldoContaInformar();
    else if (Contabilizar = modulo.Completar(); Contabilizar)
        RetirarIgnorados(modulo);
}

void TnDPContabiliza::ProcessarSaldoContaInformar()
{
    TnDMLctoCtb &modulo = DMLcto();
    TnClientDataSet &linhas = modulo.nClientDataSet;
    TMapLctoCtb &lcto = modulo.Lcto;
    const auto fim = qScopeGuard([&, antes = std::exchange(modulo.ForcarValidacaoConta, true)] { modulo.ForcarValidacaoConta = antes; });

    // The places are collected before anything changes, as the loop edits the very values it sorts
    // by. Equal values follow their sequence, so the result doesn't depend on the order of the
    // dataset.
    std::vector<std::tuple<double, int64_t, TnClientDataSet::TBookmark>> porValor;
    linhas.ForEach([&] { porValor.emplace_back(lcto.ValorLctoCtb.AsFloat(), lcto.Seq.AsInteger(), linhas.GetBookmark()); });
    std::ranges::sort(porValor);
    for (const auto &[valor, seq, marca] : porValor) {
        if (!linhas.GotoBookmark(marca))
            continue;
        // The edit of the previous row has changed the sums, and Diferenca is used below.
        modulo.CalcularTotais();
        TnEdicao edicao(linhas);
        bool completa = true;
        for (const auto &[lado, conta] : {std::pair{ldDebito, contaCtbDebInformar}, {ldCredito, contaCtbCredInformar}}) {
            // A fixed side is left alone, and a parameter of 0 leaves an open side as it is. The
            // row is complete when no open side is still without an account.
            const bool livre = lcto.ContaFixa(lado).AsInteger() == 0;
            if (livre && conta != 0)
                lcto.Conta(lado) = conta;
            completa &= !livre || lcto.Conta(lado).AsInteger() != 0;
        }
        // The value carries no sign, since the side tells the direction: a difference of 30 or of
        // -30 gives 30.
        if (valor == 0)
            lcto.ValorLctoCtb = std::abs(modulo.Diferenca());
        else if (!completa)
            lcto.ValorLctoCtb = valor + modulo.Diferenca();
        edicao.Post();
        if (valor == 0) // it has taken the whole difference
            break;
    }
    Contabilizar = true;
}

}
