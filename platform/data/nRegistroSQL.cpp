/*
 * Turns the members that a class entered as columns into SQL and back. Carregar fills them from a
 * row and keeps in Lido what was read; Update compares with that and writes just the differences.
 * A column that no row has brought has no Lido and stays out of the update.
 */
#include "nRegistroSQL.h"
#include "nUtil.h"

QString TSQLRecord::Select(const QString &pedidas, const QString &condicao) const
{
    QStringList nomes{Chave};
    for (const QString &nome : StrToStrArray(pedidas, ","))
        nomes << nome.trimmed().toUpper();
    if (pedidas.isEmpty())
        for (const TnColuna &coluna : colunas)
            nomes << coluna.Nome;
    nomes.removeDuplicates();
    return "select " + nomes.join(", ") + " from " + Tabela + TemDados(" where ", condicao) + " order by " + Chave;
}

void TSQLRecord::Carregar(const TnClientDataSet &linha)
{
    ID = linha[Chave].AsVariant();
    for (TnColuna &coluna : colunas)
        if (const TField *campo = linha.FindField(coluna.Nome)) {
            coluna.Atribuir(campo->AsVariant());
            // Read back through the member: what the conversion to its type altered must not look
            // like a change.
            coluna.Lido = coluna.Valor();
        }
}

bool TSQLRecord::Update()
{
    QStringList atribuicoes;
    VariantList valores;
    for (const TnColuna &coluna : colunas) {
        const Variant valor = coluna.Valor();
        if (!coluna.Lido || *coluna.Lido == valor)
            continue;
        atribuicoes << QString("%1 = :%1").arg(coluna.Nome);
        // An empty text is written as null.
        valores.push_back(valor.AsString().isEmpty() ? Variant() : valor);
    }
    if (atribuicoes.isEmpty())
        return true;
    valores.push_back(ID);
    try {
        if (!ExecutarSQLDireto("update " + Tabela + " set " + atribuicoes.join(", ") + " where " + Chave + " = :ID_LIDO", valores))
            return false;
    } catch (const Exception &) {
        return false;
    }
    // Only after success, so that a refused change is still pending at the next call.
    for (TnColuna &coluna : colunas)
        if (coluna.Lido)
            coluna.Lido = coluna.Valor();
    return true;
}
