#include "nDrelmAPIImportarDados_U.h"
#include "nDateUtil.h"
#include "nDrelmAPIControleTotalizador_U.h"
#include "nDrelmAPIFuncoes_U.h"
#include "nDrelmAPIImportarDadosXML_U.h"
#include "nDrelmAPIMensagens.h"
#include "nEstadoImportacao.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nServicoJSON.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilInscr.h"
#include "nUtilitarios.h"
#include <QDir>
#include <QRegularExpression>

using namespace nControleMensagem;
using namespace nServicoJSON;

namespace nDrelmAPI {
namespace {

using TnDriver = TnDrelmAPIImportarDados;

constexpr char Importador[] = "TnDMPowerParamImportarDados";
constexpr size_t MaximoClassificadas = 1000;

TRecDadosArquivo &Ultimo() { return TnSingleton<TRecDadosArquivo>::GetInstance(); }
QString Grupo(const TRecDadosArquivo &arquivo) { return TnDrelmAPIFuncoes::GetDescricaoGrupoDados(arquivo.Grupo); }

void MoverParaImportados(const QString &arquivo)
{
    const QString pasta = QFileInfo(arquivo).path() + "/Importados/", destino = pasta + QFileInfo(arquivo).fileName();
    QDir().mkpath(pasta);
    QFile::remove(destino);
    if (!QFile::rename(arquivo, destino))
        throw Exception(QString("Não foi possível mover o arquivo %1.").arg(arquivo));
}

/// A refused line as the person sees it: under which caption, and with the way to the registry that can mend it.
struct TnRecusa {
    QString Mensagem, Legenda, Link, Sugerir;
};

/// Reads the refusals of one file, in their order.
class TnClassificador {
public:
    explicit TnClassificador(TnDriver::TnLegendas &legendas) : legendas(legendas) {}

    TnRecusa Ler(const TRecRetorno &linha, bool classificar)
    {
        static const QRegularExpression quebras("[\r\n]+");
        TnRecusa recusa{Trim(linha.Erro).replace(quebras, " ").replace(". ", ".\r\n"), Legenda(linha.DataModule)};
        if (classificar) {
            Classificar(recusa, linha);
            Reescrever(recusa, linha);
        }
        return recusa;
    }

private:
    QString Legenda(const QString &classe) { return TnDriver::GetLegendaDM(legendas, classe); }

    void Classificar(TnRecusa &recusa, const TRecRetorno &linha)
    {
        if (recusa.Mensagem.toUpper().contains("INSCRIÇÃO FEDERAL"))
            return DePessoa(recusa);
        if (recusa.Mensagem == "Já existe registro cadastrado com essa Empresa, Filial e Conta Contábil ERP.")
            return;
        if (recusa.Mensagem.contains("PegaGrupoProdutos")) {
            recusa.Link = "TnFisDMRelacGrupoProduto";
        } else if (recusa.Mensagem.contains("#PlanoEspec")) {
            recusa.Mensagem.remove("#PlanoEspec");
            recusa.Link = plano = "TnCtbDMPlanoEspec";
        } else if (plano.isEmpty()) {
            recusa.Link = linha.DataModule;
        } else {
            recusa.Link = plano;
            recusa.Legenda = Legenda(plano);
        }
    }

    void DePessoa(TnRecusa &recusa)
    {
        recusa.Legenda = Legenda("TnZovDMPessoa");
        const QString numero = TnDriver::GetInscricaoFederal(recusa.Mensagem);
        const int tipo = TnDrelmAPIFuncoes::ValidarInscricaoFederal(numero);
        if (tipo == TnDrelmAPIFuncoes::InscricaoInvalida)
            return;
        recusa.Link = "TnZovDMPessoa";
        recusa.Sugerir =
            Format("TIPOINSCR=%s;INSCRFEDERAL=%s",
                   {TnDrelmAPIFuncoes::GetTipoInscricaoFederal(numero), FormatarInscrFederal(TnTipoInscrFederal(tipo), numero)});
    }

    /// Messages that name classes and columns get a person's words.
    void Reescrever(TnRecusa &recusa, const TRecRetorno &linha)
    {
        const auto diz = [maiusculas = recusa.Mensagem.toUpper()](const char *texto) { return maiusculas.contains(texto); };
        if (diz("NÃO É POSSÍVEL IMPORTAR O DETALHE") && diz("POIS O MESTRE") && diz("NÃO IMPORTOU")) {
            if (const QStringList partes = recusa.Mensagem.split('"'); partes.size() > 3)
                recusa.Mensagem =
                    "Não é possível importar o detalhe " + Legenda(partes[1]) + " pois o mestre " + Legenda(partes[3]) + " não importou";
            recusa.Link.clear();
        } else if (diz("PROBLEMA AO CADASTRAR A CONTA CONTÁBIL") && diz(R"("PLANOESPEC"."CLASSIFCONTA", VALUE "*** NULL ***")")) {
            recusa = {"A empresa não possui classificação contábil para o cadastro das reservas de clientes/fornecedores. Favor verifique",
                      Legenda(linha.DataModule), "TnCtbDMCfgPlanoEspec"};
        }
    }

