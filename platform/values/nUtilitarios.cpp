#include "nUtilitarios.h"
#include <algorithm>

namespace {

/// Never destroyed itself: holders leave it until the very end of the process.
std::vector<TnUtilitarioBase *> &Registro()
{
    static auto *registro = new std::vector<TnUtilitarioBase *>;
    return *registro;
}

}

void RegistrarUtilitarios(TnUtilitarioBase &utilitario)
{
    auto &registro = Registro();
    if (std::find(registro.begin(), registro.end(), &utilitario) == registro.end())
        registro.push_back(&utilitario);
}

void DesRegistrarUtilitarios(TnUtilitarioBase &utilitario)
{
    std::erase(Registro(), &utilitario);
    utilitario.Liberar();
}

void LiberarUtilitarios()
{
    // An object may ask for another one while it is freed.
    while (!Registro().empty())
        DesRegistrarUtilitarios(*Registro().back());
}
