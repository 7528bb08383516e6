#pragma once
#include "nClientDataSet.h"
#include "nCtbTipos.h"

/// Reads the balances that the database keeps for every entry. A repository has no state.
namespace nCtbRepositorioSaldoCtb_U {

enum TnTipoSaldoCtb {
    ntsSocietario = 0, ///< entries "LN" and "LS"
    ntsFiscal = 1,     ///< "LN" and "LF"
    ntsNormal = 2,     ///< "LN" alone; answered only with a history filter
};

/// Texts are inclusion lists; an empty one takes everything.
struct TnParansSaldoCtb {
    TnTipoSaldoCtb TipoSaldoCtb = ntsSocietario;
    int64_t CodigoEmpresa = 0;
    QString CodigoEstab;
    TDateTime DataInicial, DataFinal;
    int64_t CodigoMoeda = 0;   ///< 0: reais
    QString ContaCtb;          ///< selects the chart's rows, together with ClassifConta
    QString ContaCtbInclusion; ///< restricts the balance rows
    QString ClassifConta;
    QString CodigoHistCtb;         ///< "-1" is none too
    bool RelacionarFilial = false; ///< a row for each establishment
    nCtbTipos::TTipoAgrupamento TipoAgrupamento = nCtbTipos::taNenhuma;
    bool ConsiderarFiltroLctoCtb = false; ///< leaves out the entries of the filter's origins
    QString FiltroLctoAtivo;              ///< those origins, within the period; empty: the user's own filter
    TDateTime DataImplSaldoCtb;           ///< sums of entries and days begin after it
    bool ConsiderarEntraBalanco = false;
    bool TotalizarSintetica = false;
    bool PossuiContaCalculada = false; ///< answered by CriarPlanoEspec
    int64_t CodigoIdioma = 0;
};

struct TnMapMovSaldoCtb : TnMapa {
    N_CAMPO(CONTACTB);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(DATASALDO);
    N_CAMPO(VALORDEB);
    N_CAMPO(VALORCRED);
};

struct TnMapPlanoEspec : TnMapa {
    N_CAMPO(CONTACTB);
    N_CAMPO(TIPOCONTA);
    N_CAMPO(CLASSIFCONTA);
    N_CAMPO(DESCRCONTA);
    N_CAMPO(TIPOCONTACALC);
    N_CAMPO(TIPOCOTACAO);
    N_CAMPO(APELIDOCONTA);
};

class TnCtbRepositorioSaldoCtbBase {
public:
    virtual ~TnCtbRepositorioSaldoCtbBase() = default;

    // Both give rows of TnMapMovSaldoCtb, or nothing for books that the balance tables can't answer.
    /// Each account's debits and credits before DataInicial.
    virtual std::unique_ptr<TnClientDataSet> CriarMovSaldoCtbAnterior(const TnParansSaldoCtb &parans) const;
    /// Those of each day of the period.
    virtual std::unique_ptr<TnClientDataSet> CriarMovSaldoCtbAtual(const TnParansSaldoCtb &parans) const;
    /// The accounts to report, ordered by CONTACTB; a synthetic one that was asked for brings those below it.
    std::unique_ptr<TnClientDataSet> CriarPlanoEspec(TnParansSaldoCtb &parans) const;

    // "Ori" sums the entries themselves; with "filtrar" only those that the entry filter names.
    virtual QString GetSqlSaldoCtbAnteriorOri(const TnParansSaldoCtb &parans, bool filtrar) const = 0;
    virtual QString GetSqlSaldoCtbAnterior(const TnParansSaldoCtb &parans) const = 0;
    virtual QString GetSqlLctoCtbAtualOri(const TnParansSaldoCtb &parans, bool filtrar) const = 0;
    virtual QString GetSqlSaldoCtbAtual(const TnParansSaldoCtb &parans) const = 0;
    virtual QString GetSqlReduzirOrigemSaldoAnterior(const TnParansSaldoCtb &parans) const = 0;

