#pragma once
#include <QString>

namespace vIreServiceDadosRFB_U {

/// The service that republishes the federal revenue's register of companies: "DadosCNPJ" among the addresses of the settings.
class TnWebServiceDadosRFB {
public:
    /// The company as a JSON object. The paid tier is asked only when the free one can't be reached; a refusal is raised.
    QString ConsultarDadosRFB(const QString &cnpj);

    /// False after any failure.
    bool ConsultarDadosRFBGratuita(const QString &cnpj);
    /// Needs the token of the settings; raises what went wrong.
    bool ConsultarDadosRFBPaga(const QString &cnpj);

private:
    QString resposta;
};

}
