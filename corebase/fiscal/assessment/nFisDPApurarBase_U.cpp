/*
 * Runs the assessment of one tax for one establishment and period as a fixed chain of steps.
 * Executar reads the parameters, checks that the period may be touched, lets the descendant
 * calculate, and then has the debits built, stored, posted to accounting and reported to the task
 * and service portals. The steps share the company, establishment and date fields and the
 * in-memory datasets, so AntesApuracao has to fill and empty them before anything else runs. A
 * step refuses the run by raising an exception, which skips all the later ones.
 */
#include "nFisDPApurarBase_U.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisDMControleEstab_U.h"
#include "nFisSfuncoesBloqueios_U.h"
#include "nFisUtilBaixasAutomaticas_U.h"
#include "nLogDebug.h"
#include "nServicoArquivoMorto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QJsonArray>
#include <QScopeGuard>

using nDMControleUsuario_U::ControleUsuario;
using nFisDMControleEstab_U::ControleEstab;

namespace nFisDPApurarBase_U {
namespace {

constexpr char ProcessoDasOcorrencias[] = "TnFisDPApurarImposto", ClasseContabilizacao[] = "TnFisDPContabilizacaoImposto";
constexpr int ImpostoECF = 71;
enum { ContabilizaDepois = 1, ContabilizaOnLine = 2 };

// For these types ContabilizacaoOnLine looks for entries under the key made by ChaveLctoCtb. The
// list is independent of ParamDoImposto: 45 and ImpostoECF have a posting parameter but are not
// here.
const std::vector<int64_t> ComChaveContabil = {1, 2, 3, 10, 11, 12, 13, 15, 16, 17, 30, 32, 33, 34, 39, 40, 76, 77, 99};
// The parameter that switches on the posting of each tax in the accounting process. A type without
// an entry makes ContabilizarApuracao return without posting.
const std::map<int64_t, const char *> ParamDoImposto = {
    {1, "pContabilizarICMS"},
    {2, "pContabilizarISS"},
    {10, "pContabilizarIPI"},
    {30, "pContabilizarSIMPLES"},
    {32, "pContabilizarLucroRealPISCOFINS"},
    {33, "pContabilizarSSimples"},
    {34, "pContabilizarLucroRealIRPJCSLL"},
    {39, "pContabilizarLucroPresumidoPISCOFINS"},
    {40, "pContabilizarLucroPresumidoIRPJCSLL"},
    {45, "pContabilizarContribPatronal"},
    {ImpostoECF, "pContabilizarECF"},
    {76, "pContabilizarEFD"},
};

}

// Padded to two digits, so 2 gives "IMP02" and 10 gives "IMP10". The clearing process builds its
// key with this same function, and a change of format would stop it from finding entries already
// stored.
QString ChaveLctoCtb(int64_t tipoImposto) { return "IMP" + FormatFloat("00", double(tipoImposto)); }

QString VerificarCreditosVinculados(const QString &tabela, const QString &origem, int64_t empresa, int64_t estab, TDateTime de,
                                    TDateTime ate)
{
    // A tax without a debit table has nothing to look up, so the query is skipped. Situation 1 is
    // the open debit; a null situation doesn't match the <> in SQL and so doesn't refuse the run.
    if (tabela.isEmpty()
        || !PegarTemRegistro(tabela,
                             "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATALCTOCTR between :DE and :ATE "
                             "and CHAVEORIGEM = :ORIGEM and SITUACAODEBITO <> 1",
                             {empresa, estab, de, ate, origem}))
        return {};
    return QString("Apuração cancelada! Existem créditos vinculados no período %1 a %2 no módulo Controle de Tributos")
        .arg(FormatDateTime("dd/mm/yyyy", de), FormatDateTime("dd/mm/yyyy", ate));
}

TnFisDPApurarBase::TnFisDPApurarBase()
{
    NaoCriarTrans = true;
    cdsDebito.FieldDefs = {
        {"CodigoEmpresa", ftLargeint},
        {"CodigoEstab", ftLargeint},
        {"CodigoImposto", ftLargeint},
        {"VariacaoImposto", ftLargeint},
        {"FormaPagamento", ftSmallint},
        {"NumeroQuota", ftSmallint},
        {"DataLctoCtr", ftDate},
        {"DataFinal", ftDate},
        {"AliquotaSF", ftFMTBcd, 18, 2},
        {"BaseCalculo", ftFMTBcd, 18, 2},
        {"BaseCalculoAcum", ftFMTBcd, 18, 2},
        {"ValorDebito", ftFMTBcd, 18, 2},
        {"DataVencimento", ftDate},
        {"FormaDebito", ftSmallint},
        {"SituacaoDebito", ftInteger},
        {"ChaveOrigem", ftString, 35},
        {"CodigoUsuario", ftLargeint},
        {"DataHoraUsuario", ftTimeStamp},
        {"ChaveDebitoFed", ftLargeint},
        {"ObservDebito", ftString, 300},
        {"CodigoPessoa", ftLargeint},
        {"ChaveAcum", ftString, 15},
        {"PrevValorJuros", ftFMTBcd, 18, 2},
        {"PrevValorMulta", ftFMTBcd, 18, 2},
        {"TIPOINSCR", ftInteger},
        {"INSCRFEDERAL", ftString, 18},
        {"Tag", ftString, 100},
    };
    // InserirContabil appends its values by position, so its list must keep the order of these
    // fields.
    cdsContabil.FieldDefs = {{"CodigoEmpresa", ftLargeint},
                             {"CodigoEstab", ftLargeint},
                             {"CodigoTabCtb", ftLargeint},
                             {"DataLctoFis", ftDate},
                             {"ValorLctoFis", ftFloat}};
    cdsDebito.CreateDataSet();
    cdsContabil.CreateDataSet();
}

void TnFisDPApurarBase::DataModuleCreate()
{
    // The statements are prepared here and not in the constructor because PrepararSQLTotal is
    // virtual: called from the constructor it would not reach the descendant.
    TnDMPowerParamMenCal::DataModuleCreate();
    PrepararSQLTotal();
    PrepararSQLApuracao();
    PrepararSQLDebito();
    CarregarCfgConvDOS();
}

void TnFisDPApurarBase::PrepararSQLApuracao()
{
    // Removes the periods that lie wholly within the dates. Assessing 01/01 to 31/03 deletes a
    // stored 01/01 to 31/01, but keeps one from 01/12 to 31/01, which begins earlier.
    sqlDeleteApu = "delete from PERIODOAPURADOFIS where CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab "
                   "and TIPOIMPOSTO = :pTipoImposto and DATAINICIAL >= :pDataInicial and DATAFINAL <= :pDataFinal";
    sqlInsertApu = "insert into PERIODOAPURADOFIS (CodigoEmpresa, CodigoEstab, TipoImposto, DataInicial, DataFinal, CodigoUsuario, "
                   "DataHoraUsuario, TipoApuracao, Atualizado) values (:pCodigoEmpresa, :pCodigoEstab, :pTipoImposto, :pDataInicial, "
                   ":pDataFinal, :pCodigoUsuario, :pDataHora, :pTipoApuracao, '1')";
}

void TnFisDPApurarBase::CarregarCfgConvDOS()
{
    const Variant opcao = PegarValorCampo("OPCAOSISTEMA", "DATALIMITECONVDOS, USACTRCONVDOS", "CHAVE = 1");
    FDataLimiteConvDos = opcao[0].AsDateTime();
    // Without a limit date the conversion rule stays off, whatever USACTRCONVDOS says. With it on,
    // Convertido is true for a period that begins on the limit date or before.
    FUsaCTRConvDos = FDataLimiteConvDos && opcao[1].AsString() == "1";
}

std::optional<TnItemMemCalc> TnFisDPApurarBase::GetItemMemCalcApuracao(double)
{
    nShowMessage("GetItemMemCalcApuracao: Derivar nas apurações");
    return {};
}

void TnFisDPApurarBase::Executar()
{
    // The FOld fields are copied last, so a run that raises leaves those of the previous complete
    // run in place.
    TnDMPowerParamMenCal::Executar();
    AntesApuracao();
    ValidarApuracao();
    ExecutarApuracao();
    DepoisApuracao();
    FOldCodigoEmpresa = CodigoEmpresa;
    FOldCodigoEstab = CodigoEstab;
    FOldDataInicial = DataInicial;
    FOldDataFinal = DataFinal;
}

void TnFisDPApurarBase::AntesApuracao()
{
    // A parameter that the descendant didn't declare counts as 0.
    const auto seTem = [this](const char *nome) { return ParamExists(nome) ? Param(nome).AsInteger() : 0; };
    CodigoEmpresa = Param("pCodigoEmpresa").AsInteger();
    DataInicial = Param("pDataInicial").AsDate();
    DataFinal = Param("pDataFinal").AsDate();
    // From here on the establishment is the one EstabDaApuracao answers for this tax, not the raw
    // parameter.
    CodigoEstab = nFisDMControleApuracao_U::EstabDaApuracao(seTem("pCodigoEstab"), GetTipoImposto());
    CodigoImposto = seTem("pCodigoImposto");
    // pVariacaoImposto is read whenever pCodigoImposto exists, so a descendant that declares the
    // code must declare the variation too.
    VariacaoImposto = ParamExists("pCodigoImposto") ? Param("pVariacaoImposto").AsInteger() : 0;
    // The object can run more than once, and rows left from the previous run would be stored again
    // with the new ones. Datasets that a descendant never opened are passed over.
    for (TnClientDataSet *dados : {&cdsTotal, &cdsTotalDet, &cdsDebito, &cdsContabil})
        if (dados->Active())
            LimparCDS(*dados);
    FServicoDecorrente.Clear();
}

void TnFisDPApurarBase::ValidarApuracao()
{
    // Nothing has been calculated or stored yet, so any of these checks can refuse the run by
    // raising without leaving traces.
    if (QString bloqueio;
        nFisSfuncoes_U::EhPeriodoBloqueado(CodigoEmpresa, CodigoEstab, PegarTipoRotina(), DataInicial, DataFinal, bloqueio))
        throw Exception(bloqueio);
    ServicoArquivoMorto().VerificaPeriodo(CodigoEmpresa, DataInicial, DataFinal);
    if (ChecarFIS())
        ValidarFIS();
    // When paid debits are to be loaded, debits that are no longer open are expected and must not
    // refuse the run.
    if (ChecarCTR() && !ControlarPagoDebito)
        ValidarCTR();
    if (ChecarCTB())
        ValidarCTB();
}

void TnFisDPApurarBase::ValidarFIS() { ControleUsuario().ChecarLimiteUsuarioLctoFis(CodigoEmpresa, CodigoEstab, DataFinal, DataFinal); }

void TnFisDPApurarBase::ValidarCTB()
{
    // The user's accounting limit matters only when this run would post entries.
    if (ContabilizacaoOnLine())
        ControleUsuario().ChecarLimiteUsuarioCtb(CodigoEmpresa, CodigoEstab, DataFinal, DataFinal);
}

void TnFisDPApurarBase::ValidarCTR()
{
    // Debits may be dated outside the assessed period, so their own period is the one checked. If
    // it begins within the converted time the debits are left alone and need no check.
    const auto [de, ate] = PeriodoDebito();
    if (Convertido(de))
        return;
    ControleUsuario().ChecarLimiteUsuarioLctoCtr(CodigoEmpresa, CodigoEstab, de, ate);
    const QString recusa = VerificarCreditosVinculados(GetTabelaDebitoCtr(), GetChaveOrigemCtr(), CodigoEmpresa, CodigoEstab, de, ate);
    if (!recusa.isEmpty())
        throw Exception(recusa);
}

void TnFisDPApurarBase::ExecutarApuracao()
{
    // Descendants calculate in their override, and one that relies on paid debits has to call this
    // version as well.
    if (ControlarPagoDebito)
        CarregarPagoDebito();
}

void TnFisDPApurarBase::DepoisApuracao()
{
    // The occurrences are gathered before storing but closed only after it. If GravarApuracao
    // raises, BaixarOcorrencias isn't reached and the tasks stay open.
    BaixarImpostosApurados();
    if (!Convertido(DataInicial))
        GerarDebito();
    // The split works on the debits that GerarDebito has just added, so it can't come earlier, and
    // it must come before they are stored.
    if (UsaDebitoEmQuota())
        DividirDebitoQuotas();
    {
        // The period is assessed even when its accounting fails.
        const auto esquecer = qScopeGuard(
            [this] { nFisDMControleApuracao_U::ControleApuracao().LimparTipoImposto(CodigoEmpresa, CodigoEstab, GetTipoImposto()); });
        GravarApuracao();
    }
    BaixarOcorrencias();
    SincronizarServicoDecorrenteVyk();
}

void TnFisDPApurarBase::GravarApuracao()
{
    Descontabilizou = false;
    TnTransacao transacao;
    GravarTotal();
    if (ControlarPeriodoApurado)
        GravarPeriodoApurado();
    if (ControlarGravaDebitos)
        GravarDebito();
    if (ControlarGravaOutros)
        GravarOutros();
    transacao.Commit();
    // Told only after the commit, because a rollback would have brought the deleted entries back.
    if (Descontabilizou)
        MsgTree(ntMsgAviso, "Os lançamentos contábeis dos débitos anteriores foram excluídos. Contabilize os novos débitos.", EmpItem);
    if (ControlarContabilizacao && ContabilizacaoOnLine())
        ContabilizarImpostos();
}

void TnFisDPApurarBase::GravarPeriodoApurado()
{
    // These five values fill the delete; the three appended below complete the eight parameters of
    // the insert. Both statements must therefore begin with the same five in the same order.
    // Deleting first lets a repeated assessment replace its period instead of duplicating it.
    VariantList valores = {CodigoEmpresa, CodigoEstab, GetTipoImposto(), DataInicial, DataFinal};
    ExecutarSQLDireto(sqlDeleteApu, valores);
    valores.insert(valores.end(), {nDMConexao.CodigoUsuario, Now(), GetTipoApuracao()});
    ExecutarSQLDireto(sqlInsertApu, valores);
}

// ---- accounting

bool TnFisDPApurarBase::ContabilizacaoOnLine() const
{
    // Posting on line counts once its start date has been reached: with a start on 15/03, a period
    // ending 31/03 is posted and one ending 28/02 isn't. Posting later counts only if the period
    // already has entries of this tax. Any other setting means no posting.
    const int64_t contabiliza = ControleEstab().AsInteger(CodigoEmpresa, CodigoEstab, "Contabiliza"), tipo = GetTipoImposto();
    if (contabiliza == ContabilizaOnLine)
        return ControleEstab().AsDate(CodigoEmpresa, CodigoEstab, "DataInicialContabiliza") <= DataFinal;
    if (contabiliza != ContabilizaDepois)
        return false;
    // Who posts later still wants entries that exist to follow. Lucro Presumido was one assessment before it became two.
    const QString origem = InIntArray(tipo, ComChaveContabil) ? ChaveLctoCtb(tipo) : QString("");
    // An entry belongs to the establishment it came from, and to the one it was posted in when no
    // origin is recorded. Types 39 and 40 also accept the older key "IMP31"; for the others the
    // second value repeats the first, which keeps the parameter count fixed.
    return PegarTemRegistro(
        "LCTOCTB",
        "CODIGOEMPRESA = :EMPRESA and coalesce(CODIGOESTABORI, CODIGOESTAB) = :ESTAB and DATALCTOCTB between :DE and :ATE "
        "and CHAVEORIGEM in (:ORIGEM, :ANTIGA)",
        {CodigoEmpresa, CodigoEstab, DataInicial, DataFinal, origem, tipo == 39 || tipo == 40 ? ChaveLctoCtb(31) : origem});
}

void TnFisDPApurarBase::ContabilizarImpostos()
{
    // The assessment is already committed here, so the cause goes to the log and the user is told
    // that only the posting failed. The new exception also ends DepoisApuracao: the tasks aren't
    // closed and the services aren't synchronised in that run.
    try {
        TnTransacao transacao;
        ContabilizarApuracao();
        transacao.Commit();
    } catch (const std::exception &erro) {
        LogDebug(MensagemDe(erro));
        throw Exception(
            "Apurado impostos com sucesso. A contabilização dos valores foi cancelada, favor entrar em contato com o Suporte Fiscal.");
    }
}

void TnFisDPApurarBase::ContabilizarApuracao()
{
    const auto imposto = ParamDoImposto.find(GetTipoImposto());
    if (imposto == ParamDoImposto.end())
        return;
    if (!contabilizacao)
        contabilizacao = ExigirDMNovo<TnDMPowerParam>(ClasseContabilizacao);
    // The process is created once and kept for later runs, so its parameters are cleared before
    // new ones are set.
    contabilizacao->LimparParamsINI();
    const std::pair<const char *, Variant> parametros[] = {
        {"pCodigoEmpresa", CodigoEmpresa},
        {"pCodigoEstab", CodigoEstab},
        {"pDataInicial", DataInicial},
        {"pDataFinal", DataFinal},
        {"pChave", "0"},
        {"pIndividual", "0"},
        {"pGravarLctoCtb", "1"},
        {"pCorrecaoErro", "0"},
    };
    for (const auto &[nome, valor] : parametros)
        contabilizacao->Param(nome) = valor;
    // This tax also passes on the establishment parameter as it was given, beside the CodigoEstab
    // resolved in AntesApuracao.
    if (imposto->first == ImpostoECF)
        contabilizacao->Param("pCodigoEstabSelecao") = Param("pCodigoEstab").AsString();
    contabilizacao->Param("pDescontaMesesAnt") = GetDescontaMesesAnt() == 1 ? "1" : "0";
    contabilizacao->Param(imposto->second) = "1";
    contabilizacao->Executar();
}

void TnFisDPApurarBase::InserirContabil(double valor, int64_t tabela)
{
    // Each value is dated on the last day of the period.
    cdsContabil.AppendRecord({CodigoEmpresa, CodigoEstab, tabela, DataFinal, valor});
}

// ---- tasks and portal

void TnFisDPApurarBase::BaixarImpostosApurados()
{
    TControleBaixasAutomaticas &controle = ControleBaixasAutomaticas(ProcessoDasOcorrencias);
    // Emptied even when the tasks are switched off, because BaixarOcorrencias runs in either case
    // and must not act on the filters of an earlier run.
    controle.LimparListaFiltros();
    if (!KofaLigado())
        return;
    const auto impostos = nFisUtilBaixasAutomaticas_U::TUtilBaixasAutoFactory::CreateUtilImposto(GetTipoImposto(), CodigoEmpresa,
                                                                                                 CodigoEstab, DataInicial, DataFinal);
    impostos->IncluirFiltros(controle);
    for (const QString &erro : impostos->GetErros())
        MsgTree(ntMsgAviso, erro, EmpItem);
}

void TnFisDPApurarBase::BaixarOcorrencias()
{
    // The assessment is stored by now, so a failure here is reported as a warning and the
    // synchronisation still follows.
    try {
        ControleBaixasAutomaticas(ProcessoDasOcorrencias).BaixarOcorrencias();
    } catch (const std::exception &erro) {
        MsgTree(ntMsgAviso, "Não foi possível baixar as ocorrências no nKofa: " + MensagemDe(erro), EmpItem);
    }
}

void TnFisDPApurarBase::GerarServicoDecorrenteVyk(TDateTime competencia)
{
    // Takes FDataVencimento as it stands at the call, so the due date has to be loaded before.
    if (GerarServicoDecorrente())
        FServicoDecorrente.Add(
            {GetRelatorioID(), CodigoEmpresa, CodigoEstab, competencia, GetComplemento(), CodigoImposto, FDataVencimento});
}

void TnFisDPApurarBase::SincronizarServicoDecorrenteVyk()
{
    if (!GerarServicoDecorrente() || !FServicoDecorrente.PodeSincronizar())
        return;
    // The node is kept because the callback below hangs the answer for each service under it.
    FNodeSincVyk = &MsgTree(ntMsgInformacao, "Sincronização Tolvena", GetTreeNodeApuracao());
    Progresso().ConfigurarProgressoParcial(0, FServicoDecorrente.Count(), "Sincronizando Tolvena, Aguarde...");
    FServicoDecorrente.Sincronizar([this](int64_t, int64_t, const QJsonObject &, const QString &mensagem, bool sucesso,
                                          const QJsonArray &erros) { TratarRetornoSincronizacao(mensagem, sucesso, erros); });
}

void TnFisDPApurarBase::TratarRetornoSincronizacao(const QString &mensagem, bool sucesso, const QJsonArray &erros)
{
    // Failed answers advance the progress as well, so that it can reach the count set before the
    // synchronisation.
    Progresso().IncProgressoParcial();
    MsgTree(sucesso ? ntMsgConfirmacao : ntMsgIncosistencia, mensagem, FNodeSincVyk);
    if (!sucesso)
        for (const auto &erro : erros)
            MsgTree(ntMsgIncosistencia, erro.toString(), FNodeSincVyk);
}

}
