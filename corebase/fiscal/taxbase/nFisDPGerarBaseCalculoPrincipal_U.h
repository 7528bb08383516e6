#pragma once
#include "nDMPowerParamGrid.h"

namespace nFisDPGerarBaseCalculoPrincipal_U {

/// Adds up a company's fiscal entries, month by month, into the variables that tax formulas read. Nothing is stored.
///
///     auto base = ExigirDMNovo<TnFisDPGerarBaseCalculoPrincipal>("TnFisDPGerarBaseCalculo");
///     base->IniciarParams();
///     base->Param("pCodigoEmpresa") = empresa; … base->Param("pSaida") = "1";
///     base->Executar();
///     regra.RegistrarFields(base->nClientDataSet);     // a formula now reads the current row
///
/// The rows hold the whole run, by ORIGEM ("A" entries, "B" exits, "C" and "D" their withheld taxes), establishment and CFOP.
/// Amounts are rounded to cents at every addition; a variable that nothing was added to is null.
class TnFisDPGerarBaseCalculoPrincipal : public TnDMPowerParamGrid {
public:
    bool AgruparPorAliquota = false; ///< a row for each rate
    bool FormulaBasica = false;      ///< no details of ICMS, ISS, IPI and withheld taxes
    bool FRegimeCaixa = false;       ///< the run counts exits when they are paid
    void SetFormulaBasica(bool sim) { FormulaBasica = sim; }
    int ixOrigem = 0, ixCodigoEstab = 0, ixCodigoCFOP = 0;

    /// The pairs of CodigoEstab and CodigoCFOP that runs keep to; empty: all.
    TnClientDataSet cdsConfigCFOP;
    virtual void CarregarConfigCFOP(TnClientDataSet &pares);
    /// From fields of other names, each pair once.
    void CarregarConfigCFOP(TnClientDataSet &pares, const QString &campoCFOP, const QString &campoEstab);

    /// No company, period or filter, and every step off.
    virtual void IniciarParams();
    /// What was paid of an exit, as an aggregate over its duplicates D, instalments P and payments PG.
    virtual QString GetSqlValorPago() const;
    static bool EhVendaConsumidorFinal(int64_t finalidade, const QString &cfop) { return finalidade == 1 && cfop.startsWith(u'5'); }

    void DataModuleCreate() override;
    void Executar() override;

protected:
    using TnCursor = std::unique_ptr<TnClientDataSet>;

    virtual void PrepararCDS();
    // The steps of a month, from a day to the month's last moment.
    virtual void GerarEntrada(int64_t empresa, TDateTime de, TDateTime ate);
    virtual void GerarSaida(int64_t empresa, TDateTime de, TDateTime ate);
    virtual void GerarEntradaRetido(int64_t empresa, TDateTime de, TDateTime ate);
    virtual void GerarSaidaRetido(int64_t empresa, TDateTime de, TDateTime ate);
    virtual void GerarDuplicataEntrada(int64_t, TDateTime, TDateTime) {}
    virtual void GerarDuplicataSaida(int64_t, TDateTime, TDateTime) {}
    virtual void CarregarMovimento(TnCursor &cursor, const QString &sql, const VariantList &valores);
    /// After each post: merges the log now and then.
    virtual void nMergeChangeLog(TnClientDataSet &dados);

    // ---- for descendants
    /// Adds a parameter unless the class has declared it.
    void Declarar(const QString &nome, const TnPropriedades &propriedades);
    /// One that is on with "1" and off with anything else.
    void DeclararOpcao(const QString &nome, const QString &caption, bool visivel = true);
    bool Ligado(const QString &parametro) const { return ParamExists(parametro) && Param(parametro).AsString() == "1"; }

    struct TnColuna {
        const char *Nome, *Caption;
        TnFieldType Tipo;
        int Tamanho = 0;
    };
    /// The output: these columns, then one for each variable.
    void CriarSaida(std::initializer_list<TnColuna> colunas, const TnClientDataSet &variaveis);
    /// Puts the row of these values of the output's order in edition, a new one when there is none.
    void EditarLinha(const VariantList &chave);

    /// The conditions of pCodigoEstab and pCodigoCFOP on these aliases. Headers of documents have no CFOP: their lines decide.
    QString Filtro(const QString &aliasEstab, const QString &aliasCFOP = {}) const;
    bool Configurado(int64_t estab, int64_t cfop);

    /// The statements of one side. Each begins with the document's key and takes the company and the period.
    struct TnComandos {
        QString Linhas, IPI, SubTribut, Compl, PisCofins;
        QString Documentos; ///< with VALORCONTABIL, the toll is shared by line
    };
    /// Those that go by the documents' dates, but for the lines and the other values.
    TnComandos ComandosPorData(const QString &lado, bool semCanceladas) const;
    /// " from … where …" of a side's header or of a child ("CFOP") as C, in the period.
    QString DoPeriodo(const QString &lado, const QString &filha, const QString &juncoes = {}) const;
    /// " join" of the header as L to a child C.
    static QString JuntarDocumento(const QString &lado, bool semCanceladas);
    /// The five amounts of a line C.
    static const char *const ValoresDaLinha;

    /// How the lines of a month come into the output.
    struct TnSoma {
        /// Puts the line's row in edition and writes its key; false leaves the line out.
        std::function<bool(TnClientDataSet &linha)> Editar;
        bool ComumContaComoISS = true; ///< a line of both ICMS and ISS counts in vlrContISS too
    };
    void SomarMovimento(const QString &lado, const TnComandos &comandos, int64_t empresa, TDateTime de, TDateTime ate, const TnSoma &soma);

    TnCursor curMovEntrada, curMovEntradaIPI, curMovEntradaSub, curMovEntComplementar, curMovEntPISCOFINS, curLctoFisEnt, curMovEntradaRet;
    TnCursor curMovSaida, curMovSaidaIPI, curMovSaidaSub, curMovComplementar, curMovSaiPISCOFINS, curLctoFisSai, curMovSaidaRet;
    TnCursor curMovDuplicataEnt, curMovDuplicataSai;

private:
    void GerarMeses();
    void OcultarColunasVazias();
    void SomarPorCFOP(const QString &lado, const TnComandos &comandos, int64_t empresa, TDateTime de, TDateTime ate);
    void ContarPeloPagamento(TnComandos &saidas) const;
    void CopiarRetidos(const QString &origem, TnCursor &cursor, const QString &sql, const VariantList &valores);

    bool FIgnorarVendaConsumidorFinal = false;
};

}
