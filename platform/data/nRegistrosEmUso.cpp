/*
 * Answers whether rows of a table are in use, by collecting the codes that other tables hold of
 * them. The constructor reads foreign keys and texts with codes in them, and Ler puts the values
 * into one set for each list of referred columns. Tem joins the same columns of a row in the same
 * way and looks for the result in these sets, which don't follow later changes. A separate check
 * raises an error while archived rows may hold such codes.
 */
#include "nRegistrosEmUso.h"
#include "nSQLTexto.h"
#include "nTextoComCodigo.h"
#include "nUtil.h"
#include "nUtilDB.h"

TnRegistrosEmUso::TnRegistrosEmUso(const TnGrafoTabelas &grafo, const QString &tabela, TnDetalhes detalhes, const Variant &empresa,
                                   TnDMConexao &conexao)
{
    QStringList emCascata;
    for (const TnRelacao &estrangeira : grafo.ChavesEstrangeiras(tabela))
        if (detalhes == NaoContam && estrangeira.Tipo == TnRelacao::Parte)
            emCascata << estrangeira.Restricao;

    const QStringList &chave = grafo.Chave(tabela);
    // Makes an empty set, so that Colunas() names the key even when nothing refers to the table.
    usados[chave];
    for (const TnRelacao &relacao : grafo.Referencias(tabela)) {
        if (emCascata.contains(relacao.Restricao))
            continue;
        // The company's column may have another name in the referring table, so it is found by its
        // place in the relation. Where the relation has no CODIGOEMPRESA, indexOf gives -1 and
        // value() an empty name.
        const QString coluna = empresa.IsNull() ? QString() : relacao.Colunas.value(relacao.ColunasMestre.indexOf("CODIGOEMPRESA"));
        Ler(relacao.ColunasMestre,
            QString("select distinct %1 from %2%3")
                .arg(relacao.Colunas.join(", "), relacao.Tabela, TemDados(" where ", coluna, " = " + ValorParaSQL(empresa))),
            conexao);
    }
    for (const TnTextoComCodigo &texto : TextosComCodigo())
        if (texto.Mestre == tabela.toUpper() && !texto.Parte && grafo.Existe(texto.Tabela)) {
            QStringList valores;
            // In the order of the key, since Ler pairs the values with its columns by position.
            for (const QString &coluna : chave)
                valores << texto.Valor(coluna);
            Ler(chave, QString("select %1 from %2 where %3").arg(valores.join(", "), texto.Tabela, texto.Condicao()), conexao);
        }
}

void TnRegistrosEmUso::Ler(const QStringList &colunasMestre, const QString &sql, TnDMConexao &conexao)
{
    QSet<QString> &chaves = usados[colunasMestre];
    TnSQLPreparado linhas = conexao.Preparar(sql);
    for (linhas.Abrir(); linhas.Buscar();) {
        QStringList valores;
        for (size_t i = 0; i < size_t(colunasMestre.size()); ++i)
            valores << linhas.Valor(i).AsString().trimmed();
        // The line break keeps composite keys apart: without it 1 and 23 would give the same "123"
        // as 12 and 3. Tem has to trim and join alike.
        chaves << valores.join('\n');
    }
}

QStringList TnRegistrosEmUso::Colunas() const
{
    QStringList todas;
    for (const auto &[colunas, chaves] : usados)
        todas << colunas;
    todas.removeDuplicates();
    return todas;
}

bool TnRegistrosEmUso::Tem(const TnClientDataSet &linha) const
{
    return std::ranges::any_of(usados, [&](const auto &uso) {
        QStringList valores;
        for (const QString &coluna : uso.first)
            valores << linha[coluna].AsVariant().AsString().trimmed();
        return uso.second.contains(valores.join('\n'));
    });
}

void ExigirForaDoArquivoMorto(const TnGrafoTabelas &grafo, const QString &tabela, const VariantList &empresas, TnDMConexao &conexao)
{
    if (!grafo.Existe("ARQUIVOMORTO"))
        return;
    const QString onde = empresas.empty() ? QString() : QString("where CODIGOEMPRESA in (%1)").arg(ValorParaSQL(empresas));
    // One row for each archived table; the lowest company number is there to be named in the
    // message.
    const auto arquivadas =
        ExecutarSQL(QString("select TABELA, min(CODIGOEMPRESA) from ARQUIVOMORTO %1 group by TABELA").arg(onde), {}, conexao);
    for (; !arquivadas->Eof(); arquivadas->Next()) {
        const QString principal = arquivadas->Fields(0).AsString();
        const QStringList guardadas = grafo.Dependentes(principal) << principal;
        const auto emTexto = [&](const TnTextoComCodigo &texto) {
            return texto.Mestre == tabela.toUpper() && guardadas.contains(texto.Tabela);
        };
        // Three ways to hold a code of the table: it is archived itself, a text in an archived
        // table names it, or a foreign key there refers to it.
        if (guardadas.contains(tabela.toUpper()) || std::ranges::any_of(TextosComCodigo(), emTexto)
            || std::ranges::any_of(grafo.Referencias(tabela), [&](const TnRelacao &relacao) { return guardadas.contains(relacao.Tabela); }))
            throw EnLinkDP(
                QString(
                    "A empresa %1 tem lançamentos no arquivo morto, que podem usar códigos de %2. Descompacte os dados antes de continuar.")
                    .arg(arquivadas->Fields(1).AsString(), tabela.toUpper()),
                "TnZovDPArquivoMortoDescompactar");
    }
}
