#pragma once
#include "nProximoCodigo.h"
#include "nUtilCache_U.h"

namespace nUtilProduto_U {

#define N_PRODUTO(COLUNA) \
    COLUNA(QString, REFERENPRODUTO) \
    COLUNA(int64_t, CODIGOGRUPOPRODUTO) \
    COLUNA(QString, DESCRPRODUTO) \
    COLUNA(QString, CODIGONCM) \
    COLUNA(QString, UNIDADEMEDIDA) \
    COLUNA(int, INDICADORTIPO) \
    COLUNA(TDateTime, DATAATUALIZACAO) \
    COLUNA(int, CODIGOUSUARIO) \
    COLUNA(QString, DNF) \
    COLUNA(QString, DNFDESCRUNIDMEDIDA) \
    COLUNA(int, DNFCODIGOESPEC) \
    COLUNA(double, DNFFATCONVUNIDMEDIDA) \
    COLUNA(int, DNFCAPACIDVOLUMETRICA) \
    COLUNA(double, DNFALIQIPI) \
    COLUNA(QString, DACON) \
    COLUNA(int, DACONTIPORECEITA) \
    COLUNA(QString, DACONCODIGOESPEC) \
    COLUNA(Variant, DACONALIQPISENT) \
    COLUNA(Variant, DACONALIQCOFINSENT) \
    COLUNA(Variant, DACONALIQPISSAI) \
    COLUNA(Variant, DACONALIQCOFINSSAI) \
    COLUNA(int, CSTENTRADA) \
    COLUNA(int, CSTSAIDA) \
    COLUNA(int, CSTCOFINSENTRADA) \
    COLUNA(int, CSTCOFINSSAIDA) \
    COLUNA(double, ALIQIPI) \
    COLUNA(double, ALIQICMS) \
    COLUNA(double, PERCREDUCAOICMS) \
    COLUNA(double, SUBSTTRIBUTARIA) \
    COLUNA(QString, CODBARRA) \
    COLUNA(QString, EXIPI) \
    COLUNA(QString, CODGEN) \
    COLUNA(QString, CODIGOCEST) \
    COLUNA(QString, CODIGONCMEXCPRB) \
    COLUNA(int64_t, CODLST) \
    COLUNA(QString, CODITEMIPM) \
    COLUNA(QString, CODENQIPI) \
    COLUNA(QString, CODSELOIPI) \
    COLUNA(QString, CLASSENQIPI) \
    COLUNA(QString, TIPOCREDITO, "4.3.07.00") \
    COLUNA(QString, TIPODEBITO, "4.3.05.00") \
    COLUNA(QString, TIPOCREDITOCOFINS, "4.3.07.00") \
    COLUNA(QString, TIPODEBITOCOFINS, "4.3.05.00") \
    COLUNA(QString, TIPOMEDICAMENTO) \
    COLUNA(QString, BASESUBSTTRIBUTARIA) \
    COLUNA(QString, VALORSUBSTTRIBUTARIA) \
    COLUNA(int, CODCOMB) \
    COLUNA(QString, CDANTITEM) \
    COLUNA(int64_t, CONTACTB) \
    COLUNA(QString, CONTACTBEFDDES) \
    COLUNA(QString, CONTACTBEFDREC) \
    COLUNA(QString, INCENTIVOFIS) \
    COLUNA(int, CODIGOPORTARIA)

/// A product for the writer. The DACON rates may be missing, which isn't the same as 0.
struct TProdutoRecord {
    N_RECORD(N_PRODUTO)
    /// A column by its name; an empty text when there is none.
    Variant ValorCampo(const QString &coluna) const;
};

/// The columns of a product that was found.
struct TMapProduto : TnMapa {
    N_CAMPO(CODIGOEMPRESA);
    N_CAMPO(CODIGOPRODUTO);
    N_PRODUTO(N_RECORD_CAMPO)
    N_CAMPO(IDTABINCID);
    N_CAMPO(IDTABINCIDGRUPO);
    N_CAMPO(IDTABINCIDMARCA);
};
#undef N_PRODUTO

/// The products of one company: finds them, adds and changes them.
///
///     auto &produtos = ControleProduto();
///     produtos.SetCodigoEmpresa(empresa);
///     if (produtos.EncontrarProduto(referencia))
///         cst = produtos.Produto().CSTENTRADA.AsInteger();
///
/// New and changed products are found like the others, and reach the database with Gravar() or when the company changes.
class TnUtilProduto {
public:
    TnUtilProduto();

