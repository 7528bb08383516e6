/*
 * Sets the version and the configuration before ExecutarProjeto runs the splash and menu windows.
 */
#include "ledgermenuSMenu_U.h"
#include "nPrograma.h"
#include "nProjeto.h"

using namespace ledgermenuSMenu_U;

int main(int argc, char **argv)
{
    Programa().Versao = SUITE_VERSAO;
    ConfigurarPrograma();
    return ExecutarProjeto<TnFrmSplashMirvane, TnZovSMenu>(argc, argv, "Mirvane Empresarial");
}
