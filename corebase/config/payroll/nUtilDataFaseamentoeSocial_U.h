#pragma once
#include "nAoGravarTabela.h"
#include "nDatasFaseamentoeSocial_U.h"
#include <map>
#include <optional>
#include <tuple>

namespace nUtilDataFaseamentoeSocial_U {

/// When each group of employers (a phase) begins with each kind of eSocial event. The table is read once.
class TnUtilDataFaseamentoeSocial {
public:
    using TnDatas = nDatasFaseamentoeSocial_U::TnDatasFaseamentoeSocial;

    /// Nothing when the table doesn't have it.
    const TnDatas *PegarFaseamento(int ambiente, int fase, int evento);

    // A missing date is told to the person, and counts as reached.
    TDateTime PegarDataFaseamento(int ambiente, int fase, int evento) { return Data(&TnDatas::Data, ambiente, fase, evento); }
    TDateTime PegarDataEnvioFaseamento(int ambiente, int fase, int evento) { return Data(&TnDatas::DataEnvio, ambiente, fase, evento); }
    bool AtendeFaseamento(int ambiente, int fase, TDateTime data, int evento)
    {
        return data >= PegarDataFaseamento(ambiente, fase, evento);
    }
    bool AtendeFaseamentoEnvio(int ambiente, int fase, TDateTime data, int evento)
    {
        return data >= PegarDataEnvioFaseamento(ambiente, fase, evento);
    }

private:
    using TFases = std::map<std::tuple<int64_t, int64_t, int64_t>, TnDatas>;
    static TFases CarregarFaseamento();
    TDateTime Data(TDateTime TnDatas::*qual, int ambiente, int fase, int evento);

    std::optional<TFases> fases;
    TnAoGravarTabela aoGravar{{"ESOCIALFASEAMENTO"}, [this] { fases.reset(); }};
};

TnUtilDataFaseamentoeSocial &ControleDataFaseamentoeSocial();
void ControleDataFaseamentoeSocialDestroy();

}
