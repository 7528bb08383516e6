/*
 * Answers questions on IPI from the option row that holds for one establishment at one date. The
 * caller sets company, establishment and date first, and Posicionar hands them to Procurar.
 */
#pragma once
#include "nUtilGetters_U.h"

namespace nUtilIPI_U {

/// Whether an establishment assesses IPI at a date, and how. While it doesn't, everything is 0 or empty.
class TnUtilIPI : public nUtilGetters_U::TnGettersOpcao<int64_t, int64_t> {
public:
    TnUtilIPI() : TnGettersOpcao("IPI", nUtilGetters_U::DoEstab) {}

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    // An exit counts from its own day: one dated 01/06/2020 already holds on that date.
    TDateTime DataInicial;

    N_PROPRIEDADE(TDateTime, DataIPI);
    N_PROPRIEDADE(bool, ApuraIPI);
    N_PROPRIEDADE(int64_t, CodigoImposto);
    N_PROPRIEDADE(int64_t, VariacaoImposto);
    N_PROPRIEDADE(int64_t, PeriodoApuIPI);
    N_PROPRIEDADE(int64_t, TipoEstabelecimento);
    N_PROPRIEDADE(int64_t, TipoEmpDIPI);
    N_PROPRIEDADE(int64_t, TipoLivro);
    N_PROPRIEDADE(int64_t, TipoApuracao);
    N_PROPRIEDADE(QString, ObservOpcaoIPI);

private:
    bool Posicionar() override { return Procurar(DataInicial, CodigoEmpresa, CodigoEstab); }
};

TnUtilIPI &ControleIPI();
void ControleIPIDestroy();

}
