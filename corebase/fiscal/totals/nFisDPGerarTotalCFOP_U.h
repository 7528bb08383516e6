#pragma once
#include "nFisDPListarLctoFis_U.h"

namespace nDMRegraBaseCalculo_U {
class TnDMRegraBaseCalculo;
}

namespace nFisDPGerarTotalCFOP_U {

/// What an establishment's period adds up to, by CFOP, operation code and kind of tax; state assessments start from it. The rows
/// are in nClientDataSet, and replace those of TOTALCFOP with pGravarTotal or when a person runs it from the menu, which counts
/// whole months.
///
/// Codes: 560 to 566 the amounts of each tax, 550 to 557 their details; 1060 to 1070 discount, freight and the like, under kind 3;
/// complements and tax substitution under their own operations; under kind 0 what the CFOPs' rules give, and 1021 to 1039 what is
/// left out of the added value.
class TnFisDPGerarTotalCFOP : public nFisDPListarLctoFis_U::TnDPFiscalInterno {
public:
    /// What the CFOPs' rules may name; the other variables of fiscal formulas stay 0 here.
    static QStringList VariaveisDasRegras();

    void DataModuleCreate() override;
    void LimparParamsINI() override;
    void ValidarDado() override;
    void Executar() override;

    void SetGravarTotal(bool sim) { Param("pGravarTotal") = sim ? "1" : "0"; }
    /// The lines by CFOP with the amounts of their documents. It takes the company, the establishment and the period.
    QString GetSqlLctoFisVlrAdicional() const;

private:
    using TnRegra = nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo;

    bool Confirmar() const;
    void GerarPeriodo();
    void ExecutarListarFisTotal();
    void LerComuns();
    void GerarRegistros();
    void IncluirRegistro(const char *coluna, int64_t operacao);
    void IncluirRegistroVlrAdicional(const std::set<int64_t> &cfops);
    static double GetValorAdicionalProporcionalCFOP(const TnClientDataSet &linha, const char *coluna);
    /// The amount of a key's row, in edition; the row is made when there is none.
    TField &EditarTotal(int64_t cfop, int64_t operacao, int64_t tipo);
    void Somar(int64_t cfop, int64_t operacao, int64_t tipo, double valor);
    /// A row of its own, unless the value is 0.
    void IncluirResultado(int64_t cfop, const Variant &operacao, double valor);

    void GerarVariaveisFis(TnRegra &regra, int64_t cfop);
    void GerarRegrasCFOP(TnRegra &regra);
    void GerarRegrasValorAdicionado(TnRegra &regra);
    double SomarTotalExValorAdicional(int64_t cfop) const;

    void GravarTotalBanco();
    void LimparTabela();

    int64_t FCodigoEmpresa = 0, FCodigoEstab = 0;
    TDateTime FDataInicial, FDataFinal;
    std::unique_ptr<TnClientDataSet> cdsTotal;
    std::map<int64_t, double> comuns;
};

}
