#pragma once
#include "nFrmMenu.h"

namespace realtymenuSMenu_U {

/// The menu window of the real-estate program. Its work is done by the plug-ins that it opens.
class TnMobSMenu : public TnFrmMenuMirvane {
public:
    TnMobSMenu();
    void FormCreate() override;
    void FormActivate() override;
    void CriarBtnToolBar() override;
    void PegarNomeEmpresa() override;
    bool ValidarUltSelecao() override;
};

}
