#include "nBancoNovo.h"
#include "nExcecoes.h"
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>

QStringList SepararComandos(const QString &script)
{
    static const QRegularExpression troca(R"(^\s*set\s+term\s+(\S+)\s)", QRegularExpression::CaseInsensitiveOption);
    QStringList comandos;
    QString comando, fim = ";";
    for (const QString &linha : script.split(u'\n')) {
        if (const auto nova = troca.match(linha); nova.hasMatch() && comando.trimmed().isEmpty()) {
            fim = nova.captured(1);
            continue;
        }
        if (comando.isEmpty() && (linha.trimmed().isEmpty() || linha.trimmed().startsWith("--")))
            continue;
        comando += linha + u'\n';
        if (linha.trimmed().endsWith(fim)) {
            comando = comando.trimmed();
            comando.chop(fim.size());
            comandos << comando;
            comando.clear();
        }
    }
    if (!comando.trimmed().isEmpty())
        throw Exception(QString("Falta o fim do último comando: %1").arg(comando.left(100)));
    return comandos;
}

std::shared_ptr<TnBanco> CriarBancoDoSistema(const TnConfigBanco &config, const std::function<void(int, int)> &andamento)
{
    if (QFileInfo::exists(config.Banco))
        throw EDatabaseError(QString("O arquivo \"%1\" já existe e não será substituído.").arg(config.Banco));
    const QFileInfo destino(config.Banco);
    if (!QDir().mkpath(destino.absolutePath()))
        throw EDatabaseError(QString("Não foi possível criar a pasta \"%1\".").arg(destino.absolutePath()));
    TnConfigBanco provisorio = config;
    provisorio.Banco += ".novo";
    QFile::remove(provisorio.Banco); // left by a creation that was cut off
    {
        const auto banco = CriarBanco(provisorio);
        banco->Iniciar(ntEscrita);
        const QDir scripts(":/schema");
        std::vector<std::pair<QString, QStringList>> arquivos;
        int feitos = 0, total = 0;
        for (const QString &nome : scripts.entryList(QDir::Files, QDir::Name)) {
            QFile arquivo(scripts.filePath(nome));
            if (!arquivo.open(QIODevice::ReadOnly))
                throw Exception(QString("O programa está incompleto: falta \"%1\".").arg(nome));
            total += int(arquivos.emplace_back(nome, SepararComandos(QString::fromUtf8(arquivo.readAll()))).second.size());
        }
        for (const auto &[nome, comandos] : arquivos) {
            for (const QString &comando : comandos) {
                if (andamento)
                    andamento(++feitos, total);
                if (!comando.compare("commit", Qt::CaseInsensitive)) {
                    banco->Efetivar(ntEscrita);
                    banco->Iniciar(ntEscrita);
                    continue;
                }
                try {
                    banco->Preparar(comando)->Executar(ntEscrita);
                } catch (const std::exception &erro) {
                    throw EDatabaseError(QString("%1: %2\n%3").arg(nome, MensagemDe(erro), comando.left(300)));
                }
            }
            // A table can be used by the next file only after this.
            banco->Efetivar(ntEscrita);
            banco->Iniciar(ntEscrita);
        }
        banco->Efetivar(ntEscrita);
    }
    ConcluirBanco(provisorio);
    if (!QFile::rename(provisorio.Banco, config.Banco))
        throw EDatabaseError(QString("Não foi possível criar o banco de dados \"%1\".").arg(config.Banco));
    return AbrirBancoDoSistema(config);
}

namespace {

QString TextoDaVersao(int64_t versao)
{
    return QString("%1.%2.%3.%4").arg(versao >> 24).arg(versao >> 16 & 255).arg(versao >> 8 & 255).arg(versao & 255);
}

int64_t VersaoDosScripts()
{
    QFile arquivo(":/schema/35_first_rows.sql");
    static const QRegularExpression linha(R"(into VERSAO .*'B', (\d+)\))");
    const auto versao = linha.match(arquivo.open(QIODevice::ReadOnly) ? QString::fromUtf8(arquivo.readAll()) : QString());
    if (!versao.hasMatch())
        throw Exception("O programa está incompleto: falta a versão do banco de dados.");
    return versao.captured(1).toLongLong();
}

}

std::shared_ptr<TnBanco> AbrirBancoDoSistema(const TnConfigBanco &config)
{
    auto banco = AbrirBanco(config);
    int64_t versao = 0;
    try {
        const auto consulta = banco->Preparar("select DADO from VERSAO where CHAVE = 'B'");
        consulta->Abrir(ntLeitura);
        if (consulta->Buscar())
            versao = consulta->Linha()[0].Numero;
        consulta->Fechar();
    } catch (const EDatabaseError &) {
        throw EDatabaseError(QString("\"%1\" não é um banco de dados deste sistema.").arg(config.Banco));
    }
    static const int64_t esperada = VersaoDosScripts();
    if (versao != esperada)
        throw EDatabaseError(QString("O banco de dados \"%1\" é da versão %2, e este programa trabalha com a versão %3.")
                                 .arg(config.Banco, TextoDaVersao(versao), TextoDaVersao(esperada)));
    return banco;
}
