#include "neSocialUtil.h"

static TneSocialUtil *instalado = nullptr;

TneSocialUtil &eSocialUtil()
{
    static TneSocialUtil nenhum;
    return instalado ? *instalado : nenhum;
}

void SeteSocialUtil(TneSocialUtil *outro) { instalado = outro; }
