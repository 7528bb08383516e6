#pragma once
#include "nDateTime.h"
#include "nSistemaNFSe.h"
#include "nTipos.h"
#include "nUtilRegistrarDLL_U.h"
#include <vector>

class TXMLNode;

/// What all work on municipal service invoices (NFS-e) shares. An invoice is generated from an RPS, the issuer's provisional
/// receipt: NumeroNS and SerieNS are always the RPS's, and the municipality gives the invoice a number of its own.
namespace nUtilNFSe_U {

/// An invoice that could be neither deleted nor cancelled.
struct TnNotasNaoExcluidasCanceladas {
    QString ProtocoloReceb, SerieNS, NumeroNS;
    QString NFSeNumero, NFSeCodigoRaisMunic, NFSeCodigoFederalMunic, NFSeCnpjPrest, NFSeInscrMunicPrest, NFSeCodigoVerif;
};
using TnNotasNaoExcluidasCanceladasArray = std::vector<TnNotasNaoExcluidasCanceladas>;

/// An issued invoice, as the financial integration sees it.
struct TnNFSe {
    QString ProtocoloReceb, SerieNS, NumeroNS, Obs;
    QString NFSeNumero, NFSeCodigoRaisMunic, NFSeCodigoFederalMunic, NFSeCnpjPrest, NFSeInscrMunicPrest, NFSeCodigoVerif;
    int64_t NumeroLoteRps = 0, CodigoEscrit = 0, CodigoConta = 0, CodigoTransacao = 0;
};
using TnNFSeArray = std::vector<TnNFSe>;

/// An invoice as a municipality's service returns it.
struct TNFSeGerada {
    QString Status, CodigoEscrit, NumeroNS, SerieNS;
    QString NFSEStatus, NFSECodigoVerif, NFSEDataEmissao, NFSECancelamentoData, NFSENumero;
    QString NFSeCnpjPrest, NFSeInscrMunicPrest, NFSeCodigoRaisMunic;
};
using TNFSeGeradaArray = std::vector<TNFSeGerada>;

/// The outcome of one operation of that service.
struct TRetornoWS {
    QString StatusCancelamento;
    int64_t NumeroLote = 0;
    int Situacao = 0;
    QString ArquivoRetorno, Protocolo;
    TDateTime DataCancelamento, DataRecebimento;
    QString Mensagem;
    QStringList ListaMensagemRetorno;
    bool Sucesso = false;
    TNFSeGeradaArray NFSeGeradaArray;
};

/// The company's municipality has no known system.
class EnNaoUtilizaException : public Exception {
public:
    using Exception::Exception;
};
class ECancelarNfse : public Exception {
public:
    using Exception::Exception;
};
class EConsultarLote : public Exception {
public:
    using Exception::Exception;
};

/// What decides a municipality's system.
struct TnPegarSistemaNFSeReq {
    int64_t SistemaNf = 0;        ///< MUNICIPIO.SISTEMANF
    int64_t CodigoRAIS = 0;       ///< the IBGE code
    TnPerModulo Modulo = npmnZov; ///< the financial one issues invoices, at times through another system
    bool TemCfgNfse = false;
    bool IntegrarApiTerceirosEmissaoNFSE = false;
};

/// How a municipality's service is reached. The passwords are in clear: they go into no log or message.
struct TCfgNfse {
    int64_t CodigoCfgNfse = 0;
    QString Descricao, TipoAmbiente;
    QStringList Configuracoes; ///< lines "name=value"
    QString Senha;
    QString CertificadoBase64, CertificadoSenha; ///< of a PKCS#12 file

    /// Raises when no line has the name; with `validarVazio`, lines without a value don't count.
    QString ExtrairURLDaCfgNfse(const QString &nome, bool validarVazio) const;
};

struct TnUtilNFSE {
    // ---- files and texts
    /// Every line ends with CR LF, the last one too.
    static QString PegarConteudoArquivo(const QString &nomeArquivo);
    /// With a byte-order mark.
    static void SalvarArquivoComoUTF8(const QString &conteudo, const QString &nomeArquivo);
    static QString ConverterTextoParaXML(const QString &texto);
    /// The replacement names groups as $1, ${1} or \1, and the whole match as $0 or $&.
    static QString ReplaceComRegex(const QString &texto, const QString &padrao, const QString &substituto);
    /// Every "31/12/2024" becomes "2024-12-31".
    static QString ArrumarDataJson(const QString &json);
    /// Without the markers.
    static QString PegarTextoEntre(const QString &texto, const QString &inicio, const QString &fim);
    /// Replaces only between each start marker and the next end marker.
    static QString SubstituirTextoEntre(const QString &texto, const QString &inicio, const QString &fim, const QString &antigo,
                                        const QString &novo);
    /// There are some, none is empty, and the text has all of them.
    static bool TemSubstrings(const QStringList &partes, const QString &texto);
    /// The list has ";" between its names.
    static bool TemTag(const QString &nome, const QString &lista);
    /// In any letter case. Each occurrence is taken out, which may join another one: "AABB" has "AB" twice.
    static int GetQtdeOcorrenciasSubstring(const QString &texto, const QString &parte);
    /// "000" leaves nothing.
    static QString RemoverZerosEsquerda(const QString &numero);
    /// Two towns take a registration as a plain number only.
    static QString AjustarInscrMunicipal(const QString &inscricao, int64_t codigoRais);
    static bool EhCFOPEntrada(const QString &cfop);

