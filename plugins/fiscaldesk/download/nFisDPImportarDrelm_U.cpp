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
#include <QRegularExpression>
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

/// The importer's parameters are asked one by one. The password among them is never stored as it was typed.
class TnFisDMCFGParametroImportacaoDRELM : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMClientDataSet::DepoisConfigurar(form);
        form.CriarToolButton("Preencher", "Informar os parâmetros do importador um a um", "F8", [this] {
            if (!nClientDataSet.Editando())
                nClientDataSet.Edit();
            Preencher();
        });
    }

private:
    void Preencher()
    {
        const QString rotina = Campo("ROTINA").AsString(), texto = Trim(Campo("PARAMETROS").AsString());
        const QStringList nomes = NomesParametros(rotina);
        if (nomes.isEmpty())
            throw EnField("ROTINA", "Informe antes os documentos.");
        QStringList valores = texto.isEmpty() ? QStringList() : ConverterJSONParaParams(texto);
        valores.resize(nomes.size());
        for (QString &valor : valores)
            valor = valor.mid(1);
        static const QRegularExpression palavra("([a-z])([A-Z])");
        TnpqPowerParam params;
        for (const QString &nome : ParametrosDaPessoa(rotina))
            params.AddParam(nome,
                            {{"DisplayLabel", nome.mid(1).replace(palavra, "\\1 \\2")}, {"PasswordChar", nome == "pSenha" ? "#" : ""}}) =
                nome == "pSenha" ? QString() : valores[nomes.indexOf(nome)]; // blank keeps it
        if (!SolicitarParametros(params, "Parâmetros do importador"))
            return;
        valores[nomes.indexOf("pCodigoEmpresa")] = Campo("CODIGOEMPRESA").AsString();
        valores[nomes.indexOf("pCodigoEstab")] = Campo("CODIGOESTAB").AsString();
        for (const QString &nome : ParametrosDaPessoa(rotina))
            if (const QString valor = params.Param(nome).AsString(); nome != "pSenha" || !valor.isEmpty())
                valores[nomes.indexOf(nome)] = valor;
        Campo("PARAMETROS") = MontarParametros(rotina, valores);
    }

protected:
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        TField &parametros = Campo("PARAMETROS");
        if (Trim(parametros.AsString()).isEmpty())
            Preencher();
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
