/*
 * Sets the version, product number and module in the shared program object before the common
 * start-up runs the splash and menu forms.
 */
#include "nPrograma.h"
#include "nProjeto.h"
#include "realtymenuSMenu_U.h"
#include "realtymenuSSplash_U.h"

int main(int argc, char **argv)
{
    Programa().Versao = QString(SUITE_VERSAO);
    Programa().Produto = 2;
    Programa().Modulo = npmnMob;
    return ExecutarProjeto<realtymenuSSplash_U::TnMobSSplash, realtymenuSMenu_U::TnMobSMenu>(argc, argv, "MOB - MirvaneImobiliario");
}
