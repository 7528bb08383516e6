#include "nControleMensagem.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nDrelmAPIControleTotalizador_U.h"
#include "nDrelmAPIController_U.h"
#include "nDrelmAPIFuncoes_U.h"
#include "nDrelmAPIImportarDados_U.h"
#include "nDrelmAPIParametros.h"
#include "nEstadoImportacao.h"
#include "nUtil.h"
#include <QScopeGuard>

using namespace nControleMensagem;
using namespace nDrelmAPI;

namespace nFisDPImportarDrelm_U {

/// Runs the download service for an establishment and period.
class TnFisDPImportarDrelm : public TnDMPowerParam {
public:
    TnFisDPImportarDrelm() { MsgTreeExibir = true; }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParam::DepoisConfigurar(form);
        TnDrelmAPIFuncoes::ConfigurarCards(form);
        form.CriarToolButton("Reimportar", "Importar de novo o último arquivo com linhas recusadas", "F8", [this] { Reimportar(); });
    }

    void Executar() override
    {
        TnDMPowerParam::Executar();
        if (!TnDrelmAPIFuncoes::ValidarForcarBusca(Param("pForcarBusca").AsInteger()))
            return;
        TnDrelmAPIController controller({.CODIGOEMPRESA = Param("pCodigoEmpresa").AsString(),
                                         .CODIGOESTAB = Param("pCodigoEstab").AsString(),
                                         .DATAINICIAL = Param("pDataInicial").AsDate(),
                                         .DATAFINAL = Param("pDataFinal").AsDate(),
                                         .GRUPODADOS = SepararNomes(Param("pGrupoDados").AsString()),
                                         .FORCARBUSCA = Param("pForcarBusca").AsBoolean()});
        Mostrando([&] { controller.Executar(); });
    }

private:
    void Reimportar()
    {
        if (Executando())
            return;
        if (!FPodeReimportar)
            nShowMessage("Não há arquivo com linhas recusadas para reimportar.");
        else if (TnDrelmAPIFuncoes::ValidarReimportacao())
            Ocupar([this] { Mostrando(TnDrelmAPIImportarDados::Reimportar); });
    }

    /// Messages and cards are this form's meanwhile. The cards also count what was imported before a failure.
    void Mostrando(const std::function<void()> &trabalho)
    {
        ControleMensagem().SetFraListaMensagemTree(&Mensagens);
        DrelmControleTotalizador().SetWidgetContainerCards(Form());
        const auto devolver = qScopeGuard([this] {
            DrelmControleTotalizador().AtualizarWidgetContainer();
            DrelmControleTotalizador().SetWidgetContainerCards(nullptr);
            ControleMensagem().SetFraListaMensagemTree(nullptr);
            Mensagens.Expandir(true);
        });
        trabalho();
    }
};

/// The password among the parameters is never stored as it was typed.
class TnFisDMCFGParametroImportacaoDRELM : public TnDMClientDataSet {
protected:
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        TField &parametros = Campo("PARAMETROS");
        try {
            if (!Trim(parametros.AsString()).isEmpty())
                parametros = CifrarSenha(parametros.AsString(), Campo("ROTINA").AsString());
        } catch (const Exception &erro) {
            throw EnField(parametros, erro.Message());
        }
    }
};

N_CLASSE(TnFisDPImportarDrelm);
N_CLASSE(TnFisDMCFGParametroImportacaoDRELM);

}
