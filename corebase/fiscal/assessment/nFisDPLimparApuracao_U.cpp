/*
 * Deletes the stored assessments of one tax between two dates, with their totals, debits and
 * accounting entries, and cancels the protocols of those debits. Executar reads the parameters,
 * asks for confirmation and loads the assessed periods grouped by establishment; Percorrer then
 * checks each establishment and clears it in ranges of neighbouring periods. Each range has a
 * transaction of its own, so an error or a cancellation leaves the ranges already cleared as they
 * are. EmpItem is the message node that all reports hang on: it moves to the heading of each
 * company during the walk and is put back afterwards. The accounting statements must be prepared
 * before the walk, since the checks already use them.
 */
#include "nFisDPLimparApuracao_U.h"
#include "nConfirma.h"
#include "nCtrSFuncoes_U.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisDMControleEstab_U.h"
#include "nFisDPApurarBase_U.h"
#include "nFisSfuncoesBloqueios_U.h"
#include "nFisUtilBaixasAutomaticas_U.h"
#include "nSQLTexto.h"
#include "nServicoArquivoMorto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QScopeGuard>

using nDMControleUsuario_U::ControleUsuario;
using nFisDMControleApuracao_U::ControleApuracao;

namespace nFisDPLimparApuracao_U {
namespace {

enum { ICMS = 1, ISSQN = 2, IPI = 10, SubTribut = 13, DIFALFCP = 77 };

constexpr char nCtbSAtencaoLimpaLcto[] = "Atenção! Os lançamentos contábeis gerados pela apuração também serão excluídos.";
constexpr char nFisSApuracaoBloqueada[] = "A apuração deste período está bloqueada.";

// The placeholders are filled by position, in the order of the list that Excluir passes to
// ExcluirCtbDosDebitos.
constexpr char DebitosDaOrigem[] = "CODIGOEMPRESA = ? and CODIGOESTAB = ? and DATALCTOCTR between ? and ? and CHAVEORIGEM = ?";

QString Dia(TDateTime data) { return FormatDateTime("dd/mm/yyyy", data); }

bool Contabiliza(int64_t empresa, int64_t estab)
{
    // Both settings count, because an establishment that posts later can have entries of the
    // assessment too.
    return InIntArray(nFisDMControleEstab_U::ControleEstab().AsInteger(empresa, estab, "Contabiliza"), {1, 2});
}

/// The periods of a tax that is assessed with ICMS go once their totals are gone; later ones may be marked as out of date.
void LimparSemTotais(int tipoImposto, int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    ControleApuracao().ProcurarApuracao(empresa, estab, tipoImposto, ate, false);
    ControleApuracao().LimparApuracaoBD(empresa, estab, tipoImposto, de, ate, nprMensal);
}

}

// One establishment with its periods in order of their start, as the query delivers them.
struct TnFisDPLimparApuracao::TnFilial {
    int64_t Empresa, Estab;
    QString NomeEmpresa, Apelido;
    std::vector<TnPeriodo> Periodos;
};

void TnFisDPLimparApuracao::Executar()
{
    TnDMPowerParam::Executar();
    // The node belongs to the caller, so the pointer is dropped on every way out and a later run
    // can't report under an old one.
    const auto soltar = qScopeGuard([this] { EmpItem = nullptr; });
    LerParametros();
    TnTreeNode *const topo = EmpItem;
    // Without a form the list is neither emptied here nor processed at the end;
    // ReabrirBaixasImpostos just adds its filters to it.
    if (Form())
        ControleBaixasAutomaticas().LimparListaFiltros();
    ControleBaixasAutomaticas().Processo = ClassName();
    if (Form()
        && !ConfirmaSemVolta(QString("%1\r\nDeseja realmente efetuar a limpeza da apuração do %2 desta(s) Empresa(s) e Filial(is)?")
                                 .arg(nCtbSAtencaoLimpaLcto, FTipoImpostoMsg))) {
        MsgTree(ntMsgAviso, "Cancelado!", topo);
        return;
    }

    // Runs on every exit from here on, a cancelled walk included, because ranges already cleared
    // have tasks to reopen. A refusal at the question above returns before this guard exists.
    // Guards end in reverse order, so this one still has a node to report under before soltar
    // drops it.
    const auto reabrir = qScopeGuard([this, topo] {
        EmpItem = topo;
        if (Form())
            Reabrir([this] { ControleBaixasAutomaticas().ReabrirOcorrencias(); });
    });
    PrepararSQLCtb();
    const TnTempo inicio = TempoInicio();
    const std::vector<TnFilial> filiais = LerFiliais();
    try {
        Percorrer(filiais);
        MsgTree(ntMsgAviso,
                filiais.empty() ? QString("Não existe apuração de %1 para ser excluída!").arg(FTipoImpostoMsg) : "Operação Concluída!",
                topo);
    } catch (const EAbort &) {
        // Cancelling stops the walk, but ranges committed before it stay deleted. The message goes
        // to topo because EmpItem may stand on the heading of a company.
        MsgTree(ntMsgAviso, "Cancelado!", topo);
    }
    MsgTree(ntMsgInformacao, "Tempo decorrido: " + TempoFinal(inicio), topo);
}

void TnFisDPLimparApuracao::LerParametros()
{
    // Both filters become pieces of the query in GetSqlPeriodoApurado, so their prefix P must
    // match its alias of PERIODOAPURADOFIS.
    CodigoEmpresas = FiltroInclusion("P.CODIGOEMPRESA", Param("pCodigoEmpresa").AsString());
    CodigoEstabs = FiltroInclusion("P.CODIGOESTAB", Param("pCodigoEstab").AsString());
    // Assigns and tests at once: a date that isn't filled in raises. Equal dates are accepted and
    // clear what began on that day.
    if (!(DataInicial = Param("pDataInicial").AsDate()))
        throw EnParam("pDataInicial", "Data Inicial não informada!");
    if (!(DataFinal = Param("pDataFinal").AsDate()))
        throw EnParam("pDataFinal", "Data Final não informada!");
    if (DataInicial > DataFinal)
        throw EnParam("pDataFinal", "Data Final não pode ser menor que a data inicial!");
    const int64_t tipo = PegarTipoImposto();
    // Any other tax leaves the text empty, and the messages then name none.
    FTipoImpostoMsg = tipo == ICMS ? "ICMS" : tipo == ISSQN ? "ISSQN" : tipo == IPI ? "IPI" : "";
}

QString TnFisDPLimparApuracao::GetSqlPeriodoApurado() const
{
    // Periods are chosen by their start alone. For 01/01 to 31/01, a period from 01/01 to 31/03 is
    // taken and one from 01/12 to 31/01 isn't. The order is needed by LerFiliais, which groups
    // neighbouring rows, and by LimparFilial, which joins neighbouring periods.
    return "select E.CODIGOEMPRESA, F.CODIGOESTAB, E.NOMEEMPRESA, F.APELIDOESTAB, P.DATAINICIAL, P.DATAFINAL from PERIODOAPURADOFIS P "
           "join EMPRESA E on (P.CODIGOEMPRESA = E.CODIGOEMPRESA) join ESTAB F on (P.CODIGOEMPRESA = F.CODIGOEMPRESA and P.CODIGOESTAB = F.CODIGOESTAB) "
           "where TIPOIMPOSTO = :pTipoImposto and P.DATAINICIAL between :pDataInicial and :pDataFinal "
        + CodigoEmpresas + CodigoEstabs + " order by P.CODIGOEMPRESA, P.CODIGOESTAB, P.DATAINICIAL";
}

QString TnFisDPLimparApuracao::GetChaveLctoCtb() const { return nFisDPApurarBase_U::ChaveLctoCtb(PegarTipoImposto()); }

auto TnFisDPLimparApuracao::LerFiliais() const -> std::vector<TnFilial>
{
    std::vector<TnFilial> filiais;
    for (const auto linha = ExecutarSQL(GetSqlPeriodoApurado(), {PegarTipoImposto(), DataInicial, DataFinal}); !linha->Eof();
         linha->Next()) {
        const int64_t empresa = linha->Fields(0).AsInteger(), estab = linha->Fields(1).AsInteger();
        // A new group starts when the company or the establishment differs from the last row. Rows
        // out of order would split one establishment into several groups, each checked and cleared
        // apart.
        if (filiais.empty() || filiais.back().Empresa != empresa || filiais.back().Estab != estab)
            filiais.push_back({empresa, estab, linha->Fields(2).AsString(), linha->Fields(3).AsString(), {}});
        filiais.back().Periodos.push_back({linha->Fields(4).AsDateTime(), linha->Fields(5).AsDateTime()});
    }
    return filiais;
}

bool TnFisDPLimparApuracao::btnCancelarClick() const
{
    return Confirma("Deseja realmente cancelar a limpeza da apuração " + FTipoImpostoMsg);
}

void TnFisDPLimparApuracao::Percorrer(const std::vector<TnFilial> &filiais)
{
    TnFraProgresso &progresso = Andamento();
    // The handler found here is saved before it is replaced and given back on every exit, because
    // the new one holds this object and must not outlive the walk.
    const auto devolver = qScopeGuard([&, anterior = progresso.OnCancelar] { progresso.OnCancelar = anterior; });
    progresso.OnCancelar = [this] { return btnCancelarClick(); };
    progresso.MostrarMultiplo();
    progresso.ConfigurarBtnCancel(true);
    progresso.ConfigurarProgressoTotal(0, int(filiais.size()));

    TnTreeNode *const topo = EmpItem;
    // Starts empty so that the first company gets a heading too. The exchange below stores the
    // current company and compares the previous one: establishments 1/1, 1/2 and 2/1 give headings
    // at the first and the third.
    std::optional<int64_t> empresa;
    for (const TnFilial &filial : filiais) {
        const QString titulo = FormatFloat("0000", double(filial.Empresa)) + " - " + filial.NomeEmpresa;
        progresso.IncProgressoTotal(titulo);
        if (std::exchange(empresa, filial.Empresa) != filial.Empresa)
            EmpItem = &MsgTree(ntMsgConfirmacao, titulo, topo);
        // An impediment skips this establishment alone; the walk goes on with the next.
        if (const QString motivo = Impedimento(filial); motivo.isEmpty())
            LimparFilial(filial);
        else
            Erro(motivo);
    }
}

void TnFisDPLimparApuracao::Erro(const QString &texto)
{
    MsgTree(ntMsgErro, texto, EmpItem);
    // Marks the heading of the company as well, so the error shows without opening its messages.
    EmpItem->ImageIndex = ntMsgErro;
}

// Returns the first reason against clearing the establishment, or an empty text when there is
// none. Each later check runs only while no reason was found, which also saves its query.
QString TnFisDPLimparApuracao::Impedimento(const TnFilial &filial) const
{
    const int64_t empresa = filial.Empresa, estab = filial.Estab;
    // A period that begins between the dates goes as a whole.
    TDateTime ate = DataFinal;
    // With a final date of 31/01 and a period from 01/01 to 31/03, the checks below reach to
    // 31/03, as the deletion will.
    for (const TnPeriodo &periodo : filial.Periodos)
        ate = std::max(ate, periodo.DataFinal);

    try { // what was assessed could not be assessed again
        ServicoArquivoMorto().VerificaPeriodo(empresa, DataInicial, ate);
    } catch (const Exception &erro) {
        return erro.Message();
    }
    QString motivo = ControleUsuario().VerificarLimiteUsuarioLctoFis(empresa, estab, DataInicial, ate);
    if (motivo.isEmpty() && ControleApuracao().ProcurarApuracao(empresa, estab, PegarTipoImposto(), DataFinal, false))
        motivo =
            QString("Não é possível efetuar a limpeza da apuração do %1, existem apurações superiores a data final.").arg(FTipoImpostoMsg);
    if (motivo.isEmpty() && !PegarTabelaDebitoCtr().isEmpty())
        motivo = ControleUsuario().VerificarLimiteUsuarioLctoCtr(empresa, estab, DataInicial, ate);
    if (motivo.isEmpty())
        motivo = nFisDPApurarBase_U::VerificarCreditosVinculados(PegarTabelaDebitoCtr(), PegarChaveOrigem(empresa, estab), empresa, estab,
                                                                 DataInicial, ate);
    // The user's accounting limit is asked only when there are entries to delete. The count uses
    // the same conditions as the deletion, so both speak of the same rows.
    if (motivo.isEmpty() && Contabiliza(empresa, estab)
        && ExecutarSQL(nSQLDataSetCTBCk, {empresa, estab, DataInicial, ate})->Fields(0).AsInteger() != 0)
        motivo = ControleUsuario().VerificarLimiteUsuarioCtb(empresa, estab, DataInicial, ate);
    return motivo;
}

bool TnFisDPLimparApuracao::EhPeriodoApuracaoBloqueado(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const
{
    return nFisSfuncoes_U::EhPeriodoBloqueado(empresa, estab, PegarTipoRotina(), de, ate);
}

void TnFisDPLimparApuracao::LimparFilial(const TnFilial &filial)
{
    // The unblocked periods seen so far and not yet cleared, joined into one range. With January,
    // February and April free and March blocked, the ranges are 01/01 to 28/02 and 01/04 to 30/04,
    // with March reported between them.
    std::optional<TnPeriodo> faixa;
    const auto limpar = [&] {
        // The exchange empties the range before it is cleared, so it can't be cleared twice, and a
        // call without a pending range does nothing.
        if (const auto pendente = std::exchange(faixa, {}))
            LimparFaixa(filial, pendente->DataInicial, pendente->DataFinal);
    };
    for (const auto &[de, ate] : filial.Periodos) {
        if (EhPeriodoApuracaoBloqueado(filial.Empresa, filial.Estab, de, ate)) {
            limpar();
            Erro(QString("Limpando apuração de %1 à %2. %3").arg(Dia(de), Dia(ate), nFisSApuracaoBloqueada));
        } else {
            // Keeps the start of the first period and takes the end of the latest.
            faixa = TnPeriodo{faixa ? faixa->DataInicial : de, ate};
        }
    }
    // The last range has no blocked period after it to close it.
    limpar();
}

void TnFisDPLimparApuracao::LimparFaixa(const TnFilial &filial, TDateTime de, TDateTime ate)
{
    // Stands outside the try, so that a cancellation ends the whole walk and isn't reported as the
    // error of this one range.
    Andamento().IncProgressoParcial(filial.Apelido, 0); // ends the walk when the person has asked for it
    int64_t excluidos = 0;
    // A refusal at the protocol question is raised as an exception and handled like a failed
    // deletion: this range is reported and left alone, and the walk continues.
    try {
        // Asked first: no transaction stays open while a person thinks.
        if (const auto itens = LerProtocolos(filial.Empresa, filial.Estab, de, ate);
            itens && !itens->IsEmpty()
            && !ConfirmaSemVolta(
                "Atenção, estes débitos já foram protocolados!\r\nCom a limpeza todos os respectivos protocolos serão cancelados, deseja continuar?"))
            throw Exception("Processo cancelado pelo usuário!");
        TnTransacao transacao;
        excluidos = Excluir(filial.Empresa, filial.Estab, de, ate);
        transacao.Commit();
    } catch (const std::exception &erro) {
        MsgTree(ntMsgErro, filial.Apelido + ": Erro na exclusão dos registros.\r\n" + MensagemDe(erro), EmpItem);
        // Leaves before Reabrir, since the tasks of a range that is still assessed must stay
        // closed.
        return;
    }
    MsgTree(ntMsgConfirmacao,
            Format("%s: Limpando apuração de %s à %s: Foram excluídos %d registros.", {filial.Apelido, Dia(de), Dia(ate), excluidos}),
            EmpItem);
    Reabrir([&] { ReabrirBaixasImpostos(filial.Empresa, filial.Estab, de, ate); });
}

int64_t TnFisDPLimparApuracao::Excluir(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    // An empty statement deletes nothing and counts as 0, which serves taxes without one of these
    // tables. The others all take the same four values in this order.
    const auto excluir = [&](const QString &sql) { return sql.isEmpty() ? 0 : ExecutarSQLDireto(sql, {empresa, estab, de, ate}); };
    PrepararSQLs(empresa, estab);
    // Forgets what is held about the tax on failure too, so that later questions don't get an
    // answer from before the deletion.
    const auto esquecer = qScopeGuard([&] { ControleApuracao().LimparTipoImposto(empresa, estab, PegarTipoImposto()); });
    // Goes before the totals that the details belong to, and isn't added to the number reported to
    // the user.
    excluir(nSQLDataSetTOTALDET);
    int64_t excluidos = excluir(nSQLDataSetTOTAL);
    excluidos += LimparApuracaoEspecifico(empresa, estab, de, ate);
    excluidos += excluir(nSQLDataSetPERAPUFIS);
    LimparProtocolos(empresa, estab, de, ate); // found through the debits
    // Also finds its entries through the debits, so it must run before the debits are deleted.
    nCtrSFuncoes_U::ExcluirCtbDosDebitos(PegarTabelaDebitoCtr(), DebitosDaOrigem,
                                         {empresa, estab, de, ate, PegarChaveOrigem(empresa, estab)});
    excluidos += excluir(nSQLDataSetDEBITO);
    if (Contabiliza(empresa, estab))
        excluidos += excluir(nSQLDataSetCTB);
    // These two are assessed along with ICMS, so their periods have to go with it. They aren't
    // added to the count.
    if (PegarTipoImposto() == ICMS) {
        LimparApuracaoSubTribut(empresa, estab, de, ate);
        LimparApuracaoDIFALFCP(empresa, estab, de, ate);
    }
    return excluidos;
}

void TnFisDPLimparApuracao::PrepararSQLs(int64_t empresa, int64_t estab)
{
    const auto excluir = [](const QString &tabela, const QString &data, const QString &condicao = {}) {
        return TemDados("delete from ", tabela,
                        " where CODIGOEMPRESA = :pCodigoEmpresa and CODIGOESTAB = :pCodigoEstab and " + data
                            + " between :pDataInicial and :pDataFinal" + TemDados(" and ", condicao));
    };
    // Built anew for each range because the table names and the origin key are asked per company
    // and establishment. The tax type and the key are written into the text, which leaves every
    // deletion with the same four parameters.
    nSQLDataSetTOTAL = excluir(PegarTabelaTotal(empresa, estab), "DATATOTAL");
    nSQLDataSetTOTALDET = excluir(PegarTabelaTotalDet(empresa, estab), "DATATOTAL");
    nSQLDataSetPERAPUFIS = excluir("PERIODOAPURADOFIS", "DATAINICIAL", "TIPOIMPOSTO = " + ValorParaSQL(PegarTipoImposto()));
    nSQLDataSetDEBITO = excluir(PegarTabelaDebitoCtr(), "DATALCTOCTR", "CHAVEORIGEM = " + ValorParaSQL(PegarChaveOrigem(empresa, estab)));
    sqlUpdateProtocolo = "update PROTOCOLOITEM set CANCELADO = '1' where CODIGOPROTOCOLO = :pCodigoProtocolo and SEQITEMPRO = :pSeq";
}

void TnFisDPLimparApuracao::PrepararSQLCtb()
{
    // An entry is that of the establishment it came from, wherever it was posted.
    const QString lancamentos =
        "from LCTOCTB where CODIGOEMPRESA = :pCodigoEmpresa and coalesce(CODIGOESTABORI, CODIGOESTAB) = :pCodigoEstab "
        "and DATALCTOCTB between :pDataInicial and :pDataFinal and CHAVEORIGEM = "
        + ValorParaSQL(GetChaveLctoCtb());
    // One text serves the deletion and the count, so Impedimento counts exactly what Excluir would
    // delete. It depends on the tax alone and is therefore made once per run.
    nSQLDataSetCTB = "delete " + lancamentos;
    nSQLDataSetCTBCk = "select count(CHAVELCTOCTB) " + lancamentos;
}

std::unique_ptr<TnClientDataSet> TnFisDPLimparApuracao::LerProtocolos(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate) const
{
    // A tax without a debit table has no protocols either; callers must test for the null result
    // before reading it.
    if (PegarTabelaDebitoCtr().isEmpty())
        return {};
    // Items already cancelled are left out, so they neither raise the question again nor get
    // updated twice. The list is read once to ask the user and once more inside the transaction to
    // cancel.
    return ExecutarSQL(
        "select ITM.CODIGOPROTOCOLO, ITM.SEQITEMPRO from PROTOCOLOITEM ITM join " + PegarTabelaDebitoCtr()
            + " DEB on ITM.CODIGOPROTOCOLO = DEB.CODIGOPROTOCOLO and ITM.CODIGOIMPOSTO = DEB.CODIGOIMPOSTO "
              "and ITM.VARIACAOIMPOSTO = DEB.VARIACAOIMPOSTO where DEB.CODIGOEMPRESA = :EMPRESA and DEB.CODIGOESTAB = :ESTAB "
              "and DEB.DATALCTOCTR between :DE and :ATE and DEB.CHAVEORIGEM = :ORIGEM and ITM.CANCELADO <> '1' order by 1, 2",
        {empresa, estab, de, ate, PegarChaveOrigem(empresa, estab)});
}

void TnFisDPLimparApuracao::LimparProtocolos(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    for (const auto itens = LerProtocolos(empresa, estab, de, ate); itens && !itens->Eof(); itens->Next())
        ExecutarSQLDireto(sqlUpdateProtocolo, {itens->Fields(0).AsVariant(), itens->Fields(1).AsVariant()});
}

void TnFisDPLimparApuracao::LimparApuracaoSubTribut(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    LimparSemTotais(SubTribut, empresa, estab, de, ate);
}

void TnFisDPLimparApuracao::LimparApuracaoDIFALFCP(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    LimparSemTotais(DIFALFCP, empresa, estab, de, ate);
}

void TnFisDPLimparApuracao::ReabrirBaixasImpostos(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    if (!KofaLigado())
        return;
    const auto impostos =
        nFisUtilBaixasAutomaticas_U::TUtilBaixasAutoFactory::CreateUtilImposto(PegarTipoImposto(), empresa, estab, de, ate);
    // Only gathers the filters of the cleared range. The reopening itself happens at the end of
    // Executar, once for all ranges.
    impostos->IncluirFiltros(ControleBaixasAutomaticas());
    for (const QString &erro : impostos->GetErros())
        MsgTree(ntMsgAviso, erro, EmpItem);
}

/// The periods stay cleared when their tasks can't be reopened.
void TnFisDPLimparApuracao::Reabrir(const std::function<void()> &acao)
{
    // Executar calls this from a scope guard, where an exception that escaped would end the
    // program, so errors become messages here.
    try {
        acao();
    } catch (const std::exception &erro) {
        MsgTree(ntMsgErro, "Não foi possível reabrir as ocorrências no nKofa: " + MensagemDe(erro), EmpItem);
    }
}

}
