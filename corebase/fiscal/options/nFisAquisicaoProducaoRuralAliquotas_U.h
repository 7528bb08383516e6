#pragma once

namespace nFisAquisicaoProducaoRuralAliquotas_U {

/// What the buyer of rural production withholds, in per cent, by the kind of acquisition (1 to 7). A producer with another option
/// than 1 contributes on the payroll, and owes SENAR only.
class TnFisAquisicaoProducaoRuralAliquotas {
public:
    static double GetAliquotaContribuicaoPrevidenciaria(int opcao, int indicador)
    {
        return Centesimos(opcao, indicador).Previdencia / 100.0;
    }
    static double GetAliquotaRAT(int opcao, int indicador) { return Centesimos(opcao, indicador).RAT / 100.0; }
    static double GetAliquotaSENAR(int opcao, int indicador) { return Centesimos(opcao, indicador).SENAR / 100.0; }
    static double GetAliquotaFunrural(int opcao, int indicador)
    {
        const TnAliquotas partes = Centesimos(opcao, indicador);
        return (partes.Previdencia + partes.RAT + partes.SENAR) / 100.0;
    }

private:
    struct TnAliquotas {
        int Previdencia, RAT, SENAR;
    };
    static TnAliquotas Centesimos(int opcao, int indicador)
    {
        static constexpr TnAliquotas tabela[] = {{120, 10, 20}, {120, 10, 20}, {170, 10, 25}, {0, 0, 20},
                                                 {0, 0, 20},    {0, 0, 25},    {0, 0, 20}};
        if (indicador < 1 || indicador > 7)
            return {};
        return opcao == 1 ? tabela[indicador - 1] : TnAliquotas{0, 0, tabela[indicador - 1].SENAR};
    }
};

}
