#pragma once
#include "nDMPowerParam.h"

namespace nCtbDMLctoCtb_U {
class TnCtbDMLctoCtb;
}

namespace nPowerPInsereLctoCtb_U {

/// Base of the processes that make accounting entries for the chosen company from their own parameters. A descendant calls
/// InserirLcto in ExecutarInterno; either all entries are written or none, and the person is told which.
class TnPowerPInsereLctoCtb : public TnDMPowerParam {
public:
    TnPowerPInsereLctoCtb();
    ~TnPowerPInsereLctoCtb() override;

    QString PegarVerificaSelecao() const override { return "CodigoEmpresa"; }
    void Executar() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void npqPowerParamParamChange(TnpqParamItem parametro) override;

    /// Each value is itself, or the name of a parameter that has it; missing ones are left out. It never raises: a failure
    /// is kept for the end of the run.
    void InserirLcto(const Variant &estab, const Variant &lote, const Variant &numeroDcto, const Variant &data, const Variant &origem,
                     const Variant &historico, const Variant &complemento, const Variant &debito, const Variant &credito,
                     const Variant &valor);
    /// -1 and empty texts are left out.
    void ExecutaInsercao(int64_t estab, int64_t lote, const QString &numeroDcto, TDateTime data, const QString &origem, int64_t historico,
                         const QString &complemento, int64_t debito, int64_t credito, double valor);

    /// Off: both sides are split by CCustoPerc, not by the accounts' own percentages.
    bool LancGerencialAuto = true;
    struct TCentroPercentual {
        int64_t CodigoCentroCusto;
        double Percentual; ///< a fraction
    };
    std::vector<TCentroPercentual> CCustoPerc; ///< stays until the descendant clears it
    void ConfigurarRateio(int64_t centro, double percentual) { CCustoPerc.push_back({centro, percentual / 100}); }
    void VerificaSomaPercentuais() const;

protected:
    virtual void ExecutarInterno() {}

    Variant VerificaParametro(const Variant &valor) const;
    int64_t ConverteParamInteiro(const Variant &valor) const;
    int64_t ConverteParamInteiro64(const Variant &valor) const { return ConverteParamInteiro(valor); }
    QString ConverteParamCaracter(const Variant &valor) const;
    TDateTime ConverteParamData(const Variant &valor) const;
    double ConverteParamNumerico(const Variant &valor) const;

private:
    void Ratear(int natureza, int64_t conta);
    int64_t EmpresaDoForm() const;
    void MostrarHistorico(const TField &historico);
    void MostrarGrupo(const TField &conta);

    TnDMPtr<nCtbDMLctoCtb_U::TnCtbDMLctoCtb> lancamentos;
    QString falhas;
};

}
