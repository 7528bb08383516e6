/*
 * Puts fixed assets on top of the books of the base class it is given. SetUp lets the base prepare
 * its data first and then writes the asset settings of company 1. Cadastrar supplies codes that
 * rows may name, CriarBem writes an asset with its account row, and Configurar and DarCredito
 * attach to the code it returns. Encargos reads the resulting charges back as text.
 */
#pragma once
#include "nLivrosDeTeste.h"

/// Company 1 keeps its assets here since 2020.
template <class Base> class BensSobre : public Base {
protected:
    inline static const TDateTime Compra = EncodeDate(2020, 1, 1);

    void SetUp() override
    {
        Base::SetUp();
        Base::Linha("CFGEMPRESAPAT", "DATAINICIALEXERC, CONTROLEENCARGO", {Compra, 2});
    }

    /// Accounts, cost centres or places that the assets' rows name.
    static void Cadastrar(const QString &tabela, std::initializer_list<int> codigos)
    {
        // The chart of accounts breaks the naming pattern: its key is CONTACTB, and it gets a
        // classification too. Any other table is keyed by CODIGO plus its own name.
        const bool contas = tabela == "PLANOESPEC";
        for (const int codigo : codigos)
            Base::Executar(QString("update or insert into %1 (CODIGOEMPRESA, %2) values (1, ?%3)")
                               .arg(tabela, contas ? "CONTACTB, CLASSIFCONTA" : "CODIGO" + tabela, contas ? ", '1'" : ""),
                           {codigo});
    }
    /// Ten units on account 100 of establishment 1; without a rate it has no configuration.
    static int64_t CriarBem(double valor = 1000, double taxa = 10, TDateTime compra = Compra)
    {
        const int64_t bem = PegarProximaSequence("GEN_CODIGOBEM");
        Base::Linha("PATBEM", "CODIGOBEM, NUMEROBEM, ADICAO, DESCRISAO, DATAAQUISICAO, QUANTIDADE, VALOR, SITUACAO",
                    {bem, 500 + bem, 0, "Torno", compra, 10, valor, 0});
        Base::Linha("PATBEMCONTACONTABIL",
                    "CODIGOBEMCONTACONTABIL, CODIGOBEM, CODIGOESTAB, CONTACTB, DATAINICIAL, QUANTIDADE, VALOR, VALORSOCIETARIO",
                    {PegarProximaSequence("GEN_CODIGOBEMCONTACONTABIL"), bem, 1, 100, compra, 10, valor, valor});
        // A rate of 10 gives one configuration from the purchase day on. With 0 the caller can add
        // its own through Configurar.
        if (taxa != 0)
            Configurar(bem, 1, 1, compra, "PERCENTUALENCARGO", {taxa});
        return bem;
    }
    static int64_t Configurar(int64_t bem, int metodo, int livro, TDateTime inicio, const QString &colunas, VariantList valores)
    {
        const int64_t codigo = PegarProximaSequence("GEN_CODIGOCFGBEM");
        // These five go in front, and Linha then puts the company before them, so valores has to
        // follow the order of colunas.
        valores.insert(valores.begin(), {codigo, bem, metodo, livro, inicio});
        Base::Linha("PATCFGBEM", "CODIGOCFGBEM, CODIGOBEM, TIPODEPRECIACAO, TIPOCONFIGURACAO, DATAINICIAL, " + colunas, valores);
        return codigo;
    }
    /// On a base of 1,000.00, with tax situation 50.
    static void DarCredito(int64_t bem, int tipo, TDateTime de, TDateTime ate)
    {
        // The columns include no company, so this bypasses Linha.
        InsertRegistro("PATCFGDACON",
                       "CODIGOBEM, TIPODACONCREDITO, DATAINICIAL, DATAFINAL, BASECALCULO, ORIGEMBEM, CDSITUATRIBUTPIS, CDSITUATRIBUTCOFINS",
                       {bem, tipo, de, ate, 1000, 0, 50, 50});
    }
    /// "count,sum" of the stored charges.
    static QString Encargos(const QString &condicao = "1 = 1")
    {
        return Base::Linhas("select count(*), cast(sum(VALOR) as numeric(18,2)) from PATENCCONTACONTABIL where " + condicao);
    }
};
using Bens = BensSobre<Livros>;
