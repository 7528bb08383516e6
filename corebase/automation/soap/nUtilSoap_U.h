#pragma once
#include "nExcecoes.h"

class TnHTTP;

/// Sends SOAP messages that the caller has written, with a client certificate where the service asks for one.
namespace nUtilSoap_U {

/// The service wasn't reached, refused the request or said nothing.
class EConexaoWebService : public Exception {
public:
    using Exception::Exception;
};
/// The service answered with a fault; the message names the file that keeps it.
class EArquivoXMLMalFormado : public Exception {
public:
    using Exception::Exception;
};

struct TnSoapUtils {
    /// SOAP 1.2, with the prefixes "e" (setting [NFSe] EspacoNomes) and "xd" (signatures) declared.
    static QString EnveloparParaSoap(const QString &mensagem);
    /// SOAP 1.1.
    static QString EnveloparParaSoapPadrao(const QString &mensagem);
    /// The markup that travelled as the text of that element.
    static QString Desenvelopar(const QString &resposta, const QString &tag);
    /// With a byte-order mark.
    static void SalvarArquivoComoUTF8(const QString &conteudo, const QString &nomeArquivo);
    /// In any letter case; empty when the store doesn't have it.
    static QString PegarSerialCertificadoViaSubject(const QString &subject);
};

struct TnEnviarMensagemSoapRequest {
    QString Mensagem, Url, SoapAction;
    QString PastaLog, NomeServico; ///< with both, request and response are kept in files
    QString Cert;                  ///< a serial number; blank: the person chooses
    bool Envelopar = false;
    bool VincularCert = false;
    bool CapturarFault = false; ///< a fault is answered like any response, instead of raising

    void Init() { *this = {}; }
    void Init(const QString &mensagem, const QString &url, const QString &soapAction, const QString &pastaLog, const QString &nomeServico,
              const QString &cert, bool envelopar, bool vincularCert)
    {
        *this = {mensagem, url, soapAction, pastaLog, nomeServico, cert, envelopar, vincularCert};
    }
    /// The lines at the head of the logs.
    QString GerarDescricao() const;
};

struct TnEnviarMensagemSoapResponse {
    QString Conteudo;
    QString CertificadoVinculado; ///< the one that was chosen, else Cert
};

/// Gives one request its certificate.
class TTratador {
public:
    explicit TTratador(const QString &serialNumber) : serialNumber(serialNumber) {}
    const QString &SerialNumber() const { return serialNumber; }
    /// Asks the person when none is named. One that isn't in the store leaves the request without any.
    void DoBeforePost(TnHTTP &http);

private:
    QString serialNumber;
};

class TnEnviarMensagemSoapClass {
public:
    TnEnviarMensagemSoapResponse Exec(const TnEnviarMensagemSoapRequest &req) const;
    /// Without a certificate, and with logs that hold nothing but the messages.
    QString EnviarMensagemSoap2(const QString &mensagem, const QString &url, const QString &soapAction, const QString &pastaLog,
                                const QString &nomeServico, bool envelopar) const;
};
TnEnviarMensagemSoapClass &EnviarMensagemSoapClass();

}
