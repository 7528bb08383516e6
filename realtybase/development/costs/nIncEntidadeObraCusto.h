#pragma once
#include "nDateTime.h"
#include "nIncTipos.h"
#include "zIriTipos.h"
#include <vector>

/// The budgets of works against what has been applied to their phases.
namespace nIncEntidadeObraCusto {

enum TnTipoAgrupar { grAnalitico, grSintetico };

struct TnObraEmpreend {
    int64_t CodigoObra = 0;
    QString DescrObra;
    TDateTime DataPrevIni, DataPrevFim, DataExecIni, DataExecFim;
    int64_t CodigoEmpreend = 0;
    QString DescrEmpreend;
    zIriTipos::TTipoEmpreendimento TipoEmpreend = zIriTipos::teEdificio;
    nIncTipos::TnFormaRateio FormaRateio = nIncTipos::frNenhum;
    double TotalMQuadrado = 0, TotalMQuadradoUtil = 0;
};

/// The budget lines of an input, a group of inputs or a phase.
struct TnCusto {
    int64_t CodigoCusto = 0;
    QString DescricaoCusto;
    double ValorOrcadoInsumo = 0, PercentOrcadoInsumo = 0, ValorAplicado = 0, PercentAplicado = 0, ValorAplicar = 0, PercentAplicar = 0;
};
struct TnObraFase {
    int64_t CodigoFase = 0;
    QString DescrFase;
};
struct TnCustoInsumo : TnCusto {
    TnObraFase Fase; ///< only in the analysis by input within phase
};
struct TnCustoFase : TnCusto {};

struct TnCustoObra {
    TnObraEmpreend ObraEmpreend;
    std::vector<TnCustoInsumo> CustoInsumo;
    std::vector<TnCustoFase> CustoFase;
    double ValorTotalOrcado = 0, ValorTotalAplicado = 0;
    double ValorTotalAplicar = 0; ///< overspent lines take nothing off it
    double PercentTotalOrcado = 0, PercentTotalAplicado = 0, PercentTotalAplicar = 0;

    void AdicionarCustoLista(const TnCustoInsumo &custo) { CustoInsumo.push_back(custo); }
    void AdicionarCustoLista(const TnCusto &custo) { CustoFase.push_back({custo}); }
    /// Those of a budget of 0 are 0.
    void CalcularPercentuais();
};

class TnIncCustoOcadoAplicado {
public:
    TnIncCustoOcadoAplicado(int64_t codigoEscrit, TnTipoAgrupar agrupar, nIncTipos::TnTipoAnaliseCusto analise)
        : CodigoEscrit(codigoEscrit), TipoAgruparInfo(agrupar), TipoAnaliseCusto(analise)
    {}

    const int64_t CodigoEscrit;
    const TnTipoAgrupar TipoAgruparInfo;
    const nIncTipos::TnTipoAnaliseCusto TipoAnaliseCusto;
    QString CodigoEmpreend, CodigoFase; ///< inclusion lists
    int64_t CodigoObra = 0;             ///< 0: all
    TDateTime DataOrcamento;            ///< none: each work's latest
    TDateTime DataInicial, DataFinal;   ///< of what was applied; none: open

    void GerarCustos();
    std::vector<TnCustoObra> CustoObra;

private:
    QString Select() const;
};

}
