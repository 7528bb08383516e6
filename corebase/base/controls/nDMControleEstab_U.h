#pragma once
#include "nDM.h"
#include "nObservadorTabelas.h"

namespace nDMControleEstab_U {

/// The options of establishments as one module sees them, read when they are first asked for:
///     ControleEstab().AsInteger(empresa, estab, "Contabiliza")
/// An establishment that the module has no options for reads as 0, false, "" or no date; an option that the module doesn't
/// have raises. What a registry of this program writes to the tables of options is seen at the next question.
///
/// Each module derives its own, as nFisDMControleEstab_U does: it declares its options in the constructor, fills a row in
/// CarregarEstab, and has one instance (TnSingleton). The two lists of cost centres are filled here, for modules that have
/// the option "UsaCentroCusto".
class TnDMControleEstab : public TnDM, private TnObservadorTabelas {
public:
    TnDMControleEstab();

    /// A row for each establishment: CodigoEmpresa, CodigoEstab and the options. It stands on the one asked for last.
    TnClientDataSet cdsConfig;
    /// Of that establishment's company, the classifications whose accounts are split by cost centre: ClassifGrupo.
    TnClientDataSet cdsClassifGrupo;
    /// Of the same company, how accounts are split: CodigoEmpresa, ContaCtb, CodigoCentroCusto, Percentual.
    TnClientDataSet cdsRateio;

    Variant AsVariant(int64_t empresa, int64_t estab, const QString &opcao);
    QString AsString(int64_t empresa, int64_t estab, const QString &opcao) { return AsVariant(empresa, estab, opcao).AsString(); }
    int64_t AsInteger(int64_t empresa, int64_t estab, const QString &opcao) { return AsVariant(empresa, estab, opcao).AsInteger(); }
    double AsFloat(int64_t empresa, int64_t estab, const QString &opcao) { return AsVariant(empresa, estab, opcao).AsFloat(); }
    bool AsBoolean(int64_t empresa, int64_t estab, const QString &opcao) { return AsVariant(empresa, estab, opcao).AsBoolean(); }
    TDateTime AsDateTime(int64_t empresa, int64_t estab, const QString &opcao) { return AsVariant(empresa, estab, opcao).AsDateTime(); }
    TDateTime AsDate(int64_t empresa, int64_t estab, const QString &opcao) { return AsDateTime(empresa, estab, opcao).Data(); }

    /// Whether these days lie in the exercise of the company's accounts; never while it has none.
    bool NoExercicio(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate);

    /// Moves to the establishment, reading it if need be; false when it has no options.
    virtual bool ProcurarEstab(int64_t empresa, int64_t estab);
    /// Adds its row and answers whether there is one. The inherited step takes an earlier row away.
    virtual bool CarregarEstab(int64_t empresa, int64_t estab);
    /// Forgets one establishment, the cost centres of a company, or everything.
    virtual void AtualizarEstab(int64_t empresa, int64_t estab);
    virtual void LimparConfigCtb(int64_t empresa);
    virtual void LimparConfig();
    void Refresh() override { LimparConfig(); }

    /// Whether the establishment's entries are split by cost centre: "UsaCentroCusto", and "ContabilizaGer" too where the
    /// module has it.
    virtual bool UsaGerencial(int64_t empresa, int64_t estab);
    /// Whether accounts of this classification are split, in the company that was asked for last.
    virtual bool LancaGerencial(const QString &classificacao);

protected:
    /// For the constructor: the options beside the key. Of two with one name the first counts.
    void DeclararConfig(const std::vector<TFieldDef> &opcoes);
    /// Adds the establishment's row with the columns of a select, by their names; nothing when the select has no row.
    /// Its parameters are :EMPRESA and :ESTAB, as far as it needs them.
    bool IncluirConfig(int64_t empresa, int64_t estab, const QString &sql);
    /// The same into the current row, where the select has values.
    bool CompletarConfig(const QString &sql);
    void SetConfig(const QString &opcao, const Variant &valor);

private:
    void TabelaGravada(const QString &tabela) override;
    std::unique_ptr<TnClientDataSet> Ler(const QString &sql, int64_t empresa, int64_t estab) const;
    void Copiar(const TnClientDataSet &origem);
    void CarregarCentrosCusto(int64_t empresa);

    int64_t empresaDosCentros = 0;
    bool desatualizado = false;
};

}
