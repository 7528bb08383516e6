#pragma once
#include "nDMPowerParamGrid.h"

namespace nFisDPGerarDemonstrativo_U {

/// TIPO of a row.
enum TnTipoLinha { tlValor, tlCabecalho, tlDetalhe, tlTitulo };

/// The statement of an assessment: a row for each fiscal operation and a column for each month of one year, on request detailed by
/// establishment and CFOP and by the other operations that were keyed.
///
/// A descendant declares pCodigoEmpresa, pCompetenciaIni, pCompetenciaFim, pDetalhar and, as it needs them, pCodigoEstab and
/// pOcultar. It names its tables and range of operations, and gives the select of the operations.
class TnFisDPGerarDemonstrativo : public TnDMPowerParamGrid {
public:
    TnFisDPGerarDemonstrativo();
    void Executar() override;
    void DataModuleCreate() override;

    /// CLASSIF, SEQ, ORDEM, CODIGO, DESCRICAO, TIPO, CODIGOESTAB and the columns of values; every run makes them anew.
    TnClientDataSet &cdsDados = nClientDataSet;

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    TDateTime DataInicial, DataFinal; ///< totals are looked for on the first date's day of each month
    int64_t CodigoOperacaoFisInicial = 0, CodigoOperacaoFisFinal = 0;
    int64_t CodigoOperacaoFisInicialAux = 0, CodigoOperacaoFisFinalAux = 0; ///< a second range of totals
    bool DemonstraReceita = false; ///< operations that have a base and a contribution show their revenue too
    // The layout of the year's DIPJ.
    TDateTime CompetValidador;
    QString VersaoValidador;

    virtual void nDBGridDrawDataCell(const TField &coluna, TnEstiloCelula &estilo) const;
    /// Only a few operations show what isn't above zero.
    static bool PodeInserirNegativo(int64_t operacao, double valor);

protected:
    QString NomeTabelaTotal, NomeTabelaTotalCFOP;
    /// CODIGOOPERACAOFIS, DESCROPERACAOFIS, CLASSIFOPERACAOFIS and perhaps ORDEM.
    virtual QString GetSQLCriarOperacaoFis() const { return {}; }
    /// Kinds 30 and 31 are those of the whole company.
    virtual int64_t PegarTipoImposto() const { return 0; }
    /// Of the totals; it begins with "and".
    virtual QString GetFiltroAdicional() const { return {}; }
    // Further columns of the totals.
    virtual QString PegarCampoSeq() const { return {}; }
    virtual QString PegarCampoValorTexto() const { return {}; }

    // ---- the steps of a run, in their order
    virtual void ValidarDataOpcao() {}
    virtual void CarregarCompetVersaoValidador();
    void CriarCDS();
    virtual void CriarCamposValores();
    virtual void CriarOperacaoFis();
    virtual void CriarTotais();
    virtual void CriarItems();
    virtual void CriarItemsOutras();
    // They fill the row that is in edition.
    virtual void InserirTotais(int64_t operacao);
    virtual void InserirTotais(int64_t operacao, const QString &seq);
    virtual void InserirItems();
    virtual void InserirItemsOutras();
    virtual void IncluirRetencao() {}
    virtual void IncluirNFRetido() {}
    void LimparValorBranco();
    virtual void IncluirTitulos() {}

    virtual void InserirItemsDiversos() {} ///< for descendants to call
    /// A title under the key of the current row.
    void InserirLinha(const QString &texto);
    virtual QString NomeMesField(TDateTime data) const;
    virtual QString PegarColunaOutraOperacao(TDateTime data) const { return NomeMesField(data); }
    /// Whether an amount of that day belongs in any column.
    virtual bool TemColuna(TDateTime) const { return true; }
    virtual QString PegarValorSeq(const QString &classificacao, int &contador) const;
    virtual bool ColocarEmNegrito(int64_t) const { return false; }
    // Which rows without values are hidden.
    virtual bool ValidarLinhaLimpar(int64_t) const { return false; }
    virtual bool ValidarSeqLimpar() const { return !cdsDados["SEQ"].AsString().isEmpty(); }

    /// Takes the total with this key, which begins with operation and date, into its column.
    void InserirTotal(int64_t operacao, const VariantList &chave);
    std::vector<TDateTime> Meses() const;
    /// Under which the totals of the columns are kept.
    virtual std::vector<TDateTime> DatasDosTotais() const { return Meses(); }
    std::unique_ptr<TnClientDataSet> curOperacaoFis, curTotais, curItems, curItemsOutras;
    void DestruirCursor();

private:
    struct TnPai;
    void LerParametros();
    bool DaEmpresa() const { return PegarTipoImposto() == 30 || PegarTipoImposto() == 31; }
    void CarregarDetalhes(std::unique_ptr<TnClientDataSet> &cursor, const QString &select, const QString &data, const QString &ordem);
    void InserirOperacao(int &contador);
    void NovaLinha(const QString &classif, const QString &seq, const Variant &codigo, const QString &descricao, TnTipoLinha tipo,
                   const Variant &estab = {});
    std::optional<TnPai> ProcurarPai(int64_t operacao);
};

}

namespace nFisDPGerarDemonstrativoPeriodo_U {

/// The same with a column for each assessed period: fortnights, ten days, weeks.
class TnFisDPGerarDemonstrativoPeriodo : public nFisDPGerarDemonstrativo_U::TnFisDPGerarDemonstrativo {
protected:
    void CriarCamposValores() override;
    QString NomeMesField(TDateTime data) const override;
    bool TemColuna(TDateTime data) const override { return Periodo(data); }
    std::vector<TDateTime> DatasDosTotais() const override;

private:
    struct TnColuna {
        TDateTime De, Ate;
        QString Nome;
    };
    const TnColuna *Periodo(TDateTime data) const;
    std::vector<TnColuna> periodos;
};

}
