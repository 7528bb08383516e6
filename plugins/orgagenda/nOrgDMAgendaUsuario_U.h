#pragma once
#include "nArmazemCompromissos.h"
#include "nDMClientDataSet.h"
#include "nFormAtivavel.h"
#include "nScheduler.h"

namespace nOrgAgenda_U {
class TnOrgAgenda;
}

namespace nOrgDMAgendaUsuario_U {

// Context values.
inline constexpr char gCodigoUsuarioDest[] = "gCodigoUsuarioDest"; ///< whose agenda is shown
inline constexpr char gListarCompromisso[] = "gListarCompromisso"; ///< "1" all of it, else what the user has sent there
/// The further users of the appointment that is being saved: "5;8..10".
inline constexpr char gInclusionCodigoUsuarioDest[] = "gInclusionCodigoUsuarioDest";

int64_t UsuarioVisto();
bool PodeAgendarParaOutros();

inline constexpr int CorConcluido = 65535;
inline bool Concluido(const TnCompromisso &compromisso) { return compromisso.Custom("CONCLUIDA").AsBoolean(); }
inline int getColor(bool concluido) { return concluido ? CorConcluido : TnCompromisso::CorPadrao; }
void SetConcluido(TnCompromisso &compromisso, bool sim);

/// The user's own appointments that touch the time from a moment until now, and have begun and are still open. Without a
/// moment, all of them.
std::vector<TnCompromisso> CompromissosVencidos(TDateTime desde = {});

/// Asks when another open appointment of the user, also one of a series, overlaps the time; whether to go on. Those that only
/// touch it don't, nor does the one that is being changed, with its series or group.
bool VerificaEventos(int64_t destino, TDateTime inicio, TDateTime fim, const TnCompromisso *proprio = nullptr);

/// The appointments of one user's agenda over some days. One for several users is a row for each, with one key in MULTIPLA;
/// they change and go together.
class TnOrgDMAgendaUsuario : public TnDMClientDataSet, public IAgendaUsuario, public IFormAtivavel {
public:
    TnOrgDMAgendaUsuario();
    ~TnOrgDMAgendaUsuario() override;

    TnArmazemCompromissos cxSchedulerDBStorage;
    /// While there is a form.
    nOrgAgenda_U::TnOrgAgenda &Agenda() const { return *agenda; }
    TnScheduler *cxScheduler() override;
    void CarregarPeriodo(TDateTime PeriodoOrgInicial, TDateTime PeriodoOrgFinal) override;
    bool PodeAvisarAgenda() const { return !CompromissosVencidos(Date()).empty(); }

    void DataModuleCreate() override;
    void DataModuleDestroy() override;
    void PrepararSQL() override;
    void AtualizarParametro(const QString &nome) override;
    void ValidarDado() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void DoFormDestroy() override;
    void FormActivate() override;

protected:
    void nClientDataSetAfterInsert() override;
    void nClientDataSetBeforePost() override;
    void nClientDataSetAfterPost() override;
    void nClientDataSetAfterCancel() override;
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override;

private:
    void CfgParamSQL();
    void PerguntarPelasCopias();
    void AtualizarGrupo(const TnDelta &linha) const;
    void GravarCopias(const std::function<Variant(const QString &)> &valor);

    std::unique_ptr<nOrgAgenda_U::TnOrgAgenda> agenda;
    TDateTime periodoInicial, periodoFinal;
    std::vector<int64_t> copiarPara; ///< the further users of the row that is being posted
};

}
