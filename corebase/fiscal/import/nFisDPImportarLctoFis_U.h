#pragma once
#include "nArqRepositorios_U.h"
#include "nConfigParam_U.h"
#include "nDMRegraBaseCalculo_U.h"
#include "nFisContabilizacao.h"
#include "nFisControleChave.h"
#include "nFisImportarCadastros.h"
#include "nFisImportarComplementos.h"
#include "nFisImportarDocumentos.h"
#include "nFisSfuncoesNotaFiscal_U.h"
#include "nFisSincronizaVykServicoDecorrente_U.h"
#include "nProximoCodigo.h"
#include "nUtilConfigEFDContaCtb_U.h"

namespace nFisDPImportarLctoFis_U {

class TnFisDPImportarLctoFis;
class TnLinhaImportada;

struct TnTotalizacaoCDSGrav {
    QString NomeCDS; ///< without "cds"; empty for a dataset that had no rows
    int64_t RegistrosParaGravacao = 0, RegistrosGravados = 0;
};
struct TnTotalizacaoCDSGravArray {
    std::vector<TnTotalizacaoCDSGrav> ArrayTotais; ///< in the order of writing
    QString Mensagem;                              ///< empty unless everything was cancelled
    TnTreeNode *ItemEstab = nullptr;
};

struct TChaveUnidImob {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0, NumCadImob = 0;
    auto operator<=>(const TChaveUnidImob &) const = default;
};

enum TnTipoFormula { tfBaseCalculo = 0, tfReceita = 1 };
/// To which IPI column of a separated document an item's freight, insurance, expenses or discount go.
enum TnColocacaoIPI { ciNenhuma = 0, ciOutras = 1, ciIsentas = 2 };

/// A dataset of the engine, with the statement that writes it. Its name is its Caption. One that an importer declares the same
/// way is counted, written and cleared with the others: those named "cdsLctoFis…" are written in the order of declaration.
class TnTabelaImportada : public TnClientDataSet {
public:
    enum TnQuando { Sempre, ComSPED };
    TnTabelaImportada(TnFisDPImportarLctoFis &dono, const char *nome, const char *tabela = "", TnQuando quando = Sempre);

