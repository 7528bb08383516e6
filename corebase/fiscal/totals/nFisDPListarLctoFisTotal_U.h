#pragma once
#include "nFisDPListarLctoFis_U.h"
#include "nProcessoTotal.h"
#include "nUtilInclusao.h"
#include <array>

namespace nFisDPListarLctoFisTotal_U {

/// TipoImposto of lines and totals.
enum TnTipoImposto {
    tiICMS = 1,
    tiISS = 2,
    tiComum = 3,
    tiIPI = 10,
    tiFunRural = 11,
    tiCompl = 12,
    tiSubTribut = 13,
    tiPIS = 15,
    tiCOFINS = 16
};

/// Their labels and values, for a grid.
std::vector<std::pair<QString, QString>> NomesDosImpostos();

/// What the exempt and other amounts of a line by CFOP are made of, as tables and totals name it.
inline constexpr std::array ColunasDetalhe = {"IMPAPROVCRED", "ISENTAS",   "NAOTRIBUTADA", "PARCBASEREDUZ",
                                              "DIFERIDAS",    "SUSPENSAS", "SUBSTTRIBUT",  "OUTRAS"};
struct TnDadosImpostoDet {
    QString Origem;
    int64_t Imposto = 0, ChaveLcto = 0, CFOP = 0;
    double Aliquota = 0;
    std::array<double, ColunasDetalhe.size()> Valores{};
};

using TnFiltrarRegistroEvent = std::function<void(TnClientDataSet &cdsImposto, TnClientDataSet &cdsDocFiscal, bool &accept)>;

/// Lists the documents of a company's period with their tax lines, and totals these by one of twelve groupings.
///
///     auto listar = ExigirDMNovo<TnFisDPListarLctoFisTotal>("TnFisDPListarLctoFisTotal");
///     listar->Param("pCodigoEmpresa") = empresa; … listar->Param("pListarICMS") = "1"; listar->Param("pTipoTotal") = 4;
///     listar->Executar();
///     … listar->cdsTotal …
///
/// Origem is "A" for entries and "B" for exits. cdsTotal has a row for each origin, kind of tax, establishment and group; its sums
/// are not rounded. Tax substitution stands in it twice, without and with its operation. With pDetalharOrigem the rows whose
/// TipoRegistro isn't 0 repeat parts of the others.
class TnFisDPListarLctoFisTotal : public nFisDPListarLctoFis_U::TnFisDPListarLctoFis, public TnProcessoTotal {
public:
    // ---- results; with ControleDados only cdsTotal keeps its rows
    TnClientDataSet cdsDocFiscal, cdsImposto, cdsPISCOFINS, cdsFilial;
    TnClientDataSet cdsPessoa, cdsCFOP, cdsHistoricoFis; ///< those that were met

    // ---- what a run takes from the parameters; AntesExecutar may change it
    int64_t TipoTotal = 0, DetalharOrigem = 0, CampoAdicional = 0, ControleDados = 0;
    int64_t TipoPeriodo = 1, HoraInicial = 0, HoraFinal = 0; ///< any period but 1 goes by the time of keying, in minutes of the day
    bool ListarEntrada = false, ListarSaida = false;
    bool ListarICMS = false, ListarISS = false, ListarIPI = false, ListarFunRural = false, ListarComplementar = false;
    bool ListarSubsTribut = false, ListarPisCofins = false;
    bool ListarCFOP = false, ListarAgropecuario = false, ListarChaveLcto = false, ListarDadosPessoa = false, ListarHistorico = false;
    bool CalcularValorAdicional = false, UsaEstadoOrigemSaida = false, NaoUsaFinalidadeNormal = false, SomenteFrete = false;
    bool TotalizaDetalheCFOP = false, SimplesNacional = false, EhTotalIPISP = false, ApurarIPIDetProd = false;
    /// ICMS and ISS also count by the instalments that were first paid in the period. Give IndPagto with it, so that only cash sales
    /// count by their dates: without it all of the period do, and payments count for earlier ones.
    bool DeveCalcularRegimeCaixa = false;
    QString Especie, CodigoUsuario, IndPagto;
    void SetCalcularValorAdicional(bool sim) { CalcularValorAdicional = sim; }
    void SetEspecie(const QString &especie) { Especie = especie.toUpper(); }

