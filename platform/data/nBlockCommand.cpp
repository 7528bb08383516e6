/*
 * Collects SQL statements and runs them as one unit. Add() fills the list, and
 * ExecutarComTransacao() empties it and runs the statements in order within one TnTransacao,
 * committing at the end. One derived class sets off that run by itself when the list is long; the
 * other builds insert statements and passes them to Add().
 */
#include "nBlockCommand.h"
#include "nTransacao.h"

void TBlockCommand::Add(const QString &sql, const VariantList &valores)
{
    if (!sql.trimmed().isEmpty())
        comandos.push_back({sql, valores});
}

int64_t TBlockCommand::ExecutarComTransacao()
{
    const auto lista = std::exchange(comandos, {});
    int64_t linhas = 0;
    TnTransacao transacao(conexao);
    for (const TnComandoSQL &comando : lista) {
        try {
            linhas += conexao.ExecutarSQLDireto(comando.Texto, comando.Valores);
        } catch (const EDatabaseError &erro) {
            if (std::ranges::find(tolerados, erro.Erro) == tolerados.end())
                throw;
        }
    }
    transacao.Commit();
    return linhas;
}

void TAutoExecBlockCommand::Add(const QString &sql, const VariantList &valores)
{
    constexpr int Muitos = 1000;
    TBlockCommand::Add(sql, valores);
    if (Count() >= Muitos)
        ExecutarComTransacao();
}

void TCommandInsert::ConfigurarSequence(const QString &coluna, const QString &nome)
{
    chave = coluna;
    sequence = nome;
}

void TCommandInsert::AddValues(const VariantList &valores)
{
    if (qsizetype(valores.size()) != colunas.size())
        throw EDatabaseError(QString("A tabela %1 recebe %2 valores, e não %3.").arg(tabela).arg(colunas.size()).arg(valores.size()));
    QString nomes = colunas.join(u','), marcas = QStringList(colunas.size(), "?").join(u',');
    if (!chave.isEmpty()) {
        nomes = chave + u',' + nomes;
        marcas = "next value for " + sequence + u',' + marcas;
    }
    // With key K, sequence S and columns A and B in table T: insert into T (K,A,B) values (next
    // value for S,?,?).
    Add(QString("insert into %1 (%2) values (%3)").arg(tabela, nomes, marcas), valores);
}

void TCommandInsert::AddValues(TnClientDataSet &dataSet)
{
    const VariantList valores = GetFieldRecordValues(dataSet, colunas.join(u';'));
    // The values lie flat, row after row: 2 columns and 3 rows give 6 values, cut into 3 inserts.
    for (auto linha = valores.begin(); linha != valores.end(); linha += colunas.size())
        AddValues(VariantList(linha, linha + colunas.size()));
}
