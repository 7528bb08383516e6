#pragma once
#include "nUtilCache_U.h"

namespace nUtilControleExercicioSocialCtb_U {

enum TSituacaoExercicio : int {
    tseNenhuma = 0, ///< no period has the date
    tseAberta = 1,
    tseZeramento = 2, ///< its result accounts were zeroed
    tseFechado = 3,
    tseReelaborado = 4,
};

/// The fiscal years of a company. One of them is open; zeroing it opens the next one. Set the company and Database first:
/// everything raises without them.
class TControleExercicioSocialCtb {
public:
    int64_t CodigoEmpresa() const { return empresa; }
    void SetCodigoEmpresa(int64_t codigo);
    TDateTime Database;

    // The period that has Database.
    TSituacaoExercicio SituacaoExercicio() { return PeriodoDaDataBase().Situacao; }
    TDateTime DataInicial() { return PeriodoDaDataBase().Inicio; }
    TDateTime DataFinal() { return PeriodoDaDataBase().Fim; } ///< none while it is open
    TSituacaoExercicio GetSituacaoExercicio() { return SituacaoExercicio(); }
    TDateTime GetDataInicial() { return DataInicial(); }
    TDateTime GetDataFinal() { return DataFinal(); }

    bool EncontrarPeriodo(TDateTime data) { return Periodo(data).has_value(); }
    bool ExistePeriodoEmAberto() { return Abertos() > 0; }

    // Changes go by the periods as they are in the database now, and happen wholly or not at all.
    void CriarPeriodoEmAberto(TDateTime dataInicial, int64_t codigoUsuario);
    /// Ends the open period on that day, and opens another one on the next.
    void AlterarPeriodoParaZeramento(TDateTime dataBase, int64_t codigoUsuario);
    /// Opens the period of that day again, in the place of the one after it. Later zeroings are cancelled first.
    void CancelarZeramentoPeriodo(TDateTime dataBase, int64_t codigoUsuario);

    /// Forgets the company and its periods.
    void Clear();

private:
    struct TPeriodo {
        TDateTime Inicio, Fim;
        TSituacaoExercicio Situacao = tseNenhuma;
    };
    const std::vector<TPeriodo> &Periodos();
    std::optional<TPeriodo> Periodo(TDateTime data);
    TPeriodo PeriodoDaDataBase() { return Periodo(Database).value_or(TPeriodo()); }
    int64_t Abertos();
    void Alterar(const std::function<void()> &passos);
    void Incluir(TDateTime inicio, int64_t codigoUsuario) const;
    void Gravar(const TPeriodo &periodo, int64_t codigoUsuario) const;

    int64_t empresa = 0;
    std::optional<std::vector<TPeriodo>> periodos;
    TnAoGravarTabela aoGravar{{"STATUSEXERCSOCIALCTB"}, [this] { periodos.reset(); }};
};

TControleExercicioSocialCtb &ControleExercicioSocialCtb();

}
