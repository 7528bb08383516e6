#pragma once
#include "nFisSSimplesFederalFaixa_U.h"
#include "nUtilSimplesFederal_U.h"

namespace nUtilSSimplesFederal_U {

/// What the cache reads of OPCAOSSIMPLESFEDERAL.
struct TMapOpcao : TnMapa {
    N_CAMPO(DATASSIMPLESFEDERAL);
    N_CAMPO(APURASSIMPLESFEDERAL);
    N_CAMPO(CODIGOIMPOSTO);
    N_CAMPO(VARIACAOIMPOSTO);
    N_CAMPO(REGRAQTDEFUNC);
    N_CAMPO(TIPOAPURACAO);
    N_CAMPO(REGIMESSIMPLES);
    N_CAMPO(IMPOSTOSFPA);
    N_CAMPO(ICMSFIXO);
    N_CAMPO(CODIGOACESSO);
    N_CAMPO(REGIMEAPURACAO);
};

/// How an establishment assesses ICMS and ISSQN.
struct TMapImpostos : TnMapa {
    N_CAMPO(TIPOEMPRESA);
    N_CAMPO(ICMSFIXO);
    N_CAMPO(VALORICMS);
    N_CAMPO(ISSQNFIXO);
    N_CAMPO(VALORISSQN);
    N_CAMPO(CALCULARFATORR);
    N_CAMPO(CODTABSSREDICMS);
    N_CAMPO(CODTABSSREDISSQN);
    N_CAMPO(CODTABSSMAJISSQN);
    N_CAMPO(CODTABSSMAJICMS);
};

enum TTipoApuracaoSimples {
    taNaoAplicavel = 0,
    taJuntoSimples = 1, ///< within the single tax
    taImpostoFixo = 2,  ///< a fixed amount
    taImpostoAliq = 3,  ///< by a rate of its own
};

/// What revenue is told apart by.
enum TTipoApuracao { tassNatureza = 1, tassProduto = 2 };

/// The Simples Nacional options of a company, and the calculations that each assessment of the regime uses.
class TnUtilSSimplesFederal : public nUtilSimplesFederal_U::TnUtilOpcaoSimples<TMapOpcao> {
    using TnFaixa = nFisSSimplesFederalFaixa_U::TnFaixa;

public:
    TnUtilSSimplesFederal();

    int64_t CodigoEstab = 0; ///< kept for callers, like DataInicioAtiv: the options are the company's
    QString SiglaEstado;
    TDateTime DataInicioAtiv;

    /// The formula that counts the employees, of the option that PegarDataOpcaoInicial gives.
    QString PegarRegraQtdeFuncionarios();
    TTipoApuracao PegarTipoApuracao();
    // Of the company's last option up to DataFinal, even of an exit.
    QString PegarUltimoCodigoAcesso();
    int PegarUltimoRegimeApuracao();

    /// Reads RegimeSuperSimples, ImpostosFolhaSalario and ApuracaoICMS from the last adoption up to DataFinal, and answers
    /// whether there is one.
    bool CarregarDadosRegimeSSimples();
    int RegimeSuperSimples = 0;
    std::vector<int> ImpostosFolhaSalario; ///< the payroll taxes that the company pays all the same

    /// Reads how an establishment assesses ICMS and ISSQN under the option of exactly that date, for the getters that follow.
    /// Without such an option both are part of the single tax, and everything else is 0.
    void CarregarDadosICMSEDadosISSQN(TDateTime opcao, int64_t codigoEstab);
    /// The next load reads again.
    void LimparChave() { curImpostos.LimparChave(); }
    TTipoApuracaoSimples ApuracaoICMS() const { return icmsDoRegime.value_or(Apuracao(impostos.ICMSFIXO)); }
    TTipoApuracaoSimples ApuracaoISSQN() const { return Apuracao(impostos.ISSQNFIXO); }
    /// 1 micro company (ME), else small company (EPP).
    int TipoEmpresa() const { return int(impostos.TIPOEMPRESA.AsInteger()); }
    double ValorICMS() const { return impostos.VALORICMS.AsFloat(); }
    double ValorISSQN() const { return impostos.VALORISSQN.AsFloat(); }
    bool CalculaFatorR() const { return impostos.CALCULARFATORR.AsBoolean(); }
    // The establishment's tables of reductions (Red) and increases (Maj).
    int CodTabSSRedICMS() const { return int(impostos.CODTABSSREDICMS.AsInteger()); }
    int CodTabSSRedISSQN() const { return int(impostos.CODTABSSREDISSQN.AsInteger()); }
    int CodTabSSMajISSQN() const { return int(impostos.CODTABSSMAJISSQN.AsInteger()); }
    int CodTabSSMajICMS() const { return int(impostos.CODTABSSMAJICMS.AsInteger()); }

