#pragma once
#include "nArvoreNoForm.h"
#include "nAviso.h"
#include "nDMPowerParam.h"
#include "nFpaResultadosTotais.h"
#include "nFpaTipos.h"
#include "nMathParser.h"

namespace nFpaOCalculoINSSReceita_U {
class TnFpaOCalculoINSSReceita;
}

namespace nFpaDPListarFpaTotal_U {

class TnFpaDPListarFpaTotal;

/// The parameter pQuebra.
enum TnTipoQuebra { ntqEmpresa = 1, ntqFilial, ntqOrganograma, ntqRateio, ntqLocalContabil, ntqTipoAula };

struct TResultRegra {
    double ValorDouble = 0;
    QString ValorFormatado;
};

/// What the rule at work has asked of the totals. Each rule puts back what it found.
struct TnEstadoRegra {
    /// A test of the current rows.
    using TnTeste = bool (TnFpaDPListarFpaTotal::*)();

    double FTipo = 0;                    ///< the comparison: 1 by contract type, 2 by situation
    TnTeste FComparaMetodo = nullptr;    ///< rows that count; all without one
    TnTeste FComparaMetodoAux = nullptr; ///< a further test of tax rows
    QString FCodigoCompare;              ///< what the test compares with
    QString FCodigoCompareAux;           ///< "1" for the tax rows of the grouping's other periods
    QString FRegraExecutar, FCampoValor; ///< the formula or column that is added up
    double FValor = 0;                   ///< the sum so far
    bool FIgnorarBuffer = false;
};

/// The function "fpa" of the formulas: fpa(n), fpa(n, 1, contract type), fpa(n, 2, situation). 0 for a parser of another owner.
double fpaValorRegra(TnMathParser &parser, const TnExtendedArray &argumentos);

/// Adds up a calculated payroll by breaks. It writes nothing to the database. After a run, stand on the rows in question and ask:
///     totais.cdsQuebra.FindKey({quebra});
///     totais.ProcessarRegra("fpa(150)-fpa(152)").ValorFormatado
/// A total leaves all datasets where they were.
class TnFpaDPListarFpaTotal : public TnDMPowerParamInterno, public TnFpaResultadosTotais, public TnEstadoRegra, public IArvoreNoForm {
public:
    TnFpaDPListarFpaTotal();
    ~TnFpaDPListarFpaTotal() override;

    void DataModuleCreate() override;
    void npqPowerParamConfigurarFieldDef(TnpqParamItem item) override;
    void DepoisConfigurar(TnFormulario &form) override;
    TnClientDataSet &DadosDaArvore() override { return cdsQuebra; }
    void ValidarDado() override;
    void Executar() override;

    TResultRegra ProcessarRegra(const QString &regra);

    /// 1 takes the guides of debit forms 0 and 1; otherwise those that no later guide has taken over.
    int64_t ImprimirDebitoGPS = 0;
    /// What the rules missed since the run began. Showing it is the caller's matter.
    nAviso::TnAviso GerenteAviso;

    // ---- what the run has read
    int64_t CodigoEmpresa = 0, CodigoTipoCalc = 0, CodigoPerCalculo = 0;
    TDateTime Compet;
    int64_t Quebra = 0, NivelOrgan = 0, OrdernarFunc = 0, OrdernarEvento = 0;
    QString FieldsQuebra, FieldsQuebraProf; ///< a field for each level; the second with those of the class-type detail
    bool SepararProvDesc = false, DetalharTipoAula = false, ExibirFunc = true, ExibirTerc = true, ExibirOutEmp = true;
    TDateTime DataInicialFolha, DataFinalFolha, DataPgtoFolha;
    TDateTime DataFinalFolhaSit; ///< the day on which situations are told
    bool PeriodoCalculoEhAgrupador = false, PeriodoCalculoComplEhAgrupador = false;
    bool UtilRateio = false, UtilRateioGerencial = false, EmpOptaSimples = false, GPSPorOrganograma = false;
    QString HoraCent, ArredondaHoraCent;
    int64_t FolhaHoraDia = 0;
    void SetCodigoTipoCalc(int64_t tipo);

