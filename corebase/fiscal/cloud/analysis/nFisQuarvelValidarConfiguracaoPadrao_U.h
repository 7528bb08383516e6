#pragma once
#include "nFieldMapper.h"

class TBlockCommand;

namespace nFisQuarvel {

struct TRecConfiguracaoPadraoParam {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    int Configurar = 0;    ///< 0 the registry of products, else those of the establishment's entries in the period
    QString CodigoProduto; ///< for the registry: "93;95..100"
    QString CodigoPessoa;  ///< only carried
    TDateTime DataInicial, DataFinal;
};

/// "1" or "0"; empty when the service said nothing of the NCM.
struct RecDadosConfiguracaoNCM {
    QString PossuiCarac, PossuiTIPI, PossuiCest;
};

struct TMapDadosProduto : TnMapa {
    N_CAMPO(CODIGONCM);
    N_CAMPO(CODIGOPRODUTO);
};

/// Asks the data service which NCMs of a company's products have characteristics, exceptions of the TIPI and a CEST, and
/// keeps that for each product in AUDITORRELACPRODUTOCARAC. Nothing is written unless every batch was answered.
class TnFisQuarvelValidarConfiguracaoPadrao {
public:
    explicit TnFisQuarvelValidarConfiguracaoPadrao(const TRecConfiguracaoPadraoParam &parametros) : parametros(parametros) {}

    void ValidarConfiguracaoPadrao();

    // Its steps.
    void CriarListas();
    void CarregarDados();
    void ConsultarConfiguracaoPadrao();
    void SalvarConfiguracoes();
    void DestruirObjetos();

    static QString GetUrlPost();
    /// Tries three times.
    static void EnviarJSon(const QString &json, const QString &endereco, QString &resposta);
    /// The first word on an NCM stays.
    void AdicionarConfiguracaoNCM(const QString &resposta);
    static QString ValidarCampoConfiguracao(const QString &texto) { return texto == "True" ? "1" : "0"; }
    void CarregarRecordNCMConfiguracao(const QString &ncm, RecDadosConfiguracaoNCM &configuracao) const;

    QString GetSql() const { return parametros.Configurar == 0 ? GetSqlProduto() : GetSqlMov(); }
    QString GetSqlProduto() const;
    static QString GetSqlMov();
    VariantList GetParamsSql() const;
    static void GravarBanco(TBlockCommand &bloco);

private:
    void MontarLotes();
    const TMapDadosProduto &Produto() const { return produtos->PegarMapper<TMapDadosProduto>(); }
    // For the current product.
    QString GetSqlInsertOrUpdate(const RecDadosConfiguracaoNCM &configuracao) const;
    QString GetSqlInsert(const RecDadosConfiguracaoNCM &configuracao) const;
    QString GetSqlUpadate(const RecDadosConfiguracaoNCM &configuracao) const;

    const TRecConfiguracaoPadraoParam parametros;
    std::unique_ptr<TnClientDataSet> produtos;
    QStringList lotes;
    std::map<QString, RecDadosConfiguracaoNCM> configuracoes;
};

}
