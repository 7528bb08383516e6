#pragma once
#include <QString>
#include <functional>

class TField;
class TnClientDataSet;

/// What other modules need of the users' agenda, which lives in a plug-in of its own.
namespace nOrgSFuncoesAgenda_U {

/// How often the menu looks for reminders, in milliseconds; 0 never.
int PegarTempoAtualizaAgenda();

/// Whether reminders are due. The agenda's module answers while it exists, and takes itself out when it goes.
using TonPodeAvisarAgenda = std::function<bool()>;
extern TonPodeAvisarAgenda FOnPodeAvisarAgenda;
bool PodeAvisarAgenda();
/// Brings the agenda to the front and shows what is due, by its action "actLembrete"; the agenda disables that one while
/// reminders are on the screen. Nothing happens where the agenda isn't installed.
void ExibirAvisosAgenda();

/// The appointments of the user :pCodigoUsuarioAtivo that begin before the day ends.
QString SelectAgendaUsuario();
/// Kinds of persons that an appointment can be with.
QString GetNomesValoresTipoPessoa();

/// The right to make appointments for other users.
inline QString actDireitoAgendaCompromisso() { return "DireitoPodeAgendarCompromisso"; }
/// Users without the full right on interested persons see their own ones only.
bool TemDireitoTotalInteressadoImobiliario();
/// The condition for it, on a table with this alias or none; empty for the full right.
QString FiltroAcessoInteressadoImobiliario(const QString &alias = {});

// The fields that link an appointment, set up for its editor. Nothing where the dataset doesn't have the field.
TField *CriarControleCodigoContato(const TnClientDataSet &compromissos);
TField *CriarControleCODIGOPESSOAFIN(const TnClientDataSet &compromissos);
/// The office isn't shown.
TField *CriarControleCodigoEscrit(const TnClientDataSet &compromissos);
TField *CriarControleCodigoImovel(const TnClientDataSet &compromissos);
TField *CriarControleDataHoraInicio(const TnClientDataSet &compromissos);
TField *CriarControleDataHoraFim(const TnClientDataSet &compromissos);
/// What these fields have in common: they are shown, one below the other.
TField *ConfigurarControle(TField *campo);

}
