/*
 * Hands guides to whichever processor is installed, or to a default that raises, and builds the
 * paths for local copies and for the robot's results.
 */
#include "nPavuProcessamento.h"
#include "nCRC32.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"

namespace {

// Stands in while nothing is installed, so ProcessadorPavu can always answer a reference.
IProcessadorPavu ausente, *instalado = nullptr;

}

void IProcessadorPavu::Processar(const QString &, const TnAtributos &, int64_t)
{
    throw Exception("O serviço do Pavu, que processa as guias, não está instalado nesta estação.");
}

IProcessadorPavu &ProcessadorPavu() { return instalado ? *instalado : ausente; }
void SetProcessadorPavu(IProcessadorPavu *processador) { instalado = processador; }

QString TnPavuUtil::SalvarArquivoLocal(const QByteArray &conteudo, const QString &nome)
{
    // The folder's name comes from a checksum of name and content: saving the same again
    // overwrites its own copy, while another content under the same name normally gets another
    // folder.
    const QString arquivo = PegarDirTemp() + QString("pavu/%1/").arg(CRC32(nome.toUtf8() + conteudo)) + NomeArquivoSeguro(nome);
    GravarBytesNoArquivo(conteudo, arquivo);
    return arquivo;
}

QString TnRoboConf::GetCaminhoArquivoSucesso(const QString &arquivo)
{
    return TnPavuUtils::GetRoboConf()[1] + "Sucesso/" + NomeArquivoSeguro(arquivo);
}

QString TnRoboConf::GetCaminhoArquivoErro(const QString &arquivo)
{
    return TnPavuUtils::GetRoboConf()[1] + "Erro/" + NomeArquivoSeguro(arquivo);
}
