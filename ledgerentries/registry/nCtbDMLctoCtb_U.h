#pragma once
#include "nCtbDMRateio_U.h"
#include "nDMValorSaldoDebCred_U.h"
#include "nNumerosLctoCtb.h"
#include "nObservadorTabelas.h"
#include "nSugestoes.h"
#include <QMap>

namespace nCtbDMLctoGer_U {
class TnCtbDMLctoGer;
}
namespace nCtbDMLctoAtivDiferenc_U {
class TnCtbDMLctoAtivDiferenc;
}
namespace nCtbServicoLctoCtbExcluido_U {
class TnServicoLctoCtbExcluido;
}

namespace nCtbDMLctoCtb_U {

/// What the form shows beside each account.
enum TnTipoExibeTituloSaldo { teNenhum = 0, teAmbos = 1, teSaldo = 2, teTitulo = 3 };
/// Where a limited user's window comes from: the configuration as it was loaded, or the database as it is now.
enum TTipoFuncVerificaLimite { tfComCache, tfSemCache };
using TFuncVerificaLimite = std::function<bool(TDateTime)>;

/// What makes an entry a repetition of the one before.
struct TUltLctoCtb {
    int64_t CodigoEmpresa = 0;
    TDateTime DataLctoCtb;
    int64_t CodigoEstab = 0, ContaCtbDeb = 0, ContaCtbCred = 0;
    double ValorLctoCtb = 0;
    int64_t CodigoHistCtb = 0;
    QString Complemento, Origem;
    bool operator==(const TUltLctoCtb &) const = default;
};

struct TMapLctoCtb : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CHAVELCTOCTB);
    N_CAMPO(CODIGOLCTOPROG);
    N_CAMPO(CODIGOESTAB);
    N_CAMPO(CODIGOLOTECTB);
    N_CAMPO(DATALCTOCTB);
    N_CAMPO(TIPOLANCAMENTO);
    N_CAMPO(NUMERODCTO);
    N_CAMPO(CODIGOORIGLCTOCTB);
    N_CAMPO(CONTACTBDEB);
    N_CAMPO(CONTACTBCRED);
    N_CAMPO(CODIGOHISTCTB);
    N_CAMPO(COMPLHIST);
    N_CAMPO(COTACAOMOEDA);
    N_CAMPO(VALORLCTOMOEDA);
    N_CAMPO(VALORLCTOCTB);
    N_CAMPO(LCTOCONCILDEB);
    N_CAMPO(LCTOCONCILCRED);
    N_CAMPO(CODIGOUSUARIO);
    N_CAMPO(DATAHORALCTOCTB);
    N_CAMPO(CHAVEORIGEM);
    N_CAMPO(ORIGEMDADO);
    N_CAMPO(TRANSCTB);
};

/// The readable text of an automatic entry's CHAVEORIGEM; empty when the origin has none.
QString TextoChaveOrigem(const QString &origem, const QString &chave);
/// Makes the caches of the chart and the accounting options read again.
void LimparChavesSingletons();

/// The registry of accounting entries: for a person at its form, and in import mode for code, which is asked nothing. A post
/// writes the entry at once, and the database moves the balances.
///
/// Each section below has a source file of its own.
class TnCtbDMLctoCtb : public nCtbDMRateio_U::TnCtbDMMovimento, private TnObservadorTabelas {
public:
    TnCtbDMLctoCtb();
    ~TnCtbDMLctoCtb() override;

    TMapLctoCtb Lcto; ///< the current row

    bool PodeLancarGerencial = false, PodeLancarAtividade = false; ///< posts make splits; the form switches them on
    bool ApplyUpdatesManual = false;                               ///< the caller applies DMLctoGer's rows itself
    bool ControlarDiferenca = false;
    bool Automatico = false;    ///< rows are generated, not keyed
    bool AcessoMenu = true;     ///< false: the form closes after each post
    bool ModoAnalitico = false; ///< the analytic entry process drives it
    // For the SPED option, while the row doesn't say.
    int64_t CodigoEmpresaSPED = 0;
    TDateTime DataOpcaoSPED;

    // ---- configuration and automatic values
    void DataModuleCreate() override;
    void LimparChaveConfig() override;
    void ConfigurarAutoValor(TField *campo) override;

