#pragma once
#include "nUtilDB.h"

/// A row of a table as an object. A class names its table, its key and its columns:
///     struct TSQLBANCO : TSQLRecord {
///         TSQLBANCO() : TSQLRecord("BANCO", "CODIGOBANCO") {}
///         N_COLUNA(QString, NOMEBANCO);
///     };
///     for (auto &banco : LerRegistros<TSQLBANCO>("NOMEBANCO", "CODIGOBANCO > :DE", {100})) { banco->NOMEBANCO = …; banco->Update(); }
class TSQLRecord {
public:
    virtual ~TSQLRecord() = default;
    TSQLRecord(const TSQLRecord &) = delete;

    const QString Tabela, Chave;
    Variant ID; ///< the value of the key column

    /// Writes the columns that were read and have another value now. False when the row is gone or the database refuses.
    bool Update();

    /// The statement for some columns, joined by ","; for all when there are none.
    QString Select(const QString &colunas, const QString &condicao) const;
    void Carregar(const TnClientDataSet &linha);

protected:
    TSQLRecord(const char *tabela, const char *chave) : Tabela(tabela), Chave(chave) {}

    /// Enters a member as a column, and gives its first value.
    template <class T> T Mapear(const char *nome, T *membro)
    {
        colunas.push_back(
            {nome, [membro] { return Variant(*membro); }, [membro](const Variant &valor) { *membro = Converter<T>(valor); }, {}});
        return {};
    }

private:
    template <class T> static T Converter(const Variant &valor)
    {
        if constexpr (std::is_same_v<T, QString>)
            return valor.AsString();
        else if constexpr (std::is_same_v<T, TDateTime>)
            return valor.AsDateTime();
        else if constexpr (std::is_same_v<T, bool>)
            return valor.AsBoolean();
        else if constexpr (std::is_same_v<T, double>)
            return valor.AsFloat();
        else
            return T(valor.AsInteger());
    }
    struct TnColuna {
        const char *Nome;
        std::function<Variant()> Valor;
        std::function<void(const Variant &)> Atribuir;
        std::optional<Variant> Lido;
    };
    std::vector<TnColuna> colunas;
};
#define N_COLUNA(tipo, nome) tipo nome = Mapear<tipo>(#nome, &nome)

template <std::derived_from<TSQLRecord> T>
std::vector<std::unique_ptr<T>> LerRegistros(const QString &colunas = {}, const QString &condicao = {}, const VariantList &valores = {})
{
    std::vector<std::unique_ptr<T>> registros;
    for (const auto linhas = ExecutarSQL(T().Select(colunas, condicao), valores); !linhas->Eof(); linhas->Next())
        registros.emplace_back(std::make_unique<T>())->Carregar(*linhas);
    return registros;
}
