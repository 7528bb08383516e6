#pragma once
#include "nExcecoes.h"
#include <memory>

/// Where a PDF printer saves without asking; "1" is yes. Without folder or name, all prints go into one file.
struct TRecPdfCreator {
    QString UseAutosave, UseAutosaveDirectory, AutosaveDirectory, AutosaveDirectory0, AutosaveFilename, OpenViewer, OpenWithPdfArchitect;
    static TRecPdfCreator SalvarEm(const QString &pasta, const QString &nome) { return {"1", "1", pasta, {}, nome, {}, {}}; }
};

enum TnImpressoraPdf { timpPdfCreator, timpBioPdf };

class EnImpressoraNaoInstalada : public Exception {
public:
    using Exception::Exception;
};

/// Sets a PDF printer up. The four are one printer of the suite's own, which answers to their names and saves where the settings
/// of each say; these lie in the folder "impressoras" of the user's settings.
class TnHandlerImpressora {
public:
    TnHandlerImpressora();
    virtual ~TnHandlerImpressora() = default;

    /// Raises when it isn't installed.
    virtual void ValidarImpressora() const;
    /// "proprios": they are the program's own settings, not earlier ones that are put back.
    virtual void GravarDadosImpressora(TRecPdfCreator dados, bool proprios) const = 0;
    virtual QString GetNomeImpressora() const = 0;
    virtual bool PermiteAgrupamento() const { return false; }

    static TnImpressoraPdf GetImpressoraConfigurada();
    static const TnHandlerImpressora &GetImpressoraClass();
    [[noreturn]] static void MostrarErroImpressoraNaoInstalada(const QString &nome, const QString &link);
    static void AbrirPagina(const QString &link);
    /// Nothing has to be installed, and nothing that was downloaded is run.
    static void BaixarEExecutar(const QString &link) { AbrirPagina(link); }
    static QString GetPathPdfAgrupado();
};

class TnHandlerImpPdfCreator : public TnHandlerImpressora {
public:
    void ValidarImpressora() const override;
    void GravarDadosImpressora(TRecPdfCreator dados, bool proprios) const override;
    QString GetNomeImpressora() const override { return "PDFCreator"; }
    bool PermiteAgrupamento() const override { return true; }
    static TRecPdfCreator PegarDadosPdfCreator();
};

class TnHandlerImpBioPdf : public TnHandlerImpressora {
public:
    void ValidarImpressora() const override;
    void GravarDadosImpressora(TRecPdfCreator dados, bool proprios) const override;
    QString GetNomeImpressora() const override { return "PDF Writer - bioPDF"; }
    bool PermiteAgrupamento() const override { return true; }
};

class TnHandlerImpPdfScribe : public TnHandlerImpressora {
public:
    void GravarDadosImpressora(TRecPdfCreator dados, bool proprios) const override;
    QString GetNomeImpressora() const override { return "PDF Scribe"; }
};

class TnHandlerImpMicrosoftPrintToPdf : public TnHandlerImpressora {
public:
    void GravarDadosImpressora(TRecPdfCreator dados, bool proprios) const override;
    QString GetNomeImpressora() const override { return "Microsoft Print to PDF"; }
};

/// The two layouts of the first printer's settings.
class TnConfiguradorGeradorPDF {
public:
    virtual ~TnConfiguradorGeradorPDF() = default;
    virtual void Gravar(TRecPdfCreator dados, bool proprios) const = 0;
    virtual TRecPdfCreator Ler() const = 0;
    static std::unique_ptr<TnConfiguradorGeradorPDF> GetConfigurador();
};
class TnConfiguradorGeradorPDFCreatorVersao1 : public TnConfiguradorGeradorPDF {
public:
    void Gravar(TRecPdfCreator dados, bool proprios) const override;
    TRecPdfCreator Ler() const override;
};
class TnConfiguradorGeradorPDFCreatorVersao2 : public TnConfiguradorGeradorPDF {
public:
    void Gravar(TRecPdfCreator dados, bool proprios) const override;
    TRecPdfCreator Ler() const override;
    static QString AjustarBarra(QString pasta) { return pasta.contains("\\\\") ? pasta : pasta.replace("\\", "\\\\"); }
};

struct TnUtilImpressora {
    /// The file of the printers' keys: a section for each, which has "Chave=1" for as long as the key exists.
    static QString ArquivoDasChaves();
    // A key that doesn't exist isn't made, and reads as empty.
    static void GravarChave(const QString &chave, const QString &valor, const QString &nome);
    static QString LerChave(const QString &chave, const QString &nome);
    static QString IncluirExtPdf(const QString &arquivo)
    {
        return arquivo.endsWith(".pdf", Qt::CaseInsensitive) ? arquivo : arquivo + ".pdf";
    }
    static void ValidarImpressoraExiste(const QString &nome);
};
