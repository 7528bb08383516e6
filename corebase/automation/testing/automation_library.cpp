#include "nAutoProcesso_U.h"

using namespace nAutomatizador_U;

namespace {
struct TnAutoTeste : TnAutomatizacaoBase {
    using TnAutomatizacaoBase::TnAutomatizacaoBase;
    void Iniciar() override { Processo.Msg(ntMsgRobo, "iniciado"); }
};
}

N_CLASSE_AUTO(TnAutoTeste)
