/*
 * Keeps an in-memory table with one row for each key and one numeric column for each variable,
 * whose fields the formula parser finds by name. The constructor fixes the columns; after that
 * Carregar adds a row of zeros and runs an action that can fill it through Gravar or
 * CarregarValores. Those two write to whatever row is current, so a row has to be added or found
 * first.
 */
#include "nDMVariaveisRegra_U.h"
#include "nTransacao.h"
#include "nUtilDB.h"

namespace nDMVariaveisRegra_U {

TnDMVariaveisRegra::TnDMVariaveisRegra(const std::vector<TFieldDef> &chave, const TnClientDataSet &variaveis)
    : primeiraVariavel(int(chave.size()))
{
    QStringList ordem;
    for (const TFieldDef &coluna : chave)
        ordem << coluna.Name;
    cdsLcto.FieldDefs = chave;
    for (int i = 0; i < variaveis.FieldCount(); ++i)
        cdsLcto.FieldDefs.push_back({variaveis.Fields(i).FieldName, ftFMTBcd, 18, 2});
    cdsLcto.nLogChanges = false;
    cdsLcto.CreateDataSet();
    // Procurar looks keys up through this index, so its columns stand in the order of the key.
    cdsLcto.SetIndexFieldNames(ordem.join(';'));
    for (int i = 0; i < cdsLcto.FieldCount(); ++i)
        parser.RegisterField(cdsLcto.Fields(i).FieldName, cdsLcto.Fields(i));
}

void TnDMVariaveisRegra::Retirar(const VariantList &chave)
{
    // One row goes at most, even where a shortened key fits several.
    if (Procurar(chave))
        cdsLcto.Delete();
}

void TnDMVariaveisRegra::Adicionar(const VariantList &chave)
{
    Retirar(chave);
    VariantList linha = chave;
    // Brings the key to its full width before the zeros: with two key columns and three variables,
    // a key of one value becomes that value, an empty one and three zeros.
    linha.resize(size_t(primeiraVariavel));
    linha.resize(size_t(cdsLcto.FieldCount()), 0);
    cdsLcto.AppendRecord(linha);
}

void TnDMVariaveisRegra::Carregar(const VariantList &chave, const std::function<void()> &preencher)
{
    Adicionar(chave);
    try {
        preencher();
    } catch (...) {
        Retirar(chave); // its zeros would be posted next time
        throw;
    }
}

void TnDMVariaveisRegra::Gravar(const std::map<QString, double> &valores)
{
    if (valores.empty())
        return;
    TnEdicao edicao(cdsLcto);
    for (const auto &[variavel, valor] : valores)
        cdsLcto[variavel] = valor;
    edicao.Post();
}

void TnDMVariaveisRegra::CarregarValores(const QString &sql, const VariantList &valores)
{
    const auto lida = ExecutarSQL(sql, valores);
    std::map<QString, double> lidos;
    for (int i = 0; !lida->IsEmpty() && i < lida->FieldCount(); ++i)
        lidos[lida->Fields(i).FieldName] = lida->Fields(i).AsFloat();
    Gravar(lidos);
}

}
