/*
 * Gathers the values of rows in one flat list and writes them with insert statements of a few
 * fixed sizes. Incluir() finds the full size with its first row and writes whenever that many
 * wait; Concluir() writes the remainder in smaller statements, so without it the last rows are
 * never stored. Fixed columns and conversions must be set before the first write, since each
 * statement's text is kept once it is built.
 */
#include "nInserirLinhas.h"
#include "nExcecoes.h"
#include <numeric>

void TnInserirLinhas::Fixar(const QString &coluna, const QString &expressao)
{
    fixas << coluna;
    expressoes << expressao;
}

/// How many a statement holds: its values travel in 64 KB, and those of a blob can't be chosen from a list of rows.
size_t TnInserirLinhas::LinhasPorComando() const
{
    constexpr size_t Muitas = 50, Bytes = 60'000, PorLetra = 4, PorNumero = 16;
    if (conexao.PegarTipoCon() != FireBird)
        return 1;
    const TnSQLPreparado tipos = conexao.Preparar(QString("select %1 from %2").arg(colunas.join(", "), tabela));
    size_t daLinha = 1;
    for (const TnColunaBanco &coluna : const_cast<TnSQLPreparado &>(tipos).Comando().Colunas()) {
        if (coluna.Tipo == ftMemo || coluna.Tipo == ftBlob)
            return 1;
        daLinha += PorNumero + PorLetra * size_t(std::max(coluna.Tamanho, 0));
    }
    // Two columns without a size need 33 bytes a row, which would give 1818 rows and is cut to 50;
    // one column of size 1000 needs 4017, which gives 14.
    return std::clamp<size_t>(Bytes / daLinha, 1, Muitas);
}

const QString &TnInserirLinhas::Comando(size_t linhas)
{
    QString &comando = comandos[linhas];
    if (!comando.isEmpty())
        return comando;
    comando = QString("insert into %1 (%2) ").arg(tabela, (colunas + fixas).join(", "));
    QStringList valores;
    // In a select list a bare "?" has no type of its own, so the cast takes it from the column.
    for (const QString &coluna : colunas)
        valores << (conversoes.contains(coluna) ? conversoes.at(coluna)
                        : linhas == 1           ? "?"
                                                : QString("cast(? as type of column %1.%2)").arg(tabela, coluna));
    if (linhas == 1)
        return comando += QString("values (%1)").arg((valores + expressoes).join(", "));
    const QString linha = QString("select %1 from RDB$DATABASE").arg((valores + expressoes).join(", "));
    return comando += QStringList(qsizetype(linhas), linha).join(" union all ");
}

/// As many rows as these sizes can hold, the first ones first.
void TnInserirLinhas::Gravar(std::initializer_list<size_t> linhasPorComando)
{
    // The list is emptied first, so the rows of a refused statement aren't tried again.
    const VariantList todas = std::exchange(esperam, {});
    auto de = todas.begin();
    for (const size_t linhas : linhasPorComando)
        for (const auto valores = ptrdiff_t(linhas) * colunas.size(); valores > 0 && todas.end() - de >= valores; de += valores)
            conexao.ExecutarSQLDireto(Comando(linhas), VariantList(de, de + valores));
}

void TnInserirLinhas::Incluir(const VariantList &linha)
{
    if (qsizetype(linha.size()) != colunas.size())
        throw EDatabaseError(QString("A tabela %1 recebe %2 valores, e não %3.").arg(tabela).arg(colunas.size()).arg(linha.size()));
    if (porVez == 0)
        porVez = LinhasPorComando();
    esperam.insert(esperam.end(), linha.begin(), linha.end());
    if (esperam.size() == porVez * linha.size())
        Gravar({porVez});
}

// With 50 at a time, 37 waiting rows become three statements of 10 and seven of one; a fifth that
// rounds down to 0 is skipped.
void TnInserirLinhas::Concluir() { Gravar({porVez / 5, 1}); }
