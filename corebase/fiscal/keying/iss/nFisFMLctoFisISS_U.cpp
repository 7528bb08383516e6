#include "nDBGrid.h"
#include "nFisDMLctoFisISS_U.h"
#include "nFrmCadGrid.h"
#include <QAction>

using nFisDMLctoFisISS_U::TnFisDMLctoFisISS;

namespace {

/// The list of ISS programs: its two tools are in the rows' menu too, and a double click opens the file's generation.
class TnFisFMLctoFisISS : public TnFrmCadGrid {
public:
    explicit TnFisFMLctoFisISS(TnDM &modulo) : TnFrmCadGrid(modulo)
    {
        const auto exibir = [this] { Executar([this] { static_cast<TnFisDMLctoFisISS &>(Modulo()).actExibirCampos(); }); };
        const auto abrir = [this] { Executar(TnFisDMLctoFisISS::actAbrirProcesso); };
        Grid().setSelectionBehavior(QAbstractItemView::SelectRows);
        Grid().setContextMenuPolicy(Qt::ActionsContextMenu);
        connect(Grid().addAction("Exibir Campo"), &QAction::triggered, this, exibir);
        if (!TnFisDMLctoFisISS::TemProcesso())
            return;
        connect(Grid().addAction("Abrir Processo"), &QAction::triggered, this, abrir);
        connect(&Grid(), &QTableView::doubleClicked, this, abrir);
    }
};

[[maybe_unused]] const bool registrado = (RegistrarFrm("TnFisFMLctoFisISS", FabricaFrm<TnFisFMLctoFisISS>()), true);

}
