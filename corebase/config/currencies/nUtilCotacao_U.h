#pragma once
#include "nAoGravarTabela.h"
#include "nDateTime.h"
#include <map>
#include <optional>

namespace nUtilCotacao_U {

struct TnCotacao {
    double VALORCOTACAOCOMPRA = 0, VALORCOTACAOVENDA = 0;
    /// By an account's TIPOCOTACAO: 2 buying, 3 selling; any other has no rate.
    double Taxa(int tipoCotacao) const;
};

/// The quotations of one currency at a time:
///     ControleCotacao().DadosCotacao(moeda, data).ConverterValorEmMoeda(reais)
/// A search for an earlier rate moves DataCotacao() to the day that it found.
class TnUtilCotacao {
public:
    int64_t CodigoMoeda() const { return moeda.value_or(-1); }
    void SetCodigoMoeda(int64_t codigo);
    TDateTime DataCotacao() const { return data; }
    void SetDataCotacao(TDateTime nova) { data = nova; }
    TnUtilCotacao &DadosCotacao(int64_t codigoMoeda, TDateTime dataCotacao);

    // Of exactly that day; 0 without one.
    double ValorCotacaoCompra() const { return DoDia().VALORCOTACAOCOMPRA; }
    double ValorCotacaoVenda() const { return DoDia().VALORCOTACAOVENDA; }
    double GetValorCotacao(int tipoCotacao) const;
    /// That of the day, else the last one before it.
    double GetUltimaCotacaoValida(int tipoCotacao);

    /// Reais in the currency, not rounded, at the buying rate of the period that has the day, else at the last one before.
    /// Raises without any.
    double ConverterValorEmMoeda(double valor);
    /// A search went back to an earlier day, in the last conversion or after it.
    bool UsouCotacaoRetroativa() const { return retroativa; }

    /// Forgets the currency and its quotations.
    void LimparChave();

private:
    TnCotacao DoDia() const;

    std::optional<int64_t> moeda;
    std::map<TDateTime, TnCotacao> cotacoes;
    TDateTime data;
    bool vencidas = false; ///< the next currency that is set is read again, even the same one
    bool retroativa = false;
    TnAoGravarTabela aoGravar{{"COTACAO"}, [this] { vencidas = true; }};
};

TnUtilCotacao &ControleCotacao();
void ControleCotacaoDestroy();

}
