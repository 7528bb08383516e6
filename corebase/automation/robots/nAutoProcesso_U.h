#pragma once
#include "nAutoUtils_U.h"
#include "nDMPowerParam.h"

// How a process takes part in automation. Its buttons and libraries are there only with the workspace.
namespace nAutomatizador_U {

/// Gives a process the buttons that run it and then transmit its file. The process keeps it as a member.
class TnGerenciadorProcessoAuto {
public:
    TnGerenciadorProcessoAuto(TnDMPowerParam &processo, std::function<void(TnDMPowerParam &)> automatizar)
        : processo(processo), automatizar(std::move(automatizar))
    {}
    /// In the process's DepoisConfigurar.
    void Configurar();

    // For the process, during its run.
    bool EnviarArquivo() const { return enviarArquivo; }
    bool EnviarComAvisos() const { return enviarComAvisos; }
    bool HabilitarTransmitirComAvisos = false;
    /// False stops a transmission before it begins.
    std::function<bool()> OnValidarExecComAutomatizacao;

    void actExecutarTransmitirArquivo() { Transmitir(false); }
    void actTransmitirArquivoComAvisos();
    /// Answers the file with all the windows, for whoever writes a script.
    static QString actListarTelas();

private:
    void Transmitir(bool comAvisos);
    TnAcaoForm *BotaoComAvisos() const;

    TnDMPowerParam &processo;
    std::function<void(TnDMPowerParam &)> automatizar;
    bool enviarArquivo = false, enviarComAvisos = false;
};

/// What an automation library has one class of; it says which with N_CLASSE_AUTO.
class TnAutomatizacaoBase {
public:
    explicit TnAutomatizacaoBase(TnDMPowerParam &processo) : Processo(processo) {}
    virtual ~TnAutomatizacaoBase() = default;
    virtual void Iniciar() = 0;
    TnDMPowerParam &Processo;
};
#define N_CLASSE_AUTO(classe) \
    extern "C" TnAutomatizacaoBase *ClasseAuto(TnDMPowerParam &processo) { return new classe(processo); }

/// Keeps an automation library loaded, with its object.
class TnGerenciadorDLLAutomatizacao {
public:
    TnGerenciadorDLLAutomatizacao(TnDMPowerParam &processo, const QString &nome) : processo(processo), nome(nome) {}
    void Init();

private:
    void CarregarDLL();
    TnDMPowerParam &processo;
    QString nome;
    std::shared_ptr<void> biblioteca;
    std::unique_ptr<TnAutomatizacaoBase> automatizacao; ///< goes before its code does
};

/// What this program prints between the two calls becomes one PDF file. Other programs and web pages don't know its printers.
class TGerarPDFAutomatizador {
public:
    void ConfigurarGeracaoAutomaticaPDF(const QString &arquivo);
    void RedefinirImpressoraPadrao();

private:
    std::optional<QString> impressoraPadrao;
};

}
