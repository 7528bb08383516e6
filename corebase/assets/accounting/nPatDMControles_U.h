#pragma once
#include "nAoGravarTabela.h"
#include "nDMControleContabil_U.h"
#include "nPatTipos.h"

/// What the posting of fixed assets and the old tables ask again and again. Each module reads at the first question for a key, and
/// answers from memory until it is told to forget.
namespace nPatDMControles_U {

/// The columns of CFGEMPRESAPAT and ApelidoEstab, for the establishments of companies that have a row there; and of CFGEMPRESACTB
/// UsaContabilidade, DataInicialExercCtb, DataFinalExercCtb, UsaCentroCusto and DataInicialCentroCusto.
class TnPatDMControleEstab : public nDMControleEstab_U::TnDMControleEstab {
public:
    TnPatDMControleEstab();
    bool CarregarEstab(int64_t empresa, int64_t estab) override;
};

/// The periods that were assessed in the old tables.
class TnPatDMControleApuracao : public TnDM {
public:
    /// Whether a period contains the date or, without `noPeriodo`, whether one starts after it.
    bool ProcurarApuracao(int64_t empresa, TDateTime data, bool noPeriodo);
    // The same two questions, to the database.
    bool CarregarPeriodo(int64_t empresa, TDateTime data);
    bool CarregarPosterior(int64_t empresa, TDateTime data);
    /// No period stands in the way of the row's date, nor of the one that it had before the edit.
    bool ValidarDataApuracao(const TnClientDataSet &linha, const QString &campo, bool noPeriodo);

    /// A period starts between the dates.
    bool TemAlgumaApuracao(int64_t empresa, TDateTime de, TDateTime ate) const;
    bool TemApuracaoIntervalo(int64_t empresa, TDateTime de, TDateTime ate) const { return TemAlgumaApuracao(empresa, de, ate); }
    /// Earlier answers stay.
    int64_t InserirPeriodoApuradoBD(int64_t empresa, TDateTime de, TDateTime ate);
    /// Answers how many periods it deleted.
    int64_t LimparApuracaoBD(int64_t empresa, TDateTime de, TDateTime ate, int periodicidade);

    void LimparEmpresa(int64_t empresa) { respostas.erase(empresa); }
    void LimparPeriodoApurado() { respostas.clear(); }
    void Refresh() override { LimparPeriodoApurado(); }

private:
    struct TnResposta {
        std::optional<bool> ApuPeriodo, ApuPosterior;
    };
    std::map<int64_t, std::map<TDateTime, TnResposta>> respostas;
    TnAoGravarTabela aoGravar{{"PERIODOAPURADOPAT"}, [this] { LimparPeriodoApurado(); }};
};

/// What the chart says of an account: TipoConta, ContaImob, NaturImob, TipoEncargo, TaxaEncargo and LimiteEncargo. That an account
/// doesn't exist is remembered too; its values are missing.
class TnPatDMControleContaCtb : public TnDM {
public:
    TnPatDMControleContaCtb();

    virtual void LimparContas() { cdsContaCtb.EmptyDataSet(); }
    virtual void AtualizarContaCtb(int64_t empresa, int64_t conta);
    virtual bool CarregarContaCtb(int64_t empresa, int64_t conta);
    virtual bool ProcurarContaCtb(int64_t empresa, int64_t conta);
    void Refresh() override { LimparContas(); }

    Variant AsVariant(int64_t empresa, int64_t conta, const QString &campo);
    QString AsString(int64_t empresa, int64_t conta, const QString &campo) { return AsVariant(empresa, conta, campo).AsString(); }
    int64_t AsInteger(int64_t empresa, int64_t conta, const QString &campo) { return VarToIntDef(AsVariant(empresa, conta, campo)); }
    double AsFloat(int64_t empresa, int64_t conta, const QString &campo) { return VarToFloatDef(AsVariant(empresa, conta, campo)); }
    double AsCurrency(int64_t empresa, int64_t conta, const QString &campo) { return AsFloat(empresa, conta, campo); }
    bool AsBoolean(int64_t empresa, int64_t conta, const QString &campo);

private:
    TnClientDataSet cdsContaCtb;
    bool vencidas = false;
    TnAoGravarTabela aoGravar{{"PLANOESPEC"}, [this] { vencidas = true; }};
};

/// The accounting tables of the old assets (TABELACTBPAT): one row for each account and establishment.
class TnPatDMControleContabil : public nDMControleContabil_U::TnDMControleContabil {
public:
    TnPatDMControleContabil();

    /// It stands on the row that was found last.
    TnClientDataSet cdsTabCtbPat;

    using TnDMControleContabil::AtualizarTabelaCtb;
    using TnDMControleContabil::CarregarTabelaCtb;
    bool ProcurarTabelaCtb(int64_t empresa, int64_t conta, int64_t estab, bool carregar = true);
    bool CarregarTabelaCtb(int64_t empresa, int64_t conta, int64_t estab);
    void AtualizarTabelaCtb(int64_t empresa, int64_t conta, int64_t estab);
    void LimparTabelaCtb() override;

    /// All of an establishment, by account, from the database.
    static std::map<int64_t, nPatTipos::TTabelaCtbPat> CarregarTabelas(int64_t empresa, int64_t estab);
    static nPatTipos::TTabelaCtbPat PegarTabelaCtbFromCDS(const TnClientDataSet &linha);

    nDMControleEstab_U::TnDMControleEstab *GetControleEstabProp() override;

private:
    bool vencidas = false;
    TnAoGravarTabela aoGravar{{"TABELACTBPAT"}, [this] { vencidas = true; }};
};

TnPatDMControleEstab &ControleEstab();
TnPatDMControleApuracao &ControleApuracao();
TnPatDMControleContaCtb &ControleContaCtb();
TnPatDMControleContabil &ControleContabil();
/// Enters the four classes, for their actions.
void RegistrarControlesPat();

}
