#pragma once
#include "nDMClientDataSet.h"
#include "nFisLctoFisControleModalidadeFrete_U.h"

namespace nFisDMDigitacaoCFOP_U {
class TnFisDMDigitacaoCFOP;
}

namespace nFisDMLctoFisDigCFOP_U {

/// The models of the electronic bill of lading.
inline const QStringList MODELOCTE = {"57", "67"};

/// Base of the registries in which fiscal entries and their details are keyed. It guards accounted documents and assessed periods,
/// and has the accounting follow each change. A descendant brings the table, with CODIGOEMPRESA, CODIGOESTAB and DATALCTOFIS,
/// names its key and origin, and switches on what applies to it.
///
/// The establishment's option "Contabiliza" is 0 for no accounting, 1 for accounting on demand and 2 for accounting online.
class TnFisDMLctoFisDigCFOP : public TnDMClientDataSet {
public:
    bool ValidarDadosContab = false;   ///< a deleted row takes its postings along, or leaves them without their origin
    bool ValidarDuplicata = false;     ///< … and those of its duplicates
    bool ValidarRetidos = false;       ///< … and those of its withheld entry
    bool RefazerContabAlter = false;   ///< a change or deletion posts the document again
    bool ContabilizarInclusao = false; ///< … and so does a new row, being one of its lines
    bool ValidarRefazerContab = false; ///< online, a user who is limited in the accounts can't touch an accounted document
    bool VerificarApuracao = false;    ///< a change asks about assessed periods, and marks them as out of date
    bool ChamadoPelaReducaoZ = false;

    // ---- what a descendant says of itself
    /// "A" entries, "B" exits, "C" withheld entries.
    virtual QString GetOrigemLctoFis() const { return {}; }
    virtual QString GetFieldNameChaveLctoFis() const { return {}; }
    virtual QString GetFieldNameChaveNFe() const = 0;
    virtual QString GetTableNameDuplicata() const = 0;
    virtual QString GetFieldNameChaveDuplicata() const = 0;
    virtual QString GetFieldNameDuplicata() const = 0;
    virtual QString GetFieldNameSerieDuplicata() const = 0;
    /// "E" or "F".
    virtual QString GetOrigemDuplicata() const = 0;
    bool EhSaida() const { return GetFieldNameChaveLctoFis() == "CHAVELCTOFISSAI"; }

    // ---- what the person has chosen; where nothing is, the row's own values
    int64_t CodigoEmpresaSelecao() const { return DaSelecao("gCodigoEmpresaAtiva", "CodigoEmpresa", "CodigoEmpresa").AsInteger(); }
    int64_t CodigoEstabSelecao() const { return DaSelecao("gCodigoEstabAtiva", "CodigoEstab", "CodigoEstab").AsInteger(); }
    TDateTime DataInicialSelecao() const { return DaSelecao("pDataInicial", "DataLctoFis_MAIORIGUAL", "DataLctoFis").AsDateTime(); }
    TDateTime DataFinalSelecao() const { return DaSelecao("pDataFinal", "DataLctoFis_MENORIGUAL", "DataLctoFis").AsDateTime(); }
    /// The chosen establishment lies in the Federal District.
    static bool EhDF();

    // ---- the settings of the row's establishment, or of the chosen one while it has none, and of its CFOP
    static nFisDMDigitacaoCFOP_U::TnFisDMDigitacaoCFOP &DigitacaoCFOP();
    bool PegarConfigCFOPBoolean(int64_t cfop, const QString &config) const;
    int64_t PegarConfigCFOPInteger(int64_t cfop, const QString &config) const { return VarToIntDef(ConfigCFOP(cfop, config)); }
    double PegarConfigCFOPDouble(int64_t cfop, const QString &config) const { return VarToFloatDef(ConfigCFOP(cfop, config)); }
    QString PegarConfigCFOPString(int64_t cfop, const QString &config) const { return ConfigCFOP(cfop, config).AsString(); }
    bool PegarConfigCFOPBoolean(const QString &config) const { return PegarConfigCFOPBoolean(CFOP(), config); }
    int64_t PegarConfigCFOPInteger(const QString &config) const { return PegarConfigCFOPInteger(CFOP(), config); }
    double PegarConfigCFOPDouble(const QString &config) const { return PegarConfigCFOPDouble(CFOP(), config); }
    QString PegarConfigCFOPString(const QString &config) const { return PegarConfigCFOPString(CFOP(), config); }
    bool PegarConfigEstabBoolean(const QString &config) const { return ConfigEstab(config).AsBoolean(); }
    int64_t PegarConfigEstabInteger(const QString &config) const { return ConfigEstab(config).AsInteger(); }
    double PegarConfigEstabDouble(const QString &config) const { return ConfigEstab(config).AsFloat(); }
    QString PegarConfigEstabString(const QString &config) const { return ConfigEstab(config).AsString(); }
    TDateTime PegarConfigEstabDateTime(const QString &config) const { return ConfigEstab(config).AsDateTime(); }
    /// Of the row that was written or deleted last.
    int64_t PegarConfigEstabIntegerDelta(const QString &config) const;
    /// The return of goods, for which record C113 names the earlier document.
    static bool EhCFOPDevolucaoC113(const QString &cfop);

