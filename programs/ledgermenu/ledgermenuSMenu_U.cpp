#include "ledgermenuSMenu_U.h"
#include "nDMControleUsuario_U.h"
#include "nDMSelecao.h"
#include "nOrgSFuncoesAgenda_U.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtil.h"

using namespace nOrgSFuncoesAgenda_U;

namespace ledgermenuSMenu_U {
namespace {

/// Plug-ins, with the modules under which they offer their classes. Later ones use what earlier ones bring. A new desk gets a
/// line here and its plug-in's name in CMakeLists.txt.
const struct {
    QStringList Pacotes;
    std::vector<TnPerModulo> Modulos;
} Mesas[] = {
    {{"realtydict", "realtycore", "helpdesk", "gemtools", "gemdesk", "currencies"}, {}}, // under the program's own
    {{"ledgerhist", "ledgerdesk", "ledgermatch"}, {npmnCtb}},
    {{"fiscaldesk"}, {npmnFis, npmnCtr, npmnArq}},
    {{"assetdesk"}, {npmnPAT}},
    {{}, {npmnFpa}}, // payroll has entries in the plug-ins above
    {{"orgdesk", "orgagenda"}, {npmnOrg}},
};

}

void ConfigurarPrograma()
{
    TnPrograma &programa = Programa();
    programa.Produto = 0;
    programa.Modulo = npmnZov;
    programa.OutrosModulos.clear();
    for (const auto &mesa : Mesas)
        std::ranges::copy(mesa.Modulos, std::back_inserter(programa.OutrosModulos));
    nDMControleUsuario_U::RegistrarDireitosDeLancamento();
}

TnZovSMenu::TnZovSMenu()
{
    setWindowTitle("Gerenciador de Empresas - Mirvane Empresarial");
    actTnDMSelecao.VerificaSelecao = "CodigoEmpresa;CodigoEstab";
}

void TnZovSMenu::FormCreate()
{
    TnFrmMenuMirvane::FormCreate();
    LigarAvisos(ExibirAvisosAgenda, PegarTempoAtualizaAgenda());
}

void TnZovSMenu::FormActivate()
{
    QStringList pacotes;
    for (const auto &mesa : Mesas)
        pacotes << mesa.Pacotes;
    AbrirPacotes(pacotes);
    TnFrmMenuMirvane::FormActivate();
}

void TnZovSMenu::CriarBtnToolBar()
{
    TnFrmMenuMirvane::CriarBtnToolBar();
    CriarToolButtonMain("TnOrgDMAgendaUsuario", "Agenda de Compromissos", false, "Agenda");
    CriarToolButtonMain("TnZovDMEmpresa", "Cadastro de Empresas", true);
}

void TnZovSMenu::PegarNomeEmpresa() { SetTextoPainel(2, DMSelecao().TextoSelecao() + TemDados("   Filial ", ExternalVar("CodigoEstab"))); }

}