    // ---- dates; a text that isn't a whole date and time raises EConvertError
    /// "2021-09-08T17:30:48"
    static QString DateTimeToDateTimeXML(TDateTime momento);
    /// A blank may stand for the "T". A zone west of Greenwich is ignored.
    static TDateTime DateTimeXMLToDateTime(const QString &texto);
    /// "2021-09-08T17:30:48" → "08.09.2021 17.30.48"
    static QString TransformarDate(const QString &texto);

    // ---- descriptions
    static QString MontarDescrNFSe(const TNFSeGerada &nota);
    /// Of a batch of RPS, "1" to "4"; else empty.
    static QString GetDescricaoSituacaoLote(const QString &situacao);

    // ---- XML; what isn't there is an empty handle or text
    /// The first node of this name, with or without its prefix, from the root itself on.
    static TXMLNode PegarNodePorNome(const TXMLNode &raiz, const QString &nome);
    static QString ValueTagOrEmpty(const TXMLNode &raiz, const QString &nome);
    static TXMLNode SelectNodeByXPathExpression(const TXMLNode &raiz, const QString &xpath);
    /// "code - message - remedy"
    static QString MontarMensagemRetornoPadraoAbrasf(const TXMLNode &mensagem);
    /// A list of its own for each "tcCompNfse" of a list of invoices.
    static QStringList SepararXML(const QString &xml);

    // ---- SOAP, as nUtilSoap_U sends it
    /// A blank certificate gets the one that the person chooses.
    static QString EnviarMensagemSoap(const QString &mensagem, const QString &url, const QString &soapAction, const QString &pastaLog,
                                      const QString &nomeServico, QString &certificado, bool envelopar, bool vincularCert);
    static QString EnviarMensagemSoap2(const QString &mensagem, const QString &url, const QString &soapAction, const QString &pastaLog,
                                       const QString &nomeServico, bool envelopar);
    static QString EnveloparParaSoap(const QString &mensagem);
    static QString EnveloparParaSoapPadrao(const QString &mensagem);

    // ---- the municipality's system; tnfseNaoUtiliza or 0 where there is no municipality
    static TnSistemaNFSe PegarSistemaNFSe(const TnPegarSistemaNFSeReq &req);
    static TnSistemaNFSe PegarSistemaNFSeEmpresa(int64_t codigoEmpresa, int64_t codigoEstab);
    static TnSistemaNFSe PegarSistemaNFSeEscritorio(int64_t codigoEscrit);
    static int64_t PegarCodigoRaisEscritorio(int64_t codigoEscrit);
    /// The class that imports the system's invoices; it belongs to the wider suite. Raises EnNaoUtilizaException without a system.
    static QString GetProcessoImportacaoNfse(TnSistemaNFSe sistema);
    static QString GetSistemaNFNomeProcesso(int64_t codigoEmpresa, int64_t codigoEstab, bool integracaoPortal);

    // ---- the configuration of the office's municipality, read anew each time; they raise when it has none
    static TCfgNfse PegarCfgNfsePorEscrit(int64_t codigoEscrit);
    static QString ExtrairURLDaCfgNfse(const TCfgNfse &cfg, const QString &nome, bool validarVazio)
    {
        return cfg.ExtrairURLDaCfgNfse(nome, validarVazio);
    }
    static QString PegarURLDaCfgNfseEscrit(int64_t codigoEscrit, const QString &nome) { return VarNfse(nome, codigoEscrit, false); }
    static QString VarNfse(const QString &nome, int64_t codigoEscrit, bool validarVazio);

    // ---- signatures, as TnAssinador makes them; options are joined by ";"
    /// The serial number of the certificate that the person chooses. Raises when they give up.
    static QString PegarCertificado();
    static void AssinarTagXML(QString &xml, const QString &tag, const QString &certificado, const QString &opcoes);
    static QString AssinarXml2(const QString &xml, const QString &tag, const QString &certificado, const QString &posicao,
                               const QString &opcoes);
    static nUtilRegistrarDLL_U::ITovasign GetCoTovasignInstancia()
    {
        return nUtilRegistrarDLL_U::TnUtilRegistrarDLL::GetCoTovasignInstancia();
    }
    static nUtilRegistrarDLL_U::IMirvaneAssinador GetCoMirvaneAssinadorInstancia()
    {
        return nUtilRegistrarDLL_U::TnUtilRegistrarDLL::GetCoMirvaneAssinadorInstancia();
    }
    static void RegistrarDLLCapicom() {}
};

/// Base of the calls to a municipality's service: it keeps the request and the response in two files.
class TWsdlServico {
public:
    TWsdlServico(const QString &url, const QString &descr, const QString &pathLog, bool mostrarExceptionPadrao = true)
        : Url(url), Descr(descr), PathLog(pathLog), MostrarExceptionPadrao(mostrarExceptionPadrao)
    {}
    virtual ~TWsdlServico() = default;

    QString Url;
    QString Descr;               ///< the operation; it names the files
    QString PathLog;             ///< ends with its separator
    bool MostrarExceptionPadrao; ///< any failure of the exchange is told as the municipality being out of reach

    /// The exchange itself, which each system has its own class for.
    virtual QString Chamar(const QString & /*xml*/) { return {}; }
    virtual QString ChamarAndLog(const QString &xml);
    virtual void GravarArquivoResponse(const QString &resposta);
    QString PegarNomeArqLogResponse() const { return PathLog + Descr + "_response.xml"; }
};

}
