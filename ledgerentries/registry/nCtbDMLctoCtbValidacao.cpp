// The entry registry: what an entry must satisfy.
#include "nControleFieldsManutencaoTela.h"
#include "nConfirma.h"
#include "nCtbDMLctoCtb_U.h"
#include "nCtbRotinas.h"
#include "nCtbSConsts.h"
#include "nDialogos.h"
#include "nPassarAoMes.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilControleExercicioSocialCtb_U.h"
#include "nUtilCtbLimiteUsuario_U.h"

using namespace nCtbDMRateio_U;
using namespace nCtbRotinas;
using namespace nCtbSConsts;
using namespace nUtilControleExercicioSocialCtb_U;
using nUtilCtbLimiteUsuario_U::ControleCtbLimiteUsuario;

namespace nCtbDMLctoCtb_U {

namespace {

// Both ends are allowed. The message must have places for the two dates, first the start, then the
// end.
void ExigirEntre(const TField &data, TDateTime inicio, TDateTime fim, const char *mensagem)
{
    if (data.AsDateTime() < inicio || data.AsDateTime() > fim)
        throw EnField(data, Format(mensagem, {inicio, fim}));
}

}

// Numbers and clean-up come first, then the checks that hold for every entry, imports included,
// and last those that need a person. The first exception ends the validation, so a later step may
// rely on the earlier ones.
void TnCtbDMLctoCtb::ValidarDado()
{
    TnControleFieldsManutencaoTela::Controlar(*this, [this] {
        const bool interativo = PodeConfigurarVisual();
        // Key and transaction are filled before anything is checked, since ValidarTransacao later
        // uses both to find the other entries of the transaction.
        NumerarChave();
        NumerarTransacao();
        ValidarModeloIFRS();
        // A 0 stands for no programmed entry and is stored as null.
        if (!Lcto.CODIGOLCTOPROG.IsNull() && Lcto.CODIGOLCTOPROG.AsInteger() == 0)
            Lcto.CODIGOLCTOPROG.Clear();
        if (!Importacao() && Form())
            PreencherNomes();
        TnCtbDMMovimento::ValidarDado();
        ValidarRepeticao();
        if (Form())
            AvisarContas();
        ValidarDatas();
        ValidarContasEValor();
        ValidarLote();
        // Changing an entry that another module made needs consent. Once it is given, the origin
        // key is cleared, and the entry no longer points to its source.
        if (!Importacao() && DeOutroModulo()) {
            if (!AlterarChaveOrigem())
                throw Exception("Alteração cancelada, registro automático!");
            Lcto.CHAVEORIGEM.Clear();
        }
        // What follows asks questions or applies only to typed entries. A rule that imports must
        // also obey belongs above this line.
        if (!interativo)
            return;
        if (UsaTransacao())
            ValidarTransacao();
        ValidarOrigemFiscal();
        if (EhOptanteIFRS())
            ValidarIFRS();
        // Only a warning: the entry is stored all the same.
        if (!ValidarContaVinculadaGrupoHisLcto())
            nShowMessage("Histórico utilizado não pertence ao Grupo de Histórico vinculado, verifique.");
    });
}

// The values by which two entries count as equal. Entry key and transaction number are left out,
// since they may differ between entries that are otherwise the same.
TUltLctoCtb TnCtbDMLctoCtb::Resumo() const
{
    return {Lcto.CODIGOEMPRESA.AsInteger(),
            Data(),
            Lcto.CODIGOESTAB.AsInteger(),
            Conta(Debito),
            Conta(Credito),
            Lcto.VALORLCTOCTB.AsFloat(),
            Lcto.CODIGOHISTCTB.AsInteger(),
            Lcto.COMPLHIST.AsString(),
            Lcto.CODIGOORIGLCTOCTB.AsString()};
}

void TnCtbDMLctoCtb::ValidarRepeticao() const
{
    // Only a new entry is compared, and only with the last one stored. The question comes last, so
    // whoever has the right to repeat isn't asked.
    if (PodeConfigurarVisual() && Inserindo() && ultimo == Resumo() && !TemDireito("DireitoLctoIgual")
        && !Confirma("Lançamento igual ao último lançamento gravado! Confirmar a inclusão deste lançamento?"))
        throw Exception("Inclusão cancelada!");
}

void TnCtbDMLctoCtb::AvisarContas()
{
    const auto avisar = [this](const TnLado &lado, const QString &aviso, int64_t conta) {
        // Index 0 is "Gravar". Any other answer puts the person on the account field and aborts
        // the saving.
        if (nMessageDlg(Format(aviso, {conta}), mtWarning, {"Gravar", "Corrigir"}) == 0)
            return;
        EdFocusedField(lado.Campo);
        Abort();
    };
    for (const TnLado &lado : Lados())
        if (!PartidaDobrada() && Conta(lado) != 0 && ContaDePartidaDobrada(Conta(lado)))
            avisar(lado, nCtbSAvisoContaPartidaDobrada, Conta(lado));
    // The reconciliation warnings compare old with new values, which a new entry doesn't have.
    if (Inserindo())
        return;
    const auto mudou = [this](const char *campo) { return Campo(campo).OldValue() != Campo(campo).AsVariant(); };
    // The window may have read the entry before the statement came.
    const auto conciliado = [this](const TnLado &lado) {
        return PegarValorCampo("LCTOCTB", lado.Conciliado, "CODIGOEMPRESA = :EMPRESA and CHAVELCTOCTB = :CHAVE",
                               {Lcto.CODIGOEMPRESA.AsInteger(), Lcto.CHAVELCTOCTB.AsInteger()})
                   .AsString()
            == "2";
    };
    for (const TnLado &lado : Lados()) {
        // Leaving the account or the establishment undoes the reconciliation, and the warning says
        // so. A change of value alone gives the plain warning. The account shown is the old one,
        // as that is the one reconciled.
        const bool sai = mudou(lado.Campo) || mudou("CODIGOESTAB");
        if ((sai || mudou("VALORLCTOCTB")) && conciliado(lado))
            avisar(lado, nCtbSLctoConcilBancaria + QString(sai ? " Ao gravar, esta conciliação será desfeita." : ""),
                   Campo(lado.Campo).OldValue().AsInteger());
    }
}

void TnCtbDMLctoCtb::ValidarDatas()
{
    const TField &data = Lcto.DATALCTOCTB.Field();
    // Without a configured year no date can be judged, so the error leads to the screen where it
    // is set.
    if (!DataFinalExerc())
        throw EnLinkDM("A empresa ainda não tem exercício na Configuração Contábil.", "TnCtbDMCfgEmpresaCtb");
    ExigirEntre(data, DataInicialExerc(), DataFinalExerc(), nCtbSDataLctoForaDoExercicio);
    // The date the entry had must be open too, else moving it would take it out of a closed
    // period.
    if (!Inserindo())
        ExigirPeriodoAberto(data.OldValue().AsDateTime());
    VerificarLimiteUsuario();
    // Imports and services without a window aren't bound to the chosen period, except in the
    // cloud.
    if (Form() || EhCloud())
        ExigirPeriodoSelecionado();
}

/// A date outside the period that is chosen, or that this window was opened with, is refused unless the person goes on to its month.
void TnCtbDMLctoCtb::ExigirPeriodoSelecionado()
{
    const TDateTime de = DataInicialSelecao(), ate = DataFinalSelecao();
    // Without a start date nothing is chosen, and any date passes.
    if (!de || (Data() >= de && Data() <= ate))
        return;
    VerificarLimiteUsuario(); // a month that is closed to the person isn't offered
    // A month outside the accounting year isn't offered, since ValidarDatas would refuse it
    // anyway.
    const bool doExercicio = Data() >= DataInicialExerc() && Data() <= DataFinalExerc();
    // Without a period of its own, the window hands the shared selection to PassarAoMes. With one,
    // the person is only asked here, and EscolherPeriodo moves the window below: a date on the
    // 12th of a 30-day month selects days 1 to 30.
    const bool passa = doExercicio && PodeConfigurarVisual() && !EhCloud()
        && (periodoProprio.isEmpty() ? PassarAoMes(Data(), SelecaoDataInicial, SelecaoDataFinal) : DesejaPassarAoMes(Data()));
    if (!passa)
        throw EnField(Lcto.DATALCTOCTB.Field(), Format(nCtbSDataLctoForaSelecao, {de, ate}));
    if (!periodoProprio.isEmpty())
        EscolherPeriodo(StartOfTheMonth(Data()), EndOfTheMonth(Data()).Data());
}

/// An entry of a closed year or period neither changes, nor goes, nor moves out of it.
void TnCtbDMLctoCtb::ExigirPeriodoAberto(TDateTime data)
{
    // Skipped while no year is configured; ValidarDatas has its own error for that.
    if (DataFinalExerc() && (data < DataInicialExerc() || data > DataFinalExerc()))
        throw EnField("DATALCTOCTB", Format(nCtbSDataLctoForaDoExercicio, {DataInicialExerc(), DataFinalExerc()}));
    // The state of the period is looked up only for IFRS companies with a person present.
    if (PodeConfigurarVisual() && EhOptanteIFRS() && SituacaoExercicio(data) == tseFechado)
        throw EnField("DATALCTOCTB", "Não são permitidos lançamentos/alterações em período já fechados.");
}

int TnCtbDMLctoCtb::SituacaoExercicio(TDateTime data) const
{
    // The control is shared, so company and date are set before each reading; either may be left
    // from another call.
    ControleExercicioSocialCtb().SetCodigoEmpresa(PegarCodigoEmpresa());
    ControleExercicioSocialCtb().Database = data;
    return ControleExercicioSocialCtb().SituacaoExercicio();
}

void TnCtbDMLctoCtb::ValidarContasEValor() const
{
    // An account of type 1 only sums up others and can't take entries.
    for (const TnLado &lado : Lados())
        if (Conta(lado) != 0 && DaConta(Conta(lado), "TIPOCONTA").AsInteger() == 1)
            throw EnField(lado.Campo, lado.ContaSintetica);
    // One comparison covers two errors: 0 and 0 means that no account was given, 120 and 120 the
    // same account twice. A one-sided entry, 120 and 0, passes.
    if (Conta(Debito) == Conta(Credito))
        throw EnField(Debito.Campo, Conta(Debito) == 0 ? nCtbSContaDebCredNula : nCtbSLctoMesmaContaDedCred);
    if (Lcto.VALORLCTOCTB.AsFloat() <= 0)
        throw EnField("VALORLCTOCTB", nCtbSLctoDebCredZerado);
}

void TnCtbDMLctoCtb::ValidarLote()
{
    const TnLote doLote = PegarConfigLote();
    // An entry in a batch must fall within the batch's dates. The origin is compared only when the
    // company uses origins and the batch names one.
    if (doLote.Pertence) {
        ExigirEntre(Lcto.DATALCTOCTB.Field(), doLote.Inicio, doLote.Fim, nCtbSDataLctoForaDoLimiteLote);
        if (UsaOrigemLctoCtb() && !doLote.Origem.isEmpty() && doLote.Origem != Lcto.CODIGOORIGLCTOCTB.AsString())
            throw EnField("CODIGOLOTECTB", nCtbSOrigemNaoConfereComLote);
    }
    // Taking an entry out of a closed batch changes that batch too.
    const Variant anterior = Inserindo() || !UsaLote() ? Variant() : Lcto.CODIGOLOTECTB->OldValue();
    // SITUACAOLOTECTB '1' is a closed batch. Moving an entry from closed batch 7 to open batch 8
    // is refused because of 7.
    const bool saiDeFechado = !anterior.IsNull()
        && PegarTemRegistro("LOTECTB", "CODIGOEMPRESA = :EMPRESA and CODIGOLOTECTB = :LOTE and SITUACAOLOTECTB = '1'",
                            {doLote.Empresa, anterior});
    // An import may write to a closed batch; the dates and origin above bind it as well.
    if (!Importacao() && (!doLote.Aberto || saiDeFechado))
        throw EnField("CODIGOLOTECTB", nCtbSLoteFechadoNaoPermiteAlteracao);
}

// The column name goes into the SQL text and is also the field whose new value is compared, so
// pass only fixed names. The question appears only on an edit and only if another entry of the
// transaction has a different value.
void TnCtbDMLctoCtb::ConfirmarSeTransacaoDifere(const char *coluna, const QString &aviso) const
{
    if (!Inserindo() && TemOutrosNaTransacao(QString(" and %1 <> :VALOR").arg(coluna), {Campo(coluna).AsVariant()})
        && !Confirma("Atenção, está transação possui " + aviso + ", favor verificar!\r\nDeseja confirmar as alterações?"))
        Abort();
}

void TnCtbDMLctoCtb::ValidarTransacao() const
{
    // Date and kind bind only entries of the open transaction. One that was just numbered has
    // neither yet, so its first entry is free to choose both.
    const bool daAberta = transacao.Numero == Lcto.TRANSCTB.AsInteger();
    if (daAberta && transacao.Data && Data() != transacao.Data)
        throw EnField("DATALCTOCTB",
                      Format("Atenção, a data informada é diferente da data inicial da transação!\r\nData inicial da transação: %s",
                             {transacao.Data}));
    if (daAberta && !transacao.Tipo.isEmpty() && Lcto.TIPOLANCAMENTO.AsString() != transacao.Tipo)
        throw EnField("TIPOLANCAMENTO",
                      "Atenção, o tipo de lançamento informado é diferente do tipo de lançamento inicial da transação!\r\n"
                      "Tipo lançamento inicial da transação: "
                          + GetDescrTipoLancamento(transacao.Tipo));
    ConfirmarSeTransacaoDifere("DATALCTOCTB", "lançamentos com datas diferentes");
}

void TnCtbDMLctoCtb::ValidarOrigemFiscal()
{
    const QString origem = Lcto.CODIGOORIGLCTOCTB.AsString();
    // An origin from the fixed list demands kind "LF", but only in companies under IFRS or FCONT.
    // Case is ignored on the typed side.
    if (Lcto.TIPOLANCAMENTO.AsString() != "LF" && std::ranges::count(nCtbTiposLctoCtbOrigem, origem.toUpper()) > 0
        && (EhOptanteIFRS() || EhOptanteFCONT()))
        throw EnField("TIPOLANCAMENTO",
                      "Para a Origem de Lançamento informada \"" + origem + "\", o Tipo do Lançamento deve ser \"Lançamento Fiscal\"!");
}

void TnCtbDMLctoCtb::ValidarIFRS()
{
    const QString origem = Lcto.CODIGOORIGLCTOCTB.AsString(), tipo = Lcto.TIPOLANCAMENTO.AsString();
    if (origem == "AI" && Data() != Config().DataOpcaoIFRS)
        throw EnField("DATALCTOCTB",
                      "Para origem do lançamento do tipo 'AI'(Adoção IFRS), a data do lançamento deve ser igual a data de opção do IFRS!");
    // ValidarDatas looked at the old date; here the new one must be open too.
    ExigirPeriodoAberto(Data());
    // A reworked period takes only entries of origin "AA".
    if (SituacaoExercicio(Data()) == tseReelaborado && origem != "AA")
        throw EnField("CODIGOORIGLCTOCTB", "Em períodos Reelaborados, só são permitidos lançamentos com Origem igual a 'AA'.");
    for (const TnLado &lado : Lados()) {
        const QString controle = DaConta(Conta(lado), "TIPOCONTROLECONTABIL").AsString(),
                      livro = "\"" + GetDescrTipoLancamento(tipo) + "\"";
        // An account with no control type or with "LN" takes any kind of entry. Otherwise the two
        // must match: an "LS" account refuses an "LF" entry.
        if (!controle.isEmpty() && controle != "LN" && controle != tipo)
            throw EnField(lado.Campo,
                          Format("Para lançamento %s devemos informar somente contas a %s com o tipo de controle contábil \"Ambos\"%s!\r\n"
                                 "Conta: %d configurada com tipo de controle contábil igual a %s.",
                                 {livro, lado.Nome, tipo == "LN" ? QString() : " ou " + livro, Conta(lado),
                                  GetDescricaoTipoLancamentoConta(controle)}));
    }
    ConfirmarSeTransacaoDifere("TIPOLANCAMENTO", "tipos de lançamentos diferentes");
}

QString TnCtbDMLctoCtb::GetDescricaoTipoLancamentoConta(const QString &tipo)
{
    // Everything but "LN" and "LS" reads as "Fiscal", an empty type included, so callers test for
    // empty first.
    return tipo == "LN" ? "Ambos" : tipo == "LS" ? "Societário" : "Fiscal";
}

void TnCtbDMLctoCtb::ValidarModeloIFRS()
{
    // An empty DATAFINAL means that the model is still in force. This check also runs for imports.
    if (EhOptanteIFRS() && Data()
        && !PegarTemRegistro(
            "OPCAOIFRSMODELO",
            "CODIGOEMPRESA = :EMPRESA and MODELOADOCAO is not null and DATAINICIAL <= :DIA and (DATAFINAL >= :DIA or DATAFINAL is null)",
            {PegarCodigoEmpresa(), Data()}))
        throw EnField("DATALCTOCTB", "Não foi encontrada configuração para o Modelo de Adoção do IFRS no período do lançamento!");
}

bool TnCtbDMLctoCtb::ValidarContaVinculadaGrupoHisLcto() const
{
    const Variant grupo =
        PegarValorCampo("HISTORICOCTB", "CODIGOGRUPOHISTCTB", "CODIGOHISTCTB = :HISTORICO", {Lcto.CODIGOHISTCTB.AsVariant()});
    // The company's own links come first, then those of its standard plan. The first source with
    // rows for these accounts decides and the other isn't read; with no rows in either, any
    // history is accepted.
    for (const char *vinculos : {"PLESPGRHISTCTB V", "CFGEMPRESACTB V join PLPADGRHISTCTB P on P.CODIGOPADRAO = V.CODIGOPADRAO"}) {
        const auto grupos =
            ExecutarSQL(QString("select CODIGOGRUPOHISTCTB from %1 where V.CODIGOEMPRESA = :EMPRESA and CONTACTB in (0, :DEBITO, :CREDITO)")
                            .arg(vinculos),
                        {PegarCodigoEmpresa(), Conta(Debito), Conta(Credito)});
        // Once links exist, a history without a group fails. With groups 3 and 5 linked, a history
        // of group 4 fails too.
        if (!grupos->IsEmpty())
            return !grupo.IsNull() && grupos->Locate("CODIGOGRUPOHISTCTB", grupo);
    }
    return true;
}

bool TnCtbDMLctoCtb::ValidarImportacao()
{
    // Taken out and emptied at once, so the next import starts from zero even when this one is
    // refused below.
    const auto dias = std::exchange(diasImportados, {});
    bool certa = TnCtbDMMovimento::ValidarImportacao();
    if (!certa)
        return false;
    const auto reais = [](double valor) { return Dinheiro(valor); };
    // Totals must balance per company, establishment and day. The loop goes on after a difference,
    // so one run reports every such day: debit 1000 against credit 990 is listed with 10.
    for (const auto &[dia, somas] : dias) {
        const auto &[empresa, estab, data] = dia;
        const auto &[debito, credito] = somas;
        if (RoundValor(debito - credito) == 0)
            continue;
        certa = false;
        // The list of messages is optional. Without it the import is still refused.
        if (MsgImportacao)
            MsgImportacao->Add(ntMsgErro,
                               Format("Diferença em: %s débito %s crédito %s diferença: %s empresa: %d filial: %d",
                                      {data, reais(debito), reais(credito), reais(debito - credito), empresa, estab}));
    }
    return certa;
}

// ---- the window of a limited user

void TnCtbDMLctoCtb::VerificarLimiteUsuario()
{
    if (!UsuarioLimitado())
        return;
    // With a person the limit is asked anew each time; otherwise the dates held in Config are
    // used, which spares a query per entry. The function and the type must name the same source,
    // or the message would show other dates than those tested.
    if (PodeConfigurarVisual())
        VerificaSeEstaDentroLimiteUsu([this](TDateTime data) { return EstaDentroDoLimiteUsu(data); }, tfSemCache);
    else
        VerificaSeEstaDentroLimiteUsu([this](TDateTime data) { return EstaDentroDoLimiteUsuCache(data); }, tfComCache);
}

void TnCtbDMLctoCtb::VerificaSeEstaDentroLimiteUsu(const TFuncVerificaLimite &dentro, TTipoFuncVerificaLimite tipo)
{
    // The dates are passed as a function and read only when asked for. That matters without cache,
    // where they come from the control that does the check.
    VerificarJanela(dentro, [&] { return JanelaUsuario(tipo); });
}

bool TnCtbDMLctoCtb::EstaDentroDoLimiteUsu(TDateTime data) const
{
    return ControleCtbLimiteUsuario().VerificarLimiteUsuario(PegarCodigoEmpresa(), nDMConexao.CodigoUsuario, data);
}

bool TnCtbDMLctoCtb::EstaDentroDoLimiteUsuCache(TDateTime data)
{
    const TnConfigEmpresa &empresa = Config();
    // A limited user with either end missing is refused, not let through.
    if (!empresa.InicioUsuario || !empresa.FimUsuario)
        throw Exception(nCtbSPeriodoLancUsuNaoEspecificado);
    return empresa.InicioUsuario <= data && data <= empresa.FimUsuario;
}

// Gives start and end in this order, which the messages below rely on. Without cache the dates are
// read as they stand in the shared control, and nothing here loads them.
VariantList TnCtbDMLctoCtb::JanelaUsuario(TTipoFuncVerificaLimite tipo)
{
    if (tipo == tfComCache)
        return {Config().InicioUsuario, Config().FimUsuario};
    return {ControleCtbLimiteUsuario().DataInicialLctoUsu, ControleCtbLimiteUsuario().DataFinalLctoUsu};
}

QString TnCtbDMLctoCtb::GetMsgDataForaDoLimite(TTipoFuncVerificaLimite tipo)
{
    return Format(nCtbSDataLctoForaDoLimiteUsu, JanelaUsuario(tipo));
}

QString TnCtbDMLctoCtb::GetMsgDataForaDoLimiteDataAnterior(TDateTime anterior, TTipoFuncVerificaLimite tipo)
{
    // This message takes the earlier date first and then the two ends of the window, so the list
    // is built by hand.
    return Format(nCtbSDataLctoForaDoLimiteUsuData, {anterior, JanelaUsuario(tipo)[0], JanelaUsuario(tipo)[1]});
}

}