    /// That of the row, else the one that the registry was opened for.
    int64_t PegarCodigoEmpresa() const;
    void PegarConfigEmpresa(bool forcar = false);
    void PegarConfigAtividade(int64_t) { PegarConfigEmpresa(); }
    bool PegarConfigUsuario() const { return UsuarioLimitado(); }
    bool PegarConfigLctoExpurgo() { return EhOptanteIFRS(); }
    Variant PegarConfigPlano() const { return MascGrupos(); }
    TDateTime DataInicialExerc() { return Config().DataInicialExerc; }
    TDateTime DataFinalExerc() { return Config().DataFinalExerc; }
    bool UsaNumeroDcto() { return Config().UsaNumeroDcto; }
    bool UsaLote() { return Config().UsaLote; }
    bool UsaOrigemLctoCtb() { return Config().UsaOrigem; }
    bool UsaCentroCusto() { return Config().UsaCentroCusto; }
    bool UsaDifLancamento() { return Config().UsaDiferenca; }
    bool UsaAtividades() { return Config().UsaAtividades; }
    bool ExibirUltimosLancamentos() { return Config().ExibirUltimos; }
    TDateTime DataInicialCentroCusto() { return Config().InicioCentroCusto; }
    TDateTime DataInicialAtividades() { return Config().InicioAtividades; }
    TnTipoExibeTituloSaldo TipoExibeTituloSaldo() { return Config().Exibir; }
    bool EhOptanteIFRS() { return Config().IFRS; }
    bool EhOptanteFCONT();
    bool UsuarioLimitado() const { return !nCtbDMRateio_U::TemDireito("DireitoLctoCtb"); }
    // Imports know no selection.
    int64_t CodigoEmpresaSelecao() const { return Selecionado("CodigoEmpresa").AsInteger(); }
    TDateTime DataInicialSelecao() const;
    TDateTime DataFinalSelecao() const;
    /// It works on this period, whatever is chosen in the program. Set it before it opens or reads again.
    void EscolherPeriodo(TDateTime inicial, TDateTime final);
    /// Another period was chosen for all windows while this one has its own: it goes on with that one.
    void SeguirPeriodoEscolhido();
    bool FilialSelecionada() const { return Selecionado("CodigoEstab").AsInteger() != 0; }

    // The row's batch.
    bool PertenceLote() { return PegarConfigLote().Pertence; }
    TDateTime DataInicialLote() { return PegarConfigLote().Inicio; }
    TDateTime DataFinalLote() { return PegarConfigLote().Fim; }
    bool AlteracaoLote() { return PegarConfigLote().Aberto; }
    QString CodigoOrigLctoCtb() { return PegarConfigLote().Origem; } ///< that it imposes

    // ---- validation
    void ValidarDado() override;
    void ValidarModeloIFRS();
    bool ValidarContaVinculadaGrupoHisLcto() const;
    static QString GetDescricaoTipoLancamentoConta(const QString &tipo);
    void VerificarLimiteUsuario();
    void VerificaSeEstaDentroLimiteUsu(const TFuncVerificaLimite &dentro, TTipoFuncVerificaLimite tipo);
    bool EstaDentroDoLimiteUsu(TDateTime data) const;
    bool EstaDentroDoLimiteUsuCache(TDateTime data);
    QString GetMsgDataForaDoLimite(TTipoFuncVerificaLimite tipo);
    QString GetMsgDataForaDoLimiteDataAnterior(TDateTime anterior, TTipoFuncVerificaLimite tipo);

    /// An import sums each day's debits and credits; at its end ValidarImportacao refuses days that differ, and lists them.
    bool ConferirSaldoDoDia = false;
    TnListaMensagem *MsgImportacao = nullptr;
    bool ValidarImportacao() override;

    // ---- saving and deleting
    TnReconcileAction DoReconcileError(TnDelta &linha, const std::exception &erro) override;
    virtual void VerificarClose();
    /// Asks whether another module's entry may become one of accounting; raises for a user who may not decide that.
    bool AlterarChaveOrigem();
    QString TextoChaveOrigem() const
    {
        return nCtbDMLctoCtb_U::TextoChaveOrigem(Lcto.CODIGOORIGLCTOCTB.AsString(), Lcto.CHAVEORIGEM.AsString());
    }
    /// Whether the entry is linked to others in a rural producer's cash book.
    bool GetLancLCDPR() const;
    void ExibirLancamentoAnalitico();

