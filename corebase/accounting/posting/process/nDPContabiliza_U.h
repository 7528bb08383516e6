#pragma once
#include "nDMControleContabil_U.h"
#include "nDMLctoCtb_U.h"

namespace DadosContabiliza {
class TContabiliza;
}

namespace nDPContabiliza_U {

using nRegistrosLcto::TnRecLctoCtb;
using nRegistrosLcto::TnRecLctoGer;
using TOnGravarRelacLctoCtb = std::function<void(int64_t chaveLctoCtb)>;

/// Base of the processes that turn a module's records into accounting entries. A descendant names its three modules, says what
/// the current origin is, and takes these steps in the order that it needs, for example:
///
///     LimparLcto();
///     if (!CarregarTemp())
///         GerarLcto();                      // its own: InserirDaTabela for each line of the posting table
///     if (InformarLcto)
///         ExibirLcto(true);                 // sets Contabilizar
///     AgruparLcto();                        // after the person has named the accounts
///     if (Contabilizar && ChecarContasContabeis() && ChecarDiferencaLcto())
///         GravarLctoDB();
///     else
///         GravarTemp();
///
/// The run opens no transaction, so that none waits for the person. Within one of the caller, nothing is committed here.
///
/// Its parameters are pCodigoEmpresa, pCodigoEstab, pOrigem, pIndividual, pGravarLctoCtb, pCorrecaoErro, pConferencia,
/// pContaCtbDebInformar, pContaCtbCredInformar, pComplementar, pAnexo and pCodigoTabCtbFis; one that the descendant doesn't
/// declare counts as empty.
class TnDPContabiliza : public TnDMPowerParam {
public:
    TnDPContabiliza() { NaoCriarTrans = true; }

    // ---- from the parameters, when a run begins
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    QString Origem;
    bool Individual = false;    ///< of one origin: a failed write is only raised, and stays out of the error list
    bool GravarLctoCtb = false; ///< false: the entries stay in the keying modules, to be exported
    bool CorrecaoErro = false, Conferencia = false;
    /// With these the parameters aren't read, and the entries of an origin are written in the order of their sequence.
    DadosContabiliza::TContabiliza *DadosFolha = nullptr;

    // ---- modes
    bool Contabilizar = false; ///< the entries may be written
    bool InformarLcto = false; ///< a row came that has to be informed; the descendant turns it off again
    /// With either of them the earlier entries of an origin stay.
    bool Imposto = false, EhTotalizacao = false;
    bool ConsideraEstabAoAgrupar = false;
    TOnGravarRelacLctoCtb OnGravarRelacLctoCtb; ///< after each entry that was written, while its row is the current one

    // ---- results
    int QtdeLctosGravados = 0; ///< by the last write; after a failure, those that stayed
    int QuantidadeRegistros = 0, QuantidadeRegGer = 0;
    double ValorDiferenca = 0; ///< debits less credits, as ChecarDiferencaLcto found them
    QString Erro;              ///< the account that ChecarContasContabeis refused

    // ---- for the descendant and its callers
    bool TemErro = false, LancaGerencialGeral = false;
    QString MensagemErro, ChaveDadoNF;
    TnFraProgresso *FProgresso = nullptr;
    int64_t Seq = 0;
    QString ConfigSeq;

    nDMLctoCtb_U::TnDMLctoCtb &DMLcto();
    nDMLctoGer_U::TnDMLctoGer &DMLctoGer();
    nDMControleContabil_U::TnDMControleContabil &DMControleContabil();
    bool EhComplementar() const { return CodigoOperacao() != 0; }
    bool EhAnexo() const { return CodigoAnexo() != 0; }
    int64_t CodigoOperacao() const { return Numero("pComplementar"); }
    int64_t CodigoAnexo() const { return Numero("pAnexo"); }
    /// Which of the generators of an origin this run is: "O15", "A7" or "T0". Each has its own rows in the work tables.
    QString GetOrigemReg() const;

    // ---- the rows
    /// 1, 2, 3 …, anew with each company and origin.
    int64_t GetSeq();
    void InserirLcto(const TnRecLctoCtb &lancamento, bool gerencialAuto = false);
    /// Adds the entry that a line of a posting table calls for. A result below 0 goes to the other side.
    void InserirDaTabela(const TnClientDataSet &linha, int64_t conta, double valor, const QString &complemento);
    void InserirLctoGer(const TnRecLctoGer &gerencial) { DMLctoGer().Inserir(gerencial); }
    void LimparLcto();
    /// Joins a single-sided row with the only earlier one of its origin, history and value that lacks this side.
    void AgruparLcto();

