#pragma once
#include "nHandlerImpressora_U.h"
#include <QHash>
#include <optional>

inline constexpr char SeparadorPelvo[] = "{__Separador__}";

/// What is prepared for the run; any other value only checks the PDF printer.
enum TnOpcaoSalvar : uint8_t { osSalvarAutomatico = 0, osAgrupar = 2, osImprimir = 3, osSemImpressora = 255 };

/// Base of the processes that make PDF files by printing. While it exists its printer is the default one.
class TnGerarPdfPelvo {
public:
    /// With "enviarPelvo" each print is saved as ArquivoGravado(). "impressora" is a position among the printers, for osImprimir.
    TnGerarPdfPelvo(TnOpcaoSalvar opcao, const QString &pastaDestino, int impressora, bool enviarPelvo, const QString &tipoDado = {});
    virtual ~TnGerarPdfPelvo() = default;

    bool AgruparPorCnpj = true;
    int64_t CodigoEmpresa = 0;
    QString NomeEmpresa, PastaDestino;
    const bool EnviarPelvo;
    /// The kind of document, and the name that the printer saves it under.
    const QString &TipoDado() const { return tipoDado; }
    void SetTipoDado(const QString &tipo);

    static QString PastaPrincipal();
    /// This run's own, within the main folder.
    QString PastaTemporaria();
    QString PastaGravacao() { return PastaPrincipal() + PastaTemporaria(); }
    QString ArquivoGravado();
    const QString &GetArquivo() const { return nomeArquivo; }
    const TnHandlerImpressora &GetImpressoraClass() const { return handler; }

    // The next print goes to PastaDestino: as "kind-company.pdf", or as "kind.pdf" in the company's folder.
    void PrepararRegistroSalvarAutomatico();
    void PrepararRegistroSalvarAutomaticoEmpresa();

    /// Notes a document's file. False when its CNPJ ends the group before it.
    bool AcumulouQuebraCNPJ(const QString &cnpj, int64_t chave);
    /// Its name with the digest of its content.
    static QString GetRenomearArquivo(const QString &arquivo);
    /// A file that can't be moved stays, and so does its folder.
    void MoverArquivosPastaPrincipal();
    /// Hands each file to the document portal under its own CNPJ, unless the kind of sending is "-1". Those that fail stay for the
    /// next call, and are told together.
    virtual void EnviaPelvo(const QString &tipoEnvio);

protected:
    // At the end of a group.
    virtual void Preencher() {}
    virtual void LimparDebitos() {}
    /// Each followed by SeparadorPelvo.
    QString FArquivos, FEmpresas;

private:
    void EscolherImpressora(int posicao);
    void PrepararPastaTemporaria();
    void PrepararRegistro();
    void PrepararRegistroAgrupar();
    void SalvarEm(const QString &pasta, const QString &nome);
    static void VerificaStateSpooler();

    /// A member, so that the old default also comes back when the constructor fails.
    struct TnPadraoAnterior {
        std::optional<QString> Nome;
        ~TnPadraoAnterior();
        void Trocar(const QString &impressora);
    } padrao;
    const TnHandlerImpressora &handler = TnHandlerImpressora::GetImpressoraClass();
    QString tipoDado, pastaTemporaria, nomeArquivo, ultimoCNPJ;
    QHash<QString, QString> cnpjDoArquivo;
};
