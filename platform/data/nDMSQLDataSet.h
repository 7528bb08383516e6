/*
 * Gives the free data routines a form in which the connection is chosen once, when the object is
 * made, instead of at each call. The methods hold no logic and no state besides that connection:
 * they add it as the last argument and return what the routine answers.
 */
#pragma once
#include "nUtilDB.h"

/// PegarProximoCodigo for a condition without parameters.
inline int64_t PegarProximoCodigoInt(const QString &tabela, const QString &campo, const QString &condicao = {}, int64_t maximo = 0,
                                     int64_t minimo = 1, TnDMConexao &conexao = nDMConexao)
{
    // The empty list stands for the values of the condition, so the condition must not contain
    // placeholders.
    return PegarProximoCodigo(tabela, campo, condicao, {}, maximo, minimo, conexao);
}

/// The routines of nUtilDB.h for single values and codes, bound to a connection:
///     nDMSQLDataSet.PegarValorCampo(…), or TnDMSQLDataSet(outra).PegarValorCampo(…)
class TnDMSQLDataSet {
public:
    explicit TnDMSQLDataSet(TnDMConexao &conexao) : conexao(conexao) {}

    Variant PegarValorCampo(const QString &tabela, const QString &campos, const QString &condicao = {},
                            const VariantList &valores = {}) const
    {
        // The "::" is needed here and in the methods below: inside the class the plain name finds
        // the member, which takes no connection.
        return ::PegarValorCampo(tabela, campos, condicao, valores, conexao);
    }
    bool PegarTemRegistro(const QString &tabela, const QString &condicao = {}, const VariantList &valores = {}) const
    {
        return ::PegarTemRegistro(tabela, condicao, valores, conexao);
    }
    int64_t PegarQtdRegistro(const QString &tabela, const QString &condicao = {}, const VariantList &valores = {}) const
    {
        return ::PegarQtdRegistro(tabela, condicao, valores, conexao);
    }
    bool PegarRegistro(TnClientDataSet &destino, const QString &tabela, const QString &condicao, const VariantList &valores = {}) const
    {
        return ::PegarRegistro(destino, tabela, condicao, valores, conexao);
    }
    int64_t InsertRegistro(const QString &tabela, const QString &campos, const VariantList &valores) const
    {
        return ::InsertRegistro(tabela, campos, valores, conexao);
    }
    // `condicao` has no default here, nor in LimpaRegistro, so a call that leaves it out doesn't
    // compile.
    int64_t UpDateValorCampo(const QString &tabela, const QString &campo, const Variant &valor, const QString &condicao,
                             const VariantList &valores = {}) const
    {
        return ::UpDateValorCampo(tabela, campo, valor, condicao, valores, conexao);
    }
    int64_t LimpaRegistro(const QString &tabela, const QString &condicao, const VariantList &valores = {}) const
    {
        return ::LimpaRegistro(tabela, condicao, valores, conexao);
    }
    // The upper limit comes before the lower one: a lone 999 after `valores` is the maximum, and
    // the minimum stays 1.
    int64_t PegarProximoCodigo(const QString &tabela, const QString &campo, const QString &condicao = {}, const VariantList &valores = {},
                               int64_t maximo = 0, int64_t minimo = 1) const
    {
        return ::PegarProximoCodigo(tabela, campo, condicao, valores, maximo, minimo, conexao);
    }
    int64_t PegarProximoCodigoInt(const QString &tabela, const QString &campo, const QString &condicao = {}, int64_t maximo = 0,
                                  int64_t minimo = 1) const
    {
        return ::PegarProximoCodigoInt(tabela, campo, condicao, maximo, minimo, conexao);
    }
    int64_t PegarCodigoVago(const QString &tabela, const QString &campo, const QString &condicao = {}, const VariantList &valores = {},
                            int64_t maximo = 0, int64_t minimo = 1) const
    {
        return ::PegarCodigoVago(tabela, campo, condicao, valores, maximo, minimo, conexao);
    }

private:
    // A reference, not owned: the connection must outlive this object. The methods can be const
    // although they change rows, as the object itself stays the same.
    TnDMConexao &conexao;
};

// Being inline, this is one object for the whole program, however many sources include the header.
inline TnDMSQLDataSet nDMSQLDataSet{nDMConexao};
