#pragma once
#include "Ugeraarquivo.h"
#include "nClientDataSet.h"

namespace nExportFormat_U {

/// Writes a dataset to a text file, a line for each row. A column that such a file can't hold is refused at once.
class TnExportFormat {
public:
    TnExportFormat(TnClientDataSet &_ADataSet, const QString &_APath, const QString &_ANomeArquivo, const QString &_ADelimitador);
    TnExportFormat(const TnExportFormat &) = delete;

    void Executar() { FGeneratorFile.Execute(); }

private:
    TGeneratorFile FGeneratorFile;
    TnClientDataSet &FDataSet;
};

}
