/*
 * Creates the system's database from the scripts built into the program, and opens it with checks.
 * CriarBancoDoSistema goes one of two ways, a file beside its final name or a database on a
 * server, and both fill it through Preencher. A new database then passes through
 * AbrirBancoDoSistema like an existing one: first the mark of an unfinished creation, then the
 * version, then the index statistics. The table VERSAO carries the version under 'B' and the size
 * at the last count under 'E'. ConferirChaveDosSegredos is a separate step that needs a connected
 * TnDMConexao.
 */
#include "nBancoNovo.h"
#include "nClientDataSet.h"
#include "nCripto.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>

QStringList SepararComandos(const QString &script)
{
    // A new terminator is taken only between statements and needs a blank after it: "set term ^ ;"
    // makes it "^", and "set term ; ^" brings ";" back.
    static const QRegularExpression troca(R"(^\s*set\s+term\s+(\S+)\s)", QRegularExpression::CaseInsensitiveOption);
    QStringList comandos;
    QString comando, fim = ";";
    for (const QString &linha : script.split(u'\n')) {
        if (const auto nova = troca.match(linha); nova.hasMatch() && comando.trimmed().isEmpty()) {
            fim = nova.captured(1);
            continue;
        }
        // Blank lines and comments are dropped only between statements; within one they stay part
        // of its text.
        if (comando.isEmpty() && (linha.trimmed().isEmpty() || linha.trimmed().startsWith("--")))
            continue;
        comando += linha + u'\n';
        // Only the end of a line is looked at, so a terminator in the middle of a line doesn't
        // split it, and one followed by a comment doesn't end the statement.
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

namespace {

/// This table is the first thing in a new database and the last to go, when all else is there.
const QString Marca = "CRIACAOINCOMPLETA";

/// How large the database was when the statistics of its indexes were last counted.
const QString LembrarTamanho = "update or insert into VERSAO (CHAVE, DADO) values ('E', (select MON$PAGES from MON$DATABASE))";

// Runs one statement in a write transaction of its own, so the caller must not have one open with
// work that should stay apart.
void Executar(TnBanco &banco, const QString &comando)
{
    banco.Iniciar(ntEscrita);
    banco.Preparar(comando)->Executar(ntEscrita);
    banco.Efetivar(ntEscrita);
}

bool Incompleto(TnBanco &banco)
{
    // Firebird keeps unquoted names in capitals, so Marca has to be written in capitals to be
    // found here.
    const auto consulta = banco.Preparar("select 1 from RDB$RELATIONS where RDB$RELATION_NAME = '" + Marca + "'");
    consulta->Abrir(ntLeitura);
    return consulta->Buscar();
}

void Preencher(TnBanco &banco, const std::function<void(int, int)> &andamento)
{
    // Committed on its own before anything else, so that a creation cut off at any later point
    // leaves the mark behind.
    Executar(banco, "create table " + Marca + " (X integer)");
    banco.Iniciar(ntEscrita);
    const QDir scripts(":/schema");
    std::vector<std::pair<QString, QStringList>> arquivos;
    int feitos = 0, total = 0;
    // All scripts are read and split before the first one runs: the total is then known, and an
    // unreadable script or an unfinished statement stops the work early. They run in the order of
    // their names.
    for (const QString &nome : scripts.entryList(QDir::Files, QDir::Name)) {
        QFile arquivo(scripts.filePath(nome));
        if (!arquivo.open(QIODevice::ReadOnly))
            throw Exception(QString("O programa está incompleto: falta \"%1\".").arg(nome));
        total += int(arquivos.emplace_back(nome, SepararComandos(QString::fromUtf8(arquivo.readAll()))).second.size());
    }
    for (const auto &[nome, comandos] : arquivos) {
        for (const QString &comando : comandos) {
            // Called before the statement runs. A "commit" counts as a step too, as it does in the
            // total, so the last call has both numbers equal.
            if (andamento)
                andamento(++feitos, total);
            // The transaction belongs to TnBanco, so a script's commit is carried out through it,
            // and a new transaction is begun for the statements that follow.
            if (!comando.compare("commit", Qt::CaseInsensitive)) {
                banco.Efetivar(ntEscrita);
                banco.Iniciar(ntEscrita);
                continue;
            }
            try {
                banco.Preparar(comando)->Executar(ntEscrita);
            } catch (const std::exception &erro) {
                throw EDatabaseError(QString("%1: %2\n%3").arg(nome, MensagemDe(erro), comando.left(300)));
            }
        }
        // A table can be used by the next file only after this.
        banco.Efetivar(ntEscrita);
        banco.Iniciar(ntEscrita);
    }
    banco.Efetivar(ntEscrita);
    // Without this row the first opening would compare the size with 0 and count the statistics at
    // once. It needs VERSAO, and so comes after the scripts.
    Executar(banco, LembrarTamanho);
    Executar(banco, "drop table " + Marca);
}

/// The server's disk is out of reach: the database has its name from the start, and goes again when it can't be completed.
void CriarNoServidor(const TnConfigBanco &config, const std::function<void(int, int)> &andamento)
{
    std::shared_ptr<TnBanco> banco;
    try {
        banco = AbrirBanco(config);
    } catch (const EDatabaseError &erro) {
        // Only a database that doesn't exist lets the creation go on; a wrong password or a lost
        // line must not be taken for that.
        if (!BancoNaoExiste(erro))
            throw;
    }
    if (banco && !Incompleto(*banco))
        throw EDatabaseError(QString("O banco de dados \"%1\" já existe e não será substituído.").arg(config.Banco));
    if (banco)
        banco->Apagar(); // left by a creation that was cut off
    banco = CriarBanco(config);
    try {
        Preencher(*banco, andamento);
    } catch (...) {
        try {
            banco->Apagar();
        } catch (const EDatabaseError &) {
            // The line is gone: the mark keeps anybody from working on it, and the next creation removes it.
        }
        // Passes on the error that stopped Preencher, not one from the attempt to remove the
        // database.
        throw;
    }
    banco.reset();
    ConcluirBanco(config);
}

void CriarArquivo(const TnConfigBanco &config, const std::function<void(int, int)> &andamento)
{
    if (QFileInfo::exists(config.Banco))
        throw EDatabaseError(QString("O arquivo \"%1\" já existe e não será substituído.").arg(config.Banco));
    const QFileInfo destino(config.Banco);
    if (!QDir().mkpath(destino.absolutePath()))
        throw EDatabaseError(QString("Não foi possível criar a pasta \"%1\".").arg(destino.absolutePath()));
    TnConfigBanco provisorio = config;
    provisorio.Banco += ".novo";
    QFile::remove(provisorio.Banco); // left by a creation that was cut off
    // The new database is held only until the end of this statement, so this routine has let go of
    // it before ConcluirBanco and the renaming.
    Preencher(*CriarBanco(provisorio), andamento);
    ConcluirBanco(provisorio);
    // QFile::rename doesn't overwrite, so a file that has taken the name since the check above
    // stays, and the creation fails.
    if (!QFile::rename(provisorio.Banco, config.Banco))
        throw EDatabaseError(QString("Não foi possível criar o banco de dados \"%1\".").arg(config.Banco));
}

}

std::shared_ptr<TnBanco> CriarBancoDoSistema(const TnConfigBanco &config, const std::function<void(int, int)> &andamento)
{
    config.Servidor.isEmpty() ? CriarArquivo(config, andamento) : CriarNoServidor(config, andamento);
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
    // Takes the number from the very statement that writes it into a new database, so the version
    // is kept in one place. A script that can't be opened gives an empty text, which doesn't match
    // and raises below.
    const auto versao = linha.match(arquivo.open(QIODevice::ReadOnly) ? QString::fromUtf8(arquivo.readAll()) : QString());
    if (!versao.hasMatch())
        throw Exception("O programa está incompleto: falta a versão do banco de dados.");
    return versao.captured(1).toLongLong();
}

}

namespace {

/// The database chooses its indexes by how selective they were when that was last counted. Nobody would think of it, so it is
/// counted again whenever a tenth has been added.
void RenovarEstatisticas(TnBanco &banco)
{
    // In whole numbers, with 1000 pages remembered, 1100 is not yet enough (11000 against 11000)
    // but 1101 is. Without a row 'E' the size counts as 0 and the statistics are due.
    const auto consulta =
        banco.Preparar("select 1 from MON$DATABASE left join VERSAO on CHAVE = 'E' where MON$PAGES * 10 > coalesce(DADO, 0) * 11");
    banco.Iniciar(ntEscrita); // the read transaction stays open, and would go on seeing the stations of this moment
    consulta->Abrir(ntEscrita);
    const bool cresceu = consulta->Buscar();
    consulta->Fechar();
    banco.Efetivar(ntEscrita);
    if (!cresceu)
        return;
    try {
        Executar(banco, LembrarTamanho); // and so only one of several stations goes on
        Executar(banco, R"(execute block as declare INDICE varchar(31); begin
            for select trim(RDB$INDEX_NAME) from RDB$INDICES where RDB$SYSTEM_FLAG = 0 into :INDICE do
                execute statement 'set statistics index "' || INDICE || '"';
            end)");
    } catch (const EDatabaseError &) {
        banco.Desfazer(ntEscrita); // without the owner's rights it is as fast as before
    }
}

}

std::shared_ptr<TnBanco> AbrirBancoDoSistema(const TnConfigBanco &config)
{
    auto banco = AbrirBanco(config);
    // Comes before the version, as an unfinished database may lack VERSAO and would be taken for a
    // foreign one. A local file needs no such check: it gets its name only when complete.
    if (!config.Servidor.isEmpty() && config.Tipo == FireBird && Incompleto(*banco))
        throw EBancoIncompleto(QString("A criação do banco de dados \"%1\" não chegou ao fim.").arg(config.Banco));
    // Stays 0 when VERSAO has no row 'B', which then fails the comparison as version 0.0.0.0.
    int64_t versao = 0;
    try {
        const auto consulta = banco->Preparar("select DADO from VERSAO where CHAVE = 'B'");
        consulta->Abrir(ntLeitura);
        if (consulta->Buscar())
            versao = consulta->Linha()[0].Numero;
        consulta->Fechar();
    } catch (const EDatabaseError &erro) {
        // In Firebird an invalid statement means that VERSAO or its columns are missing; other
        // errors go on as they are. With another type of database, each database error here is
        // read as a foreign database.
        if (config.Tipo == FireBird && !ComandoInvalido(erro))
            throw;
        throw EDatabaseError(QString("\"%1\" não é um banco de dados deste sistema.").arg(config.Banco));
    }
    // Read once for the whole run of the program, as the scripts are part of it.
    static const int64_t esperada = VersaoDosScripts();
    if (versao != esperada)
        throw EDatabaseError(QString("O banco de dados \"%1\" é da versão %2, e este programa trabalha com a versão %3. %4")
                                 .arg(config.Banco, TextoDaVersao(versao), TextoDaVersao(esperada),
                                      versao > esperada ? "Atualize o programa nesta estação."
                                                        : "O banco de dados é o mais antigo: é ele que precisa ser atualizado."));
    if (config.Tipo == FireBird)
        RenovarEstatisticas(*banco);
    return banco;
}

void ConferirChaveDosSegredos(TnDMConexao &conexao)
{
    // The first station to come stores the fingerprint of its key. UNICA is always 1, so when two
    // try at once the second insert breaks the key, and the second reading gets the row that won.
    // Both then go through the same comparison below.
    const auto ler = [&] { return conexao.ExecuteQuery("select IMPRESSAO, ORIGEM from CHAVESEGREDOS"); };
    auto conhecida = ler();
    if (conhecida->IsEmpty()) {
        try {
            conexao.ExecutarSQLDireto("insert into CHAVESEGREDOS (UNICA, IMPRESSAO, ORIGEM) values (1, ?, ?)",
                                      {ImpressaoDaChave(true), QSysInfo::machineHostName() + ':' + ArquivoDaChave()});
        } catch (const EDatabaseError &erro) {
            if (erro.Erro != EDatabaseError::ChavePrimaria) // else another station was first
                throw;
        }
        conhecida = ler();
    }
    // An empty fingerprint means that the station has no key and only changes the message. ORIGEM
    // names the machine and the file, as "host:path", of the station that stored the row.
    if (const QString propria = ImpressaoDaChave(false); propria != (*conhecida)["IMPRESSAO"].AsString())
        throw Exception(QString("%1 Copie o arquivo \"%2\", ou o de outra estação que já usa este banco de dados, para \"%3\".")
                            .arg(propria.isEmpty() ? "Esta estação não tem a chave das senhas guardadas."
                                                   : "A chave das senhas guardadas desta estação não é a do banco de dados.",
                                 (*conhecida)["ORIGEM"].AsString(), ArquivoDaChave()));
}
