/*
 * Collects facts about the program, the user, the database and the computer into one text, and
 * judges by name and content whether a file is a program or a script. InfoSistema joins the
 * version, SobreOPrograma and InfoEstacao, which in turn asks the small helpers for address,
 * screen, processor and memory. A failure inside InfoEstacao, such as an unreadable /proc/cpuinfo,
 * becomes a line of the text instead of reaching the caller.
 */
#include "nVKDEstacao.h"
#include "nDateUtil.h"
#include "nDireitoUsuario.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nVKDMensagens.h"
#include <QFileInfo>
#include <QGuiApplication>
#include <QHostInfo>
#include <QMimeDatabase>
#include <QNetworkInterface>
#include <QRegularExpression>
#include <QScreen>
#include <sys/sysinfo.h>

using namespace nVKDMensagens;

namespace nVKDEstacao {
namespace {

QString SimNao(bool sim) { return sim ? "Sim" : "Não"; }

QString EnderecoIP()
{
    // With several network cards, the order of Qt's list decides which address is shown.
    for (const QHostAddress &endereco : QNetworkInterface::allAddresses())
        if (!endereco.isLoopback() && endereco.protocol() == QAbstractSocket::IPv4Protocol)
            return endereco.toString();
    return "127.0.0.1";
}

QString Resolucao()
{
    const QScreen *tela = QGuiApplication::primaryScreen();
    // Qt gives the size in logical pixels: 1280 x 720 at a ratio of 1.5 becomes 1920 x 1080.
    // Without a screen it is 0 x 0.
    const QSize pixels = tela ? tela->size() * tela->devicePixelRatio() : QSize(0, 0);
    return QString("%1 x %2").arg(pixels.width()).arg(pixels.height());
}

QString Processador()
{
    QFile arquivo("/proc/cpuinfo");
    if (!arquivo.open(QIODevice::ReadOnly))
        throw Exception(arquivo.errorString());
    // Files in /proc report no size, so a fixed amount is read. A match takes the first hit, hence
    // the first processor listed; an absent field gives an empty text, or 0 for the MHz.
    const QString texto = QString::fromUtf8(arquivo.read(4096));
    const auto valor = [&](const QString &nome) { return QRegularExpression(nome + R"(\s*: (.*))").match(texto).captured(1); };
    return QString("%1 %2 %3 MHz").arg(valor("vendor_id"), valor("model name")).arg(qRound(valor("cpu MHz").toDouble()));
}

/// Memory that programs can still get, in megabytes; what the caches hold counts.
int64_t MemoriaDisponivel()
{
    const auto achado = QRegularExpression(R"(MemAvailable:\s*(\d+))").match(LerArquivo("/proc/meminfo"));
    return achado.captured(1).toLongLong() / 1024;
}

QStringList SobreOPrograma()
{
    const bool basico = PegarValorCampo("USUARIO", "NIVELUSUARIO", "CODIGOUSUARIO = :USUARIO", {nDMConexao.CodigoUsuario}) == 1;
    const QString &servidor = nDMConexao.Config().Servidor;
    QStringList partes{QString("Usuário Sistema: %1 Básico? %2 Administrador? %3")
                           .arg(nDMConexao.NomeUsuario, SimNao(basico), SimNao(DireitoUsuario().Administrador())),
                       QString("Conexão: %1 %2").arg(servidor.isEmpty() ? "local" : servidor, nDMConexao.Database())};
    // A query that fails leaves its error in the text, and the parts already gathered stand.
    try {
        partes << "Versão Banco Dados: " + PegarValorCampo("VERSAO", "DADO", "CHAVE = 'B'").AsString();
    } catch (const Exception &erro) {
        partes << "Versão Banco Dados: " + erro.Message();
    }
    try {
        PegarQtdRegistro("MON$ATTACHMENTS");
    } catch (const Exception &erro) {
        partes << "Usuário conectados: " + erro.Message();
    }
    return partes;
}

}

QString InfoSistema(bool curta)
{
    QString texto = "Versão produto: " + PegarVersaoProduto();
    texto = curta ? texto.left(LarguraLinha - 1) : (QStringList{texto} << SobreOPrograma() << InfoEstacao()).join("\r\n\r\n");
    // Marks inside the text are replaced first, so the one at the end is the only one. The short
    // form is cut to LarguraLinha - 1 to leave room for it.
    return texto.replace(Marca, u'·') + Marca;
}

QString TempoLigado(int64_t segundos)
{
    // 266700 seconds are 3 whole days (259200) and 7500 seconds, which is 02:05:00.
    return QString("%1 dias e %2").arg(segundos / 86400).arg(ConverteSegundoEmHoraStr(segundos % 86400));
}

QString InfoEstacao()
{
    QStringList linhas{"Máquina:"};
    // One try for the whole list: the first failure ends it with an error line, and the later
    // facts are left out.
    try {
        linhas << Trim(QString("--Identificação: %1 %2 %3").arg(QHostInfo::localHostName(), EnderecoIP(), QHostInfo::localDomainName()));
        linhas << "--Usuário: " + qEnvironmentVariable("USER");
        linhas << QString("--Sistema operacional: %1 %2 %3")
                      .arg(QSysInfo::prettyProductName(), QSysInfo::kernelType(), QSysInfo::kernelVersion());
        linhas << "--Resolução: " + Resolucao();
        linhas << "--CPU: " + Processador();
        struct sysinfo sistema;
        if (sysinfo(&sistema) != 0)
            throw Exception(qt_error_string());
        // sysinfo counts in blocks of mem_unit bytes, so the product comes before the division
        // into megabytes.
        const auto mega = [&](uint64_t unidades) { return unidades * sistema.mem_unit / 1048576; };
        linhas << QString("--Memória disponível: Física = %1/%2 MB. Virtual: %3/%4 MB")
                      .arg(MemoriaDisponivel())
                      .arg(mega(sistema.totalram))
                      .arg(mega(sistema.totalswap - sistema.freeswap))
                      .arg(mega(sistema.totalswap));
        linhas << "--Tempo ligado: " + TempoLigado(sistema.uptime);
    } catch (const Exception &erro) {
        linhas << "--Erro: " + erro.Message();
    }
    return linhas.join("\r\n");
}

bool EhProgramaOuScript(const QString &arquivo)
{
    static const QStringList extensoes =
        QString(
            "appimage bash bat bin cmd com cpl csh deb desktop dll exe flatpak flatpakref hta jar jnlp js jse ksh lnk lua msi php pif pl "
            "ps1 py pyc pyw rb reg rpm run scr sh snap so tcl url vbe vbs wsf zsh")
            .split(' ');
    const QString extensao = QFileInfo(arquivo).suffix();
    // Without a suffix the file counts as a program. suffix() looks behind the last dot:
    // nota.pdf.exe gives exe.
    if (extensao.isEmpty() || InStrArray(extensao, extensoes))
        return true;
    // Desktops go by the content too.
    QFile conteudo(arquivo);
    // A file that can't be opened gives empty bytes and is left to the MIME check. The desktop
    // header may follow comments, so it is looked for anywhere in these 1024 bytes.
    const QByteArray inicio = conteudo.open(QIODevice::ReadOnly) ? conteudo.read(1024) : QByteArray();
    return inicio.startsWith("#!") || inicio.startsWith("MZ") || inicio.startsWith("\177ELF") || inicio.contains("[Desktop Entry]")
        || QMimeDatabase().mimeTypeForFile(arquivo).inherits("application/x-executable");
}

}