    int64_t CodigoEmpresa() const { return codigoEmpresa; }
    /// Refuses a company that the company manager has no configuration for; then there is none.
    void SetCodigoEmpresa(int64_t codigo);
    int64_t CodigoEstab = 0; ///< whose state's ICMS rate is meant
    /// The company identifies its products by reference, never by code.
    bool UsaReferencia() const { return usaReferencia; }
    bool PermiteBuscaPorCodigo = false; ///< a code will do in spite of that, where no reference fits

    /// By reference or, where the company uses codes, by a code as text.
    bool EncontrarProduto(const QString &referencia);
    bool EncontrarProduto(int64_t codigo);
    /// The product in whose description a regular expression matches most often; letter case doesn't matter. When it matches
    /// nowhere, the product found before stays.
    bool EncontrarProdutoPorExpressao(const QString &expressao);

    /// The product found last; without one all columns are missing.
    const TMapProduto &Produto() const;
    /// Its rate in the establishment's state. The column ALIQICMS only says with which one it was registered.
    double GetAliqICMS() const;
    double ALIQICMS() const { return GetAliqICMS(); }
    int64_t GetCodigoProduto() const { return Produto().CODIGOPRODUTO.AsInteger(); }
    QString GetReferenProduto() const { return Produto().REFERENPRODUTO.AsString(); }
    int64_t GetCodigoGrupoProduto() const { return Produto().CODIGOGRUPOPRODUTO.AsInteger(); }
    QString GetDescrProduto() const { return Produto().DESCRPRODUTO.AsString(); }
    QString GetCodigoCN() const { return Produto().CODIGONCM.AsString(); }
    QString GetUnidadeMedida() const { return Produto().UNIDADEMEDIDA.AsString(); }
    int64_t GetIndicadorTipo() const { return Produto().INDICADORTIPO.AsInteger(); }
    TDateTime GetDataAtualizacao() const { return Produto().DATAATUALIZACAO.AsDateTime(); }
    int64_t GetCodigoUsuario() const { return Produto().CODIGOUSUARIO.AsInteger(); }
    QString GetDNF() const { return Produto().DNF.AsString(); }
    QString GetDNFDescrUnidadeMedida() const { return Produto().DNFDESCRUNIDMEDIDA.AsString(); }
    int64_t GetDNFCodigoEspec() const { return Produto().DNFCODIGOESPEC.AsInteger(); }
    double GetDNFFatConvUnidMedida() const { return Produto().DNFFATCONVUNIDMEDIDA.AsFloat(); }
    int64_t GetDNFCapacidVolumetrica() const { return Produto().DNFCAPACIDVOLUMETRICA.AsInteger(); }
    double GetDNFAliqIPI() const { return Produto().DNFALIQIPI.AsFloat(); }
    QString GetDACON() const { return Produto().DACON.AsString(); }
    int64_t GetDACONTipoReceita() const { return Produto().DACONTIPORECEITA.AsInteger(); }
    QString GetDACONCodigoEspec() const { return Produto().DACONCODIGOESPEC.AsString(); }
    Variant GetDACONAliqPISEnt() const { return Produto().DACONALIQPISENT.AsVariant(); }
    Variant GetDACONAliqCOFINSEnt() const { return Produto().DACONALIQCOFINSENT.AsVariant(); }
    Variant GetDACONAliqPISSai() const { return Produto().DACONALIQPISSAI.AsVariant(); }
    Variant GetDACONAliqCOFINSSai() const { return Produto().DACONALIQCOFINSSAI.AsVariant(); }
    int64_t GetCSTENTRADA() const { return Produto().CSTENTRADA.AsInteger(); }
    int64_t GetCSTSAIDA() const { return Produto().CSTSAIDA.AsInteger(); }
    int64_t GetCSTCOFINSENTRADA() const { return Produto().CSTCOFINSENTRADA.AsInteger(); }
    int64_t GetCSTCOFINSSAIDA() const { return Produto().CSTCOFINSSAIDA.AsInteger(); }
    double GetAliqIPI() const { return Produto().ALIQIPI.AsFloat(); }
    double GetPercReducaoICMS() const { return Produto().PERCREDUCAOICMS.AsFloat(); }
    double GetSubstTributaria() const { return Produto().SUBSTTRIBUTARIA.AsFloat(); }
    QString GetCodBarra() const { return Produto().CODBARRA.AsString(); }
    QString GetExIPI() const { return Produto().EXIPI.AsString(); }
    QString GetCodGen() const { return Produto().CODGEN.AsString(); }
    QString GetCodigoCest() const { return Produto().CODIGOCEST.AsString(); }
    QString GetCodigoNCMExcPrb() const { return Produto().CODIGONCMEXCPRB.AsString(); }
    int64_t GetCodLST() const { return Produto().CODLST.AsInteger(); }
    QString GetCodItemIPM() const { return Produto().CODITEMIPM.AsString(); }
    QString GetCodEnqIPI() const { return Produto().CODENQIPI.AsString(); }
    QString GetCodSeloIPI() const { return Produto().CODSELOIPI.AsString(); }
    QString GetClassEnqIPI() const { return Produto().CLASSENQIPI.AsString(); }
    QString GetTipoCredito() const { return Produto().TIPOCREDITO.AsString(); }
    QString GetTipoDebito() const { return Produto().TIPODEBITO.AsString(); }
    QString GetTipoCreditoCOFINS() const { return Produto().TIPOCREDITOCOFINS.AsString(); }
    QString GetTipoDebitoCOFINS() const { return Produto().TIPODEBITOCOFINS.AsString(); }
    QString GetTipoMedicamento() const { return Produto().TIPOMEDICAMENTO.AsString(); }
    QString GetBaseSubstTributaria() const { return Produto().BASESUBSTTRIBUTARIA.AsString(); }
    QString GetValorSubstTributaria() const { return Produto().VALORSUBSTTRIBUTARIA.AsString(); }
    int64_t GetCodComb() const { return Produto().CODCOMB.AsInteger(); }
    QString GetCDAntiItem() const { return Produto().CDANTITEM.AsString(); }
    int64_t GetContaCTB() const { return Produto().CONTACTB.AsInteger(); }
    QString GetContaCtbEFDDES() const { return Produto().CONTACTBEFDDES.AsString(); }
    QString GetContaCtbEFDREC() const { return Produto().CONTACTBEFDREC.AsString(); }
    QString GetIncentivoFis() const { return Produto().INCENTIVOFIS.AsString(); }
    int64_t GetCodigoPortaria() const { return Produto().CODIGOPORTARIA.AsInteger(); }
    QString GetIDTabIncid() const { return Produto().IDTABINCID.AsString(); }
    QString GetIDTabIncidGrupo() const { return Produto().IDTABINCIDGRUPO.AsString(); }
    int64_t GetIDTabIncidMarca() const { return Produto().IDTABINCIDMARCA.AsInteger(); }
    bool EhAliqPisEntNula() const { return Produto().DACONALIQPISENT.IsNull(); }
    bool EhAliqCofinsEntNula() const { return Produto().DACONALIQCOFINSENT.IsNull(); }
    bool EhAliqPisSaiNula() const { return Produto().DACONALIQPISSAI.IsNull(); }
    bool EhAliqCofinsSaiNula() const { return Produto().DACONALIQCOFINSSAI.IsNull(); }

