/*
 * Tells the currency code which tables and index codes to use, and brings caches and open windows
 * up to date after a table was written elsewhere. Both Avisar functions clear the caches before
 * they refresh the open modules, so that whatever a refresh looks up is not taken from an old
 * entry.
 */
#include "nZovMoedas.h"
#include "nDMClientDataSet.h"
#include "nFisSfuncoesCodigos_U.h"
#include "nPrograma.h"
#include "nUtilDB.h"
#include "nUtilMoeda_U.h"
#include "nUtilOpcaoMoedaFuncional_U.h"

using namespace nFisSfuncoes_U;

namespace nZovMoedas {

namespace {

void AtualizarAbertos(const QStringList &classes)
{
    ParaCadaDM([&](TnDM &modulo) {
        // The cast below holds only for descendants of TnDMClientDataSet, so a class name passed
        // in must be one of those.
        if (!classes.contains(modulo.ClassName()))
            return;
        // Reading again would save a row that somebody is still typing.
        if (const TnClientDataSet &dados = static_cast<TnDMClientDataSet &>(modulo).nClientDataSet; !dados.Editando() || !dados.Modified())
            modulo.Refresh();
    });
}

}

bool EhImobiliario() { return PegarProduto() == 2; }

QString TabelaCotacao() { return TabelaMoeda() == "Moeda" ? "COTACAO" : "FPRCOTACAO"; }

int64_t PegarIndiceMensal(TnIndice tipo)
{
    // An index of this kind that is registered with another period counts as not found.
    return PegarValorCampo(TabelaMoeda(), "CODIGOMOEDA", "TIPOCOTACAO = :COTACAO and TIPOMOEDA = :TIPO", {nUtilMoeda_U::tcMensal, tipo})
        .AsInteger();
}

bool TemCaixa(int64_t moeda, TDateTime dia)
{
    const QString caixa = "FPRCONTA CTA join FPRCAIXA CX on CX.CODIGOCONTA = CTA.CODIGOCONTA", daMoeda = "CTA.CODIGOMOEDA = :MOEDA";
    // Without a day, the DATACAIXA condition and its parameter are left out together.
    return dia ? PegarTemRegistro(caixa, daMoeda + " and CX.DATACAIXA = :DIA", {moeda, dia}) : PegarTemRegistro(caixa, daMoeda, {moeda});
}

void LimparCachesMoeda()
{
    nUtilMoeda_U::ControleMoeda().LimparChave();
    nUtilOpcaoMoedaFuncional_U::ControleOpcaoMoedaFuncional().LimparChave();
    nUtilCotacao_U::ControleCotacao().LimparChave(); // a deleted currency takes its quotations along
}

void AvisarMoedasGravadas()
{
    LimparCachesMoeda();
    AtualizarAbertos({"TnZovDMMoeda", "TnZovDCMoeda"});
}

void AvisarCotacoesGravadas()
{
    nUtilCotacao_U::ControleCotacao().LimparChave();
    AtualizarAbertos({"TnZovDMCotacao", "TnZovDCCotacao"});
}

}
