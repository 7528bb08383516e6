#pragma once
#include "nFisSConstsICMSST_U.h"
#include <QString>

// What the writer of the DRCST hands between the parts of its product configurator. It brings their operations itself.
namespace nFisConfiguradorProdutosDRCSTInterfaces_U {

struct TParamConfiguradorProdutosDRCST {
    int64_t CodigoEmpresa = 0;
    QString CodigoProdutoMulti, CodigoNCMMulti;
    nFisSConstsICMSST_U::TnTipoOperacaoManutencao TipoOperacao = nFisSConstsICMSST_U::tmanConsulta;
    bool CarregarExcluidos = false;
};

struct InFrmConfiguradorProdutosDRCST {
    virtual ~InFrmConfiguradorProdutosDRCST() = default;
};
struct InDadosConfiguradorProdutosDRCSTRepository {
    virtual ~InDadosConfiguradorProdutosDRCSTRepository() = default;
};
struct InValidadorConfiguradorProdutosDRCST {
    virtual ~InValidadorConfiguradorProdutosDRCST() = default;
};

}
