/*
 * Runs a whole import from start to end: it validates the token, downloads and imports entry by
 * entry, and then recalculates what depends on the imported fiscal documents. The groups asked for
 * stay in listaDados, while parametros.GRUPODADOS holds just the entry at hand. The downloader
 * fills the lists in parametros and the importer is built from the same record, so BaixarArquivos
 * must come before RealizarImportacao. An exception up to there ends the run without the closing
 * steps; inside those steps failures become messages.
 */
#include "nDrelmAPIController_U.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nDrelmAPIControleTotalizador_U.h"
#include "nDrelmAPIDados_U.h"
#include "nDrelmAPIFuncoes_U.h"
#include "nDrelmAPIImportarDados_U.h"
#include "nDrelmAPIMensagens.h"
#include "nEstadoImportacao.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtil.h"
#include <QScopedValueRollback>

using namespace nControleMensagem;

namespace nDrelmAPI {

TnDrelmAPIController::TnDrelmAPIController(const TRecordParametrosDrelm &pedidos) : parametros(pedidos), listaDados(pedidos.GRUPODADOS)
{
    // Fresh lists detach this run from whatever the caller's record holds, so ids and file names
    // noted by an earlier run can't make this one skip items.
    const TRecordParametrosDrelm novos;
    parametros.LstDadosArquivo = novos.LstDadosArquivo;
    parametros.LstDadosArquivosXML = novos.LstDadosArquivosXML;
    parametros.Recebidos = novos.Recebidos;
}

void TnDrelmAPIController::Executar()
{
    // The flag returns to its earlier value on every way out, an exception included.
    const QScopedValueRollback emCurso(FEhImportacaoDrelm, true);
    AntesProcessar();
    ProcessarIntegracaoDrelm();
    DepoisProcessar();
}

void TnDrelmAPIController::AntesProcessar()
{
    ControleMensagem().LimparListaMensagem();
    if (TnDrelmAPIBase::EhHomologacao())
        ControleMensagem().AddInformacao("Processo em ambiente de homologação.", "Ambiente");
    ValidarToken();
    DrelmControleTotalizador().LimparTotais();
}

void TnDrelmAPIController::ProcessarIntegracaoDrelm()
{
    for (const QString &entrada : listaDados) {
        parametros.GRUPODADOS = SepararNomes(entrada);
        BaixarArquivos();
        RealizarImportacao();
    }
}

void TnDrelmAPIController::DepoisProcessar()
{
    GerarTotalPorNatureza();
    AjustarNotaCancelada();
    if (!EhCloud())
        DrelmControleTotalizador().AtualizarWidgetContainer();
}

void TnDrelmAPIController::ValidarToken() { TnDrelmAPIToken().ValidarToken(); }
void TnDrelmAPIController::BaixarArquivos() { TnDrelmAPIDados(parametros).BaixarArquivos(); }
void TnDrelmAPIController::RealizarImportacao() { TnDrelmAPIImportarDados(parametros).ImportarDados(); }

// Reads listaDados, since after the loop GRUPODADOS holds only the last entry. Groups 200 and 201
// give "1;2;"; groups without fiscal documents add nothing, and an empty result skips both closing
// steps.
QString TnDrelmAPIController::Movimentos() const
{
    QString movimentos;
    for (const TnGrupoDados grupo : TnDrelmAPIFuncoes::SepararGrupos(listaDados))
        movimentos += grupo == GrupoEntradas ? "1;" : grupo == GrupoSaidas ? "2;" : "";
    return movimentos;
}

void TnDrelmAPIController::Rodar(TnDMPowerParam &processo, const QString &parametro, const QString &valor, TDateTime de,
                                 TDateTime ate) const
{
    // While this lives, messages go to the process's own list; the caller decides whether to copy
    // them to the run's.
    const TnDesvioMensagens desvio(processo.Mensagens);
    processo.LimparParamsINI();
    processo.Param("pCodigoEmpresa") = parametros.CODIGOEMPRESA;
    processo.Param("pCodigoEstab") = parametros.CODIGOESTAB;
    processo.Param("pDataInicial") = de;
    processo.Param("pDataFinal") = ate;
    processo.Param(parametro) = valor;
    processo.Executar();
}

void TnDrelmAPIController::GerarTotalPorNatureza()
{
    if (Movimentos().isEmpty())
        return;
    const auto titulo = [](TnTipoMensagem tipo) { return GarantirNode(tipo, "Gerar Totais por Natureza", {}, "GerarTotalCFOP"); };
    try {
        // One transaction spans all the months, and Commit is reached only when each of them has
        // run. From 15 January to 10 March the loop runs January, February and March, each from
        // its first to its last day.
        TnTransacao transacao;
        const auto processo = ExigirDMNovo<TnDMPowerParam>("TnFisDPGerarTotalCFOP");
        // Totals are kept by whole months, whatever was downloaded of them.
        for (TDateTime mes = StartOfTheMonth(parametros.DATAINICIAL); mes <= parametros.DATAFINAL; mes = IncMonth(mes))
            Rodar(*processo, "pGravarTotal", "1", mes, EndOfTheMonth(mes).Data());
        transacao.Commit();
        ControleMensagem().AddConfirmacao("Processo executado", titulo(ntMsgConfirmacao));
    } catch (const std::exception &erro) {
        ControleMensagem().AddErro(MensagemDe(erro), titulo(ntMsgErro));
    }
    AtualizarDM("TnFisDMConsultaTotalCFOP");
}

void TnDrelmAPIController::AjustarNotaCancelada() { AjustarNotaCancelada(Movimentos()); }

void TnDrelmAPIController::AjustarNotaCancelada(const QString &movimentos)
{
    static constexpr char classe[] = "TnFisDPAjustaNotaCancelada";
    if (movimentos.isEmpty())
        return;
    if (!ProcurarClasse(classe))
        return AvisarFalta("As notas canceladas não foram ajustadas", classe);
    const auto titulo = [](TnTipoMensagem tipo) { return GarantirNode(tipo, "Ajustar Notas Canceladas", {}, "AjustaNotaCancelada"); };
    try {
        const auto processo = ExigirDMNovo<TnDMPowerParam>(classe);
        // The form is created before Rodar sets the parameters, because creating it later could
        // overwrite them with stored values.
        processo->CriarForm();
        Rodar(*processo, "pMovimento", movimentos, parametros.DATAINICIAL, parametros.DATAFINAL);
        CopiarMensagens(processo->Mensagens, titulo(ntMsgConfirmacao));
    } catch (const std::exception &erro) {
        ControleMensagem().AddErro(MensagemDe(erro), titulo(ntMsgErro));
    }
}

}
