/*
 * Downloads the precedence rules between eSocial events and the start date of the new layout,
 * stores them and then has the eSocial service reload. Each update logs its own exceptions and
 * goes no further, so a failure in the first still lets the second and the reload run.
 */
#include "nFpaOOrvaloESocial_U.h"
#include "nBlockCommand.h"
#include "nFpaOrvaloDados.h"
#include "nFpaSFuncoes_U.h"
#include "nLogDebug.h"
#include "nPrograma.h"
#include "nServicoESocial.h"
#include "nTransacao.h"
#include "neSocialUtil.h"

namespace nFpaOOrvaloESocial_U {

constexpr int NovoLeiaute = 7;

void TnFpaOOrvaloESocial::Executar()
{
    AtualizarPrecedRegra();
    AtualizarConfig();
    eSocial().Recarregar(4, 0, 9999);
}

void TnFpaOOrvaloESocial::AtualizarPrecedRegra()
try {
    TCommandInsert regras("ESOCIALPRECEDREGRA", {"ESCRITURACAO", "EVENTO", "SEQ", "EVENTOPRECED", "REGRAPRECED"});
    // Rules without an event or meant for a later program version are left out before anything is
    // deleted.
    for (const TnLinhaOrvalo &regra : BaixarDoOrvalo("api/v1/ESocial/PegarPrecedenciaRegra"))
        if (!regra["evento"].IsNull() && VerStrToLongWord(regra["versao"].AsString()) <= VerStrToLongWord(PegarVersaoProduto()))
            regras.AddValues({regra["escrituracao"].AsInteger(), regra["evento"], regra["seq"].AsInteger(), regra["eventoPreced"],
                              regra["regraPreced"]});
    if (regras.Count() == 0)
        return;
    // Deletion and insertion end in one Commit, so the table isn't left emptied if an insert
    // fails.
    TnTransacao transacao;
    ExecutarSQLDireto("DELETE FROM ESOCIALPRECEDREGRA");
    regras.ExecutarComTransacao();
    transacao.Commit();
} catch (const Exception &erro) {
    LogDebug(erro.Message());
}

void TnFpaOOrvaloESocial::AtualizarConfig()
try {
    const std::vector<TnLinhaOrvalo> config = BaixarDoOrvalo("api/v1/ESocial/PegarConfiguracaoGeral");
    if (config.empty() || Date() < config.front().Data("dataVigenciaLayout"))
        return;
    // What a person's change of the layout brings with it comes along.
    TnTransacao transacao;
    // Read before the update, which would otherwise make the old layout equal the new one. The
    // condition <> 7 changes no row once the layout is stored, so the follow-up work runs just at
    // the switch.
    const int64_t anterior = PegarValorCampo("OPCAOSISTEMA", "VERSAOLEIAUTEESOCIAL").AsInteger();
    if (UpDateValorCampo("OPCAOSISTEMA", "VERSAOLEIAUTEESOCIAL", NovoLeiaute, "VERSAOLEIAUTEESOCIAL <> ?", {NovoLeiaute}) > 0) {
        nFpaSFuncoes_U::AtualizarINCIDESOCIALIRRF();
        if (eSocialUtil().TeveAlteracaoLeiaute(anterior, NovoLeiaute))
            eSocialUtil().GerarEventoEMPAntecipFerias(0);
    }
    transacao.Commit();
} catch (const Exception &erro) {
    LogDebug(erro.Message());
}

}
