/*
 * Finds, adds and edits rows in memory by key, and falls back on the database to read a single
 * column. Key values are matched with the index fields by position, so they must come in index
 * order. Gravar and Somar change the row under the cursor, such as the one where Garantir leaves
 * it.
 */
#include "nFpaTotalLinhas.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFpaDPListarFpaTotal_U {

void ParaCadaDaChave(TnClientDataSet &dados, const VariantList &chave, const std::function<void()> &acao)
{
    if (!dados.FindKey(chave))
        return;
    // The key may be shorter than the index: four values on a five-field index compare the first
    // four. The action must not move dados, because Next goes on from the cursor.
    const QStringList campos = SepararNomes(dados.IndexFieldNames()).first(qsizetype(chave.size()));
    const auto igual = [&](const QString &campo, const Variant &valor) { return dados[campo].AsVariant() == valor; };
    for (; !dados.Eof() && std::ranges::equal(campos, chave, igual); dados.Next())
        acao();
}

bool Garantir(TnClientDataSet &dados, const VariantList &chave)
{
    if (dados.FindKey(chave))
        return false;
    const QStringList campos = SepararNomes(dados.IndexFieldNames());
    TnEdicao linha(dados, TnEdicao::Nova);
    for (size_t i = 0; i < chave.size(); ++i)
        dados[campos[qsizetype(i)]] = chave[i];
    linha.Post();
    return true;
}

void Gravar(TnClientDataSet &dados, const char *campo, const Variant &valor)
{
    TnEdicao edicao(dados);
    dados[campo] = valor;
    edicao.Post();
}

void Somar(TnClientDataSet &dados, const char *campo, double valor) { Gravar(dados, campo, dados[campo].AsFloat() + valor); }

Variant Ler(TnDataTable &tabela, const VariantList &chave, const QString &coluna)
{
    if (std::ranges::any_of(chave, &Variant::IsNull))
        return {};
    // The record is shared: since the run somebody may have loaded other rows and columns.
    TnClientDataSet &linhas = tabela.DataSet();
    const TField *campo = linhas.FindField(coluna);
    // The loaded rows serve only when sorted by the primary key; under another order FindKey would
    // compare the values with the wrong fields.
    if (campo && linhas.Active() && linhas.IndexFieldNames() == tabela.PrimaryKey().join(u';') && linhas.FindKey(chave))
        return campo->AsVariant();
    if (!campo && !TabelaCampoExiste(tabela.Name, coluna))
        return {};
    return PegarValorCampo(tabela.Name, coluna, tabela.PrimaryKey().join(" = ? and ") + " = ?", chave);
}

}
