#pragma once
#include "nUtilDB.h"

namespace nFisIcmsSTRSUtils_U {

struct TnProduto1921 {
    int64_t CodigoProduto = 0, Operacao = 0;
    QString CodigoAjuste, DescrAjuste;
    double ValorAjusteApuracao = 0;
};

struct TnProdutoApuracaoH {
    int64_t CodigoProduto = 0;
    double EntradaQuantidade = 0, EntradaValorIcmsUnitario = 0, EntradaValorImpostoPresumido = 0;
    double SaidaQuantidade = 0, SaidaValorIcmsUnitario = 0, SaidaValorImpostoEfetivo = 0;
    double ApuracaoValorComplemento = 0, ApuracaoValorRessarcimento = 0;
};

/// Rio Grande do Sul's sub-assessment of presumed against effective ICMS-ST: the totals of each product (1921) and the items
/// behind them (1923). The caller does the arithmetic, and puts the deletion and the writes of a period into one transaction.
/// What is answered by reference is read once.
class TnFisIcmsSTRSRepository {
public:
    static constexpr int64_t TodosOsProdutos = -1;
    TnFisIcmsSTRSRepository(int64_t empresa, int64_t estab, TDateTime inicio, TDateTime fim, int64_t produto = TodosOsProdutos)
        : empresa(empresa), estab(estab), produto(produto), inicio(inicio), fim(fim)
    {}

    // ---- what is stored
    TnClientDataSet &GetCds1921Ent();
    TnClientDataSet &GetCds1921Sai();
    TnClientDataSet &GetDadosProdutos() { return GetCds1921Sai(); }
    /// Appends those of the entries, then those of the exits.
    void GetDados1921(std::vector<TnProduto1921> &ajustes);
    void GetDadosProdutoApuracao(std::vector<TnProdutoApuracaoH> &produtos);
    TnClientDataSet &GetDados1923();
    TnClientDataSet &GetDadosSubApuracao();
    void GetLstMensagens(QStringList &mensagens);
    void EncerrarLeituraDados1923() { FCds1923.reset(); }
    void EncerrarLeituraDadosSubApuracao() { FCdsSubApuracao.reset(); }
    void EncerrarLeituraDados1921() {}
    void EncerrarLeituraDadosProdutoApuracao() {}
    void EncerrarLeituraDadosProdutos() {}

    // ---- what it is computed from
    TnClientDataSet &GetCdsPrecoMedio();
    /// Of the prices that hold on that day, the one that began last.
    bool GetPrecoMedio(const QString &ncm, TDateTime data, double &valor);
    /// Adds the products that were sold to final consumers within the state.
    void GetCodigoProdutosPara1923(std::vector<int64_t> &produtos) const;
    /// Nothing without products.
    std::unique_ptr<TnClientDataSet> GetLctosEntrada(TDateTime de, TDateTime ate, const std::vector<int64_t> &produtos) const;
    /// Everything without products.
    std::unique_ptr<TnClientDataSet> GetLctosSaida(const std::vector<int64_t> &produtos = {}) const;
    static std::unique_ptr<TnClientDataSet> ExecutarSqlLocal(const QString &sql, const VariantList &valores = {})
    {
        return ExecutarSQLReadOnly(sql, valores);
    }

    // ---- writing; each call is one transaction
    void ExcluirDadosTabelas();
    /// The items are numbered from 1 again.
    void PrepararGravacao() { FSeqTotal1923Ent = FSeqTotal1923Sai = 1; }
    void Gravar1921(TnClientDataSet &totais);
    void Gravar1923Ent(TnClientDataSet &itens);
    void Gravar1923Sai(TnClientDataSet &itens);

private:
    VariantList Periodo() const { return {empresa, estab, inicio, fim}; }
    QString DoProduto(const char *alias) const;
    TnClientDataSet &Totais1921(std::unique_ptr<TnClientDataSet> &guardado, const char *lado, const QString &colunas);

    int64_t empresa, estab, produto;
    TDateTime inicio, fim;
    std::unique_ptr<TnClientDataSet> FCdsSubApuracao, FCds1923, FCdsPrecoMedio, FCds1921Ent, FCds1921Sai;
    TnClientDataSet precosPorNCM;
    int64_t FSeqTotal1923Sai = 1, FSeqTotal1923Ent = 1;
};

}