    // ---- breaks
    /// The break of the dataset's current row, made where it is missing; cdsQuebra stands on it.
    int64_t PegarIDQuebra(const TnClientDataSet &dados);
    /// From 1; -1 for a field that is no level.
    int PegarNivel(const QString &campo) const;
    /// The first groups of a classification; all of them for 0.
    static QString PegarClassif(const QString &classif, int64_t nivel);
    static QString ObterDescricaoFilial(int64_t empresa, int64_t estab);
    static QString ObterDescricaoOrganograma(int64_t empresa, int64_t estab, const QString &classif);
    /// Gives the columns of filters the aliases of the statements over contracts.
    static QString AJustarFiltroSQL(const QString &filtro);

    // ---- values of the current rows
    /// Whose contract type, position or establishment PegarValorCampo reads.
    nFpaTipos::TnTipoPessoa FTipoPessoa = nFpaTipos::ntpFuncionario;
    /// A column of the table's row that the current rows stand for; with "total", of the event of cdsCETotal. Missing without one.
    Variant PegarValorCampo(const QString &tabela, const QString &campo, bool total = false);
    /// The field at this position, over the events that pass the test: of the contract, or of the break.
    double TotalizarEvento(int indice) { return Totalizar(cdsCE, indice); }
    double TotalizarTotalEvento(int indice) { return Totalizar(cdsCETotal, indice); }
    /// The FGTS of the termination goes with that of the month.
    bool CalcularComoSefip(int regra);
    /// What the company's relief leaves of an employer's contribution.
    double CalcularPorOpcaoEmpresa(int64_t outEmp, double valor);
    int64_t PegarFuncSituacao() const;
    // Of the current payment to a third party.
    double PegarTercPgtoServValorBruto();
    double PegarTercPgtoServValorINSS();
    double PegarTercPgotServValorIRRetido();
    double PegarTercPgotServValorOutrosDesc();
    double PegarTercPgotServValorPensaoJud();
    double PegarTercPgotServValorContribTerc();
    double PegarTercPgotServValorISS();
    double PegarTercPgotServValorBaseGPS();
    /// The columns of the vacation provisions, over the contract's acquisition periods.
    double TotalizarProvisaoFerias(const QStringList &colunas);

    /// The text of the first acquisition period with receipts, on which cdsPeriodoAquis then stands; empty without one.
    QString ProcessarPeriodoAquis(QString (TnFpaDPListarFpaTotal::*texto)());
    QString PeriodoAquisitivoFerias();
    QString PeriodoAquisitivoDiasFerias();
    QString PeriodoAquisitivoDiasAbono();
    QString ReciboFeriasDiasAbono();

    /// The table of rates that the current break and guide pay by; 0 for none.
    int64_t PegaCodigoTabGps();
    /// Puts the shared record GPS on its rates at the first day of the payroll.
    void PreparaTabelaGPS();

    // ---- totals; they leave their result in FValor
    /// Of the current break and all below it.
    void ProcessarTotalQuebra(nFpaTipos::TnProcessarTipo tipo);
    /// Of the break's own row, which counts those below it already.
    void ProcessarTotalQuebraFuncSituacaoQtde();

