/*
 * Sets up the accountants' menu program: ConfigurarPrograma fills the shared Programa() object
 * with product and modules, and TnZovSMenu builds on the steps of its base window. Its overrides
 * call the base and add their own part, except PegarNomeEmpresa, which just writes a text to panel
 * 2.
 */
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

/// Whose entries the menu has beside the program's own. What a new desk needs else is its plug-in's name in CMakeLists.txt.
constexpr TnPerModulo Modulos[] = {npmnCtb, npmnFis, npmnCtr, npmnArq, npmnPAT, npmnFpa, npmnOrg};

}

void ConfigurarPrograma()
{
    TnPrograma &programa = Programa();
    programa.Produto = 0;
    programa.Modulo = npmnZov;
    programa.OutrosModulos = {std::begin(Modulos), std::end(Modulos)};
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
    // The plug-ins are opened before the base activates the window, so their classes are there for
    // what it does next.
    AbrirPacotes(QString(SUITE_PACOTES).split(' '));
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
