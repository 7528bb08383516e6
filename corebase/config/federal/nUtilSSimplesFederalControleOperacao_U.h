#pragma once
#include "nDateTime.h"

namespace nUtilSSimplesFederalControleOperacao_U {

/// The fiscal operations under which a period's figures of Simples Nacional are stored. They changed with 2016.
class TnUtilSSimplesFederalControleOperacao {
public:
    static int64_t GetOpeReceitaBrutaAcumulada(TDateTime data) { return Desde2016(data) ? 2783 : 2688; }
    static int64_t GetOpeReceitaBrutaTotal12(TDateTime data) { return Desde2016(data) ? 2780 : 2691; }
    static int64_t GetOpeReceitaPAMercadoExterno(TDateTime data) { return Desde2016(data) ? 2782 : 2709; }
    static int64_t GetOpeReceitaPAMercadoInterno(TDateTime data) { return Desde2016(data) ? 2781 : 2708; }
    static int64_t GetFaixaEnquadramentoSimples(TDateTime data) { return Desde2016(data) ? 2785 : 2691; }

private:
    static bool Desde2016(TDateTime data) { return data >= EncodeDate(2016, 1, 1); }
};

}
