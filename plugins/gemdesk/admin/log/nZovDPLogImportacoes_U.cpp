#include "nDMPowerParamGrid.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nZovAdministracao.h"
#include <QDateTime>
#include <QDir>

namespace nZovDPLogImportacoes_U {

static QString PastaDeLogs()
{
    const TnINI ini = CriarINIProduto();
    for (const auto &[secao, chave] : {std::pair{"PowerCaminhos", "Logs"}, {"Caminhos", "Logs"}, {"Caminhos", "LogsMirvane"}})
        if (const QString pasta = ini.Ler(secao, chave).trimmed(); !pasta.isEmpty())
            return pasta;
    return {};
}

/// The log files that imports have left for the chosen establishment, the newest first.
class TnZovDPLogImportacoes : public TnDMPowerParamGrid {
public:
    void DataModuleCreate() override
    {
        nClientDataSet.SetIndexFieldNames("DataHora DESC");
        nClientDataSet.AfterScroll = [this](TnClientDataSet &) { CarregarConteudo(); };
    }

    void AntesConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamGrid::AntesConfigurar(form);
        Pasta();
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamGrid::DepoisConfigurar(form);
        form.CriarToolButton("Excluir Arquivo de Log", "Excluir Arquivo de Log", "Ctrl+Del", [this] { Excluir(); }, "excluir");
    }

    void Executar() override
    {
        const Variant inscricao = PegarValorCampo("ESTAB", "INSCRFEDERAL", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
                                                  {Param("pCodigoEmpresa").AsInteger(), Param("pCodigoEstab").AsInteger()});
        Listar(Pasta().filePath(LimparStrToInteger(inscricao.AsString())));
        CarregarConteudo();
    }

private:
    static QDir Pasta()
    {
        const QString pasta = PastaDeLogs();
        if (pasta.isEmpty() || !QDir(pasta).exists())
            throw Exception("Não é possível abrir esta tela: o diretório de logs informado na configuração de conexões é inválido\r\n\r\n"
                            + pasta);
        return pasta;
    }

    void Listar(const QString &pasta)
    {
        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        for (const QFileInfo &arquivo : QDir(pasta).entryInfoList({"log_*"}, QDir::Files)) {
            const QDate dia = arquivo.lastModified().date();
            const QTime hora = arquivo.lastModified().time();
            nClientDataSet.AppendRecord({arquivo.filePath(), arquivo.completeBaseName().mid(4),
                                         EncodeDateTime(dia.year(), dia.month(), dia.day(), hora.hour(), hora.minute(), hora.second())});
        }
        nClientDataSet.First();
    }

    void CarregarConteudo()
    {
        if (nClientDataSet.ControlsDisabled() || nClientDataSet.IsEmpty() || !nClientDataSet["Conteudo"].IsNull())
            return;
        TnEdicao edicao(nClientDataSet);
        nClientDataSet["Conteudo"] = LerArquivo(nClientDataSet["NomeArquivo"].AsString());
        edicao.Post();
    }

    void Excluir()
    {
        if (nClientDataSet.IsEmpty() || nMessageDlg("Deseja realmente excluir o arquivo de log?", mtConfirmation, {"Sim", "Não"}, 1) != 0)
            return;
        if (QFile arquivo(nClientDataSet["NomeArquivo"].AsString()); arquivo.exists() && !arquivo.remove())
            throw Exception(QString("Não foi possível excluir o arquivo \"%1\": %2").arg(arquivo.fileName(), arquivo.errorString()));
        Executar();
    }
};

}

void RegistrarLogImportacoes(TnPacote &pacote)
{
    using namespace nZovDPLogImportacoes_U;
    pacote.Registrar({"TnZovDPLogImportacoes",
                      {},
                      FabricarDM<TnZovDPLogImportacoes>,
                      [](const TnClasse &classe, TnActionList &acoes, const TnAcaoHandler &handler, const TnPerModulos &modulos) {
                          if (!PastaDeLogs().isEmpty())
                              GerarPrincActionDeclarado(classe, acoes, handler, modulos);
                      }});
}