    /// Sets the revenue limits for the year of DataInicial and for SiglaEstado.
    void CarregarInfoSSimplesFederal();
    double LimiteFederalME = 0, LimiteFederalEPP = 0, LimiteEstadualME = 0, LimiteEstadualEPP = 0;
    double ValorLimiteFederal() const;
    /// A month's.
    static double ValorLimiteEstadual(const QString &siglaEstado);

    /// "1; 4" → 1, 4
    static std::vector<int> ToImpostoFolhaSalarioArray(const QString &texto);

    // ---- A rate, in percent, applied to revenue. The result has two decimals.

    static double AplicarAliquota(double base, double aliquota, bool truncar);
    /// With a rate of up to eight decimals.
    static double AplicarAliquotaExtended(double base, double aliquota);
    // The taxes of a bracket, each rounded by itself; the factor scales their rates. State taxes are ICMS and ISS.
    static double AplicarAliquotas(double base, const TnFaixa &faixa, double fator);
    static double AplicarAliquotasFederais(double base, const TnFaixa &faixa, double fator);
    static double AplicarAliquotasEstaduais(double base, const TnFaixa &faixa, double fator);
    /// Federal and state taxes in turn, whoever asks; the federal ones come first after an object of this class is made.
    static double AplicarAliquotas2020(double base, const TnFaixa &faixa, double fator);

    // ---- Factor R: the share of the payroll in the revenue, 0.28 for 28 %; 100 without revenue.

    static double CalcularFatorR(double receita, double folha, bool arredondar);
    static double CalcularFatorRTruncado(double receita, double folha);
    /// Rounded until March 2018, truncated since.
    static double CalcularFatorRConformePeriodo(double receita, double folha, TDateTime data);

    // ---- The order of fiscal operations, which changed with 2016.

    static bool EhVersao2016(TDateTime data);
    static QString GetVersaoValidadorOperacaoFisOrdem(TDateTime data);
    static TDateTime GetCompetenciaOperacaoFisOrdem(TDateTime data);
    static bool EhOperacaoMercadoExterno(int64_t codigoOperacao);

private:
    TTipoApuracaoSimples Apuracao(const TnCampoMapa &tipo) const
    {
        return curImpostos.IsEmpty() ? taJuntoSimples : TTipoApuracaoSimples(tipo.AsInteger());
    }

    const TMapOpcao &opcao = curDataOpcao.PegarMapper<TMapOpcao>();
    nUtilCache_U::TnDadosChave<int64_t, int, TDateTime> curImpostos;
    const TMapImpostos &impostos = curImpostos.PegarMapper<TMapImpostos>();
    std::optional<TTipoApuracaoSimples> icmsDoRegime; ///< while CarregarDadosRegimeSSimples was the last to load
    TnAoGravarTabela aoGravarImpostos{{"OPCAOSSIMPLESFEDERAL", "OPCAOSSIMPLESFEDERALRED"}, [this] { LimparChave(); }};
};

/// Tests hand an object of their own to what they test: this raises under test.
TnUtilSSimplesFederal &ControleSSIMPLESFederal();
void ControleSSIMPLESFederalDestroy();

/// A company's options up to :pDataFinal, without an exit on that day.
QString GetSqlDatasOpSSimplesFederal();
/// Since when the company has been in the regime without a break; none when it isn't.
TDateTime DataUltimaOpSSimplesFederal(int64_t codigoEmpresa, TDateTime dataFinal);

}