    // ---- what no parameter sets
    bool ApuracaoImp = false; ///< takes the documents of the last run of this key; each run turns it off before AntesExecutar
    int SubstTribRS = 0;      ///< 1: only the tax substitution that is due to Rio Grande do Sul
    void setSubstTribRS(int valor) { SubstTribRS = valor; }
    TnFiltrarRegistroEvent OnFiltrarRegistro;
    TnFraProgresso &GetProgresso() { return FProgresso ? *FProgresso : Progresso(); }
    void SetProgresso(std::unique_ptr<TnFraProgresso> progresso) { FProgresso = std::move(progresso); }

    void DataModuleCreate() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void LimparParamsINI() override;
    void ValidarDado() override;
    void Executar() override;

    // ---- look-ups: Procurar… puts the cache on the row
    bool ProcurarPessoa(int64_t pessoa) { return cdsPessoa.FindKey({pessoa}) || CarregarPessoa(pessoa); }
    bool ProcurarHistoricoFis(int64_t historico) { return cdsHistoricoFis.FindKey({historico}) || CarregarHistoricoFis(historico); }
    bool ProcurarCFOP(int64_t estab, int64_t cfop);
    bool CarregarPessoa(int64_t pessoa)
    {
        CarregarPessoas({pessoa});
        return cdsPessoa.FindKey({pessoa});
    }
    /// Those that aren't in the cache yet: over a network each statement takes its time.
    void CarregarPessoas(const std::set<int64_t> &pessoas);
    bool CarregarHistoricoFis(int64_t historico);
    bool CarregarCFOP(int64_t estab, int64_t cfop);
    void CarregarFilial();
    /// 1 the establishment's own state or town, 2 another, 3 abroad; 0 where DetalharOrigem asks for neither.
    int PegarTipoRegistro(int64_t estab, const QString &estado, int64_t munic);

    // ---- filters
    bool ChecarProcessarPessoa() const;
    /// Whether the dataset's line counts; cdsDocFiscal stands on its document.
    bool ValidarFiltro(TnClientDataSet &linha);
    virtual void DoFiltrarRegistro(bool &accept);
    static bool ChecarCFOPTransporte(int64_t prefixo, const QString &origem);
    bool CheckInInclusionCache(const Variant &valor, const QString &lista, TnTipoInclusao tipo = ntiNumero);
    static QString MontarFiltroSQLEmpDataHoraLctoFis(const QString &alias, int64_t empresa, int64_t estab, TDateTime dataInicial,
                                                     TDateTime dataFinal, int64_t minutoInicial, int64_t minutoFinal,
                                                     const QString &coluna = {});
    /// Street vendors of Rio Grande do Sul have paid the tax when their goods left.
    bool DeveZerarValorConformeCfop(const QString &cfop, const QString &origem) const;
    double VerificarCfop(const QString &cfop, const QString &origem, double valor) const
    {
        return DeveZerarValorConformeCfop(cfop, origem) ? 0 : valor;
    }

