#pragma once
#include "nClientDataSet.h"

namespace nFisDataModuleDRCSTSC_U {

/// Block 2 of a DRCST while it is prepared, a dataset for each kind of record. Files keep it between runs of the program.
class TnFisDataModuleDRCSTSC {
public:
    TnFisDataModuleDRCSTSC();

    TnClientDataSet cdsDRCSTICMSSC2110, cdsDRCSTICMSSC2112, cdsDRCSTICMSSC2113, cdsDRCSTICMSSC2114, cdsDRCSTICMSSC2120, cdsDRCSTICMSSC2130,
        cdsDRCSTICMSSC2132, cdsDRCSTICMSSC2100, cdsDRCSTICMSSC2131, cdsDRCSTICMSSC2133, cdsDRCSTICMSSC2115, cdsDRCSTICMSSC2134,
        cdsDRCSTICMSSC2121;

    /// When a file can't be written, those saved before stay as they were.
    void Salvar(const QString &pasta, int64_t estab);
    /// When a file can't be read, no dataset changes.
    void Abrir(const QString &pasta, int64_t estab);
    QString GetNomeArquivo(const TnClientDataSet &dados, const QString &pasta, int64_t estab) const;

private:
    std::map<QString, TnClientDataSet *> porNome;
};

}