    // ---- transactions, which companies with SPED or IFRS have: entries of one date and kind whose debits equal their credits
    bool PossuiSPED();
    bool GetPossuiSPED() { return PossuiSPED(); }
    bool UsaTransacao() { return PossuiSPED() || EhOptanteIFRS(); }
    int64_t TransacaoAtual() const { return transacao.Numero; } ///< 0 while none is open
    TnControleTransacao &ControleTransacao();
    int64_t GetNextTransacao();
    void CloseTransacao(bool verificar, bool perguntar);
    void CanCloseTransacao(bool inserindo);
    /// Of the row's transaction.
    bool PossuiDifTransacao() { return TemDiferenca(Lcto.TRANSCTB.AsInteger()); }
    void RefreshDifTransacao();
    void AtualizarCdsDifTransacao(double, double credito, double debito, int64_t numero)
    {
        Diferencas.AtualizarTransacao(numero, Data(), debito, credito);
    }
    void ConfigurarSPED() { ConfigurarCampo(nullptr); }
    void actCriarTransacao();
    void actContinuarTransacao();

    // ---- splits over cost centres and activities
    nCtbDMLctoGer_U::TnCtbDMLctoGer &DMLctoGer();
    nCtbDMLctoAtivDiferenc_U::TnCtbDMLctoAtivDiferenc &DMLctoAtiv();
    nCtbDMLctoGer_U::TnCtbDMLctoGer &CarregarLctoCtbGerencial();
    nCtbDMLctoGer_U::TnCtbDMLctoGer &CarregarContaDebGerencial(int64_t conta) { return CarregarGerencial(Debito, conta); }
    nCtbDMLctoGer_U::TnCtbDMLctoGer &CarregarContaCredGerencial(int64_t conta) { return CarregarGerencial(Credito, conta); }
    /// Whether the account calls for a split over cost centres on that day.
    bool VerificarContaRateio(int64_t empresa, TDateTime data, int64_t conta);
    bool ProcurarClassifRateio(const QString &classificacao);
    /// The whole percents that are configured for it.
    static int VerificarPorcentContaRateio(int64_t conta, int64_t empresa);
    /// With an account, not where the installation hides splits that are complete.
    void MostrarCadastroGerencial(int64_t conta = 0);
    /// Shows the rows of the side that the cost-centre registry has in hand.
    void AtualizarFiltroLctoGer();
    void ProcessarAtividades();
    void MostrarCadastroAtividade(const nCtbDMRateio_U::TInfoLctoCtb &lado, bool sozinho = false);
    nCtbDMRateio_U::TInfoLctoCtb GetInfoLctoCtb() const;
    // What the last post changed in an entry that was there.
    bool AlterouDataLancamento() const { return Alterou(&nDMValorSaldoDebCred_U::TnValoresLcto::Data); }
    bool AlterouContaDebito() const { return Alterou(Debito.Conta); }
    bool AlterouContaCredito() const { return Alterou(Credito.Conta); }
    bool AlterouValor() const { return Alterou(&nDMValorSaldoDebCred_U::TnValoresLcto::Valor); }
    void actLctoGerDebExecute() { AbrirGerencial(Debito); }
    void actLctoGerCredExecute() { AbrirGerencial(Credito); }
    void actLctoAtivDebExecute() { AbrirAtividades(Debito); }
    void actLctoAtivCredExecute() { AbrirAtividades(Credito); }

