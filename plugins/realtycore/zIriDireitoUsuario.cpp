/*
 * Appends two entries to the given action list, each with a category, a caption and a name and
 * with CriarMenu off; the first takes its name from nOrgSFuncoesAgenda_U, the second has a literal
 * one.
 */
#include "zIriDireitoUsuario.h"
#include "nAction.h"
#include "nOrgSFuncoesAgenda_U.h"

namespace zIriDireitoUsuario {

void zIriDoGerarPrincAction(TnActionList &acoes)
{
    acoes.Add({.Category = "02 Movimentos\\50 Permissão Agenda Compromissos",
               .Caption = "Pode Agendar Compromissos para Outros Usuários",
               .Name = nOrgSFuncoesAgenda_U::actDireitoAgendaCompromisso(),
               .CriarMenu = false});
    acoes.Add({.Category = "02 Movimentos\\50 Permissões de Interessados",
               .Caption = "Ver os Interessados de Outros Usuários",
               .Name = "DireitoInteressado",
               .CriarMenu = false});
}

}