    /// Back to the first values, but for the four CST.
    static void SetarValoresPadroesRecord(TProdutoRecord &produto);

    /// Answers the code: a new one, or that of the product that has the reference already.
    int64_t InserirProduto(const TProdutoRecord &produto);
    /// Changes columns of the product that has the record's reference, and answers whether it did. Empty values and 0 leave a
    /// column as it is.
    bool AlterarProduto(const TProdutoRecord &produto, const QStringList &colunas);
    /// The same with one text for each column, for the product found last.
    bool AlterarProduto(const QStringList &colunas, const QStringList &valores);
    /// Writes everything or, when a product is refused, nothing: the refusal is raised, and what was to be written is
    /// forgotten. A reference that another product took meanwhile is replaced by one that asks for its correction.
    void Gravar();

    int TotalRegistrosGravar = 0;    ///< products added
    int TotalRegistrosGravados = 0;  ///< those that were written
    int TotalRegistrosAlterados = 0; ///< changed ones that the last Gravar() wrote

    // For the registry, after it wrote the product with this reference.
    bool InserirRegisro(const QString &referencia);
    bool AtualizarRegistro(const QString &referencia);
    bool ExcluirRegistro(const QString &referencia);
    /// Forgets the company and its products, those that wait to be written too.
    void LimparDados();

private:
    VariantList Chave(const Variant &valor) const { return {codigoEmpresa, valor}; }

    int64_t codigoEmpresa = 0;
    bool usaReferencia = false;
    std::vector<VariantList> novos; ///< keys of the products that the last Gravar() added
    int alterados = 0;
    nUtilCache_U::TnRegistros produtos{"PRODUTO"};
    const TMapProduto &mapa = produtos.PegarMapper<TMapProduto>();
    TnProximoCodigoProduto proximoCodigo;
};

TnUtilProduto &ControleProduto();

}
