#pragma once
#include "nTransacao.h"
#include "nClientDataSet.h"

// Datasets that hold the records of a statement while it is prepared.
namespace nFisColunasDeTrabalho_U {

struct TnColuna {
    const char *Nome;
    TnFieldType Tipo;
    int Medida = 0; ///< characters of a text, decimals of a number
    const char *Rotulo = "";
    const char *Formato = "";
    bool Visivel = true;
};

constexpr TnColuna Oculta(const char *nome, TnFieldType tipo, int medida = 0) { return {nome, tipo, medida, "", "", false}; }

/// Opens the dataset empty, without a log of changes.
inline void CriarColunas(TnClientDataSet &dados, const std::vector<TnColuna> &colunas, const QString &indice = {})
{
    for (const TnColuna &coluna : colunas) {
        const bool texto = coluna.Tipo == ftString;
        TField &campo = dados.AddField(coluna.Nome, coluna.Tipo, texto ? coluna.Medida : 0, texto ? 0 : coluna.Medida);
        campo.DisplayLabel = coluna.Rotulo;
        campo.DisplayFormat = coluna.Formato;
        campo.Visible = coluna.Visivel;
    }
    dados.nLogChanges = false;
    dados.CreateDataSet();
    if (!indice.isEmpty())
        dados.SetIndexFieldNames(indice);
}

/// For the columns that a caller may leave out.
inline void GravarSeExiste(TnClientDataSet &dados, const QString &nome, const Variant &valor)
{
    if (TField *campo = dados.FindField(nome))
        *campo = valor;
}

/// What an edit by key works on: the row with that key in the dataset's order, or a new one.
inline TnEdicao::TnLinha LinhaDaChave(TnClientDataSet &dados, const VariantList &chave)
{
    return dados.FindKey(chave) ? TnEdicao::Atual : TnEdicao::Nova;
}

}
