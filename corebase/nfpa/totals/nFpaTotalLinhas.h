#pragma once
#include "nDataTable.h"

// How the payroll totals walk and search the rows that they have in memory.
namespace nFpaDPListarFpaTotal_U {

/// Reads each visible row and leaves the cursor where it is. Details don't follow.
template <class Acao> void LerCada(TnClientDataSet &dados, Acao acao)
{
    for (int i = 0, total = dados.RecordCount(); i < total; ++i)
        dados.NaPosicao(i, acao);
}

/// The rows whose order begins with these values.
void ParaCadaDaChave(TnClientDataSet &dados, const VariantList &chave, const std::function<void()> &acao);
/// Moves to the row of a key, which is added when it is missing. Answers whether it is new.
bool Garantir(TnClientDataSet &dados, const VariantList &chave);
void Gravar(TnClientDataSet &dados, const char *campo, const Variant &valor);
void Somar(TnClientDataSet &dados, const char *campo, double valor);

/// A column of the row with this key; missing when there is no such row or column. A row that isn't loaded is asked of the database,
/// and the record keeps those that it has.
Variant Ler(TnDataTable &tabela, const VariantList &chave, const QString &coluna);

}
