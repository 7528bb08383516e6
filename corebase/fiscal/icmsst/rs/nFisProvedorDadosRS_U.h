#pragma once
#include "nBlockCommand.h"
#include "nProgresso.h"

// Where Rio Grande do Sul's statement of restitution and complement gets its data.
namespace nFisRepositorioRessarcComplemRS_U {

using InProgresso = TnFraProgresso;

/// The month's items of each record. Parameters: company, establishment, first and last day.
class TnGeradorSql {
public:
    static QString GetSQLC180();
    /// For one product there follow its code and the first and last day of the returned exits.
    static QString GetSQLC181(bool umProduto);
    static QString GetSqlC181Joins();
    static QString GetSqlC181Where(bool umProduto);
    /// For one item its key and sequence take the place of the days, and any model or CFOP will do.
    static QString GetSqlC185(bool umItem);
    static QString GetSqlC185Joins();
    static QString GetSqlC185Where(bool umItem);
    static QString GetSQLC186();
};

class TnGNREMotivoUtils {
public:
    // Conditions for the returns of sales and of purchases.
    static QString MontarFiltroCFOPEnt(const QString &alias);
    static QString MontarFiltroCFOPSai(const QString &alias);
    /// Runs all blocks in one transaction and empties them; after a failure they still have their commands.
    static void GravarBanco(const std::vector<TBlockCommand *> &blocos, InProgresso *progresso);
};

/// The inventories of goods under ST: of each month the first that a product has.
class TnControleInventario {
public:
    TnControleInventario(int64_t empresa, int64_t estab) : empresa(empresa), estab(estab) {}
    /// Cds() then stands on the product's row.
    bool Procurar(int64_t produto, TDateTime data);
    TnClientDataSet &Cds() const { return *atual; }

private:
    int64_t empresa, estab;
    TnClientDataSet *atual = nullptr;
    std::map<TDateTime, std::unique_ptr<TnClientDataSet>> meses;
};

/// Reads each month once and keeps it, for one load. The datasets that it answers stay its own.
class TnProvedorDados {
public:
    /// Its C180 and C186 rows get the columns of the two datasets.
    TnProvedorDados(int64_t empresa, int64_t estab, const TnClientDataSet &modeloC180, const TnClientDataSet &modeloC186);

    int64_t CodigoEmpresa() const { return empresa; }
    int64_t CodigoEstab() const { return estab; }
    TnControleInventario &ControleInv() { return inventario; }
    /// The returns of sales whose stock values are known by now, by CHAVELCTOFIS;SEQ.
    TnClientDataSet &CdsC181() { return devolucoes; }
    /// The stock values of exits, by CHAVELCTOFISSAI;SEQ.
    TnClientDataSet &CdsCacheC185() { return cache; }

    // The rows of a date's month: computed, or as the queries give them.
    TnClientDataSet &CarregarCdsC180(TDateTime data);
    TnClientDataSet &CarregarCdsC186(TDateTime data);
    TnClientDataSet &CarregarCdsC181Banco(TDateTime data);
    TnClientDataSet &CarregarCdsC185Banco(TDateTime data);
    /// A cursor of its own over one of these datasets, with the rows of one product only. Good until the next call for it.
    TnClientDataSet &DoProduto(TnClientDataSet &dados, int64_t produto);
    /// A copy of the month's returns of a product whose exit lies before the date.
    std::unique_ptr<TnClientDataSet> ConsultarC181Novos(int64_t produto, TDateTime data);

    /// Whether a file "gerar.log.c185" lay beside the program when the load began.
    bool DeveGerarLog() const { return gerarLog; }
    void RegistrarLogCalculo(int nivel, const QString &chave, const QString &descricao, std::optional<double> valor = {});
    void SalvarLog();

private:
    using TnMeses = std::map<TDateTime, std::unique_ptr<TnClientDataSet>>;
    std::unique_ptr<TnClientDataSet> Consultar(const QString &sql, TDateTime data) const;
    void CalcularC180(const TnClientDataSet &item, TnClientDataSet &linha);
    void CalcularC186(const TnClientDataSet &item, TnClientDataSet &linha);

    int64_t empresa, estab;
    const TnClientDataSet &modeloC180, &modeloC186;
    TnControleInventario inventario;
    TnClientDataSet devolucoes, cache;
    TnMeses c180, c186, c181Banco, c185Banco;
    std::map<const TnClientDataSet *, TnClientDataSet> porProduto, c180PorItem;

    bool gerarLog;
    std::map<QString, QStringList> log; ///< the lines of each key
    int linhasDoLog = 0, arquivoDoLog = 1;
};

struct TnValoresC185 {
    double ValorOP = 0, ValorST = 0; ///< own ICMS and ICMS-ST of a unit in stock
    QString GetDescr() const;
};

/// The stock values of an exit's item: since 2021 the average of the inventory and the month up to its day, before that those
/// of the last entry. Each item is computed once for a provider.
class TnProcessadorValoresC185 {
public:
    explicit TnProcessadorValoresC185(TnProvedorDados &provedor) : provedor(provedor) {}
    /// Both are 0 for an item that doesn't exist.
    TnValoresC185 Exec(int64_t chave, int64_t seq);

private:
    struct TnItem {
        int64_t Chave = 0, Seq = 0, Produto = 0, Numero = 0;
        TDateTime Data;
        double Aliquota = 0;
    } item;
    struct TnImposto;

    bool CarregarDadosItem();
    TnValoresC185 ProcessarPosterior2021();
    TnValoresC185 ProcessarAnterior2021();
    void CarregarCdsC181();
    double CalcularMedia(const TnImposto &imposto);
    double CalcularParte(const TnImposto &imposto, int parte);
    QString GetKeyItem() const;
    void AddLog(int nivel, const QString &descricao, std::optional<double> valor = {});

    TnProvedorDados &provedor;
    TDateTime ultimoMes; ///< of the item before
    std::unique_ptr<TnClientDataSet> FCdsLctoAnterior2021;
};

// ---- what the records have in common

double Round6(double valor);
/// The factor of a conversion; 1 without one.
double Fator(const TField &campo);
/// The unit of that quantity: the product's own where the item was converted.
QString UnidadeConvertida(const TnClientDataSet &item);
/// The quantity of a query's item in the converted unit.
double QuantidadeConvertida(const TnClientDataSet &item);
/// Fills a new row with what tells its record, document and product. Exits are operation 1.
void Identificar(TnClientDataSet &linha, const char *registro, bool saida, const TnClientDataSet &item);
/// A date and, where the dataset has that column, the same as "ddmmyyyy".
void GravarData(TnClientDataSet &linha, const QString &coluna, const TField &data);

}
