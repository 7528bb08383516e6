#pragma once
#include "nDateTime.h"
#include <vector>

/// Names the occurrences of the office's tasks that a piece of work fulfils: a tax of an establishment, in a period.
struct TFiltroBaixaAutomatica {
    QString Processo; ///< the class of the process or report
    int64_t CodigoEmpresa = 0, CodigoEstab = 0, CodigoImposto = 0, VariacaoImposto = 0;
    TDateTime DataVencimento, DataInicial, DataFinal;

    static TFiltroBaixaAutomatica CreateRelatorio(const QString &relatorio, int64_t empresa, int64_t estab, int64_t imposto,
                                                  int64_t variacao, TDateTime vencimento, TDateTime de, TDateTime ate)
    {
        return {relatorio, empresa, estab, imposto, variacao, vencimento, de, ate};
    }
};

/// A further base of the processes and reports that gather such filters for the task product.
struct TnFiltrosOcorrenciaKofa {
    std::vector<std::pair<TFiltroBaixaAutomatica, QString>> FiltrosOcorrenciaKofa;
    void AddFiltroOcorrenciaKofa(const TFiltroBaixaAutomatica &filtro, const QString &texto = {})
    {
        FiltrosOcorrenciaKofa.emplace_back(filtro, texto);
    }
};