    // ---- tests of the current event
    bool VerificaEventoProvento();
    bool VerificaEventoVantagem();
    bool VerificaEventoDesconto();
    bool VerificaEventoIRRFNormal();
    bool VerificaEventoIRRF13();
    bool VerificaEventoIRRFFerias();
    bool VerificaEventoIRRFLucro();
    bool VerificaEventoBaseCalcINSSNormal();
    bool VerificaEventoBaseCalcINSSNormalComFerias();
    bool VerificaEventoBaseCalcINSS13();
    bool VerificaEventoBaseCalcINSSFerias();
    bool VerificaEventoFGTSGFIP();
    bool VerificaEventoFGTSGFIPCompl();
    bool VerificaEventoFGTSGFIP13();
    bool VerificaEventoFGTSGRRF();
    bool VerificaEventoFGTSGRRF13();
    bool VerificaEventoPIS();
    bool VerificaEventoTotalPIS(); ///< that of cdsCETotal
    bool VerificaEventoTotalRescisao();
    bool VerificarEventoFerias();
    // … of the contract and its tax row
    bool VerificaDiretor();
    bool VerificaFuncionario() { return !VerificaDiretor(); }
    bool VerificaTipoContrato();
    bool VerificaSituacao();
    bool VerificaSituacaoIgual();
    bool VerificarFuncionarioDemitido();
    bool VerificaEhComplementar();
    // … of the payment
    bool VerificaCalcularIsencaoGPS();
    bool VerificaNaoProdutorRural();
    bool VerificaProdutorRuralTerceiro();
    bool VerificaProdutorRuralOutraEmpresa();
    bool VerificaNaoProdutorRuralOutraEmpresa() { return !VerificaProdutorRuralOutraEmpresa(); }
    // … of the situation's row
    bool VerificaSituacaoProvento() { return EhSituacao(1); }
    bool VerificaSituacaoVantagem() { return EhSituacao(2); }
    bool VerificaSituacaoDesconto() { return EhSituacao(3); }
    bool VerificaSituacaoOutros() { return EhSituacao(4); }
    bool VerificaSituacaoOutrosProventos() { return EhSituacao(5); }
    bool VerificaSituacaoOutrosDescontos() { return EhSituacao(6); }
    bool VerificaSituacaoQtde();
    // … of the union's debit
    bool VerificaContribuicaoSindical() { return EhDebitoSindical(9995); }
    bool VerificaContribuicaoAssistencial() { return EhDebitoSindical(9996); }
    bool VerificaContribuicaoConfederativa() { return EhDebitoSindical(9997); }
    bool VerificaMensalidadeSindical() { return EhDebitoSindical(9998); }

private:
    using TnCursor = std::unique_ptr<TnClientDataSet>;
    static constexpr int64_t Raiz = 1;

    // Parameters, periods and sources.
    void CarregarParametros();
    void MontarNiveis();
    void CarregarPeriodoCalculo();
    void CarregarPeriodo13ForaMes12();
    void CarregaEmpOptaSimples();
    void CarregarConfiguracaoEmpresa();
    void ProcessarRescisoes();
    void CarregaCursores();
    void CarregarRegistros();
    void CarregarAfastamentos();
    void CarregarRateios(const QString &selecao);
    void CarregarEventos(const QString &selecao);
    QString FiltroSelecao(const QString &periodos) const;
    QString AjustePerCalculoNormalCOMPerCalculo13ForaMes12() const;
    void LiberarCursores();

    // Breaks and what is rolled up in them.
    QString DescricaoQuebra(const QString &nivel, const QString &codigo, const TnClientDataSet &dados) const;
    void AcumularSituacao(int64_t quebra, int64_t situacao);
    void GravaSituacao(int64_t quebra, int64_t situacao);
    void GravaContrato(int64_t tipoContrato, int64_t quebra);
    void InserirCETotal();
    void InserirProvDesc();
    void ProcessarSindical();

    // Contracts: each step works for the current row of "contratos".
    bool PorRateio() const { return (Quebra >= ntqRateio && Quebra <= ntqTipoAula) || DetalharTipoAula; }
    int64_t Contrato() const;
    void ProcessarContratos();
    void ParaCadaContrato(TnClientDataSet &cursor, const std::function<void()> &acao);
    void ProcessarFuncPerCalculo();
    void ProcessarFuncPerCalculo13ForaMes12();
    bool VerificaLocal(int64_t contrato, TDateTime data) const;
    void IncluirContrato();
    int64_t TipoQuebraCaixa() const;
    void ProcessarSalario(TDateTime data);
    double PegarSalarioProf(TDateTime data, int64_t tipoAula) const;
    void ProcessarCargo(TDateTime data);
    void ProcessarEscala(TDateTime data);
    void ProcessarRescisao();
    void ProcessarPeriodoAquisitivo();
    void ProcessarProvisaoFerias();
    void ProcessarProvisao13();
    void ProcessarReciboFerias();
    void ProcessarAfastamento();
    void CopiarDoContrato(TnClientDataSet &origem, TnClientDataSet &destino);
    void ProcessarPlanoSaude() { CopiarDoContrato(*cPlanoSaude, cdsPlanoSaude); }
    void ProcessarPensaoJudicial() { CopiarDoContrato(*cPensaoJudicial, cdsPensaoJudicial); }
    /// The employee counts where the others are who share him, not at a place of his own.
    bool LocalPeloRateio() const { return (*contratos)["LOCALCTBRATEIO"].AsInteger() == 2; }
    bool EhDoRateio(int64_t outEmp, int64_t localCtb, int64_t tipoAula) const;
    void ParaCadaEvento(const std::function<void(TnClientDataSet &evento)> &acao);
    void ParaCadaImposto(TnClientDataSet &periodos, const std::function<void()> &acao);
    bool TemEventos();
    bool TemImpostos(TnClientDataSet &periodos);
    void ProcessarCalculoEvento();
    void InserirEvento(const TnClientDataSet &calculado);
    int64_t PegarCodigoSitEvento();
    void ProcessarImpostoCalculo(TnClientDataSet &periodos, bool complementar);

