#pragma once
#include "nDMCampos.h"
#include "nDireitoUsuario.h"
#include <QJsonObject>
#include <set>

enum TnModoFetch { nmfDesconhecido = 0, nmfNormal = 1, nmfDemanda = 2 };

/// Base of every registry and consultation: one dataset with its fields, rules, form and menu entry.
///
/// Most are declared by a file alone. A class holds the rules of its own, as overrides of the operations below; each
/// override calls the inherited operation first. A posted row is in the database when AfterPost runs; when the database
/// refuses it, the row stays in edition as it was typed.
class TnDMClientDataSet : public TnDMCampos {
public:
    TnClientDataSet nClientDataSet;
    TnClientDataSet &Dados() override { return nClientDataSet; }

    // ---- data
    virtual QString ChavePrimaria() const;
    virtual QString CamposPesquisaChave() const
    {
        return Declaracao().CamposPesquisa.isEmpty() ? ChavePrimaria() : Declaracao().CamposPesquisa;
    }
    virtual QString PegarFieldAtivo() const { return Declaracao().FieldAtivo; }
    /// Opens the dataset with its prepared statement. Missing selections are asked for.
    virtual void nClientDataSetOpen();
    /// Makes the statement from the declared one: the chosen office or company, the master's row, the condition below.
    virtual void PrepararSQL();
    /// A further condition on the main table (alias t_t), from a link or a message.
    virtual void DoMontarFiltro(QString & /*condicao*/) const {}
    QString Filtrar;
    void Refresh() override;
    /// Adds the rows that satisfy a condition on t_t, or brings those that are there up to date.
    virtual void FetchRegistros(const QString &condicao, const VariantList &valores = {});
    /// Moves to the row with this key, fetching it where it isn't loaded.
    virtual bool BuscarRegistro(const VariantList &chave);
    /// Moves to the row that a registry has written last, as it is now.
    bool BuscarGravado(const TnDMClientDataSet &cadastro);
    void AtualizarParametro(const QString &nome) override;
    virtual void LimparChaveConfig() {}
    QString ChaveConfig; ///< what the last configuration of the fields depended on
    TnModoFetch PerfCadNaoTrazNadaManual = nmfDesconhecido;
    /// Whether the registry opens without rows, and gets them when somebody looks for them (FetchRegistros, BuscarRegistro).
    virtual bool ChecarPerfCadNaoTrazNada() const { return PerfCadNaoTrazNadaManual == nmfDemanda; }
    /// The condition of a link or message is set, and the form comes next.
    virtual void ShowCadConsDepoisCriarFiltro() {}
    /// Whether the current row is in use, as the column of PegarFieldAtivo ("BAIXADO") tells.
    bool ChecarRegistroAtivo() const;
    bool IgnorarPrepararSQL = false; ///< rows are made by code, not read
    /// The office, company … that this module works for, whatever is chosen in the program. Set it before it opens.
    void SetEscolha(const QString &nome, const Variant &valor);
    QString VerificaSelecaoManual;
    void SetVerificaSelecaoManual(const QString &chaves) { VerificaSelecaoManual = chaves; }

    /// The rows that a person chose in the consultation's form; the dataset stands on the last one touched.
    std::vector<TnClientDataSet::TBookmark> Escolhidas;

    /// For the import program and the web server of the wider suite.
    virtual TField *GetnClientDataSetField(int posicao) const;
    TField &nClientDataSetFieldByName(const QString &nome) const { return nClientDataSet.FieldByName(nome); }
    TField *nClientDataSetFindField(const QString &nome) const { return nClientDataSet.FindField(nome); }
    int nClientDataSetFieldCount() const { return nClientDataSet.FieldCount(); }

    // ---- writing
    void ConfigurarAutoValor(TField *campo) override;
    /// Gives the row that is being edited the values of the last one that was written, where fields are marked CopiarValor.
    /// What was typed already stays.
    void RepetirValores();
    bool GetFormInsercao() const { return Form() && Form()->FormInsercao; }
    /// What a rule has noticed while the row was checked or written, and what follows from it: runs once the row is stored
    /// (or deleted), and is forgotten when it is refused.
    void DepoisDeGravar(std::function<void()> acao) { depoisDeGravar.push_back(std::move(acao)); }
    /// The text of the last refusal by the database.
    QString MsgReconcileError;
    virtual TnReconcileAction DoReconcileError(TnDelta &linha, const std::exception &erro);
    /// The highest code that a numbered field may get; 0 for no limit.
    virtual int64_t PegarAutoIncMaximo(const TField &campo) const;
    /// Whether a new row gets its next code in this field.
    virtual bool DMAutoIncrementarCheck(const TField &campo) const { return campo.Definicao.AutoIncrementar; }

