#pragma once
#include "nAoGravarTabela.h"
#include "nDateTime.h"
#include <optional>
#include <tuple>

namespace nUtilFuncLocalCTB_U {

/// The accounting place to which an employee's amounts are posted, from a date on. Set company and contract, then the date:
/// that fills CodigoLocalCTB and LocalCtbRateio, with 0 when there is no row up to it.
class TnUtilFuncLocalCtb {
public:
    int64_t CodigoEmpresa = 0, CodigoFuncContr = 0;
    TDateTime DataOpcao() const { return data; }
    void SetDataOpcao(TDateTime nova);
    void CarregarDados();

    int64_t CodigoLocalCTB = 0;
    int LocalCtbRateio = 0;

    // The history only grows at its end, and only its last row changes. The row's key becomes the present one. A refusal is
    // told to the person and ends in a silent abort.
    void GerarNovoHistorico(int64_t empresa, int64_t contrato, int64_t local, int rateio, TDateTime dataOpcao);
    void AtualizarHistorico(int64_t empresa, int64_t contrato, int64_t local, int rateio, TDateTime dataOpcao);

    // For the present key.
    void ValidarDado(bool novo = true) const;
    bool VerificarHistoricoPosterior() const { return TemHistorico(">"); }
    bool VerificarHistoricoMesmaData() const { return TemHistorico("="); }

private:
    bool TemHistorico(const QString &comparacao) const;
    void Preparar(int64_t empresa, int64_t contrato, TDateTime dataOpcao, bool novo);

    TDateTime data;
    std::optional<std::tuple<int64_t, int64_t, TDateTime>> carregada;
    TnAoGravarTabela aoGravar{{"FUNCLOCALCTB"}, [this] { carregada.reset(); }};
};

TnUtilFuncLocalCtb &ControleFuncLocalCtb();

}
