#include "nUtilSoap_U.h"
#include "nCertificadoStore.h"
#include "nHTTP.h"
#include "nKofUtils.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilitarios.h"
#include <QRegularExpression>

namespace nUtilSoap_U {

namespace {

constexpr char EspacoSoap12[] = "http://www.w3.org/2003/05/soap-envelope";

[[noreturn]] void FalharConexao(const QString &motivo)
{
    throw EConexaoWebService("Ocorreu um erro durante a comunicação com o Web Service: " + motivo);
}

bool TemFault(const QString &resposta) { return resposta.contains("Fault>"); }

/// Keeps the response for the support, and answers the message that says where.
QString LogFault(const QString &resposta)
{
    const QString inicio = "XML mal-formado: ";
    try {
        const QString arquivo = PegarDirTemp() + "soap_fault_response.xml";
        TnSoapUtils::SalvarArquivoComoUTF8(resposta, arquivo);
        return inicio + arquivo;
    } catch (const Exception &) {
        return inicio + resposta;
    }
}

/// What the service says is wrong: its "faultstring", "Text" in SOAP 1.2, else all words of the fault.
QString TextoDoFault(const QString &resposta)
{
    static const QRegularExpression motivo(R"(<(?:\w+:)?(?:faultstring|Text)\b[^>]*>(.*?)</)",
                                           QRegularExpression::DotMatchesEverythingOption),
        inteiro(R"(<(?:\w+:)?Fault\b[^>]*>(.*)</(?:\w+:)?Fault>)", QRegularExpression::DotMatchesEverythingOption), marcas("<[^>]*>");
    QString texto = motivo.match(resposta).captured(1);
    if (texto.isEmpty())
        texto = inteiro.match(resposta).captured(1).replace(marcas, " ");
    return TnKofUtils::ConverterTextoParaXML(texto).simplified();
}

void Logar(const TnEnviarMensagemSoapRequest &req, const char *sufixo, const QString &texto)
{
    if (!Trim(req.PastaLog).isEmpty() && !Trim(req.NomeServico).isEmpty())
        TnSoapUtils::SalvarArquivoComoUTF8(texto, req.PastaLog + '/' + req.NomeServico + sufixo);
}

QString MontarEnvelope(const TnEnviarMensagemSoapRequest &req)
{
    return req.Envelopar ? TnSoapUtils::EnveloparParaSoap(req.Mensagem) : req.Mensagem;
}

/// "registrar" takes the answer, also one that came with a refusal.
QString Enviar(const TnEnviarMensagemSoapRequest &req, const QString &envelope, const std::function<void(const QString &)> &registrar,
               TTratador *tratador = nullptr)
{
    // Services refuse an envelope that comes under the content type of the other version.
    TnHTTP http(envelope.contains(EspacoSoap12) ? "application/soap+xml; charset=utf-8" : "text/xml; charset=utf-8");
    http.AddToHeader("SOAPAction", req.SoapAction.toUtf8());
    try {
        if (tratador)
            tratador->DoBeforePost(http);
        http.PostHttps(req.Url, envelope.toUtf8());
    } catch (const Exception &erro) {
        const QString resposta = QString::fromUtf8(http.ReplyText());
        if (!TemFault(resposta))
            FalharConexao(erro.Message());
        if (!req.CapturarFault) { // the standard has faults sent as errors
            registrar(resposta);
            LogFault(resposta);
            FalharConexao(erro.Message() + ": " + TextoDoFault(resposta));
        }
    }
    const QString resposta = QString::fromUtf8(http.ReplyText());
    registrar(resposta);
    return resposta;
}

void ExigirConteudo(const QString &resposta)
{
    if (Trim(resposta).isEmpty())
        FalharConexao("Verifique sua conexão.");
}

}

QString TnSoapUtils::EnveloparParaSoap(const QString &mensagem)
{
    const QString sistema = CriarINIProduto().Ler("NFSe", "EspacoNomes", "http://tempuri.org/");
    return QString(R"(<?xml version="1.0" encoding="UTF-8"?><soap:Envelope xmlns:soap="%1"  xmlns:e="%2")"
                   R"(  xmlns:xd="http://www.w3.org/2000/09/xmldsig#">  <soap:Body>%3  </soap:Body></soap:Envelope>)")
        .arg(EspacoSoap12, sistema.toHtmlEscaped(), mensagem);
}

QString TnSoapUtils::EnveloparParaSoapPadrao(const QString &mensagem)
{
    return R"(<SOAP-ENV:Envelope xmlns:SOAP-ENV="http://schemas.xmlsoap.org/soap/envelope/" xmlns:xsd="http://www.w3.org/2001/XMLSchema")"
           R"( xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance"><SOAP-ENV:Body>)"
        + mensagem + "</SOAP-ENV:Body></SOAP-ENV:Envelope>";
}

QString TnSoapUtils::Desenvelopar(const QString &resposta, const QString &tag)
{
    const QString abre = '<' + tag + '>', fecha = "</" + tag + '>';
    QString xml = TnKofUtils::ConverterTextoParaXML(TnKofUtils::PegarTextoEntre(resposta, abre, fecha));
    for (const QString &marca : {abre, fecha})
        if (const qsizetype posicao = xml.indexOf(marca); posicao >= 0)
            xml.remove(posicao, marca.size());
    return xml;
}

void TnSoapUtils::SalvarArquivoComoUTF8(const QString &conteudo, const QString &nomeArquivo)
{
    GravarBytesNoArquivo("\xEF\xBB\xBF" + conteudo.toUtf8(), nomeArquivo);
}

QString TnSoapUtils::PegarSerialCertificadoViaSubject(const QString &subject)
{
    const auto certificado = TnCertificadoStore().PeloSubject(subject);
    return certificado ? certificado->SerialNumber : QString();
}

QString TnEnviarMensagemSoapRequest::GerarDescricao() const
{
    const auto sinal = [](bool ligado) { return QString(ligado ? "-1" : "0"); };
    return QStringList{
        "------PARAMETROS------",      "Url: " + Url,   "SoapAction: " + SoapAction,      "PastaLog: " + PastaLog,
        "NomeServico: " + NomeServico, "Cert: " + Cert, "Envelopar: " + sinal(Envelopar), "VincularCert: " + sinal(VincularCert),
        "----------------------"}
        .join("\r\n");
}

void TTratador::DoBeforePost(TnHTTP &http)
{
    if (!Trim(serialNumber).isEmpty()) {
        http.Certificado = TnCertificadoStore().PeloSerial(serialNumber);
        return;
    }
    http.Certificado = TnCertificadoStore().Select(&TnCertificado::HasPrivateKey);
    if (!http.Certificado)
        throw Exception("Você deve selecionar um certificado na lista para prosseguir.");
    serialNumber = http.Certificado->SerialNumber;
}

TnEnviarMensagemSoapResponse TnEnviarMensagemSoapClass::Exec(const TnEnviarMensagemSoapRequest &req) const
{
    const QString envelope = MontarEnvelope(req);
    Logar(req, "_soap_request.xml", req.GerarDescricao() + "\r\n" + envelope);
    TTratador tratador(req.Cert);
    const auto registrar = [&](const QString &texto) { Logar(req, "_soap_response.xml", req.GerarDescricao() + "\r\n\r\n" + texto); };
    const QString resposta = Enviar(req, envelope, registrar, req.VincularCert ? &tratador : nullptr);
    if (!req.CapturarFault && TemFault(resposta))
        throw Exception(LogFault(resposta));
    ExigirConteudo(resposta);
    return {resposta, tratador.SerialNumber()};
}

QString TnEnviarMensagemSoapClass::EnviarMensagemSoap2(const QString &mensagem, const QString &url, const QString &soapAction,
                                                       const QString &pastaLog, const QString &nomeServico, bool envelopar) const
{
    const TnEnviarMensagemSoapRequest req{mensagem, url, soapAction, pastaLog, nomeServico, {}, envelopar};
    const QString envelope = MontarEnvelope(req);
    Logar(req, "_request.xml", envelope);
    const QString resposta = Enviar(req, envelope, [&](const QString &texto) { Logar(req, "_response.xml", texto); });
    ExigirConteudo(resposta);
    if (TemFault(resposta))
        throw EArquivoXMLMalFormado(LogFault(resposta));
    return resposta;
}

TnEnviarMensagemSoapClass &EnviarMensagemSoapClass() { return TnSingleton<TnEnviarMensagemSoapClass>::GetInstance(); }

}
