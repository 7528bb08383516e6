/*
 * Loads rows of a table and lets column objects read the current one. Columns register themselves
 * with their table when they are made; Carregar then ties them to the fields of the opened select.
 * A value set in a key column serves two ends: it shows in place of the row's value until the next
 * load or move, and it stays stored as a condition for later lookups.
 */
#include "nDataTable.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilDB.h"

TnTableColumn::TnTableColumn(TnDataTable &tabela, const QString &nome) : Name(nome), campo(tabela.linhas.FindField(nome))
{
    // The table keeps this address, so a column must never move or be copied.
    tabela.colunas.push_back(this);
}

Variant TnTableColumn::GetValue() const
{
    // After Clear there is no stored value, and the column reads as null instead of showing the
    // row.
    if (mostraPedido)
        return pedido.value_or(Variant());
    return campo && campo->DataSet().Active() ? campo->AsVariant() : Variant();
}

TDateTime TnTableColumn::AsDate() const
{
    const Variant valor = GetValue();
    return valor.Kind() == Variant::Texto ? StrToDateDef(valor.AsString()) : valor.AsDateTime();
}

TnDataTable::TnDataTable(const QString &tabela, const QString &chave) : Name(tabela), chave(SepararNomes(chave)) {}

const QStringList &TnDataTable::PrimaryKey()
{
    // Asked from the database on first use and then kept.
    if (chave.isEmpty())
        chave = nDMConexao.PegarChavePrimaria(Name);
    return chave;
}

TnTableColumn &TnDataTable::GetColByName(const QString &nome)
{
    for (TnTableColumn *coluna : colunas)
        if (coluna->Name.compare(nome, Qt::CaseInsensitive) == 0)
            return *coluna;
    if (!linhas.FindField(nome) && !TabelaCampoExiste(Name, nome))
        throw Exception(QString("A tabela %1 não tem a coluna %2.").arg(Name, nome));
    // A deque leaves its elements in place when it grows at the end; a vector would move them and
    // break the pointers in `colunas`.
    return outras.emplace_back(*this, nome);
}

void TnDataTable::SetAtivas(const QString &nomes)
{
    const QStringList ativas = SepararNomes(nomes);
    for (TnTableColumn *coluna : colunas)
        coluna->Active = ativas.contains(coluna->Name);
}

bool TnDataTable::ExecuteQuery()
{
    QString condicao;
    VariantList valores;
    // Key columns without a value are left out, so with none set the condition is empty. Set
    // values outlast the load and count again next time.
    for (const QString &nome : PrimaryKey())
        if (const std::optional<Variant> &pedido = GetColByName(nome).pedido) {
            Add(condicao, nome + " = ?", " and ");
            valores.push_back(*pedido);
        }
    return ExecuteQueryFilter(condicao, valores);
}

bool TnDataTable::ExecuteQuery(const QString &texto)
{
    return texto.trimmed().startsWith("select", Qt::CaseInsensitive) ? Carregar(texto, {}) : ExecuteQueryFilter(texto);
}

bool TnDataTable::ExecuteQueryFilter(const QString &condicao, const VariantList &valores)
{
    const QString sql = "select * from " + Name + TemDados(" where ", condicao.trimmed()) + TemDados(" order by ", PrimaryKey().join(", "));
    // Must be read before Carregar, which stores the new text in CommandText.
    const bool outro = sql != linhas.CommandText;
    const bool veio = Carregar(sql, valores);
    if (outro)
        linhas.SetIndexFieldNames(chave.join(u';'));
    linhas.First();
    return veio;
}

bool TnDataTable::Carregar(const QString &sql, const VariantList &valores)
{
    // With the same text the fields stay, and so do the columns' pointers to them. Another text
    // discards the fields, so the pointers are emptied first and looked up again after opening.
    const bool outro = sql != linhas.CommandText;
    for (TnTableColumn *coluna : colunas) {
        coluna->mostraPedido = false;
        if (outro)
            coluna->campo = nullptr;
    }
    linhas.Close();
    if (outro) {
        linhas.LimparCampos();
        linhas.CommandText = sql;
    }
    linhas.Params = valores;
    try {
        linhas.Open();
    } catch (...) {
        // The columns may have lost their fields by now. An empty text differs from any select, so
        // even a repeat of the same one ties them again.
        linhas.CommandText.clear(); // the next query begins anew
        throw;
    }
    if (outro)
        for (TnTableColumn *coluna : colunas)
            coluna->campo = linhas.FindField(coluna->Name);
    return !linhas.IsEmpty();
}

void TnDataTable::Mover(void (TnClientDataSet::*passo)())
{
    for (TnTableColumn *coluna : colunas)
        coluna->mostraPedido = false;
    if (linhas.Active())
        (linhas.*passo)();
}
