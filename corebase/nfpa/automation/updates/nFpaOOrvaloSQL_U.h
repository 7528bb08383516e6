#pragma once
#include "nDateTime.h"
#include <vector>

namespace nFpaOOrvaloSQL_U {

/// Who wrote a row: downloads leave those of the office alone.
enum TnOrigemDado { odServico = 1, odUsuario = 2 };
enum TnCategoriaContribuinte : int { ccEmpregado = 0, ccDiretor = 1, ccIndividual = 2, ccIndividualFilantropica = 3 };

/// A period of the INSS table of one category of contributors.
struct TnOrvaloPeriodo {
    TDateTime DataInicial;
    TnCategoriaContribuinte CategoriaContribuinte = ccEmpregado;
};
struct TnOrvaloTabelaINSSPer : TnOrvaloPeriodo {
    double SalarioMinimo = 0, SalarioContrib = 0;
};
struct TnOrvaloFaixaINSS : TnOrvaloPeriodo {
    double LimiteDe = 0, LimiteAte = 0, Aliquota = 0, Deduzir = 0;
};
struct TnOrvaloFaixaSalFam : TnOrvaloPeriodo {
    double LimiteDe = 0, LimiteAte = 0, ValorSalFam = 0;
};
using TnOrvaloTabelaINSSPerList = std::vector<TnOrvaloTabelaINSSPer>;
using TnOrvaloFaixaINSSList = std::vector<TnOrvaloFaixaINSS>;
using TnOrvaloFaixaSalFamList = std::vector<TnOrvaloFaixaSalFam>;

/// The statements with which downloaded INSS tables are stored.
struct TnFpaOOrvaloSQL {
    static QString ConsultarTabelaINSS();
    // The stored rows of the list's periods; all of them for an empty one. A bracket's ORIGEMDADO is the office's when that of
    // any bracket of its period is.
    static QString ConsultarFaixaINSS(const TnOrvaloFaixaINSSList &lista);
    static QString ConsultarFaixaSalFam(const TnOrvaloFaixaSalFamList &lista);
    /// Without a list, of this one period.
    static QString ConsultarTabelaINSSPer(const TnOrvaloTabelaINSSPerList *lista, TDateTime data = {},
                                          TnCategoriaContribuinte categoria = ccEmpregado);

    /// Under the next code.
    static QString InsertTabelaINSS(TnCategoriaContribuinte categoria);
    static QString InsertTabelaINSSPer(int64_t tabela, const TnOrvaloTabelaINSSPer &periodo);
    static QString UpdateTabelaINSSPer(int64_t tabela, const TnOrvaloTabelaINSSPer &periodo);
    static QString InsertFaixaINSS(int64_t tabela, const TnOrvaloFaixaINSS &faixa);
    static QString UpdateFaixaINSS(int64_t tabela, const TnOrvaloFaixaINSS &faixa);
    static QString InsertFaixaSalFam(int64_t tabela, const TnOrvaloFaixaSalFam &faixa);
    static QString UpdateFaixaSalFam(int64_t tabela, const TnOrvaloFaixaSalFam &faixa);
};

}
