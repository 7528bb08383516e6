#pragma once
#include "nVariant.h"

namespace nDadosEscala {

/// A shift, in minutes after midnight.
struct TnTurno {
    int Entrada = 0, Saida = 0;

    static TnTurno New(int entrada, int saida) { return {entrada, saida}; }
    bool operator==(const TnTurno &) const = default;
    bool Equals(const TnTurno &outro) const { return *this == outro; }
};

struct TnEscalaDia {
    TDateTime Data;
    int TipoHorario = 0;
    std::vector<TnTurno> Turnos;
    TDateTime Igual; ///< the earlier day of its week whose timetable it repeats

    static TnEscalaDia New(TDateTime data, int tipoHorario) { return {data, tipoHorario, {}, {}}; }
    /// The first one with an entry time stays.
    void addTurno(int entrada, int saida);
    /// The same timetable, on whatever date.
    bool Equals(const TnEscalaDia &outro) const { return TipoHorario == outro.TipoHorario && Turnos == outro.Turnos; }
    QString PegarTipoHorarioDescr() const;
};

/// The days of a work schedule. Each seven of them are a week.
class TnDadosEscala {
public:
    std::vector<TnEscalaDia> DiaEscala;

    int64_t CodigoEscala() const { return codigo; }
    /// Reads it, unless it is the one that is here.
    void SetCodigoEscala(int64_t escala);
    /// Without an entry time it adds the day only.
    void AddTurno(TDateTime data, const Variant &entrada, const Variant &saida, int tipoHorario);

    /// A line for each timetable of each week: "segunda à sexta: 08:00 às 12:00 e das 13:00 às 17:00".
    /// Days are written 1 "07", 2 "seg", 3 "segunda", 4 "segunda-feira", 5 "07/10/2024".
    QString GetDescricao(int formato) const;
    static QString GetDescricao(int64_t escala, int formato);

private:
    void ProcessarIgual();
    int64_t codigo = -1;
};

}
