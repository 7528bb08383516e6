#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include <QDir>

namespace nZovDMPavuConfiguracao_U {

/// What the workspace's services go by. They are Windows services, so that a station never finds one installed.
class TnZovDMPavuConfiguracao : public TnDMClientDataSet {
public:
    void DataModuleCreate() override { Campo("ServicoNRob").InUpdate = Campo("ServicoKardo").InUpdate = false; }

    void AntesConfigurar(TnFormulario &) override
    {
        if (!EhCloud())
            return;
        PegarDefinicao("PASTAMONITORADA").OnButtonClick = nullptr;
        EdVisibleField("ServicoNRob", false);
        EdVisibleField("ServicoKardo", false);
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        HabilitaDesabilitaActions("actDataSetInsert;actDataSetDelete", false);
        form.CriarToolButton("Verificar Permissões",
                             "Verificar o domínio de sua rede e/ou direitos de acesso a escrita da Pasta Para Monitoramento", "F6",
                             [this] { VerificarPasta(); })
            .Name = "ActVerificaDireitoEscrita";
    }

    void ConfigurarCampo(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarCampo(campo);
        if (!Trata(campo, "ATIVADO"))
            return;
        for (const char *nome : {"PASTAMONITORADA", "INTERVALOSEGUNDOS", "MODODEMONSTRACAO"})
            EdRequiredField(nome, EdEnabledField(nome, Ativado()));
        EdEnabledField("HORAOBTERPESQUISA", Ativado());
    }

    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        VerificarPasta();
    }

private:
    bool Ativado() const { return Campo("ATIVADO").AsString() == "1"; }

    void VerificarPasta() const
    {
        if (!Ativado())
            return;
        const auto teste = ExigirDMNovo<TnDMPowerParam>("TnZovDPVerificaDireitoEscritaPastaMonitorada");
        teste->Param("pPastaMonitorada") = Campo("PASTAMONITORADA").AsString();
        teste->Executar();
    }
};

class TnZovDPVerificaDireitoEscritaPastaMonitorada : public TnDMPowerParam {
public:
    void Executar() override
    {
        const QString pasta = Param("pPastaMonitorada").AsString().trimmed(), arquivo = pasta + "/TesteDireitoEscrita.Pavu";
        if (!QDir::isAbsolutePath(pasta)) { // here it would be another one, in the program's own folder
            nMessageDlg(
                QString("Esta estação não consegue testar a pasta \"%1\". Confira o direito de escrita na máquina do serviço.").arg(pasta),
                mtWarning);
            return;
        }
        const bool sobrou = QFile::exists(arquivo);
        if (!(sobrou || Escrever(arquivo)) || !QFile::remove(arquivo))
            throw Exception("Atenção!\r\nVerifique o domínio de sua rede e/ou direitos de acesso a escrita da Pasta Para Monitoramento!");
        if (!sobrou)
            nMessageDlg("Teste de direito de escrita efetuado com sucesso!");
    }

private:
    static bool Escrever(const QString &arquivo)
    try {
        GravarArquivo("Testando\nLeitura e escrita da pasta monitorada!", arquivo);
        return true;
    } catch (const Exception &) {
        return false;
    }
};

N_CLASSE(TnZovDMPavuConfiguracao);
N_CLASSE(TnZovDPVerificaDireitoEscritaPastaMonitorada);

}
