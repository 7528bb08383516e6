#pragma once
#include "nDateTime.h"
#include "zIriTipos.h"
#include <vector>

/// The values that the lines of a rent receipt refer to.
namespace nLocObjValor {

/// What a line is, such as rent, fee or tax, and how it acts on each party (EVENTO).
struct TEvento {
    int64_t CodigoEvento = 0;
    zIriTipos::TAcumulador Inquilino = zIriTipos::acNenhum, Proprietario = zIriTipos::acNenhum, Imobiliaria = zIriTipos::acNenhum;
    int DimobAluguel = 0, DimobComissao = 0, DimobIRRF = 0; ///< how it counts in the yearly declaration
    zIriTipos::TDicSimNao SohRescisao = zIriTipos::dcNao;
    double TaxaMultaEvento = 0, TaxaJuroEvento = 0; ///< per cent
    zIriTipos::TnCalculoJuroMultaLoc CalculoJuroMulta = zIriTipos::mjPadrao;
    zIriTipos::TAcumulador Irrf = zIriTipos::acNenhum; ///< on the base of the withholding tax

    /// Rates and what it means for taxes don't count.
    bool MesmoQue(const TEvento &outro) const
    {
        return CodigoEvento == outro.CodigoEvento && Inquilino == outro.Inquilino && Proprietario == outro.Proprietario
            && Imobiliaria == outro.Imobiliaria && SohRescisao == outro.SohRescisao;
    }
};

/// The table of the income tax that tenants withhold.
struct TIrrf {
    struct TIrrfFaixa {
        double VALORINICIAL = 0, VALORFINAL = 0; ///< both belong to the bracket
        double ALIQUOTA = 0, DESCONTO = 0;
    };
    std::vector<TIrrfFaixa> FaixaValores;
    double ValorIgnorado = 0; ///< a tax up to this isn't withheld
    TDateTime MesAno;
};

/// The part of a monthly amount that is due when a period begins or ends within the month. Every month has 30 days.
class ICalcularValorDia {
public:
    virtual ~ICalcularValorDia() = default;
    virtual double CalcularValor(int dias, double valor) const = 0;
    virtual double CalcularValor(TDateTime de, TDateTime ate, double valor) const = 0;
    /// Of a period, in the month of the base date.
    virtual double CalcularValor(TDateTime base, TDateTime inicio, TDateTime fim, double valor) const = 0;
    /// "Ref. à 20 dias"; empty for a whole month.
    virtual QString GerarComentario(TDateTime base, TDateTime inicio, TDateTime fim) const = 0;
};

}
