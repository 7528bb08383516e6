#pragma once
#include "nCalendario.h"
#include "nDMClientDataSet.h"

namespace realtymenuDMFERIADO_U {

/// The days on which the office doesn't work. A whole year can be filled at once.
class TnMobDMFERIADO : public TnDMClientDataSet {
public:
    void DepoisConfigurar(TnFormulario &form) override;

    /// Asks for the year.
    void CriarFeriadosClick();
    /// Adds the national holidays and those that the year before has beyond them. What can't be added is named at the end.
    void CriarFeriados(int ano);

private:
    using TnFeriados = std::vector<TnFeriado>;
    static TnFeriados CarregarFeriadosFixos(int ano);
    static void CarregarFeriadosMoveis(TnFeriados &feriados, int ano);
    static void CarregarFeriadosAnoAnterior(TnFeriados &feriados, int ano);
    static TnFeriados Nacionais(int ano);
    static TnFeriados AbrirFeriadosAno(int ano);
};

}
