#pragma once
#include "nFrmMenu.h"

namespace ledgermenuSMenu_U {

/// Says that the running program is the enterprise product, with the modules of all its desks.
void ConfigurarPrograma();

/// The menu window of the accountants' program. Its work is done by the plug-ins that it opens.
class TnZovSMenu : public TnFrmMenuMirvane {
public:
    TnZovSMenu();
    void FormCreate() override;
    void FormActivate() override;
    void CriarBtnToolBar() override;
    void PegarNomeEmpresa() override;
};

}
