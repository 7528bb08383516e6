#pragma once
#include "nDCEmMemoria.h"

namespace nZovDCPelvo_U {

inline constexpr char SemCategoria[] = "0"; ///< stands in the list while the portal can't be reached

/// A list made by code that keeps to the condition of a link, and is made anew on a refresh.
class TnDCLista : public TnDCEmMemoria {
public:
    void Refresh() override { Recarregar(); }

protected:
    void Recarregar();
    void Incluir(const VariantList &valores);
};

/// The portal's document types, as they were last fetched. Their codes are positions in that list.
class TnZovDCTipoDocumentoPelvo : public TnDCLista {
public:
    void DepoisConfigurar(TnFormulario &form) override;
    /// Asks the portal.
    void Refresh() override;

    /// The portal's ids of the chosen types ("1;3..5") that are of a kind, or of any; a blank selection chooses all.
    QStringList Escolhidos(const QString &selecao, const QString &tipo = {});
    /// The same, but all ids of all kinds when the selection names no type of the list.
    QStringList GetSelectCategoryIdArray(const QString &tipo, const QString &selecao);

protected:
    void Preencher() override;
};

/// Has the field's search offer one kind of document types: "1" registries, "4" reports.
void FiltrarTipoDocumento(TField &campo, const QString &tipo);

/// Fetches the categories that links look up, so that no grid has to wait for the portal while it paints. False when it failed.
bool AtualizarCategoriasPelvo();

}
