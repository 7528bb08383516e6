#pragma once
#include "nUtilCache_U.h"

namespace nUtilControleContabilizacaoPat {

/// The months for which a company's fixed assets were posted to accounting. In a question establishment 0 means any.
/// In the cloud each question reads them again.
class TnControleContabilizacaoPat {
public:
    int64_t CodigoEmpresa() const { return empresa; }
    void SetCodigoEmpresa(int64_t codigo);

    /// The month of the date.
    bool PeriodoContabilizado(int64_t codigoEstab, TDateTime data);
    /// That month or a later one.
    bool PossuiContabilizacaoAposData(int64_t codigoEstab, TDateTime data);
    /// The last moment of the last month; for establishment 0 that of the highest establishment, which needn't be the latest.
    TDateTime DataUltimaContabilizacao(int64_t codigoEstab);
    /// A column of the month on which the last question stopped.
    Variant ValorCampo(const QString &coluna);

    // A month is recorded once; those of a period all or none.
    void InserirContabilizacaoData(int64_t codigoEstab, TDateTime data) { InserirContabilizacaoPeriodo(codigoEstab, data, data); }
    void InserirContabilizacaoPeriodo(int64_t codigoEstab, TDateTime dataInicial, TDateTime dataFinal);
    /// Every month that begins on that day or later.
    void ExcluirContabilizacaoData(int64_t codigoEstab, TDateTime data);
    /// The months of the period, and those after it, which were built on them.
    void ExcluirContabilizacoesPeriodo(int64_t codigoEstab, TDateTime dataInicial, TDateTime dataFinal);

    void CarregarPeriodos() { meses.Carregar(empresa, true); }
    void Atualizar();

private:
    bool Procurar(int64_t codigoEstab, const std::function<bool(TDateTime inicio)> &serve);

    int64_t empresa = 0;
    nUtilCache_U::TnDadosChave<int64_t> meses{
        "select * from PATPERIODOCONTABILIZADO where CODIGOEMPRESA = :EMPRESA order by CODIGOESTAB, DATAINICIAL, DATAFINAL"};
};

TnControleContabilizacaoPat &ControleContabilizacaoPat();

}
