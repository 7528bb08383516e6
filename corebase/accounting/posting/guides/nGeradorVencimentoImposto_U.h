#pragma once
#include "nDateTime.h"
#include <vector>

/// From the rule of a tax to its periods and their due dates.
namespace nGeradorVencimentoImposto_U {

enum TPeriodoVencimento : uint8_t {
    pvDiario = 1,
    pvSemanal = 2,
    pvDecendial = 3,
    pvQuinzenal = 4,
    pvMensal = 5,
    pvTrimestral = 6,
    pvAnual = 7,
    pvIRRF = 11,
};
struct TPeriodoVencimentoHelper {
    /// Empty for any other number.
    static QString Descricao(int periodo);
};

/// What the days are counted from; with any other number, from the end of the period.
enum TTipoVencimento : uint8_t { tvProximoPeriodo = 2, tvSegundoPeriodo = 3, tvInicioPeriodo = 4 };
enum TTipoDias : uint8_t { tdCorridos = 1, tdUteis = 2 };
inline constexpr int UltimoDia = -1;

struct TInfoImposto {
    int64_t CODIGOIMPOSTO = 0, VARIACAOIMPOSTO = 0;
    int PERIODOVENCIMENTO = 0, PERIODOAPURACAODCTF = 0; ///< TPeriodoVencimento
    int TIPOVENCIMENTO = 0;
    int NUMERODIAS = 0; ///< the base is day 1
    int TIPODIAS = tdCorridos;
    bool VENCIMENTOEMQUOTAS = false;
    int CONTROLEFERIADOS = 0; ///< from a weekend or holiday: 0 stays, 1 goes back, any other goes on
    TDateTime DATAINICIAL, DATAFINAL;
    int64_t CODIGOEMPRESA = 0; ///< whose holidays count; 0: the chosen one
};

struct TVencimentoImposto {
    int64_t CODIGOIMPOSTO = 0, VARIACAOIMPOSTO = 0;
    TDateTime PERIODOAPURACAOINICIAL, PERIODOAPURACAOFINAL;
    TDateTime VENCIMENTOORIGINAL; ///< before it was shifted
    TDateTime VENCIMENTOQUOTA1, VENCIMENTOQUOTA2, VENCIMENTOQUOTA3;
    QString MENSAGEMADIC; ///< a sentence for each day that was passed over
};

struct TGeradorVencimentoImposto {
    /// One for each period, in their order.
    static std::vector<TVencimentoImposto> GerarVencimentoImposto(const TInfoImposto &imposto);

    static TDateTime GerarInicioPeriodo(const TInfoImposto &imposto, TDateTime data);
    static TDateTime GerarFimPeriodo(const TInfoImposto &imposto, TDateTime inicio);
    /// For periods shorter than a month the last day is `fimProximo`.
    static TDateTime IncrementarDiasNoVencimento(const TInfoImposto &imposto, TDateTime base, TDateTime fimProximo);
    /// The shifted date; its sentences are added to the message.
    static TDateTime VerificaFimDeSemanaEFeriados(const TInfoImposto &imposto, TDateTime data, QString &mensagem);
    static void GerarQuotas(const TInfoImposto &imposto, TVencimentoImposto &vencimento);
    /// The first day from this one on that is no holiday.
    static TDateTime IncDataFeriadoParaDiaUtil(int64_t empresa, int64_t estab, TDateTime data);
    /// The first day of the next quarter.
    static TDateTime PegarDataInicialUltimoMesTrimestre(TDateTime data);

    /// Whose holidays count: the chosen establishment, or else the company's first one that has a table of them. The person is
    /// asked where no company is chosen.
    static std::pair<int64_t, int64_t> PreencherCodigoEmpresaEstab(const TInfoImposto &imposto);
    static int64_t PegarCodigoEmpresaSelecionada(const TInfoImposto &imposto);
    /// Raises when there is none.
    static int64_t PegarCodigoEstabComTabelaFeriado(int64_t empresa);
    static void ExibirDMSelecao();
};

}
