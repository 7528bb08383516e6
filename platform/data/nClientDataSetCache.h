#pragma once
#include "nClientDataSet.h"
#include "nParams.h"

/// A small table that is read once and then searched in memory. Execute shows the rows of a key, at the first of them, and
/// answers whether there are any.
class TnClientDataSetCache {
public:
    virtual ~TnClientDataSetCache() = default;

    void SetSQL(const QString &texto) { sql = texto; }
    /// Columns that equal parameters: "CODIGOSIND = :pCodigoSind and SEQ = :pSeq".
    void SetFilter(const QString &filtro);
    void SetOrder(const QString &colunas) { ordem = colunas; }

    /// Those of the filter; their values stay from one search to the next.
    TParams Params;
    virtual bool Execute();
    /// One value, or a list in the order of the filter.
    virtual bool Execute(const Variant &valores);
    virtual bool Execute(const QStringList &nomes, const Variant &valores);

    TnClientDataSet &DataSet() { return linhas; }
    /// The next search reads the table again; the fields stay.
    void Limpar() { linhas.Close(); }

private:
    QString sql, ordem;
    QStringList chave;
    TnClientDataSet linhas;
};
