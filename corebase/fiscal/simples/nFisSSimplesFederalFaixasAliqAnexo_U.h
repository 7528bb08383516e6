#pragma once
#include "nDateTime.h"
#include "nFisSSimplesFederalFaixa2018_U.h"
#include <memory>
#include <span>

/// The tables of the Simples Nacional, by annex and year:
///     const auto tabela = TnFaixasAliquotaAnexoFabrica::CriarFaixasAliquotaAnexoI(data);
///     … ValorFatorR; from 2018 on TotalReceitaAcumulada and IncidenciaSimultaneaIpiIssIcms …
///     tabela->GerarFaixas();
///     const double aliquota = tabela->EnquadrarFaixa(receita)->AliqTotal;
namespace nFisSSimplesFederalFaixasAliqAnexo_U {

using nFisSSimplesFederalFaixa2018_U::TnFaixa2018;
using nFisSSimplesFederalFaixa_U::TnAliqImposto;
using nFisSSimplesFederalFaixa_U::TnFaixa;

class TnFaixasAliquotaAnexo {
public:
    virtual ~TnFaixasAliquotaAnexo() = default;

    std::vector<std::shared_ptr<TnFaixa>> LstFaixas;
    TnFaixa &AddFaixa();
    virtual std::shared_ptr<TnFaixa> CriarFaixa() const { return std::make_shared<TnFaixa>(); }
    std::shared_ptr<TnFaixa> CriarFaixaAliquotaZero() const { return CriarFaixa(); }

    /// The bracket of a revenue of twelve months; where there is none, one without rates.
    virtual std::shared_ptr<TnFaixa> EnquadrarFaixa(double receita);
    /// For ICMS and ISS the revenue counts up to the cap.
    std::shared_ptr<TnFaixa> EnquadrarFaixa(double receita, TnAliqImposto imposto, double teto);
    /// The stored rate; from 2018 on, what the last of the other two look-ups left.
    double EnquadrarFaixa(double receita, TnAliqImposto imposto) const;

    /// From 2018 on it must come before the first look-up.
    void ZerarAliquotas(const std::vector<TnAliqImposto> &impostos);
    static void CalcularAliqTotal(TnFaixa &faixa) { faixa.CalcularAliqTotal(); }
};

/// Twenty brackets without limits or rates.
class TnFaixasAliquotaAnexoBase : public TnFaixasAliquotaAnexo {
public:
    double ValorFatorR = 0; ///< payroll over revenue; set it before GerarFaixas
    virtual void GerarFaixas();
    double GetReceitaBrutaFinal() const { return Limite(Faixas()); }
    double ReceitaBrutaFinal() const { return GetReceitaBrutaFinal(); }
    /// The one of a bracket's federal rates that the factor r chooses.
    virtual double GetAliquotaOutros(std::span<const double>) const { return 0; }

protected:
    virtual int Faixas() const { return 20; }
    /// Where a bracket ends; they count from 1.
    virtual double Limite(int) const { return 0; }
    /// Gives a new bracket its rates.
    virtual void GerarFaixa(int /*numero*/, TnFaixa &) {}
    /// Above the last limit the rates are a fifth higher.
    virtual void GerarFaixaAdicional();
};

template <int Passo> class TnFaixasIguais : public TnFaixasAliquotaAnexoBase {
protected:
    double Limite(int numero) const override { return double(Passo) * numero; }
};
class TnFaixasAliquotaAnexoBase2010_2011 : public TnFaixasIguais<120'000> {};
class TnFaixasAliquotaAnexoBase2012 : public TnFaixasIguais<180'000> {};
class TnFaixasAliquotaAnexoBase2015 : public TnFaixasIguais<180'000> {};

/// Above the last limit the rates stay what they are there; callers know that bracket by tdAcima.
class TnFaixasAliquotaAnexoBase2018 : public TnFaixasAliquotaAnexoBase {
public:
    double TotalReceitaAcumulada = 0;            ///< rates are computed with it, whatever revenue chose the bracket
    bool IncidenciaSimultaneaIpiIssIcms = false; ///< set it before GerarFaixas

