#include "nAutoProcesso_U.h"
#include "nDialogos.h"
#include "nHandlerImpressora_U.h"
#include "nImpressao.h"
#include "nPavu.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include <QDir>
#include <QScopeGuard>
#include <dlfcn.h>

namespace nAutomatizador_U {

// ---- transmitting

void TnGerenciadorProcessoAuto::Configurar()
{
    if (!TnPavuUtils::Ativo())
        return;
    enviarArquivo = enviarComAvisos = HabilitarTransmitirComAvisos = false;
    const auto botao = [this](const QString &caption, const QString &atalho, std::function<void()> acao) -> TnAcaoForm & {
        return processo.CriarForm().CriarToolButton(caption, caption, atalho, std::move(acao));
    };
    botao("Executar e transmitir arquivo", "Ctrl+Alt+F9", [this] { actExecutarTransmitirArquivo(); });
    botao("Transmitir arquivo com avisos", "Ctrl+Alt+F10", [this] { actTransmitirArquivoComAvisos(); }).SetEnabled(false);
    botao("Listar Telas", "Ctrl+Alt+F11", [] { AbrirArquivo(actListarTelas()); }).SetVisible(EhUsoInterno());
}

TnAcaoForm *TnGerenciadorProcessoAuto::BotaoComAvisos() const
{
    return processo.Form() ? processo.Form()->FindAction("actTransmitirArquivoComAvisos") : nullptr;
}

void TnGerenciadorProcessoAuto::actTransmitirArquivoComAvisos()
{
    if (BotaoComAvisos() && BotaoComAvisos()->Enabled())
        Transmitir(true);
}

void TnGerenciadorProcessoAuto::Transmitir(bool comAvisos)
{
    if (processo.Executando() || (OnValidarExecComAutomatizacao && !OnValidarExecComAutomatizacao()))
        return;
    processo.Mensagens.Clear();
    enviarArquivo = true;
    HabilitarTransmitirComAvisos = enviarComAvisos = comAvisos;
    // Also after a failure: the next ordinary run must not take itself for a transmission.
    const auto depois = qScopeGuard([this] {
        enviarArquivo = enviarComAvisos = false;
        if (TnAcaoForm *botao = BotaoComAvisos())
            botao->SetEnabled(HabilitarTransmitirComAvisos);
    });
    if (processo.ExecutarPeloUsuario())
        automatizar(processo);
}

QString TnGerenciadorProcessoAuto::actListarTelas()
{
    const QString arquivo = PegarDirTemp() + "telas.txt";
    GravarArquivo(TnAutoUtils{true, true, true}.GetJanelas(true), arquivo);
    return arquivo;
}

// ---- libraries

QString TnAutoUtils::GetPathDllsAuto()
{
    const QString pasta = Trim(CriarINIProduto().Ler("Caminhos", "PathAuto"));
    if (pasta.isEmpty())
        throw Exception("Diretório das DLLs de automatização não especificado");
    return pasta.endsWith(u'/') ? pasta : pasta + u'/';
}

QString TnAutoUtils::GetPathDll(const QString &nome) { return GetPathDllsAuto() + NomeArquivoSeguro("nAuto" + nome + ".so"); }

void TnAutoUtils::ConfigurarProcessoAuto(TnDMPowerParam &processo)
{
    const QString nome = GetNomeDll(processo);
    if (!TnPavuUtils::Ativo() || nome.isEmpty())
        return;
    // The process owns it through its handler.
    const auto gerenciador = std::make_shared<TnGerenciadorDLLAutomatizacao>(processo, nome);
    gerenciador->Init();
    processo.AntesExecutar = [gerenciador, antes = processo.AntesExecutar] {
        if (antes)
            antes();
    };
}

void TnGerenciadorDLLAutomatizacao::CarregarDLL()
{
    void *aberta = dlopen(QFile::encodeName(TnAutoUtils::GetPathDll(nome)).constData(), RTLD_NOW | RTLD_NODELETE);
    if (!aberta)
        throw Exception("DLL " + nome + " não encontrada");
    const std::shared_ptr<void> carregada(aberta, dlclose);
    const auto criar = reinterpret_cast<TnAutomatizacaoBase *(*)(TnDMPowerParam &)>(dlsym(aberta, "ClasseAuto"));
    if (!criar)
        throw Exception("Função ClasseAuto não encontrada em " + nome + ". Verifique se a mesma foi declarada e exportada");
    automatizacao.reset(criar(processo));
    biblioteca = carregada;
}

void TnGerenciadorDLLAutomatizacao::Init()
{
    CarregarDLL();
    automatizacao->Iniciar();
}

// ---- printing

void TGerarPDFAutomatizador::ConfigurarGeracaoAutomaticaPDF(const QString &arquivo)
{
    const TnHandlerImpressora &impressora = TnHandlerImpressora::GetImpressoraClass();
    impressora.ValidarImpressora();
    if (!impressoraPadrao)
        impressoraPadrao = PegarImpressoraPadrao();
    impressora.GravarDadosImpressora(TRecPdfCreator::SalvarEm(QFileInfo(arquivo).absolutePath(), QFileInfo(arquivo).fileName()), true);
    SetImpressoraPadrao(impressora.GetNomeImpressora());
}

void TGerarPDFAutomatizador::RedefinirImpressoraPadrao()
{
    if (const auto anterior = std::exchange(impressoraPadrao, {}))
        SetImpressoraPadrao(*anterior);
}

}