    // ---- suggested values. A field's OnEnter computes it, so that Ctrl+Enter can do so again.
    /// Puts the row's values into ControleRegra.
    virtual void PrepararValorRegra() {}
    double ExecutarFormula(const QString &formula);
    /// The row is in edition and the field, where one is given, still empty.
    bool IsCalcular(const TField *campo = nullptr) const;
    /// Not for a person who goes backwards or comes with the mouse.
    static bool IsSugerir();
    /// A person has begun a new row. What is written here is stored like what is typed, and doesn't go with an untouched row.
    virtual void IniciouNova() {}

    // ---- fields
    bool DeveControlarMeioPagamento() const { return nClientDataSet.FindField("MEIOPAGAMENTO") && nClientDataSet.FindField("CDMODELO"); }
    /// Only some models say how they were paid; the others have 99.
    void GerenciarCampoMeioPagamento();
    void SetarValorDefaultMeioPagamento();
    void ConfigurarModalidadeFrete(TField &campo, const nFisLctoFisControleModalidadeFrete_U::TnListaModalidadeFrete &lista);
    // For OnFiltrarLink: they leave out what only the Federal District has.
    static void DoDepoisCriarFiltroCDMODELO(const TField &campo, QString &filtro);
    static void DoDepoisCriarFiltroCODIGOTIPODCTOSINTEGRA(const TField &campo, QString &filtro);

    /// Where the chosen period has assessments, asks once and marks those that the row touches. "Não" ends the change.
    void VerificarApuracaoPeriodo();

    // ---- the accounting. Postings are definitive (LCTOCTB, "ehLctoCtb") or wait in LCTOTMPCTB.
    bool ChecarContabilidade() const { return PegarConfigEstabBoolean("UsaContabilidade"); }
    static bool ChecarTabelaCtbFisInfo(int64_t empresa, int64_t tabela);
    // Whether there are definitive ones.
    bool CheckIntegracaoContabil(int64_t chave) const { return ChecarLctoContabilLctoFis(Empresa(), ChaveOrigem(chave)); }
    static bool ChecarLctoContabilLctoFis(int64_t empresa, const QString &chaveOrigem);
    bool ChecarLctoContabilDuplicata(int64_t empresa, int64_t estab, int64_t pessoa) const;
    bool ChecarLctoContabilLctoRetido(int64_t empresa);
    /// Tells the person that no posting replaces those of a document, and why.
    static void AvisarLctosQueFicam(const QString &motivo);
    static constexpr char AnteriorAoInicio[] = "ele é anterior a \"Contabiliza desde\"";
    /// Asks what becomes of them when the row is deleted: true when they go too.
    bool ChecarLctoContabil(int64_t empresa, const QString &chaveOrigem, int64_t estab, int64_t pessoa);
    /// Reads the document's duplicates, of a person or (-1) of any. Raises when it has some and the user may not touch them.
    bool VerificarDuplicata(int64_t empresa, int64_t estab, int64_t chave, int64_t pessoa);

    // They answer whether there were any.
    static bool ExcluirLctosContabilizados(int64_t empresa, const QString &chaveOrigem, bool ehLctoCtb);
    static bool ExcluirLctosContabilizados(int64_t empresa, const QString &origem, int64_t chave, bool ehLctoCtb);
    bool ExcluirLctosContabilizadosDup(int64_t empresa, int64_t estab, int64_t chave, bool ehLctoCtb, int64_t pessoa);
    static void LimparChaveOrigemContabil(int64_t empresa, const QString &chaveOrigem);
    static void LimparChaveOrigemContabil(int64_t empresa, const QString &origem, int64_t chave);
    void LimparChaveOrigemContabilDup(int64_t empresa, int64_t estab, int64_t chave, int64_t pessoa);
    // For descendants with ValidarRetidos. The key is -1 when there is no withheld entry.
    virtual int64_t BuscarChaveLctoRetido(int64_t /*empresa*/) { return 0; }
    virtual void ExcluirLctosContabilizadosRetidos(int64_t /*empresa*/, int64_t /*chave*/) {}
    virtual void LimparChaveOrigemContabilRetidos(int64_t /*empresa*/, int64_t /*chave*/) {}

