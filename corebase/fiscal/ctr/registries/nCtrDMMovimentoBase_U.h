#pragma once
#include "nCtrSConsts.h"
#include "nDMClientDataSet.h"

class TnDMPowerParam;

namespace nCtrDMMovimentoBase_U {

/// What the entries of a debit, and those of its settlements, say of it.
struct TnResumoDebito {
    int64_t CodigoImposto = 0, VariacaoImposto = 0;
    QString DescrImposto;
    TDateTime DataInicial, DataFinal;
    double ValorDebito = 0;
    QString CodigoFunc, NomeFunc; ///< of payroll debits, and of an employee's own FGTS
};
TnResumoDebito LerResumoDebito(const nCtrSConsts::TnTipoDebito &tipo, int64_t empresa, int64_t chave);
/// The text of those entries, but for lines of the posting table that have their own.
QString ComplementoDoLcto(const TnResumoDebito &debito, const QString &observacao);

/// What the registries of debits and of settlements share: who wrote a row and when, its posting when it is saved, what becomes
/// of its entries when it is deleted, and the windows that show them.
class TnCtrDMMovimentoBase : public TnDMClientDataSet {
public:
    virtual QString GetNomeCampoChaveDebito() const { return {}; }
    virtual QString GetNomeTabelaDebito() const { return {}; }

    /// Posts the current row as the establishment's option says. A row that isn't new may have entries already: the person is
    /// asked, and they go only when nothing stands in the way of the new ones.
    void Contabilizar(bool inserindo);
    /// Loads the row's values into the variables of the posting rules.
    virtual void PrepararValorRegra() = 0;
    /// Adds the current row to another module's, field by field.
    virtual void InserirRegistro(TnDMClientDataSet &destino);
    /// Whether a suggestion may be written now. Shift and the mouse lead into a field without one.
    bool IsSugerir(const TField *campo = nullptr) const;

    // The options of the row's establishment.
    bool PegarConfigEstabBoolean(const QString &opcao) const { return ConfigEstab(opcao).AsBoolean(); }
    int64_t PegarConfigEstabInteger(const QString &opcao) const { return ConfigEstab(opcao).AsInteger(); }
    QString PegarConfigEstabString(const QString &opcao) const { return ConfigEstab(opcao).AsString(); }
    TDateTime PegarConfigEstabDateTime(const QString &opcao) const { return ConfigEstab(opcao).AsDateTime(); }

    void DataModuleCreate() override;
    void ValidarDado() override;
    void ConfigurarAutoValor(TField *campo) override;
    void ConfigurarCampo(TField *campo) override;
    void DoFormDestroy() override;

protected:
    /// The name of the column that says when a row was written.
    explicit TnCtrDMMovimentoBase(const char *campoDataHora) : campoDataHora(campoDataHora) {}

    virtual QString Origem() const = 0;
    /// The date on which the row is posted.
    virtual QString CampoDataContabil() const = 0;
    virtual void ContabilizarNoModo(int modo) = 0;
    /// What stands below the form.
    virtual QString TextoRodape() const;

    const nCtrSConsts::TnTipoDebito &Tipo() const;
    int64_t Empresa() const { return Campo("CODIGOEMPRESA").AsInteger(); }
    int64_t Estab() const { return Campo("CODIGOESTAB").AsInteger(); }
    int64_t ChaveDebito() const { return Campo(GetNomeCampoChaveDebito()).AsInteger(); }
    /// 0 for a debit.
    int64_t Seq() const { return Opcional("SEQ").AsInteger(); }
    /// The value of a column that not every kind has.
    Variant Opcional(const QString &campo) const;
    bool Inserindo() const { return nClientDataSet.State() == dsInsert; }
    static bool Mudou(const TField &campo) { return !(campo.AsVariant() == campo.OldValue()); }
    /// From the row's post on, until the next one.
    bool EraNova() const { return eraNova; }
    /// For the row that was stored just now. A corrected remark only changes the text of its entries.
    void ContabilizarGravada(bool inserindo);

    void OcultarAuditoria();
    void ValidarPeriodoSelecionado() const;
    /// Whether the entries go with the row that is about to be deleted.
    void PerguntarExclusaoContabil();
    /// The posting process, with the parameters that debits and settlements have in common.
    TnDMPowerParam &PrepararContabiliza(const TnResumoDebito &debito, int modo);

    /// A button that works on a stored row.
    void CriarBotao(TnFormulario &form, const QString &caption, const QString &hint, const QString &tecla, std::function<void()> acao);
    /// Shows the current row in another module, and waits for its window. "oQue" names it in the refusal of the right.
    void Exibir(const QString &classe, const QString &oQue, const QString &tipoMovimento = {});
    /// The registries of one kind share their windows: the name of the class up to that of the kind, and the suffix.
    QString ClasseDaIntegracao(const QStringList &tipos, const char *sufixo) const;

    void nClientDataSetBeforePost() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;
    void DadosMudaram(TnClientDataSet &dados) override;

private:
    Variant ConfigEstab(const QString &opcao) const;
    QString ChaveOrigem() const;
    bool MudouLancamento() const;
    TField *Observacao() const;
    void CorrigirTextoDosLctos() const;
    bool AnterioresAoInicio(TDateTime data) const;
    void ExcluirContabilizacao(int64_t modo);
    void AdiarContabilizacao();
    void ConfigurarForm();

    const char *const campoDataHora;
    std::vector<TnAcaoForm *> botoesDaLinha;
    bool eraNova = false, mudouLancamento = false, podeExcluir = false;
    QString observacaoAntes;
};

}
