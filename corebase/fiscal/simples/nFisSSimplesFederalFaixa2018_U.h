#pragma once
#include "nFisSSimplesFederalFaixa_U.h"
#include <map>

namespace nFisSSimplesFederalFaixa2018_U {

/// A bracket from 2018 on. Its rates follow from the revenue of twelve months: they are 0 until CalcularAliquotaEfetiva, and
/// nothing is rounded.
class TnFaixa2018 : public nFisSSimplesFederalFaixa_U::TnFaixa {
public:
    using TnAliqImposto = nFisSSimplesFederalFaixa_U::TnAliqImposto;
    using TnAliquotas = std::map<TnAliqImposto, double>;
    explicit TnFaixa2018(bool incidencia = false) : IncidenciaSimultaneaIpiIssIcms(incidencia) {}

    double AliquotaNominal = 0, ValorADeduzir = 0;
    int NumeroFaixaICMSISS = 0;          ///< for callers
    bool IncidenciaSimultaneaIpiIssIcms; ///< ISS above 5 % then stays ISS

    void AddPercentualReparticao(TnAliqImposto imposto, double percentual) { FPercentualReparticao[imposto] = percentual; }
    double PegarPercentualReparticao(TnAliqImposto imposto) const;
    /// The next calculation leaves these taxes alone; no stored rate changes.
    void ZerarAliquotas(const std::vector<TnAliqImposto> &impostos) override;

    TnAliquotas RedistribuicaoIssExcedente;  ///< each tax's share of the ISS above 5 %
    TnAliquotas ListaValoresDistribuidosISS; ///< the points that each got last
    void AddRedistribuicaoIssExcedente(TnAliqImposto imposto, double percentual) { RedistribuicaoIssExcedente[imposto] = percentual; }
    void SetarRedistribuicaoIssExcedente(const TnAliquotas &percentuais) { RedistribuicaoIssExcedente = percentuais; }

    void CalcularAliquotaEfetiva(double receita);
    void SetarAliquotas(const TnAliquotas &aliquotas);
    /// Goes back to before the last redistribution, takes these rates, and redistributes again.
    void SetarAliquotasEspecificasERedistribuirISS(const TnAliquotas &aliquotas);
    TnAliquotas GetDicAliquotasAtuais() const;
    TnAliquotas GetDicAliquotasAntesRedistribuicaoISS() const { return FAliquotasAntesRedistribuicaoISS; }
    QString GetDescricaoOutros() const override;

private:
    double CalcularAliquotaEfetivaTotal(double receita) const;
    void CalcularReparticaoEntreImpostos(double efetiva);
    void CalcularRedistribuicaoIssExcedente();

    TnAliquotas FPercentualReparticao, FAliquotasAntesRedistribuicaoISS;
};

}
