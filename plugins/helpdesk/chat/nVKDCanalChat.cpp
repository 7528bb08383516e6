#include "nVKDCanalChat.h"
#include "nDMPersonalizacao.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nExcecoes.h"
#include "nHTTP.h"
#include "nIntegracaoMovidesk.h"
#include "nPrograma.h"
#include "nUtilArquivo.h"
#include "nVKDIntegracoes.h"
#include <QJsonDocument>
#include <QJsonValue>

using namespace nVKDIntegracoes;

namespace nVKDCanalChat {
namespace {

const QString Formato = "dd/mm/yyyy hh:nn:ss";

QString ArquivoDaFalha() { return PegarDirTemp() + "lastchecklumo.txt"; }

int64_t MinutosDesdeAFalha()
try {
    return (Now().Partes() - nStrToDateFmt(Formato, LerArquivo(ArquivoDaFalha()).trimmed()).Partes()) / (TDateTime::PartesPorDia / 1440);
} catch (const Exception &) {
    return 0;
}

}

void TFakeObjetc::OnExecute(TnAction &acao) const
{
    if (!AbrirChatMovidesk() && !VerificarChatLumo() && FOnExecute)
        FOnExecute(acao);
}

bool AbrirChatMovidesk()
{
    if (!TnIntegracaoMovidesk::HabilitarMovidesk())
        return false;
    IntegracaoMovidesk().AbrirChatBrowserCriptografado();
    return true;
}

bool VerificarChatLumo()
{
    if (!TnIntegracaoLumo::HabilitarLumo())
        return false;
    if (const TnStatusLumo status = PegarStatusChatLumo(); status != Indeterminado) {
        if (status == Ativo)
            IntegracaoLumo().AbrirChatApp();
        return status == Ativo;
    }
    // Whoever has waited in vain gets the program's own chat, for the rest of the working day.
    if (const int64_t minutos = MinutosDesdeAFalha(); minutos > 10 && minutos < 8 * 60)
        return false;
    GravarArquivo(FormatDateTime(Formato, Now()), ArquivoDaFalha());
    nShowMessage("Serviço online está indisponível no momento. Aguarde alguns minutos e tente novamente.");
    return true;
}

TnStatusLumo PegarStatusChatLumo()
try {
    TnHTTP http("application/json");
    http.AddToHeader("Accept", "application/json; charset=utf-8");
    const QString endereco = EnderecoServico("Lumo") + QString("/api/chatstatus?channel=%1").arg(nDMPersonalizacao.GetPersoCodigoRevenda());
    const QJsonValue ativo = QJsonDocument::fromJson(http.GetHttps(endereco))["Ativo"];
    return ativo.isUndefined() ? Indeterminado : ativo.toVariant().toString() == "1" ? Ativo : Inativo;
} catch (const std::exception &) {
    return Indeterminado;
}

}
