#pragma once
#include "nDMPowerParamWebChrome.h"

namespace nZovDPConferirCAEPF_U {

/// Opens the page of the federal revenue about the registration of a person's activity, fills in its form, and opens the
/// proof that it offers.
class TnZovDPConferirCAEPF : public TnDMPowerParamWebChrome {
public:
    TnZovDPConferirCAEPF() { NaoGravarIniParams = true; }
    void Executar() override;

protected:
    void DocumentComplete(const QString &endereco) override;
    void doDownloadUpdated(const QString &arquivo) override;

private:
    void Preencher();
    int preenchidas = 0;
};

}
