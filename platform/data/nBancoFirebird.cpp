/*
 * Speaks to Firebird through its object interface, with the engine inside the program or on a
 * server, and presents it as TnBanco and TnComando. A connection has at most one reading and one
 * writing transaction, and its statements run in either. Values travel in message buffers whose
 * layout the engine describes: SetParam fills the input buffer, Executar or Abrir hands it over,
 * and LerLinha turns the output buffer into cells. Ordinary calls go through Chamar, which
 * translates refusals and tells the watch when a call begins and ends. Mestre prepares the
 * environment before it hands out the engine's interface.
 */
#include "nBanco.h"
#include "nArquivoInteiro.h"
#include "nCancelarComando.h"
#include "nEscritaPropria.h"
#include "nExcecoes.h"
#include "nIdasAoBanco.h"
#include "nTabelaMem.h"
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>
#include <bit>
#include <cerrno>
#include <clocale>
#include <condition_variable>
#include <csignal>
#include <dlfcn.h>
#include <fcntl.h>
#include <firebird/Interface.h>
#include <ibase.h>
#include <langinfo.h>
#include <map>
#include <mutex>
#include <netdb.h>
#include <poll.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

using namespace Firebird;

namespace {

// Day 0 of a TDateTime, 30/12/1899, is day 15018 of the engine. SetParam adds the difference and
// LerLinha takes it off again.
constexpr int64_t DiasAte1899 = 15018;     // the engine counts its days from 17/11/1858
// Iniciar puts it into the lowest of four bytes, so a value above 255 would need the next byte as
// well: 300 would be 44, 1.
constexpr unsigned EsperaPorBloqueio = 30; // seconds
constexpr int CharsetUTF8 = 4;

// An unchanged file is left alone, so an ordinary start writes nothing.
void GravarSeMudou(const QString &nome, const QByteArray &conteudo)
{
    QFile atual(nome);
    if (atual.open(QIODevice::ReadOnly) && atual.readAll() == conteudo)
        return;
    QSaveFile arquivo(nome); // a program that starts at the same time never sees half a file
    if (!GravarInteiro(arquivo, conteudo))
        throw EDatabaseError(QString("Não foi possível gravar a configuração do banco de dados em \"%1\".").arg(nome));
}

/// The engine reads its settings from a folder named in the environment, before its first call. Ours lets several
/// programs of one machine open the same file, which the engine's own settings don't.
void PrepararMotor()
{
    // It opens files by names in the character set of the process, which without a locale has no accents.
    if (qstrcmp(nl_langinfo(CODESET), "UTF-8") != 0)
        setlocale(LC_CTYPE, "C.UTF-8");
    // Its own folder for the locks belongs to whoever was first on this machine, and no other account gets in.
    if (qEnvironmentVariableIsEmpty("FIREBIRD_LOCK")) {
        // The account's number in the name brings all programs of one account to the same folder,
        // where they see each other's locks.
        const QByteArray travas = "/tmp/mirvane-" + QByteArray::number(geteuid());
        struct stat pasta{};
        // The result isn't looked at, because the folder is usually there from an earlier run. The
        // lstat that follows decides: it doesn't follow links, so only a real folder owned by this
        // account passes.
        mkdir(travas, S_IRWXU);
        if (lstat(travas, &pasta) != 0 || !S_ISDIR(pasta.st_mode) || pasta.st_uid != geteuid())
            throw EDatabaseError(QString("A pasta \"%1\" não pode ser criada, ou pertence a outra conta.").arg(QString(travas)));
        qputenv("FIREBIRD_LOCK", travas);
    }
    // Whoever has set this variable keeps his own settings, and nothing below is written.
    if (!qEnvironmentVariableIsEmpty("FIREBIRD"))
        return;
    QString pasta = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/mirvane/firebird";
    QDir().mkpath(pasta + "/intl");
    // The canonical name is empty when the folder couldn't be made; the plain one is kept then,
    // and the writing below reports the failure.
    if (const QString real = QFileInfo(pasta).canonicalFilePath(); !real.isEmpty())
        pasta = real; // somebody's home may be a link
    // The locks of a program that was killed are given up when somebody waits for them this many seconds. A server sends as many rows
    // at once as the largest buffer takes.
    GravarSeMudou(pasta + "/firebird.conf",
                  "ServerMode = Classic\nDeadlockTimeout = 1\nDefaultDbCachePages = 2048\nUdfAccess = None\n"
                  "TcpRemoteBufferSize = 32767\n");
    // Character sets are looked for in the same folder, and a link there, or on the way there, isn't followed.
    Dl_info biblioteca{};
    // The address of a function of the client library tells which file it was loaded from. The
    // character sets are looked for from that folder.
    dladdr(reinterpret_cast<void *>(&fb_get_master_interface), &biblioteca);
    const QString origem = QFileInfo(QFile::decodeName(biblioteca.dli_fname)).absolutePath();
    // The first place that can be opened wins. When neither can, nothing is raised here, and the
    // folder simply has no such library.
    for (const char *lugar : {"/firebird/3.0/intl/libfbintl.so", "/../intl/libfbintl.so"}) {
        QFile conjuntos(origem + QString::fromLatin1(lugar));
        if (conjuntos.open(QIODevice::ReadOnly)) {
            GravarSeMudou(pasta + "/intl/libfbintl.so", conjuntos.readAll());
            break;
        }
    }
    // Comes last, when the files that the engine will look for are in place.
    qputenv("FIREBIRD", QFile::encodeName(pasta));
}

/// The engine takes the signals that end a program, closes the databases and lets it run on without them. Whoever opens a
/// database keeps one of these meanwhile.
class TnGuardaSinais {
public:
    // Passing no new action only reads the present ones, so construction changes nothing. It has
    // to come before the engine's call, or the engine's own handlers would be the ones remembered.
    TnGuardaSinais()
    {
        sigaction(SIGINT, nullptr, &interromper);
        sigaction(SIGTERM, nullptr, &terminar);
    }
    // Runs when the opening raises too, so a refused database also leaves the program's handlers
    // in force.
    ~TnGuardaSinais()
    {
        sigaction(SIGINT, &interromper, nullptr);
        sigaction(SIGTERM, &terminar, nullptr);
    }

private:
    struct sigaction interromper, terminar;
};

// The language runs the initialiser of a local static once, even when several threads arrive
// together, and the others wait for it. So the environment is complete before any of them has the
// interface. When PrepararMotor raises, the static stays uninitialised and the next call tries
// again.
IMaster *Mestre()
{
    static IMaster *const mestre = [] {
        PrepararMotor();
        return fb_get_master_interface();
    }();
    return mestre;
}

// Each call of fb_interpret writes one message and moves the pointer on; it answers 0 when the
// vector is used up.
QString TextoDoMotor(const ISC_STATUS *vetor)
{
    QStringList linhas;
    char linha[1024];
    const ISC_STATUS *p = vetor;
    while (fb_interpret(linha, sizeof linha, &p) > 0)
        linhas << QString::fromUtf8(linha);
    return linhas.join(u' ');
}

/// Turns the engine's status into a message for the person at the screen; names of constraints stay in it.
EDatabaseError Traduzir(const ISC_STATUS *vetor, const QString &arquivo)
{
    const QString original = TextoDoMotor(vetor);
    QStringList textos; // the arguments, in order
    std::vector<long> codigos;
    // The vector is a sequence of pairs, a kind and its value. A counted string takes three
    // entries, kind, length and pointer, so the step is 3 there; with a step of 2 the pointer
    // would be read as a kind.
    for (const ISC_STATUS *p = vetor; *p != isc_arg_end; p += *p == isc_arg_cstring ? 3 : 2) {
        if (*p == isc_arg_gds && p[1])
            codigos.push_back(long(p[1]));
        else if (*p == isc_arg_string || *p == isc_arg_interpreted)
            textos << QString::fromUtf8(reinterpret_cast<const char *>(p[1]));
    }
    // The first code is the one that the exception carries, and the one that BancoNaoExiste and
    // ComandoInvalido compare. The tests below use tem instead, which finds a code anywhere in the
    // vector.
    const long codigo = codigos.empty() ? 0 : codigos.front();
    const auto tem = [&](long procurado) { return std::ranges::find(codigos, procurado) != codigos.end(); };
    const auto erro = [&](const QString &texto, EDatabaseError::Tipo tipo = EDatabaseError::Outro, const QString &objeto = {}) {
        return EDatabaseError(texto, tipo, objeto, codigo);
    };

    // The order of these tests matters. One failure brings several codes, and the first test that
    // fits gives the message, so the precise causes stand before broad ones such as isc_io_error.
    // The texts are arguments in the engine's order, and value() gives an empty one where the
    // engine sent fewer.
    if (tem(isc_unique_key_violation))
        return erro(QString("Já existe um registro com esta chave. (%1, tabela %2)").arg(textos.value(0), textos.value(1)),
                    EDatabaseError::ChavePrimaria, textos.value(0));
    if (tem(isc_no_dup))
        return erro(QString("Já existe um registro com estes dados. (%1)").arg(textos.value(0)), EDatabaseError::IndiceUnico,
                    textos.value(0));
    if (tem(isc_foreign_key)) {
        const bool usado = tem(isc_foreign_key_references_present);
        const QString qual = textos.size() > 2 ? u' ' + textos[2].remove(u'"') : QString(); // (CODIGOESCRIT = 1, CODIGOPESSOAFIN = 6)
        return erro(
            usado ? QString("O registro é usado por outros e não pode ser excluído nem ter a chave alterada. (%1, tabela %2)")
                        .arg(textos.value(0), textos.value(1))
                  : QString("O registro refere-se a outro que não existe%3. (%1, tabela %2)").arg(textos.value(0), textos.value(1), qual),
            EDatabaseError::ChaveEstrangeira, textos.value(0));
    }
    // The comparison serves as an index. With two texts or more it is 1, the message that follows
    // the exception's name; with a single text it is 0, and that one is shown.
    if (tem(isc_except) || tem(isc_except2) || tem(isc_exception_name)) // raised by a trigger or procedure: its text is meant to be read
        return erro(textos.value(textos.size() > 1), EDatabaseError::Outro, textos.value(0));
    if (tem(isc_check_constraint))
        return erro(QString("Os dados não atendem à regra %1 da tabela %2.").arg(textos.value(0), textos.value(1)), EDatabaseError::Outro,
                    textos.value(0));
    if (tem(isc_not_valid) || tem(isc_not_valid_for))
        return erro(QString("O campo %1 é obrigatório e não foi informado, ou tem um valor que não é permitido.").arg(textos.value(0)));
    if (tem(isc_lock_timeout) || tem(isc_lock_conflict) || tem(isc_deadlock) || tem(isc_update_conflict))
        return erro(QString("Outra estação está alterando os mesmos dados. Tente novamente. (%1)").arg(original));
    if (tem(isc_wrong_ods))
        return erro(
            QString("O banco de dados \"%1\" foi criado por uma versão mais nova ou diferente e não pode ser aberto por este programa.")
                .arg(arquivo));
    if (tem(isc_bad_db_format))
        return erro(QString("O arquivo \"%1\" está danificado ou não é um banco de dados.").arg(arquivo));
    if (tem(isc_db_corrupt) || tem(isc_bug_check))
        return erro(QString("O banco de dados \"%1\" está danificado. Restaure a última cópia de segurança. (%2)").arg(arquivo, original));
    if (tem(isc_already_opened) || tem(isc_instance_conflict) || tem(isc_lock_dir_access) || tem(isc_lockmanerr))
        return erro(QString("O banco de dados \"%1\" está em uso exclusivo por outro programa. (%2)").arg(arquivo, original));
    if (tem(isc_login) || tem(isc_login_error))
        return erro(QString("O servidor do banco de dados \"%1\" recusou o usuário ou a senha.").arg(arquivo));
    // Puts isc_no_priv into the exception whichever of the two codes was found, and wherever it
    // stood in the vector, so a caller can recognise the case by Codigo.
    if (tem(isc_no_priv) || tem(isc_dyn_no_priv))
        return EDatabaseError(
            QString("O usuário do banco de dados não tem direitos em \"%1\". Use o usuário que o criou. (%2)").arg(arquivo, original),
            EDatabaseError::Outro, {}, isc_no_priv);
    if (tem(isc_shutdown) || tem(isc_att_shutdown))
        return erro(QString("O banco de dados \"%1\" está fechado para manutenção.").arg(arquivo));
    if (tem(isc_network_error) || tem(isc_net_read_err) || tem(isc_net_write_err) || tem(isc_conn_lost) || tem(isc_lost_db_connection)
        || tem(isc_unavailable))
        return erro(QString("Não há conexão com o servidor do banco de dados \"%1\". (%2)").arg(arquivo, original));
    if (tem(isc_io_error))
        return erro(QString("Não foi possível ler ou gravar o banco de dados \"%1\". (%2)").arg(arquivo, original));
    return erro(QString("Erro no banco de dados: %1").arg(original));
}

/// The text as the database can hold it; one character too many is named before any statement runs. A statement's own text says nothing to
/// people.
QByteArray TextoParaBanco(const QString &original, bool comando = false)
{
    // Accepts what Windows-1252 can hold: ASCII, the range A0 to FF that it shares with Latin-1,
    // and the listed characters, which it keeps at 80 to 9F.
    const auto cabe = [](QChar c) {
        static const QString extras = "€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ";
        return c.unicode() < 0x80 || (c.unicode() >= 0xA0 && c.unicode() <= 0xFF) || extras.contains(c);
    };
    // A text that fits is sent as it is. Only otherwise is it composed, because an "a" followed by
    // a combining tilde doesn't fit while the single character "ã" does.
    if (std::ranges::all_of(original, cabe))
        return original.toUtf8();
    const QString texto = original.normalized(QString::NormalizationForm_C);
    for (qsizetype i = 0; i < texto.size(); ++i)
        if (!cabe(texto[i])) {
            // A character outside the basic plane takes two QChars. Both go into the message,
            // since half of the pair can't be shown.
            const QString caractere = texto.mid(i, texto[i].isHighSurrogate() ? 2 : 1);
            throw EConvertError(
                comando
                    ? QString("O banco de dados não tem o caractere \"%1\".").arg(caractere)
                    : QString("O caractere \"%1\" não pode ser gravado no banco de dados. Texto: \"%2\"").arg(caractere, texto.left(100)));
        }
    return texto.toUtf8();
}

/// The engine repeats a call of the system while errno says that a signal interrupted it, even when the call succeeded: what
/// an earlier call of ours left there would keep it going for ever.
void EsquecerInterrupcao() { errno = 0; }

/// The client library waits for ever on a line that has gone silent. This cuts the line when one call takes too long.
class TnVigia {
public:
    // A thread wakes every quarter of a second and compares the start of the running call with the
    // clock, so with a limit of 120 seconds the cut comes up to about a quarter of a second later.
    // The exchange on Desistiu makes it happen once. The thread uses the connection by plain
    // pointer; whoever creates the watch must hold a reference until the thread has ended.
    TnVigia(IAttachment *conexao, std::chrono::seconds limite)
        : linha([this, conexao, limite](const std::stop_token &parar) {
              std::mutex trava;
              std::unique_lock posse(trava);
              // A request to stop ends the wait at once, so destroying the watch doesn't cost the
              // rest of the quarter second. The mutex guards no data; the condition variable just
              // needs one.
              while (!std::condition_variable_any().wait_for(posse, parar, std::chrono::milliseconds(250),
                                                             [&] { return parar.stop_requested(); }))
                  if (const auto inicio = desde.load(); inicio != Livre && Relogio::now() - inicio > limite && !Desistiu.exchange(true)) {
                      // The wrapper that doesn't throw is used here, because an exception that
                      // left the thread would end the program.
                      CheckStatusWrapper status(Mestre()->getStatus());
                      // Breaks the connection from outside. The call that was waiting then returns
                      // with an error, and Chamar finds Desistiu set.
                      conexao->cancelOperation(&status, fb_cancel_abort);
                      status.dispose();
                  }
          })
    {}

