#pragma once
#include "nDMClientDataSet.h"

namespace zIriDCPesquisaImoveisArquivo_U {

/// Splits a text into lines, and these at every ";".
struct TnLeitorArquivoCamposPontoVirgula {
    QString FConteudo;
    std::vector<QStringList> FStringArrayArray;
    void Gerar();
};

/// The city hall's register of properties, as the file has it that is kept with the office's municipality. Only one
/// municipality's layout is known.
class TnMobDCPesquisaImoveisArquivo : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    /// The register is read once for each opening.
    void Refresh() override {}
    void DoFormDestroy() override { nClientDataSet.Close(); }

protected:
    void nClientDataSetBeforeOpen() override;
    void nClientDataSetAfterOpen() override;

private:
    QString registro; ///< between these two
};

}
