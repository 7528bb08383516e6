#pragma once
#include "nDateTime.h"
#include <vector>

class TnClientDataSet;

enum TnListarCustoTempo { ctHoras, ctCustoFixo, ctCustoFixoMargemLucro, ctFixoMaisVariavel, ctFixoMaisVariavelMargemLucro };
enum TnOrdenarCustoTempo { ctEmpresa, ctNome };

struct TnMesCustoTempo {
    TDateTime Data; ///< its first day
    double Valor = 0;
};

struct TnCustoTempoEmpresa {
    int64_t CodigoEmpresa = 0;
    QString NomeEmpresa;
    double ValorHonorario = 0; ///< billed in the last month
    std::vector<TnMesCustoTempo> Meses;
    double Media = 0;
};

/// What each client company cost the office, month by month.
class TnCustosMensais {
public:
    TDateTime DataInicial, DataFinal;
    QString Empresas; ///< inclusion list; blank: all
    TnListarCustoTempo Listar = ctHoras;
    TnOrdenarCustoTempo Ordenar = ctEmpresa;

    void CarregaDados();
    std::vector<TnCustoTempoEmpresa> Dados; ///< those whose months add up to more than 0
    std::vector<double> Totais;             ///< of each month
    double TotalHonorarios = 0;

    QString QueryEmpresas() const;
    QString QueryCustos() const;
    QString QueryHonorarios() const;

protected:
    explicit TnCustosMensais(bool apontados) : apontados(apontados) {}

private:
    /// Answers their sum.
    double InsereMeses(TnCustoTempoEmpresa &empresa, double margem, TnClientDataSet &custos);
    double ValorDoMes(const TnClientDataSet &custo, double margem) const;
    bool apontados;
};

/// From the measured time of use: hours and fixed costs.
namespace nOrgEntidadeCustoAcompMensal {
struct TnDadosCustoTempo : TnCustosMensais {
    TnDadosCustoTempo() : TnCustosMensais(false) {}
};
}
/// From the time sheets: fixed and variable costs.
namespace nOrgEntidadeTabelaCustosAcompMensal {
struct TnDadosCustoTempo : TnCustosMensais {
    TnDadosCustoTempo() : TnCustosMensais(true) {}
};
}
