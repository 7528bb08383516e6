#pragma once
#include "nUtilCache_U.h"
#include <array>

// What the engines of the financial statements share.
namespace nUtilCtbDemonstContabil {

enum TnDemonstrativo : int { ntdNenhum = 0, ntdDRE = 1, ntdDOAR = 2, ntdDVA = 3, ntdDFCD = 4, ntdDFCI = 5, ntdDLPA = 6, ntdDRA = 7 };

struct TnDemonstrativoHelper {
    /// "ntdDVA"; any other text gives the DRA.
    static TnDemonstrativo getByName(const QString &nome);
};

/// Whether a statement takes the rows of an index.
using TCompareDemonstrativo = bool (*)(int indice);

/// A line of a statement.
struct TnMapDemonstContabil : TnMapa {
    N_CAMPO(CODIGODRE);
    N_CAMPO(CONTADRE);
    N_CAMPO(TIPOCLASSIFDRE);
    N_CAMPO(CLASSIFCONTADRE);
    N_CAMPO(DESCRCONTADRE);
    N_CAMPO(TIPOCONTADRE);
    N_CAMPO(FORMULACONTADRE);
    N_CAMPO(NATUREZACONTADRE);
    N_CAMPO(SALDOATUAL);
    N_CAMPO(IMPRIMIRCONTADRE);
    N_CAMPO(MOVIMENTO);
    N_CAMPO(CLASSIFCONTA);
    N_CAMPO(CONTASPEDSUBTOTAL);
    N_CAMPO(CLASSIFDESCRICAO);
    N_CAMPO(ORIGEMCONTA);
};

/// Which statements a chart has, which of them a company may print, and which of their lines.
class TnUtilDemonstContabil {
public:
    static constexpr int DemonstCount() { return 7; }
    static constexpr TnDemonstrativo DRE() { return ntdDRE; }
    static constexpr TnDemonstrativo DOAR() { return ntdDOAR; }
    static constexpr TnDemonstrativo DVA() { return ntdDVA; }
    static constexpr TnDemonstrativo DFCD() { return ntdDFCD; }
    static constexpr TnDemonstrativo DFCI() { return ntdDFCI; }
    static constexpr TnDemonstrativo DLPA() { return ntdDLPA; }
    static constexpr TnDemonstrativo DRA() { return ntdDRA; }

    /// "DRE"; empty for what is no statement.
    static QString Demonstrativo(int demonstrativo);
    static QString _DRE() { return Demonstrativo(ntdDRE); }
    static QString _DOAR() { return Demonstrativo(ntdDOAR); }
    static QString _DVA() { return Demonstrativo(ntdDVA); }
    static QString _DFCD() { return Demonstrativo(ntdDFCD); }
    static QString _DFCI() { return Demonstrativo(ntdDFCI); }
    static QString _DLPA() { return Demonstrativo(ntdDLPA); }
    static QString _DRA() { return Demonstrativo(ntdDRA); }
    // The names of its columns.
    static QString CodigoDemonstrativo(int demonstrativo) { return "CODIGO" + Demonstrativo(demonstrativo); }
    static QString ContaDemonstrativo(int demonstrativo) { return "CONTA" + Demonstrativo(demonstrativo); }
    static bool SomenteTitulo(int demonstrativo) { return demonstrativo == ntdDRA; }

    static TCompareDemonstrativo PegarComparador(int demonstrativo);
    void SetComparator(int demonstrativo) { CompareDemonst = PegarComparador(demonstrativo); }
    TCompareDemonstrativo CompareDemonst = nullptr;

