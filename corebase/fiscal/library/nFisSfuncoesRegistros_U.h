#pragma once
#include "nDateTime.h"
#include <QStringList>
#include <array>
#include <functional>

class TnClientDataSet;
class TnDM;
class TnDMClientDataSet;
class TnDMPowerParam;
class TnFrmCadastro;

// What fiscal registries and processes ask about their records.
namespace nFisSfuncoes_U {

/// Asks before a row goes to a branch that is no SCP; "Não" raises EnField on CODIGOESTAB.
void ValidarEstabSCP(const TnClientDataSet &dados);
QString GetInscrFederalEstab(int64_t empresa, int64_t estab);
bool EhProdutorRural(int64_t pessoa);
/// A product's description as it was on the date: what its first later change replaced, or else the present one.
QString VerificarHistoricoAlteracao0205GetValorItem(const QString &produto, const QString &valorAtual, int64_t empresa, TDateTime data);

/// The module that exists already under this instance name, or nothing.
TnDM *ProcurarDMCriado(const QString &classe, const QString &sufixo = {});

/// How many relationships an edit changed, by the kind of change.
struct TnAlteracaoRelacionamentos {
    std::array<int, 6> QtdePorTipos{};
    bool TeveAlteracoes() const { return QtdePorTipos[2] + QtdePorTipos[3] + QtdePorTipos[4] > 0; }
};

/// Carries a filter to a registry that is opened for it.
struct TnDepoisCriarFiltroObj {
    std::function<QString()> FMontarFiltro;
};

/// Fiscal registries have the usual form.
using _TnFrmCadastroFIS = TnFrmCadastro;

namespace TnUtils {

/// Its form deletes without asking.
void DesabilitarConfirmacaoDelete(TnDMClientDataSet &cadastro);
/// Empties the parameters that the person sees.
void LimparParametrosProcesso(TnDMPowerParam &processo);

}

namespace TnFisFuncoes {

/// The subject of the certificate that the person chooses. Raises when there is none.
void PromptCertificado(QString &subject);

}

}
