#pragma once
#include "nAoGravarTabela.h"
#include "nDM.h"

namespace nFisDMControleApuracao_U {

/// The taxes that are assessed for the whole company and kept under establishment 1, for an "in (…)".
inline constexpr auto ImpostosDaEmpresa = "30, 31, 39, 40";
bool EhImpostoDaEmpresa(int64_t tipoImposto);
/// Under which establishment a tax is kept that was assessed without choosing one.
inline int64_t EstabDaApuracao(int64_t estab, int64_t tipoImposto) { return estab == 0 && EhImpostoDaEmpresa(tipoImposto) ? 1 : estab; }

/// Which periods of a tax are assessed already (PERIODOAPURADOFIS). Answers about single days are remembered: whoever writes
/// an assessment calls LimparTipoImposto.
class TnFisDMControleApuracao : public TnDM {
public:
    /// Whether the day lies in an assessed period or, without "periodo", before the beginning of one.
    /// Where assessed periods don't bind (ValidarPeriodoApurado) the answer is no, and those concerned are marked as out of
    /// date. A user whose groups withhold "DireitoApuracaoFiscal" couldn't assess them again, and stays bound.
    bool ProcurarApuracao(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime data, bool periodo);
    // The same two questions, put to the database.
    bool CarregarPeriodo(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime data)
    {
        return Carregar({empresa, estab, tipoImposto}, data, true);
    }
    bool CarregarPosterior(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime data)
    {
        return Carregar({empresa, estab, tipoImposto}, data, false);
    }

    /// Whether an assessed period of ICMS, whatever tax is asked for, overlaps the interval without being just that. It is
    /// given as "01/03/2024 à 31/03/2024".
    bool ProcurarApuracaoPeriodoLivre(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime dataInicial, TDateTime dataFinal,
                                      QString &periodo) const;

    // Whether something is assessed between the dates. The first two say no where assessed periods don't bind.
    /// Of the establishment's own taxes or those of the whole company.
    bool TemAlgumaApuracao(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal) const;
    /// Of any tax of the establishment or any federal one of the head office.
    bool TemAlgumaApuracaoTodas(int64_t empresa, int64_t estab, TDateTime dataInicial, TDateTime dataFinal) const;
    /// Only periods that begin between the dates.
    bool TemApuracaoIntervalo(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime dataInicial, TDateTime dataFinal) const;

    /// Marks what was assessed of these taxes and has to be assessed again, since an entry of this day changed.
    void MarcarDesatualizadas(int64_t empresa, int64_t estab, TDateTime data);

    /// Deletes the assessed periods of taxes 13, 17, 29 and 77 that have no totals left, and answers how many.
    int64_t LimparApuracaoBD(int64_t empresa, int64_t estab, int64_t tipoImposto, TDateTime dataInicial, TDateTime dataFinal,
                             int periodicidade);

    // Forget answers.
    void LimparTipoImposto(int64_t empresa, int64_t estab, int64_t tipoImposto) { respostas.erase({empresa, estab, tipoImposto}); }
    void LimparPeriodoApurado() { respostas.clear(); }
    void Refresh() override { LimparPeriodoApurado(); }

private:
    using TnImposto = std::array<int64_t, 3>;
    bool Carregar(const TnImposto &imposto, TDateTime data, bool periodo);

    std::map<TnImposto, std::map<std::pair<TDateTime, bool>, bool>> respostas;
    TnAoGravarTabela aoGravar{{"PERIODOAPURADOFIS"}, [this] { LimparPeriodoApurado(); }};
};

TnFisDMControleApuracao &ControleApuracao();
void RegistrarControleApuracao();

}