    // ---- the statement tables of a chart; all 0 for one that has no settings
    void AtualizarDemonstrativosPlanoPadrao(int64_t codigoPadrao) { AtualizarDoPlano("CFGPLANOPADRAO", "CODIGOPADRAO", codigoPadrao); }
    void AtualizarDemonstrativosPlanoEspec(int64_t codigoEmpresa) { AtualizarDoPlano("CFGPLANOESPEC", "CODIGOEMPRESA", codigoEmpresa); }
    /// From a select of the chart's code and those of the seven statements.
    void AtualizarDemonstrativos(const QString &sql, int64_t codigo);
    void ZerarDadosDemonstrativos();
    int64_t CodigoDemonst(int demonstrativo) const;
    bool UsaDemonst(int demonstrativo) const { return CodigoDemonst(demonstrativo) != 0; }

    // ---- by the company's tax regimes, which are loaded first
    void CarregarRegimeEmpresa(int64_t codigoEmpresa, TDateTime data, const std::vector<int> &tiposImposto = {});
    bool PossoImprimirPeloRegime(int demonstrativo) const;

    // ---- by a line's condition: 1 always, 2 with balance or movement, 3 above 0, 4 from 0 on, 5 below 0, 6 up to 0. Any other
    // ---- line is a title, which is printed but not listed.
    static bool ListarRegistroDemonstContabil(const TnMapDemonstContabil &linha);
    static bool PossoImprimirPeloSaldo(int condicao, double saldo, int movimento);
    static bool PossoCalcularEImpirmirPeloSaldo(int condicao, int tipoLinha, double saldo, int movimento)
    {
        return tipoLinha == 1 || PossoImprimirPeloSaldo(condicao, saldo, movimento);
    }

private:
    void AtualizarDoPlano(const QString &tabela, const QString &chave, int64_t codigo);

    std::array<int64_t, 8> codigos{};
    std::optional<std::pair<QString, int64_t>> lido; ///< the select and chart that they come from
    std::set<int64_t> regimes;
};

struct TnDadosPeriodoAnterior {
    bool PeriodoEncontrado = false;
    TDateTime DataIniPerAnt, DataFimPerAnt;
    void Limpar() { *this = {}; }
};

/// The period that a statement is compared with, as the company's ECD option says: the year before, or the time between the two
/// last closings of the result.
class TnUtilSaldoAnterior {
public:
    TnUtilSaldoAnterior(int64_t codigoEmpresa, int64_t codigoEstab, TDateTime dataInicial, const QString &filtroEstab = {})
        : CodigoEmpresa(codigoEmpresa), CodigoEstab(codigoEstab), DataInicial(dataInicial), FiltroEstab(filtroEstab)
    {}

    int64_t CodigoEmpresa, CodigoEstab;
    TDateTime DataInicial;
    QString FiltroEstab; ///< "1;3..5": whose closings count when the books are centralised
    TnDadosPeriodoAnterior DadosPeriodoAnterior;

    /// The flags choose where the option leaves it open; without them a statement from January on takes the year before.
    void CarregarPeriodoSaldoAnterior(bool anoAnterior, bool zeramentoAnterior);
    void MontarPeriodoAnoAnterior();
    void MontarPeriodoZeramentoAnterior();
    /// The closing entries before a date.
    QString GetFiltroPeriodoZeramentoAnterior(TDateTime data) const;
    static QString GetSqlPeriodoDemonst();

private:
    bool centralizada = false;
};

/// The settings of a company's chart.
struct TCfgPlanoEspec {
    Variant MascGrupos, NatuGrupos, TipoGrupos; ///< lists of nine
    QString ClassifCli, ClassifFor;
    int64_t IntervaloMinCli = 0, IntervaloMaxCli = 0, IntervaloMinFor = 0, IntervaloMaxFor = 0;
    // The standard chart that it follows, and the accounts of that.
    int64_t CodigoPadrao = 0;
    bool UsaPlanoPadrao = false;
    int64_t IntervaloMin = 0, IntervaloMax = 0;
};
/// Empty for a company without settings, or without a group of persons in them.
TCfgPlanoEspec PegarDadosCfgPlanoEspec(int64_t codigoEmpresa);

}
