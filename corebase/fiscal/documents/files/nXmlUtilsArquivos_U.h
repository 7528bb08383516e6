#pragma once
#include <QFile>
#include <QHash>
#include <QStringConverter>
#include <QStringList>
#include <functional>
#include <memory>
#include <optional>

// Files that are too large to be loaded. Failures of the file system raise.
namespace nXmlUtils_U {

/// Hands out the pieces between two fragments, one after the other; it holds one of them and a chunk of the file.
/// The file is UTF-16 with its mark, UTF-8, or else in the Windows code page.
class TnStreamTextoEntre {
public:
    void Init(const QString &nomeArquivo, int tamBuffer);
    /// With both fragments, which may have any letter case. A last piece that lacks its end runs to that of the file.
    bool Read(const QString &inicio, const QString &fim, QString &textoEntre);
    void Close() { arquivo.close(); }

private:
    /// Forgets the text before the position and adds the next chunk; false at the end of the file.
    bool Ler();

    QFile arquivo;
    int tamBuffer = 0;
    bool fimArquivo = false;
    std::optional<QStringDecoder> marcado; ///< of a file with a byte-order mark
    QString janela;
    qsizetype posicao = 0;
};

class TnLeitorNotasAbstract {
public:
    virtual ~TnLeitorNotasAbstract() = default;
    virtual void Init(const QString &nomeArquivo) = 0;
    /// The next group of notes; false when there is none.
    virtual bool Ler() = 0;
    /// The last group as a document of its own.
    virtual QString Notas() const = 0;
    virtual void Fechar() = 0;
};

/// Puts each group in the place of a template's "{{notas}}".
class TnLeitorNotasBuffer : public TnLeitorNotasAbstract {
public:
    TnLeitorNotasBuffer(QString templatePadrao, QString fragNotaInicio, QString fragNotaFim, int nroMaxNotas, int tamBuffer)
        : modelo(std::move(templatePadrao)), inicio(std::move(fragNotaInicio)), fim(std::move(fragNotaFim)), maximo(nroMaxNotas),
          tamBuffer(tamBuffer)
    {}
    void Init(const QString &nomeArquivo) override;
    bool Ler() override;
    QString Notas() const override { return notas; }
    void Fechar() override { extrator.Close(); }

private:
    QString modelo, inicio, fim, notas;
    int maximo, tamBuffer;
    TnStreamTextoEntre extrator;
};

/// What a reader needs that goes by lines.
struct TnLeitorNotasRequest {
    QString PastaTemp;
    std::function<bool(const QString &linha)> DoEhInicioNota, DoEhFimNota, DoEhFimCabecalho, DoEhInicioRodape;
    int QtdeMaximaNotas = 0;
};

struct TnQuebradorArquivosRequest {
    int TamMaxMB = 0; ///< files up to this size stay whole
    std::unique_ptr<TnLeitorNotasAbstract> LeitorNotas;
};

/// Splits the large ones among some files of notes. The parts are there for as long as it is.
class TnQuebradorArquivos {
public:
    /// The progress is told after each source file, as the count of files to import so far.
    TnQuebradorArquivos(TnQuebradorArquivosRequest request, QStringList listaArquivos, QString pastaTemp,
                        std::function<void(int)> doProgresso = {})
        : request(std::move(request)), origens(std::move(listaArquivos)), pastaTemp(std::move(pastaTemp)), progresso(std::move(doProgresso))
    {}
    ~TnQuebradorArquivos();

    /// Whether any was split.
    bool Quebrar();
    /// What is to be imported: parts, and the files that stayed whole.
    const QStringList &Arquivos() const { return arquivos; }
    /// Empty for a file that isn't among those.
    QString GetNomeArquivoOriginal(const QString &arquivo) const { return originais.value(arquivo); }

private:
    bool QuebrarArquivo(const QString &origem);
    const QString &Pasta();
    void Incluir(const QString &arquivo, const QString &origem);

    TnQuebradorArquivosRequest request;
    QStringList origens, arquivos;
    QString pastaTemp, pasta;
    std::function<void(int)> progresso;
    QHash<QString, QString> originais;
};

enum TReplaceFlag { rfReplaceAll = 1, rfIgnoreCase = 2 };

/// Replaces text in a file of any size, which keeps its encoding: UTF-8 or UTF-16 with their marks, else the Windows code page.
/// The file changes at once or not at all.
class TFileSearchReplace {
public:
    explicit TFileSearchReplace(const QString &arquivo) { AbrirArquivo(arquivo); }
    /// Raises unless the file and its folder can be written.
    void AbrirArquivo(const QString &arquivo);
    void FecharArquivoAtual() { nome.clear(); }
    /// Without rfReplaceAll only the first one of the file.
    void Replace(const QString &de, const QString &para, int replaceFlags = 0);

private:
    QString nome;
};

}
