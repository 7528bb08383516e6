#pragma once
#include "nCadastrosDeTeste.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

/// A test of fiscal options: each starts without caches, with establishments 1 and 2 of company 1 and establishment 1 of company 2.
class OpcoesDeTeste : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEmpresa(1);
        CriarEmpresa(2);
        CriarEstabelecimento(1, 2);
    }
    void TearDown() override
    {
        LiberarUtilitarios();
        BancoDeTeste::TearDown();
    }

    using TnValores = std::vector<std::pair<QString, Variant>>;
    /// Adds a row. Where the table has them, company and establishment are 1 unless they are given.
    static void Incluir(const QString &tabela, TnValores valores)
    {
        for (const QString chave : {"CODIGOEMPRESA", "CODIGOESTAB"})
            if (std::ranges::none_of(valores, [&](const auto &valor) { return valor.first == chave; }) && TabelaCampoExiste(tabela, chave))
                valores.emplace_back(chave, 1);
        QStringList colunas;
        VariantList linha;
        for (const auto &[coluna, valor] : valores) {
            colunas << coluna;
            linha.push_back(valor);
        }
        InsertRegistro(tabela, colunas.join(','), linha);
    }
    /// A row of OPCAO<regime>.
    static void Optar(const QString &regime, const char *data, int apura, TnValores valores = {})
    {
        valores.insert(valores.end(), {{"DATA" + regime, Dia(data)}, {"APURA" + regime, apura}});
        Incluir("OPCAO" + regime, valores);
    }
    /// A product of company 1, which identifies them by code.
    static void CriarProduto(int64_t codigo, const QString &ncm, TnValores valores = {})
    {
        Executar("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA) values (1)");
        valores.insert(valores.end(),
                       {{"CODIGOPRODUTO", codigo}, {"REFERENPRODUTO", codigo}, {"DESCRPRODUTO", "Produto"}, {"CODIGONCM", ncm}});
        Incluir("PRODUTO", valores);
    }
    /// Sets the key of a cache for establishment 1 of company 1, or another one.
    template <class Cache> static Cache &Do(Cache &cache, int64_t estab = 1, int64_t empresa = 1)
    {
        cache.CodigoEmpresa = empresa;
        cache.CodigoEstab = estab;
        return cache;
    }
    static TDateTime Dia(const QString &texto) { return Variant(texto).AsDateTime(); }
};