    // ---- statements for the establishment in hand; documents are the exits
    QString GetSqlDoc(bool reduzido) const;
    QString GetSqlDocNormal(bool reduzido) const { return SQLDocumentos("SAI", reduzido); }
    QString GetSqlDocRegimeCaixa(bool reduzido) const;
    QString GetFiltrosDoc() const { return FiltrosDoc("SAI") + FiltroPagto("L"); }
    QString GetSQLCarregarICMSUnion(const QString &origem) const { return SQLLinhasDoRegime(origem, tiICMS); }
    QString GetSQLCarregarISSUnion(const QString &origem) const { return SQLLinhasDoRegime(origem, tiISS); }
    QString GetSQLCarregarICMS(const QString &origem) const { return SQLLinhas(origem, tiICMS); }
    QString GetSQLCarregarISS(const QString &origem) const { return SQLLinhas(origem, tiISS); }
    QString GetSQLCarregarICMSRegimeCaixa(const QString &origem) const { return SQLLinhasPagas(origem, tiICMS); }
    QString GetSQLCarregarISSRegimeCaixa(const QString &origem) const { return SQLLinhasPagas(origem, tiISS); }
    QString GetSqlIPI(const QString &origem) const { return ApurarIPIDetProd ? GetSQLCarregarIPISP(origem) : GetSQLCarregarIPI(origem); }
    QString GetSQLCarregarIPI(const QString &origem) const;
    QString GetSQLCarregarIPISP(const QString &origem) const;
    QString GetSqlFunrural(const QString &origem) const;

protected:
    // ---- the steps of a run, in their order
    void OrganizarDados();
    void PrepararFiltro();
    void ConfigurarIndexFieldNames() override;
    void GerarLctoEntradaDoc() { ListarDocumentos("A", SQLDocumentos("ENT", ControleDados != 0)); }
    void GerarLctoSaidaDoc() { ListarDocumentos("B", GetSqlDoc(ControleDados != 0)); }
    void GerarLctoEntrada() { ListarImposto("A"); }
    void GerarLctoSaida() { ListarImposto("B"); }
    void ListarImposto(const QString &origem);
    void CarregarICMS(const QString &origem) { CarregarICMSComSql(GetSQLCarregarICMSUnion(origem), origem); }
    void CarregarISS(const QString &origem) { CarregarISSComSql(GetSQLCarregarISSUnion(origem), origem); }
    void CarregarICMSComSql(const QString &sql, const QString &origem) { CarregarLinhas(sql, origem, tiICMS); }
    void CarregarISSComSql(const QString &sql, const QString &origem) { CarregarLinhas(sql, origem, tiISS); }
    void CarregarIPI(const QString &origem);
    void CarregarFunRural(const QString &origem);
    void CarregarCompl(const QString &origem);
    void CarregarSubTribut(const QString &origem);
    void CarregarPISCONFINS(const QString &origem);
    /// Details of one key add up.
    void AdicionarImpostoDet(const TnDadosImpostoDet &detalhe);
    bool ChecarFiltroIntegridade() const;
    void VerificarIntegridadeImp();
    void GerarTotal();
    void VerificarIntegridadeDoc();
    void DescartarDados();

    // ---- totals
    void TotalizarEstado();
    void TotalizarMunic();
    void TotalizarAliq() { Agrupar({"AliqImposto"}); }
    void TotalizarCFOP() { Agrupar({"CodigoCFOP"}); }
    void TotalizarPessoa() { Agrupar({"CodigoPessoa"}); }
    void TotalizarHistoricoFis() { Agrupar({"CodigoHistFis"}); }
    void TotalizarDataLctoFis() { Agrupar({"DataLctoFis"}); }
    void TotalizarPessoaNatureza() { Agrupar({"CodigoPessoa", "CodigoCFOP"}); }
    void TotalizarNaturezaEstadoAliq() { Agrupar({"CodigoCFOP", "SiglaEstadoOrigem", "AliqImposto"}); }
    void TotalizarModeloPessoaNaturezaUFOriUFDest();
    void TotalizarNaturezaUFOrigemAliqUFDestino() { Agrupar({"CodigoCFOP", "SiglaEstadoOrigem", "AliqImposto"}, false, true); }
    void TotalizarMunicUFOrigemUFDestino();
    /// The columns that all groupings have.
    void PrepararCDSTotal();
    /// By fields of the lines or of their documents. Kind 0 is all but complements and tax substitution.
    void Totalizar(const QStringList &campos, int tipoImposto);
    void TotalizarPisCofins(const QStringList &campos);
    void SincronizaDadosImposto();
    void SincronizaDadosPessoa();

private:
    struct TMapDocFiscal : TnMapa {
        N_CAMPO(Origem);
        N_CAMPO(ChaveLctoFis);
        N_CAMPO(CodigoEstab);
        N_CAMPO(CodigoPessoa);
        N_CAMPO(NumeroNF);
        N_CAMPO(DataLctoFis);
        N_CAMPO(SiglaEstadoOrigem);
        N_CAMPO(CodigoMunicOrigem);
        N_CAMPO(CodigoHistFis);
        N_CAMPO(Contribuinte);
        N_CAMPO(Cancelada);
        N_CAMPO(Flag);
    } doc;
    struct TMapImposto : TnMapa {
        N_CAMPO(Origem);
        N_CAMPO(ChaveLctoFis);
        N_CAMPO(DataLctoFis);
        N_CAMPO(CodigoCFOP);
        N_CAMPO(TipoImposto);
        N_CAMPO(ValorContabil);
        N_CAMPO(BaseImposto);
        N_CAMPO(AliqImposto);
        N_CAMPO(ValorImposto);
        N_CAMPO(IsentasImposto);
        N_CAMPO(OutrasImposto);
        N_CAMPO(ValorExValorAdicional);
        N_CAMPO(CodigoOperacaoFis);
        N_CAMPO(NumeroNF);
        N_CAMPO(Flag);
        N_CAMPO(NomePessoa);
        N_CAMPO(SiglaEstadoSubst);
        N_CAMPO(ValorFCPST);
        N_CAMPO(ValorSTDeduzido);
        N_CAMPO(CodigoEstab);
    } imposto;
    struct TnChaveExecucao {
        int64_t Empresa = 0;
        QString Estabs;
        TDateTime De, Ate;
        bool operator==(const TnChaveExecucao &) const = default;
    };
    struct TnSoma;
    using TnChaveDetalhe = std::tuple<QString, int64_t, int64_t, int64_t, double>;

