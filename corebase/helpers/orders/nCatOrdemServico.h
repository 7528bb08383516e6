#pragma once
#include "nCatListas.h"
#include "nCatSfuncoes_U.h"
#include <functional>
#include <memory>

class TField;
class TnClientDataSet;
class TnFormulario;
struct TnEmail;

// Service orders and commercial visits: who may see them, how they are counted, worked on, handed over and concluded. Their
// screens belong to the service-order desk, a plug-in of its own. An item 0 stands for the whole order or visit.
namespace nCatSfuncoes_U {

// ---- the reseller

/// Every count, access check and new row is this reseller's; 0 for none.
extern int64_t REVENDAUSUARIOATIVO;
/// Missing for a customer's user, and in installations without resellers.
Variant RevendaDoUsuario(int64_t usuario);
int64_t CodigoRevendaUsuarioAtivo();
void SetRevendaUsuarioAtivo();
bool UsuarioPertenceRevenda(int64_t usuario, int64_t revenda);

// ---- what exists, and whose it is

bool CheckOrdemServicoItemExiste(int64_t ordem, int64_t item);
bool CheckVisitaItemExiste(int64_t visita, int64_t item);
bool ChecarOSItemConcluido(int64_t ordem, int64_t item);
int64_t GetRevendaOrigemOSItem(int64_t ordem, int64_t item);
int64_t GetRevendaOrigemOSSubitem(int64_t ordem, int64_t item, int64_t subitem);
bool UsuarioPodeAcessarOSItem(int64_t ordem, int64_t item);
bool UsuarioPodeAcessarVisitaItem(int64_t visita, int64_t item);
/// It is addressed to the user, whatever its reseller and status. Of one item, only the latest sub-item counts.
bool UsuarioEhResponsavelOSItem(int64_t usuario, int64_t ordem, int64_t item);
/// Any open item of the order is the user's, within the active reseller.
bool UsuarioResponsavelOSItem(int64_t usuario, int64_t ordem, int64_t = 0);
bool UsuarioResponsavelOrdemServico(int64_t usuario, int64_t ordem);

// ---- counters

/// The counters run by period (pending, to fall due, due today, overdue), within it by kind (orders, items, visits, call-backs),
/// and within that the reseller's before the user's. The statement gives the number, 1 to 32, and the count.
QString GetContadorSQL(int numero);
#define N_CONTADORES(primeiro, os, item, visita, retorno) \
    inline QString GetOS##os##RevendaSQL() { return GetContadorSQL(primeiro); } \
    inline QString GetOS##os##UsuarioSQL() { return GetContadorSQL(primeiro + 1); } \
    inline QString GetOSItem##item##RevendaSQL() { return GetContadorSQL(primeiro + 2); } \
    inline QString GetOSItem##item##UsuarioSQL() { return GetContadorSQL(primeiro + 3); } \
    inline QString GetVisita##visita##RevendaSQL() { return GetContadorSQL(primeiro + 4); } \
    inline QString GetVisita##visita##UsuarioSQL() { return GetContadorSQL(primeiro + 5); } \
    inline QString GetRetorno##retorno##RevendaSQL() { return GetContadorSQL(primeiro + 6); } \
    inline QString GetRetorno##retorno##UsuarioSQL() { return GetContadorSQL(primeiro + 7); }
N_CONTADORES(1, Pendente, Pendente, Pendente, Pendente)
N_CONTADORES(9, Vencer, Vencer, Realizar, Vencer)
N_CONTADORES(17, VencerHoje, VencerHoje, RealizarHoje, VencerHoje)
N_CONTADORES(25, Vencida, Vencido, Vencida, Vencido)
#undef N_CONTADORES

// Of several periods, the first one that is asked for holds.
QString GetRetornoConsultaSQL(bool pendente, bool vencer, bool hoje, bool vencido, bool porUsuario, int numero);
/// All 32 counters in one statement.
std::unique_ptr<TnClientDataSet> GetTotaisAcessoRapido();
int64_t GetOSConsulta(bool pendente, bool vencer, bool hoje, bool vencido, bool porUsuario);
int64_t GetOSItemConsulta(bool pendente, bool vencer, bool hoje, bool vencido, bool porUsuario);
int64_t GetVisitaConsulta(bool pendente, bool vencer, bool hoje, bool vencido, bool porUsuario);
/// "To fall due" is 1 to 4 days ahead here, a day less than in the counters.
bool ChecarDataLimite(int64_t ordem, int64_t item, bool vencer, bool hoje, bool vencido, bool ordemInteira);

/// A scratch dataset for the desk's consultations, with the fields Field0, Field1 … and ordered by all of them.
extern std::unique_ptr<TnClientDataSet> FCds;
void CriarClientDataSet(int campos);
void DestruirClientDataSet();

// ---- work on items

// The ID of an open work period, or 0: the active user's, and anybody's on an item.
int64_t GetIDUsuarioAtivo();
int64_t GetIDOrdemServicoItemAtiva(int64_t ordem, int64_t item);
/// The order's item when it has exactly one, else 0.
int64_t GetOSItemAtivar(int64_t ordem);
void AtivarOrdemServicoItem(int64_t ordem, int64_t item);
/// Stopping never changes what is concluded.
void DesativarOrdemServicoItem(int64_t ordem, int64_t item);
void ConcluirOrdemServicoItem(int64_t ordem, int64_t item);
bool PodeConcluirOS(int64_t ordem);
bool PodeConcluirOSItem(int64_t ordem, int64_t item);
void SetStatusOrdemServicoItem(int64_t ordem, int status, int64_t item);
void SetStatusOS(int64_t ordem, int status);
void SetStatusOSItem(int64_t ordem, int64_t item, int status);

// ---- visits

void AtivarVisita(int64_t visita);
void DesativarVisita(int64_t visita);
void ConcluirVisita(int64_t visita);
/// False for a visit that doesn't exist; raises for one with open call-backs.
bool PodeConcluirVisita(int64_t visita);
void SetStatusVisita(int64_t visita, int status);
bool VisitaTemRetornoVencido(int64_t visita, int64_t item);
void ConcluirRetornoItem(int64_t visita, int64_t item, const QString &comentario);

// ---- hand-over: each asks for its values

void EnviarVisitaItemUsuario(int64_t visita, int64_t item);
void EnviarOSSubItemUsuario(int64_t ordem, int64_t item, int64_t subitem);
void EnviarVisitaRevenda(int64_t visita);
void EnviarOrdemServicoRevenda(int64_t ordem, int64_t item);

// ---- reminders

bool PegarCFGEnvioEmailRevenda(int64_t revenda, QString &servidor, QString &senha, QString &usuario, QString &nome, QString &email);
/// One message for each reseller, visit and user. The rows have Revenda, NumeroVisita, NumeroItem, Usuario, UsuarioNome, Email.
void EnviarEmailPendenciaComercial(TnClientDataSet &pendencias);

/// What takes each message: the background sender.
extern std::function<void(const TnEmail &)> FEnviarEmail;

// ---- the desk's screens

TnFormulario *FindFormCaption(const QString &texto);
/// Colours are numbers as tables store them: 255 is red.
void SetColorField(TField &campo, int cor);
void LeituraOrdemServico(const QString &ordem, const QString &item, const QString &subitem);
void LeituraVisita(const QString &visita, const QString &item);
void LeituraDadosContatoComercial(int64_t contato);
void SelecionarRoteiroItem(int64_t roteiro, int64_t ordem, int64_t item, int64_t subitem);
void ConsultaAcessoRapidoOS(int tipoConsulta, bool filtrarUsuario, bool ehConsultaItem);
void ConsultaAcessoRapidoVisita(int tipoConsulta, bool filtrarUsuario, bool ehConsultaItem);
// Without an item, on the last one.
void CadastroOrdemServicoItem(int64_t ordem, int64_t item);
void CadastroVisitaItem(int64_t visita, int64_t item);
// Whether the person confirmed the form.
bool CadastroVisita(int64_t visita);
bool CadastroOutraAtividadeUsu(int64_t codigo);

}
