#pragma once
#include "nDMPowerParamWizard.h"
#include "nDrelmAPIRecords_U.h"

namespace nDrelmAPI {

struct IImportarDadosXML {
    virtual ~IImportarDadosXML() = default;
    virtual IImportarDadosXML &Config(const TRecordParametrosDrelm &parametros, const TRecDadosArquivoXML &pasta) = 0;
    virtual void Executar() = 0;
};

/// Hands a folder of documents to the import process of their model, which another module brings, with the parameters that
/// are stored for the establishment. What the process moves into the subfolder "Importados" is confirmed to the service.
class TnDrelmAPIImportarDadosXMLBase : public IImportarDadosXML {
public:
    template <class T> static std::unique_ptr<IImportarDadosXML> New() { return std::make_unique<T>(); }

    IImportarDadosXML &Config(const TRecordParametrosDrelm &parametros, const TRecDadosArquivoXML &pasta) override;
    /// A failure of the import or the confirmation becomes a message of the run.
    void Executar() override;

    virtual QString GetClassName() const = 0;
    virtual QString BuscarTipoImportador() const = 0;
    virtual QString BuscarRotina() const = 0;
    QString BuscarMovimento() const { return FDados.Grupo == GrupoEntradas ? "1" : "2"; }
    QString GetFiltroParametros() const;
    /// Those of the imported documents: "5,7".
    QString BuscarIdArquivos() const;

protected:
    /// Leaves FDM empty when the process isn't there.
    virtual void CriarDMImportacao();
    virtual void ProcessarParametros();
    virtual void ExecutarImportacao() { FDM->Executar(); }
    virtual const TnListaMensagem &GetLogSaida() const { return FDM->Mensagens; }

    TRecordParametrosDrelm FRecParam;
    TRecDadosArquivoXML FDados;
    QStringList FParamsArray;
    TnDMPowerParam *FDM = nullptr; ///< the process, or its step that has the parameters

private:
    bool ValidarParametros();
    void CarregarParametros();
    void AbrirConfiguracaoParametros();
    void ConfirmarRecebimento() const;
    void ProcessarMensagens() const;
    QString NaoImportados() const;

    TnDMPtr<TnDMPowerParam> processo;
};

/// Its process is a wizard: the first step has the parameters, the last one the messages.
class TnDrelmAPIImportarDadosXMLNFe : public TnDrelmAPIImportarDadosXMLBase {
public:
    QString GetClassName() const override { return "TnArqDPWizardImportarArqNFE"; }
    QString BuscarTipoImportador() const override { return "NF-e"; }
    QString BuscarRotina() const override { return "1"; }

protected:
    void CriarDMImportacao() override;
    void ExecutarImportacao() override;
    const TnListaMensagem &GetLogSaida() const override { return FDMWizard->Passos().back().Processo->Mensagens; }

    TnDMPowerParamWizard *FDMWizard = nullptr;
};

struct TnDrelmAPIImportarDadosXMLNFCe : TnDrelmAPIImportarDadosXMLNFe {
    QString BuscarTipoImportador() const override { return "NFC-e"; }
};

struct TnDrelmAPIImportarDadosXMLCTe : TnDrelmAPIImportarDadosXMLBase {
    QString GetClassName() const override { return "TnArqDPImportarArqCTe"; }
    QString BuscarTipoImportador() const override { return "CT-e"; }
    QString BuscarRotina() const override { return "2"; }
};

struct TnDrelmAPIImportarDadosXMLCTeOS : TnDrelmAPIImportarDadosXMLCTe {
    QString BuscarTipoImportador() const override { return "CT-e OS"; }
};

struct TnDrelmAPIImportarDadosXMLCFe : TnDrelmAPIImportarDadosXMLBase {
    QString GetClassName() const override { return "TnArqDPImportarArqCFe"; }
    QString BuscarTipoImportador() const override { return "CF-e"; }
    QString BuscarRotina() const override { return "3"; }
};

struct TnDrelmAPIImportarDadosXMLBPe : TnDrelmAPIImportarDadosXMLBase {
    QString GetClassName() const override { return "TnArqDPImportarArqBPe"; }
    QString BuscarTipoImportador() const override { return "BP-e"; }
    QString BuscarRotina() const override { return "4"; }
};

struct TnImportarDadosXMLFactory {
    static TnImportarDadosXMLFactory New() { return {}; }
    /// Nothing for a model that has no importer.
    std::unique_ptr<IImportarDadosXML> ImportarDadosXML(int64_t modelo) const;
};
using IImportarDadosXMLFactory = TnImportarDadosXMLFactory;
inline IImportarDadosXMLFactory Factory() { return TnImportarDadosXMLFactory::New(); }

}
