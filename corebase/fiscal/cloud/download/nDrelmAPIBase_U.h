#pragma once
#include <QString>

namespace nDrelmAPI {

struct TnTokenSQL {
    /// Enciphered, in the caller's transaction.
    static void GravarTokenBD(const QString &token);
};

/// A call of the service.
class TnDrelmAPIBase {
public:
    virtual ~TnDrelmAPIBase() = default;

    virtual void ProcessarRetorno(const QString &resposta) = 0;
    virtual QString MontarJSON() const { return {}; }
    virtual QString GetURL() const = 0;

    static bool EhHomologacao();
    /// The host, without a scheme; raises when none is set.
    static QString GetURLBase();
    /// The stored one, read each time.
    static QString GetToken();
    // The office, as the service knows it.
    static QString GetCnpj();
    static QString GetRazaoSocial();
    static QString GetMirvaneID();
    static QString GetCodigoAcesso();
};

/// Gets the token with which all other calls are made.
class TnDrelmAPIToken : public TnDrelmAPIBase {
public:
    /// Stores a new token. It never raises: after a failure the old one stays, and the next call tells whether it still serves.
    void GetTokenAPI();
    void ValidarToken() { GetTokenAPI(); }
    /// Only asks for it, and raises.
    void CarregarTokenAPI();

    void ProcessarRetorno(const QString &resposta) override;
    QString MontarJSON() const override;
    QString GetURL() const override { return "https://" + GetURLBase() + "/api/v1/escritorio/gerartoken"; }

private:
    QString token;
};

}
