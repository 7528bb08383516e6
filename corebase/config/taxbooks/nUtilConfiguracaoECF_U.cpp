/*
 * Answers each getter with a column of the configuration in force, through one shared instance.
 * Callers set company, establishment and date first; EmVigor loads the rows, picks one or raises.
 */
#include "nUtilConfiguracaoECF_U.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nLerRegistro.h"

using namespace nUtilCache_U;

namespace nUtilConfiguracaoECF_U {

TnUtilConfiguracaoECF &ControleConfiguracaoECF() { return TnSingleton<TnUtilConfiguracaoECF>::GetInstance(); }

TnUtilConfiguracaoECF::TnUtilConfiguracaoECF()
    : configuracoes({"ECFCONFIGURACAO", "DATACONFIGURACAO", ""}, DoEstabOuDaMatriz("ECFCONFIGURACAO"))
{}

const TMapConfiguracaoECF &TnUtilConfiguracaoECF::EmVigor()
{
    // The date isn't part of this key; it only selects among the rows loaded.
    configuracoes.Carregar(CODIGOEMPRESA, CODIGOESTAB);
    if (const TMapConfiguracaoECF *configuracao = configuracoes.EmVigor(DATACONFIGURACAO, {.Unica = TnRegraOpcao::Comum}))
        return *configuracao;
    LimparChave(); // the person will now create one
    throw Exception("Não foi criado nenhuma Configuração da ECF até o período de " + FormatDateTime("dd/mm/yyyy", DATACONFIGURACAO));
}

}
