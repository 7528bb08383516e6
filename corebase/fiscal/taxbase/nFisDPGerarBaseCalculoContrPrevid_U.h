#pragma once
#include "nFisDPGerarBaseCalculoPrincipal_U.h"

namespace nFisDPGerarBaseCalculoContrPrevid_U {

/// The base of the social-security contribution on gross revenue: no cancelled documents, and exits by construction work too.
/// DESONERAOBRA is 0 without a work, 1 for one that is relieved of the payroll tax, 2 for any other; ALIQUOTA is the work's,
/// as a fraction. A row names the document of its last line.
class TnFisDPGerarBaseCalculoContrPrevid : public nFisDPGerarBaseCalculoPrincipal_U::TnFisDPGerarBaseCalculoPrincipal {
public:
    void DataModuleCreate() override;

protected:
    void PrepararCDS() override;
    void GerarEntrada(int64_t empresa, TDateTime de, TDateTime ate) override;
    void GerarSaida(int64_t empresa, TDateTime de, TDateTime ate) override;

    void SomarPorObra(const QString &lado, const TnComandos &comandos, int64_t empresa, TDateTime de, TDateTime ate);
    // What an exit's line C says of its document L and its work O, and the joins that bring the work.
    static const char *const ColunasDaSaida, *const JuntarObra;
};

}
