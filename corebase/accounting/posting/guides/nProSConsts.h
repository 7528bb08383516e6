/*
 * Holds Portuguese texts for the person: the second is asked as a question, the other two are
 * thrown as exceptions.
 */
#pragma once

/// Messages of the document protocol.
namespace nProSConsts {

inline constexpr auto nProSEmpresaNaoSelecionada = "Nenhuma empresa está selecionada!";
inline constexpr auto nProSEstabNaoConfigurada = "A filial ainda não está configurada para o protocolo. Deseja configurá-la agora?";
inline constexpr auto nProSCancelamentoSelecaoEstab = "A filial não foi configurada para o protocolo, e por isso não pode ser usada.";

}
