#pragma once
#include "nProximoCodigo.h"
#include "nUtilCache_U.h"

namespace nUtilProduto_U {

#define N_PRODUTO(COLUNA) \
    COLUNA(QString, REFERENPRODUTO) \
    COLUNA(int64_t, CODIGOGRUPOPRODUTO) \
    COLUNA(QString, DESCRPRODUTO) \
    COLUNA(QString, CODIGONCM) COLUNA(QString, UNIDADEMEDIDA) COLUNA(int, INDICADORTIPO) COLUNA(TDateTime, DATAATUALIZACAO) \
        COLUNA(int, CODIGOUSUARIO) COLUNA(QString, DNF) COLUNA(QString, DNFDESCRUNIDMEDIDA) COLUNA(int, DNFCODIGOESPEC) \
            COLUNA(double, DNFFATCONVUNIDMEDIDA) COLUNA(int, DNFCAPACIDVOLUMETRICA) COLUNA(double, DNFALIQIPI) COLUNA(QString, DACON) \
                COLUNA(int, DACONTIPORECEITA) COLUNA(QString, DACONCODIGOESPEC) COLUNA(Variant, DACONALIQPISENT) \
                    COLUNA(Variant, DACONALIQCOFINSENT) COLUNA(Variant, DACONALIQPISSAI) COLUNA(Variant, DACONALIQCOFINSSAI) \
                        COLUNA(int, CSTENTRADA) COLUNA(int, CSTSAIDA) COLUNA(int, CSTCOFINSENTRADA) COLUNA(int, CSTCOFINSSAIDA) \
                            COLUNA(double, ALIQIPI) COLUNA(double, ALIQICMS) COLUNA(double, PERCREDUCAOICMS) \
                                COLUNA(double, SUBSTTRIBUTARIA) COLUNA(QString, CODBARRA) COLUNA(QString, EXIPI) COLUNA(QString, CODGEN) \
                                    COLUNA(QString, CODIGOCEST) COLUNA(QString, CODIGONCMEXCPRB) COLUNA(int64_t, CODLST) \
                                        COLUNA(QString, CODITEMIPM) COLUNA(QString, CODENQIPI) COLUNA(QString, CODSELOIPI) \
                                            COLUNA(QString, CLASSENQIPI) COLUNA(QString, TIPOCREDITO, "4.3.07.00") \
                                                COLUNA(QString, TIPODEBITO, "4.3.05.00") COLUNA(QString, TIPOCREDITOCOFINS, "4.3.07.00") \
                                                    COLUNA(QString, TIPODEBITOCOFINS, "4.3.05.00") COLUNA(QString, TIPOMEDICAMENTO) \
                                                        COLUNA(QString, BASESUBSTTRIBUTARIA) COLUNA(QString, VALORSUBSTTRIBUTARIA) \
                                                            COLUNA(int, CODCOMB) COLUNA(QString, CDANTITEM) COLUNA(int64_t, CONTACTB) \
                                                                COLUNA(QString, CONTACTBEFDDES) COLUNA(QString, CONTACTBEFDREC) \
                                                                    COLUNA(QString, INCENTIVOFIS) COLUNA(int, CODIGOPORTARIA)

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
    bool todosAqui = false;         ///< the whole company was read
    std::vector<VariantList> novos; ///< keys of the products that the last Gravar() added
    int alterados = 0;
    nUtilCache_U::TnRegistros produtos{"PRODUTO"};
    const TMapProduto &mapa = produtos.PegarMapper<TMapProduto>();
    TnProximoCodigoProduto proximoCodigo;
};

TnUtilProduto &ControleProduto();

}