    // ---- fields: accounts, currency, histories and standard entries
    Variant MascGrupos() const;
    QString ProcurarApelido(const QString &apelido) const;
    bool ContaDePartidaDobrada(int64_t conta) const;
    bool UtilizaMoedaFuncional() const;
    int64_t GetTipoCotacaoMoeda() const;
    Variant CotacaoDoDia() const;
    void SugerirCotacaoMoeda();
    void LimparCamposMoedaFuncional();
    void AjustarLabelValorMoedaFuncional();
    void nClientDataSetCONTACTBDEBSetText(const QString &texto) { DigitarConta(Lcto.CONTACTBDEB.Field(), texto); }
    void nClientDataSetCONTACTBCREDSetText(const QString &texto) { DigitarConta(Lcto.CONTACTBCRED.Field(), texto); }
    /// The text of the row's standard history.
    QString GetHistorico() const;
    /// Standard entries are in use, and not by another registry that is open beside this one.
    bool UsaProgramados() const;
    void InserirLctoProg();
    void FocalizaCamposLctoPadrao();

    // ---- the form
    /// What its window does for it; each may be missing.
    struct {
        std::function<void()> Mostrar, MostrarListas, Ultimos, Pesquisar, Continuar;
    } Janela;
    nDMValorSaldoDebCred_U::TnDMValorSaldoDebCred Diferencas;
    nDMValorSaldoDebCred_U::TnListaLctoCtb nClientDataSetUlt; ///< the user's last entries
    nDMValorSaldoDebCred_U::TnDMLancamentoProgramado Programados;

    void AntesConfigurar(TnFormulario &form) override;
    void DepoisConfigurar(TnFormulario &form) override;
    void ConfigurarCampo(TField *campo) override;
    bool PodeAlterarEnabled(const TField &campo) const override;
    /// With the setting "EditLock", a stored entry takes no typing until "Alterar" is chosen, unless the form was opened for it.
    void CheckEditLock();
    void Refresh() override;
    void DoFormDestroy() override;

    /// An account's balance at the end of a day: "1.500,00 D".
    QString BuscarSaldo(int64_t estab, TDateTime data, int64_t conta);
    QString ExibeSaldoDeb() { return TextoSaldo(Debito); }
    QString ExibeSaldoCred() { return TextoSaldo(Credito); }
    QString ExibeTituloDeb() { return TextoTitulo(Debito); } ///< the account above it
    QString ExibeTituloCred() { return TextoTitulo(Credito); }
    /// A notice for the chosen company; mostly there is none.
    QString MsgInformacao() const;
    void CheckDifSaldo();
    void CarregarUltimosLctoUsuario();
    void GetUltimosLctosUsu() { CarregarUltimosLctoUsuario(); }
    void AtualizarGridLctosProgramados();
    void MostrarDiferenca() const;
    /// Leaves the row in hand, as a list's double click does: an insert is posted, an edit cancelled.
    void IrParaLancamento(int64_t chave);

    void actParticipanteExecute();
    void actRegistroQ100Execute() { MostrarCadastroRegistroQ100(); }
    void actDataLctoExtemp() { MostrarCadastroDataExtemp(); }
    void actNotaExplicaPeriodo();
    void actLctoCtbRelacFiscalSocietario();
    void actLctoAuto();
    void MostrarCadastroRegistroQ100();
    void MostrarCadastroDataExtemp();
    bool PodeMostrarCadastroDataExtemp() const { return PodeConfigurarVisual() && Lcto.CODIGOORIGLCTOCTB.AsString() == "XX"; }
    bool EhProdutorRural() const;

    // ---- for clients on the web
    struct TnWidget {
        QString Name, Texto, Valor;
        int Cor;
    };
    /// The debits, credits and difference of the row's day.
    std::vector<TnWidget> CheckSaldoPeriodo() const;
    struct TnDetalheWeb {
        QString Classe, Nome, Filtro, CamposDetalhe, CamposMestre;
    };
    std::vector<TnDetalheWeb> DetalhesWeb();
    QJsonObject PegarJsonConfigExtra() const override;
    QJsonObject PegarJsonConteudo() const override;

protected:
    void nClientDataSetAfterInsert() override;
    void nClientDataSetBeforeEdit() override;
    void nClientDataSetBeforePost() override;
    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterCancel() override;
    void nClientDataSetBeforeDelete() override;
    void nClientDataSetAfterDelete() override;
    void nClientDataSetAfterScroll() override { AtualizarGridLctosProgramados(); }
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &aplicado) override;

