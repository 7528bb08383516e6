#pragma once
#include "nDateTime.h"
#include <array>
#include <vector>

struct TnFeriado {
    TDateTime Data;
    QString Nome;
    bool operator==(const TnFeriado &) const = default;
};

struct TCalendario {
    /// The national holidays that fall on the same day each year.
    static std::vector<TnFeriado> FeriadosFixos(int ano);
    /// The holidays that move with Easter, in the order of the year.
    static std::array<TnFeriado, 4> PegaFeriados(int ano);
};
