/*
 * Sets up the form of a property's documents and puts the registry office and the insurer into
 * their person groups around each post. The tax is entered by LancarIptu, which saves what is
 * open, runs a separate process in a modal window and then reads the row again.
 */
#include "realtymenuDMIMOVELDOC_U.h"
#include "nDireitoModulo.h"
#include "nDMPowerParam.h"
#include "nDialogos.h"
#include "nMestre.h"
#include "zIriUtils.h"

using namespace zIriTipos;
using namespace zIriUtils;

namespace realtymenuDMIMOVELDOC_U {

void TnMobDMIMOVELDOC::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    DesabilitaActionCadastrosUnico(*this);
    ConfigurarActionForm({nActFExcluir}, true);
    form.AlinharFrame("NRUNIDADECONSUMIDORA", "NRMEDIDORENERGIA");
    form.CriarToolButton("Lançar Valores IPTU", "Lançar Valores IPTU", "F6", [this] { LancarIptu(); }, "executar");
}

void TnMobDMIMOVELDOC::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    SetGrupoPessoa(Campo("REGNOMECARTORIO").AsInteger(), gpCartorio);
}

void TnMobDMIMOVELDOC::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    SetGrupoPessoa(Campo("CODIGOSEGURADORA").AsInteger(), gpSeguradora);
}

void TnMobDMIMOVELDOC::LancarIptu()
{
    ExigirDireitoEm(*this, ndAlterar);
    // Without a key of its own the row takes the property from the master; if that has none
    // either, nothing happens.
    const TnDMClientDataSet *imovel = Campo("CODIGOESCRIT").IsNull() ? DmMaster() : this;
    if (!imovel || imovel->Campo("CODIGOESCRIT").IsNull())
        return;
    // If either save fails, the process window doesn't open.
    if (!GravarMestre(*this) || (Form() && !Form()->Gravar())) // the process writes the same row
        return;
    const auto lancar = ExigirDMNovo<TnDMPowerParam>("TnVenDPLancarIptuImovel");
    lancar->CriarForm().Tamanho = {700, 500};
    for (const char *parametro : {"pAno", "pValorIptu"})
        lancar->EdRequiredField(parametro, true);
    lancar->Param("pCodigoEscrit") = imovel->Campo("CODIGOESCRIT").AsVariant();
    lancar->Param("pCodigoImovel") = imovel->Campo("CODIGOIMOVEL").AsVariant();
    // Proposes the year after the stored one, or the current year if none is stored.
    lancar->Param("pAno") = Campo("IPTUANO").IsNull() ? YearOf(Date()) : Campo("IPTUANO").AsInteger() + 1;
    ShowModal(*lancar);
    try {
        // The process writes by SQL, so the values held here are out of date until they are read
        // again.
        Refresh();
    } catch (const Exception &) { // the tax is entered; a row that is being typed and can't be saved yet stays as it is
    }
}

N_CLASSE(TnMobDMIMOVELDOC);

}
