#pragma once
#include "nVariant.h"

namespace nFisDRCSTICMSSCParams_U {

struct TRecordParamsDRCSTICMSSC {
    int64_t CodigoProduto = 0;
    TDateTime DataFinal, DataInicial;
    int64_t CodigoEstab = 0, CodigoEmpresa = 0;
    int TipoVisualizacao = 0, TipoDeclaracao = 0;
};

/// What a DRCST is made for. Making one gives its values to the controllers that are made afterwards; later changes don't.
class TnDRCSTICMSSCParams : public TRecordParamsDRCSTICMSSC {
public:
    TnDRCSTICMSSCParams(int64_t empresa, int64_t estab, TDateTime inicio, TDateTime fim, int64_t produto, int visualizacao, int declaracao);

    void SetCodigoEmpresa(int64_t codigo) { CodigoEmpresa = codigo; }
    void SetCodigoEstab(int64_t codigo) { CodigoEstab = codigo; }
    void SetCodigoProduto(int64_t codigo) { CodigoProduto = codigo; }
    void SetDataInicial(TDateTime data) { DataInicial = data; }
    void SetDataFinal(TDateTime data) { DataFinal = data; }
    void SetTipoVisualizacao(int tipo) { TipoVisualizacao = tipo; }
    void SetTipoDeclaracao(int tipo) { TipoDeclaracao = tipo; }
};

TRecordParamsDRCSTICMSSC ControleRecordParamsDRCSTICMSSC();

/// A controller keeps the parameters of its creation until it is given others.
class TnControleDRCST {
public:
    void PreencherValorPropriedades(const TRecordParamsDRCSTICMSSC &novos) { parametros = novos; }
    /// Company, establishment, first day, last day and product, for the caller's queries.
    VariantList Params() const
    {
        return {parametros.CodigoEmpresa, parametros.CodigoEstab, parametros.DataInicial, parametros.DataFinal, parametros.CodigoProduto};
    }

protected:
    TRecordParamsDRCSTICMSSC parametros = ControleRecordParamsDRCSTICMSSC();
};

}