    std::shared_ptr<TnFaixa> CriarFaixa() const override { return std::make_shared<TnFaixa2018>(IncidenciaSimultaneaIpiIssIcms); }
    using TnFaixasAliquotaAnexoBase::EnquadrarFaixa;
    std::shared_ptr<TnFaixa> EnquadrarFaixa(double receita) override;
    /// The one that was added last.
    TnFaixa2018 &GetFaixa2018() const { return dynamic_cast<TnFaixa2018 &>(*LstFaixas.at(LstFaixas.size() - 1)); }

protected:
    int Faixas() const override { return 6; }
    double Limite(int numero) const override;
    void GerarFaixaAdicional() override;
    void PreencherFaixa(int anexo, int numero) const;
};

// Annexes I to V before 2018, as they were until 2008 or since.
void PreencherFaixaAntiga(const TnFaixasAliquotaAnexoBase &tabela, int anexo, bool ate2008, int numero, TnFaixa &faixa);
double EscolherPeloFatorR(double fatorR, bool ate2008, std::span<const double> aliquotas);

template <class Versao, int Anexo, bool Ate2008 = false> class TnAnexoAntigo : public Versao {
public:
    double GetAliquotaOutros(std::span<const double> aliquotas) const override
    {
        return Anexo == 5 ? EscolherPeloFatorR(this->ValorFatorR, Ate2008, aliquotas) : 0;
    }

protected:
    void GerarFaixa(int numero, TnFaixa &faixa) override { PreencherFaixaAntiga(*this, Anexo, Ate2008, numero, faixa); }
};
template <int Anexo> using TnAnexo2010 = TnAnexoAntigo<TnFaixasAliquotaAnexoBase2010_2011, Anexo, true>;
template <int Anexo> using TnAnexo2011 = TnAnexoAntigo<TnFaixasAliquotaAnexoBase2010_2011, Anexo>;
template <int Anexo> using TnAnexo2012 = TnAnexoAntigo<TnFaixasAliquotaAnexoBase2012, Anexo>;
template <int Anexo> class TnAnexo2018 : public TnFaixasAliquotaAnexoBase2018 {
protected:
    void GerarFaixa(int numero, TnFaixa &) override { PreencherFaixa(Anexo, numero); }
};

using TnFaixasAliquotaAnexoI2010 = TnAnexo2010<1>;
using TnFaixasAliquotaAnexoII2010 = TnAnexo2010<2>;
using TnFaixasAliquotaAnexoIII2010 = TnAnexo2010<3>;
using TnFaixasAliquotaAnexoIV2010 = TnAnexo2010<4>;
using TnFaixasAliquotaAnexoV2010 = TnAnexo2010<5>;
using TnFaixasAliquotaAnexoI2011 = TnAnexo2011<1>;
using TnFaixasAliquotaAnexoII2011 = TnAnexo2011<2>;
using TnFaixasAliquotaAnexoIII2011 = TnAnexo2011<3>;
using TnFaixasAliquotaAnexoIV2011 = TnAnexo2011<4>;
using TnFaixasAliquotaAnexoV2011 = TnAnexo2011<5>;
using TnFaixasAliquotaAnexoI2012 = TnAnexo2012<1>;
using TnFaixasAliquotaAnexoII2012 = TnAnexo2012<2>;
using TnFaixasAliquotaAnexoIII2012 = TnAnexo2012<3>;
using TnFaixasAliquotaAnexoIV2012 = TnAnexo2012<4>;
using TnFaixasAliquotaAnexoV2012 = TnAnexo2012<5>;
using TnFaixasAliquotaAnexoI2018 = TnAnexo2018<1>;
using TnFaixasAliquotaAnexoII2018 = TnAnexo2018<2>;
using TnFaixasAliquotaAnexoIII2018 = TnAnexo2018<3>;
using TnFaixasAliquotaAnexoIV2018 = TnAnexo2018<4>;
using TnFaixasAliquotaAnexoV2018 = TnAnexo2018<5>;

/// Its federal rate is shared out by the factor r. The CPP goes to AliqOUTROS.
class TnFaixasAliquotaAnexoVI2015 : public TnFaixasAliquotaAnexoBase2015 {
public:
    // Shares in per cent, of the bracket that was made last.
    double GetPartilhaCPP(double multiplicador) const;
    double GetPartilhaIRPJ() const { return PartilhaDoLucro() * 0.75; }
    double GetPartilhaCSLL() const { return PartilhaDoLucro() * 0.25; }
    double GetPartilhaCOFINS() const { return (100 - FAliqPartilhaCPP - PartilhaDoLucro()) * 0.75; }
    double GetPartilhaPIS() const { return 100 - FAliqPartilhaCPP - PartilhaDoLucro() - GetPartilhaCOFINS(); }
    // Their parts of a federal rate.
    double GetAliquotaIRPJ(double federal) const { return GetPartilhaIRPJ() * federal / 100; }
    double GetAliquotaCSLL(double federal) const { return GetPartilhaCSLL() * federal / 100; }
    double GetAliquotaCOFINS(double federal) const { return GetPartilhaCOFINS() * federal / 100; }
    double GetAliquotaPIS(double federal) const { return GetPartilhaPIS() * federal / 100; }
    double CalcularAliquotaOutros(double federal) const { return FAliqPartilhaCPP * federal / 100; }

protected:
    void GerarFaixa(int numero, TnFaixa &faixa) override;

private:
    double PartilhaDoLucro() const;
    double FAliqPartilhaCPP = 0;
};

/// The table of a date's year, still without brackets.
struct TnFaixasAliquotaAnexoFabrica {
    using TnTabela = std::unique_ptr<TnFaixasAliquotaAnexoBase>;
    /// Annexes count from 1 to 6; any other number gives the year's limits without rates.
    static TnTabela CriarAnexo(int anexo, TDateTime data);
    static TnTabela CriarFaixasAliquotaAnexoI(TDateTime data) { return CriarAnexo(1, data); }
    static TnTabela CriarFaixasAliquotaAnexoII(TDateTime data) { return CriarAnexo(2, data); }
    static TnTabela CriarFaixasAliquotaAnexoIII(TDateTime data) { return CriarAnexo(3, data); }
    static TnTabela CriarFaixasAliquotaAnexoIV(TDateTime data) { return CriarAnexo(4, data); }
    static TnTabela CriarFaixasAliquotaAnexoV(TDateTime data) { return CriarAnexo(5, data); }
    static TnTabela CriarFaixasAliquotaAnexoVI(TDateTime data) { return CriarAnexo(6, data); }
    static TnTabela CriarFaixasAliquota(TDateTime data) { return CriarAnexo(0, data); }
    static TnTabela CriarFaixasAliquotaNull(TDateTime) { return std::make_unique<TnFaixasAliquotaAnexoBase>(); }
};

}