    TnDriver::TnLegendas &legendas;
    QString plano; ///< once the chart has failed, it is taken for the cause of what follows
};

}

void TnDriver::ImportarDados()
{
    ImportarDadosTXT();
    ImportarDadosXML();
}

void TnDriver::ImportarDadosTXT()
{
    for (const auto &[id, arquivo] : *parametros.LstDadosArquivo) {
        if (!ProcurarClasse(Importador)) {
            AvisarFalta("Os arquivos de " + Grupo(arquivo) + " não foram importados", Importador, arquivo.CaminhoArquivo);
            continue;
        }
        Ultimo() = arquivo;
        Ultimo().TelaCadastro = parametros.TELACADASTRO;
        Ultimo().CODIGOEMPRESA = parametros.CODIGOEMPRESA;
        Ultimo().CODIGOESTAB = parametros.CODIGOESTAB;
        FPodeReimportar = true;
        ImportarUltimo();
    }
}

void TnDriver::ImportarDadosXML()
{
    for (const auto &[caminho, pasta] : *parametros.LstDadosArquivosXML)
        if (const auto importador = Factory().ImportarDadosXML(pasta.TipoDocFiscal))
            importador->Config(parametros, pasta).Executar();
        else
            ControleMensagem().AddAviso(Format("Não há importador para os documentos do modelo %d em %s", {pasta.TipoDocFiscal, caminho}));
}

void TnDriver::Reimportar()
{
    if (!FPodeReimportar || Ultimo().CaminhoArquivo.isEmpty())
        return;
    DrelmControleTotalizador().LimparTotais();
    ImportarUltimo();
    DrelmControleTotalizador().AtualizarWidgetContainer();
}

void TnDriver::ImportarUltimo()
{
    const TRecDadosArquivo arquivo = Ultimo();
    ProcessarRetorno(Importar(ListarLeiautes(arquivo), arquivo.CaminhoArquivo, false, true), arquivo);
}

QString TnDriver::GetQuebraLinha() { return EhExecutorJobs() ? ";" : "\r\n"; }

QString TnDriver::ListarLeiautes(const TRecDadosArquivo &arquivo)
{
    const QString pasta =
        PegarDiretorioArqProg() + "Processos/Drelm/Versao" + TnDrelmAPIFuncoes::ValidarVersao(arquivo.Versao) + '/' + Grupo(arquivo);
    QString leiautes;
    for (const QString &nome : QDir(pasta).entryList(QDir::Files, QDir::Name | QDir::IgnoreCase))
        if (!nome.contains("auxiliar", Qt::CaseInsensitive))
            leiautes += pasta + '/' + nome + GetQuebraLinha();
    if (leiautes.isEmpty())
        throw Exception("Diretório dos arquivos NLI não existe: " + pasta);
    return leiautes;
}

QString TnDriver::Importar(const QString &leiautes, const QString &arquivo, bool validar, bool podeAlterar)
{
    if (leiautes.isEmpty())
        return {};
    TnListaMensagem avulsas; // the result says all
    const TnDesvioMensagens desvio(avulsas);
    const auto processo = ExigirDMNovo<TnDMPowerParam>(Importador);
    processo->CriarForm();
    const std::pair<const char *, QString> valores[] = {{"pLeiaute", leiautes},
                                                        {"pGerarBackup", "0"},
                                                        {"pArquivo", arquivo},
                                                        {"pPodeAlterarDados", podeAlterar ? "1" : "0"},
                                                        {"pValidarImportacao", validar ? "1" : "0"},
                                                        {"pIncluirChavesNasMensagens", "1"},
                                                        {"pEhIntegracaoDrelm", "1"},
                                                        {"pFiltro",
                                                         "CODIGOEMPRESA= " + ValorParaSQL(Ultimo().CODIGOEMPRESA, ftInteger)
                                                             + ";CODIGOESTAB = " + ValorParaSQL(Ultimo().CODIGOESTAB, ftInteger)}};
    for (const auto &[nome, valor] : valores)
        processo->Param(nome) = valor;
    processo->Executar();
    return processo->Param("pResultado").AsString();
}

void TnDriver::ProcessarRetorno(const QString &resultado, const TRecDadosArquivo &arquivo)
{
    const QJsonArray modulos = LerLista(resultado, "resultados");
    QFile::remove(GetNomeArquivoLogSucesso(arquivo));
    try {
        TnLinhas erros, importadas;
        for (const QJsonValue modulo : modulos)
            for (const QJsonValue linha : modulo["linhas"].toArray()) {
                const TRecRetorno retorno{Texto(linha["linha"]), Texto(linha["chave"]), Texto(linha["erro"]), Texto(modulo["datamodule"])};
                (retorno.Erro.isEmpty() ? importadas : erros).push_back(retorno);
            }
        if (erros.empty() && importadas.empty() && !Trim(LerArquivo(arquivo.CaminhoArquivo)).isEmpty()) {
            // Once confirmed, the service would never offer it again.
            ControleMensagem().AddAviso(Format("Nenhuma linha do arquivo %s de %s foi importada: nenhum leiaute as reconheceu.",
                                               {arquivo.NomeArquivo, Grupo(arquivo)}));
            return;
        }
        if (erros.empty()) {
            if (arquivo.Id != 0) // else it came without one
                TnDrelmAPIFuncoes::ConfirmarRecebimento(QString::number(arquivo.Id), FormatoTexto);
            MoverParaImportados(arquivo.CaminhoArquivo);
            FPodeReimportar = false;
        }
        ProcessarMensagens(erros, importadas, arquivo);
    } catch (const Exception &erro) {
        throw Exception("Erro ao Processar o Retorno!\r\n" + erro.Message());
    }
}

// ---- messages

QString TnDriver::GetLegendaDM(TnLegendas &legendas, const QString &classe)
{
    const auto [legenda, nova] = legendas.try_emplace(classe, classe);
    if (const TnClasse *registrada = nova ? ProcurarClasse(classe) : nullptr; registrada && !registrada->Declaracao.Caption.isEmpty())
        legenda->second = registrada->Declaracao.Caption;
    return legenda->second;
}

/// The message may hold other numbers, such as its line's.
QString TnDriver::GetInscricaoFederal(const QString &texto)
{
    static const QRegularExpression separadores("[^0-9A-Za-z./-]+");
    for (const QString &palavra : texto.mid(texto.indexOf("INSCRIÇÃO FEDERAL", 0, Qt::CaseInsensitive)).split(separadores))
        if (const QString numero = RetornarCnpjLimpo(palavra);
            TnDrelmAPIFuncoes::ValidarInscricaoFederal(numero) != TnDrelmAPIFuncoes::InscricaoInvalida)
            return numero;
    return LimparStrToInteger(texto);
}

QString TnDriver::GetNomeArquivoLogSucesso(const TRecDadosArquivo &arquivo)
{
    return PegarDirTemp() + Grupo(arquivo) + '_' + arquivo.NomeArquivo + "_Sucesso_" + FormatDateTime("yy_mm_dd", Date()) + ".log";
}

QString TnDriver::GetMensagemSucesso(size_t quantidade, const TRecDadosArquivo &arquivo)
{
    return Format("%s registros foram importados com sucesso, dados detalhados podem ser visualizados no arquivo: %s",
                  {quantidade, GetNomeArquivoLogSucesso(arquivo)});
}

void TnDriver::ProcessarMensagens(const TnLinhas &erros, const TnLinhas &importadas, const TRecDadosArquivo &arquivo)
{
    const QString grupo = Grupo(arquivo), pai = "Variavel" + grupo;
    const TnTipoMensagem tipo = erros.empty() ? ntMsgConfirmacao : ntMsgInformacao;
    GarantirNode(tipo, grupo, {}, grupo);
    GarantirNode(tipo, "Importação Leiaute Variável", grupo, pai);
    TnLegendas legendas;
    ProcessarMensagemErro(legendas, erros, pai);
    ProcessarMensagemSucesso(legendas, importadas, pai, arquivo);
}

void TnDriver::ProcessarMensagemErro(TnLegendas &legendas, const TnLinhas &erros, const QString &pai)
{
    if (erros.empty())
        return;
    GarantirNode(ntMsgAviso, "Avisos", pai, pai + "Avisos");
    TnClassificador classificador(legendas);
    TnTreeNode *node = nullptr;
    for (const TRecRetorno &linha : erros) {
        const TnRecusa recusa = classificador.Ler(linha, !node || node->Pai->Itens.size() <= MaximoClassificadas);
        GarantirNode(ntMsgAviso, recusa.Legenda, pai + "Avisos", pai + recusa.Legenda);
        node =
            ControleMensagem().AddAviso(recusa.Legenda + " - Linha: " + linha.Linha + " - Erro: " + recusa.Mensagem, pai + recusa.Legenda);
        if (node && !recusa.Link.isEmpty())
            node->AddLinkDM(recusa.Link, {}, recusa.Sugerir);
        DrelmControleTotalizador().IncErro(1);
    }
}

void TnDriver::ProcessarMensagemSucesso(TnLegendas &legendas, const TnLinhas &importadas, const QString &pai,
                                        const TRecDadosArquivo &arquivo)
{
    if (importadas.empty())
        return;
    QString log;
    for (const TRecRetorno &linha : importadas)
        log += GetLegendaDM(legendas, linha.DataModule) + " - Linha: " + linha.Linha + " - Importado: " + linha.Chave + "\r\n";
    GravarArquivo(log, GetNomeArquivoLogSucesso(arquivo));
    DrelmControleTotalizador().IncSucesso(int(importadas.size()));
    ControleMensagem().AddConfirmacao(GetMensagemSucesso(importadas.size(), arquivo),
                                      GarantirNode(ntMsgConfirmacao, "Importados", pai, pai + "Importados"));
}

}