    // Marks a call as running for as long as it lives. Without a watch it does nothing. Two of
    // them must not overlap on one watch: the end of the inner one would clear the start of the
    // outer, which would then run without a limit.
    struct TnChamada {
        explicit TnChamada(TnVigia *vigia) : vigia(vigia)
        {
            if (vigia)
                vigia->desde = Relogio::now();
        }
        ~TnChamada()
        {
            if (vigia)
                vigia->desde = Livre;
        }
        TnVigia *vigia;
    };
    // Never goes back to false. After the cut, each failure in Chamar is reported as a server that
    // stopped answering.
    std::atomic<bool> Desistiu = false;

private:
    using Relogio = std::chrono::steady_clock;
    // The clock's zero point stands for "no call is running", which saves a second atomic that
    // would have to change together with the first.
    static constexpr Relogio::time_point Livre{};
    std::atomic<Relogio::time_point> desde = Livre;
    // Has to stay the last member. The thread starts during construction and reads desde and
    // Desistiu, which must exist by then; on destruction it is stopped and joined first, before
    // they go.
    std::jthread linha;
};

class TnBancoFirebird;

// Keeps a prepared statement, its two message buffers and at most one open cursor. Parameters hold
// their values from one run to the next until they are set again, and a new run closes the cursor
// of the one before.
class TnComandoFirebird : public TnComando {
public:
    TnComandoFirebird(std::shared_ptr<TnBancoFirebird> conexao, const QString &sql);
    ~TnComandoFirebird() override;

