#pragma once
#include "nAoGravarTabela.h"
#include "nDateTime.h"
#include <map>
#include <unordered_map>

namespace nUtilRelacAnexoRS_U {

struct TAnexos {
    int64_t AnexoVa = 0, AnexoVb = 0;
};

/// A question with its answer; both annexes are 0 where no table is in force.
struct TConfigAnexo {
    TDateTime Data;
    int64_t CodigoCFOP = 0;
    QString NCM;
    int64_t AnexoVa = 0, AnexoVb = 0;
};

/// One relation table: its defaults, and the exceptions from them.
struct TDadosTabela {
    /// That of the CFOP comes first, then that of the NCM code or of the nearest level above it.
    TAnexos GetConfig(int64_t cfop, QString ncm) const;

    TAnexos Padrao;
    std::unordered_map<int64_t, TAnexos> PorCFOP;
    std::unordered_map<QString, TAnexos> PorNCM;
};

/// Which items of Rio Grande do Sul's annexes V-A and V-B a fiscal entry goes to. The tables of a company's establishments are
/// read once each, and kept until the company changes.
class TnUtilRelacAnexoRS {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;

    TConfigAnexo BuscarConfig(TDateTime data, int64_t cfop, const QString &ncm);
    /// With the NCM code of the product.
    TConfigAnexo BuscarConfig(TDateTime data, int64_t cfop, int64_t produto);
    void LimparChave() { filiais.clear(); }

private:
    using TnTabelas = std::map<TDateTime, TDadosTabela>; ///< by their first day
    const TnTabelas &Tabelas();
    TnTabelas LerTabelas() const;

    int64_t empresaLida = 0;
    std::unordered_map<int64_t, TnTabelas> filiais;
    TnAoGravarTabela aoGravar{{"RELACANEXORS"}, [this] { LimparChave(); }};
};

TnUtilRelacAnexoRS &ControleRelacAnexoRS();
void ControleRelacAnexoRSDestroy();

}
