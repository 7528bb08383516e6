/*
 * Keeps the installed sender and falls back to one that does nothing.
 */
#include "nServicoESocial.h"

static TServicoESocial *instalado = nullptr;

TServicoESocial &eSocial()
{
    static TServicoESocial nenhum;
    return instalado ? *instalado : nenhum;
}

void SetServicoESocial(TServicoESocial *outro) { instalado = outro; }