    const std::vector<TnColunaBanco> &Colunas() const override { return colunas; }
    int ParamCount() const override { return int(parametros.size()); }
    void SetParam(int posicao, const Variant &valor) override;
    int64_t Executar(TnTipoTransacao transacao) override;
    void Abrir(TnTipoTransacao transacao) override;
    bool Buscar() override;
    void Fechar() override;
    const std::vector<TnCelulaBanco> &Linha() const override { return linha; }
    QByteArray LerBlob(int64_t identificacao) override;

private:
    // Where one value lies in a message buffer: its data at Deslocamento, and at DeslocamentoNulo
    // a short that is -1 for null. Bytes is the room it has and Letras the characters that fit;
    // they differ for UTF-8 texts.
    struct TnPosicao {
        TnFieldType Tipo;
        unsigned SQLTipo, Bytes, Letras, Deslocamento, DeslocamentoNulo;
        int Decimais;
    };
    std::vector<TnPosicao> Descrever(IMessageMetadata *descricao);
    void PrepararParametros(TnTipoTransacao transacao);
    void LerLinha();

    // Declared before banco, which refers to the object it holds. It also keeps the connection
    // alive until the destructor has freed the statement.
    const std::shared_ptr<TnBancoFirebird> mantida;
    TnBancoFirebird &banco;
    IStatement *comando = nullptr;
    IResultSet *resultado = nullptr;
    IMessageMetadata *entrada = nullptr, *saida = nullptr;
    std::vector<TnColunaBanco> colunas;
    std::vector<TnPosicao> parametros, posicoes;
    std::vector<bool> fixas; ///< columns whose texts come padded with blanks
    std::vector<unsigned char> bufferEntrada, bufferSaida;
    std::vector<std::pair<int, QByteArray>> blobs; ///< written when the statement runs, in its transaction
    // The cells only point at their texts. Those of text blobs lie here and the others in
    // bufferSaida, and the next row overwrites both.
    std::vector<QByteArray> textos;                ///< of text blobs in the current row
    std::vector<TnCelulaBanco> linha;
    // The transaction of the last run, in which the blobs of the current row are read.
    TnTipoTransacao transacaoAberta = ntLeitura;
    const bool umaLinha; ///< it inserts the values that it gives
};

class TnBancoFirebird : public TnBanco, public std::enable_shared_from_this<TnBancoFirebird> {
public:
    TnBancoFirebird(const TnConfigBanco &config, TnAbertura modo);
    ~TnBancoFirebird() override;

    std::unique_ptr<TnComando> Preparar(const QString &sql) override
    {
        return std::make_unique<TnComandoFirebird>(shared_from_this(), sql);
    }
    void Iniciar(TnTipoTransacao transacao) override;
    void Efetivar(TnTipoTransacao transacao) override { Encerrar(transacao, true); }
    void Desfazer(TnTipoTransacao transacao) override { Encerrar(transacao, false); }
    bool Aberta(TnTipoTransacao transacao) const override { return transacoes[transacao] != nullptr; }
    void CriarPonto(const QString &nome) override { ExecutarTexto("SAVEPOINT " + nome.toLatin1()); }
    // At once: one that the next of its name replaces, while others stand above it, takes entries of changed rows out of their indexes.
    void LiberarPonto(const QString &nome) override { ExecutarTexto("RELEASE SAVEPOINT " + nome.toLatin1() + " ONLY"); }
    void VoltarAoPonto(const QString &nome) override { ExecutarTexto("ROLLBACK TO SAVEPOINT " + nome.toLatin1()); }
    void Apagar() override;
    bool Responde() override;

    QByteArray LerBlob(int64_t identificacao, TnTipoTransacao transacao, bool texto);
    int64_t GravarBlob(const QByteArray &bytes, TnTipoTransacao transacao, bool texto);

