#pragma once
#include "nDMConexao.h"
#include "nExcecoes.h"
#include <optional>

/// A statement that is prepared once and keeps its values, so that they can be looked at and changed before it runs again.
class TnSQLDataSet {
public:
    void Preparar(const QString &sql, TnDMConexao &conexao = nDMConexao)
    {
        comando.emplace(conexao.Preparar(sql));
        Params.assign(size_t(Nomes().size()), {});
    }
    bool Prepared() const { return comando.has_value(); }

    VariantList Params; ///< in the order of Nomes()
    const QStringList &Nomes() { return Comando().Parametros(); }
    Variant &ParamByName(const QString &nome)
    {
        for (size_t i = 0; i < Params.size(); ++i)
            if (Nomes()[qsizetype(i)].compare(nome, Qt::CaseInsensitive) == 0)
                return Params[i];
        throw Exception(QString("O parâmetro \"%1\" não existe.").arg(nome));
    }
    /// Answers how many rows it changed.
    int64_t ExecSQL() { return Comando().Params(Params).Executar(); }

private:
    TnSQLPreparado &Comando()
    {
        if (!comando)
            throw Exception("O comando de gravação não foi preparado.");
        return *comando;
    }
    std::optional<TnSQLPreparado> comando;
};