    /// Posts one document through TnFisDPContabilizacao.
    void ContabilizarDMAux(int64_t empresa, int64_t estab, int64_t chave);
    /// Whether to go on posting the row: where it is posted already, the person is asked.
    bool RefazerContabilizacao(int64_t empresa, const QString &chaveOrigem);
    /// Refuses a row in edition. A descendant calls it first, then the two above.
    virtual void actRefazerContabilizacao();

    // ---- the document
    /// Which kinds of details a document of the chosen establishment has, for the view in the cloud.
    static QJsonObject VerificarHabilitarDetalhesCloud(bool entrada, int64_t chave);
    /// Prints its DANFE or DACTE.
    virtual void actGerarPDFNFeCte();
    void actGerarPDFNFe();
    void actGerarPDFCte();
    static QString GetMessageDanfeDacte(const QString &modelo);
    virtual void actImportarNFE();
    virtual void actImportarCTE();
    virtual void actAuditarNotaFiscal() {}
    /// Shows the button; a descendant that has no audit may leave it out.
    virtual void ConfigurarActAuditarNF();

    QString GetFormClass() const override;
    void DepoisConfigurar(TnFormulario &form) override;
    void DoFormDestroy() override;
    void Refresh() override;
    void ValidarDado() override;

protected:
    /// The row that the last post or deletion brought to the database. A dataset that is kept in memory has none.
    struct TnAplicado {
        TnUpdateKind Tipo;
        int64_t Empresa, Estab, Chave;
        TDateTime Data;
    };
    std::optional<TnAplicado> Aplicado;

    QString ChaveOrigem(int64_t chave) const;
    /// After a post or deletion: posts that row's document again, online always, on demand where it is posted already and the user
    /// may.
    void ProcessarContabilizacao();
    /// A station may die between a document and its posting, which can ask questions and so has a transaction of its own. The
    /// document is noted until then; this offers to post those of the chosen company that were left behind.
    void OferecerContabilizacaoPendente();
    /// Within the transaction of the deletion.
    void ProcessarExclusaoLancamentosContabilizados();
    /// For a DoReconcileError that lets a refused row go.
    static TnReconcileAction nDataSetProviderUpdateErrorDelete() { return raCancel; }

    void nClientDataSetBeforeOpen() override;
    void nClientDataSetCalcFields() override;
    void nClientDataSetBeforePost() override;
    void nClientDataSetAfterPost() override;
    void nClientDataSetBeforeDelete() override;
    void nClientDataSetAfterDelete() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;
    void EstadoMudou(TnClientDataSet &dados) override;
    void DadosMudaram(TnClientDataSet &) override { actRefazerContabilizacaoUpdate(); }

private:
    Variant DaSelecao(const char *contexto, const char *escolha, const char *campo) const;
    bool TemEmpresa() const { return Campo("CODIGOEMPRESA").AsInteger() != 0; }
    int64_t Empresa() const { return TemEmpresa() ? Campo("CODIGOEMPRESA").AsInteger() : CodigoEmpresaSelecao(); }
    int64_t Estab() const { return TemEmpresa() ? Campo("CODIGOESTAB").AsInteger() : CodigoEstabSelecao(); }
    int64_t CFOP() const { return Campo("CODIGOCFOP").AsInteger(); }
    Variant ConfigCFOP(int64_t cfop, const QString &config) const;
    Variant ConfigEstab(const QString &config) const;
    QString ChaveAcesso() const { return Campo(GetFieldNameChaveNFe()).AsString(); }
    void PrepararCaches(bool reler) const;

    /// Why the user may not touch the accounts of the row's day; empty when he or she may.
    QString LimiteContabil() const;
    void ExigirContabilidadeAberta(int64_t contabiliza) const;
    void RecusarAlteracaoContabilizada() const;
    void DecidirExclusao();
    bool DeveContabilizar();
    QString LctosFicamPorque() const;
    void AnotarPendente() const;
    void EsquecerPendente(int64_t empresa, int64_t chave) const;
    QStringList IniciosDasDuplicatas(int64_t estab, int64_t pessoa) const;
    void actRefazerContabilizacaoUpdate();

    Variant meioPagamento; ///< what the row had before it got a model without one
    bool avisouUsuario = false;
    bool anotado = false; ///< the applied row's document waits to be posted
    // Decided before a deletion, for the moment at which the row is gone.
    bool excluirLctoCtb = false;
    int64_t pessoaExcluida = -1, chaveLctoRetido = -1;
    std::optional<std::vector<int64_t>> duplicatas;
};

}
