#pragma once
#include "nClientDataSet.h"
#include "nFisDRCSTICMSSCParams_U.h"

namespace nFisDRCSTICMSSC2100_U {

struct TRecord2100 {
    QString REG = "2100";
    double S_VL_ICMS_ST_REST = 0, S_VL_ICMS_ST_COMPL = 0;
    double SD_ICMS_ST_REST = 0, SD_ICMS_ST_RESS = 0, SD_ICMS_ST_COMPL = 0, SD_ICMS_OP = 0;
    double V_APUR_CRED_ICMS = 0, V_APUR_ICMS_COMP = 0;
    int64_t CODIGOPRODUTO = 0;
};

/// The totals of a DRCST: restitution and complement of all products offset each other, and one amount remains.
class TnDRCSTICMSSC2100 : public nFisDRCSTICMSSCParams_U::TnControleDRCST {
public:
    void AdicionarRegistroNalista2100(TRecord2100 produto);
    /// Writes the one row and empties the totals. Without any the dataset stays as it is.
    void CarregarRegistros2100DaListaParaCDS(TnClientDataSet &dados);
    static void SetarCamposCalculados(TnClientDataSet &dados);
    /// The complement is due since 2019.
    bool TemValordoICMSSTComplementar() const { return YearOf(parametros.DataInicial) >= 2019; }

    static double CalculaSaldoSTRestituir(double a, double b) { return std::max(a - b, 0.0); }
    static double CalculaSaldoSTComplementar(double a, double b) { return std::max(a - b, 0.0); }
    static double ValorApuradoICMSSTCredito(double a, double b, double c) { return std::max(a + b - c, 0.0); }
    static double ValorApuradoICMSSTComplementar(double a, double b, double c) { return std::max(a - (b + c), 0.0); }

    const std::optional<TRecord2100> &ALstRegistros2100() const { return totais; }
    void SetALstRegistros2100(std::optional<TRecord2100> outros) { totais = std::move(outros); }

private:
    std::optional<TRecord2100> totais;
};

TnDRCSTICMSSC2100 &ControleDRCSTICMSSC2100();
void ControleDRCSTICMSSC2100Destroy();

}
