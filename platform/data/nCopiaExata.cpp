/*
 * The constructor prepares a select over the plain column names just to learn their types, and
 * reading and writing both consult these. A value that leaves as text is therefore cast again
 * where it enters, in the inserts of Gravador as in Update.
 */
#include "nCopiaExata.h"
#include "nUtil.h"

TnCopiaExata::TnCopiaExata(const QString &tabela, const QStringList &nomes, TnDMConexao &conexao)
    : Valores(nomes), tabela(tabela), conexao(conexao),
      colunas(conexao.Preparar(QString("select %1 from %2").arg(nomes.join(", "), tabela)).Comando().Colunas())
{}

QString TnCopiaExata::Convertido(size_t coluna, const QString &valor) const
{
    // The date test relies on the enumeration keeping its date and time types between ftDate and
    // ftTimeStamp.
    const TnFieldType tipo = colunas[coluna].Tipo;
    return tipo == ftFMTBcd || (tipo >= ftDate && tipo <= ftTimeStamp) ? QString("cast(%1 as varchar(30))").arg(valor) : valor;
}

void TnCopiaExata::Ler(const QString &condicao, const std::function<void(const VariantList &)> &acao) const
{
    QStringList lidos;
    for (size_t i = 0; i < colunas.size(); ++i)
        lidos << Convertido(i, Valores[qsizetype(i)]);
    TnSQLPreparado linhas = conexao.Preparar(QString("select %1 from %2%3").arg(lidos.join(", "), tabela, TemDados(" where ", condicao)));
    VariantList linha(colunas.size());
    // One row buffer serves all calls, so the action must copy what it wants to keep.
    for (linhas.Abrir(); linhas.Buscar(); acao(linha))
        for (size_t i = 0; i < linha.size(); ++i)
            linha[i] = linhas.Valor(i);
}

TnInserirLinhas TnCopiaExata::Gravador(TnDMConexao &destino) const
{
    QStringList nomes;
    for (const TnColunaBanco &coluna : colunas)
        nomes << coluna.Nome;
    TnInserirLinhas linhas(tabela, nomes, destino);
    for (size_t i = 0; i < colunas.size(); ++i)
        if (const QString valor = Convertido(i, "?"); valor != "?")
            linhas.Converter(colunas[i].Nome, valor);
    return linhas;
}

QString TnCopiaExata::Update() const
{
    // Columns A, B, C give "set A = ? where B = ? and C = ?", so at least two are needed.
    QStringList pares;
    for (size_t i = 0; i < colunas.size(); ++i)
        pares << colunas[i].Nome + " = " + Convertido(i, "?");
    return QString("update %1 set %2 where %3").arg(tabela, pares.first(), pares.mid(1).join(" and "));
}
