#pragma once
#include "nFisDPListarLctoFis_U.h"

namespace nFisDPGerarFaturamento_U {

/// A company's revenue, purchases and margin, a row for each month that the period touches. The amounts are what the CFOPs' rules
/// give under the operations 501 (federal revenue), 502 (state), 503 (services), 504 and 505 (purchases); pTipoFaturamento names
/// the revenue, and 507 takes the federal one with the services apart. Nothing is stored.
class TnFisDPGerarFaturamento : public nFisDPListarLctoFis_U::TnDPFiscalInterno {
public:
    TnClientDataSet &cdsFaturamento = nClientDataSet;

    // Of the last run.
    int64_t CodigoEmpresa = 0, CodigoMoeda = 0, TipoFaturamento = 0;
    TDateTime DataInicial, DataFinal;
    bool IndexarMoeda = false;

    void Executar() override;

private:
    void ExigirRegras();
    /// Names the establishments of whose entries or exits no rule of these operations takes any.
    void AvisarSemRegra(const QString &lado, const QString &documentos, int de, int ate);
    void CriarCurMoeda();
    /// The latest one up to the day; 0 when there is none.
    double Cotacao(TDateTime dia) const;
    /// The rules' results of all establishments, by operation.
    std::multimap<int64_t, double> CriarCDSTotalCFOP(TDateTime mes);
    void GerarFaturamento();
    void Somar(int64_t operacao, double valor, double cotacao);

    std::unique_ptr<TnClientDataSet> curMoeda;
    TnDMPtr<TnDMPowerParamGrid> FDMTotal;
};

}