    // Payments and guides.
    void ProcessarTerceiroPgto();
    void CarregarCurTerceiroPgtoServico();
    int64_t InserirCdsTerceiro();
    void InserirCdsTercPgtoserv(int64_t quebra);
    bool AjustarKeyFieldCurTerceiroPgtoServ(int64_t servico);
    void TotalizarTercPgto(int64_t quebra);
    void ProcessarOutEmpPgto();
    int64_t InserirCdsOutEmp();
    void SetTipoGps(int64_t tipoCalculo);
    QString PegarTipoGPS(bool segundaParte) const;
    TnCursor LerGuias(const QString &periodos) const;
    void ProcessarGPS();

    // Totals.
    bool Passa() { return !FComparaMetodo || (this->*FComparaMetodo)(); }
    double Totalizar(TnClientDataSet &linhas, int indice);
    double SomarServicos(const std::vector<int64_t> &servicos);
    void ProcessarQuebra(int64_t quebra, nFpaTipos::TnProcessarTipo tipo);
    void SomarNaQuebra(nFpaTipos::TnProcessarTipo tipo);
    void SomarRegra();
    void ParaCadaQuePassa(TnClientDataSet &pessoas, const std::function<void()> &acao);
    void ParaCadaPagamento(const std::function<void()> &acao);
    void ProcessarTotalQuebraIC();
    bool ProcessarCausaDemissao();
    /// The kind of the contract's last leave, and whether it takes the whole month.
    std::pair<int64_t, bool> UltimoAfastamento();
    bool EhEvento(int64_t tipo) const;
    bool EhEstrutura(std::initializer_list<const char *> estruturas) const;
    bool EhSituacao(int64_t tipoEvento) const;
    bool EhDebitoSindical(int64_t imposto);
    int64_t Inteiro(const QString &tabela, const QString &campo) { return VarToIntDef(PegarValorCampo(tabela, campo)); }

    TnMathParser FMathParser;
    std::unique_ptr<nFpaOCalculoINSSReceita_U::TnFpaOCalculoINSSReceita> FCalcINSSReceita;

    QString FCodigoEstab, FCodigoOutEmp; // lists of codes
    // Conditions that begin with their "and", but for the first one.
    QString FFiltroEmpresa, FFiltroEstab, FFiltroFunc, FFiltroTerc, FFiltroOutEmp, FFiltroClassifOrgan, FFiltroCodigoTipoContr,
        FFiltroCodigoProfTipoAula, FFiltroPerCalculo, FFiltroPerCalculoAgrupado, FFiltroPerCalculoAgrupadoImpostoCalc,
        FFiltroPerCalculo13ForaMes12;
    QString FCodigosPerCalculos, FTipoGps; // lists too
    int64_t FTipoDctoCompl = 0;
    QStringList FNivelQuebra;

    TnCursor curPeriodoCalculo, curPeriodoCalculo13ForaMes12, curPeriodoCalculoCompoeCompl, curCfgEstabFpa, curTercPgtoServ, CurRescisoes,
        CurRescisaoAposPagamento13SalForaMes12;
    // These live for one run.
    TnCursor CurFuncPerCalculo, CurFuncPerCalculo13ForaMes12, CurRateio, CurCalculoEvento, CurCalculoRateio, cPlanoSaude, cPensaoJudicial,
        curOutraEmpEmp;
    TnClientDataSet *contratos = nullptr;
    std::map<int64_t, int64_t> FContaSituacao; ///< of the contracts that are not in situation 1
    std::set<int64_t> FTipoSituacaoQuebra;     ///< contracts that were counted in theirs
    std::set<int64_t> FContados;               ///< contracts that the total at work has counted
};

}
