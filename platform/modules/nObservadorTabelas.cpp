#include "nObservadorTabelas.h"
#include <vector>

namespace {

std::vector<TnObservadorTabelas *> observadores;

}

TnObservadorTabelas::TnObservadorTabelas() { observadores.push_back(this); }
TnObservadorTabelas::~TnObservadorTabelas() { std::erase(observadores, this); }

void AvisarTabelaGravada(const QString &tabela)
{
    for (TnObservadorTabelas *observador : observadores)
        observador->TabelaGravada(tabela.toUpper());
}
