#include "nVKDThread.h"
#include "nCancelarComando.h"
#include "nVKDSFuncoes_U.h"
#include <QCoreApplication>

using namespace nVKDSFuncoes_U;
using namespace std::chrono_literals;

TnVKDThread::TnVKDThread() : config(PegarConfigCentral()) {}

TnVKDThread::~TnVKDThread()
{
    if (linha.joinable())
        linha.detach();
}

// ---- the main thread's side

void TnVKDThread::Start()
{
    linha = std::thread([eu = shared_from_this()] { eu->Correr(); });
}

bool TnVKDThread::WaitFor(const std::function<bool()> &condicao, std::chrono::milliseconds limite)
{
    for (const auto fim = std::chrono::steady_clock::now() + limite; !acabou && !condicao(); std::this_thread::sleep_for(2ms)) {
        if (std::chrono::steady_clock::now() > fim)
            return false;
        Atender();
    }
    return true;
}

void TnVKDThread::Parar()
{
    {
        const std::lock_guard posse(trava);
        terminada = true;
    }
    mudou.notify_all();
    if (!linha.joinable())
        return;
    const auto acabar = [this](std::chrono::milliseconds limite) { return WaitFor([] { return false; }, limite); };
    if (!acabar(200ms)) {
        // On a line that has gone silent even the cancellation may hang.
        const std::lock_guard posse(trava);
        if (banco)
            std::thread([banco = banco] { CancelarComando(*banco); }).detach();
    }
    acabar(3s) ? linha.join() : linha.detach();
}

void TnVKDThread::Atender()
{
    std::unique_lock posse(trava);
    if (!pendente || atendendo || terminada)
        return;
    atendendo = true;
    posse.unlock();
    std::exception_ptr erro;
    try {
        (*pendente)();
    } catch (...) {
        erro = std::current_exception();
    }
    posse.lock();
    falha = std::move(erro);
    pendente = nullptr;
    atendendo = false;
    mudou.notify_all();
}

// ---- the worker's side

/// Under the lock: once it is told to end, the application may be gone.
void TnVKDThread::Avisar(std::function<void()> naPrincipal)
{
    if (!terminada && QCoreApplication::instance())
        QMetaObject::invokeMethod(
            QCoreApplication::instance(), [eu = shared_from_this(), naPrincipal] { naPrincipal(); }, Qt::QueuedConnection);
}

void TnVKDThread::Correr()
{
    QString erro;
    try {
        Execute();
    } catch (const std::exception &causa) {
        erro = MensagemDe(causa);
    } catch (...) {
        erro = "Catastrofica!!";
    }
    LiberarCon();
    const std::lock_guard posse(trava);
    acabou = true;
    Avisar([this, erro] {
        if (!terminada && OnTerminate)
            OnTerminate(erro);
    });
}

void TnVKDThread::Dormir(std::chrono::milliseconds tempo)
{
    std::unique_lock posse(trava);
    mudou.wait_for(posse, tempo, [this] { return Terminated(); });
}

void TnVKDThread::Synchronize(const std::function<void()> &chamada)
{
    std::unique_lock posse(trava);
    pendente = &chamada;
    Avisar([this] { Atender(); });
    mudou.wait(posse, [this] { return !pendente || (terminada && !atendendo); });
    if (std::exchange(pendente, nullptr))
        Abort();
    if (falha)
        std::rethrow_exception(std::exchange(falha, nullptr));
}

TnDMConexao &TnVKDThread::Con()
{
    if (!conexao) {
        const std::shared_ptr<TnBanco> aberto = nSQLConnectionNewNova(config);
        conexao = std::make_unique<TnDMConexao>();
        conexao->Conectar(config, aberto);
        const std::lock_guard posse(trava);
        banco = aberto;
    }
    return *conexao;
}

void TnVKDThread::LiberarCon()
{
    {
        const std::lock_guard posse(trava);
        banco.reset(); // the connection still has it: it isn't closed under the lock
    }
    conexao.reset();
}
