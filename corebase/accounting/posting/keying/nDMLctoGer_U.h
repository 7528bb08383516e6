#pragma once
#include "nDMDigitacaoCtb.h"
#include "nDMPowerParam.h"

namespace nDMLctoGer_U {

struct TMapLctoGer : TnMapa {
    N_CAMPO(CodigoEmpresa);
    N_CAMPO(ChaveOrigem);
    N_CAMPO(Seq);
    N_CAMPO(NaturLctoCtb);
    N_CAMPO(CodigoCentroCusto);
    N_CAMPO(ValorLctoGer);
    N_CAMPO(OrigemDado);
};

/// The splits of a run by their entry: company, origin and sequence.
class TnGerenciais {
public:
    using TnChave = std::tuple<int64_t, QString, int64_t>;
    std::map<TnChave, std::vector<nRegistrosLcto::TnRecLctoGer>> Itens;
    const std::vector<nRegistrosLcto::TnRecLctoGer> &De(const TnChave &lancamento) const;
};

/// The cost-centre splits of a posting run, and the form in which a person completes those of one side of an entry.
/// A module registers it under a name of its own: N_CLASSE_COMO(TnCtrDMLctoCtrGer, TnDMLctoGer);
/// Its totals are VALORCONTABIL, VALORLANCADO and VALORRESTANTE.
class TnDMLctoGer : public nDMDigitacaoCtb::TnDMDigitacaoCtb {
public:
    TMapLctoGer Lcto;

    // The side of the entry that the form is about.
    int64_t CodigoEmpresa = 0;
    QString ChaveOrigem;
    int64_t Seq = 0;
    int NaturLctoCtb = 0;
    double ValorLctoCtb = 0;
    int64_t ContaCtb = 0;
    TDateTime DataLctoCtb;
    TnpqPowerParam npqPowerParam; ///< what stands above the grid

    void Inserir(const nRegistrosLcto::TnRecLctoGer &gerencial);
    bool TemGerenciais(const TnGerenciais::TnChave &lancamento, int lado);
    /// Whether the person has typed any of them.
    bool TemDigitados(const TnGerenciais::TnChave &lancamento, int lado) const;
    double Soma(const TnGerenciais::TnChave &lancamento, int lado) const;
    void Excluir(const TnGerenciais::TnChave &lancamento, int lado);
    /// All of them, whatever the filter.
    TnGerenciais PorLancamento() const;

    /// Lets the person complete the splits of that side, and answers whether they add up to its value.
    bool Completar();
    /// The sum of the splits in sight.
    double ValorLctoGer();
    void MostrarParams();
    void CalcularTotais();
    /// The condition on CENTROCUSTO (t_t) that leaves the centres related to the account, or else to the nearest group above
    /// it that has any. Empty: all of them serve.
    QString ProcurarConta() const;
    void DoDepoisCriarFiltroConta(QString &condicao) const;
    /// Raises to keep the form open.
    void ValidarOnCloseQuery();

    void ValidarDado() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Refresh() override {}

protected:
    void Iniciar() override;
    void nClientDataSetAfterInsert() override;
    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterDelete() override;

private:
    double Restante();
    TnClientDataSet porLado;
};

}