    static QString Lado(const QString &origem) { return origem == "A" ? "ENT" : "SAI"; }
    void CriarDataSets();
    TnChaveExecucao Chave() const { return {CodigoEmpresa, Param("pCodigoEstab").AsString(), DataInicial, DataFinal}; }
    void Etapa(const QString &texto);
    void Avisar(const QString &texto) const;
    /// Calls it for each row, under the partial bar. It may move on by itself, and then answers true.
    void Percorrer(TnClientDataSet &linhas, const QString &texto, const std::function<bool()> &linha);
    void ParaCada(TnClientDataSet &linhas, const QString &texto, const std::function<void()> &linha);
    static QString DoLado(const char *texto, const QString &origem) { return QString(texto) + (origem == "A" ? " Entrada" : " Saída"); }
    void CarregarFiliais(bool comDocumentos);

    QString NoPeriodo(const QString &alias) const;
    QString Periodo(const QString &alias) const { return " where" + NoPeriodo(alias); }
    QString FiltroPagto(const QString &alias) const;
    /// The documents that don't count by their dates: those that IndPagto doesn't choose or, without it, those of other periods.
    QString FiltroOutroPagto(const QString &alias) const;
    QString FiltrosDoc(const QString &lado) const;
    QString ColunasDoc(const QString &lado, bool reduzido) const;
    QString SQLDocumentos(const QString &lado, bool reduzido) const;
    void ListarDocumentos(const QString &origem, const QString &sql);
    bool DefinirOrigem(bool entrada, const TField &estado, const TField &munic, bool comPessoas);

    /// " from … where …" of a child C of the documents L in the period. Without L, only a period by time asks for IndPagto.
    QString DasFilhas(const QString &origem, const char *filha, bool comDocumento, const QString &juncoes = {}) const;
    QString SQLLinhas(const QString &origem, int tipo) const;
    QString SQLLinhasPagas(const QString &origem, int tipo) const;
    QString SQLLinhasDoRegime(const QString &origem, int tipo) const;
    bool ComRegra(int tipo) const { return tipo == tiICMS && CalcularValorAdicional; }
    bool FinalidadeAceita(int64_t estab, int64_t cfop);
    bool NoFiltroCFOP(int64_t cfop) { return FFiltroCFOP.isEmpty() || CheckInInclusionCache(cfop, FFiltroCFOP); }
    void NovaLinha(const QString &origem, int tipo, int64_t chave, int64_t cfop);
    void CarregarLinhas(const QString &sql, const QString &origem, int tipo);
    std::unique_ptr<TnClientDataSet> LinhasPorCFOP(const QString &origem, bool comDocumento) const;

    bool AcharDocumento(const Variant &origem, int64_t chave);
    void CopiarDoDocumento();
    void MarcarDocumento();
    void Agrupar(const QStringList &campos, bool cfopAPedido = false, bool comDestino = false);
    int ClasseDaOrigem();
    void GravarSoma(const QStringList &campos, const VariantList &chave, const TnSoma &soma, int tipoRegistro);

    std::optional<double> FFiltroAliquota;
    QString FFiltroPessoa, FFiltroEstado, FFiltroMunic, FFiltroModelo, FFiltroCFOP, FFiltroCodigoOperacaoFis;
    bool ambulanteRS = false, pessoasCompletas = false, pisCofinsTotalizado = false;
    std::map<TnChaveDetalhe, TnDadosImpostoDet> FLstImpostoDet;
    QHash<QString, bool> cdsIncCache;
    std::map<std::pair<int64_t, int64_t>, std::optional<int64_t>> finalidades; ///< of this run; none for a CFOP that doesn't exist
    std::unique_ptr<TnClientDataSet> cdsOldDocFiscal;
    TnChaveExecucao anterior;
    std::unique_ptr<TnFraProgresso> FProgresso;
};

}
