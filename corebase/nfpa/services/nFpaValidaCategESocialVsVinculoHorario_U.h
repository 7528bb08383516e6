#pragma once
#include "nDateTime.h"
#include <memory>

namespace nFpaValidaCategESocialVsVinculoHorario_U {

/// eSocial takes one timetable for a contract of intermittent work, or none where its hours vary (type 9).
class iValidaCategESocialHorarioView {
public:
    virtual ~iValidaCategESocialHorarioView() = default;
    /// The timetable to report for the schedule that the contract has from this date: under the company's own code for it,
    /// unless `matriz` is "1". Empty where there is none, or an intermittent worker has several.
    virtual QString ObterCodigoHorario(const QString &matriz, int64_t empresa, int64_t contrato, int tipoJornada, int64_t escala,
                                       TDateTime dataInicial) = 0;
    /// Raises for a schedule that the contract can't have.
    virtual void ExecutarValidarCategESocialVsHorario(int64_t empresa, int64_t contrato, int tipoJornada, int64_t escala) = 0;
};

/// About the contract and schedule of the last call.
class iValidaCategESocialHorario {
public:
    virtual ~iValidaCategESocialHorario() = default;
    virtual int GetCategoriaESocial() const = 0;
    /// It has more than one working timetable.
    virtual bool GetHorariosDistintos() const = 0;
};

class TnValidaCategESocialVsVinculoHorario : public iValidaCategESocialHorarioView, public iValidaCategESocialHorario {
public:
    static std::unique_ptr<iValidaCategESocialHorarioView> New() { return std::make_unique<TnValidaCategESocialVsVinculoHorario>(); }

    QString ObterCodigoHorario(const QString &matriz, int64_t empresa, int64_t contrato, int tipoJornada, int64_t escala,
                               TDateTime dataInicial) override;
    void ExecutarValidarCategESocialVsHorario(int64_t empresa, int64_t contrato, int tipoJornada, int64_t escala) override;
    int GetCategoriaESocial() const override;
    bool GetHorariosDistintos() const override;
    bool GetDemaisTiposJornada() const { return pedido.TipoJornada == 9; }
    QString ObterCodigoHorarioContrato() const;

private:
    struct TnPedido {
        int64_t Empresa = 0, Contrato = 0, Escala = 0;
        int TipoJornada = 0;
        TDateTime DataInicial;
        QString Matriz;
    } pedido;
};

}
