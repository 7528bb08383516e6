#pragma once
#include "nPavu.h"
#include <QJsonObject>
#include <optional>

/// What reads a guide, finds its obligation and files it. That is the work of the workspace's service, which installs its own.
class IProcessadorPavu {
public:
    virtual ~IProcessadorPavu() = default;
    /// Raises when the file was not taken.
    virtual void Processar(const QString &arquivo, const TnAtributos &atributos, int64_t publicacao);
    // Steps that are tried again before a feedback is worded; they may complete the attributes.
    virtual void IdentificarPesquisa(TnAtributos &, const QString & /*arquivo*/) {}
    virtual void CarregarPublicacao(TnAtributos &, const QString & /*arquivo*/) {}
    /// "DescrAlerta" and "Solucao".
    virtual std::optional<QJsonObject> GetFeedback(int64_t /*codigo*/, const TnAtributos &, const QString & /*arquivo*/) { return {}; }
};
IProcessadorPavu &ProcessadorPavu();
/// The caller keeps it; nullptr takes it away.
void SetProcessadorPavu(IProcessadorPavu *processador);

struct TnPavuUtil {
    /// In a temporary folder that holds nothing else. Answers the path.
    static QString SalvarArquivoLocal(const QByteArray &conteudo, const QString &nome);
    static void ProcessarPavuInterno(const QString &arquivo, const QString &, const TnAtributos &atributos, bool, int64_t publicacao, bool)
    {
        ProcessadorPavu().Processar(arquivo, atributos, publicacao);
    }
};

/// Where the robot leaves a file that it is done with.
struct TnRoboConf {
    static QString GetCaminhoArquivoSucesso(const QString &arquivo);
    static QString GetCaminhoArquivoErro(const QString &arquivo);
};
