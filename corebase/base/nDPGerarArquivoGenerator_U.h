/*
 * Holds the folder, the delimiter and the generator of an output file, while the derived class
 * supplies the file's name. Folder and delimiter reach the generator when ConfigurarGeradorArquivo
 * copies them, so a later change needs another call.
 */
#pragma once
#include "Ugeraarquivo.h"
#include "nDMPowerParam.h"

namespace nDPGerarArquivoGenerator_U {

/// A process that writes a file of records. Its run: SetPastaDestino and SetDelimitador, CriarGeradorArquivo,
/// ConfigurarGeradorArquivo, the records on GeneratorFile(), ExecutarArquivo, DestruirGeradorArquivo.
class TnDPGerarArquivoGenerator : public TnDMPowerParam {
public:
    const QString &PastaDestino() const { return pasta; }
    void SetPastaDestino(const QString &nova) { pasta = nova; }
    const QString &Delimitador() const { return delimitador; }
    void SetDelimitador(const QString &novo) { delimitador = novo; }
    virtual QString GetFileNameArquivo() = 0;

    void CriarGeradorArquivo() { SetGeneratorFile(std::make_unique<TGeneratorFile>()); }
    // Takes ownership, and destroys the generator that was held before.
    void SetGeneratorFile(std::unique_ptr<TGeneratorFile> outro) { gerador = std::move(outro); }
    // Needs a generator in place: there is none before CriarGeradorArquivo or after
    // DestruirGeradorArquivo.
    TGeneratorFile &GeneratorFile() const { return *gerador; }
    void ConfigurarGeradorArquivo()
    {
        gerador->Pasta = pasta;
        gerador->NomeArquivo = GetFileNameArquivo();
        gerador->Delimitador = delimitador;
    }
    virtual void ExecutarArquivo() { gerador->Execute(); }
    void DestruirGeradorArquivo() { gerador.reset(); }

private:
    QString pasta, delimitador;
    std::unique_ptr<TGeneratorFile> gerador;
};

}