    // Conditions that begin with "and", or nothing.
    static QString GetFiltroTipoLancamento(const TnParansSaldoCtb &parans);
    static QString GetFiltroEstabInclusion(const TnParansSaldoCtb &parans);
    static QString GetFiltroContaCtbInclusion(const TnParansSaldoCtb &parans, const QString &coluna);
    static QString GetFiltroHistoricoInclusion(const TnParansSaldoCtb &parans);
    static QString GetFiltroDataImplSaldoCtb(const TnParansSaldoCtb &parans, const QString &coluna);
    static QString GetFiltroOrigemLctoCtb(const TnParansSaldoCtb &parans);
    static bool CompetenciaEhDiaPrimeiro(TDateTime data) { return DayOf(data) == 1; }

protected:
    virtual void ReduzirLctoCtbAnteriorOri(TnClientDataSet &saldos, const TnParansSaldoCtb &parans) const;
    virtual void ReduzirLctoCtbAtualOri(TnClientDataSet &saldos, const TnParansSaldoCtb &parans) const;
};

/// Balances in reais.
class TnCtbRepositorioSaldoCtb : public TnCtbRepositorioSaldoCtbBase {
public:
    QString GetSqlSaldoCtbAnteriorOri(const TnParansSaldoCtb &parans, bool filtrar) const override;
    QString GetSqlSaldoCtbAnterior(const TnParansSaldoCtb &parans) const override;
    QString GetSqlLctoCtbAtualOri(const TnParansSaldoCtb &parans, bool filtrar) const override;
    QString GetSqlSaldoCtbAtual(const TnParansSaldoCtb &parans) const override;
    QString GetSqlReduzirOrigemSaldoAnterior(const TnParansSaldoCtb &parans) const override;
    /// The entries of the first month before DataInicial.
    QString GetSqlLctoCtbAnterior(const TnParansSaldoCtb &parans) const;
};

/// Reais too, but the previous balance comes by establishment and day, for the caller to convert at each day's rate.
class TnCtbRepositorioSaldoCtbMoeda : public TnCtbRepositorioSaldoCtb {
public:
    QString GetSqlSaldoCtbAnteriorOri(const TnParansSaldoCtb &parans, bool filtrar) const override;
    QString GetSqlSaldoCtbAnterior(const TnParansSaldoCtb &parans) const override;
    /// The implanted balances of every currency and date.
    std::unique_ptr<TnClientDataSet> CriarMovImpSaldoCtb(const TnParansSaldoCtb &parans) const;
    QString GetSqlImpSaldoCtb(const TnParansSaldoCtb &parans) const;

protected:
    void ReduzirLctoCtbAnteriorOri(TnClientDataSet &saldos, const TnParansSaldoCtb &parans) const override;
};

/// Amounts that were booked in the functional currency. Origin "ZZ" of an entry filter also names its zeroing movements.
class TnCtbRepositorioSaldoCtbMoedaFuncional : public TnCtbRepositorioSaldoCtbBase {
public:
    QString GetSqlSaldoCtbAnteriorOri(const TnParansSaldoCtb &parans, bool filtrar) const override;
    QString GetSqlSaldoCtbAnterior(const TnParansSaldoCtb &parans) const override;
    QString GetSqlLctoCtbAtualOri(const TnParansSaldoCtb &parans, bool filtrar) const override;
    QString GetSqlSaldoCtbAtual(const TnParansSaldoCtb &parans) const override;
    QString GetSqlReduzirOrigemSaldoAnterior(const TnParansSaldoCtb &parans) const override;

    QString GetSqlLctoCtb(const TnParansSaldoCtb &parans, bool filtrar, bool noPeriodo) const;
    QString GetSqlZeramentoMoedaFuncional(const TnParansSaldoCtb &parans, bool filtrar, bool noPeriodo) const;
    static QString GetFiltroExternalData(const TnParansSaldoCtb &parans);
    static QString GetFiltroOrigem(const TnParansSaldoCtb &parans);
    static bool TemFiltroOrigemZZ(const TnParansSaldoCtb &parans);
    static bool TemFiltroOrigemDiferenteZZ(const TnParansSaldoCtb &parans);

private:
    QString Movimentos(const TnParansSaldoCtb &parans, bool filtrar, bool noPeriodo) const;
};

}
