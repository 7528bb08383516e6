#pragma once
#include "nDMClientDataSet.h"
#include "nDMPowerParam.h"

namespace nCtbDMRateio_U {

/// A registry that follows the accounting entries. Code that drives it has it open without rows, whatever is selected.
class TnCtbDMMovimento : public TnDMClientDataSet {
public:
    void nClientDataSetOpen() override;
    bool ChecarPerfCadNaoTrazNada() const override { return Importacao() || TnDMClientDataSet::ChecarPerfCadNaoTrazNada(); }

protected:
    /// A limited user neither dates a row outside the window, nor touches one that lies outside. "dentro" tests a date,
    /// "janela" gives the first and the last day.
    void VerificarJanela(const std::function<bool(TDateTime)> &dentro, const std::function<VariantList()> &janela) const;
};

/// Whether the user has a right that is no menu entry.
bool TemDireito(const char *direito);

/// One side of one entry.
struct TInfoLctoCtb {
    int64_t CodigoEmpresa = 0, ChaveLctoCtb = 0;
    TDateTime DataLctoCtb;
    int64_t ContaCtb = 0;
    QString ClassifConta;
    int NaturezaLctoCtb = 0; ///< 1 debit, -1 credit
    double ValorLcto = 0;
};

/// The rows over which one side of an entry is split. They are meant to add up to its value: the form shows what is left,
/// and asks before it closes over a difference.
class TnCtbDMRateio : public TnCtbDMMovimento {
public:
    /// What the form shows of the entry and the totals.
    TnpqPowerParam npqPowerParam;

    void DataModuleCreate() override;
    QString GetFormClass() const override { return "TnCtbFrmRateio"; }
    void DepoisConfigurar(TnFormulario &form) override;
    void Refresh() override;

    virtual TInfoLctoCtb Lado() const = 0;
    void ValidarDado() override;

    TDateTime DataInicialExerc() const { return Config("DATAINICIALEXERC").AsDateTime(); }
    TDateTime DataFinalExerc() const { return Config("DATAFINALEXERC").AsDateTime(); }
    bool UsuarioLimitado() const { return !TemDireito("DireitoLctoCtb"); }
    TDateTime DataInicialUsu() const { return UsuarioLimitado() ? LimiteUsuario("DATAINICIALLCTOUSU") : DataInicialExerc(); }
    TDateTime DataFinalUsu() const { return UsuarioLimitado() ? LimiteUsuario("DATAFINALLCTOUSU") : DataFinalExerc(); }
    void VerificarLimiteUsuario() const;
    /// Raises for a row of another year: its entry can't be changed either.
    void ExigirExercicio() const;

    void MostrarParams();
    void CalcularTotais();
    void MostrarTotais();
    double Total() const { return total; }
    double Restante() const;

protected:
    TnCtbDMRateio(const char *tabela, const char *campoValor, const char *avisoDiferenca)
        : tabela(tabela), campoValor(campoValor), avisoDiferenca(avisoDiferenca)
    {}

    int64_t Empresa() const;
    /// Of the company's accounting configuration.
    Variant Config(const char *coluna) const;

    /// Reads the entry's rows and shows those of the side; rows that wait to be applied stay.
    void CarregarLado();
    void CarregarLancamento();
    virtual void RefazerAutomaticos() = 0;
    void actRefazAutoExecute();

    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterDelete() override { CalcularTotais(); }

    double total = 0;

private:
    TDateTime LimiteUsuario(const char *coluna) const;
    const char *const tabela, *const campoValor, *const avisoDiferenca;
};

}
