#pragma once
#include "nDMConexao.h"
#include <chrono>
#include <condition_variable>
#include <thread>

/// A worker with a connection of its own to the support central. It owns all that it touches, since it may outlive whoever
/// started it; windows it reaches only through Synchronize. Make it with std::make_shared, and end it with Parar.
class TnVKDThread : public std::enable_shared_from_this<TnVKDThread> {
public:
    TnVKDThread();
    virtual ~TnVKDThread();

    // For the main thread.
    void Start();
    /// Serves the worker's calls until the condition holds or the worker has ended; false when the time is up first.
    bool WaitFor(const std::function<bool()> &condicao, std::chrono::milliseconds limite = std::chrono::hours(24));
    /// Ends it, cancelling a statement that hangs. One that still doesn't end within a few seconds is left to itself.
    /// No call of its reaches the main thread afterwards.
    void Parar();
    bool Finished() const { return acabou; }
    /// It ended without being told to.
    std::function<void(const QString &erro)> OnTerminate;

protected:
    virtual void Execute() = 0;
    bool Terminated() const { return terminada; }
    /// Sleeps, but no longer than it is wanted.
    void Dormir(std::chrono::milliseconds tempo);
    /// Runs the call on the main thread and waits for it; what it raises rises here. Raises EAbort once it is told to end.
    void Synchronize(const std::function<void()> &chamada);
    /// Opened at its first use.
    TnDMConexao &Con();
    /// The next use gets a new one.
    void LiberarCon();

private:
    void Correr();
    void Atender();
    void Avisar(std::function<void()> naPrincipal);

    const TnConfigBanco config;
    std::unique_ptr<TnDMConexao> conexao;
    std::thread linha;
    std::atomic<bool> terminada = false, acabou = false;

    std::mutex trava;
    std::condition_variable mudou;
    std::shared_ptr<TnBanco> banco;
    const std::function<void()> *pendente = nullptr;
    bool atendendo = false;
    std::exception_ptr falha;
};
