#pragma once
#include <QString>
#include <vector>

namespace nFisSSimplesFederalFaixa_U {

/// The taxes that a Simples Nacional rate is made of.
enum TnAliqImposto {
    TnAliqTotal,
    TnAliqIRPJ,
    TnAliqCSLL,
    TnAliqCOFINS,
    TnAliqPIS,
    TnAliqINSS,
    TnAliqOUTROS,
    TnAliqICMS,
    TnAliqIPI,
    TnAliqISS
};

enum TnTipoDescricao { tdAte, tdDeAte, tdAcima };

/// One bracket of a Simples Nacional annex: a band of revenue and the rate, in percent, that each tax takes in it.
/// Whoever fills the rates calls CalcularAliqTotal at the end.
class TnFaixa {
public:
    virtual ~TnFaixa() = default;

    int NumeroFaixa = 0;
    double ReceitaInicial = 0, ReceitaFinal = 0;
    double AliqTotal = 0, AliqIRPJ = 0, AliqCSLL = 0, AliqCOFINS = 0, AliqPIS = 0, AliqINSS = 0, AliqOUTROS = 0, AliqICMS = 0, AliqIPI = 0,
           AliqISS = 0;
    double AliqICMSP1 = 0, AliqICMSP2 = 0; ///< further rates of ICMS, not part of the total
    TnTipoDescricao TipoDescricao = tdDeAte;

    void CalcularAliqTotal();
    double GetValorAliquota(TnAliqImposto imposto) const;
    void SetValorAliquota(TnAliqImposto imposto, double aliquota);
    /// Takes the taxes out of the bracket, and of its total.
    virtual void ZerarAliquotas(const std::vector<TnAliqImposto> &impostos);

    /// "De 180.000,01 a 360.000,00"
    QString GetDescricao() const;
    QString DescrFaixa() const { return GetDescricao(); }
    /// All that the bracket holds, line by line.
    QString GetDescricaoCompleta() const;
    /// Further lines of a derived bracket.
    virtual QString GetDescricaoOutros() const { return {}; }
};

}
