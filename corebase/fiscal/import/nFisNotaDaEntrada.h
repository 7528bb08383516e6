#pragma once
#include "nClientDataSet.h"

namespace nFisDPImportarLctoFis_U {

/// An entry by what the fixed assets and the withheld documents repeat of it that came with it.
struct TnNotaDaEntrada {
    Variant Empresa, Estab, Pessoa, Numero, Data, Especie, Serie;

    static TnNotaDaEntrada Ler(const std::function<Variant(const QString &coluna)> &valor);
    static TnNotaDaEntrada Ler(const TnClientDataSet &linha);
    /// On any table with these columns; its values are those below.
    static const QString Condicao;
    VariantList Valores() const { return {Empresa, Estab, Pessoa, Numero, Data, Especie, Serie}; }

    /// Takes the credits of the fixed assets along that the deleted entry had bought.
    void ExcluirBens() const;
    /// They follow an entry whose number, date or supplier was corrected.
    void CorrigirBens(const TnNotaDaEntrada &depois) const;
};

}
