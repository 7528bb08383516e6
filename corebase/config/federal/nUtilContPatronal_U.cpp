/*
 * Puts a company's option for the contribution on the latest row up to a date, and keeps the NCM
 * rates on the same month and in the company's own mask. The date goes in through SetDataFinal
 * because it moves both at once.
 */
#include "nUtilContPatronal_U.h"
#include "nDateUtil.h"
#include "nUtil.h"

namespace nUtilContPatronal_U {

N_CONTROLE(TnUtilContPatronal, UtilControlePatronal)

void TnUtilContPatronal::SetDataFinal(TDateTime data)
{
    dataFinal = data;
    // Only the month matters to the rates, so 10/03/2020 and 31/03/2020 both become 01/03/2020.
    controleNCM.SetDataInicial(StartOfTheMonth(data));
}

void TnUtilContPatronal::LimparChave()
{
    TnGettersOpcao::LimparChave();
    mascara.LimparChave();
    controleNCM.LimparChave();
}

bool TnUtilContPatronal::Posicionar()
{
    // Without its key, Procurar can't answer from the row it found last time.
    if (ForcaRefresh)
        LimparChave();
    return Procurar(dataFinal, CodigoEmpresa);
}

bool TnUtilContPatronal::ApuraContPatronalUltima() const { return !nUtilCache_U::UltimaAdesao("CONTPATRONAL", CodigoEmpresa).Vazia(); }

TnContPatronalNCM &TnUtilContPatronal::ControleNCM()
{
    if (ForcaRefresh)
        LimparChave();
    if (mascara.Carregar(CodigoEmpresa)) {
        const QString daEmpresa = mascara.Fields(0).AsString();
        // An empty mask brings back the default of a fresh TnContPatronalNCM; otherwise the mask
        // of the company asked for before would stay.
        controleNCM.MascaraNCM = daEmpresa.isEmpty() ? TnContPatronalNCM().MascaraNCM : daEmpresa;
    }
    return controleNCM;
}

bool TnUtilContPatronal::EhVariavelVisivel(const QString &nome)
{
    return InStrArray(nome, {"vlrContabil",    "vlrContICMS",  "vlrContISS",  "vlrIPI",     "bsIPI",       "iseIPI",
                             "outIPI",         "vlrSubTribut", "bsSubTribut", "bsFunRural", "vlrFunRural", "vlrReceitaPISCOFINS",
                             "bsCOFINSOutros", "bsPISOutros",  "bsCompl",     "vlrCompl",   "vlrICMS",     "bsICMS",
                             "iseICMS",        "outICMS",      "vlrISS",      "bsISS",      "iseISS",      "outISS",
                             "vlrOutrDesp",    "vlrPedagio"});
}

}