    /// Runs a call of the engine; its refusal becomes a readable exception.
    template <class Chamada> auto Chamar(Chamada chamada) const
    {
        // Has to come directly before the engine is entered, since any system call of the program
        // may have left the value there.
        EsquecerInterrupcao();
        ThrowStatusWrapper status(Mestre()->getStatus());
        struct Fim {
            ThrowStatusWrapper &s;
            ~Fim() { s.dispose(); }
        } fim{status};
        const TnVigia::TnChamada vigiada(vigia.get());
        try {
            return chamada(&status);
        } catch (const FbException &erro) {
            // After a cut by the watch, the engine's own error speaks only of a broken connection;
            // the reason is given instead.
            if (vigia && vigia->Desistiu)
                throw EDatabaseError(
                    QString("Não há conexão com o servidor do banco de dados \"%1\": ele deixou de responder.").arg(arquivo));
            throw Traduzir(erro.getStatus()->getErrors(), arquivo);
        }
    }

    /// One that waits for the database's answer.
    template <class Chamada> auto Perguntar(Chamada chamada) const
    {
        // Counts the trip before it is made, so a refused call counts too.
        ++IdasAoBanco();
        return Chamar(chamada);
    }

    IAttachment *conexao = nullptr;
    // Indexed by TnTipoTransacao; null means that none is open.
    ITransaction *transacoes[2] = {};
    QString arquivo;

private:
    // Stays open as long as the connection, because the reservation belongs to the open file and
    // ends when it is closed.
    QFile reservado;
    void Encerrar(TnTipoTransacao transacao, bool efetivar);
    void ExecutarTexto(const QByteArray &sql);
    std::unique_ptr<TnVigia> vigia;
    // Tells the destructor that the database is gone and there is nothing left to detach from.
    bool apagado = false;
    int64_t ligacao = 0; ///< its number
};

// ---- own transactions

/// By connection, the first and the last number of those that follow each other. It outlives the last connection.
auto &proprias = *new std::map<int64_t, std::vector<std::pair<int64_t, int64_t>>>;
// The map is shared by all connections of the program, which may live in different threads.
std::mutex dasProprias;

/// A number that a connection or a transaction tells of itself.
template <class Dono> int64_t PerguntarNumero(Dono *dono, ThrowStatusWrapper *status, unsigned char pergunta)
{
    unsigned char resposta[16] = {};
    dono->getInfo(status, 1, &pergunta, sizeof resposta, resposta);
    int64_t numero = 0;
    // The answer is the code asked for, a length of two bytes and the number, both with the lowest
    // byte first. The data begins at index 3, and the loop goes from the highest byte down: a
    // length of 4 and the bytes 10 27 00 00 give 0x2710, which is 10000. Eight bytes at most are
    // taken, as many as the result holds.
    for (int i = std::min<int>(resposta[1], 8); i > 0; --i)
        numero = numero << 8 | resposta[2 + i];
    return numero;
}

// ---- connection

/// Programs of two accounts don't see each other's locks, so they can't have a file open at once. Each holds a byte for its
/// account, far behind the file's end.
void ReservarParaEstaConta(QFile &arquivo)
{
    // A lock may lie beyond the end of a file, so these bytes can't meet the file's contents.
    // Account 1000 gets the byte 2^60 + 1001.
    constexpr off_t Contas = off_t(1) << 60;
    const off_t propria = Contas + 1 + geteuid();
    if (!arquivo.open(QIODevice::ReadOnly))
        return; // the engine says why
    // A read lock can be held by many at once, so several programs of the same account share their
    // byte. It is taken before the others are looked for: when two accounts start together, at
    // least one of them sees the other.
    struct flock reserva{.l_type = F_RDLCK, .l_whence = SEEK_SET, .l_start = propria, .l_len = 1};
    fcntl(arquivo.handle(), F_OFD_SETLK, &reserva);
    // The two ranges are all the bytes around the own one. For account 1000 the first covers 1001
    // bytes, from 2^60 to 2^60 + 1000, and the second starts at 2^60 + 1002.
    for (const auto &[inicio, bytes] : {std::pair{Contas, propria - Contas}, {propria + 1, off_t(0)}}) { // 0: all that follow
        struct flock outra{.l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = inicio, .l_len = bytes};
        // Only asks, and locks nothing. The question is put for a write lock because that
        // conflicts with the read locks of others; a read lock would find no conflict. Where the
        // file system can't answer, the opening goes on.
        if (fcntl(arquivo.handle(), F_OFD_GETLK, &outra) == 0 && outra.l_type != F_UNLCK)
            throw EDatabaseError(QString("O banco de dados \"%1\" está aberto em outra conta deste computador. "
                                         "Para usá-lo de várias contas, instale um servidor.")
                                     .arg(arquivo.fileName()));
    }
}

/// Where the network swallows what is sent to a server, the client library would wait for minutes. All else that may be wrong it
/// says soon, and in its own words.
void ExigirResposta(const TnConfigBanco &config)
{
    // The limit is multiplied by 1000 for poll, which takes an int. The maximum keeps the product
    // at 3,600,000; a very large setting would overflow without it.
    constexpr int PortaPadrao = 3050, Maximo = 3600;
    const addrinfo pedido{.ai_socktype = SOCK_STREAM};
    addrinfo *enderecos = nullptr;
    // A name that can't be resolved is left to the client library, which reports it in its own
    // words.
    if (getaddrinfo(config.Servidor.toUtf8().constData(), QByteArray::number(config.Porta ? config.Porta : PortaPadrao).constData(),
                    &pedido, &enderecos)
        != 0)
        return;
    bool calado = false;
    // Only silence leads on to the next address. A connection made or refused makes calado false,
    // which ends the loop, and the rest is left to the client library. Each silent address costs
    // the whole limit, so two of them take 240 seconds with a limit of 120.
    for (const addrinfo *endereco = enderecos; endereco; endereco = calado ? endereco->ai_next : nullptr) {
        const int soquete = socket(endereco->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        pollfd espera{soquete, POLLOUT, 0};
        calado = connect(soquete, endereco->ai_addr, endereco->ai_addrlen) != 0 && errno == EINPROGRESS
            && poll(&espera, 1, std::min(config.LimiteEspera, Maximo) * 1000) == 0;
        close(soquete);
    }
    freeaddrinfo(enderecos);
    if (calado)
        throw EDatabaseError(QString("O servidor \"%1\" não respondeu em %2 segundos.").arg(config.Servidor).arg(config.LimiteEspera));
}

// The checks of the file come before the engine's call, so that each case has a message of its
// own. They apply to a local database only: with a server, Banco is a name that means something on
// the other machine.
TnBancoFirebird::TnBancoFirebird(const TnConfigBanco &config, TnAbertura modo) : arquivo(config.Banco), reservado(config.Banco)
{
    const bool local = config.Servidor.isEmpty(), criar = modo == naCriar;
    if (config.Banco.trimmed().isEmpty())
        throw EDatabaseError("O banco de dados não foi configurado.");
    if (local) {
        const QFileInfo info(config.Banco);
        if (criar && info.exists())
            throw EDatabaseError(QString("O arquivo \"%1\" já existe e não será substituído.").arg(arquivo));
        if (!criar && !info.exists())
            throw EDatabaseError(QString("O banco de dados \"%1\" não foi encontrado.").arg(arquivo));
        if (!criar && !info.isFile())
            throw EDatabaseError(QString("\"%1\" não é um arquivo de banco de dados.").arg(arquivo));
        if (!criar && !(info.isReadable() && info.isWritable()))
            throw EDatabaseError(QString("Não há permissão para ler e gravar o banco de dados \"%1\".").arg(arquivo));
    }
    // A file that is still to be created has nothing to reserve yet.
    if (local && !criar)
        ReservarParaEstaConta(reservado);
    if (!local && config.LimiteEspera > 0)
        ExigirResposta(config);
    // Lives to the end of the constructor, and so covers the whole opening, also when it fails.
    const TnGuardaSinais sinais;
    QString destino = config.Banco;
    if (!local)
        destino = QString("inet://%1%2/%3").arg(config.Servidor, config.Porta ? QString(":%1").arg(config.Porta) : QString(), config.Banco);
    Chamar([&](ThrowStatusWrapper *status) {
        IXpbBuilder *dpb = Mestre()->getUtilInterface()->getXpbBuilder(status, IXpbBuilder::DPB, nullptr, 0);
        dpb->insertTag(status, isc_dpb_utf8_filename);
        dpb->insertString(status, isc_dpb_user_name, config.Usuario.toUtf8().constData());
        if (!config.Senha.isEmpty())
            dpb->insertString(status, isc_dpb_password, config.Senha.toUtf8().constData());
        // The connection speaks UTF-8 whatever the database stores, and the engine converts
        // between the two. That is why TextoParaBanco has to refuse characters which a WIN1252
        // database has no place for.
        dpb->insertString(status, isc_dpb_lc_ctype, "UTF8");
        if (local) // the engine in this program, without a look for a server
            dpb->insertString(status, isc_dpb_config, "Providers = Engine12");
        if (criar) {
            // The page size, dialect and character set are given at creation and belong to the new
            // database from then on.
            dpb->insertInt(status, isc_dpb_page_size, 8192);
            dpb->insertInt(status, isc_dpb_sql_dialect, SQL_DIALECT_V6);
            dpb->insertString(status, isc_dpb_set_db_charset, "WIN1252");
        }
        // This setting is kept in the database and outlasts the connection. It is off for naCriar,
        // on for naConcluir, and an ordinary opening leaves it as it is.
        if (modo != naAbrir)
            dpb->insertInt(status, isc_dpb_force_write, modo == naConcluir);
        // These helpers give their interfaces back when the opening raises as well.
        struct Fim {
            IXpbBuilder *b;
            ~Fim() { b->dispose(); }
        } fim{dpb};
        IProvider *motor = Mestre()->getDispatcher();
        struct FimMotor {
            IProvider *m;
            ~FimMotor() { m->release(); }
        } fimMotor{motor};
        const auto abrir = criar ? &IProvider::createDatabase<ThrowStatusWrapper> : &IProvider::attachDatabase<ThrowStatusWrapper>;
        conexao = (motor->*abrir)(status, destino.toUtf8().constData(), dpb->getBufferLength(status), dpb->getBuffer(status));
    });
    // The watch begins after the connection is made, as it needs something to cancel. Until then
    // vigia is null, and Chamar runs the opening without a limit of its own.
    if (!local && config.LimiteEspera > 0) {
        conexao->addRef(); // the watch may still speak to it while it is detached
        vigia = std::make_unique<TnVigia>(conexao, std::chrono::seconds(config.LimiteEspera));
    }
}

// Open transactions would stand in the way of dropping the database, so both are undone first. A
// successful drop ends the connection too, and apagado is set only after it; if it fails, the
// destructor detaches as usual.
void TnBancoFirebird::Apagar()
{
    Desfazer(ntLeitura);
    Desfazer(ntEscrita);
    Chamar([&](ThrowStatusWrapper *status) { conexao->dropDatabase(status); });
    apagado = true;
}

TnBancoFirebird::~TnBancoFirebird()
{
    {
        // The lock covers the removal only, so that other connections don't wait while this one
        // says goodbye to its server.
        const std::lock_guard trava(dasProprias);
        proprias.erase(ligacao);
    }
    EsquecerInterrupcao();
    ThrowStatusWrapper status(Mestre()->getStatus());
    // Optional, so that it can end before the destructor does. It marks the whole farewell as one
    // call, so a silent server can't hold it up beyond the limit.
    std::optional<TnVigia::TnChamada> vigiada(vigia.get());
    // Whatever is still open is undone, never committed.
    for (ITransaction *&transacao : transacoes) {
        try {
            if (transacao)
                transacao->rollback(&status);
        } catch (const FbException &) {
            transacao->release(); // the connection is gone, and the server has undone it
        }
        transacao = nullptr;
    }
    try {
        if (!apagado)
            conexao->detach(&status);
    } catch (const FbException &) {
        conexao->release();
    }
    // Has to come before the watch is destroyed, because the end of the mark writes into it.
    vigiada.reset();
    // The temporary that exchange returns dies at the end of the condition, which joins the
    // thread. Only then is the extra reference from the constructor given back, so the thread
    // never speaks to a released connection.
    if (std::exchange(vigia, nullptr))
        conexao->release();
    status.dispose();
}

bool TnBancoFirebird::Responde()
{
    try {
        Chamar([&](ThrowStatusWrapper *status) { conexao->ping(status); });
        return true;
    } catch (const EDatabaseError &) {
        return false;
    }
}

void TnBancoFirebird::Iniciar(TnTipoTransacao transacao)
{
    // Starting one that is open does nothing, so callers needn't ask first.
    if (transacoes[transacao])
        return;
    // Each statement sees what others have committed by then. With rec_version a reader takes the
    // last committed version of a row and doesn't wait for whoever is changing it.
    static constexpr unsigned char leitura[] = {isc_tpb_version3, isc_tpb_read, isc_tpb_read_committed, isc_tpb_rec_version,
                                                isc_tpb_nowait};
    // Waits for a row that another transaction has changed, but not for ever. The timeout is a
    // length of 4 and then the number with its lowest byte first: 30, 0, 0, 0 is 30 seconds. When
    // they are over, the engine's refusal becomes the message about another station.
    static constexpr unsigned char escrita[] = {isc_tpb_version3,
                                                isc_tpb_write,
                                                isc_tpb_read_committed,
                                                isc_tpb_rec_version,
                                                isc_tpb_wait,
                                                isc_tpb_lock_timeout,
                                                4,
                                                EsperaPorBloqueio,
                                                0,
                                                0,
                                                0};
    Perguntar([&](ThrowStatusWrapper *status) {
        transacoes[transacao] = transacao == ntLeitura ? conexao->startTransaction(status, sizeof leitura, leitura)
                                                       : conexao->startTransaction(status, sizeof escrita, escrita);
        if (transacao != ntEscrita)
            return;
        // Asked for once and then kept, since it doesn't change while the connection lasts; 0
        // means not asked yet.
        if (ligacao == 0)
            ligacao = PerguntarNumero(conexao, status, isc_info_attachment_id);
        const int64_t numero = PerguntarNumero(transacoes[ntEscrita], status, isc_info_tra_id);
        const std::lock_guard trava(dasProprias);
        // Numbers in a row are joined into one range to keep the list short. After 101, 102 and
        // 103 it holds (101, 103); when another connection has taken 104, the next own one adds
        // (105, 105). The last range is the only one that can grow, because the numbers rise.
        if (auto &faixas = proprias[ligacao]; !faixas.empty() && faixas.back().second + 1 == numero)
            faixas.back().second = numero;
        else
            faixas.emplace_back(numero, numero);
    });
}

void TnBancoFirebird::Encerrar(TnTipoTransacao transacao, bool efetivar)
{
    if (!transacoes[transacao])
        return;
    // When the engine refuses, the exception leaves before the pointer is cleared. A commit that
    // failed therefore still counts as open and can be undone. On success the engine has released
    // the interface itself, and only the pointer has to go.
    Perguntar([&](ThrowStatusWrapper *status) {
        if (efetivar)
            transacoes[transacao]->commit(status);
        else
            transacoes[transacao]->rollback(status);
    });
    transacoes[transacao] = nullptr;
}

// Runs in the writing transaction, which the caller must have started; savepoints live inside it.
// The name goes into the text without quotes, so it has to be a plain identifier.
void TnBancoFirebird::ExecutarTexto(const QByteArray &sql)
{
    Perguntar([&](ThrowStatusWrapper *status) {
        conexao->execute(status, transacoes[ntEscrita], unsigned(sql.size()), sql.constData(), SQL_DIALECT_V6, nullptr, nullptr, nullptr,
                         nullptr);
    });
}

// Text blobs are kept in the database's character set; the parameter block asks the engine to convert them.
constexpr unsigned char ConversaoDeTexto[] = {isc_bpb_version1, isc_bpb_source_type, 1, isc_blob_text, isc_bpb_target_type, 1,
                                              isc_blob_text};

QByteArray TnBancoFirebird::LerBlob(int64_t identificacao, TnTipoTransacao transacao, bool texto)
{
    // A blob may be asked for after its transaction has ended, and the engine can't open one
    // without a transaction.
    Iniciar(transacao);
    ISC_QUAD id;
    // The identifier is the eight bytes of an ISC_QUAD carried in an integer. It is only copied
    // there and back, and its value as a number means nothing.
    memcpy(&id, &identificacao, sizeof id);
    QByteArray bytes;
    Perguntar([&](ThrowStatusWrapper *status) {
        IBlob *blob =
            conexao->openBlob(status, transacoes[transacao], &id, texto ? sizeof ConversaoDeTexto : 0, texto ? ConversaoDeTexto : nullptr);
        char pedaco[32768];
        unsigned lidos = 0;
        // A segment longer than the buffer comes in several calls, each with a status that isn't
        // plain success. So only the status for "no more data" may end the loop; stopping at
        // anything else would cut the content.
        while (blob->getSegment(status, sizeof pedaco, pedaco, &lidos) != IStatus::RESULT_NO_DATA)
            bytes.append(pedaco, qsizetype(lidos));
        blob->close(status);
    });
    return bytes;
}

int64_t TnBancoFirebird::GravarBlob(const QByteArray &bytes, TnTipoTransacao transacao, bool texto)
{
    ISC_QUAD id{};
    Perguntar([&](ThrowStatusWrapper *status) {
        IBlob *blob = conexao->createBlob(status, transacoes[transacao], &id, texto ? sizeof ConversaoDeTexto : 0,
                                          texto ? ConversaoDeTexto : nullptr);
        // A segment's length has to fit in 16 bits, so the content goes in pieces: 70000 bytes
        // become 32000, 32000 and 6000. Without any bytes the loop doesn't run, and the blob is
        // empty but not null.
        for (qsizetype feito = 0; feito < bytes.size(); feito += 32000)
            blob->putSegment(status, unsigned(std::min<qsizetype>(32000, bytes.size() - feito)), bytes.constData() + feito);
        blob->close(status);
    });
    int64_t identificacao;
    memcpy(&identificacao, &id, sizeof id);
    return identificacao;
}

// ---- statements

TnComandoFirebird::TnComandoFirebird(std::shared_ptr<TnBancoFirebird> conexao, const QString &sql)
    : mantida(std::move(conexao)), banco(*mantida),
      umaLinha(sql.trimmed().startsWith("insert", Qt::CaseInsensitive) && !sql.contains("select", Qt::CaseInsensitive))
{
    const QByteArray texto = TextoParaBanco(sql, true);
    // Preparing needs a transaction; the reading one always serves, and a new table is seen by the writing one only.
    const TnTipoTransacao transacao = banco.Aberta(ntEscrita) ? ntEscrita : ntLeitura;
    banco.Iniciar(transacao);
    banco.Perguntar([&](ThrowStatusWrapper *status) {
        // Asks for the descriptions of columns and parameters along with the answer, so reading
        // them below needs no more trips.
        comando = banco.conexao->prepare(status, banco.transacoes[transacao], unsigned(texto.size()), texto.constData(), SQL_DIALECT_V6,
                                         IStatement::PREPARE_PREFETCH_METADATA);
        // Fixed texts come back padded, and small floats rounded: both are asked for in their better form.
        IMessageMetadata *original = comando->getOutputMetadata(status);
        IMetadataBuilder *construtor = original->getBuilder(status);
        // The lowest bit of a type only says that the value may be null, and it is masked out
        // before each comparison.
        for (unsigned i = 0; i < original->getCount(status); ++i) {
            if ((original->getType(status, i) & ~1u) == SQL_TEXT)
                construtor->setType(status, i, SQL_VARYING);
            else if ((original->getType(status, i) & ~1u) == SQL_FLOAT) {
                construtor->setType(status, i, SQL_DOUBLE);
                construtor->setLength(status, i, sizeof(double));
            }
        }
        saida = construtor->getMetadata(status);
        construtor->release();

        for (unsigned i = 0; i < original->getCount(status); ++i) {
            TnColunaBanco coluna;
            coluna.Nome = QString::fromUtf8(original->getAlias(status, i));
            coluna.Tabela = QString::fromUtf8(original->getRelation(status, i));
            coluna.Campo = QString::fromUtf8(original->getField(status, i));
            coluna.AceitaNulo = original->isNullable(status, i);
            // Asked of the original description, because saida already calls these columns
            // varying. LerLinha needs it to know where trailing blanks are padding.
            fixas.push_back((original->getType(status, i) & ~1u) == SQL_TEXT);
            colunas.push_back(coluna);
        }
        original->release();
        entrada = comando->getInputMetadata(status);
    });
    // Types, lengths and offsets come from the changed description, since that is the layout in
    // which the rows arrive.
    posicoes = Descrever(saida);
    for (size_t i = 0; i < colunas.size(); ++i) {
        colunas[i].Tipo = posicoes[i].Tipo;
        colunas[i].Decimais = posicoes[i].Decimais;
        colunas[i].Tamanho = posicoes[i].Tipo == ftString ? int(posicoes[i].Letras) : 0;
    }
    parametros = Descrever(entrada);
    banco.Chamar([&](ThrowStatusWrapper *status) {
        bufferSaida.resize(saida->getMessageLength(status));
        bufferEntrada.resize(entrada->getMessageLength(status));
    });
    for (const TnPosicao &parametro : parametros) // a value that is never set is null
        *reinterpret_cast<short *>(bufferEntrada.data() + parametro.DeslocamentoNulo) = -1;
    // Sized once, so LerLinha only fills places that exist and the vector that Linha() returns is
    // the same for every row.
    linha.resize(colunas.size());
    textos.resize(colunas.size());
}

TnComandoFirebird::~TnComandoFirebird()
{
    try {
        // The cursor is closed before its statement is freed. Fechar deals with its own database
        // errors, so a failure there doesn't keep the statement from being freed.
        Fechar();
        banco.Chamar([&](ThrowStatusWrapper *status) { comando->free(status); });
    } catch (const EDatabaseError &) {
        comando->release(); // the connection is gone, and with it the statement
    }
    entrada->release();
    saida->release();
}

std::vector<TnComandoFirebird::TnPosicao> TnComandoFirebird::Descrever(IMessageMetadata *descricao)
{
    std::vector<TnPosicao> resultado;
    banco.Chamar([&](ThrowStatusWrapper *status) {
        for (unsigned i = 0; i < descricao->getCount(status); ++i) {
            TnPosicao p{};
            p.SQLTipo = descricao->getType(status, i) & ~1u;
            p.Bytes = p.Letras = descricao->getLength(status, i);
            // The engine gives the scale as a negative power of ten. In a NUMERIC(9,2) the value
            // 12.34 is the whole number 1234 with scale -2, which makes Decimais 2 and the type
            // ftFMTBcd; with scale 0 the same storage is a plain integer.
            p.Decimais = -descricao->getScale(status, i);
            p.Deslocamento = descricao->getOffset(status, i);
            p.DeslocamentoNulo = descricao->getNullOffset(status, i);
            switch (p.SQLTipo) {
            case SQL_SHORT: p.Tipo = p.Decimais ? ftFMTBcd : ftSmallint; break;
            case SQL_LONG: p.Tipo = p.Decimais ? ftFMTBcd : ftInteger; break;
            case SQL_INT64: p.Tipo = p.Decimais ? ftFMTBcd : ftLargeint; break;
            case SQL_FLOAT:
            case SQL_DOUBLE:
            case SQL_D_FLOAT:
                p.Tipo = ftFloat;
                p.Decimais = 0;
                break;
            case SQL_BOOLEAN: p.Tipo = ftBoolean; break;
            case SQL_TYPE_DATE: p.Tipo = ftDate; break;
            case SQL_TYPE_TIME: p.Tipo = ftTime; break;
            case SQL_TIMESTAMP: p.Tipo = ftTimeStamp; break;
            case SQL_BLOB:
            case SQL_QUAD: p.Tipo = descricao->getSubType(status, i) == isc_blob_text ? ftMemo : ftBlob; break;
            default:
                p.Tipo = ftString;
                // The length is in bytes, and the engine reserves four for each UTF-8 character: a
                // VARCHAR(50) comes as 200 and holds 50 letters.
                if (descricao->getCharSet(status, i) == CharsetUTF8)
                    p.Letras /= 4;
            }
            resultado.push_back(p);
        }
    });
    return resultado;
}

// Writes a value into the input buffer in the form that the engine expects. Positions start at 0,
// and one that doesn't exist raises in at().
void TnComandoFirebird::SetParam(int posicao, const Variant &valor)
{
    const TnPosicao &p = parametros.at(size_t(posicao));
    unsigned char *destino = bufferEntrada.data() + p.Deslocamento;
    auto &nulo = *reinterpret_cast<short *>(bufferEntrada.data() + p.DeslocamentoNulo);
    // A blob left from an earlier call for this position has to go, even when the new value is
    // null. The next run would otherwise write it and put its identifier into the buffer.
    std::erase_if(blobs, [&](const auto &b) { return b.first == posicao; });

    if (p.Tipo == ftString) {
        nulo = valor.IsNull() ? -1 : 0;
        if (valor.IsNull())
            return;
        const QByteArray texto = TextoParaBanco(valor.AsString());
        // Counts characters and not bytes, by leaving out the continuation bytes of UTF-8, which
        // start with the bits 10. "ação" has 6 bytes and 4 letters, and fits in a field of 4.
        const auto letras = size_t(std::ranges::count_if(texto, [](char c) { return (c & 0xC0) != 0x80; }));
        if (letras > p.Letras)
            throw EConvertError(
                QString("O texto \"%1\" tem %2 caracteres e o campo aceita %3.").arg(valor.AsString().left(60)).arg(letras).arg(p.Letras));
        // A fixed text fills its whole room with blanks behind it; a varying one has its length in
        // bytes in front, in two bytes.
        if (p.SQLTipo == SQL_TEXT) {
            memset(destino, ' ', p.Bytes);
            memcpy(destino, texto.constData(), size_t(texto.size()));
        } else {
            *reinterpret_cast<unsigned short *>(destino) = static_cast<unsigned short>(texto.size());
            memcpy(destino + sizeof(short), texto.constData(), size_t(texto.size()));
        }
        return;
    }
    // Converter brings the other types to one whole number in the form described at TnCelulaBanco:
    // scaled decimals, parts of a date, or the bits of a double.
    const TnCelula celula = TnColunaMem::Converter(p.Tipo, p.Decimais, 0, valor);
    nulo = celula.Nula ? -1 : 0;
    if (celula.Nula)
        return;
    const int64_t numero = celula.Numero;
    // Converts to the narrower type and compares: 70000 in a short becomes 4464, which is no
    // longer the same number and is refused instead of stored.
    const auto guardar = [&](auto exato) {
        if (int64_t(exato) != numero)
            throw EConvertError(QString("O número %1 é grande demais para o campo.").arg(valor.AsString()));
        memcpy(destino, &exato, sizeof exato);
    };
    // Both are worked out for any type but used only for dates and times. Day 1, 31/12/1899,
    // becomes 15019.
    const int64_t dia = TDateTime::DePartes(numero).Trunc() + DiasAte1899;
    // The parts of a day go to the engine unscaled, as ISC_TIME counts ten-thousandths of a second
    // too: noon is 432,000,000.
    const int64_t hora = TDateTime::DePartes(numero).Hora().Partes();
    switch (p.SQLTipo) {
    case SQL_SHORT: guardar(short(numero)); break;
    case SQL_LONG: guardar(int(numero)); break;
    case SQL_INT64: guardar(numero); break;
    case SQL_FLOAT: {
        const float real = float(std::bit_cast<double>(numero));
        memcpy(destino, &real, sizeof real);
        break;
    }
    case SQL_DOUBLE:
    case SQL_D_FLOAT: memcpy(destino, &numero, sizeof numero); break;
    case SQL_BOOLEAN: *destino = numero != 0; break;
    case SQL_TYPE_DATE: *reinterpret_cast<ISC_DATE *>(destino) = ISC_DATE(dia); break;
    case SQL_TYPE_TIME: *reinterpret_cast<ISC_TIME *>(destino) = ISC_TIME(hora); break;
    case SQL_TIMESTAMP: *reinterpret_cast<ISC_TIMESTAMP *>(destino) = {ISC_DATE(dia), ISC_TIME(hora)}; break;
    // Only the bytes are kept for now, but the text is checked already, so a character that
    // doesn't fit is refused before anything runs.
    default: blobs.emplace_back(posicao, p.Tipo == ftMemo ? TextoParaBanco(valor.AsString()) : valor.AsBytes());
    }
}

void TnComandoFirebird::PrepararParametros(TnTipoTransacao transacao)
{
    banco.Iniciar(transacao);
    // The list isn't emptied, so a statement that runs again writes its blobs again and gets new
    // identifiers. The null flag was already cleared by SetParam; here the identifier takes its
    // place in the buffer.
    for (const auto &[posicao, bytes] : blobs) {
        const TnPosicao &p = parametros[size_t(posicao)];
        const int64_t identificacao = banco.GravarBlob(bytes, transacao, p.Tipo == ftMemo);
        memcpy(bufferEntrada.data() + p.Deslocamento, &identificacao, sizeof identificacao);
    }
}

int64_t TnComandoFirebird::Executar(TnTipoTransacao transacao)
{
    Fechar();
    PrepararParametros(transacao);
    transacaoAberta = transacao;
    const auto linhas = banco.Perguntar([&](ThrowStatusWrapper *status) {
        // A reference, because the engine returns the transaction that is in force after the
        // statement, and it has to be stored where the connection looks for it.
        ITransaction *&atual = banco.transacoes[transacao];
        atual = comando->execute(status, atual, entrada, bufferEntrada.data(), colunas.empty() ? nullptr : saida,
                                 colunas.empty() ? nullptr : bufferSaida.data());
        // When umaLinha is false without need, for instance because a literal contains the word
        // "select", that costs one question and the number is still right.
        return umaLinha ? 1 : int64_t(comando->getAffectedRecords(status)); // the server has to be asked
    });
    // A statement that returns values without a cursor, such as INSERT with RETURNING, has already
    // filled the output buffer. The row is taken over here, and Buscar has no part in it.
    if (!colunas.empty())
        LerLinha();
    return linhas;
}

void TnComandoFirebird::Abrir(TnTipoTransacao transacao)
{
    Fechar();
    PrepararParametros(transacao);
    transacaoAberta = transacao;
    banco.Perguntar([&](ThrowStatusWrapper *status) {
        resultado = comando->openCursor(status, banco.transacoes[transacao], entrada, bufferEntrada.data(), saida, 0);
    });
}

bool TnComandoFirebird::Buscar()
{
    if (!resultado)
        return false;
    // Not counted as a trip, since a row is often taken from a batch that has already arrived.
    const bool tem =
        banco.Chamar([&](ThrowStatusWrapper *status) { return resultado->fetchNext(status, bufferSaida.data()) == IStatus::RESULT_OK; });
    // The last row closes the cursor, so a further Buscar finds none and answers false again.
    if (tem)
        LerLinha();
    else
        Fechar();
    return tem;
}

void TnComandoFirebird::Fechar()
{
    if (!resultado)
        return;
    // The pointer is cleared before the call, so the cursor can't be closed a second time when
    // closing fails.
    IResultSet *aberto = std::exchange(resultado, nullptr);
    try {
        banco.Chamar([&](ThrowStatusWrapper *status) { aberto->close(status); });
    } catch (const EDatabaseError &) {
        aberto->release(); // its transaction has ended, and the cursor with it
    }
}

QByteArray TnComandoFirebird::LerBlob(int64_t identificacao) { return banco.LerBlob(identificacao, transacaoAberta, false); }

void TnComandoFirebird::LerLinha()
{
    for (size_t i = 0; i < posicoes.size(); ++i) {
        const TnPosicao &p = posicoes[i];
        const unsigned char *origem = bufferSaida.data() + p.Deslocamento;
        TnCelulaBanco &celula = linha[i];
        celula.Nula = *reinterpret_cast<const short *>(bufferSaida.data() + p.DeslocamentoNulo) != 0;
        // Number and text of an earlier row stay in the cell, so a reader has to look at Nula
        // first.
        if (celula.Nula)
            continue;
        switch (p.SQLTipo) {
        case SQL_SHORT: celula.Numero = *reinterpret_cast<const short *>(origem); break;
        case SQL_LONG: celula.Numero = *reinterpret_cast<const int *>(origem); break;
        case SQL_INT64:
        // The bits of a double are copied as they are; no conversion to a whole number takes
        // place.
        case SQL_DOUBLE:
        case SQL_D_FLOAT: memcpy(&celula.Numero, origem, 8); break;
        case SQL_BOOLEAN: celula.Numero = *origem; break;
        // The day 15020 of the engine becomes 2 days, which is 1/1/1900.
        case SQL_TYPE_DATE: celula.Numero = (*reinterpret_cast<const ISC_DATE *>(origem) - DiasAte1899) * TDateTime::PartesPorDia; break;
        case SQL_TYPE_TIME: celula.Numero = *reinterpret_cast<const ISC_TIME *>(origem); break;
        case SQL_TIMESTAMP: {
            const auto &momento = *reinterpret_cast<const ISC_TIMESTAMP *>(origem);
            celula.Numero = (momento.timestamp_date - DiasAte1899) * TDateTime::PartesPorDia + momento.timestamp_time;
            break;
        }
        case SQL_BLOB:
        case SQL_QUAD:
            memcpy(&celula.Numero, origem, 8);
            if (p.Tipo == ftMemo) {
                // Text blobs are fetched with the row, one trip for each that isn't null, while
                // binary ones wait until somebody calls LerBlob.
                textos[i] = banco.LerBlob(celula.Numero, transacaoAberta, true);
                celula.Texto = textos[i];
            }
            break;
        default:
            // The first two bytes are the length and the text follows. The cell points straight
            // into the buffer, so nothing is copied.
            celula.Texto =
                QByteArrayView(reinterpret_cast<const char *>(origem) + sizeof(short), *reinterpret_cast<const unsigned short *>(origem));
            // Only padded columns lose their blanks; those that end a varying text were stored
            // with it and stay.
            while (fixas[i] && celula.Texto.endsWith(' '))
                celula.Texto.chop(1);
        }
    }
}

}

int64_t &IdasAoBanco()
{
    // Each thread has a counter of its own, and the reference lets the caller set it back as well
    // as read it.
    static thread_local int64_t idas = 0;
    return idas;
}

bool EhTransacaoPropria(int64_t ligacao, int64_t transacao)
{
    const std::lock_guard trava(dasProprias);
    // A connection without entries gets an empty list, and the answer is no. Both ends of a range
    // belong to it: 101, 102 and 103 are all found in (101, 103).
    return std::ranges::any_of(proprias[ligacao], [&](const auto &faixa) { return faixa.first <= transacao && transacao <= faixa.second; });
}

std::shared_ptr<TnBanco> AbrirFirebird(const TnConfigBanco &config, TnAbertura modo)
{
    // Has to be owned by a shared_ptr, because Preparar hands shared_from_this() to each
    // statement.
    return std::make_shared<TnBancoFirebird>(config, modo);
}

void CancelarComando(TnBanco &banco)
{
    // Does without Chamar on purpose: a TnChamada here would replace and then clear the start of
    // the call that is to be cancelled. The status isn't looked at, so a connection with nothing
    // to cancel raises nothing. For another kind of database the function does nothing.
    if (const auto *firebird = dynamic_cast<TnBancoFirebird *>(&banco)) {
        CheckStatusWrapper status(Mestre()->getStatus());
        firebird->conexao->cancelOperation(&status, fb_cancel_raise);
        status.dispose();
    }
}

namespace {

long CodigoDe(const std::exception &erro)
{
    // An exception that doesn't come from the database gives 0, which none of the codes compared
    // below equals.
    const auto *doBanco = dynamic_cast<const EDatabaseError *>(&erro);
    return doBanco ? doBanco->Codigo : 0;
}

}

bool BancoNaoExiste(const std::exception &erro) { return CodigoDe(erro) == isc_io_error; }
bool ComandoInvalido(const std::exception &erro) { return CodigoDe(erro) == isc_dsql_error; }
