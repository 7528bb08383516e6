/*
 * Keeps track of the parameter set that an import or scheduled job is filling in, and turns plain
 * parameter names into the names used in that set. The two configuring operations pass through
 * Assumir, which stores the set and the process name; the name and field helpers work on what it
 * stored, so one of the two must run first. The remaining functions choose by TipoLocal or build
 * captions around the jobs server's name.
 */
#include "nConfigParam_U.h"
#include "nUtilConfiguracaoJobs_U.h"

namespace nConfigParam_U {

namespace {
const QString Separador = "zsepz";
}

void TnConfigParam::Assumir(TnpqPowerParam &params, const TnpqParamItem &item)
{
    // Must come before GetNomeClasse, which asks npqPowerParam for the set and would raise an
    // exception, or look at the previous set, if it weren't stored yet.
    conjunto = &params;
    nomeClasse = GetNomeClasse(item.Alias());
}

void TnConfigParam::ConfiguraParam(TnpqPowerParam &params, TnpqParamItem item) { Assumir(params, item); }
void TnConfigParam::ConfigurarFieldDef(TnpqPowerParam &params, TnpqParamItem item, TnFieldDefinicao &) { Assumir(params, item); }

TnpqPowerParam &TnConfigParam::npqPowerParam() const
{
    if (!conjunto)
        throw Exception("Os parâmetros ainda não foram informados.");
    return *conjunto;
}

bool TnConfigParam::EhClasseJobs() const { return npqPowerParam().ClassName() == "TnDPJobParamList"; }

QString TnConfigParam::GetNomeAlias(const QString &campo) const { return EhClasseJobs() ? campo + Separador + nomeClasse : campo; }

QString TnConfigParam::GetNomeClasse(const QString &alias) const
{
    // In a jobs list "pDatazsepzTnFisDPImportar" gives "TnFisDPImportar"; an alias without the
    // separator gives an empty name. Elsewhere the set's own class is the process.
    return EhClasseJobs() ? alias.section(Separador, 1, 1) : npqPowerParam().ClassName();
}

bool TnConfigParam::SetRequiredEnabledField(const QString &campo, bool sim)
{
    // SetEnabledField answers with a state, not with success, so it is compared with sim: when
    // disabling, false is the good answer.
    return SetRequiredField(campo, sim) && SetEnabledField(campo, sim) == sim;
}

bool TnConfigParam::HabilitaDataLcto() const
{
    // A source missing from this list, such as TpBD or TpSiteSEFAZMT, answers false; a new one has
    // to be entered here to get the date.
    constexpr TnTipoImportacao comData[] = {TpUnicoArquivo, TpVariosArquivos, TpSiteReceita,  TpSiteSEFAZRS,
                                            TpSiteSEFAZSC,  TpSiteSEFAZES,    TpWebServiceRS, TpWebServiceSC};
    return std::ranges::find(comData, TipoLocal) != std::end(comData);
}

QString TnConfigParam::GetServidorJobs() const { return nUtilConfiguracaoJobs_U::TnUtilConfiguracaoJobs::GetInstance().Servidor(); }
QString TnConfigParam::GetCaptionNomePasta() const { return "Nome da Pasta no Servidor " + GetServidorJobs(); }
QString TnConfigParam::GetHintNomePasta() const { return "Informe o diretório para a importação no Servidor " + GetServidorJobs(); }
QString TnConfigParam::GetCaptionCaminhoArq() const { return "Caminho do arquivo no Servidor " + GetServidorJobs(); }
QString TnConfigParam::GetHintCaminhoArq() const { return "Informe o arquivo para a importação no Servidor " + GetServidorJobs(); }

}
