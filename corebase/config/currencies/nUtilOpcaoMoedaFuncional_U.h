#pragma once
#include "nUtilCache_U.h"
#include "nUtilCotacao_U.h"

namespace nUtilOpcaoMoedaFuncional_U {

using nUtilCotacao_U::TnCotacao;

/// The currency in which an establishment keeps its books beside the real, at a date. One without any option follows
/// establishment 1.
class TnUtilOpcaoMoedaFuncional {
public:
    TnUtilOpcaoMoedaFuncional();

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataOpcao;

    bool UtilizaMoedaFunc();
    int64_t CodigoMoeda() { return UtilizaMoedaFunc() ? opcoes["CODIGOMOEDA"].AsInteger() : -1; }
    QString CifraMoeda() { return UtilizaMoedaFunc() ? opcoes["CIFRAOMOEDA"].AsString() : QString(); }
    QString SimboloMoeda() { return UtilizaMoedaFunc() ? opcoes["SIMBOLOMOEDA"].AsString() : QString(); }
    QString CifraOuSimbolo() { return CifraMoeda().isEmpty() ? SimboloMoeda() : CifraMoeda(); }
    /// The quotations, on this currency and date.
    nUtilCotacao_U::TnUtilCotacao &Cotacao() { return nUtilCotacao_U::ControleCotacao().DadosCotacao(CodigoMoeda(), DataOpcao); }
    nUtilCotacao_U::TnUtilCotacao &GetCotacao() { return Cotacao(); }

    /// Whether any establishment of the company has the currency on any day of the period. The text has no effect.
    static bool TemFilialComOpcaoValida(int64_t codigoEmpresa, int64_t codigoMoeda, const QString &estabs, TDateTime dataInicial,
                                        TDateTime dataFinal);

    /// Clears the key; the next question reads again.
    void LimparChave();

private:
    nUtilCache_U::TnDadosChave<int64_t, int64_t> opcoes;
};

TnUtilOpcaoMoedaFuncional &ControleOpcaoMoedaFuncional();
void ControleOpcaoMoedaFuncionalDestroy();

}
