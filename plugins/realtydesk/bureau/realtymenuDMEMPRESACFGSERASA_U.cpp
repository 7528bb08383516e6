/*
 * Sets up the form of an office's single bureau account, with its services as a detail tied by
 * CODIGOESCRIT, and asks the bureau for the balance. The request takes user, password and
 * environment from the fields as they stand, so it also works on an edit that hasn't been posted.
 */
#include "realtymenuDMEMPRESACFGSERASA_U.h"
#include "nCripto.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nProgresso.h"
#include "nUtil.h"
#include "zIriEntidadeSpc.h"
#include "zIriUtils.h"

using namespace zIriEntidadeSpc;

namespace realtymenuDMEMPRESACFGSERASA_U {

void TnMobDMEMPRESACFGSERASA::ConfigurarTabela()
{
    TnDMClientDataSet::ConfigurarTabela();
    // An office has one account: it begins with what is typed into the empty form.
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
}

void TnMobDMEMPRESACFGSERASA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.CriarToolButton("Consultar Saldo", "Consultar Saldo", "F6", [this] { ConsultarSaldo(); }, "buscar");
    CriarDetalhe("TnMobDMEmpresaCfgSerasaItem", "CODIGOESCRIT");
    form.AlinharFrame("SITE", "USUARIOSERASA");
    // Who has no account yet finds the way to one here.
    const QString site = EnderecoServico("SerasaSite");
    // The address is captured by value because the handler runs after this method has returned.
    Campo("SITE").OnGetText = [site](TField &, QString &texto, bool) { texto = site; };
    EdVisibleField("SITE", !site.isEmpty());
    EdVisibleField("AMBIENTE", EhUsoInterno());
}

void TnMobDMEMPRESACFGSERASA::ConsultarSaldo()
{
    const auto progresso = CriarProgresso();
    progresso->SetEhCircular(true);
    progresso->MostrarTexto("Buscando saldo...");
    // An object of its own, so the balance leaves the shared instance and its person untouched.
    TnConsultaSPC consulta;
    consulta.Usuario = Campo("USUARIOSERASA").AsString();
    // The field doesn't hold the password as typed; the request needs it in clear.
    consulta.Senha = Cripto(Campo("SENHASERASA").AsString());
    consulta.Ambiente = TnAmbienteSerasa(Campo("AMBIENTE").AsInteger());
    const double saldo = consulta.ConsultarSaldo();
    progresso->SetProgressoVisivel(0);
    nShowMessage("Seu saldo é de R$ " + Dinheiro(saldo));
}

N_CLASSE(TnMobDMEMPRESACFGSERASA);

}
