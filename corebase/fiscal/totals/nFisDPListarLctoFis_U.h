#pragma once
#include "nDMPowerParamGrid.h"

namespace nFisDPListarLctoFis_U {

/// A process that other code runs, and that a person may run too: it keeps no values, trusts the codes that it gets, and only reads.
class TnDPFiscalInterno : public TnDMPowerParamGrid {
public:
    TnDPFiscalInterno()
    {
        NaoGravarIniParams = NaoCriarTrans = true;
        SetIgnorarLookup(true);
    }
};

/// Base of the listings of fiscal entries: what they run for, and the states, municipalities and operations that they have met.
/// Procurar… puts a cache on a row, which it reads the first time; one that doesn't exist is asked for again.
class TnFisDPListarLctoFis : public TnDPFiscalInterno {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataInicial, DataFinal;
    void SetCodigoEmpresa(int64_t empresa) { CodigoEmpresa = empresa; }
    void SetCodigoEstab(int64_t estab) { CodigoEstab = estab; }
    void SetDataInicial(TDateTime data) { DataInicial = data; }
    void SetDataFinal(TDateTime data) { DataFinal = data; }
    VariantList GetParams() const { return {CodigoEmpresa, CodigoEstab, DataInicial, DataFinal}; }
    using TnDPFiscalInterno::GetParams;

    TnClientDataSet cdsEstado, cdsMunicipio, cdsOperacaoFis;
    bool ProcurarEstado(const QString &estado) { return cdsEstado.FindKey({estado}) || CarregarEstado(estado); }
    bool ProcurarMunic(const QString &estado, int64_t munic)
    {
        return cdsMunicipio.FindKey({estado, munic}) || CarregarMunic(estado, munic);
    }
    bool ProcurarOperacaoFis(int64_t operacao) { return operacao && (cdsOperacaoFis.FindKey({operacao}) || CarregarOperacaoFis(operacao)); }
    bool CarregarEstado(const QString &estado);
    bool CarregarMunic(const QString &estado, int64_t munic);
    bool CarregarOperacaoFis(int64_t operacao);

    void DataModuleCreate() override;
    void ValidarDado() override;
    void Executar() override;

protected:
    virtual void ConfigurarIndexFieldNames();
    /// Rows that code alone writes: no log, and nobody is told of them.
    static void CriarEmMemoria(TnClientDataSet &dados, std::vector<TFieldDef> campos);
    /// Adds the statement's row to a cache, by field name; false when there is none.
    static bool Guardar(TnClientDataSet &cache, const QString &sql, const VariantList &valores);
};

}
