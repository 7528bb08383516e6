#pragma once
#include "nDateTime.h"
#include <optional>

namespace ImpGradeTributaria_U {

/// What a rule of the tax-analysis service is for.
struct TChaveGradeTributaria {
    std::optional<int64_t> CodigoEmpresa, CodigoEstab, CodigoProduto, ClasseFiscal;
    QString SiglaEstado;
    std::optional<int64_t> CodigoCFOP, CodigoPessoa;
};

/// How a product is taxed in an operation. A rate of -1 or less is not given.
struct TGradeTributaria : TChaveGradeTributaria {
    std::optional<int64_t> CodigoCFOPGrade, CSTICMS;
    QString CSOSN;
    double ALIQICMS = 0;
    std::optional<double> REDUCAOICMS, PERCICMSDIF, IVA, ALIQICMSST, REDUCAOST;
    std::optional<int64_t> CSTIPI;
    QString ENQUADIPI;
    std::optional<double> ALIQIPI;
    std::optional<int64_t> CSTPIS;
    double ALIQPIS = 0;
    std::optional<double> ALIQPISVALOR;
    std::optional<int64_t> CSTCOFINS;
    double ALIQCOFINS = 0;
    std::optional<double> ALIQCOFINSVALOR;
    QString TIPOBCPISCOFINS;
    std::optional<int64_t> CODIGOLEGISLACAO;
    QString NATUREZARECISENTA, BASELEGALORIGEM;
    std::optional<int64_t> CODIGOCEST;
    QString CODIGONCM;
    std::optional<TDateTime> DATAATUALIZACAO;
    std::optional<int64_t> REGRAPADRAO, REGRAEXCECAO;
    std::optional<double> ALIQICMSSTCRED;
};

}
