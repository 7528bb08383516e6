#pragma once
#include "nDMClientDataSet.h"

namespace realtymenuDMEMPRESA_U {

/// The offices. Each is a person as well, whose name it has.
///
/// In the enterprise product an office belongs to an establishment and has a financial configuration, which comes and goes
/// with it.
class TnMobDMEMPRESA : public TnDMClientDataSet {
public:
    void DataModuleCreate() override;
    void AntesConfigurar(TnFormulario &form) override;
    QString Caption() const override;
    QString NomeArquivoImportador() const override;

protected:
    void nClientDataSetAfterPost() override;
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    void TomarEstabelecimento();
};

/// Their lists.
class TnMobDCEMPRESA : public TnDMClientDataSet {
public:
    QString Caption() const override;
};

}
