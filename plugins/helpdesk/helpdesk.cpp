/*
 * Registers the classes of this package under the names by which they are asked for, and offers
 * one extra right. Entries with a GerarPrincAction also say which main actions they bring. When
 * the package goes, the notice reader is destroyed first.
 */
#include "nControleDireitoUsuario.h"
#include "nVKDAvisos.h"
#include "nVKDConsultas.h"
#include "nVKDDPLeituraAtendimento_U.h"
#include "nVKDDPLerAviso_U.h"
#include "nVKDDPProjeto_U.h"
#include "nVKDDPSuporteOnLine_U.h"

using namespace nVKDAvisos;
using namespace nVKDConsultas;
using nVKDDPLeituraAtendimento_U::TnVKDDPLeituraAtendimento;
using nVKDDPLerAviso_U::TnVKDDPLerAviso;
using nVKDDPProjeto_U::TnVKDDPProjeto;
using nVKDDPSuporteOnLine_U::TnVKDDPSuporteOnLine;

static void GerarDireitos(TnActionList &acoes)
{
    // CriarMenu is false because this action stands for a right alone and gets no menu item.
    acoes.Add({.Category = "999 Ajuda\\Atendimentos",
               .Caption = "Ver a Pesquisa de Satisfação dos Atendimentos",
               .Name = "dirSatisfAtend",
               .CriarMenu = false});
}

/// Notices between users, and the chat and projects of the support.
N_PACOTE(helpdesk)
{
    OferecerDireitos(pacote, GerarDireitos);
    pacote.Registrar({"TnVKDDCProjeto", {}, FabricarDM<TnVKDDCProjeto>, TnVKDDCProjeto::GerarPrincAction});
    // The items borrow the generator of TnVKDDCProjeto, as TnVKDDPLeituraAtendimento does below,
    // so their actions are offered under the same condition: a central, or the support's own
    // program.
    pacote.Registrar({"TnVKDDCProjetoItem", {}, FabricarDM<TnVKDDCProjetoItem>, TnVKDDCProjeto::GerarPrincAction});
    pacote.Classe<TnVKDDMAviso>("TnVKDDMAviso");
    pacote.Registrar({"TnVKDDCAviso"});
    pacote.Classe<TnVKDDMAvisoDestin>("TnVKDDMAvisoDestin");
    pacote.Registrar({"TnVKDDCAvisoDestin"});
    pacote.Classe<TnVKDDCServicoModulo>("TnVKDDCServicoModulo");
    pacote.Registrar({"TnVKDDPSuporteOnLine", {}, FabricarDM<TnVKDDPSuporteOnLine>, TnVKDDPSuporteOnLine::GerarPrincAction});
    pacote.Registrar({"TnVKDDPProjeto", {}, FabricarDM<TnVKDDPProjeto>, TnVKDDPProjeto::GerarPrincAction});
    pacote.Registrar({"TnVKDDPLeituraAtendimento", {}, FabricarDM<TnVKDDPLeituraAtendimento>, TnVKDDCProjeto::GerarPrincAction});
    pacote.Classe<TnVKDDPLerAviso>("TnVKDDPLerAviso");
    // A reader that is still shown leaves a successor when it ends, which must not outlive its class.
    pacote.AoSair([] { DestruirDM("TnVKDDPLerAviso"); });
    pacote.Classe<TnVKDDPGerarAvisoDestin>("TnVKDDPGerarAvisoDestin");
}
