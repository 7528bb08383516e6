#pragma once
#include "nAoGravarTabela.h"
#include "nUtilCache_U.h"

namespace nUtilCentroCusto_U {

enum TnTipoCentroCsuto { tpCentroNenhum = 0, tpCentroSintetica = 1, tpCentroAnalitica = 2 };

/// The cost centres of one company at a time. Write the company and what is looked for, then ask; a centre that isn't there
/// leaves the data of the company's last one standing. A company without centres is read again at each question.
class TnUtilCentroCusto {
public:
    int64_t CodigoEmpresa = -1;
    int64_t CentroCusto = 0;
    /// A search by classification looks for this stored type, but a search by code leaves the stored type less 1 here: the
    /// search that follows it finds the synthetic centres above an analytic one.
    TnTipoCentroCsuto TipoCentroCusto = tpCentroNenhum;
    QString ClassifCentroCusto, DescrCentroCusto;
    int NaturezaCentroCusto = 0; ///< of its group

    /// By CentroCusto.
    bool CentroCustoValido();
    /// By TipoCentroCusto and ClassifCentroCusto.
    bool ClassificacaoValilda();
    bool GetCentroCustoValido() { return CentroCustoValido(); }
    bool GetClassificacaoValilda() { return ClassificacaoValilda(); }

    void CarregarDados();
    void VerificarCarregarDados();
    /// The next question reads again.
    void LimparChaveOld() { carregada.reset(); }
    static QString GetSqlCentroCusto();

private:
    void Assumir();

    std::optional<int64_t> carregada;
    int64_t empresaDoCentro = -1; ///< of the centre found last
    Variant naturezas;
    nUtilCache_U::TnDadosChave<int64_t> centros{GetSqlCentroCusto()};
    TnAoGravarTabela aoGravar{{"CENTROCUSTO", "CFGCENTROCUSTO"}, [this] { LimparChaveOld(); }};
};

TnUtilCentroCusto &ControleCentroCusto();
void ControleCentroCustoDestroy();

}
