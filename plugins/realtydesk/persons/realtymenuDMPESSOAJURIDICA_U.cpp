/*
 * Gives the two registration fields of a company the masks of its address. ConfigurarCampo goes
 * from the master's current address to its municipality, PegarMascaras reads and remembers the
 * masks, and Mascarar sets them.
 */
#include "realtymenuDMPESSOAJURIDICA_U.h"
#include "nPontuarCampo.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"
#include "zIriTipos.h"
#include "zIriUtils.h"

namespace realtymenuDMPESSOAJURIDICA_U {

void TnMobDMPESSOAJURIDICA::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    // The address may have changed in the meantime.
    for (const char *inscricao : {"INSCMUNICIPAL", "INSCESTADUAL"}) {
        PegarDefinicao(inscricao).OnExit = [this](TField &campo) { ConfigurarCampo(&campo); };
        AceitarIsento(Campo(inscricao));
    }
}

void TnMobDMPESSOAJURIDICA::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    zIriUtils::DesabilitaActionCadastrosUnico(*this);
    HabilitaDesabilitaActions("actDataSetDelete", true);
}

void TnMobDMPESSOAJURIDICA::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    if (!DmMaster() || Importacao() || DmMaster()->Campo("TIPOINSCFEDERAL").AsInteger() != zIriTipos::ifCNPJ)
        return;
    // The addresses must stay the master's first detail, as they are found by position.
    TnDMClientDataSet &enderecos = *DmMaster()->GetDetalhes(0);
    // Without an address the fields keep the masks they had.
    if (enderecos.Campo("CODIGOENDERECO").AsInteger() == 0)
        return;
    const TnMascaras mascaras = PegarMascaras(enderecos.EdFindValueDataSetLookup("CODIGOENDERECO", "CODIGOMUNICIPIO").AsInteger());
    Mascarar("INSCMUNICIPAL", mascaras.Municipal);
    Mascarar("INSCESTADUAL", mascaras.Estadual);
}

TnMobDMPESSOAJURIDICA::TnMascaras TnMobDMPESSOAJURIDICA::PegarMascaras(int64_t municipio)
{
    // Masks are remembered as long as this module lives; one changed meanwhile in the database
    // isn't noticed.
    if (const auto lida = lidas.find(municipio); lida != lidas.end())
        return lida->second;
    // The left join keeps the municipal mask even where the state has no row.
    const Variant linha =
        PegarValorCampo("MUNICIPIO M left join ESTADO E on E.SIGLAESTADO = M.SIGLAESTADO",
                        "M.CODIGOMUNICIPIO, M.MASCINSCRMUNIC, E.MASCINSCRESTAD", "M.CODIGOMUNICIPIO = :MUNICIPIO", {municipio});
    // The code is selected only to tell a missing municipality from one without masks. A missing
    // one isn't remembered and is looked up again.
    if (linha[0].IsNull())
        return {};
    return lidas[municipio] = {PrepararMascara(linha[1].AsString()), PrepararMascara(linha[2].AsString())};
}

void TnMobDMPESSOAJURIDICA::Mascarar(const char *inscricao, const QString &mascara)
{
    TField &campo = Campo(inscricao);
    // The exchange returns the old mask, so only a real change is announced.
    if (std::exchange(campo.Definicao.EditMask, mascara) != mascara)
        nClientDataSet.AvisarConfiguracao(campo);
}

N_CLASSE(TnMobDMPESSOAJURIDICA);

}
