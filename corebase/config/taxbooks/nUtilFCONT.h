#pragma once
#include "nUtilCache_U.h"

namespace nUtilFCONT {

#define N_OPCAOFCONT(COLUNA) \
    COLUNA(TDateTime, DataOpcao) \
    COLUNA(TDateTime, DataInicial) \
    COLUNA(TDateTime, DataFinal) \
    COLUNA(TDateTime, DATAHORAGER) \
    COLUNA(double, SaldoInicialT1) \
    COLUNA(double, SaldoInicialT2) \
    COLUNA(double, SaldoInicialT3) \
    COLUNA(double, SaldoInicialT4) \
    COLUNA(int64_t, ContadorRespFCONT) \
    COLUNA(int64_t, SocioRespFCONT) \
    COLUNA(int, PeriodoFCONT) \
    COLUNA(int, TIPOSALDOT1) \
    COLUNA(int, TIPOSALDOT2) \
    COLUNA(int, TIPOSALDOT3) \
    COLUNA(int, TIPOSALDOT4) \
    COLUNA(int, PLANOREFER) \
    COLUNA(int64_t, CODIGOPLANOREFER) \
    COLUNA(int64_t, CODIGOUSUARIO) \
    COLUNA(bool, UtilizaCentroCusto) \
    COLUNA(int, INDSITESPECIAL) \
    COLUNA(int, INDINICIOPERIODO) \
    COLUNA(int, FORMATRIBUTACAO) \
    COLUNA(int, LUCROARBITTRIM1) \
    COLUNA(int, LUCROARBITTRIM2) \
    COLUNA(int, LUCROARBITTRIM3) \
    COLUNA(int, LUCROARBITTRIM4) \
    COLUNA(int, FORMATRIBUTTRIM1) \
    COLUNA(int, FORMATRIBUTTRIM2) \
    COLUNA(int, FORMATRIBUTTRIM3) \
    COLUNA(int, FORMATRIBUTTRIM4)
struct TOpcaoFCONT {
    N_RECORD(N_OPCAOFCONT)
};
#undef N_OPCAOFCONT

/// A company's option for FCONT, the tax books of the transition regime, which holds for one calendar year.
class TnUtilFCONT : public TOpcaoFCONT {
public:
    int64_t CodigoEmpresa = 0;

    /// Fills the members with the option of that day's year, or empties them.
    bool ProcurarOpcao(TDateTime dataBase);
    /// Notes in that option that its file was generated now, by the present user.
    void AtualizarInfoGeracao();
    /// The next search reads again.
    void LimparOlds() { procurada.reset(); }

private:
    std::optional<std::pair<int64_t, TDateTime>> procurada;
    TnAoGravarTabela aoGravar{{"OPCAOFCONT"}, [this] { LimparOlds(); }};
};

TnUtilFCONT &UtilFCONT();

}
