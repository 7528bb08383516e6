#pragma once
#include "nClientDataSet.h"

/// A tree of items that says how something was computed.
class TnDMMemoriaCalculo {
public:
    TnDMMemoriaCalculo();
    virtual ~TnDMMemoriaCalculo() = default;

    /// ID, IDP (the item above; 0 at the top), DS, VLR, CODIGO, TIPO, FILTRO.
    TnClientDataSet cdsMemoria;
    static constexpr int64_t Nenhum = -1;

    struct TnItem {
        QString DS, VLR;              ///< description and value
        int64_t Codigo = 0, Tipo = 0; ///< by which it is found, such as the code of an event
        int64_t Filtro = 0;           ///< under another filter it is left out; 0 belongs to all
        int64_t ID = 0;
    };
    /// Answers its ID.
    int64_t AddItem(int64_t pai, const TnItem &item);
    virtual void LimparMemCalculo() { cdsMemoria.EmptyDataSet(); }

    /// Those directly below an item, as they came.
    std::vector<TnItem> Itens(int64_t pai);
    int64_t GetIDByCodigo(int64_t codigo, int64_t tipo);
    /// "DS : VLR" for all that lies below an item, set in by levels. Filter 0 leaves nothing out.
    QStringList PegarLinhasID(int64_t id, int nivel, int64_t filtro);
};