    const QString Tabela; ///< empty: the engine prepares no statement for it
    const TnQuando Quando;
    TnSQLDataSet Sql;
};
#define N_TABELA(nome, ...) \
    TnTabelaImportada nome { *this, #nome __VA_OPT__(, ) __VA_ARGS__ }

/// A node that messages go under, of the engine's own tree or of its caller's. A run clears the own tree as it begins; a node
/// that was set before is then made anew.
class TnItemMensagem {
public:
    explicit TnItemMensagem(TnListaMensagem &proprias) : proprias(proprias) {}
    TnItemMensagem &operator=(TnTreeNode *novo);
    TnItemMensagem &operator=(TnItemMensagem &outro) { return *this = static_cast<TnTreeNode *>(outro); }
    operator TnTreeNode *();
    TnTreeNode *operator->() { return *this; }

private:
    TnListaMensagem &proprias;
    TnTreeNode *item = nullptr;
    std::optional<int> limpezas; ///< of the own tree, when the node is there
    TnTipoMensagem tipo = ntMsgInformacao;
    QString texto;
};

/// Takes fiscal documents from an importer, one after another, and writes them all in one transaction.
///
/// 1. Set the company, the establishment, the period and the options; Executar().
/// 2. CriarEstruturaCDS for each dataset that will be filled, and load the first keys (CarregarChave…).
/// 3. For each document: set its state, with a key that no row uses yet; find its person; for each item find the product, set
///    CFOP and hand over the item and then its taxes; the other parts; the header last. A header that is separated by its IPI
///    leaves the key past the new documents.
/// 4. GravarRegistrosBD, and LimparClients before another run.
///
/// Only persons reach the database before step 4. What went wrong is in Mensagens, under ItemEstab.
class TnFisDPImportarLctoFis : public TnDMPowerParam {
    friend class TnTabelaImportada;
    static constexpr auto ComSPED = TnTabelaImportada::ComSPED;
    std::vector<TnTabelaImportada *> tabelas;

public:
    TnFisDPImportarLctoFis();

    // ---- what is written, in this order

    N_TABELA(cdsProduto, "PRODUTO");
    N_TABELA(cdsRelacProdutoFornec, "RELACPRODUTOFORNEC");
    N_TABELA(cdsCentroCusto, "CENTROCUSTO");
    N_TABELA(cdsLctoBem, "LCTOBEM");
    N_TABELA(cdsImpressoraFiscal, "", ComSPED); ///< it has its fields already; the importer prepares sqlImpressoraFiscal
    N_TABELA(cdsSPEDFis0450, "SPEDFIS0450", ComSPED);
    N_TABELA(cdsSPEDFis0460, "SPEDFIS0460", ComSPED);
    N_TABELA(cdsSPEDFIS0205, "SPEDFIS0205", ComSPED);
    N_TABELA(cdsProcesReferenc, "PROCESREFERENC", ComSPED);
    N_TABELA(cdsUnidadeImobiliaria, "EFDUNIDIMOBILIARIA");
    N_TABELA(cdsUnidadeImobVendida, "EFDUNIDIMOBVENDIDA");
    N_TABELA(cdsUnidadeImobCustoInc, "EFDUNIDIMOBCUSTOINC");
    N_TABELA(cdsUnidadeImobCustoOrc, "EFDUNIDIMOBCUSTOORC");
    N_TABELA(cdsLucroPresIncorpImobRet, "EFDINCORPIMOBRET");
    N_TABELA(cdsEFDF100DemaisDoc, "EFDF100DEMAISDOC");
    N_TABELA(cdsLctoFisEnt, "LCTOFISENT");
    N_TABELA(cdsLctoFisEntCFOP, "LCTOFISENTCFOP");
    N_TABELA(cdsLctoFisEntPisCofins, "LCTOFISENTPISCOFINS");
    N_TABELA(cdsLctoFisEntSubTribut, "LCTOFISENTSUBTRIBUT");
    N_TABELA(cdsLctoFisEntCompl, "LCTOFISENTCOMPL");
    N_TABELA(cdsLctoFisEntProduto, "LCTOFISENTPRODUTO");
    N_TABELA(cdsLctoFisEntRetido, "LCTOFISENTRETIDO");
    N_TABELA(cdsLctoFisEntDuplicata, "DUPLICATAENT");
    N_TABELA(cdsLctoFisEntDuplParcela, "DUPLICATAENTPARCELA");
    N_TABELA(cdsLctoFisEntSPEDC120, "LCTOFISENTSPEDC120");
    N_TABELA(cdsLctoFisEntProdSPEDC173, "LCTOFISENTPRODUTOSPEDC173", ComSPED);
    N_TABELA(cdsLctoFisSai, "LCTOFISSAI");
    N_TABELA(cdsLctoFisSaiCFOP, "LCTOFISSAICFOP");
    N_TABELA(cdsLctoFisSaiPisCofins, "LCTOFISSAIPISCOFINS");
    N_TABELA(cdsLctoFisSaiSubTribut, "LCTOFISSAISUBTRIBUT");
    N_TABELA(cdsLctoFisSaiCompl, "LCTOFISSAICOMPL");
    N_TABELA(cdsLctoFisSaiConFrete, "LCTOFISSAICONFRETE");
    N_TABELA(cdsLctoFisSaiProduto, "LCTOFISSAIPRODUTO");
    N_TABELA(cdsLctoFisSaiRetido, "LCTOFISSAIRETIDO");
    N_TABELA(cdsLctoFisSaiDuplicata, "DUPLICATASAI");
    N_TABELA(cdsLctoFisSaiDuplParcela, "DUPLICATASAIPARCELA");
    N_TABELA(cdsLctoFisSaiSPEDC160, "LCTOFISSAISPEDC160", ComSPED);
    N_TABELA(cdsLctoFisSaiProdSPEDC173, "LCTOFISSAIPRODUTOSPEDC173", ComSPED);
    N_TABELA(cdsLctoFisEntSPEDC113, "LCTOFISENTSPEDC113", ComSPED);
    N_TABELA(cdsLctoFisSaiSPEDC113, "LCTOFISSAISPEDC113", ComSPED);
    N_TABELA(cdsLctoFisEntCCusto, "LCTOFISENTCCUSTO");
    N_TABELA(cdsLctoFisSaiCCusto, "LCTOFISSAICCUSTO");
    N_TABELA(cdsLctoFisEntAnexoRS, "LCTOFISENTANEXORS");
    N_TABELA(cdsLctoFisSaiECF, "LCTOFISSAIECF");
    N_TABELA(cdsLctoFisSaiECFISSQN, "LCTOFISSAIECFISSQN");
    N_TABELA(cdsLctoFisSaiECFICMS, "LCTOFISSAIECFICMS");
    N_TABELA(cdsLctoFisSaiAnexoRS, "LCTOFISSAIANEXORS");
    N_TABELA(cdsLctoFisSaiRetidoPagamento, "LCTOFISSAIRETIDOPAGAMENTO");
    N_TABELA(cdsLctoFisEntProdutoProdep, "LCTOFISENTPRODUTOPRODEP");
    N_TABELA(cdsLctoFisSaiProdutoProdep, "LCTOFISSAIPRODUTOPRODEP");
    N_TABELA(cdsLctoFisEntCFOPDet, "LCTOFISENTCFOPDET");
    N_TABELA(cdsLctoFisEntDIFAL, "LCTOFISENTDIFAL");
    N_TABELA(cdsLctoFisSaiDIFAL, "LCTOFISSAIDIFAL");
    N_TABELA(cdsLctoFisSaiDetPessoaCupom, "LCTOFISSAIDETPESSOACUPOM");
    N_TABELA(cdsLctoFisSAISPEDC116, "LCTOFISSAISPEDC116", ComSPED);
    N_TABELA(cdsLctoFisENTSPEDC116, "LCTOFISENTSPEDC116", ComSPED);
    N_TABELA(cdsLctoFisSaiValorISS, "LCTOFISSAIVALORISS");
    N_TABELA(cdsLctoFisSaiSPEDC114, "LCTOFISSAISPEDC114", ComSPED);
    N_TABELA(cdsLctoFisEntSPEDC114, "LCTOFISENTSPEDC114", ComSPED);
    N_TABELA(cdsLctoFisSaiSPEDC111, "LCTOFISSAISPEDC111", ComSPED);
    N_TABELA(cdsLctoFisEntSPEDC111, "LCTOFISENTSPEDC111", ComSPED);
    N_TABELA(cdsLctoFisEntSPEDC191, "LCTOFISENTSPEDC191", ComSPED);
    N_TABELA(cdsLctoFisSaiSPEDC191, "LCTOFISSAISPEDC191", ComSPED);
    TnSQLDataSet &sqlProduto = cdsProduto.Sql, &sqlRelacProdutoFornec = cdsRelacProdutoFornec.Sql,
                 &sqlImpressoraFiscal = cdsImpressoraFiscal.Sql;
    TnSQLDataSet sqlProdutoUpd;

    // ---- working datasets

    N_TABELA(cdsLogs);    ///< what became of each document
    N_TABELA(cdsChave);   ///< old and new keys, for TrocaChave
    N_TABELA(cdsMascEst); ///< the masks of state registrations that were asked for
    N_TABELA(cdsProdutoBanco);
    // For the importers alone.
    N_TABELA(cdsDocFisReferenciado);
    N_TABELA(cdsIdentFiscal);
    N_TABELA(cdsRelacProdFornecSelecao);
    N_TABELA(cdsPessoa);
    N_TABELA(cdsPessoaBanco);
    N_TABELA(cdsPessoaClone);
    N_TABELA(cdsPessoaBancoClone);
    N_TABELA(cdsProdutoClone);
    N_TABELA(cdsProdutoBancoClone);
    /// The CFOPs that documents may have, in the order of establishment and code. Without it, those of the registry.
    std::unique_ptr<TnClientDataSet> curCFOP;
    std::unique_ptr<TnClientDataSet> curSpedFis0450, curSpedFis0460, curProcesReferenc, curPessoa, curProdutoBanco;
    std::unique_ptr<TnClientDataSet> cdsCentroCustoBanco, CdsTabImpRegra, cdsRelacProdutoFornecIgnora;
    TnClientDataSet *curProduto = nullptr; ///< stands on the current product

    const std::vector<TnTabelaImportada *> &Tabelas() const { return tabelas; }
    /// Opens the dataset empty, with the table's columns in their order. Amounts keep four decimals until they are written.
    void CriarEstruturaCDS(const QString &tabela, TnClientDataSet &dados, const QString &filtro = SemLinhas);
    static void CopiarEstruraCDS(const TnClientDataSet &origem, TnClientDataSet &destino);
    /// Takes away the rows of all datasets; without somenteDados, their filters too.
    void LimparClients(bool somenteDados);
    void DestruirCurSPED();
    void LimparVariaveis() { mascaraNCM.reset(); }

    // ---- settings

    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    void SetCodigoEmpresa(int64_t empresa) { CodigoEmpresa = empresa; }
    TDateTime DataInicial, DataFinal;
    int Movimento = 0; ///< 1: entries
    QString Arquivo;   ///< the source file or database
    bool IncluirPessoa = false, AlterarPessoa = false;
    QStringList AlterarPessoaCampos;
    int TipoPessoa = 0; ///< 3: the source knows persons by name
    bool IncluirProduto = false, SempreCriarNovoProduto = false, UsarReferencia = false;
    int64_t GrupoProduto = 0;
    int AlterarProduto = 0; ///< 1 or 2: existing products are changed, in these columns
    QStringList AlterarProdutoCampos;
    int64_t CodImpIRRF = 0, VarImpIRRF = 0;
    bool PermitirErro = false; ///< what can be written is, in spite of errors
    bool LogCompl = false;     ///< steps and rows go to files in the temporary folder
    bool DeletarAnteriores = false;
    bool DeveAvaliarChaveImportacao = false; ///< earlier imports are found by their access key too
    bool DetalharProduto = false, RelacionarProdutos = false;
    bool Contabiliza = false; ///< rows take the accounting table of their CFOP
    bool PossuiSPED = false;
    bool ImportarPisCofinsPelaConfig = false, UtilizaRelacPisCofinsTabSped = false;
    int64_t TabelaImportacao = 0; ///< whose formulas give the base and revenue of PIS and COFINS
    nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo *Regra = nullptr;
    int Banco = 0; ///< the source database: 0 Oracle, 2 SQL Server, anything else Firebird
    QString Servidor, Usuario, Senha;
    TnItemMensagem ItemEstab{Mensagens}, ItemPai{Mensagens}; ///< of the establishment, and of the current document
    bool EhMostrarMsgSucesso = false, TemArquivoNaPasta = false;
    nConfigParam_U::TnTipoImportacao TipoLocal = nConfigParam_U::TpIndefinido;

    // ---- the current document

    int64_t ChaveLctoFisEnt = 0, ChaveLctoFisSai = 0;
    static constexpr int64_t NaoEncontrada = -2, Falhou = -1;
    int64_t CodigoPessoaLctoFis = 0; ///< or NaoEncontrada, or Falhou
    int64_t CodigoPessoa() const { return CodigoPessoaLctoFis; }
    QString InscrEstadPessoaLctoFis;
    int64_t CodigoProdutoLctoFis = 0; ///< or Falhou
    int64_t CFOP = 0, CodigoSituacaoTrib = 0;
    TDateTime DataLctoFis;       ///< the date of an exit; the issue of an entry
    TDateTime DataLctoFisSaiEnt; ///< the date of an entry; the service of an exit
    TDateTime DataEntrada, DataLctoFisCanc;
    int64_t NFNumero = 0, NFNumeroFinal = 0;
    QString NFSerie, NFSubSerie, NFEspecie, ChaveOrigem;
    bool NotaCanc = false;
    int64_t CodigoImpFiscal = 0, CodigoReducaoZ = 0, CupomReducaoZ = 0;
    TDateTime DataLctoReducaoZ;
    QString ChaveOriReducaoZ;

    // ---- results

    bool TemErro = false; ///< the engine never clears it
    int64_t TotalRegistroDB = 0, TotalRegistrosCancelados = 0;

    // ---- for importers to override

    void Executar() override;
    // A TnColocacaoIPI, by the item's CST.
    virtual int ImportarFrete(int64_t) { return ciOutras; }
    virtual int ImportarSeguro(int64_t) { return ciOutras; }
    virtual int ImportarDesconto(int64_t) { return ciOutras; }
    virtual int ImportarOutrasDesp(int64_t) { return ciOutras; }
    /// Inside the transaction, after all rows.
    virtual void DepoisGravarRegistroBD() {}
    /// Adds the person or, with AlterarPessoa, changes the one that was just found. Answers the code.
    virtual int64_t InserirPessoa(TnInsPessoa pessoa, bool ehProdRural);
    /// After a search by federal registration: a rural producer's farm in another municipality is a person of its own.
    virtual void VerificarReinclusaoProdRural(TnInsPessoa pessoa);
    virtual void ProcessarLctos() {}
    virtual void PrepararListaRelacionamentoProdutoFornec() {}

    // ---- before the documents

    void CarregarChaveLctoFisEnt() { ChaveLctoFisEnt = ProximaChave("CarregarChaveLctoFisEnt", "LCTOFISENT", "CHAVELCTOFISENT"); }
    void CarregarChaveLctoFisSai() { ChaveLctoFisSai = ProximaChave("CarregarChaveLctoFisSai", "LCTOFISSAI", "CHAVELCTOFISSAI"); }
    void CarregarChaveLctoFisEntRetido()
    {
        FChaveLctoFisEntRetido = ProximaChave("CarregarChaveLctoFisEntRetido", "LCTOFISENTRETIDO", "CHAVELCTOFISENTRETIDO");
    }
    void CarregarChaveLctoBem() { FChaveLctoBem = ProximaChave("CarregarChaveLctoBem", "LCTOBEM", "CHAVELCTOBEM"); }
    void CarregarChaveReducaoZ() { CodigoReducaoZ = ProximaChave("CarregarChaveReducaoZ", "LCTOFISSAIREDUCAOZ", "CODIGOREDUCAOZ"); }
    void CarregarCupomReducaoZ() { CupomReducaoZ = ProximaChave("CarregarCupomReducaoZ", "LCTOFISSAIREDUCAOZ", "CUPOMINICIAL"); }
    void CarregarTabelaImportacao();
    void CarregarProdutoBanco();
    /// Without it, or when the company has no analytic cost centre, cost centres are not imported.
    void CarregarCentroCusto();
    void CarregarTabInfCompl();
    void CarregarObsLancFiscal();
    void CarregarProcesReferenc();

    // ---- the source database

    void ConectarOutro();
    std::unique_ptr<TnDMConexao> nSQLConnectionNovaConect() const;
    TnConfigBanco ConfigOutro() const;
    /// What runs once it is open.
    QStringList ComandosDaSessao() const;
    /// Without "inteiro" the rows are fetched as they are walked. The dataset must go before the engine does.
    std::unique_ptr<TnClientDataSet> ExecutarSQLOutro(const QString &sql, const Variant &parametros = {}, bool inteiro = true);

    // ---- messages and logs

    void RegistrarErro(const QString &texto);
    void RegistrarAdvertencia(const QString &texto) { MsgTree(ntMsgAviso, texto, ItemAtual()); }
    void RegistrarIncosistencia(const QString &texto) { MsgTree(ntMsgIncosistencia, texto, ItemAtual()); }
    /// Once for each CFOP and run.
    void RegistrarErroNatureza(int64_t cfop);
    /// Whether the establishment has the CFOP; it is an error when not.
    bool ValidarCfop(int64_t cfop);
    void GravarLog(const QString &texto);
    /// The table is "E" or "S". Codes: "A" no person, "B" cancelled, "C" entry, "D" withheld, "E" no items, "F" no CFOPs.
    void AddDocLog(const QString &tabela, const QString &codigo);
    static void cdsLogsTpTabGetText(TField &campo, QString &texto, bool exibir);
    static void cdsLogsLogGetText(TField &campo, QString &texto, bool exibir);

    // ---- persons. A search answers false also for one that exists and is to be changed: InserirPessoa does both.

    bool ProcurarPessoaCustom(const QString &inscrFederal, bool podeAlterar);
    bool ProcurarPessoaCustom(const QString &siglaEstado, const QString &inscrFederal, bool podeAlterar);
    /// By columns joined by ";". When it finds nobody the person before stays the current one, unless persons are changed.
    bool ProcurarPessoa(const QString &campos, const Variant &valores, bool podeAlterar);
    /// The person who stands for all unnamed takers of services in a state.
    bool ProcurarTomador(const QString &siglaEstado);
    /// Whether the person after the one found has this registration too.
    bool ExisteInscrFederalIgual(const QString &inscrFederal);
    QString GetMascInscrEstadual(const QString &siglaEstado);
    static QString MontarCGC(const QString &raiz, const QString &filial, const QString &dv);

    // ---- products and other registries

    /// Finds, adds or changes the product, which becomes the current one. When there is none, that is an error.
    bool ProcessarProduto(TnProdutoDados produto);
    /// One of this run's.
    void EditarProduto(const QString &referencia, const TnDadosEditarProduto &dados);
    TnRecInfoProdutoDacon GetInfoProdutoDacon();
    /// The first of each supplier, reference and CFOP counts.
    void ProcessarRelacProdutoFornec(const TnInsRelacProdutoFornec &relacao);
    void AdicionarRelacProdutoFornecIgnorarInserir(const TnInsRelacProdutoFornec &relacao);
    void ProcessarImpressoraFiscal(const TnInsImpressoraFiscal &impressora);
    /// Answers the code; 0 when cost centres are not imported.
    int64_t InserirCentroCusto(int64_t codigo, const QString &descricao);
    // These add a code that the company lacks.
    void ProcessarSpedFis0450(const QString &codigo, const QString &descricao);
    void ProcessarSpedFis0460(const QString &codigo, const QString &descricao);
    void ProcessarProcesReferenc(const QString &numero, int origem);
    void ProcessarSpedFis0205(int64_t produto, const QString &descricaoAnterior);

    // ---- exits

    void ProcessarLctoFisSai(const TnInsLctoFisSai &documento);
    void ProcessarICMSISSSai(const TnInsLctoFisSaiCFOP &imposto);
    /// An item whose product failed is left out.
    void ProcessarItemNFSA(const TnInsItemNFSA &item);
    void ProcessarPISCOFINSSai(const TnInsPisCofinsSai &imposto);
    void ProcessarValoresCFOPDevolucaoSai(TnInsPisCofinsSai &imposto, TField &tipoPis, TField &tipoCofins);
    /// Counts the record's Seq on, here and for entries.
    void ProcessarSubTributSai(TnInsSubTributSai &imposto);
    void ProcessarRetidosSai(const TnLctoFisSaiRetido &retido);
    void ProcessarLctoFisSaiRetidoPagamento(const TnLctoFisSaiRetidoPagamento &pagamento);

    // ---- entries

    void ProcessarLctoFisEnt(const TnInsLctoFisEnt &documento);
    void ProcessarICMSISSEnt(const TnInsLctoFisEntCFOP &imposto);
    void ProcessarLctoFisEntCFOPDet(const TnInsLCTOFISCFOPDET &detalhe);
    void ProcessarItemNFEN(const TnInsItensEnt &item);
    void ProcessarPISCOFINSEnt(const TnInsPisCofinsEnt &imposto);
    void ProcessarValoresCFOPDevolucaoEnt(TnInsPisCofinsEnt &imposto, TField &tipoPis, TField &tipoCofins);
    void ProcessarSubTributEnt(TnInsLctoFisEntSubTribut &imposto);
    void ProcessarRetidosEnt(const TnLctoFisEntRetido &retido);
    /// The ICMS credit of a fixed asset, from FDescrProduto, FValorTotal and FValorCreditoBem.
    void ProcessarLctoBem();

    // The rural contribution of the header just posted goes to the portal at once, whatever becomes of the write.
    void IntegrarLctoFunruralTolvena();
    void GerarServicoDecorrenteVyk();
    nFisSincronizaVykServicoDecorrente_U::TnFisSincronizaVykServicoDecorrente &ServicoDecorrenteVyk() { return servicoDecorrente; }
    void TratarRetornoSincronizacao(int64_t empresa, int64_t estab, const QJsonObject &retorno, const QString &mensagem, bool sucesso,
                                    const QJsonArray &erros);

    // ---- a document has one set of IPI columns: each further CFOP with IPI becomes a document of its own

    bool ApuraIPI() const;
    void SepararLancamentosIPIEnt() { SepararLancamentosIPI(entradas); }
    void SepararLancamentosIPISai() { SepararLancamentosIPI(saidas); }
    /// Gives another key to the rows that have these values in the first fields of the dataset's order.
    static void TrocaChaveLcto(TnClientDataSet &dados, const VariantList &valores, int64_t novaChave, const QString &campo);
    /// The current header is worth what the rows of a key and CFOP are; an empty CFOP means all.
    static void CorrigeValorContabil(TnClientDataSet &cabecalho, TnClientDataSet &porCFOP, int64_t chave, const QString &cfop);
    void CorrigeValorIPI(TnClientDataSet &cabecalho, TnClientDataSet &itens, int64_t chave);

    // ---- further records

    void ProcessarUnidadeImobiliaria(const TnInsUnidadeImobiliaria &unidade);
    void ProcessarUnidadeImobVendida(const TnInsUnidadeImobVendida &venda);
    void ProcessarUnidadeImobCustoInc(const TnInsUnidadeImobCustoInc &custo);
    void ProcessarUnidadeImobCustoOrc(const TnInsUnidadeImobCustoOrc &custo);
    void ProcessarLucroPresIncorpImobRet(const TnInsLucroPresIncorpImobRet &receita);
    void ProcessarEFDF100DemaisDoc(const TnInsEFDF100DemaisDoc &operacao);
    void ProcessarDuplicataEnt(const TnInsDuplicata &duplicata) { ProcessarDuplicata(entradas, duplicata); }
    void ProcessarDuplicataSai(const TnInsDuplicata &duplicata) { ProcessarDuplicata(saidas, duplicata); }
    void ProcessarDuplicataEntParcela(const TnInsDuplicataParcela &parcela) { ProcessarParcela(entradas, parcela); }
    void ProcessarDuplicataSaiParcela(const TnInsDuplicataParcela &parcela) { ProcessarParcela(saidas, parcela); }
    void ProcessarLctoFisEntCCusto(int64_t centro, double percentual)
    {
        ProcessarRateio(entradas, cdsLctoFisEntCCusto, centro, percentual);
    }
    void ProcessarLctoFisSaiCCusto(int64_t centro, double percentual) { ProcessarRateio(saidas, cdsLctoFisSaiCCusto, centro, percentual); }
    void ProcessarLctoFisEntCompl(const TnInsLctoFisComplementar &registro);
    void ProcessarLctoFisSaiCompl(const TnInsLctoFisComplementar &registro);
    void ProcessarLctoFisEntDifal(const TnInsLctoFisDifal &registro);
    void ProcessarLctoFisSaiDifal(const TnInsLctoFisDifal &registro);
    void ProcessarLctoFisEntProdutoProdep(const TnInsProdutoProdep &registro);
    void ProcessarLctoFisSaiProdutoProdep(const TnInsProdutoProdep &registro);
    void ProcessarSpedFisEntC111(const TnInsLctoFisSPEDC111 &registro);
    void ProcessarSpedFisSaiC111(const TnInsLctoFisSPEDC111 &registro);
    void ProcessarSpedFisEntC113(const TnInsLctoFisSPEDC113 &registro);
    void ProcessarSpedFisSaiC113(const TnInsLctoFisSPEDC113 &registro);
    void ProcessarSpedFisEntC114(const TnInsLctoFisSPEDC114 &registro);
    void ProcessarSpedFisSaiC114(const TnInsLctoFisSPEDC114 &registro);
    void ProcessarSpedFisEntC116(const TnInsLctoFisSPEDC116 &registro);
    void ProcessarSpedFisSaiC116(const TnInsLctoFisSPEDC116 &registro);
    void ProcessarSpedFisEntC120(const TnInsLctoFisEntSPEDC120 &registro);
    void ProcessarSpedFisSaiC160(const TnInsLctoFisSaiSPEDC160 &registro);
    void ProcessarSpedFisEntProdC173(const TnInsLctoFisProdSPEDC173 &registro);
    void ProcessarSpedFisSaiProdC173(const TnInsLctoFisProdSPEDC173 &registro);
    void ProcessarLctoFisSaiConFrete(const TnInsLctoFisSaiConFrete &registro);
    void ProcessarLctoFisSaiDetPessoaCupom(const TnInsLctoFisSaiDetPessoaCupom &registro);
    void ProcessarLctoFisSaiValorISS(const TnInsLctoFisValorISS &registro);
    void ProcessarFisSaiECF(const TnInsLctoFisSaiECF &registro);
    void ProcessarFisSaiECFICMS(const TnInsLctoFisSaiECFICMS &registro);
    void ProcessarFisSaiECFISSQN(const TnInsLctoFisSaiECFISSQN &registro);
    void ProcessarLctoFisEntAnexoRS(const TnInsLctoFisEntAnexoRS &anexo);
    void ProcessarLctoFisSaiAnexoRS(const TnInsLctoFisSaiAnexoRS &anexo);

    // ---- what the company has set, and small routines

    /// 1 ICMS, 2 ISS, 3 both.
    int GetTipoImposto(int64_t cfop) const;
    /// The CST that the CFOP imposes; 0 for none.
    int64_t GetCSTPisCofins(int64_t cfop) const;
    bool NaturezaApuraFunrural(int64_t empresa, int64_t cfop) const;
    /// Those of the company's regime at DataLctoFis.
    void PegarAliquotasPisCofinsOpcao(double &pis, double &cofins);
    QString TrazFormulaPisCofins(int64_t cst, TnTipoFormula tipo);
    nUtilConfigEFDContaCtb_U::TnEFDObterContaCtb &GetEFDObterContaCtb();
    static int64_t GetOpeFisEntSubTribut(int64_t cfop, const QString &siglaEstado);
    /// The last month of an asset's credit, which lasts five years (1), four (2) or one (3).
    static TDateTime CalcularDataLimite(TDateTime data, int tipo);
    static TDateTime DefinirVencimentoServicoDecorrente(int mes, int ano);
    static QString TirarZerosEsquerda(const QString &texto);

    // ---- the write

    /// Commits what is open, then writes everything or, after an error and without PermitirErro, nothing.
    TnTotalizacaoCDSGravArray GravarRegistrosBD(bool mostrarMensagens);
    void PrepararSQLs();
    /// Parameters stand in the order of the table's columns and take the fields of the same positions.
    void CriarSQLInsert(const QString &tabela, TnSQLDataSet &incluir, const QString &filtro = SemLinhas, const QStringList &alteraveis = {},
                        TnSQLDataSet *alterar = nullptr);
    /// Drops the rows of documents that have no header.
    void ValidarRegistroCabecalho();
    using TControleTrocaChave = nFisControleChave::TControleTrocaChave;
    TnTotalizacaoCDSGrav ProcessarCDS(TnClientDataSet &dados, TnSQLDataSet &comando, bool mostrar, TControleTrocaChave *chaves);
    TnTotalizacaoCDSGrav GravarCDSBanco(TnClientDataSet &dados, TnSQLDataSet &comando, bool mostrar, TControleTrocaChave *chaves,
                                        bool cancelarFaixa);
    bool ChaveRepetida(const TnClientDataSet &dados) const;
    /// Whether the refused row is done with; otherwise it is tried again.
    bool TratarErroBanco(const std::exception &erro, TnClientDataSet &dados, TnSQLDataSet &comando, TControleTrocaChave *chaves,
                         int64_t &gravados, int tentativa);
    static void LimparParamsSQLPreparado(TnSQLDataSet &comando) { std::ranges::fill(comando.Params, Variant()); }
    TnTotalizacaoCDSGrav GravarPessoaBanco(bool mostrar);
    /// Renumbers the dataset's second field by cdsChave.
    void TrocaChave(TnClientDataSet &dados);

    // ---- earlier imports: the same document from the first day of its month on, whoever wrote it

    void DeletarLctosAnteriores();
    void DeletarAnterioresLucroPresIncorpImobRet();
    void DeletarAnterioresEFDF100();
    void DeletarAnterioresLctoBem();
    void DeletarAnterioresLctoFisEntRetido();
    void DeletarAnterioresLctoFisEnt();
    void DeletarAnterioresLctoFisSai();
    void DeletarAnterioresAtividadeMobiliaria();
    /// After the write: the imported units whose sales have all gone.
    void DeletarAnterioresUnidadeMobiliaria();
    /// Another document refers to the one that was to be deleted.
    static bool EhErroReferenciaC113(const std::exception &erro);
    void ApresentarMensagemErroReferenciaC113(const TnClientDataSet &cabecalho);
    void ApresentarRecusa(const TnClientDataSet &cabecalho, const QString &motivo);
    // These take the current document, or the instalments of the current duplicate, out of the import.
    void RemoverLctoFisEntCursorErroC113() { RemoverDocumento(entradas); }
    void RemoverLctoFisSaiCursorErroC113() { RemoverDocumento(saidas); }
    void RemoverParcelasDuplicataLctoFisEnt(const TnClientDataSet &duplicata) { RemoverParcelas(entradas, duplicata); }
    void RemoverParcelasDuplicataLctoFisSai(const TnClientDataSet &duplicata) { RemoverParcelas(saidas, duplicata); }
    // By the position in Tabelas().
    bool EhCdsVinculadoLctoFisEnt(size_t posicao) const { return EhVinculado(entradas, *tabelas.at(posicao)); }
    bool EhCdsVinculadoLctoFisSai(size_t posicao) const { return EhVinculado(saidas, *tabelas.at(posicao)); }

protected:
    static constexpr const char *SemLinhas = "where CODIGOEMPRESA = -195";

    TnInsDadosAuxProduto FDadosAuxProd;
    int64_t FProdutoIncentivoFis = 0; ///< of the current product
    int64_t FChaveLctoBem = 0, FChaveLctoFisEntRetido = 0;
    QString FDescrProduto;
    double FValorTotal = 0, FValorCreditoBem = 0;
    nFisSfuncoes_U::TnProcurarNotaFiscalDB FProcurarNotaFiscalDB;

private:
    /// What entries and exits have alike.
    struct TnLado {
        TTipoMovimento Movimento;
        QString Sufixo, CampoChave, ChaveDuplicata;
        int64_t &Chave;
        const TDateTime &Data;
        TnTabelaImportada &Cabecalho, &PorCFOP, &Itens, &PisCofins, &Duplicatas, &Parcelas;
        std::vector<TnClientDataSet *> DoCFOP, DoItem; ///< what follows a CFOP, and an item, into a separated document
        QStringList DoDocumento;                       ///< amounts of the header that the separated documents share
    };
    const TnLado entradas{tmEntrada,
                          "ENT",
                          "CHAVELCTOFISENT",
                          "CODIGOEMPRESA;CODIGOPESSOA;CHAVEDUPLICATAENT",
                          ChaveLctoFisEnt,
                          DataLctoFisSaiEnt,
                          cdsLctoFisEnt,
                          cdsLctoFisEntCFOP,
                          cdsLctoFisEntProduto,
                          cdsLctoFisEntPisCofins,
                          cdsLctoFisEntDuplicata,
                          cdsLctoFisEntDuplParcela,
                          {&cdsLctoFisEntCFOP, &cdsLctoFisEntCFOPDet, &cdsLctoFisEntSubTribut, &cdsLctoFisEntCompl, &cdsLctoFisEntPisCofins,
                           &cdsLctoFisEntAnexoRS},
                          {&cdsLctoFisEntProdSPEDC173, &cdsLctoFisEntProdutoProdep},
                          {"BASECALCULOFUNRURAL", "VALORFUNRURAL"}};
    const TnLado saidas{tmSaida,
                        "SAI",
                        "CHAVELCTOFISSAI",
                        "CODIGOEMPRESA;CODIGOESTAB;CHAVEDUPLICATASAI",
                        ChaveLctoFisSai,
                        DataLctoFis,
                        cdsLctoFisSai,
                        cdsLctoFisSaiCFOP,
                        cdsLctoFisSaiProduto,
                        cdsLctoFisSaiPisCofins,
                        cdsLctoFisSaiDuplicata,
                        cdsLctoFisSaiDuplParcela,
                        {&cdsLctoFisSaiCFOP, &cdsLctoFisSaiSubTribut, &cdsLctoFisSaiCompl, &cdsLctoFisSaiPisCofins, &cdsLctoFisSaiAnexoRS},
                        {&cdsLctoFisSaiProdSPEDC173, &cdsLctoFisSaiProdutoProdep},
                        {"ACRESCIMOFINANCEIRO"}};

    void CriarDadosDeTrabalho();
    bool AlteraProdutos() const { return AlterarProduto == 1 || AlterarProduto == 2; }
    int64_t ProximaChave(const char *passo, const char *tabela, const char *campo);
    TnTreeNode *ItemAtual();
    void Passo(const QString &texto);
    QString DescreverEntrada() const;
    VariantList documentoDoLog; ///< of its last entry
    void IncluirCodigo(TnClientDataSet &existentes, TnClientDataSet &novos, const QString &codigo,
                       std::initializer_list<std::pair<const char *, Variant>> valores);

    bool AceitarPessoa(bool achou, bool podeAlterar);
    int64_t ProcurarProduto(const TnProdutoDados &produto);
    bool BuscarProduto(const VariantList &chave);
    void ConferirProduto(const TnProdutoDados &produto, const char *tipi);
    int64_t InserirProduto(const TnProdutoDados &produto);
    void PreencherProduto(TnLinhaImportada &linha, const TnProdutoDados &produto);
    bool CompararComExistente();
    const QString &MascaraNCM();
    int64_t GetCodigoCEST(const QString &numero);
    void VerificaConfiguracaoPadraoProduto();
    void VerificarTipoCreditoDebito();
    VariantList ChaveDaRelacao(const TnInsRelacProdutoFornec &relacao) const;

    /// Ties a row to the current document: company and key, and establishment and date where its table has them.
    void Vincular(TnLinhaImportada &linha, const TnLado &lado) const;
    template <class Registro>
    void Incluir(const TnLado &lado, TnClientDataSet &dados, const Registro &registro,
                 std::initializer_list<std::pair<const char *, Variant>> outros = {});
    template <class Registro> void PreencherCabecalho(TnLinhaImportada &linha, const TnLado &lado, const Registro &documento);
    template <class Registro> void SomarPorCFOP(const TnLado &lado, const Registro &imposto, double aliquota);
    template <class Item> void CarregarVariaveis(const Item &item);
    void SetVariavel(const char *nome, double valor);
    bool UsaFormulas() const { return Regra && TabelaImportacao > 0; }
    static constexpr const char *ColunasDoBem = "CODIGOEMPRESA;CODIGOESTAB;DESCRBEM;NUMERONF;DATALCTOFIS;CODIGOPESSOA;ESPECIENF;SERIENF";
    void IdentificarBens();
    void RemoverBens(int64_t entrada);
    void EsquecerBens();
    void ProcessarDuplicata(const TnLado &lado, const TnInsDuplicata &duplicata);
    void ProcessarParcela(const TnLado &lado, const TnInsDuplicataParcela &parcela);
    void ProcessarRateio(const TnLado &lado, TnClientDataSet &dados, int64_t centro, double percentual);
    void ProcessarC113(const TnLado &lado, TnClientDataSet &dados, const TnInsLctoFisSPEDC113 &referencia);
    template <class Registro> class TnPisCofins;

    void SepararLancamentosIPI(const TnLado &lado);
    std::vector<int64_t> CFOPsComIPI(const TnLado &lado);
    void MoverCFOP(const TnLado &lado, int64_t cfop, int64_t novaChave);
    std::vector<double> PesosDasPartes(const TnLado &lado, int64_t partes);

    void RemoverOrfaos(const TnLado &lado, const std::vector<TnClientDataSet *> &filhas, TnClientDataSet &complementos);
    int64_t ContarRegistros() const;
    void GravarTudo(bool mostrar, std::vector<TnTotalizacaoCDSGrav> &totais);
    void IgnorarRelacoes();
    void GravarLinha(TnClientDataSet &dados, TnSQLDataSet &comando, TControleTrocaChave *chaves, int64_t &gravados);
    int64_t AlterarProdutoNoBanco();
    int64_t AtualizarUnidadeImobiliaria();
    void RegistrarRecusa(const std::exception &erro, const TnClientDataSet &dados);
    void Concluir(bool mostrar);
    /// Why a document of this day isn't imported; empty when it is.
    QString PeriodoFechado(TDateTime data, bool duplicatas) const;
    void RecusarPeriodosFechados();
    void RecusarRepetidas();
    TFieldsWhere Anteriores(const TnLado &lado) const;
    QString MotivoParaManter(const TnLado &lado, TnClientDataSet &anteriores, nFisContabilizacao::TnContabilizacao &contabilizacao) const;
    void DesatualizarApuracoes();
    void DeletarDocumentos(const TnLado &lado);
    void RemoverDocumento(const TnLado &lado);
    static void RemoverParcelas(const TnLado &lado, const TnClientDataSet &duplicata);
    static bool EhVinculado(const TnLado &lado, const TnTabelaImportada &dados);

    QStringList arquivoLog;
    std::set<int64_t> cfopsComErro;
    std::set<std::pair<int64_t, int64_t>> produtosConferidos; ///< by company and code; each is warned of once
    std::set<TChaveUnidImob> unidadesImob;
    std::multimap<int64_t, TnClientDataSet::TBookmark> bensSemCabecalho; ///< by the key of their entry
    std::multimap<int64_t, TnClientDataSet::TBookmark> bensDaEntrada;    ///< all of them, by the same key
    std::multimap<int64_t, VariantList> bensCancelados;    ///< likewise, with the values of ColunasDoBem: credits that nothing replaces
    std::optional<std::pair<int64_t, QString>> mascaraNCM; ///< with its company
    std::map<std::pair<int64_t, TDateTime>, std::pair<double, double>> aliquotasDoRegime;
    QString classifCentroCusto;
    std::set<int64_t> centrosSinteticos;
    std::unique_ptr<TnClientDataSet> codigosCEST;
    TnProximoCodigoProduto proximoProduto;
    TnProximoCodigo proximaSequencia{"PESSOA", "SEQUENCIA"};
    nArqRepositorios_U::TnServicoMunicipalRepository servicosMunicipais;
    std::unique_ptr<nUtilConfigEFDContaCtb_U::TnEFDObterContaCtb> obterContaCtb;
    std::unique_ptr<nDMRegraBaseCalculo_U::TnDMRegraBaseCalculo> dmRegra;
    nFisSincronizaVykServicoDecorrente_U::TnFisSincronizaVykServicoDecorrente servicoDecorrente;
    std::vector<std::unique_ptr<TnDMConexao>> origens; ///< the last one is in use; datasets may still need the others
    TnFraProgresso *progressoGravacao = nullptr;
};

}
