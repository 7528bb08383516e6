#pragma once
#include "nClientDataSet.h"
#include <deque>

class TnDataTable;

/// A column of a table record. It shows the current row; a value that was set shows instead until the record loads or moves.
/// What is missing or can't be converted reads as 0, "" or no date.
class TnTableColumn {
public:
    TnTableColumn(TnDataTable &tabela, const QString &nome);
    TnTableColumn(const TnTableColumn &) = delete;

    const QString Name;
    /// Whether the record's users are expected to need it. Queries deliver it either way.
    bool Active = true;

    Variant GetValue() const;
    Variant AsVariant() const { return GetValue(); }
    int64_t AsInteger() const { return VarToIntDef(GetValue()); }
    double AsFloat() const { return VarToFloatDef(GetValue()); }
    QString AsString() const { return GetValue().AsString(); }
    TDateTime AsDate() const;
    bool IsNull() const { return GetValue().IsNull(); }

    /// In a column of the key, what the next lookups ask for. A missing value finds nothing.
    void SetValue(const Variant &valor) { pedido = valor, mostraPedido = true; }
    /// The column no longer restricts them.
    void Clear() { pedido.reset(), mostraPedido = true; }

private:
    friend class TnDataTable;
    const TField *campo = nullptr;
    std::optional<Variant> pedido;
    bool mostraPedido = false;
};

/// The rows of one table, read through named columns:
///     contrato.CODIGOEMPRESA.SetValue(empresa);
///     contrato.CODIGOFUNCCONTR.SetValue(codigo);
///     if (contrato.ExecuteQuery())
///         … contrato.DATAADM.AsDate() …
/// Each query replaces the rows, stands on the first one in the order of the key and answers whether there is one.
class TnDataTable {
public:
    /// The key ("A;B") is needed where the table has no primary key.
    explicit TnDataTable(const QString &tabela, const QString &chave = {});
    virtual ~TnDataTable() = default;
    TnDataTable(const TnDataTable &) = delete;

    const QString Name;
    const QStringList &PrimaryKey();

    /// The rows with the values that were set in the key.
    virtual bool ExecuteQuery();
    /// Those of a whole select, or of a condition.
    virtual bool ExecuteQuery(const QString &texto);
    virtual bool ExecuteQueryFilter(const QString &condicao, const VariantList &valores = {});

    virtual void First() { Mover(&TnClientDataSet::First); }
    virtual void Next() { Mover(&TnClientDataSet::Next); }
    virtual void Prior() { Mover(&TnClientDataSet::Prior); }
    virtual void Last() { Mover(&TnClientDataSet::Last); }
    bool Eof() const { return linhas.Eof(); }
    bool Bof() const { return linhas.Bof(); }
    /// The loaded rows; those of a key or condition can be searched by the key.
    TnClientDataSet &DataSet() { return linhas; }

    /// Any column of the table, in any letter case; raises for one that it doesn't have.
    TnTableColumn &GetColByName(const QString &nome);
    int ColumnCount() const { return int(colunas.size()); }
    TnTableColumn &Columns(int posicao) const { return *colunas.at(size_t(posicao)); }

protected:
    /// Leaves only these columns ("A;B") active.
    void SetAtivas(const QString &nomes);

private:
    friend class TnTableColumn;
    bool Carregar(const QString &sql, const VariantList &valores);
    void Mover(void (TnClientDataSet::*passo)());

    QStringList chave;
    std::vector<TnTableColumn *> colunas;
    std::deque<TnTableColumn> outras; ///< that were asked for by name and are no members
    TnClientDataSet linhas;
};