    // ---- details
    /// Shows another registry inside this one's form, kept to the rows of the current row through the link fields
    /// (joined by ";"). Nothing when its class isn't there.
    virtual TnDMClientDataSet *CriarDetalhe(const QString &classe, const QString &camposLink, const QString &caption = {});
    int DetalheCount() const { return int(detalhes.size()); }
    TnDMClientDataSet *GetDetalhes(int posicao) const { return detalhes[size_t(posicao)].get(); }
    TnDMClientDataSet *DmMaster() const { return mestre; }
    QString GetDetailKeys() const { return camposLink; }
    /// The master's row changed: read the details of the new one.
    virtual void AtualizaDmMaster();
    bool EdVisibleDetalhe(const QString &classe, bool sim);

    // ---- the form
    /// Switches standard buttons, by kind or by action name ("actDataSetInsert;actDataSetDelete").
    virtual void ConfigurarActionForm(std::initializer_list<TnActBtnForm> botoes, bool sim);
    void HabilitaDesabilitaActions(const QString &acoes, bool sim);
    /// Neither switched off by a rule nor refused by the user's rights.
    bool ActionFormLigada(TnActBtnForm botao) const;
    bool PodeAlterarEnabled(const TField &campo) const override;
    /// The registry that belongs to this consultation, or the other way round.
    QString CadCons() const { return nClientDataSet.CadCons; }

    // ---- several open modules on one table
    /// A registry wrote or deleted a row that this consultation shows.
    virtual void SincroInserirOuAlterar(TnDMClientDataSet &origem);
    virtual void SincroCopiarDados(TnDMClientDataSet &origem);
    virtual void SincroDeletar(TnDMClientDataSet &origem);
    virtual void DepoisSincronizar() {}
    /// The key of the row that was written or deleted last.
    const VariantList &ChaveGravada() const { return chaveGravada; }

    // ---- loading by code
    /// Ends an import: the module may refuse it (false), and otherwise does what follows it.
    bool ConcluirImportacao() { return ValidarImportacao() && (DepoisImportar(), true); }
    virtual bool ValidarImportacao() { return true; }
    virtual void DepoisImportar() {}
    /// For the import program of the wider suite, which lies outside this system.
    virtual QString NomeArquivoImportador() const { return ClassName(); }

    // ---- what clients on the web get beside the fields; their server lies outside this system
    virtual QJsonObject PegarJsonConfigExtra() const { return {}; }
    virtual QJsonObject PegarJsonConteudo() const { return {}; }

protected:
    void Iniciar() override;

    // Events of the dataset.
    virtual void nClientDataSetBeforeOpen() {}
    virtual void nClientDataSetAfterOpen() {}
    virtual void nClientDataSetAfterClose() {}
    virtual void nClientDataSetBeforeInsert() {}
    virtual void nClientDataSetNewRecord() {}
    virtual void nClientDataSetAfterInsert() {}
    virtual void nClientDataSetBeforeEdit() {}
    virtual void nClientDataSetBeforePost() {}
    virtual void nClientDataSetAfterPost() {}
    virtual void nClientDataSetAfterCancel() {}
    virtual void nClientDataSetBeforeDelete() {}
    virtual void nClientDataSetAfterDelete() {}
    virtual void nClientDataSetAfterScroll() {}
    virtual void nClientDataSetAfterRefresh() {}
    virtual void nClientDataSetCalcFields() {}
    /// Before a row goes to the database; set "aplicado" when the override wrote it itself.
    virtual void nDataSetProviderBeforeUpdateRecord(TnDelta &, bool & /*aplicado*/) {}
    /// After it, inside its transaction.
    virtual void nDataSetProviderAfterUpdateRecord(TnDelta &) {}

private:
    void LigarEventos();
    void LigarGravacao();
    void PreencherNova();
    void ConferirLinha();
    void GuardarGravada();
    void Gravar();
    Variant Escolha(const QString &nome) const;
    std::map<QString, Variant> escolhas;
    void ExigirDireito(TnDireito direito) const;
    int64_t ProximoCodigo(const TField &campo) const;
    VariantList ValoresDaChave() const;
    VariantList chaveGravada, valoresGravados;
    QString CondicaoDaChave(const QString &chave) const;
    void AvisarConsultas(bool excluido);

    std::vector<TnDMPtr<TnDMClientDataSet>> detalhes;
    TnDMClientDataSet *mestre = nullptr;
    QString camposLink;
    std::set<TnActBtnForm> botoesDesligados;
    std::map<TField *, int64_t> numerados; ///< fields of the new row with the code that they got from here
    std::vector<std::function<void()>> depoisDeGravar;
    void CorrerDepoisDeGravar();
    std::exception_ptr recusa; ///< of the row that was being written
};