private:
    struct TnLado {
        const char *Campo, *Conciliado, *Nome, *ContaSintetica;
        int Natureza;
        int64_t nDMValorSaldoDebCred_U::TnValoresLcto::*Conta;
    };
    static const TnLado Debito, Credito;
    static std::array<TnLado, 2> Lados() { return {Debito, Credito}; }
    int64_t Conta(const TnLado &lado) const { return Campo(lado.Campo).AsInteger(); }
    TDateTime Data() const { return Lcto.DATALCTOCTB.AsDateTime(); }
    bool Inserindo() const { return nClientDataSet.State() == dsInsert; }
    bool PartidaDobrada() const { return Conta(Debito) != 0 && Conta(Credito) != 0; }
    /// It was opened for one entry.
    bool Individual() const { return !VerificaSelecaoManual.isEmpty(); }
    /// A person is there who can fill in further forms.
    bool ComPessoa() const { return PodeConfigurarVisual() || ModoAnalitico; }
    Variant Selecionado(const char *chave) const;
    QMap<QString, Variant> periodoProprio;
    bool editLock = false;
    Variant DaConta(int64_t conta, const char *colunas) const;
    template <class T> bool Alterou(T nDMValorSaldoDebCred_U::TnValoresLcto::*valor) const
    {
        return mudanca.Operacao == mudanca.Alteracao && mudanca.Antigo.*valor != mudanca.Novo.*valor;
    }

    struct TnConfigEmpresa {
        int64_t Empresa = 0;
        TDateTime DataInicialExerc, DataFinalExerc, InicioCentroCusto, InicioAtividades, DataOpcaoIFRS, InicioUsuario, FimUsuario;
        bool UsaOrigem = true, UsaNumeroDcto = true, UsaLote = true;
        bool UsaCentroCusto = false, UsaDiferenca = false, ExibirUltimos = false, UsaAtividades = false, IFRS = false;
        bool MostrarRateioCompleto = true;
        TnTipoExibeTituloSaldo Exibir = teNenhum;
        std::set<QString> GruposGerenciais;
        std::map<TDateTime, bool> SPED; ///< by the dates that were asked for
    };
    struct TnLote {
        int64_t Empresa = 0, Codigo = 0;
        bool Pertence = false, Aberto = true;
        TDateTime Inicio, Fim;
        QString Origem;
        bool UmDia() const { return Pertence && Inicio && Inicio == Fim; }
    };
    TnConfigEmpresa &Config();
    const TnLote &PegarConfigLote();
    void TabelaGravada(const QString &) override;
    void PreencherAutoValores(bool linhaToda);
    void NumerarChave();

    void ValidarRepeticao() const;
    void AvisarContas();
    void ValidarDatas();
    void ExigirPeriodoSelecionado();
    void ExigirPeriodoAberto(TDateTime data);
    int SituacaoExercicio(TDateTime data) const;
    void ValidarContasEValor() const;
    void ValidarLote();
    void ValidarTransacao() const;
    void ValidarOrigemFiscal();
    void ValidarIFRS();
    void ConfirmarSeTransacaoDifere(const char *coluna, const QString &aviso) const;
    VariantList JanelaUsuario(TTipoFuncVerificaLimite tipo);
    TUltLctoCtb Resumo() const;

    void CarregarValorDifeLctoCtb(nDMValorSaldoDebCred_U::TnDifLctoCtb::TnOperacao operacao);
    void AcompanharRateios() const;
    using TnChaveLcto = std::pair<int64_t, int64_t>; ///< company and key
    std::set<TnChaveLcto> VinculadosLCDPR() const;
    std::set<TnChaveLcto> OutrosDaTransacao() const;
    void ExigirLivres(const std::set<TnChaveLcto> &outros);
    bool DeOutroModulo() const { return !Lcto.CHAVEORIGEM.AsString().isEmpty() || Lcto.CODIGOORIGLCTOCTB.AsString() == "IM"; }
    void ExcluirLancamentosLCDPR();
    void ExcluirLancamentosTransacao();
    void AtualizarDatasTransacao() const;
    void GuardarExcluido(int64_t empresa, int64_t chave);
    void SomarDiaImportado();

    void NumerarTransacao();
    void NumerarTransacaoImportada();
    void AssumirTransacao(int64_t numero);
    void AcompanharTransacao();
    void ConferirDataDaTransacao();
    bool TemDiferenca(int64_t numero);
    bool TemOutrosNaTransacao(const QString &condicao = {}, const VariantList &valores = {}) const;
    bool VerificaAtualizarDatasTransacao();
    bool VerificaDeltarLancamentosTransacao();
    void DigitarTransacao(const QString &texto);

    nCtbDMLctoGer_U::TnCtbDMLctoGer &CarregarGerencial(const TnLado &lado, int64_t conta);
    nCtbDMRateio_U::TInfoLctoCtb Info(const TnLado &lado) const;
    void ProcessarGerenciais();
    void RatearSozinho(nCtbDMLctoGer_U::TnCtbDMLctoGer &rateio);
    void AbrirGerencial(const TnLado &lado);
    void AbrirAtividades(const TnLado &lado);
    static void MostrarModulo(TnDM &modulo);

    void LigarCampos();
    void LigarMoeda();
    struct TnMoeda {
        double Cotacao = 0, NaMoeda = 0, EmReais = 0;
        bool operator==(const TnMoeda &) const = default;
    };
    TnMoeda MoedaDaLinha() const;
    bool PodeDeixarAlteracao() const;
    void DigitarConta(TField &campo, const QString &texto);
    void DigitarChave(const QString &texto);
    void SairDaData();
    void SairDoLctoProg();
    QHash<QString, QString> ValoresDoHistorico(TDateTime data) const;
    void PreencherNomes();
    void PreencherComplemento(bool soVazias = false);
    QString FiltroContas();
    QString FiltroHistoricos() const;

    void CriarBotoes(TnFormulario &form);
    void ConfigurarBotoes();
    void ConfigurarEdicao();
    void AnotarContas();
    void AtualizarListas();
    /// Forgets the shown balances that an entry has moved.
    void AtualizarSaldo(const nDMValorSaldoDebCred_U::TnValoresLcto &valores);
    QString TextoSaldo(const TnLado &lado);
    QString TextoTitulo(const TnLado &lado);
    void OferecerConferencia();
    bool Procurar(int64_t chave);

    std::optional<TnConfigEmpresa> config;
    bool configVencida = false;
    std::optional<TnLote> lote;

    /// The transaction that is being keyed. Its date and kind are known once it has an entry.
    struct TnTransacaoAberta {
        int64_t Numero = 0;
        TDateTime Data;
        QString Tipo;
    } transacao;
    TnControleTransacao controleTransacao;

    // Of the row in hand.
    QString origemDaData;        ///< that its date has called for
    TDateTime dataDoComplemento; ///< when the names in its history were filled last
    TnMoeda moedaVista;          ///< when it came into edition, or when one of the three fields was left last
    TDateTime dataVista;         ///< the same of its date
    TnSugestoes sugestoes{*this};
    int64_t programaDaLinha = 0;                 ///< the standard entry that has filled it in
    std::optional<Variant> estabAntesDoPrograma; ///< where that one has its own
    int64_t chaveProvisoria = 0;                 ///< shown until the post takes one for good
    struct {
        int64_t Empresa = 0;
        TnNumerosAdiante Chaves{4}; ///< an import never loses more than a fourth
    } reserva;
    int64_t transacaoDoArquivo = 0; ///< what an imported number became
    nDMValorSaldoDebCred_U::TnDifLctoCtb mudanca;
    enum { Sozinho, ComTransacao, ComLivroCaixa } alcance = Sozinho; ///< which other entries go the same way

    std::optional<TUltLctoCtb> ultimo;
    bool inseriu = false;
    const TDateTime criacao = Now();
    std::map<std::tuple<int64_t, int64_t, TDateTime>, QString> saldos; ///< by account, establishment and day
    std::map<std::tuple<int64_t, int64_t, TDateTime>, std::pair<double, double>> diasImportados;

    TnDMPtr<nCtbDMLctoGer_U::TnCtbDMLctoGer> gerenciais;
    TnDMPtr<nCtbDMLctoAtivDiferenc_U::TnCtbDMLctoAtivDiferenc> atividades;
    std::unique_ptr<nCtbServicoLctoCtbExcluido_U::TnServicoLctoCtbExcluido> excluidos;
};

}
