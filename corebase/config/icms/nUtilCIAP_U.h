#pragma once
#include "nUtilGetters_U.h"

namespace nUtilCIAP_U {

enum TFormaControleCiap { tfcNenhuma = 0, tfcNota = 1, tfcAutomatico = 2 };

/// Whether an establishment takes ICMS credits on its fixed assets through the CIAP at a date, and what these amount to.
class TnUtilCIAP : public nUtilGetters_U::TnGettersOpcao<int64_t, int64_t> {
public:
    TnUtilCIAP() : TnGettersOpcao({"OPCAOCIAP", "DATAOPCAO", "OPTANTECIAP"}, nUtilGetters_U::DoEstab) {}

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataOpcao;

    bool EhOptanteCIAP() { return Avaliar(); }
    // As EhOptanteCIAP found them.
    TFormaControleCiap FORMACONTROLE() const;
    N_GETTER(bool, GERACREDITOCIAPCOMPONENTE, .Avalia = false);

    // Both set the key.
    /// The credit of a period, as the process TnFisDPLctoBemCreditoPrevia computes it; 0 unless the control is automatic.
    double GerarTotalCIAP(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal, const QString &periodoApuracao);
    /// The other credits on assets from the date to the end of its month, each in the share of the taxed exits.
    double GerarTotalOutrosCreditosCIAP(int64_t empresa, int64_t estab, TDateTime data);

private:
    bool Posicionar() override { return Procurar(DataOpcao, CodigoEmpresa, CodigoEstab); }
    N_GETTER(bool, optante, .Coluna = "OPTANTECIAP", .Avalia = false);
    N_GETTER(int64_t, formaControle, .Avalia = false); ///< 0 automatic, else by invoice
};

TnUtilCIAP &ControleCIAP();
void ControleCIAPDestroy();

}