    // ---- checks and completion
    bool ChecarContasContabeis();
    bool ChecarHistoricoCtb();
    bool ChecarDiferencaLcto();
    /// The parameters name an account for the rows that lack one, so that nobody is asked.
    virtual bool InformarContaAutomaticamente() { return contaCtbDebInformar != 0 || contaCtbCredInformar != 0; }
    /// Has the rows completed, all of them or those to be informed, and sets Contabilizar.
    virtual void ExibirLcto(bool soInformar);
    virtual void ProcessarSaldoContaInformar();
    /// The list keeps the first error of each origin.
    void RegistrarErro(const QString &chaveOrigem, const QString &mensagem);

    // ---- the database. Loading adds to the rows that are here, and answers whether there were any; writing leaves them here.
    /// Parks all rows in the work tables, in the place of those that this generator had there.
    void GravarTemp();
    bool CarregarTemp();
    /// GerarLcto, with what the person has typed into the same rows before they were left unfinished.
    void GerarERetomar();
    /// Parks the rows when the person has typed any of them.
    void GuardarDigitados();
    bool CarregarLctoDB();
    /// Whether the current origin has entries.
    bool ChecarLctoBD();
    /// Writes all rows in the place of their origins' earlier entries. Long runs commit now and then, but only between two
    /// origins, and only where a second run would replace what they wrote. What is written for the same origin right afterwards,
    /// in this run or by another of its generators, is added to it.
    virtual void GravarLctoDB();
    /// Deletes the entries of the current row's origin and establishment, unless it has just done so.
    virtual void LimparLctoDB();
    int64_t GetChaveLctoCtb(int64_t empresa);

    // ---- what a descendant supplies
    virtual void Inicializar();
    virtual void GerarLcto() {}
    virtual void AtualizarDadosNF() {}
    // The registered classes of its TnDMListaErro, TnDMLctoCtb and TnDMLctoGer.
    virtual QString GetClassDMErro() = 0;
    virtual QString GetClassDMCtb() = 0;
    virtual QString GetClassDMGer() = 0;
    virtual QString GetChaveOrigem() { return {}; }
    virtual QString GetOrigemLctoCtb() { return {}; }
    // The origin code and the date that loaded rows get.
    virtual QString GetCodigoOrigem() { return {}; }
    virtual TDateTime GetDataParam() { return {}; }
    virtual nDMControleEstab_U::TnDMControleEstab *GetControleEstab() { return nullptr; }
    virtual nDMControleContabil_U::TnDMControleContabil *GetDMControleContabil() { return nullptr; }

    void DataModuleCreate() override;
    /// Also reads whether new entries are candidates for reconciliation; until the first one they aren't.
    void Refresh() override;
    void ValidarDado() override;
    void Executar() override;
    void LimparParamsINI() override;

protected:
    /// Before an origin's entries are replaced: raises for those of a closed period, and tells which ones were reconciled.
    /// Answers whether there are any.
    bool ConferirAnteriores(int64_t empresa, int64_t estab, const QString &chaveOrigem);
    QString NumeroDcto; ///< of every entry that is written

    /// For further columns of LCTOCTB: override it with PrepararInsertLctoCtb({"CODIGOLOTECTB"}), and give each entry's value
    /// in RepassarCamposTemporariosAdicionais: InsertLctoCtb->Param("pCODIGOLOTECTB", lote).
    virtual void PrepararSQLInsertLctoCTB() { PrepararInsertLctoCtb({}); }
    virtual void RepassarCamposTemporariosAdicionais() {}
    void PrepararInsertLctoCtb(const QStringList &outrasColunas);
    std::optional<TnSQLPreparado> InsertLctoCtb; ///< during a write

private:
    class TnGravacao;
    int64_t Numero(const QString &parametro) const;
    bool UsaGerencial(int64_t estab);
    TnRecLctoCtb LerLancamento(const TnClientDataSet &linha, int64_t seq);
    /// For the entry with this sequence; without one, each row names its own.
    void CarregarGerenciais(TnClientDataSet &linhas, std::optional<int64_t> seq = {});
    int64_t ReservarChaves(int64_t empresa, int64_t quantas);

    QHash<QString, int64_t> sequencias;                ///< the last one of each company and origin
    std::map<int64_t, TnNumerosAdiante> chavesAdiante; ///< by company, for a run over many origins
    int64_t contaCtbDebInformar = 0, contaCtbCredInformar = 0;
    bool conciliarLctoCtb = false;

    /// The origin whose earlier entries were deleted last.
    struct TnOrigemLimpa {
        std::tuple<int64_t, int64_t, QString> Chave; ///< company, establishment and key
        QStringList Geradores;                       ///< that have written for it since
        int64_t Lancamento = 0;                      ///< one of their entries
        int64_t Desfeitas = 0;                       ///< the connection's count of rollbacks at that time
    };
    std::optional<TnOrigemLimpa> limpa;
    void ConferirOrigemLimpa();
};

}
