#pragma once
#include "nDateTime.h"
#include "nSefazSCChromeArquivo_U.h"
#include <memory>

// Fetch the XML of documents that the office has no files of. Each fetcher shows a process with the portal's page, waits while the
// person goes through its steps, and reads the result from its parameters. Without such a process they fail with a message.
namespace nArqSFuncoes_U {

struct TnBaixarXmlDocRequest {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0; ///< with both, a missing certificate is looked up
    QString Certificado;
    QString Pasta; ///< for the DANFE page
    QString ChaveAcesso;
    bool FecharForm = false; ///< the DANFE page closes by itself
    // For a period from Santa Catarina.
    TnTipoInscrFederal TipoInscrFed = nifCPF;
    QString InscrFed;
    TDateTime DataFinal, DataInicial;
    int Movimento = 0;
};

struct TnBaixarXmlDocResponse {
    bool Sucesso = false;
    QString Xml, Msg;
    QString MsgConsultaAnterior; ///< why the first way failed
    bool Resumo = false;         ///< the portal had only a summary
    bool Cancelado = false;
    QStringList ListXml; ///< the identifiers of a period's documents

    /// All but Cancelado.
    void Init() { *this = {.Cancelado = Cancelado}; }
};

/// Its Msg is a tree in JSON.
struct TnBaixarXmlDocResponseSefazSC : TnBaixarXmlDocResponse {
    std::vector<nSefazSCChromeArquivo_U::TnXMLSefaz> ListaRetornoXml;
    int TipoMsg = -1; ///< a TnTipoMensagem; -1 none

    void Init()
    {
        TnBaixarXmlDocResponse::Init();
        TipoMsg = -1;
    }
};

template <class Resposta> struct InPegarDados {
    virtual ~InPegarDados() = default;
    virtual Resposta Exec(const TnBaixarXmlDocRequest &pedido) const = 0;
};
using InPegarDadosDoc = InPegarDados<TnBaixarXmlDocResponse>;
using InPegarDadosDocSefazSC = InPegarDados<TnBaixarXmlDocResponseSefazSC>;

/// One document from a download page, with the request's certificate.
class TnPegarDadosDocDownload : public InPegarDadosDoc {
public:
    explicit TnPegarDadosDocDownload(QString processo) : processo(std::move(processo)) {}
    static std::unique_ptr<InPegarDadosDoc> New(const QString &processo) { return std::make_unique<TnPegarDadosDocDownload>(processo); }
    TnBaixarXmlDocResponse Exec(const TnBaixarXmlDocRequest &pedido) const override;

private:
    QString processo;
};

/// An NF-e from its DANFE page, which needs no certificate.
struct TnPegarDadosDanfeHtml : InPegarDadosDoc {
    static std::unique_ptr<InPegarDadosDoc> New() { return std::make_unique<TnPegarDadosDanfeHtml>(); }
    TnBaixarXmlDocResponse Exec(const TnBaixarXmlDocRequest &pedido) const override;
};

// These two write the status 101 into the protocol of a cancelled document.
/// An NF-e by download; without a certificate, or when that fails, from its DANFE page.
struct TnPegarDadosDanfeDownloadOuHtml : InPegarDadosDoc {
    static std::unique_ptr<InPegarDadosDoc> New() { return std::make_unique<TnPegarDadosDanfeDownloadOuHtml>(); }
    TnBaixarXmlDocResponse Exec(const TnBaixarXmlDocRequest &pedido) const override;
};
/// A CT-e, by download only.
struct TnPegarDadosDacte : InPegarDadosDoc {
    static std::unique_ptr<InPegarDadosDoc> New() { return std::make_unique<TnPegarDadosDacte>(); }
    TnBaixarXmlDocResponse Exec(const TnBaixarXmlDocRequest &pedido) const override;
};

/// The NF-e of a period from Santa Catarina, with the request's certificate.
class TnPegarDadosSefazSCChromeXML : public InPegarDadosDocSefazSC {
public:
    explicit TnPegarDadosSefazSCChromeXML(QString processo) : processo(std::move(processo)) {}
    static std::unique_ptr<InPegarDadosDocSefazSC> New(const QString &processo)
    {
        return std::make_unique<TnPegarDadosSefazSCChromeXML>(processo);
    }
    TnBaixarXmlDocResponseSefazSC Exec(const TnBaixarXmlDocRequest &pedido) const override;

private:
    QString processo;
};

/// The same; without a certificate it takes that of whoever may import for the company at the period's end.
struct TnPegarDadosSefazSCChrome : InPegarDadosDocSefazSC {
    static std::unique_ptr<InPegarDadosDocSefazSC> New() { return std::make_unique<TnPegarDadosSefazSCChrome>(); }
    TnBaixarXmlDocResponseSefazSC Exec(const TnBaixarXmlDocRequest &pedido) const override;
    /// The subject of the user's certificate of this serial number; empty when there is none.
    static QString GetSerialCertificadoBySubject(const QString &serial);
};

struct TnPegarDadosDocUtils {
    static QString PegarCertificadoEstab(int64_t empresa, int64_t estab);
    /// A temporary ".xml" file that doesn't exist. An older one is deleted; where it can't be, the name gets a number.
    static QString ResolverNomeArquivo(const QString &nome);
    /// Writes the document there, or "<CTe><erro>" with the message, and answers the path.
    static QString GravarArquivoCte(const QString &nome, const TnBaixarXmlDocResponse &resposta);
};

}
